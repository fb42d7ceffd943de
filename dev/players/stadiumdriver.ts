/** Someone who knows the tracks of the stadium, with nothing but keys. Drives races without a page. */
import { clamp, wrapPi } from '../../src/core/base/math';
import { racingLine } from '../../src/race/driving/opponents';
import { setState, state } from '../../src/race/model/state';
import type { CarState, DriveInput, RaceState } from '../../src/race/model/types';
import { newRace } from '../../src/race/setup/newrace';
import { STAP, update } from '../../src/race/step';
import { aheadOnLap, type StuntObstacle } from '../../src/stadium/race/model';
import { runOf } from '../../src/stadium/race/run';
import { HAMMER } from '../../src/stadium/race/things';
import { kromming, trackHeading } from '../../src/track/model/along';
import type { CircuitDef } from '../../src/track/model/types';

/** Decides so often (physics steps), and sees what stands in the way from so far (m). */
const THINKS = 6;
const SIGHT = 60;
/** Distance to whatever is passed (m). */
const PASSES = 3.3;

/** Where an obstacle will be when the car is there. */
function sideThen(o: StuntObstacle, t: number): number {
  // The swing is worked out for the moment of arrival, not for now: a wall that blocks the road at
  // this instant may have slid aside by then.
  if (o.soort === 'schuifmuur') return 4.7 * Math.sin(1.1 * t + o.fase);
  if (o.soort === 'hamer') return HAMMER.arm * Math.sin(1.05 * Math.sin(1.6 * t + o.fase));
  return o.lat;
}

/**
 * Starts from the racing line and lets each obstacle in turn shift the wish, so a later one in the
 * list judges the line that earlier ones left.
 */
function line(race: RaceState, car: CarState): number {
  let wish = racingLine(race.path, car.distance);
  for (const o of runOf(race).obst) {
    const rest = aheadOnLap(race, car, o.d);
    if (rest < -2 || rest > SIGHT) continue;
    // The floor of 10 m/s keeps the arrival time finite for a car that stands still.
    const at = sideThen(o, race.raceTime + rest / Math.max(10, car.speed));
    // Otherwise he passes on the side of the centre: with the obstacle at 2 and the wish at 1, the
    // gap of 1 is under 3.3 and the wish becomes -1.3.
    if (o.soort === 'draaibalk') wish = 5.2;
    else if (Math.abs(wish - at) < PASSES) wish = at > 0 ? at - PASSES : at + PASSES;
  }
  return clamp(wish, -5.4, 5.4);
}

export function stadiumPlayer(boosts = true): () => DriveInput {
  const hand: DriveInput = { steer: 0, gas: 1, rem: 0, forward: 1, boost: false, analoog: false };
  let step = 0;
  return () => {
    const race = state;
    // Between decisions the same hand object goes back unchanged, so keys stay down for six steps.
    if (!race || step++ % THINKS) return hand;
    const [car] = race.cars;
    const { path, boost } = race;
    const angle = wrapPi(car.heading - trackHeading(path, car.distance));
    const wish = clamp((car.lateral - line(race, car)) / Math.max(8, 0.5 * car.speed), -0.3, 0.3);
    const bend = kromming(path, car.distance + 0.25 * car.speed);
    const steer = 2.5 * (wish - angle) + 0.45 * bend * car.speed;
    hand.steer = Math.abs(steer) > 0.25 ? Math.sign(steer) : 0;
    let tooFast = false;
    const grip = runOf(race).eff.ijs ? 13 : 31;
    for (let d = 0; d < 100; d += 6) {
      const k = Math.abs(kromming(path, car.distance + d));
      // This is v² > grip / k + 2 · 20 · d multiplied by k, so a straight needs no division by
      // zero. With k 0.02 and grip 31, he brakes above about 39 m/s at the bend itself, and above
      // about 52 when it is 30 m off.
      tooFast ||= car.speed * car.speed * k > grip + 40 * d * k;
    }
    hand.rem = tooFast ? 1 : 0;
    hand.gas = tooFast ? 0 : 1;
    hand.forward = hand.gas - hand.rem;
    // A held boost key is let go at the next decision, so each press is a new one.
    hand.boost = boosts && boost.over > 0 && Math.abs(bend) < 0.003 && !hand.boost;
    return hand;
  };
}

/** Drives a whole race; `look` sees every step. */
export function driveStadium(def: CircuitDef, look?: (race: RaceState) => void): RaceState {
  const race = newRace(def, { readInput: stadiumPlayer(), finishRace: () => {} });
  // The player reads the shared state, not this variable, so it has to be set before the first
  // step.
  setState(race);
  race.introT = 0;
  while (race.raceTime < 600 && !race.cars.every(({ finished }) => finished)) {
    update(STAP);
    look?.(race);
  }
  return race;
}
