/*
 * Compares things that lie on the road with the height of the road itself, all along a lap. One
 * test lets layAhead fill a matrix for each place of the car and measures the corners of the
 * light's plane; the other puts a rear wheel on a slope and looks up the distance that distanceOf
 * finds for it. The worst deviation decides.
 */
import * as THREE from 'three';
import { expect, test } from 'vitest';
import { planeAhead } from '../../src/cars/lights/beams';
import { setUpRules } from '../../src/layers/step';
import { newRace } from '../../src/race/setup/newrace';
import { layAhead } from '../../src/race/view/roadlight';
import { distanceOf } from '../../src/race/view/skids';
import { trackHeight } from '../../src/track/model/along';
import { circuitById } from '../../src/track/model/circuits';
import { sampleAt } from '../../src/track/model/path';

test('the light before a car lies on the road all around a hilly lap', () => {
  setUpRules();
  const race = newRace(circuitById('nacht'), {});
  const { path } = race;
  const [car] = race.cars;
  const group = new THREE.Group();
  const reach = 20;
  const { position } = planeAhead(7, 18, 11).attributes;
  const lies = new THREE.Matrix4();
  const corner = new THREE.Vector3();
  const off: number[] = [];
  for (let d = 0; d < path.totalLength; d += 4) {
    const { x, y, z, heading } = sampleAt(path, d);
    // Slope over 4 m: a height of 10.0 behind and 10.2 ahead gives 0.05 per metre, by which the
    // group is tilted.
    const rises = (trackHeight(path, d + 2) - trackHeight(path, d - 2)) / 4;
    group.position.set(x, y, z);
    group.lookAt(x + Math.cos(heading), y + rises, z + Math.sin(heading));
    group.updateMatrixWorld(true);
    car.distance = d;
    layAhead(race, car, group, 0.06, reach, lies);
    // The matrix from layAhead is relative to the car's group, so the group's place comes in front
    // before heights are compared.
    lies.premultiply(group.matrixWorld);
    for (let k = 0; k < position.count; k++) {
      // The plane's z is a share of the reach: 0.5 lies 10 m ahead.
      const along = reach * position.getZ(k);
      corner.fromBufferAttribute(position, k).applyMatrix4(lies);
      off.push(corner.y - trackHeight(path, d + along));
    }
  }
  expect(Math.min(...off)).toBeGreaterThan(-0.02);
  expect(Math.max(...off)).toBeLessThan(0.3);
});

test.each(['berg', 'ijsland'])('the rear wheels leave their marks on the slopes of %s', (id) => {
  setUpRules();
  const race = newRace(circuitById(id), {});
  const { path } = race;
  const [car] = race.cars;
  const beside = (d: number, lateral: number): THREE.Vector3 => {
    const { x, y, z, right } = sampleAt(path, d);
    return new THREE.Vector3(x + right[0] * lateral, y, z + right[2] * lateral);
  };
  let most = 0;
  for (let d = 10; d < path.totalLength; d += 3) {
    for (const lateral of [-4, 0, 4]) {
      const group = new THREE.Group();
      group.position.copy(beside(d, lateral));
      Object.assign(car, { distance: d, lateral, group });
      // The wheel stands 1.4 m behind the car's own distance.
      const wheel = beside(d - 1.4, lateral);
      const mark = trackHeight(path, distanceOf(race, car, wheel));
      most = Math.max(most, Math.abs(mark - wheel.y));
    }
  }
  expect(most).toBeLessThan(0.05);
});
