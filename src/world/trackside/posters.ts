/** Posters of brands that don't exist, for billboards beside tracks and on houses. */
import type * as THREE from 'three';
import { canvasTex } from '../../core/shapes/canvas';

/**
 * Paints advertising posters on a canvas and hands them out as textures. A table holds for each
 * poster two ground colours, a picture function and its lines of text; one drawing routine lays
 * them down in that order, so that text covers the picture. A texture is made at the first request
 * for its number and kept, so later callers get the same object and a change to it shows
 * everywhere.
 */
type Ctx = CanvasRenderingContext2D;

const W = 1024;
const H = 384;
/**
 * SIZE must be replaced by a number before use: a canvas ignores a font it can't parse and keeps
 * the last one.
 */
const HEAVY = "italic 900 SIZEpx Impact, 'Arial Black', Arial, sans-serif";
const PLAIN = 'italic 900 SIZEpx Arial, sans-serif';

interface Line {
  text: string;
  x: number;
  y: number;
  size: number;
  colour: string;
  /**
   * Also picks the typeface: with an outline the line is set in HEAVY, without it in PLAIN.
   */
  outline?: string;
}

interface Poster {
  /** the ground, from the top left corner to the bottom right one */
  ground: readonly string[];
  /**
   * Runs with text already centred on its point both ways; a transform set here must be undone, or
   * the lines land elsewhere.
   */
  picture: (ctx: Ctx) => void;
  lines: readonly Line[];
}

function disc(ctx: Ctx, x: number, y: number, r: number, colour: string): void {
  ctx.fillStyle = colour;
  ctx.beginPath();
  // 7 is more than a full turn of 6.28 radians, which the canvas draws as a whole circle.
  ctx.arc(x, y, r, 0, 7);
  ctx.fill();
}

function ring(ctx: Ctx, x: number, y: number, r: number, colour: string, width: number): void {
  ctx.strokeStyle = colour;
  ctx.lineWidth = width;
  ctx.beginPath();
  ctx.arc(x, y, r, 0, 7);
  ctx.stroke();
}

function flames(ctx: Ctx): void {
  for (let f = 0; f < 40; f++) {
    const x = 27 * f;
    const h = 100 + 30 * Math.sin(1.7 * f);
    // The curve rises only half as high as its control point: 0.85 h, at most 0.85 x 130 = 110 px.
    // The gradient ends at 1.6 h, so a tip is still nearly half opaque.
    const g = ctx.createLinearGradient(0, H, 0, H - 1.6 * h);
    g.addColorStop(0, 'rgba(255,110,20,.95)');
    g.addColorStop(1, 'rgba(255,40,0,0)');
    ctx.fillStyle = g;
    ctx.beginPath();
    ctx.moveTo(x - 18, H);
    ctx.quadraticCurveTo(x, H - 1.7 * h, x + 18, H);
    ctx.fill();
  }
  ctx.fillStyle = '#ff2a1a';
  for (const side of [-1, 1]) {
    ctx.beginPath();
    ctx.moveTo(130 + side * 20, 250);
    ctx.quadraticCurveTo(130 + side * 110, 220, 130 + side * 80, 90);
    ctx.quadraticCurveTo(130 + side * 60, 170, 130 + side * 8, 190);
    ctx.fill();
  }
}

function hazardStripes(ctx: Ctx): void {
  // Each stripe leans 40 px to the right over its height of 60, so the row starts at -60: the
  // first one's top runs from -20 to 30 and fills the left corner.
  for (let x = -60, k = 0; x < W; x += 50, k++) {
    ctx.fillStyle = k % 2 ? '#111' : '#facc15';
    ctx.beginPath();
    ctx.moveTo(x, H);
    ctx.lineTo(x + 50, H);
    ctx.lineTo(x + 90, H - 60);
    ctx.lineTo(x + 40, H - 60);
    ctx.fill();
  }
}

function bubbles(ctx: Ctx): void {
  // Remainders scatter the discs the same way at every drawing: k = 3 gives x = 1191 % 1024 = 167,
  // y = 453 % 384 = 69 and radius 30 + 21 = 51.
  for (let k = 0; k < 12; k++)
    disc(ctx, (k * 397) % W, (k * 151) % H, 30 + ((k * 37) % 90), 'rgba(255,255,255,.12)');
}

function coins(ctx: Ctx): void {
  for (let m = 0; m < 9; m++) {
    const [x, y] = [90 + 110 * m, 300 + 20 * Math.sin(m)];
    disc(ctx, x, y, 40, '#facc15');
    disc(ctx, x, y, 28, '#a16207');
    ctx.fillStyle = '#fde68a';
    ctx.font = '900 34px Arial, sans-serif';
    ctx.fillText('8', x, y + 2);
  }
}

function can(ctx: Ctx): void {
  ctx.save();
  ctx.translate(180, 192);
  ctx.rotate(-0.12);
  const g = ctx.createLinearGradient(-70, 0, 70, 0);
  g.addColorStop(0, '#0a6b2a');
  g.addColorStop(0.5, '#4ade80');
  g.addColorStop(1, '#0a6b2a');
  ctx.fillStyle = g;
  ctx.fillRect(-70, -150, 140, 300);
  ctx.fillStyle = '#d1d5db';
  ctx.fillRect(-70, -150, 140, 18);
  ctx.fillRect(-70, 132, 140, 18);
  ctx.rotate(-Math.PI / 2);
  ctx.fillStyle = '#000';
  ctx.font = HEAVY.replace('SIZE', '70');
  ctx.fillText('NITRO', 0, 0);
  ctx.restore();
}

function oil(ctx: Ctx): void {
  disc(ctx, 170, 192, 120, '#f97316');
  disc(ctx, 170, 192, 80, '#0b1d3a');
  ctx.fillStyle = '#f97316';
  ctx.beginPath();
  ctx.moveTo(170, 120);
  ctx.bezierCurveTo(240, 210, 215, 260, 170, 260);
  ctx.bezierCurveTo(125, 260, 100, 210, 170, 120);
  ctx.fill();
}

function tyre(ctx: Ctx): void {
  for (const [x, r] of [
    [140, 120],
    [180, 114],
    [220, 108],
  ])
    ring(ctx, x, 192, r, '#2a2b30', 44);
  ring(ctx, 220, 192, 70, '#ef4444', 10);
}

const POSTERS: readonly Poster[] = [
  {
    ground: ['#1a0204', '#4a0a08'],
    picture: flames,
    lines: [
      { text: 'GRIMMOX KORVEL', x: 600, y: 150, size: 128, colour: '#fff', outline: '#000' },
      { text: '868', x: 600, y: 280, size: 110, colour: '#ffcf3a', outline: '#5a0000' },
    ],
  },
  {
    ground: ['#0d0d0d', '#0d0d0d'],
    picture: hazardStripes,
    lines: [
      { text: 'DIVEZ', x: 512, y: 150, size: 190, colour: '#facc15', outline: '#000' },
      { text: 'MONSTER TRUCKS', x: 512, y: 270, size: 54, colour: '#fff' },
    ],
  },
  {
    ground: ['#7c3aed', '#0ea5e9'],
    picture: bubbles,
    lines: [
      { text: 'P3lmora', x: 512, y: 165, size: 170, colour: '#fff', outline: '#3b0764' },
      { text: 'MADE BY P3lmora', x: 512, y: 300, size: 46, colour: '#e0f2fe' },
    ],
  },
  {
    ground: ['#120402', '#3a1a02'],
    picture: coins,
    lines: [{ text: '868 TOKENS', x: 512, y: 140, size: 150, colour: '#ffd23a', outline: '#000' }],
  },
  {
    ground: ['#03140a', '#062b14'],
    picture: can,
    lines: [
      { text: 'NITRO 868', x: 640, y: 150, size: 140, colour: '#4ade80', outline: '#000' },
      { text: 'ENERGY', x: 640, y: 275, size: 80, colour: '#fff', outline: '#052e16' },
    ],
  },
  {
    ground: ['#0b1d3a', '#1e3a8a'],
    picture: oil,
    lines: [
      { text: 'TURBO OIL', x: 640, y: 150, size: 140, colour: '#fff', outline: '#000' },
      { text: 'HIGH OCTANE', x: 640, y: 275, size: 70, colour: '#fdba74' },
    ],
  },
  {
    ground: ['#111214', '#111214'],
    picture: tyre,
    lines: [
      { text: 'GRIMMOX TYRES', x: 660, y: 150, size: 120, colour: '#fff', outline: '#7f1d1d' },
      { text: 'GRIP FROM HELL', x: 660, y: 275, size: 62, colour: '#ef4444' },
    ],
  },
];

export const POSTER_COUNT = POSTERS.length;

const made: (THREE.Texture | undefined)[] = [];

/** One of the seven posters, 8 to 3; drawn once and shared. */
export function gk216Poster(i: number): THREE.Texture {
  const nr = i % POSTERS.length;
  // A whole i from 0 up works, past the end too: 9 % 7 = 2 is the third poster. A negative i can
  // give a negative remainder, for which the table has no entry.
  made[nr] ??= canvasTex(W, H, (ctx) => {
    const { ground, picture, lines } = POSTERS[nr];
    const g = ctx.createLinearGradient(0, 0, W, H);
    g.addColorStop(0, ground[0]);
    g.addColorStop(1, ground[1]);
    ctx.fillStyle = g;
    ctx.fillRect(0, 0, W, H);
    ctx.textAlign = 'center';
    ctx.textBaseline = 'middle';
    ctx.lineJoin = 'round';
    picture(ctx);
    for (const { text, x, y, size, colour, outline } of lines) {
      ctx.font = (outline ? HEAVY : PLAIN).replace('SIZE', String(size));
      // The widest a centred line may be with 15 px left at the nearer edge: x = 640 gives 2 x 384
      // - 30 = 738. The canvas squeezes longer text to fit.
      const room = 2 * Math.min(x, W - x) - 30;
      if (outline) {
        // The stroke goes first, as the fill then hides its inner half: at size 150 it is 24 px
        // wide, of which 12 stay outside the letters.
        ctx.lineWidth = 0.16 * size;
        ctx.strokeStyle = outline;
        ctx.strokeText(text, x, y, room);
      }
      ctx.fillStyle = colour;
      ctx.fillText(text, x, y, room);
    }
    ctx.fillStyle = 'rgba(255,255,255,.9)';
    ctx.fillRect(0, 0, W, 8);
    ctx.fillRect(0, H - 8, W, 8);
  });
  made[nr].anisotropy = 8;
  return made[nr];
}
