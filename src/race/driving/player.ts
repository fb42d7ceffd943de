/** How the player's car drives: steering, gas, brake, drift, grass and guardrail. */
import { pkFactoren } from '../../career/tuning';
import { chain } from '../../core/base/chain';
import { clamp, wrapPi } from '../../core/base/math';
import { kromming, trackHeading } from '../../track/model/along';
import { ROAD_HALF } from '../../track/model/circuits';
import { aandrijving, GRASS_LAT, WALL_LAT } from '../model/cartypes';
import { shakeCamera } from '../model/feedback';
import { ARCADE, gk219Gewicht, gk219R, type HandlingMode } from '../model/handling';
import type { CarPhysics, CarState, PerfFactors, RaceState } from '../model/types';
import { isMakkelijk, toonTouch } from '../setup/settings';
import { BOOST_LAAD } from './boost';

/** Steering built up from keys, per second; following a stick, per second. */
const STEERING = { op: 6, upEasy: 4.8, back: 11, stick: 16, stickTouch: 11 };
/** Share of the steering that is left at top speed. */
const STEERING_TOP_SPEED = 0.7;

/** Gas is cut before bends: look-ahead (m) and speed above the safe one that is left alone (m/s). */
const HELP = { step: 10, far: 70, margin: 6, easyMargin: 1.5, brake: 0.7, grip: 1.05 };

/** A drift begins with a tap on the brake while steering (speed m/s, steering -1..1). */
const DRIFT = {
  speed: 20,
  steer: 0.35,
  /** it ends with a held brake, or straightened or slow, after these seconds */
  endBrake: 0.3,
  endStraight: 0.25,
  straight: 0.15,
  slow: 13,
  minGas: 0.75,
  yaw: 1.35,
  /** speed lost (m/s2) and how much faster the boost loads */
  loss: 3,
  loading: 3.2,
};

/** What a slipstream adds to the top speed, and a boost to top speed and pull. */
const TOWED = 0.07;
const BOOSTED = { top: 0.18, pull: 0.6 };
/** The engine's share of pull that is left with both pedals down. */
const BOTH_PEDALS = 0.55;
/** A turbo lags below this speed (m/s); a limited slip helps from this steering on. */
const LAG_BELOW = 13;
const SLIP_FROM = 0.3;
/** How quickly a car that is too fast for its engine loses the excess (per s). */
const EXCESS_LOSS = 1.5;

/** Speed lost while coasting (m/s2, and per (m/s)2). */
const COASTING = { vast: 0.8, lucht: 0.0022 };
const GRASS_DRIVING = { from: 9, loss: 5, grip: 0.72, rough: 0.75 };
/** Turning rate at walking pace: one radian per this many metres. */
const TURNING_CIRCLE = 5.5;
const MAX_ANGLE = 0.9;

/** What the player's car can do in this very step. */
export type StepPhysics = Pick<CarPhysics, 'maxSpeed' | 'accel' | 'brake' | 'grip' | 'offroad'>;
const stepCar: StepPhysics = { maxSpeed: 0, accel: 0, brake: 0, grip: 0, offroad: 0 };

/** The car's record, tuned and in the handling mode. Surfaces and effects of a track lie around it. */
export const stepPhysics = chain(
  (race: RaceState, pf: PerfFactors, weight: number): StepPhysics => {
    const { phys } = race;
    stepCar.maxSpeed = phys.maxSpeed * pf.top;
    stepCar.accel = phys.accel * pf.acc;
    stepCar.brake = phys.brake * ARCADE.rem * pf.rem;
    stepCar.grip = phys.grip * ARCADE.grip * weight * pf.grip;
    stepCar.offroad = phys.offroad * GRASS_DRIVING.rough;
    return stepCar;
  },
);

/** Steering scale: 1 at rest, 0.7 from the top speed on. */
const gk220Stuur = (v: number, vmax: number): number =>
  1 - (1 - STEERING_TOP_SPEED) * clamp(v / Math.max(1, vmax), 0, 1) ** 2;

/** Turns the steering toward its target: a stick is followed, keys build up and let go. */
function steerCar(
  car: CarState,
  target: number,
  analoog: boolean,
  m: HandlingMode,
  dt: number,
): void {
  if (analoog) {
    const k = toonTouch() ? STEERING.stickTouch : STEERING.stick;
    car.steer += (target - car.steer) * Math.min(1, k * dt);
    return;
  }
  if (target * car.steer < 0) car.steer = 0;
  const tempo =
    target === 0 ? STEERING.back * m.terug : (isMakkelijk() ? STEERING.upEasy : STEERING.op) * m.op;
  car.steer += clamp(target - car.steer, -tempo * dt, tempo * dt);
}

/** True when the car comes too fast for a bend ahead; the gas is cut, the brake stays the player's. */
function tooFast(race: RaceState, car: CarState, w: StepPhysics): boolean {
  const margin = isMakkelijk() ? HELP.easyMargin : HELP.margin;
  for (let d = HELP.step; d <= HELP.far; d += HELP.step) {
    const k = Math.abs(kromming(race.path, car.distance + d));
    if (k < 0.0001) continue;
    const safe2 = (w.grip * HELP.grip) / k;
    if (car.speed > Math.sqrt(safe2 + 2 * w.brake * HELP.brake * d) + margin) return true;
  }
  return false;
}

/** Begins and ends the drift. */
function driftCar(car: CarState, brake: number, m: HandlingMode, dt: number): void {
  const tik = brake > 0 && !car._remVorig;
  car._remVorig = brake > 0;
  const across = Math.abs(car.steer);
  if (!car.drift) {
    if (!tik || across <= DRIFT.steer || car.speed <= DRIFT.speed * m.driftMin) return;
    car.drift = true;
    car.driftT = 0;
    car.driftKant = car.steer > 0 ? 1 : -1;
  }
  car.driftT += dt;
  const held = brake > 0 && car.driftT > DRIFT.endBrake;
  const straight = across < DRIFT.straight || car.speed < DRIFT.slow;
  if (held || (straight && car.driftT > DRIFT.endStraight)) car.drift = false;
}

/** Gas, brake and everything that takes speed away. */
function changeSpeed(
  race: RaceState,
  car: CarState,
  w: StepPhysics,
  pf: PerfFactors,
  gas: number,
  brake: number,
  onGrass: boolean,
  dt: number,
): void {
  const v = car.speed;
  const nitro = race.boost.actief > 0 ? (pf.nitro ?? 1) : 0;
  const vmax = w.maxSpeed * (1 + TOWED * race.slip) * (1 + BOOSTED.top * nitro);
  if (gas > 0) {
    let pull = aandrijving(w, v, vmax) * gk219R().acc * gas * (1 + BOOSTED.pull * nitro);
    // With both pedals down the brake wins, but the engine keeps pulling.
    if (brake > 0) pull *= BOTH_PEDALS;
    if (!nitro && v < LAG_BELOW) pull *= 1 - (pf.lag ?? 0);
    if (Math.abs(car.steer) > SLIP_FROM) pull *= 1 + (pf.lsd2 ?? 0);
    car.speed += pull * dt;
  }
  if (brake > 0) car.speed -= w.brake * brake * dt;
  else if (gas <= 0) car.speed -= (COASTING.vast + COASTING.lucht * v * v) * dt;
  if (v > vmax) car.speed -= (v - vmax) * EXCESS_LOSS * dt;
  if (onGrass && v > GRASS_DRIVING.from)
    car.speed -= GRASS_DRIVING.loss * w.offroad * Math.min(1, v / 30) * dt;
  car.speed = Math.max(0, car.speed);
}

/** A turning rate that nears its limit smoothly instead of being cut at it. */
function softLimit(yaw: number, limit: number): number {
  const free = 0.8 * limit;
  const a = Math.abs(yaw);
  if (a < free) return yaw;
  return (
    Math.sign(yaw) * (free + 0.2 * limit * Math.tanh((a - free) / Math.max(1e-4, 0.2 * limit)))
  );
}

/** Bounces the car off the guardrail. */
function hitGuardrail(race: RaceState, car: CarState, track: number, angle: number): void {
  if (Math.abs(car.lateral) <= WALL_LAT) return;
  const hit = Math.abs(car.speed * Math.sin(angle));
  car.lateral = Math.sign(car.lateral) * (WALL_LAT - 0.06);
  if (!race.duivel) car.speed *= clamp(1 - 0.03 * hit, 0.6, 0.985);
  car.heading = track - 0.1 * angle;
  car.drift = false;
  car.yawRate = 0;
  if (hit <= 2) return;
  shakeCamera(race, 0.25 + hit / 12);
  race._sp.botsingen++;
}

/** The largest turning rate at this speed (rad/s), and what a drift costs and gives. */
function yawLimit(
  race: RaceState,
  car: CarState,
  w: StepPhysics,
  pf: PerfFactors,
  onGrass: boolean,
  dt: number,
): number {
  const v = car.speed;
  let grip = w.grip * (1 + (pf.aero ?? 0) * clamp((v - 18) / 10, 0, 1));
  if (onGrass) grip *= GRASS_DRIVING.grip;
  if (race.linksRem) grip *= 1.04;
  const limit = Math.min(Math.max(v, 1) / TURNING_CIRCLE, grip / Math.max(v, 4));
  if (!car.drift) return limit;
  const { boost } = race;
  car.speed -= DRIFT.loss * (pf.lsd1 ? 0.6 : 1) * dt;
  if (boost.over < boost.aantal) boost.laden += (dt / BOOST_LAAD) * DRIFT.loading;
  return limit * DRIFT.yaw * gk219R().drift;
}

/** How far the body stands across the road. */
function driftStance(car: CarState, m: HandlingMode, dt: number): void {
  const target = car.drift ? car.driftKant * (0.32 + 0.18 * Math.abs(car.steer)) * m.driftHoek : 0;
  car.driftHoek += (target - car.driftHoek) * Math.min(1, (car.drift ? 3.6 : 3) * dt);
}

/** Too fast for the bend the tyres scrub speed off; a drift doesn't. `excess` is the excess. */
function slideSideways(race: RaceState, car: CarState, excess: number, dt: number): void {
  const target = excess > 0.04 && car.speed > 12 ? Math.min(1, 2 * excess) : 0;
  race.slide = car.drift ? 0 : race.slide + (target - race.slide) * Math.min(1, 8 * dt);
  if (race.slide < 0.02) race.slide = 0;
  car.speed -= 16 * race.slide * dt;
}

/** Kerbs and grass shake the camera. */
function bumps(race: RaceState, car: CarState, pf: PerfFactors): void {
  const side = Math.abs(car.lateral);
  let result = 0;
  if (side > GRASS_LAT) result = car.speed > GRASS_DRIVING.from ? 0.14 : 0;
  else if (side > ROAD_HALF && car.speed > 15) result = pf.kerb ? 0.032 : 0.08;
  shakeCamera(race, result);
}

/** One step of the player's car: the step's input in, the changed car out. */
export function stepPlayer(race: RaceState, car: CarState, dt: number): void {
  const { path } = race;
  const input = race.input ?? race.readInput();
  const m = gk219R();
  const pf = (race.pkF ??= pkFactoren());
  const w = stepPhysics(race, pf, gk219Gewicht(race, car, dt, car.steer));
  const onGrass = Math.abs(car.lateral) > GRASS_LAT && !race.duivel;

  const calm = m.lijf ? gk220Stuur(car.speed, race.phys.maxSpeed) : 1;
  steerCar(car, input.steer * calm, input.analoog, m, dt);
  race.steerVisual = car.steer;

  let { gas, rem } = input;
  const boost = race.boost.actief > 0;
  if (gas > 0 && !boost && !car.drift && tooFast(race, car, w)) gas = 0;
  if (boost && gas < 0.5 && rem === 0) gas = 1;
  driftCar(car, rem, m, dt);
  race.drift = car.drift ? 1 : 0;
  if (car.drift) {
    rem = 0;
    gas = Math.max(gas, DRIFT.minGas);
  }
  changeSpeed(race, car, w, pf, gas, rem, onGrass, dt);
  race.linksRem = gas > 0 && rem > 0 && car.speed > 10;

  const maxYaw = yawLimit(race, car, w, pf, onGrass, dt);
  driftStance(car, m, dt);

  // How fast the road turns under the car: the outside of a bend is longer than the inside.
  const track = trackHeading(path, car.distance);
  const k = kromming(path, car.distance);
  const geo = Math.max(0.35, 1 + k * car.lateral);
  const trackYaw = (k * car.speed) / geo;
  const needed = Math.abs(trackYaw);

  // It follows part of the bend by itself and straightens up when the steering is let go.
  let angle = wrapPi(car.heading - track);
  const help = ARCADE.hulp * trackYaw - (input.steer === 0 ? 1.1 : 0.3) * angle;
  const limit = maxYaw + clamp(needed - maxYaw, 0, 0.18 * maxYaw);
  const yaw = softLimit(car.steer * maxYaw * 0.86 + help, limit);
  slideSideways(race, car, (needed - maxYaw) / Math.max(0.15, maxYaw), dt);
  car.speed = clamp(car.speed, 0, w.maxSpeed * 1.25);

  car.yawRate += (yaw - car.yawRate) * Math.min(1, 12 * dt);
  angle = clamp(wrapPi(car.heading + car.yawRate * dt - track), -MAX_ANGLE, MAX_ANGLE);
  car.heading = track + angle;
  car.lateral += (car.latKick - car.speed * Math.sin(angle)) * dt;
  car.latKick = pushOut(car.latKick, dt);
  car.distance += (car.speed * Math.cos(angle) * dt) / geo;
  if (race.kind.has.rail) hitGuardrail(race, car, track, angle);
  bumps(race, car, pf);
}

/** A sideways push a step later. */
export function pushOut(kick: number, dt: number): number {
  const rest = kick * Math.exp(-5 * dt);
  return Math.abs(rest) < 0.02 ? 0 : rest;
}
