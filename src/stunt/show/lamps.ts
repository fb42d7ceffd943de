/** Light from above on what stands around a track: cones that one sees in the air. */
import * as THREE from 'three';
import { ownValue } from '../../core/base/storage';
import { beamMaterial, beamShape } from '../../world/base/beam';

export interface Lamp {
  x: number;
  y: number;
  z: number;
  high: number;
  colour: THREE.ColorRepresentation;
}

/** How strong light in the air is, where it's dark enough to see it. */
const LIGHT: Readonly<Record<string, number>> = { nacht: 0.42, avond: 0.26 };

/** Cones of light from above things on the ground: one draw for all. */
export function lightCones(groep: THREE.Object3D, thema: string, lamps: readonly Lamp[]): void {
  const strong = ownValue(LIGHT, thema);
  if (!strong || lamps.length === 0) return;
  const shape = beamShape(1, 0.01, 0.32).rotateX(Math.PI).translate(0, 1, 0);
  const cones = new THREE.InstancedMesh(shape, beamMaterial('#ffffff', strong), lamps.length);
  const pose = new THREE.Matrix4();
  lamps.forEach(({ x, y, z, high, colour }, k) => {
    cones.setMatrixAt(k, pose.makeScale(high, high, high).setPosition(x, y, z));
    cones.setColorAt(k, new THREE.Color(colour));
  });
  cones.computeBoundingSphere();
  cones.userData.gk213Laat = true;
  groep.add(cones);
}
