/** The boost button with its charge. */
import { __t } from '../../core/base/text';
import type { Zone } from '../controls/touchzones';
import type { BoostState } from '../model/types';
import { bold, COLOUR, centredBaseline, fittingSize, write } from './look';
import { Stamp } from './stamp';
import { type DisplayFrame, once } from './view';

const UPWARD = -Math.PI / 2;
/** The button shines while a boost runs (canvas pixels). */
const GLOW = 24;

function ring(
  ctx: CanvasRenderingContext2D,
  x: number,
  y: number,
  r: number,
  part: number,
  thickness: number,
  colour: string,
): void {
  ctx.beginPath();
  ctx.arc(x, y, r, UPWARD, UPWARD + 2 * Math.PI * Math.min(1, part));
  ctx.lineWidth = thickness;
  ctx.strokeStyle = colour;
  ctx.stroke();
}

const word = once(({ ctx }) => {
  const tekst = __t('BOOST');
  // Share of the button's half that the letters may be high.
  return { tekst, maat: fittingSize(ctx, tekst, bold, 132, 42) / 100 };
});

/** What the button shows besides its gauge: whether a boost runs, and the charges, of how many. */
const keyOf = ({ actief, over, aantal }: BoostState): number =>
  (actief > 0 ? 1 : 0) + 2 * over + 200 * aantal;

function paintButton(b: DisplayFrame, z: Zone): void {
  const { ctx } = b;
  const { actief, over, aantal } = b.race.boost;
  const on = actief > 0;
  const empty = !on && over < 1;
  const r = z.w / 2;
  const x = z.x + r;
  const y = z.y + r;

  ctx.beginPath();
  ctx.arc(x, y, r - 1.5, 0, 2 * Math.PI);
  if (on) {
    ctx.shadowColor = COLOUR.boost;
    ctx.shadowBlur = GLOW;
  }
  ctx.fillStyle = on
    ? 'rgba(14, 165, 233, 0.85)'
    : empty
      ? 'rgba(39, 15, 15, 0.5)'
      : 'rgba(48, 14, 16, 0.82)';
  ctx.fill();
  ctx.shadowBlur = 0;
  ctx.lineWidth = 3;
  ctx.strokeStyle = on || over < aantal ? 'rgba(160, 215, 245, 0.28)' : COLOUR.boost;
  ctx.stroke();

  const { tekst, maat } = word(b);
  const px = Math.round(maat * r);
  const colour = empty ? 'rgba(255, 255, 255, 0.4)' : COLOUR.wit;
  write(ctx, tekst, x, centredBaseline(y - 0.12 * r, px), bold(px), colour, 'center');
  for (let i = 0; i < aantal; i++) {
    ctx.beginPath();
    ctx.arc(x + (i - (aantal - 1) / 2) * 0.32 * r, y + 0.38 * r, 0.1 * r, 0, 2 * Math.PI);
    ctx.fillStyle = i < over ? (on ? COLOUR.wit : COLOUR.boost) : 'rgba(255, 255, 255, 0.2)';
    ctx.fill();
  }
}

const button = new Stamp(GLOW + 4);

/** The round boost button: its charges, the boost that runs, and the next charge that loads. */
export function drawBoostKnop(b: DisplayFrame, z: Zone): void {
  const { ctx } = b;
  const { boost } = b.race;
  const { actief, over, aantal, duur, laden, klaar } = boost;
  button.show(b, z, keyOf(boost), paintButton);

  // The edge is the gauge: what is left of the boost, or how far the next charge has come.
  const r = z.w / 2;
  const x = z.x + r;
  const y = z.y + r;
  const thickness = Math.max(4, 0.12 * r);
  ctx.lineCap = 'round';
  if (actief > 0) ring(ctx, x, y, r - thickness / 2, actief / duur, thickness, '#e0f2fe');
  else if (over < aantal && laden > 0.01)
    ring(ctx, x, y, r - thickness / 2, laden, thickness, COLOUR.boost);
  if (klaar > 0) {
    ctx.globalAlpha = Math.min(1, 1.5 * klaar);
    ring(ctx, x, y, r + 4 + Math.max(0, 0.8 - klaar) * 14, 1, 3, '#e0f2fe');
    ctx.globalAlpha = 1;
  }
  ctx.lineCap = 'butt';
}
