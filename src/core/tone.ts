/** The renderer's tone curve, for colours that pass it by. */
import type { Vec3 } from './math';

const filmCurve = (v: number): number =>
  (v * (v + 0.0245786) - 0.000090537) / (v * (0.983729 * v + 0.432951) + 0.238081);
const limit = (v: number): number => Math.min(1, Math.max(0, v));

/**
 * The filmic curve that the renderer lays over lit surfaces, for colours that it leaves alone: fog
 * is mixed in after the curve, and must end up as the sky behind it.
 */
export function filmic([r, g, b]: Vec3, lighting = 1): Vec3 {
  const k = lighting / 0.6;
  const x = filmCurve(k * (0.59719 * r + 0.35458 * g + 0.04823 * b));
  const y = filmCurve(k * (0.076 * r + 0.90834 * g + 0.01566 * b));
  const z = filmCurve(k * (0.0284 * r + 0.13383 * g + 0.83777 * b));
  return [
    limit(1.60475 * x - 0.53108 * y - 0.07367 * z),
    limit(-0.10208 * x + 1.10813 * y - 0.00605 * z),
    limit(-0.00327 * x - 0.07276 * y + 1.07602 * z),
  ];
}
