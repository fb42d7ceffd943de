/** Coins and gold rings of a stunt track: which there are, and what taking one brings. */
import type { Vec3 } from '../../core/base/math';
import { __t } from '../../core/base/text';
import type { CarState, RaceState } from '../../race/model/types';
import { geefRaceMunten } from '../../race/rules/coins';
import { punt } from '../point';
import type { StuntTrack } from '../types';
import { isTruck, tell, trackOf } from './model';

/** How near the truck must come (m, squared), and how high things float above the road (m). */
const REACH = { munten: 6.5, ringen: 16 };
const HIGH = { munten: 1.2, ring: 1 };
const RING_COINS = 5;

export interface Treasure {
  pos: Vec3;
  /** distance along the track (m) */
  s: number;
  weg: boolean;
}

export interface Treasures {
  munten: Treasure[];
  ringen: Treasure[];
}

const treasures = new WeakMap<RaceState, Treasures>();

const float = (track: StuntTrack, s: number, x: number, up: number): Treasure => {
  const { p, r, u } = punt(track, s);
  return { s, weg: false, pos: [0, 1, 2].map((k) => p[k] + r[k] * x + u[k] * up) as Vec3 };
};

/** What lies on the track of a race; nothing hangs where the road is missing. */
export function treasuresOf(race: RaceState): Treasures {
  let t = treasures.get(race);
  if (!t) {
    const track = trackOf(race);
    const { munten, ringen } = track.extra;
    t = {
      munten: munten
        .filter(({ s }) => !punt(track, s).gat)
        .map(({ s, x }) => float(track, s, x, HIGH.munten)),
      ringen: ringen.map(({ s, h }) => float(track, s, 0, h + HIGH.ring)),
    };
    treasures.set(race, t);
  }
  return t;
}

const near = ({ pos: [x, y, z] }: Treasure, p: Vec3, reach: number): boolean =>
  (x - p[0]) ** 2 + (y - p[1]) ** 2 + (z - p[2]) ** 2 < reach;

/** One step of the player's truck: takes what it touches, on the road or in flight. */
export function s3Pakken(race: RaceState, car: CarState = race.cars[0]): void {
  if (!isTruck(car) || car.finished) return;
  const { munten, ringen } = treasuresOf(race);
  const { pos } = car.s3a;
  for (const coin of munten) {
    if (coin.weg || !near(coin, pos, REACH.munten)) continue;
    coin.weg = true;
    geefRaceMunten(race, 1, 'munt');
  }
  for (const ring of ringen) {
    if (ring.weg || !near(ring, pos, REACH.ringen)) continue;
    ring.weg = true;
    geefRaceMunten(race, RING_COINS, 'ring');
    tell(race, __t('GOUDEN RING!'), `+${RING_COINS} 🪙`, 1.2, '#facc15');
  }
}
