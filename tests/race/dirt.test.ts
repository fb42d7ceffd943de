import { expect, test } from 'vitest';
import { stepDirt } from '../../src/race/driving/dirt';
import type { CarState, RaceState } from '../../src/race/model/types';

/** Seconds of one thing after another; gives how dirty the car is then. */
function drive(...parts: [seconds: number, car: Partial<CarState>][]): number {
  const car = { speed: 20, lateral: 0 } as CarState;
  const race = { cars: [car] } as RaceState;
  for (const [seconds, change] of parts) {
    Object.assign(car, change);
    for (let i = 0; i < seconds * 120; i++) stepDirt(race, 1 / 120);
  }
  return car.dirt ?? 0;
}

test.each([
  ['5.6 s beside the road', drive([5.6, { lateral: -9 }]), 1],
  ['on the road', drive([5.6, { lateral: 7 }]), 0],
  ['standing in the grass', drive([5.6, { lateral: 9, speed: 5 }]), 0],
  ['flying over the grass', drive([5.6, { lateral: 9, lucht: 1 }]), 0],
  ['half a track later', drive([5.6, { lateral: 9 }], [125, { lateral: 0 }]), 0.5],
  ['dirt of a stunt track', drive([2, { surface: 'dirt' }]), 0.44],
  ['water', drive([8, { surface: 'dirt' }], [1, { surface: 'water' }]), 0.5],
])('%s', (_, dirt, expected) => expect(dirt).toBeCloseTo(expected, 1));
