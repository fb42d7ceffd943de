import { clamp } from '../../core/math';
import { __t } from '../../core/text';
import { half, KLEUR, passend, roundRect, schrijf, schuin } from './look';
import { type Beeld, eens } from './view';

const opzet = eens(({ ctx, w }) => {
  const kop = __t('Draai je telefoon');
  const sub = __t('Racen gaat het lekkerst in de breedte');
  return {
    kop,
    sub,
    kopPx: passend(ctx, kop, schuin, w - 32, 26, 14),
    subPx: passend(ctx, sub, half, w - 32, 14, 9),
  };
});

/** Asks to turn a phone that is held upright. */
export function drawDraaiTelefoon(b: Beeld): void {
  const { ctx, w, h, klok } = b;
  const { kop, sub, kopPx, subPx } = opzet(b);
  ctx.save();
  ctx.fillStyle = 'rgba(17, 7, 7, 0.88)';
  ctx.fillRect(0, 0, w, h);

  // A phone that lies down, rests, and stands up again.
  const t = (klok % 3) / 3;
  const gang = clamp(t * 4 - 0.8, 0, 1) - clamp(t * 8 - 7, 0, 1);
  const hoek = gang * gang * (3 - 2 * gang) * (-Math.PI / 2);
  ctx.save();
  ctx.translate(w / 2, h / 2 - 76);
  ctx.rotate(hoek);
  roundRect(ctx, -23, -42, 46, 84, 9);
  ctx.fillStyle = 'rgba(255, 102, 0, 0.2)';
  ctx.fill();
  ctx.lineWidth = 3.5;
  ctx.strokeStyle = KLEUR.vuur;
  ctx.stroke();
  roundRect(ctx, -7, 32, 14, 3, 1.5);
  ctx.fillStyle = KLEUR.amber;
  ctx.fill();
  ctx.restore();

  schrijf(ctx, kop, w / 2, h / 2 + 16, schuin(kopPx), KLEUR.wit, 'center');
  schrijf(ctx, sub, w / 2, h / 2 + 42, half(subPx), KLEUR.as, 'center');
  ctx.restore();
}
