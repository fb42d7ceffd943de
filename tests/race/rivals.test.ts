/*
 * Checks how the computer's cars drive: through bends, past slow or touching cars, round oil, and
 * over whole races on each level. Small situations are set up by hand on a race from begin, and
 * then run through update or a single call of botsingen. Whole races go through driveRace, which
 * returns the times with the player's first. The settings and the career are shared objects, so a
 * test changes them before it makes its race.
 */
import { beforeEach, describe, expect, it } from 'vitest';
import { PLAYERS, player } from '../../dev/players/driver';
import { driveRace, stagesOf } from '../../dev/players/races';
import { C } from '../../src/career/career';
import type { Vec3 } from '../../src/core/base/math';
import { keuze, type LevelId } from '../../src/core/base/settings';
import { NIVEAUS } from '../../src/data/levels';
import { itemStart } from '../../src/items/boxes';
import { botsingen } from '../../src/race/driving/collisions';
import { racingLine } from '../../src/race/driving/opponents';
import { aiPhys, raisedTo } from '../../src/race/driving/rivalcar';
import { setState } from '../../src/race/model/state';
import type { CarState, RaceState } from '../../src/race/model/types';
import { makeCars } from '../../src/race/setup/grid';
import { newRace } from '../../src/race/setup/newrace';
import { STAP, update } from '../../src/race/step';
import { trackHeading } from '../../src/track/model/along';
import { circuitById } from '../../src/track/model/circuits';
import type { CircuitDef } from '../../src/track/model/types';
import { fixChance } from '../chance';

fixChance();

/** A circle of 100 m, turning right. */
const CIRCLE: CircuitDef = {
  ...circuitById('kust'),
  punten: Array.from({ length: 157 }, (_, i): Vec3 => {
    // The points lie about 4 m apart, since 628 m is divided by 157. A quarter of the way h is
    // π/2, which gives the point (100, 0, 100) on a circle round (0, 0, 100).
    const h = (i / 157) * 2 * Math.PI;
    return [100 * Math.sin(h), 0, 100 * (1 - Math.cos(h))];
  }),
};

/**
 * Makes a race that is already under way. Without the zeros the clock would first wait for intro
 * and countdown, and setState is needed because update takes no race.
 */
function begin(def: CircuitDef): RaceState {
  const race = newRace(def);
  race.introT = 0;
  race.countdown = 0;
  setState(race);
  return race;
}

// Tests below change the car and the level, so both are put back before each one.
beforeEach(() => {
  C().alles = true;
  Object.assign(keuze, { type: 'gt', kleur: '#2563eb', niveau: 'medium', modus: 'oefen' });
});

describe('the grid', () => {
  it('has the player fourth, and is the same every time', () => {
    const cars = makeCars(newRace(circuitById('kust')).path);
    // The player is the first in the list but stands at -27, with the cars at -6, -13 and -20 in
    // front of him. The rows are 7 m apart and change sides each time.
    expect(cars.map((c) => c.distance)).toEqual([-27, -6, -13, -20, -34, -41]);
    expect(cars.map((c) => c.lateral)).toEqual([-2.3, 2.3, -2.3, 2.3, 2.3, -2.3]);
    expect(cars[1].color).toBe('#16a34a');
    expect(makeCars(newRace(circuitById('kust')).path)).toEqual(cars);
  });

  it('gives the others the GT when the player drives a car that has to be bought', () => {
    keuze.type = 'hyper';
    expect(
      makeCars(newRace(circuitById('kust')).path)
        .map((c) => c.type)
        .slice(0, 3),
    ).toEqual(['hyper', 'gt', 'gt']);
  });
});

it('takes a bend as fast as skill and level allow', () => {
  const race = begin(CIRCLE);
  const [player, other] = race.cars;
  // Shortening the list removes the other rivals, so that none of them can hinder this one.
  race.cars.length = 2;
  Object.assign(player, { finished: true, distance: 100 });
  Object.assign(other, { skill: 0.96, speed: 48 });
  for (let t = 0; t < 3; t += STAP) update(STAP);
  // brought back to the centre line
  expect(other.speed / Math.sqrt(1 + other.lateral / 100)).toBeCloseTo(51.2, 0);
});

it('catches up with a player far ahead, but only just', () => {
  // Returns the speed of a rival after 12 s of driving at a fixed distance behind the player.
  const speedBehind = (gap: number): number => {
    const race = begin(CIRCLE);
    const [player, other] = race.cars;
    race.cars.length = 2;
    // A road without bends.
    race.path.samples = race.path.samples.map((s) => ({ ...s, turn: 0, heading: 0 }));
    Object.assign(other, { skill: 0.96, speed: 70, distance: 0 });
    for (let t = 0; t < 12; t += STAP) {
      // The player is moved along in every step, so the gap stays the same however fast the rival
      // becomes.
      Object.assign(player, { finished: true, distance: other.distance + gap });
      update(STAP);
    }
    return other.speed;
  };
  const faster = speedBehind(250) / speedBehind(60);
  expect(faster).toBeGreaterThan(1.01);
  expect(faster).toBeLessThan(1.06);
});

describe('two cars that touch', () => {
  /** The player and one other, side by side or behind each other; returns them after one contact. */
  function touch(
    player: Partial<CarState>,
    other: Partial<CarState>,
    how: Partial<RaceState> = {},
  ) {
    const race = begin(CIRCLE);
    race.cars.length = 2;
    Object.assign(race, how);
    Object.assign(race.cars[0], { distance: 100, lateral: 0, speed: 30 }, player);
    Object.assign(race.cars[1], { distance: 100, lateral: 0, speed: 30 }, other);
    // Called directly instead of through update, so that nothing but the contact changes the cars.
    botsingen(race);
    return race;
  }

  it('nose to tail share their speed, and the player loses only a third of his', () => {
    const { cars, _sp, botsFlits } = touch({ speed: 40 }, { distance: 104 });
    // Sharing 40 and 30 evenly would bring both to 35, a loss of 5 for the player. A third of that
    // is about 1.7, which leaves him some 38.3.
    expect(cars[0].speed).toBeGreaterThan(38);
    expect(cars[0].speed).toBeLessThan(40);
    expect(cars[1].speed).toBeGreaterThan(35);
    // They started 4 m apart and overlapped, so the contact also moves them to 4.7.
    expect(cars[1].distance - cars[0].distance).toBeCloseTo(4.7, 1);
    expect(_sp.botsingen).toBe(1);
    expect(botsFlits).toBeGreaterThan(0);
  });

  it('side by side are pushed apart, the lighter one further', () => {
    const { cars } = touch({}, { lateral: 1.5 });
    expect(cars[1].lateral - cars[0].lateral).toBeCloseTo(2.1, 5);
    // The gap grows from 1.5 to 2.1. Of that 0.6 the other car has to take more than the player,
    // who moves to the negative side.
    expect(cars[1].lateral - 1.5).toBeGreaterThan(-cars[0].lateral);
    expect(cars[0].latKick).toBeLessThan(0);
  });

  it('a lap apart touch as well; ghosts never do', () => {
    const lap = begin(CIRCLE).path.totalLength;
    // The distance differs by a whole lap, yet the cars are at the same spot on the road and must
    // push each other away.
    expect(touch({}, { distance: 100 + lap, lateral: 1 }).cars[0].lateral).toBeLessThan(0);
    expect(touch({}, { lateral: 1 }, { geesten: true }).cars[0].lateral).toBe(0);
  });

  it('and want to pass each other let go again', () => {
    const race = begin(circuitById('ijsland'));
    const [, a, b] = race.cars;
    // Keeps the first three cars: the player, a and b.
    race.cars.splice(3);
    // With 1.5 m between their centres the two overlap from the start, being closer than the 2.1 m
    // to which a contact pushes cars apart.
    Object.assign(a, { distance: 300, lateral: 5, speed: 40 });
    Object.assign(b, { distance: 300, lateral: 3.5, speed: 40 });
    for (let t = 0; t < 4; t += STAP) update(STAP);
    expect(Math.min(a.speed, b.speed)).toBeGreaterThan(25);
  });
});

describe('a whole race', () => {
  it.each(['kust', 'ijsland', 'gp-monaco'])(
    'on %s is close on every level, on the road, and faster from level to level',
    (circuit) => {
      // Infinity lets the first level pass. After that each level is compared with the one before,
      // so the keys of NIVEAUS have to run from slow to fast.
      let previous = Number.POSITIVE_INFINITY;
      for (const level of Object.keys(NIVEAUS) as LevelId[]) {
        keuze.niveau = level;
        const { race, tijden, farthest } = driveRace(circuit, { selfDriving: true });
        // Leaves out the player and puts the five rivals in order, so that 0 is the winner and 4
        // the last. With a best time of 200 s the last must be in before 210.
        const others = tijden.slice(1).sort((x, y) => x - y);
        expect(race.cars.every((c) => c.finished && c.lapTimes.length === 3)).toBe(true);
        expect(farthest).toBeLessThan(6.2);
        expect(others[4] / others[0]).toBeLessThan(1.05);
        expect(others[0]).toBeLessThan(previous);
        previous = others[0];
      }
    },
  );

  it('can be won by hand with a stock car on medium, and not on extreme', () => {
    const place = (level: LevelId): number => {
      keuze.niveau = level;
      const { tijden } = driveRace('nacht', { readInput: player() });
      // Two cars with a shorter time make the player third. On extreme he has to come in last of
      // the six.
      return 1 + tijden.filter((t) => t < tijden[0]).length;
    };
    expect(place('medium')).toBeLessThanOrEqual(3);
    expect(place('extreme')).toBe(6);
  });
});

it.each(Object.keys(NIVEAUS) as LevelId[])(
  'on %s each stage of tuning helps the player more than the others, also in a fast car',
  (level) => {
    Object.assign(keuze, { type: 'hyper', niveau: level });
    // Each entry is the player's lead in metres over the best rival after 50 s, which is negative
    // when he is behind. The leads are compared with each other, so he need not be in front.
    const [untuned, half, full] = [0, 0.5, 1].map((share) => {
      C().tuning = { hyper: stagesOf(share) };
      const race = begin(circuitById('gp-monza'));
      race.readInput = player(PLAYERS.expert);
      while (race.raceTime < 50) update(STAP);
      const [mine, ...others] = race.cars.map((car) => car.distance);
      return mine - Math.max(...others);
    });
    // Emptied before the checks, so that a failing one leaves no tuning behind for later tests.
    C().tuning = {};
    expect(half).toBeGreaterThan(untuned + 5);
    expect(full).toBeGreaterThan(half + 5);
  },
);

it('passes a lapped car without a hard hit', () => {
  keuze.niveau = 'extreme';
  const race = begin(circuitById('kust'));
  const [player] = race.cars;
  race.readInput = () => ({ steer: 0, gas: 0, rem: 0, forward: 0, boost: false, analoog: false });
  // Two laps behind the others, crawling in the middle of the road.
  for (const car of race.cars.slice(1)) car.distance += 2 * race.path.totalLength;
  for (let i = 0; i < 90 / STAP; i++) {
    // Speed, place and direction are set again before each step, so a hit cannot push the player
    // out of the way and he stays an obstacle.
    player.speed = 14;
    player.lateral = 0;
    player.heading = trackHeading(race.path, player.distance);
    update(STAP);
  }
  expect(race._sp.botsingen).toBeLessThan(2);
});

it.each([
  [-4, 0],
  [-3, 0],
  [-1, 0],
  [4, 0],
  [-4, 9],
  [-3, 14],
])('gets past a car %d m from the centre that does %d m/s', (lateral, speed) => {
  const race = begin(circuitById('kust'));
  const [player, ...others] = race.cars;
  let at = 0.35 * race.path.totalLength;
  // The rivals come from behind in a row, the first 120 m back and each next one 9 m further.
  for (const [i, car] of others.entries())
    Object.assign(car, { distance: at - 120 - 9 * i, speed: 30 });
  for (let t = 0; t < 20; t += STAP) {
    // The test itself moves the obstacle: at 9 m/s it covers 180 m in the 20 s. The player is put
    // back on that spot each step, whatever the rivals do to him.
    at += speed * STAP;
    Object.assign(player, { distance: at, lateral, speed });
    update(STAP);
  }
  // The slowest rival counts, so a single car that stays stuck fails the test.
  expect(Math.min(...others.map((car) => car.distance))).toBeGreaterThan(at + 50);
});

it("steers round another's oil in time when the driver sees it, and drives into the player's", () => {
  // Returns the longest spin that the rival gets from one patch of oil laid by the car with index
  // owner.
  const spins = (skill: number, owner: number): number => {
    const race = begin(circuitById('kust'));
    itemStart(race);
    const [player, other] = race.cars;
    // Taken before the list is cut to two cars, because index 2 is gone after that.
    const eigenaar = race.cars[owner];
    race.cars.length = 2;
    Object.assign(player, { finished: true, distance: 900 });
    // The oil lies 80 m ahead, which is two seconds at 40 m/s.
    Object.assign(other, { distance: 340, lateral: 0, speed: 40, skill });
    race.items?.obj.push({
      soort: 'olie',
      d: 420,
      lat: 0,
      r: 1.9,
      b: 1.9,
      t: 40,
      leeftijd: 5,
      eigenaar,
      gehad: new Set(),
      toeval: 0.4,
    });
    // Cancels the racing line at the oil, so the rival aims for the centre, where the patch lies.
    // Otherwise it might miss the oil without steering round it.
    other.lijn = -racingLine(race.path, 420);
    let most = 0;
    for (let t = 0; t < 5; t += STAP) {
      update(STAP);
      most = Math.max(most, other.it?.spin ?? 0);
    }
    return most;
  };
  // The same oil tells three cases apart: a skilled driver avoids it, a weak one does not see it
  // in time, and oil of the player catches even the skilled one.
  expect(spins(1.04, 2)).toBe(0);
  expect(spins(0.7, 2)).toBeGreaterThan(1);
  expect(spins(1.04, 0)).toBeGreaterThan(1);
});

it('a car that is lent for a circuit and a level keeps up with the others there', () => {
  const stock = { top: 0.87, acc: 0.7, grip: 0.94, rem: 0.9 };
  for (const niveau of ['medium', 'hard', 'prof'] as const) {
    keuze.niveau = niveau;
    const race = begin(circuitById('gp-spa'));
    const lent = raisedTo(stock, niveau, 'gp-spa');
    // The car's values are shares of the race's own physics, so they are multiplied before
    // comparing. The lent car may fall at most 3% short of the rivals.
    expect(race.phys.maxSpeed * lent.top).toBeGreaterThan(0.97 * aiPhys(race).maxSpeed);
    expect(race.phys.grip * lent.grip).toBeGreaterThan(0.97 * aiPhys(race).grip);
  }
  // Lending only raises: a car that is already better keeps its 1.4.
  expect(raisedTo({ ...stock, top: 1.4 }, 'prof', 'gp-spa').top).toBe(1.4);
});

it('gives the others the horsepower that a circuit asks for, from "hard" on', () => {
  const top = (id: string, niveau: LevelId): number => {
    keuze.niveau = niveau;
    const race = begin(circuitById(id));
    return aiPhys(race).maxSpeed;
  };
  // On medium the circuit makes no difference at all, while on the levels below the rivals gain
  // more than 3% in top speed.
  expect(top('gp-monaco', 'medium')).toBe(top('kust', 'medium'));
  for (const level of ['hard', 'prof', 'extreme'] as const)
    expect(top('gp-monaco', level)).toBeGreaterThan(1.03 * top('kust', level));
});
