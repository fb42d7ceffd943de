/** Imitated players, for races without a page: to see how the game drives by hand. */
import { clamp, wrapPi } from '../src/core/base/math';
import { rng } from '../src/core/base/noise';
import { racingLine } from '../src/race/driving/opponents';
import { state } from '../src/race/model/state';
import type { DriveInput } from '../src/race/model/types';
import { kromming, trackHeading } from '../src/track/model/along';

/** How somebody drives. All of them have nothing but keys. */
interface Skill {
  /** physics steps between two decisions */
  thinking: number;
  /** share of the car's grip and brakes that they dare to use */
  trust: number;
  /** how far ahead bends are seen (m) */
  sight: number;
  /** lapses a minute: a brake point missed, a bend turned into late */
  lapses: number;
  boosts: boolean;
}

export const PLAYERS = {
  beginner: { thinking: 24, trust: 0.72, sight: 60, lapses: 5, boosts: false },
  average: { thinking: 16, trust: 0.86, sight: 75, lapses: 2.5, boosts: true },
  good: { thinking: 12, trust: 0.96, sight: 90, lapses: 0.7, boosts: true },
  expert: { thinking: 8, trust: 1.04, sight: 110, lapses: 0, boosts: true },
} as const satisfies Record<string, Skill>;

/** The tyres and brakes of a plain GT as a player feels them (m/s2), and what it is built with. */
const FELT = { grip: 32, brake: 20 };
const PLAIN = { grip: 29.4, brake: 26.5 };
/** A lapse lasts as long as this (physics steps). */
const LAPSE = 70;

/** A player of this skill, who keeps to the racing line and brakes for what he sees. */
export function player(skill: Skill = PLAYERS.good): () => DriveInput {
  const hand: DriveInput = { steer: 0, gas: 1, rem: 0, forward: 1, boost: false, analoog: false };
  const chance = rng(71);
  let step = 0;
  let lapse = 0;
  return () => {
    const car = state?.cars[0];
    if (!state || !car) return hand;
    if (lapse > 0) lapse--;
    else if (chance() < skill.lapses / 7200) lapse = LAPSE;
    if (step++ % skill.thinking || lapse > 0) return hand;
    const { path, boost, phys, pkF } = state;
    const { distance, lateral, speed } = car;
    const grip = ((FELT.grip * phys.grip * (pkF?.grip ?? 1)) / PLAIN.grip) * skill.trust;
    const brake = ((FELT.brake * phys.brake * (pkF?.rem ?? 1)) / PLAIN.brake) * skill.trust;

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
    for (let d = 0; d < skill.sight; d += 6) {
      const k = Math.abs(kromming(path, distance + d));
      tooFast ||= speed * speed * k > grip + 2 * brake * d * k;
    }
    hand.rem = tooFast ? 1 : 0;
    hand.gas = tooFast ? 0 : 1;
    hand.forward = hand.gas - hand.rem;
    hand.boost =
      skill.boosts && boost.over > 0 && boost.actief === 0 && Math.abs(bend) < 0.003 && !hand.boost;
    return hand;
  };
}
