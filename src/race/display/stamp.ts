/** A part of the race display that seldom changes: painted once, and shown as a picture until then. */
import type { Zone } from '../controls/touchzones';
import type { RaceState } from '../model/types';
import type { DisplayFrame } from './view';

/** Room for edges that reach over the zone (canvas pixels). */
const RIM = 2;

export class Stamp {
  private picture: CanvasRenderingContext2D | null = null;
  private key: string | number = Number.NaN;
  private versie = 0;
  private dot = 0;
  private race: RaceState | null = null;
  private x = Number.NaN;
  private y = Number.NaN;

  /** `key` is another one whenever `paint` would show something else in the same race. */
  show(
    b: DisplayFrame,
    zone: Zone,
    key: string | number,
    paint: (b: DisplayFrame, zone: Zone) => void,
  ): void {
    const { ctx, full, dot, versie, race } = b;
    this.picture ??= globalThis.document?.createElement('canvas').getContext('2d') ?? null;
    const { picture } = this;
    if (!picture) {
      paint(b, zone);
      return;
    }
    // Whole pixels of the canvas, so that nothing gets blurred.
    const x = Math.floor((zone.x - full.x) * dot) - RIM;
    const y = Math.floor((zone.y - full.y) * dot) - RIM;
    const stale = this.key !== key || this.versie !== versie || this.race !== race;
    if (stale || this.dot !== dot || this.x !== x || this.y !== y) {
      Object.assign(this, { key, versie, dot, race, x, y });
      picture.canvas.width = Math.ceil(zone.w * dot) + 2 * RIM + 1;
      picture.canvas.height = Math.ceil(zone.h * dot) + 2 * RIM + 1;
      picture.setTransform(dot, 0, 0, dot, -full.x * dot - x, -full.y * dot - y);
      b.ctx = picture;
      try {
        paint(b, zone);
      } finally {
        b.ctx = ctx;
      }
    }
    const { width, height } = picture.canvas;
    ctx.drawImage(picture.canvas, full.x + x / dot, full.y + y / dot, width / dot, height / dot);
  }
}
