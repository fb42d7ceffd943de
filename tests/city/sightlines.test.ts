/*
 * Tests with three made-up houses what can be seen from one point beside a long row.
 */
import { expect, it } from 'vitest';
import { areaOf, isSeen, lookAround } from '../../src/city/base/sightlines';
import type { House } from '../../src/city/houses/house';

const house = (x0: number, z0: number, x1: number, z1: number, high: number): House => ({
  at: [x0, z0, x1, z1],
  y: 0,
  high,
  kind: 'steen',
  tint: [1, 1, 1],
  shop: false,
  shape: 'block',
  fronts: [],
  road: 0,
  nr: 0,
});

it('sees towers over the houses along the road, and nothing that is lower behind them', () => {
  const row = house(40, -400, 64, 400, 20);
  const behind = house(80, -20, 100, 20, 18);
  const tower = house(80, 40, 100, 70, 90);
  const sights = lookAround([row, behind, tower], [{ x: 0, y: 0, z: 0 }]);
  const { houses } = sights;
  expect([row, behind, tower].map((h) => houses.has(h))).toEqual([true, false, true]);

  const seenAt = (x: number, high: number) => isSeen(sights, 0, areaOf(sights, x, 0), high);
  // From eye level at the ground, the line over the row's near edge (20 high at x = 40) has risen
  // to 47.5 at x = 95. So 10 is hidden there and 60 is not, while x = 35 lies before the row.
  expect([seenAt(35, 1), seenAt(95, 10), seenAt(95, 60)]).toEqual([true, false, true]);
});
