/** Explains the touch controls on the start card. */
import { __t, gkT } from '../../core/base/text';
import { bold, centredBaseline, roundRect, textWidth, write } from './look';
import { startCard } from './places';
import { type DisplayFrame, once } from './view';

const HEIGHT = 26;
const TEXT_PX = 13;

interface HelpPill {
  text: string;
  colour: string;
  x: number;
  y: number;
  width: number;
}

const layout = once(({ ctx, w, h, zones, tilt }) => {
  const { rem, boost, stick, gas, links, rechts } = zones;
  const card = startCard(w, h, true);
  const pills: HelpPill[] = [];
  /** `anchor` is the share of the pill that lies left of x. */
  const place = (text: string, colour: string, x: number, y: number, anchor: number) => {
    const width = Math.ceil(textWidth(ctx, text, bold(TEXT_PX))) + 20;
    let left = Math.max(8, x - anchor * width);
    // Beside the card there is room up to its edge.
    if (y - HEIGHT / 2 < card.y + card.h + 4 && left < card.x)
      left = Math.max(8, Math.min(left, card.x - width - 6));
    pills.push({ text, colour, x: left, y, width });
  };
  const AMBER = '#ffb347';
  const GREY = '#e5e7eb';
  if (tilt) {
    const text = gkT('kantel = sturen', 'tilt = steer', 'neigen = lenken', 'inclinar = girar');
    place(text, AMBER, 8, h - 30, 0);
    place(__t('houd vast = remmen'), GREY, rem.x + rem.w, rem.y - 18, 1);
  } else if (stick) {
    place(__t('◀ sleep = sturen ▶'), AMBER, stick.bx, stick.by - stick.R - 18, 0.5);
    place(__t('houd vast = remmen'), GREY, rem.x + rem.w, rem.y - 18, 1);
  } else if (links && rechts && gas) {
    place(__t('sturen'), AMBER, (links.x + rechts.x + rechts.w) / 2, links.y - 18, 0.5);
    place(__t('houd vast = gas / rem'), GREY, gas.x - 8, rem.y - 18, 1);
  }
  place(__t('BOOST · laadt op'), '#7dd3fc', boost.x - 10, boost.y + boost.h / 2, 1);
  return pills;
});

/** Says beside each touch control what it does, while the start card waits. */
export function tekenTouchUitleg(b: DisplayFrame): void {
  const { ctx } = b;
  for (const { text, colour, x, y, width } of layout(b)) {
    roundRect(ctx, x, y - HEIGHT / 2, width, HEIGHT, HEIGHT / 2);
    ctx.fillStyle = colour;
    ctx.fill();
    write(
      ctx,
      text,
      x + width / 2,
      centredBaseline(y, TEXT_PX),
      bold(TEXT_PX),
      '#18090a',
      'center',
    );
  }
}
