/*
 * Checks car interiors by numbers and rays instead of pictures. The dash is first tried alone, as
 * plain values at a few speeds. Then a cockpit is built for each of five types, and rays from the
 * driver's eye tell whether the road and the screens can be seen. What the screens show is judged
 * by the number of quads that their geometry draws after prepareScreens, showSpeed and
 * tekenDashboard have run in that order.
 */
import * as THREE from 'three';
import { beforeAll, describe, expect, test } from 'vitest';
import { bouwCockpit, prepareScreens, tekenDashboard } from '../../src/cars/cockpit/cockpit';
import { newDash, showSpeed } from '../../src/cars/cockpit/screens';
import { circuitById } from '../../src/track/model/circuits';
import { buildPath } from '../../src/track/model/path';
import type { TrackPath } from '../../src/track/model/types';
import { bareEngine } from '../world/fixture';

// Vitest calls a function that beforeAll returns as its clean-up, so void drops the result.
beforeAll(() => void bareEngine());

// The rows fit 6.1 kmu per m/s: 40 gives 244, and 95 gives 579.5, shown as 580. Above the top
// speed gear and toeren stay at 7 and 1.
test.each([
  { speed: 0, top: 80, versn: 1, toeren: 0.12, kmu: 0 },
  { speed: 40, top: 80, versn: 4, toeren: 0.1, kmu: 244 },
  { speed: 95, top: 80, versn: 7, toeren: 1, kmu: 580 },
])('at $speed m/s of $top the dash shows gear $versn', ({ speed, top, ...shown }) => {
  const d = newDash({} as TrackPath, []);
  showSpeed(d, speed, top);
  expect({ ...d, toeren: Number(d.toeren.toFixed(3)) }).toMatchObject(shown);
});

describe.each([
  { type: 'gt', up: 0.04 },
  { type: 'elektra', up: 0.04 },
  { type: 'rally', up: 0.04 },
  { type: 'divez', up: 0.04 },
  { type: 'formule', up: 0.34 },
])('from the seat of $type', ({ type, up }) => {
  const cockpit = () => {
    const c = bouwCockpit(type, '#e11d48', null, false);
    prepareScreens(c, newDash(buildPath(circuitById('kust')), []));
    // Nothing renders here, so the world matrices that the rays read must be brought up to date by
    // hand.
    c.groep.updateMatrixWorld(true);
    const [x, y, z] = c.oog;
    return { ...c, eye: new THREE.Vector3(x, y + up, z + 0.1) };
  };
  /** The first solid thing that one sees in the direction of a point. */
  const seen = (c: ReturnType<typeof cockpit>, at: THREE.Vector3) => {
    const ray = new THREE.Raycaster(c.eye, at.clone().sub(c.eye).normalize());
    // Hits come sorted by distance. See-through parts without a picture are passed over, while a
    // screen counts even if its material is transparent.
    return ray.intersectObject(c.groep).find(({ object }) => {
      const { material } = object as THREE.Mesh<THREE.BufferGeometry, THREE.MeshBasicMaterial>;
      return material.map || !material.transparent;
    });
  };

  test('one sees the road from a car length on, and every screen', () => {
    // The points lie on the ground at 8, 16 and 50 times the eye height, so a low car and a high
    // truck are asked for about the same downward slope.
    const c = cockpit();
    // In metres for a car; a truck hides more of it.
    for (const far of [8, 16, 50])
      expect(seen(c, new THREE.Vector3(c.eye.x, 0, far * c.eye.y))?.distance).toBeUndefined();
    const screens: THREE.Mesh[] = [];
    c.groep.traverse((o) => {
      if (o instanceof THREE.Mesh && o.material.map) screens.push(o);
    });
    expect(screens).toHaveLength(c.schermen.length);
    for (const screen of screens)
      expect(seen(c, screen.getWorldPosition(new THREE.Vector3()))?.object === screen).toBe(true);
  });

  test('it takes few draws', () => {
    let draws = 0;
    cockpit().groep.traverse((o) => {
      if (o instanceof THREE.Mesh) draws++;
    });
    expect(draws).toBeLessThanOrEqual(15);
  });
});

test.each([
  { type: 'formule', shown: ['244', '4', 'BST0', 'P1R1', '0:00.00'] },
  { type: 'rally', shown: ['revs', '244', '4', 'BOOST0', 'P1R1', '0:00.00', '0.00'] },
  { type: 'gt', shown: ['needles', '244', '4', 'P1·R1', 'BOOST0', 'P1', 'R1/3', '0:00.00'] },
])('no sign is missing on the screens of $type', ({ type, shown }) => {
  const cockpit = bouwCockpit(type, '#ffffff', null, false);
  const d = newDash({ ...buildPath(circuitById('kust')), laps: 3 }, []);
  prepareScreens(cockpit, d);
  showSpeed(d, 40, 80);
  // The second turn shows that redrawing replaces the signs and does not pile them up.
  for (let turn = 0; turn < 2; turn++) tekenDashboard(cockpit, d);
  // A quad takes six indices. One quad of each screen is not counted as a sign.
  const pieces = cockpit.schermen.map(({ screen }) => screen.mesh.geometry.drawRange.count / 6 - 1);
  // Text takes a quad for each character, so formule needs 3 + 1 + 4 + 4 + 7 = 19.
  const size = (text: string) => ({ revs: 1, needles: 2 })[text] ?? text.length;
  expect(pieces.reduce((a, b) => a + b)).toBe(shown.reduce((sum, text) => sum + size(text), 0));
});

test('a truck seats its driver higher than the car whose interior it has', () => {
  const high = (type: string) => bouwCockpit(type, '#ffffff', null, false).oog[1];
  expect(high('divez') - high('rally')).toBeCloseTo(1.05);
});
