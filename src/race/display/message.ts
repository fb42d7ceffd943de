/** The message in the middle of the screen. */
import { clamp } from '../../core/base/math';
import type { RaceMessage } from '../model/types';
import { bold, COLOUR, fittingSize, italic, write } from './look';
import { PLACE_BOX } from './position';
import type { DisplayFrame } from './view';

/** Seconds in which a message pops in, and in which it fades out. */
const POP_IN = 0.18;
const FADE_OUT = 0.5;

/** How much wider the room between its letters makes a line. */
const SPACED = 1.07;

/** Sizes of the message on screen, measured once for each message. */
let measuredSizes: RaceMessage | null = null;
let version = 0;
let large = 0;
let small = 0;
let letterSpace = '0px';

/** The one message in the middle of the screen. */
export function drawMessage(b: DisplayFrame): void {
  const { ctx, w, h, race } = b;
  const m = race.melding;
  if (!m || m.t <= 0) return;
  m._d ??= m.t;
  const sub = m.sub ?? '';
  if (measuredSizes !== m || version !== b.versie) {
    measuredSizes = m;
    version = b.versie;
    // On a wide display the map and the items lie beside it; these have a name where one has keys.
    const beside = b.touch ? 330 : 450;
    const room = (w > 700 ? w - beside : w - 40) / SPACED;
    large = fittingSize(ctx, m.tekst, italic, room, Math.round(clamp(0.05 * w, 28, 54)), 14);
    small = fittingSize(ctx, sub, bold, w - 40, 16, 10);
    letterSpace = `${Math.round(0.045 * large)}px`;
  }
  const x = w / 2;
  // On a low display it stays below the panel at the top left.
  const y = Math.max(0.3 * h, PLACE_BOX.y + PLACE_BOX.h + 6 + 0.8 * large);
  const scale = 1 + 0.35 * clamp((m.t - m._d + POP_IN) / POP_IN, 0, 1);

  const sight = clamp(m.t / FADE_OUT, 0, 1);
  // The dark edge goes first, or it would shine through the fading letters.
  const edge = `rgba(20, 6, 6, ${(0.85 * sight ** 3).toFixed(2)})`;

  ctx.save();
  ctx.globalAlpha = sight;
  ctx.translate(x, y);
  ctx.scale(scale, scale);
  ctx.lineJoin = 'round';
  ctx.lineWidth = Math.max(4, 0.1 * large);
  ctx.strokeStyle = edge;
  ctx.textAlign = 'center';
  // Room for the edges between the letters.
  ctx.letterSpacing = letterSpace;
  ctx.font = italic(large);
  ctx.strokeText(m.tekst, 0, 0);
  if (m.kleur) {
    ctx.shadowColor = m.kleur;
    ctx.shadowBlur = 18;
  }
  write(ctx, m.tekst, 0, 0, italic(large), m.kleur ?? COLOUR.wit, 'center');
  if (sub) {
    ctx.shadowBlur = 0;
    ctx.letterSpacing = '0.5px';
    ctx.font = bold(small);
    const below = 14 + 0.5 * large;
    ctx.strokeText(sub, 0, below);
    write(ctx, sub, 0, below, bold(small), COLOUR.amber, 'center');
  }
  ctx.restore();
}
