import * as THREE from 'three';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { setState, state } from '../../src/race/model/state';
import type { RaceState } from '../../src/race/model/types';
import { buildPath } from '../../src/track/model/path';
import type { CircuitDef } from '../../src/track/model/types';
import { gk220Bezem, planSweep } from '../../src/world/broom';

/** A straight of 400 m along x at height 0, far from its way back. */
const def: CircuitDef = {
  id: 'proef',
  naam: '',
  kort: '',
  laps: 1,
  parSeconds: 60,
  theme: 'dag',
  punten: Array.from({ length: 300 }, (_, i) => {
    const a = (i / 300) * 2 * Math.PI;
    return i < 100 ? [i * 4, 0, 0] : [200 + 200 * Math.cos(a), 0, 500 + 200 * Math.sin(a)];
  }),
};
const path = buildPath(def);

const block = (b: number, h: number, d: number, x: number, y: number, z: number): THREE.Mesh => {
  const o = new THREE.Mesh(new THREE.BoxGeometry(b, h, d, 8, 8, 8), new THREE.MeshBasicMaterial());
  o.position.set(x, y + h / 2, z);
  return o;
};
const sweep = (...things: THREE.Object3D[]): boolean[] => {
  const group = new THREE.Group().add(...things);
  gk220Bezem(group, path);
  return things.map((o) => o.visible);
};

test.each([
  ['a hut on the road', block(4, 3, 4, 200, 0, 0), false],
  ['a banner 4 m above it', block(0.2, 1, 16, 200, 4, 0), false],
  ['a bridge deck 7 m above it', block(3, 1, 30, 200, 7, 0), true],
  ['a crate of 2 m, as items are', block(2, 2, 2, 200, 0, 0), true],
  ['a hut beside the road', block(4, 3, 4, 200, 0, 10), true],
])('%s', (_, thing, stays) => {
  expect(sweep(thing)).toEqual([stays]);
});

test('of repeated shapes only the copy on the road goes', () => {
  const places = [
    [200, 0],
    [200, 12],
    [300, -3],
  ];
  const post = new THREE.InstancedMesh(
    new THREE.CylinderGeometry(0.2, 0.2, 16, 6, 12).translate(0, 8, 0),
    new THREE.MeshBasicMaterial(),
    places.length,
  );
  places.forEach(([x, z], k) => {
    post.setMatrixAt(k, new THREE.Matrix4().makeTranslation(x, 0, z));
  });
  expect(sweep(post)).toEqual([true]);
  const scale = (k: number): number => {
    const m = new THREE.Matrix4();
    post.getMatrixAt(k, m);
    return m.getMaxScaleOnAxis();
  };
  expect(places.map((_, k) => scale(k))).toEqual([0, 1, 0]);
});

test('what belongs to a car is left alone', () => {
  const auto = new THREE.Group().add(block(4, 3, 4, 200, 0, 0));
  expect(gk220Bezem(new THREE.Group().add(auto), path, new Set([auto]))).toEqual([]);
});

beforeEach(() => {
  vi.useFakeTimers();
});
afterEach(() => {
  setState(null);
  vi.useRealTimers();
});

test('a run waits for the race of its world, whose own things it leaves alone, and a newer world ends it', () => {
  const world = () => {
    const cabin = block(4, 3, 4, 200, 0, 0);
    const groep = new THREE.Group().add(cabin);
    new THREE.Scene().add(groep);
    planSweep({ groep, path });
    return cabin;
  };
  const old = world();
  vi.advanceTimersByTime(9000);
  expect(old.visible).toBe(true);
  const fresh = world();
  // The race's own ghost, which the player follows.
  const ghost = block(2, 1.3, 4.5, 240, 0, 0);
  fresh.parent!.add(ghost);
  const race: Pick<RaceState, 'path'> = { path };
  setState(Object.assign(Object.create(state), race));
  vi.advanceTimersByTime(3000);
  expect(fresh.visible).toBe(false);
  expect(ghost.visible).toBe(true);
  expect(old.visible).toBe(true);
});
