/** What the programmes on the screens share: the picture's size, letters, a frame and a news bar. */
import type { Language } from '../../../core/base/text';
import { HEAVY } from '../../../core/shapes/lettering';

export type Ctx = CanvasRenderingContext2D | OffscreenCanvasRenderingContext2D;

/** Size of every picture (px). */
export const W = 512;
export const H = 256;

const PLAIN = "'Plus Jakarta Sans', Arial, sans-serif";

/** What there is to tell, as plain values: who paints it may know nothing else of the game. */
export interface News {
  language: Language;
  /** the circuit, and its name in that language */
  id: string;
  place: string;
  /** the first five of the race; null before its start and after its finish */
  leaders: readonly { colour: string; name: string }[] | null;
}

/** Paints the still of a programme for a moment (s). */
export type Programme = (c: Ctx, t: number, news: News) => void;

export interface Writing {
  fill: string | CanvasGradient;
  /** height of the letters (px) */
  size: number;
  /** the widest that the text may be (px) */
  most?: number;
  align?: CanvasTextAlign;
  /** colour and width of an outline behind the letters */
  edge?: readonly [string, number];
  italic?: boolean;
  plain?: boolean;
}

export function writeOnBoard(c: Ctx, text: string, x: number, y: number, how: Writing): void {
  const { fill, size, most = W - 40, align = 'center', edge, italic, plain } = how;
  c.font = `${italic ? 'italic ' : ''}${plain ? 800 : 400} ${size}px ${plain ? PLAIN : HEAVY}`;
  c.textAlign = align;
  c.textBaseline = 'middle';
  if (edge) {
    c.lineJoin = 'round';
    [c.strokeStyle, c.lineWidth] = edge;
    c.strokeText(text, x, y, most);
  }
  c.fillStyle = fill;
  c.fillText(text, x, y, most);
}

export function fillBox(c: Ctx, fill: string | CanvasGradient, x = 0, y = 0, w = W, h = H): void {
  c.fillStyle = fill;
  c.fillRect(x, y, w, h);
}

export function disc(c: Ctx, fill: string, x: number, y: number, r: number, edge?: string): void {
  c.beginPath();
  c.arc(x, y, r, 0, 2 * Math.PI);
  c.fillStyle = fill;
  c.fill();
  if (!edge) return;
  c.strokeStyle = edge;
  c.lineWidth = 1.5;
  c.stroke();
}

export function frame(c: Ctx, colour: string): void {
  c.strokeStyle = colour;
  c.lineWidth = 8;
  c.strokeRect(6, 6, W - 12, H - 12);
}

/** A gradient from one height to another. */
export function fade(c: Ctx, y0: number, y1: number, ...colours: string[]): CanvasGradient {
  const g = c.createLinearGradient(0, y0, 0, y1);
  for (const [k, colour] of colours.entries()) g.addColorStop(k / (colours.length - 1), colour);
  return g;
}

export function newsBar(c: Ctx, text: string, colour = '#ff2a1a'): void {
  fillBox(c, 'rgba(0,0,0,0.72)', 0, H - 36, W, 36);
  fillBox(c, colour, 0, H - 36, 74, 36);
  writeOnBoard(c, 'LIVE', 37, H - 17, { fill: '#fff', size: 18 });
  writeOnBoard(c, text, 86, H - 17, {
    fill: '#fff',
    size: 18,
    align: 'left',
    plain: true,
    most: W - 100,
  });
}
