import { wrapAfstand } from '../../track/along';
import { shakeCamera } from '../model/feedback';
import type { RaceState } from '../model/types';

/** Seconds in which a charge loads. */
export const BOOST_LAAD = 16;
/** No boost before this race time (s). */
const EERSTE = 2;

/** The boost charges: run down, load, and fire on a fresh press. */
export function updateBoost(race: RaceState, dt: number): void {
  const b = race.boost;
  const speler = race.cars[0];
  const mag = race.raceTime > EERSTE && !speler.finished;
  b.actief = Math.max(0, b.actief - dt);
  if (b.over >= b.aantal) {
    b.laden = 0;
  } else if (mag && b.actief === 0) {
    // Slipstream loads it up to 3.5 times as fast.
    b.laden += (dt / BOOST_LAAD) * (1 + 2.5 * race.slip);
  }
  if (b.laden >= 1 && b.over < b.aantal) {
    b.laden = 0;
    b.over++;
    b.klaar = 0.8;
  }
  b.klaar = Math.max(0, b.klaar - dt);

  const knop = race.input?.boost ?? false;
  const vraag = b.vraag || (knop && !b.vorige);
  b.vraag = false;
  b.vorige = knop;
  if (!vraag || !mag || b.over < 1 || b.actief > 0) return;
  b.over--;
  b.actief = b.duur;
  shakeCamera(race, 0.18);
  try {
    globalThis.navigator?.vibrate?.(40);
  } catch {
    // not every page may
  }
}

/** Slipstream: distance behind a car (m), offset from it (m) and least speed (m/s). */
const SLIP = { dichtst: 4, verst: 26, naast: 1.5, snelheid: 20 };

/** How deep the player sits in another car's slipstream, 0..1. */
export function berekenSlip(race: RaceState, dt: number): void {
  const speler = race.cars[0];
  let best = 0;
  if (speler.speed > SLIP.snelheid) {
    for (const o of race.cars) {
      if (o === speler || Math.abs(o.lateral - speler.lateral) >= SLIP.naast) continue;
      const dz = wrapAfstand(o.distance - speler.distance, race.path.totalLength);
      if (dz <= SLIP.dichtst || dz >= SLIP.verst) continue;
      best = Math.max(best, 1 - (dz - SLIP.dichtst) / (SLIP.verst - SLIP.dichtst));
    }
  }
  race.slip += (best - race.slip) * Math.min(1, 3 * dt);
}
