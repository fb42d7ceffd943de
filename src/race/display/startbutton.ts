import { __t } from '../../core/text';
import { toets, toetsBreedte } from './keycap';
import { opMidden, passend, schrijf, schuin, slab } from './look';
import { startKnop } from './places';
import { type Beeld, eens } from './view';

const TOETS = 'Enter ↵';

const opzet = eens((b) => {
  const { ctx, w, h, touch } = b;
  const z = startKnop(w, h, touch);
  const vlam = ctx.createLinearGradient(z.x, z.y, z.x + z.w, z.y + 0.3 * z.h);
  vlam.addColorStop(0, '#ff9a2e');
  vlam.addColorStop(0.4, '#ff5a1a');
  vlam.addColorStop(1, '#e3242b');
  const glans = ctx.createLinearGradient(-45, 0, 45, 0);
  glans.addColorStop(0, 'rgba(255, 255, 255, 0)');
  glans.addColorStop(0.5, 'rgba(255, 255, 255, 0.3)');
  glans.addColorStop(1, 'rgba(255, 255, 255, 0)');

  const tekst = __t(touch ? 'TIK OM TE STARTEN' : 'START DE RACE');
  const cap = { hoog: 26, breed: toetsBreedte(ctx, TOETS, 26) };
  const links = z.x + z.h + 8;
  // A narrow button needs its room for the words.
  const metToets = !touch && z.w > 300;
  const rechts = z.x + z.w - (metToets ? cap.breed + 32 : 20);
  return {
    z,
    vlam,
    glans,
    tekst,
    cap,
    metToets,
    midden: (links + rechts) / 2,
    px: passend(ctx, tekst, schuin, rechts - links, touch ? 19 : 23, 12),
  };
});

/** The one large button that starts the race: a slab that glows like the menu's. */
export function tekenStartKnop(b: Beeld): void {
  const { ctx, klok } = b;
  const { z, vlam, glans, tekst, cap, metToets, midden, px } = opzet(b);
  const cy = z.y + z.h / 2;
  const puls = 0.5 + 0.5 * Math.sin(klok / 0.3);

  ctx.save();
  slab(ctx, z.x, z.y, z.w, z.h, 7);
  ctx.shadowColor = `rgba(255, 90, 26, ${(0.35 + 0.35 * puls).toFixed(2)})`;
  ctx.shadowBlur = 22 + 12 * puls;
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
  slab(ctx, z.x + 1, z.y + 1, z.w - 2, z.h - 2, 6);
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

  schrijf(ctx, tekst, midden, opMidden(cy, px), schuin(px), '#fff', 'center');
  if (metToets)
    toets(ctx, z.x + z.w - cap.breed - 18, cy - cap.hoog / 2, TOETS, cap.breed, cap.hoog);
}
