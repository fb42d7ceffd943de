/*
 * Checks the events along a route: speed cameras that pay coins and keep a record, and drift zones
 * that pay for points. raceOn makes a race with its own set of sights, and drive then puts the
 * player at a row of distances, calling wereldStap once for each. What counts is therefore which
 * cameras and borders lie between two distances in turn. Messages, coins and the store are
 * compared afterwards.
 */
import { beforeEach, describe, expect, it } from 'vitest';
import { PLAYERS, player } from '../../dev/players/driver';
import { C } from '../../src/career/career';
import { KMU } from '../../src/career/tuning';
import { zetSpeldeel } from '../../src/core/base/gameparts';
import { keuze } from '../../src/core/base/settings';
import { store } from '../../src/core/base/storage';
import { setUpRules } from '../../src/layers/step';
import { setState } from '../../src/race/model/state';
import type { RaceState } from '../../src/race/model/types';
import { wereldStap, wereldStart } from '../../src/race/rules/route';
import { newRace } from '../../src/race/setup/newrace';
import { STAP, update } from '../../src/race/step';
import { circuitById } from '../../src/track/model/circuits';
import type { RouteSights } from '../../src/track/model/types';
import { fixChance } from '../chance';

fixChance();

setUpRules();

const KEY = 'gt-flits-w-mexico-0';
/**
 * Has to agree with the lap length of w-mexico, because the tests reckon with places just before
 * and after the start line.
 */
const LAP = 3280;

beforeEach(() => {
  C().alles = true;
  store.erase(KEY);
});

function raceOn(wereld: RouteSights, from: number): RaceState {
  const race = newRace({ ...circuitById('w-mexico'), wereld });
  // Set before wereldStart, so that the sights begin with the player at this distance and not on
  // the grid.
  race.cars[0].distance = from;
  wereldStart(race);
  return race;
}

/** Moves the player to each distance in turn; returns the messages that appear. */
function drive(race: RaceState, speed: number, ...way: number[]): string[] {
  const messages: string[] = [];
  for (const d of way) {
    race.cars[0].distance = d;
    // The tests give km/h, while the car keeps its speed in the unit that KMU converts from.
    race.cars[0].speed = speed / KMU;
    // Cleared before each step, so a message that is still showing is not counted twice.
    race.melding = null;
    wereldStap(race, STAP);
    // Takes the first two values of the message, so the order of its properties matters here.
    if (race.melding) messages.push(Object.values<unknown>(race.melding).slice(0, 2).join(' | '));
  }
  return messages;
}

describe('a speed camera', () => {
  // The camera at 444.4 lies between the steps to 444 and 445. A speed of 150 still sets a record
  // but earns neither stars nor coins.
  it.each([
    [287, 15, '📸 287 km/u ★★★ | Nieuw flitsrecord!'],
    [250, 8, '📸 250 km/u ★★ | Nieuw flitsrecord!'],
    [150, 0, '📸 150 km/u | Nieuw flitsrecord!'],
  ])('rewards %i km/h with %i coins', (speed, coins, message) => {
    const race = raceOn({ flitsers: [444.4] }, 440);
    expect(drive(race, speed, 444, 445)).toEqual([message]);
    expect(race._sp.muntLijst.flitser ?? 0).toBe(coins);
    expect(store.read(KEY)).toBe(String(speed));
  });

  it('beside the start line fires once a lap, and not for who rolls back over it', () => {
    for (const d of [0, 1, LAP - 1]) {
      const race = raceOn({ flitsers: [d] }, LAP - 3);
      // Crosses the line, rolls back to LAP - 3 and crosses again, which may give one message
      // only. The last distance stops just short of the camera's place a lap later.
      expect(drive(race, 200, LAP - 2, LAP + 2, LAP - 3, LAP + 3, 2 * LAP - 4)).toHaveLength(1);
    }
  });

  it('takes a garbled record for none, and keeps what the player drove himself', () => {
    store.write(KEY, 'NaN{');
    const race = raceOn({ flitsers: [10] }, 0);
    race.selfDriving = true;
    // The unreadable record does not stand in the way of a new one. It stays in the store all the
    // same, because the computer is driving.
    expect(drive(race, 210, 20)).toEqual(['📸 210 km/u ★ | Nieuw flitsrecord!']);
    expect(store.read(KEY)).toBe('NaN{');
  });
});

it.each(['w-mexico', 'w-boer', 'w-kust'])(
  'a plain GT that is driven well gets three stars at every camera of %s',
  (id) => {
    keuze.type = 'gt';
    const race = newRace(circuitById(id), {
      readInput: player({ ...PLAYERS.expert, boosts: false }),
      finishRace: () => {},
    });
    setState(race);
    wereldStart(race);
    race.introT = 0;
    // The limit of 300 s ends the loop if the car never finishes.
    while (!race.cars[0].finished && race.raceTime < 300) update(STAP);
    const speeds = race.wereld?.flitsers.map(({ rec }) => rec) ?? [];
    expect(speeds).toHaveLength(2);
    expect(Math.min(...speeds)).toBeGreaterThanOrEqual(285);
  },
);

describe('a drift zone', () => {
  // The border lies at 1200 points: one less gives a single star and 5 coins, 1200 itself two
  // stars and 10.
  it.each([
    [300, 0, 'DRIFTZONE 300 | meer driften!'],
    [1199, 5, 'DRIFTZONE 1.199 ★ | +5 🪙'],
    [1200, 10, 'DRIFTZONE 1.200 ★★ | +10 🪙'],
    [2400, 20, 'DRIFTZONE 2.400 ★★★ | +20 🪙'],
  ])('left with %i points gives %i coins', (score, coins, message) => {
    const race = raceOn({ drift: [[100, 200]] }, 90);
    drive(race, 200, 150);
    // Points are set by hand once the player is in the zone. The step to 199 is still inside, 201
    // leaves and pays, and 202 must not pay again.
    if (race.wereld) race.wereld.drift[0].score = score;
    expect(drive(race, 200, 199, 201, 202)).toEqual([message]);
    expect(race._sp.muntLijst.driftzone ?? 0).toBe(coins);
  });

  it('may run on over the start line, and gives nothing to who finishes in it', () => {
    const race = raceOn({ drift: [[LAP - 50, LAP + 50]] }, LAP - 60);
    race.cars[0].drift = true;
    // LAP + 40 is already in the next lap but still inside the zone, so nothing is paid yet.
    expect(drive(race, 200, LAP - 40, LAP + 40)).toEqual([]);
    expect(race.wereld?.drift[0].score).toBeGreaterThan(0);
    // The points are there, but leaving the zone after the finish gives no message.
    race.cars[0].finished = true;
    expect(drive(race, 200, LAP + 60)).toEqual([]);
  });
});

it('a road without sights, or with its parts switched off, has no events', () => {
  const bare = raceOn({}, 0);
  expect(drive(bare, 300, 500, 1500)).toEqual([]);
  zetSpeldeel('flitsers', false);
  zetSpeldeel('driftzones', false);
  const race = raceOn({ flitsers: [10], drift: [[5, 15]] }, 0);
  expect(drive(race, 300, 12, 20)).toEqual([]);
  // The switches hold for the whole program, so they are turned on again.
  zetSpeldeel('flitsers', true);
  zetSpeldeel('driftzones', true);
});
