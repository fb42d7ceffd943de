/*
 * Drives the stunts of stadium tracks through the real race step and checks what the player reads,
 * where the car goes and when it arrives. For a single stunt, at() builds a race on a ring and
 * makes it the current one, and run() then steps it and gathers the messages. Whole circuits go
 * through driveStadium instead. The rules and the stadium must be set up before a race is made,
 * and update() takes no race, so it works on the one given to setState.
 */
import { describe, expect, it } from 'vitest';
import { driveStadium } from '../../dev/players/stadiumdriver';
import { C } from '../../src/career/career';
import { keuze } from '../../src/core/base/settings';
import { setUpStadium } from '../../src/layers/stadium';
import { setUpRules } from '../../src/layers/step';
import { setState } from '../../src/race/model/state';
import type { CarState, RaceState } from '../../src/race/model/types';
import { leesRecords, registreerRecord } from '../../src/race/rules/records';
import { newRace } from '../../src/race/setup/newrace';
import { STAP, update } from '../../src/race/step';
import { runOf } from '../../src/stadium/race/run';
import type { StuntElement } from '../../src/stadium/shapes/elements';
import { CIRCUITS } from '../../src/track/model/circuits';
import type { CircuitDef } from '../../src/track/model/types';
import { fixChance } from '../chance';
import { ring } from './tracks';

fixChance();

setUpRules();
setUpStadium();
keuze.rondes = 3;

const GAS = { steer: 0, gas: 1, rem: 0, forward: 1, boost: false, analoog: false };

/** A race whose player is put on a place of a level ring of 920 m, with a speed. */
function at(distance: number, speed: number, ...stunt: StuntElement[]): [RaceState, CarState] {
  const race = newRace(ring({ straight: 75, bend: 40 }, stunt), { readInput: () => GAS });
  setState(race);
  Object.assign(race, { introT: 0, countdown: 0, raceTime: 5 });
  const [car] = race.cars;
  Object.assign(car, { distance, lateral: 0, heading: 0, speed });
  return [race, car];
}

/** Drives on and collects what the player reads. */
function run(race: RaceState, seconds: number, look: () => void = () => {}): string[] {
  const said: string[] = [];
  // Messages are compared as objects, not by text: one that already stands is skipped, and the
  // same words in a new object count again.
  let last = race.melding;
  for (let t = 0; t < seconds; t += STAP) {
    update(STAP);
    look();
    if (race.melding !== last && race.melding) said.push(race.melding.tekst);
    last = race.melding;
  }
  return said;
}

describe('a loop', () => {
  const loop = { soort: 'looping', d: 100, r: 13 } as const;

  // The two speeds lie on either side of what a loop of radius 13 asks: 20 m/s is refused, 21 m/s
  // gets round.
  it.each([
    [20, 'TE LANGZAAM!'],
    [21, 'LOOPING!'],
  ])('entered at %i m/s: %s', (speed, word) => {
    const [race, car] = at(99.9, speed, loop);
    let out = 0;
    const said = run(race, 6, () => {
      // Keeps the speed of the first step after the loop. The car starts at 99.9, where car.loop
      // may not be set yet, so the distance must also be past 105.
      if (!out && !car.loop && car.distance > 105) out = car.speed;
    });
    expect(said).toContain(word);
    if (speed === 21) expect(out).toBeCloseTo(21, 0);
    expect(car.distance).toBeGreaterThan(110);
    expect(car.lucht ?? 0).toBeLessThan(0.01);
  });

  it('keeps the places of the race', () => {
    const [race, car] = at(90, 50, loop);
    let before = 0;
    run(race, 4, () => {
      // The place in the race is distance plus extra, and this sum must run on smoothly through
      // the loop: at most 1 cm back and less than 1 m forward in a step. The first step has
      // nothing to compare with.
      const now = car.distance + (car.extra ?? 0);
      if (before) expect(now - before).toBeGreaterThan(-0.01);
      if (before) expect(now - before).toBeLessThan(1);
      before = now;
    });
  });
});

it('gives a slow jump the speed that it needs', () => {
  const [race, car] = at(89, 12, { soort: 'schans', d: 100, gat: 30 });
  let lowest = 0;
  const said = run(race, 8, () => {
    lowest = Math.min(lowest, car.lucht ?? 0);
  });
  expect(said).toContain('SCHANS-BOOST!');
  expect(said.join()).toMatch(/LANDING|SPRONG/);
  expect(lowest).toBeGreaterThan(-1);
});

it('drops who is too slow for a corkscrew behind its end', () => {
  const [race, car] = at(99.9, 14, { soort: 'kurk', d: 100, len: 70 });
  const places: number[] = [];
  const said = run(race, 9, () => {
    if (car.vliegt) places.push(car.distance);
  });
  expect(said).toContain('TE LANGZAAM!');
  // The corkscrew covers 100 to 170 m, so whoever is dropped flies at least 3 m beyond its end.
  expect(Math.min(...places)).toBeGreaterThanOrEqual(173);
});

it('has no two checkpoints on one spot, and none where there is no plain road', () => {
  const [race] = at(
    0,
    0,
    { soort: 'schans', d: 360, gat: 30 },
    { soort: 'looping', d: 480, r: 13 },
  );
  const { cps } = runOf(race);
  // A Set drops equal values, so the sizes match only if no two checkpoints coincide.
  expect(new Set(cps).size).toBe(cps.length);
  for (const d of cps) expect(d < 230 || d > 422).toBe(true);
});

const TRACKS = CIRCUITS.filter(({ soort }) => soort === 'stadion');

it.each(TRACKS.map((def): [string, CircuitDef] => [def.naam, def]))(
  'gets everybody round %s',
  (_, def) => {
    let widest = 0;
    const met = new Set<string>();
    const race = driveStadium(def, ({ cars: [car], melding }) => {
      // Inside a loop or a roll, lateral is left out of the measured width.
      if (!car.loop && !car.rol) widest = Math.max(widest, Math.abs(car.lateral));
      if (melding) met.add(melding.tekst);
    });
    expect(race.cars.every(({ finished }) => finished)).toBe(true);
    expect(widest).toBeLessThanOrEqual(6.25);
    // Works both ways: the word must appear if the track has the stunt and stay away if it has
    // not. A track without a stunt list would fail, because undefined equals neither true nor
    // false.
    for (const [soort, word] of [
      ['looping', 'LOOPING!'],
      ['kurk', 'KURKENTREKKER!'],
      ['wand', 'WALLRIDE!'],
    ])
      expect(met.has(word)).toBe(def.stunt?.some((e) => e.soort === soort));
    // The fastest opponent is close to the track's own lap; the others arrive spread out.
    const [, first, ...others] = race.cars.map(({ finishTime }) => finishTime / 3);
    // A missing refRonde becomes 0, and the division then gives Infinity or NaN, so the test fails
    // instead of passing unnoticed.
    expect(first / (def.refRonde ?? 0)).toBeGreaterThan(0.95);
    expect(first / (def.refRonde ?? 0)).toBeLessThan(1.2);
    // Entry k of the joined list is the car just before others[k], so the opponents must finish
    // strictly in the order of race.cars.
    expect(others.every((t, k) => t > [first, ...others][k])).toBe(true);
  },
);

it('keeps its times in a book of its own', () => {
  const [def] = TRACKS;
  const race = newRace(def);
  registreerRecord(race, 92, 30, 1);
  const { rondes } = leesRecords();
  expect(rondes[def.id]).toBeUndefined();
  // The lap of 30 s is filed under the circuit's boek, and nothing under its id.
  expect(rondes[def.boek ?? ''].ronde).toBe(30);
  expect(C().medaille).toBeUndefined();
});
