import { beforeEach, describe, expect, it } from 'vitest';
import { speler } from '../../dev/driver';
import { rijdRace } from '../../dev/races';
import { C } from '../../src/career/career';
import type { Vec3 } from '../../src/core/math';
import { keuze, type NiveauId } from '../../src/core/settings';
import { NIVEAUS } from '../../src/data/levels';
import { botsingen } from '../../src/race/driving/collisions';
import { zetState } from '../../src/race/model/state';
import type { CarState, RaceState } from '../../src/race/model/types';
import { makeCars } from '../../src/race/setup/grid';
import { nieuweRace } from '../../src/race/setup/newrace';
import { STAP, update } from '../../src/race/step';
import { circuitById } from '../../src/track/circuits';
import type { CircuitDef } from '../../src/track/types';

/** A circle of 100 m, turning right. */
const CIRKEL: CircuitDef = {
  ...circuitById('kust'),
  punten: Array.from({ length: 157 }, (_, i): Vec3 => {
    const h = (i / 157) * 2 * Math.PI;
    return [100 * Math.sin(h), 0, 100 * (1 - Math.cos(h))];
  }),
};

function begin(def: CircuitDef): RaceState {
  const race = nieuweRace(def);
  race.introT = 0;
  race.countdown = 0;
  zetState(race);
  return race;
}

beforeEach(() => {
  C().alles = true;
  Object.assign(keuze, { type: 'gt', kleur: '#2563eb', niveau: 'medium', modus: 'oefen' });
});

describe('the grid', () => {
  it('has the player fourth, and is the same every time', () => {
    const cars = makeCars(nieuweRace(circuitById('kust')).path);
    expect(cars.map((c) => c.distance)).toEqual([-27, -6, -13, -20, -34, -41]);
    expect(cars.map((c) => c.lateral)).toEqual([-2.3, 2.3, -2.3, 2.3, 2.3, -2.3]);
    expect(cars[1].color).toBe('#16a34a');
    expect(makeCars(nieuweRace(circuitById('kust')).path)).toEqual(cars);
  });

  it('gives the others the GT when the player drives a car that has to be bought', () => {
    keuze.type = 'hyper';
    expect(
      makeCars(nieuweRace(circuitById('kust')).path)
        .map((c) => c.type)
        .slice(0, 3),
    ).toEqual(['hyper', 'gt', 'gt']);
  });
});

it('takes a bend as fast as skill and level allow', () => {
  const race = begin(CIRKEL);
  const [ik, ander] = race.cars;
  race.cars.length = 2;
  Object.assign(ik, { finished: true, distance: 100 });
  Object.assign(ander, { skill: 0.96, speed: 48 });
  for (let t = 0; t < 3; t += STAP) update(STAP);
  // brought back to the centre line
  expect(ander.speed / Math.sqrt(1 + ander.lateral / 100)).toBeCloseTo(51.2, 0);
});

describe('two cars that touch', () => {
  /** The player and one other, side by side or behind each other; returns them after one contact. */
  function raak(ik: Partial<CarState>, ander: Partial<CarState>, hoe: Partial<RaceState> = {}) {
    const race = begin(CIRKEL);
    race.cars.length = 2;
    Object.assign(race, hoe);
    Object.assign(race.cars[0], { distance: 100, lateral: 0, speed: 30 }, ik);
    Object.assign(race.cars[1], { distance: 100, lateral: 0, speed: 30 }, ander);
    botsingen(race);
    return race;
  }

  it('nose to tail share their speed, and the player loses only a third of his', () => {
    const { cars, _sp, botsFlits } = raak({ speed: 40 }, { distance: 104 });
    expect(cars[0].speed).toBeGreaterThan(38);
    expect(cars[0].speed).toBeLessThan(40);
    expect(cars[1].speed).toBeGreaterThan(35);
    expect(cars[1].distance - cars[0].distance).toBeCloseTo(4.7, 1);
    expect(_sp.botsingen).toBe(1);
    expect(botsFlits).toBeGreaterThan(0);
  });

  it('side by side are pushed apart, the lighter one further', () => {
    const { cars } = raak({}, { lateral: 1.5 });
    expect(cars[1].lateral - cars[0].lateral).toBeCloseTo(2.1, 5);
    expect(cars[1].lateral - 1.5).toBeGreaterThan(-cars[0].lateral);
    expect(cars[0].latKick).toBeLessThan(0);
  });

  it('a lap apart touch as well; ghosts never do', () => {
    const lap = begin(CIRKEL).path.totalLength;
    expect(raak({}, { distance: 100 + lap, lateral: 1 }).cars[0].lateral).toBeLessThan(0);
    expect(raak({}, { lateral: 1 }, { geesten: true }).cars[0].lateral).toBe(0);
  });

  it('and want to pass each other let go again', () => {
    const race = begin(circuitById('ijsland'));
    const [, a, b] = race.cars;
    race.cars.splice(3);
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
      let vorige = Number.POSITIVE_INFINITY;
      for (const niveau of Object.keys(NIVEAUS) as NiveauId[]) {
        keuze.niveau = niveau;
        const { race, tijden, verst } = rijdRace(circuit, { autoRij: true });
        const anderen = tijden.slice(1).sort((x, y) => x - y);
        expect(race.cars.every((c) => c.finished && c.lapTimes.length === 3)).toBe(true);
        expect(verst).toBeLessThan(6.2);
        expect(anderen[4] / anderen[0]).toBeLessThan(1.05);
        expect(anderen[0]).toBeLessThan(vorige);
        vorige = anderen[0];
      }
    },
  );

  it('can be won by hand with a stock car on medium, and not on extreme', () => {
    const plaats = (niveau: NiveauId): number => {
      keuze.niveau = niveau;
      const { tijden } = rijdRace('nacht', { readInput: speler() });
      return 1 + tijden.filter((t) => t < tijden[0]).length;
    };
    expect(plaats('medium')).toBeLessThanOrEqual(3);
    expect(plaats('extreme')).toBe(6);
  });
});
