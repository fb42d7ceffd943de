/** Drives a stunt car without a player: keeps to a line and brakes for bends. */
import { clamp } from '../core/base/math';
import { AUTO, type StuntCarParams, type StuntCarState, type StuntInput } from './car';
import { DS } from './point';
import type { StuntTrack } from './types';

export interface StuntAutopilotOptions {
  /** AUTO when absent */
  auto?: StuntCarParams;
  /** lateral line to hold (m) */
  lijn?: number;
  /** eases off before a gap that it would fly over too far */
  slim?: boolean;
  /** takes the fast lane where the road is divided */
  snel?: boolean;
  /** factor on the speed that a bend allows */
  marge?: number;
}

/** How far ahead dividers are seen, and how far off them the middle of a lane is taken (m). */
const DIVIDER = { far: 56, step: 4, off: 0.35 };
/** Where bends are looked for, and over which length they are measured (m). */
const BENDS = { from: 2, far: 89, step: 3, length: 1.5 };
/** Before a gap: from this speed (m/s) on, this near (m), only a little gas. */
const GAP = { speed: 46, near: 40, gas: 0.3 };

/** Marks a point over a gap in the table of bends. */
const NO_ROAD = -1;

/**
 * For each point of a track what a bend there asks of the tyres: the square of the speed times this
 * is the sideways acceleration (1/m). 0 where no braking helps. Cars look ahead in every step, and
 * this is all that they look for.
 */
const tables = new WeakMap<StuntTrack, Float32Array>();

function bendsOf(track: StuntTrack): Float32Array {
  let table = tables.get(track);
  if (table) return table;
  const { pts } = track;
  const reach = BENDS.length / DS;
  table = new Float32Array(pts.length);
  for (let i = 0; i < pts.length; i++) {
    const q = pts[i];
    if (q.gat) table[i] = NO_ROAD;
    if (q.gat || q.el || q.u[1] < 0.5) continue;
    const { t } = pts[Math.min(i + reach, pts.length - 1)];
    const turned = (t[0] - q.t[0]) * q.r[0] + (t[1] - q.t[1]) * q.r[1] + (t[2] - q.t[2]) * q.r[2];
    table[i] = Math.abs(turned) / BENDS.length / (1 + 2.2 * Math.abs(q.r[1]));
  }
  tables.set(track, table);
  return table;
}

/** The lane to take on a divided road ahead, or `line` where the road is whole. */
function lane({ pts }: StuntTrack, s: number, line: number, fast: boolean): number {
  for (let d = 0; d <= DIVIDER.far; d += DIVIDER.step) {
    const q = pts[Math.min(Math.floor((s + d) / DS), pts.length - 1)];
    if (q.deler) return (fast ? 1 : -1) * q.randUit * (q.b / 4 + DIVIDER.off);
  }
  return line;
}

function pedals(
  track: StuntTrack,
  { s, v }: StuntCarState,
  { auto = AUTO, slim, marge = 0.97 }: StuntAutopilotOptions,
  out: StuntInput,
): void {
  const bends = bendsOf(track);
  for (let k = BENDS.from; k <= BENDS.far; k += BENDS.step) {
    const sharp = bends[Math.min(Math.floor((s + k) / DS), bends.length - 1)];
    if (sharp === NO_ROAD) {
      if (slim && v > GAP.speed && k < GAP.near) out.gas = GAP.gas;
      return;
    }
    if (sharp < 0.0001) continue;
    const safe = Math.sqrt(auto.bocht / sharp) * marge;
    if (v > safe && (v * v - safe * safe) / (2 * auto.rem) > k - 6) {
      out.gas = 0;
      out.rem = 1;
      return;
    }
    if (v > 0.98 * safe && k < 8) out.gas = 0.4;
  }
}

/** What the autopilot does now, into a record that callers in a hot loop hand in. */
export function autopiloot(
  track: StuntTrack,
  car: StuntCarState,
  options: StuntAutopilotOptions = {},
  out: StuntInput = { gas: 1, rem: 0, stuur: 0 },
): StuntInput {
  out.gas = 1;
  out.rem = 0;
  out.stuur = 0;
  if (!car.opWeg) return out;
  const line = lane(track, car.s, options.lijn ?? 0, options.snel ?? false);
  out.stuur = clamp(0.4 * (car.x - line) + 0.1 * car.vx, -1, 1);
  pedals(track, car, options, out);
  return out;
}
