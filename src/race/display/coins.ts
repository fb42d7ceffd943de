import { clamp } from '../../core/math';
import { getal, KLEUR, opMidden, panel, schrijf, schuin, vet } from './look';
import { PLEK } from './position';
import { type Beeld, telTekst } from './view';

/** Below the place and the times. */
const VAK = { x: PLEK.x, y: PLEK.y + PLEK.h + 8, w: 82, h: 32 };
const MUNT = { x: VAK.x + 19, y: VAK.y + VAK.h / 2, r: 9 };
/** Seconds of a coin's flight and between two of them, of the pulse, and of the amount beside it. */
const VLUCHT = 0.6;
const NA_ELKAAR = 0.06;
const PULS = 0.45;
const BEDRAG = 1.3;

const bedrag = telTekst((n) => `+${n}`);

function munt(ctx: CanvasRenderingContext2D, x: number, y: number, r: number): void {
  ctx.beginPath();
  ctx.arc(x, y, r, 0, 7);
  ctx.fillStyle = '#ffc247';
  ctx.fill();
  ctx.lineWidth = 0.16 * r;
  ctx.strokeStyle = '#ffe9a6';
  ctx.stroke();
  ctx.beginPath();
  ctx.arc(x, y, 0.62 * r, 0, 7);
  ctx.strokeStyle = '#b8640c';
  ctx.stroke();
}

/** The coins earned in this race; new ones fly up from the car. */
export function tekenMunten(b: Beeld): void {
  const { ctx, w, h, race } = b;
  const { munten, muntBij, muntOp } = race._sp;
  if (munten === 0) return;
  const sinds = race.raceTime - muntOp;
  panel(ctx, VAK.x, VAK.y, VAK.w, VAK.h);
  munt(ctx, MUNT.x, MUNT.y, MUNT.r * (1 + 0.3 * clamp(1 - sinds / PULS, 0, 1)));
  getal(ctx, munten, VAK.x + VAK.w - 12, opMidden(MUNT.y, 17), vet(17), KLEUR.amber);
  if (sinds >= BEDRAG) return;

  ctx.globalAlpha = clamp(3 * (1 - sinds / BEDRAG), 0, 1);
  const y = opMidden(MUNT.y, 18) + 6 * clamp(1 - sinds / PULS, 0, 1);
  schrijf(ctx, bedrag(b, muntBij), VAK.x + VAK.w + 12, y, schuin(18), KLEUR.wit);
  ctx.globalAlpha = 1;
  for (let i = 0; i < Math.min(6, muntBij); i++) {
    const t = (sinds - i * NA_ELKAAR) / VLUCHT;
    if (t <= 0 || t >= 1) continue;
    const deel = t * t;
    const x0 = w * (0.46 + 0.08 * ((i * 0.618) % 1));
    const y0 = 0.6 * h;
    munt(ctx, x0 + deel * (MUNT.x - x0), y0 + deel * (MUNT.y - y0) - 90 * t * (1 - t), 8);
  }
}
