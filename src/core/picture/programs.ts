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

/** Lets copies have programs of their own; for materials that last as long as the page. */
export function keepPrograms(r: THREE.WebGLRenderer, materials: readonly THREE.Material[]): void {
  const forCopies = new Map<THREE.Material, ForCopies>(
    materials.map((m) => [m, { plain: follower(m), tinted: follower(m) }]),
  );
  const draw = r.renderBufferDirect;
  r.renderBufferDirect = (camera, scene, geometry, material, object, group) => {
    const own = object instanceof THREE.InstancedMesh && forCopies.get(material);
    const m = !own ? material : object.instanceColor ? own.tinted : own.plain;
    draw(camera, scene, geometry, m, object, group);
  };
}
