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

/**
 * What is chosen holds while the camera moves by less than `moves` (m) and turns by less than `turns`
 * (the cosine), since it was chosen for a view that reaches over by `moves` and is `wider`. After so
 * many pictures it's chosen anew all the same: what stands there may have changed.
 */
const HOLDS = { moves: 3, turns: Math.cos(0.022), wider: 1.07, pictures: 20 };

/** Calls `look` with what a camera sees and a little more, before each picture that needs it. */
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
  const place = new THREE.Vector3();
  const ahead = new THREE.Vector3();
  const chosen = { ahead: new THREE.Vector3(), lens: Number.NaN, pictures: 0 };
  sights.push((camera) => {
    camera.updateMatrixWorld();
    const { matrixWorld, matrixWorldInverse, projectionMatrix } = camera;
    place.setFromMatrixPosition(matrixWorld);
    ahead.setFromMatrixColumn(matrixWorld, 2);
    const lens = projectionMatrix.elements[5];
    if (
      chosen.pictures++ < HOLDS.pictures &&
      place.distanceToSquared(eye) < HOLDS.moves ** 2 &&
      ahead.dot(chosen.ahead) > HOLDS.turns &&
      Math.abs(lens / chosen.lens - 1) < 0.01
    )
      return;
    eye.copy(place);
    chosen.ahead.copy(ahead);
    chosen.lens = lens;
    chosen.pictures = 0;
    seen.copy(projectionMatrix);
    seen.elements[0] /= HOLDS.wider;
    seen.elements[5] /= HOLDS.wider;
    view.frustum.setFromProjectionMatrix(seen.multiply(matrixWorldInverse));
    for (const plane of view.frustum.planes) plane.constant += HOLDS.moves;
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
