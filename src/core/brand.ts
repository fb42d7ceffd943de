import { editie } from './gameparts';
import { eigen, winkel } from './storage';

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

const SLEUTEL = 'gt-merk';

export function MERK(): GameBrand {
  return (
    eigen(SPELMERKEN, winkel.lees(SLEUTEL) ?? '') ??
    SPELMERKEN[editie.website ? 'mervald' : 'devavi']
  );
}
export const merkId = (): string => MERK().id;
export const merkVol = (): string => MERK().vol;
/** The plate that came with the first cars. */
export const KENTEKEN_STANDAARD = 'VALD GT';

/** The plate text of the name under which the game presents itself. */
export const merkKenteken = (): string => (merkId() === 'devavi' ? 'GRIMMOX' : KENTEKEN_STANDAARD);

export const bewaarMerk = (id: string): void => winkel.schrijf(SLEUTEL, id);

type Doek = CanvasRenderingContext2D;

/** Where a word of this width begins when it is drawn at x with the drawing's alignment. */
function linkerkant(ctx: Doek, x: number, breedte: number): number {
  if (ctx.textAlign === 'center') return x - breedte / 2;
  return ctx.textAlign === 'right' || ctx.textAlign === 'end' ? x - breedte : x;
}

/**
 * Draws the title's two words in the room that "Mervald" and "GT" take at xA and xB in the drawing's
 * own font. A longer title is squeezed, a shorter one stands in the middle.
 */
export function merkPaar(
  ctx: Doek,
  xA: number,
  xB: number,
  y: number,
  kleurA: string,
  kleurB: string,
): void {
  const { id, a, b } = MERK();
  if (id === 'mervald') {
    ctx.fillStyle = kleurA;
    ctx.fillText(a, xA, y);
    ctx.fillStyle = kleurB;
    ctx.fillText(b, xB, y);
    return;
  }
  const breed = (t: string): number => ctx.measureText(t).width;
  const wA = breed('Mervald');
  const wB = breed('GT');
  const links = Math.min(linkerkant(ctx, xA, wA), linkerkant(ctx, xB, wB));
  const rechts = Math.max(linkerkant(ctx, xA, wA) + wA, linkerkant(ctx, xB, wB) + wB);
  const totaal = breed(a) + breed(' ') + breed(b);
  ctx.save();
  ctx.textAlign = 'left';
  ctx.translate((links + rechts) / 2, y);
  ctx.scale(Math.min(1, (rechts - links) / totaal), 1);
  ctx.fillStyle = kleurA;
  ctx.fillText(a, -totaal / 2, 0);
  ctx.fillStyle = kleurB;
  ctx.fillText(b, -totaal / 2 + breed(a) + breed(' '), 0);
  ctx.restore();
}

/** Draws the title as one line in the room of an older word. */
export function merkTekst(ctx: Doek, oud: string, x: number, y: number): void {
  const tekst = merkId() === 'mervald' && oud === 'Mervald' ? oud : merkVol();
  ctx.fillText(tekst, x, y, ctx.measureText(oud).width * 1.12);
}
