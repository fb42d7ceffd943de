/** The names under which the game presents itself, and how they are painted. */
import { edition } from './gameparts';
import { ownValue, store } from './storage';

/** The name under which the game presents itself. */
export interface GameBrand {
  id: string;
  /** the two title words */
  a: string;
  b: string;
  /** the title in full */
  vol: string;
  /** a number that belongs to the title */
  nr?: string;
  /** who presents it, translated when shown */
  sub: string;
}

export const SPELMERKEN: Readonly<Record<string, GameBrand>> = {
  devavi: {
    id: 'devavi',
    a: 'GRIMMOX',
    b: 'KORVEL',
    vol: 'Grimmox Korvel 868',
    nr: '868',
    sub: 'P3LMORA PRESENTEERT',
  },
  zelvobrakk: {
    id: 'zelvobrakk',
    a: 'ZELVO',
    b: 'BRAKK',
    vol: 'Zelvo Brakk',
    sub: 'P3LMORA PRESENTEERT',
  },
  mervald: {
    id: 'mervald',
    a: 'Mervald',
    b: 'GT',
    vol: 'Mervald GT',
    sub: 'MERVALD PRESENTEERT',
  },
};

const KEY = 'gt-merk';

export function MERK(): GameBrand {
  return (
    ownValue(SPELMERKEN, store.read(KEY) ?? '') ??
    SPELMERKEN[edition.website ? 'mervald' : 'devavi']
  );
}
export const merkId = (): string => MERK().id;
export const merkVol = (): string => MERK().vol;
/** The plate that came with the first cars. */
export const STANDARD_PLATE = 'VALD GT';

/** The plate text of the name under which the game presents itself. */
export const brandPlate = (): string => (merkId() === 'devavi' ? 'GRIMMOX' : STANDARD_PLATE);

export const saveBrand = (id: string): void => store.write(KEY, id);

type Canvas2D = CanvasRenderingContext2D;

/** Where a word of this width begins when it is drawn at x with the drawing's alignment. */
function leftEdge(ctx: Canvas2D, x: number, width: number): number {
  if (ctx.textAlign === 'center') return x - width / 2;
  return ctx.textAlign === 'right' || ctx.textAlign === 'end' ? x - width : x;
}

/**
 * Draws the title's two words in the room that "Mervald" and "GT" take at xA and xB in the drawing's
 * own font. A longer title is squeezed, a shorter one stands in the middle.
 */
export function merkPaar(
  ctx: Canvas2D,
  xA: number,
  xB: number,
  y: number,
  colourA: string,
  colourB: string,
): void {
  const { id, a, b } = MERK();
  if (id === 'mervald') {
    ctx.fillStyle = colourA;
    ctx.fillText(a, xA, y);
    ctx.fillStyle = colourB;
    ctx.fillText(b, xB, y);
    return;
  }
  const width = (t: string): number => ctx.measureText(t).width;
  const wA = width('Mervald');
  const wB = width('GT');
  const left = Math.min(leftEdge(ctx, xA, wA), leftEdge(ctx, xB, wB));
  const right = Math.max(leftEdge(ctx, xA, wA) + wA, leftEdge(ctx, xB, wB) + wB);
  const total = width(a) + width(' ') + width(b);
  ctx.save();
  ctx.textAlign = 'left';
  ctx.translate((left + right) / 2, y);
  ctx.scale(Math.min(1, (right - left) / total), 1);
  ctx.fillStyle = colourA;
  ctx.fillText(a, -total / 2, 0);
  ctx.fillStyle = colourB;
  ctx.fillText(b, -total / 2 + width(a) + width(' '), 0);
  ctx.restore();
}

/** Draws the title as one line in the room of an older word. */
export function merkTekst(ctx: Canvas2D, old: string, x: number, y: number): void {
  const text = merkId() === 'mervald' && old === 'Mervald' ? old : merkVol();
  ctx.fillText(text, x, y, ctx.measureText(old).width * 1.12);
}
