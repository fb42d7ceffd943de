/**
 * Items change a car's speed and place in its ordinary record; on a stunt track that has to reach the
 * truck's own. Runs around the items' part of a step.
 */
import { clamp } from '../../core/base/math';
import { gk219K } from '../../race/model/handling';
import type { RaceState } from '../../race/model/types';
import type { StuntCarState } from '../car';
import type { StuntTrack } from '../types';
import { isTruck, trackOf } from './model';

/** Share of a loss of speed that reaches the truck. */
const LOSS = 0.77;
/**
 * In loops, on walls and this far before a ramp's lip (m) only a hit costs speed, and leaves this
 * share: a slow truck falls.
 */
const KEEPS = 0.85;
const STEEP = 0.9;
const RUN_UP = 80;
/** A hit truck spins no longer than this (s), and hops no higher (a factor of 1.6 m). */
const LONGEST_SPIN = 0.8;
const HIGHEST_HOP = 1.2;
const EDGE = 0.9;

const speeds = [0, 0, 0, 0, 0, 0];
const laterals = [0, 0, 0, 0, 0, 0];
const immune = [0, 0, 0, 0, 0, 0];

function needsSpeed({ extra }: StuntTrack, { s, frame }: StuntCarState): boolean {
  if (frame.el || frame.u[1] < STEEP) return true;
  for (const { soort, s1 } of extra.elementen)
    if (soort === 'schans' && s <= s1 && s1 - s < RUN_UP) return true;
  return false;
}

export function beforeItems(race: RaceState): void {
  race.cars.forEach((car, i) => {
    speeds[i] = car.speed;
    laterals[i] = car.lateral;
    immune[i] = car.it?.immuunT ?? 0;
  });
}

export function afterItems(race: RaceState, dt: number): void {
  const track = trackOf(race);
  const pace = gk219K();
  race.cars.forEach((car, i) => {
    if (!isTruck(car) || car.finished) return;
    const { s3a: a, it } = car;
    if (it && it.spin > 0) {
      it.spin = Math.min(it.spin, LONGEST_SPIN);
      it.spinDuur = Math.min(it.spinDuur, LONGEST_SPIN);
      it.hop = Math.min(it.hop, HIGHEST_HOP);
    }
    if (a.opWeg) {
      const lost = car.speed - speeds[i];
      const wasHit = !!it && it.immuunT > immune[i];
      if (lost < 0 && !needsSpeed(track, a)) a.v = Math.max(0, a.v + LOSS * lost);
      else if (wasHit) a.v = Math.max(KEEPS * a.v, a.v + LOSS * Math.min(0, lost));
      let aside = car.lateral - laterals[i];
      if (car.latKick) {
        aside += car.latKick * dt;
        car.latKick *= 0.04 ** dt;
        if (Math.abs(car.latKick) < 0.05) car.latKick = 0;
      }
      const half = (a.frame.b || 8) / 2 - EDGE;
      if (aside) a.x = clamp(a.x + aside, -half, half);
    }
    car.lateral = a.x;
    // In the air it is what the truck's own step told.
    if (a.opWeg) car.speed = Math.abs(a.v) * pace;
  });
}
