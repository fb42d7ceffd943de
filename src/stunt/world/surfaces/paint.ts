/** The pictures on the road: lines, edges, pads and zones, painted while a track is built. */
import * as THREE from 'three';
import { canvasTex, type Painter } from '../../../core/shapes/canvas';
import { fitText } from '../../../core/shapes/lettering';

export const ACCENT = '#ff6a1a';

type Repeat = readonly [across: number, along: number];

/** A painted texture that repeats in both directions. */
export function tex(w: number, h: number, draw: Painter, repeat?: Repeat): THREE.CanvasTexture {
  const t = canvasTex(w, h, draw);
  t.anisotropy = 8;
  t.wrapS = t.wrapT = THREE.RepeatWrapping;
  if (repeat) t.repeat.set(...repeat);
  return t;
}

/** Draws a shape from its corners. */
function polygon(ctx: CanvasRenderingContext2D, corners: readonly (readonly number[])[]): void {
  ctx.beginPath();
  for (const [x, y] of corners) ctx.lineTo(x, y);
  ctx.fill();
}

const bar = (
  ctx: CanvasRenderingContext2D,
  colour: string,
  x: number,
  y: number,
  w: number,
  h: number,
) => {
  ctx.fillStyle = colour;
  ctx.fillRect(x, y, w, h);
};

/** Edge lines over the whole length and a dash over half of it. */
function lines(
  ctx: CanvasRenderingContext2D,
  w: number,
  h: number,
  edge: string,
  dash: string,
): void {
  bar(ctx, edge, 0.035 * w, 0, 0.018 * w, h);
  bar(ctx, edge, 0.947 * w, 0, 0.018 * w, h);
  bar(ctx, dash, 0.492 * w, 0, 0.016 * w, h / 2);
}

/** Plain asphalt with its lines, for devices that are spared the photographed one. */
export const wegTex = (accent = ACCENT): THREE.CanvasTexture =>
  tex(512, 512, (ctx, w, h) => {
    const grain = ctx.createImageData(w, h);
    for (let k = 0; k < 4 * w * h; k += 4) {
      const d = 26 * Math.random() - 13;
      grain.data.set([0x3c + d, 0x3d + d, 0x42 + d, 255], k);
    }
    ctx.putImageData(grain, 0, 0);
    ctx.globalAlpha = 0.9;
    lines(ctx, w, h, '#ffffff', accent);
  });

/** Where the photographed asphalt has its lines: red for white, green for the accent colour. */
export function lijnTex(): THREE.CanvasTexture {
  const t = tex(512, 64, (ctx, w, h) => {
    bar(ctx, '#000000', 0, 0, w, h);
    lines(ctx, w, h, '#eb0000', '#00ff00');
  });
  t.colorSpace = THREE.NoColorSpace;
  return t;
}

export const randTex: Painter = (ctx, w, h) => {
  bar(ctx, '#e8e8ea', 0, 0, w, h);
  bar(ctx, '#d61f1f', 0, 0, w, h / 2);
};

/** Chevrons that point forward. */
export const boostTex = (): THREE.CanvasTexture =>
  tex(128, 256, (ctx, w, h) => {
    const blue = ctx.createLinearGradient(0, 0, 0, h);
    blue.addColorStop(0, '#00e5ff');
    blue.addColorStop(1, '#0066ff');
    ctx.fillStyle = blue;
    ctx.fillRect(0, 0, w, h);
    ctx.fillStyle = '#ffffff';
    for (let k = 0; k < 3; k++) {
      const y = h * (0.15 + 0.28 * k);
      polygon(ctx, [
        [0.2 * w, y + 40],
        [0.5 * w, y],
        [0.8 * w, y + 40],
        [0.8 * w, y + 62],
        [0.5 * w, y + 22],
        [0.2 * w, y + 62],
      ]);
    }
  });

/** Steel plates of a half-pipe: so many across, in two rows, lightest in the middle. */
const PLATES = { across: 8, dark: [0x5a, 0x62, 0x70], light: [0x8e, 0x98, 0xa8] };

/** The hollow road of a half-pipe, from wall top to wall top. */
export const pijpTex =
  (accent = ACCENT): Painter =>
  (ctx, w, h) => {
    const { across, dark, light } = PLATES;
    const wide = w / across;
    for (let k = 0; k < 2 * across; k++) {
      const [i, row] = [k % across, Math.floor(k / across)];
      const middle = 1 - Math.abs((2 * (i + 0.5)) / across - 1);
      // By the plates one sees how fast it goes.
      const shade = (i + row) % 2 ? 0.93 : 1.05;
      const rgb = dark.map((c, n) => Math.round((c + (light[n] - c) * middle) * shade));
      const [x, y] = [i * wide, (row * h) / 2];
      bar(ctx, `rgb(${rgb.join()})`, x, y, wide + 1, h / 2 + 1);
      bar(ctx, 'rgba(0,0,0,0.4)', x, y, wide, 2);
      bar(ctx, 'rgba(0,0,0,0.3)', x, y, 2, h / 2);
      ctx.fillStyle = 'rgba(0,0,0,0.35)';
      for (const rx of [0.12, 0.88])
        for (const ry of [0.08, 0.92]) ctx.fillRect(x + rx * wide - 2, y + (ry * h) / 2 - 2, 4, 4);
    }
    bar(ctx, accent, 0, 0, 0.06 * w, h);
    bar(ctx, accent, 0.94 * w, 0, 0.06 * w, h);
    bar(ctx, accent, 0.49 * w, 0, 0.02 * w, h / 2);
    bar(ctx, 'rgba(255,255,255,0.9)', 0.06 * w, 0, 0.01 * w, h);
    bar(ctx, 'rgba(255,255,255,0.9)', 0.93 * w, 0, 0.01 * w, h);
  };

export const ijsTex = (): THREE.CanvasTexture =>
  tex(256, 256, (ctx, w, h) => {
    bar(ctx, '#bfe6ff', 0, 0, w, h);
    for (let k = 0; k < 40; k++) {
      ctx.strokeStyle = `rgba(255,255,255,${0.3 + 0.5 * Math.random()})`;
      ctx.lineWidth = 1 + 2 * Math.random();
      const x = Math.random() * w;
      const y = Math.random() * h;
      ctx.beginPath();
      ctx.moveTo(x, y);
      ctx.lineTo(x + 120 * (Math.random() - 0.5), y + 120 * (Math.random() - 0.5));
      ctx.stroke();
    }
  });

/** Surfaces that a stretch of road can have: their colours, and those of their sign. */
export const SURFACES: Readonly<
  Record<string, { base: string; light: string; dark: string; sign: string; text: string }>
> = {
  gras: { base: '#3f7a2c', light: '#5c9a3c', dark: '#2f5f22', sign: '#166534', text: 'GRAS' },
  dirt: { base: '#7a5232', light: '#9a6a40', dark: '#5a3a22', sign: '#78350f', text: 'DIRT' },
  water: { base: '#2a6f9a', light: '#4da3cf', dark: '#1f557a', sign: '#0c4a6e', text: 'WATER' },
  plastic: { base: '#f472b6', light: '#f9a8d4', dark: '#ec4899', sign: '#be185d', text: 'PLASTIC' },
};

/** Round studs in rows, lit from one side. */
function studs(ctx: CanvasRenderingContext2D, w: number, h: number, light: string, dark: string) {
  const step = w / 8;
  for (let x = step / 2; x < w; x += step)
    for (let y = step / 2; y < h; y += step)
      for (const [colour, off, radius] of [
        [dark, 2, 0.34],
        [light, -1, 0.32],
      ] as const) {
        ctx.fillStyle = colour;
        ctx.beginPath();
        ctx.arc(x + off, y + off, radius * step, 0, 2 * Math.PI);
        ctx.fill();
      }
}

/** A soft lump of earth, or a glint on water: so many times as wide as high, and whole across the picture's edges. */
function clod(
  ctx: CanvasRenderingContext2D,
  colour: string,
  x: number,
  y: number,
  size: number,
  flat: number,
): void {
  const { width: w, height: h } = ctx.canvas;
  ctx.fillStyle = colour;
  const turn = flat > 2 ? 0 : 3 * Math.random();
  for (const [alpha, share] of [
    [0.28, 1],
    [0.3, 0.6],
  ]) {
    ctx.globalAlpha = alpha;
    for (const px of x < w - 2 * size ? [x] : [x, x - w])
      for (const py of y < h - 2 * size ? [y] : [y, y - h]) {
        ctx.beginPath();
        ctx.ellipse(px, py, 0.6 * flat * size * share, 0.6 * size * share, turn, 0, 2 * Math.PI);
        ctx.fill();
      }
  }
  ctx.globalAlpha = 1;
}

/** A track that wheels have left along the road: its sides are soft, and it wavers a little. */
function rut(ctx: CanvasRenderingContext2D, x: number, h: number): void {
  ctx.strokeStyle = 'rgba(40,24,12,0.14)';
  for (const wide of [13, 8, 4]) {
    ctx.lineWidth = wide;
    ctx.beginPath();
    for (let y = 0; y <= h; y += 16) ctx.lineTo(x + 3 * Math.sin((2 * Math.PI * y) / h + x), y);
    ctx.stroke();
  }
}

export const vakTex = (kind: string): THREE.CanvasTexture =>
  tex(256, 256, (ctx, w, h) => {
    const { base, light, dark } = SURFACES[kind];
    bar(ctx, base, 0, 0, w, h);
    if (kind === 'plastic') {
      studs(ctx, w, h, light, dark);
      return;
    }
    for (let k = 0; k < 900; k++) {
      const colour = Math.random() < 0.5 ? light : dark;
      const [x, y] = [Math.random() * w, Math.random() * h];
      if (kind === 'gras') bar(ctx, colour, x, y, 2, 5 + 5 * Math.random());
      else clod(ctx, colour, x, y, 3 + 4 * Math.random(), kind === 'water' ? 3 : 1.4);
    }
    if (kind === 'dirt') for (let k = 0; k < 6; k++) rut(ctx, w * (0.18 + 0.13 * k), h);
    if (kind !== 'water') return;
    ctx.strokeStyle = 'rgba(255,255,255,0.35)';
    for (let k = 0; k < 30; k++) {
      ctx.lineWidth = 1 + 2 * Math.random();
      const y = Math.random() * h;
      ctx.beginPath();
      ctx.moveTo(0, y);
      ctx.bezierCurveTo(0.3 * w, y - 8, 0.6 * w, y + 8, w, y);
      ctx.stroke();
    }
  });

export const vakBordTex = (kind: string): THREE.CanvasTexture =>
  tex(512, 128, (ctx, w, h) => {
    const { sign, text } = SURFACES[kind];
    bar(ctx, sign, 0, 0, w, h);
    ctx.fillStyle = '#ffffff';
    fitText(ctx, text, 72, 0.9 * w);
    ctx.fillText(text, w / 2, h / 2 + 4);
  });

/** Zones that do something to a truck. */
export const EF: Readonly<Record<string, { colour: string; label: string }>> = {
  motoruit: { colour: '#e11d48', label: 'MOTOR UIT' },
  geenstuur: { colour: '#7c3aed', label: 'GEEN STUUR' },
  slowmo: { colour: '#eab308', label: 'SLOWMO' },
  reactor: { colour: '#f97316', label: 'REACTOR' },
  reset: { colour: '#16a34a', label: 'RESET' },
  magneet: { colour: '#0284c7', label: 'MAGNEET' },
  lanceer: { colour: '#facc15', label: 'LANCEER' },
};

export function effectTex(kind: string): THREE.CanvasTexture {
  const t = tex(512, 256, (ctx, w, h) => {
    const { colour, label } = EF[kind];
    bar(ctx, colour, 0, 0, w, h);
    ctx.fillStyle = 'rgba(0,0,0,0.25)';
    for (let k = 0; k < 8; k++) {
      const x = 64 * k;
      polygon(ctx, [
        [x, 0],
        [x + 32, 0],
        [x, h],
        [x - 32, h],
      ]);
    }
    ctx.fillStyle = '#ffffff';
    fitText(ctx, label, 78, 0.92 * w);
    // The top of the picture lies where the zone begins, nearest to who arrives.
    ctx.translate(w / 2, h / 2);
    ctx.scale(1, -1);
    ctx.fillText(label, 0, 0);
  });
  t.wrapS = THREE.ClampToEdgeWrapping;
  return t;
}
