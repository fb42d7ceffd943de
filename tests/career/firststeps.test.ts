/*
 * Checks which first steps count as already shown, for new players, old players and damaged
 * records. Each case prepares the career or the stored record, sets the query of the address,
 * starts the first steps and compares the whole record.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import { C, eraseCareer } from '../../src/career/career';
import { gk154, gk154Zet, markRaced, startFirstSteps } from '../../src/career/firststeps';
import { store } from '../../src/core/base/storage';

const KEY = 'gk-v154';
/**
 * The record of somebody who needs to be shown nothing more.
 */
const ALL = { welkom: 1, tour: 1, proef: 1, v1: 1 };

beforeEach(() => {
  // Takes away the `location` that the case before put there.
  vi.unstubAllGlobals();
  eraseCareer();
  for (const key of store.keys()) store.erase(key);
});

it.each<[string, () => void, string, object]>([
  ['a first start', () => {}, '', {}],
  ['a player with a career', () => Object.assign(C(), { xp: 5 }), '', ALL],
  ['a player who raced once, and came last', markRaced, '', ALL],
  ['garbage', () => store.write(KEY, '[1,'), '', {}],
  ['a step already taken', () => store.write(KEY, '{"welkom":1}'), '', { welkom: 1 }],
  ['"tour=1" for an old player', markRaced, '?tour=1', { v1: 1 }],
  [
    '"tour=1" after a friend was invited',
    () => store.write(KEY, '{"welkom":1,"tour":1,"deelEerst":1,"deelDag":"2026-01-02"}'),
    '?tour=1',
    { v1: 1, deelEerst: 1, deelDag: '2026-01-02' },
  ],
])('knows what %s still has to be shown', (_, before, search, record) => {
  // Has to come before the start, which reads what is prepared here.
  before();
  vi.stubGlobal('location', { search });
  startFirstSteps();
  expect(gk154()).toEqual(record);
});

it('keeps what others wrote into the record', () => {
  store.write(KEY, '{"later":3}');
  // Setting one step adds to the stored record and keeps keys it does not know.
  expect(gk154Zet('tour', 1)).toEqual({ later: 3, tour: 1 });
  expect(gk154()).toEqual({ later: 3, tour: 1 });
});
