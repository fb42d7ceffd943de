import * as THREE from 'three';

/** Materials that live as long as the page and keep their compiled program between races. */
const blijvend = new WeakSet<THREE.Material>();

/** Marks a material as shared: releasing a race leaves it prepared. */
export function deelMateriaal<M extends THREE.Material>(m: M): M {
  blijvend.add(m);
  return m;
}

const KAARTEN = ['map', 'emissiveMap', 'normalMap', 'roughnessMap', 'alphaMap', 'aoMap'] as const;

function geefVrij(m: THREE.Material, gehad: Set<unknown>): void {
  if (gehad.has(m) || blijvend.has(m)) return;
  gehad.add(m);
  for (const naam of KAARTEN) {
    const tex: unknown = (m as unknown as Record<string, unknown>)[naam];
    // Pictures loaded from files are shared and stay; what was drawn at run time goes.
    if (tex instanceof THREE.CanvasTexture && !gehad.has(tex)) {
      gehad.add(tex);
      tex.dispose();
    }
  }
  m.dispose();
}

/**
 * Frees the GPU copies of everything below an object. The objects stay usable: what is drawn again
 * is prepared again.
 */
export function geefBoomVrij(boom: THREE.Object3D): void {
  const gehad = new Set<unknown>();
  boom.traverse((o) => {
    if (o instanceof THREE.Sprite) {
      // All sprites share one geometry of the renderer's own.
      geefVrij(o.material, gehad);
      return;
    }
    if (!(o instanceof THREE.Mesh || o instanceof THREE.Points || o instanceof THREE.Line)) return;
    o.geometry.dispose();
    const materialen: THREE.Material[] = Array.isArray(o.material) ? o.material : [o.material];
    for (const m of materialen) if (m) geefVrij(m, gehad);
    if (o instanceof THREE.InstancedMesh) o.dispose();
  });
}
