/** The wheel that a box sets spinning on the player's item slot. */
import { chain } from '../core/base/chain';
import { gkT } from '../core/base/text';
import { noteAside } from '../race/model/feedback';
import type { CarState, RaceState } from '../race/model/types';
import { armDevilWheel } from './devil/chance';
import { itGeluid } from './events';
import { kiesItem } from './kinds';

/** Seconds that the wheel spins by itself, and after it was stopped. A test drive gives more time. */
export const WHEEL = { max: 6, stop: 0.35 };
/** Seconds between two words about a full slot. */
const FULL_AGAIN = 6;

/** Starts the player's wheel. What it gives is settled now; stopping it only shortens the wait. */
export const gkRadStart = chain((race: RaceState, car: CarState): void => {
  if (!car.it) return;
  car.it.rad = WHEEL.max;
  car.it.gekozen = kiesItem(race, car);
  armDevilWheel(race, car);
  itGeluid(race, 'rad');
});

/** Stops the player's spinning wheel; false when there is none to stop. */
export function stopWheel(race: RaceState, car: CarState): boolean {
  if (!car.isPlayer || !car.it || car.it.rad <= WHEEL.stop) return false;
  car.it.rad = WHEEL.stop;
  itGeluid(race, 'tik');
  return true;
}

/** Takes a box for the player; false when the race has no items that it could hold. */
export function gkBoxPak(race: RaceState, car: CarState): boolean {
  const { it } = car;
  if (!race.items || !it || car.finished) return false;
  if (!it.slot && it.rad <= 0) {
    gkRadStart(race, car);
  } else if (it.rad <= 0 && race.raceTime - it.volMelding >= FULL_AGAIN) {
    // While the wheel turns there is nothing to use first: two boxes of a row come at once.
    it.volMelding = race.raceTime;
    noteAside(race, {
      at: 'slot',
      tekst: gkT('VAKJE VOL', 'SLOT FULL', 'FACH VOLL', 'HUECO LLENO'),
      t: 1.6,
      kleur: '#94a3b8',
    });
  }
  return true;
}
