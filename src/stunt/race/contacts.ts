/** Contacts between trucks, measured along the track and beside it. */
import { clamp } from '../../core/base/math';
import { shakeCamera } from '../../race/model/feedback';
import type { RaceState } from '../../race/model/types';
import { isTruck, MOMENTS, type Truck } from './model';
import { TRUCK_SCALE } from './place';

/** A truck that has not been built yet (m). */
const SIZE = { length: 4.7, width: 2.1 };
/** Share of the lengths and widths within which two trucks touch. */
const REACH = { along: 0.48, beside: 0.5 };
const EDGE = 0.9;
/** Seconds between two contacts that the player feels. */
const TOLD_EVERY = 0.35;

function push(car: Truck, by: number): void {
  const { s3a: a } = car;
  const half = a.frame.b / 2 - EDGE;
  a.x = clamp(a.x + by, -half, half);
  a.e *= 0.7;
  a.v *= 0.995;
}

function bump(rear: Truck, front: Truck, reach: number): void {
  const a = rear.s3a;
  const b = front.s3a;
  if (a.v > b.v) {
    const faster = a.v - b.v;
    a.v = Math.max(b.v - 0.5, a.v - 7);
    b.v = Math.min(b.v + 0.35 * faster, b.v + 4);
  }
  a.s = Math.min(a.s, b.s - reach);
}

/** What touches a truck under a star, a mega truck or the devil is knocked away by the items. */
const knocksAway = ({ duivel }: RaceState, { isPlayer, it }: Truck): boolean =>
  (isPlayer && !!duivel) || (!!it && (it.ster > 0 || it.mega > 0));

function pair(race: RaceState, a: Truck, b: Truck): void {
  if (a.finished || b.finished || !a.s3a.opWeg || !b.s3a.opWeg) return;
  if (knocksAway(race, a) !== knocksAway(race, b)) return;
  const size = (car: Truck, field: 'lengte' | 'breedte', plain: number): number =>
    car.model ? car.model[field] * TRUCK_SCALE : plain;
  const along = REACH.along * (size(a, 'lengte', SIZE.length) + size(b, 'lengte', SIZE.length));
  const ds = b.s3a.s - a.s3a.s;
  if (Math.abs(ds) >= along) return;
  const beside = REACH.beside * (size(a, 'breedte', SIZE.width) + size(b, 'breedte', SIZE.width));
  const dx = b.s3a.x - a.s3a.x;
  if (Math.abs(dx) >= beside) return;
  const over = beside - Math.abs(dx);
  if (over / beside < (along - Math.abs(ds)) / along) {
    const k = dx < 0 ? -1 : 1;
    push(a, (-k * over) / 2);
    push(b, (k * over) / 2);
  } else if (ds > 0) bump(a, b, along);
  else bump(b, a, along);

  if (!(a.isPlayer || b.isPlayer) || (race._botsT ?? 0) > race.raceTime) return;
  race._botsT = race.raceTime + TOLD_EVERY;
  shakeCamera(race, 0.18);
  MOMENTS.run({ kind: 'bump' }, race);
}

export function gk213Botsingen(race: RaceState): void {
  const { cars } = race;
  for (let i = 0; i < cars.length; i++)
    for (let j = i + 1; j < cars.length; j++) {
      const a = cars[i];
      const b = cars[j];
      if (isTruck(a) && isTruck(b)) pair(race, a, b);
    }
}
