import type * as THREE from 'three';

/**
 * Turns every triangle around that is wound against its normals. Materials drawn from both sides
 * take the winding's word for which side is lit, so such a triangle would be lit from inside.
 */
export function gk174Winding(geo: THREE.BufferGeometry): void {
  const { position: p, normal: n } = geo.attributes;
  const index = geo.index;
  if (!index || !n) return;
  for (let t = 0; t < index.count; t += 3) {
    const a = index.getX(t);
    const b = index.getX(t + 1);
    const c = index.getX(t + 2);
    const ux = p.getX(b) - p.getX(a);
    const uy = p.getY(b) - p.getY(a);
    const uz = p.getZ(b) - p.getZ(a);
    const vx = p.getX(c) - p.getX(a);
    const vy = p.getY(c) - p.getY(a);
    const vz = p.getZ(c) - p.getZ(a);
    const mee =
      (uy * vz - uz * vy) * (n.getX(a) + n.getX(b) + n.getX(c)) +
      (uz * vx - ux * vz) * (n.getY(a) + n.getY(b) + n.getY(c)) +
      (ux * vy - uy * vx) * (n.getZ(a) + n.getZ(b) + n.getZ(c));
    if (mee >= 0) continue;
    index.setX(t + 1, c);
    index.setX(t + 2, b);
  }
  index.needsUpdate = true;
}
