/** What the screens of an interior show. Each paints what it needs once, and lays it out from one record. */

import { clamp } from '../../core/base/math';
import { __t, formatTime } from '../../core/base/text';
import { sampleAt } from '../../track/model/path';
import type { TrackPath } from '../../track/model/types';
import type { LiveScreen } from './livescreen';

/**
 * One record, changed in place: showSpeed fills kmu, versn and toeren, and the functions that the
 * screens return read it at each drawing. newDash holds path and cars by reference, so a map
 * follows the cars' distances as they change.
 */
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

/** Paints what a screen can show in the race that `d` tells of, and gives what lays out each picture. */
export type DrawScreen = (s: LiveScreen, d: DashData) => (d: DashData) => void;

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
  // Position in the gears, from 0 to 7.44. Taking at least 1 for top avoids a division by zero. At
  // 30 m/s with a top of 60, run is 3.1: gear 4, engine at 0.1 and a shown 183. At the top speed
  // itself run is 6.2: gear 7 at 0.2.
  const run = RUN_THROUGH * clamp(speed / Math.max(1, top), 0, 1.2);
  d.kmu = Math.round(KMU * speed);
  d.versn = Math.min(GEARS, 1 + Math.floor(run));
  d.toeren = speed < 1 ? IDLE : clamp(run - (d.versn - 1), 0, 1);
}

type Ctx = CanvasRenderingContext2D;

const mono = (weight: number, px: number): string => `${weight} ${px}px "IBM Plex Mono", monospace`;
const sans = (weight: number, px: number): string =>
  `${weight} ${px}px "Plus Jakarta Sans", sans-serif`;

/**
 * Sets font, fill and alignment on each call and leaves them so; a caller that fills a shape
 * afterwards must set its own colour. y is the middle of the letters, which relies on clear having
 * set the baseline.
 */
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
const FIGURES = '0123456789';
/**
 * A set for s.letters has to hold each character later written with it; times need the colon and
 * the point too.
 */
const TIME = `${FIGURES}:.`;

/**
 * Works in two stages, like the other screens: this call paints the fixed background and prepares
 * the letters, and the function it returns only places them with the values of the moment.
 */
export const tekenF1Scherm: DrawScreen = (s) => {
  const { w, h } = s;
  s.paintBack((ctx) => {
    clear(ctx, w, h, '#04060a');
    say(ctx, __t('km/u'), 26, 140, mono(700, 22), GREY, 'left');
    ctx.fillStyle = 'rgba(255,255,255,0.08)';
    ctx.fillRect(0, h - 60, w, 2);
  });
  const gear = s.letters(mono(900, 150), 150, '1234567');
  const speed = s.letters(mono(800, 64), 64, FIGURES);
  const small = s.letters(mono(800, 28), 28, `${FIGURES}BST PR`);
  const time = s.letters(mono(700, 26), 26, TIME);
  return (d) => {
    s.write(gear, d.versn, w / 2, h / 2 + 8, '#ffb347');
    s.write(speed, d.kmu, 22, 96, '#fff', 'left');
    s.write(small, `BST ${d.boost}`, w - 22, 80, d.boostAan ? '#38bdf8' : GREY, 'right');
    s.write(small, `P${d.pos} R${d.ronde}`, w - 22, 130, LIGHT, 'right');
    s.write(time, formatTime(Math.max(0, d.tijd)), w / 2, h - 28, GREY);
  };
};

const REV_PIECES = 24;
/** Where each begins on its strip, and its size (px). */
const REV = { step: 20.3, w: 16, h: 30 };

const revColour = (i: number): string => (i < 12 ? '#22c55e' : i < 20 ? '#facc15' : '#ef4444');

function paintRevs(ctx: Ctx, x: number, y: number, colour: (i: number) => string): void {
  for (let i = 0; i < REV_PIECES; i++) {
    ctx.fillStyle = colour(i);
    ctx.fillRect(x + REV.step * i, y, REV.w, REV.h);
  }
}

export const tekenRallyDisplay: DrawScreen = (s) => {
  const { w, h } = s;
  s.paintBack((ctx) => {
    clear(ctx, w, h, '#05080c');
    paintRevs(ctx, 14, 14, () => '#141922');
    say(ctx, __t('km/u').toUpperCase(), 20, 152, mono(700, 20), GREY, 'left');
  });
  const strip = REV_PIECES * REV.step;
  // A piece is drawn round its own middle, hence the start at minus half its width and height.
  const revs = s.piece(strip, REV.h, (ctx) => paintRevs(ctx, -strip / 2, -REV.h / 2, revColour));
  const boost = __t('BOOST ');
  const gear = s.letters(mono(900, 120), 120, '1234567');
  const speed = s.letters(mono(800, 56), 56, FIGURES);
  // The translated word goes into the set as well, since a language may bring other letters.
  const small = s.letters(mono(800, 26), 26, `${FIGURES}PR ${boost}`);
  const time = s.letters(mono(700, 26), 26, TIME);
  return (d) => {
    // Ends between two of them.
    const lit = REV.step * Math.ceil(d.toeren * REV_PIECES) - 2;
    // Shows the strip from its left end for lit pixels. At toeren 0.5 twelve pieces are lit: 12 *
    // 20.3 - 2 = 241.6, past the end of the twelfth at 239.3 and short of the thirteenth at 243.6.
    s.layLeft(revs, lit, 14, 14 + REV.h / 2);
    s.write(gear, d.versn, w / 2, 130, '#fff');
    s.write(speed, d.kmu, 18, 112, '#fff', 'left');
    s.write(small, boost + d.boost, w - 16, 96, '#facc15', 'right');
    s.write(small, `P${d.pos}  R${d.ronde}`, w - 16, 146, LIGHT, 'right');
    s.write(time, formatTime(Math.max(0, d.tijd)), w / 2, 205, GREY);
  };
};

export const tekenTripmeter: DrawScreen = (s) => {
  const { w, h } = s;
  s.paintBack((ctx) => {
    clear(ctx, w, h, '#120404');
    say(ctx, 'KM', 12, h / 2 - 16, mono(700, 18), '#a3261d', 'left');
    say(ctx, 'TRIP', 12, h / 2 + 18, mono(700, 18), '#a3261d', 'left');
  });
  const figures = s.letters(mono(700, 52), 52, TIME);
  return ({ afstand }) => {
    const km = (Math.max(0, afstand) / 1000).toFixed(2);
    s.write(figures, km, w - 16, h / 2 + 2, '#ff3b2f', 'right');
  };
};

/** Where a dial's scale begins, and how far it reaches (rad, clockwise from the right). */
const FROM = 0.75 * Math.PI;
const SWEEP = 1.5 * Math.PI;

/** A dial from lower left over the top to lower right, with n + 1 marks; `red` from the last but one. */
function dial(
  ctx: Ctx,
  [cx, cy, r]: readonly [number, number, number],
  n: number,
  perMark: number,
  red: boolean,
): void {
  ctx.strokeStyle = 'rgba(255,255,255,0.14)';
  ctx.lineWidth = 3;
  ctx.beginPath();
  ctx.arc(cx, cy, r, 0, 2 * Math.PI);
  ctx.stroke();
  if (red) {
    ctx.strokeStyle = 'rgba(239,68,68,0.65)';
    ctx.lineWidth = 7;
    ctx.beginPath();
    // Begins half a mark before the first red mark: with n = 8 the band runs from 6.5 to 8, while
    // marks 7 and 8 are red.
    ctx.arc(cx, cy, r - 5, FROM + (SWEEP * (n - 1.5)) / n, FROM + SWEEP);
    ctx.stroke();
  }
  ctx.lineWidth = 3;
  for (let i = 0; i <= n; i++) {
    const a = FROM + (SWEEP * i) / n;
    const [cos, sin] = [Math.cos(a), Math.sin(a)];
    ctx.strokeStyle = red && i >= n - 1 ? '#ef4444' : LIGHT;
    ctx.beginPath();
    ctx.moveTo(cx + (r - 24) * cos, cy + (r - 24) * sin);
    ctx.lineTo(cx + (r - 8) * cos, cy + (r - 8) * sin);
    ctx.stroke();
    say(ctx, i * perMark, cx + (r - 40) * cos, cy + (r - 40) * sin, sans(600, 17), '#cbd5e1');
  }
}

/** Reaches to the right, from a little behind the hub. */
function paintNeedle(ctx: Ctx, r: number): void {
  ctx.strokeStyle = '#ff7a1a';
  ctx.lineWidth = 5;
  ctx.shadowColor = '#ff6600';
  ctx.shadowBlur = 16;
  ctx.beginPath();
  ctx.moveTo(-14, 0);
  ctx.lineTo(r - 14, 0);
  ctx.stroke();
  ctx.shadowBlur = 0;
  ctx.fillStyle = '#1f2937';
  ctx.beginPath();
  ctx.arc(0, 0, 12, 0, 2 * Math.PI);
  ctx.fill();
}

export const tekenGTKlokken: DrawScreen = (s) => {
  const { w, h } = s;
  const r = 0.44 * h;
  const revs = { x: 0.22 * w, y: 0.52 * h };
  const pace = { x: 0.78 * w, y: 0.52 * h };
  s.paintBack((ctx) => {
    const back = ctx.createLinearGradient(0, 0, 0, h);
    back.addColorStop(0, '#0c0f16');
    back.addColorStop(1, '#030407');
    clear(ctx, w, h, back);
    dial(ctx, [revs.x, revs.y, r], 8, 1, true);
    // Nine steps of 40 end at 360, the number by which the needle's value is divided below; change
    // both together.
    dial(ctx, [pace.x, pace.y, r], 9, 40, false);
  });
  // With its glow.
  const needle = s.piece(2 * r, 40, (ctx) => paintNeedle(ctx, r));
  // The needle is painted pointing right, so the angle is the scale's own: part 0 points to the
  // lower left, and 0.5 gives 1.5 pi, straight up. The clamp holds it on the scale while the
  // figures may go further.
  const point = ({ x, y }: typeof revs, part: number) =>
    s.lay(needle, x, y, '#fff', FROM + SWEEP * clamp(part, 0, 1));
  const boost = __t('BOOST ');
  const speed = s.letters(mono(800, 34), 34, FIGURES);
  const gear = s.letters(mono(900, 96), 96, '1234567');
  const small = s.letters(mono(700, 22), 22, `${FIGURES}P ·R${boost}`);
  return (d) => {
    // First gear sweeps 0.1 to 0.76 of the scale and the others 0.3 to 0.96, so the needle falls
    // back at a change up, but not to the bottom.
    point(revs, (d.versn > 1 ? 0.3 : 0.1) + 0.66 * d.toeren);
    point(pace, d.kmu / 360);
    s.write(speed, d.kmu, pace.x, 0.76 * h, '#fff');
    s.write(gear, d.versn, w / 2, 0.42 * h, '#ffb347');
    s.write(small, `P${d.pos} · R${d.ronde}`, w / 2, 0.74 * h, GREY);
    s.write(small, boost + d.boost, w / 2, 0.88 * h, d.boostAan ? '#38bdf8' : '#64748b');
  };
};

/** Where a track's world places lie on a map of so many pixels. */
function mapOf(path: TrackPath, w: number, h: number) {
  const x = path.samples.map((s) => s.x);
  const z = path.samples.map((s) => s.z);
  const [minX, minZ] = [Math.min(...x), Math.min(...z)];
  const [bx, bz] = [Math.max(...x) - minX, Math.max(...z) - minZ];
  // One scale for both directions, so the track keeps its shape: the smaller one that fits. With w
  // 550, h 250 and a track of 800 by 200 it is min(0.5, 1) = 0.5; ox becomes 130 and oz 25 + (200
  // - 100) / 2 = 75.
  const sch = Math.min((w - 150) / bx, (h - 50) / bz);
  // 130 on the left keeps the track clear of the text strip, 118 wide, that tekenGTKaart paints;
  // 20 remain on the right.
  const ox = 130 + (w - 150 - bx * sch) / 2;
  const oz = 25 + (h - 50 - bz * sch) / 2;
  return {
    x: (s: { x: number }) => ox + (s.x - minX) * sch,
    y: (s: { z: number }) => oz + (s.z - minZ) * sch,
  };
}

function paintTrack(ctx: Ctx, path: TrackPath, map: ReturnType<typeof mapOf>): void {
  ctx.beginPath();
  // A third of the samples draws the line. The first lineTo of an empty path only sets the start,
  // so no moveTo is needed.
  for (let i = 0; i < path.samples.length; i += 3) {
    const sample = path.samples[i];
    ctx.lineTo(map.x(sample), map.y(sample));
  }
  if (!path.open) ctx.closePath();
  ctx.lineJoin = 'round';
  // The path stays in place between strokes, so it can be stroked twice: the wide faint line
  // first, or it would lie over the narrow bright one.
  for (const [colour, width] of [
    ['rgba(148,163,184,0.35)', 9],
    ['#e2e8f0', 3],
  ] as const) {
    ctx.strokeStyle = colour;
    ctx.lineWidth = width;
    ctx.stroke();
  }
}

/**
 * Scratch for sampleAt, overwritten for each car: read it before the next call and keep no
 * reference to it.
 */
const spot = {
  x: 0,
  y: 0,
  z: 0,
  heading: 0,
  turn: 0,
  right: [0, 0, 0] as [number, number, number],
};

/**
 * The map and its background are made from the path given here, while the cars come from the
 * record of each drawing. Another track therefore needs this set up anew.
 */
export const tekenGTKaart: DrawScreen = (s, { path }) => {
  const { w, h } = s;
  const map = mapOf(path, w, h);
  s.paintBack((ctx) => {
    const back = ctx.createLinearGradient(0, 0, w, h);
    back.addColorStop(0, '#0b1424');
    back.addColorStop(1, '#060a12');
    clear(ctx, w, h, back);
    paintTrack(ctx, path, map);
    ctx.fillStyle = 'rgba(255,255,255,0.06)';
    ctx.fillRect(0, 0, 118, h);
    say(ctx, 'CIRCUIT', 14, 28, sans(800, 20), '#ff6600', 'left');
  });
  const dot = (r: number) =>
    s.piece(2 * r, 2 * r, (ctx) => {
      ctx.fillStyle = '#fff';
      ctx.beginPath();
      ctx.arc(0, 0, r, 0, 2 * Math.PI);
      ctx.fill();
    });
  const own = dot(9);
  const other = dot(6);
  const letters = s.letters(mono(700, 24), 24, `${FIGURES}PR/`);
  const time = s.letters(mono(700, 20), 20, TIME);
  return (d) => {
    for (const { distance, isPlayer } of d.cars) {
      sampleAt(path, distance, spot);
      s.lay(isPlayer ? own : other, map.x(spot), map.y(spot), isPlayer ? '#ff6600' : GREY);
    }
    s.write(letters, `P${d.pos}`, 14, 70, LIGHT, 'left');
    s.write(letters, `R${d.ronde}/${path.laps}`, 14, 110, LIGHT, 'left');
    s.write(time, formatTime(Math.max(0, d.tijd)), 14, 150, GREY, 'left');
  };
};
