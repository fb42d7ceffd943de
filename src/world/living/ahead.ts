/** Whether a picture shows a place beside the road, so that what moves there is worth its draw. */
import type * as THREE from 'three';

/** What lies so far behind the eye still reaches into the picture, or its shadow does (m). */
const BEHIND = 12;

/** Whether a camera has a place on the ground before it, no farther off than `reach` (m). */
export function isAhead(
  { matrixWorld: { elements: e } }: THREE.Camera,
  x: number,
  z: number,
  reach: number,
): boolean {
  const [dx, dz] = [x - e[12], z - e[14]];
  return dx * dx + dz * dz < reach * reach && dx * e[8] + dz * e[10] < BEHIND;
}
