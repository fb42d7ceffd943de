/** When a race calls for fireworks: its start, every lap of the player, and his finish. */

/** What it looks at of a race; the first car is the player's. */
export interface WatchedRace {
  countdown: number;
  introT: number;
  cars: readonly { lapTimes: readonly number[]; finished: boolean }[];
}

/** So many bursts, beginning so many seconds from now. */
export interface Salvo {
  count: number;
  delay: number;
}

const NONE: readonly Salvo[] = [];

/** Watches one race; each call returns what is due since the last one. */
export function occasions(): (race: WatchedRace) => readonly Salvo[] {
  let started = false;
  let laps = 0;
  let finished = false;
  return ({ countdown, introT, cars: [player] }) => {
    if (!player) return NONE;
    const driven = player.lapTimes.length;
    if (!started) {
      if (countdown > 0 || introT > 0) return NONE;
      started = true;
      laps = driven;
      return [{ count: 4, delay: 0 }];
    }
    if (player.finished) {
      if (finished) return NONE;
      finished = true;
      return [{ count: 6, delay: 1.2 }];
    }
    if (driven <= laps) return NONE;
    laps = driven;
    return [{ count: 3, delay: 0 }];
  };
}
