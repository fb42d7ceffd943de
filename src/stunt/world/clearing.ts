/**
 * The last look at a finished stunt world: whatever single thing still reaches into the space where
 * trucks drive is taken out of sight.
 */
import * as THREE from 'three';
import type { StuntTrack } from '../types';
import { drivingSpace } from './road/space';

/** Larger things are ground, mountains and sky (m, both sides together). */
const LARGEST = 600;

const GONE = new THREE.Matrix4().makeScale(0, 0, 0);

/**
 * Hides every mesh and every copy below `groep` that touches the driving space, except the track
 * itself, `uit`, and what its user data marks: `s3baan` belongs to the track, `gk213Laat` may cross the
 * road or was tested piece by piece. Returns how many.
 */
export function gk213DecorVrij(
  groep: THREE.Object3D,
  track: StuntTrack,
  baanGroep: THREE.Object3D | undefined,
  uit: readonly THREE.Object3D[] = [],
): number {
  const touches = drivingSpace(track);
  const spared = new Set<THREE.Object3D | undefined>([baanGroep, ...uit]);
  const box = new THREE.Box3();
  const place = new THREE.Matrix4();
  let hidden = 0;
  const inTheWay = (shape: THREE.Box3, matrix: THREE.Matrix4): boolean => {
    box.copy(shape).applyMatrix4(matrix);
    const { min, max } = box;
    if (max.x - min.x + max.z - min.z > LARGEST) return false;
    return touches([min.x, min.y, min.z], [max.x, max.y, max.z]);
  };

  const look = (o: THREE.Object3D): void => {
    if (spared.has(o) || o.userData.s3baan || o.userData.gk213Laat) return;
    for (const child of o.children) look(child);
    if (!(o instanceof THREE.Mesh) || !o.geometry.getAttribute('position')) return;
    if (!o.geometry.boundingBox) o.geometry.computeBoundingBox();
    const shape: THREE.Box3 | null = o.geometry.boundingBox;
    if (!shape || shape.isEmpty()) return;
    if (!(o instanceof THREE.InstancedMesh)) {
      if (!o.visible || !inTheWay(shape, o.matrixWorld)) return;
      o.visible = false;
      hidden++;
      return;
    }
    let changed = false;
    for (let k = 0; k < o.count; k++) {
      o.getMatrixAt(k, place);
      const [x, y, z] = [0, 5, 10].map((i) => Math.abs(place.elements[i]));
      if (x + y + z < 1e-6 || !inTheWay(shape, place.premultiply(o.matrixWorld))) continue;
      o.setMatrixAt(k, GONE);
      changed = true;
      hidden++;
    }
    if (!changed) return;
    o.instanceMatrix.needsUpdate = true;
    o.computeBoundingSphere();
  };

  groep.updateMatrixWorld(true);
  for (const child of groep.children) look(child);
  return hidden;
}
