/** Joins what stands still in ground cells once more, where draws are dear, and chooses what is seen. */
import * as THREE from 'three';
import { kwaliteit } from '../core/base/quality';
import { sights } from '../core/picture/engine';
import { CELL, type FlockView } from '../core/shapes/flock';
import { makeMosaics } from '../core/shapes/mosaic';
import type { World } from './base/types';

/** Whether all cells of a part share a draw, so that they may be small. */
export const hasMosaics = (): boolean => kwaliteit() === 'laag';

/** What a camera sees, less what something hides from it. */
class Sight extends THREE.Frustum {
  constructor(
    private readonly eye: THREE.Vector3,
    private readonly hides: NonNullable<FlockView['hides']>,
  ) {
    super();
  }

  override intersectsBox(box: THREE.Box3): boolean {
    if (!super.intersectsBox(box)) return false;
    const { min, max } = box;
    for (let x = CELL * Math.floor(min.x / CELL); x <= max.x; x += CELL)
      for (let z = CELL * Math.floor(min.z / CELL); z <= max.z; z += CELL)
        if (!this.hides(this.eye, x, z, max.y)) return true;
    return false;
  }
}

/** Calls `look` with what a camera sees, before each picture. */
export function lookEach(
  { engine: { scene }, hides }: Pick<World, 'engine' | 'hides'>,
  look: (view: FlockView) => void,
): void {
  const eye = new THREE.Vector3();
  const view: FlockView = {
    eye,
    frustum: hides ? new Sight(eye, hides) : new THREE.Frustum(),
    limit: Infinity,
    hides,
  };
  const seen = new THREE.Matrix4();
  sights.push((camera) => {
    camera.updateMatrixWorld();
    view.eye.setFromMatrixPosition(camera.matrixWorld);
    view.frustum.setFromProjectionMatrix(
      seen.multiplyMatrices(camera.projectionMatrix, camera.matrixWorldInverse),
    );
    view.limit = scene.fog instanceof THREE.Fog ? scene.fog.far * 1.04 : Infinity;
    look(view);
  });
}

export function joinCells(w: Pick<World, 'engine' | 'groep' | 'hides'>): void {
  const { groep } = w;
  const cells = groep.children.filter(
    (o): o is THREE.Mesh =>
      o instanceof THREE.Mesh && o.userData.brok && !o.userData.whole && !o.castShadow,
  );
  const mosaics = makeMosaics(groep, cells);
  lookEach(w, (view) => {
    for (const o of mosaics) o.look(view);
  });
}
