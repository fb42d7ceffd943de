/** Where a landmark belongs: how far a place is from the road, and what lies ahead of its straights. */
import type { PathSample, TrackPath } from '../../track/model/types';

type Samples = Pick<TrackPath, 'samples'>;

/**
 * Side of the cells into which every second sample is sorted (m), and how many are searched each way.
 * Placements hang on both: beyond 80 m the answer depends on where a place lies in its cell.
 */
const CELL = 40;
const REACH = 2;
const NOWHERE = 1e9;

const cellOf = (x: number, z: number): number => x * 100003 + z;

let known: { path: Samples; cells: Map<number, PathSample[]> } | undefined;

function sortSamples(path: Samples): Map<number, PathSample[]> {
  const cells = new Map<number, PathSample[]>();
  for (let i = 0; i < path.samples.length; i += 2) {
    const s = path.samples[i];
    const key = cellOf(Math.floor(s.x / CELL), Math.floor(s.z / CELL));
    const cell = cells.get(key);
    if (cell) cell.push(s);
    else cells.set(key, [s]);
  }
  return cells;
}

/** Distance to the road (m), or 1e9 far away from it. */
export function gk216BaanAf(path: Samples, x: number, z: number): number {
  if (known?.path !== path) known = { path, cells: sortSamples(path) };
  const cx = Math.floor(x / CELL);
  const cz = Math.floor(z / CELL);
  let best = NOWHERE;
  for (let a = cx - REACH; a <= cx + REACH; a++)
    for (let b = cz - REACH; b <= cz + REACH; b++)
      for (const s of known.cells.get(cellOf(a, b)) ?? [])
        best = Math.min(best, Math.hypot(s.x - x, s.z - z));
  return best;
}

/** The end of a straight, the level direction in which one drives there, and its length (m). */
export interface TrackStraight {
  x: number;
  z: number;
  dx: number;
  dz: number;
  len: number;
}

/** A straight bends less than this in all (rad), and is longer than this (m). */
const BENDS = 0.06;
const LEAST = 120;

/** The longest straights of a lap, the longest first. One through the start line counts as two. */
export function gk216Rechte({ samples, totalLength }: TrackPath, most = 4): TrackStraight[] {
  const n = samples.length;
  const step = totalLength / n;
  const found: TrackStraight[] = [];
  const turned = (a: PathSample, b: PathSample): number =>
    Math.abs(Math.atan2(Math.sin(a.heading - b.heading), Math.cos(a.heading - b.heading)));
  for (let first = 0, i = 1; i <= n; i++) {
    if (i < n && turned(samples[i], samples[first]) <= BENDS) continue;
    const len = (i - 1 - first) * step;
    const [from, to] = [samples[first], samples[i - 1]];
    first = i;
    if (len <= LEAST) continue;
    const way = Math.hypot(to.x - from.x, to.z - from.z) || 1;
    found.push({ x: to.x, z: to.z, dx: (to.x - from.x) / way, dz: (to.z - from.z) / way, len });
  }
  return found.sort((a, b) => b.len - a.len).slice(0, most);
}

/** The rectangle that a city's streets fill (m). */
export interface Grid {
  x0: number;
  x1: number;
  z0: number;
  z1: number;
}

/** Steps beyond a straight's end, and how far outside the grid they lead (m). */
const STEP = 20;
const STEPS = 400;

/** The place that one sees straight ahead from a straight, so many metres beyond the city. */
export function gk216Vooruit(
  { x0, x1, z0, z1 }: Grid,
  { x, z, dx, dz }: TrackStraight,
  extra = 120,
): [x: number, z: number] {
  let k = 1;
  const outside = (): boolean => {
    const px = x + dx * STEP * k;
    const pz = z + dz * STEP * k;
    return px < x0 - STEP || px > x1 + STEP || pz < z0 - STEP || pz > z1 + STEP;
  };
  while (k < STEPS && !outside()) k++;
  const far = STEP * k + (extra || 120);
  return [x + dx * far, z + dz * far];
}
