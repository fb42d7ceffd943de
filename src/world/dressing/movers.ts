/** Animals that go about: copies of a model whose two poses take turns, one draw for all. */
import * as THREE from 'three';
import { gkKitGeo } from '../models/copies';
import { GK_KIT } from '../models/library';
import { gkKitMat } from '../models/materials';
import { fitHeight } from '../models/merged';

export interface Pose {
  x: number;
  y: number;
  z: number;
  /** turn of its nose, which is its +z */
  rot: number;
  /** lean to a side */
  roll?: number;
}

/** Where something that goes round looks, at angle `a` of its circle; `v` is negative for clockwise. */
export const heading = (a: number, v: number): number => (v > 0 ? -a : Math.PI - a);

export class Troop {
  readonly group = new THREE.Group();
  private readonly poses: THREE.InstancedMesh[][];
  private readonly places: THREE.InstancedBufferAttribute;
  private readonly at = new THREE.Object3D();

  /** `keys` are the models of both poses, `height` that of a copy (m). */
  constructor(keys: readonly [string, string], count: number, height: number) {
    this.places = new THREE.InstancedBufferAttribute(new Float32Array(16 * count), 16);
    this.places.setUsage(THREE.DynamicDrawUsage);
    this.at.scale.setScalar(fitHeight(keys[0], height).scale);
    this.poses = keys.map((key) =>
      GK_KIT.modellen[key].delen.map(({ m }, part) => {
        const o = new THREE.InstancedMesh(gkKitGeo(key, part), gkKitMat(m), count);
        o.instanceMatrix = this.places;
        // They are never all in one place.
        o.frustumCulled = false;
        o.userData.kit = key;
        return o;
      }),
    );
    this.group.add(...this.poses.flat());
    // Nobody measures it from where it is now.
    this.group.userData.joined = true;
  }

  put(nr: number, { x, y, z, rot, roll = 0 }: Pose): void {
    this.at.position.set(x, y, z);
    this.at.rotation.set(0, rot, roll);
    this.at.updateMatrix();
    this.at.matrix.toArray(this.places.array, 16 * nr);
    this.places.needsUpdate = true;
  }

  /** Shows one of the poses. */
  show(pose: number): void {
    for (const [nr, parts] of this.poses.entries()) for (const o of parts) o.visible = nr === pose;
  }
}
