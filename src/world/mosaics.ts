/** Joins what stands still in ground cells once more, where draws are dear, and chooses what is seen. */
import * as THREE from 'three';
import { kwaliteit } from '../core/base/quality';
import { sights } from '../core/picture/engine';
import type { FlockView } from '../core/shapes/flock';
import { makeMosaics } from '../core/shapes/mosaic';
import type { World } from './base/types';

/** Whether all cells of a part share a draw, so that they may be small. */
export const hasMosaics = ({ path }: Pick<World, 'path'>): boolean =>
  kwaliteit() === 'laag' && path.soort !== 'stad';

/** Calls `look` with what a camera sees, before each picture. */
export function lookEach(
  { engine: { scene }, hides }: Pick<World, 'engine' | 'hides'>,
  look: (view: FlockView) => void,
): void {
  const view: FlockView = {
    eye: new THREE.Vector3(),
    frustum: new THREE.Frustum(),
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
    (o): o is THREE.Mesh => o instanceof THREE.Mesh && o.userData.brok && !o.castShadow,
  );
  const mosaics = makeMosaics(groep, cells);
  lookEach(w, (view) => {
    for (const o of mosaics) o.look(view);
  });
}
