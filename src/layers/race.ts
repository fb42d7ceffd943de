/** What a race goes through: checks, set-up, finish, reward, result, end. */
import * as THREE from 'three';
import { cosItem } from '../career/cosmetics';
import { carriereNaRace, type FinishedRace, REWARD, type Reward } from '../career/reward';
import { circuitBeschikbaar } from '../career/unlock';
import { voegNummersToe } from '../cars/badges/decal';
import { koplampBundels } from '../cars/lights/beams';
import { voegRemlichtenToe } from '../cars/lights/brakelights';
import { playerLook } from '../cars/racecar';
import type { Engine } from '../core/engine';
import type { Part } from '../core/parts';
import {
  BUILD,
  buildCars,
  compileShaders,
  type StartCheck,
  setStartChecks,
  warmUp,
} from '../race/boot';
import type { CarState, RaceState } from '../race/model/types';
import { FINISH, type RaceResult, SCORE } from '../race/rules/finish';
import { LEAVING } from '../race/rules/leave';
import { maakRemlijn } from '../race/view/brakeline';
import { CAR_EXTRAS } from '../race/view/scenecar';
import { FLAME_COLOUR, maakRook, setFlameColour } from '../race/view/smoke';
import { makeSpray } from '../race/view/spray';
import { makeLampReflections } from '../race/view/wetlamps';
import { geluid } from '../sound/sound';
import { BIOOM } from '../track/biomes';
import { maakRegen } from '../track/rain';
import { check3D } from '../ui/notice';
import { RESULT, showResult } from '../ui/result';
import { toonBeloning } from '../ui/reward';

/** Whether a race may start at all. */
const START_CHECKS: readonly StartCheck[] = [
  { name: '3D', allows: check3D },
  { name: 'locked circuits', allows: circuitBeschikbaar },
];

const raining = ({ weer, circuitDef }: RaceState): boolean =>
  weer === 'regen' || circuitDef.drizzle === true;

/** From the empty stage to a race that waits for its start. */
const BUILD_PARTS: readonly Part<RaceState, Engine>[] = [
  { name: 'world', core: true, run: (race, e) => void race.kind.world(race, e) },
  { name: 'cars', core: true, run: buildCars },
  {
    name: 'smoke',
    core: true,
    run: (race, e) => maakRook(e.raceGroup, BIOOM[race.circuitDef.id] ?? 'bos'),
  },
  {
    name: 'brake line',
    when: ({ kind }) => kind.has.brakeLine,
    run: (race, e) => maakRemlijn(race, e.raceGroup),
  },
  { name: 'headlight beams', when: ({ kind }) => kind.has.headlights, run: koplampBundels },
  {
    name: 'rain',
    when: raining,
    run: (race, e) => maakRegen(e, e.raceGroup, race.path, race.theme, race.kind.has.wetRoad),
  },
  { name: 'spray', when: raining, run: makeSpray },
  {
    name: 'lamps in the wet road',
    when: (race) => raining(race) && race.kind.has.wetRoad,
    run: makeLampReflections,
  },
  { name: 'shaders', core: true, run: compileShaders },
  { name: 'warm-up', core: true, run: warmUp },
];

/** What a car carries besides its model. */
const CAR_PARTS: readonly Part<RaceState, CarState>[] = [
  {
    name: 'start numbers',
    run: (_, { group, type, number }) => {
      const body = group?.children[0];
      if (body instanceof THREE.Mesh) voegNummersToe(body, type, number);
    },
  },
  {
    name: 'boost flames',
    when: (_, { isPlayer }) => isPlayer,
    run: () => setFlameColour(cosItem('vlam', playerLook().vlam).kleur ?? FLAME_COLOUR),
  },
  { name: 'brake lights', run: (_, car) => voegRemlichtenToe(car) },
];

/** What a race brings, at the moment the player crosses the line. */
const SCORE_PARTS: readonly Part<RaceResult>[] = [
  {
    name: 'reward',
    run: (result) => {
      const { race, positie, record } = result;
      result.beloning = carriereNaRace(race, positie, record?.totaal ?? false);
    },
  },
];

/** What follows the finish. */
const FINISH_PARTS: readonly Part<RaceResult>[] = [{ name: 'result screen', run: showResult }];

/** What features add to a reward before it's paid. */
const REWARD_PARTS: readonly Part<Reward, FinishedRace>[] = [];

/** The blocks of the result screen below the facts of the race. */
const RESULT_PARTS: readonly Part<RaceResult, HTMLElement>[] = [
  { name: 'reward', run: toonBeloning },
];

/** What a race puts back at every way out. */
const LEAVING_PARTS: readonly Part<RaceState>[] = [{ name: 'sound', run: geluid.stopRace }];

export function setUpRace(): void {
  setStartChecks(START_CHECKS);
  BUILD.set(BUILD_PARTS);
  CAR_EXTRAS.set(CAR_PARTS);
  SCORE.set(SCORE_PARTS);
  FINISH.set(FINISH_PARTS);
  REWARD.set(REWARD_PARTS);
  RESULT.set(RESULT_PARTS);
  LEAVING.set(LEAVING_PARTS);
}
