/** A race of five trucks from the start of a stunt track to its finish. Needs no page. */
import { state } from '../../race/model/state';
import type { RaceKind } from '../../race/model/types';
import { s3Pad } from '../path';
import { s3Def } from '../tracks';
import { stuntBoxes, stuntSpot, stuntStones } from './boxes';
import { s3Fysica, s3Terug } from './carstep';
import { gk213Botsingen } from './contacts';
import { stuntGrid } from './grid';
import { trackOf } from './model';
import { s3Plaats, TRUCK_SCALE } from './place';
import { gk213AI } from './rivals';

/** Filled anew for every picture. */
const tally = { passed: 0, all: 0 };

/** Everything but what is seen: camera and world come from layers/kinds.ts. */
export const STUNT_RACE: Omit<RaceKind, 'camera' | 'world'> = {
  name: 'stunt',
  fits: (def) => s3Def(def) !== null,
  has: {
    rail: false,
    tuning: false,
    brakeLine: false,
    headlights: true,
    roadLight: false,
    wetRoad: false,
    choices: false,
    laps: false,
    medals: true,
    career: true,
    film: true,
  },
  path(def) {
    const path = s3Pad(def);
    if (!path) throw new Error(`no stunt track for "${def.id}"`);
    return path;
  },
  grid: stuntGrid,
  apart: (_, from, to) => to - from,
  spot: stuntSpot,
  itemBoxes: stuntBoxes,
  stonePlaces: stuntStones,
  step: s3Fysica,
  contacts(race) {
    gk213AI(race, race._dtS ?? 0);
    gk213Botsingen(race);
  },
  place: (car) => s3Plaats(car, state),
  back: s3Terug,
  size: TRUCK_SCALE,
  brief: 0.75,
  cameras: ['chase', 'cockpit', 'ver'],
  checkpoints(race) {
    tally.passed = race.cars[0]._cpI ?? 0;
    tally.all = trackOf(race).extra.cp.length;
    return tally;
  },
};
