/** Drives stunt tracks without a race, as different kinds of drivers, and tells where they fall. */
import { clamp } from '../../src/core/base/math';
import { state } from '../../src/race/model/state';
import type { DriveInput } from '../../src/race/model/types';
import { autopiloot } from '../../src/stunt/autopilot';
import {
  AUTO,
  nieuweAuto,
  respawn,
  type StuntCarParams,
  type StuntCarState,
  type StuntInput,
  type StuntStepOptions,
} from '../../src/stunt/car';
import { punt, roadPoint } from '../../src/stunt/point';
import { BOOST_PAD, onPad, passCheckpoints } from '../../src/stunt/reference';
import { stap } from '../../src/stunt/step';
import type { StuntTrack } from '../../src/stunt/types';

const DT = 1 / 120;
const LONGEST = 600;

export interface Driver {
  name: string;
  auto: StuntCarParams;
  options: StuntStepOptions;
  steer: (track: StuntTrack, car: StuntCarState, out: StuntInput) => void;
}

export interface Driven {
  /** s; null for one that didn't arrive */
  time: number | null;
  /** where it left the road before each fall (m) */
  falls: number[];
  fastest: number;
  /** where it came to a stand, as in a loop that it was too slow for (m) */
  stuck: number | null;
}

const q = roadPoint();
const q2 = roadPoint();

/** An opponent: sideways steering, its own line where there is room. */
export function opponent(top: number, line: number): Driver {
  const auto = { ...AUTO, top, versnel: AUTO.versnel * 0.78 * 1.55, boost: 28.6, bocht: 31 };
  return {
    name: `opponent ${top}`,
    auto,
    options: { auto },
    steer(track, car, out) {
      const { el, u, b } = car.frame;
      const lijn = el || u[1] < 0.9 || b < 8 ? 0 : line;
      autopiloot(track, car, { auto, lijn, slim: true }, out);
    },
  };
}

/** Steps between two decisions, and how much of what a bend allows somebody dares. */
interface StuntSkill {
  thinking: number;
  trust: number;
}
const GOOD: StuntSkill = { thinking: 12, trust: 0.93 };
const AVERAGE: StuntSkill = { thinking: 24, trust: 0.72 };

/** A player who steers with a heading, ten times a second, and brakes for what he sees. */
export function steered(top: number, { thinking, trust } = GOOD): Driver {
  const auto = { ...AUTO, top, versnel: 25, rem: 37, bocht: 37, boost: 28.6 };
  let step = 0;
  const wish = { gas: 1, rem: 0, stuur: 0 };
  return {
    name: `steered ${top}`,
    auto,
    options: { auto, koers: true, hulpF: 0.3, terugF: 0.5 },
    steer(track, car, out) {
      if (step++ % thinking === 0) {
        autopiloot(track, car, { auto, marge: trust }, wish);
        let line = 0;
        for (let d = 0; d < 60; d += 6) {
          const { deler, randUit, b } = punt(track, car.s + d, q);
          if (deler) line = -randUit * (b / 4 + 0.35);
        }
        const look = 0.12 * Math.max(car.v, 8);
        punt(track, car.s + look, q);
        punt(track, car.s + look + 2, q2);
        let turned = 0;
        for (let k = 0; k < 3; k++) turned += (q2.t[k] - q.t[k]) * q.r[k];
        const needed = q.el || q.gat ? 0 : (-0.7 * turned * car.v) / 2;
        const most = Math.min(Math.max(car.v, 1) / 5.5, auto.bocht / Math.max(car.v, 4));
        const angle = clamp((car.x - line) / Math.max(8, 0.6 * car.v), -0.3, 0.3);
        wish.stuur = clamp(needed / (0.86 * most) + 3 * (angle - car.e), -1, 1);
      }
      out.gas = wish.gas;
      out.rem = wish.rem;
      out.stuur = car.opWeg ? wish.stuur : 0;
    },
  };
}

/** Drives from a checkpoint (or the start) to a distance; ends early after `most` falls. */
export function driveTrack(
  track: StuntTrack,
  { auto, options, steer }: Driver,
  { from = 0, speed = 0, to = track.lengte - 1, line = 0, most = 12 } = {},
): Driven {
  const car = nieuweAuto(track, from || 20, line);
  car.cpS = from || 20;
  if (from) respawn(track, car);
  car.v = speed;
  const out: StuntInput = { gas: 1, rem: 0, stuur: 0 };
  const driven: Driven = { time: null, falls: [], fastest: 0, stuck: null };
  let passed = track.extra.cp.filter((s) => s <= car.s).length;
  let slow = 0;
  for (let t = 0; t < LONGEST; t += DT) {
    if (car.opWeg && car.s >= to) {
      driven.time = t;
      return driven;
    }
    steer(track, car, out);
    if (car.opWeg) {
      if (car.boostT <= BOOST_PAD.below && onPad(track, car.s)) car.boostT = BOOST_PAD.gives;
      passed = passCheckpoints(track, car, passed);
    }
    const left = car.opWeg ? car.s : car.losS;
    stap(track, car, out, DT, { ...options, auto });
    driven.fastest = Math.max(driven.fastest, car.v);
    slow = car.opWeg && Math.abs(car.v) < (car.frame.el ? 9 : 2.5) ? slow + DT : 0;
    if (slow > 2.5) {
      driven.stuck = car.s;
      return driven;
    }
    if (!car.vielT) continue;
    car.vielT = 0;
    driven.falls.push(Math.round(left));
    if (driven.falls.length >= most) return driven;
  }
  return driven;
}

/** The same player at the controls of a race. */
export function stuntPlayer(skill = GOOD): () => DriveInput {
  const hand: DriveInput = { steer: 0, gas: 1, rem: 0, forward: 1, boost: false, analoog: false };
  const wish: StuntInput = { gas: 1, rem: 0, stuur: 0 };
  const { steer } = steered(58, skill);
  return () => {
    const track = state?.path.s3;
    const car = state?.cars[0].s3a;
    if (!track || !car) return hand;
    steer(track, car, wish);
    hand.steer = Math.abs(wish.stuur) > 0.25 ? Math.sign(wish.stuur) : 0;
    hand.gas = wish.gas;
    hand.rem = wish.rem;
    hand.forward = hand.gas - hand.rem;
    return hand;
  };
}

/**
 * Someone who has never seen the track: looks half a second ahead, answers a quarter of a second
 * late, wanders over the road, taps the keys and never brakes.
 */
export function beginner(): () => DriveInput {
  const hand: DriveInput = { steer: 0, gas: 1, rem: 0, forward: 1, boost: false, analoog: false };
  const LATE = 0.25;
  const WANDER = 2.2;
  const TAP = 24;
  const EVERY = 6;
  const seen: number[] = [];
  let step = 0;
  return () => {
    const track = state?.path.s3;
    const car = state?.cars[0].s3a;
    if (!track || !car || ++step % EVERY) return hand;
    const here = car.opWeg ? car.s : car.losS + car.flown;
    const { t, r, el } = car.opWeg ? car.frame : punt(track, here, q2);
    let line = WANDER * Math.sin(0.7 * step * DT) * Math.sin(0.23 * step * DT + 1);
    for (let d = 0; d < 60; d += 6) {
      const { deler, randUit, b } = punt(track, here + d, q);
      if (deler) line = -randUit * (b / 4 + 0.35);
    }
    const { p, r: side, b } = punt(track, here + Math.max(9, 0.55 * car.v), q);
    line = clamp(line, 2 - b / 2, b / 2 - 2);
    const [c, s] = [Math.cos(car.e), Math.sin(car.e)];
    let ahead = 0;
    let aside = 0;
    for (let k = 0; k < 3; k++) {
      const way = p[k] + side[k] * line - car.pos[k];
      ahead += way * (t[k] * c - r[k] * s);
      aside -= way * (r[k] * c + t[k] * s);
    }
    seen.push(el ? 0.01 * (car.x - line) : Math.atan2(aside, Math.max(1, ahead)));
    if (seen.length > LATE / (EVERY * DT) + 1) seen.shift();
    const need = clamp(7 * seen[0], -1, 1);
    const down = Math.abs(need) > 0.08 && (step % TAP) / TAP < Math.abs(need);
    hand.steer = down ? Math.sign(need) : 0;
    return hand;
  };
}

/** Who drives stunt tracks, by how well. */
export const STUNT_PLAYERS = {
  beginner,
  average: () => stuntPlayer(AVERAGE),
  good: () => stuntPlayer(),
};
