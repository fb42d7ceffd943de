/** What is hidden needs no place in the world until it shows again. */
import * as THREE from 'three';

const plain = THREE.Object3D.prototype.updateMatrixWorld;

/**
 * Puts a thing that shows in its place, without what hangs from it; true when that must follow. With
 * `force` what it hangs from has moved.
 */
export function placeOne(o: THREE.Object3D, force: boolean): boolean {
  // Cameras do more than this, and see to the rest themselves.
  if (o.updateMatrixWorld !== plain && !(o instanceof THREE.Scene)) {
    o.updateMatrixWorld(force);
    return false;
  }
  if (o.matrixAutoUpdate) o.updateMatrix();
  if (!o.matrixWorldNeedsUpdate && !force) return false;
  if (o.matrixWorldAutoUpdate) {
    if (o.parent) o.matrixWorld.multiplyMatrices(o.parent.matrixWorld, o.matrix);
    else o.matrixWorld.copy(o.matrix);
  }
  o.matrixWorldNeedsUpdate = false;
  return true;
}

/** Hundreds of things are hidden in each picture: far ones, and effects that wait for their turn. */
function placeShown(o: THREE.Object3D, force: boolean): void {
  if (o.visible) {
    const moved = placeOne(o, force);
    for (const child of o.children) placeShown(child, moved);
  }
  // What it hangs from has moved meanwhile.
  else if (force) o.matrixWorldNeedsUpdate = true;
}

/** Every so many pictures the hidden things get their places too: some are measured from. */
const ALL_EVERY = 30;
let pictures = 0;

/** Does so when it's time. */
export function placeHidden(scene: THREE.Scene): void {
  if (pictures++ % ALL_EVERY === 0) plain.call(scene, false);
}

/** From now on a scene that never moves places only what shows. */
export function placeOnlyShown(scene: THREE.Scene): void {
  scene.matrixAutoUpdate = false;
  scene.updateMatrixWorld = (force = false) => {
    placeHidden(scene);
    placeShown(scene, force);
  };
}
