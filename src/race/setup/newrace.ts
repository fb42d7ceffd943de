import { raceType } from '../../career/garagecar';
import { boostVoorRace } from '../../career/tuning';
import { chain } from '../../core/chain';
import { clamp } from '../../core/math';
import { keuze } from '../../core/settings';
import { buildPath } from '../../track/path';
import { regenThema, themeFor } from '../../track/themes';
import type { CircuitDef, TrackPath } from '../../track/types';
import {
  type CarStats,
  carStats,
  REGEN_GRIP,
  REGEN_REM,
  statsToPhysics,
  typePhys,
} from '../model/cartypes';
import { COUNTDOWN_TOTAL } from '../model/state';
import type { CarPhysics, CarState, DriveInput, RaceState } from '../model/types';
import { makeCars } from './grid';
import { officieel, raceNiveau, raceRondes, raceWeer } from './settings';

/** Stunt tracks have room for fewer cars. */
const STUNT_AUTOS = 5;

/** What the page adds to a race. Without it nobody steers, and the end of the race only ends it. */
export interface RaceAansluiting {
  readInput?: () => DriveInput;
  finishRace?: RaceState['finishRace'];
  /** the computer drives the player's car */
  autoRij?: boolean;
}

const LOS: DriveInput = { steer: 0, gas: 0, rem: 0, forward: 0, boost: false, analoog: false };

/** The track of a race with its laps. Stunt and city tracks build theirs around it. */
export const racePad = chain(
  (def: CircuitDef): TrackPath => ({ ...buildPath(def), laps: raceRondes() }),
);

/** What the player's car can do, before tuning. */
function racePhys(type: string, weer: RaceState['weer']): CarPhysics {
  const stats = carStats();
  const phys = typePhys(statsToPhysics(stats), type, stats);
  if (weer === 'regen') {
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
 * becomes the running race with `zetState`; `update` then moves it.
 */
export function nieuweRace(circuitDef: CircuitDef, bij: RaceAansluiting = {}): RaceState {
  const path = racePad(circuitDef);
  const weer = raceWeer(circuitDef.id);
  const thema = themeFor(circuitDef.theme);
  const cars: CarState[] = makeCars(path);
  const boost = boostVoorRace();
  return {
    path,
    theme: weer === 'regen' ? regenThema(thema) : thema,
    circuitDef,
    phys: racePhys(raceType(), weer),
    mult: scoreFactor(),
    cars: path.soort === 'stunt' ? cars.slice(0, STUNT_AUTOS) : cars,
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
    readInput: bij.readInput ?? (() => LOS),
    finishRace:
      bij.finishRace ??
      ((race) => {
        race.raceDone = true;
      }),
    drift: 0,
    linksRem: false,
    autoRij: bij.autoRij ?? false,
    autoGereden: false,
    pkF: null,
    _aiPh: null,
    botsCool: 0,
    _sp: { botsingen: 0, munten: 0, muntLijst: {}, muntBij: 0, muntOp: 0, dubbelTot: 0 },
    _gk220: false,
    geesten: officieel(),
    niveau: raceNiveau(),
    weer,
  };
}
