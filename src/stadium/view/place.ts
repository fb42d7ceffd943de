/** Puts a car on the road of the stadium, also where that stands on its head. */
import * as THREE from 'three';
import type { Vec3 } from '../../core/base/math';
import { state } from '../../race/model/state';
import type { CarState, RaceState } from '../../race/model/types';
import { placeCar } from '../../race/view/place';
import type { LoopRide, RollRide } from '../race/model';
import { loopLane } from '../race/rides';
import { gk175Tab, type LoopFrame, loopFrame, newLoopFrame } from '../shapes/loop';
import { newRollFrame, type RollFrame, rolFrame } from '../shapes/roll';

/** How far a ride is in the picture, which lies between the last two steps (m). */
export const shownAt = (race: RaceState, { s, before }: LoopRide | RollRide): number =>
  before + (s - before) * (race._alfa ?? 1);

/** The loop's road, so many metres into it, on the lane of this car. */
export function loopAt(
  { path }: RaceState,
  car: CarState,
  { lp, s }: LoopRide,
  at: number,
  out: LoopFrame,
): LoopFrame {
  const { S } = gk175Tab(lp);
  const begun = car.lateral - loopLane(s / S) + loopLane(0);
  return loopFrame(path, lp, (2 * Math.PI * at) / S, begun, out);
}

export const rollAt = (
  { path }: RaceState,
  { r, lat }: RollRide,
  at: number,
  out: RollFrame,
): RollFrame => rolFrame(path, r, Math.min(at, r.len), lat, out);

const loop = newLoopFrame();
const roll = newRollFrame();
const side = new THREE.Vector3();
const up = new THREE.Vector3();
const forward = new THREE.Vector3();
const axes = new THREE.Matrix4();

/** Stands the car's scene group on a point, its nose along `t` and its roof along `n`. */
function stand(group: THREE.Object3D, p: Vec3, t: Vec3, n: Vec3): void {
  forward.set(...t);
  side
    .set(...n)
    .cross(forward)
    .normalize();
  up.copy(forward).cross(side);
  group.position.set(...p);
  group.quaternion.setFromRotationMatrix(axes.makeBasis(side, up, forward));
}

export function placeInStadium(car: CarState): void {
  const { group, loop: inLoop, rol } = car;
  if (!state || !group || !(inLoop || rol)) {
    placeCar(car);
    return;
  }
  if (inLoop) {
    const f = loopAt(state, car, inLoop, shownAt(state, inLoop), loop);
    stand(group, f.p, f.t, f.n);
  } else if (rol) {
    const f = rollAt(state, rol, shownAt(state, rol), roll);
    stand(group, f.p, f.t, f.n);
  }
}
