/**
 * Figures that change with nearly every picture. Writing takes a canvas much longer than showing a
 * picture, so each sign is painted once and then shown in its place.
 */
import { bold, layNumber, layTime, SIGNS, signRoom, write } from './look';
import { type Cell, holds, paintCell, sheetPicture } from './sheet';
import type { DisplayFrame } from './view';

/** Room for a figure above and below the line it stands on, as a share of its size. */
const ABOVE = 0.85;
const BELOW = 0.2;
/** Room beside it, into which slanted ones lean. */
const LEAN = 0.25;

export class Figures {
  private strip: Cell | null = null;
  private dot = 0;
  /** size of one sign in the strip (canvas pixels) */
  private w = 0;
  private h = 0;

  private b!: DisplayFrame;
  private y = 0;

  constructor(
    private readonly px: number,
    private readonly colour: string,
    private readonly cut = bold,
  ) {}

  time(b: DisplayFrame, seconds: number, right: number, y: number): void {
    this.prepare(b, y);
    layTime(seconds, right, signRoom(b.ctx, this.cut(this.px)), this.show);
  }

  number(b: DisplayFrame, value: number, right: number, y: number): void {
    this.prepare(b, y);
    layNumber(value, right, signRoom(b.ctx, this.cut(this.px)), this.show);
  }

  private prepare(b: DisplayFrame, y: number): void {
    this.b = b;
    this.y = y;
    if (!holds(this.strip) || this.dot !== b.dot) this.paint(b);
  }

  private paint(b: DisplayFrame): void {
    const { dot, full } = b;
    const { px, colour } = this;
    const letter = this.cut(px);
    this.dot = dot;
    this.w = Math.ceil((signRoom(b.ctx, letter).figure + LEAN * px) * dot);
    this.h = Math.ceil((ABOVE + BELOW) * px * dot);
    this.strip = paintCell(b, this.strip, 0, 0, SIGNS.length * this.w, this.h, () => {
      SIGNS.forEach((sign, nr) => {
        const middle = full.x + ((nr + 0.5) * this.w) / dot;
        write(b.ctx, sign, middle, full.y + ABOVE * px, letter, colour, 'center');
      });
    });
  }

  private readonly show = (sign: number, middle: number): void => {
    const { b, strip, dot, w, h, px, y } = this;
    const { ctx, full } = b;
    const picture = sheetPicture();
    if (!strip || !picture) {
      write(ctx, SIGNS[sign], middle, y, this.cut(px), this.colour, 'center');
      return;
    }
    // Whole pixels of the canvas, so that nothing gets blurred.
    const left = Math.round((middle - full.x) * dot - w / 2) / dot + full.x;
    const top = Math.round((y - ABOVE * px - full.y) * dot) / dot + full.y;
    ctx.drawImage(picture, strip.x + sign * w, strip.y, w, h, left, top, w / dot, h / dot);
  };
}
