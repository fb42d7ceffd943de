/** Opens and closes the pause of the running race. */
import { PartList } from '../../core/base/parts';
import { inRace } from '../model/phase';
import { state } from '../model/state';
import type { RaceState } from '../model/types';
import { letGo } from './held';

/** The pause opened or closed. */
export const PAUSE = new PartList<RaceState, boolean>();

/** Opens or closes the pause of the running race. */
export function togglePauze(): void {
  const race = state;
  if (!inRace(race)) return;
  race.pauze = !race.pauze;
  if (race.pauze) letGo();
  PAUSE.run(race, race.pauze);
}

/** Something took the player's eyes off the road. */
export function pauseRace(): void {
  if (state && !state.pauze) togglePauze();
}
