/** Round shapes that are turned around the axle of a wheel. */
import * as THREE from 'three';

/** A point of an outline that is turned around the axle: distance from it, place along it (m). */
export type LathePoint = readonly [r: number, x: number];

/**
 * Turns an outline around the x axis; u runs around and v along the outline, evenly from point to
 * point. `keuze` takes only these points of it, each with the v that it has in the whole.
 */
export function lathe(
  profile: readonly LathePoint[],
  seg: number,
  keuze?: readonly number[],
): THREE.BufferGeometry {
  const line = keuze ? keuze.map((i) => profile[i]) : profile;
  const geo = new THREE.LatheGeometry(
    line.map(([r, x]) => new THREE.Vector2(r, x)),
    seg,
  ).rotateZ(-Math.PI / 2);
  const { uv } = geo.attributes;
  if (keuze) {
    for (let i = 0; i < uv.count; i++) uv.setY(i, keuze[i % keuze.length] / (profile.length - 1));
  }
  return geo;
}

/** A cylinder along the x axis around its own middle, thicker or thinner toward +x. */
export const axleCylinder = (
  inner: number,
  outer: number,
  lengte: number,
  seg: number,
  open = false,
): THREE.BufferGeometry =>
  new THREE.CylinderGeometry(outer, inner, lengte, seg, 1, open).rotateZ(-Math.PI / 2);
