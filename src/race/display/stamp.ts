/** A part of the race display that seldom changes: painted once, and shown as a picture until then. */
import type { Zone } from '../controls/touchzones';
import { type Cell, holds, paintCell, sheetPicture } from './sheet';
import type { DisplayFrame } from './view';

/** Room for edges that reach over the zone (canvas pixels). */
const RIM = 2;

export class Stamp {
  private cell: Cell | null = null;
  private key: string | number = '';
  private raceNr = 0;
  private versie = 0;
  private dot = 0;
  /** its corner and size on the display (canvas pixels) */
  private x = 0;
  private y = 0;
  private w = 0;
  private h = 0;

  /** `rim` is how far light reaches over the zone (canvas pixels). */
  constructor(private readonly rim = RIM) {}

  /** `key` is another one whenever `paint` would show something else in the same race. */
  show<K extends string | number>(
    b: DisplayFrame,
    zone: Zone,
    key: K,
    paint: (b: DisplayFrame, zone: Zone, key: K) => void,
  ): void {
    const { ctx, full, dot } = b;
    // Whole pixels of the canvas, so that nothing gets blurred.
    const x = Math.floor((zone.x - full.x) * dot) - this.rim;
    const y = Math.floor((zone.y - full.y) * dot) - this.rim;
    if (!this.isFresh(b, key, x, y)) {
      const { raceNr, versie } = b;
      const w = Math.ceil(zone.w * dot) + 2 * this.rim + 1;
      const h = Math.ceil(zone.h * dot) + 2 * this.rim + 1;
      const cell = paintCell(b, this.cell, x, y, w, h, () => paint(b, zone, key));
      Object.assign(this, { cell, key, raceNr, versie, dot, x, y, w, h });
    }
    const { cell, w, h } = this;
    const picture = sheetPicture();
    if (!cell || !picture) {
      paint(b, zone, key);
      return;
    }
    const left = full.x + x / dot;
    const top = full.y + y / dot;
    ctx.drawImage(picture, cell.x, cell.y, w, h, left, top, w / dot, h / dot);
  }

  private isFresh(b: DisplayFrame, key: string | number, x: number, y: number): boolean {
    if (!holds(this.cell) || this.key !== key || this.x !== x || this.y !== y) return false;
    return this.raceNr === b.raceNr && this.versie === b.versie && this.dot === b.dot;
  }
}
