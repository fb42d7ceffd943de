/** Where the flight over a circuit goes, and where its title stands. */
import { mixc, smooth01, type Vec3 } from '../core/base/math';
import { ownValue } from '../core/base/storage';
import type { RaceState } from '../race/model/types';
import { huidigLandschap } from '../track/land/landscape';
import { sampleAt } from '../track/model/path';
import type { TrackPath } from '../track/model/types';

/** Sets out and arrives gently; t from 0 to 1. */
export const _zacht = (t: number): number => smooth01(0, 1, t);

/** A point of the track: so far along it, to the driver's right, and above it (m). */
export function _plekOp({ path }: RaceState, d: number, right: number, up: number): Vec3 {
  const s = sampleAt(path, d);
  return [s.x - s.right[0] * right, s.y + up, s.z - s.right[2] * right];
}

/** Height of whatever ground is higher there, or less than anything without a world (m). */
export const groundAt = (x: number, z: number): number => {
  const L = huidigLandschap;
  if (!L) return Number.NEGATIVE_INFINITY;
  return Math.max(L.hoogte(x, z).y, L.meshY?.(x, z) ?? Number.NEGATIVE_INFINITY);
};

/** The title is this far along the lap, and so far from where one first sees it (m). */
const TITLE_AT = 0.42;
const SEEN_FROM = 320;
/** Where houses would stand before or behind it: another share of the lap, and so much higher (m). */
const IN_TOWN: Readonly<Record<string, { at: number; up: number }>> = {
  'gp-monaco': { at: 0.65, up: 26 },
};
/** Half the width of the title and of the line below it (m), and the ground that each needs under it. */
const LETTERS = [
  [30, 12],
  [19, 19],
] as const;

/** Between the houses of a city the words have less room, and one looks along a street. */
const CITY_SIZE = 0.6;

/** A stunt road turns upwards and has gates: this much above each piece of it so near (m). */
const OVER_STUNTS = 34;
const ROAD_NEAR = 34;

/** Where the road runs straightest for as far as one looks; not around the start (m). */
function straightest(path: TrackPath): number {
  const L = path.totalLength;
  let best = { d: TITLE_AT * L, bend: Number.POSITIVE_INFINITY };
  for (let d = 0.25 * L; d < 0.8 * L; d += 20) {
    const a = sampleAt(path, d);
    const b = sampleAt(path, d + SEEN_FROM);
    const half = sampleAt(path, d + SEEN_FROM / 2);
    const bend = Math.hypot((a.x + b.x) / 2 - half.x, (a.z + b.z) / 2 - half.z);
    if (bend < best.bend - 0.1) best = { d, bend };
  }
  return best.d;
}

export interface TitlePlan {
  /** 1 in the open */
  size: number;
  /** where the camera begins and ends */
  startA: Vec3;
  eindA: Vec3;
  place: Vec3;
  /** turn of the letters toward the camera (rad) */
  turn: number;
}

/** High enough that no hill stands before the letters or in them. */
export function planTitle({ path, circuitDef }: RaceState, p0: number): TitlePlan {
  const inCity = circuitDef.soort === 'stad';
  const size = inCity ? CITY_SIZE : 1;
  const aside = inCity ? 0 : 18;
  const { at, up } = ownValue(IN_TOWN, circuitDef.id) ?? { at: TITLE_AT, up: 0 };
  const d = inCity ? straightest(path) : p0 + at * path.totalLength;
  const from = sampleAt(path, d);
  const to = sampleAt(path, d + SEEN_FROM);
  const startA: Vec3 = [
    from.x - aside * from.right[0],
    from.y + 42 * size,
    from.z - aside * from.right[2],
  ];
  const [dx, dz] = [to.x - startA[0], to.z - startA[2]];
  const far = Math.hypot(dx, dz) || 1;
  let high = Math.max(from.y, to.y) + 24 + up;
  for (let k = 0; k <= 10; k++) {
    const [x, , z] = mixc(startA, [to.x, 0, to.z], k / 10);
    high = Math.max(high, groundAt(x, z) + (k > 6 ? 19 : 14));
  }
  for (const [side, room] of LETTERS)
    for (const s of [-side, -side / 2, side / 2, side])
      high = Math.max(high, groundAt(to.x - (s * dz) / far, to.z + (s * dx) / far) + room);
  if (path.s3)
    for (const { x, y, z } of path.samples)
      if (Math.hypot(x - to.x, z - to.z) < ROAD_NEAR) high = Math.max(high, y + OVER_STUNTS);
  const near = (42 * size) / far;
  return {
    size,
    startA,
    eindA: [to.x - near * dx, high - 1, to.z - near * dz],
    place: [to.x, high, to.z],
    turn: Math.atan2(-dx, -dz),
  };
}
