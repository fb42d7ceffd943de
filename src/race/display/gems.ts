/** The gems picked up in this race, beside the coins. */
import { clamp } from '../../core/base/math';
import { bold, centredBaseline, drawNumber, panel } from './look';
import { PLACE_BOX } from './position';
import type { DisplayFrame } from './view';

/** Right of the place for the coins. */
export const GEM_BOX = { x: PLACE_BOX.x + 90, y: PLACE_BOX.y + PLACE_BOX.h + 8, w: 64, h: 32 };
const PULSE = 0.4;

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
  ctx.moveTo(x - 0.95 * r, y - 0.2 * r);
  ctx.lineTo(x + 0.95 * r, y - 0.2 * r);
  ctx.stroke();
}

export function drawGemCount({ ctx, race }: DisplayFrame): void {
  const { lijst } = race._edel ?? { lijst: [] };
  let last = Number.NEGATIVE_INFINITY;
  for (const { genomen } of lijst) if (genomen >= 0) last = Math.max(last, genomen);
  const pop = 1 + 0.35 * clamp(1 - (race.raceTime - last) / PULSE, 0, 1);
  const { y, w, h } = GEM_BOX;
  // The coins have their place from the first one on.
  const x = race._sp.munten > 0 ? GEM_BOX.x : PLACE_BOX.x;
  panel(ctx, x, y, w, h);
  drawGem(ctx, x + 19, y + h / 2, 9.5 * pop);
  drawNumber(ctx, race._sp.edel, x + w - 12, centredBaseline(y + h / 2, 17), bold(17), '#bff6ff');
}
