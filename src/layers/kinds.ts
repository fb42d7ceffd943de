/** The kinds of race there are. The first that fits a track is the one it's raced as. */

import { stepCarPhysics } from '../race/driving/carstep';
import { botsingen } from '../race/driving/collisions';
import type { RaceKind } from '../race/model/types';
import { makeCars } from '../race/setup/grid';
import { circuitPath } from '../race/setup/newrace';
import { cameraRig } from '../race/view/camera';
import { placeCar } from '../race/view/place';
import { bouwWereld } from './world';

/** A closed road on the ground between two guardrails. */
const CIRCUIT: RaceKind = {
  name: 'circuit',
  fits: () => true,
  has: { rail: true, tuning: true, brakeLine: true, headlights: true, wetRoad: true },
  path: circuitPath,
  grid: makeCars,
  step: stepCarPhysics,
  contacts: botsingen,
  place: placeCar,
  camera: cameraRig,
  world: (race, engine) =>
    bouwWereld(engine, engine.raceGroup, race.path, race.circuitDef, race.theme),
};

/** A circuit through the streets of a city; what stands beside it is the city's own. */
const CITY: RaceKind = { ...CIRCUIT, name: 'city', fits: ({ soort }) => soort === 'stad' };

export const RACE_KINDS: readonly RaceKind[] = [CITY, CIRCUIT];
