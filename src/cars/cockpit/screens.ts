/** What the screens of an interior show. Each painter fills its whole canvas from one record. */

import { clamp } from '../../core/base/math';
import { __t, formatTime } from '../../core/base/text';
import { sampleAt } from '../../track/model/path';
import type { TrackPath } from '../../track/model/types';

export interface DashData {
  /** shown speed */
  kmu: number;
  /** gear 1..7, and the engine's speed within it 0..1 */
  versn: number;
  toeren: number;
  /** current lap, from 1 */
  ronde: number;
  /** boosts left, and whether one runs */
  boost: number;
  boostAan: boolean;
  /** of this lap, or the last one once the race is over (s) */
  tijd: number;
  /** 1 leads */
  pos: number;
  /** driven in this race (m) */
  afstand: number;
  path: TrackPath;
  cars: readonly { distance: number; isPlayer: boolean }[];
}

export type DrawScreen = (ctx: CanvasRenderingContext2D, w: number, h: number, d: DashData) => void;

/** Shown speed per m/s. */
const KMU = 6.1;
const GEARS = 7;
/** Gears that the speed runs through up to the top speed. */
const RUN_THROUGH = 6.2;
/** The engine turns so fast at rest. */
const IDLE = 0.12;

export const newDash = (path: TrackPath, cars: DashData['cars']): DashData => ({
  kmu: 0,
  versn: 1,
  toeren: IDLE,
  ronde: 1,
  boost: 0,
  boostAan: false,
  tijd: 0,
  pos: 1,
  afstand: 0,
  path,
  cars,
});

/** Writes down speed, gear and engine at a speed (m/s) of a car with this top speed. */
export function showSpeed(
  d: Pick<DashData, 'kmu' | 'versn' | 'toeren'>,
  speed: number,
  top: number,
): void {
  const run = RUN_THROUGH * clamp(speed / Math.max(1, top), 0, 1.2);
  d.kmu = Math.round(KMU * speed);
  d.versn = Math.min(GEARS, 1 + Math.floor(run));
  d.toeren = speed < 1 ? IDLE : clamp(run - (d.versn - 1), 0, 1);
}

type Ctx = CanvasRenderingContext2D;

const mono = (weight: number, px: number): string => `${weight} ${px}px "IBM Plex Mono", monospace`;
const sans = (weight: number, px: number): string =>
  `${weight} ${px}px "Plus Jakarta Sans", sans-serif`;

function say(
  ctx: Ctx,
  text: string | number,
  x: number,
  y: number,
  font: string,
  colour: string,
  align: CanvasTextAlign = 'center',
): void {
  ctx.font = font;
  ctx.fillStyle = colour;
  ctx.textAlign = align;
  ctx.fillText(String(text), x, y);
}

function clear(ctx: Ctx, w: number, h: number, colour: string | CanvasGradient): void {
  ctx.fillStyle = colour;
  ctx.fillRect(0, 0, w, h);
  ctx.textBaseline = 'middle';
}

const GREY = '#94a3b8';
const LIGHT = '#e5e7eb';

export const tekenF1Scherm: DrawScreen = (ctx, w, h, d) => {
  clear(ctx, w, h, '#04060a');
  say(ctx, d.versn, w / 2, h / 2 + 8, mono(900, 150), '#ffb347');
  say(ctx, d.kmu, 22, 96, mono(800, 64), '#fff', 'left');
  say(ctx, __t('km/u'), 26, 140, mono(700, 22), GREY, 'left');
  say(ctx, `BST ${d.boost}`, w - 22, 80, mono(800, 28), d.boostAan ? '#38bdf8' : GREY, 'right');
  say(ctx, `P${d.pos} R${d.ronde}`, w - 22, 130, mono(800, 28), LIGHT, 'right');
  ctx.fillStyle = 'rgba(255,255,255,0.08)';
  ctx.fillRect(0, h - 60, w, 2);
  say(ctx, formatTime(Math.max(0, d.tijd)), w / 2, h - 28, mono(700, 26), GREY);
};

const REV_PIECES = 24;

export const tekenRallyDisplay: DrawScreen = (ctx, w, h, d) => {
  clear(ctx, w, h, '#05080c');
  for (let i = 0; i < REV_PIECES; i++) {
    const lit = i < 12 ? '#22c55e' : i < 20 ? '#facc15' : '#ef4444';
    ctx.fillStyle = d.toeren * REV_PIECES > i ? lit : '#141922';
    ctx.fillRect(14 + 20.3 * i, 14, 16, 30);
  }
  say(ctx, d.versn, w / 2, 130, mono(900, 120), '#fff');
  say(ctx, d.kmu, 18, 112, mono(800, 56), '#fff', 'left');
  say(ctx, __t('km/u').toUpperCase(), 20, 152, mono(700, 20), GREY, 'left');
  say(ctx, `${__t('BOOST ')}${d.boost}`, w - 16, 96, mono(800, 26), '#facc15', 'right');
  say(ctx, `P${d.pos}  R${d.ronde}`, w - 16, 146, mono(800, 26), LIGHT, 'right');
  say(ctx, formatTime(Math.max(0, d.tijd)), w / 2, 205, mono(700, 26), GREY);
};

export const tekenTripmeter: DrawScreen = (ctx, w, h, d) => {
  clear(ctx, w, h, '#120404');
  const km = (Math.max(0, d.afstand) / 1000).toFixed(2);
  say(ctx, km, w - 16, h / 2 + 2, mono(700, 52), '#ff3b2f', 'right');
  say(ctx, 'KM', 12, h / 2 - 16, mono(700, 18), '#a3261d', 'left');
  say(ctx, 'TRIP', 12, h / 2 + 18, mono(700, 18), '#a3261d', 'left');
};

/** A dial from lower left over the top to lower right, with n + 1 marks; `red` from the last but one. */
function dial(
  ctx: Ctx,
  [cx, cy, r]: readonly [number, number, number],
  part: number,
  n: number,
  perMark: number,
  red: boolean,
): void {
  const from = 0.75 * Math.PI;
  const sweep = 1.5 * Math.PI;
  const ray = (a: number, r0: number, r1: number): void => {
    ctx.beginPath();
    ctx.moveTo(cx + r0 * Math.cos(a), cy + r0 * Math.sin(a));
    ctx.lineTo(cx + r1 * Math.cos(a), cy + r1 * Math.sin(a));
    ctx.stroke();
  };
  ctx.save();
  ctx.strokeStyle = 'rgba(255,255,255,0.14)';
  ctx.lineWidth = 3;
  ctx.beginPath();
  ctx.arc(cx, cy, r, 0, 2 * Math.PI);
  ctx.stroke();
  if (red) {
    ctx.strokeStyle = 'rgba(239,68,68,0.65)';
    ctx.lineWidth = 7;
    ctx.beginPath();
    ctx.arc(cx, cy, r - 5, from + (sweep * (n - 1.5)) / n, from + sweep);
    ctx.stroke();
  }
  ctx.lineWidth = 3;
  for (let i = 0; i <= n; i++) {
    const a = from + (sweep * i) / n;
    ctx.strokeStyle = red && i >= n - 1 ? '#ef4444' : LIGHT;
    ray(a, r - 24, r - 8);
    const [x, y] = [cx + (r - 40) * Math.cos(a), cy + (r - 40) * Math.sin(a)];
    say(ctx, i * perMark, x, y, sans(600, 17), '#cbd5e1');
  }
  ctx.strokeStyle = '#ff7a1a';
  ctx.lineWidth = 5;
  ctx.shadowColor = '#ff6600';
  ctx.shadowBlur = 16;
  ray(from + sweep * clamp(part, 0, 1), -14, r - 14);
  ctx.shadowBlur = 0;
  ctx.fillStyle = '#1f2937';
  ctx.beginPath();
  ctx.arc(cx, cy, 12, 0, 2 * Math.PI);
  ctx.fill();
  ctx.restore();
}

export const tekenGTKlokken: DrawScreen = (ctx, w, h, d) => {
  const back = ctx.createLinearGradient(0, 0, 0, h);
  back.addColorStop(0, '#0c0f16');
  back.addColorStop(1, '#030407');
  clear(ctx, w, h, back);
  const r = 0.44 * h;
  const revs = (d.versn > 1 ? 0.3 : 0.1) + 0.66 * d.toeren;
  dial(ctx, [0.22 * w, 0.52 * h, r], revs, 8, 1, true);
  dial(ctx, [0.78 * w, 0.52 * h, r], d.kmu / 360, 9, 40, false);
  say(ctx, d.kmu, 0.78 * w, 0.76 * h, mono(800, 34), '#fff');
  say(ctx, d.versn, w / 2, 0.42 * h, mono(900, 96), '#ffb347');
  say(ctx, `P${d.pos} · R${d.ronde}`, w / 2, 0.74 * h, mono(700, 22), GREY);
  const boost = `${__t('BOOST ')}${d.boost}`;
  say(ctx, boost, w / 2, 0.88 * h, mono(700, 22), d.boostAan ? '#38bdf8' : '#64748b');
};

/** Where the map's track lies on its screen; made anew for another track. */
let gtKaart: { path: TrackPath; minX: number; minZ: number; sch: number; ox: number; oz: number };

function mapOf(path: TrackPath, w: number, h: number): typeof gtKaart {
  if (gtKaart?.path === path) return gtKaart;
  const x = path.samples.map((s) => s.x);
  const z = path.samples.map((s) => s.z);
  const [minX, minZ] = [Math.min(...x), Math.min(...z)];
  const [bx, bz] = [Math.max(...x) - minX, Math.max(...z) - minZ];
  const sch = Math.min((w - 150) / bx, (h - 50) / bz);
  const ox = 130 + (w - 150 - bx * sch) / 2;
  const oz = 25 + (h - 50 - bz * sch) / 2;
  gtKaart = { path, minX, minZ, sch, ox, oz };
  return gtKaart;
}

const spot = sampleAtInto();

function sampleAtInto() {
  const out = {
    x: 0,
    y: 0,
    z: 0,
    heading: 0,
    turn: 0,
    right: [0, 0, 0] as [number, number, number],
  };
  return (path: TrackPath, d: number) => sampleAt(path, d, out);
}

export const tekenGTKaart: DrawScreen = (ctx, w, h, d) => {
  const back = ctx.createLinearGradient(0, 0, w, h);
  back.addColorStop(0, '#0b1424');
  back.addColorStop(1, '#060a12');
  clear(ctx, w, h, back);
  const { path } = d;
  const { minX, minZ, sch, ox, oz } = mapOf(path, w, h);
  ctx.beginPath();
  for (let i = 0; i < path.samples.length; i += 3) {
    const { x, z } = path.samples[i];
    ctx.lineTo(ox + (x - minX) * sch, oz + (z - minZ) * sch);
  }
  if (!path.open) ctx.closePath();
  ctx.lineJoin = 'round';
  for (const [colour, width] of [
    ['rgba(148,163,184,0.35)', 9],
    ['#e2e8f0', 3],
  ] as const) {
    ctx.strokeStyle = colour;
    ctx.lineWidth = width;
    ctx.stroke();
  }
  for (const { distance, isPlayer } of d.cars) {
    const { x, z } = spot(path, distance);
    ctx.fillStyle = isPlayer ? '#ff6600' : GREY;
    ctx.beginPath();
    ctx.arc(ox + (x - minX) * sch, oz + (z - minZ) * sch, isPlayer ? 9 : 6, 0, 2 * Math.PI);
    ctx.fill();
  }
  ctx.fillStyle = 'rgba(255,255,255,0.06)';
  ctx.fillRect(0, 0, 118, h);
  ctx.textBaseline = 'top';
  say(ctx, 'CIRCUIT', 14, 18, sans(800, 20), '#ff6600', 'left');
  say(ctx, `P${d.pos}`, 14, 58, mono(700, 24), LIGHT, 'left');
  say(ctx, `R${d.ronde}/${path.laps}`, 14, 98, mono(700, 24), LIGHT, 'left');
  say(ctx, formatTime(Math.max(0, d.tijd)), 14, 140, mono(700, 20), GREY, 'left');
};
