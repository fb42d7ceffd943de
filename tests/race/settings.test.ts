/*
 * Runs stored choices through a page start and checks what comes out in the shared `keuze` object.
 * `start` resets that object, writes a record to the store and restores from it; the tests then
 * read `keuze` itself, the store, or the laps, level and weather that a race would get. Both
 * `keuze` and the store outlive a test, so the store is emptied before each one and each test
 * begins with `start`.
 */
import { beforeEach, describe, expect, it } from 'vitest';
import { C } from '../../src/career/career';
import { bewaarKeuze, borrowSettings, keuze, type Settings } from '../../src/core/base/settings';
import { store } from '../../src/core/base/storage';
import { raceNiveau, raceRondes, raceWeer, restoreSettings } from '../../src/race/setup/settings';

const KEY = 'tijdrit-keuze';
const begin = { ...keuze };

/** A page start with this stored record. */
function start(kept: unknown): Settings {
  // Optional fields such as `weer` are absent from `begin`, so assigning alone would leave the
  // value of an earlier test in place.
  for (const field of Object.keys(keuze) as (keyof Settings)[]) delete keuze[field];
  Object.assign(keuze, begin);
  store.write(KEY, typeof kept === 'string' ? kept : JSON.stringify(kept));
  restoreSettings();
  return keuze;
}

const stored = (): Partial<Settings> => JSON.parse(store.read(KEY) ?? '{}');

beforeEach(() => {
  for (const key of store.keys()) store.erase(key);
  store.write('gk-niv-v125', '1');
  C().alles = true;
});

describe('the stored settings', () => {
  it.each<[string, object, Partial<Settings>]>([
    ['laps as a text', { rondes: '5' }, { rondes: 5 }],
    ['laps that are no choice', { rondes: 4 }, { rondes: undefined }],
    ['the mode', { modus: 'officieel' }, { modus: 'oefen' }],
    ['a car that is not there', { type: 'constructor' }, { type: 'formule' }],
    ['the monster truck', { type: 'divez', s3divez: true }, { type: 'divez', s3divez: true }],
    ['too heavy a quality', { kwaliteit: 'ultra' }, { kwaliteit: 'auto' }],
    ['a long name', { naam: 'x'.repeat(30) }, { naam: 'x'.repeat(18) }],
    [
      'volumes',
      { volMuziek: 99, volEffecten: '3' },
      { volMuziek: 10, volEffecten: undefined, volMotor: 5 },
    ],
    ['looks', { cos: { velg: 'ster', wrap: 3 } }, { cos: { velg: 'ster' } }],
  ])('%s', (_what, kept, expected) => {
    // `toEqual` takes a field that is undefined for a missing one, so `rondes: undefined` means
    // that the stored 4 was dropped.
    expect(start(kept)).toEqual({ ...begin, volMotor: 5, ...expected });
  });

  it('that cannot be read are kept aside before the next save', () => {
    expect(start('{"type":"gt"').type).toBe('formule');
    bewaarKeuze();
    expect(store.read(`${KEY}-reserve`)).toBe('{"type":"gt"');
  });

  it('stay the own ones while something borrows them', () => {
    start({ type: 'gt', niveau: 'hard' });
    const challenge = borrowSettings({ type: 'rally', niveau: 'easy' });
    const film = borrowSettings({ type: 'hyper', weer: 'regen' });
    keuze.naam = 'Ank';
    bewaarKeuze();
    // Saving in the middle of two loans writes the own car and level, but does take the new name,
    // which neither loan covers.
    expect(stored()).toMatchObject({ type: 'gt', niveau: 'hard', naam: 'Ank' });
    expect(stored().weer).toBeUndefined();
    challenge();
    // The first loan ends while the second still runs: the car stays `hyper`, and the level,
    // borrowed by the first alone, returns to `hard`.
    expect(keuze).toMatchObject({ type: 'hyper', niveau: 'hard' });
    film();
    expect(keuze).toMatchObject({ type: 'gt', naam: 'Ank' });
    expect(keuze.weer).toBeUndefined();
  });
});

it('an official race has three laps on medium in the dry', () => {
  start({ rondes: 10, niveau: 'prof', weer: 'regen' });
  expect([raceRondes(), raceNiveau(), raceWeer('kust')]).toEqual([10, 'prof', 'regen']);
  expect(raceWeer('ijsland')).toBe('droog');
  keuze.modus = 'officieel';
  expect([raceRondes(), raceNiveau(), raceWeer('kust')]).toEqual([3, 'medium', 'droog']);
});

it('a locked level gives the highest open one', () => {
  start({ niveau: 'extreme' });
  C().alles = false;
  expect(raceNiveau()).toBe('medium');
});
