/** Boosts and the slipstream that charges them. */
import { shakeCamera } from '../model/feedback';
import type { RaceState } from '../model/types';

/** Seconds in which a charge loads. */
export const BOOST_LAAD = 16;
/** No boost before this race time (s). */
const FIRST_BOOST = 2;

/** The boost charges: run down, load, and fire on a fresh press. */
export function updateBoost(race: RaceState, dt: number): void {
  const b = race.boost;
  const player = race.cars[0];
  const allowed = race.raceTime > FIRST_BOOST && !player.finished;
  b.actief = Math.max(0, b.actief - dt);
  if (b.over >= b.aantal) {
    b.laden = 0;
  } else if (allowed && b.actief === 0) {
    // Slipstream loads it up to 3.5 times as fast.
    b.laden += (dt / BOOST_LAAD) * (1 + 2.5 * race.slip);
  }
  if (b.laden >= 1 && b.over < b.aantal) {
    b.laden = 0;
    b.over++;
    b.klaar = 0.8;
  }
  b.klaar = Math.max(0, b.klaar - dt);

  const button = race.input?.boost ?? false;
  const asked = b.vraag || (button && !b.vorige);
  b.vraag = false;
  b.vorige = button;
  if (!asked || !allowed || b.over < 1 || b.actief > 0) return;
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
const SLIPSTREAM = { nearest: 4, farthest: 26, naast: 1.5, snelheid: 20 };

/** How deep the player sits in another car's slipstream, 0..1. */
export function berekenSlip(race: RaceState, dt: number): void {
  const player = race.cars[0];
  let best = 0;
  if (player.speed > SLIPSTREAM.snelheid) {
    for (const o of race.cars) {
      if (o === player || Math.abs(o.lateral - player.lateral) >= SLIPSTREAM.naast) continue;
      const dz = race.kind.apart(race.path, player.distance, o.distance);
      if (dz <= SLIPSTREAM.nearest || dz >= SLIPSTREAM.farthest) continue;
      best = Math.max(
        best,
        1 - (dz - SLIPSTREAM.nearest) / (SLIPSTREAM.farthest - SLIPSTREAM.nearest),
      );
    }
  }
  race.slip += (best - race.slip) * Math.min(1, 3 * dt);
}
