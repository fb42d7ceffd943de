/** How deep the sea of a landscape is: for its shape, its colours, and what nobody sees below it. */
import * as THREE from 'three';
import { kwaliteit } from '../../core/base/quality';
import type { MeshData } from '../../core/shapes/mesh';
import type { Landscape } from '../model/types';

/** Side of the depth map (texels) and how far it reaches beyond the road (m). */
const DEPTH_MAP_PX = 256;
const BEYOND = 500;
/** From this depth on the ground changes nothing any more in how water looks (m). */
const OPEN_WATER = 5;
/** Water hides what lies so deep in it, and ice and the plain water of "laag" everything (m). */
const HIDES = 1.5;
const HIDES_ALL = 0.3;
/** Land so high above the sea covers it (m). */
const DRY = 1;

/** Side of the sea (m), and its cells per side: a power of two. */
export const SEA_SIZE = 9000;
const CELLS = 256;

export interface Seabed {
  /** height of the water (m) */
  level: number;
  /** depth at the middle of each texel, below 0 on land (m) */
  depth: Float32Array;
  /** corner of the map and its sides (m) */
  x0: number;
  z0: number;
  dx: number;
  dz: number;
  size: number;
}

const known = new WeakMap<Landscape, Seabed>();

/** The seabed of a landscape whose land is built; null without a sea. */
export function seabedOf(L: Landscape): Seabed | null {
  const { zeeNiveau: level } = L;
  if (level === null) return null;
  const done = known.get(L);
  if (done) return done;
  const ground = L.meshY ?? ((x: number, z: number) => L.hoogte(x, z).y);
  const size = DEPTH_MAP_PX;
  const x0 = L.minX - BEYOND;
  const z0 = L.minZ - BEYOND;
  const dx = L.maxX + BEYOND - x0;
  const dz = L.maxZ + BEYOND - z0;
  const depth = new Float32Array(size * size);
  for (let j = 0, k = 0; j < size; j++)
    for (let i = 0; i < size; i++, k++)
      depth[k] = level - ground(x0 + ((i + 0.5) / size) * dx, z0 + ((j + 0.5) / size) * dz);
  const bed: Seabed = { level, depth, x0, z0, dx, dz, size };
  known.set(L, bed);
  return bed;
}

/** Texel of a share of the map; beyond its edge the last ones go on. */
const texel = (share: number, size: number): number =>
  Math.max(0, Math.min(size - 1, Math.floor(share * size)));

/** Least and greatest depth on a piece of the sea, its surroundings of one texel included (m). */
function depths({ depth, x0, z0, dx, dz, size }: Seabed, x: number, z: number, side: number) {
  const i0 = texel((x - x0) / dx - 1 / size, size);
  const i1 = texel((x + side - x0) / dx + 1 / size, size);
  const j0 = texel((z - z0) / dz - 1 / size, size);
  const j1 = texel((z + side - z0) / dz + 1 / size, size);
  let least = Infinity;
  let most = -Infinity;
  for (let j = j0; j <= j1; j++) {
    for (let i = i0; i <= i1; i++) {
      const d = depth[j * size + i];
      least = Math.min(least, d);
      most = Math.max(most, d);
    }
  }
  return [least, most] as const;
}

/** The record without the triangles that lie under water through which nobody sees. */
export function withoutSunken(m: MeshData, L: Landscape): MeshData {
  const bed = seabedOf(L);
  if (!bed) return m;
  const solid = L.bioom === 'ijs' || kwaliteit() === 'laag';
  const below = bed.level - (solid ? HIDES_ALL : HIDES);
  const sunken = new Uint8Array(m.p.length / 3);
  for (let k = 0; k < sunken.length; k++) {
    const [x, y, z] = [m.p[3 * k], m.p[3 * k + 1], m.p[3 * k + 2]];
    if (y < below && (solid || depths(bed, x, z, 0)[0] > HIDES)) sunken[k] = 1;
  }
  const i: number[] = [];
  for (let t = 0; t < m.i.length; t += 3) {
    const [a, b, c] = [m.i[t], m.i[t + 1], m.i[t + 2]];
    if (!sunken[a] || !sunken[b] || !sunken[c]) i.push(a, b, c);
  }
  return { ...m, i };
}

/** What a cell of the sea is, and a square of cells that differ. */
const LAND = 0;
const SHORE = 1;
const OPEN = 2;
const MIXED = 3;

interface Square {
  i: number;
  j: number;
  side: number;
  kind: number;
}

/** The sea as few squares: large ones where it is the same all over. Land is left out. */
function squares(kindOf: (i: number, j: number) => number): Square[] {
  const list: Square[] = [];
  const divide = (i: number, j: number, side: number): number => {
    if (side === 1) return kindOf(i, j);
    const half = side / 2;
    const parts = [
      [i, j],
      [i + half, j],
      [i, j + half],
      [i + half, j + half],
    ] as const;
    const kinds = parts.map(([a, b]) => divide(a, b, half));
    if (kinds.every((kind) => kind === kinds[0])) return kinds[0];
    for (const [k, [a, b]] of parts.entries())
      if (kinds[k] !== MIXED && kinds[k] !== LAND)
        list.push({ i: a, j: b, side: half, kind: kinds[k] });
    return MIXED;
  };
  const whole = divide(0, 0, CELLS);
  if (whole !== MIXED && whole !== LAND) list.push({ i: 0, j: 0, side: CELLS, kind: whole });
  return list;
}

/**
 * The sea around the middle of its landscape, at height 0: open water, and the strip along the shore
 * through which one sees the ground. Neighbouring squares share all corners, so that no gap shows.
 */
export function seaShapes(
  L: Landscape,
  bed: Seabed,
): Record<'open' | 'shore', THREE.BufferGeometry> {
  const cell = SEA_SIZE / CELLS;
  const place = (k: number): number => k * cell - SEA_SIZE / 2;
  const list = squares((i, j) => {
    const [x, z] = [L.cx + place(i), L.cz + place(j)];
    const [least, most] = depths(bed, x, z, cell);
    const inside =
      x > bed.x0 && x + cell < bed.x0 + bed.dx && z > bed.z0 && z + cell < bed.z0 + bed.dz;
    if (inside && most < -DRY) return LAND;
    return least > OPEN_WATER ? OPEN : SHORE;
  });
  const row = CELLS + 1;
  const corner = new Uint8Array(row * row);
  for (const { i, j, side } of list)
    for (const [a, b] of [
      [i, j],
      [i + side, j],
      [i + side, j + side],
      [i, j + side],
    ])
      corner[b * row + a] = 1;
  const points: Record<number, number[]> = { [SHORE]: [], [OPEN]: [] };
  for (const { i, j, side, kind } of list) {
    const edge: [number, number][] = [];
    const walk = (a: number, b: number, da: number, db: number): void => {
      for (let k = 0; k < side; k++)
        if (corner[(b + k * db) * row + a + k * da]) edge.push([a + k * da, b + k * db]);
    };
    walk(i, j, 0, 1);
    walk(i, j + side, 1, 0);
    walk(i + side, j + side, 0, -1);
    walk(i + side, j, -1, 0);
    const middle = [i + side / 2, j + side / 2];
    for (const [k, a] of edge.entries())
      for (const [u, v] of [middle, a, edge[(k + 1) % edge.length]])
        points[kind].push(place(u), 0, place(v));
  }
  const shape = (p: number[]): THREE.BufferGeometry => {
    const geo = new THREE.BufferGeometry();
    geo.setAttribute('position', new THREE.Float32BufferAttribute(p, 3));
    const up = Float32Array.from(p, (_, k) => (k % 3 === 1 ? 1 : 0));
    geo.setAttribute('normal', new THREE.BufferAttribute(up, 3));
    return geo;
  };
  return { open: shape(points[OPEN]), shore: shape(points[SHORE]) };
}
