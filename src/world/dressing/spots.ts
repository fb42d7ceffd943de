/** Places beside a circuit's road, as everything that dresses it up measures them. */
import type { MeshInstance } from '../../core/shapes/mesh';
import { KERB_W, ROAD_HALF } from '../../track/model/circuits';
import type { World } from '../base/types';
import { ploughedSnow } from '../nature/iceland';

/** Outer edge of the kerb (m from the middle of the road). */
export const EDGE = ROAD_HALF + KERB_W;
/** What stands right behind the guardrail begins here (m from the middle of the road). */
export const BEHIND_RAIL = EDGE + 5.7;

export type Side = 1 | -1;
export const SIDES: readonly Side[] = [-1, 1];

/** A spot whose +z looks at the road. */
export interface Spot extends MeshInstance {
  rot: number;
}

/**
 * The spot so many metres from the middle of the road at sample i and so many ahead, on its ground.
 * `side` 1 is the driver's left.
 */
export function beside(w: World, i: number, side: Side, off: number, ahead = 0): Spot {
  const { samples } = w.path;
  const n = samples.length;
  const s = samples[((i % n) + n) % n];
  const [rx, , rz] = s.right;
  const x = s.x + rx * side * off - rz * ahead;
  const z = s.z + rz * side * off + rx * ahead;
  const snow = w.bioom === 'ijs' ? ploughedSnow(w, { x, z }) : -Infinity;
  return { x, y: Math.max(w.floor(x, z), snow), z, rot: Math.atan2(-rx * side, -rz * side) };
}

/** Whether the ground at a spot lies high enough over the sea to stand on. */
export const isDry = ({ L }: Pick<World, 'L'>, y: number): boolean =>
  L.zeeNiveau === null || y >= L.zeeNiveau + 0.6;

/** How much the ground differs within so many metres of a spot (m). */
export function unevenness({ floor }: Pick<World, 'floor'>, { x, z }: MeshInstance, r: number) {
  const y = floor(x, z);
  return Math.max(
    ...[floor(x + r, z), floor(x - r, z), floor(x, z + r), floor(x, z - r)].map((h) =>
      Math.abs(h - y),
    ),
  );
}

/** The side of a bend's inside, or a straight's right. */
export const innerSide = (turn: number): Side => (turn > 0 ? -1 : 1);
