/** The painted pictures of the items: box, boost pad, oil and scorch. */

import { rng } from '../../core/base/noise';
import type { Painter } from '../../core/shapes/canvas';

type Canvas2D = CanvasRenderingContext2D;

function gradient(
  ctx: Canvas2D,
  x: number,
  y: number,
  colours: readonly (readonly [number, string])[],
): CanvasGradient {
  const g = ctx.createLinearGradient(0, 0, x, y);
  for (const [place, colour] of colours) g.addColorStop(place, colour);
  return g;
}

/** A white question mark on all the colours of a fair. */
export const boxPicture: Painter = (ctx, n) => {
  ctx.fillStyle = gradient(ctx, n, n, [
    [0, '#ff4fd8'],
    [0.33, '#ffb01f'],
    [0.66, '#14c8f0'],
    [1, '#7c5cff'],
  ]);
  ctx.fillRect(0, 0, n, n);
  ctx.lineWidth = 9;
  ctx.strokeStyle = 'rgba(255,255,255,0.95)';
  ctx.strokeRect(7, 7, n - 14, n - 14);
  ctx.font = '900 92px "Plus Jakarta Sans", Arial, sans-serif';
  ctx.textAlign = 'center';
  ctx.textBaseline = 'middle';
  ctx.shadowColor = 'rgba(0,0,0,0.55)';
  ctx.shadowBlur = 10;
  ctx.fillStyle = '#fff';
  ctx.fillText('?', n / 2, n / 2 + 5);
};

/** Chevrons that point to the top of the picture. */
export const padPicture: Painter = (ctx, w, h) => {
  ctx.fillStyle = gradient(ctx, 0, h, [
    [0, '#0b5fd6'],
    [0.5, '#0a3fa0'],
    [1, '#0b5fd6'],
  ]);
  ctx.fillRect(0, 0, w, h);
  ctx.fillStyle = '#ffe14d';
  for (const x of [0, w - 7]) ctx.fillRect(x, 0, 7, h);
  ctx.lineWidth = 20;
  ctx.lineJoin = 'miter';
  for (let k = -1; k < 4; k++) {
    const y = (k + 0.5) * (h / 3);
    ctx.beginPath();
    ctx.moveTo(22, y + 38);
    ctx.lineTo(w / 2, y);
    ctx.lineTo(w - 22, y + 38);
    ctx.strokeStyle = '#8fe6ff';
    ctx.stroke();
  }
};

/** A closed outline that isn't quite round. */
function blob(ctx: Canvas2D, cx: number, cy: number, R: number, k: number): void {
  ctx.beginPath();
  for (let i = 0; i <= 64; i++) {
    const a = (2 * Math.PI * i) / 64;
    const wave =
      0.16 * Math.sin(3 * a + k) +
      0.09 * Math.sin(5 * a + 2.1 * k) +
      0.05 * Math.sin(9 * a + 3.7 * k);
    ctx.lineTo(cx + R * (1 + wave) * Math.cos(a), cy + R * (1 + wave) * Math.sin(a));
  }
  ctx.closePath();
}

const SHEEN = [
  'rgba(255,60,200,0.3)',
  'rgba(60,140,255,0.3)',
  'rgba(60,255,170,0.27)',
  'rgba(255,220,60,0.27)',
  'rgba(170,80,255,0.27)',
];

/** Out of the picture (pixels). */
const ASIDE = 2000;

/** A black puddle with spatters around it and a rainbow on it. */
export const oilPicture: Painter = (ctx, n) => {
  ctx.save();
  // Only the shadows of these shapes fall on the picture: every browser gives them soft edges.
  ctx.translate(-ASIDE, 0);
  ctx.shadowOffsetX = ASIDE;
  ctx.shadowBlur = 3.2;
  ctx.shadowColor = 'rgba(12,9,14,0.95)';
  blob(ctx, n / 2, n / 2, 0.33 * n, 1.7);
  ctx.fill();
  for (let k = 0; k < 9; k++) {
    const a = 2.4 * k + 0.3;
    const far = n * (0.38 + 0.035 * (k % 3));
    blob(ctx, n / 2 + far * Math.cos(a), n / 2 + far * Math.sin(a), 4 + 3 * (k % 4), k);
    ctx.fill();
  }
  ctx.globalCompositeOperation = 'source-atop';
  ctx.shadowBlur = 12;
  for (let b = 0; b < 7; b++) {
    ctx.beginPath();
    ctx.ellipse(
      0.47 * n + 3 * b,
      0.46 * n + 2 * b,
      n * (0.08 + 0.035 * b),
      n * (0.06 + 0.028 * b),
      0.5 + 0.2 * b,
      0,
      1.6 * Math.PI,
    );
    ctx.lineWidth = 7 + b;
    ctx.shadowColor = SHEEN[b % SHEEN.length];
    ctx.stroke();
  }
  ctx.restore();
  const shine = ctx.createRadialGradient(0.4 * n, 0.38 * n, 2, 0.4 * n, 0.38 * n, 0.16 * n);
  shine.addColorStop(0, 'rgba(255,255,255,0.28)');
  shine.addColorStop(1, 'rgba(255,255,255,0)');
  ctx.fillStyle = shine;
  ctx.fillRect(0, 0, n, n);
};

/** What an explosion leaves on the road. */
export const scorchPicture: Painter = (ctx) => {
  const r = rng(5);
  for (let k = 0; k < 26; k++) {
    const x = 64 + 50 * (r() - 0.5);
    const y = 64 + 50 * (r() - 0.5);
    const R = 14 + 24 * r();
    const g = ctx.createRadialGradient(x, y, 0, x, y, R);
    g.addColorStop(0, 'rgba(10,8,6,0.2)');
    g.addColorStop(1, 'rgba(10,8,6,0)');
    ctx.fillStyle = g;
    ctx.fillRect(0, 0, 128, 128);
  }
};
