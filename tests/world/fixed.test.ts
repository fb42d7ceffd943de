/*
 * Checks what has a set place along a track: whether enough of it found room, and whether boards,
 * masts and screens keep clear of each other and of the view. It all reads planned worlds, in
 * which nothing is drawn, so the lists under common are the whole evidence. With SHOW set the
 * first test prints a table for more tracks and levels instead of judging the shares.
 */
import { beforeAll, describe, expect, test } from 'vitest';
import { stad2Registreer } from '../../src/city/circuits';
import type { QualityLevel } from '../../src/core/base/settings';
import type { MeshInstance } from '../../src/core/shapes/mesh';
import { CITY_IDS } from '../../src/data/cities';
import { CIRCUITS } from '../../src/track/model/circuits';
import type { Side } from '../../src/world/base/beside';
import { plotsMeet, type TurnedPlot } from '../../src/world/base/plots';
import { beforeScreen } from '../../src/world/base/screens';
import { hidesRoad, innerSide, onVerge } from '../../src/world/dressing/spots';
import { addAllModels, planned } from './fixture';

stad2Registreer();

// The models have to be in before the first world is planned.
beforeAll(addAllModels);

/** SHOW=1 prints how much of what belongs at fixed places stands, for all tracks on each level. */
const all = process.env.SHOW !== undefined;
const LEVELS: readonly QualityLevel[] = all ? ['laag', 'middel', 'hoog'] : ['middel'];
const TRACKS = all
  ? CIRCUITS.filter(({ soort }) => soort !== 'stunt').map(({ id }) => id)
  : ['nurburgring', 'nacht', 'gp-spa', 'w-boer', 'stad-la'];

test.each(TRACKS)('what belongs at fixed places along %s finds its ground', (id) => {
  for (const level of LEVELS) {
    const { fixed } = planned(id, level).common;
    // Each row holds how many were wanted and how many stand: 8 wanted and 4 standing gives 0.5,
    // which just passes.
    const share = ([wanted, standing]: readonly [number, number]) => standing / wanted;
    const rows = Object.entries(fixed);
    if (all) console.log(id, level, rows.map(([name, [a, b]]) => `${name} ${b}/${a}`).join(', '));
    // Guards against a table that is nearly empty, which would have nothing to fail on.
    expect(rows.length).toBeGreaterThan(3);
    // The table shows the hardest places too: the sea view of one, the water beside another.
    if (all) continue;
    expect(rows.filter(([, row]) => share(row) < 0.5).map(([name]) => name)).toEqual([]);
  }
});

/** By track, what there are few of, and how many stand at least. */
const FEW: Readonly<Record<string, Readonly<Record<string, number>>>> = {
  ...Object.fromEntries(CITY_IDS.map((id) => [id, { 'pit building': 1, footbridges: 2 }])),
  kust: { 'wind turbines': 4 },
  'w-kust': { 'wind turbines': 6 },
  ijsland: { 'little church': 1 },
};

describe.each(['laag', 'hoog'] as const)('on "%s"', (level) => {
  test.each(Object.entries(FEW))('%s has what there are few of', (id, least) => {
    const { fixed, models } = planned(id, level).common;
    // A name that isn't in the table at all counts as none standing.
    const missing = Object.keys(least).filter((name) => (fixed[name]?.[1] ?? 0) < least[name]);
    expect(missing).toEqual([]);
    const escapes = models.filter(({ key }) => key === 'ph_modular_fire_escape');
    // An exact number: the same twelve on either level, and none on the other tracks of this list.
    expect(escapes).toHaveLength(id === 'stad-ny' ? 12 : 0);
  });
});

test.each(['nurburgring', 'ijsland'])('no two boards along %s stand through each other', (id) => {
  const plots = planned(id)
    .common.boards.flat()
    .map(({ x, z, rot = 0 }): TurnedPlot => {
      // A board is taken as a strip of 6.5 by 0.2 m. Its length runs at right angles to the way it
      // faces: with rot 0 it faces along z and lies along x.
      return { x, z, way: [Math.cos(rot), -Math.sin(rot)], half: [3.25, 0.1] };
    });
  expect(plots.length).toBeGreaterThan(10);
  // Compares each pair once and never a board with itself.
  expect(plots.filter((a, k) => plots.some((b, j) => j < k && plotsMeet(a, b)))).toEqual([]);
});

test.each(['gp-monza', 'berg'])('no mast and no large board along %s hides a screen', (id) => {
  const { models, screens, billboards } = planned(id).common;
  const masts = models.filter(({ key }) => key === 'k_lightPostLarge');
  expect(Math.min(masts.length, screens.length, billboards.length)).toBeGreaterThan(8);
  // The list of billboards is left empty here, so a board is held against the screens only and not
  // against itself or its neighbours.
  const hides = (high: number) => (at: MeshInstance) =>
    beforeScreen({ common: { screens, billboards: [] } }, at, high);
  // Masts are taken to be 13 m high and boards 5 m.
  expect([...masts.filter(hides(13)), ...billboards.filter(hides(5))]).toEqual([]);
});

test('a board inside a bend hides the road ahead, one outside it or beside a straight does not', () => {
  const w = planned('nurburgring');
  const turns = w.path.samples.map(({ turn }) => Math.abs(turn));
  // The sharpest bend of the lap, to either side.
  const bend = turns.indexOf(Math.max(...turns));
  // Wants 60 samples in a row that hardly turn. Starting past 30 keeps the slice from beginning
  // below 0, where it would count from the end of the lap.
  const straight = turns.findIndex(
    (_, i) => i > 30 && turns.slice(i - 30, i + 30).every((turn) => turn < 0.01),
  );
  const inside = innerSide(w.path.samples[bend].turn);
  const hides = (i: number, side: Side) => hidesRoad(w, onVerge(w, i, side, 15), 5);
  expect([hides(bend, inside), hides(bend, -inside as Side), hides(straight, 1)]).toEqual([
    true,
    false,
    false,
  ]);
});
