/** Trees, animals and people stand on the ground, and off the road. */
import * as THREE from 'three';
import { expect } from 'vitest';
import { decorAnim } from '../../../src/core/picture/engine';
import { findSamples } from '../../../src/world/base/samples';
import type { World } from '../../../src/world/base/types';
import { bouw, copies } from '../fixture';
import type { Check } from './check';

/** How many trees the woods of a circuit have at least and at most. */
const WOODS: Readonly<Record<string, readonly [number, number]>> = {
  nurburgring: [10000, 42000],
  'gp-silverstone': [100, 2000],
  'gp-monaco': [0, 0],
  kust: [100, 42000],
};

const GROUND = ['ground', 'road'];

/** The places of all trees of the woods. */
function treesOf(group: THREE.Object3D): THREE.Vector3[] {
  const places: THREE.Vector3[] = [];
  const m = new THREE.Matrix4();
  for (const o of copies(group)) {
    if (!o.userData.gk190) continue;
    for (let k = 0; k < o.count; k++) {
      o.getMatrixAt(k, m);
      places.push(new THREE.Vector3().setFromMatrixPosition(m));
    }
  }
  return places;
}

/** Woods of so many trees keep off the road and on the ground. */
export function checkWoods({ groep, L }: World, least: number, most: number): void {
  const all = treesOf(groep);
  expect(all.length).toBeGreaterThanOrEqual(least);
  expect(all.length).toBeLessThanOrEqual(most);
  expect(all.filter(({ x, z }) => L.idx(x, z, 60).d < 29.1)).toEqual([]);
  const off = all.filter(({ x, y, z }) => Math.abs((L.floor?.(x, z) ?? 0) - 0.3 - y) > 0.01);
  expect(off).toEqual([]);
}

export const NATURE: readonly Check[] = [
  {
    name: 'has no tree that floats or sinks',
    level: 'middel',
    of: ['nurburgring', 'berg'],
    look({ groep, L }) {
      // On the verges the road's own ground covers the land.
      const ground = groep.children.filter(({ userData }) => GROUND.includes(userData.part));
      const ray = new THREE.Raycaster();
      const down = new THREE.Vector3(0, -1, 0);
      const m = new THREE.Matrix4();
      const p = new THREE.Vector3();
      const heights: number[] = [];
      for (const o of copies(groep).filter(({ count }) => count >= 60)) {
        for (let k = 0; k < o.count; k += 37) {
          o.getMatrixAt(k, m);
          p.setFromMatrixPosition(m);
          if (L.idx(p.x, p.z).d < 15) continue;
          ray.set(p.clone().setY(p.y + 2), down);
          const [touch] = ray.intersectObjects(ground, false);
          heights.push(touch ? p.y - touch.point.y : Infinity);
        }
      }
      expect(heights.length).toBeGreaterThan(25);
      expect(heights.filter((h) => Math.abs(h) > 0.05)).toEqual([]);
    },
  },
  {
    name: 'has woods that keep off the road and on the ground',
    level: 'hoog',
    of: Object.keys(WOODS),
    look: (w) => checkWoods(w, ...WOODS[w.def.id]),
  },
  {
    name: 'has no woods before the sea',
    level: 'hoog',
    of: ['kust'],
    look({ groep, L }) {
      const toSea = ({ x, z }: THREE.Vector3) =>
        (x - L.cx) * L.zeeRichting[0] + (z - L.cz) * L.zeeRichting[2];
      expect(treesOf(groep).filter((p) => toSea(p) > 0)).toEqual([]);
    },
  },
  {
    name: 'has animals that walk on the ground and off the road',
    level: 'hoog',
    of: ['kust', 'gp-spa', 'duin'],
    look({ engine, groep, path, L }) {
      const near = findSamples(path.samples);
      const herds = copies(groep).filter((o) => /loop_a$/.test(o.userData.kit));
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
    },
  },
  {
    name: 'has people on the ploughed snow, not in it',
    level: 'hoog',
    of: ['ijsland'],
    look({ groep, common }) {
      const banks = groep.children.filter(
        (o) => o.userData.part === 'ice' && !(o instanceof THREE.InstancedMesh),
      );
      const { cheering, standing } = common.people;
      const down = new THREE.Vector3(0, -1, 0);
      const deep = [...cheering, ...standing].filter(({ x, y, z }) => {
        const ray = new THREE.Raycaster(new THREE.Vector3(x, y + 2, z), down, 0, 1.7);
        return ray.intersectObjects(banks, false).length > 0;
      });
      expect(cheering.length).toBeGreaterThan(400);
      // Where two banks of different height meet, a few do.
      expect(deep.length).toBeLessThan(5);
    },
  },
  {
    name: 'has nobody on a steep bank',
    level: 'hoog',
    of: ['berg', 'duin', 'nurburgring'],
    look({ common, floor }) {
      const { cheering, standing } = common.people;
      // Those on stands are higher up.
      const people = [...cheering, ...standing].filter(({ x, y, z }) => y < floor(x, z) + 0.02);
      expect(people.length).toBeGreaterThan(700);
      const rise = ({ x, z }: { x: number; z: number }) =>
        Math.hypot(floor(x + 0.8, z) - floor(x - 0.8, z), floor(x, z + 0.8) - floor(x, z - 0.8)) /
        1.6;
      // At 52° nobody keeps his feet.
      expect(people.filter((p) => rise(p) > 1.3)).toEqual([]);
    },
  },
  // The last ones, since animations are those of the newer world from here on.
  {
    name: 'is the same at every visit',
    level: 'laag',
    of: ['kust'],
    look(w) {
      const again = bouw(w.def.id, 'laag');
      expect(again.L.pitPlek).toEqual(w.L.pitPlek);
      const [a, b] = [copies(w.groep), copies(again.groep)];
      expect(b.length).toBe(a.length);
      for (const [k, o] of a.entries())
        expect(b[k].instanceMatrix.array).toEqual(o.instanceMatrix.array);
    },
  },
  {
    name: 'has the same woods at every visit',
    level: 'hoog',
    of: ['kust'],
    look: ({ def, groep }) => expect(treesOf(bouw(def.id, 'hoog').groep)).toEqual(treesOf(groep)),
  },
];
