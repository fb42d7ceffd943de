/** A sector's time, in the middle above the road. */
import { flowState } from '../rules/flow';
import { roundRect, textWidth } from './look';
import type { DisplayFrame } from './view';

const FONT = '800 20px "IBM Plex Mono", monospace';
const HIGH = 36;

export function tekenFlowChip({ ctx, w, h, race }: DisplayFrame): void {
  const { chip } = flowState(race);
  if (!chip) return;
  const width = textWidth(ctx, chip.tekst, FONT) + 32;
  // Just above the messages, which often come with it.
  const y = Math.round(0.18 * h);
  ctx.save();
  ctx.globalAlpha = Math.min(1, chip.t / 0.3);
  ctx.fillStyle = 'rgba(15,23,42,0.78)';
  roundRect(ctx, w / 2 - width / 2, y, width, HIGH, 10);
  ctx.fill();
  ctx.font = FONT;
  ctx.textAlign = 'center';
  ctx.textBaseline = 'middle';
  ctx.fillStyle = chip.kleur;
  ctx.fillText(chip.tekst, w / 2, y + HIGH / 2 + 1);
  ctx.restore();
}
