/** Small things put together from boxes: gardens, houseboats, bridges and torii gates. */
import type { Vec3 } from '../../core/base/math';
import { type Stad2Mesh, WHOLE_PICTURE } from './mesh';
import { pick, type Rect } from './site';

type Random = () => number;

const HEDGE: Vec3 = [0.09, 0.17, 0.07];

/** A lawn between hedges, with a shed or some. The lawn goes into a mesh of its own. */
export function gkAmsTuin(
  tuin: Stad2Mesh,
  dak: Stad2Mesh,
  [x0, z0, x1, z1]: Rect,
  y: number,
  r: Random,
): void {
  tuin.floor(x0, z0, x1, z1, y, [0.58, 0.66, 0.5], 5);
  const mid = (z0 + z1) / 2;
  for (const [from, to] of [
    [z0, mid - 1.5],
    [mid + 1.5, z1],
  ]) {
    for (let x = x0 + 7 + r() * 3; x < x1 - 4; x += 7 + r() * 3)
      dak.doos(x - 0.3, from, x + 0.3, to, y, y + 1.1, HEDGE);
  }
  dak.doos(x0 + 1, mid - 0.3, x1 - 1, mid + 0.3, y, y + 1.1, HEDGE);
  const sheds = 1 + Math.floor(r() * 3);
  for (let k = 0; k < sheds; k++) {
    const x = x0 + 3 + r() * Math.max(1, x1 - x0 - 8);
    const z = r() < 0.5 ? z0 + 2 : z1 - 4.5;
    const wood: Vec3 = r() < 0.5 ? [0.36, 0.27, 0.2] : [0.25, 0.32, 0.26];
    dak.doos(x, z, x + 2.6, z + 2.4, y, y + 2.1, wood);
    dak.doos(x - 0.15, z - 0.15, x + 2.75, z + 2.55, y + 2.1, y + 2.3, [0.18, 0.17, 0.17]);
  }
}

/** From a place along a canal and across it (m) to a point of the world. */
export type CanalPlace = (u: number, v: number) => Vec3;

const HULLS: readonly Vec3[] = [
  [0.1, 0.12, 0.13],
  [0.12, 0.2, 0.16],
  [0.12, 0.14, 0.24],
  [0.28, 0.12, 0.1],
];
const CABINS: readonly Vec3[] = [
  [0.86, 0.84, 0.78],
  [0.55, 0.68, 0.58],
  [0.5, 0.6, 0.72],
  [0.62, 0.45, 0.32],
  [0.9, 0.78, 0.55],
];

/** Adds upright boxes by their place along and across a canal, and their height over `y` (m). */
const boxesAt =
  (m: Stad2Mesh, p: CanalPlace, y: number) =>
  (u0: number, u1: number, v0: number, v1: number, h0: number, h1: number, c: Vec3): void => {
    const a = p(u0, v0);
    const b = p(u1, v1);
    m.doos(
      Math.min(a[0], b[0]),
      Math.min(a[2], b[2]),
      Math.max(a[0], b[0]),
      Math.max(a[2], b[2]),
      y + h0,
      y + h1,
      c,
    );
  };

/** A houseboat against the quay on one side of a canal of half width `w`. */
export function gkAmsWoonboot(
  m: Stad2Mesh,
  p: CanalPlace,
  kant: 1 | -1,
  w: number,
  y: number,
  r: Random,
): void {
  const box = boxesAt(m, (u, v) => p(u, kant * v), y);
  const hull = pick(r, HULLS);
  const cabin = pick(r, CABINS);
  const [l0, l1, vt, vb] = [-4.4, 4.4, w - 4.4, w - 0.5];
  box(l0, l1, vt, vb, -0.15, 0.7, hull);
  box(l0 + 0.15, l1 - 0.15, vt + 0.15, vb - 0.15, 0.7, 0.78, [0.38, 0.3, 0.24]);
  box(l0 + 0.9, l1 - 1.6, vt + 0.45, vb - 0.45, 0.78, 2.5, cabin);
  box(l0 + 1.2, l1 - 1.9, vt + 0.4, vb - 0.4, 1.45, 2.05, [0.14, 0.19, 0.26]);
  box(l0 + 0.75, l1 - 1.45, vt + 0.3, vb - 0.3, 2.5, 2.68, [0.2, 0.2, 0.21]);
  for (let i = 0; i < 3; i++) {
    const u = l1 - 1.5 + 0.35 * i;
    const v = vt + 0.8 + r() * 2.2;
    const high = 1.1 + r() * 0.4;
    box(u, u + 0.3, v, v + 0.3, 0.78, high, [0.2 + r() * 0.2, 0.45 + r() * 0.2, 0.18]);
  }
}

const WHITE: Vec3 = [0.88, 0.88, 0.84];
const PLANKS: Vec3 = [0.4, 0.31, 0.23];
/** A drawbridge: half its width, its leaves, the portals they hang from, and its height there (m). */
const DRAWBRIDGE = { half: 2.3, leaf: 4, portal: 6.4, high: 1 };

/** A slim white drawbridge over a wide canal, from one end across it to the other (m). */
export function drawbridge(
  m: Stad2Mesh,
  p: CanalPlace,
  [from, to]: readonly [number, number],
  y: number,
): void {
  const { half, leaf, portal, high } = DRAWBRIDGE;
  const box = boxesAt(m, p, y);
  const up = (v: number): number => {
    const end = v < 0 ? from : to;
    return high * Math.min(1, (end - v) / (end - Math.sign(end) * leaf));
  };
  const at = (u: number, v: number, h: number): Vec3 => {
    const [x, , z] = p(u, v);
    return [x, y + h, z];
  };
  for (const [a, b] of [
    [from, -leaf],
    [-leaf, leaf],
    [leaf, to],
  ]) {
    const [ha, hb] = [up(a), up(b)];
    const top = [at(-half, a, ha), at(half, a, ha), at(half, b, hb), at(-half, b, hb)] as const;
    m.quad(...top, [0, 1, 0], WHOLE_PICTURE, PLANKS);
    for (const u of [-half, half]) {
      const [x, , z] = p(Math.sign(u), 0);
      const [x0, , z0] = p(0, 0);
      const side = (h: number, deep: number): void =>
        m.quad(
          at(u, a, ha + h),
          at(u, b, hb + h),
          at(u, b, hb + h + deep),
          at(u, a, ha + h + deep),
          [x - x0, 0, z - z0],
          WHOLE_PICTURE,
          WHITE,
        );
      side(-0.45, 0.5);
      side(0.95, 0.12);
    }
  }
  for (const u of [-half, half]) {
    for (let v = from + 1; v < to; v += 3.2)
      box(u - 0.05, u + 0.05, v - 0.05, v + 0.05, up(v), up(v) + 1, WHITE);
    for (const v of [-leaf, leaf]) {
      box(u - 0.2, u + 0.2, v - 0.2, v + 0.2, -1.4, portal, WHITE);
      // The beams from which the leaves hang.
      const out = 1.6 * v;
      box(
        u - 0.14,
        u + 0.14,
        Math.min(0.1 * v, out),
        Math.max(0.1 * v, out),
        portal,
        portal + 0.3,
        WHITE,
      );
    }
  }
  for (const v of [-leaf, leaf]) {
    box(-half, half, v - 0.16, v + 0.16, portal - 0.9, portal - 0.55, WHITE);
    box(-half, half, 1.6 * v - 0.4, 1.6 * v + 0.4, portal - 0.1, portal + 0.5, WHITE);
  }
}

const BRICK: Vec3 = [0.46, 0.27, 0.21];

/**
 * A brick bridge over a canal. `ax`: the canal runs along x, and `cLijn` is its z, `cStraat` the x of
 * the street; else the other way round. The deck lies 1.02 m above y.
 */
export function gkAmsBrug(
  m: Stad2Mesh,
  ax: boolean,
  cLijn: number,
  cStraat: number,
  w: number,
  y: number,
  straatHalf: number,
): void {
  const box = (b0: number, b1: number, s0: number, s1: number, h0: number, h1: number, c: Vec3) =>
    ax ? m.doos(s0, b0, s1, b1, y + h0, y + h1, c) : m.doos(b0, s0, b1, s1, y + h0, y + h1, c);
  const [b0, b1] = [cLijn - w - 4, cLijn + w + 4];
  const [s0, s1] = [cStraat - straatHalf - 0.6, cStraat + straatHalf + 0.6];
  box(b0, b1, s0, s1, 0.55, 0.98, BRICK);
  box(b0 + 0.4, b1 - 0.4, s0 + 0.5, s1 - 0.5, 0.98, 1.02, [0.5, 0.47, 0.44]);
  for (const [a, b] of [
    [s0, s0 + 0.5],
    [s1 - 0.5, s1],
  ]) {
    box(b0, b1, a, b, 0.98, 1.9, BRICK);
    box(b0 - 0.1, b1 + 0.1, a - 0.08, b + 0.08, 1.9, 2.05, [0.68, 0.66, 0.62]);
  }
  for (const pier of [cLijn - 0.55 * w, cLijn + 0.55 * w])
    box(pier - 0.6, pier + 0.6, s0, s1, -1.6, 0.55, BRICK);
}

const RED: Vec3 = [0.75, 0.12, 0.08];
const BLACK: Vec3 = [0.08, 0.07, 0.07];

/** A red gate whose beams run along x, or else along z. */
export function gkTorii(m: Stad2Mesh, x: number, y: number, z: number, langsX: boolean): void {
  const h = 9;
  const w = 5.5;
  const box = (a0: number, a1: number, b: number, h0: number, h1: number, c: Vec3): void =>
    langsX
      ? m.doos(x + a0, z - b, x + a1, z + b, y + h0, y + h1, c)
      : m.doos(x - b, z + a0, x + b, z + a1, y + h0, y + h1, c);
  for (const a of [-w, w]) box(a - 0.4, a + 0.4, 0.4, 0, h, RED);
  box(-w - 1.6, w + 1.6, 0.55, h, h + 0.7, BLACK);
  box(-w - 1.2, w + 1.2, 0.45, h - 0.5, h, RED);
  box(-w - 0.2, w + 0.2, 0.3, h - 2.2, h - 1.6, RED);
  box(-0.25, 0.25, 0.3, h - 1.6, h - 0.5, RED);
}

/** A wooden water tank on four legs, as on the roofs of New York. */
export function waterTower(m: Stad2Mesh, x: number, top: number, z: number): void {
  const [radius, foot, high] = [2.2, top + 3.2, 4.5];
  const at = (k: number, y: number, r = radius): Vec3 => {
    const a = (k / 10) * 2 * Math.PI;
    return [x + Math.cos(a) * r, y, z + Math.sin(a) * r];
  };
  for (let k = 0; k < 10; k++) {
    const a = ((k + 0.5) / 10) * 2 * Math.PI;
    const n: Vec3 = [Math.cos(a), 0, Math.sin(a)];
    const f = k % 2 ? 0.88 : 1;
    m.quad(
      at(k, foot),
      at(k + 1, foot),
      at(k + 1, foot + high),
      at(k, foot + high),
      n,
      WHOLE_PICTURE,
      [0.42 * f, 0.3 * f, 0.2 * f],
    );
    const roof: Vec3 = [n[0] * 0.7, 0.7, n[2] * 0.7];
    const cone: Vec3 = [0.25, 0.25, 0.27];
    const eave = foot + high;
    m.tri(at(k, eave), at(k + 1, eave), [x, eave + 2.2, z], roof, cone);
  }
  for (const dx of [-1.32, 1.32])
    for (const dz of [-1.32, 1.32])
      m.doos(
        x + dx - 0.12,
        z + dz - 0.12,
        x + dx + 0.12,
        z + dz + 0.12,
        top,
        foot,
        [0.2, 0.2, 0.2],
      );
}
