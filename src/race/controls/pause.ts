import { PartList } from '../../core/parts';
import { state } from '../model/state';
import type { RaceState } from '../model/types';
import { laatLos } from './held';

/** A race that moves or waits for green: past the intro card and not yet done. */
export const inRace = (race: RaceState | null): race is RaceState =>
  race !== null && !race.raceDone && race.introT <= 0;

/** Called when the pause opens and closes; the pause screen and the sound enter themselves. */
export const PAUSE = new PartList<RaceState, boolean>();

/** Opens or closes the pause of the running race. */
export function togglePauze(): void {
  const race = state;
  if (!inRace(race)) return;
  race.pauze = !race.pauze;
  if (race.pauze) laatLos();
  PAUSE.run(race, race.pauze);
}

/** Something took the player's eyes off the road. */
export function pauzeer(): void {
  if (state && !state.pauze) togglePauze();
}
