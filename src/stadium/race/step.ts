/** One physics step of a race in the stadium: what its road asks of the player's car. */

import type { StepPhysics } from '../../race/driving/player';
import type { DriveInput, RaceState } from '../../race/model/types';
import { gk175Tab } from '../shapes/loop';
import { jumpStap } from './jumps';
import type { StuntRunState } from './model';
import { holdOnRoad } from './net';
import { endCombo } from './rewards';
import { enterRide, stuntLoopStap, stuntRolStap } from './rides';
import { runOf } from './run';
import { gateStap, obstacleStap, padStap, pickStap } from './things';

const filtered: DriveInput = {
  steer: 0,
  gas: 0,
  rem: 0,
  forward: 0,
  boost: false,
  analoog: false,
};

/** What gets through of the player's wishes: nothing in the air, in loops and in rolls. */
export function stuntInput(race: RaceState, input: DriveInput): DriveInput {
  const { eff } = runOf(race);
  const [car] = race.cars;
  const now = race.raceTime;
  const held = !!(car.lucht || car.vliegt || car.loop || car.rol);
  const engineOff = held || eff.motoruit > now;
  filtered.analoog = input.analoog;
  filtered.steer = held || eff.geenstuur > now ? 0 : input.steer;
  filtered.gas = engineOff ? 0 : input.gas;
  filtered.rem = held ? 0 : input.rem;
  filtered.forward = filtered.rem > 0 ? -filtered.rem : filtered.gas;
  filtered.boost = !held && input.boost;
  return filtered;
}

/** After all cars have moved. */
export function stuntStap(race: RaceState, dt: number): void {
  const [car] = race.cars;
  runOf(race).lapDone?.();
  if (car.finished) return;
  // On a road that turns with the car nothing slides.
  if (car.loop || car.rol) race.slide = 0;
  if (car.loop) {
    stuntLoopStap(race, car, car.loop, dt);
    return;
  }
  if (car.rol) {
    stuntRolStap(race, car, car.rol, dt);
    return;
  }
  holdOnRoad(race, car);
  if (enterRide(race, car, dt)) return;
  jumpStap(race, car, dt);
  padStap(race, car);
  obstacleStap(race, car);
  pickStap(race, car);
  gateStap(race, car);
  endCombo(race);
}

/** Loops are road that the distance doesn't count: they keep everybody's place in the race. */
export function countLoops(race: RaceState): void {
  const { loops } = runOf(race);
  const { totalLength } = race.path;
  for (const car of race.cars) {
    let more = 0;
    for (const lp of loops) {
      const { S, dx } = gk175Tab(lp);
      const times = Math.floor((car.distance - lp.d) / totalLength) + 1;
      if (car.loop?.lp === lp) more += car.loop.s + Math.max(0, times - 1) * (S - dx);
      else more += Math.max(0, times) * (S - dx);
    }
    car.extra = more;
  }
}

/** What ice and slow motion leave of the player's car. Changes the record that it's given. */
export function stuntPhys({ eff }: StuntRunState, now: number, car: StepPhysics): StepPhysics {
  if (eff.ijs) {
    car.grip *= 0.4;
    car.brake *= 0.55;
  }
  if (eff.slowmo > now) {
    car.maxSpeed *= 0.5;
    car.accel *= 0.55;
  }
  return car;
}
