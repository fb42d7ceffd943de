/** What is left of an old oval in a park: a steep bend of weathered concrete. */
import * as THREE from 'three';
import { mulc, type Vec3 } from '../../core/base/math';
import { hash2 } from '../../core/base/noise';
import { Sculpture } from '../base/sculpture';
import { screenColour } from '../base/shapes';

/** Radius of the bend's middle (m), how far it reaches to both sides (rad), and in how many slabs. */
const RADIUS = 74;
const REACH = 0.95;
const SLABS = 22;
const CONCRETE = screenColour('#c9c0ac');
const WEEDS = screenColour('#7f8c52');
const WHITE = screenColour('#f2efe6');
const RAIL = screenColour('#c23b2c');
const WALL = screenColour('#968e7e');

/** Across the bend, from its foot to behind its rim: distance from the middle line and height (m), and the colour up to there. */
const PROFILE: readonly (readonly [off: number, high: number, colour: Vec3])[] = [
  [-11, -1, CONCRETE],
  [-9, 0.4, WEEDS],
  [-8.4, 0.7, WHITE],
  [-3, 3.6, CONCRETE],
  [2, 8, CONCRETE],
  [4.6, 11.6, CONCRETE],
  [5, 12.2, WHITE],
  [5.1, 13.4, RAIL],
  [5.4, 13.4, RAIL],
  [6.4, -3, WALL],
];

/** It opens toward +z. */
export function banking(): Sculpture {
  const p: number[] = [];
  const c: number[] = [];
  const at = (slab: number, [off, high]: (typeof PROFILE)[number]): Vec3 => {
    const a = REACH * ((2 * slab) / SLABS - 1);
    const r = RADIUS + off;
    return [r * Math.sin(a), high, RADIUS - r * Math.cos(a)];
  };
  const face = (corners: readonly Vec3[], colour: Vec3): void => {
    for (const corner of corners) {
      p.push(...corner);
      c.push(...colour);
    }
  };
  for (let slab = 0; slab < SLABS; slab++) {
    for (let k = 1; k < PROFILE.length; k++) {
      const [low, high] = [PROFILE[k - 1], PROFILE[k]];
      const [a, b, d, e] = [at(slab, low), at(slab + 1, low), at(slab + 1, high), at(slab, high)];
      const shade = mulc(high[2], 0.84 + 0.22 * hash2(slab, k, 3));
      face([a, b, d, a, d, e], shade);
    }
  }
  // Both ends are cut off straight.
  for (const slab of [0, SLABS]) {
    const foot = at(slab, [3, -3, WALL]);
    for (let k = 1; k < PROFILE.length; k++) {
      const [a, b] = [at(slab, PROFILE[k - 1]), at(slab, PROFILE[k])];
      face(slab ? [foot, b, a] : [foot, a, b], WALL);
    }
  }
  const g = new THREE.BufferGeometry();
  g.setAttribute('position', new THREE.Float32BufferAttribute(p, 3));
  g.setAttribute('color', new THREE.Float32BufferAttribute(c, 3));
  g.computeVertexNormals();
  return new Sculpture().add(g, '#ffffff');
}
