import { beforeEach, expect, test } from 'vitest';
import { C } from '../../src/career/career';
import { wrapPi } from '../../src/core/base/math';
import { keuze } from '../../src/core/base/settings';
import { setUpRules } from '../../src/layers/step';
import { carStats, statsToPhysics, typePhys } from '../../src/race/model/cartypes';
import { ARCADE, gk219Kies } from '../../src/race/model/handling';
import { setState } from '../../src/race/model/state';
import type { DriveInput, RaceState } from '../../src/race/model/types';
import { newRace } from '../../src/race/setup/newrace';
import { STAP, update } from '../../src/race/step';
import { trackHeading } from '../../src/track/model/along';
import { circuitById } from '../../src/track/model/circuits';
import type { CircuitDef } from '../../src/track/model/types';
import { fixChance } from '../chance';

fixChance();

setUpRules();

const hand: DriveInput = { steer: 0, gas: 0, rem: 0, forward: 0, boost: false, analoog: false };

/** A race past its countdown, with only the player on the road. */
function alleen(def: CircuitDef = circuitById('kust')): RaceState {
  const race = newRace(def, { readInput: () => hand });
  race.cars.length = 1;
  race.introT = 0;
  race.countdown = 0;
  // every factor 1, whatever the career thinks of the car
  race.pkF = { top: 1, acc: 1, grip: 1, rem: 1 };
  setState(race);
  return race;
}

/** Puts the player on the road, along it unless told otherwise. */
function place(race: RaceState, distance: number, speed: number, lateral = 0, skewed = 0): void {
  const heading = trackHeading(race.path, distance) + skewed;
  Object.assign(race.cars[0], { distance, speed, lateral, heading, drift: false });
}

function driveCar(seconds: number, act: Partial<DriveInput> = {}): void {
  Object.assign(hand, { steer: 0, gas: 0, rem: 0, boost: false }, act);
  for (let t = 0; t < seconds - STAP / 2; t += STAP) update(STAP);
}

const angle = (race: RaceState): number =>
  wrapPi(race.cars[0].heading - trackHeading(race.path, race.cars[0].distance));

beforeEach(() => {
  C().alles = true;
  keuze.type = 'gt';
  gk219Kies('race');
});

test('each car type has its own physics, an unknown one those of the formula car', () => {
  const stats = carStats();
  const phys = (type: string) => {
    const { maxSpeed, accel, brake, grip } = typePhys(statsToPhysics(stats), type, stats);
    return [maxSpeed, accel, brake, grip].map((n) => Math.round(n * 1000) / 1000);
  };
  expect(phys('formule')).toEqual([51.095, 13.003, 28, 29.111]);
  expect(phys('rally')).toEqual([48.59, 16.254, 26.25, 29.396]);
  expect(phys('gt')).toEqual([50.093, 12.867, 26.5, 29.396]);
  expect(phys('volks')).toEqual(phys('gt'));
  expect(phys('constructor')).toEqual(phys('formule'));
});

test('a handling mode holds from the next step on', () => {
  const values = () => [ARCADE.grip, ARCADE.rem, ARCADE.hulp].map((n) => Math.round(n * 1e4) / 1e4);
  expect(values()).toEqual([1.166, 1.3664, 0.442]);
  const race = alleen();
  driveCar(0.1);
  expect(race.phys.maxSpeed).toBeCloseTo(56.1, 2);
  gk219Kies('basis');
  expect(values()).toEqual([1.1, 1.22, 0.52]);
  driveCar(0.1);
  expect(race.phys.maxSpeed).toBeCloseTo(56.1, 2);

  const stiff = alleen();
  driveCar(0.1);
  expect(stiff.phys.maxSpeed).toBeCloseTo(50.09, 2);
});

test('without pedals a car at 40 m/s loses 4.32 m/s per second', () => {
  const [car] = alleen().cars;
  car.speed = 40;
  driveCar(STAP);
  expect((40 - car.speed) / STAP).toBeCloseTo(4.32, 2);
});

test('steering right moves the car to the right, and letting go straightens it', () => {
  const race = alleen();
  const [car] = race.cars;
  place(race, 60, 45);
  driveCar(0.3, { steer: 1, gas: 1 });
  expect(angle(race)).toBeGreaterThan(0.04);
  expect(car.lateral).toBeLessThan(-0.2);
  driveCar(1, { gas: 1 });
  expect(Math.abs(angle(race))).toBeLessThan(0.03);
  expect(car.lateral).toBeGreaterThan(-4);
});

test('a drift takes a fresh tap on the brake while steering, and ends with a held brake', () => {
  const race = alleen();
  const [car] = race.cars;
  place(race, 100, 45);
  driveCar(0.1, { rem: 1 });
  driveCar(0.3, { rem: 1, steer: 1 });
  expect(car.drift).toBe(false);

  place(race, 100, 45);
  driveCar(0.2, { steer: 1, gas: 1 });
  driveCar(0.1, { steer: 1, gas: 1, rem: 1 });
  const speed = car.speed;
  expect(car.drift).toBe(true);
  driveCar(0.2, { steer: 1 });
  expect(car.drift).toBe(true);
  expect(car.driftHoek).toBeGreaterThan(0.2);
  expect(car.speed).toBeGreaterThan(speed - 1);
  driveCar(0.3, { steer: 1, rem: 1 });
  expect(car.drift).toBe(false);
});

test('the guardrail throws the car back, slower and along the road', () => {
  const race = alleen();
  const [car] = race.cars;
  place(race, 60, 40, 10.4, -0.5);
  driveCar(STAP);
  expect(car.lateral).toBeCloseTo(10.44, 5);
  expect(car.speed).toBeLessThan(30);
  expect(angle(race)).toBeGreaterThan(0);
  expect(race._sp.botsingen).toBe(1);
});

test('a boost waits for the race to run 2 s, and a short press is enough', () => {
  const race = alleen();
  driveCar(1.5, { gas: 1, boost: true });
  race.boost.vraag = true;
  driveCar(0.1, { gas: 1 });
  expect(race.boost).toMatchObject({ over: 3, actief: 0 });
  driveCar(0.6, { gas: 1 });
  race.boost.vraag = true;
  driveCar(0.1, { gas: 1 });
  expect(race.boost.over).toBe(2);
  expect(race.boost.actief).toBeGreaterThan(2.3);
});

/** Top speed on a straight without end, and how fast the car turns at 30 m/s with full steering. */
function abilities(way: 'plain' | 'grass' | 'boost' | 'drift'): { top: number; turn: number } {
  const race = alleen(circuitById('ijsland'));
  const [car] = race.cars;
  race.path.samples = race.path.samples.map((s) => ({ ...s, turn: 0, heading: 0 }));
  const lateral = way === 'grass' ? 9 : 0;
  const begin = (speed: number): void => {
    place(race, 100, speed, lateral);
    car.drift = way === 'drift';
    if (car.drift) Object.assign(car, { driftT: 0, driftKant: 1 });
    race.boost.actief = way === 'boost' ? 9 : 0;
  };
  begin(50);
  for (let t = 0; t < 4; t += STAP) {
    driveCar(STAP, { gas: 1 });
    car.lateral = lateral;
  }
  const top = car.speed;
  begin(30);
  driveCar(0.35, { gas: 1, steer: 1 });
  return { top, turn: Math.abs(car.yawRate) };
}

test.each([
  { way: 'grass', top: [0.5, 0.93], turn: [0.5, 0.9] },
  { way: 'boost', top: [1.1, 1.25], turn: [0.7, 1.05] },
  { way: 'drift', top: [0.9, 1.01], turn: [1.15, 1.7] },
] as const)('on $way a car has another top speed and turns otherwise', ({ way, top, turn }) => {
  const plain = abilities('plain');
  const other = abilities(way);
  const shares = [other.top / plain.top, other.turn / plain.turn];
  for (const [k, [least, most]] of [top, turn].entries()) {
    expect(shares[k]).toBeGreaterThan(least);
    expect(shares[k]).toBeLessThan(most);
  }
});

test('a car in the tow gains on the one ahead, and loads its boost sooner', () => {
  const drive = (aside: number) => {
    const race = alleen(circuitById('ijsland'));
    const [player] = race.cars;
    // Its own top speed, on a straight as long as it takes.
    race.path.samples = race.path.samples.map((s) => ({ ...s, turn: 0, heading: 0 }));
    const other = { ...newRace(circuitById('ijsland')).cars[1], finished: true };
    race.cars.push(other);
    race.boost.over = 0;
    race.raceTime = 5;
    place(race, 100, 60);
    for (let t = 0; t < 6; t += STAP) {
      Object.assign(other, { distance: player.distance + 9, lateral: player.lateral + aside });
      driveCar(STAP, { gas: 1 });
    }
    return { speed: player.speed, loaded: race.boost.laden };
  };
  const alone = drive(4);
  const tow = drive(0);
  expect(tow.speed).toBeGreaterThan(1.03 * alone.speed);
  expect(tow.loaded).toBeGreaterThan(2 * alone.loaded);
});

test('a lap counts once, also for a car that is pushed back over the line', () => {
  const race = alleen();
  const [car] = race.cars;
  const L = race.path.totalLength;
  place(race, -5, 40);
  driveCar(0.5, { gas: 1 });
  expect(car.lapTimes).toEqual([]);
  place(race, L - 5, 40);
  driveCar(0.5, { gas: 1 });
  expect(car.lapTimes).toHaveLength(1);
  car.distance = L - 2;
  driveCar(0.5, { gas: 1 });
  expect(car.lapTimes).toHaveLength(1);
  expect(race.melding?.tekst).toBe('Ronde 2');

  place(race, 3 * L - 5, 40);
  car.ronde = 3;
  driveCar(0.5, { gas: 1 });
  expect(car.finished).toBe(true);
});
