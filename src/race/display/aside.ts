/** Small words on the boost meter and the item slot, for what happens there all the time. */
import { clamp } from '../../core/base/math';
import { slotNow } from './itemslot';
import { bold, COLOUR, centredBaseline, panel, textWidth, write } from './look';
import { boostPlace } from './speed';
import type { DisplayFrame } from './view';

const HIGH = 22;
const LETTERS = 12;
const FADE = 0.3;

export function drawAside(b: DisplayFrame): void {
  const { ctx, race, w } = b;
  for (const note of race.aside) {
    const z = note.at === 'slot' ? slotNow(b) : boostPlace(b);
    if (!z || note.t <= 0) continue;
    const wide = textWidth(ctx, note.tekst, bold(LETTERS)) + 16;
    const x = clamp(z.x + (z.w - wide) / 2, 8, w - wide - 8);
    const y = note.at === 'slot' ? z.y + z.h - HIGH + 4 : z.y - HIGH + 4;
    ctx.save();
    ctx.globalAlpha = Math.min(1, note.t / FADE);
    panel(ctx, x, y, wide, HIGH, 'rgba(24, 9, 10, 0.9)', note.kleur, HIGH / 2);
    write(
      ctx,
      note.tekst,
      x + 8,
      centredBaseline(y + HIGH / 2, LETTERS),
      bold(LETTERS),
      COLOUR.wit,
    );
    ctx.restore();
  }
}
