/** The button on the start card. */
import { __t } from '../../core/base/text';
import { keyWidth, toets } from './keycap';
import { centredBaseline, fittingSize, italic, leaningSlab, write } from './look';
import { startButton } from './places';
import { type DisplayFrame, perRace } from './view';

const START_KEY = 'Enter ↵';

// The card is as high as the keys of the race need.
const layout = perRace((b) => {
  const { ctx, w, h, touch } = b;
  const z = startButton(w, h, touch);
  const vlam = ctx.createLinearGradient(z.x, z.y, z.x + z.w, z.y + 0.3 * z.h);
  vlam.addColorStop(0, '#ff9a2e');
  vlam.addColorStop(0.4, '#ff5a1a');
  vlam.addColorStop(1, '#e3242b');
  const glans = ctx.createLinearGradient(-45, 0, 45, 0);
  glans.addColorStop(0, 'rgba(255, 255, 255, 0)');
  glans.addColorStop(0.5, 'rgba(255, 255, 255, 0.3)');
  glans.addColorStop(1, 'rgba(255, 255, 255, 0)');

  const tekst = __t(touch ? 'TIK OM TE STARTEN' : 'START DE RACE');
  const cap = { hoog: 26, breed: keyWidth(ctx, START_KEY, 26) };
  const left = z.x + z.h + 8;
  // A narrow button needs its room for the words.
  const withKey = !touch && z.w > 300;
  const right = z.x + z.w - (withKey ? cap.breed + 32 : 20);
  return {
    z,
    vlam,
    glans,
    tekst,
    cap,
    metToets: withKey,
    midden: (left + right) / 2,
    px: fittingSize(ctx, tekst, italic, right - left, touch ? 19 : 23, 12),
  };
});

/** The one large button that starts the race: a slab that glows like the menu's. */
export function drawStartButton(b: DisplayFrame): void {
  const { ctx, klok } = b;
  const { z, vlam, glans, tekst, cap, metToets: withKey, midden, px } = layout(b);
  const cy = z.y + z.h / 2;
  const pulse = 0.5 + 0.5 * Math.sin(klok / 0.3);

  ctx.save();
  leaningSlab(ctx, z.x, z.y, z.w, z.h, 7);
  ctx.shadowColor = `rgba(255, 90, 26, ${(0.35 + 0.35 * pulse).toFixed(2)})`;
  ctx.shadowBlur = 22 + 12 * pulse;
  ctx.fillStyle = vlam;
  ctx.fill();
  ctx.shadowBlur = 0;
  ctx.clip();
  // A sheen sweeps over it.
  const x = z.x - z.w + ((klok * 167) % (3 * z.w));
  ctx.translate(x, cy);
  ctx.transform(1, 0, -0.5, 1, 0, 0);
  ctx.fillStyle = glans;
  ctx.fillRect(-45, -z.h, 90, 2 * z.h);
  ctx.restore();
  leaningSlab(ctx, z.x + 1, z.y + 1, z.w - 2, z.h - 2, 6);
  ctx.lineWidth = 1.5;
  ctx.strokeStyle = 'rgba(255, 226, 190, 0.55)';
  ctx.stroke();

  const r = 0.3 * z.h;
  const px0 = z.x + z.h / 2 + 6;
  ctx.beginPath();
  ctx.arc(px0, cy, r, 0, 2 * Math.PI);
  ctx.fillStyle = 'rgba(14, 5, 7, 0.85)';
  ctx.fill();
  ctx.beginPath();
  ctx.moveTo(px0 - 0.32 * r, cy - 0.5 * r);
  ctx.lineTo(px0 + 0.58 * r, cy);
  ctx.lineTo(px0 - 0.32 * r, cy + 0.5 * r);
  ctx.closePath();
  ctx.fillStyle = '#ffc247';
  ctx.fill();

  write(ctx, tekst, midden, centredBaseline(cy, px), italic(px), '#fff', 'center');
  if (withKey)
    toets(ctx, z.x + z.w - cap.breed - 18, cy - cap.hoog / 2, START_KEY, cap.breed, cap.hoog);
}
