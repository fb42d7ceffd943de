/** Who sees a big screen: nobody makes pictures for one that isn't looked at. */
import type * as THREE from 'three';
import { sights } from '../../core/picture/engine';

/** The front of a screen: its middle, where it looks (rad), and its width (m). */
export interface ScreenFront {
  x: number;
  y: number;
  z: number;
  rot?: number;
  wide: number;
}

/** From so many times its width, as one sees that, nobody makes out what moves on a screen. */
const SIGHT = 10;

/** Whether one does from a point that is so far off, and so far before its front (m). */
export const makesOut = (away: number, before: number, wide: number): boolean =>
  away * away < SIGHT * wide * before;

const beforeIt = ({ elements: e }: THREE.Matrix4, { x, z, rot = 0 }: ScreenFront): number =>
  (e[12] - x) * Math.sin(rot) + (e[14] - z) * Math.cos(rot);

/** Whether the front of a screen lies in a camera's picture. */
export function isInPicture(
  { matrixWorld, projectionMatrix: { elements: lens } }: THREE.Camera,
  front: ScreenFront,
): boolean {
  if (beforeIt(matrixWorld, front) <= 0) return false;
  const { elements: e } = matrixWorld;
  const [dx, dy, dz] = [front.x - e[12], front.y - e[13], front.z - e[14]];
  const ahead = front.wide - (dx * e[8] + dy * e[9] + dz * e[10]);
  const aside = Math.abs(dx * e[0] + dy * e[1] + dz * e[2]) - front.wide;
  return ahead > 0 && aside < ahead / lens[0];
}

/** Whether somebody there makes out what moves on it. */
export function isWatched(camera: THREE.Camera, front: ScreenFront): boolean {
  if (!isInPicture(camera, front)) return false;
  const { elements: e } = camera.matrixWorld;
  const away = Math.hypot(front.x - e[12], front.y - e[13], front.z - e[14]);
  return makesOut(away, beforeIt(camera.matrixWorld, front), front.wide);
}

/**
 * Draws screens that share a shape only in pictures that show one of their fronts. Each picture begins with
 * all that is near enough.
 */
export function whenShown(shape: THREE.Object3D, fronts: readonly ScreenFront[]): void {
  sights.push((camera) => {
    if (!fronts.some((front) => isInPicture(camera, front))) shape.visible = false;
  });
}

/** Draws them as they move while somebody makes that out, and else at rest. */
export function takeTurns(
  moving: THREE.Object3D,
  resting: THREE.Object3D,
  fronts: readonly ScreenFront[],
): void {
  whenShown(resting, fronts);
  sights.push((camera) => {
    if (fronts.some((front) => isWatched(camera, front))) resting.visible = false;
    else moving.visible = false;
  });
}
