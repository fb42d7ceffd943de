/** Lays the light of a car's lamps on the road ahead, which may rise or fall before the car. */
import * as THREE from 'three';
import { POOL_NAME, POOL_REACH } from '../../cars/lights/beams';
import { sights } from '../../core/picture/engine';
import { trackHeading, trackHeight } from '../../track/model/along';
import type { CarState, RaceState } from '../model/types';

/** Light keeps so much more above the road ahead, whose slope changes from metre to metre (m). */
const CLEAR = 0.1;

const ahead = new THREE.Vector3();

/** How much higher the road lies so far ahead of a car than the plane on which the car stands (m). */
function roadAbove({ path }: RaceState, car: CarState, group: THREE.Object3D, far: number): number {
  const e = group.matrixWorld.elements;
  const heading = trackHeading(path, car.distance);
  // A car that spins lights the road beside or behind it.
  const along = e[8] * Math.cos(heading) + e[10] * Math.sin(heading);
  const plane = ahead.set(0, 0, far).applyMatrix4(group.matrixWorld).y;
  return trackHeight(path, car.distance + along * far) + CLEAR - plane;
}

/**
 * The matrix, in a car's group, that lays a plane made by `planeAhead` on the road: so high above it, and
 * reaching so far ahead (m). It fits where the car stands, half way and at its far end.
 */
export function layAhead(
  race: RaceState,
  car: CarState,
  group: THREE.Object3D,
  up: number,
  reach: number,
  out: THREE.Matrix4,
): THREE.Matrix4 {
  const far = roadAbove(race, car, group, reach);
  const bend = 2 * far - 4 * roadAbove(race, car, group, reach / 2);
  out.makeTranslation(0, up, 0);
  out.elements[5] = bend;
  out.elements[9] = far - bend;
  out.elements[10] = reach;
  return out;
}

/** Lets the pools of light before the cars lie on the road, in each picture. */
export function layPools(race: RaceState): void {
  const pools = race.cars.flatMap((car) => {
    const { group } = car;
    const pool = group?.getObjectByName(POOL_NAME);
    if (!group || !pool) return [];
    pool.matrixAutoUpdate = false;
    return [{ car, group, pool, up: pool.position.y }];
  });
  if (pools.length === 0 || race.path.open) return;
  sights.push(() => {
    for (const { car, group, pool, up } of pools) {
      group.updateWorldMatrix(true, false);
      layAhead(race, car, group, up, POOL_REACH, pool.matrix);
      pool.matrixWorldNeedsUpdate = true;
    }
  });
}
