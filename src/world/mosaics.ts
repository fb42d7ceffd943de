/** Joins what stands still in ground cells once more, where draws are dear, and chooses what is seen. */
import * as THREE from 'three';
import { kwaliteit } from '../core/base/quality';
import { sights } from '../core/picture/engine';
import { Outlook } from '../core/picture/outlook';
import { CELL, type FlockView } from '../core/shapes/flock';
import { makeMosaics } from '../core/shapes/mosaic';
import type { World } from './base/types';

/** Whether all cells of a part share a draw, so that they may be small. */
export const hasMosaics = (): boolean => ['laag', 'middel'].includes(kwaliteit());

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

/** Calls `look` with what a camera sees and a little more, before each picture that needs it. */
export function lookEach(
  { engine: { scene }, hides }: Pick<World, 'engine' | 'hides'>,
  look: (view: FlockView) => void,
): void {
  const eye = new THREE.Vector3();
  const outlook = new Outlook(hides ? new Sight(eye, hides) : new THREE.Frustum(), eye);
  const view: FlockView = { eye, frustum: outlook.frustum, limit: Infinity, hides };
  sights.push((camera) => {
    camera.updateMatrixWorld();
    if (!outlook.look(camera)) return;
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
