/** The pictures of the items, drawn by code so that they look the same on every device. */
import { chain } from '../../core/base/chain';
import { addRoundRect } from '../../core/shapes/canvas';
import type { ItemId } from '../../race/model/types';

type Canvas2D = CanvasRenderingContext2D;
type Stops = readonly (string | readonly [place: number, colour: string])[];

/** Side of a picture (px). */
const SIZE = 128;
/** Around every picture, so that it stands out from any road. */
const OUTLINE = '#1a0a1e';

/**
 * Bare colours are spread evenly by their index, so three of them land at 0, 0.5 and 1, while a
 * pair brings its own place. Math.max keeps a single colour from dividing 0 by 0 and puts it at 0.
 */
function stops(g: CanvasGradient, colours: Stops): CanvasGradient {
  colours.forEach((c, k) => {
    if (typeof c === 'string') g.addColorStop(k / Math.max(1, colours.length - 1), c);
    else g.addColorStop(c[0], c[1]);
  });
  return g;
}
/**
 * The points count in the transform in force when the shape is painted, so a drawing that has
 * moved or turned the canvas gives them in the shape's own coordinates.
 */
const sheen = (
  ctx: Canvas2D,
  x0: number,
  y0: number,
  x1: number,
  y1: number,
  ...colours: string[]
): CanvasGradient => stops(ctx.createLinearGradient(x0, y0, x1, y1), colours);

/**
 * The light starts up and to the left of the middle: for x and y 64 and r 56 that is at (44.4,
 * 41.6). This point lies inside the outer circle, so the colours run out to the rim on every side.
 */
const ball = (
  ctx: Canvas2D,
  x: number,
  y: number,
  r: number,
  ...colours: (string | readonly [number, string])[]
): CanvasGradient =>
  stops(ctx.createRadialGradient(x - 0.35 * r, y - 0.4 * r, 0, x, y, r), colours);

type Fill = string | CanvasGradient;

/** Fills a shape, with the outline around it unless told otherwise. */
function paint(ctx: Canvas2D, fill: Fill, edge = 6, colour = OUTLINE): void {
  // The stroke comes first and the fill covers its inner half, so an edge of 6 shows as 3 outside
  // the shape. The path stays current afterwards, and several drawings use it for ctx.clip() or a
  // second stroke.
  if (edge > 0) {
    ctx.lineWidth = edge;
    ctx.strokeStyle = colour;
    ctx.stroke();
  }
  ctx.fillStyle = fill;
  ctx.fill();
}

/**
 * Like polygon and box, this only lays the path. The beginPath drops the former shape, which would
 * otherwise be painted once more.
 */
function circle(ctx: Canvas2D, x: number, y: number, r: number): void {
  ctx.beginPath();
  ctx.arc(x, y, r, 0, 2 * Math.PI);
}

function polygon(ctx: Canvas2D, points: readonly (readonly [number, number])[]): void {
  ctx.beginPath();
  // On an empty path the first lineTo merely sets the starting point, so no moveTo is needed.
  for (const [x, y] of points) ctx.lineTo(x, y);
  ctx.closePath();
}

function box(ctx: Canvas2D, x: number, y: number, w: number, h: number, r: number): void {
  ctx.beginPath();
  addRoundRect(ctx, x, y, w, h, r);
}

/** A wheel in a crown of steel. */
function spikes(ctx: Canvas2D): void {
  // Ten spikes, 36 degrees apart, each drawn pointing up from the middle and turned into place.
  // Their feet lie about 30 from the middle, where the tyre of radius 34 covers them afterwards.
  for (let k = 0; k < 10; k++) {
    ctx.save();
    ctx.translate(64, 64);
    ctx.rotate((k * Math.PI) / 5);
    polygon(ctx, [
      [-10, -30],
      [0, -61],
      [10, -30],
    ]);
    paint(ctx, sheen(ctx, 0, -61, 0, -30, '#ffffff', '#64748b'), 5);
    ctx.restore();
  }
  circle(ctx, 64, 64, 34);
  paint(ctx, '#111827', 5);
  circle(ctx, 64, 64, 21);
  paint(ctx, sheen(ctx, 48, 46, 80, 84, '#e5e7eb', '#6b7280'), 0);
  circle(ctx, 64, 64, 10);
  paint(ctx, '#f97316', 4);
}

/**
 * The two body colours run across the hull from left to right; loud is for the fins, the nose and
 * the belt.
 */
interface RocketPaint {
  body: readonly [string, string];
  loud: string;
  scale: number;
  window: string;
}

/** A rocket that flies to the upper left, with its flame behind it. */
function rocket(ctx: Canvas2D, { body, loud, scale, window }: RocketPaint): void {
  ctx.save();
  ctx.translate(64, 64);
  // The rocket is drawn upright around the origin and then turned 45 degrees to the left. The
  // scale shrinks the outlines as well: at 0.6 an edge of 6 becomes 3.6.
  ctx.rotate(-Math.PI / 4);
  ctx.scale(scale, scale);
  ctx.beginPath();
  ctx.moveTo(-15, 30);
  ctx.quadraticCurveTo(-20, 52, 0, 76);
  ctx.quadraticCurveTo(20, 52, 15, 30);
  ctx.closePath();
  // The flame begins at 30 and the hull ends at 34, so the hull, painted later, hides the seam.
  paint(ctx, sheen(ctx, 0, 28, 0, 76, '#fff7c2', '#ffb020', '#f4511e'), 5);
  // The sign s mirrors one fin to the other side; the hull then covers the roots of both.
  for (const s of [-1, 1]) {
    polygon(ctx, [
      [14 * s, 2],
      [36 * s, 30],
      [34 * s, 42],
      [12 * s, 30],
    ]);
    paint(ctx, loud);
  }
  ctx.beginPath();
  ctx.moveTo(0, -62);
  ctx.bezierCurveTo(26, -40, 22, 0, 17, 34);
  ctx.lineTo(-17, 34);
  ctx.bezierCurveTo(-22, 0, -26, -40, 0, -62);
  ctx.closePath();
  paint(ctx, sheen(ctx, -20, 0, 20, 0, ...body));
  // The hull is still the current path, so it clips the two plain rectangles to its curve. The
  // inner restore lifts the clip, the last one the turn and the scale.
  ctx.save();
  ctx.clip();
  ctx.fillStyle = loud;
  ctx.fillRect(-30, -64, 60, 32);
  ctx.fillRect(-30, 22, 60, 14);
  ctx.restore();
  circle(ctx, 0, -10, 9);
  paint(ctx, window, 5, '#1e293b');
  ctx.restore();
}

const WHITE_ROCKET: RocketPaint = {
  body: ['#ffffff', '#cbd5e1'],
  loud: '#dc2626',
  scale: 0.86,
  window: '#38bdf8',
};
const BLUE_ROCKET: RocketPaint = {
  body: ['#93c5fd', '#1d4ed8'],
  loud: '#1e40af',
  scale: 0.6,
  window: '#dbeafe',
};

/** A target with a blue rocket on its way to number one. */
function leader(ctx: Canvas2D): void {
  // From large to small, as each disc covers the middle of the one before. Only the outermost gets
  // an outline.
  for (const [r, colour] of [
    [58, '#ef4444'],
    [45, '#ffffff'],
    [32, '#ef4444'],
  ] as const) {
    circle(ctx, 64, 64, r);
    paint(ctx, colour, r === 58 ? 6 : 0);
  }
  rocket(ctx, BLUE_ROCKET);
  // The rocket has restored the canvas, so the badge is placed in plain picture coordinates, and
  // upright.
  circle(ctx, 99, 99, 22);
  paint(ctx, '#fde047', 6);
  ctx.font = '900 34px "Plus Jakarta Sans", Arial, sans-serif';
  ctx.textAlign = 'center';
  ctx.textBaseline = 'middle';
  ctx.fillStyle = '#3b1a00';
  ctx.fillText('1', 98, 101);
}

/** A black drop with a rainbow on it. */
function oil(ctx: Canvas2D): void {
  ctx.beginPath();
  ctx.moveTo(64, 6);
  ctx.bezierCurveTo(76, 36, 106, 56, 106, 82);
  // From angle 0 to Math.PI the arc runs through the bottom, from (106, 82) to (22, 82), where the
  // left flank takes over.
  ctx.arc(64, 82, 42, 0, Math.PI);
  ctx.bezierCurveTo(22, 56, 52, 36, 64, 6);
  ctx.closePath();
  paint(ctx, ball(ctx, 64, 76, 52, '#5b6472', '#111827', '#000000'), 7, '#e8edf5');
  ctx.save();
  ctx.clip();
  ctx.lineWidth = 5;
  ['#f472b6', '#facc15', '#34d399', '#60a5fa', '#a78bfa'].forEach((colour, k) => {
    ctx.beginPath();
    ctx.arc(64, 78, 35 - 5 * k, 0.15 * Math.PI, 0.85 * Math.PI);
    ctx.strokeStyle = colour;
    ctx.stroke();
  });
  ctx.restore();
  ctx.beginPath();
  // An end angle of 7 is more than a full turn of about 6.28, so the ellipse closes.
  ctx.ellipse(46, 66, 6, 13, 0.5, 0, 7);
  paint(ctx, 'rgba(255,255,255,0.9)', 0);
}

/** Steel spikes on a strip of warning yellow. */
function spikeMat(ctx: Canvas2D): void {
  // The spikes stand 18 apart from x = 19 to 109, by turns tall and short. Their feet at 88 vanish
  // behind the strip, which begins at 84 and is painted after them.
  for (let k = 0; k < 6; k++) {
    const x = 19 + 18 * k;
    polygon(ctx, [
      [x - 10, 88],
      [x, k % 2 ? 38 : 18],
      [x + 10, 88],
    ]);
    paint(ctx, sheen(ctx, x - 8, 0, x + 10, 0, '#ffffff', '#64748b'), 6);
  }
  box(ctx, 6, 84, 116, 28, 7);
  paint(ctx, '#facc15');
  ctx.save();
  ctx.clip();
  ctx.fillStyle = '#111111';
  // Stripes of 12 at every 24 leave yellow and black equally wide. They begin and end outside the
  // strip, so that its slanted ends are filled too; the clip cuts them to the rounded corners.
  for (let x = -10; x < 130; x += 24) {
    polygon(ctx, [
      [x, 112],
      [x + 12, 112],
      [x + 26, 84],
      [x + 14, 84],
    ]);
    ctx.fill();
  }
  ctx.restore();
}

function smoke(ctx: Canvas2D): void {
  const puffs = [
    [36, 78, 26, '#94a3b8'],
    [92, 80, 25, '#94a3b8'],
    [46, 48, 25, '#cbd5e1'],
    [84, 50, 24, '#b6c2d1'],
    [64, 74, 30, '#dbe3ec'],
  ] as const;
  // All dark discs come before the first puff. Outlining each puff by itself would draw lines
  // through the cloud; this way only its outer rim is dark.
  for (const [x, y, r] of puffs) {
    circle(ctx, x, y, r + 3);
    paint(ctx, OUTLINE, 0);
  }
  for (const [x, y, r, colour] of puffs) {
    circle(ctx, x, y, r);
    // The colour is given twice, so it is reached halfway and the outer half of the puff stays
    // even.
    paint(ctx, ball(ctx, x, y, r, '#ffffff', colour, colour), 0);
  }
}

/** A glassy bubble of honeycomb. */
function shield(ctx: Canvas2D): void {
  circle(ctx, 64, 64, 54);
  paint(
    ctx,
    ball(ctx, 64, 64, 56, [0, '#f0feff'], [0.3, '#67e8f9'], [0.75, '#06b6d4'], [1, '#0e7490']),
    7,
  );
  ctx.save();
  ctx.clip();
  ctx.lineWidth = 4;
  ctx.strokeStyle = 'rgba(255,255,255,0.75)';
  // Odd rows shift by half a cell; row % 2 gives -1 for negative odd rows, which counts as true as
  // well. Cells of radius 18 are about 31 wide, which matches the steps of 31 and 27, so
  // neighbours share their sides.
  for (let row = -3; row <= 3; row++)
    for (let k = -3; k <= 3; k++) {
      const x = 64 + 31 * (k + (row % 2 ? 0.5 : 0));
      const y = 64 + 27 * row;
      ctx.beginPath();
      // Seven points for six corners: the last falls on the first and closes the cell.
      for (let c = 0; c <= 6; c++) {
        const a = (c * Math.PI) / 3 + Math.PI / 6;
        ctx.lineTo(x + 18 * Math.cos(a), y + 18 * Math.sin(a));
      }
      ctx.stroke();
    }
  ctx.restore();
  // The rim comes after the restore, or the clip would cut off its outer part. It also covers the
  // ends of the honeycomb lines.
  circle(ctx, 64, 64, 52);
  ctx.lineWidth = 5;
  ctx.strokeStyle = '#cffafe';
  ctx.stroke();
  ctx.beginPath();
  ctx.ellipse(42, 38, 9, 18, 0.75, 0, 7);
  paint(ctx, 'rgba(255,255,255,0.9)', 0);
}

/** A fat golden star that looks at you. */
function star(ctx: Canvas2D): void {
  ctx.beginPath();
  // Corners lie by turns 56 and 30 from the middle; the first, at -90 degrees, is the upper point
  // at (64, 12).
  for (let k = 0; k < 10; k++) {
    const a = (k * Math.PI) / 5 - Math.PI / 2;
    const r = k % 2 ? 30 : 56;
    ctx.lineTo(64 + r * Math.cos(a), 68 + r * Math.sin(a));
  }
  ctx.closePath();
  // Two strokes on one path: the dark one reaches 9 outwards and the golden one 4, which leaves a
  // dark rim of 5. The round joins set in drawItemIcon make the points fat.
  ctx.lineWidth = 18;
  ctx.strokeStyle = OUTLINE;
  ctx.stroke();
  ctx.lineWidth = 8;
  // Stroke and fill share one gradient, so no seam shows between them.
  const gold = sheen(ctx, 0, 14, 0, 118, '#fff7ae', '#facc15', '#f08c00');
  ctx.strokeStyle = gold;
  ctx.stroke();
  paint(ctx, gold, 0);
  for (const x of [53, 75]) {
    ctx.beginPath();
    ctx.ellipse(x, 66, 5.5, 12, 0, 0, 7);
    paint(ctx, '#1f2937', 0);
    circle(ctx, x + 1, 60, 2.6);
    paint(ctx, '#ffffff', 0);
  }
}

/** A blue bottle of gas that can't wait. */
function nitro(ctx: Canvas2D): void {
  ctx.save();
  ctx.translate(64, 61);
  ctx.rotate(0.35);
  ctx.scale(0.92, 0.92);
  // Flame and valve come before the bottle, which covers the ends that reach into it.
  ctx.beginPath();
  ctx.moveTo(-13, 40);
  ctx.quadraticCurveTo(-18, 54, 0, 70);
  ctx.quadraticCurveTo(18, 54, 13, 40);
  ctx.closePath();
  paint(ctx, sheen(ctx, 0, 38, 0, 70, '#ffffff', '#60a5fa', '#2563eb'), 5);
  box(ctx, -9, -56, 18, 16, 4);
  paint(ctx, '#9ca3af');
  box(ctx, -18, -60, 36, 8, 4);
  paint(ctx, '#d1d5db', 5);
  box(ctx, -25, -44, 50, 86, 17);
  paint(ctx, sheen(ctx, -25, 0, 25, 0, '#bfdbfe', '#3b82f6', '#1d4ed8'), 7);
  ctx.fillStyle = '#f97316';
  // The band needs no clip: the bottle's corners of 17 end above and below it, and there its sides
  // are straight.
  ctx.fillRect(-25, -14, 50, 29);
  ctx.font = '900 21px "Plus Jakarta Sans", Arial, sans-serif';
  ctx.textAlign = 'center';
  ctx.textBaseline = 'middle';
  ctx.fillStyle = '#ffffff';
  ctx.fillText('N₂O', 0, 2);
  ctx.fillStyle = 'rgba(255,255,255,0.65)';
  box(ctx, -18, -34, 7, 16, 3);
  ctx.fill();
  ctx.restore();
}

/** A car that outgrows its picture. */
function mega(ctx: Canvas2D): void {
  for (const x of [24, 104]) {
    polygon(ctx, [
      [x, 8],
      [x + 19, 30],
      [x + 8, 30],
      [x + 8, 46],
      [x - 8, 46],
      [x - 8, 30],
      [x - 19, 30],
    ]);
    paint(ctx, sheen(ctx, 0, 8, 0, 46, '#f5d0fe', '#c026d3'), 6);
  }
  ctx.beginPath();
  ctx.moveTo(6, 96);
  ctx.lineTo(9, 74);
  ctx.quadraticCurveTo(12, 66, 30, 64);
  ctx.lineTo(44, 42);
  ctx.quadraticCurveTo(47, 38, 54, 38);
  ctx.lineTo(78, 38);
  ctx.quadraticCurveTo(85, 38, 90, 44);
  ctx.lineTo(104, 64);
  ctx.quadraticCurveTo(122, 67, 122, 78);
  ctx.lineTo(122, 96);
  ctx.closePath();
  paint(ctx, sheen(ctx, 0, 38, 0, 98, '#e9d5ff', '#a855f7', '#7e22ce'), 7);
  polygon(ctx, [
    [42, 64],
    [53, 46],
    [64, 46],
    [64, 64],
  ]);
  paint(ctx, '#7dd3fc', 0);
  polygon(ctx, [
    [70, 64],
    [70, 46],
    [80, 46],
    [93, 64],
  ]);
  paint(ctx, '#7dd3fc', 0);
  // The wheels come last, over the lower edge of the body.
  for (const x of [35, 94]) {
    circle(ctx, x, 97, 19);
    paint(ctx, '#111827', 5);
    circle(ctx, x, 97, 9);
    paint(ctx, '#cbd5e1', 0);
  }
}

/** A red box with horns. */
function devilBox(ctx: Canvas2D): void {
  // This shift isn't undone, so all that follows on the canvas is shifted too. That works because
  // drawItemIcon gives every drawing a canvas of its own.
  ctx.translate(64, 70);
  for (const side of [-1, 1]) {
    ctx.beginPath();
    ctx.moveTo(18 * side, -28);
    ctx.quadraticCurveTo(40 * side, -46, 34 * side, -64);
    ctx.quadraticCurveTo(26 * side, -44, 4 * side, -28);
    ctx.closePath();
    paint(ctx, sheen(ctx, 0, -64, 0, -28, '#fecaca', '#ef4444', '#991b1b'), 7);
  }
  ctx.beginPath();
  addRoundRect(ctx, -40, -32, 80, 74, 12);
  paint(ctx, sheen(ctx, 0, -40, 0, 44, '#f87171', '#dc2626', '#7f1d1d'), 8);
  ctx.lineWidth = 3;
  ctx.strokeStyle = '#fecaca';
  // The box is still the current path, so this lays a thin light line over its edge, inside the
  // dark outline.
  ctx.stroke();
  ctx.font = '900 36px "Plus Jakarta Sans", Arial, sans-serif';
  ctx.textAlign = 'center';
  ctx.textBaseline = 'middle';
  ctx.lineWidth = 6;
  ctx.strokeStyle = OUTLINE;
  // The outline goes under the digits; stroked afterwards, it would eat into them.
  ctx.strokeText('868', 0, 7);
  ctx.fillStyle = '#fff';
  ctx.fillText('868', 0, 7);
}

/**
 * The Record type asks for a drawing for every ItemId, so a new item without one doesn't compile.
 * The rocket is wrapped because it needs its paint as well.
 */
const DRAWINGS: Readonly<Record<ItemId, (ctx: Canvas2D) => void>> = {
  stekels: spikes,
  raket: (ctx) => rocket(ctx, WHITE_ROCKET),
  koplopers: leader,
  olie: oil,
  spijker: spikeMat,
  rook: smoke,
  schild: shield,
  ster: star,
  nitro,
  mega,
  duivel: devilBox,
};

/** One picture on a transparent ground. */
export function drawItemIcon(draw: (ctx: Canvas2D) => void): HTMLCanvasElement {
  const canvas = document.createElement('canvas');
  // Setting the size resets the context, so it has to come before the round joins and caps.
  canvas.width = canvas.height = SIZE;
  const ctx = canvas.getContext('2d');
  // Without a 2D context the caller still gets a canvas, only an empty one.
  if (!ctx) return canvas;
  ctx.lineJoin = ctx.lineCap = 'round';
  draw(ctx);
  return canvas;
}

/** The picture of every item. */
const itIconen = chain(
  (): Record<string, HTMLCanvasElement> =>
    Object.fromEntries(Object.entries(DRAWINGS).map(([id, draw]) => [id, drawItemIcon(draw)])),
);

/**
 * The first request draws the whole set. Later ones get the same canvases, so drawing on one would
 * change it for everybody.
 */
let icons: Record<string, HTMLCanvasElement> | undefined;
export const itemIcon = (id: string): HTMLCanvasElement => (icons ??= itIconen())[id];
