/*
 * Compares the geometry of loops and rolls with places and directions worked out beforehand. The
 * shapes are laid on paths built from ring(), whose first straight runs along x at height 0, so a
 * distance there is simply an x. A loop is asked for by angle, a roll by the metres since its own
 * start.
 */
import { describe, expect, it } from 'vitest';
import type { Vec3 } from '../../src/core/base/math';
import { gk175Tab, loopFrame } from '../../src/stadium/shapes/loop';
import { type RollElement, rolFrame, stuntRollen } from '../../src/stadium/shapes/roll';
import { buildPath } from '../../src/track/model/path';
import { ring } from './tracks';

const straight = buildPath(ring({ straight: 75, bend: 40 }));
const near = (v: readonly number[], w: readonly number[]): void =>
  v.forEach((x, k) => {
    // One decimal means a difference below 0.05, which fits the rounded numbers in the tables.
    expect(x).toBeCloseTo(w[k], 1);
  });

describe('a loop', () => {
  const lp = { d: 60, r: 13 };

  it('is twice its radius high and ends beside and ahead of its entry', () => {
    const { S, dx, y } = gk175Tab(lp);
    expect(S).toBeCloseTo(85.11, 1);
    expect(dx).toBeCloseTo(10.8, 1);
    expect(Math.max(...y)).toBeCloseTo(26, 5);
    // The track runs along x, with the driver's left at -z.
    const first = loopFrame(straight, lp, 0);
    const last = loopFrame(straight, lp, 2 * Math.PI);
    // The entry lies 4 m right of the middle and the exit 4 m left of it, so the two lanes of the
    // loop pass each other 8 m apart.
    near(first.p, [60, 0, 4]);
    near(last.p, [60 + dx, 0, -4]);
    for (const { t, n } of [first, last]) {
      near(t, [1, 0, 0]);
      near(n, [0, 1, 0]);
    }
    near(loopFrame(straight, lp, Math.PI).n, [0, -1, 0]);
  });
});

describe('a roll', () => {
  // Its first bend runs from 40 m to 280 m, so a wall at 80 m stands in a right-hand bend, whose
  // outside is the left: kant 1. On the other ring, 80 m is still straight road and kant stays as
  // given.
  const round = buildPath(ring({ straight: 10, bend: 60 }));

  it.each<[string, Omit<RollElement, 'R'>, number, Vec3, Vec3]>([
    [
      'a corkscrew stands on its head in the middle',
      { soort: 'kurk', d: 100, len: 70, kant: -1 },
      35,
      [135, 12, 0],
      [0, -1, 0],
    ],
    [
      'a corkscrew begins on the plain road',
      { soort: 'kurk', d: 100, len: 70, kant: 1 },
      0,
      [100, 0, 0],
      [0, 1, 0],
    ],
    [
      'a wall ride climbs to its side',
      { soort: 'wand', d: 100, len: 90, kant: 1 },
      45,
      [145, 5.47, -6.83],
      [0, 0.22, 0.98],
    ],
  ])('%s', (_, element, s, p0, n) => {
    const [r] = stuntRollen({ stunt: [element] }, straight);
    // A corkscrew at 100 m asked for s = 35 gives x = 135, the middle of its 70 m, where the
    // normal points straight down.
    const frame = rolFrame(straight, r, s);
    near(frame.p0, p0);
    near(frame.n, n);
  });

  it('takes the outside of a bend, whatever it was told', () => {
    const wall = (kant: number) => ({ stunt: [{ soort: 'wand', d: 80, kant }] }) as const;
    expect(stuntRollen(wall(-1), round)[0].kant).toBe(1);
    expect(stuntRollen(wall(-1), straight)[0].kant).toBe(-1);
    expect(stuntRollen(wall(-1))[0].kant).toBe(-1);
  });
});
