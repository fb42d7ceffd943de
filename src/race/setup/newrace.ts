/** Makes the record of a new race; nothing is drawn here. */
import { raceType } from '../../career/garagecar';
import { raceBoosts } from '../../career/tuning';
import { clamp } from '../../core/base/math';
import { forgetFaults } from '../../core/base/parts';
import { keuze } from '../../core/base/settings';
import { plainGrass } from '../../track/land/lawn';
import { regionLight } from '../../track/land/regions';
import { buildPath } from '../../track/model/path';
import { regenThema } from '../../track/model/themes';
import type { CircuitDef, TrackPath } from '../../track/model/types';
import {
  type CarStats,
  carStats,
  REGEN_GRIP,
  REGEN_REM,
  statsToPhysics,
  typePhys,
} from '../model/cartypes';
import { COUNTDOWN_TOTAL } from '../model/state';
import type { CarPhysics, DriveInput, RaceState } from '../model/types';
import { kindOf, raceTerms } from './kinds';
import { officieel, raceRondes, raceWeer } from './settings';

/** What the page adds to a race. Without it nobody steers, and the end of the race only ends it. */
export interface RaceLinks {
  readInput?: () => DriveInput;
  scoreRace?: RaceState['scoreRace'];
  finishRace?: RaceState['finishRace'];
  /** the computer drives the player's car */
  selfDriving?: boolean;
}

const HANDS_OFF: DriveInput = {
  steer: 0,
  gas: 0,
  rem: 0,
  forward: 0,
  boost: false,
  analoog: false,
};

/** The line of a circuit with the laps that the settings ask for. */
export const circuitPath = (def: CircuitDef): TrackPath => ({
  ...buildPath(def),
  laps: raceRondes(),
});

/** What the player's car can do, before tuning. */
function racePhysics(type: string, weather: RaceState['weer']): CarPhysics {
  const stats = carStats();
  const phys = typePhys(statsToPhysics(stats), type, stats);
  if (weather === 'regen') {
    phys.grip *= REGEN_GRIP;
    phys.brake *= REGEN_REM;
  }
  return phys;
}

/** How much a stronger car's score counts in the open class. */
export const finalMultiplier = ({
  speedStat,
  powerStat,
}: Pick<CarStats, 'speedStat' | 'powerStat'>): number =>
  clamp(1 + (0.05 * (speedStat - 50 + powerStat - 50)) / 50, 0.9, 1.15);

const scoreFactor = (): number =>
  keuze.modus === 'officieel' && keuze.klasse === 'open' ? finalMultiplier(carStats()) : 1;

/**
 * A race on a circuit as the settings have it, ready to start and without anything to see. It
 * becomes the running race with `setState`; `update` then moves it.
 */
export function newRace(circuitDef: CircuitDef, links: RaceLinks = {}): RaceState {
  forgetFaults();
  const kind = kindOf(circuitDef);
  const path = kind.path(circuitDef);
  const { choices } = kind.has;
  const weer = choices ? raceWeer(circuitDef.id) : 'droog';
  const theme = plainGrass(regionLight(circuitDef));
  const boost = raceBoosts();
  return {
    kind,
    path,
    theme: weer === 'regen' ? regenThema(theme) : theme,
    circuitDef,
    phys: racePhysics(raceType(), weer),
    mult: scoreFactor(),
    cars: kind.grid(path),
    raceTime: 0,
    raceDone: false,
    countdown: COUNTDOWN_TOTAL,
    introT: 1e9,
    steerVisual: 0,
    camMode: keuze.camera ?? 'chase',
    slip: 0,
    slide: 0,
    shake: 0,
    botsFlits: 0,
    melding: null,
    aside: [],
    naFinish: 0,
    pauze: false,
    input: null,
    boost: {
      ...boost,
      over: boost.aantal,
      actief: 0,
      vorige: false,
      vraag: false,
      laden: 0,
      klaar: 0,
    },
    readInput: links.readInput ?? (() => HANDS_OFF),
    scoreRace: links.scoreRace ?? (() => {}),
    finishRace:
      links.finishRace ??
      ((race) => {
        race.raceDone = true;
      }),
    drift: 0,
    linksRem: false,
    selfDriving: links.selfDriving ?? false,
    droveItself: false,
    pkF: null,
    _aiPh: null,
    botsCool: 0,
    _sp: {
      botsingen: 0,
      perfectStart: false,
      munten: 0,
      muntLijst: {},
      tel: {},
      edel: 0,
      mMunt: 0,
      boxTel: 0,
      muntBij: 0,
      muntOp: 0,
      dubbelTot: 0,
    },
    _gk220: false,
    scored: false,
    geesten: officieel(),
    niveau: raceTerms(circuitDef).niveau,
    weer,
    items: null,
    _items: null,
    wereld: null,
  };
}
