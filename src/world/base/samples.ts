/** Finds the samples of a road near a point. */

import type { PathSample } from '../../track/model/types';

/** Side of the ground cells into which the samples are sorted (m). */
const CELL = 16;

/** Whether a test holds for any road sample whose cell comes within r metres of a point. */
export type NearSamples = (
  x: number,
  z: number,
  r: number,
  test: (s: PathSample, i: number) => boolean,
) => boolean;

/** Finds the samples of a track near a point, those of a bridge and of the road below it alike. */
export function findSamples(samples: readonly PathSample[]): NearSamples {
  const key = (cx: number, cz: number) => cx * 65536 + cz;
  const cells = new Map<number, number[]>();
  samples.forEach((s, i) => {
    const k = key(Math.floor(s.x / CELL), Math.floor(s.z / CELL));
    const list = cells.get(k);
    if (list) list.push(i);
    else cells.set(k, [i]);
  });
  return (x, z, r, test) => {
    const x1 = Math.floor((x + r) / CELL);
    const z1 = Math.floor((z + r) / CELL);
    for (let cx = Math.floor((x - r) / CELL); cx <= x1; cx++) {
      for (let cz = Math.floor((z - r) / CELL); cz <= z1; cz++) {
        const list = cells.get(key(cx, cz));
        if (list?.some((i) => test(samples[i], i))) return true;
      }
    }
    return false;
  };
}

/** From this far a shadow can still fall into the square around a car on the road (m). */
const SHADOW_REACH = 78;

/** Whether the shadow of something so large can fall where cars drive. */
export function castsOnRoad(near: NearSamples, x: number, z: number, radius: number): boolean {
  const r = SHADOW_REACH + radius;
  return near(x, z, r, (s) => Math.hypot(s.x - x, s.z - z) < r);
}
