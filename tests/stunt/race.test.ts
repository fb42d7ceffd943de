import { beforeEach, describe, expect, it } from 'vitest';
import { stuntPlayer } from '../../dev/stuntdriver';
import { setUpRules } from '../../src/layers/step';
import { setState } from '../../src/race/model/state';
import type { RaceState } from '../../src/race/model/types';
import { spelerPositie } from '../../src/race/rules/events';
import { setKinds } from '../../src/race/setup/kinds';
import { newRace, type RaceLinks } from '../../src/race/setup/newrace';
import { STAP, update } from '../../src/race/step';
import { stuntCircuits } from '../../src/stunt/circuits';
import { s3Terug } from '../../src/stunt/race/carstep';
import { STUNT_RACE } from '../../src/stunt/race/kind';
import { isTruck, MOMENTS, type Truck } from '../../src/stunt/race/model';

const unseen = (): never => {
  throw new Error('nothing is drawn here');
};

function start(links: RaceLinks = {}): { race: RaceState; trucks: Truck[] } {
  const race = newRace(stuntCircuits()[0], { finishRace: () => {}, ...links });
  setState(race);
  race.introT = 0;
  race.countdown = 0;
  return { race, trucks: race.cars.filter(isTruck) };
}

/** Puts a truck somewhere on the road. */
function put({ s3a: a }: Truck, s: number, x: number, v: number): void {
  Object.assign(a, { s, x, v, vx: 0 });
}

beforeEach(() => {
  setUpRules();
  setKinds([{ ...STUNT_RACE, camera: unseen, world: unseen }]);
});

describe('a stunt race', () => {
  it('is won by a clean run, with every checkpoint told', () => {
    const heard: string[] = [];
    MOMENTS.set([{ name: 'test', run: ({ kind }) => heard.push(kind) }]);
    const { race, trucks } = start({ readInput: stuntPlayer() });
    while (race.raceTime < 400 && !race.cars.every((c) => c.finished)) update(STAP);
    MOMENTS.set([]);
    const [mine, ...others] = race.cars.map((c) => c.finishTime);
    expect(trucks.map((t) => t.s3a.gevallen)).toEqual([0, 0, 0, 0, 0]);
    expect(Math.min(...others) - mine).toBeGreaterThan(8);
    expect(Math.min(...others) - mine).toBeLessThan(35);
    expect(heard.filter((k) => k === 'checkpoint')).toHaveLength(14);
    expect(heard.filter((k) => k === 'hoop')).toHaveLength(4);
  });

  it('keeps the places as they are while the trucks fly', () => {
    const { race, trucks } = start({ selfDriving: true });
    const { s0 } = race.path.s3?.extra.elementen.find((e) => e.soort === 'gat') ?? { s0: 0 };
    trucks.forEach((truck, i) => {
      put(truck, s0 - 20 - 12 * i, 0, 45);
    });
    const places = new Set<number>();
    let last = 0;
    for (let t = 0; t < 2.5; t += STAP) {
      update(STAP);
      places.add(spelerPositie(race));
      expect(race.cars[0].distance).toBeGreaterThan(last - 0.6);
      last = race.cars[0].distance;
    }
    expect([...places]).toEqual([1]);
  });

  it.each([
    ['from behind', [100, 0, 40], [103, 0, 30], [33, 33.5]],
    ['side by side', [100, 0, 40], [100.5, 1, 40], [39.8, 39.8]],
    ['not at all', [100, 0, 40], [103, 2.5, 30], [40, 30]],
  ])('lets two trucks touch %s', (_name, a, b, speeds) => {
    const { race, trucks } = start();
    trucks.forEach((truck, i) => {
      put(truck, 300 + 30 * i, 0, 20);
    });
    put(trucks[0], a[0], a[1], a[2]);
    put(trucks[1], b[0], b[1], b[2]);
    race.kind.contacts(race);
    expect(trucks.slice(0, 2).map((t) => Math.round(t.s3a.v * 10) / 10)).toEqual(speeds);
    expect(trucks[0].s3a.x).toBeLessThanOrEqual(0);
  });

  it('puts the player back when asked, but not in the pause', () => {
    const { race, trucks } = start();
    const { s3a: a } = trucks[0];
    Object.assign(a, { s: 900, cpS: 700, cpV: 30, e: 0.5 });
    race.pauze = true;
    expect([s3Terug(race), a.s]).toEqual([false, 900]);
    race.pauze = false;
    expect([s3Terug(race), a.s, a.e]).toEqual([true, 700, 0]);
    expect(a.v).toBeLessThanOrEqual(30);
  });

  it('frees a truck that crawls up a wall', () => {
    const { race, trucks } = start();
    const loop = race.path.s3?.extra.elementen.find((e) => e.soort === 'looping');
    const truck = trucks[1];
    for (let t = 0; t < 2.6; t += STAP) {
      put(truck, (loop?.s0 ?? 0) + 40, 0, 5);
      race.kind.step(race, truck, 0);
      race._dtS = STAP;
      race.kind.contacts(race);
      if (truck.s3a.s === truck.s3a.cpS) break;
    }
    expect([truck.s3a.s, truck.s3a.v]).toEqual([truck.s3a.cpS, 18]);
  });
});
