import * as THREE from 'three';

/** A point of an outline that is turned around the axle: distance from it, place along it (m). */
export type DraaiPunt = readonly [r: number, x: number];

/**
 * Turns an outline around the x axis; u runs around and v along the outline, evenly from point to
 * point. `keuze` takes only these points of it, each with the v that it has in the whole.
 */
export function gedraaid(
  profiel: readonly DraaiPunt[],
  seg: number,
  keuze?: readonly number[],
): THREE.BufferGeometry {
  const lijn = keuze ? keuze.map((i) => profiel[i]) : profiel;
  const geo = new THREE.LatheGeometry(
    lijn.map(([r, x]) => new THREE.Vector2(r, x)),
    seg,
  ).rotateZ(-Math.PI / 2);
  const { uv } = geo.attributes;
  if (keuze) {
    for (let i = 0; i < uv.count; i++) uv.setY(i, keuze[i % keuze.length] / (profiel.length - 1));
  }
  return geo;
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
