/**
 * The painted parts of a track share one picture, side by side in columns, so that a piece of road
 * with all its walls is a single draw. Along the road every column repeats.
 */
import * as THREE from 'three';
import { canvasTex, type Painter } from '../../../core/shapes/canvas';
import { GRAINS, grafTex, reclTexMaak } from './graffiti';
import { pijpTex, randTex } from './paint';
import type { Cloth } from './skin';

/** px; the columns' own pictures run on so far beyond their edges, where far views mix the columns. */
const HEIGHT = 2048;
const SPARE = 8;

type ColumnName = 'plain' | 'edge' | 'wallR' | 'wallL' | 'sideR' | 'sideL' | 'adR' | 'adL' | 'pipe';

interface Column {
  name: ColumnName;
  /** px */
  width: number;
  paint: Painter;
  /** length of road that the picture covers (m), and how often it's painted in the column */
  metres: number;
  times: number;
}

export interface Sheet {
  map: THREE.Texture;
  cloth: Readonly<Record<ColumnName, Cloth>>;
  /** a spot of plain white */
  plain: number;
}

const white: Painter = (ctx, w, h) => {
  ctx.fillStyle = '#ffffff';
  ctx.fillRect(0, 0, w, h);
};

/** Carries the outermost pixels of every column on into the room beside it. */
function continueColumns(
  ctx: CanvasRenderingContext2D,
  columns: readonly Column[],
  left: readonly number[],
  size: number,
): void {
  const high = HEIGHT * size;
  const rims = columns.flatMap(({ width }, k) => {
    const [x, end] = [left[k] * size, (left[k] + width) * size];
    return [
      { from: x, to: x - SPARE * size },
      { from: end - 1, to: end },
    ];
  });
  // Collected first: a browser copies the whole picture each time that it's drawn onto itself.
  const { image } = canvasTex(rims.length, high, (own) => {
    for (const [k, { from }] of rims.entries())
      own.drawImage(ctx.canvas, from, 0, 1, high, k, 0, 1, high);
  });
  for (const [k, { to }] of rims.entries())
    ctx.drawImage(image, k, 0, 1, high, to, 0, SPARE * size, high);
}

/** `size` is a share of the full one, for devices with little memory and for models. */
export function paintSheet(accent: string, seed: number, size: number): Sheet {
  const turn = Math.PI / 2;
  const concrete = (way: number, nr: number, pieces: number): Painter =>
    grafTex(way, nr, pieces, GRAINS * size);
  const columns: Column[] = [
    // Nearly standing still, so that it's never seen from afar, where columns mix.
    { name: 'plain', width: 16, paint: white, metres: 1e6, times: 1 },
    { name: 'edge', width: 32, paint: randTex, metres: 3, times: 16 },
    { name: 'wallR', width: 256, paint: concrete(turn, seed, 5), metres: 60, times: 1 },
    { name: 'wallL', width: 256, paint: concrete(-turn, seed + 11, 5), metres: 60, times: 1 },
    { name: 'sideR', width: 128, paint: concrete(turn, seed + 23, 3), metres: 45, times: 1 },
    { name: 'sideL', width: 128, paint: concrete(-turn, seed + 37, 3), metres: 45, times: 1 },
    { name: 'adR', width: 128, paint: reclTexMaak(turn), metres: 40, times: 1 },
    { name: 'adL', width: 128, paint: reclTexMaak(-turn), metres: 40, times: 1 },
    { name: 'pipe', width: 512, paint: pijpTex(accent), metres: 10, times: 8 },
  ];
  const width = columns.reduce((sum, c) => sum + c.width + 2 * SPARE, 0);
  const left = columns.map((_, k) =>
    columns.slice(0, k).reduce((sum, c) => sum + c.width + 2 * SPARE, SPARE),
  );
  const map = canvasTex(width * size, HEIGHT * size, (ctx) => {
    columns.forEach(({ width: w, paint, times }, k) => {
      const high = HEIGHT / times;
      for (let y = 0; y < HEIGHT; y += high) {
        ctx.save();
        ctx.scale(size, size);
        ctx.beginPath();
        ctx.rect(left[k], y, w, high);
        ctx.clip();
        ctx.translate(left[k], y);
        paint(ctx, w, high);
        ctx.restore();
      }
    });
    continueColumns(ctx, columns, left, size);
  });
  map.anisotropy = 8;
  map.wrapT = THREE.RepeatWrapping;
  const cloth = Object.fromEntries(
    columns.map(({ name, width: w, metres, times }, k): [string, Cloth] => [
      name,
      { u: [left[k] / width, (left[k] + w) / width], period: metres * times },
    ]),
  ) as Record<ColumnName, Cloth>;
  return { map, cloth, plain: (cloth.plain.u[0] + cloth.plain.u[1]) / 2 };
}
