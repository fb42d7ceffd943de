import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import * as THREE from 'three';
import { beforeAll, expect, test, vi } from 'vitest';
import { buildModel } from '../../src/layers/tables';
import { circuitById, ROAD_HALF } from '../../src/track/model/circuits';
import type { Maquette } from '../../src/ui/picker/tableworld';
import { addModels } from '../../src/world/models/library';
import { bareEngine } from '../world/fixture';

const FILES = [
  'plant-pictures',
  'props-houses',
  'props-town',
  'props-nature',
  'props-street',
  'town',
];

function finish<T>(work: Generator<void, T>): T {
  for (;;) {
    const { done, value } = work.next();
    if (done) return value;
  }
}

const bringFiles = (): void => {
  for (const name of FILES) {
    const file = join(import.meta.dirname, `../../public/models/${name}.json`);
    addModels(JSON.parse(readFileSync(file, 'utf8')));
  }
};

const count = ({ groep }: Maquette): number => {
  let all = 0;
  groep.traverse((o) => {
    if (o instanceof THREE.InstancedMesh) all += o.count;
  });
  return all;
};

beforeAll(() => {
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  bareEngine();
});

test('a model keeps its bare trees when no file comes, and gets its country at the next look', async () => {
  const m = finish(buildModel(circuitById('nurburgring')));
  const bare = count(m);
  const work = await m.country?.fetch();
  if (work) m.country?.place(finish(work));
  expect(bare).toBeGreaterThan(200);
  expect(count(m)).toBeGreaterThanOrEqual(bare);
  const parts = m.stip.parent?.children.length;
  expect(await m.country?.fetch()).toBeNull();

  bringFiles();
  const rest = await m.country?.fetch();
  if (!rest) throw new Error('no country');
  const country = finish(rest);
  m.country?.place(country);
  expect(country).toMatchObject({ wooded: true, lacks: 0 });
  // It takes the place of what stood there, and of the bare trees.
  expect(m.stip.parent?.children.length).toBe((parts ?? 0) - 1);
});

test.each(['w-boer', 'kust', 'gp-spa', 'duin'])(
  'the country of %s stands on its block and leaves the whole lap in view',
  async (id) => {
    bringFiles();
    const m = finish(buildModel(circuitById(id)));
    const block = new THREE.Box3().setFromObject(m.groep);
    const work = await m.country?.fetch();
    if (!work) throw new Error('no country');
    const country = finish(work);
    m.country?.place(country);
    m.groep.updateMatrixWorld(true);

    const p = new THREE.Vector3();
    const road = m.path.samples.map(({ x, y, z }) => p.set(x, y, z).clone());
    for (const o of road) m.stip.parent?.localToWorld(o);
    let houses = 0;
    let onRoad = 0;
    let outside = 0;
    country.group.traverse((o) => {
      // Crowns may hang over the road, and rotors over the edge.
      if (!(o instanceof THREE.Mesh) || o instanceof THREE.InstancedMesh) return;
      const { position } = o.geometry.attributes;
      houses++;
      for (let k = 0; k < position.count; k += 7) {
        p.fromBufferAttribute(position, k).applyMatrix4(o.matrixWorld);
        if (road.some(({ x, z }) => Math.hypot(x - p.x, z - p.z) < 1.5 * ROAD_HALF)) onRoad++;
        if (p.x < block.min.x || p.x > block.max.x || p.z < block.min.z || p.z > block.max.z)
          outside++;
      }
    });
    expect(country.wooded).toBe(true);
    expect(houses).toBeGreaterThan(1);
    expect([onRoad, outside]).toEqual([0, 0]);
  },
);
