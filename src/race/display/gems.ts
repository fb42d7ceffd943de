/** The gems picked up in this race, beside the coins. */
import { clamp } from '../../core/base/math';
import type { Zone } from '../controls/touchzones';
import { bold, centredBaseline, drawNumber, panel } from './look';
import { PLACE_BOX } from './position';
import { Stamp } from './stamp';
import type { DisplayFrame } from './view';

/** Right of the place for the coins. */
export const GEM_BOX = { x: PLACE_BOX.x + 90, y: PLACE_BOX.y + PLACE_BOX.h + 8, w: 64, h: 32 };
/**
 * Seconds of race time in which the gem shrinks back after a pickup.
 */
const PULSE = 0.4;

/**
 * Corners as fractions of the radius, with y pointing down, so the last one is the tip at the
 * bottom.
 */
const CUT = [
  [-0.95, -0.2],
  [-0.5, -0.8],
  [0.5, -0.8],
  [0.95, -0.2],
  [0, 0.95],
] as const;

function drawGem(ctx: CanvasRenderingContext2D, x: number, y: number, r: number): void {
  ctx.beginPath();
  for (const [dx, dy] of CUT) ctx.lineTo(x + r * dx, y + r * dy);
  ctx.closePath();
  ctx.fillStyle = '#67e8f9';
  ctx.fill();
  ctx.lineWidth = 1.3;
  ctx.strokeStyle = '#e6fcff';
  // Joins the path after the fill, so one stroke draws both the outline and the line across the
  // widest part.
  ctx.moveTo(x - 0.95 * r, y - 0.2 * r);
  ctx.lineTo(x + 0.95 * r, y - 0.2 * r);
  ctx.stroke();
}

const GEM_R = 9.5;

function drawCount({ ctx }: DisplayFrame, { x, y, w, h }: Zone, gems: number, pop = 1): void {
  panel(ctx, x, y, w, h);
  drawGem(ctx, x + 19, y + h / 2, GEM_R * pop);
  drawNumber(ctx, gems, x + w - 12, centredBaseline(y + h / 2, 17), bold(17), '#bff6ff');
}

const still = new Stamp();
/**
 * A copy, because its x changes per frame and GEM_BOX must stay as it is.
 */
const zone: Zone = { ...GEM_BOX };

export function drawGemCount(b: DisplayFrame): void {
  const { race } = b;
  // Without any pickup this stays infinitely long ago, which the clamp turns into a pop of exactly
  // 1.
  let last = Number.NEGATIVE_INFINITY;
  for (const { genomen } of race._edel?.lijst ?? [])
    if (genomen >= 0) last = Math.max(last, genomen);
  // 1.35 at the pickup, 1.2625 after 0.1 s, and 1 from 0.4 s on.
  const pop = 1 + 0.35 * clamp(1 - (race.raceTime - last) / PULSE, 0, 1);
  // The coins have their place from the first one on.
  zone.x = race._sp.munten > 0 ? GEM_BOX.x : PLACE_BOX.x;
  if (pop > 1) drawCount(b, zone, race._sp.edel, pop);
  else still.show(b, zone, race._sp.edel, drawCount);
}
