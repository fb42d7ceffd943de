import { PartList } from '../../core/parts';
import { displaySchaal } from '../controls/surface';
import type { RaceState } from '../model/types';
import { toonTouch } from '../setup/settings';
import { type Beeld, kijk } from './view';

/** The race display: everything over the 3D picture, drawn anew in each frame. */

/** Its layers, from the back to the front. */
export const DISPLAY = new PartList<Beeld>();

/** Draws the race display for one frame on a surface of w by h page pixels. */
export function tekenDisplay(
  race: RaceState,
  ctx: CanvasRenderingContext2D,
  w: number,
  h: number,
  _dt: number,
): void {
  const schaal = displaySchaal(w, h, toonTouch());
  ctx.clearRect(0, 0, w, h);
  ctx.save();
  ctx.scale(schaal, schaal);
  try {
    const b = kijk(race, ctx, w / schaal, h / schaal);
    DISPLAY.run(b);
  } finally {
    ctx.restore();
  }
}
