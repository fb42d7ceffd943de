/** Ramps, and the flight from them to the road behind the gap. */

import { clamp } from '../../core/base/math';
import { gkT } from '../../core/base/text';
import { shakeCamera } from '../../race/model/feedback';
import { giveSignal } from '../../race/model/signals';
import type { CarState, RaceState } from '../../race/model/types';
import { wrapDistance } from '../../track/model/along';
import { RAMP_ANGLE, STUNT_AANLOOP, STUNT_G, STUNT_LIP, type StuntGap } from '../shapes/elements';
import { type Flight, tellStadium } from './model';
import { gkStuntRedding } from './net';
import { stuntBeloon } from './rewards';
import { runOf } from './run';

/** Nobody comes to a stand on a ramp, where he can't give gas (m/s). */
const LEAST = 8;
/** A landing nearer to the middle of the road than this is perfect (m). */
const PERFECT = 2.2;
/** Lower than this before the far side is too short (m). */
const TOO_LOW = -1.2;
/** What a jump clears besides its gap (m); the help makes a car no faster than this (m/s). */
const SPARE = 3.5;
const FASTEST = 140;
/** How fast a car settles on the road (m/s). */
const SETTLE = 8;

const UP = Math.sin(RAMP_ANGLE);

/** How far a jump at a speed reaches, from the lip down to the road (m). */
function gkSchansBereik(v: number): number {
  const vy = v * UP;
  return (v * (vy + Math.sqrt(vy * vy + 2 * STUNT_G * STUNT_LIP))) / STUNT_G;
}

/** Height and pitch on the way up a ramp; `into` is the distance from its lip, below 0. */
function rideUp(car: CarState, into: number): void {
  car.lucht = STUNT_LIP * (1 + into / STUNT_AANLOOP);
  car.luchtPitch = RAMP_ANGLE;
}

/** A jump that would fall short gets the speed that it needs. */
function gkSchansHulp(race: RaceState, car: CarState, flight: Flight): void {
  const needed = flight.gap + SPARE;
  let v = Math.max(1, flight.v);
  while (gkSchansBereik(v) < needed && v < FASTEST) v += 0.5;
  if (v - flight.v <= 0.25) return;
  flight.v = car.speed = v;
  car.vy = v * UP;
  race.boost.actief = Math.max(race.boost.actief, 0.6);
  tellStadium(
    race,
    gkT('SCHANS-BOOST!', 'RAMP BOOST!', 'SCHANZEN-BOOST!', '¡IMPULSO DE RAMPA!'),
    gkT(
      'meer vaart = verder vliegen',
      'more speed = longer jump',
      'mehr Tempo = weiter fliegen',
      'más velocidad = salto más largo',
    ),
    '#38bdf8',
  );
}

function takeOff(race: RaceState, car: CarState, { a, b }: StuntGap, into: number): void {
  const flight: Flight = { from: a, gap: b - a, since: race.raceTime, v: car.speed };
  car.vliegt = flight;
  car.vy = car.speed * UP;
  car.lucht = STUNT_LIP;
  car.drift = false;
  giveSignal('perfect');
  gkSchansHulp(race, car, { ...flight, gap: b - a - into });
  flight.v = car.speed;
}

/** Off the road itself, as from a spring. */
export function bounce(race: RaceState, car: CarState, vy: number): void {
  car.vliegt = { from: car.distance, gap: 0, since: race.raceTime, v: car.speed };
  car.vy = vy;
  car.lucht = 0.2;
}

function land(race: RaceState, car: CarState, flight: Flight): void {
  const hard = -(car.vy ?? 0);
  car.vliegt = null;
  car.lucht = car.luchtPitch = car.vy = 0;
  shakeCamera(race, Math.min(0.6, 0.15 + hard / 30));
  if (flight.gap === 0) {
    stuntBeloon(race, 4, 'sprong', 'BOING!', '#84cc16', { bang: null });
    return;
  }
  const air = Math.max(0, race.raceTime - flight.since);
  const perfect = Math.abs(car.lateral) < PERFECT;
  stuntBeloon(
    race,
    10 + Math.round(5 * air),
    'sprong',
    perfect
      ? gkT('PERFECTE LANDING!', 'PERFECT LANDING!', 'PERFEKTE LANDUNG!', '¡ATERRIZAJE PERFECTO!')
      : gkT('MOOIE SPRONG!', 'NICE JUMP!', 'SCHÖNER SPRUNG!', '¡BUEN SALTO!'),
    '#22c55e',
    { extra: perfect ? 5 : 0, bang: perfect ? '#22c55e' : '#facc15' },
  );
}

function fly(race: RaceState, car: CarState, flight: Flight, dt: number): void {
  car.vy = (car.vy ?? 0) - STUNT_G * dt;
  car.lucht = (car.lucht ?? 0) + car.vy * dt;
  car.speed = flight.v;
  car.luchtPitch = 0.8 * Math.atan2(car.vy, Math.max(5, car.speed));
  const over = wrapDistance(car.distance - flight.from, race.path.totalLength) < flight.gap;
  if (!over && car.lucht <= 0) land(race, car, flight);
  else if (over && car.lucht < TOO_LOW)
    gkStuntRedding(race, car, gkT('TE KORT!', 'TOO SHORT!', 'ZU KURZ!', '¡CORTO!'));
}

/** One step of the player's car up a ramp, through the air and down again. */
export function jumpStap(race: RaceState, car: CarState, dt: number): void {
  if (car.vliegt) {
    fly(race, car, car.vliegt, dt);
    return;
  }
  const lap = race.path.totalLength;
  for (const gap of runOf(race).gaten) {
    const into = wrapDistance(car.distance - gap.a, lap);
    if (into <= -STUNT_AANLOOP || into >= gap.b - gap.a) continue;
    car.speed = Math.max(LEAST, car.speed);
    if (into < 0) rideUp(car, into);
    else takeOff(race, car, gap, into);
    return;
  }
  if (!car.lucht) return;
  car.lucht = clamp(car.lucht - SETTLE * dt, 0, 100);
  if (car.lucht === 0) car.luchtPitch = 0;
}
