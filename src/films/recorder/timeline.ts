/** What happens in the game's own film besides its picture: texts and sounds, each with its time. */
import type { CarState, RaceState } from '../../race/model/types';
import type { FilmEvent } from '../brand/state';

/** Seconds of film, what happened, and what belongs to it. */
type TimelineEvent = [number, FilmEvent, unknown];

/**
 * What the engines need in one picture: time (s), the player's speed and the highest there is (m/s),
 * throttle, boost, slide, lateral offset (m), and of the nearest rival its speed (m/s), how far away it
 * is (m) and how far to the driver's left of the player (m).
 */
export type EngineSample = [
  ...[time: number, speed: number, top: number, gas: number, boost: number, slide: number],
  ...[lateral: number, rivalSpeed: number, rivalAway: number, rivalLeft: number],
];

export interface FilmTimeline {
  taal: string;
  /** length of a bar (s) */
  maat: number;
  tl: TimelineEvent[];
  motor: EngineSample[];
  /** pictures */
  frames: number;
}

const round = (v: number, digits: number): number => Number(v.toFixed(digits));

export const filmTime = (ms: number): number => round(ms / 1000, 3);

function nearest({ cars: [player, ...rest] }: RaceState): CarState | null {
  const away = (car: CarState): number => Math.abs(car.distance - player.distance);
  return rest.reduce<CarState | null>((a, b) => (a && away(a) <= away(b) ? a : b), null);
}

/** What the race sounds like at a moment of the film (s). */
export function sampleEngines(race: RaceState, time: number): EngineSample {
  const [player] = race.cars;
  const rival = nearest(race);
  return [
    time,
    round(player.speed, 2),
    round(race.phys.maxSpeed, 2),
    race.selfDriving ? 1 : round(race.input?.forward ?? 0, 2),
    race.boost.actief > 0 ? 1 : 0,
    round(race.slide, 2),
    round(player.lateral, 2),
    round(rival?.speed ?? 0, 2),
    rival ? round(Math.abs(rival.distance - player.distance), 1) : 999,
    rival ? round(rival.lateral - player.lateral, 2) : 0,
  ];
}
