import { clamp, wrapPi } from '../src/core/math';
import { raceLijn } from '../src/race/driving/opponents';
import { state } from '../src/race/model/state';
import type { DriveInput } from '../src/race/model/types';
import { baanKoers, kromming } from '../src/track/along';

/** Physics steps between two decisions: ten a second, as a person makes them. */
const DENKTIJD = 12;
/** How far ahead bends are seen (m), and what the driver trusts tyres and brakes with (m/s2). */
const ZICHT = 90;
const GRIP = 32;
const REM = 20;

/**
 * A decent player with a keyboard: keeps to the racing line, brakes for what he sees, and boosts on
 * the straights. For races without a page, to see how the game drives by hand.
 */
export function speler(): () => DriveInput {
  const hand: DriveInput = { steer: 0, gas: 1, rem: 0, forward: 1, boost: false, analoog: false };
  let stap = 0;
  return () => {
    const car = state?.cars[0];
    if (!state || !car || stap++ % DENKTIJD) return hand;
    const { path, boost } = state;
    const { distance, lateral, speed } = car;

    const hoek = wrapPi(car.heading - baanKoers(path, distance));
    const wens = clamp((lateral - raceLijn(path, distance)) / Math.max(8, 0.6 * speed), -0.3, 0.3);
    const bocht = kromming(path, distance + 0.25 * speed);
    const stuur = 2.5 * (wens - hoek) + 0.45 * bocht * speed;
    hand.steer = Math.abs(stuur) > 0.25 ? Math.sign(stuur) : 0;

    let teSnel = false;
    for (let d = 0; d < ZICHT; d += 6) {
      const k = Math.abs(kromming(path, distance + d));
      teSnel ||= speed * speed * k > GRIP + 2 * REM * d * k;
    }
    hand.rem = teSnel ? 1 : 0;
    hand.gas = teSnel ? 0 : 1;
    hand.forward = hand.gas - hand.rem;
    hand.boost = boost.over > 0 && boost.actief === 0 && Math.abs(bocht) < 0.003 && !hand.boost;
    return hand;
  };
}
