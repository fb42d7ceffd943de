/** The red lights before the start. */
import { clamp } from '../../core/base/math';
import { COUNTDOWN_TOTAL } from '../model/state';
import { panel } from './look';
import type { DisplayFrame } from './view';

const LAMPS = 5;

/** Five red lamps that come on one after another; when they go out, the race is on. */
export function drawStartLights({ ctx, w, h, race }: DisplayFrame): void {
  const elapsed = clamp(COUNTDOWN_TOTAL - race.countdown, 0, COUNTDOWN_TOTAL);
  const on = clamp(Math.floor((elapsed * LAMPS) / COUNTDOWN_TOTAL) + 1, 0, LAMPS);
  const r = clamp(0.022 * w, 9, 17);
  const row = (LAMPS - 1) * 2.7 * r + 2.8 * r;
  const y = 0.24 * h;
  const height = 2 * r + 32;
  panel(
    ctx,
    w / 2 - row / 2 - 10,
    y - height / 2,
    row + 20,
    height,
    'rgba(17, 7, 7, 0.86)',
    'rgba(255, 255, 255, 0.18)',
    14,
  );
  for (let i = 0; i < LAMPS; i++) {
    const x = w / 2 - row / 2 + 1.4 * r + i * 2.7 * r;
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
