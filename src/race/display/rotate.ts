/** Asks for a phone to be turned on its side. */
import { clamp } from '../../core/base/math';
import { __t } from '../../core/base/text';
import { COLOUR, fittingSize, italic, roundRect, semiBold, write } from './look';
import { type DisplayFrame, once } from './view';

/**
 * All three lines are centred, so fitting them to w - 32 leaves at least 16 units at each side, as
 * long as the smallest size fits.
 */
const layout = once(({ ctx, w }) => {
  const kop = __t('Draai je telefoon');
  const sub = __t('Racen gaat het lekkerst in de breedte');
  const lock = __t('Draait het beeld niet mee? Zet de rotatievergrendeling uit.');
  return {
    kop,
    sub,
    headPx: fittingSize(ctx, kop, italic, w - 32, 26, 14),
    lock,
    lockPx: fittingSize(ctx, lock, semiBold, w - 32, 12, 8),
    subPx: fittingSize(ctx, sub, semiBold, w - 32, 14, 9),
  };
});

/** Asks to turn a phone that is held upright. */
export function drawDraaiTelefoon(b: DisplayFrame): void {
  const { ctx, w, h, full, klok } = b;
  const { kop, sub, lock, headPx, subPx, lockPx } = layout(b);
  ctx.save();
  ctx.fillStyle = 'rgba(17, 7, 7, 0.88)';
  // Covers `full`, not just w by h, so that no strip of the race stays bright around it.
  ctx.fillRect(full.x, full.y, full.w, full.h);

  // A phone that lies down, rests, and stands up again.
  const t = (klok % 3) / 3;
  // In a cycle of 3 s the phone stands until 0.6 s, is down at 1.35 s, rests until 2.625 s and is
  // upright again at 3 s, so the loop has no jump.
  const swing = clamp(t * 4 - 0.8, 0, 1) - clamp(t * 8 - 7, 0, 1);
  // Eases both ends of the turn: a swing of 0.5 gives 45 degrees, 1 gives a quarter turn to the
  // left.
  const angle = swing * swing * (3 - 2 * swing) * (-Math.PI / 2);
  ctx.save();
  // The shapes are drawn around (0, 0), so the phone turns about its own middle.
  ctx.translate(w / 2, h / 2 - 76);
  ctx.rotate(angle);
  roundRect(ctx, -23, -42, 46, 84, 9);
  ctx.fillStyle = 'rgba(255, 102, 0, 0.2)';
  ctx.fill();
  ctx.lineWidth = 3.5;
  ctx.strokeStyle = COLOUR.vuur;
  ctx.stroke();
  roundRect(ctx, -7, 32, 14, 3, 1.5);
  ctx.fillStyle = COLOUR.amber;
  ctx.fill();
  // Ends the rotation before the text is written; the outer save still holds.
  ctx.restore();

  write(ctx, kop, w / 2, h / 2 + 16, italic(headPx), COLOUR.wit, 'center');
  write(ctx, sub, w / 2, h / 2 + 42, semiBold(subPx), COLOUR.as, 'center');
  write(ctx, lock, w / 2, h / 2 + 68, semiBold(lockPx), COLOUR.as, 'center');
  ctx.restore();
}
