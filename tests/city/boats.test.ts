/*
 * Moves Rio's boats through ten minutes of animation time and drops a ray on each one, to find
 * anything solid that stands where it sails.
 */
import * as THREE from 'three';
import { expect, test } from 'vitest';
import { stad2Registreer } from '../../src/city/register';
import { decorAnim } from '../../src/core/picture/engine';
import { bouw } from '../world/fixture';

stad2Registreer();

test('no boat off Rio sails into a rock', () => {
  const { groep } = bouw('stad-rio');
  const boats = groep.children.find(({ userData }) => userData.part === 'boats');
  // The animation is found by its function's name, so renaming that function makes this test
  // throw.
  const sail = decorAnim.find(({ name }) => name === 'sailingBoats');
  if (!(boats instanceof THREE.InstancedMesh) || !sail) throw new Error('no boats');
  const solid: THREE.Mesh[] = [];
  groep.traverse((o) => {
    if (o instanceof THREE.Mesh && !o.userData.drawnFor) solid.push(o);
  });
  // Nothing is rendered here, so the world matrices that the raycaster uses must be brought up to
  // date by hand.
  groep.updateMatrixWorld(true);
  const down = new THREE.Raycaster();
  down.ray.direction.set(0, -1, 0);
  const matrix = new THREE.Matrix4();
  const hits: string[] = [];
  for (let t = 0; t < 600; t += 30) {
    sail(t);
    for (let k = 0; k < boats.count; k++) {
      boats.getMatrixAt(k, matrix);
      down.ray.origin.setFromMatrixPosition(matrix).setY(500);
      // The list is already flat, hence no recursion. Hits at a height of 1 or less are ignored.
      for (const { point, object } of down.intersectObjects(solid, false))
        if (point.y > 1) hits.push(`${object.userData.sight} ${point.toArray().map(Math.round)}`);
    }
  }
  expect(hits).toEqual([]);
});
