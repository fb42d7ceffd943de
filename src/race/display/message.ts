import { clamp } from '../../core/math';
import type { RaceMessage } from '../model/types';
import { KLEUR, passend, schrijf, schuin, vet } from './look';
import { PLEK } from './position';
import type { Beeld } from './view';

/** Seconds in which a message pops in, and in which it fades out. */
const IN = 0.18;
const UIT = 0.5;

/** Sizes of the message on screen, measured once for each message. */
let gemeten: RaceMessage | null = null;
let versie = 0;
let groot = 0;
let klein = 0;
let ruim = '0px';

/** The one message in the middle of the screen. */
export function tekenMelding(b: Beeld): void {
  const { ctx, w, h, race } = b;
  const m = race.melding;
  if (!m || m.t <= 0) return;
  m._d ??= m.t;
  const sub = m.sub ?? '';
  if (gemeten !== m || versie !== b.versie) {
    gemeten = m;
    versie = b.versie;
    groot = passend(ctx, m.tekst, schuin, w - 40, Math.round(clamp(0.05 * w, 28, 54)), 14);
    klein = passend(ctx, sub, vet, w - 40, 16, 10);
    ruim = `${Math.round(0.045 * groot)}px`;
  }
  const x = w / 2;
  // On a low display it stays below the panel at the top left.
  const y = Math.max(0.3 * h, PLEK.y + PLEK.h + 6 + 0.8 * groot);
  const schaal = 1 + 0.35 * clamp((m.t - m._d + IN) / IN, 0, 1);

  const zicht = clamp(m.t / UIT, 0, 1);
  // The dark edge goes first, or it would shine through the fading letters.
  const rand = `rgba(20, 6, 6, ${(0.85 * zicht ** 3).toFixed(2)})`;

  ctx.save();
  ctx.globalAlpha = zicht;
  ctx.translate(x, y);
  ctx.scale(schaal, schaal);
  ctx.lineJoin = 'round';
  ctx.lineWidth = Math.max(4, 0.1 * groot);
  ctx.strokeStyle = rand;
  ctx.textAlign = 'center';
  // Room for the edges between the letters.
  ctx.letterSpacing = ruim;
  ctx.font = schuin(groot);
  ctx.strokeText(m.tekst, 0, 0);
  if (m.kleur) {
    ctx.shadowColor = m.kleur;
    ctx.shadowBlur = 18;
  }
  schrijf(ctx, m.tekst, 0, 0, schuin(groot), m.kleur ?? KLEUR.wit, 'center');
  if (sub) {
    ctx.shadowBlur = 0;
    ctx.letterSpacing = '0.5px';
    ctx.font = vet(klein);
    const onder = 14 + 0.5 * groot;
    ctx.strokeText(sub, 0, onder);
    schrijf(ctx, sub, 0, onder, vet(klein), KLEUR.amber, 'center');
  }
  ctx.restore();
}
