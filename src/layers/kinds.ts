/**
 * The kinds of race there are. The first that fits a track is the one it's raced as. What builds their
 * worlds isn't part of what the page loads first.
 */

import { cityModels } from '../city/houses/models';
import { boxRows } from '../items/boxes';
import { bendPlaces } from '../items/devil/stones';
import { roadLayout } from '../items/roaditems';
import { stepCarPhysics } from '../race/driving/carstep';
import { botsingen } from '../race/driving/collisions';
import { roadApart, roadSpot } from '../race/model/roadspot';
import type { RaceKind } from '../race/model/types';
import { makeCars } from '../race/setup/grid';
import { circuitPath } from '../race/setup/newrace';
import { cameraRig } from '../race/view/camera';
import { placeCar } from '../race/view/place';
import { STUNT_RACE } from '../stunt/race/kind';
import { s3Def } from '../stunt/tracks';
import { s3Cam } from '../stunt/view/camera';
import { dressStunt } from '../stunt/view/dress';
import { stuntModels } from '../stunt/world/wanted';

/** A closed road on the ground between two guardrails. */
const CIRCUIT: RaceKind = {
  name: 'circuit',
  fits: () => true,
  has: {
    rail: true,
    tuning: true,
    brakeLine: true,
    headlights: true,
    roadLight: true,
    wetRoad: true,
    choices: true,
    laps: true,
    medals: false,
    career: true,
    film: true,
  },
  path: circuitPath,
  grid: makeCars,
  step: stepCarPhysics,
  contacts: botsingen,
  apart: roadApart,
  spot: roadSpot,
  itemBoxes: boxRows,
  trackItems: roadLayout,
  stonePlaces: bendPlaces,
  place: placeCar,
  camera: cameraRig,
  async world(race, engine) {
    const { bouwWereld } = await import('./world');
    bouwWereld(engine, engine.raceGroup, race.path, race.circuitDef, race.theme);
  },
};

/** A road high in the air, driven once from its start to its finish. */
const STUNT: RaceKind = {
  ...STUNT_RACE,
  camera: s3Cam,
  models: (def) => stuntModels(def, s3Def(def)?.thema),
  async world(race, engine) {
    const { s3Wereld } = await import('./stuntworld');
    s3Wereld(engine, engine.raceGroup, race.path, race.circuitDef, race.theme);
    dressStunt(race, engine.raceGroup);
  },
};

/** A circuit through the streets of a city; what stands beside it is the city's own. */
const CITY: RaceKind = {
  ...CIRCUIT,
  name: 'city',
  fits: ({ soort }) => soort === 'stad',
  models: cityModels,
};

export const RACE_KINDS: readonly RaceKind[] = [STUNT, CITY, CIRCUIT];
