import { beforeEach, describe, expect, it, vi } from 'vitest';
import { driveRace, layItems } from '../../dev/players/races';
import { C } from '../../src/career/career';
import { rng } from '../../src/core/base/noise';
import { keuze, type LevelId } from '../../src/core/base/settings';
import { NIVEAUS } from '../../src/data/levels';
import { boxRows } from '../../src/items/boxes';
import { itRaak } from '../../src/items/hits';
import { ITEM_IDS, itemGewichten, kiesItem } from '../../src/items/kinds';
import { gebruikItem } from '../../src/items/use';
import { hopHeight } from '../../src/items/view/pose';
import { gkBoxPak } from '../../src/items/wheel';
import { WALL_LAT } from '../../src/race/model/cartypes';
import { setState } from '../../src/race/model/state';
import type { CarItemState, CarState, ItemId, RaceState } from '../../src/race/model/types';
import { newRace } from '../../src/race/setup/newrace';
import { STAP, update } from '../../src/race/step';
import { circuitById } from '../../src/track/model/circuits';
import type { TrackPath } from '../../src/track/model/types';

let race: RaceState;
let player: CarState;
let other: CarState;

/** A race under way in which the cars stand far apart and nothing is left to luck. */
beforeEach(() => {
  vi.restoreAllMocks();
  vi.spyOn(Math, 'random').mockImplementation(rng(7));
  C().alles = true;
  Object.assign(keuze, { type: 'gt', niveau: 'medium', modus: 'oefen', weer: 'droog' });
  race = newRace(circuitById('nacht'));
  layItems(race);
  race._items = race._rood = null;
  race.introT = race.countdown = 0;
  setState(race);
  race.cars.forEach((car, k) => {
    Object.assign(car, { distance: 30 + 55 * k, lateral: 0, speed: 0 });
  });
  [player, other] = race.cars;
});

const itemsOf = (car: CarState): CarItemState => {
  if (!car.it) throw new Error('a car without items');
  return car.it;
};

function run(seconds: number, each: () => void = () => {}): void {
  for (let n = Math.round(seconds / STAP); n > 0; n--) {
    update(STAP);
    each();
  }
}

function use(car: CarState, id: ItemId): boolean {
  itemsOf(car).slot = id;
  return gebruikItem(race, car);
}

describe('boxes', () => {
  it.each([
    [1000, [140, 407, 673]],
    [2000, [280, 813, 1347]],
    [4000, [560, 1093, 1627, 2160, 2693, 3227]],
  ])('stand in rows of four on a lap of %i m', (totalLength, rows) => {
    const places = boxRows({ totalLength } as TrackPath);
    expect(places).toHaveLength(4 * rows.length);
    expect([...new Set(places.map(({ d }) => Math.round(d)))]).toEqual(rows);
  });

  it('spin the wheel, which gives the same when it is stopped as when it runs out', () => {
    const box = race.items?.boxen[0];
    if (!box) throw new Error('no boxes');
    race.cars.length = 1;
    const it = itemsOf(player);
    const take = (): void => {
      Object.assign(player, { distance: box.d, lateral: box.lat });
      run(STAP);
      player.distance = 30;
    };
    take();
    expect(box.weg).toBe(3);
    const wanted = it.gekozen;
    // The next box of the row is lost without a word: there is nothing to use yet.
    expect(gkBoxPak(race, player)).toBe(true);
    expect([it.gekozen, race.aside]).toEqual([wanted, []]);
    run(1);
    expect(gebruikItem(race, player)).toBe(false);
    run(0.3);
    expect(it.slot).toBeNull();
    expect(gebruikItem(race, player)).toBe(false);
    run(0.06);
    expect(it.slot).toBe(wanted);

    // A full slot loses the box, and says so once in a while.
    run(2);
    expect(box.weg).toBe(0);
    race.melding = null;
    take();
    expect(it.slot).toBe(wanted);
    expect(race.aside).toMatchObject([{ at: 'slot', tekst: 'VAKJE VOL' }]);
    run(3.1);
    race.melding = null;
    take();
    expect(race.melding).toBeNull();
  });

  it('give the leader no leader rocket, and the last the strong items', () => {
    const first = itemGewichten(0);
    const last = itemGewichten(1);
    expect(first.koplopers).toBe(0);
    expect(last.koplopers).toBe(10);
    expect(last.ster / first.ster).toBeGreaterThan(10);
    player.distance = 1000;
    const drawn = new Set(Array.from({ length: 600 }, () => kiesItem(race, player)));
    expect(drawn).toEqual(new Set(ITEM_IDS.filter((id) => id !== 'koplopers')));
  });
});

describe('an item', () => {
  it('stays in the slot during the countdown', () => {
    race.countdown = 1;
    expect(use(player, 'olie')).toBe(false);
    expect(itemsOf(player).slot).toBe('olie');
  });

  it('as a rocket hits the next car ahead, which flies, rolls and comes down', () => {
    expect(use(player, 'raket')).toBe(true);
    expect(race.items?.raketten[0].doel).toBe(other);
    const it = itemsOf(other);
    for (let t = 0; t < 5 && it.spin === 0; t += STAP) update(STAP);
    expect(it).toMatchObject({ spin: 1.8, spinDuur: 1.8, hop: 3.4, koprol: true });
    expect(race.items?.raketten).toHaveLength(0);
    run(0.9);
    expect(hopHeight(other)).toBeCloseTo(5.44, 2);
    run(0.92);
    expect(it).toMatchObject({ spin: 0, koprol: false });
  });

  it('as a rocket at the player is told once, when it comes near', () => {
    const said: number[] = [];
    Object.assign(player, { distance: 600, finished: false });
    use(other, 'koplopers');
    const [rocket] = race.items?.raketten ?? [];
    expect(rocket.doel).toBe(player);
    for (let t = 0; t < 12 && itemsOf(player).spin === 0; t += STAP) {
      race.melding = null;
      update(STAP);
      if (race.melding) said.push(player.distance - rocket.d);
    }
    // The warning, and then the hit itself.
    expect(said.map((d) => Math.round(d / 10))).toEqual([9, 0]);
  });

  it('as a leader rocket in the hands of the leader takes whoever is nearest', () => {
    player.distance = 330;
    use(player, 'koplopers');
    expect(race.items?.raketten[0]).toMatchObject({ doel: race.cars[5], ri: -1 });
  });

  it('on the road spares who dropped it at first, and hits each car once', () => {
    use(player, 'olie');
    const [oil] = race.items?.obj ?? [];
    player.distance = oil.d;
    run(1);
    expect(itemsOf(player).spin).toBe(0);
    run(0.3);
    expect(itemsOf(player).spin).toBeGreaterThan(1.5);
    player.distance = oil.d;
    run(3.2, () => {
      player.distance = oil.d;
    });
    expect(itemsOf(player).spin).toBe(0);
  });

  it.each(['ster', 'nitro', 'mega'] as const)('%s never slows a car down', (id) => {
    race.pkF = { top: 1.3, acc: 1, grip: 1, rem: 1 };
    race.selfDriving = false;
    const top = race.phys.maxSpeed * 1.3;
    for (const car of [player, other]) use(car, id);
    for (let k = 0; k < 60; k++) {
      player.speed = other.speed = top;
      update(STAP);
      // What the car loses by rolling without gas in one step.
      expect(player.speed).toBeGreaterThan(top - 0.2);
    }
  });
});

describe('a car from behind', () => {
  it.each([
    ['ster', 0, true],
    ['ster', 1, true],
    ['duivel', 0, true],
    ['mega', 0, true],
    ['stekels', 0, false],
  ] as const)(
    'with %s, of driver %i, throws off whom it drives into, and drives on: %s',
    (id, nr, throws) => {
      const [rear, front] = race.cars.slice(nr);
      Object.assign(rear, { distance: 300 });
      Object.assign(front, { distance: 310, lateral: 0.3, speed: 30 });
      use(rear, id);
      let spun = false;
      run(1.2, () => {
        Object.assign(rear, { lateral: 0, speed: 50 });
        spun ||= itemsOf(front).spin > 0;
      });
      expect([spun, rear.distance > front.distance]).toEqual([throws, throws]);
    },
  );
});

describe('a hit', () => {
  it('does nothing to a car that was just hit, also after a spike mat', () => {
    expect(itRaak(race, other, 'spijker', player, 1)).toBe(true);
    expect(itRaak(race, other, 'olie', player, 1)).toBe(false);
    expect(itemsOf(other)).toMatchObject({ spin: 0, lek: 3 });
  });

  it('costs a shield and nothing else; a star or mega car does not feel it', () => {
    other.speed = 40;
    for (const [id, after] of [
      ['schild', 0],
      ['ster', 12],
      ['mega', 9],
    ] as const) {
      use(other, id);
      expect(itRaak(race, other, 'raket', player, 0)).toBe(false);
      expect(itemsOf(other)[id]).toBe(after);
      expect(itemsOf(other).spin).toBe(0);
      itemsOf(other)[id] = 0;
    }
    expect(other.speed).toBe(40);
  });

  it('never pushes a car through the guardrail, however often', () => {
    other.lateral = WALL_LAT - 0.5;
    for (let k = 0; k < 3; k++) {
      itRaak(race, other, 'mega', player, 1);
      run(0.1, () => expect(other.lateral).toBeLessThanOrEqual(WALL_LAT));
    }
  });
});

it('lets everybody finish on every level, and is harder from level to level', () => {
  // Single races are luck: the mean over some circuits tells the level.
  const circuits = ['kust', 'ijsland', 'nacht'];
  let previous = Number.POSITIVE_INFINITY;
  for (const level of Object.keys(NIVEAUS) as LevelId[]) {
    keuze.niveau = level;
    let sum = 0;
    for (const circuit of circuits) {
      const { race: driven, farthest } = driveRace(circuit, { selfDriving: true }, true);
      expect(driven.cars.every((c) => c.finished)).toBe(true);
      expect(farthest).toBeLessThanOrEqual(WALL_LAT);
      const laps = driven.cars.slice(1).flatMap((c) => c.lapTimes);
      sum += laps.reduce((a, b) => a + b, 0) / laps.length;
    }
    expect(sum).toBeLessThan(previous);
    previous = sum;
  }
});
