/** The kinds of race there are. The first that fits a track is the one it's raced as. */

import { boxRows } from '../items/boxes';
import { roadLayout } from '../items/roaditems';
import { stepCarPhysics } from '../race/driving/carstep';
import { botsingen } from '../race/driving/collisions';
import { roadApart, roadSpot } from '../race/model/roadspot';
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
  apart: roadApart,
  spot: roadSpot,
  itemBoxes: boxRows,
  trackItems: roadLayout,
  place: placeCar,
  camera: cameraRig,
  world: (race, engine) =>
    bouwWereld(engine, engine.raceGroup, race.path, race.circuitDef, race.theme),
};

export const RACE_KINDS: readonly RaceKind[] = [CIRCUIT];
