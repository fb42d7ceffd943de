/** Draws the cap of a key. */
import { bold, centredBaseline, roundRect, textWidth, write } from './look';

type Canvas2D = CanvasRenderingContext2D;

const LETTER = 0.46;

/** Width of a cap of a height. */
export const keyWidth = (ctx: Canvas2D, label: string, height: number): number =>
  Math.ceil(
    Math.max(height, textWidth(ctx, label, bold(Math.round(LETTER * height))) + 0.55 * height),
  );

/** Draws a key cap with its top left corner at a point. */
export function toets(
  ctx: Canvas2D,
  x: number,
  y: number,
  label: string,
  width: number,
  height: number,
): void {
  const edge = Math.max(2, Math.round(0.09 * height));
  const r = 0.2 * height;
  roundRect(ctx, x, y, width, height, r);
  ctx.fillStyle = '#b58f7f';
  ctx.fill();
  roundRect(ctx, x, y, width, height - edge, r);
  ctx.fillStyle = '#fff6ec';
  ctx.fill();
  const px = Math.round(LETTER * height);
  write(
    ctx,
    label,
    x + width / 2,
    centredBaseline(y + (height - edge) / 2, px),
    bold(px),
    '#270f0f',
    'center',
  );
}
