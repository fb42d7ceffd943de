/** The message in the middle of the screen. */
import { clamp } from '../../core/base/math';
import type { Zone } from '../controls/touchzones';
import type { RaceMessage } from '../model/types';
import { pillEnd } from './devil';
import { bold, COLOUR, fittingSize, italic, textWidth, write } from './look';
import { BELOW_BUTTONS, mapPlace } from './minimap';
import { hintAge } from './pausehint';
import { rowButton } from './places';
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
let below = 0;
let letterSpace = '0px';
const place: Zone = { x: 0, y: 0, w: 0, h: 0 };

/** Room for the two lines, their largest letters, and how far the second stands below the first. */
interface Room {
  main: number;
  sub: number;
  large: number;
  small: number;
  below: (large: number) => number;
}

/** In the middle of the screen, as wide as what lies beside it there allows. */
function middleRoom({ w, h, touch }: DisplayFrame): Room {
  const letters = {
    large: Math.round(clamp(0.05 * w, 28, 54)),
    small: 16,
    below: (large: number) => 14 + 0.5 * large,
  };
  // The map and the items lie beside it; these have a name where one has keys.
  if (touch && w > h) return { main: w - 345, sub: w - 265, ...letters };
  return { main: w > 700 ? w - 450 : w - 40, sub: w - 40, ...letters };
}

const LEFT = PLACE_BOX.x + PLACE_BOX.w + 10;
/** A message has at least this much room between the panel and the buttons, or else lies below these. */
const WIDE = 300;

/** Where the road ahead needs the eyes: small, and as high up as there is room; `top` is there. */
function highRoom(b: DisplayFrame): Room & { top: number } {
  const beside = rowButton(b.w, 3).x - 10 - LEFT;
  const room = beside < WIDE ? mapPlace(b).x - 10 - LEFT : beside;
  return {
    main: room,
    sub: room,
    top: beside < WIDE ? BELOW_BUTTONS : pillEnd(b) + 4,
    large: Math.round(clamp(0.032 * b.w, 20, 36)),
    small: 14,
    below: () => 21,
  };
}

function measure(b: DisplayFrame, m: RaceMessage): void {
  const { ctx, w, h, versie, race } = b;
  if (shown === m && version === versie) return;
  shown = m;
  version = versie;
  nr++;
  // In a player's first races the hint at the pause button has that place for a moment.
  const high = race.kind.brief && w > h && hintAge(race) === null ? highRoom(b) : null;
  const room = high ?? middleRoom(b);
  large = fittingSize(ctx, m.tekst, italic, room.main / SPACED, room.large, 14);
  const sub = m.sub ?? '';
  small = fittingSize(ctx, sub, bold, room.sub / SPACED, room.small, 10);
  const widest = Math.max(textWidth(ctx, m.tekst, italic(large)), textWidth(ctx, sub, bold(small)));
  letterSpace = `${Math.round(0.045 * large)}px`;
  place.w = SPACED * widest + large;
  place.x = (w - place.w) / 2;
  below = room.below(large);
  place.h = large + below + small;
  if (high) {
    const rim = large / 2;
    place.x = clamp(place.x, LEFT - rim, LEFT + high.main + rim - place.w);
    place.y = high.top - 0.2 * large;
    return;
  }
  // On a low display it stays below the panel at the top left.
  place.y = Math.max(0.3 * h, PLACE_BOX.y + PLACE_BOX.h + 6 + 0.8 * large) - large;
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
