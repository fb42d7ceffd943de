import { bewaarKeuze, keuze } from '../core/settings';
import { __t } from '../core/text';
import { state } from '../race/model/state';

/** The race music one may choose: a slot, and what it is called. */
export const RACE_NUMMERS: readonly [string, string][] = [
  ['auto', 'Automatisch (per circuit)'],
  ['circuit-dag', 'Nummer 1 · Zonnig'],
  ['circuit-alpen', 'Nummer 2 · Bergen'],
  ['circuit-avond', 'Nummer 3 · Zonsondergang'],
  ['circuit-zand', 'Nummer 4 · Woestijn'],
  ['circuit-nacht', 'Nummer 5 · Nacht'],
  ['circuit-ijs', 'Nummer 6 · IJsland'],
];

/** The place of the present choice in the list; one that isn't there counts as the first. */
export const nummerNu = (): number =>
  Math.max(
    0,
    RACE_NUMMERS.findIndex(([id]) => id === (keuze.raceNummer ?? 'auto')),
  );

/** Chooses the track `d` places further on, around the ends. */
export function stapNummer(d: number): void {
  const n = RACE_NUMMERS.length;
  keuze.raceNummer = RACE_NUMMERS[(nummerNu() + d + n) % n][0];
}

/** The next race music, told in the middle of the screen. */
export function volgendNummer(): void {
  stapNummer(1);
  keuze.muziek = true;
  if (keuze.volMuziek === 0) keuze.volMuziek = keuze._volMuziekWas || 7;
  bewaarKeuze();
  if (!state || state.raceDone) return;
  const nr = nummerNu();
  const naam = nr === 0 ? __t('Muziek van dit circuit') : __t(RACE_NUMMERS[nr][1]);
  state.melding = {
    tekst: `♪ ${naam}`,
    sub: __t('Tik op ♪ voor het volgende nummer'),
    t: 1.8,
  };
}

/** Music off, or on again as loud as it was. */
export function wisselMuziek(): void {
  const v = keuze.volMuziek ?? 7;
  if (v > 0 && keuze.muziek) {
    keuze._volMuziekWas = v;
    keuze.volMuziek = 0;
    keuze.muziek = false;
  } else {
    keuze.volMuziek = keuze._volMuziekWas || 7;
    keuze.muziek = true;
  }
  bewaarKeuze();
}
