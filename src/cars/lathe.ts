import * as THREE from 'three';

/** A point of an outline that is turned around the axle: distance from it, place along it (m). */
export type DraaiPunt = readonly [r: number, x: number];

/** Turns an outline around the x axis; u runs around and v along the outline. */
export function gedraaid(profiel: readonly DraaiPunt[], seg: number): THREE.BufferGeometry {
  const punten = profiel.map(([r, x]) => new THREE.Vector2(r, x));
  return new THREE.LatheGeometry(punten, seg).rotateZ(-Math.PI / 2);
}

/** A cylinder along the x axis around its own middle, thicker or thinner toward +x. */
export const asCilinder = (
  binnen: number,
  buiten: number,
  lengte: number,
  seg: number,
  open = false,
): THREE.BufferGeometry =>
  new THREE.CylinderGeometry(buiten, binnen, lengte, seg, 1, open).rotateZ(-Math.PI / 2);
