/** The brilliant that red stones are, and whatever else is cut like one. */
import * as THREE from 'three';
import { pictureNr } from './atlas';
import { addSprite, type SpriteBatch } from './sprites';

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

const GLOW = pictureNr('gloed');
const WHITE = new THREE.Color(0xffffff);
const spot = new THREE.Vector3();

/** A glint on a stone: two thin rays across each other, `size` metres long, as bright as `flash`. */
export function addGlint(
  sprites: SpriteBatch,
  at: THREE.Vector3,
  eye: THREE.Vector3,
  size: number,
  turn: number,
  flash: number,
): void {
  // In front of the stone, which would cut it off.
  const { x, y, z } = spot.copy(at).lerp(eye, Math.min(0.5, 1 / Math.max(0.1, at.distanceTo(eye))));
  const long = size * (0.5 + 0.5 * flash);
  for (const a of [0, Math.PI / 2])
    addSprite(sprites, GLOW, x, y, z, long, 0.09 * size, turn + a, WHITE, flash, 1);
  addSprite(sprites, GLOW, x, y, z, 0.2 * long, 0.2 * long, 0, WHITE, flash, 1);
}
