/** Graffiti and advertising on the walls of a stunt track. A track wears the same at every visit. */
import type { Painter } from '../../../core/shapes/canvas';
import { fitText } from '../../../core/shapes/lettering';

/**
 * Picked in grafTex by Math.floor(12 * draw()), so a thirteenth word would never appear and a
 * shorter list would yield undefined; change that factor along with the list.
 */
const GRAF_WOORDEN = [
  'GRIMMOX',
  '868',
  'DIVEZ',
  'M0RA',
  'TURBO',
  'BOOM!',
  'GK868',
  'WILD',
  'NITRO',
  'MONSTER',
  'RACE',
  'P3LM',
];

interface Spray {
  top: string;
  bottom: string;
  outline: string;
  /**
   * Bare "r,g,b" numbers, since grafStuk puts them into rgba() with an opacity that differs per
   * dot.
   */
  cloud: string;
}

/**
 * Six sets, matching the factor 6 with which grafTex picks one.
 */
const GRAF_KLEUREN: readonly Spray[] = [
  { top: '#ffe14a', bottom: '#ff7a00', outline: '#ffffff', cloud: '255,120,0' },
  { top: '#7dfcff', bottom: '#2b6cff', outline: '#0a0a0a', cloud: '40,120,255' },
  { top: '#ff7ad9', bottom: '#c2187a', outline: '#ffffff', cloud: '255,60,180' },
  { top: '#b6ff5a', bottom: '#2fa31a', outline: '#111111', cloud: '80,220,40' },
  { top: '#ffffff', bottom: '#ff2a2a', outline: '#111111', cloud: '255,40,40' },
  { top: '#ffb86b', bottom: '#7c2bd6', outline: '#ffffff', cloud: '140,60,255' },
];

type Draw = () => number;

/** 0..1, the same row of numbers for the same seed. */
function numbers(seed: number): Draw {
  // Seed 0 becomes 7. Seeds should be whole and not negative, as % keeps the sign and would let
  // negative numbers out.
  let state = seed || 7;
  return () => {
    // The remainder stays below 233280, so 1 itself never comes out and list indices stay in
    // range. Seed 7 gives 114404, thus about 0.49.
    state = (state * 9301 + 49297) % 233280;
    return state / 233280;
  };
}

const disc = (ctx: CanvasRenderingContext2D, x: number, y: number, radius: number): void => {
  ctx.beginPath();
  ctx.arc(x, y, radius, 0, 2 * Math.PI);
  ctx.fill();
};

/** One word in a space of so many pixels around the origin. */
function grafStuk(
  ctx: CanvasRenderingContext2D,
  text: string,
  long: number,
  high: number,
  { top, bottom, outline, cloud }: Spray,
  draw: Draw,
): void {
  // Tilts by at most 0.08 radians either way; the caller's restore undoes it.
  ctx.rotate((draw() - 0.5) * 0.16);
  const size = fitText(ctx, text, 0.78 * high, long, 'italic');
  // The cloud comes first, so that the letters cover it.
  for (let k = 0; k < 160; k++) {
    ctx.fillStyle = `rgba(${cloud},${0.05 + 0.12 * draw()})`;
    disc(ctx, (draw() - 0.5) * long, (draw() - 0.5) * high, 2 + 9 * draw());
  }
  ctx.lineJoin = 'round';
  // From back to front: a wide dark stroke, shifted as a shadow, then the outline, then the
  // filling, which hides the inner half of the outline.
  ctx.strokeStyle = '#0b0b0f';
  ctx.lineWidth = 0.26 * size;
  ctx.strokeText(text, 0.06 * size, 0.07 * size);
  ctx.strokeStyle = outline;
  ctx.lineWidth = 0.16 * size;
  ctx.strokeText(text, 0, 0);
  const fill = ctx.createLinearGradient(0, -size / 2, 0, size / 2);
  fill.addColorStop(0, top);
  fill.addColorStop(1, bottom);
  ctx.fillStyle = fill;
  ctx.fillText(text, 0, 0);
  ctx.fillStyle = 'rgba(255,255,255,0.85)';
  for (let k = 0; k < 5; k++) disc(ctx, (draw() - 0.5) * 0.8 * long, -0.25 * size, 0.04 * size);
  ctx.fillStyle = bottom;
  for (let k = 0; k < 7; k++) {
    const x = (draw() - 0.5) * 0.8 * long;
    // Drips are 0.15 to 0.6 of the letter size long, each with a round drop at its end.
    const d = size * (0.15 + 0.45 * draw());
    ctx.fillRect(x, 0.3 * size, 0.035 * size, d);
    disc(ctx, x + 0.017 * size, 0.3 * size + d, 0.03 * size);
  }
}

/** Turns what follows so that it runs along the road, and the right way round on its wall. */
function alongRoad(ctx: CanvasRenderingContext2D, x: number, y: number, turn: number): void {
  // The order matters: the mirroring and turning happen around (x, y) only because the shift comes
  // first. Callers save and restore around it.
  ctx.translate(x, y);
  ctx.rotate(turn);
  ctx.scale(1, -1);
}

/** Grains that make a wall look like concrete; small pictures need fewer. */
export const GRAINS = 2600;

/** Concrete slabs with so many pieces of graffiti. */
export const grafTex =
  (turn: number, seed: number, pieces: number, grains: number): Painter =>
  (ctx, w, h) => {
    // A fresh row for each painting, so repainting gives the same picture. Each grain takes five
    // numbers, so another count of grains also changes the words, colours and places that follow.
    const draw = numbers(seed);
    ctx.fillStyle = '#8d9097';
    ctx.fillRect(0, 0, w, h);
    for (let k = 0; k < grains; k++) {
      const c = Math.trunc(110 + 60 * draw());
      ctx.fillStyle = `rgba(${c},${c},${c + 4},0.35)`;
      ctx.fillRect(w * draw(), h * draw(), 2 + 3 * draw(), 2 + 3 * draw());
    }
    ctx.fillStyle = 'rgba(0,0,0,0.25)';
    for (let y = 0; y < h; y += 512) ctx.fillRect(0, y, w, 5);
    for (let k = 0; k < pieces; k++) {
      // The middle of the piece's own share of the height, shifted by up to 60 pixels: with h 2048
      // and 4 pieces, the first lies between 196 and 316.
      const y = (h * (k + 0.5)) / pieces + (draw() - 0.5) * 120;
      ctx.save();
      alongRoad(ctx, w / 2, y, turn);
      const word = GRAF_WOORDEN[Math.floor(12 * draw())];
      const colours = GRAF_KLEUREN[Math.floor(6 * draw())];
      // Words run along the picture's height, so their length comes from h and their height from
      // w.
      grafStuk(ctx, word, (0.8 * h) / pieces, 0.8 * w, colours, draw);
      ctx.restore();
    }
  };

const ADS = [
  { text: 'GRIMMOX KORVEL', back: '#1a0204', colour: '#ffffff', edge: '#ff3b1a' },
  { text: 'DIVEZ', back: '#111111', colour: '#facc15', edge: '#facc15' },
  { text: 'P3lmora', back: '#2a0f5c', colour: '#ffffff', edge: '#38bdf8' },
  { text: '868 TOKENS', back: '#3a0508', colour: '#fde68a', edge: '#ff2020' },
];

/** Advertising, one panel after another. */
export const reclTexMaak =
  (turn: number): Painter =>
  (ctx, w, h) => {
    // The panels share the height equally, so another advertisement makes all of them shorter.
    const high = h / ADS.length;
    ADS.forEach(({ text, back, colour, edge }, k) => {
      const y = k * high;
      ctx.fillStyle = back;
      ctx.fillRect(0, y, w, high);
      ctx.fillStyle = edge;
      ctx.fillRect(0, y, 10, high);
      ctx.fillRect(w - 10, y, 10, high);
      ctx.save();
      alongRoad(ctx, w / 2, y + high / 2, turn);
      ctx.fillStyle = colour;
      fitText(ctx, text, 74, 0.86 * high);
      ctx.fillText(text, 0, 4);
      ctx.restore();
      // After restore, so this seam at the panel's start is in the picture's own, unturned
      // coordinates.
      ctx.fillStyle = 'rgba(255,255,255,0.85)';
      ctx.fillRect(0, y, w, 6);
    });
  };
