/**
 * One step of a stunt car on the road. The car keeps to the surface for as long as the road can
 * push against it; a gap, a launch pad, a crest, a slow loop or an edge without a rail ends that.
 */
import { clamp } from '../core/base/math';
import type { StuntStepOptions } from './car';
import { G, losLaten, moveAlong, pipeHeight, type StuntCarState, standOn } from './car';
import { punt, type RoadPoint, roadPoint } from './point';
import type { StuntTrack } from './types';
import { hands } from './zones';

/** Share of gravity inside a loop, so that large ones can be driven. */
const LUS_G = 0.55;

const FACTORS = { boostTop: 1.2, laneTop: 1.12, laneBoost: 0.35 };
/** Speed lost while coasting (m/s2, and per (m/s)2), and per m/s above the top speed. */
const LOSS = { still: 0.8, air: 0.0022, above: 1.5 };
/** A car may roll back down a slope this fast (m/s). */
const BACKWARD = -8;

/** A launch pad throws cars faster than the first up with the second (m/s). */
const LAUNCH = { from: 12, up: 20 };
/** What a car that is thrown up keeps of its slide and of its heading against the road. */
const STRAIGHT = { vx: 0.25, e: 0.3 };

/** A leaning road grips better by this much; ice leaves a share. */
const LEAN_GRIP = 2.2;
const ICE_GRIP = 0.4;
const MAX_HEADING = 0.9;

/** The road lets go below this push (m/s2), except a slow car on upright road. */
const LIFT = { push: -2, speed: 4, upright: 0.3 };
/** A car this fast (m/s) would fly over the rails behind a crest: between them the road holds it. */
const RAILED = 80;

/** Room between a car's middle and the edges (m): rails, half-pipe, open edge, divider. */
const ROOM = { rail: 1.3, pipe: 0.4, open: 0.5, divider: 1.35 };
/** A hit into a wall (m/s) costs speed from the first on, at most once per so many seconds. */
const WALL = { hit: 1.5, rest: 0.35, cost: 0.025, most: 0.75, spark: 0.2 };

const here = roadPoint();
const ahead = roadPoint();

/** How the road bends where the car is, per metre: up toward its hollow side, and toward r. */
const bend = { up: 0, side: 0 };

function readBend(track: StuntTrack, s: number, ds: number): void {
  const f = here;
  const g = punt(track, s + ds, ahead);
  const dx = g.p[0] - f.p[0];
  const dy = g.p[1] - f.p[1];
  const dz = g.p[2] - f.p[2];
  const d = Math.max(0.25, Math.sqrt(dx * dx + dy * dy + dz * dz));
  const tx = g.t[0] - f.t[0];
  const ty = g.t[1] - f.t[1];
  const tz = g.t[2] - f.t[2];
  bend.up = (tx * f.u[0] + ty * f.u[1] + tz * f.u[2]) / d;
  bend.side = (tx * f.r[0] + ty * f.r[1] + tz * f.r[2]) / d;
}

const gravity = (f: RoadPoint): number => (f.lus ? G * LUS_G : G);

/** Sideways acceleration that the tyres hold here (m/s2). */
const cornering = (car: StuntCarState, f: RoadPoint): number =>
  hands.auto.bocht * (1 + LEAN_GRIP * Math.abs(f.r[1])) * (car.opIjs ? ICE_GRIP : 1);

/** The side of the divider that a car is on; 1 along r. */
const sideOf = (x: number): number => (x < 0 ? -1 : 1);

function drive(car: StuntCarState, f: RoadPoint, dt: number): void {
  const { auto, input } = hands;
  const boosting = car.boostT > 0;
  const fastLane = f.deler && f.randUit !== 0 && sideOf(car.x) === f.randUit;
  const top = auto.top * (boosting ? FACTORS.boostTop : 1) * (fastLane ? FACTORS.laneTop : 1);
  const { v } = car;
  let acc = input.gas * auto.versnel * Math.max(0.06, 1 - (v / Math.max(1, top)) ** 2);
  if (v > 0) acc -= input.rem * auto.rem;
  if (input.gas === 0 && input.rem === 0) acc -= Math.sign(v) * (LOSS.still + LOSS.air * v * v);
  if (v > top) acc -= LOSS.above * (v - top);
  if (boosting) acc += auto.boost;
  if (fastLane) acc += FACTORS.laneBoost * auto.boost;
  car.v = Math.max(BACKWARD, v + (acc - gravity(f) * f.t[1]) * dt);
  // Brakes stop a car; they don't drive it backwards.
  if (input.rem > 0 && v > 0 && car.v < 0) car.v = 0;
}

/** A wanted turning rate, limited softly. */
function softLimit(wanted: number, limit: number): number {
  const a = Math.abs(wanted);
  if (a < 0.8 * limit) return wanted;
  const over = (a - 0.8 * limit) / Math.max(1e-4, 0.2 * limit);
  return Math.sign(wanted) * limit * (0.8 + 0.2 * Math.tanh(over));
}

/** Steering by turning: follows part of a bend by itself; too fast, the tyres give up. */
function turn(car: StuntCarState, f: RoadPoint, options: StuntStepOptions, dt: number): void {
  const { auto, input } = hands;
  const w = Math.max(0, car.v);
  let most = Math.min(Math.max(w, 1) / 5.5, cornering(car, f) / Math.max(w, 4));
  if (input.drift) {
    most *= 1.6 * (options.driftF ?? 1);
    car.v -= 2 * dt;
  }
  const track = -w * bend.side;
  const straighten = (input.stuur === 0 ? (options.terugF ?? 1.1) : 0.3) * car.e;
  const steering = input.stuur * most * 0.86 - straighten;
  if (f.el) {
    // On rails through the element; the steering comes on top.
    car.yawRel += (clamp(steering, -most, most) - car.yawRel) * Math.min(1, 12 * dt);
    car.yawRate = track + car.yawRel;
  } else {
    const need = Math.abs(track);
    const limit = most + clamp(need - most, 0, 0.18 * most);
    const rate = softLimit(steering + (options.hulpF ?? 0.52) * track, limit);
    const over = (need - most) / Math.max(0.15, most);
    const slide = over > 0.04 && w > 12 ? Math.min(1, 2 * over) : 0;
    car.slipG += (slide - car.slipG) * Math.min(1, 8 * dt);
    car.slip = car.slipG > 0.02 ? car.slipG : 0;
    car.v -= 16 * car.slip * dt;
    car.yawRate += (rate - car.yawRate) * Math.min(1, 12 * (auto.yawResp ?? 1) * dt);
    car.yawRel = car.yawRate - track;
  }
  car.e = clamp(car.e + car.yawRel * dt, -MAX_HEADING, MAX_HEADING);
  if (f.schans) car.e *= Math.exp(-7 * dt);
  car.vx = -w * Math.sin(car.e) - G * f.r[1] * dt * Math.max(0.1, 1 - w / 45);
}

/** Slope of a half-pipe's floor at a lateral offset (rad), rising toward r. */
function pipeSlope({ pijp, b }: RoadPoint, x: number): number {
  const half = b / 2;
  return Math.atan((2 * pijp * clamp(x / half, -1, 1)) / half);
}

/** Steering sideways, as computer-driven cars and everybody in a half-pipe do. */
function slideOver(car: StuntCarState, f: RoadPoint, dt: number): void {
  const { auto, input } = hands;
  const w = Math.abs(car.v);
  car.e *= Math.exp(-4 * dt);
  car.yawRate = 0;
  const goal = -input.stuur * auto.stuur * Math.min(1, 0.35 + w / 40);
  car.vx += (goal - car.vx) * Math.min(1, auto.grip * dt);
  car.vx -= G * f.r[1] * dt * Math.max(0.15, 1 - w / 45);
  if (f.pijp > 0) {
    car.vx -= 1.4 * G * Math.sin(pipeSlope(f, car.x)) * dt;
  } else if (f.u[1] > 0.5 && !f.el) {
    const need = car.v * car.v * bend.side;
    const over = Math.abs(need) - cornering(car, f);
    if (over <= 0) return;
    car.vx -= Math.sign(need) * over * dt;
    car.slip = Math.min(1, over / 30);
    car.v *= 1 - 0.25 * car.slip * dt;
  }
}

/** A wall at x on side k. Hard hits cost speed, once in a while; true for those. */
function hitWall(car: StuntCarState, x: number, k: number): boolean {
  const hit = Math.max(0, car.vx * k);
  car.x = x;
  car.vx = -k * Math.min(1.5, 0.25 * hit);
  if (hit <= WALL.hit || car.muurT > 0) return false;
  car.v *= Math.max(WALL.most, 1 - WALL.cost * hit);
  car.schuurT = WALL.spark;
  car.muurKlap = hit;
  car.muurT = WALL.rest;
  return true;
}

/** Keeps the car between walls and rails; false when it went over an open edge. */
function edges(car: StuntCarState, f: RoadPoint, dt: number): boolean {
  if (f.deler && Math.abs(car.x) < ROOM.divider) {
    const k = car.x === 0 ? -f.randUit || 1 : Math.sign(car.x);
    hitWall(car, k * ROOM.divider, -k);
  }
  const half = f.b / 2 - (f.pijp > 0 ? ROOM.pipe : ROOM.rail);
  if (Math.abs(car.x) <= half) return true;
  const k = Math.sign(car.x);
  if (f.pijp > 0) {
    car.x = k * half;
    car.vx *= -0.3;
    car.schuurT = WALL.spark;
    car.muurKlap = 2;
  } else if (f.rand && f.randUit !== k) {
    const hard = hitWall(car, k * half, k);
    car.e *= car.e * -k > 0 ? 0.15 : 0.4;
    car.yawRate *= 0.3;
    car.v *= 1 - 0.15 * dt;
    if (!hard && Math.random() < 0.3) {
      car.schuurT = 0.1;
      car.muurKlap = 1;
    }
  } else if (Math.abs(car.x) > f.b / 2 - ROOM.open) {
    car.zijY = f.p[1] + car.x * f.r[1];
    return false;
  }
  return true;
}

/** Lays the car on the road where it has come to; a half-pipe's floor leans under it. */
function lieDown(track: StuntTrack, car: StuntCarState): void {
  const f = punt(track, car.s, car.frame);
  standOn(car, pipeHeight(f, car.x));
  moveAlong(car);
  if (f.pijp <= 0) return;
  const slope = pipeSlope(f, car.x);
  const c = Math.cos(slope);
  const s = Math.sin(slope);
  for (let k = 0; k < 3; k++) {
    const u = f.u[k];
    f.u[k] = u * c - f.r[k] * s;
    f.r[k] = f.r[k] * c + u * s;
  }
}

function straighten(car: StuntCarState): void {
  car.vx *= STRAIGHT.vx;
  car.e *= STRAIGHT.e;
}

export function stepOnRoad(
  track: StuntTrack,
  car: StuntCarState,
  options: StuntStepOptions,
  dt: number,
): void {
  const f = punt(track, car.s, here);
  if (f.gat) {
    losLaten(track, car);
    return;
  }
  if (car.lanceer !== null && car.lanceer !== car.lanceerGehad && car.v > LAUNCH.from) {
    car.lanceerGehad = car.lanceer;
    car.lanceer = null;
    straighten(car);
    losLaten(track, car);
    for (let k = 0; k < 3; k++) car.vel[k] += LAUNCH.up * f.u[k];
    car.gelanceerd = true;
    return;
  }
  car.lanceer = null;

  drive(car, f, dt);
  readBend(track, car.s, Math.max(0.5, Math.abs(car.v) * dt));
  car.slip = 0;
  if (options.koers && f.pijp <= 0) turn(car, f, options, dt);
  else slideOver(car, f, dt);
  car.x += car.vx * dt;

  const railed = f.rand && f.randUit === 0 && f.u[1] > LIFT.upright;
  const push = car.v * car.v * bend.up + gravity(f) * f.u[1];
  const v = Math.abs(car.v);
  const holds = (v <= LIFT.speed && f.u[1] >= LIFT.upright) || (v > RAILED && railed);
  const lifts = push < LIFT.push && !holds && !car.opMagneet;
  // Rails keep a car that hops over a crest above the road.
  if (lifts && railed) straighten(car);
  if (lifts || !edges(car, f, dt)) {
    losLaten(track, car);
    return;
  }

  car.s = clamp(car.s + car.v * Math.cos(car.e) * dt, 0, track.lengte);
  car.yaw = options.koers ? -car.e : 0.8 * Math.atan2(car.vx, Math.max(3, Math.abs(car.v)));
  lieDown(track, car);
  if (car.boostT > 0) car.boostT -= dt;
}
