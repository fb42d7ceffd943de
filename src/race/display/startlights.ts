/** The red lights before the start. */
import { clamp } from '../../core/base/math';
import type { Zone } from '../controls/touchzones';
import { COUNTDOWN_TOTAL } from '../model/state';
import { panel } from './look';
import { PLACE_BOX } from './position';
import { Stamp } from './stamp';
import type { DisplayFrame } from './view';

const LAMPS = 5;

const place: Zone = { x: 0, y: 0, w: 0, h: 0 };
const stamp = new Stamp(8);

/** Five red lamps that come on one after another; when they go out, the race is on. */
export function drawStartLights(b: DisplayFrame): void {
  const elapsed = clamp(COUNTDOWN_TOTAL - b.race.countdown, 0, COUNTDOWN_TOTAL);
  const on = clamp(Math.floor((elapsed * LAMPS) / COUNTDOWN_TOTAL) + 1, 0, LAMPS);
  const r = radius(b);
  place.w = LAMPS * 2.7 * r + 0.1 * r + 20;
  place.h = 2 * r + 32;
  place.x = (b.w - place.w) / 2;
  place.y = 0.24 * b.h - place.h / 2;
  // On a small display they hang below the panel at the top left.
  if (place.x < PLACE_BOX.x + PLACE_BOX.w + 6)
    place.y = Math.max(place.y, PLACE_BOX.y + PLACE_BOX.h + 6);
  stamp.show(b, place, on, drawLamps);
}

const radius = ({ w }: DisplayFrame): number => clamp(0.022 * w, 9, 17);

function drawLamps(b: DisplayFrame, z: Zone, on: number): void {
  const { ctx } = b;
  const r = radius(b);
  const y = z.y + z.h / 2;
  panel(ctx, z.x, z.y, z.w, z.h, 'rgba(17, 7, 7, 0.86)', 'rgba(255, 255, 255, 0.18)', 14);
  for (let i = 0; i < LAMPS; i++) {
    const x = z.x + 10 + 1.4 * r + i * 2.7 * r;
    ctx.beginPath();
    ctx.arc(x, y, r, 0, 2 * Math.PI);
    if (i < on) {
      ctx.save();
      ctx.shadowColor = '#ff3b2f';
      ctx.shadowBlur = 1.6 * r;
      ctx.fillStyle = '#ef4444';
      ctx.fill();
      ctx.restore();
      // The hot heart of the lamp.
      ctx.beginPath();
      ctx.arc(x, y, 0.55 * r, 0, 2 * Math.PI);
      ctx.fillStyle = '#ff8a75';
      ctx.fill();
      ctx.beginPath();
      ctx.arc(x, y, r, 0, 2 * Math.PI);
    } else {
      ctx.fillStyle = 'rgba(255, 255, 255, 0.08)';
      ctx.fill();
    }
    ctx.lineWidth = 2;
    ctx.strokeStyle = 'rgba(255, 255, 255, 0.26)';
    ctx.stroke();
  }
}
