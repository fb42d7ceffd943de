/*
 * Drives whole stunt races without a picture, step by step, and checks what comes of them. A test
 * gets its race from `start`, which also makes it the current state, so that `update(STAP)` knows
 * which race to move; trucks are then set down with `put` where a case needs them. Random numbers
 * are seeded anew before each test, and the two settings besturing and stijl are put back after
 * it. Tests that touch other shared choices, such as the handling or the 'items' part, set those
 * again themselves.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { beginner, stuntPlayer } from '../../dev/players/stuntdriver';
import { zetSpeldeel } from '../../src/core/base/gameparts';
import { rng } from '../../src/core/base/noise';
import { keuze } from '../../src/core/base/settings';
import { itemStart } from '../../src/items/boxes';
import { gkRoodBouw } from '../../src/items/devil/stones';
import { itRaak } from '../../src/items/hits';
import { setUpRules } from '../../src/layers/step';
import { BOOST_LAAD } from '../../src/race/driving/boost';
import { gk219Kies } from '../../src/race/model/handling';
import { setState } from '../../src/race/model/state';
import type { ItemId, RaceState } from '../../src/race/model/types';
import { spelerPositie } from '../../src/race/rules/events';
import { setKinds } from '../../src/race/setup/kinds';
import { newRace, type RaceLinks } from '../../src/race/setup/newrace';
import { STAP, update } from '../../src/race/step';
import { stuntCircuits } from '../../src/stunt/circuits';
import { s3Terug } from '../../src/stunt/race/carstep';
import { afterItems, beforeItems } from '../../src/stunt/race/itemtransfer';
import { STUNT_RACE } from '../../src/stunt/race/kind';
import { isTruck, MOMENTS, type Truck } from '../../src/stunt/race/model';

/**
 * Takes the place of the camera and the world of the race kind, so a test that reaches either of
 * them fails at once.
 */
const unseen = (): never => {
  throw new Error('nothing is drawn here');
};

/**
 * Zeroes the intro and the countdown, so that a test need not wait for them. Links given by a test
 * win over the empty finishRace, and `nr` is the index of the circuit.
 */
function start(links: RaceLinks = {}, nr = 0): { race: RaceState; trucks: Truck[] } {
  const race = newRace(stuntCircuits()[nr], { finishRace: () => {}, ...links });
  setState(race);
  race.introT = 0;
  race.countdown = 0;
  return { race, trucks: race.cars.filter(isTruck) };
}

/** Puts a truck somewhere on the road. */
function put({ s3a: a }: Truck, s: number, x: number, v: number): void {
  // The sideways speed is cleared as well, or an earlier movement would push the truck off the
  // place given. Fields not named here keep their values.
  Object.assign(a, { s, x, v, vx: 0 });
}

beforeEach(() => {
  // A new generator for each test: the numbers a test draws don't depend on which tests ran before
  // it.
  vi.spyOn(Math, 'random').mockImplementation(rng(7));
  setUpRules();
  setKinds([{ ...STUNT_RACE, camera: unseen, world: unseen }]);
});

/**
 * Read once at loading, before a test changes them; these are the values that afterEach writes
 * back.
 */
const { besturing, stijl } = keuze;
afterEach(() => {
  vi.restoreAllMocks();
  Object.assign(keuze, { besturing, stijl });
});

describe('a stunt race', () => {
  it('is a fight to the finish for a clean run, with every checkpoint told', () => {
    const heard: string[] = [];
    // Notes the kind of each moment told. The list is emptied right after the loop, before the
    // first expectation, so that a failed check doesn't leave this listener behind.
    MOMENTS.set([{ name: 'test', run: ({ kind }) => heard.push(kind) }]);
    const { race, trucks } = start({ readInput: stuntPlayer() });
    const [player, ...rivals] = race.cars;
    let [near, words, steps] = [0, 0, 0];
    // Goes on after the player is in, because the finish times of the rivals are compared below;
    // 400 s is the limit if a car never arrives.
    while (race.raceTime < 400 && !race.cars.every((c) => c.finished)) {
      update(STAP);
      // Steps in a countdown or after the player's finish don't count, so `near` and `words`
      // become shares of the player's own driving.
      if (player.finished || race.countdown > 0) continue;
      steps++;
      if (rivals.some((c) => Math.abs(c.distance - player.distance) < 60)) near++;
      if (race.melding && race.melding.t > 0) words++;
    }
    MOMENTS.set([]);
    const [mine, ...others] = race.cars.map((c) => c.finishTime);
    expect(trucks.map((t) => t.s3a.gevallen)).toEqual([0, 0, 0, 0, 0]);
    expect(near / steps).toBeGreaterThan(0.25);
    // Where the next loop appears, the player sees the loop.
    expect(words / steps).toBeLessThan(0.2);
    // Holds whoever wins: the fastest rival may come in less than 6 s before or after the player.
    expect(Math.abs(Math.min(...others) - mine)).toBeLessThan(6);
    expect(heard.filter((k) => k === 'checkpoint')).toHaveLength(14);
    expect(heard.filter((k) => k === 'hoop')).toHaveLength(4);
  });

  // After the name come the steering, the index of the circuit and the number of falls allowed.
  // That last number is an upper bound, so fewer falls pass too.
  it.each([
    ['with easy steering', 'mobiel', 0, 0],
    ['with easy steering, over bridges without rails', 'mobiel', 6, 1],
    ['with keys, and falls nowhere twice', 'desktop', 0, 3],
    ['with keys over bridges without rails, helped after three falls', 'desktop', 6, 3],
  ] as const)('is finished by a beginner %s', (_name, besturing, nr, falls) => {
    Object.assign(keuze, { besturing, stijl: 'makkelijk' });
    const { race, trucks } = start({ readInput: beginner() }, nr);
    while (race.raceTime < 300 && !race.cars[0].finished) update(STAP);
    expect(race.cars[0].finished).toBe(true);
    expect(trucks[0].s3a.gevallen).toBeLessThanOrEqual(falls);
  });

  // The last column is the share of its speed that the truck keeps: with 0.5, a truck hit at 50
  // goes on at 25.
  it.each<[ItemId, string, number]>([
    ['raket', 'looping', 0.85],
    ['mega', 'kurk', 0.85],
    ['spijker', 'schans', 0.85],
    ['raket', 'straight', 0.5],
  ])('a hit by "%s" in a %s leaves the truck on the road', (item, kind, left) => {
    const { race, trucks } = start({ readInput: stuntPlayer() });
    itemStart(race);
    race.raceTime = 40;
    const [truck] = trucks;
    // Where no element has the kind asked for, s0 is 180, and the truck starts at 150.
    const { s0 } = race.path.s3?.extra.elementen.find((e) => e.soort === kind) ?? { s0: 180 };
    put(truck, s0 - 30, 0, 50);
    // At about 50 this covers some 37, so a truck set down 30 before the element has just entered
    // it when the hit comes.
    for (let t = 0; t < 0.75; t += STAP) update(STAP);
    // Read right before the hit, with no step until the second reading, so that the ratio shows
    // the hit alone and no ordinary braking.
    const { v } = truck.s3a;
    beforeItems(race);
    itRaak(race, truck, item, trucks[1], 1);
    afterItems(race, STAP);
    expect(truck.s3a.v / v).toBeCloseTo(left, 2);
    // Four more seconds, as a truck slowed by the hit may fall only later on.
    for (let t = 0; t < 4; t += STAP) update(STAP);
    expect(truck.s3a.gevallen).toBe(0);
  });

  it.each(['basis', 'simulatie', 'race'] as const)(
    'tells one speed on the road and in the air: %s',
    (handling) => {
      gk219Kies(handling);
      const { race, trucks } = start({ selfDriving: true });
      const [truck] = trucks;
      let [flights, most] = [0, 0];
      while (race.raceTime < 60 && flights < 3) {
        // The speed is copied before the step, while `s3a` is a reference, so `s3a.opWeg` further
        // down reads the state after it.
        const { speed, s3a } = truck;
        const wasOnRoad = s3a.opWeg;
        update(STAP);
        // Only the step in which the truck leaves the road is measured. From 50 to 50.4 is a
        // change of 0.008 and passes; from 50 to 51 is 0.02 and fails.
        if (wasOnRoad && !s3a.opWeg) {
          flights++;
          most = Math.max(most, Math.abs(truck.speed - speed) / speed);
        }
      }
      // Comes before the expectations, so that a failure here doesn't hand this handling to the
      // next test.
      gk219Kies('race');
      expect(flights).toBe(3);
      expect(most).toBeLessThan(0.01);
    },
  );

  it('counts hoops that follow each other', () => {
    const { race, trucks } = start({ readInput: stuntPlayer() });
    const [first] = race.path.s3?.extra.poortringen ?? [];
    put(trucks[0], first - 30, 0, 50);
    // A message stays for many steps; the set keeps each text once, in the order in which it was
    // first told.
    const told = new Set<string>();
    for (let t = 0; t < 5; t += STAP) {
      update(STAP);
      if (race.melding?.tekst.startsWith('HOEPEL')) told.add(race.melding.tekst);
    }
    expect([...told]).toEqual(['HOEPEL!', 'HOEPEL! x2', 'HOEPEL! x3']);
  });

  it.each([true, false])('has boxes and stones only with items: %s', (on) => {
    zetSpeldeel('items', on);
    const { race } = start();
    itemStart(race);
    gkRoodBouw(race);
    zetSpeldeel('items', true);
    expect([(race.items?.boxen.length ?? 0) > 40, (race._rood?.lijst.length ?? 0) > 2]).toEqual([
      on,
      on,
    ]);
  });

  it('takes nothing from the road while it flies over it', () => {
    const { race, trucks } = start();
    itemStart(race);
    const [box] = race.items?.boxen ?? [];
    const [truck] = trucks;
    put(truck, box.d - 10, box.lat, 40);
    // Brings the truck into flight by hand, 10 before the box. In 0.6 s at 40 it covers about 24,
    // enough to end more than 5 beyond the box.
    Object.assign(truck.s3a, { opWeg: false, losS: box.d - 10, flown: 0, luchtT: 0 });
    truck.s3a.pos[1] += 15;
    truck.s3a.vel = [0, 5, 40];
    for (let t = 0; t < 0.6; t += STAP) update(STAP);
    expect([truck.distance > box.d + 5, box.weg]).toEqual([true, 0]);
  });

  it('keeps the places as they are while the trucks fly', () => {
    const { race, trucks } = start({ selfDriving: true });
    const { s0 } = race.path.s3?.extra.elementen.find((e) => e.soort === 'gat') ?? { s0: 0 };
    // The player is first in the list and so starts in front, with the others following at 12 from
    // each other.
    trucks.forEach((truck, i) => {
      put(truck, s0 - 20 - 12 * i, 0, 45);
    });
    const places = new Set<number>();
    let last = 0;
    for (let t = 0; t < 2.5; t += STAP) {
      update(STAP);
      places.add(spelerPositie(race));
      // A distance may slip back by less than 0.6 in one step, but not jump.
      expect(race.cars[0].distance).toBeGreaterThan(last - 0.6);
      last = race.cars[0].distance;
    }
    expect([...places]).toEqual([1]);
  });

  // Each truck is given as place along the road, place across it and speed; the last pair holds
  // the speeds after the touch. From behind, 40 and 30 become 33 and 33.5. At 2.5 apart across the
  // road nothing changes.
  it.each([
    ['from behind', [100, 0, 40], [103, 0, 30], [33, 33.5]],
    ['side by side', [100, 0, 40], [100.5, 1, 40], [39.8, 39.8]],
    ['not at all', [100, 0, 40], [103, 2.5, 30], [40, 30]],
  ])('lets two trucks touch %s', (_name, a, b, speeds) => {
    const { race, trucks } = start();
    // Sets all trucks 30 apart from 300 on, so that only the first two, moved next, can touch.
    trucks.forEach((truck, i) => {
      put(truck, 300 + 30 * i, 0, 20);
    });
    put(trucks[0], a[0], a[1], a[2]);
    put(trucks[1], b[0], b[1], b[2]);
    race.kind.contacts(race);
    expect(trucks.slice(0, 2).map((t) => Math.round(t.s3a.v * 10) / 10)).toEqual(speeds);
    expect(trucks[0].s3a.x).toBeLessThanOrEqual(0);
  });

  it.each([
    ['right behind another truck', 10, 0, true],
    ['in front of it', -10, 0, false],
    ['beside its line', 10, 2, false],
  ])('loads the boost sooner in a slipstream: %s', (_name, ahead, beside, sooner) => {
    const { race, trucks } = start();
    const { boost } = race;
    Object.assign(race, { raceTime: 10, boost: { ...boost, over: 0 } });
    for (let t = 0; t < 2; t += STAP) {
      // Set down again before every step, because a step moves the trucks and the gap between them
      // would change.
      trucks.forEach((truck, i) => {
        put(truck, 900 + 60 * i, 0, 40);
      });
      put(trucks[0], 300, 0, 40);
      put(trucks[1], 300 + ahead, beside, 40);
      update(STAP);
    }
    // The line lies at one and a half times the share 2 / BOOST_LAAD for these two seconds. Were
    // BOOST_LAAD 10, that would be 0.3.
    expect(race.boost.laden > 1.5 * (2 / BOOST_LAAD)).toBe(sooner);
  });

  it('puts the player back when asked, but not in the pause', () => {
    const { race, trucks } = start();
    const { s3a: a } = trucks[0];
    Object.assign(a, { s: 900, cpS: 700, cpV: 30, e: 0.5 });
    race.pauze = true;
    // The returned value tells whether the truck was put back; in the pause it is false and the
    // place stays 900.
    expect([s3Terug(race), a.s]).toEqual([false, 900]);
    race.pauze = false;
    expect([s3Terug(race), a.s, a.e]).toEqual([true, 700, 0]);
    expect(a.v).toBeLessThanOrEqual(30);
  });

  it('frees a truck that crawls up a wall', () => {
    const { race, trucks } = start();
    const loop = race.path.s3?.extra.elementen.find((e) => e.soort === 'looping');
    const truck = trucks[1];
    for (let t = 0; t < 2.6; t += STAP) {
      // Held at a crawl in the same place before each step, so a change of place can only come
      // from being put back.
      put(truck, (loop?.s0 ?? 0) + 40, 0, 5);
      race.kind.step(race, truck, 0);
      // Step and contacts are called here without `update`, so the step time is set by hand before
      // the contacts.
      race._dtS = STAP;
      race.kind.contacts(race);
      if (truck.s3a.s === truck.s3a.cpS) break;
    }
    expect([truck.s3a.s, truck.s3a.v]).toEqual([truck.s3a.cpS, 18]);
  });
});
