import type { CarState, RaceState } from './types';

/** The cars as they stand on the podium: by finish time, then by distance. */
export const volgorde = (race: RaceState): CarState[] =>
  [...race.cars].sort((a, b) => {
    if (a.finished && b.finished) return a.finishTime - b.finishTime;
    if (a.finished !== b.finished) return a.finished ? -1 : 1;
    return b.distance - a.distance;
  });
