/*
 * Takes a car over a sector gate by setting its distance and the race clock by hand, then checks
 * the time that is told and the best time that is stored. `pass` calls `sectorStap` once before
 * the line and once after it, and the listener put into `GATE_TIMES` collects the result in
 * `told`. Records stay in the store between laps, so the order of the `pass` calls in a test
 * decides what each is compared with.
 */
import { beforeEach, expect, it, test } from 'vitest';
import { store } from '../../src/core/base/storage';
import { setUpRules } from '../../src/layers/step';
import type { RaceState } from '../../src/race/model/types';
import {
  GATE_TIMES,
  type GateTime,
  gk222Fmt,
  passCheckpoint,
  sectorStap,
} from '../../src/race/rules/splits';
import { newRace } from '../../src/race/setup/newrace';
import { circuitById } from '../../src/track/model/circuits';
import { sectorGates } from '../../src/track/road/sectorgates';

setUpRules();

const KEY = 'gk222-split-kust|medium';
const def = circuitById('kust');
let race: RaceState;
let told: GateTime[];

/** Drives past the first gate, so many seconds after the lap began; returns what it tells. */
function pass(t: number, step = 1): GateTime | undefined {
  const [{ line }] = sectorGates(race.path, def);
  const [car] = race.cars;
  told.length = 0;
  // Half a step before the line, so the second call sees the car half a step beyond it: with step
  // 1 from -0.5 to +0.5.
  car.distance = line - step / 2;
  sectorStap(race);
  race.raceTime = car.lapStart + t;
  car.distance += step;
  sectorStap(race);
  return told[0];
}

beforeEach(() => {
  for (const key of store.keys()) store.erase(key);
  race = newRace(def);
  told = [];
  GATE_TIMES.set([{ name: 'test', run: (time) => told.push(time) }]);
});

it('compares every lap with the best one at that gate, and keeps only better ones', () => {
  race.cars[0].lapStart = 100;
  expect(pass(32.41)).toMatchObject({ tijd: '32.41', verschil: '', kleur: '#facc15' });
  expect(pass(32)).toMatchObject({ verschil: '-0.41', kleur: '#22c55e' });
  expect(pass(32.2)).toMatchObject({ verschil: '+0.20', kleur: '#ef4444' });
  // An equal time counts as no loss: 32 - 32 gives `-0.00` in green.
  expect(pass(32)).toMatchObject({ verschil: '-0.00', kleur: '#22c55e' });
  expect(JSON.parse(store.read(KEY) ?? '')).toEqual({ s1: 32 });
  race = newRace(def);
  race.niveau = 'easy';
  // The key holds the level, so the 32 of medium is no measure for easy.
  expect(pass(40)?.verschil).toBe('');
});

test.each([['"no record"'], ['{"s1":"fast"}'], ['{"s1":-3}'], ['[1'], ['{"s1":null}']])(
  'stored %s counts as no time',
  (text) => {
    store.write(KEY, text);
    expect(pass(30)?.verschil).toBe('');
    expect(JSON.parse(store.read(KEY) ?? '').s1).toBe(30);
  },
);

it('neither times a car that is put elsewhere, nor keeps what the computer drove', () => {
  // A step of 70 in one go counts as a car that was moved over the line, not driven.
  expect(pass(30, 70)).toBeUndefined();
  race.selfDriving = true;
  expect(pass(30)?.tijd).toBe('30.00');
  expect(store.read(KEY)).toBeNull();
});

it('keeps a time for each checkpoint of a stunt track', () => {
  race.raceTime = 65.03;
  expect(passCheckpoint(race, 3)).toMatchObject({ tijd: '1:05.03', verschil: '' });
  race.raceTime = 66;
  expect(passCheckpoint(race, 4).verschil).toBe('');
  expect(passCheckpoint(race, 3).verschil).toBe('+0.97');
});

// 59.996 rounds up to a whole minute, which must carry over instead of showing 60.00.
test.each([
  [58.2, '58.20'],
  [59.996, '1:00.00'],
  [65.03, '1:05.03'],
])('%f seconds read %s', (t, text) => expect(gk222Fmt(t)).toBe(text));
