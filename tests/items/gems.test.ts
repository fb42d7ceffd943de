/*
 * Tests the gems from their places on the road to their payment after the race. Places are worked
 * out from the path and the coins, a race lays them in its own list, each step takes those the
 * player is at, and `payGems` writes rows of what was earned into the reward. The career is wiped
 * before each test, because payment also depends on what was earned before.
 */
import { beforeEach, expect, it } from 'vitest';
import { payGems } from '../../src/career/afterrace';
import { eraseCareer } from '../../src/career/career';
import type { FinishedRace, Reward } from '../../src/career/reward';
import { credits } from '../../src/career/wallet';
import { keuze } from '../../src/core/base/settings';
import { gemPlaces, gkEdelBouw, stepGems } from '../../src/items/gems';
import { bouwBaanItems } from '../../src/items/roaditems';
import { setUpRules } from '../../src/layers/step';
import { newRace } from '../../src/race/setup/newrace';
import { circuitById } from '../../src/track/model/circuits';
import { buildPath } from '../../src/track/model/path';

setUpRules();

beforeEach(() => {
  eraseCareer();
  credits.demo = true;
  Object.assign(keuze, { type: 'gt', modus: 'oefen' });
});

it('lie on both sides of the road, clear of coins, the big one far from the others', () => {
  const path = buildPath(circuitById('kust'));
  const L = path.totalLength;
  const [left, right, big] = gemPlaces(path, []);
  // Compared to two decimals, so each place may be off by less than 0.005 of the lap.
  expect([left.d / L, right.d / L]).toEqual([expect.closeTo(0.36), expect.closeTo(0.71)]);
  expect([left.lat, right.lat]).toEqual([expect.closeTo(4.2), expect.closeTo(-4.2)]);
  for (const { d } of [left, right]) expect(Math.abs(big.d - d)).toBeGreaterThan(140);
  // Two steps of 9 m would still be within 18 m of this coin.
  const [moved] = gemPlaces(path, [left.d + 1]);
  // After 18 m the gem would be 18 - 1 = 17 m past the coin, which is too near; after 27 m it is
  // 26 m past and may stay.
  expect(moved.d - left.d).toBeCloseTo(27);
});

it.each([
  [1, 5],
  [2, 3],
  [3, 1],
  [4, undefined],
])('place %i pays %s of them', (pos, gems) => {
  const reward = {} as Reward;
  const race = newRace(circuitById('kust'));
  payGems(reward, { race, pos, vrij: true } as FinishedRace);
  // For place 4 it makes no difference whether there is no list or an empty one: both give
  // undefined.
  expect(reward.edel?.regels[0]?.n).toBe(gems);
});

it('are taken once in a race, and paid with the podium', () => {
  const race = newRace(circuitById('kust'));
  bouwBaanItems(race);
  gkEdelBouw(race);
  const [player] = race.cars;
  // The second lap passes the same places again and must add nothing.
  for (let lap = 0; lap < 2; lap++) {
    for (const { d, lat } of race._edel?.lijst ?? []) {
      player.distance = d + lap * race.path.totalLength;
      player.lateral = lat;
      stepGems(race);
    }
  }
  const reward = {} as Reward;
  payGems(reward, {
    race,
    pos: 1,
    vrij: true,
    firstPodium: true,
    medalBefore: 0,
  } as FinishedRace);
  // Three rows: the first for winning, as in the test above, and the others for the gems taken and
  // the first podium. A gem counted again on the second lap would raise its row.
  expect(reward.edel?.regels.map(({ n }) => n)).toEqual([5, 5, 5]);
});
