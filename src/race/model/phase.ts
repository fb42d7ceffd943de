/** Where a race stands, for everything that goes by it. */
import type { RaceState } from './types';

/** It moves or waits for green: past the start card and not yet done. */
export const inRace = (race: RaceState | null): race is RaceState =>
  race !== null && !race.raceDone && race.introT <= 0;

/** The start card waits for the player. */
export const onStartCard = (race: RaceState): boolean => !race.raceDone && race.introT > 0;
