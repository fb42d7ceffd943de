/** What everything that is painted for a city fills its canvas with. */

type Ctx = CanvasRenderingContext2D;

export function fill(ctx: Ctx, colour: string, x: number, y: number, w: number, h: number): void {
  ctx.fillStyle = colour;
  ctx.fillRect(x, y, w, h);
}

export function gradient(
  ctx: Ctx,
  [x0, y0, x1, y1]: readonly [number, number, number, number],
  ...colours: string[]
): CanvasGradient {
  const g = ctx.createLinearGradient(x0, y0, x1, y1);
  colours.forEach((c, k) => {
    g.addColorStop(k / (colours.length - 1), c);
  });
  return g;
}
