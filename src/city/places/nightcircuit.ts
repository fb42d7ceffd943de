/**
 * A circuit through New York by night, with a road of its own and only the houses of the city: its
 * sights stand where a bend looks at them, and side streets lead off between the houses.
 */
import { kwaliteit } from '../../core/base/quality';
import type { MeshInstance } from '../../core/shapes/mesh';
import { sampleAt } from '../../track/model/path';
import type { Room } from '../../world/base/room';
import { drum, Sculpture } from '../../world/base/sculpture';
import { maakStoom, stoomTextuur } from '../../world/base/steam';
import type { Build, World } from '../../world/base/types';
import { gk216Vrijheid } from '../../world/dressing/statues';
import { festivalGround } from '../../world/festival/ground';
import { asModels } from '../../world/models/people';
import type { CityWorld, Plot } from '../base/site';
import { PAVEMENT_FROM } from './festival';
import {
  ballpark,
  FANS,
  FLAGS,
  HIGH,
  type Stand,
  sellHotDogs,
  silverTower,
  tallTower,
  wallOfScreens,
} from './newyork';
import { type Ahead, type Place, type Plan, withView } from './place';

/** Two towers and the wall of screens: from the road, and the radius of their ground (m). */
const AROUND = [
  [150, 26],
  [150, 24],
  [55, 26],
] as const;

/**
 * These stand right ahead of who drives toward a bend: so many metres after the start, how far on, and
 * the radius of their ground. From so far before them nothing hides them (m).
 */
const FACING = {
  lady: { after: 1150, on: 180, r: 68, view: 120, scale: 1.25 },
  ballpark: { after: 1400, on: 245, r: 62, view: 80, scale: 0.42 },
} as const;

function facing({ path }: World, { after, on }: (typeof FACING)[keyof typeof FACING]): Ahead {
  const { x, z, heading } = sampleAt(path, after);
  const [dx, dz] = [Math.cos(heading), Math.sin(heading)];
  return { x: x + on * dx, z: z + on * dz, dx, dz };
}

/**
 * Streets that lead off the road between its houses: how far apart on either side, where cars stand in
 * them from the middle of the road, and their room (m). So many metres at most they rise or fall there.
 */
const SIDE_STREET = { apart: 110, from: 40, cars: [23, 33], r: 6.2, slope: 2.5 } as const;

/** A point of one, so far from the middle of the road and to the side of its own. */
type SideStreet = (off: number, aside?: number) => MeshInstance & { rot: number };

function findStreets({ path, room, floor, L }: World): SideStreet[] {
  const { from, apart, cars, r, slope } = SIDE_STREET;
  const streets: SideStreet[] = [];
  for (const side of [1, -1])
    for (let d = from; d < path.totalLength - from; d += 6) {
      const s = sampleAt(path, d);
      const [ox, oz] = [side * s.right[0], side * s.right[2]];
      const at: SideStreet = (off, aside = 0) => {
        const [x, z] = [s.x + ox * off - oz * aside, s.z + oz * off + ox * aside];
        return { x, y: floor(x, z), z, rot: Math.atan2(-ox, -oz) };
      };
      const isFree = cars.every((off) => {
        const spot = at(off);
        return (
          room.isFree(spot, r) &&
          L.idx(spot.x, spot.z, 60).d > off - 1 &&
          [-r, 0, r].every((aside) => Math.abs(at(off, aside).y - s.y) < slope)
        );
      });
      if (!isFree) continue;
      for (const off of cars) room.claim(at(off), r);
      streets.push(at);
      d += apart;
    }
  return streets;
}

interface NightGround {
  plots: readonly Plot[];
  streets: readonly SideStreet[];
}
const nightGrounds = new WeakMap<Room, NightGround>();

/** Chosen before the houses along the road, which leave streets and views open. */
export function nightGround(w: World): undefined {
  const seen = Object.values(FACING).flatMap((at) => withView(facing(w, at), at.r, at.view));
  for (const plot of seen) w.room.claim(plot, plot.r);
  const { far } = festivalGround(w);
  const around = AROUND.flatMap(([from, r]) => {
    const spot = far(from, r);
    return spot ? [{ ...spot, r }] : [];
  });
  nightGrounds.set(w.room, { plots: [...around, ...seen], streets: findStreets(w) });
}

const standing =
  (nr: number, size: number, build: (w: CityWorld, at: Stand) => Build): Plan =>
  (w) => {
    const plot = w.site.sightPlots.at(nr);
    return plot && build(w, { ...plot, size });
  };

/** Of the ground around a point, the lowest and the highest (m). */
function heights({ ground }: CityWorld['site'], { x, z }: Ahead, r: number): [number, number] {
  const all = Array.from({ length: 48 }, (_, k) => {
    const [a, off] = [k * 0.4, (r * (1 + (k % 3))) / 3];
    return ground(x + off * Math.cos(a), z + off * Math.sin(a));
  });
  return [Math.min(...all), Math.max(...all)];
}

/** On land she has a pond around her. */
function ladyInPond(w: CityWorld): Build {
  const { scale, r } = FACING.lady;
  const at = facing(w, FACING.lady);
  const [, y] = heights(w.site, at, r);
  return () => {
    new Sculpture()
      .add(drum(r, r + 1, 8, 40), '#8d8676', [0, -3.2, 0], { glow: 0.3 })
      .add(drum(r - 1.5, r - 1.5, 0.2, 40), '#16506e', [0, 0.8, 0], { glow: 0.55 })
      .place(w.engine, w.groep, { x: at.x, y, z: at.z });
    const statue = gk216Vrijheid(scale, true);
    statue.position.set(at.x, y + 0.6, at.z);
    statue.rotation.y = Math.atan2(-at.dx, -at.dz);
    w.groep.add(statue);
  };
}

/** On a slope it stands level with the road above it. */
function hillPark(w: CityWorld): Build {
  const { scale, r } = FACING.ballpark;
  const at = facing(w, FACING.ballpark);
  const [low, y] = heights(w.site, at, r);
  const spot = { x: at.x, y, z: at.z, rot: Math.atan2(at.dx, at.dz), scale };
  return ballpark(w, spot, (y - low + 2) / scale);
}

/** By turns in the side streets, a taxi and something larger. */
const TRAFFIC = ['p_bus', 'c_police', 'c_firetruck', 'c_delivery'] as const;

/** In each side street two cars and a hydrant at its corner, in some a hot-dog cart or steam. */
function nightStreets(w: CityWorld): Build {
  const { common, groep, floor } = w;
  const streets = nightGrounds.get(w.room)?.streets ?? [];
  const [near, far] = SIDE_STREET.cars;
  const hydrants = streets.map((at) => at(PAVEMENT_FROM + 1, 5.4));
  common.models.push(...asModels(['ph_fire_hydrant'], hydrants, 0.9));
  streets.forEach((at, nr) => {
    for (const [k, car] of [at(near, -2.6), at(far, 2.6)].entries()) {
      const key = (nr + k) % 2 ? 'c_taxi' : TRAFFIC[nr % TRAFFIC.length];
      const rise = (dx: number, dz: number) =>
        (floor(car.x + dx, car.z + dz) - floor(car.x - dx, car.z - dz)) / 3;
      const lean = [rise(1.5, 0), rise(0, 1.5)] as const;
      common.models.push(...asModels([key], [{ ...car, lean }], HIGH[key]));
    }
  });
  const sell = sellHotDogs(
    w,
    streets.filter((_, nr) => nr % 2).map((at) => at(PAVEMENT_FROM + 2.2, 2.6)),
  );
  return () => {
    sell();
    const puff = stoomTextuur();
    // Each puff is a draw.
    const puffs = kwaliteit() === 'laag' ? 2 : 4;
    for (const at of streets.filter((_, nr) => nr % 3 === 0)) {
      const { x, y, z } = at(PAVEMENT_FROM + 3, 1.5);
      maakStoom(groep, x, y, z, puffs, false, puff);
    }
  };
}

export const NIGHT_CIRCUIT: Place = {
  ground: ({ room }) => nightGrounds.get(room)?.plots ?? [],
  landmarks: {
    'tallest tower': standing(0, 0.5, tallTower),
    'silver tower': standing(1, 0.5, silverTower),
    'wall of screens': standing(2, 1, wallOfScreens),
    'lady in her pond': ladyInPond,
  },
  festival: {
    flags: FLAGS,
    'street life': nightStreets,
    ballpark: hillPark,
    supporters: FANS,
  },
};
