import { clamp, wrapPi } from '../src/core/math';
import { racingLine } from '../src/race/driving/opponents';
import { state } from '../src/race/model/state';
import type { DriveInput } from '../src/race/model/types';
import { kromming, trackHeading } from '../src/track/along';

/** Physics steps between two decisions: ten a second, as a person makes them. */
const THINKING_TIME = 12;
/** How far ahead bends are seen (m), and what the driver trusts tyres and brakes with (m/s2). */
const SIGHT = 90;
const GRIP = 32;
const BRAKE = 20;

/**
 * A decent player with a keyboard: keeps to the racing line, brakes for what he sees, and boosts on
 * the straights. For races without a page, to see how the game drives by hand.
 */
export function player(): () => DriveInput {
  const hand: DriveInput = { steer: 0, gas: 1, rem: 0, forward: 1, boost: false, analoog: false };
  let step = 0;
  return () => {
    const car = state?.cars[0];
    if (!state || !car || step++ % THINKING_TIME) return hand;
    const { path, boost } = state;
    const { distance, lateral, speed } = car;

    const angle = wrapPi(car.heading - trackHeading(path, distance));
    const wish = clamp(
      (lateral - racingLine(path, distance)) / Math.max(8, 0.6 * speed),
      -0.3,
      0.3,
    );
    const bend = kromming(path, distance + 0.25 * speed);
    const steer = 2.5 * (wish - angle) + 0.45 * bend * speed;
    hand.steer = Math.abs(steer) > 0.25 ? Math.sign(steer) : 0;

    let tooFast = false;
    for (let d = 0; d < SIGHT; d += 6) {
      const k = Math.abs(kromming(path, distance + d));
      tooFast ||= speed * speed * k > GRIP + 2 * BRAKE * d * k;
    }
    hand.rem = tooFast ? 1 : 0;
    hand.gas = tooFast ? 0 : 1;
    hand.forward = hand.gas - hand.rem;
    hand.boost = boost.over > 0 && boost.actief === 0 && Math.abs(bend) < 0.003 && !hand.boost;
    return hand;
  };
}
