/*
 * Feeds made-up sensor angles to the tilt steering and reads back how far the car steers. `held`
 * works out the two angles for a way of holding the phone, `hold` sends them for about a second on
 * a mocked clock, and `steer` reads the input repeatedly before it takes the value. The order
 * matters: how the phone is held before `countdown` reaches 0 becomes straight ahead, and later
 * turns are measured from there.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { keuze } from '../../src/core/base/settings';
import { setUpButtons } from '../../src/layers/buttons';
import { setUpRules } from '../../src/layers/step';
import { fingerDown, letGo } from '../../src/race/controls/held';
import { readInput } from '../../src/race/controls/input';
import { surfaceOf } from '../../src/race/controls/surface';
import { STEERING, tiltSample } from '../../src/race/controls/tilt';
import { setState } from '../../src/race/model/state';
import type { RaceState } from '../../src/race/model/types';
import { newRace } from '../../src/race/setup/newrace';
import { circuitById } from '../../src/track/model/circuits';

setUpRules();
setUpButtons();

/** The angles that a phone tells, lying on its side and leaning back, turned like a wheel (degrees). */
function held(turned: number, leans: number, screen: 90 | 270): [number, number] {
  const rad = Math.PI / 180;
  // With the phone on its other side both directions in the plane of the screen swap; the lean
  // stays the same.
  const side = screen === 90 ? 1 : -1;
  // Which way is up, in the phone's own directions.
  const x = side * Math.cos(turned * rad) * Math.cos(leans * rad);
  const y = side * Math.sin(turned * rad) * Math.cos(leans * rad);
  const z = Math.sin(leans * rad);
  // At screen 90, leaning 35 without a turn gives gamma -55 and beta 0. Past upright, from 4 to
  // -4, gamma leaps from -86 to 86 and beta from 0 to 180, though the phone hardly moved.
  const gamma = Math.atan(-x / z);
  const beta = Math.atan2(y, z / Math.cos(gamma));
  return [beta / rad, gamma / rad];
}

describe('a phone that is tilted', () => {
  let race: RaceState;
  let now = 0;
  const hold = (turned: number, leans = 35, screen: 90 | 270 = 90): void => {
    for (let k = 0; k < 60; k++) {
      now += 16;
      tiltSample(...held(turned, leans, screen), screen);
    }
  };
  const steer = (): number => {
    for (let k = 0; k < 30; k++) readInput();
    return readInput().steer;
  };

  beforeEach(() => {
    vi.spyOn(performance, 'now').mockImplementation(() => now);
    keuze.besturing = 'mobiel';
    letGo();
    race = newRace(circuitById('kust'));
    setState(race);
    race.introT = 0;
    STEERING.choose('kantel');
  });

  it.each([
    [90, 2],
    [270, 2],
    [90, 40],
  ] as const)(
    'drives straight as it was held before green, screen at %i, leaning %i',
    (s, leans) => {
      hold(20, leans, s);
      race.countdown = 0;
      hold(20, leans, s);
      expect(steer()).toBe(0);
      // 12 degrees more: 9.5 of the 19.5 between the first effect and full lock.
      hold(32, leans, s);
      expect(steer()).toBeCloseTo(0.487, 2);
      // 40 degrees back from the 20 that counts as straight, well beyond the 22 for full lock.
      hold(-20, leans, s);
      expect(steer()).toBeLessThan(-0.9);
    },
  );

  it('doesn’t jump when it is held upright', () => {
    hold(0, 4);
    race.countdown = 0;
    hold(10, 4);
    const before = steer();
    hold(10, -4);
    expect(steer()).toBeCloseTo(before, 2);
  });

  it('gives the stick back at once when its sensors fall silent, and to a finger that holds it', () => {
    hold(0);
    race.countdown = 0;
    expect(surfaceOf(race, 800, 390).zones.stick).toBeUndefined();
    // No sample arrives in these 700 ms, which is long enough to count as silence.
    now += 700;
    const on = surfaceOf(race, 800, 390);
    expect(on.zones.stick).toBeDefined();
    fingerDown(1, 90, 300, on);
    hold(30);
    expect(steer()).toBe(0);
    letGo();
    expect(steer()).toBeCloseTo(1);
  });
});
