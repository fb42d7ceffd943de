/** Heavy letters on boards, walls and screens, made to fit where they stand. */

/** The heavy typeface; phones lack the others, which are for the moment before it has come. */
export const HEAVY = "'Archivo Black', 'Arial Black', Arial, sans-serif";

/** Sets the heaviest letters in which a text is at most so wide; returns their size (px). */
export function fitText(
  ctx: CanvasRenderingContext2D | OffscreenCanvasRenderingContext2D,
  text: string,
  size: number,
  width: number,
  style = '',
): number {
  const set = (px: number): void => {
    ctx.font = `${style} 400 ${px}px ${HEAVY}`;
  };
  ctx.textAlign = 'center';
  ctx.textBaseline = 'middle';
  set(size);
  const wide = ctx.measureText(text).width;
  if (wide <= width) return size;
  const smaller = (size * width) / wide;
  set(smaller);
  return smaller;
}
