import { beforeEach, describe, expect, it } from 'vitest';
import { keuze } from '../../src/core/base/settings';
import { setUpButtons } from '../../src/layers/buttons';
import { setUpRules } from '../../src/layers/step';
import { pressAt, pressKey, pressPad } from '../../src/race/controls/buttons';
import { fingerDown, fingerMoves, keys, letGo } from '../../src/race/controls/held';
import { readInput } from '../../src/race/controls/input';
import { surfaceOf } from '../../src/race/controls/surface';
import { showMessage } from '../../src/race/model/feedback';
import { setState } from '../../src/race/model/state';
import type { RaceMessage, RaceState } from '../../src/race/model/types';
import { newRace } from '../../src/race/setup/newrace';
import { circuitById } from '../../src/track/model/circuits';

setUpRules();

let race: RaceState;

setUpButtons();
beforeEach(() => {
  Object.assign(keuze, { besturing: 'desktop', stijl: 'makkelijk', camera: 'chase' });
  letGo();
  race = newRace(circuitById('kust'));
  setState(race);
});

describe('a press', () => {
  it('of Space starts the race and fires a boost only afterwards', () => {
    pressKey(race, 'Space');
    expect([race.introT, race.boost.vraag]).toEqual([0, false]);
    pressKey(race, 'Space');
    expect(race.boost.vraag).toBe(true);
  });

  it('of Start on a controller begins the race, then opens and closes the pause', () => {
    const seen = [1, 2, 3].map(() => {
      pressPad(race, 9);
      return [race.introT, race.pauze];
    });
    expect(seen).toEqual([
      [0, false],
      [0, true],
      [0, false],
    ]);
  });

  it('of the camera counts on its button, and not while the race is paused or over', () => {
    const camera = (): string => {
      const on = surfaceOf(race, 1280, 720);
      pressAt(race, on, on.w - 0.03 * on.w - 56 - 14 - 22, 38);
      pressKey(race, 'KeyC');
      return race.camMode;
    };
    expect(camera()).toBe('chase');
    race.introT = 0;
    race.pauze = true;
    expect(camera()).toBe('chase');
    race.pauze = false;
    const moved = camera();
    expect(moved).not.toBe('chase');
    race.raceDone = true;
    expect(camera()).toBe(moved);
  });
});

// A phone on its side: the places follow from its size.
it.each<[string, 'makkelijk' | 'pro', [number, number][], object]>([
  ['nobody', 'makkelijk', [], { gas: 1, steer: 0 }],
  ['the brake', 'makkelijk', [[790, 340]], { gas: 0, rem: 1, boost: false }],
  ['the boost', 'makkelijk', [[690, 330]], { gas: 1, boost: true }],
  [
    'both pads',
    'pro',
    [
      [60, 330],
      [160, 330],
    ],
    { gas: 0, steer: 0 },
  ],
  [
    'the gas and the left pad',
    'pro',
    [
      [780, 300],
      [60, 330],
    ],
    { gas: 1, steer: -1 },
  ],
])('fingers on %s (%s) drive', (_where, stijl, points, wanted) => {
  Object.assign(keuze, { besturing: 'mobiel', stijl });
  race.introT = 0;
  const on = surfaceOf(race, 844, 390);
  points.forEach(([x, y], id) => {
    fingerDown(id, x, y, on);
  });
  expect(readInput()).toMatchObject(wanted);
});

it('a finger that steers goes on steering over the brake', () => {
  keuze.besturing = 'mobiel';
  fingerDown(1, 100, 300, surfaceOf(race, 844, 390));
  fingerMoves(1, 790, 340);
  expect(readInput()).toMatchObject({ steer: 1, rem: 0, analoog: true });
});

it('keys add up: left and right cancel out, both pedals may be down', () => {
  for (const code of ['ArrowLeft', 'KeyD', 'KeyW', 'ShiftLeft']) keys.add(code);
  expect(readInput()).toMatchObject({ steer: 0, gas: 1, rem: 1, forward: -1 });
});

describe('the one message', () => {
  const lap: RaceMessage = { tekst: 'lap', sub: '1:11', t: 2.6, kind: 'lap' };
  const last: RaceMessage = { tekst: 'last lap', sub: 'boost', t: 2.8, kind: 'lap' };
  const passed: RaceMessage = { tekst: 'passed', sub: 'P3', t: 1.4, kind: 'moment' };
  const camera: RaceMessage = { tekst: 'camera', t: 1.2 };

  it.each<[string, RaceMessage, RaceMessage, boolean, string]>([
    ['news of a lap stays before what passes', lap, passed, false, 'lap 1:11'],
    ['coins join it', lap, passed, true, 'lap 1:11 · P3'],
    ['old news goes', { ...lap, t: 0.9 }, passed, false, 'passed P3'],
    ['two pieces of news share their lines', lap, last, false, 'last lap 1:11 · boost'],
    ['what the player asks for shows at once', lap, camera, false, 'camera '],
  ])('%s', (_rule, first, second, joins, wanted) => {
    showMessage(race, first);
    showMessage(race, second, joins);
    expect(`${race.melding?.tekst} ${race.melding?.sub ?? ''}`).toBe(wanted);
  });
});
