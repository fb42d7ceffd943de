import type { CarState, RaceState } from './types';

/** How far a car is in the race (m). */
export const driven = ({ distance, extra = 0 }: CarState): number => distance + extra;

/** The cars as they stand on the podium: by finish time, then by distance. */
export const volgorde = (race: RaceState): CarState[] =>
  [...race.cars].sort((a, b) => {
    if (a.finished && b.finished) return a.finishTime - b.finishTime;
    if (a.finished !== b.finished) return a.finished ? -1 : 1;
    return driven(b) - driven(a);
  });
