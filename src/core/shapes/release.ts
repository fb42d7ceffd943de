/** Gives back the graphics memory of what a race used. */
import * as THREE from 'three';

/** Materials that live as long as the page and keep their compiled program between races. */
const lasting = new WeakSet<THREE.Material>();

const lastingOnes = new Set<WeakRef<THREE.Material>>();

/** Marks a material as shared: releasing a race leaves it prepared. */
export function shareMaterial<M extends THREE.Material>(m: M): M {
  lasting.add(m);
  lastingOnes.add(new WeakRef(m));
  return m;
}

/** Prepares the shared materials anew, after a change that concerns all of them. */
export function refreshShared(): void {
  for (const ref of lastingOnes) {
    const m = ref.deref();
    if (m) m.needsUpdate = true;
    else lastingOnes.delete(ref);
  }
}

const TEXTURE_SLOTS = [
  'map',
  'emissiveMap',
  'normalMap',
  'roughnessMap',
  'alphaMap',
  'aoMap',
] as const;

function freeMaterial(m: THREE.Material, done: Set<unknown>): void {
  if (done.has(m) || lasting.has(m)) return;
  done.add(m);
  for (const name of TEXTURE_SLOTS) {
    const tex: unknown = (m as unknown as Record<string, unknown>)[name];
    // Pictures loaded from files are shared and stay, but for those that few races show; what was
    // drawn at run time goes.
    if (!(tex instanceof THREE.Texture) || done.has(tex)) continue;
    if (tex instanceof THREE.CanvasTexture || tex.userData.fewRaces === true) {
      done.add(tex);
      tex.dispose();
    }
  }
  m.dispose();
}

/**
 * Frees the GPU copies of everything below an object. The objects stay usable: what is drawn again
 * is prepared again.
 */
export function freeTree(tree: THREE.Object3D): void {
  const done = new Set<unknown>();
  tree.traverse((o) => {
    if (o instanceof THREE.Sprite) {
      // All sprites share one geometry of the renderer's own.
      freeMaterial(o.material, done);
      return;
    }
    if (!(o instanceof THREE.Mesh || o instanceof THREE.Points || o instanceof THREE.Line)) return;
    o.geometry.dispose();
    const materials: THREE.Material[] = Array.isArray(o.material) ? o.material : [o.material];
    for (const m of materials) if (m) freeMaterial(m, done);
    if (o instanceof THREE.InstancedMesh) o.dispose();
  });
}
