import type { PitSpot, TrackIndex, TrackPath } from '../../track/types';

/** Samples from the start line and sides to try, in order of preference. */
const KANDIDATEN: readonly (readonly [number, 1 | -1])[] = [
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
const AFSTANDEN = [30, 36, 44];
/** Half of the room the building needs, along and across (m). */
const LANGS = 26;
const DWARS = 7;
/** None of it lies within this of the middle of a road (m). */
const VRIJ = 15.5;

/** Room for the pit building near the start, clear of every stretch of road; null without any. */
export function zoekPitPlek(
  { samples }: Pick<TrackPath, 'samples'>,
  idx: TrackIndex,
): PitSpot | null {
  const n = samples.length;
  for (const [i, kant] of KANDIDATEN) {
    const { x, y, z, heading, right } = samples[((i % n) + n) % n];
    const fw = [Math.cos(heading), Math.sin(heading)] as const;
    for (const af of AFSTANDEN) {
      const mx = x + right[0] * kant * af;
      const mz = z + right[2] * kant * af;
      const past = [-1, -0.5, 0, 0.5, 1].every((u) =>
        [-1, 0, 1].every((v) => {
          const px = mx + fw[0] * LANGS * u + right[0] * DWARS * v;
          const pz = mz + fw[1] * LANGS * u + right[2] * DWARS * v;
          return idx(px, pz, 60).d > VRIJ;
        }),
      );
      if (past) return { x: mx, y, z: mz, heading, kant, fw, right };
    }
  }
  return null;
}
