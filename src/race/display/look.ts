/** The shared look of the race display: colours, letters, panels and figures that stand still. */

import { addRoundRect } from '../../core/shapes/canvas';

type Canvas2D = CanvasRenderingContext2D;

export const COLOUR = {
  vuur: '#ff6600',
  amber: '#ffb347',
  wit: '#ffffff',
  bot: '#f6e7dd',
  as: '#c2aca6',
  groen: '#86efac',
  boost: '#38bdf8',
  nacht: '#18090a',
  plaat: 'rgba(39, 15, 15, 0.8)',
  rand: 'rgba(255, 170, 130, 0.2)',
};

/** The page's own list. */
const FONT_FAMILY = '"Plus Jakarta Sans", "Game Emoji", system-ui, sans-serif, "Game Signs"';

/** Letters of one cut by size in whole pixels, as the canvas wants them. */
function fontCut(style: string): (px: number) => string {
  const sizes: string[] = [];
  return (px) => (sizes[px] ??= `${style} ${px}px ${FONT_FAMILY}`);
}
export const bold = fontCut('800');
export const italic = fontCut('italic 800');
export const semiBold = fontCut('600');

export function write(
  ctx: Canvas2D,
  text: string,
  x: number,
  y: number,
  letter: string,
  colour: string | CanvasGradient,
  line: CanvasTextAlign = 'left',
): void {
  ctx.font = letter;
  ctx.fillStyle = colour;
  ctx.textAlign = line;
  ctx.fillText(text, x, y);
}

/** Baseline that centres capitals of a size on a height. */
export const centredBaseline = (y: number, px: number): number => y + 0.355 * px;

export function textWidth(ctx: Canvas2D, text: string, letter: string): number {
  ctx.font = letter;
  return ctx.measureText(text).width;
}

/** The largest size of a cut, from `max` down to `min`, at which a text is no wider than `room`. */
export function fittingSize(
  ctx: Canvas2D,
  text: string,
  letter: (px: number) => string,
  room: number,
  max: number,
  min = 8,
): number {
  let px = max;
  while (px > min && textWidth(ctx, text, letter(px)) > room) px--;
  return px;
}

/** What times and numbers are made of. */
export const SIGNS = ['0', '1', '2', '3', '4', '5', '6', '7', '8', '9', ':', '.'];
const COLON = 10;
const POINT = 11;

/** Room for one figure, and for a point or colon. */
export interface SignRoom {
  figure: number;
  point: number;
}

/** It per letter. */
const signRooms = new Map<string, SignRoom>();

export function signRoom(ctx: Canvas2D, letter: string): SignRoom {
  let found = signRooms.get(letter);
  if (!found) {
    const widths = SIGNS.slice(0, COLON).map((sign) => textWidth(ctx, sign, letter));
    found = { figure: Math.max(...widths), point: textWidth(ctx, ':', letter) };
    signRooms.set(letter, found);
  }
  return found;
}

/** Draws one of the signs around a middle. */
type DrawSign = (sign: number, middle: number) => void;

/**
 * A time as `formatTime` writes it, ending at `right`. Each figure keeps its own place, so that a
 * running clock doesn't tremble.
 */
export function layTime(
  seconds: number,
  right: number,
  { figure, point }: SignRoom,
  draw: DrawSign,
): void {
  let rest = Math.round(Math.max(0, seconds) * 100);
  let x = right;
  for (let k = 0; k < 5 || rest > 0; k++) {
    if (k === 2 || k === 4) {
      x -= point;
      draw(k === 2 ? POINT : COLON, x + point / 2);
    }
    const step = k === 3 ? 6 : 10;
    x -= figure;
    draw(rest % step, x + figure / 2);
    rest = Math.floor(rest / step);
  }
}

/** A whole number that ends at `right`, each figure in its own place. */
export function layNumber(
  value: number,
  right: number,
  { figure }: SignRoom,
  draw: DrawSign,
): void {
  let rest = value;
  let x = right;
  do {
    x -= figure;
    draw(rest % 10, x + figure / 2);
    rest = Math.floor(rest / 10);
  } while (rest > 0);
}

/** Writes the signs one by one on a line. */
function signWriter(ctx: Canvas2D, y: number, letter: string, colour: string): DrawSign {
  ctx.font = letter;
  ctx.fillStyle = colour;
  ctx.textAlign = 'center';
  return (sign, middle) => ctx.fillText(SIGNS[sign], middle, y);
}

export function drawTime(
  ctx: Canvas2D,
  seconds: number,
  right: number,
  y: number,
  letter: string,
  colour: string,
): void {
  layTime(seconds, right, signRoom(ctx, letter), signWriter(ctx, y, letter, colour));
}

export function drawNumber(
  ctx: Canvas2D,
  value: number,
  right: number,
  y: number,
  letter: string,
  colour: string,
): void {
  layNumber(value, right, signRoom(ctx, letter), signWriter(ctx, y, letter, colour));
}

/** Begins a new path with a rounded rectangle. */
export function roundRect(
  ctx: Canvas2D,
  x: number,
  y: number,
  w: number,
  h: number,
  r: number,
): void {
  ctx.beginPath();
  addRoundRect(ctx, x, y, w, h, r);
}

/** What one reads stands on an upright panel. */
export function panel(
  ctx: Canvas2D,
  x: number,
  y: number,
  w: number,
  h: number,
  filling: string = COLOUR.plaat,
  edge: string = COLOUR.rand,
  r = 12,
): void {
  roundRect(ctx, x, y, w, h, r);
  ctx.fillStyle = filling;
  ctx.fill();
  // The edge lies inside the panel, on whole pixels.
  roundRect(ctx, x + 0.5, y + 0.5, w - 1, h - 1, r - 0.5);
  ctx.lineWidth = 1;
  ctx.strokeStyle = edge;
  ctx.stroke();
}

/** How far what one presses leans, as in the menus (x per y). */
const SLANT = Math.tan((9 * Math.PI) / 180);

/** Begins a new path with a slab that leans forward. */
export function leaningSlab(
  ctx: Canvas2D,
  x: number,
  y: number,
  w: number,
  h: number,
  r = 5,
): void {
  ctx.save();
  ctx.translate(x + w / 2, y + h / 2);
  ctx.transform(1, 0, -SLANT, 1, 0, 0);
  roundRect(ctx, -w / 2, -h / 2, w, h, r);
  ctx.restore();
}

/** Draws lines of a 24 by 24 icon, `size` pixels large, around a point. */
export function drawIcon(
  ctx: Canvas2D,
  pad: Path2D,
  cx: number,
  cy: number,
  size: number,
  colour: string,
  thickness = 1.9,
): void {
  const scale = size / 24;
  ctx.save();
  ctx.translate(cx - size / 2, cy - size / 2);
  ctx.scale(scale, scale);
  ctx.lineWidth = thickness;
  ctx.lineCap = 'round';
  ctx.lineJoin = 'round';
  ctx.strokeStyle = colour;
  ctx.stroke(pad);
  ctx.restore();
}

function breakLines(
  ctx: Canvas2D,
  words: readonly string[],
  letter: string,
  room: number,
  partition: string,
): string[] {
  const out: string[] = [];
  for (const word of words) {
    const together = out.length > 0 ? out[out.length - 1] + partition + word : word;
    if (out.length > 0 && textWidth(ctx, together, letter) <= room) out[out.length - 1] = together;
    else out.push(word);
  }
  return out;
}

/** A text broken into as few lines as fit into `room`, all about equally long. */
export function textLines(
  ctx: Canvas2D,
  text: string,
  letter: string,
  room: number,
  partition = ' ',
): string[] {
  const words = text.split(partition);
  let out = breakLines(ctx, words, letter, room, partition);
  for (let narrow = room - 12; narrow > 60; narrow -= 12) {
    const narrower = breakLines(ctx, words, letter, narrow, partition);
    if (narrower.length > out.length) break;
    out = narrower;
  }
  return out;
}
