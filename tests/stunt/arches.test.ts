/*
 * Builds small stunt tracks and checks where planArches puts arches and greetings before the
 * loops.
 */
import { expect, it } from 'vitest';
import { bouw } from '../../src/stunt/builder';
import { planArches } from '../../src/stunt/show/arches';
import type { StuntBlock } from '../../src/stunt/types';

const plan = (...baan: StuntBlock[]) => planArches(bouw({ naam: 'x', startH: 20, baan }));
const loop: StuntBlock = { t: 'looping', r: 14 };
const road = (l: number): StuntBlock => ({ t: 'recht', l });

it('gives a stunt its arch on plain road before it, unless another stands close by', () => {
  const far = plan(road(100), loop, road(200), loop);
  expect(far.arches.map(({ kind }) => kind)).toEqual(['looping', 'looping']);
  const [first] = far.arches;
  // The greeting lies 24 m further along the track than the arch.
  expect(far.greetings[0].s - first.q.s).toBeCloseTo(24);
  // With 20 m between the loops instead of 200, the second one gets no greeting of its own.
  expect(plan(road(100), loop, road(20), loop).greetings).toHaveLength(1);
});

it('greets a stunt also where no road carries an arch', () => {
  const { arches, greetings } = plan({ t: 'rand', aan: false }, road(100), loop);
  expect([arches.length, greetings.length]).toEqual([0, 1]);
});
