/*
 * Builds the world of 'nacht' and lets `showFor` choose what is drawn, once for a camera that
 * looks along the road at the start and once for the same camera turned round. Both times it
 * counts the copies far behind the start.
 */
import * as THREE from 'three';
import { expect, it } from 'vitest';
import { showFor } from '../../src/core/picture/engine';
import { bouw } from './fixture';

it('a mirror shows what stands behind the race camera', () => {
  const { engine, groep, path } = bouw('nacht', 'middel');
  const { x, y, z, heading } = path.samples[0];
  const [fx, fz] = [Math.cos(heading), Math.sin(heading)];
  const camera = new THREE.PerspectiveCamera(60, 1, 1, 2000);
  camera.position.set(x, y + 2, z);
  const place = new THREE.Matrix4();

  /** Copies drawn more than 150 m behind the start. */
  const behind = (way: 1 | -1): number => {
    camera.lookAt(x + way * fx, y + 2, z + way * fz);
    showFor(engine, camera);
    let count = 0;
    groep.traverseVisible((o) => {
      if (!(o instanceof THREE.InstancedMesh) || !o.userData.drawnFor) return;
      for (let k = 0; k < o.count; k++) {
        o.getMatrixAt(k, place);
        const { elements: m } = place;
        // Elements 12 and 14 are the copy's x and z; their offset projected onto the heading is
        // negative behind the start.
        if ((m[12] - x) * fx + (m[14] - z) * fz < -150) count++;
      }
    });
    return count;
  };
  expect(behind(1)).toBe(0);
  expect(behind(-1)).toBeGreaterThan(20);
});
