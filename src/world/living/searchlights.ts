/** Beams of light that sweep the sky from the roofs of a city. */
import * as THREE from 'three';
import { decorAnim } from '../../core/picture/engine';
import { beamMaterial, beamShape } from '../base/beam';

const HIGH = 420;
const WIDE = [0.8, 9] as const;
/** How bright they are, and by day. */
const BRIGHT = [0.3, 0.06] as const;

export function gk218Zoeklichten(
  group: THREE.Object3D,
  spots: readonly { x: number; y: number; z: number }[],
  dark: boolean,
): void {
  if (spots.length === 0) return;
  const beams = new THREE.InstancedMesh(
    beamShape(HIGH, ...WIDE),
    beamMaterial(dark ? '#dfe9ff' : '#ffffff', BRIGHT[dark ? 0 : 1]),
    spots.length,
  );
  // They sweep over half the sky.
  beams.frustumCulled = false;
  beams.userData.joined = true;
  group.add(beams);
  const pose = new THREE.Object3D();
  decorAnim.push(function searchlights(t) {
    for (let i = 0; i < spots.length; i++) {
      const { x, y, z } = spots[i];
      pose.position.set(x, y, z);
      pose.rotation.set(
        0.45 * Math.sin(0.35 * t + 1.9 * i),
        0,
        0.45 * Math.cos(0.27 * t + 1.9 * i),
      );
      pose.updateMatrix();
      beams.setMatrixAt(i, pose.matrix);
    }
    beams.instanceMatrix.needsUpdate = true;
  });
}
