/** Reads the lines that assets/gp-circuits.mjs writes. */
import type { Vec3 } from '../../core/base/math';

/** The points of a line (m), stored as steps in millimetres from one to the next. */
export function pointsOf(steps: readonly number[]): Vec3[] {
  const points: Vec3[] = [];
  let x = 0;
  let y = 0;
  let z = 0;
  for (let k = 0; k < steps.length; k += 3) {
    x += steps[k];
    y += steps[k + 1];
    z += steps[k + 2];
    points.push([x / 1000, y / 1000, z / 1000]);
  }
  return points;
}
