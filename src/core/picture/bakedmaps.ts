/**
 * The maps that shiny things mirror, drawn on the graphics card from small scenes. When the card
 * loses its memory they come back empty; here they are drawn again.
 */
import * as THREE from 'three';
import { guarded } from '../base/guard';
import { isRecord } from '../base/storage';
import { freeTree } from '../shapes/release';

interface BakedMap {
  renderer: THREE.WebGLRenderer;
  target: THREE.WebGLRenderTarget;
  remake: () => THREE.WebGLRenderTarget;
  /** holds the picture since the last loss */
  replacement: THREE.WebGLRenderTarget | null;
}

const baked = new Set<BakedMap>();

const filters = new WeakMap<THREE.WebGLRenderer, THREE.PMREMGenerator>();

/** The one filter of a renderer: its shaders take longer to prepare than a map to make. */
export function mapFilter(renderer: THREE.WebGLRenderer): THREE.PMREMGenerator {
  const filter = filters.get(renderer) ?? new THREE.PMREMGenerator(renderer);
  filters.set(renderer, filter);
  return filter;
}

/** The surroundings in a scene as rough and smooth things mirror them. Releases the scene. */
export function bakeMap(
  renderer: THREE.WebGLRenderer,
  scene: THREE.Scene,
  blur: number,
  near?: number,
  far?: number,
): THREE.WebGLRenderTarget {
  const remake = (): THREE.WebGLRenderTarget => {
    try {
      return mapFilter(renderer).fromScene(scene, blur, near, far);
    } finally {
      freeTree(scene);
    }
  };
  const map: BakedMap = { renderer, target: remake(), remake, replacement: null };
  baked.add(map);
  map.target.addEventListener('dispose', () => {
    baked.delete(map);
    map.replacement?.dispose();
  });
  return map.target;
}

/** Frees what a lost card held for the maps of a renderer; they wait to be drawn again. */
export function freeLostMaps(renderer: THREE.WebGLRenderer): void {
  for (const map of [...baked]) {
    if (map.renderer !== renderer) continue;
    map.target.dispose();
    map.replacement = null;
    baked.add(map);
  }
}

/** Other pictures that were drawn on a card, each with what draws it. */
const drawn = new Map<() => void, THREE.WebGLRenderer>();

/** Draws a picture on the card, now and whenever the card has lost it. */
export function drawOnCard(renderer: THREE.WebGLRenderer, draw: () => void): void {
  draw();
  drawn.set(draw, renderer);
}

/** The renderers on a canvas that have maps. */
export const renderersOn = (canvas: EventTarget | null): Set<THREE.WebGLRenderer> =>
  new Set([...baked].map((m) => m.renderer).filter((r) => r.domElement === canvas));

/**
 * Draws every map and picture of a renderer again. Materials keep the textures they have: only what
 * the card holds for them is new. Returns how many maps there were.
 */
export function rebakeMaps(renderer: THREE.WebGLRenderer): number {
  let count = 0;
  for (const map of baked) {
    if (map.renderer !== renderer) continue;
    guarded('herstel lichtkaart', () => {
      map.replacement?.dispose();
      map.replacement = map.remake();
      const held: unknown = renderer.properties.get(map.target.texture);
      const fresh: unknown = renderer.properties.get(map.replacement.texture);
      if (isRecord(held) && isRecord(fresh)) Object.assign(held, fresh);
      count++;
    });
  }
  for (const [draw, owner] of drawn) if (owner === renderer) guarded('lost picture', draw);
  return count;
}
