/**
 * The renderer remembers one shader program for each material. One that serves single things and sets
 * of copies by turns would make it look for the right program at every change, many times a picture.
 */
import * as THREE from 'three';

/** The same material for each kind of copies. */
interface ForCopies {
  plain: THREE.Material;
  tinted: THREE.Material;
}

/** Follows the material in everything, and is another one to the renderer. */
const follower = (m: THREE.Material): THREE.Material => Object.create(m);

/** Gives copies materials of their own, in place of those that last as long as the page. */
export function materialsOfCopies(
  materials: readonly THREE.Material[],
): (o: THREE.Object3D, m: THREE.Material) => THREE.Material {
  const forCopies = new Map<THREE.Material, ForCopies>(
    materials.map((m) => [m, { plain: follower(m), tinted: follower(m) }]),
  );
  return (o, m) => {
    const own = o instanceof THREE.InstancedMesh && forCopies.get(m);
    if (!own) return m;
    return o.instanceColor ? own.tinted : own.plain;
  };
}
