/** Graffiti on concrete walls and on shipping containers; the same at every visit. */
import type { Painter } from '../../core/shapes/canvas';
import { fitText } from '../../core/shapes/lettering';

export const WORDS = ['GRIMMOX', '868', 'DIVEZ', 'M0RA', 'TURBO', 'NITRO'] as const;

/** Top and bottom colour of a piece. */
const SPRAYS = [
  ['#ffe14a', '#ff5a00'],
  ['#7dfcff', '#2b6cff'],
  ['#ff7ad9', '#c2187a'],
  ['#b6ff5a', '#1a8a10'],
] as const;
const TOPS = ['#ffe14a', '#7dfcff', '#ff7ad9', '#b6ff5a'];
const BOTTOMS = ['#ff4d00', '#2b6cff', '#c2187a', '#1a8a10'];

/** 0..1, the same row of numbers for the same seed. */
function numbers(seed: number): () => number {
  let s = seed || 3;
  return () => {
    s = (s * 9301 + 49297) % 233280;
    return s / 233280;
  };
}

type Ctx = CanvasRenderingContext2D;

/** A word around the origin, in outlines and a gradient; `high` is half the gradient's height. */
function word(
  ctx: Ctx,
  text: string,
  high: number,
  outlines: readonly [dark: number, white: number, dx: number, dy: number],
  top: string,
  bottom: string,
): void {
  const [dark, white, dx, dy] = outlines;
  ctx.lineJoin = 'round';
  ctx.strokeStyle = '#0b0b0f';
  ctx.lineWidth = dark;
  ctx.strokeText(text, dx, dy);
  ctx.strokeStyle = '#ffffff';
  ctx.lineWidth = white;
  ctx.strokeText(text, 0, 0);
  const fill = ctx.createLinearGradient(0, -high, 0, high);
  fill.addColorStop(0, top);
  fill.addColorStop(1, bottom);
  ctx.fillStyle = fill;
  ctx.fillText(text, 0, 0);
}

/** The side of a container, 512 x 128: corrugated steel of a colour, rust, and a word. */
export const gk215GrafTex =
  (colour: string, text: string, seed: number): Painter =>
  (ctx, w, h) => {
    const draw = numbers(seed);
    ctx.fillStyle = colour;
    ctx.fillRect(0, 0, w, h);
    for (let x = 0; x < w; x += 10) {
      ctx.fillStyle = 'rgba(0,0,0,.18)';
      ctx.fillRect(x, 0, 3, h);
      ctx.fillStyle = 'rgba(255,255,255,.08)';
      ctx.fillRect(x + 4, 0, 2, h);
    }
    ctx.fillStyle = 'rgba(60,30,10,.25)';
    for (let k = 0; k < 40; k++)
      ctx.fillRect(w * draw(), h * draw(), 4 + 20 * draw(), 2 + 6 * draw());
    ctx.save();
    ctx.translate(w / 2, h / 2 + 2);
    ctx.rotate((draw() - 0.5) * 0.12);
    fitText(ctx, text, 70, 0.72 * w, 'italic');
    const top = TOPS[Math.floor(TOPS.length * draw())];
    word(ctx, text, 35, [16, 8, 3, 4], top, BOTTOMS[Math.floor(BOTTOMS.length * draw())]);
    ctx.restore();
  };

/** Eighteen metres of concrete wall, 1024 x 256: panels with three pieces of graffiti. */
export const gk215WandTex =
  (seed: number): Painter =>
  (ctx, w, h) => {
    const draw = numbers(seed);
    ctx.fillStyle = '#9a9ca2';
    ctx.fillRect(0, 0, w, h);
    for (let k = 0; k < 3000; k++) {
      const g = Math.floor(120 + 60 * draw());
      ctx.fillStyle = `rgba(${g},${g},${g + 3},0.4)`;
      ctx.fillRect(w * draw(), h * draw(), 2 + 3 * draw(), 2 + 3 * draw());
    }
    ctx.fillStyle = 'rgba(0,0,0,0.28)';
    for (let x = 0; x < w; x += w / 4) ctx.fillRect(x, 0, 6, h);
    for (let k = 0; k < 3; k++) {
      ctx.save();
      ctx.translate(170 + 340 * k, 130);
      ctx.rotate((draw() - 0.5) * 0.18);
      for (let q = 0; q < 120; q++) {
        ctx.fillStyle = `rgba(255,${Math.floor(80 + 120 * draw())},40,${0.05 + 0.08 * draw()})`;
        ctx.beginPath();
        ctx.arc((draw() - 0.5) * 300, (draw() - 0.5) * 150, 3 + 10 * draw(), 0, 2 * Math.PI);
        ctx.fill();
      }
      const text = WORDS[Math.floor(WORDS.length * draw())];
      const [top, bottom] = SPRAYS[Math.floor(SPRAYS.length * draw())];
      fitText(ctx, text, 118, 300, 'italic');
      word(ctx, text, 55, [26, 12, 5, 6], top, bottom);
      ctx.fillStyle = bottom;
      for (let q = 0; q < 6; q++) ctx.fillRect((draw() - 0.5) * 240, 40, 5, 20 + 50 * draw());
      ctx.restore();
    }
  };
