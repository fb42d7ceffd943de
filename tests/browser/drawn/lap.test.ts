/*
 * Has driveLap run in a page of the game and holds the counts it returns against fixed limits and
 * the budget.
 */
import { expect, it } from 'vitest';
import { BUDGET } from '../../../dev/costs/framecost.mjs';
import { drawNothing } from '../../../dev/costs/framescript.mjs';
import type { LapOfPictures } from '../lap';
import { inGamePage } from '../sources';

it('draws nearly every picture of a lap on "laag" without the renderer, and within its budget', async () => {
  const { pictures, slow, calls, triangles } = await inGamePage<LapOfPictures>(
    'lap.ts',
    'driveLap',
    drawNothing,
  );
  expect(pictures).toBeGreaterThan(600);
  // Of 1000 pictures 29 may be slow, 30 are too many; a failure prints the counts by key.
  const often = Object.values(slow).reduce((sum, n) => sum + n, 0);
  expect(often, JSON.stringify(slow)).toBeLessThan(0.03 * pictures);
  expect(calls).toBeLessThanOrEqual(BUDGET.laag.calls);
  expect(triangles).toBeLessThanOrEqual(BUDGET.laag.triangles);
});
