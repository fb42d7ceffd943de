/*
 * Checks how far away a crowd is still drawn, and how the channels on the big screens share the
 * painting. Both tests swap the engine module's engine and decorAnim for objects they hold
 * themselves, so they can place the camera and run the animations frame by frame.
 */
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import * as THREE from 'three';
import { expect, test, vi } from 'vitest';
import { rng } from '../../src/core/base/noise';
import type { Engine } from '../../src/core/picture/engine';
import { showCrowd } from '../../src/world/models/crowd';
import { addModels } from '../../src/world/models/library';
import { gk184Persoon } from '../../src/world/models/people';
import { gkKitBanner, startChannels } from '../../src/world/models/tv/channels';
import { bareEngine } from './fixture';

/**
 * The mock below is lifted above the imports, so what it uses has to be lifted as well.
 */
const page = vi.hoisted(() => ({ engine: null as Engine | null, decorAnim: [] as object[] }));
vi.mock('../../src/core/picture/engine', async (original) => ({
  ...(await original<object>()),
  decorAnim: page.decorAnim,
  // A getter, because the engine is only set once a test runs.
  get engine() {
    return page.engine;
  },
}));
const animate = (t: number): void => {
  for (const step of page.decorAnim) if (typeof step === 'function') step(t);
};

test('a crowd is drawn up to 420 m along the ground, however high one looks from', () => {
  const file = join(import.meta.dirname, '../../public/models/people.json');
  addModels(JSON.parse(readFileSync(file, 'utf8')));
  const { camera } = (page.engine = bareEngine());
  camera.far = 2000;
  // A changed far plane has no effect until the projection is computed again.
  camera.updateProjectionMatrix();
  const r = rng(3);
  const people = Array.from({ length: 40 }, (_, k) => gk184Persoon(r, 4 + (k % 8), 0, 8, 0));
  const crowd = showCrowd(new THREE.Group(), people, []);
  const drawnFrom = (away: number, up: number): number => {
    camera.position.set(7.5 - away, up, 8);
    camera.lookAt(7.5, 0, 8);
    animate(1);
    return crowd.children.reduce(
      (sum, o) => sum + (o.visible && o instanceof THREE.InstancedMesh ? o.count : 0),
      0,
    );
  };
  // The people stand at x = 4 to 11. From 412 m before their middle the farthest is 415.5 m away,
  // from 424 m the nearest is 420.5 m.
  expect([drawnFrom(412, 0), drawnFrom(424, 0)]).toEqual([40, 0]);
  // From 150 m up the straight line of 412 m grows to some 438 m, yet all 40 must stay.
  expect([drawnFrom(412, 150), drawnFrom(424, 150), drawnFrom(20, 2)]).toEqual([40, 0, 40]);
});

test('three channels share all screens and are painted in turns, some nine times a second', () => {
  bareEngine();
  // Drops the crowd's animation left by the test before.
  page.decorAnim.length = 0;
  startChannels({ id: 'kust', naam: 'Kustbaan' });
  const screens = [gkKitBanner(), gkKitBanner(), gkKitBanner(), gkKitBanner()];
  expect(new Set(screens).size).toBe(3);
  expect(screens[3]).toBe(screens[0]);
  const channels = screens.slice(0, 3);
  const versions = () => channels.map(({ version }) => version);
  animate(100);
  const first = versions();
  for (let frame = 1; frame <= 600; frame++) {
    const before = versions();
    // All are in view.
    for (const channel of channels) channel.onUpdate?.(channel);
    animate(100 + frame / 60);
    const painted = versions().filter((v, k) => v !== before[k]);
    expect(painted.length).toBeLessThan(2);
  }
  // Over ten seconds, each channel may differ by less than 0.5 from nine a second.
  for (const [k, v] of versions().entries()) expect((v - first[k]) / 10).toBeCloseTo(9, 0);
});
