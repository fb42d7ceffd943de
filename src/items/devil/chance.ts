/**
 * When the devil mode can happen at all, and the chances at it that the red stones give: a wheel
 * that spins while the player holds one has the devil on it.
 */
import { vrijeRit } from '../../career/career';
import type { CarItemState, CarState, RaceState } from '../../race/model/types';
import { DEVIL_EVENTS } from './events';

/** Pictures on that wheel, the devil last, and how long each shows (ms). A test drive takes more. */
export const DEVIL_WHEEL = { pictures: 7, step: 125 };

/** Free races with items; on a circuit also what else lies on the road. */
export const gkDuivelKan = (race: RaceState): boolean =>
  race.items !== null &&
  !!race.kind.stonePlaces &&
  (race._items !== null || !race.kind.trackItems) &&
  !race.geesten &&
  vrijeRit();

/** The player may meet the devil at the next box. */
export const gkKansNu = (race: RaceState): boolean => {
  const { it, finished } = race.cars[0];
  const open = !finished && !race.raceDone && !race.duivel;
  return open && (it?.duivelKans ?? 0) > 0 && gkDuivelKan(race);
};

/** Puts the devil on the wheel that a car has just started, when it has a chance left. */
export function armDevilWheel(race: RaceState, car: CarState): void {
  if (!car.isPlayer || !car.it || !gkKansNu(race)) return;
  car.it.duivelRad = true;
  car.it.radT0 = performance.now();
  // Its own words stand there now.
  race.melding = null;
  DEVIL_EVENTS.run(race, { what: 'wheel' });
}

/** Which picture the devil wheel shows, with its fraction: 0 up to 7, and from 6 on the devil. */
export const gkRadPos = ({ radT0 }: CarItemState): number =>
  ((performance.now() - radT0) / DEVIL_WHEEL.step) % DEVIL_WHEEL.pictures;
