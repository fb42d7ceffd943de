/** The roofs of canal houses, with a stepped gable toward the street. */
import { mulc, type Vec3 } from '../../core/base/math';
import { kwaliteit } from '../../core/base/quality';
import { type Stad2Mesh, WHOLE_PICTURE } from '../base/mesh';
import type { FacadeKind } from './facades';
import { type House, SLAB, slab } from './house';

/** How far the faces of a gable lie behind its plane (m), and which way they look. */
const THICK = [
  [-0.1, 1],
  [0.3, -1],
] as const;
const THIN = [[0, 1]] as const;

/** A stepped gable in the plane `at` across `a0` to `a1`, looking along `out`. */
function stad2Trapgevel(
  m: Stad2Mesh,
  a0: number,
  a1: number,
  at: number,
  y: number,
  high: number,
  out: 1 | -1,
  along: 'x' | 'z',
  colour: Vec3,
  /** with its thickness and copings */
  close = true,
): void {
  const middle = (a0 + a1) / 2;
  const half = (a1 - a0) / 2;
  const p = (a: number, h: number, back: number): Vec3 =>
    along === 'x' ? [a, h, at - out * back] : [at - out * back, h, a];
  const n: Vec3 = along === 'x' ? [0, 0, out] : [out, 0, 0];
  // A wall of some thickness, with a pale coping on every step.
  const wall = (w: number, y0: number, y1: number, c: Vec3): void => {
    for (const [back, dir] of close ? THICK : THIN)
      m.quad(
        p(middle - w, y0, back),
        p(middle + w, y0, back),
        p(middle + w, y1, back),
        p(middle - w, y1, back),
        mulc(n, dir),
        WHOLE_PICTURE,
        c,
      );
  };
  const block = (w0: number, w1: number, y0: number, y1: number, c: Vec3): void => {
    const [b0, b1] = [at + out * 0.16, at - out * 0.34].sort((s, t) => s - t);
    if (along === 'x') m.doos(middle + w0, b0, middle + w1, b1, y0, y1, c);
    else m.doos(b0, middle + w0, b1, middle + w1, y0, y1, c);
  };
  const white: Vec3 = [0.9, 0.88, 0.82];
  for (let t = 0; t < 3; t++) {
    const w = half * (1 - (0.8 * t) / 3);
    const next = half * (1 - (0.8 * (t + 1)) / 3);
    const top = y + (high * (t + 1)) / 3 + 0.4;
    wall(w, y + (high * t) / 3, top, colour);
    if (!close) continue;
    block(-w - 0.06, -next + 0.1, top - 0.02, top + 0.16, white);
    block(next - 0.1, w + 0.06, top - 0.02, top + 0.16, white);
  }
  if (close) wall(0.35, y + high, y + high + 1.3, white);
}

/** The bare wall of the fronts with gables: a gable is built of the same bricks. */
const BRICKS: Partial<Record<FacadeKind, Vec3>> = {
  gracht: [0.196, 0.116, 0.082],
  baksteen: [0.265, 0.124, 0.085],
};
/** Gables nearer than this to the track show their copings, farther ones no steps (m). */
const GABLE_CLOSE = 50;
const GABLE_FAR = 140;
const TILES: Vec3 = [0.24, 0.2, 0.2];

/** The saddle roof of a canal house with a gable at both ends of its ridge. */
export function canalRoof(m: Stad2Mesh, h: House): void {
  const { at, y, high, shape, nr, fronts, kind, tint } = h;
  // On "laag" no gable shows its copings, and only those along the road their steps.
  const low = kwaliteit() === 'laag';
  const road = low ? (h.road < GABLE_CLOSE ? GABLE_CLOSE : GABLE_FAR) : h.road;
  const top = y + high;
  const gable = 4 + ((nr * 13) % 25) / 10;
  const brick = BRICKS[kind] ?? SLAB;
  const colour: Vec3 = [brick[0] * tint[0], brick[1] * tint[1], brick[2] * tint[2]];
  const [x0, z0, x1, z1] = at;
  if (road < GABLE_CLOSE) slab(m, at, 0.12, top - 0.35, top + 0.05, [0.9, 0.88, 0.84]);
  const ridge = top + gable;
  const alongZ = shape === 'z';
  const half = (alongZ ? x1 - x0 : z1 - z0) / 2;
  for (const side of [-1, 1] as const) {
    const eave = alongZ ? (side < 0 ? x0 : x1) : side < 0 ? z0 : z1;
    const mid = alongZ ? (x0 + x1) / 2 : (z0 + z1) / 2;
    const [b0, b1] = alongZ ? [z0, z1] : [x0, x1];
    const p = (a: number, h: number, b: number): Vec3 => (alongZ ? [a, h, b] : [b, h, a]);
    const l = Math.hypot(half, gable);
    const n = p((side * gable) / l, half / l, 0);
    m.quad(
      p(eave, top, b0),
      p(eave, top, b1),
      p(mid, ridge, b1),
      p(mid, ridge, b0),
      n,
      WHOLE_PICTURE,
      TILES,
    );
  }
  // The gable toward the street; the other one is only a wall, and far ones are no more than that.
  const [x, z] = [(x0 + x1) / 2, (z0 + z1) / 2];
  for (const out of [-1, 1] as const) {
    const front = fronts.some((f) => (alongZ ? f.nz : f.nx) === out);
    const close = front && road < GABLE_CLOSE;
    const plane = alongZ ? (out < 0 ? z0 : z1) : out < 0 ? x0 : x1;
    if (front && road < GABLE_FAR) {
      if (alongZ) stad2Trapgevel(m, x0, x1, plane, top, gable, out, 'x', colour, close);
      else stad2Trapgevel(m, z0, z1, plane, top, gable, out, 'z', colour, close);
      continue;
    }
    const p = (a: number, h: number): Vec3 => (alongZ ? [a, h, plane] : [plane, h, a]);
    const [a0, a1, mid] = alongZ ? [x0, x1, x] : [z0, z1, z];
    const n: Vec3 = alongZ ? [0, 0, out] : [out, 0, 0];
    m.tri(p(a0, top), p(a1, top), p(mid, ridge), n, colour);
  }
}
