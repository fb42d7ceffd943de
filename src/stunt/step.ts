import type { StuntCarState, StuntInput, StuntStepOptions } from './car';
import { stepInAir } from './flight';
import { stepOnRoad } from './road';
import type { StuntTrack } from './types';
import { countEffects, enterZones, takeHands } from './zones';

const PLAIN: StuntStepOptions = {};

/** One step of one car, on the road or in the air. The car is changed in place. */
export function stap(
  track: StuntTrack,
  car: StuntCarState,
  input: StuntInput,
  dt: number,
  options: StuntStepOptions = PLAIN,
): StuntCarState {
  car.opMagneet = false;
  countEffects(car, dt);
  if (car.muurT > 0) car.muurT -= dt;
  if (car.opWeg) enterZones(track, car);
  takeHands(car, input, options);
  if (car.opWeg) stepOnRoad(track, car, options, dt);
  else stepInAir(track, car, dt);
  return car;
}
