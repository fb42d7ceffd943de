import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import * as THREE from 'three';
import { afterEach, beforeAll, describe, expect, test, vi } from 'vitest';
import { decorAnim } from '../../src/core/picture/engine';
import { sampleAt } from '../../src/track/model/path';
import { findSamples } from '../../src/world/base/samples';
import { addModels } from '../../src/world/models/library';
import { gk217TvKanaal, startChannels } from '../../src/world/models/tv/channels';
import { bareEngine, bouw } from './fixture';

const gateOf = (groep: THREE.Group) => groep.children.find((o) => o.userData.gk191 === 'poort');

afterEach(() => vi.unstubAllGlobals());

describe('the start gate', () => {
  test.each(['kust', 'gp-monaco', 'stad-tokio'])(
    'of %s spans the road 38 m past the line',
    (id) => {
      const { groep, path } = bouw(id);
      const gate = gateOf(groep);
      const s = sampleAt(path, 38);
      expect(gate?.position.toArray()).toEqual([s.x, s.y, s.z]);
      // Its x runs across the road, and its far side along it.
      const across = new THREE.Vector3(1, 0, 0).applyEuler((gate as THREE.Mesh).rotation);
      expect(across.dot(new THREE.Vector3(...s.right))).toBeCloseTo(1, 5);
      expect(groep.children.filter((o) => o.userData.part === 'start gate')).toHaveLength(1);
    },
  );

  test('gives way to the plain gantry', () => {
    vi.stubGlobal('location', { search: '?v191=0' });
    const { groep, path } = bouw('kust');
    expect(gateOf(groep)).toBeUndefined();
    const gantry = groep.children.find((o) => o.userData.part === 'start gate');
    expect(gantry?.position.x).toBe(path.samples[0].x);
  });
});

describe('animals', () => {
  beforeAll(() => {
    const file = join(import.meta.dirname, '../../public/models/animals.json');
    addModels(JSON.parse(readFileSync(file, 'utf8')));
  });

  test.each(['kust', 'gp-spa', 'duin'])('of %s walk on the ground and off the road', (id) => {
    const { engine, groep, path, L } = bouw(id, 'middel');
    const near = findSamples(path.samples);
    const herds: THREE.InstancedMesh[] = [];
    groep.traverse((o) => {
      if (o instanceof THREE.InstancedMesh && /loop_a$/.test(o.userData.kit)) herds.push(o);
    });
    expect(herds.length).toBeGreaterThan(0);
    const walk = decorAnim.filter(({ name }) => name === 'walkers');
    const at = new THREE.Matrix4();
    const p = new THREE.Vector3();
    const wrong: string[] = [];
    for (const herd of herds) {
      // They only walk while somebody is near.
      herd.getMatrixAt(0, at);
      engine.camera.position.setFromMatrixPosition(at);
      for (let t = 3; t < 60; t += 7) {
        for (const move of walk) move(t);
        for (let k = 0; k < herd.count; k++) {
          herd.getMatrixAt(k, at);
          const { x, y, z } = p.setFromMatrixPosition(at);
          const onRoad = near(x, z, 16, (s) => Math.hypot(s.x - x, s.z - z) < 16);
          const off = Math.abs(y - (L.floor?.(x, z) ?? Infinity));
          if (onRoad || off > 0.5) wrong.push(`${herd.userData.kit} ${x},${z}: ${off}`);
        }
      }
    }
    expect(wrong).toEqual([]);
  });
});

test('neighbouring screens show three programmes, which get new pictures by turns', () => {
  bareEngine();
  decorAnim.length = 0;
  startChannels({ id: 'kust', naam: 'Kustbaan' });
  const channels = [0, 1, 2].map(gk217TvKanaal);
  expect(new Set(channels).size).toBe(3);
  expect(gk217TvKanaal()).toBe(channels[0]);
  const versions = () => channels.map(({ t }) => t.version);
  const first = versions();
  let before = first;
  for (let frame = 0; frame < 120; frame++) {
    // All are in view.
    for (const { t } of channels) t.onUpdate?.(t);
    for (const move of decorAnim) move(100 + frame / 60);
    const now = versions();
    expect(now.filter((v, k) => v !== before[k]).length).toBeLessThan(2);
    before = now;
  }
  for (const [k, v] of versions().entries()) {
    expect(v - first[k]).toBeGreaterThan(16);
    expect(v - first[k]).toBeLessThan(21);
  }
});
