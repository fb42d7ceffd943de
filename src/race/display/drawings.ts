/** Lists of what is drawn on the race display, in which a fault costs only its own drawing. */
import { type Part, PartList } from '../../core/base/parts';
import type { DisplayFrame } from './view';

/** Deeper than any drawing stacks what it sets on a canvas. */
const DEEPEST = 24;

/** Takes back all that drawings have set on a canvas, as when one failed before it did so itself. */
export function unstack(ctx: CanvasRenderingContext2D): void {
  for (let k = 0; k < DEEPEST; k++) ctx.restore();
}

/** Lays the units of the display over its canvas, until `restore`. */
export function layUnits({ ctx, full, dot }: DisplayFrame): void {
  ctx.save();
  ctx.setTransform(dot, 0, 0, dot, -full.x * dot, -full.y * dot);
}

/** Drawings from the back to the front. One that fails leaves the canvas to the next as it was. */
export class Drawings extends PartList<DisplayFrame> {
  override set(parts: readonly Part<DisplayFrame>[]): void {
    super.set(
      parts.map((part) => ({
        ...part,
        run(b) {
          try {
            part.run(b);
          } catch (fault) {
            unstack(b.ctx);
            layUnits(b);
            throw fault;
          }
        },
      })),
    );
  }
}
