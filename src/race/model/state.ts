import type { RaceState } from './types';

/** The running race, or the last one; null before the first and after a crashed frame. */
export let state: RaceState | null = null;

/** Only the race set-up and the crash handling replace the race. */
export function zetState(nieuw: RaceState | null): void {
  state = nieuw;
}
