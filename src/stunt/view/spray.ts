/** What the rear wheels of the player's truck throw up on dirt, water and grass. */
import * as THREE from 'three';
import type { RaceState } from '../../race/model/types';
import { stoot } from '../../race/view/smoke';
import { isTruck } from '../race/model';

/** Puffs a second from both wheels together: the pool also holds sparks and smoke. */
const EACH_SECOND = 80;
/** Slower wheels throw nothing (m/s). */
const SLOW = 8;
/** The wheels, from the truck's middle: aside and back (m). */
const WHEEL = { aside: 1.1, back: 1.6 };
/** Share of the truck's speed that the spray keeps: what stood still would be behind the camera at once. */
const KEEPS = 0.72;
const STRENGTH = { water: 1, other: 0.8 };

/** By surface; on others the dust of the land. */
const COLOURS = new Map([
  ['dirt', new THREE.Color(0x9a7350)],
  ['water', new THREE.Color(0xe8f6ff)],
  ['gras', new THREE.Color(0x6f9a4a)],
]);

const place = new THREE.Vector3();
const along = new THREE.Vector3();
/** Puffs that are due, and the wheel of the next. */
let due = 0;
let side = 1;

export function sprayWheels({ cars: [car] }: RaceState, dt: number): void {
  if (!isTruck(car)) return;
  const { opWeg, ondergrond, v, frame, pos } = car.s3a;
  if (!opWeg || !ondergrond || v <= SLOW) return;
  due += EACH_SECOND * Math.min(dt, 0.1);
  for (; due >= 1; due--) {
    side = -side;
    const { r, u, t } = frame;
    place.set(
      pos[0] + side * WHEEL.aside * r[0] - WHEEL.back * t[0] + 0.1 * u[0],
      pos[1] + side * WHEEL.aside * r[1] - WHEEL.back * t[1] + 0.1 * u[1],
      pos[2] + side * WHEEL.aside * r[2] - WHEEL.back * t[2] + 0.1 * u[2],
    );
    const strength = ondergrond === 'water' ? STRENGTH.water : STRENGTH.other;
    along.set(...t).multiplyScalar(KEEPS * v);
    stoot(place, 'stof', strength, COLOURS.get(ondergrond), along);
  }
}
