/** A car that items hit or grew: it turns, hops and rolls over, and its shadow stays on the road. */
import * as THREE from 'three';
import type { CarState } from '../../race/model/types';

/** Height of a hop of factor 1 (m), and turns of a spin. */
const HOP = 1.6;
const TURNS = 2;
/** Height of the middle around which a car rolls over (m). */
const MIDDLE = 0.6;

const ease = (u: number): number => (u < 0.5 ? 2 * u * u : 1 - (2 - 2 * u) ** 2 / 2);

const UP = new THREE.Vector3(0, 1, 0);
const AHEAD = new THREE.Vector3(0, 0, 1);
const up = new THREE.Vector3();
const ground = new THREE.Vector3();
const basis = new THREE.Quaternion();
const turn = new THREE.Quaternion();

/** How high a hit car is over the road now (m). */
export function hopHeight({ it }: CarState): number {
  if (!it || it.spin <= 0) return 0;
  return Math.sin(Math.PI * (1 - it.spin / it.spinDuur)) * it.hop * HOP;
}

/**
 * Changes the pose that the car's own kind of track gave it: everything goes by that one's up.
 * `drawn` is the share of their size at which that kind draws its cars.
 */
export function itPlaats(car: CarState, drawn = 1): void {
  const { it, group: g, schaduw } = car;
  if (!it || !g) return;
  const size = it.schaal * drawn;
  g.scale.setScalar(size);
  if (it.spin <= 0) {
    if (schaduw?.userData.los) {
      schaduw.userData.los = false;
      schaduw.position.set(0, 0.02, 0);
      schaduw.quaternion.identity();
    }
    return;
  }
  ground.copy(g.position);
  basis.copy(g.quaternion);
  up.copy(UP).applyQuaternion(basis);
  const e = ease(1 - it.spin / it.spinDuur);
  g.quaternion.multiply(turn.setFromAxisAngle(UP, e * TURNS * 2 * Math.PI));
  g.position.addScaledVector(up, hopHeight(car));
  if (it.koprol) {
    // Round its middle, not round the ground under it.
    g.position.addScaledVector(up, MIDDLE * size);
    g.quaternion.multiply(turn.setFromAxisAngle(AHEAD, e * 2 * Math.PI));
    g.position.sub(
      up
        .copy(UP)
        .applyQuaternion(g.quaternion)
        .multiplyScalar(MIDDLE * size),
    );
  }
  if (!schaduw) return;
  // The shadow hangs in the car, so it is put back to where the car stood.
  schaduw.userData.los = true;
  turn.copy(g.quaternion).invert();
  schaduw.quaternion.copy(turn).multiply(basis);
  up.copy(UP).applyQuaternion(basis);
  schaduw.position
    .copy(ground)
    .addScaledVector(up, 0.03)
    .sub(g.position)
    .applyQuaternion(turn)
    .divideScalar(size);
}
