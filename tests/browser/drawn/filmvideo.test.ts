/*
 * Has playShortPair run in an empty page and checks the timings, the order of visibility and the
 * leftovers that it reports.
 */
import { expect, it } from 'vitest';
import type { playShortPair } from '../filmpair';
import { inEmptyPage } from '../sources';

it('keeps a recorded picture to the clock of the film, and gives way when it breaks off', async () => {
  type Told = Awaited<ReturnType<typeof playShortPair>>;
  const told = await inEmptyPage<Told>('filmpair.ts', 'playShortPair');
  expect(told).toMatchObject({ placed: true, close: 1, shown: ['hidden', 'visible'], left: 0 });
  // Two digits allow less than 0.005 either way.
  expect(told.behind).toBeCloseTo(1.08, 2);
  expect(told.jumped).toBeGreaterThan(0.55);
});
