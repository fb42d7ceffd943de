/**
 * Items change a car's speed and place in its ordinary record; on a stunt track that has to reach the
 * truck's own. Runs around the items' part of a step.
 */
import { clamp } from '../../core/math';
import type { RaceState } from '../../race/model/types';
import { isTruck } from './model';

/** Share of a loss of speed that reaches the truck, and what it keeps in loops and on walls. */
const LOSS = 0.77;
const KEEPS = 0.85;
const STEEP = 0.9;
/** A hit truck spins no longer than this (s). */
const LONGEST_SPIN = 0.8;
const EDGE = 0.9;

const speeds = [0, 0, 0, 0, 0, 0];
const laterals = [0, 0, 0, 0, 0, 0];

export function beforeItems(race: RaceState): void {
  race.cars.forEach((car, i) => {
    speeds[i] = car.speed;
    laterals[i] = car.lateral;
  });
}

export function afterItems(race: RaceState, dt: number): void {
  race.cars.forEach((car, i) => {
    if (!isTruck(car) || car.finished) return;
    const { s3a: a, it } = car;
    if (it && it.spin > 0) {
      it.spin = Math.min(it.spin, LONGEST_SPIN);
      it.spinDuur = Math.min(it.spinDuur, LONGEST_SPIN);
    }
    if (a.opWeg) {
      const lost = car.speed - speeds[i];
      const held = a.frame.el || a.frame.u[1] < STEEP ? KEEPS * a.v : 0;
      if (lost < 0) a.v = Math.max(held, a.v + LOSS * lost);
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
    car.speed = Math.abs(a.opWeg ? a.v : car.speed);
  });
}
