/** Places beside a circuit's road, as everything that dresses it up measures them. */
import type { MeshInstance } from '../../core/shapes/mesh';
import { ROAD_EDGE } from '../../track/model/circuits';
import { beside, type Side, type Spot } from '../base/beside';
import type { World } from '../base/types';
import { ploughedSnow } from '../nature/iceland';

/** What stands right behind the guardrail begins here (m from the middle of the road). */
export const BEHIND_RAIL = ROAD_EDGE + 5.7;

/** Height of what one stands on: the ground, or the snow that was ploughed there. */
export const standingHeight = (w: World, x: number, z: number): number =>
  w.bioom === 'ijs' ? Math.max(w.floor(x, z), ploughedSnow(w, { x, z })) : w.floor(x, z);

/** The spot beside the road at sample i, where one stands there. */
export function onVerge(w: World, i: number, side: Side, off: number, ahead = 0): Spot {
  const { samples } = w.path;
  const n = samples.length;
  const spot = beside(w, samples[((i % n) + n) % n], side, off, '+z', ahead);
  spot.y = standingHeight(w, spot.x, spot.z);
  return spot;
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

/** From so many samples before a thing a driver looks past it, at the road so many samples ahead of him. */
const EYES = [24, 18, 12, 6];
const AHEAD = [8, 12, 16, 20, 24];

type Place = Pick<MeshInstance, 'x' | 'z'>;

/** Whether a thing that reaches so far around its spot (m) stands on the way from an eye to a place. */
export function standsBetween(eye: Place, to: Place, { x, z }: Place, reach: number): boolean {
  const [dx, dz] = [to.x - eye.x, to.z - eye.z];
  const f = ((x - eye.x) * dx + (z - eye.z) * dz) / (dx * dx + dz * dz);
  return f > 0 && f < 1 && Math.hypot(eye.x + f * dx - x, eye.z + f * dz - z) < reach;
}

/** Whether a thing that reaches so far around its spot (m) hides the road into or out of a bend. */
export function hidesRoad({ path, L }: World, at: MeshInstance, reach: number): boolean {
  const { samples } = path;
  const n = samples.length;
  const { i } = L.idx(at.x, at.z, 60);
  if (i < 0) return false;
  return EYES.some((back) => {
    const eye = samples[(i - back + n) % n];
    return AHEAD.some((ahead) =>
      standsBetween(eye, samples[(i - back + ahead + n) % n], at, reach),
    );
  });
}
