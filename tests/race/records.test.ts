/*
 * Checks what stays in the store after a race, which is the best totals, laps and ghosts, and how
 * the clock of a race starts. The store is emptied before each test, since registreerRecord and
 * bewaarGeest write to it and leesRecords and laadGeest read it back. Totals are kept by circuit,
 * laps and level, but the best lap by circuit alone.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import { store } from '../../src/core/base/storage';
import { setUpRules } from '../../src/layers/step';
import { setState } from '../../src/race/model/state';
import type { RaceState } from '../../src/race/model/types';
import { flowState } from '../../src/race/rules/flow';
import {
  bewaarGeest,
  eraseOldRecords,
  laadGeest,
  leesRecords,
  registreerRecord,
  tekenRecordsHTML,
} from '../../src/race/rules/records';
import { newRace } from '../../src/race/setup/newrace';
import { PHYSICS, STAP, update } from '../../src/race/step';
import { circuitById } from '../../src/track/model/circuits';
import { fixChance } from '../chance';

fixChance();

setUpRules();

let race: RaceState;
/**
 * 48 numbers make whole places, whereas the 50 used further down end halfway through one.
 */
const lapRecord = (lengte: number) => ({ lengte, data: new Array(48).fill(1.23456), splits: null });

beforeEach(() => {
  for (const key of store.keys()) store.erase(key);
  race = newRace(circuitById('kust'));
  setState(race);
});

it('keeps the best race per laps and level, and the best lap of the circuit', () => {
  expect(registreerRecord(race, 170, 55, 3)).toEqual({ totaal: true, ronde: true, oud: undefined });
  // Total and lap are judged apart: 171 loses to 170, while 54 beats 55.
  expect(registreerRecord(race, 171, 54, 1)).toMatchObject({ totaal: false, ronde: true });
  // Another number of laps opens a new entry, so 290 is a best total. The lap of 57 still has to
  // beat the 54 from the shorter race.
  race.path.laps = 5;
  expect(registreerRecord(race, 290, 57, 2)).toMatchObject({ totaal: true, ronde: false });
  const { races, rondes } = leesRecords();
  expect(races['kust|3|medium']).toMatchObject({ tijd: 170, ronde: 55, pos: 3 });
  expect(Object.keys(races)).toHaveLength(2);
  expect(rondes.kust.ronde).toBe(54);
  expect(tekenRecordsHTML()).toContain('5 rondes · Medium · <em>4:50.00</em> · P2');
});

it('replaces a ghost only by a faster one', () => {
  bewaarGeest(race, lapRecord(61.2));
  // An equal time is not faster, so the first ghost stays, which its splits of null show.
  bewaarGeest(race, { ...lapRecord(61.2), splits: [1, 2, 3] });
  expect(laadGeest('kust')).toMatchObject({ lengte: 61.2, splits: null });
  bewaarGeest(race, lapRecord(61.19));
  expect(laadGeest('kust')?.lengte).toBe(61.19);
  // Saving rounds the numbers by their position in a place: 1.23456 becomes 1.235 as the first and
  // 1.23 as the second.
  expect(laadGeest('kust')?.data.slice(0, 2)).toEqual([1.235, 1.23]);
});

it.each([
  ['half a text', '{"lengte":61.2,"da'],
  ['no places', '{"lengte":61.2}'],
  ['words among the numbers', JSON.stringify({ ...lapRecord(61.2), data: Array(48).fill('1') })],
  ['half a place at the end', JSON.stringify({ ...lapRecord(61.2), data: Array(50).fill(1) })],
  ['a lap in no time', JSON.stringify(lapRecord(0))],
])('races without a ghost that is broken, and replaces it: %s', (_, stored) => {
  store.write('mervald-gt-geest-kust', stored);
  expect(flowState(race).geest).toBeNull();
  // 75 is slower than the 61.2 in the broken texts, so it is kept only if those do not count as a
  // ghost.
  bewaarGeest(race, lapRecord(75));
  expect(laadGeest('kust')?.lengte).toBe(75);
});

it('keeps nothing of a race in which the computer drove for the player', () => {
  race.introT = 0;
  race.countdown = 0;
  race.selfDriving = true;
  // A single step with the computer at the wheel spoils the race for good; switching it off
  // afterwards does not help.
  update(STAP);
  race.selfDriving = false;
  expect(registreerRecord(race, 170, 55, 1)).toMatchObject({ totaal: false, ronde: false });
  bewaarGeest(race, lapRecord(50));
  expect(leesRecords().races).toEqual({});
  expect(laadGeest('kust')).toBeNull();
});

it('clears times of an earlier way of driving once', () => {
  registreerRecord(race, 170, 55, 3);
  bewaarGeest(race, lapRecord(55));
  eraseOldRecords();
  expect([leesRecords().races, laadGeest('kust')]).toEqual([{}, null]);
  // A record made after the clearing has to survive the second call.
  registreerRecord(race, 170, 55, 3);
  eraseOldRecords();
  expect(Object.keys(leesRecords().races)).toHaveLength(1);
});

it('a race waits for its start, counts down, and goes on when a feature fails', () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
  const { parts } = PHYSICS;
  const broken = {
    name: 'broken',
    run: () => {
      throw new Error('broken');
    },
  };
  // The failing part comes first, so the others run only if its error is caught.
  PHYSICS.set([broken, ...parts]);
  const clock = (seconds: number) => {
    for (let i = 0; i < seconds / STAP; i++) update(STAP);
    return race.raceTime;
  };
  expect(clock(1)).toBe(0);
  // The countdown has not moved, because it waits for the intro to end.
  expect(race.countdown).toBe(3.4);
  race.introT = 0;
  expect(clock(3.3)).toBe(0);
  // Of these 1.1 s the countdown takes the last 0.1, which leaves 1 s of racing.
  expect(clock(1.1)).toBeCloseTo(1, 1);
  race.pauze = true;
  expect(clock(1)).toBeCloseTo(1, 1);
  expect(warn).toHaveBeenCalledTimes(1);
  // PHYSICS is shared, so its own parts are put back.
  PHYSICS.set(parts);
  warn.mockRestore();
});
