/** Opens and closes the pause of the running race. */
import { playing } from '../../core/acts';
import { PartList } from '../../core/base/parts';
import { cardLost } from '../../core/picture/engine';
import { inRace } from '../model/phase';
import { state } from '../model/state';
import type { RaceState } from '../model/types';
import { letGo } from './held';

/** The pause opened or closed. */
export const PAUSE = new PartList<RaceState, boolean>();

/**
 * Opens or closes the pause of the running race; not while it rests for something else. Nobody drives
 * on without a picture.
 */
export function togglePauze(): void {
  const race = state;
  if (!inRace(race) || playing() || (race.pauze && cardLost())) return;
  race.pauze = !race.pauze;
  if (race.pauze) letGo();
  PAUSE.run(race, race.pauze);
}

/** Something took the player's eyes off the road. */
export function pauseRace(): void {
  if (state && !state.pauze) togglePauze();
}
