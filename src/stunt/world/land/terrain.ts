/**
 * The heights of the land around a stunt track: dams under low roads, ravines under gaps, hills farther
 * out. The same track always lies in the same land; nothing is drawn here.
 */
import { clamp } from '../../../core/base/math';
import type { StuntTrack } from '../../types';
import type { Land } from './lands';

/** Land beyond the outermost road (m). */
const MARGE = 260;
/** Least side of a cell (m), and the most cells along a side. */
const CELL = { least: 5, most: 300 };
/** Every so many points of the track one shapes the land. */
const EVERY = 2;
/** Up to here the distance to the road is measured, beyond it spreads from node to node (m). */
const REACH = 48;
/** Room under the road (m), beside it, and how steeply the ground may rise away from it. */
const CUT = { below: 3.3, aside: 1.5, rise: 0.35 };
/** Dams carry level road with rails that lies lower than this (m); they end in a slope. */
const DAM = { highest: 15, below: 2.9, aside: 0.6, slope: 0.62, along: 1.6, upright: 0.85 };
/** Hills begin so far from the road and stand whole so much farther (m). */
const HILLS = { from: 32, over: 125, grow: 120, growOver: 220 };

export interface StuntBox {
  minX: number;
  maxX: number;
  minZ: number;
  maxZ: number;
}

export interface StuntTerrain {
  /** m; -0.3 beyond the land */
  hoogte: (x: number, z: number) => number;
  /** height and distance to the road (m) at each node, row after row along x */
  heights: Float32Array;
  away: Float32Array;
  nx: number;
  nz: number;
  x0: number;
  z0: number;
  cel: number;
}

/** Height of the plain around the land (m). */
export const PLAIN = -0.3;

export function boxOf({ pts }: StuntTrack): StuntBox {
  const box = { minX: Infinity, maxX: -Infinity, minZ: Infinity, maxZ: -Infinity };
  for (const { p } of pts) {
    box.minX = Math.min(box.minX, p[0]);
    box.maxX = Math.max(box.maxX, p[0]);
    box.minZ = Math.min(box.minZ, p[2]);
    box.maxZ = Math.max(box.maxZ, p[2]);
  }
  return box;
}

/** Carries distances on from node to node, in two sweeps. */
export function spread(away: Float32Array, nx: number, nz: number, cel: number): void {
  const askew = Math.SQRT2 * cel;
  const take = (k: number, from: number, step: number): void => {
    if (away[from] + step < away[k]) away[k] = away[from] + step;
  };
  for (const way of [1, -1]) {
    const end = (n: number) => (way > 0 ? 0 : n - 1);
    for (let j = end(nz), b = 0; b < nz; b++, j += way)
      for (let i = end(nx), a = 0; a < nx; a++, i += way) {
        const k = j * nx + i;
        if (a > 0) take(k, k - way, cel);
        if (b === 0) continue;
        const back = k - way * nx;
        take(k, back, cel);
        if (a > 0) take(k, back - way, askew);
        if (a < nx - 1) take(k, back + way, askew);
      }
  }
}

export function s3Terrein(track: StuntTrack, land: Land, box = boxOf(track)): StuntTerrain {
  const wide = box.maxX - box.minX + 2 * MARGE;
  const deep = box.maxZ - box.minZ + 2 * MARGE;
  const cel = Math.max(CELL.least, Math.round(Math.max(wide, deep) / CELL.most));
  const [x0, z0] = [box.minX - MARGE, box.minZ - MARGE];
  const nx = Math.ceil(wide / cel) + 1;
  const nz = Math.ceil(deep / cel) + 1;
  const away = new Float32Array(nx * nz).fill(1e9);
  const ceiling = new Float32Array(nx * nz).fill(1e9);
  const dam = new Float32Array(nx * nz);

  for (let s = 0; s < track.pts.length; s += EVERY) {
    const { p, t, u, r, b, rand, gat, el } = track.pts[s];
    const edge = b / 2 + 1;
    const under = p[1] - CUT.below - Math.abs(r[1]) * edge;
    const carries = rand && !gat && !el && u[1] > DAM.upright && p[1] < DAM.highest;
    const level = Math.hypot(t[0], t[2]) || 1;
    const [hx, hz] = [t[0] / level, t[2] / level];
    const i1 = Math.min(nx - 1, Math.floor((p[0] + REACH - x0) / cel));
    const j1 = Math.min(nz - 1, Math.floor((p[2] + REACH - z0) / cel));
    for (let j = Math.max(0, Math.ceil((p[2] - REACH - z0) / cel)); j <= j1; j++)
      for (let i = Math.max(0, Math.ceil((p[0] - REACH - x0) / cel)); i <= i1; i++) {
        const dx = x0 + i * cel - p[0];
        const dz = z0 + j * cel - p[2];
        const d = Math.sqrt(dx * dx + dz * dz);
        const k = j * nx + i;
        if (d < away[k]) away[k] = d;
        // One cell more: the ground between two nodes follows both.
        const beside = d - edge - CUT.aside - cel;
        if (beside < 2 * cel) {
          const top = under + Math.max(0, beside) * CUT.rise;
          if (top < ceiling[k]) ceiling[k] = top;
        }
        if (!carries) continue;
        const across = Math.abs(dx * hz - dz * hx);
        // Outside a bend the points lie farther apart.
        if (Math.abs(dx * hx + dz * hz) > DAM.along + 0.05 * across) continue;
        const top = p[1] - DAM.below - Math.max(0, across - edge - DAM.aside) * DAM.slope;
        if (top > dam[k]) dam[k] = top;
      }
  }
  spread(away, nx, nz, cel);

  const heights = new Float32Array(nx * nz);
  for (let j = 0, k = 0; j < nz; j++)
    for (let i = 0; i < nx; i++, k++) {
      const c = clamp((away[k] - HILLS.from) / HILLS.over, 0, 1);
      const grown = 1 + 1.5 * clamp((away[k] - HILLS.grow) / HILLS.growOver, 0, 1);
      const hill = c > 0 ? land.hill(x0 + i * cel, z0 + j * cel) * c * c * (3 - 2 * c) * grown : 0;
      // Where a road leans down to the plain, it runs through a cutting.
      heights[k] = Math.min(Math.max(hill, dam[k]), ceiling[k]);
    }

  return {
    heights,
    away,
    nx,
    nz,
    x0,
    z0,
    cel,
    hoogte(x, z) {
      const u = (x - x0) / cel;
      const v = (z - z0) / cel;
      const i = Math.floor(u);
      const j = Math.floor(v);
      if (!(i >= 0 && j >= 0 && i < nx - 1 && j < nz - 1)) return PLAIN;
      const k = j * nx + i;
      const near = heights[k] + (heights[k + 1] - heights[k]) * (u - i);
      const far = heights[k + nx] + (heights[k + nx + 1] - heights[k + nx]) * (u - i);
      return near + (far - near) * (v - j);
    },
  };
}
