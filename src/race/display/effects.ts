/** Speed stripes, the dark rim, and what colours the whole picture for a moment. */
import { clamp } from '../../core/base/math';
import type { RaceState } from '../model/types';
import { type DisplayFrame, once } from './view';

const vignet = once(({ ctx, w, h }) => {
  const g = ctx.createRadialGradient(
    w / 2,
    h / 2,
    0.32 * Math.min(w, h),
    w / 2,
    h / 2,
    0.72 * Math.max(w, h),
  );
  g.addColorStop(0, 'rgba(0, 0, 0, 0)');
  g.addColorStop(1, '#000');
  return g;
});

/** The edges darken with speed. */
export function drawSpeedFx(b: DisplayFrame): void {
  const { ctx, full, tempo } = b;
  ctx.save();
  ctx.globalAlpha = 0.22 + 0.22 * tempo;
  ctx.fillStyle = vignet(b);
  ctx.fillRect(full.x, full.y, full.w, full.h);
  ctx.restore();
}

/** A hard hit lights up the whole display. */
export function drawHitFlash({ ctx, full, race }: DisplayFrame): void {
  ctx.save();
  ctx.globalAlpha = clamp(race.botsFlits * 0.6, 0, 1);
  ctx.fillStyle = 'rgb(255, 90, 40)';
  ctx.fillRect(full.x, full.y, full.w, full.h);
  ctx.restore();
}

/** Shares of the top speed at which the stripes begin and are complete, and their strength then. */
const STRIPES = { from: 0.55, to: 0.95, strength: 0.5 };
/** A boost below this speed has no stripes (m/s). */
const SLOW = 8;

/** How strong the speed stripes are without a boost, 0..0.5. */
export function gkSnelStrepen(race: RaceState): number {
  if (race.camMode === 'cockpit') return 0;
  const top = Math.max(1, race.phys.maxSpeed * (race.pkF?.top ?? 1));
  const part = (race.cars[0].speed / top - STRIPES.from) / (STRIPES.to - STRIPES.from);
  return STRIPES.strength * clamp(part, 0, 1);
}

function wantedStripes(race: RaceState): number {
  if (race.pauze || race.introT > 0) return 0;
  const boosts = race.boost.actief > 0 && race.cars[0].speed > SLOW;
  return boosts && race.camMode !== 'cockpit' ? 1 : gkSnelStrepen(race);
}

/** One stripe: where it runs (rad), how far out it is, its speed, length and width. */
interface Stripe {
  a: number;
  r: number;
  v: number;
  l: number;
  w: number;
}

const random = (from: number, to: number): number => from + (to - from) * Math.random();
const stripes: Stripe[] = [];
let shown = 0;
let last = 0;
let shownIn = 0;

/** Light that streams outwards from where the car drives to. */
export function drawStripes({ ctx, w, h, full, race, raceNr, klok }: DisplayFrame): void {
  const dt = clamp(klok - last, 0, 0.05);
  last = klok;
  // The last race may have ended at full speed.
  if (raceNr !== shownIn) shown = 0;
  shownIn = raceNr;
  const wanted = wantedStripes(race);
  shown += (wanted - shown) * Math.min(1, dt * (wanted > shown ? 6 : 4));
  if (shown < 0.01) return;
  while (stripes.length < 40)
    stripes.push({
      a: random(0, 2 * Math.PI),
      r: random(0, 1),
      v: random(0.8, 2.2),
      l: random(0.08, 0.22),
      w: random(1, 2.6),
    });
  const R = 0.55 * Math.hypot(w, h);
  ctx.save();
  // Round ends would make every line a shape of its own, which costs the card far more.
  ctx.lineCap = 'square';
  ctx.strokeStyle = 'rgb(255, 236, 200)';
  for (const s of stripes) {
    s.r += s.v * dt * 1.6;
    if (s.r > 1.1) {
      s.r = random(0.32, 0.47);
      s.a = random(0, 2 * Math.PI);
    }
    const strength = 0.45 * Math.min(1, 3 * (s.r - 0.3));
    if (strength <= 0) continue;
    const dx = Math.cos(s.a) * R;
    const dy = 0.62 * Math.sin(s.a) * R;
    const x = w / 2 + dx * s.r;
    const y = 0.47 * h + dy * s.r;
    // It runs outwards: once its inner end has left the picture, so has all of it.
    if (x < full.x || x > full.x + full.w || y < full.y || y > full.y + full.h) continue;
    ctx.globalAlpha = 0.9 * shown * strength;
    ctx.lineWidth = 1.6 * s.w;
    ctx.beginPath();
    ctx.moveTo(x, y);
    ctx.lineTo(x + dx * s.l, y + dy * s.l);
    ctx.stroke();
  }
  ctx.restore();
}

let flashColour = '';
let flashVersion = 0;
let flashFill: CanvasGradient | undefined;

/** A flash of an item: its colour in the middle, nothing at the edge. */
export function drawItemFlash(b: DisplayFrame): void {
  const { ctx, full, race } = b;
  const flash = race.items?.flits;
  if (!flash) return;
  ctx.save();
  ctx.translate(full.x + 0.5 * full.w, full.y + 0.55 * full.h);
  ctx.scale(full.w, full.h);
  if (!flashFill || flashColour !== flash.kleur || flashVersion !== b.versie) {
    flashColour = flash.kleur;
    flashVersion = b.versie;
    flashFill = ctx.createRadialGradient(0, 0, 0, 0, 0, 0.62);
    flashFill.addColorStop(0, flash.kleur);
    flashFill.addColorStop(1, 'rgba(0, 0, 0, 0)');
  }
  ctx.globalAlpha = 0.75 * Math.min(1, flash.w);
  ctx.globalCompositeOperation = 'lighter';
  ctx.fillStyle = flashFill;
  ctx.fillRect(-0.5, -0.55, 1, 1);
  ctx.restore();
}

const veil = once(({ ctx, w, h }) => {
  const g = ctx.createRadialGradient(w / 2, 0.5 * h, 0, w / 2, 0.5 * h, 0.62 * Math.hypot(w, h));
  g.addColorStop(0, 'rgba(126, 122, 116, 0.82)');
  g.addColorStop(0.45, 'rgba(104, 100, 95, 0.93)');
  g.addColorStop(1, 'rgba(74, 70, 66, 1)');
  return g;
});

/** Smoke before the player's eyes. */
export function drawSmokeVeil(b: DisplayFrame): void {
  const { ctx, full, race } = b;
  ctx.save();
  ctx.globalAlpha = Math.min(0.85, race.items?.rookT ?? 0);
  ctx.fillStyle = veil(b);
  ctx.fillRect(full.x, full.y, full.w, full.h);
  ctx.restore();
}
