/**
 * How a truck is turned: on the road it lies on it, in the air its nose follows the flight and its
 * roof turns back to the sky. Moved on with the physics, so that it looks the same on every screen.
 */
import * as THREE from 'three';
import type { CarState } from '../../race/model/types';
import type { TruckPose } from './model';

/** How fast the body turns to where it should be (1/s): in the air, and just after a landing. */
const TURN = { air: 1.5, landing: 8 };
/** How fast a landing springs back (1/s), and how long the body takes to lie on the road (per s). */
const SPRING = 9;
const SETTLE = 0.5;

const side = new THREE.Vector3();
const up = new THREE.Vector3();
const ahead = new THREE.Vector3();
const axes = new THREE.Matrix4();
const wanted = new THREE.Quaternion();

function aim(car: CarState): void {
  const a = car.s3a;
  if (!a) return;
  if (a.opWeg) {
    const { t, u, r } = a.frame;
    const yaw = a.yaw - car.driftHoek;
    const c = Math.cos(yaw);
    const s = Math.sin(yaw);
    ahead.set(t[0] * c + r[0] * s, t[1] * c + r[1] * s, t[2] * c + r[2] * s);
    side.set(r[0] * c - t[0] * s, r[1] * c - t[1] * s, r[2] * c - t[2] * s);
    up.set(u[0], u[1], u[2]);
  } else {
    ahead.set(a.vel[0], a.vel[1], a.vel[2]).normalize();
    side.set(ahead.z, 0, -ahead.x);
    if (side.lengthSq() < 1e-4) side.set(1, 0, 0);
    side.normalize();
    up.crossVectors(ahead, side).normalize();
  }
  wanted.setFromRotationMatrix(axes.makeBasis(side, up, ahead));
}

const blank = (): TruckPose => ({ p: [0, 0, 0], q: new THREE.Quaternion() });

const copyPlace = (car: CarState, { p }: TruckPose): void => {
  const { pos } = car.s3a ?? { pos: p };
  p[0] = pos[0];
  p[1] = pos[1];
  p[2] = pos[2];
};

/** Puts the truck where it is at once, as on the grid and after a fall. */
export function firstPose(car: CarState): void {
  car._pose ??= [blank(), blank()];
  aim(car);
  for (const pose of car._pose) {
    copyPlace(car, pose);
    pose.q.copy(wanted);
  }
}

/** Moves the truck's pose on by one step. */
export function stepPose(car: CarState, dt: number): void {
  const { _pose: poses, s3a: a } = car;
  if (!poses || !a) return;
  const [next, before] = poses;
  poses[0] = before;
  poses[1] = next;
  aim(car);
  copyPlace(car, next);
  if (a.opWeg && a.gelandT <= 0) next.q.copy(wanted);
  else {
    const speed = a.opWeg ? TURN.landing : TURN.air;
    next.q.copy(before.q).slerp(wanted, 1 - Math.exp(-speed * dt));
  }
  a.gelandT = Math.max(0, a.gelandT - SETTLE * dt);
  const dip = (car.landVering ?? 0) * Math.exp(-SPRING * dt);
  car.landVering = dip > 0.01 ? dip : 0;
}
