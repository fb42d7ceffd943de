/** Finds the road of a stunt track from the ground: several stretches may lie above each other. */
import type { StuntTrackPoint } from '../../types';

/** Side of the ground cells into which the points are sorted (m). */
const CELL = 16;

export type Visit = (q: StuntTrackPoint, i: number) => void;
export type NearRoad = (x: number, z: number, reach: number, visit: Visit) => void;

const key = (cx: number, cz: number): number => cx * 100003 + cz;

/** Visits every so manieth point whose cell comes within `reach` (m) of a place. */
export function nearRoad(
  pts: readonly StuntTrackPoint[],
  every: number,
  counts: (q: StuntTrackPoint) => boolean = (q) => !q.gat,
): NearRoad {
  const cells = new Map<number, number[]>();
  for (let i = 0; i < pts.length; i += every) {
    if (!counts(pts[i])) continue;
    const k = key(Math.floor(pts[i].p[0] / CELL), Math.floor(pts[i].p[2] / CELL));
    const cell = cells.get(k);
    if (cell) cell.push(i);
    else cells.set(k, [i]);
  }
  return (x, z, reach, visit) => {
    const x1 = Math.floor((x + reach) / CELL);
    const z0 = Math.floor((z - reach) / CELL);
    const z1 = Math.floor((z + reach) / CELL);
    for (let cx = Math.floor((x - reach) / CELL); cx <= x1; cx++)
      for (let cz = z0; cz <= z1; cz++)
        for (const i of cells.get(key(cx, cz)) ?? []) visit(pts[i], i);
  };
}

/** How far the nearest road is from a place (m), or from its edge; searched up to `reach`. */
export function roadDistance(near: NearRoad, reach: number, toEdge = false) {
  return (x: number, z: number): number => {
    let least = 1e9;
    near(x, z, reach, (q) => {
      const d = Math.hypot(x - q.p[0], z - q.p[2]) - (toEdge ? q.b / 2 : 0);
      if (d < least) least = d;
    });
    return least;
  };
}
