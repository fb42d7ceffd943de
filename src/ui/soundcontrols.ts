/*
 * Draws three volume sliders and a chooser for the race music into an element, and stores what is
 * changed there. A row reads its value from the settings when it is built; a click, an arrow key
 * or a button hands a new number to one function that limits and stores it. No row is updated in
 * place: new values show when the whole holder is drawn again, and the focus is carried over by
 * position.
 */
import { changeSettings, keuze } from '../core/settings';
import { __t } from '../core/text';
import { nummerNu, RACE_NUMMERS, stapNummer } from '../sound/musicchoice';
import { geluid } from '../sound/sound';
import { knop, maak } from './dom';

type Volume = 'volMuziek' | 'volMotor' | 'volEffecten';

const RIJEN: readonly [Volume, string][] = [
  ['volMuziek', 'Muziek'],
  ['volMotor', 'Motor'],
  ['volEffecten', 'Effecten'],
];
/** Steps that a row shows when nothing was ever chosen. */
const ONGEZET = 7;

/**
 * The limits are kept here alone, so the buttons can pass v - 1 at 0 or v + 1 at 10 as they are.
 * Music at 0 is also switched off, and a step above 0 switches it on again.
 */
function zetVolume(veld: Volume, n: number): void {
  const nieuw = Math.max(0, Math.min(10, n));
  changeSettings({
    [veld]: nieuw,
    ...(veld === 'volMuziek' ? { muziek: nieuw > 0 } : { geluid: true }),
  });
  geluid.ui('tab');
}

/** Draws the volumes and the choice of race music; a change draws them anew. */
export function tekenGeluidKnoppen(houder: Element): void {
  // The focus goes to the same control of the new drawing.
  const nr = [...houder.querySelectorAll('[tabindex], button')].indexOf(
    document.activeElement ?? houder,
  );
  houder.replaceChildren(...RIJEN.map(([veld, naam]) => volumeRij(veld, naam)), muziekRij());
  if (nr >= 0) houder.querySelectorAll<HTMLElement>('[tabindex], button')[nr]?.focus();
}

function volumeRij(veld: Volume, naam: string): HTMLElement {
  // Only null or undefined counts as not chosen, so a chosen 0 stays 0 and doesn't jump to 7.
  const v = keuze[veld] ?? (veld === 'volMuziek' && !keuze.muziek ? 0 : ONGEZET);
  const zet = (n: number): void => zetVolume(veld, n);
  const balk = maak('div', {
    klasse: 'balk',
    attr: {
      role: 'slider',
      tabindex: '0',
      'aria-label': __t(naam),
      'aria-valuemin': '0',
      'aria-valuemax': '10',
      'aria-valuenow': String(v),
    },
  });
  for (let n = 1; n <= 10; n++)
    balk.append(maak('i', { klasse: n <= v ? 'aan' : '', klik: () => zet(n === v ? n - 1 : n) }));
  balk.addEventListener('keydown', (e) => {
    const stap = { ArrowLeft: -1, ArrowDown: -1, ArrowRight: 1, ArrowUp: 1 }[e.key];
    if (!stap) return;
    e.preventDefault();
    zet(v + stap);
  });
  const stapKnop = (teken: string, woord: string, n: number): HTMLElement =>
    knop({
      tekst: teken,
      attr: { 'aria-label': `${__t(naam)} ${__t(woord)}` },
      klik: () => zet(n),
    });
  return maak(
    'div',
    { klasse: 'volume' },
    maak('span', { tekst: __t(naam) }),
    stapKnop('−', 'zachter', v - 1),
    balk,
    stapKnop('+', 'harder', v + 1),
  );
}

function muziekRij(): HTMLElement {
  const stap = (teken: string, woord: string, d: number): HTMLElement =>
    knop({
      tekst: teken,
      attr: { 'aria-label': __t(woord) },
      klik: () => {
        // The track name in the row is read once, while the row is built, so another track shows
        // only after a new drawing.
        stapNummer(d);
        geluid.ui('tab');
      },
    });
  return maak(
    'div',
    { klasse: 'volume' },
    maak('span', { tekst: __t('Racemuziek') }),
    stap('‹', 'Vorig nummer', -1),
    maak('span', {
      klasse: 'keus',
      tekst: __t(RACE_NUMMERS[nummerNu()][1]),
      attr: { role: 'status' },
    }),
    stap('›', 'Volgend nummer', 1),
  );
}
