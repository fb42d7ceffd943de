/** The way through loops, corkscrews and wall rides: whoever is fast enough comes out as he went in. */

import { clamp } from '../../core/base/math';
import { gkT } from '../../core/base/text';
import { giveSignal } from '../../race/model/signals';
import type { CarState, RaceState } from '../../race/model/types';
import { trackHeading } from '../../track/model/along';
import { STUNT_G, STUNT_LOOP_G } from '../shapes/elements';
import { GK175, gk175Op, gk175Tab, LOOP_SCHUIF, teardropPoint } from '../shapes/loop';
import { rolHoek } from '../shapes/roll';
import { aheadOnLap, jumpTo, type LoopRide, type RollRide, tellStadium } from './model';
import { gkStuntRedding } from './net';
import { stuntBeloon } from './rewards';
import { runOf } from './run';

/** A loop takes a car in so far behind its place, a roll so far (m). */
const ENTRY = { loop: 3, roll: 4 };
/** From here on a car is led to the loop's lane (m), so fast (1/s). */
const LED = { from: 55, tempo: 2.6 };
/** Where a ride ends: on the road just behind it (m). */
const OUT = 0.3;
/** Who falls out of a loop comes down this far behind its way out (m), this fast (m/s). */
const DROPPED = { behind: 2, speed: 4 };
/** The least speed in a corkscrew, and on a wall ride, where one is never too slow (m/s). */
const LEAST = { kurk: 6, wand: 12 };
/** A wider lane doesn't fit on a turned road (m). */
const WIDEST = 4;

const point = teardropPoint();

const tooSlow = (): string => gkT('TE LANGZAAM!', 'TOO SLOW!', 'ZU LANGSAM!', '¡DEMASIADO LENTO!');

/** Where the lane of a loop is by then (m to the driver's left). */
export const loopLane = (u: number): number => LOOP_SCHUIF * (Math.min(1, u) - 0.5);

function fallOut(race: RaceState, car: CarState, ride: LoopRide, height: number): void {
  const at = ride.d + gk175Tab(ride.lp).dx + DROPPED.behind;
  car.loop = null;
  car.lucht = height;
  car.vy = 0;
  car.speed = DROPPED.speed;
  car.vliegt = { from: at, gap: 0, since: race.raceTime, v: DROPPED.speed };
  jumpTo(car, at, LOOP_SCHUIF / 2, trackHeading(race.path, at));
  tellStadium(
    race,
    tooSlow(),
    gkT(
      'meer vaart voor de looping',
      'more speed before the loop',
      'mehr Tempo vor dem Looping',
      'más velocidad antes del looping',
    ),
    '#ef4444',
  );
}

/** One step of the player's car through a loop. */
export function stuntLoopStap(race: RaceState, car: CarState, ride: LoopRide, dt: number): void {
  const tab = gk175Tab(ride.lp);
  const q = gk175Op(tab, ride.s / tab.S, point);
  const v2 = ride.v0 ** 2 - 2 * STUNT_LOOP_G * GK175.gE * q.y;
  // What presses the car to the road while it hangs from it.
  const needed = (Math.max(0, -Math.cos(q.phi)) * STUNT_LOOP_G) / Math.max(0.001, q.k);
  if (v2 < needed + 1) {
    fallOut(race, car, ride, q.y);
    return;
  }
  ride.v = Math.sqrt(Math.max(1, v2));
  ride.before = ride.s;
  ride.s += ride.v * dt;
  car.distance = ride.d;
  car.speed = ride.v;
  car.lateral = loopLane(ride.s / tab.S);
  car.heading = trackHeading(race.path, ride.d);
  if (ride.s < tab.S) return;

  car.loop = null;
  car.speed = ride.v0;
  const at = ride.d + tab.dx + OUT;
  jumpTo(car, at, LOOP_SCHUIF / 2, trackHeading(race.path, at));
  stuntBeloon(race, 10, 'looping', 'LOOPING!', '#22d3ee');
  giveSignal('perfect');
}

/** One step of the player's car through a corkscrew or over a wall ride. */
export function stuntRolStap(race: RaceState, car: CarState, ride: RollRide, dt: number): void {
  const { r } = ride;
  const turned = Math.cos(rolHoek(r, ride.s / r.len));
  const v2 = ride.v0 ** 2 - 2 * STUNT_G * r.R * (1 - turned);
  const least = LEAST[r.soort];
  const screw = r.soort === 'kurk';
  if (screw && v2 < Math.max(least ** 2, -turned * STUNT_G * r.R + 1)) {
    car.lucht = r.R * (1 - turned);
    gkStuntRedding(race, car, tooSlow());
    return;
  }
  ride.v = Math.sqrt(Math.max(least ** 2, v2));
  ride.before = ride.s;
  ride.s += ride.v * dt;
  car.speed = ride.v;
  car.lateral = ride.lat;
  car.lucht = 0;
  car.distance = ride.d + Math.min(ride.s, r.len);
  car.heading = trackHeading(race.path, car.distance);
  if (ride.s < r.len) return;

  car.rol = null;
  car.speed = Math.max(least, ride.v0);
  const at = ride.d + r.len + OUT;
  jumpTo(car, at, ride.lat, trackHeading(race.path, at));
  if (screw)
    stuntBeloon(
      race,
      10,
      'kurk',
      gkT('KURKENTREKKER!', 'CORKSCREW!', 'KORKENZIEHER!', '¡SACACORCHOS!'),
      '#f472b6',
    );
  else stuntBeloon(race, 6, 'wand', 'WALLRIDE!', '#a78bfa');
}

/** Takes a car in that has just reached a loop or a roll. */
export function enterRide(race: RaceState, car: CarState, dt: number): boolean {
  if (car.lucht || car.vliegt || car.distance < 0) return false;
  const { loops, rollen } = runOf(race);
  for (const r of rollen) {
    const rest = aheadOnLap(race, car, r.d);
    if (rest > 0 || rest <= -ENTRY.roll) continue;
    car.rol = {
      r,
      d: car.distance + rest,
      v0: Math.max(1, car.speed),
      v: car.speed,
      s: -rest,
      before: -rest,
      lat: clamp(car.lateral, -WIDEST, WIDEST),
    };
    car.drift = false;
    car.driftHoek = 0;
    return true;
  }
  for (const lp of loops) {
    const rest = aheadOnLap(race, car, lp.d);
    if (rest > 0 && rest < LED.from)
      car.lateral += (-LOOP_SCHUIF / 2 - car.lateral) * Math.min(1, LED.tempo * dt);
    if (rest > 0 || rest <= -ENTRY.loop) continue;
    car.loop = { lp, d: car.distance + rest, v0: car.speed, v: car.speed, s: 0, before: 0 };
    car.drift = false;
    car.driftHoek = 0;
    return true;
  }
  return false;
}
