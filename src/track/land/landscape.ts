/** The land around a circuit: its height everywhere, and its mesh. */
import { smooth01, V3, type Vec3 } from '../../core/base/math';
import { fbm } from '../../core/base/noise';
import { kwaliteit } from '../../core/base/quality';
import { leegMesh, type MeshData } from '../../core/shapes/mesh';
import { baanIndex } from '../model/trackindex';
import type { Biome, Landscape, PathSample, Theme, TrackPath } from '../model/types';
import { terreinKleur } from './terraincolour';

export { terreinKleur };

/** Direction in which the sea lies, seen from the middle of the circuit. */
const SEA_DIRECTION: Vec3 = [Math.cos(0.6), 0, Math.sin(0.6)];
/**
 * The headland that the coast circuit lies on, from the circuit's middle (m): a round piece inside the
 * lap, and a neck that joins it to the land. That runs from its end in direction `way` (rad), so wide to
 * both sides and wider by `opening` (m per m).
 */
const HEADLAND = { x: 105, z: 205, radius: 150 };
const NECK = { x: -60, z: 170, way: 2.6, half: 90, opening: 0.25 };
/** Bays and points reach so far to both sides of that (m). */
const BAYS = 45;
/** Land sinks to the sea's floor from there to there, seen from the headland's edge (m). */
const HEADLAND_SHORE = [-70, 40] as const;
/** How far that floor lies under the lowest point of the road (m). */
const HEADLAND_FLOOR = 17;
/** Outside its lap the land falls away to the sea from there to there beside the road (m). */
const SHORE_RAMP = [19, 62] as const;
/** How far the sea lies under the lowest point of the road (m). */
const SEA_BELOW = 3.2;
/** A city is level: its pavements lie this much above the road (m). */
export const PAVEMENT = 0.04;
/** How far the ground beside the road lies under it (m). */
const GROUND_BELOW = 1.6;

/** What lies so near to the road's middle is under it (m). */
const UNDER_ROAD = 11;
/** A road that stands so much higher than the land on both sides stands on a dam (m). */
const DAM = 2.5;

/** Width of the drawn land around the circuit (m). */
const LAND_EDGE = 520;
/** Cells over which the land sinks toward its edge, and how deep (m). */
const EDGE_CELLS = 6;
const EDGE_DEPTH = 40;
/** Beyond that a plain runs on under the far mountains: its reach as a factor, its depth (m). */
const PLAIN_REACH = 2.5;
const PLAIN_DEPTH = 55;

/**
 * The height of untouched land (m). `b` is the lowest point of the road, `dc` the distance from the
 * middle of the circuit and `t` how far the point lies toward the sea (m).
 */
type NaturalHeight = (x: number, z: number, b: number, dc: number, t: number) => number;

const NATURAL_LAND: Record<Biome, NaturalHeight> = {
  bos: (x, z, b) => b - 4 + 46 * fbm(x / 240, z / 240, 3, 4) + 5 * fbm(x / 55, z / 55, 9, 2),
  kust: (x, z, b, _dc, t) => b + 2 + 26 * fbm(x / 260, z / 260, 5, 4) - 34 * smooth01(-40, 380, t),
  duin: (x, z, b) => {
    const back = 1 - Math.abs(2 * fbm(x / 120 + z / 300, z / 90, 21, 3) - 1);
    return b - 2 + 22 * back * back + 3 * fbm(x / 40, z / 40, 4, 2);
  },
  berg: (x, z, b, dc) =>
    b -
    6 +
    60 * fbm(x / 200, z / 200, 7, 5) +
    smooth01(250, 700, dc) * (40 + 150 * fbm(x / 140, z / 140, 13, 4)),
  ijs: (x, z, b, dc, t) =>
    b -
    3 +
    34 * fbm(x / 210, z / 210, 17, 4) -
    30 * smooth01(-20, 360, t) +
    smooth01(380, 760, dc) * (30 + 120 * fbm(x / 150, z / 150, 19, 4)),
  boer: (x, z, b) => b - 1.2 + 9 * fbm(x / 340, z / 340, 3, 3) + 1.2 * fbm(x / 90, z / 90, 8, 2),
  mexico: (x, z, b, dc) =>
    b -
    2 +
    10 * fbm(x / 180, z / 180, 9, 3) +
    48 * smooth01(0.58, 0.64, fbm(x / 260, z / 260, 23, 3)) * smooth01(150, 420, dc) +
    90 * smooth01(500, 900, dc) * fbm(x / 160, z / 160, 27, 4),
  stad: (x, z, b) => b - 0.4 + 3 * fbm(x / 160, z / 160, 2, 3),
};

/**
 * A harbour lies in the angle between two stretches of road: toward larger z than its corner, and to
 * the side of smaller x of a line that leans `steepness` metres per metre.
 */
const HARBOURS: Record<string, { x: number; z: number; steepness: number }> = {
  'gp-monaco': { x: 95, z: 100, steepness: 0.29 },
};
/** The quay ends between these distances from the road; the water's depth beyond it (m). */
const QUAY_EDGES = [23, 37] as const;
const HARBOUR_DEPTH = 6;

/** Whether a point lies to the driver's left: outside a lap that turns right. */
const outside = ({ x, z, right }: PathSample, px: number, pz: number): boolean =>
  (px - x) * right[0] + (pz - z) * right[2] > 0;

/** The height of the headland and the sea around it; `x` and `z` from the circuit's middle (m). */
function headlandAt(x: number, z: number, land: number, floor: number): number {
  const [c, s] = [Math.cos(NECK.way), Math.sin(NECK.way)];
  const [dx, dz] = [x - NECK.x, z - NECK.z];
  const along = dx * c + dz * s;
  const aside = Math.abs(dz * c - dx * s) - NECK.half - NECK.opening * Math.max(0, along);
  const round = Math.hypot(x - HEADLAND.x, z - HEADLAND.z) - HEADLAND.radius;
  const bays = BAYS * (2 * fbm(x / 110, z / 110, 27, 3) - 1);
  const out = Math.min(round, Math.max(aside, -along)) + bays;
  return land + (floor - land) * smooth01(...HEADLAND_SHORE, out);
}

/** The ground of the world being built, or built last. */
export let huidigLandschap: Landscape | null = null;
export const setLandscape = (L: Landscape | null): void => {
  huidigLandschap = L;
};

/**
 * The ground a circuit stands on: just below the road beside it, the biome's own relief farther
 * out, with a smooth ramp between them.
 */
export function maakLandschap(
  path: Pick<TrackPath, 'samples' | 'soort' | 'relief'> & Partial<Pick<TrackPath, 'id'>>,
  bioom: Biome,
): Landscape {
  const { samples, relief } = path;
  const gp = path.soort === 'gp';
  const level = path.soort === 'stad';
  const size = { minX: Infinity, maxX: -Infinity, minZ: Infinity, maxZ: -Infinity };
  let minY = Infinity;
  let maxY = -Infinity;
  let cx = 0;
  let cz = 0;
  for (const { x, y, z } of samples) {
    size.minX = Math.min(size.minX, x);
    size.maxX = Math.max(size.maxX, x);
    size.minZ = Math.min(size.minZ, z);
    size.maxZ = Math.max(size.maxZ, z);
    minY = Math.min(minY, y);
    maxY = Math.max(maxY, y);
    cx += x / samples.length;
    cz += z / samples.length;
  }
  let rMax = 0;
  for (const { x, z } of samples) rMax = Math.max(rMax, Math.hypot(x - cx, z - cz));

  const idx = baanIndex(path);
  const shape = NATURAL_LAND[bioom];
  // A grand-prix circuit lies in a wide field of its own; a coast road is cut into the cliffs.
  const cliffs = path.soort === 'wereld' && bioom === 'kust';
  const headland = bioom === 'kust' && !cliffs;
  const seaward: Vec3 = headland ? [-Math.cos(NECK.way), 0, -Math.sin(NECK.way)] : SEA_DIRECTION;
  const natuur = (x: number, z: number): number => {
    const [dx, dz] = [x - cx, z - cz];
    // Far from the sea for the coast's own shape: the headland has its own shore.
    const t = headland ? -Infinity : dx * SEA_DIRECTION[0] + dz * SEA_DIRECTION[2];
    const land = shape(x, z, minY, Math.hypot(dx, dz), t);
    return headland ? headlandAt(dx, dz, land, minY - HEADLAND_FLOOR) : land;
  };
  const [reach, face, free] = gp ? [160, 34, 150] : cliffs ? [80, 24, 43] : [80, 26, 75];
  const harbour = HARBOURS[path.id ?? ''];
  const sea = minY - SEA_BELOW;
  const ground = sea - HARBOUR_DEPTH;
  /** How much of the harbour's floor a point has: 0 on the quays, 1 in the basin. */
  const dredged = (x: number, z: number, d: number): number =>
    harbour
      ? smooth01(QUAY_EDGES[0], QUAY_EDGES[1], d) *
        smooth01(
          0,
          14,
          Math.min(harbour.x + harbour.steepness * (z - harbour.z) - x, z - harbour.z),
        )
      : 0;

  return {
    idx,
    hoogte(x, z) {
      const wet = minY + (natuur(x, z) - minY) * relief;
      const hit = idx(x, z, reach);
      if (level) {
        hit.y = minY + PAVEMENT;
        return hit;
      }
      if (hit.i < 0) {
        hit.y = wet + (ground - wet) * dredged(x, z, Infinity);
        return hit;
      }
      const along = hit.y - GROUND_BELOW;
      const shore = headland && outside(samples[hit.i], x, z) ? smooth01(minY, sea, wet) : 0;
      const from = face + (SHORE_RAMP[0] - face) * shore;
      const to = free + (SHORE_RAMP[1] - free) * shore;
      const land = along + (wet - along) * smooth01(from, to, hit.d);
      hit.y = land + (ground - land) * dredged(x, z, hit.d);
      return hit;
    },
    natuur,
    ...size,
    minY,
    maxY,
    cx,
    cz,
    zeeNiveau: bioom === 'kust' || bioom === 'ijs' || harbour ? sea : null,
    zeeRichting: seaward,
    headland,
    bioom,
    straal: Math.max(size.maxX - size.minX, size.maxZ - size.minZ) / 2,
    rMax,
  };
}

/** Height in a grid of (n + 1)² points, linear inside each of a cell's two triangles. */
function gridHeight(
  heights: Float64Array,
  n: number,
  x0: number,
  z0: number,
  dx: number,
  dz: number,
): (x: number, z: number) => number {
  const cel = (v: number) => Math.max(0, Math.min(n - 1, Math.floor(v)));
  return (x, z) => {
    const u = (x - x0) / dx;
    const v = (z - z0) / dz;
    const i = cel(u);
    const j = cel(v);
    const fx = u - i;
    const fz = v - j;
    const k = i * (n + 1) + j;
    const a = heights[k];
    const b = heights[k + n + 1];
    const c = heights[k + n + 2];
    const d = heights[k + 1];
    return fx > fz ? a + fx * (b - a) + fz * (c - b) : a + fz * (d - a) + fx * (c - d);
  };
}

/**
 * A road on a dam stands between walls of its own. The land under it goes down to that on both
 * sides, or its steep cells would stick out of the walls.
 */
function lowerDams(heights: Float64Array, covered: Uint8Array, n: number): void {
  const w = n + 1;
  const before = heights.slice();
  for (let k = w + 1; k < heights.length - w - 1; k++) {
    if (!covered[k]) continue;
    const beside: number[] = [];
    for (const q of [k - w - 1, k - w, k - w + 1, k - 1, k + 1, k + w - 1, k + w, k + w + 1]) {
      if (!covered[q]) beside.push(before[q]);
    }
    beside.sort((a, b) => a - b);
    const middle = beside[beside.length >> 1];
    if (middle < heights[k] - DAM) heights[k] = middle;
  }
}

/** On the lower levels land this far from the road is made of cells twice as large (m). */
const LARGE_CELLS_FROM = { laag: 90, middel: 140 } as const;

/**
 * Which blocks of 2 x 2 cells are drawn as one, by the places of their first corners. The points
 * between their corners come to lie on straight lines, so that everything else still fits.
 */
function joinCells(heights: Float64Array, n: number, isFar: (k: number) => boolean): Set<number> {
  const w = n + 1;
  const joined = new Set<number>();
  for (let i = 0; i + 2 <= n; i += 2) {
    for (let j = 0; j + 2 <= n; j += 2) {
      const a = i * w + j;
      if ([a, a + 2, a + w + 1, a + 2 * w, a + 2 * w + 2].every(isFar)) joined.add(a);
    }
  }
  for (const a of joined) {
    const [b, c, d] = [a + 2 * w, a + 2 * w + 2, a + 2];
    for (const [from, to] of [
      [a, b],
      [b, c],
      [c, d],
      [d, a],
      [a, c],
    ])
      heights[(from + to) / 2] = (heights[from] + heights[to]) / 2;
  }
  return joined;
}

/**
 * The drawn land. Its points are shared by the triangles around them and carry their mean normal
 * and colour: cut into pieces afterwards, it shows no seams.
 */
export function bouwTerrein(L: Landscape, theme: Theme): MeshData {
  const level = kwaliteit();
  const reach = level === 'laag' || level === 'middel' ? LARGE_CELLS_FROM[level] : Infinity;
  const n = reach < Infinity ? 150 : 210;
  const x0 = L.minX - LAND_EDGE;
  const z0 = L.minZ - LAND_EDGE;
  const dx = (L.maxX + LAND_EDGE - x0) / n;
  const dz = (L.maxZ + LAND_EDGE - z0) / n;

  const heights = new Float64Array((n + 1) ** 2);
  const covered = new Uint8Array(heights.length);
  for (let i = 0, k = 0; i <= n; i++) {
    for (let j = 0; j <= n; j++, k++) {
      const e = Math.min(i, j, n - i, n - j) / EDGE_CELLS;
      const sink = e < 1 ? (1 - e) * EDGE_DEPTH : 0;
      const hit = L.hoogte(x0 + i * dx, z0 + j * dz);
      heights[k] = hit.y - sink;
      if (hit.i >= 0 && hit.d < UNDER_ROAD) covered[k] = 1;
    }
  }
  lowerDams(heights, covered, n);
  const isFar = (k: number): boolean =>
    reach < Infinity &&
    L.idx(x0 + Math.floor(k / (n + 1)) * dx, z0 + (k % (n + 1)) * dz, reach).i < 0;
  const joined = joinCells(heights, n, isFar);
  L.meshY = gridHeight(heights, n, x0, z0, dx, dz);

  const m = leegMesh();
  for (let i = 0, k = 0; i <= n; i++) {
    for (let j = 0; j <= n; j++, k++) {
      m.p.push(x0 + i * dx, heights[k], z0 + j * dz);
      m.n.push(0, 0, 0);
      m.c.push(0, 0, 0);
    }
  }
  const hits: number[] = [];
  const triangle = (a: number, b: number, c: number): void => {
    m.i.push(a, b, c);
    const point = (k: number): Vec3 => [m.p[k * 3], m.p[k * 3 + 1], m.p[k * 3 + 2]];
    const [pa, pb, pc] = [point(a), point(b), point(c)];
    const nrm = V3.norm(V3.cross(V3.sub(pb, pa), V3.sub(pc, pa)));
    const middle = [0, 1, 2].map((axis) => (pa[axis] + pb[axis] + pc[axis]) / 3);
    const colour = terreinKleur(L, theme, middle[0], middle[2], middle[1], 1 - nrm[1]);
    for (const k of [a, b, c]) {
      hits[k] = (hits[k] ?? 0) + 1;
      for (let axis = 0; axis < 3; axis++) {
        m.n[k * 3 + axis] += nrm[axis];
        m.c[k * 3 + axis] += colour[axis];
      }
    }
  };
  const w = n + 1;
  for (const a of joined) {
    const [b, c, d] = [a + 2 * w, a + 2 * w + 2, a + 2];
    // Beside smaller cells it has a corner where they have one, or the land would show cracks.
    const edge = [
      [a, a - 2 * w, a + 1],
      [d, a + 2, a + w + 2],
      [c, a + 2 * w, a + 2 * w + 1],
      [b, a - 2, a + w],
    ].flatMap(([corner, beside, between]) => (joined.has(beside) ? [corner] : [corner, between]));
    if (edge.length === 4) {
      triangle(a, c, b);
      triangle(a, d, c);
    } else for (const [k, p] of edge.entries()) triangle(a + w + 1, p, edge[(k + 1) % edge.length]);
  }
  for (let i = 0; i < n; i++) {
    for (let j = 0; j < n; j++) {
      const a = i * (n + 1) + j;
      if (joined.has(a - (i % 2) * w - (j % 2))) continue;
      const c = a + n + 2;
      triangle(a, c, a + n + 1);
      triangle(a, a + 1, c);
    }
  }
  // The plain: each border point joined to one farther out.
  const around = (i: number, j: number): number => {
    const k = (i * (n + 1) + j) * 3;
    const outer = m.p.length / 3;
    const far = (v: number, middle: number) => middle + (v - middle) * PLAIN_REACH;
    m.p.push(far(m.p[k], L.cx), L.minY - PLAIN_DEPTH, far(m.p[k + 2], L.cz));
    m.n.push(0, 0, 0);
    m.c.push(0, 0, 0);
    return outer;
  };
  for (const [i0, j0, di, dj] of [
    [0, 0, 0, 1],
    [0, n, 1, 0],
    [n, n, 0, -1],
    [n, 0, -1, 0],
  ]) {
    let previous = around(i0, j0);
    for (let s = 0; s < n; s++) {
      const [i, j] = [i0 + di * (s + 1), j0 + dj * (s + 1)];
      const a = (i - di) * (n + 1) + j - dj;
      const c = i * (n + 1) + j;
      const next = around(i, j);
      triangle(a, previous, next);
      triangle(a, next, c);
      previous = next;
    }
  }
  for (let k = 0; k < m.c.length; k++) m.c[k] /= hits[Math.floor(k / 3)] ?? 1;
  return m;
}
