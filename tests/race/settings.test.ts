import { beforeEach, describe, expect, it } from 'vitest';
import { C } from '../../src/career/career';
import { bewaarKeuze, type Keuze, keuze, leenKeuze } from '../../src/core/settings';
import { winkel } from '../../src/core/storage';
import { herstelKeuze, raceNiveau, raceRondes, raceWeer } from '../../src/race/setup/settings';

const SLEUTEL = 'tijdrit-keuze';
const begin = { ...keuze };

/** A page start with this stored record. */
function start(bewaard: unknown): Keuze {
  for (const veld of Object.keys(keuze) as (keyof Keuze)[]) delete keuze[veld];
  Object.assign(keuze, begin);
  winkel.schrijf(SLEUTEL, typeof bewaard === 'string' ? bewaard : JSON.stringify(bewaard));
  herstelKeuze();
  return keuze;
}

const opgeslagen = (): Partial<Keuze> => JSON.parse(winkel.lees(SLEUTEL) ?? '{}');

beforeEach(() => {
  for (const sleutel of winkel.sleutels()) winkel.wis(sleutel);
  winkel.schrijf('gk-niv-v125', '1');
  C().alles = true;
});

describe('the stored settings', () => {
  it.each<[string, object, Partial<Keuze>]>([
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
  ])('%s', (_wat, bewaard, verwacht) => {
    expect(start(bewaard)).toEqual({ ...begin, volMotor: 5, ...verwacht });
  });

  it('that cannot be read are kept aside before the next save', () => {
    expect(start('{"type":"gt"').type).toBe('formule');
    bewaarKeuze();
    expect(winkel.lees(`${SLEUTEL}-reserve`)).toBe('{"type":"gt"');
  });

  it('stay the own ones while something borrows them', () => {
    start({ type: 'gt', niveau: 'hard' });
    const uitdaging = leenKeuze({ type: 'rally', niveau: 'easy' });
    const film = leenKeuze({ type: 'hyper', weer: 'regen' });
    keuze.naam = 'Ank';
    bewaarKeuze();
    expect(opgeslagen()).toMatchObject({ type: 'gt', niveau: 'hard', naam: 'Ank' });
    expect(opgeslagen().weer).toBeUndefined();
    uitdaging();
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
