/** The coins earned so far. */
import { clamp } from '../../core/base/math';
import type { Zone } from '../controls/touchzones';
import { GEM_BOX } from './gems';
import { bold, COLOUR, centredBaseline, drawNumber, italic, panel, write } from './look';
import { PLACE_BOX } from './position';
import { Stamp } from './stamp';
import { countText, type DisplayFrame } from './view';

/** Below the place and the times. */
const BOX = { x: PLACE_BOX.x, y: PLACE_BOX.y + PLACE_BOX.h + 8, w: 82, h: 32 };
const COIN_SPOT = { x: BOX.x + 19, y: BOX.y + BOX.h / 2, r: 9 };
/** Seconds of a coin's flight and between two of them, of the pulse, and of the amount beside it. */
const FLIGHT = 0.6;
const BETWEEN_COINS = 0.06;
const PULSE = 0.45;
const AMOUNT_SHOWS = 1.3;

const amountText = countText((n) => `+${n}`);

function drawCoin(ctx: CanvasRenderingContext2D, x: number, y: number, r: number): void {
  ctx.beginPath();
  ctx.arc(x, y, r, 0, 7);
  ctx.fillStyle = '#ffc247';
  ctx.fill();
  ctx.lineWidth = 0.16 * r;
  ctx.strokeStyle = '#ffe9a6';
  ctx.stroke();
  ctx.beginPath();
  ctx.arc(x, y, 0.62 * r, 0, 7);
  ctx.strokeStyle = '#b8640c';
  ctx.stroke();
}

function drawCount({ ctx }: DisplayFrame, box: Zone, coins: number, pop = 1): void {
  panel(ctx, box.x, box.y, box.w, box.h);
  drawCoin(ctx, COIN_SPOT.x, COIN_SPOT.y, COIN_SPOT.r * pop);
  const y = centredBaseline(COIN_SPOT.y, 17);
  drawNumber(ctx, coins, box.x + box.w - 12, y, bold(17), COLOUR.amber);
}

const still = new Stamp();

/** The coins earned in this race; new ones fly up from the car. */
export function drawCoins(b: DisplayFrame): void {
  const { ctx, w, h, race } = b;
  const { munten, muntBij, muntOp } = race._sp;
  if (munten === 0) return;
  const since = race.raceTime - muntOp;
  if (since >= PULSE) still.show(b, BOX, munten, drawCount);
  else drawCount(b, BOX, munten, 1 + 0.3 * clamp(1 - since / PULSE, 0, 1));
  if (since >= AMOUNT_SHOWS) return;

  ctx.globalAlpha = clamp(3 * (1 - since / AMOUNT_SHOWS), 0, 1);
  const y = centredBaseline(COIN_SPOT.y, 18) + 6 * clamp(1 - since / PULSE, 0, 1);
  const x = race._edel ? GEM_BOX.x + GEM_BOX.w : BOX.x + BOX.w;
  write(ctx, amountText(b, muntBij), x + 12, y, italic(18), COLOUR.wit);
  ctx.globalAlpha = 1;
  for (let i = 0; i < Math.min(6, muntBij); i++) {
    const t = (since - i * BETWEEN_COINS) / FLIGHT;
    if (t <= 0 || t >= 1) continue;
    const part = t * t;
    const x0 = w * (0.46 + 0.08 * ((i * 0.618) % 1));
    const y0 = 0.6 * h;
    drawCoin(
      ctx,
      x0 + part * (COIN_SPOT.x - x0),
      y0 + part * (COIN_SPOT.y - y0) - 90 * t * (1 - t),
      8,
    );
  }
}
