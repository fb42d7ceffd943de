/** Imitated players, for races without a page: to see how the game drives by hand. */
import { clamp, wrapPi } from '../../src/core/base/math';
import { rng } from '../../src/core/base/noise';
import { DEVIL_WHEEL } from '../../src/items/devil/chance';
import { gebruikItem } from '../../src/items/use';
import { racingLine } from '../../src/race/driving/opponents';
import { state } from '../../src/race/model/state';
import type { CarState, DriveInput, RaceState } from '../../src/race/model/types';
import { kromming, trackHeading, wrapDistance } from '../../src/track/model/along';
import { ROAD_HALF } from '../../src/track/model/circuits';

/** How somebody drives. All of them have nothing but keys: held down, or not at all. */
interface Skill {
  /** between what happens and the finger that answers (s) */
  late: number;
  /** share of the car's grip and brakes that they dare to use, and how far they misjudge a bend */
  trust: number;
  misjudges: number;
  /** lapses a minute: a brake point missed, a bend turned into late */
  lapses: number;
  boosts: boolean;
  /** leaves the racing line for coins and red stones, and uses what is in the slot after so many seconds */
  coins: boolean;
  items: number;
}

export const PLAYERS = {
  child: {
    late: 0.53,
    trust: 1.02,
    misjudges: 0.1,
    lapses: 4,
    boosts: false,
    coins: true,
    items: 6,
  },
  careful: {
    late: 0.4,
    trust: 1,
    misjudges: 0.04,
    lapses: 1.5,
    boosts: true,
    coins: true,
    items: 4,
  },
  average: {
    late: 0.3,
    trust: 1.02,
    misjudges: 0.05,
    lapses: 1.5,
    boosts: true,
    coins: true,
    items: 2.5,
  },
  gamer: {
    late: 0.2,
    trust: 1.04,
    misjudges: 0.02,
    lapses: 0.5,
    boosts: true,
    coins: true,
    items: 1,
  },
  /** who makes no mistakes, to hold the others against */
  expert: {
    late: 0,
    trust: 1.04,
    misjudges: 0,
    lapses: 0,
    boosts: true,
    coins: false,
    items: 0.5,
  },
} as const satisfies Record<string, Skill>;

/** The tyres and brakes of a plain GT as a player feels them (m/s2), and what it is built with. */
const FELT = { grip: 32, brake: 20 };
const PLAIN = { grip: 29.4, brake: 26.5 };
/** Physics steps between two looks at the road, and in a second. */
const LOOKS = 6;
const SECOND = 120;
/** A lapse lasts as long as this (physics steps). */
const LAPSE = 70;
/** How far ahead bends, coins, red stones and other cars are looked at (m). */
const SIGHT = { bends: 110, coins: 45, stones: 80, cars: 25 };
/** Where the devil wheel is stopped: so many pictures on, give or take some for each second of lateness. */
const WHEEL_STOP = { at: 20.6, off: 4 };
/** Beside another car, and from the road's edge (m). */
const ROOM = { car: 2.8, edge: 1.4 };

/** Where on the road somebody wants to be: beside a car that is in the way, on coins, on the line. */
function wantedLine(race: RaceState, car: CarState, skill: Skill, d: number): number {
  const { path, _items } = race;
  const lap = path.totalLength;
  const edge = ROAD_HALF - ROOM.edge;
  let line = racingLine(path, d);
  if (skill.coins && _items) {
    let nearest = SIGHT.coins;
    for (const item of _items) {
      const away = wrapDistance(item.d - d, lap);
      if (away < 4 || away > nearest || item.genomen === Math.floor(car.distance / lap)) continue;
      nearest = away;
      line = item.lat;
    }
  }
  for (const stone of (skill.coins && !race.duivel && race._rood?.lijst) || []) {
    const away = wrapDistance(stone.d - d, lap);
    if (stone.genomen < 0 && away > 0 && away < SIGHT.stones) line = stone.lat;
  }
  for (const o of race.cars) {
    if (o === car || o.finished || o.speed > car.speed + 1) continue;
    const away = wrapDistance(o.distance - d, lap);
    if (away < 2 || away > SIGHT.cars || Math.abs(o.lateral - line) > ROOM.car) continue;
    const side = car.lateral >= o.lateral ? 1 : -1;
    const beside = o.lateral + side * ROOM.car;
    line = Math.abs(beside) > edge ? o.lateral - side * ROOM.car : beside;
  }
  return clamp(line, -edge, edge);
}

interface Press {
  /** physics step at which the finger comes down */
  at: number;
  steer: number;
  brakes: boolean;
  boost: boolean;
}

/**
 * A player of this skill. He drives by what he saw a moment ago, and knows the road ahead; `luck`
 * decides where he errs.
 */
export function player(skill: Skill = PLAYERS.gamer, luck = 71): () => DriveInput {
  const hand: DriveInput = { steer: 0, gas: 1, rem: 0, forward: 1, boost: false, analoog: false };
  const chance = rng(luck);
  const coming: Press[] = [];
  let step = 0;
  let lapse = 0;
  let judges = 1;
  let holds = 0;
  let stopsAt = 0;

  const look = (race: RaceState, car: CarState): Press => {
    const { path, boost, phys, pkF } = race;
    const { lateral, speed } = car;
    const ahead = speed * skill.late;
    const d = car.distance + ahead;
    const trust = skill.trust * judges;
    const grip = ((FELT.grip * phys.grip * (pkF?.grip ?? 1)) / PLAIN.grip) * trust;
    const brake = ((FELT.brake * phys.brake * (pkF?.rem ?? 1)) / PLAIN.brake) * trust;
    // He feels how the car turns, and so where it will point and be when his finger comes down.
    const now = wrapPi(car.heading - trackHeading(path, car.distance));
    const turns = (car.yawRate - speed * kromming(path, car.distance + ahead / 2)) * skill.late;
    const angle = now + turns;
    const then = lateral - (now + turns / 2) * ahead;
    const wish = clamp(
      (then - wantedLine(race, car, skill, d)) / Math.max(8, 0.6 * speed),
      -0.3,
      0.3,
    );
    const bend = kromming(path, d + 0.25 * speed);
    const steer = 2.5 * (wish - angle) + 0.45 * bend * speed;
    // The same for the speed that a held brake takes.
    const v = speed - (hand.rem ? brake * skill.late : 0);
    let brakes = false;
    for (let far = 0; far < SIGHT.bends; far += 6) {
      const k = Math.abs(kromming(path, d + far));
      brakes ||= v * v * k > grip + 2 * brake * far * k;
    }
    return {
      at: step + Math.round(skill.late * SECOND),
      steer: Math.abs(steer) > 0.25 ? Math.sign(steer) : 0,
      brakes,
      boost: skill.boosts && boost.over > 0 && boost.actief === 0 && Math.abs(bend) < 0.003,
    };
  };

  return () => {
    const race = state;
    const car = race?.cars[0];
    if (!race || !car) return hand;
    step++;
    if (lapse > 0) lapse--;
    else if (chance() < skill.lapses / (60 * SECOND)) lapse = LAPSE;
    // Every few seconds another bend, judged anew.
    if (step % (3 * SECOND) === 0) judges = 1 + skill.misjudges * (2 * chance() - 1);
    if (step % LOOKS === 0 && lapse === 0) coming.push(look(race, car));
    while (coming.length > 0 && coming[0].at <= step) {
      const { steer, brakes, boost } = coming.shift()!;
      hand.steer = steer;
      hand.rem = brakes ? 1 : 0;
      hand.gas = brakes ? 0 : 1;
      hand.forward = hand.gas - hand.rem;
      hand.boost = boost && !hand.boost;
    }
    if (!car.it?.duivelRad) {
      stopsAt = 0;
    } else {
      stopsAt ||= WHEEL_STOP.at + WHEEL_STOP.off * skill.late * (2 * chance() - 1);
      if (performance.now() - car.it.radT0 > stopsAt * DEVIL_WHEEL.step) gebruikItem(race, car);
    }
    holds = car.it?.slot ? holds + 1 : 0;
    if (holds > skill.items * SECOND) gebruikItem(race, car);
    return hand;
  };
}
