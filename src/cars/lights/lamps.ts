import * as THREE from 'three';
import type { Vec3 } from '../../core/math';

/** Lamps of one body lie no farther than this from the outermost one (m): not those on the roof. */
const DIEP = 0.6;

type Kleur = (r: number, g: number, b: number) => boolean;

/** A lamp is brighter than white; its colour tells what it is for. */
const WIT: Kleur = (r, g, b) => r > 1 && g > 1 && b > 0.8;
const ROOD: Kleur = (r, g) => r > 1 && g < 0.4;

/**
 * The middle of a body's lamps on its left side, at the depth of the outermost: headlights at the
 * front (`kant` 1) or red lights at the tail (-1). Null for a body without.
 */
export function lampPlek(body: THREE.Object3D | undefined, kant: 1 | -1): Vec3 | null {
  if (!(body instanceof THREE.Mesh)) return null;
  const geo: THREE.BufferGeometry = body.geometry;
  const { position: p, color: c } = geo.attributes;
  if (!p || !c) return null;
  const soort = kant > 0 ? WIT : ROOD;
  const lampen: number[] = [];
  let verst = 0;
  for (let i = 0; i < p.count; i++) {
    const z = kant * p.getZ(i);
    if (p.getX(i) < 0 || z < 0 || !soort(c.getX(i), c.getY(i), c.getZ(i))) continue;
    lampen.push(i);
    verst = Math.max(verst, z);
  }
  let x = 0;
  let y = 0;
  let n = 0;
  for (const i of lampen) {
    if (kant * p.getZ(i) < verst - DIEP) continue;
    x += p.getX(i);
    y += p.getY(i);
    n++;
  }
  return n ? [x / n, y / n, kant * verst] : null;
}
