import { beforeEach, describe, expect, it } from 'vitest';
import { store } from '../../src/core/base/storage';
import { setUpRules } from '../../src/layers/step';
import type { RaceState } from '../../src/race/model/types';
import { flowStap, flowState, ghostPlace } from '../../src/race/rules/flow';
import { friendIn, takeUp } from '../../src/race/rules/friend';
import { laadGeest } from '../../src/race/rules/records';
import { newRace } from '../../src/race/setup/newrace';
import { circuitById } from '../../src/track/model/circuits';

setUpRules();

describe('sectors and the ghost', () => {
  let race: RaceState;
  /** Drives laps at an even pace, so many seconds each. */
  const drive = (...laps: number[]): void => {
    const [car] = race.cars;
    const L = race.path.totalLength;
    for (const seconds of laps) {
      const steps = Math.round(seconds * 30);
      for (let k = 1; k <= steps; k++) {
        race.raceTime += seconds / steps;
        car.distance = (car.ronde - 1) * L + (k / steps) * (L - 0.01);
        flowStap(race, seconds / steps);
      }
      car.lastLap = seconds;
      car.lapTimes.push(seconds);
      car.lapStart = race.raceTime;
      car.ronde++;
      car.distance = (car.ronde - 1) * L;
      flowStap(race, 0);
    }
  };

  beforeEach(() => {
    store.erase('mervald-gt-geest-kust');
    race = newRace(circuitById('kust'), {});
    Object.assign(race, { introT: 0, countdown: 0 });
    Object.assign(race.cars[0], { distance: 0, lapStart: 0 });
  });

  it('compares each sector with the best lap', () => {
    drive(60);
    expect(flowState(race).chip?.tekst).toBe('S3  1:00.00');
    drive(57);
    expect(flowState(race).chip).toMatchObject({ tekst: 'S3  57.00  -3.00', kleur: '#22c55e' });
    drive(58);
    expect(flowState(race).chip).toMatchObject({ tekst: 'S3  58.00  +1.00', kleur: '#ef4444' });
  });

  it('races the fastest lap, which only a faster one replaces', () => {
    drive(62);
    expect(flowState(race).geest?.lengte).toBe(62);
    drive(62.3);
    expect(flowState(race).geest?.lengte).toBe(62);
    drive(61.5);
    expect(flowState(race).geest?.lengte).toBe(61.5);
    race.raceTime += 61.5 / 2;
    const at = ghostPlace(race);
    const L = race.path.totalLength;
    expect(at?.distance).toBeCloseTo(3.5 * L, -1);
    race.raceTime += 40;
    expect(ghostPlace(race)).toBeNull();
  });

  it('races a friend’s lap on its circuit, and still keeps the own one', () => {
    const L = race.path.totalLength;
    const data = [0, 0, 0, 0, 50, L, 0, 0];
    const friend = { circuit: 'kust', naam: 'Noor', lengte: 50, type: 'gt', data, van: null };
    takeUp({ ...friend, circuit: 'berg' });
    expect(friendIn(race)).toBeNull();
    takeUp(friend);
    drive(62);
    expect(laadGeest('kust')?.lengte).toBe(62);
    race.raceTime += 25;
    expect(ghostPlace(race)?.distance).toBeCloseTo(1.5 * L, 3);
  });
});
