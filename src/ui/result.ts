/*
 * Fills the fixed elements of the result screen from one race outcome and then shows it. Headline,
 * time and summary line are overwritten on each call. Facts, record lines and whatever the
 * registered parts add are gathered in one box, which is emptied first and hidden if it stays
 * empty. The parts run after the built-in content is in place, and focus moves to a button last.
 */
import { PartList } from '../core/parts';
import { __t, formatTime, gkT } from '../core/text';
import type { Uitslag } from '../race/rules/finish';
import { icoon, maak, moet, zetTekst } from './dom';
import { showScreen } from './screens';

/** One fact under the time: a small label and its value. */
const feit = (label: string, waarde: string): HTMLElement =>
  maak(
    'div',
    { klasse: 'res-feit' },
    maak('small', { tekst: label }),
    maak('b', { tekst: waarde }),
  );

/** What features add below the line: rewards, challenges. In order. */
export const RESULTAAT_DELEN = new PartList<Uitslag, HTMLElement>();

/** Fills the result screen and shows it. Names and texts go in as text. */
export function toonUitslag(uitslag: Uitslag): void {
  const { race, gehaald, tijd, positie, score, snelsteRonde, record } = uitslag;
  const naam = __t(race.circuitDef.naam);
  // The style sheet draws a medal with the place over it.
  const teken = moet('res-icon');
  zetTekst(teken, gehaald ? '🏁' : '🔧');
  // The place goes into a data attribute as well, so that the style sheet can read it; a dash
  // stands for a race that was not finished.
  teken.dataset.plaats = gehaald ? String(positie) : '–';
  zetTekst(moet('res-time'), gehaald ? formatTime(tijd) : '—');

  const regel = moet('res-line');
  regel.replaceChildren(
    gehaald
      ? `${__t('Gefinisht op')} ${naam} · ${__t('positie')} ${positie}/${race.cars.length} · ${__t('score')} ${score}`
      : `${__t('Niet gefinisht op')} ${naam}.`,
  );

  const extra = moet('res-beloning');
  extra.replaceChildren();
  const feiten = maak('div', { klasse: 'res-feiten' });
  if (gehaald)
    feiten.append(
      feit(gkT('Plaats', 'Place', 'Platz', 'Puesto'), `${positie}/${race.cars.length}`),
    );
  // Not tied to finishing: a race that was given up can still have a full lap to show. Only null
  // means there was none.
  if (snelsteRonde !== null)
    feiten.append(
      feit(
        gkT('Snelste ronde', 'Best lap', 'Schnellste Runde', 'Mejor vuelta'),
        formatTime(snelsteRonde),
      ),
    );
  if (gehaald) feiten.append(feit(gkT('Score', 'Score', 'Punkte', 'Puntos'), String(score)));
  // An empty wrapper would count as a child and keep the box visible at the hidden check below.
  if (feiten.childNodes.length > 0) extra.append(feiten);
  if (record?.totaal) {
    const was = record.oud ? ` (${__t('was')} ${formatTime(record.oud.tijd)})` : '';
    extra.append(
      maak(
        'p',
        { klasse: 'res-record' },
        icoon('trofeeen'),
        `${__t('Nieuw persoonlijk record')}${was}`,
      ),
    );
  }
  if (record?.ronde)
    extra.append(
      maak('p', {
        klasse: 'res-ronde',
        tekst: gkT(
          'Je snelste ronde ooit op dit circuit',
          'Your fastest lap ever on this circuit',
          'Deine schnellste Runde auf dieser Strecke',
          'Tu vuelta más rápida en este circuito',
        ),
      }),
    );
  RESULTAAT_DELEN.run(uitslag, extra);
  // Has to follow the parts, as one of them may have added the only content.
  extra.hidden = extra.childNodes.length === 0;
  showScreen('scr-result');
  moet('btn-opnieuw').focus({ preventScroll: true });
}
