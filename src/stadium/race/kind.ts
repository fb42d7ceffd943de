/** A race of five cars over the road of the stadium. Needs no page. */
import { stepCarPhysics } from '../../race/driving/carstep';
import { roadApart, roadSpot } from '../../race/model/roadspot';
import type { CarState, RaceKind, RaceState } from '../../race/model/types';
import { makeCars } from '../../race/setup/grid';
import { circuitPath } from '../../race/setup/newrace';
import { stuntRespawn } from './net';
import { stuntRivalenKlaar } from './rivals';
import { countLoops, stuntInput, stuntStap } from './step';

const CARS = 5;
/** Behind the finish a car stands still before anything is in its way (m), braking so hard (m/s2). */
const RUN_OUT = 100;
const BRAKE = 14;

function rollOut({ path }: RaceState, car: CarState): void {
  const rest = RUN_OUT - (car.distance - path.laps * path.totalLength);
  car.speed = Math.min(car.speed, Math.sqrt(2 * BRAKE * Math.max(0, rest)));
}

/** Everything but what is seen: place, camera and world come from layers/stadium.ts. */
export const STADIUM_RACE: Omit<RaceKind, 'place' | 'camera' | 'world'> = {
  name: 'stadium',
  fits: ({ soort }) => soort === 'stadion',
  has: {
    rail: false,
    tuning: false,
    brakeLine: false,
    headlights: false,
    roadLight: false,
    wetRoad: false,
    choices: false,
    laps: true,
    medals: true,
    career: false,
    film: false,
  },
  path: circuitPath,
  grid: (path) => makeCars(path).slice(0, CARS),
  step(race, car, dt) {
    if (car.finished) rollOut(race, car);
    if (!car.isPlayer && !car.rivaal) stuntRivalenKlaar(race);
    stepCarPhysics(race, car, dt);
  },
  contacts() {},
  apart: roadApart,
  spot: roadSpot,
  controls: stuntInput,
  rules(race, dt) {
    stuntStap(race, dt);
    countLoops(race);
  },
  back: stuntRespawn,
};
