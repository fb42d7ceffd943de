import { bewaak } from '../../core/guard';
import { inRace } from '../model/phase';
import { state } from '../model/state';
import type { RaceState } from '../model/types';
import { laatLos } from './held';

/** Opens and closes the pause of the running race. */

/** Called when the pause opens and closes; the pause screen and the sound enter themselves. */
export const OP_PAUZE: ((race: RaceState, open: boolean) => void)[] = [];

/** Opens or closes the pause of the running race. */
export function togglePauze(): void {
  const race = state;
  if (!inRace(race)) return;
  race.pauze = !race.pauze;
  if (race.pauze) laatLos();
  for (const werk of OP_PAUZE) bewaak('pauze', () => werk(race, race.pauze));
}

/** Something took the player's eyes off the road. */
export function pauzeer(): void {
  if (state && !state.pauze) togglePauze();
}
