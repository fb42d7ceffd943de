import { PartList } from '../../core/parts';
import { inRace } from '../model/phase';
import { state } from '../model/state';
import type { RaceState } from '../model/types';
import { laatLos } from './held';

/** Opens and closes the pause of the running race. */

/** The pause opened or closed. */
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
