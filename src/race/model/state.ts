/** The race that runs. */
import type { RaceState } from './types';

/** From the first red light to the start (s). */
export const COUNTDOWN_TOTAL = 3.4;

/** The running race, or the last one; null before the first and after a crashed frame. */
export let state: RaceState | null = null;

/** Only the race set-up and the crash handling replace the race. */
export function setState(fresh: RaceState | null): void {
  state = fresh;
}

/** Only what the player drove himself is kept: records, ghosts, speed cameras. */
export const countsForPlayer = (race: RaceState): boolean => !race.selfDriving && !race.droveItself;
