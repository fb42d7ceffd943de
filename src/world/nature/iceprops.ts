/** The shapes of plants, rocks and houses in the ice. */

import { mixc, mulc, V3, type Vec3 } from '../../core/base/math';
import { rng } from '../../core/base/noise';
import { doos, leegMesh, type MeshData, push3 } from '../../core/shapes/mesh';
import { gables, muren, raam, rectOnWall, zadeldak } from '../base/houseparts';
import { lump, screenColour, staaf, triangle, triangleAwayFrom } from '../base/shapes';
import { grassBlade } from './trees';

const FULL_TURN = 2 * Math.PI;
const SNOW: Vec3 = [0.94, 0.96, 1.0];
const RED = screenColour('#a8322b');
const WARM_LIGHT: Vec3 = [1.8, 1.5, 0.9];

/** A ring of hanging branches under a cap of snow. */
function snowyBranches(m: MeshData, y: number, r: number, h: number, c: Vec3, turn: number): void {
  const n = 14;
  const top: Vec3 = [0, y + h, 0];
  for (let i = 0; i < n; i++) {
    const a0 = turn + (i / n) * FULL_TURN;
    const a1 = a0 + FULL_TURN / n;
    const pointAt = (a: number, branch: boolean, f: number): Vec3 => {
      const radius = r * f * (branch ? 1 : 0.72);
      const sag = branch ? -0.28 : 0.1;
      return [Math.cos(a) * radius, y + h * (1 - f) + sag * f, Math.sin(a) * radius];
    };
    const nrm = (a: number): Vec3 => V3.norm([Math.cos(a) * h, r, Math.sin(a) * h]);
    const branch = i % 2 === 0;
    const na = [nrm(a0), nrm(a1)];
    const a = pointAt(a0, branch, 1);
    const b = pointAt(a1, !branch, 1);
    // The snow lies on the upper part and reaches farther out along every branch.
    const s0 = pointAt(a0, branch, branch ? 0.84 : 0.6);
    const s1 = pointAt(a1, !branch, branch ? 0.6 : 0.84);
    const dark = mulc(c, 0.6);
    triangle(m, [a, s0, b], [na[0], na[0], na[1]], [branch ? c : dark, c, branch ? dark : c]);
    triangle(m, [s0, s1, b], [na[0], na[1], na[1]], [c, c, branch ? dark : c]);
    const white = mulc(SNOW, branch ? 1 : 0.93);
    triangle(
      m,
      [s0, top, s1],
      [na[0], nrm((a0 + a1) / 2), na[1]],
      [white, mulc(white, 0.8), white],
    );
  }
}

export function sneeuwDen(): MeshData {
  const m = leegMesh();
  const green = screenColour('#2c4a3e');
  staaf(m, [0, -0.5, 0], [0, 1.9, 0], 0.24, 0.18, 6, screenColour('#4a3626'));
  snowyBranches(m, 1.15, 2.1, 2.6, mulc(green, 0.82), 0);
  snowyBranches(m, 2.6, 1.65, 2.4, green, 0.3);
  snowyBranches(m, 3.95, 1.18, 2.1, mulc(green, 1.1), 0.7);
  snowyBranches(m, 5.2, 0.68, 1.9, mulc(green, 1.2), 1.1);
  return m;
}

/** Black lava with snow on its flat top. */
export function lavaRots(): MeshData {
  const m = leegMesh();
  const rots: Vec3 = [0.13, 0.13, 0.14];
  const bulge = (x: number, y: number, z: number, r: number, ry: number, seed: number) => {
    const b = leegMesh();
    lump(b, {
      x,
      y,
      z,
      rx: r * 1.15,
      ry,
      rz: r,
      seg: 7,
      ring: 5,
      ruw: 0.24,
      seed,
      kleur: () => rots,
    });
    // Flat faces make it rock; those that look up are white.
    for (let t = 0; t < b.i.length; t += 3) {
      const [p, q, w] = [0, 1, 2].map((k): Vec3 => {
        const o = b.i[t + k] * 3;
        // A flat top, and sides that go straight down into the ground.
        const depth = Math.max(0, y - b.p[o + 1]) / ry;
        const wide = 1 / Math.max(0.35, Math.sqrt(Math.max(0, 1 - depth * depth)));
        return [
          x + (b.p[o] - x) * wide,
          Math.min(b.p[o + 1] - 0.5 * depth, y + ry * 0.72),
          z + (b.p[o + 2] - z) * wide,
        ];
      });
      const n = V3.norm(V3.cross(V3.sub(q, p), V3.sub(w, p)));
      const snow = n[1] > 0.62 && Math.max(p[1], q[1], w[1]) > y + ry * 0.35;
      push3(m, p, q, w, n, snow ? [0.92, 0.95, 1] : mulc(rots, 0.75 + 0.5 * Math.abs(n[0])));
    }
  };
  bulge(0, 0.45, 0, 1.3, 1.05, 3);
  bulge(1.5, 0.15, 0.5, 0.7, 0.6, 8);
  return m;
}

/** Six-sided prisms of ice with pointed tips. */
export function ijsKristal(): MeshData {
  const m = leegMesh();
  const r = rng(23);
  for (let k = 0; k < 6; k++) {
    const h = 2 + 5 * r();
    const radius = 0.35 + 0.5 * r();
    const a = FULL_TURN * r();
    const far = 1.2 * r();
    const c = mixc([0.4, 0.72, 0.98], [0.86, 0.96, 1], r());
    const x = Math.cos(a) * far;
    const z = Math.sin(a) * far;
    // Crystals lean away from the middle of the cluster.
    const hel = 0.16 * far;
    const edge = (g: number, y: number, f: number): Vec3 => [
      x + Math.cos(g) * radius * f + Math.cos(a) * hel * y,
      y,
      z + Math.sin(g) * radius * f + Math.sin(a) * hel * y,
    ];
    const top = edge(0, h + 2.2 * radius, 0);
    top[0] += 0.3 * (r() - 0.5);
    top[2] += 0.3 * (r() - 0.5);
    const centre: Vec3 = edge(0, h / 2, 0);
    for (let q = 0; q < 6; q++) {
      const g0 = (q / 6) * FULL_TURN;
      const g1 = ((q + 1) / 6) * FULL_TURN;
      const colour = mulc(c, q % 2 ? 1 : 0.8);
      triangleAwayFrom(m, edge(g0, -0.5, 1), edge(g1, -0.5, 1), edge(g1, h, 0.9), colour, centre);
      triangleAwayFrom(m, edge(g0, -0.5, 1), edge(g1, h, 0.9), edge(g0, h, 0.9), colour, centre);
      triangleAwayFrom(
        m,
        edge(g0, h, 0.9),
        edge(g1, h, 0.9),
        top,
        mixc(colour, [1, 1, 1], 0.3),
        centre,
      );
    }
  }
  return m;
}

/** A red timber house with lit windows under a thick layer of snow. */
export function ijsHuis(): MeshData {
  const m = leegMesh();
  const white: Vec3 = [0.95, 0.95, 0.94];
  muren(m, -3, -2.2, 3, 2.2, 2.8, RED, mulc(RED, 0.85), [0.3, 0.3, 0.32], 0.35);
  gables(m, 2.2, -3, 3, 2.8, 4.4, 'x', RED);
  zadeldak(
    m,
    {
      half: 2.75,
      van: -3.5,
      tot: 3.5,
      eaves: 2.7,
      ridge: 4.75,
      as: 'x',
      dik: 0.3,
      rand: [0.78, 0.84, 0.92],
    },
    [0.95, 0.96, 0.98],
    [0.87, 0.9, 0.95],
  );
  for (const x of [-3, 3])
    for (const z of [-2.2, 2.2]) doos(m, x - 0.1, 0.35, z - 0.1, x + 0.1, 2.75, z + 0.1, white);
  for (const x of [-1.7, 1.7]) {
    raam(m, '+z', 2.2, x, 1, 1.0, 2.0, WARM_LIGHT);
    raam(m, '-z', -2.2, x, 1, 1.0, 2.0, WARM_LIGHT);
  }
  rectOnWall(m, '+z', 2.2, -0.5, 0.5, 0.3, 2.25, white, 0.03);
  rectOnWall(m, '+z', 2.2, -0.4, 0.4, 0.3, 2.15, [0.1, 0.1, 0.12], 0.05);
  raam(m, '+x', 3, 0, 0.9, 1.1, 2.0, WARM_LIGHT);
  raam(m, '-x', -3, 0, 0.9, 1.1, 2.0, WARM_LIGHT);
  doos(m, -1.9, 3.8, -0.9, -1.4, 5.3, -0.4, SNOW, [0.35, 0.33, 0.33]);
  return m;
}

/** Sixteen six-sided columns of basalt, capped with snow. */
export function basaltZuilen(): MeshData {
  const m = leegMesh();
  const r = rng(57);
  for (let i = 0; i < 16; i++) {
    const row = Math.floor(i / 4);
    const x = 0.95 * (i % 4) + 0.47 * (row % 2) - 1.6;
    const z = 0.82 * row - 1.3;
    const h = Math.max(0.6, 1.6 + 4.5 * r() - 0.5 * Math.abs(x));
    const c = mulc([0.16, 0.16, 0.18], 0.85 + 0.3 * r());
    for (let q = 0; q < 6; q++) {
      const edge = (g: number, y: number): Vec3 => [
        x + Math.cos(g) * 0.54,
        y,
        z + Math.sin(g) * 0.54,
      ];
      const g0 = (q / 6) * FULL_TURN;
      const g1 = ((q + 1) / 6) * FULL_TURN;
      const centre: Vec3 = [x, h / 2, z];
      const side = mulc(c, 0.75 + 0.12 * (q % 3));
      triangleAwayFrom(m, edge(g0, -1.2), edge(g1, -1.2), edge(g1, h), side, centre);
      triangleAwayFrom(m, edge(g0, -1.2), edge(g1, h), edge(g0, h), side, centre);
      triangleAwayFrom(
        m,
        edge(g0, h),
        edge(g1, h),
        [x, h + 0.08, z],
        [0.93, 0.95, 1],
        [x, h - 1, z],
      );
    }
  }
  return m;
}

/** Yellow grass that stands out of the snow. */
export function sneeuwGras(): MeshData {
  const m = leegMesh();
  const c = screenColour('#a8935a');
  for (let k = 0; k < 7; k++) {
    const a = (k / 7) * FULL_TURN;
    const height = 0.7 + 0.18 * (k % 3);
    const tip: Vec3 = [Math.cos(a) * 0.35, height, Math.sin(a) * 0.35];
    grassBlade(m, a, 0.035, tip, 0, 0, mulc(c, 0.8 + 0.12 * (k % 3)));
  }
  return m;
}

export function ijsKerkje(): MeshData {
  const m = leegMesh();
  const white: Vec3 = [0.96, 0.96, 0.95];
  const red = screenColour('#b4302a');
  muren(m, -2.2, -4, 2.2, 4, 3.4, white, mulc(white, 0.92), [0.3, 0.3, 0.32], 0.3);
  gables(m, 2.2, -4, 4, 3.4, 5.4, 'z', white);
  zadeldak(
    m,
    { half: 2.6, van: -4.3, tot: 4.3, eaves: 3.3, ridge: 5.6, as: 'z' },
    red,
    mulc(red, 0.9),
  );
  muren(m, -1.1, 4, 1.1, 6.2, 6.2, white, mulc(white, 0.92), [0.3, 0.3, 0.32], 0.3);
  doos(m, -1.25, 6.1, 3.85, 1.25, 6.3, 6.35, white);
  for (let k = 0; k < 4; k++) {
    const a = k * 1.5708 + 0.7854;
    const edge = (g: number): Vec3 => [Math.cos(g) * 1.72, 6.25, 5.1 + Math.sin(g) * 1.72];
    triangleAwayFrom(
      m,
      edge(a),
      edge(a + 1.5708),
      [0, 10, 5.1],
      mulc(red, k % 2 ? 1 : 0.85),
      [0, 6, 5.1],
    );
  }
  doos(m, -0.04, 9.8, 5.06, 0.04, 10.9, 5.14, [0.85, 0.7, 0.3]);
  doos(m, -0.26, 10.4, 5.06, 0.26, 10.5, 5.14, [0.85, 0.7, 0.3]);
  rectOnWall(m, '+z', 6.2, -0.45, 0.45, 0.2, 2.1, [0.12, 0.12, 0.14], 0.04);
  raam(m, '+z', 6.2, 0, 0.6, 3.8, 4.9, [1.5, 1.25, 0.7], white);
  for (const [side, x] of [
    ['+x', 2.2],
    ['-x', -2.2],
  ] as const) {
    for (const z of [-2.2, 0, 2.2])
      raam(m, side, x, z, 0.7, 1.3, 2.6, [1.5, 1.25, 0.7], [0.8, 0.8, 0.8]);
  }
  return m;
}

/** A yellow pole that shows where the road lies under the snow. */
export function sneeuwPaal(): MeshData {
  const m = leegMesh();
  doos(m, -0.06, -0.6, -0.06, 0.06, 1.25, 0.06, [0.98, 0.72, 0.08]);
  doos(m, -0.065, 1.25, -0.065, 0.065, 1.55, 0.065, [0.08, 0.08, 0.09]);
  doos(m, -0.07, 1.42, -0.07, 0.07, 1.5, 0.07, [1.6, 1.5, 1.2]);
  return m;
}
