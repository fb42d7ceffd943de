/*
 * Drives a race step by step, then lets showRecorded put the cars back at an earlier moment and
 * compares them with what was noted on the way. The tests share one race variable, filled anew
 * before each of them. The race also goes to setState, because update is given no more than the
 * time step.
 */
import { beforeEach, describe, expect, it } from 'vitest';
import { itemStart } from '../../src/items/boxes';
import { setUpRules } from '../../src/layers/step';
import { setState } from '../../src/race/model/state';
import type { RaceState } from '../../src/race/model/types';
import { herhaalDuur, showRecorded } from '../../src/race/rules/recording';
import { newRace } from '../../src/race/setup/newrace';
import { STAP, update } from '../../src/race/step';
import { CIRCUITS, circuitById } from '../../src/track/model/circuits';
import { fixChance } from '../chance';

fixChance();

setUpRules();

describe('the recording of a race', () => {
  let race: RaceState;
  const drive = (seconds: number, each = () => {}): void => {
    for (let t = 0; t < seconds; t += STAP) {
      update(STAP);
      each();
    }
  };
  const start = (circuit: string): void => {
    race = newRace(circuitById(circuit), { selfDriving: true });
    Object.assign(race, { introT: 0, countdown: 0 });
    itemStart(race);
    setState(race);
  };
  beforeEach(() => start('kust'));

  it('brings every car back to where it was, in any order', () => {
    const seen: { t: number; places: number[][] }[] = [];
    drive(9, () => {
      // Plain numbers are copied here, because showRecorded later writes to these same car
      // objects.
      const places = race.cars.map((c) => [c.distance, c.lateral, c.heading, c.driftHoek]);
      seen.push({ t: race.raceTime, places });
    });
    // showRecorded counts from the start of the recording, so the time of the first noted step is
    // taken off.
    const first = seen[0].t;
    // Jumping back and forth shows whether a result leans on the moment shown before it.
    for (const nr of [1000, 30, 700, 701]) {
      showRecorded(race, seen[nr].t - first, 0);
      race.cars.forEach((c, k) => {
        const [distance, lateral, heading, drift] = seen[nr].places[k];
        expect(Math.abs(c.distance - distance)).toBeLessThan(0.1);
        expect(Math.abs(c.lateral - lateral)).toBeLessThan(0.05);
        expect(Math.abs(c.heading - heading)).toBeLessThan(0.02);
        expect(Math.abs(c.driftHoek - drift)).toBeLessThan(0.03);
      });
    }
  });

  it('shows a spin from its beginning, never backwards', () => {
    drive(3);
    const hit = race.raceTime;
    const { it } = race.cars[0];
    if (!it) throw new Error('this race has items');
    Object.assign(it, { spin: 1.2, spinDuur: 1.2, hop: 1 });
    drive(2);
    const turned: number[] = [];
    for (let t = hit - 0.2; t < hit + 1.4; t += 0.01) {
      showRecorded(race, t - STAP, 0);
      // The share of the spin that is done: 0.3 s left of 1.2 gives 0.75, and no spin gives 0.
      turned.push(it.spin > 0 ? 1 - it.spin / it.spinDuur : 0);
    }
    // Falling to 0 is the end of the spin, so only a lower value above 0 counts as turning back.
    const back = turned.filter((u, k) => k > 0 && u > 0 && u < turned[k - 1]);
    expect(Math.max(...turned)).toBeGreaterThan(0.9);
    expect(back).toEqual([]);
  });

  it('exists after two seconds of racing on the ground, and never of a stunt track', () => {
    drive(1.5);
    expect(herhaalDuur(race)).toBe(0);
    drive(1);
    expect(herhaalDuur(race)).toBeCloseTo(2.5, 0);
    start(CIRCUITS.find(({ soort }) => soort === 'stunt')?.id ?? '');
    drive(4);
    expect(herhaalDuur(race)).toBe(0);
  });
});
