/**
 * One physics step of the running race. What happens in it, and in which order, stands in
 * layers/step.ts; the parts that belong to the race itself are told here.
 */
import { type Part, PartList, runPart } from '../core/base/parts';
import { gk219R } from './model/handling';
import { state } from './model/state';
import type { RaceState } from './model/types';

/** The fixed physics step (s). */
export const STAP = 1 / 120;

/** The race ends this long after the player's last lap (s). */
const ROLL_OUT = 2.4;
/** It ends anyway after this many guide times, and never before this (s). */
const TOO_LONG = { times: 3, atLeast: 480 };

/** One part of a physics step, with the step's length (s). */
export interface StepPart extends Part<RaceState, number> {
  /** absent: in every step after the countdown, until the race is done */
  phase?: 'always' | 'countdown';
}

/** Everything that must come out the same on every screen, in order. */
export const PHYSICS = new PartList<RaceState, number, StepPart>();

export function readControls(race: RaceState): void {
  const input = race.readInput();
  race.input = race.kind.controls?.(race, input) ?? input;
}

export function countDown(race: RaceState, dt: number): void {
  race.countdown -= dt;
}

export function runClock(race: RaceState, dt: number): void {
  race.raceTime += dt;
}

/** What a sprung handling mode adds to every car of the race. */
const SPRUNG_TEMPO = { maxSpeed: 1.12, accel: 1.18, grip: 1.05 };

/** Once per race; a mode chosen later in the race no longer takes it back. */
export function giveTempo(race: RaceState): void {
  if (race._gk220 || !race.kind.has.tuning || !gk219R().lijf) return;
  race._gk220 = true;
  race.phys.maxSpeed *= SPRUNG_TEMPO.maxSpeed;
  race.phys.accel *= SPRUNG_TEMPO.accel;
  race.phys.grip *= SPRUNG_TEMPO.grip;
  race._aiPh = null;
}

export function moveCars(race: RaceState, dt: number): void {
  for (const car of race.cars) race.kind.step(race, car, dt);
}

export function wearOff(race: RaceState, dt: number): void {
  race.shake = Math.max(0, race.shake - 2.2 * dt);
  race.botsFlits = Math.max(0, race.botsFlits - dt);
  race.botsCool = Math.max(0, race.botsCool - dt);
  if (race.melding) race.melding.t -= dt;
  for (const note of race.aside) note.t -= dt;
}

export function checkFinish(race: RaceState, dt: number): void {
  const { path } = race;
  if (race.cars[0].finished) {
    if (!race.scored) {
      race.scored = true;
      race.scoreRace(race);
    }
    race.naFinish += dt;
    if (race.naFinish > ROLL_OUT) race.finishRace(race, true);
  } else if (
    race.raceTime > Math.max(TOO_LONG.atLeast, path.laps * path.parSeconds * TOO_LONG.times)
  ) {
    race.finishRace(race, false);
  }
}

/** Moves the race on by one step. It stands still while paused and before the start is given. */
export function update(dt: number): void {
  const race = state;
  if (!race || race.pauze || race.introT > 0) return;
  race._dtS = dt;
  const phase = race.countdown > 0 ? 'countdown' : undefined;
  for (const part of PHYSICS.parts) {
    if (part.phase !== 'always' && (part.phase !== phase || race.raceDone)) continue;
    runPart(part, race, dt);
  }
}
