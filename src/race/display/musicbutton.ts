/** The button that turns the music off and on. */
import { __t } from '../../core/base/text';
import type { Zone } from '../controls/touchzones';
import { bold, COLOUR, centredBaseline, fittingSize, panel, write } from './look';
import { Stamp } from './stamp';
import { type DisplayFrame, once } from './view';

/**
 * The caption depends on the controls: a translated word with touch, and the letter N where there
 * are keys.
 */
const caption = once(({ touch }) => (touch ? __t('muziek') : 'N'));
/**
 * The caption has 39 units of room, so a long translation gets smaller letters, between 10 and 7.
 */
const size = once((b) => fittingSize(b.ctx, caption(b), bold, 39, 10, 7));

/**
 * It is shown with the fixed number 0, as nothing drawn on the button changes during play.
 */
const button = new Stamp();

/** Steps to the next race music. */
export const drawMuziekKnop = (b: DisplayFrame, z: Zone): void => button.show(b, z, 0, drawButton);

function drawButton(b: DisplayFrame, z: Zone): void {
  const { ctx } = b;
  panel(ctx, z.x, z.y, z.w, z.h);
  write(
    ctx,
    '♪',
    z.x + z.w / 2,
    centredBaseline(z.y + 0.36 * z.h, 24),
    bold(24),
    COLOUR.wit,
    'center',
  );
  write(ctx, caption(b), z.x + z.w / 2, z.y + 0.87 * z.h, bold(size(b)), COLOUR.as, 'center');
}
