/** The race display: everything over the 3D picture, drawn anew in each frame. */
import { PartList } from '../../core/base/parts';
import { displayArea } from '../controls/surface';
import type { RaceState } from '../model/types';
import { type DisplayFrame, displayFrame } from './view';

/** Its layers, from the back to the front. */
export const DISPLAY = new PartList<DisplayFrame>();

/** Draws the race display for one frame on a surface of w by h page pixels. */
export function drawRaceDisplay(
  race: RaceState,
  ctx: CanvasRenderingContext2D,
  w: number,
  h: number,
  _dt: number,
): void {
  ctx.clearRect(0, 0, w, h);
  ctx.save();
  const { left, top, scale, ...area } = displayArea(w, h);
  ctx.translate(left, top);
  ctx.scale(scale, scale);
  try {
    const b = displayFrame(race, ctx, area.w, area.h);
    b.full.x = -left / scale;
    b.full.y = -top / scale;
    b.full.w = w / scale;
    b.full.h = h / scale;
    b.dot = (scale * ctx.canvas.width) / w;
    DISPLAY.run(b);
  } finally {
    ctx.restore();
  }
}
