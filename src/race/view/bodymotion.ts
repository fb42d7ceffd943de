/** How a car's body leans and dives, and what its wheels and exhaust throw up. */
import * as THREE from 'three';
import type { RaceModel } from '../../cars/base/types';
import { clamp, wrapPi } from '../../core/base/math';
import { ROAD_HALF } from '../../track/model/circuits';
import { GRASS_LAT } from '../model/cartypes';
import { flies, surfaceUnder } from '../model/ground';
import { gk219R, type HandlingMode } from '../model/handling';
import type { CarState, RaceState, RoadSurface } from '../model/types';
import { hubPosition } from './place';
import { type PuffKind, stoot } from './smoke';

/** Springs of the body: stiffness and damping, a little below critical. */
const LEAN_SPRING = { k: 240, d: 26 };
const LIFT_SPRING = { k: 320, d: 30 };
const PLAYER_STEER = 0.42;

/** Frame-to-frame memory of one body: a car may change its own during a race. */
interface BodyMotion {
  lastSpeed: number;
  lastHeading: number;
  yaw: number;
  /** last position, velocity and smoothed acceleration in the world */
  p: THREE.Vector3;
  v: THREE.Vector3;
  a: THREE.Vector3;
  rol: number;
  rollV: number;
  dive: number;
  diveV: number;
  lift: number;
  liftV: number;
  /** it was in the air, and the seconds for which a landing still presses the wheels in */
  air: boolean;
  landed: number;
  /** the body's height at rest, and that of each wheel with its offset */
  y0: number;
  wheelY: number[];
  wheelT: number[];
  /** how far it can dive, rear up and lean before it meets the road (rad) */
  room: { nose: number; tail: number; side: number };
}

const motions = new WeakMap<THREE.Object3D, BodyMotion>();

/** A body stays so far above the road (m), and can always turn so much (rad). */
const ABOVE_ROAD = 0.01;
const LEAST_ROOM = 0.005;

/** How far a body at rest can turn about its middle before some part of it meets the road. */
function roomToTurn({ geometry, position }: THREE.Mesh): BodyMotion['room'] {
  const room = { nose: Infinity, tail: Infinity, side: Infinity };
  const place = geometry.attributes.position;
  for (let i = 0; i < place.count; i++) {
    const y = place.getY(i) + position.y - ABOVE_ROAD;
    const z = place.getZ(i);
    const end = z > 0 ? 'nose' : 'tail';
    room[end] = Math.min(room[end], Math.max(LEAST_ROOM, y / Math.abs(z)));
    room.side = Math.min(room.side, Math.max(LEAST_ROOM, y / Math.abs(place.getX(i))));
  }
  return room;
}

function motionOf(car: CarState, group: THREE.Group, { body, wielen }: RaceModel): BodyMotion {
  let l = motions.get(body);
  if (!l) {
    l = {
      lastSpeed: car.speed,
      lastHeading: car.heading,
      yaw: 0,
      p: group.position.clone(),
      v: new THREE.Vector3(),
      a: new THREE.Vector3(),
      rol: 0,
      rollV: 0,
      dive: 0,
      diveV: 0,
      lift: 0,
      liftV: 0,
      air: false,
      landed: 0,
      y0: body.position.y,
      wheelY: wielen.map((w) => w.pivot.position.y),
      wheelT: wielen.map(() => 0),
      room: roomToTurn(body),
    };
    motions.set(body, l);
  }
  return l;
}

/** In the air the nose drops (rad), the body rises (m), and the wheels hang out (m). */
const AIR = { dive: -0.03, lift: 0.06, wheels: -0.07, truckWheels: -0.2 };
/** A landing: the body's speed down (m/s) with its most, and how far the wheels spring in (m, s). */
const LANDING = {
  least: 0.35,
  perSpeed: 0.035,
  most: 1.2,
  truck: 1.7,
  time: 0.35,
  wheels: 0.06,
  truckWheels: 0.14,
};
/** How rough the ground is for a truck's wheels (m). */
const TRUCK_ROUGH: Partial<Record<RoadSurface, number>> = { dirt: 0.09, gras: 0.06 };
const TRUCK_ASPHALT = 0.018;

/** How rough the ground under a car is (m). */
function roughness({ type, surface, lateral }: CarState): number {
  if (surface !== undefined || type === 'divez')
    return (surface && TRUCK_ROUGH[surface]) ?? TRUCK_ASPHALT;
  const side = Math.abs(lateral);
  return side > GRASS_LAT ? 0.04 : side > ROAD_HALF ? 0.03 : 0.006;
}

const velocity = new THREE.Vector3();
const acceleration = new THREE.Vector3();
const ownPose = new THREE.Quaternion();

/** The body on springs, driven by the car's measured acceleration. */
function sprungBody(
  race: RaceState,
  car: CarState,
  nr: number,
  l: BodyMotion,
  group: THREE.Group,
  { body, wielen }: RaceModel,
  style: HandlingMode,
  dt: number,
): void {
  const d = clamp(dt, 0.001, 0.05);
  velocity.copy(group.position).sub(l.p).divideScalar(d);
  l.p.copy(group.position);
  // A car that was put elsewhere must not jolt.
  if (velocity.length() > 160) velocity.copy(l.v);
  acceleration.copy(velocity).sub(l.v).divideScalar(d).clampLength(0, 120);
  l.v.copy(velocity);
  l.a.lerp(acceleration, Math.min(1, 9 * dt));
  const la = acceleration.copy(l.a).applyQuaternion(ownPose.copy(group.quaternion).invert());

  const truck = car.type === 'divez' || car.surface !== undefined;
  const air = flies(car);
  const soft = truck ? 0.55 : 0.85;
  const fr = style.roll * soft;
  const fp = style.pitch * soft;
  const fv = style.veer * soft;
  const rollTarget = air ? 0 : clamp(la.x * 0.0045 * fr, -0.07 * fr, 0.07 * fr);
  const diveTarget = air ? AIR.dive : clamp(-la.z * 0.0035 * fp, -0.055 * fp, 0.055 * fp);
  const liftTarget = air ? AIR.lift * fv : clamp(-la.y * 0.006 * fv, -0.18, 0.09);
  if (l.air && !air) {
    const most = truck ? LANDING.truck : LANDING.most;
    l.liftV -= Math.min(most, LANDING.least + Math.abs(l.v.y) * LANDING.perSpeed) * fv;
    l.landed = LANDING.time;
  }
  l.air = air;
  l.rollV += (LEAN_SPRING.k * (rollTarget - l.rol) - LEAN_SPRING.d * l.rollV) * d;
  l.rol = clamp(l.rol + l.rollV * d, -0.18, 0.18);
  l.diveV += (LEAN_SPRING.k * (diveTarget - l.dive) - LEAN_SPRING.d * l.diveV) * d;
  l.dive = clamp(l.dive + l.diveV * d, -0.15, 0.15);
  l.liftV += (LIFT_SPRING.k * (liftTarget - l.lift) - LIFT_SPRING.d * l.liftV) * d;
  l.lift = clamp(l.lift + l.liftV * d, -0.24, 0.14);

  const tempo = Math.min(1, car.speed / 40);
  const t = race.raceTime;
  const tremble =
    car.surface === undefined
      ? tempo * 0.006 * fv * Math.sin(t * 47 + nr * 1.7) * Math.sin(t * 13.3 + nr)
      : 0;
  body.rotation.set(l.dive, 0, l.rol);
  body.position.y = l.y0 + l.lift + tremble;

  const rough = roughness(car);
  const pressed = ((truck ? LANDING.truckWheels : LANDING.wheels) * l.landed) / LANDING.time;
  const hang = truck ? AIR.truckWheels : AIR.wheels;
  l.landed = Math.max(0, l.landed - dt);
  const pace = Math.min(1, car.speed / 25);
  const s = car.distance;
  wielen.forEach((_, k) => {
    const bump = 0.6 * Math.sin(1.9 * s + 1.37 * k) + 0.4 * Math.sin(0.77 * s + 2.3 * k);
    const lean = (k % 2 ? 1 : -1) * l.rol * (truck ? 0.45 : 0.25);
    const target = air ? hang : rough * pace * bump + lean + pressed;
    l.wheelT[k] += (target - l.wheelT[k]) * Math.min(1, (air ? 6 : 18) * dt);
  });
}

/** A stiff body that only leans and dives a little. */
function stiffBody(
  car: CarState,
  nr: number,
  l: BodyMotion,
  body: THREE.Object3D,
  gas: number,
  dt: number,
) {
  const across = l.yaw * car.speed;
  l.rol += (clamp(-0.0028 * across, -0.065, 0.065) - l.rol) * Math.min(1, 7 * dt);
  l.dive += (clamp(-0.003 * gas, -0.045, 0.045) - l.dive) * Math.min(1, 6 * dt);
  body.rotation.set(l.dive, 0, l.rol);
  if (!car.isPlayer) return;
  const onKerb = car.surface === undefined && Math.abs(car.lateral) > ROAD_HALF;
  const t = performance.now() / 1000 + nr * 1.7;
  const result = Math.min(1, car.speed / 40) * (onKerb ? 0.018 : 0.004);
  body.position.y =
    l.y0 +
    result * (0.6 * Math.sin(37 * t) + 0.4 * Math.sin(23.3 * t)) +
    (onKerb && car.speed > 8 ? 0.012 : 0);
}

/** A car close to the road is a stiff one: it turns no farther than it has room. */
function stayAboveRoad({ room: { nose, tail, side } }: BodyMotion, { rotation }: THREE.Mesh): void {
  const { x, z } = rotation;
  const used = (x > 0 ? x / nose : -x / tail) + Math.abs(z) / side;
  if (used > 1) rotation.set(x / used, 0, z / used);
}

/** So much a tyre gives way to the wing above it (m). */
const TYRE_GIVES = 0.04;

/** Sets the wheels: a body that leans or dives over them presses them down before they come through. */
function settleWheels(l: BodyMotion, { body, wielen, room = Infinity }: RaceModel): void {
  const { position, rotation } = body;
  for (let k = 0; k < wielen.length; k++) {
    const hub = wielen[k].pivot.position;
    const wing = position.y - l.y0 + hub.x * rotation.z - hub.z * rotation.x;
    hub.y = l.wheelY[k] + Math.min(l.wheelT[k], Math.max(wing + room, -TYRE_GIVES));
  }
}

/** Whether a car throws up dust. */
function throwsDust(car: CarState): boolean {
  const surface = surfaceUnder(car);
  return car.speed > 6 && (surface === 'gras' || surface === 'dirt');
}

const down = new THREE.Vector3();

/** A puff behind a random rear wheel. */
function puffBehind(car: CarState, kind: PuffKind, strength: number): void {
  if (!car.model) return;
  const { wielen: wheels } = car.model;
  let choice = Math.floor(Math.random() * wheels.filter((w) => !w.front).length);
  for (const w of wheels) {
    if (w.front || choice-- > 0) continue;
    const place = hubPosition(w.pivot);
    if (car.group)
      place.addScaledVector(down.set(0, -1, 0).applyQuaternion(car.group.quaternion), 0.35);
    stoot(place, kind, strength);
    return;
  }
}

function dustAndSmoke(race: RaceState, car: CarState, dt: number): void {
  if (!car.isPlayer && !car.group?.visible) return;
  if (throwsDust(car)) {
    if (Math.random() < (car.isPlayer ? 0.7 : 0.25) * 40 * dt) puffBehind(car, 'stof', 0.5);
    return;
  }
  if (!car.isPlayer || flies(car)) return;
  const slip = Math.min(1, race.slide + (race.drift ? 0.55 : 0));
  const braking = car.speed > 22 && (race.input?.rem ?? 0) > 0 ? 0.5 : 0;
  const chance = Math.max(slip, braking * 0.6);
  if (Math.random() < chance * 40 * dt) puffBehind(car, 'rook', chance);
}

const exhaust = new THREE.Vector3();

/** What one car's body, wheels and tyres do in one drawn frame; physics stay as they are. */
export function autoBeweging(race: RaceState, car: CarState, nr: number, dt: number): void {
  const { group, model } = car;
  if (!group || !model) return;
  const l = motionOf(car, group, model);
  const d = Math.max(dt, 0.001);
  const gas = (car.speed - l.lastSpeed) / d;
  const yaw = wrapPi(car.heading - l.lastHeading) / d;
  l.lastSpeed = car.speed;
  l.lastHeading = car.heading;
  l.yaw += (yaw - l.yaw) * Math.min(1, 10 * dt);

  const style = gk219R();
  if (style.lijf) sprungBody(race, car, nr, l, group, model, style, dt);
  else stiffBody(car, nr, l, model.body, gas, dt);
  stayAboveRoad(l, model.body);
  settleWheels(l, model);

  const wheelAngle = car.isPlayer
    ? -car.steer * PLAYER_STEER
    : car.surface === undefined
      ? -clamp((l.yaw * 2.7) / Math.max(car.speed, 5), -0.45, 0.45)
      : 0;
  for (const w of model.wielen) {
    w.pivot.rotation.y = w.front ? wheelAngle : 0;
    w.spin.rotation.x = car.wheelSpin;
  }

  if (car.isPlayer && race.boost.actief > 0 && Math.random() < 0.9) {
    exhaust.set(0, 0.5, -race.phys.lengte / 2 - 0.1);
    stoot(group.localToWorld(exhaust), 'vlam', 1);
  }
  dustAndSmoke(race, car, dt);
}
