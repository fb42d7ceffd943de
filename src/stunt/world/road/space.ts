/** The space in which trucks drive and fly: over the road as it runs, through loops, over gaps. */
import type { Vec3 } from '../../../core/base/math';
import type { StuntTrack } from '../../types';
import { nearRoad } from './near';

/** Room beside the road's edge (m), and the heights above it at which the room is felt. */
const ASIDE = 1.6;
const HEIGHTS = [0, 2.5, 5];
/** Every so many points of the track one feels. */
const EVERY = 4;

/** Whether a box in the world reaches into it. */
export type DrivingSpace = (min: Readonly<Vec3>, max: Readonly<Vec3>) => boolean;

const beyond = (v: number, min: number, max: number): number =>
  v < min ? min - v : v > max ? v - max : 0;

export function drivingSpace({ pts }: StuntTrack): DrivingSpace {
  const near = nearRoad(pts, EVERY, () => true);
  return (min, max) => {
    const [x, z] = [(min[0] + max[0]) / 2, (min[2] + max[2]) / 2];
    let touches = false;
    // Beyond the box lie the room itself and a road that stands on its side.
    const reach = Math.max(max[0] - min[0], max[2] - min[2]) / 2 + 16;
    near(x, z, reach, ({ p, u, b }) => {
      const room = b / 2 + ASIDE;
      for (const h of HEIGHTS) {
        if (touches) return;
        const dx = beyond(p[0] + h * u[0], min[0], max[0]);
        const dy = beyond(p[1] + h * u[1], min[1], max[1]);
        const dz = beyond(p[2] + h * u[2], min[2], max[2]);
        if (dx * dx + dy * dy + dz * dz < room * room) touches = true;
      }
    });
    return touches;
  };
}
