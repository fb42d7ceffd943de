import { breedte, opMidden, roundRect, schrijf, vet } from './look';

type Doek = CanvasRenderingContext2D;

const LETTER = 0.46;

/** Width of a cap of a height. */
export const toetsBreedte = (ctx: Doek, label: string, hoog: number): number =>
  Math.ceil(Math.max(hoog, breedte(ctx, label, vet(Math.round(LETTER * hoog))) + 0.55 * hoog));

/** Draws a key cap with its top left corner at a point. */
export function toets(
  ctx: Doek,
  x: number,
  y: number,
  label: string,
  breed: number,
  hoog: number,
): void {
  const rand = Math.max(2, Math.round(0.09 * hoog));
  const r = 0.2 * hoog;
  roundRect(ctx, x, y, breed, hoog, r);
  ctx.fillStyle = '#b58f7f';
  ctx.fill();
  roundRect(ctx, x, y, breed, hoog - rand, r);
  ctx.fillStyle = '#fff6ec';
  ctx.fill();
  const px = Math.round(LETTER * hoog);
  schrijf(
    ctx,
    label,
    x + breed / 2,
    opMidden(y + (hoog - rand) / 2, px),
    vet(px),
    '#270f0f',
    'center',
  );
}
