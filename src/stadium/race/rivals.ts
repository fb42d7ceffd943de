/** The opponents of the stadium: each keeps a pace of its own and does every stunt right. */

import { clamp } from '../../core/base/math';
import type { LevelId } from '../../core/base/settings';
import type { CarState, RaceState } from '../../race/model/types';
import { trackHeading, wrapDistance } from '../../track/model/along';
import { RAMP_ANGLE, STUNT_AANLOOP, STUNT_G, STUNT_LIP, STUNT_RAND } from '../shapes/elements';
import { gk175Tab, LOOP_SCHUIF } from '../shapes/loop';
import { aheadOnLap, jumpTo } from './model';
import { loopLane } from './rides';
import { runOf } from './run';

/** Lap times as factors on the track's own, from the slowest opponent to the fastest. */
const STUNT_RIVAAL_F: Readonly<Record<LevelId, readonly number[]>> = {
  easy: [1.45, 1.35, 1.27, 1.2],
  medium: [1.35, 1.25, 1.16, 1.09],
  hard: [1.28, 1.17, 1.08, 1.02],
  prof: [1.22, 1.12, 1.04, 0.99],
  extreme: [1.18, 1.08, 1.01, 0.96],
};
const NO_REF = 60;
const LANES = [-2.4, -0.8, 0.8, 2.4];
/** How fast they pull away (m/s2) and change lanes (1/s). */
const PULL = 9;
const LANE_TEMPO = 1.8;
/** They see a loop and obstacles from so far (m), and pass them at this distance (m). */
const SEES = { loop: 55, thing: 45, behind: 3 };
const PASSES = { near: 3, at: 3.4 };
/** They enter a roll no farther from its middle than this (m). */
const WIDEST = 4;
const EDGE = STUNT_RAND - 1.2;

/** Gives every opponent his pace and lane; the one in front is the fastest. */
export function stuntRivalenKlaar({ path, cars, circuitDef, niveau, stunt }: RaceState): void {
  const road = (stunt?.loops ?? []).reduce((sum, lp) => {
    const { S, dx } = gk175Tab(lp);
    return sum + S - dx;
  }, path.totalLength);
  const rivals = cars.filter(({ isPlayer }) => !isPlayer);
  const factors = STUNT_RIVAAL_F[niveau];
  rivals.forEach((car, i) => {
    const f = factors[Math.min(3, rivals.length - 1 - i)] * (0.985 + 0.03 * Math.random());
    const baan = LANES[i % LANES.length];
    car.rivaal = {
      v: road / ((circuitDef.refRonde ?? NO_REF) * f),
      baan,
      lat: baan,
      wiebel: 6 * Math.random(),
    };
  });
}

/** The lane that an opponent wants: his own, the loop's, or a way round what stands there. */
function lane(race: RaceState, car: CarState, own: number): number {
  const { loops, obst } = runOf(race);
  let wish = own;
  for (const { d } of loops) {
    const rest = aheadOnLap(race, car, d);
    if (rest > 0 && rest < SEES.loop) wish = -LOOP_SCHUIF / 2;
  }
  for (const o of obst) {
    if (o.soort !== 'blok' && o.soort !== 'schuifmuur') continue;
    const rest = aheadOnLap(race, car, o.d);
    if (rest < -SEES.behind || rest > SEES.thing || Math.abs(wish - o.lat) >= PASSES.near) continue;
    wish = o.lat - Math.sign(o.lat || 1) * PASSES.at;
  }
  return clamp(wish, -EDGE, EDGE);
}

/** Up the ramp and in an arc over its gap, so that he always lands behind it. */
function jump(race: RaceState, car: CarState): void {
  car.lucht = car.luchtPitch = 0;
  for (const { a, b } of runOf(race).gaten) {
    const long = b - a;
    const into = wrapDistance(car.distance - a, race.path.totalLength);
    if (into <= -STUNT_AANLOOP || into >= long) continue;
    if (into < 0) {
      car.lucht = STUNT_LIP * (1 + into / STUNT_AANLOOP);
      car.luchtPitch = RAMP_ANGLE;
    } else {
      const u = into / long;
      const top = Math.max(2, (car.speed * Math.sin(RAMP_ANGLE)) ** 2 / (2 * STUNT_G));
      car.lucht = STUNT_LIP * (1 - u) + 4 * top * u * (1 - u);
      car.luchtPitch = 0.8 * Math.atan((4 * top * (1 - 2 * u) - STUNT_LIP) / long);
    }
  }
}

/** True when he has just driven into a loop or a roll. */
function enters(race: RaceState, car: CarState, step: number): boolean {
  if (car.distance < 0) return false;
  const { loops, rollen } = runOf(race);
  for (const lp of loops) {
    const rest = aheadOnLap(race, car, lp.d);
    if (rest <= 0 || rest > step) continue;
    car.loop = { lp, d: car.distance + rest, v0: car.speed, v: car.speed, s: 0, before: 0 };
    car.distance = car.loop.d;
    car.lateral = -LOOP_SCHUIF / 2;
    return true;
  }
  for (const r of rollen) {
    const rest = aheadOnLap(race, car, r.d);
    if (rest <= 0 || rest > step) continue;
    const lat = clamp(car.lateral, -WIDEST, WIDEST);
    const d = car.distance + rest;
    car.rol = { r, d, v0: car.speed, v: car.speed, s: 0, before: 0, lat };
    car.distance = d;
    return true;
  }
  return false;
}

/** One step of an opponent. */
export function stuntRivaalStap(race: RaceState, car: CarState, dt: number): void {
  const { rivaal: pace, loop, rol } = car;
  if (!pace) return;
  const { path } = race;
  const wish = pace.v * (1 + 0.025 * Math.sin(0.37 * race.raceTime + pace.wiebel));
  car.speed = Math.min(wish, car.speed + PULL * dt);
  car.steer = car.yawRate = car.driftHoek = 0;
  const step = car.speed * dt;
  if (loop) {
    const { S, dx } = gk175Tab(loop.lp);
    loop.before = loop.s;
    loop.s += step;
    car.lateral = loopLane(loop.s / S);
    if (loop.s < S) return;
    car.loop = null;
    pace.lat = car.lateral;
    jumpTo(car, loop.d + dx + 0.3, car.lateral, trackHeading(path, loop.d + dx));
    return;
  }
  if (rol) {
    rol.before = rol.s;
    rol.s += step;
    car.distance = rol.d + Math.min(rol.s, rol.r.len);
    car.heading = trackHeading(path, car.distance);
    if (rol.s < rol.r.len) return;
    car.rol = null;
    car.distance += 0.3;
    return;
  }
  if (enters(race, car, step)) return;
  car.distance += step;
  const target = lane(race, car, pace.baan);
  pace.lat += (target - pace.lat) * Math.min(1, LANE_TEMPO * dt);
  car.lateral = pace.lat;
  jump(race, car);
  car.heading = trackHeading(path, car.distance) - 0.04 * (target - pace.lat);
}
