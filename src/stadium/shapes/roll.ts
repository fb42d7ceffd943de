/**
 * The shape of corkscrews and wall rides: the plain road, turned about an axis that runs a fixed
 * height above it.
 */
import type { Vec3 } from '../../core/base/math';
import { kromming } from '../../track/model/along';
import { STEP } from '../../track/model/circuits';
import { sampleAt } from '../../track/model/path';
import type { CircuitDef, PathSample, TrackPath } from '../../track/model/types';

/** Usual length, and height of the axis (m). */
const ROLLS = { kurk: { len: 70, R: 6 }, wand: { len: 90, R: 7 } } as const;
/** How far a wall ride leans (rad). */
const LEAN = 1.35;
/** A bend that turns less than this between its probes counts as straight (rad). */
const STRAIGHT = 0.02;
const PROBES = [0.2, 0.35, 0.5, 0.65, 0.8];

export interface RollElement {
  /** a corkscrew, once round; or a wall ride, up to one side and back */
  soort: 'kurk' | 'wand';
  /** m along the lap, and length (m) */
  d: number;
  len: number;
  /** the side of a wall ride: 1 is the driver's left */
  kant: number;
  /** height of the axis above the road (m) */
  R: number;
}

/** The corkscrews and wall rides of a track. A wall ride in a bend climbs on its outside. */
export function stuntRollen(def: Pick<CircuitDef, 'stunt'>, path?: TrackPath): RollElement[] {
  return (def.stunt ?? []).flatMap((e) => {
    if (e.soort !== 'kurk' && e.soort !== 'wand') return [];
    const { soort, d, len = ROLLS[soort].len } = e;
    let kant = e.kant ?? 1;
    if (path && soort === 'wand') {
      const turn = PROBES.reduce((sum, q) => sum + STEP * kromming(path, d + len * q), 0);
      if (Math.abs(turn) > STRAIGHT) kant = Math.sign(turn);
    }
    return [{ soort, d, len, kant, R: ROLLS[soort].R }];
  });
}

/** How far the road has turned at a share of the roll, 0 to 1 (rad). */
export function rolHoek({ soort, kant }: Pick<RollElement, 'soort' | 'kant'>, u: number): number {
  const v = Math.max(0, Math.min(1, u));
  if (soort === 'kurk') return 2 * Math.PI * v - Math.sin(2 * Math.PI * v);
  const k = Math.sin(Math.PI * v);
  return kant * LEAN * k * k * (3 - 2 * k);
}

export interface RollFrame {
  /** on the road, so far to the driver's left; and in the middle of the road */
  p: Vec3;
  p0: Vec3;
  t: Vec3;
  n: Vec3;
  /** across the turned road, to the driver's left */
  dw: Vec3;
  /** how far it has turned (rad) */
  ph: number;
  /** the axis above the plain road */
  ax: Vec3;
}
export const newRollFrame = (): RollFrame => ({
  p: [0, 0, 0],
  p0: [0, 0, 0],
  t: [1, 0, 0],
  n: [0, 1, 0],
  dw: [0, 0, -1],
  ph: 0,
  ax: [0, 0, 0],
});

const sample = (): PathSample => ({ x: 0, y: 0, z: 0, heading: 0, turn: 0, right: [0, 0, -1] });
const behind = sample();
const ahead = sample();
const here = sample();

/** The turned road, `s` metres into the roll and `lat` metres to the driver's left of its middle. */
export function rolFrame(
  path: TrackPath,
  r: RollElement,
  s: number,
  lat = 0,
  out: RollFrame = newRollFrame(),
): RollFrame {
  const a = sampleAt(path, r.d + s - 1, behind);
  const b = sampleAt(path, r.d + s + 1, ahead);
  const c = sampleAt(path, r.d + s, here);
  const long = Math.hypot(b.x - a.x, b.y - a.y, b.z - a.z) || 1;
  out.t[0] = (b.x - a.x) / long;
  out.t[1] = (b.y - a.y) / long;
  out.t[2] = (b.z - a.z) / long;
  const [rx, , rz] = c.right;
  const ph = rolHoek(r, s / r.len);
  const cos = Math.cos(ph);
  const sin = Math.sin(ph);
  out.ph = ph;
  out.n[0] = -rx * sin;
  out.n[1] = cos;
  out.n[2] = -rz * sin;
  out.dw[0] = rx * cos;
  out.dw[1] = sin;
  out.dw[2] = rz * cos;
  out.ax[0] = c.x;
  out.ax[1] = c.y + r.R;
  out.ax[2] = c.z;
  for (let k = 0; k < 3; k++) {
    out.p0[k] = out.ax[k] - r.R * out.n[k];
    out.p[k] = out.p0[k] + lat * out.dw[k];
  }
  return out;
}
