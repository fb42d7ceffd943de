/** Finds room for the pit building. */

import type { PitSpot, TrackIndex, TrackPath } from '../../track/model/types';

/** Samples from the start line and sides to try, in order of preference. */
const CANDIDATES: readonly (readonly [number, 1 | -1])[] = [
  [-8, -1],
  [-8, 1],
  [-22, -1],
  [-22, 1],
  [8, -1],
  [8, 1],
  [-36, -1],
  [-36, 1],
];
/** Distances from the middle of the road (m). */
const DISTANCES = [30, 36, 44];
/** Half of the room the building needs, along and across (m). */
const ALONG = 26;
const ACROSS = 7;
/** None of it lies within this of the middle of a road (m). */
const CLEAR = 15.5;

/** Room for the pit building near the start, clear of every stretch of road; null without any. */
export function findPitSpot(
  { samples }: Pick<TrackPath, 'samples'>,
  idx: TrackIndex,
): PitSpot | null {
  const n = samples.length;
  for (const [i, kant] of CANDIDATES) {
    const { x, y, z, heading, right } = samples[((i % n) + n) % n];
    const fw = [Math.cos(heading), Math.sin(heading)] as const;
    for (const off of DISTANCES) {
      const mx = x + right[0] * kant * off;
      const mz = z + right[2] * kant * off;
      const fits = [-1, -0.5, 0, 0.5, 1].every((u) =>
        [-1, 0, 1].every((v) => {
          const px = mx + fw[0] * ALONG * u + right[0] * ACROSS * v;
          const pz = mz + fw[1] * ALONG * u + right[2] * ACROSS * v;
          return idx(px, pz, 60).d > CLEAR;
        }),
      );
      if (fits) return { x: mx, y, z: mz, heading, kant, fw, right };
    }
  }
  return null;
}
