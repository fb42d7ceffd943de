import { __t } from '../../core/text';
import type { Zone } from '../controls/touchzones';
import { KLEUR, opMidden, passend, schrijf, vet } from './look';
import { type Beeld, eens } from './view';

const BOVEN = -Math.PI / 2;

function ring(
  ctx: CanvasRenderingContext2D,
  x: number,
  y: number,
  r: number,
  deel: number,
  dikte: number,
  kleur: string,
): void {
  ctx.beginPath();
  ctx.arc(x, y, r, BOVEN, BOVEN + 2 * Math.PI * Math.min(1, deel));
  ctx.lineWidth = dikte;
  ctx.strokeStyle = kleur;
  ctx.stroke();
}

const woord = eens(({ ctx }) => {
  const tekst = __t('BOOST');
  // Share of the button's half that the letters may be high.
  return { tekst, maat: passend(ctx, tekst, vet, 132, 42) / 100 };
});

/** The round boost button: its charges, the boost that runs, and the next charge that loads. */
export function drawBoostKnop(b: Beeld, z: Zone): void {
  const { ctx } = b;
  const { actief, over, aantal, duur, laden, klaar } = b.race.boost;
  const aan = actief > 0;
  const leeg = !aan && over < 1;
  const r = z.w / 2;
  const x = z.x + r;
  const y = z.y + r;

  ctx.save();
  ctx.beginPath();
  ctx.arc(x, y, r - 1.5, 0, 2 * Math.PI);
  if (aan) {
    ctx.shadowColor = KLEUR.boost;
    ctx.shadowBlur = 24;
  }
  ctx.fillStyle = aan
    ? 'rgba(14, 165, 233, 0.85)'
    : leeg
      ? 'rgba(39, 15, 15, 0.5)'
      : 'rgba(48, 14, 16, 0.82)';
  ctx.fill();
  ctx.shadowBlur = 0;
  // The edge is the gauge: what is left of the boost, or how far the next charge has come.
  const meet = aan || over < aantal;
  ctx.lineWidth = 3;
  ctx.strokeStyle = meet ? 'rgba(160, 215, 245, 0.28)' : KLEUR.boost;
  ctx.stroke();
  ctx.lineCap = 'round';
  const dikte = Math.max(4, 0.12 * r);
  if (aan) ring(ctx, x, y, r - dikte / 2, actief / duur, dikte, '#e0f2fe');
  else if (meet && laden > 0.01) ring(ctx, x, y, r - dikte / 2, laden, dikte, KLEUR.boost);
  if (klaar > 0) {
    ctx.globalAlpha = Math.min(1, 1.5 * klaar);
    ring(ctx, x, y, r + 4 + Math.max(0, 0.8 - klaar) * 14, 1, 3, '#e0f2fe');
    ctx.globalAlpha = 1;
  }

  const { tekst, maat } = woord(b);
  const px = Math.round(maat * r);
  schrijf(
    ctx,
    tekst,
    x,
    opMidden(y - 0.12 * r, px),
    vet(px),
    leeg ? 'rgba(255, 255, 255, 0.4)' : KLEUR.wit,
    'center',
  );
  for (let i = 0; i < aantal; i++) {
    ctx.beginPath();
    ctx.arc(x + (i - (aantal - 1) / 2) * 0.32 * r, y + 0.38 * r, 0.1 * r, 0, 2 * Math.PI);
    ctx.fillStyle = i < over ? (aan ? KLEUR.wit : KLEUR.boost) : 'rgba(255, 255, 255, 0.2)';
    ctx.fill();
  }
  ctx.restore();
}
