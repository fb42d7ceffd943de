/** The result screen. */

import { vrijeRit } from '../../career/career';
import { withLevel } from '../../career/guide';
import { medalOf } from '../../career/stuntreward';
import { speldeel } from '../../core/base/gameparts';
import { PartList } from '../../core/base/parts';
import { __t, formatTime, gkT } from '../../core/base/text';
import type { RaceState } from '../../race/model/types';
import type { RaceResult } from '../../race/rules/finish';
import { make, makeIcon, mustFind, setText } from '../base/dom';
import { fitResult } from '../base/resultfit';
import { showScreen } from '../base/screens';

/** One fact under the time: a small label and its value. */
const factElement = (label: string, value: string): HTMLElement =>
  make('div', { klasse: 'res-feit' }, make('small', { tekst: label }), make('b', { tekst: value }));

/** A lap that beat all others here; it comes back as a ghost where there are any. */
const fastestEver = ({ kind }: RaceState): string =>
  gkT(
    'Je snelste ronde ooit op dit circuit',
    'Your fastest lap ever on this circuit',
    'Deine schnellste Runde auf dieser Strecke',
    'Tu vuelta más rápida en este circuito',
  ) +
  (kind.has.rail && vrijeRit() && speldeel('geesten')
    ? gkT(
        ': je geest rijdt de volgende keer mee',
        ': your ghost races with you next time',
        ': dein Geist fährt beim nächsten Mal mit',
        ': tu fantasma correrá contigo la próxima vez',
      )
    : '');

/** What features add below the line: rewards, challenges. In order. */
export const RESULT = new PartList<RaceResult, HTMLElement>();

/** Fills the result screen and shows it. Names and texts go in as text. */
export function showResult(result: RaceResult): void {
  const { race, gehaald, tijd, positie, score, fastestLap, record } = result;
  const name = __t(race.circuitDef.naam);
  // The style sheet draws a medal with the place over it.
  const draw = mustFind('res-icon');
  setText(draw, gehaald ? '🏁' : '🔧');
  draw.dataset.plaats = gehaald ? String(positie) : '–';
  setText(mustFind('res-time'), gehaald ? formatTime(tijd) : '—');

  const line = mustFind('res-line');
  line.replaceChildren(
    gehaald
      ? `${__t('Gefinisht op')} ${name} · ${__t('positie')} ${positie}/${race.cars.length} · ${__t('score')}\u00a0${score}`
      : `${__t('Niet gefinisht op')} ${name}.`,
  );

  const extra = mustFind('res-beloning');
  extra.replaceChildren();
  const about = mustFind('res-feiten');
  about.replaceChildren();
  const facts = make('div', { klasse: 'res-feiten' });
  if (gehaald)
    facts.append(
      factElement(gkT('Plaats', 'Place', 'Platz', 'Puesto'), `${positie}/${race.cars.length}`),
    );
  const medal = gehaald && medalOf(race);
  if (medal) {
    const { icoon, naam } = medal;
    facts.append(factElement(gkT('Medaille', 'Medal', 'Medaille', 'Medalla'), `${icoon} ${naam}`));
  }
  if (fastestLap !== null && race.kind.has.laps)
    facts.append(
      factElement(
        gkT('Snelste ronde', 'Best lap', 'Schnellste Runde', 'Mejor vuelta'),
        formatTime(fastestLap),
      ),
    );
  if (gehaald) facts.append(factElement(gkT('Score', 'Score', 'Punkte', 'Puntos'), String(score)));
  if (facts.childNodes.length > 0) about.append(facts);
  if (record?.totaal) {
    const was = record.oud ? ` (${__t('was')} ${formatTime(record.oud.tijd)})` : '';
    // Records are kept by level: one on another may be faster.
    const words = withLevel(__t('Nieuw persoonlijk record'), race.circuitDef.id, race.niveau);
    about.append(make('p', { klasse: 'res-record' }, makeIcon('trofeeen'), `${words}${was}`));
  }
  if (record?.ronde && race.kind.has.laps)
    about.append(
      make('p', {
        klasse: 'res-ronde',
        tekst: fastestEver(race),
      }),
    );
  RESULT.run(result, extra);
  extra.hidden = extra.childNodes.length === 0;
  showScreen('scr-result');
  fitResult();
  // The first of the row is what one would do next.
  const next = mustFind('btn-volgende');
  (next.hidden ? mustFind('btn-opnieuw') : next).focus({ preventScroll: true });
}
