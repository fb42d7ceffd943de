/**
 * What one sees from the road between and over the houses. Most houses stand behind others, and are
 * only drawn for a camera that looks down on the city; most of the rest is hidden at any one place.
 */
import type { PathSample } from '../../track/model/types';

/** Side of the squares in which houses are looked up (m), and of the areas in which all else is. */
const SQUARE = 8;
export const AREA = 32;
/** One looks around from every so many samples, in so many directions, so far (m). */
const EVERY = 6;
const WAYS = 360;
const FAR = 1300;
/** By turns on one and the other side of the road (m along x and z). */
const ASIDE = 4;
/** The highest that a camera behind a car gets over the road (m). */
export const EYE = 5;
/** Something counts as seen from this much below what hides it (tangent of the angle; at most m). */
const SLACK = 0.02;
const SLACK_MOST = 8;
/** Signs and masts stand out above the highest roof by up to this (m). */
const ABOVE_ROOFS = 15;
/** Farther than this from the nearest place of which it is known what one sees, all is drawn (m). */
const BESIDE = 17;

type Place = Pick<PathSample, 'x' | 'y' | 'z'>;

/** What is asked of a house. */
interface Standing {
  /** x0, z0, x1, z1 (m) */
  at: readonly [number, number, number, number];
  y: number;
  high: number;
  shape: string;
  model?: unknown;
}

/** How high a house is as wide as its plot: towers and gables are narrower above. */
const solid = ({ high, shape, model }: Standing): number =>
  model || shape === 'tower' ? 0.55 * high : high;

export interface Sights {
  /** the houses that stand out between or over those before them, seen from anywhere on the road */
  houses: ReadonlySet<Standing>;
  places: readonly Place[];
  /** the areas of 32 m: where they begin, and how many there are along x and z */
  x0: number;
  z0: number;
  wide: number;
  deep: number;
  /** for each place: above which height something in an area is seen (m) */
  lowest: readonly Float32Array[];
}

export function lookAround(houses: readonly Standing[], samples: readonly Place[]): Sights {
  const xs = houses.flatMap(({ at }) => [at[0], at[2]]);
  const zs = houses.flatMap(({ at }) => [at[1], at[3]]);
  const least = (list: readonly number[]) => list.reduce((a, b) => Math.min(a, b), Infinity);
  const most = (list: readonly number[]) => list.reduce((a, b) => Math.max(a, b), -Infinity);
  const begin = (v: number) => AREA * Math.floor((v - SQUARE) / AREA);
  const [x0, z0] = [begin(least(xs)), begin(least(zs))];
  const areas = (v: number) => Math.ceil((v + SQUARE) / AREA);
  const [aWide, aDeep] = [areas(most(xs) - x0), areas(most(zs) - z0)];
  const per = AREA / SQUARE;
  const [wide, deep] = [per * aWide, per * aDeep];
  const tallest = most(houses.map(({ y, high }) => y + high)) + ABOVE_ROOFS;

  /** what stands in each square, and how high it hides what lies behind */
  const inside: (number[] | undefined)[] = Array.from({ length: wide * deep });
  const tops = Float32Array.from(houses, ({ y, high }) => y + high);
  const walls = new Float32Array(wide * deep).fill(-Infinity);
  houses.forEach((house, nr) => {
    const { at, y } = house;
    for (let a = Math.floor((at[0] - x0) / SQUARE); a <= (at[2] - x0) / SQUARE; a++) {
      for (let b = Math.floor((at[1] - z0) / SQUARE); b <= (at[3] - z0) / SQUARE; b++) {
        const k = a * deep + b;
        (inside[k] ??= []).push(nr);
        const [mx, mz] = [x0 + (a + 0.5) * SQUARE, z0 + (b + 0.5) * SQUARE];
        if (mx > at[0] && mx < at[2] && mz > at[1] && mz < at[3])
          walls[k] = Math.max(walls[k], y + solid(house));
      }
    }
  });

  const seen = new Uint8Array(houses.length);
  const look = (x: number, eye: number, z: number, way: number, lowest: Float32Array): void => {
    const dx = Math.cos(way) * SQUARE;
    const dz = Math.sin(way) * SQUARE;
    let hidden = -1;
    for (let step = 0; step < FAR / SQUARE; step++) {
      const far = Math.max(1, step * SQUARE);
      if ((tallest - eye) / far < hidden) return;
      const a = Math.floor((x + dx * step - x0) / SQUARE);
      const b = Math.floor((z + dz * step - z0) / SQUARE);
      if (a < 0 || b < 0 || a >= wide || b >= deep) continue;
      const area = Math.floor(a / per) * aDeep + Math.floor(b / per);
      const low = eye + hidden * far - Math.min(SLACK * far, SLACK_MOST);
      if (low < lowest[area]) lowest[area] = low;
      const k = a * deep + b;
      const here = inside[k];
      if (!here) continue;
      for (let n = 0; n < here.length; n++) if (tops[here[n]] > low) seen[here[n]] = 1;
      hidden = Math.max(hidden, (walls[k] - eye) / far);
    }
  };
  const places = samples.filter((_, i) => i % EVERY === 0);
  const lowest = places.map(({ x, y, z }, nr) => {
    const list = new Float32Array(aWide * aDeep).fill(Infinity);
    const aside = nr % 2 ? ASIDE : -ASIDE;
    for (let k = 0; k < WAYS; k++)
      look(x + aside, y + EYE, z + aside, (2 * Math.PI * k) / WAYS, list);
    // Nobody looked farther.
    for (let a = 0; a < aWide; a++)
      for (let b = 0; b < aDeep; b++)
        if (Math.hypot(x0 + (a + 0.5) * AREA - x, z0 + (b + 0.5) * AREA - z) > FAR - AREA)
          list[a * aDeep + b] = -Infinity;
    return list;
  });
  return {
    houses: new Set(houses.filter((_, nr) => seen[nr])),
    places,
    x0,
    z0,
    wide: aWide,
    deep: aDeep,
    lowest,
  };
}

/** The place nearest to a camera; -1 above the road, or away from it, where all may be in sight. */
export function sightPlace({ places }: Sights, x: number, y: number, z: number): number {
  let best = -1;
  let off = BESIDE * BESIDE;
  for (let k = 0; k < places.length; k++) {
    const p = places[k];
    const d = (p.x - x) ** 2 + (p.z - z) ** 2;
    if (d >= off || y > p.y + EYE + 1) continue;
    off = d;
    best = k;
  }
  return best;
}

/** The number of the area of a point; -1 outside all of them. */
export function areaOf({ x0, z0, wide, deep }: Sights, x: number, z: number): number {
  const a = Math.floor((x - x0) / AREA);
  const b = Math.floor((z - z0) / AREA);
  return a < 0 || b < 0 || a >= wide || b >= deep ? -1 : a * deep + b;
}

/** Whether something so high in an area is seen from near a place. */
export function isSeen({ lowest }: Sights, place: number, area: number, top: number): boolean {
  const n = lowest.length;
  return (
    area < 0 ||
    top > lowest[place][area] ||
    top > lowest[(place + 1) % n][area] ||
    top > lowest[(place + n - 1) % n][area]
  );
}
