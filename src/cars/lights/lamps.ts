/** Finds a body's lamps by their colour, for whatever has to hang there. */
import * as THREE from 'three';
import type { Vec3 } from '../../core/base/math';

/** Lamps of one body lie no farther than this from the outermost one (m): not those on the roof. */
const DEPTH = 0.6;

type LampColour = (r: number, g: number, b: number) => boolean;

/** A lamp is brighter than white; its colour tells what it is for. */
const WHITE: LampColour = (r, g, b) => r > 1 && g > 1 && b > 0.8;
const RED: LampColour = (r, g) => r > 1 && g < 0.4;

/**
 * The middle of a body's lamps on its left side, at the depth of the outermost: headlights at the
 * front (`side` 1) or red lights at the tail (-1). Null for a body without.
 */
export function lampSpot(body: THREE.Object3D | undefined, side: 1 | -1): Vec3 | null {
  if (!(body instanceof THREE.Mesh)) return null;
  const geo: THREE.BufferGeometry = body.geometry;
  const { position: p, color: c } = geo.attributes;
  if (!p || !c) return null;
  const kind = side > 0 ? WHITE : RED;
  const lamps: number[] = [];
  let farthest = 0;
  for (let i = 0; i < p.count; i++) {
    const z = side * p.getZ(i);
    if (p.getX(i) < 0 || z < 0 || !kind(c.getX(i), c.getY(i), c.getZ(i))) continue;
    lamps.push(i);
    farthest = Math.max(farthest, z);
  }
  let x = 0;
  let y = 0;
  let n = 0;
  for (const i of lamps) {
    if (side * p.getZ(i) < farthest - DEPTH) continue;
    x += p.getX(i);
    y += p.getY(i);
    n++;
  }
  return n ? [x / n, y / n, side * farthest] : null;
}
