/** Whoever and whatever was put on a bank too steep to stand on looks for other ground nearby. */

import type { MeshInstance } from '../../core/shapes/mesh';
import { ROAD_EDGE } from '../../track/model/circuits';
import type { Floor } from './surface';
import type { World } from './types';

/** So many steps away at most, of so many metres, in so many directions. */
const STEPS = 24;
const STEP = 0.8;
const WAYS = 16;
/** Nobody comes nearer to the middle of a road than this, but who stood there already (m). */
const FROM = ROAD_EDGE + 5.5;
/** What stands higher above the ground than this has something under its feet (m). */
const RAISED = 0.05;
/** Trees don't mind what is smaller (m). */
const SLIGHT = 1;

/** One stands on so much ground to each side (m): the smaller one finds the edge of a wall. */
const FEET = [0.5, 1];

/** Whether one can stand at a point: the ground rises by no more than 45° there. */
export const isFoothold = (floor: Floor, x: number, z: number): boolean =>
  FEET.every(
    (a) =>
      Math.hypot(floor(x + a, z) - floor(x - a, z), floor(x, z + a) - floor(x, z - a)) <= 2 * a,
  );

/**
 * The same list, in which whatever stands on a steep bank has moved to the nearest free ground that
 * carries it; what finds none is left out. For the time when everything is planned: nothing else moves
 * then. `size`: how much room each takes (m); `height`: of what one stands on, where that isn't the floor.
 */
export function offBanks<T extends MeshInstance>(
  { L, floor, room }: World,
  list: readonly T[],
  size: number,
  height = floor,
): T[] {
  const dry = (L.zeeNiveau ?? -Infinity) + 0.6;
  const better = (from: T): T | null => {
    const clear = Math.min(FROM, L.idx(from.x, from.z, 60).d);
    for (let far = STEP; far <= STEPS * STEP; far += STEP)
      for (let way = 0; way < WAYS; way++) {
        const a = (2 * Math.PI * way) / WAYS;
        const [x, z] = [from.x + Math.cos(a) * far, from.z + Math.sin(a) * far];
        const y = height(x, z);
        const spot = { ...from, x, y, z };
        if (y < dry || !isFoothold(floor, x, z) || L.idx(x, z, 60).d < clear) continue;
        if (room.isFree(spot, size)) return spot;
      }
    return null;
  };
  return list.flatMap((thing) => {
    const { x, y, z } = thing;
    if (isFoothold(floor, x, z) || y > floor(x, z) + RAISED) return [thing];
    const spot = better(thing);
    if (!spot) return [];
    room.claim(spot, size, size > SLIGHT ? undefined : 'slight');
    return [spot];
  });
}
