/** The wheels of a car: those that are alike take one draw together. */
import * as THREE from 'three';
import { shown } from '../../core/picture/casters';
import type { Engine } from '../../core/picture/engine';
import type { RaceState } from '../model/types';

/** Where nothing is drawn. */
const NOWHERE = new THREE.Vector3(0, -1e6, 0);

/** Wheels on the other side of a car may be mirrored, and their triangles look the other way then. */
const MIRROR = new THREE.Matrix4().makeScale(-1, 1, 1);
const isMirrored = ({ matrixWorld }: THREE.Object3D): boolean => matrixWorld.determinant() < 0;

/** Draws some meshes of one shape and material, which stay where they are but aren't drawn themselves. */
class Together extends THREE.InstancedMesh {
  override readonly boundingSphere = new THREE.Sphere();
  private readonly mirrored: boolean;

  constructor(private readonly meshes: readonly THREE.Mesh[]) {
    const [first] = meshes;
    super(first.geometry, first.material, meshes.length);
    const { receiveShadow, renderOrder } = first;
    Object.assign(this, { receiveShadow, renderOrder, matrixAutoUpdate: false });
    this.mirrored = isMirrored(first);
    if (this.mirrored) this.matrixWorld.copy(MIRROR);
    for (const o of meshes) o.layers.disableAll();
  }

  /** Follows them once they have found their places: it comes after them in the scene. */
  override updateMatrixWorld(): void {
    const { meshes, matrixWorld, mirrored, boundingSphere: ball } = this;
    let n = 0;
    for (const o of meshes) {
      if (!shown(o)) continue;
      this.setMatrixAt(n++, mirrored ? at.multiplyMatrices(MIRROR, o.matrixWorld) : o.matrixWorld);
    }
    this.count = n;
    this.instanceMatrix.needsUpdate = n > 0;
    if (n === 0) {
      ball.set(NOWHERE, 0);
      return;
    }
    ball.makeEmpty();
    for (const o of meshes) ball.expandByPoint(place.setFromMatrixPosition(o.matrixWorld));
    ball.radius += 1;
    if (mirrored) ball.applyMatrix4(matrixWorld);
  }
}

const place = new THREE.Vector3();
const at = new THREE.Matrix4();

export function drawWheelsTogether({ cars }: RaceState, { raceGroup }: Engine): void {
  for (const { model } of cars) {
    const alike = new Map<string, THREE.Mesh[]>();
    for (const { pivot } of model?.wielen ?? []) {
      pivot.updateWorldMatrix(true, true);
      pivot.traverse((o) => {
        if (!(o instanceof THREE.Mesh) || Array.isArray(o.material) || !o.visible) return;
        const key = `${o.geometry.id} ${o.material.id} ${isMirrored(o)}`;
        const list = alike.get(key);
        if (list) list.push(o);
        else alike.set(key, [o]);
      });
    }
    for (const meshes of alike.values()) if (meshes.length > 1) raceGroup.add(new Together(meshes));
  }
}
