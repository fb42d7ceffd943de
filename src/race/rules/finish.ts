/** The end of a race: order, score and record. */
import type { ChallengeResult } from '../../career/challenge';
import type { Reward } from '../../career/reward';
import { guarded } from '../../core/base/guard';
import { PartList } from '../../core/base/parts';
import { volgorde } from '../model/order';
import type { RaceState } from '../model/types';
import { endRace } from './leave';
import { type RecordResult, registreerRecord } from './records';

/** How a race ended for the player. Features add what they found out. */
export interface RaceResult {
  race: RaceState;
  /** drove every lap; false after the time-out */
  gehaald: boolean;
  /** finishing time, or the race time at the time-out (s) */
  tijd: number;
  /** from 1 */
  positie: number;
  score: number;
  /** fastest lap (s), when one was completed */
  fastestLap: number | null;
  /** only of a finished race */
  record?: RecordResult;
  /** what it brought for today's challenge */
  uitdaging?: ChallengeResult | null;
  /** what the player earned, when it was a race of his own */
  beloning?: Reward | null;
  /** the player goes straight for another try */
  again?: boolean;
}

function scoreOf(race: RaceState, finished: boolean, time: number): number {
  const { laps, totalLength } = race.path;
  const rough = finished
    ? Math.max(0, 100000 - Math.round(time * 100))
    : Math.round((Math.max(0, race.cars[0].distance) / (totalLength * laps)) * 90);
  return Math.round(rough * race.mult);
}

/** What a race brings the player, booked at the line: whatever ends the race afterwards. */
export const SCORE = new PartList<RaceResult>();

/** What follows a finish, in order: challenges, the film, and last the result screen. */
export const FINISH = new PartList<RaceResult>();

const results = new WeakMap<RaceState, RaceResult>();

function resultOf(race: RaceState, gehaald: boolean): RaceResult {
  const player = race.cars[0];
  const tijd = gehaald ? player.finishTime : race.raceTime;
  return {
    race,
    gehaald,
    tijd,
    positie: volgorde(race).indexOf(player) + 1,
    score: scoreOf(race, gehaald, tijd),
    fastestLap: player.lapTimes.length > 0 ? Math.min(...player.lapTimes) : null,
  };
}

/** Books record and reward of a race that the player has driven to the end. */
export function scoreRace(race: RaceState): void {
  const result = resultOf(race, true);
  results.set(race, result);
  const { tijd, positie, fastestLap } = result;
  if (fastestLap !== null)
    result.record = guarded('record', () => registreerRecord(race, tijd, fastestLap, positie));
  SCORE.run(result);
}

/** Ends the race and hands its result over. Called by the physics step only. */
export async function finishRace(race: RaceState, gehaald: boolean): Promise<void> {
  if (race.raceDone) return;
  endRace(race);
  await FINISH.inTurn(results.get(race) ?? resultOf(race, gehaald));
}
