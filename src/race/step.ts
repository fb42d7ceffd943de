import { meldFout } from '../core/guard';
import { berekenSlip, updateBoost } from './driving/boost';
import { stepCarPhysics } from './driving/carstep';
import { botsingen } from './driving/collisions';
import { gk219R } from './model/handling';
import { state } from './model/state';
import type { RaceState } from './model/types';

/** The fixed physics step (s). */
export const STAP = 1 / 120;

/** The race ends this long after the player's last lap (s). */
const UITROLTIJD = 2.4;
/** It ends anyway after this many guide times, and never before this (s). */
const TE_LANG = { keer: 3, minstens: 480 };

/**
 * One part of a physics step. `eigen` parts are optional features: a fault costs only themselves.
 */
export interface StepPart {
  naam: string;
  eigen?: boolean;
  /** absent: in every step after the countdown, until the race is done */
  fase?: 'altijd' | 'aftellen';
  when?: (race: RaceState) => boolean;
  stap: (race: RaceState, dt: number) => void;
}

/** What a sprung handling mode adds to every car of the race. */
const TEMPO = { maxSpeed: 1.12, accel: 1.18, grip: 1.05 };

/** Once per race; a mode chosen later in the race no longer takes it back. */
function geefTempo(race: RaceState): void {
  if (!gk219R().lijf || race.path.soort === 'stunt') return;
  race._gk220 = true;
  race.phys.maxSpeed *= TEMPO.maxSpeed;
  race.phys.accel *= TEMPO.accel;
  race.phys.grip *= TEMPO.grip;
  race._aiPh = null;
}

function eindigt(race: RaceState, dt: number): void {
  const { path } = race;
  if (race.cars[0].finished) {
    race.naFinish += dt;
    if (race.naFinish > UITROLTIJD) race.finishRace(race, true);
  } else if (
    race.raceTime > Math.max(TE_LANG.minstens, path.laps * path.parSeconds * TE_LANG.keer)
  ) {
    race.finishRace(race, false);
  }
}

/** Everything that must come out the same on every screen, in this order. */
export const STEP_PARTS: StepPart[] = [
  {
    naam: 'input',
    fase: 'altijd',
    stap: (race) => {
      race.input = race.readInput();
    },
  },
  {
    naam: 'countdown',
    fase: 'aftellen',
    stap: (race, dt) => {
      race.countdown -= dt;
    },
  },
  {
    naam: 'clock',
    stap: (race, dt) => {
      race.raceTime += dt;
    },
  },
  { naam: 'tempo', when: (race) => !race._gk220, stap: geefTempo },
  { naam: 'boost', stap: updateBoost },
  { naam: 'slipstream', stap: berekenSlip },
  {
    naam: 'cars',
    stap: (race, dt) => {
      for (const car of race.cars) stepCarPhysics(race, car, dt);
    },
  },
  { naam: 'collisions', stap: botsingen },
  // items, stunt run, world events, race events, recording
  {
    naam: 'decays',
    stap: (race, dt) => {
      race.shake = Math.max(0, race.shake - 2.2 * dt);
      race.botsFlits = Math.max(0, race.botsFlits - dt);
      race.botsCool = Math.max(0, race.botsCool - dt);
      if (race.melding) race.melding.t -= dt;
    },
  },
  { naam: 'finish', stap: eindigt },
];

/** Enters a feature's part right after the named one; called from layers/ only. */
export function stapNa(naam: string, deel: StepPart): void {
  const nr = STEP_PARTS.findIndex((d) => d.naam === naam);
  if (nr < 0) throw new Error(`no step part "${naam}"`);
  STEP_PARTS.splice(nr + 1, 0, deel);
}

/** Features that failed in a race, so that each is told once. */
const gemeld = new WeakMap<RaceState, Set<string>>();

function stapFout(race: RaceState, naam: string, fout: unknown): void {
  let eens = gemeld.get(race);
  if (!eens) gemeld.set(race, (eens = new Set()));
  meldFout(naam, fout, eens);
}

/** Moves the race on by one step. It stands still while paused and before the start is given. */
export function update(dt: number): void {
  const race = state;
  if (!race || race.pauze || race.introT > 0) return;
  race._dtS = dt;
  const fase = race.countdown > 0 ? 'aftellen' : 'race';
  for (const deel of STEP_PARTS) {
    if (deel.fase !== 'altijd') {
      if ((deel.fase ?? 'race') !== fase || race.raceDone) continue;
    }
    if (deel.when && !deel.when(race)) continue;
    if (!deel.eigen) {
      deel.stap(race, dt);
      continue;
    }
    try {
      deel.stap(race, dt);
    } catch (fout) {
      stapFout(race, deel.naam, fout);
    }
  }
}
