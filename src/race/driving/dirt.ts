/** The player's car gets dirty off the road, and clean in water. */
import { flies, surfaceUnder } from '../model/ground';
import type { RaceState } from '../model/types';

/** How fast it gets dirty (1/s): beside a circuit, and by what lies under it on a track that tells. */
const BESIDE_ROAD = 0.18;
const ON_GROUND: Readonly<Record<string, number>> = { dirt: 0.22, gras: 0.08 };
const WASHED = 0.5;
const FADES = 0.004;
/** Slower than this no mud flies up (m/s). */
const SLOWEST = 6;

export function stepDirt({ cars: [car] }: RaceState, dt: number): void {
  const under = flies(car) ? null : surfaceUnder(car);
  let rate = -FADES;
  if (under === 'water') rate = -WASHED;
  else if (under && car.speed > SLOWEST) {
    rate = car.surface === undefined ? BESIDE_ROAD : (ON_GROUND[under] ?? -FADES);
  }
  car.dirt = Math.min(1, Math.max(0, (car.dirt ?? 0) + rate * dt));
}
