/** Places beside a circuit's road. */
import type { MeshInstance } from '../../core/shapes/mesh';
import { sampleAt } from '../../track/model/path';
import type { PathSample, TrackPath } from '../../track/model/types';

/** 1 is the driver's left. */
export type Side = 1 | -1;
export const ROAD_SIDES: readonly Side[] = [-1, 1];

export interface Spot extends MeshInstance {
  rot: number;
}

/**
 * The spot so many metres from the middle of the road and so many ahead, on its ground. The road is
 * taken at a distance along the lap or at one of its samples. `looks` is the end of the thing that
 * faces the road: most are made to look along +z, crowds, fences and hand-built houses along -z.
 */
export function beside(
  { path, floor }: { path: TrackPath; floor: (x: number, z: number) => number },
  road: number | PathSample,
  side: Side,
  off: number,
  looks: '+z' | '-z',
  ahead = 0,
): Spot {
  const { heading, right, ...s } = typeof road === 'number' ? sampleAt(path, road) : road;
  const x = s.x + right[0] * side * off - right[2] * ahead;
  const z = s.z + right[2] * side * off + right[0] * ahead;
  const turned = (side === 1) === (looks === '-z');
  return { x, y: floor(x, z), z, rot: -heading + (turned ? Math.PI : 0) };
}
