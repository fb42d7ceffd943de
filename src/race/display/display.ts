/** The race display: everything over the 3D picture, drawn anew in each frame. */
import { displayArea } from '../controls/surface';
import type { RaceState } from '../model/types';
import { Drawings, layUnits } from './drawings';
import { displayFrame } from './view';

/** Its layers, from the back to the front. */
export const DISPLAY = new Drawings();

/** Draws the race display for one frame on a surface of w by h page pixels. */
export function drawRaceDisplay(
  race: RaceState,
  ctx: CanvasRenderingContext2D,
  w: number,
  h: number,
  _dt: number,
): void {
  ctx.clearRect(0, 0, w, h);
  const { left, top, scale, ...area } = displayArea(w, h);
  const b = displayFrame(race, ctx, area.w, area.h);
  b.full.x = -left / scale;
  b.full.y = -top / scale;
  b.full.w = w / scale;
  b.full.h = h / scale;
  b.dot = (scale * ctx.canvas.width) / w;
  layUnits(b);
  try {
    DISPLAY.run(b);
  } finally {
    ctx.restore();
  }
}
