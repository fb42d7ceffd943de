/** The brilliant that red stones are, and whatever else is cut like one. */
import * as THREE from 'three';

/** Radius and height from the tip upwards (m). */
const CUT = [
  [0, -0.95],
  [0.78, -0.05],
  [0.82, 0.05],
  [0.55, 0.38],
  [0, 0.42],
];

let made: THREE.BufferGeometry | undefined;

/** A gem of ten sides with flat facets; one for the page. */
export function gkEdelGeo(): THREE.BufferGeometry {
  if (!made) {
    const points = CUT.map(([r, y]) => new THREE.Vector2(r, y));
    made = new THREE.LatheGeometry(points, 10).toNonIndexed();
    made.computeVertexNormals();
  }
  return made;
}
