/** The end of a race, whoever brings it about: finish, stop, restart, crash, the next start. */
import { PartList } from '../../core/base/parts';
import type { RaceState } from '../model/types';

/**
 * What a running race changed outside itself: sounds, overlays, flags. Each entry puts its own back.
 */
export const LEAVING = new PartList<RaceState>();

let running: RaceState | null = null;

/** From here on there is something to put back. */
export function raceBegan(race: RaceState): void {
  running = race;
}

/** Ends a race for good. Called again, or without a race, it does nothing. */
export function endRace(race: RaceState | null = running): void {
  if (race) {
    race.raceDone = true;
    race.pauze = false;
  }
  const left = running;
  running = null;
  if (left) LEAVING.run(left);
}
