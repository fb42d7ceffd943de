/** Long pieces of what runs along the road, where it is straight enough for them. */
import type { CrossLine } from './roadtables';

export interface Straight {
  /** how far a piece may be off beside the way and in height (m) */
  aside: number;
  high: number;
  /** the longest piece (samples) */
  longest: number;
}

/** For what lies on the road: it must not sink into it. */
export const ON_ROAD: Straight = { aside: 0.05, high: 0.008, longest: 8 };

/** A point beside the road: offset from its middle and height above it (m). */
export type BesideRoad = readonly [offset: number, height: number];

/** Where points lie in the world at a line across the road: x, y, z of each. */
export const pointsAt = ({ x, y, z, right }: CrossLine, points: readonly BesideRoad[]): number[] =>
  points.flatMap(([o, h]) => [x + right[0] * o, y + h, z + right[2] * o]);

/** Whether everything between two samples lies close to the straight way from one to the other. */
function isStraight(
  points: readonly (readonly number[])[],
  i: number,
  j: number,
  { aside, high }: Straight,
): boolean {
  const n = points.length;
  const [a, b] = [points[i], points[j % n]];
  for (let k = i + 1; k < j; k++) {
    const t = (k - i) / (j - i);
    const c = points[k % n];
    if (c.length !== a.length || c.length !== b.length) return false;
    for (let nr = 0; nr < c.length; nr++)
      if (Math.abs(a[nr] + (b[nr] - a[nr]) * t - c[nr]) > (nr % 3 === 1 ? high : aside))
        return false;
  }
  return true;
}

/**
 * From which sample to which each piece runs, over the samples `from` up to `end`. `points` are those
 * of each sample; a piece never runs past a sample that `breaks`.
 */
export function longPieces(
  points: readonly (readonly number[])[],
  [from, end]: readonly [number, number],
  how: Straight,
  breaks: (i: number) => boolean = () => false,
): [number, number][] {
  const n = points.length;
  const pieces: [number, number][] = [];
  for (let i = from, j = from; i < end; i = j) {
    j = i + 1;
    while (
      j < end &&
      j - i < how.longest &&
      !breaks(i % n) &&
      !breaks(j % n) &&
      isStraight(points, i, j + 1, how)
    )
      j++;
    pieces.push([i, j]);
  }
  return pieces;
}
