import type { Beloning } from '../../career/reward';
import { bewaak } from '../../core/guard';
import { PartList } from '../../core/parts';
import type { CarState, RaceState } from '../model/types';
import { endRace } from './leave';
import { type RecordUitslag, registreerRecord } from './records';

/** How a race ended for the player. Features add what they found out. */
export interface Uitslag {
  race: RaceState;
  /** drove every lap; false after the time-out */
  gehaald: boolean;
  /** finishing time, or the race time at the time-out (s) */
  tijd: number;
  /** from 1 */
  positie: number;
  score: number;
  /** fastest lap (s), when one was completed */
  snelsteRonde: number | null;
  /** only of a finished race */
  record?: RecordUitslag;
  /** what the player earned, when it was a race of his own */
  beloning?: Beloning | null;
}

/** The cars as they stand on the podium: by finish time, then by distance. */
export const volgorde = (race: RaceState): CarState[] =>
  [...race.cars].sort((a, b) => {
    if (a.finished && b.finished) return a.finishTime - b.finishTime;
    if (a.finished !== b.finished) return a.finished ? -1 : 1;
    return b.distance - a.distance;
  });

function score(race: RaceState, gehaald: boolean, tijd: number): number {
  const { laps, totalLength } = race.path;
  const ruw = gehaald
    ? Math.max(0, 100000 - Math.round(tijd * 100))
    : Math.round((Math.max(0, race.cars[0].distance) / (totalLength * laps)) * 90);
  return Math.round(ruw * race.mult);
}

/** What follows a finish, in order: rewards, challenges, the film, and last the result screen. */
export const FINISH = new PartList<Uitslag>();

/** Ends the race, scores it and hands it over. Called by the physics step only. */
export async function finishRace(race: RaceState, gehaald: boolean): Promise<void> {
  if (race.raceDone) return;
  endRace(race);
  const speler = race.cars[0];
  const tijd = gehaald ? speler.finishTime : race.raceTime;
  const uitslag: Uitslag = {
    race,
    gehaald,
    tijd,
    positie: volgorde(race).indexOf(speler) + 1,
    score: score(race, gehaald, tijd),
    snelsteRonde: speler.lapTimes.length > 0 ? Math.min(...speler.lapTimes) : null,
  };
  if (gehaald && uitslag.snelsteRonde !== null) {
    const ronde = uitslag.snelsteRonde;
    uitslag.record = bewaak('beloning', () => registreerRecord(race, tijd, ronde, uitslag.positie));
  }
  await FINISH.inTurn(uitslag);
}
