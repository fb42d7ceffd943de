/*
 * Checks the ground plans of the cities: the lap, the houses along it, and the canals, signs and
 * gates. Most tests go from a circuit's path to a landscape, from there to a Site, and have the
 * planners fill that Site; the plans are then compared as plain rectangles and points, with no
 * meshes. Registration and the house models have to come first, because the plans are made from
 * both. Each city's site and houses are built once and shared by its tests, which only read them.
 */
import { readFileSync } from 'node:fs';
import { beforeAll, describe, expect, it } from 'vitest';
import { STAD2_STEDEN, stad2Def } from '../../src/city/base/cities';
import { stad2Punten } from '../../src/city/base/route';
import { BUILD_LINE, makeSite, type Rect, type Site } from '../../src/city/base/site';
import { stad2Registreer } from '../../src/city/circuits';
import { finish, planBlocks } from '../../src/city/houses/blocks';
import type { House } from '../../src/city/houses/house';
import { planSigns } from '../../src/city/houses/signs';
import { planGates, planStreets, rectOf } from '../../src/city/streets/streets';
import { planCanals } from '../../src/city/water/canals';
import { maakLandschap } from '../../src/track/land/landscape';
import { CIRCUITS, circuitById } from '../../src/track/model/circuits';
import { buildPath } from '../../src/track/model/path';
import { themeFor } from '../../src/track/model/themes';
import { addModels } from '../../src/world/models/library';

beforeAll(() => {
  stad2Registreer();
  // With its made houses; tests/world/built/ builds the cities without.
  addModels(JSON.parse(readFileSync('public/models/town.json', 'utf8')));
});

/** The ground plan of a city as a race makes it, without what stands beside the track. */
function siteOf(id: string): Site {
  const city = stad2Def(id)!;
  const L = maakLandschap(buildPath(circuitById(id)), 'stad');
  return makeSite(city, L, themeFor(circuitById(id).theme), () => 0);
}

const overlap = (a: Rect, b: Rect, slack: number): boolean =>
  a[0] < b[2] - slack && b[0] < a[2] - slack && a[1] < b[3] - slack && b[1] < a[3] - slack;

describe('the laps', () => {
  it.each([
    ['stad-ny', 929, 249.05],
    ['stad-tokio', 967, 267.83],
    ['stad-amsterdam', 783, 193.1],
    ['stad-la', 877, 256.31],
    ['stad-dubai', 757, 290.25],
    ['stad-rio', 654, 185.55],
  ])('%s has %i points and starts %f m along its first street', (id, count, x) => {
    const city = STAD2_STEDEN.find((c) => c.id === id)!;
    const points = stad2Punten(city);
    expect(points).toHaveLength(count);
    // Points lie 4 m apart and are counted from the city's origin, so a lap begins at zero
    // wherever its first street lies.
    expect(points.slice(0, 2)).toEqual([
      [0, 0, 0],
      [4, 0, 0],
    ]);
    expect(city.oorsprong![0]).toBeCloseTo(x, 1);
  });

  it('cuts a corner short where a leg has no room for it', () => {
    const route = [
      [0, 0],
      [4, 0],
      [4, 1],
      [0, 1],
    ] as const;
    // The leg from [4, 0] to [4, 1] is a quarter as long as the legs beside it, yet has the same
    // radius asked for at both ends.
    const points = stad2Punten({ B: 30, route, r: [40, 40, 40, 40] });
    // Both arcs of the short leg leave a straight between them.
    const leg = points.filter(
      ([, , z], k) => Math.abs(z - points[(k + 1) % points.length][2]) > 3.9,
    );
    expect(leg.length).toBeGreaterThan(0);
  });
});

it('puts the cities behind all other circuits, once', () => {
  // The second registration in this file: it must neither add the cities again nor change their
  // order.
  stad2Registreer();
  expect(CIRCUITS.slice(-6).map((c) => c.id)).toEqual(STAD2_STEDEN.map((c) => c.id));
  expect(CIRCUITS.filter((c) => c.soort === 'stad')).toHaveLength(6);
});

describe.each(STAD2_STEDEN.map((c) => c.id))('the streets of %s', (id) => {
  let site: Site;
  let houses: House[];
  const built = (s: Site) => finish(planBlocks(s));
  beforeAll(() => {
    site = siteOf(id);
    houses = built(site).houses;
  });

  it('keep every house clear of the track, of the others and of the streets', () => {
    const streets = planStreets(site);
    // Streets are given a half width of 7, while canals bring their own; both end up in one list
    // of ground where no house may stand.
    const taken: Rect[] = streets.streets.map((s) => rectOf(s, 7));
    if (site.stijl === 'ams') taken.push(...planCanals(site).water.map((s) => rectOf(s, s.half)));
    for (const [nr, { at }] of houses.entries()) {
      // The four corners of the house stand in for its whole outline.
      for (const x of [at[0], at[2]])
        for (const z of [at[1], at[3]]) expect(site.road(x, z)).toBeGreaterThan(BUILD_LINE);
      // Each house is compared with the 59 that follow it in the list, which saves comparing all
      // pairs. It counts on neighbours being planned close after each other.
      const near = houses.slice(nr + 1, nr + 60).find((h) => overlap(h.at, at, 0.05));
      expect(near?.at).toBeUndefined();
      expect(taken.find((street) => overlap(street, at, 0.05))).toBeUndefined();
    }
  });

  it('have fronts near the track on both sides nearly everywhere', () => {
    const { samples } = buildPath(circuitById(id));
    const fronts = houses.flatMap((h) => h.fronts);
    let sides = 0;
    for (const { x, z, right } of samples) {
      for (const side of [1, -1]) {
        // A point 22 m to the side of the road's middle. A front 10 m wide covers it from up to 10
        // / 2 + 8 = 13 m away.
        const [px, pz] = [x + right[0] * side * 22, z + right[2] * side * 22];
        if (fronts.some((f) => Math.hypot(f.x - px, f.z - pz) < f.wide / 2 + 8)) sides++;
      }
    }
    // Side streets, the beach of Rio and the water of Amsterdam stay open.
    const least = { ams: 0.3, rio: 0.6, dubai: 0.5 }[site.stijl as string] ?? 0.7;
    // The share of covered road sides: 200 samples have 400 sides, of which Rio needs more than
    // 240.
    expect(sides / samples.length / 2).toBeGreaterThan(least);
  });

  it('are the same on every visit', () => {
    // Planned again from nothing, the houses must match to the last value, so chance or state left
    // over from the first plan would show here.
    expect(built(siteOf(id)).houses).toEqual(houses);
  });
});

it('bridges every canal of Amsterdam once where a street crosses it', () => {
  const { bridges } = planCanals(siteOf('stad-amsterdam'));
  const spots = bridges.map((b) => [b.ax, b.line, b.street].join());
  // Without this, an empty list of bridges would pass the check for doubles.
  expect(spots.length).toBeGreaterThan(20);
  expect(new Set(spots).size).toBe(spots.length);
});

it('hangs the advertising of Tokyo where the player sees it, and sets up to six gates', () => {
  const site = siteOf('stad-tokio');
  const { houses } = finish(planBlocks(site));
  const { neon, screens } = planSigns(site, houses);
  expect(neon.length).toBeGreaterThan(300);
  expect(screens.length).toBeGreaterThan(50);
  // Every screen has to stand within 150 m of the road.
  for (const { x, z } of screens) expect(site.road(x, z)).toBeLessThan(150);
  const gates = planGates(site, planStreets(site));
  expect(gates.length).toBeGreaterThan(2);
  expect(gates.length).toBeLessThanOrEqual(6);
});
