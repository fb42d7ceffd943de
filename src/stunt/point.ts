/** The road of a built stunt track at any distance. */
import type { Vec3 } from '../core/base/math';
import type { StuntTrack, StuntTrackPoint } from './types';

/** Distance between two points of a track (m). */
export const DS = 0.5;

/** A point between two others, which knows where it lies in the list. */
export type RoadPoint = StuntTrackPoint & { i: number };

/** An empty record for `punt` to fill. */
export const roadPoint = (): RoadPoint => ({
  s: 0,
  p: [0, 0, 0],
  t: [0, 0, 1],
  u: [0, 1, 0],
  r: [1, 0, 0],
  b: 0,
  rand: false,
  gat: false,
  el: false,
  lus: false,
  pijp: 0,
  schans: false,
  deler: false,
  randUit: 0,
  koker: 0,
  i: 0,
});

function direction(a: Vec3, b: Vec3, f: number, out: Vec3): void {
  const x = a[0] + (b[0] - a[0]) * f;
  const y = a[1] + (b[1] - a[1]) * f;
  const z = a[2] + (b[2] - a[2]) * f;
  const n = 1 / (Math.sqrt(x * x + y * y + z * z) || 1);
  out[0] = x * n;
  out[1] = y * n;
  out[2] = z * n;
}

/**
 * The road at a distance (m), clamped to the track. Callers in a hot loop hand in their own record
 * to be filled.
 */
export function punt(
  { pts, lengte }: StuntTrack,
  s: number,
  out: RoadPoint = roadPoint(),
): RoadPoint {
  const d = Math.max(0, Math.min(s, lengte - 1e-6));
  const i = Math.floor(d / DS);
  const f = d / DS - i;
  const a = pts[i];
  const b = pts[i + 1] ?? a;
  const near = f < 0.5 ? a : b;
  out.i = i;
  out.s = d;
  out.p[0] = a.p[0] + (b.p[0] - a.p[0]) * f;
  out.p[1] = a.p[1] + (b.p[1] - a.p[1]) * f;
  out.p[2] = a.p[2] + (b.p[2] - a.p[2]) * f;
  direction(a.t, b.t, f, out.t);
  direction(a.u, b.u, f, out.u);
  direction(a.r, b.r, f, out.r);
  out.b = near.b;
  out.rand = near.rand;
  out.pijp = near.pijp;
  out.randUit = near.randUit;
  out.koker = near.koker;
  out.gat = a.gat || b.gat;
  out.el = a.el || b.el;
  out.lus = a.lus || b.lus;
  out.schans = a.schans || b.schans;
  out.deler = a.deler && b.deler;
  return out;
}
