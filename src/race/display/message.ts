/** The message in the middle of the screen. */
import { clamp } from '../../core/base/math';
import type { Zone } from '../controls/touchzones';
import type { RaceMessage } from '../model/types';
import { bold, COLOUR, fittingSize, italic, textWidth, write } from './look';
import { PLACE_BOX } from './position';
import { Stamp } from './stamp';
import type { DisplayFrame } from './view';

/** Seconds in which a message pops in, and in which it fades out. */
const POP_IN = 0.18;
const FADE_OUT = 0.5;

/** Light around a coloured message (canvas pixels). */
const GLOW = 18;

/** How much wider the room between its letters makes a line. */
const SPACED = 1.07;

/** The message on screen as it was last measured. */
let shown: RaceMessage | null = null;
let nr = 0;
let version = 0;
let large = 0;
let small = 0;
let letterSpace = '0px';
const place: Zone = { x: 0, y: 0, w: 0, h: 0 };

function measure({ ctx, w, h, touch, versie }: DisplayFrame, m: RaceMessage): void {
  if (shown === m && version === versie) return;
  shown = m;
  version = versie;
  nr++;
  // On a wide display the map and the items lie beside it; these have a name where one has keys.
  const beside = touch ? 330 : 450;
  const room = (w > 700 ? w - beside : w - 40) / SPACED;
  large = fittingSize(ctx, m.tekst, italic, room, Math.round(clamp(0.05 * w, 28, 54)), 14);
  const wide = SPACED * textWidth(ctx, m.tekst, italic(large));
  const sub = m.sub ?? '';
  small = fittingSize(ctx, sub, bold, w - 40, 16, 10);
  letterSpace = `${Math.round(0.045 * large)}px`;
  place.w = Math.max(wide, SPACED * textWidth(ctx, sub, bold(small))) + large;
  place.x = (w - place.w) / 2;
  // On a low display it stays below the panel at the top left.
  place.y = Math.max(0.3 * h, PLACE_BOX.y + PLACE_BOX.h + 6 + 0.8 * large) - large;
  place.h = 1.5 * large + 14 + small;
}

function writeMessage({ ctx, race }: DisplayFrame, { x, y, w }: Zone): void {
  const m = race.melding;
  if (!m) return;
  ctx.save();
  ctx.translate(x + w / 2, y + large);
  ctx.lineJoin = 'round';
  ctx.lineWidth = Math.max(4, 0.1 * large);
  ctx.strokeStyle = 'rgba(20, 6, 6, 0.85)';
  ctx.textAlign = 'center';
  // Room for the edges between the letters.
  ctx.letterSpacing = letterSpace;
  ctx.font = italic(large);
  ctx.strokeText(m.tekst, 0, 0);
  if (m.kleur) {
    ctx.shadowColor = m.kleur;
    ctx.shadowBlur = GLOW;
  }
  write(ctx, m.tekst, 0, 0, italic(large), m.kleur ?? COLOUR.wit, 'center');
  if (m.sub) {
    ctx.shadowBlur = 0;
    ctx.letterSpacing = '0.5px';
    ctx.font = bold(small);
    const below = 14 + 0.5 * large;
    ctx.strokeText(m.sub, 0, below);
    write(ctx, m.sub, 0, below, bold(small), COLOUR.amber, 'center');
  }
  ctx.restore();
}

const stamp = new Stamp(GLOW + 4);

/** The one message in the middle of the screen. */
export function drawMessage(b: DisplayFrame): void {
  const { ctx, race } = b;
  const m = race.melding;
  if (!m || m.t <= 0) return;
  m._d ??= m.t;
  measure(b, m);
  const x = place.x + place.w / 2;
  const y = place.y + large;
  const scale = 1 + 0.35 * clamp((m.t - m._d + POP_IN) / POP_IN, 0, 1);
  ctx.save();
  ctx.globalAlpha = clamp(m.t / FADE_OUT, 0, 1);
  ctx.translate(x, y);
  ctx.scale(scale, scale);
  ctx.translate(-x, -y);
  stamp.show(b, place, nr, writeMessage);
  ctx.restore();
}
