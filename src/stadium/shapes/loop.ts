/**
 * The shape of a loop: a drop that is steepest to bend at its top. Where a point of its road lies,
 * which way is forward there and which way is up.
 */
import type { Vec3 } from '../../core/base/math';
import { sampleAt } from '../../track/model/path';
import type { PathSample, TrackPath } from '../../track/model/types';

/** The share of its energy that a climb costs, and the pieces of the shape. */
export const GK175 = { gE: 0.45, N: 240 } as const;
/** Width of the road between its walls, and how far it moves to the driver's left on its way (m). */
export const LOOP_BAAN = 8.4;
export const LOOP_SCHUIF = 8;

/** How much gentler the bend begins than it is at the top. */
const GENTLE = 0.5;

/** A loop: where it stands (m along the lap), and half its height (m). */
export interface LoopElement {
  d: number;
  r: number;
  /** its shape, made at first use */
  __tab?: TeardropTable;
}

export interface TeardropTable {
  N: number;
  /** length of the road (m) */
  S: number;
  /** forward and up from the entry (m), and the direction of travel (rad), at N + 1 places */
  x: Float64Array;
  y: Float64Array;
  f: Float64Array;
  /** bend of each piece (1/m) */
  k: Float64Array;
  /** how far ahead of its entry the loop ends (m) */
  dx: number;
}

/** Bends a line of pieces of one length, and makes it as high as it should be. */
function makeTable(r: number): TeardropTable {
  const { N } = GK175;
  const weights = Float64Array.from(
    { length: N },
    (_, i) => GENTLE + (1 - GENTLE) * Math.sin((Math.PI * (i + 0.5)) / N),
  );
  const mean = weights.reduce((a, b) => a + b) / N;
  const x = new Float64Array(N + 1);
  const y = new Float64Array(N + 1);
  const f = new Float64Array(N + 1);
  const k = weights.map((w) => (2 * Math.PI * w) / mean);
  for (let i = 0; i < N; i++) {
    f[i + 1] = f[i] + k[i] / N;
    const middle = (f[i] + f[i + 1]) / 2;
    x[i + 1] = x[i] + Math.cos(middle) / N;
    y[i + 1] = y[i] + Math.sin(middle) / N;
  }
  const S = (2 * r) / y.reduce((a, b) => Math.max(a, b));
  return {
    N,
    S,
    x: x.map((v) => v * S),
    y: y.map((v) => v * S),
    f,
    k: k.map((v) => v / S),
    dx: x[N] * S,
  };
}

/** The shape of a loop, made once. */
export const gk175Tab = (lp: LoopElement): TeardropTable => (lp.__tab ??= makeTable(lp.r));

/** A point of a loop's shape. */
export interface TeardropPoint {
  x: number;
  y: number;
  phi: number;
  k: number;
}
export const teardropPoint = (): TeardropPoint => ({ x: 0, y: 0, phi: 0, k: 0 });

/** The shape at a share of its length, 0 to 1. */
export function gk175Op(
  { N, x, y, f, k }: TeardropTable,
  u: number,
  out: TeardropPoint = teardropPoint(),
): TeardropPoint {
  const p = Math.max(0, Math.min(1, u)) * N;
  const i = Math.min(N - 1, Math.floor(p));
  const t = p - i;
  out.x = x[i] + (x[i + 1] - x[i]) * t;
  out.y = y[i] + (y[i + 1] - y[i]) * t;
  out.phi = f[i] + (f[i + 1] - f[i]) * t;
  out.k = k[i];
  return out;
}

export interface LoopFrame {
  p: Vec3;
  t: Vec3;
  /** the road's up: toward the inside of the loop */
  n: Vec3;
  /** to the driver's left as he comes in; the same over the whole loop */
  right: Vec3;
}
export const newLoopFrame = (): LoopFrame => ({
  p: [0, 0, 0],
  t: [1, 0, 0],
  n: [0, 1, 0],
  right: [0, 0, -1],
});

const sample = (): PathSample => ({ x: 0, y: 0, z: 0, heading: 0, turn: 0, right: [0, 0, -1] });
const entry = sample();
const ahead = sample();
const point = teardropPoint();

/** How far the lane has moved aside by then (m). */
const aside = (u: number): number => LOOP_SCHUIF * Math.max(0, Math.min(1, u));

/**
 * The loop's road at a progress `th`, 0 at its entry and 2 pi at its exit. `lat0` tells how far to the
 * driver's left the lane began (m).
 */
export function loopFrame(
  path: TrackPath,
  lp: LoopElement,
  th: number,
  lat0 = -LOOP_SCHUIF / 2,
  out: LoopFrame = newLoopFrame(),
): LoopFrame {
  const s = sampleAt(path, lp.d, entry);
  const s2 = sampleAt(path, lp.d + 2, ahead);
  const long = Math.hypot(s2.x - s.x, s2.z - s.z) || 1;
  const fx = (s2.x - s.x) / long;
  const fz = (s2.z - s.z) / long;
  const u = th / (2 * Math.PI);
  const q = gk175Op(gk175Tab(lp), u, point);
  const lat = lat0 + aside(u);
  const [rx, , rz] = s.right;
  const c = Math.cos(q.phi);
  const sn = Math.sin(q.phi);
  out.p[0] = s.x + fx * q.x + rx * lat;
  out.p[1] = s.y + q.y;
  out.p[2] = s.z + fz * q.x + rz * lat;
  out.t[0] = fx * c;
  out.t[1] = sn;
  out.t[2] = fz * c;
  out.n[0] = -fx * sn;
  out.n[1] = c;
  out.n[2] = -fz * sn;
  out.right[0] = rx;
  out.right[1] = 0;
  out.right[2] = rz;
  return out;
}
