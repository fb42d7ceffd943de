/**
 * One canvas with all that the race display shows as pictures. Many parts of one picture are shown
 * several times as fast as many pictures.
 */
import { unstack } from './drawings';
import type { DisplayFrame } from './view';

/** A part of the sheet (canvas pixels), and which sheet it belongs to. */
export interface Cell {
  x: number;
  y: number;
  w: number;
  h: number;
  sheet: number;
}

/** Units of the display that have to fit; light around them takes as many pixels on every screen. */
const AREA = 350_000;

/** Pixels after each cell that don't show: light that is cut off leaves a seam there. */
const GAP = 2;

let ctx: CanvasRenderingContext2D | null = null;
let nr = 0;
/** Where the next cell goes, and the height of its row. */
const next = { x: 0, y: 0, row: 0 };

/** Whether a cell still holds what was painted there. */
export const holds = (cell: Cell | null): cell is Cell => cell?.sheet === nr;

/** Where all cells lie, to be shown. */
export const sheetPicture = (): HTMLCanvasElement | null => ctx?.canvas ?? null;

function emptySheet(): CanvasRenderingContext2D | null {
  const canvas = globalThis.document?.createElement('canvas');
  // A card that was reset gives back a blank one.
  canvas?.addEventListener('contextrestored', () => nr++);
  return canvas?.getContext('2d') ?? null;
}

/** Everything is painted anew on an empty sheet. */
function beginSheet({ canvas }: CanvasRenderingContext2D, width: number, height: number): void {
  canvas.width = width;
  canvas.height = height;
  nr++;
  next.x = next.y = next.row = 0;
}

function takeCell(b: DisplayFrame, w: number, h: number): Cell | null {
  ctx ??= emptySheet();
  if (!ctx) return null;
  const width = b.ctx.canvas.width + 64;
  const height = Math.ceil((AREA * (1 + b.dot ** 2)) / width);
  if (ctx.canvas.width !== width || ctx.canvas.height !== height) beginSheet(ctx, width, height);
  if (next.x + w > width) {
    next.y += next.row;
    next.x = next.row = 0;
  }
  if (next.y + h > height) beginSheet(ctx, width, height);
  const cell = { x: next.x, y: next.y, w, h, sheet: nr };
  next.x += w + GAP;
  next.row = Math.max(next.row, h + GAP);
  return cell;
}

/**
 * Paints a cell of so many pixels: the `old` one where that is large enough. `x` and `y` are the
 * display's place at its corner (canvas pixels). Null where there is no page to paint on.
 */
export function paintCell(
  b: DisplayFrame,
  old: Cell | null,
  x: number,
  y: number,
  w: number,
  h: number,
  paint: () => void,
): Cell | null {
  const cell = holds(old) && old.w >= w && old.h >= h ? old : takeCell(b, w, h);
  if (!cell || !ctx) return null;
  const { ctx: display, full, dot } = b;
  ctx.save();
  ctx.beginPath();
  ctx.rect(cell.x, cell.y, cell.w + GAP, cell.h + GAP);
  ctx.clip();
  ctx.clearRect(cell.x, cell.y, cell.w + GAP, cell.h + GAP);
  ctx.setTransform(dot, 0, 0, dot, cell.x - full.x * dot - x, cell.y - full.y * dot - y);
  b.ctx = ctx;
  try {
    paint();
    ctx.restore();
  } catch (fault) {
    unstack(ctx);
    // The last one taken: its room is free again.
    if (cell !== old) next.x = cell.x;
    throw fault;
  } finally {
    b.ctx = display;
  }
  return cell;
}
