/*
 * Lets the player's car pass the coins, pads and boxes on the road, one step at a time, and reads
 * what each gives. A race is stripped to that one car and to the items lying on the road, so
 * speed, boost and coins can only come from the item passed. Other tests look at the layout itself
 * and at races that get no items.
 */
import { beforeEach, expect, it } from 'vitest';
import { layItems } from '../../dev/players/races';
import { C } from '../../src/career/career';
import { keuze } from '../../src/core/base/settings';
import { roadLayout } from '../../src/items/roaditems';
import { setState } from '../../src/race/model/state';
import type { RaceState, TrackItem } from '../../src/race/model/types';
import { newRace, type RaceLinks } from '../../src/race/setup/newrace';
import { STAP, update } from '../../src/race/step';
import { circuitById, ROAD_HALF } from '../../src/track/model/circuits';
import { fixChance } from '../chance';

fixChance();

beforeEach(() => {
  C().alles = true;
  Object.assign(keuze, { type: 'gt', modus: 'oefen' });
});

function begin(how: RaceLinks = {}): RaceState {
  const race = newRace(circuitById('kust'), how);
  layItems(race);
  // Takes away the other set of items, so that passing a place on the road can't set off one of
  // those; `_items` stays.
  race.items = null;
  race.cars.length = 1;
  race.introT = race.countdown = 0;
  setState(race);
  return race;
}

const first = (race: RaceState, kind: TrackItem['soort']): TrackItem => {
  const item = race._items?.find(({ soort }) => soort === kind);
  if (!item) throw new Error(`no ${kind}`);
  return item;
};

/** The player comes by in a lap, and stands still there. */
function passBy(race: RaceState, { d, lat }: TrackItem, lap = 0): void {
  const distance = d + lap * race.path.totalLength;
  // Distance and lap number are set together, as the lap decides whether a coin may be given
  // again.
  Object.assign(race.cars[0], { distance, lateral: lat, speed: 0, ronde: lap + 1 });
  update(STAP);
}

it('lies the same way on every visit, on the road', () => {
  const { path } = begin();
  const lies = roadLayout(path);
  expect(roadLayout(path)).toEqual(lies);
  // Keeps the middle of each item at least 1.6 m inside the edge of the road.
  expect(lies.every(({ lat }) => Math.abs(lat) <= ROAD_HALF - 1.6)).toBe(true);
  expect(lies.filter(({ soort }) => soort === 'box')).toHaveLength(3);
});

it('gives a coin once a lap, and a pad speed and five coins', () => {
  const race = begin();
  const coin = first(race, 'munt');
  passBy(race, coin);
  // The same coin in the same lap gives nothing more; one lap on, it counts again.
  passBy(race, coin);
  expect(race._sp).toMatchObject({ mMunt: 1, munten: 1 });
  passBy(race, coin, 1);
  expect(race._sp.mMunt).toBe(2);

  passBy(race, first(race, 'pad'));
  // From standing still, one step on the pad brings the speed to within half of 5.
  expect(race.cars[0].speed).toBeCloseTo(5, 0);
  expect(race.boost.actief).toBeGreaterThan(1.5);
  // The two coins and the five of the pad are kept apart by where they came from.
  expect(race._sp.muntLijst).toEqual({ munten: 2, pads: 5 });
});

it('works for the computer in the player’s car, but pays it nothing', () => {
  // The same car and items, but now the computer drives: the boost must work while both counts
  // stay at 0.
  const race = begin({ selfDriving: true });
  passBy(race, first(race, 'pad'));
  passBy(race, first(race, 'munt'));
  expect(race.boost.actief).toBeGreaterThan(1.5);
  expect(race._sp).toMatchObject({ mMunt: 0, munten: 0 });
});

it('leaves official races alone', () => {
  const race = newRace(circuitById('kust'));
  // Set before the items are laid, since that is when the race is found to want none.
  race.geesten = true;
  layItems(race);
  expect(race._items).toBeNull();
});
