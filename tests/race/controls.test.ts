import { beforeEach, describe, expect, it, vi } from 'vitest';
import { keuze } from '../../src/core/base/settings';
import { setUpButtons } from '../../src/layers/buttons';
import { setUpRules } from '../../src/layers/step';
import { pressAt, pressKey, pressPad } from '../../src/race/controls/buttons';
import { fingerDown, fingerMoves, fingerUp, keys, letGo } from '../../src/race/controls/held';
import { readInput, startInput } from '../../src/race/controls/input';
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

it('the ball of the hand, which comes down beside the thumb, steers neither now nor later', () => {
  keuze.besturing = 'mobiel';
  const on = surfaceOf(race, 844, 390);
  fingerDown(1, 100, 250, on);
  fingerMoves(1, 200, 250);
  fingerDown(2, 60, 370, on);
  fingerMoves(2, 52, 372);
  expect(readInput().steer).toBe(1);
  // The thumb comes down anew.
  fingerUp(1);
  expect(readInput().steer).toBe(0);
  fingerDown(3, 100, 250, on);
  fingerMoves(3, 0, 250);
  fingerMoves(2, 60, 370);
  expect(readInput().steer).toBe(-1);
  // A finger that changes places with it goes on from where it is.
  fingerDown(4, 100, 250, on);
  fingerUp(3);
  fingerMoves(4, 150, 250);
  expect(readInput().steer).toBe(0);
  fingerMoves(4, 250, 250);
  expect(readInput().steer).toBe(1);
});

it('a controller with a worn stick lies idle beside the keys until somebody turns it', () => {
  const pad = { connected: true, axes: [0.2], buttons: [] };
  vi.stubGlobal('navigator', { getGamepads: () => [null, pad] });
  const steers = (key?: string): [number, boolean] => {
    keys.clear();
    if (key) keys.add(key);
    const { steer, analoog } = readInput();
    return [steer, analoog];
  };
  expect(steers('ArrowRight')).toEqual([1, false]);
  expect(steers()).toEqual([0, false]);
  pad.axes[0] = -1;
  expect(steers()).toEqual([-1, true]);
  pad.axes[0] = 0.2;
  expect(steers()[0]).toBeGreaterThan(0);
  vi.unstubAllGlobals();
});

it('a controller that goes away pauses the race of whoever drove with it', () => {
  const pad = { connected: true, axes: [0], buttons: [] };
  let goesAway = (): void => {};
  const on = (kind: string, listener: () => void): void => {
    if (kind === 'gamepaddisconnected') goesAway = listener;
  };
  vi.stubGlobal('navigator', { getGamepads: () => [pad] });
  vi.stubGlobal('window', { addEventListener: on });
  vi.stubGlobal('document', { addEventListener: () => {} });
  startInput();
  race.introT = race.countdown = 0;
  const pausesAfter = (steer: number): boolean => {
    pad.axes[0] = steer;
    readInput();
    goesAway();
    return race.pauze;
  };
  expect([pausesAfter(0), pausesAfter(1)]).toEqual([false, true]);
  vi.unstubAllGlobals();
});

it("Ctrl is the item's key and leaves the others alone; Ctrl+R and Cmd are the browser's", () => {
  const listeners: Record<string, (e: object) => void> = {};
  const on = (kind: string, listener: (e: object) => void): void => {
    listeners[kind] = listener;
  };
  vi.stubGlobal('Element', class {});
  vi.stubGlobal('window', { addEventListener: () => {} });
  vi.stubGlobal('document', {
    addEventListener: on,
    documentElement: { classList: { contains: () => true } },
  });
  startInput();
  race.introT = race.countdown = 0;
  /** Whether the race takes the key: then the browser doesn't get it. */
  const takes = (code: string, more: Partial<KeyboardEvent> = {}): boolean => {
    const preventDefault = vi.fn();
    listeners.keydown({ code, key: code, preventDefault, ...more });
    return preventDefault.mock.calls.length > 0 && keys.has(code);
  };
  const ctrlKey = true;
  expect(['ArrowUp', 'KeyC', 'KeyD'].map((code) => takes(code, { ctrlKey }))).toEqual(
    Array(3).fill(true),
  );
  expect(race.camMode).not.toBe('chase');
  expect(takes('KeyR')).toBe(true);
  keys.clear();
  expect([takes('KeyR', { ctrlKey }), takes('KeyC', { metaKey: true })]).toEqual([false, false]);
  takes('KeyW');
  // Its own release is never heard.
  listeners.keyup({ code: 'MetaLeft', key: 'Meta', preventDefault: () => {} });
  expect(keys.size).toBe(0);
  vi.unstubAllGlobals();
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
