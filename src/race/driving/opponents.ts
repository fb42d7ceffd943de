/** How the computer drives: its line, its speed, and how it passes another car. */
import { chain } from '../../core/base/chain';
import { clamp } from '../../core/base/math';
import { NIVEAUS } from '../../data/levels';
import {
  groundScale,
  kromming,
  samplePlace,
  trackHeading,
  wrapDistance,
} from '../../track/model/along';
import { ROAD_HALF, STEP } from '../../track/model/circuits';
import type { TrackPath } from '../../track/model/types';
import { aandrijving } from '../model/cartypes';
import type { CarPhysics, CarState, DroppedItem, RaceState } from '../model/types';
import { pushOut } from './player';
import { aiPhys } from './rivalcar';

/** How far ahead bends are looked for, and in which steps (m). */
const LOOK_AHEAD = { far: 110, step: 5 };
/** A wider bend is a straight (m). */
const STRAIGHT_RADIUS = 10000;
/** Far from the player the others drive a little faster or slower: gap (m) and factor. */
const RUBBER_BAND = { behind: 140, sneller: 1.035, front: -220, slower: 0.97 };
/**
 * While the player is the devil, the others come to him: each swings around a place so far ahead of
 * him, so far to and fro (m), once in so many seconds, and so meets him again and again. It's drawn
 * there by so much speed for each metre (1/s), within these shares of its own.
 */
const PREY = { ahead: 14, swing: 30, time: 9, pull: 0.6, least: 0.4, most: 2 };
/** A car ahead counts from this far (m), and as many seconds before it would be reached. */
const SEEN = { least: 20, seconds: 1.8 };
/** Space to the side at which another car is passed (m). */
const PASSING_GAP = 2.8;
/** Seconds without the other car before its side is forgotten. */
const FORGET = 0.5;
/** The line stays this far from the road's edge; while passing it may come nearer (m). */
const LINE_MARGIN = { line: 1.4, inhalen: 1 };
const PASSING_EDGE = ROAD_HALF - LINE_MARGIN.inhalen;
/** Where more room is lacking, nobody passes (m). */
const SQUEEZE = 0.4;
/** A car that is so many lengths ahead isn't alongside. */
const BEHIND = 0.8;
/**
 * A slower car stands (m/s). Who stands has only those in the way that are this far ahead (m): two side
 * by side behind a parked car would wait for each other.
 */
const STANDS = { speed: 3, level: 2 };

/**
 * Each other's oil and spikes are seen so long before they would be reached (s), and passed with this
 * room (m). A driver of the first skill never sees any, one of the second sees all.
 */
const DROPS = { seen: 2.6, least: 20, room: 1.1, blind: 0.7, sharp: 1.03 };

/** Sideways motion toward the line: spring (1/s2), damping (1/s) and limits (m, s). */
const SIDEWAYS = { spring: 2.6, damping: 3.2, maxA: 6.5, jerk: 40, maxV: 3.6, target: 3.4 };

const toward = (now: number, target: number, atMost: number): number =>
  now + clamp(target - now, -atMost, atMost);

/**
 * The fastest speed from which every bend ahead can still be taken. This is most of the work of a
 * step, so it walks the samples itself.
 */
function cornerSpeed(path: TrackPath, car: CarState, grip: number, brake: number): number {
  const { samples } = path;
  const n = samples.length;
  let place = samplePlace(path, car.distance);
  let v2 = Number.POSITIVE_INFINITY;
  for (let d = 0; d <= LOOK_AHEAD.far; d += LOOK_AHEAD.step) {
    const i = Math.floor(place);
    const a = samples[i].turn;
    const k = (a + (samples[i + 1 === n ? 0 : i + 1].turn - a) * (place - i)) / STEP;
    const radius = Math.max(0.35, 1 + k * car.lateral) / Math.abs(k);
    if (radius < STRAIGHT_RADIUS) v2 = Math.min(v2, grip * radius + 2 * brake * d);
    place += LOOK_AHEAD.step / STEP;
    if (place >= n) place -= n;
  }
  return Math.sqrt(v2);
}

/** From the outside into a bend, and to the inside once it is there (m from the centre). */
export function racingLine(path: TrackPath, distance: number): number {
  const far = kromming(path, distance + 32) * STEP;
  const near = kromming(path, distance + 8) * STEP;
  const limit = ROAD_HALF - LINE_MARGIN.line;
  return clamp(((far * 16 - near * 30) * ROAD_HALF) / 5.4, -limit, limit);
}

/** What a computer driver sees and wants in this step. */
const driverWish = { lijn: 0, v: 0, maat: 1, lap: 1 };

/** How far another car is ahead on the road, in metres over the ground, whatever lap it is on. */
const metresAhead = (car: CarState, o: CarState): number =>
  wrapDistance(o.distance - car.distance, driverWish.lap) * driverWish.maat;

/** The nearest car ahead or alongside; a much slower one is seen from farther off. */
function carInTheWay(race: RaceState, car: CarState, lengte: number): CarState | null {
  let who: CarState | null = null;
  let nearest = Number.POSITIVE_INFINITY;
  for (const o of race.cars) {
    // Nobody gets out of the devil's way.
    if (o === car || o.finished || (race.duivel && o.isPlayer)) continue;
    const dz = metresAhead(car, o);
    if (car.speed < STANDS.speed && dz < STANDS.level) continue;
    const dl = Math.abs(o.lateral - car.lateral);
    const seen = SEEN.least + Math.max(0, car.speed - o.speed) * SEEN.seconds;
    const front = dz > 0 && dz < seen && dl < 2.5;
    const beside = Math.abs(dz) < lengte + 1 && dl < 2.7;
    if ((!front && !beside) || Math.abs(dz) >= nearest) continue;
    who = o;
    nearest = Math.abs(dz);
  }
  return who;
}

const besideCar = (o: CarState, side: number): number => o.lateral + side * PASSING_GAP;

/** How much room a car lacks that passes another on this side (m). */
const squeezed = (o: CarState, side: number): number => Math.abs(besideCar(o, side)) - PASSING_EDGE;

/**
 * Two side by side behind a slower car would hold each other there: the one with room on its outer side
 * passes that car too.
 */
function passBoth({ cars }: RaceState, car: CarState, o: CarState): void {
  const { kant } = car.ontwijk;
  for (const slow of cars) {
    if (slow === car || slow === o || slow.finished || slow.speed > car.speed + 1) continue;
    const dz = metresAhead(car, slow);
    if (dz < 0 || dz > SEEN.least || squeezed(slow, kant) > 0) continue;
    if (Math.abs(slow.lateral - driverWish.lijn) < PASSING_GAP)
      driverWish.lijn = besideCar(slow, kant);
  }
}

/** Passes the car in the way, or follows it where there is no room. */
function overtake(race: RaceState, car: CarState, o: CarState, lengte: number): void {
  const { ontwijk } = car;
  const dz = metresAhead(car, o);
  if (Math.abs(dz) < lengte + 1) {
    // Side by side each keeps the side it is on; to change it is to push through the other.
    ontwijk.wie = o;
    ontwijk.kant = car.lateral >= o.lateral ? 1 : -1;
  } else if (ontwijk.wie !== o) {
    ontwijk.wie = o;
    if (Math.abs(o.lateral) > 1.2) ontwijk.kant = o.lateral > 0 ? -1 : 1;
    else ontwijk.kant = driverWish.lijn >= o.lateral ? 1 : -1;
  }
  ontwijk.vrij = 0;
  // From behind one takes the other side where this one has no room, or would follow for ever.
  const behind = dz > BEHIND * lengte || o.speed < STANDS.speed;
  if (behind && squeezed(o, ontwijk.kant) > SQUEEZE) ontwijk.kant *= -1;
  driverWish.lijn = clamp(besideCar(o, ontwijk.kant), -PASSING_EDGE, PASSING_EDGE);
  if (Math.abs(dz) < lengte + 1) passBoth(race, car, o);
  if (squeezed(o, ontwijk.kant) > SQUEEZE && dz > 0 && dz < 12)
    driverWish.v = Math.min(driverWish.v, o.speed - 0.3);
  if (dz > 0 && dz < 7 && o.speed < car.speed && Math.abs(o.lateral - car.lateral) < 2.2)
    driverWish.v = Math.min(driverWish.v, o.speed);
}

/** Keeps the side while the passed car is near, so that two cars don't swap sides at every step. */
function keepSide(car: CarState, lengte: number, dt: number): void {
  const { ontwijk } = car;
  const o = ontwijk.wie;
  if (!o) return;
  const dz = metresAhead(car, o);
  if (!o.finished && dz > -(lengte + 2) && dz < 24) {
    ontwijk.vrij = 0;
    driverWish.lijn = besideCar(o, ontwijk.kant);
    return;
  }
  ontwijk.vrij += dt;
  if (ontwijk.vrij > FORGET) ontwijk.wie = null;
}

/** Whether a driver sees what lies there: each his own, and the same in every step. */
function notices({ skill, number }: CarState, { toeval }: DroppedItem): boolean {
  const attention = (toeval * 997 * number) % 1;
  return attention < (skill - DROPS.blind) / (DROPS.sharp - DROPS.blind);
}

/**
 * Steers round the next oil or spikes on its way, on the side where there is room. Nobody sees the
 * player's: what he drops behind him is to hit.
 */
function avoidDrops({ items }: RaceState, car: CarState): void {
  if (!items || items.obj.length === 0) return;
  let nearest = Math.max(DROPS.least, car.speed * DROPS.seen);
  let next: DroppedItem | null = null;
  for (const o of items.obj) {
    if (o.soort === 'rook' || o.eigenaar.isPlayer || o.gehad.has(car)) continue;
    const dz = wrapDistance(o.d - car.distance, driverWish.lap) * driverWish.maat;
    if (dz < -o.r || dz >= nearest || Math.abs(driverWish.lijn - o.lat) >= o.b + DROPS.room)
      continue;
    if (!notices(car, o)) continue;
    next = o;
    nearest = dz;
  }
  if (!next) return;
  const away = next.b + DROPS.room;
  const side = car.lateral >= next.lat ? 1 : -1;
  const free = Math.abs(next.lat + side * away) <= PASSING_EDGE;
  driverWish.lijn = next.lat + (free ? side : -side) * away;
}

/** Moves the car sideways to its line, as a driver would: gently, and with a weave of its own. */
function moveSideways(car: CarState, dt: number): void {
  const sway = Math.sin(car.distance / 37 + car.lijn * 9.1) * 0.22;
  car.doelS = toward(car.doelS, driverWish.lijn + sway, SIDEWAYS.target * dt);
  const a = SIDEWAYS.spring * (car.doelS - car.lateral) - SIDEWAYS.damping * car.latV;
  car.latA = toward(car.latA, clamp(a, -SIDEWAYS.maxA, SIDEWAYS.maxA), SIDEWAYS.jerk * dt);
  car.latV = clamp(car.latV + car.latA * dt, -SIDEWAYS.maxV, SIDEWAYS.maxV);
  car.lateral += (car.latV + car.latKick) * dt;
  car.latKick = pushOut(car.latKick, dt);
}

/** How fast an opponent drives that is so far ahead of the devil. */
export function preySpeed(
  { cars, raceTime }: RaceState,
  car: CarState,
  ahead: number,
  own: number,
): number {
  const turn = raceTime / PREY.time + cars.indexOf(car) / (cars.length - 1);
  const goal = PREY.ahead + PREY.swing * Math.sin(2 * Math.PI * turn);
  const wanted = cars[0].speed + PREY.pull * (goal - ahead);
  return clamp(wanted, PREY.least * own, PREY.most * own);
}

/** Keeps the field together: a speed, as the place behind or ahead of the player changes it. */
function inTheField(race: RaceState, car: CarState, v: number): number {
  const [player] = race.cars;
  if (car === player) return v;
  const gap = player.distance - car.distance;
  if (race.duivel) return preySpeed(race, car, -gap, v);
  if (gap > RUBBER_BAND.behind) return v * RUBBER_BAND.sneller;
  return gap < RUBBER_BAND.front ? v * RUBBER_BAND.slower : v;
}

/** One step of a car that the computer drives, on a given physics record. */
function driveCar(race: RaceState, car: CarState, ph: CarPhysics, dt: number): void {
  const { path } = race;
  const nv = NIVEAUS[race.niveau];
  const grip = ph.grip * nv.grip * car.skill;
  const brake = ph.brake * nv.rem;
  const top = nv.top + 0.06 * car.skill;
  const v = car.speed;

  driverWish.v = Math.min(ph.maxSpeed * top, cornerSpeed(path, car, grip, brake));
  driverWish.maat = groundScale(path, car.distance);
  driverWish.lap = path.totalLength;
  driverWish.v = inTheField(race, car, driverWish.v);

  driverWish.lijn = racingLine(path, car.distance) + car.lijn;
  const o = carInTheWay(race, car, ph.lengte);
  if (o) overtake(race, car, o, ph.lengte);
  else keepSide(car, ph.lengte, dt);
  avoidDrops(race, car);
  driverWish.lijn = clamp(driverWish.lijn, -PASSING_EDGE, PASSING_EDGE);

  car.pedaal = toward(car.pedaal, clamp((driverWish.v - v) * 1.6, -1, 1), 9 * dt);
  const most = Math.max(ph.maxSpeed * Math.max(1, top), race.duivel ? driverWish.v * 1.1 : 0);
  if (car.pedaal > 0) car.speed += aandrijving(ph, v, most) * car.skill * car.pedaal * dt;
  else car.speed += car.pedaal * brake * 1.15 * dt;
  const tooMuch = v - driverWish.v - 1.5;
  if (tooMuch > 0) car.speed -= Math.min(brake, tooMuch * 3) * dt;
  car.speed = Math.max(0, car.speed);

  moveSideways(car, dt);
  const angle = Math.atan2(-(car.latV + 0.5 * car.latKick), Math.max(6, car.speed));
  car.hoekS += (clamp(angle, -0.35, 0.35) - car.hoekS) * (1 - Math.exp(-9 * dt));
  car.heading = trackHeading(path, car.distance) + car.hoekS;
  car.distance += (car.speed * dt) / Math.max(0.35, 1 + kromming(path, car.distance) * car.lateral);
}

/**
 * One step of a computer-driven car. The player's own car keeps its own record, also while the
 * computer drives it.
 */
export const stepAI = chain((race: RaceState, car: CarState, dt: number): void =>
  driveCar(race, car, car.isPlayer ? race.phys : aiPhys(race), dt),
);
