/** Where things are along the track, as the race's own kind of track has it. */

import type { RaceState, TrackSpot } from '../race/model/types';
import { groundScale } from '../track/model/along';

/** Metres along the track from distance `a` to distance `b`, the short way round; ahead is positive. */
export const itDz = (race: RaceState, a: number, b: number): number =>
  race.kind.apart(race.path, a, b);

/** Nearer than this the metres are measured on the ground (m). */
const NEAR = 40;

/**
 * The same for what must be seen to touch: a metre of distance isn't a metre of ground on every
 * circuit.
 */
export function groundBetween(race: RaceState, a: number, b: number): number {
  const dz = itDz(race, a, b);
  return Math.abs(dz) > NEAR ? dz : dz * groundScale(race.path, a);
}

export const newSpot = (): TrackSpot => ({ p: [0, 0, 0], vooruit: [1, 0, 0], op: [0, 1, 0] });

/** The point of the world at a distance, `lat` to the driver's left and `up` above the road (m). */
export function itWp(
  race: RaceState,
  d: number,
  lat: number,
  up: number,
  out: TrackSpot = newSpot(),
): TrackSpot {
  race.kind.spot(race.path, d, lat, up, out);
  return out;
}
