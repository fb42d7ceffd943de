import { pkFactoren } from '../../career/tuning';
import { chain } from '../../core/chain';
import { clamp, wrapPi } from '../../core/math';
import { baanKoers, kromming } from '../../track/along';
import { ROAD_HALF } from '../../track/circuits';
import { aandrijving, GRASS_LAT, WALL_LAT } from '../model/cartypes';
import { shakeCamera } from '../model/feedback';
import { ARCADE, gk219Gewicht, gk219R, type HandlingMode } from '../model/handling';
import type { CarPhysics, CarState, PerfFactors, RaceState } from '../model/types';
import { isMakkelijk, toonTouch } from '../setup/settings';
import { BOOST_LAAD } from './boost';

/** Steering built up from keys, per second; following a stick, per second. */
const STUUR = { op: 6, opMakkelijk: 4.8, terug: 11, stick: 16, stickTouch: 11 };
/** Share of the steering that is left at top speed. */
const STUUR_VOL = 0.7;

/** Gas is cut before bends: look-ahead (m) and speed above the safe one that is left alone (m/s). */
const HULP = { stap: 10, ver: 70, marge: 6, margeMakkelijk: 1.5, rem: 0.7, grip: 1.05 };

/** A drift begins with a tap on the brake while steering (speed m/s, steering -1..1). */
const DRIFT = {
  snelheid: 20,
  stuur: 0.35,
  /** it ends with a held brake, or straightened or slow, after these seconds */
  remUit: 0.3,
  rechtUit: 0.25,
  recht: 0.15,
  traag: 13,
  minGas: 0.75,
  gier: 1.35,
  /** speed lost (m/s2) and how much faster the boost loads */
  verlies: 3,
  laden: 3.2,
};

/** Speed lost while coasting (m/s2, and per (m/s)2). */
const UITROL = { vast: 0.8, lucht: 0.0022 };
const GRAS = { vanaf: 9, verlies: 5, grip: 0.72, ruw: 0.75 };
/** Turning rate at walking pace: one radian per this many metres. */
const DRAAICIRKEL = 5.5;
const MAX_HOEK = 0.9;

/** What the player's car can do in this very step. */
export type StepPhysics = Pick<CarPhysics, 'maxSpeed' | 'accel' | 'brake' | 'grip' | 'offroad'>;
const wagen: StepPhysics = { maxSpeed: 0, accel: 0, brake: 0, grip: 0, offroad: 0 };

/** The car's record, tuned and in the handling mode. Surfaces and effects of a track lie around it. */
export const stapWagen = chain((race: RaceState, pf: PerfFactors, gewicht: number): StepPhysics => {
  const { phys } = race;
  wagen.maxSpeed = phys.maxSpeed * pf.top;
  wagen.accel = phys.accel * pf.acc;
  wagen.brake = phys.brake * ARCADE.rem * pf.rem;
  wagen.grip = phys.grip * ARCADE.grip * gewicht * pf.grip;
  wagen.offroad = phys.offroad * GRAS.ruw;
  return wagen;
});

/** Steering scale: 1 at rest, 0.7 from the top speed on. */
export const gk220Stuur = (v: number, vmax: number): number =>
  1 - (1 - STUUR_VOL) * clamp(v / Math.max(1, vmax), 0, 1) ** 2;

/** Turns the steering toward its target: a stick is followed, keys build up and let go. */
function stuur(car: CarState, doel: number, analoog: boolean, m: HandlingMode, dt: number): void {
  if (analoog) {
    const k = toonTouch() ? STUUR.stickTouch : STUUR.stick;
    car.steer += (doel - car.steer) * Math.min(1, k * dt);
    return;
  }
  if (doel * car.steer < 0) car.steer = 0;
  const tempo =
    doel === 0 ? STUUR.terug * m.terug : (isMakkelijk() ? STUUR.opMakkelijk : STUUR.op) * m.op;
  car.steer += clamp(doel - car.steer, -tempo * dt, tempo * dt);
}

/** True when the car comes too fast for a bend ahead; the gas is cut, the brake stays the player's. */
function teSnel(race: RaceState, car: CarState, w: StepPhysics): boolean {
  const marge = isMakkelijk() ? HULP.margeMakkelijk : HULP.marge;
  for (let d = HULP.stap; d <= HULP.ver; d += HULP.stap) {
    const k = Math.abs(kromming(race.path, car.distance + d));
    if (k < 0.0001) continue;
    const veilig2 = (w.grip * HULP.grip) / k;
    if (car.speed > Math.sqrt(veilig2 + 2 * w.brake * HULP.rem * d) + marge) return true;
  }
  return false;
}

/** Begins and ends the drift. */
function drift(car: CarState, rem: number, m: HandlingMode, dt: number): void {
  const tik = rem > 0 && !car._remVorig;
  car._remVorig = rem > 0;
  const dwars = Math.abs(car.steer);
  if (!car.drift) {
    if (!tik || dwars <= DRIFT.stuur || car.speed <= DRIFT.snelheid * m.driftMin) return;
    car.drift = true;
    car.driftT = 0;
    car.driftKant = car.steer > 0 ? 1 : -1;
  }
  car.driftT += dt;
  const vast = rem > 0 && car.driftT > DRIFT.remUit;
  const recht = dwars < DRIFT.recht || car.speed < DRIFT.traag;
  if (vast || (recht && car.driftT > DRIFT.rechtUit)) car.drift = false;
}

/** Gas, brake and everything that takes speed away. */
function vaart(
  race: RaceState,
  car: CarState,
  w: StepPhysics,
  pf: PerfFactors,
  gas: number,
  rem: number,
  opGras: boolean,
  dt: number,
): void {
  const v = car.speed;
  const nitro = race.boost.actief > 0 ? (pf.nitro ?? 1) : 0;
  const vmax = w.maxSpeed * (1 + 0.07 * race.slip) * (1 + 0.18 * nitro);
  if (gas > 0) {
    let trek = aandrijving(w, v, vmax) * gk219R().acc * gas * (1 + 0.6 * nitro);
    // With both pedals down the brake wins, but the engine keeps pulling.
    if (rem > 0) trek *= 0.55;
    if (!nitro && v < 13) trek *= 1 - (pf.lag ?? 0);
    if (Math.abs(car.steer) > 0.3) trek *= 1 + (pf.lsd2 ?? 0);
    car.speed += trek * dt;
  }
  if (rem > 0) car.speed -= w.brake * rem * dt;
  else if (gas <= 0) car.speed -= (UITROL.vast + UITROL.lucht * v * v) * dt;
  if (v > vmax) car.speed -= (v - vmax) * 1.5 * dt;
  if (opGras && v > GRAS.vanaf) car.speed -= GRAS.verlies * w.offroad * Math.min(1, v / 30) * dt;
  car.speed = Math.max(0, car.speed);
}

/** A turning rate that nears its limit smoothly instead of being cut at it. */
function zachteGrens(gier: number, grens: number): number {
  const vrij = 0.8 * grens;
  const a = Math.abs(gier);
  if (a < vrij) return gier;
  return (
    Math.sign(gier) * (vrij + 0.2 * grens * Math.tanh((a - vrij) / Math.max(1e-4, 0.2 * grens)))
  );
}

/** Bounces the car off the guardrail. */
function rail(race: RaceState, car: CarState, baan: number, hoek: number): void {
  if (Math.abs(car.lateral) <= WALL_LAT) return;
  const klap = Math.abs(car.speed * Math.sin(hoek));
  car.lateral = Math.sign(car.lateral) * (WALL_LAT - 0.06);
  if (!race.duivel) car.speed *= clamp(1 - 0.03 * klap, 0.6, 0.985);
  car.heading = baan - 0.1 * hoek;
  car.drift = false;
  car.yawRate = 0;
  if (klap <= 2) return;
  shakeCamera(race, 0.25 + klap / 12);
  race._sp.botsingen++;
}

/** The largest turning rate at this speed (rad/s), and what a drift costs and gives. */
function gierGrens(
  race: RaceState,
  car: CarState,
  w: StepPhysics,
  pf: PerfFactors,
  opGras: boolean,
  dt: number,
): number {
  const v = car.speed;
  let grip = w.grip * (1 + (pf.aero ?? 0) * clamp((v - 18) / 10, 0, 1));
  if (opGras) grip *= GRAS.grip;
  if (race.linksRem) grip *= 1.04;
  const grens = Math.min(Math.max(v, 1) / DRAAICIRKEL, grip / Math.max(v, 4));
  if (!car.drift) return grens;
  const { boost } = race;
  car.speed -= DRIFT.verlies * (pf.lsd1 ? 0.6 : 1) * dt;
  if (boost.over < boost.aantal) boost.laden += (dt / BOOST_LAAD) * DRIFT.laden;
  return grens * DRIFT.gier * gk219R().drift;
}

/** How far the body stands across the road. */
function standInDrift(car: CarState, m: HandlingMode, dt: number): void {
  const doel = car.drift ? car.driftKant * (0.32 + 0.18 * Math.abs(car.steer)) * m.driftHoek : 0;
  car.driftHoek += (doel - car.driftHoek) * Math.min(1, (car.drift ? 3.6 : 3) * dt);
}

/** Too fast for the bend the tyres scrub speed off; a drift doesn't. `over` is the excess. */
function schuif(race: RaceState, car: CarState, over: number, dt: number): void {
  const doel = over > 0.04 && car.speed > 12 ? Math.min(1, 2 * over) : 0;
  race.slide = car.drift ? 0 : race.slide + (doel - race.slide) * Math.min(1, 8 * dt);
  if (race.slide < 0.02) race.slide = 0;
  car.speed -= 16 * race.slide * dt;
}

/** Kerbs and grass shake the camera. */
function hobbel(race: RaceState, car: CarState, pf: PerfFactors): void {
  const zij = Math.abs(car.lateral);
  let uitslag = 0;
  if (zij > GRASS_LAT) uitslag = car.speed > GRAS.vanaf ? 0.14 : 0;
  else if (zij > ROAD_HALF && car.speed > 15) uitslag = pf.kerb ? 0.032 : 0.08;
  shakeCamera(race, uitslag);
}

/** One step of the player's car: the step's input in, the changed car out. */
export function stepPlayer(race: RaceState, car: CarState, dt: number): void {
  const { path } = race;
  const input = race.input ?? race.readInput();
  const m = gk219R();
  const pf = (race.pkF ??= pkFactoren());
  const w = stapWagen(race, pf, gk219Gewicht(car, dt, car.steer));
  const opGras = Math.abs(car.lateral) > GRASS_LAT && !race.duivel;

  const rustig = m.lijf ? gk220Stuur(car.speed, race.phys.maxSpeed) : 1;
  stuur(car, input.steer * rustig, input.analoog, m, dt);
  race.steerVisual = car.steer;

  let { gas, rem } = input;
  const boost = race.boost.actief > 0;
  if (gas > 0 && !boost && !car.drift && teSnel(race, car, w)) gas = 0;
  if (boost && gas < 0.5 && rem === 0) gas = 1;
  drift(car, rem, m, dt);
  race.drift = car.drift ? 1 : 0;
  if (car.drift) {
    rem = 0;
    gas = Math.max(gas, DRIFT.minGas);
  }
  vaart(race, car, w, pf, gas, rem, opGras, dt);
  race.linksRem = gas > 0 && rem > 0 && car.speed > 10;

  const maxGier = gierGrens(race, car, w, pf, opGras, dt);
  standInDrift(car, m, dt);

  // How fast the road turns under the car: the outside of a bend is longer than the inside.
  const baan = baanKoers(path, car.distance);
  const k = kromming(path, car.distance);
  const geo = Math.max(0.35, 1 + k * car.lateral);
  const baanGier = (k * car.speed) / geo;
  const nodig = Math.abs(baanGier);

  // It follows part of the bend by itself and straightens up when the steering is let go.
  let hoek = wrapPi(car.heading - baan);
  const hulp = ARCADE.hulp * baanGier - (input.steer === 0 ? 1.1 : 0.3) * hoek;
  const grens = maxGier + clamp(nodig - maxGier, 0, 0.18 * maxGier);
  const gier = zachteGrens(car.steer * maxGier * 0.86 + hulp, grens);
  schuif(race, car, (nodig - maxGier) / Math.max(0.15, maxGier), dt);
  car.speed = clamp(car.speed, 0, w.maxSpeed * 1.25);

  car.yawRate += (gier - car.yawRate) * Math.min(1, 12 * dt);
  hoek = clamp(wrapPi(car.heading + car.yawRate * dt - baan), -MAX_HOEK, MAX_HOEK);
  car.heading = baan + hoek;
  car.lateral += (car.latKick - car.speed * Math.sin(hoek)) * dt;
  car.latKick = uitgeduwd(car.latKick, dt);
  car.distance += (car.speed * Math.cos(hoek) * dt) / geo;
  if (race.kind.has.rail) rail(race, car, baan, hoek);
  hobbel(race, car, pf);
}

/** A sideways push a step later. */
export function uitgeduwd(kick: number, dt: number): number {
  const rest = kick * Math.exp(-5 * dt);
  return Math.abs(rest) < 0.02 ? 0 : rest;
}
