/** The height of what is drawn at a point, so that things stand on it. */

import type { MeshData } from '../../core/shapes/mesh';
import type { Landscape } from '../../track/model/types';

/** Side of the ground cells into which the road's triangles are sorted (m). */
const CELL = 8;
/** The land around the circuit is level up to here; beyond it sinks toward its edge (m). */
const LEVEL_LAND = 370;

/**
 * Height of what is drawn at a point: the land, or the verge and its slope where they lie on top.
 * Things that stand on it neither float nor sink.
 */
export type Floor = (x: number, z: number) => number;

/** Whether a point lies on the land that is drawn, clear of its sunken rim. */
export const onLand = (L: Landscape, x: number, z: number): boolean =>
  x > L.minX - LEVEL_LAND &&
  x < L.maxX + LEVEL_LAND &&
  z > L.minZ - LEVEL_LAND &&
  z < L.maxZ + LEVEL_LAND;

/** Whether a point lies on the face of a wall, or at its edge: nothing stands or grows there. */
export function onWall(floor: Floor, x: number, z: number): boolean {
  const y = floor(x, z);
  return Math.abs(floor(x + 0.8, z) - y) + Math.abs(floor(x, z + 0.8) - y) > 1.6;
}

/** Ground steeper than this is bare sand or rock (rise over run), looked at over so many metres. */
const STEEP = 0.7;
const STEEP_OVER = 3;

/** Whether the ground is too steep for anything to take root. */
export function isSteep(floor: Floor, x: number, z: number): boolean {
  const [a, b] = [x - STEEP_OVER / 2, z - STEEP_OVER / 2];
  const y = floor(a, b);
  const rise = Math.hypot(floor(a + STEEP_OVER, b) - y, floor(a, b + STEEP_OVER) - y);
  return rise > STEEP * STEEP_OVER;
}

export function makeFloor(L: Landscape, road: MeshData): Floor {
  const { p, n, i } = road;
  const land = L.meshY ?? ((x, z) => L.hoogte(x, z).y);
  const cells = new Map<number, number[]>();
  const key = (cx: number, cz: number) => cx * 65536 + cz;
  for (let t = 0; t < i.length; t += 3) {
    const a = i[t] * 3;
    const b = i[t + 1] * 3;
    const c = i[t + 2] * 3;
    const flat = (p[b] - p[a]) * (p[c + 2] - p[a + 2]) - (p[c] - p[a]) * (p[b + 2] - p[a + 2]);
    if (Math.abs(flat) < 1e-3) continue;
    const x0 = Math.floor(Math.min(p[a], p[b], p[c]) / CELL);
    const x1 = Math.floor(Math.max(p[a], p[b], p[c]) / CELL);
    const z0 = Math.floor(Math.min(p[a + 2], p[b + 2], p[c + 2]) / CELL);
    const z1 = Math.floor(Math.max(p[a + 2], p[b + 2], p[c + 2]) / CELL);
    for (let cx = x0; cx <= x1; cx++) {
      for (let cz = z0; cz <= z1; cz++) {
        const list = cells.get(key(cx, cz));
        if (list) list.push(t);
        else cells.set(key(cx, cz), [t]);
      }
    }
  }

  return (x, z) => {
    const list = cells.get(key(Math.floor(x / CELL), Math.floor(z / CELL)));
    if (!list) return land(x, z);
    const tops: number[] = [land(x, z)];
    // What has a face that looks down is a bridge: nothing stands on it.
    let bridge = Infinity;
    for (const t of list) {
      const a = i[t] * 3;
      const b = i[t + 1] * 3;
      const c = i[t + 2] * 3;
      const ux = p[b] - p[a];
      const uz = p[b + 2] - p[a + 2];
      const vx = p[c] - p[a];
      const vz = p[c + 2] - p[a + 2];
      const det = ux * vz - vx * uz;
      const f = ((x - p[a]) * vz - vx * (z - p[a + 2])) / det;
      const g = (ux * (z - p[a + 2]) - (x - p[a]) * uz) / det;
      if (f < -1e-6 || g < -1e-6 || f + g > 1.000001) continue;
      const h = p[a + 1] + f * (p[b + 1] - p[a + 1]) + g * (p[c + 1] - p[a + 1]);
      if (n[a + 1] < 0) bridge = Math.min(bridge, h);
      else tops.push(h);
    }
    let y = tops[0];
    for (const h of tops) if (h > y && h < bridge) y = h;
    return y;
  };
}
