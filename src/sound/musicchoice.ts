/** The player's choice of race music. */
import { changeSettings, keuze, type Settings } from '../core/base/settings';
import { __t } from '../core/base/text';
import { showMessage } from '../race/model/feedback';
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
export const currentTrack = (): number =>
  Math.max(
    0,
    RACE_NUMMERS.findIndex(([id]) => id === (keuze.raceNummer ?? 'auto')),
  );

/** Chooses the track `steps` places further on, around the ends; `also` goes with it. */
export function stepTrack(steps: number, also: Partial<Settings> = {}): void {
  const n = RACE_NUMMERS.length;
  changeSettings({ ...also, raceNummer: RACE_NUMMERS[(currentTrack() + steps + n) % n][0] });
}

/** As loud as the music was before it was switched off. */
const asBefore = (): number => keuze._volMuziekWas || 7;

/** The next race music, told in the middle of the screen. */
export function volgendNummer(): void {
  stepTrack(1, { muziek: true, volMuziek: keuze.volMuziek === 0 ? asBefore() : keuze.volMuziek });
  if (!state || state.raceDone) return;
  const nr = currentTrack();
  const name = nr === 0 ? __t('Muziek van dit circuit') : __t(RACE_NUMMERS[nr][1]);
  showMessage(state, {
    tekst: `♪ ${name}`,
    sub: __t('Tik op ♪ voor het volgende nummer'),
    t: 1.8,
  });
}

/** Music off, or on again as loud as it was. */
export function toggleMusic(): void {
  const volume = keuze.volMuziek ?? 7;
  if (volume > 0 && keuze.muziek)
    changeSettings({ _volMuziekWas: volume, volMuziek: 0, muziek: false });
  else changeSettings({ volMuziek: asBefore(), muziek: true });
}
