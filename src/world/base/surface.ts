import type { MeshData } from '../../core/mesh';
import type { Landscape } from '../../track/types';

/** Side of the ground cells into which the road's triangles are sorted (m). */
const CEL = 8;
/** The land around the circuit is level up to here; beyond it sinks toward its edge (m). */
const LAND = 370;

/**
 * Height of what is drawn at a point: the land, or the verge and its slope where they lie on top.
 * Things that stand on it neither float nor sink.
 */
export type Vloer = (x: number, z: number) => number;

/** Whether a point lies on the land that is drawn, clear of its sunken rim. */
export const opLand = (L: Landscape, x: number, z: number): boolean =>
  x > L.minX - LAND && x < L.maxX + LAND && z > L.minZ - LAND && z < L.maxZ + LAND;

/** Whether a point lies on the face of a wall, or at its edge: nothing stands or grows there. */
export function opMuur(vloer: Vloer, x: number, z: number): boolean {
  const y = vloer(x, z);
  return Math.abs(vloer(x + 0.8, z) - y) + Math.abs(vloer(x, z + 0.8) - y) > 1.6;
}

export function maakVloer(L: Landscape, baan: MeshData): Vloer {
  const { p, n, i } = baan;
  const land = L.meshY ?? ((x, z) => L.hoogte(x, z).y);
  const cellen = new Map<number, number[]>();
  const sleutel = (cx: number, cz: number) => cx * 65536 + cz;
  for (let t = 0; t < i.length; t += 3) {
    const a = i[t] * 3;
    const b = i[t + 1] * 3;
    const c = i[t + 2] * 3;
    const plat = (p[b] - p[a]) * (p[c + 2] - p[a + 2]) - (p[c] - p[a]) * (p[b + 2] - p[a + 2]);
    if (Math.abs(plat) < 1e-3) continue;
    const x0 = Math.floor(Math.min(p[a], p[b], p[c]) / CEL);
    const x1 = Math.floor(Math.max(p[a], p[b], p[c]) / CEL);
    const z0 = Math.floor(Math.min(p[a + 2], p[b + 2], p[c + 2]) / CEL);
    const z1 = Math.floor(Math.max(p[a + 2], p[b + 2], p[c + 2]) / CEL);
    for (let cx = x0; cx <= x1; cx++) {
      for (let cz = z0; cz <= z1; cz++) {
        const lijst = cellen.get(sleutel(cx, cz));
        if (lijst) lijst.push(t);
        else cellen.set(sleutel(cx, cz), [t]);
      }
    }
  }

  return (x, z) => {
    const lijst = cellen.get(sleutel(Math.floor(x / CEL), Math.floor(z / CEL)));
    if (!lijst) return land(x, z);
    const toppen: number[] = [land(x, z)];
    // What has a face that looks down is a bridge: nothing stands on it.
    let brug = Infinity;
    for (const t of lijst) {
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
      if (n[a + 1] < 0) brug = Math.min(brug, h);
      else toppen.push(h);
    }
    let y = toppen[0];
    for (const h of toppen) if (h > y && h < brug) y = h;
    return y;
  };
}
