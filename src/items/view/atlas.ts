/** The pictures of all particles, side by side in one texture. */
import type * as THREE from 'three';
import { rng } from '../../core/base/noise';
import { canvasTex, type Painter } from '../../core/shapes/canvas';

const SIZE = 128;
/** Pictures in a row, and rows. */
export const GRID = { across: 4, down: 2 };

type Canvas2D = CanvasRenderingContext2D;
type Stop = readonly [place: number, alpha: number];

function radial(
  ctx: Canvas2D,
  x: number,
  y: number,
  r: number,
  stops: readonly Stop[],
  grey = 255,
) {
  const g = ctx.createRadialGradient(x, y, 0, x, y, r);
  for (const [place, alpha] of stops)
    g.addColorStop(place, `rgba(${grey},${grey},${grey},${alpha})`);
  ctx.fillStyle = g;
  ctx.fillRect(x - r, y - r, 2 * r, 2 * r);
}

const glow = (ctx: Canvas2D): void =>
  radial(ctx, 64, 64, 62, [
    [0, 1],
    [0.35, 0.55],
    [1, 0],
  ]);

function star(ctx: Canvas2D): void {
  ctx.beginPath();
  for (let k = 0; k < 10; k++) {
    const a = (k * Math.PI) / 5 - Math.PI / 2;
    const r = k % 2 ? 19 : 60;
    ctx.lineTo(64 + r * Math.cos(a), 64 + r * Math.sin(a));
  }
  ctx.clip();
  radial(ctx, 64, 64, 60, [
    [0, 1],
    [0.45, 0.85],
    [1, 0.1],
  ]);
}

/** A streak that flies to the right: thin and clear behind, bright in front. */
function spark(ctx: Canvas2D): void {
  const g = ctx.createLinearGradient(4, 0, 124, 0);
  g.addColorStop(0, 'rgba(255,255,255,0)');
  g.addColorStop(0.7, '#fff');
  g.addColorStop(1, 'rgba(255,255,255,0)');
  ctx.fillStyle = g;
  ctx.beginPath();
  ctx.ellipse(64, 64, 60, 24, 0, 0, 7);
  ctx.fill();
}

/** Soft billows, lit from above. */
const smoke =
  (seed: number) =>
  (ctx: Canvas2D): void => {
    const r = rng(seed);
    for (let i = 0; i < 46; i++) {
      const a = 2 * Math.PI * r();
      const far = 34 * Math.sqrt(r());
      const x = 64 + far * Math.cos(a);
      const y = 64 + far * Math.sin(a);
      const light = Math.round(185 + 65 * Math.min(1, Math.max(0, (98 - y) / 68)) + 5 * r());
      radial(
        ctx,
        x,
        y,
        13 + 15 * r(),
        [
          [0, 0.34],
          [0.55, 0.2],
          [1, 0],
        ],
        light,
      );
    }
  };

function question(ctx: Canvas2D): void {
  ctx.font = '900 100px "Plus Jakarta Sans", Arial, sans-serif';
  ctx.textAlign = 'center';
  ctx.textBaseline = 'middle';
  ctx.fillStyle = '#fff';
  for (const [colour, blur] of [
    ['#ff4fd8', 18],
    ['#3bf0ff', 10],
  ] as const) {
    ctx.shadowColor = colour;
    ctx.shadowBlur = blur;
    ctx.fillText('?', 64, 70);
  }
}

/** A drop of something dark and thick. */
function blot(ctx: Canvas2D): void {
  radial(ctx, 64, 64, 56, [
    [0, 1],
    [0.72, 1],
    [0.92, 0],
  ]);
}

const PICTURES = {
  gloed: glow,
  ster: star,
  vonk: spark,
  vraag: question,
  rook: smoke(3),
  rook2: smoke(11),
  rook3: smoke(29),
  klodder: blot,
} satisfies Record<string, (ctx: Canvas2D) => void>;

export type Picture = keyof typeof PICTURES;

const NAMES = Object.keys(PICTURES) as Picture[];

/** Place of a picture in the texture, counted from the top left. */
export const pictureNr = (name: Picture): number => NAMES.indexOf(name);

const draw: Painter = (ctx) => {
  NAMES.forEach((name, nr) => {
    ctx.save();
    ctx.translate((nr % GRID.across) * SIZE, Math.floor(nr / GRID.across) * SIZE);
    ctx.beginPath();
    ctx.rect(0, 0, SIZE, SIZE);
    ctx.clip();
    PICTURES[name](ctx);
    ctx.restore();
  });
};

let atlas: THREE.Texture | undefined;
export function particleAtlas(): THREE.Texture {
  atlas ??= canvasTex(GRID.across * SIZE, GRID.down * SIZE, draw);
  return atlas;
}
