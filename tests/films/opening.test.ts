import * as THREE from 'three';
import { describe, expect, it, vi } from 'vitest';
import { OpeningClock } from '../../src/films/opening/clock';
import { makeDirection } from '../../src/films/opening/direction';
import { planRockets } from '../../src/films/opening/rockets';

/** Lets pictures of 1/60 s pass; answers the film's time after them. */
function watch(clock: OpeningClock, seconds: number, music: (t: number) => number | null): number {
  for (let k = 1; k <= Math.round(60 * seconds); k++) clock.step(1 / 60, music(k / 60));
  return clock.t;
}

describe('the clock of the opening film', () => {
  it('meets the music again in the first picture after a long one', () => {
    const clock = new OpeningClock();
    watch(clock, 4, (t) => t - 0.1);
    clock.step(0.5, 4.4);
    expect(clock.t).toBeCloseTo(4.4, 1);
    expect(watch(clock, 1, (t) => 4.4 + t)).toBeCloseTo(5.4, 1);
    // On a slow device too.
    for (let t = 5.6; t < 8; t += 0.2) {
      clock.step(0.2, t);
      expect(Math.abs(clock.t - t)).toBeLessThan(0.05);
    }
  });

  it('goes on alone where the music stands still, and stays alone', () => {
    const clock = new OpeningClock();
    expect(watch(clock, 0.9, () => 0)).toBeLessThan(0.5);
    expect(clock.alone).toBe(false);
    watch(clock, 1, () => 0);
    expect(clock.alone).toBe(true);
    const before = clock.t;
    expect(watch(clock, 1, (t) => 50 + t) - before).toBeCloseTo(1);
  });

  it('never runs back, and makes nothing up without music', () => {
    const clock = new OpeningClock();
    watch(clock, 2, (t) => t);
    const before = clock.t;
    expect(clock.step(1 / 60, 0.5)).toBe(0);
    expect(clock.step(0.5, null)).toBeCloseTo(0.05);
    expect(clock.t).toBeCloseTo(before + 0.05);
  });
});

it('bursts its rockets on the beat, the last ones in pairs', () => {
  const rockets = planRockets();
  expect(rockets).toHaveLength(24);
  for (const { bang } of rockets) expect(((bang - 0.09) / 0.2325) % 1).toBeCloseTo(0);
  expect(rockets[13]).toMatchObject({ big: true, kind: 'ball', colour: 1 });
  expect(rockets[13].x).toBeCloseTo(-24.41, 2);
  expect(rockets[20].bang).toBeCloseTo(10.32);
  expect(rockets[13].bang).toBe(rockets[20].bang);
  expect(rockets[23].z).toBeCloseTo(-56.06, 2);
});

it('fires the boost once, behind the car, also when a picture jumps over it', () => {
  const car = () => ({ group: new THREE.Group(), roll: vi.fn() });
  const hero = { ...car(), flames: vi.fn() };
  const bursts: number[] = [];
  const { regie } = makeDirection({
    scene: new THREE.Scene(),
    camera: new THREE.PerspectiveCamera(),
    cast: { passing: [{ ...car(), lane: 0, delay: 0, glare: vi.fn() }], hero },
    title: { step: vi.fn(), fit: vi.fn(), onBoard: (_x, _y, into) => into },
    fireworks: { spray: (at) => bursts.push(at.z), smoke: vi.fn(), step: vi.fn() },
    flash: new THREE.MeshBasicMaterial(),
  });
  regie(4.5, 0.05);
  const standing = hero.group.position.z;
  bursts.length = 0;
  regie(4.8, 0.05);
  expect(bursts).toHaveLength(2);
  // It drives toward -z.
  for (const z of bursts) expect(z).toBeGreaterThan(standing + 2);
  regie(4.5, 0);
  expect(bursts).toHaveLength(2);
});
