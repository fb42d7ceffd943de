/** The shapes of trees, bushes, grass and flowers. */

import { hex2rgb3, mixc, mulc, V3, type Vec3 } from '../../core/base/math';
import { rng } from '../../core/base/noise';
import { kwaliteit } from '../../core/base/quality';
import { leegMesh, type MeshData } from '../../core/shapes/mesh';
import { type Lump, lump, staaf, triangle, triangleAwayFrom } from '../base/shapes';

/** Trunks start this far under the ground, so that none floats on a slope (m). */
const ROOT_DEPTH = -0.5;

/** Half the distance between the two sides of a leaf (m). */
const LEAF_THICKNESS = 0.006;

const FULL_TURN = 2 * Math.PI;

/** Base height, radius and height of the needle layers of a pine (m), from low to high. */
const NEEDLE_LAYERS = [
  [1.0, 2.35, 2.2],
  [2.0, 2.0, 2.1],
  [3.0, 1.65, 1.95],
  [3.95, 1.3, 1.8],
  [4.85, 0.95, 1.6],
  [5.7, 0.55, 1.35],
] as const;

/** The same for the simple pine of the lowest quality. */
const NEEDLE_LAYERS_LOW = [
  [1.2, 2.1, 3.2],
  [2.7, 1.65, 2.8],
  [4.1, 1.15, 2.4],
  [5.4, 0.6, 1.7],
] as const;

/**
 * One layer of branches: a star of hanging tips. The hollows between the branches and the part
 * under the next layer are darker, which gives the tree its depth.
 */
function needleLayer(
  m: MeshData,
  [y, r, h]: readonly [number, number, number],
  c: Vec3,
  light: number,
  branches: number,
  r1: () => number,
): void {
  const turn = r1() * FULL_TURN;
  const edge: Vec3[] = [];
  const angle: number[] = [];
  const n = branches * 2;
  for (let i = 0; i < n; i++) {
    const a = turn + (i / n) * FULL_TURN;
    const branch = i % 2 === 0;
    const radius = r * (branch ? 0.9 + 0.2 * r1() : 0.62);
    edge.push([Math.cos(a) * radius, branch ? y - 0.32 : y + 0.12, Math.sin(a) * radius]);
    angle.push(a);
  }
  const top: Vec3 = [0, y + h, 0];
  const points = [mulc(c, light * 1.06), mulc(c, light * 0.66)];
  const kern = mulc(c, light * 0.72);
  const normal = (a: number): Vec3 => V3.norm([Math.cos(a) * h, r * 0.9, Math.sin(a) * h]);
  for (let i = 0; i < n; i++) {
    const j = (i + 1) % n;
    const a0 = angle[i];
    const a1 = a0 + FULL_TURN / n;
    triangle(
      m,
      [edge[i], top, edge[j]],
      [normal(a0), normal((a0 + a1) / 2), normal(a1)],
      [points[i % 2], kern, points[j % 2]],
    );
  }
}

/** A pine with six layers of needles. */
function denV65(c: Vec3 = hex2rgb3('#2e6b3a')): MeshData {
  const m = leegMesh();
  const r = rng(Math.round((c[0] + 3 * c[1] + 7 * c[2]) * 1000));
  const trunk = hex2rgb3('#5a3d26');
  staaf(m, [0, ROOT_DEPTH, 0], [0, 2.6, 0], 0.27, 0.18, 6, mulc(trunk, 0.8), trunk);
  for (const [j, low] of NEEDLE_LAYERS.entries()) {
    needleLayer(m, low, c, 0.84 + 0.09 * j, j < 4 ? 8 : 6, r);
  }
  m._mat = 'naald';
  return m;
}

/** A pine; on the lowest quality the simple one. */
export const den = (c: Vec3 = hex2rgb3('#2e6b3a')): MeshData => ({
  ...(kwaliteit() === 'laag' ? farPine(c) : denV65(c)),
  _gfx2Boom: ['den', 'den2'],
});

/** A pine of four plain cones, for far away. */
export function farPine(c: Vec3 = hex2rgb3('#2e6b3a')): MeshData {
  const m = leegMesh();
  const trunk = hex2rgb3('#5a3d26');
  staaf(m, [0, ROOT_DEPTH, 0], [0, 1.7, 0], 0.24, 0.2, 5, trunk);
  NEEDLE_LAYERS_LOW.forEach(([y, r, h], j) => {
    const light = 0.86 + 0.12 * j;
    const top: Vec3 = [0, y + h, 0];
    for (let i = 0; i < 6; i++) {
      const a0 = ((i + j * 0.5) / 6) * FULL_TURN;
      const a1 = a0 + FULL_TURN / 6;
      const up = (a: number): Vec3 => [Math.cos(a) * r, y, Math.sin(a) * r];
      const nrm = (a: number): Vec3 => V3.norm([Math.cos(a) * h, r, Math.sin(a) * h]);
      const edge = mulc(c, light);
      triangle(
        m,
        [up(a0), top, up(a1)],
        [nrm(a0), nrm((a0 + a1) / 2), nrm(a1)],
        [edge, mulc(edge, 0.7), edge],
      );
    }
  });
  return m;
}

/** Centre x, y, z and size of the lumps that make a broadleaf crown (m). */
const CROWN = [
  [0, 3.7, 0, 2.1],
  [1.4, 4.1, 0.5, 1.6],
  [-1.2, 4.3, -0.6, 1.55],
  [0.5, 4.5, -1.3, 1.45],
  [-0.6, 4.2, 1.3, 1.5],
  [0.2, 5.4, 0.1, 1.35],
  [1.1, 5.0, -0.7, 1.15],
  [-1.0, 5.2, 0.6, 1.1],
] as const;
const CROWN_LOW = [
  [0, 3.7, 0, 2.2],
  [1.1, 4.5, 0.4, 1.6],
  [-0.8, 4.9, -0.5, 1.5],
] as const;

const insideLump = (k: Lump, p: Vec3, margin: number): boolean =>
  ((p[0] - k.x) / k.rx) ** 2 + ((p[1] - k.y) / k.ry) ** 2 + ((p[2] - k.z) / k.rz) ** 2 <
  margin * margin;

type CrownLump = readonly [x: number, y: number, z: number, maat: number];

/** Directions spread evenly over a ball, so that no side stays bare. */
function aroundBall(count: number, k: number): Vec3 {
  const up = 1 - (2 * (k + 0.5)) / count;
  const flat = Math.sqrt(1 - up * up);
  const a = k * 2.39996;
  return [flat * Math.cos(a), up, flat * Math.sin(a)];
}

/**
 * A thin leaf that is lit the same from both sides: two faces a hair apart, each seen from its own
 * side only.
 */
export function leaf(
  m: MeshData,
  points: readonly Vec3[],
  light: Vec3,
  colours: readonly Vec3[],
): void {
  const thickness = V3.norm(V3.cross(V3.sub(points[1], points[0]), V3.sub(points[2], points[0])));
  for (const side of [1, -1]) {
    const s = m.p.length / 3;
    points.forEach((p, k) => {
      const d = side * LEAF_THICKNESS;
      m.p.push(p[0] + thickness[0] * d, p[1] + thickness[1] * d, p[2] + thickness[2] * d);
      m.n.push(...light);
      m.c.push(...colours[k]);
    });
    for (let k = 2; k < points.length; k++) {
      if (side > 0) m.i.push(s, s + k - 1, s + k);
      else m.i.push(s, s + k, s + k - 1);
    }
  }
}

/**
 * Foliage: sprays of leaves over a few large lumps. Light falls from above, so the underside of
 * each lump and of the whole crown is darker; all faces take their light from the crown as a whole.
 */
export function loof(
  m: MeshData,
  lumps: readonly CrownLump[],
  c: Vec3,
  seed: number,
  leaves: number,
): void {
  const r = rng(seed);
  const below = Math.min(...lumps.map(([, y, , s]) => y - 0.95 * s));
  const above = Math.max(...lumps.map(([, y, , s]) => y + 0.95 * s));
  const middle = below + (above - below) * 0.3;
  const large = lumps.map(([x, y, z, size], nr): Lump => {
    const shine = 0.9 + r() * 0.2;
    const s = size * (0.92 + r() * 0.16);
    return {
      x,
      y,
      z,
      rx: s,
      ry: 0.88 * s,
      rz: s,
      seg: 6,
      ring: 4,
      ruw: 0.08,
      seed: seed + nr,
      kleur: (up, p) => {
        const height = (p[1] - below) / (above - below);
        const f = shine * (0.42 + 0.5 * height + 0.14 * up);
        return mixc(mulc(c, f), [f * 0.5, f * 0.52, f * 0.1], 0.22 * height);
      },
    };
  });
  for (const k of large) {
    k.binnen = (p) => large.some((q) => q !== k && insideLump(q, p, 0.9));
    lump(m, k);
    for (let t = 0; t < leaves; t++) {
      const n = aroundBall(leaves, t);
      const shine = 0.8 + 0.45 * r();
      const turn = r() * FULL_TURN;
      const s = k.rx * (0.26 + 0.12 * r());
      const f = 1 + 0.1 * r();
      const tilt = r() - 0.5;
      const p: Vec3 = [k.x + n[0] * k.rx * f, k.y + n[1] * k.ry * f, k.z + n[2] * k.rz * f];
      if (large.some((q) => q !== k && insideLump(q, p, 1))) continue;
      const u = V3.norm(V3.cross(Math.abs(n[1]) > 0.9 ? [1, 0, 0] : [0, 1, 0], n));
      const v = V3.cross(n, u);
      const angle = (g: number, long: number, out: number): Vec3 => {
        const ca = Math.cos(turn + g) * s * long;
        const sa = Math.sin(turn + g) * s * long;
        return [
          p[0] + u[0] * ca + v[0] * sa + n[0] * out * s,
          p[1] + u[1] * ca + v[1] * sa + n[1] * out * s,
          p[2] + u[2] * ca + v[2] * sa + n[2] * out * s,
        ];
      };
      const light = V3.norm([p[0] * 0.7 + n[0], p[1] - middle + n[1], p[2] * 0.7 + n[2]]);
      const colour = mulc(k.kleur(n[1], p), shine);
      const dark = mulc(colour, 0.8);
      leaf(
        m,
        [angle(0, 1.2, tilt), angle(1.2, 0.85, 0.25), angle(3.2, 1, -tilt), angle(4.9, 0.85, 0.2)],
        light,
        [mulc(colour, 1.1), colour, dark, colour],
      );
    }
  }
}

/** A broadleaf tree with a full crown. */
export function loofboomV65(c: Vec3 = hex2rgb3('#4f8f2f')): MeshData {
  const m = leegMesh();
  const trunk = hex2rgb3('#62452c');
  staaf(m, [0, ROOT_DEPTH, 0], [0.05, 3, 0], 0.34, 0.2, 7, mulc(trunk, 0.75), trunk);
  staaf(m, [0, 1.7, 0], [1.1, 3.6, 0.4], 0.13, 0.07, 5, trunk);
  staaf(m, [0, 1.9, 0], [-0.9, 3.7, -0.5], 0.12, 0.06, 5, trunk);
  const seed = Math.round((5 * c[0] + 11 * c[1] + 3 * c[2]) * 1000) + 3;
  loof(m, CROWN, c, seed, 26);
  m._mat = 'blad';
  return m;
}

/** A broadleaf tree; on the lowest quality the simple one. */
export const loofboom = (c: Vec3 = hex2rgb3('#4f8f2f')): MeshData => ({
  ...(kwaliteit() === 'laag' ? farBroadleaf(c) : loofboomV65(c)),
  _gfx2Boom: ['loof'],
});

/** A broadleaf tree whose crown has three lumps, for far away. */
export function farBroadleaf(c: Vec3 = hex2rgb3('#4f8f2f')): MeshData {
  const m = leegMesh();
  staaf(m, [0, ROOT_DEPTH, 0], [0, 2.6, 0], 0.3, 0.22, 5, hex2rgb3('#62452c'));
  loof(m, CROWN_LOW, c, 11, 0);
  return m;
}

export function struik(): MeshData {
  const m = leegMesh();
  const lumps = [
    [0, 0.4, 0, 1.0],
    [0.75, 0.42, 0.3, 0.75],
    [-0.55, 0.5, -0.25, 0.72],
  ] as const;
  loof(m, lumps, hex2rgb3('#4a7d2c'), 29, kwaliteit() === 'laag' ? 0 : 20);
  m._mat = 'blad';
  m._gfx2 = ['q_struik'];
  return m;
}

/** A blade of grass: `tip` is where it ends, `foot` half its width at the ground. */
export function grassBlade(
  m: MeshData,
  a: number,
  foot: number,
  tip: Vec3,
  x: number,
  z: number,
  c: Vec3,
): void {
  const dx = -Math.sin(a) * foot;
  const dz = Math.cos(a) * foot;
  const below = mulc(c, 0.62);
  leaf(
    m,
    [
      [x + dx, -0.06, z + dz],
      [x - dx, -0.06, z - dz],
      [x + tip[0], tip[1], z + tip[2]],
    ],
    V3.norm([Math.cos(a) * 0.4, 0.9, Math.sin(a) * 0.4]),
    [below, below, mulc(c, 1.12)],
  );
}

/** A clump of marram grass, as tall as a child: three tufts that lean outward. */
export function duingras(): MeshData {
  const m = leegMesh();
  const c = hex2rgb3('#a9ab55');
  for (let k = 0; k < 21; k++) {
    const a = k * 0.9 + (k % 2) * 0.2;
    const tuft = (k % 3) * 2.094;
    const far = 0.62 - (k % 4) * 0.13;
    const height = 0.95 + 0.22 * (k % 4);
    grassBlade(
      m,
      a,
      0.07,
      [Math.cos(a) * far, height, Math.sin(a) * far],
      Math.cos(tuft) * 0.32,
      Math.sin(tuft) * 0.32,
      mulc(c, 0.78 + 0.14 * (k % 3)),
    );
  }
  return m;
}

/** A tuft of grass in the colour of the theme's lawn. */
export function graspol(theme: { grass: readonly Vec3[] }): MeshData {
  const m = leegMesh();
  const g = mulc(mixc(theme.grass[0], [0.55, 0.75, 0.3], 0.25), 1.15);
  for (let k = 0; k < 9; k++) {
    const a = (k / 9) * FULL_TURN + (k % 2) * 0.25;
    const far = 0.16 + 0.07 * (k % 3);
    const height = 0.28 + 0.13 * (k % 3);
    grassBlade(
      m,
      a,
      0.035,
      [Math.cos(a) * far, height, Math.sin(a) * far],
      Math.cos(a * 2.4) * 0.07,
      Math.sin(a * 2.4) * 0.07,
      mulc(g, 0.85 + 0.1 * (k % 3)),
    );
  }
  return m;
}

const FLOWER_COLOURS: readonly Vec3[] = [
  [0.98, 0.95, 0.9],
  [0.98, 0.85, 0.2],
  [0.85, 0.3, 0.6],
  [0.6, 0.5, 0.95],
];

/** Wild flowers: five heads on their stems. */
export function bloemen(): MeshData {
  const m = leegMesh();
  const stem: Vec3 = [0.3, 0.55, 0.2];
  for (let k = 0; k < 7; k++) {
    const a = 1.3 * k;
    const far = k % 2 ? 0.45 : 0.22;
    const x = Math.cos(a) * far;
    const z = Math.sin(a) * far;
    const y = 0.24 + 0.06 * (k % 3);
    grassBlade(m, a, 0.02, [0, y, 0], x, z, stem);
    grassBlade(m, a + 1.6, 0.03, [0.12, 0.16, 0.05], x, z, stem);
    const colour = FLOWER_COLOURS[k % 4];
    const centre: Vec3 = [x, y - 0.02, z];
    for (let b = 0; b < 5; b++) {
      const a0 = (b / 5) * FULL_TURN;
      const blade = (g: number, r: number, up: number): Vec3 => [
        x + Math.cos(g) * r,
        y + up,
        z + Math.sin(g) * r,
      ];
      triangleAwayFrom(m, centre, blade(a0, 0.075, 0.035), blade(a0 + 1.1, 0.075, 0.035), colour, [
        x,
        y - 1,
        z,
      ]);
    }
  }
  return m;
}
