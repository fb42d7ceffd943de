/** The scene of the race. What is hidden needs no place in the world until it shows again. */
import * as THREE from 'three';

const plain = THREE.Object3D.prototype.updateMatrixWorld;

/** Hundreds of things are hidden in each picture: far ones, and effects that wait for their turn. */
function placeShown(o: THREE.Object3D, force: boolean): void {
  if (!o.visible) {
    // Its parents have moved meanwhile.
    if (force) o.matrixWorldNeedsUpdate = true;
    return;
  }
  if (o.matrixAutoUpdate) o.updateMatrix();
  let moved = force;
  if (o.matrixWorldNeedsUpdate || force) {
    if (o.matrixWorldAutoUpdate) {
      if (o.parent) o.matrixWorld.multiplyMatrices(o.parent.matrixWorld, o.matrix);
      else o.matrixWorld.copy(o.matrix);
    }
    o.matrixWorldNeedsUpdate = false;
    moved = true;
  }
  for (const child of o.children) {
    // Cameras do more than this.
    if (child.updateMatrixWorld === plain) placeShown(child, moved);
    else child.updateMatrixWorld(moved);
  }
}

/** Every so many pictures the hidden things get their places too: some are measured from. */
const ALL_EVERY = 30;

export class RaceScene extends THREE.Scene {
  private nr = 0;

  override updateMatrixWorld(force = false): void {
    if (this.nr++ % ALL_EVERY === 0) super.updateMatrixWorld(force);
    else placeShown(this, force);
  }
}
