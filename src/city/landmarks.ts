/** The famous buildings of a city, by its style; those that stand far out are seen through the haze. */
import * as THREE from 'three';
import type { Build } from '../world/base/types';
import type { CityStyle } from './cities';
import type { CityWorld } from './site';

/** Builds the landmarks of one style into the city's group. */
export type CityLandmarks = (w: CityWorld) => void;

const GK216_STAD: Partial<Record<CityStyle, CityLandmarks>> = {};

/** Farther than this from the city's middle there is no haze over a landmark (m). */
const FAR = 650;

/** Takes the haze off what stands far out; meshes that share a material nearer by keep theirs. */
function clearHaze(
  tree: THREE.Object3D,
  { midX, midZ }: Pick<CityWorld['site'], 'midX' | 'midZ'>,
): void {
  const place = new THREE.Vector3();
  tree.updateMatrixWorld(true);
  tree.traverse((o) => {
    if (!(o instanceof THREE.Mesh) || o.geometry instanceof THREE.PlaneGeometry) return;
    const material: unknown = o.material;
    if (!(material instanceof THREE.Material) || material.transparent) return;
    place.setFromMatrixPosition(o.matrixWorld);
    if (Math.hypot(place.x - midX, place.z - midZ) <= FAR) return;
    const clear = material.clone();
    if ('fog' in clear) clear.fog = false;
    o.material = clear;
  });
}

/** Stands after the city's own sights, ahead of its straights. */
export function cityLandmarks(w: CityWorld): Build | undefined {
  const build = GK216_STAD[w.site.stijl];
  if (!build) return undefined;
  return () => {
    const before = w.groep.children.length;
    build(w);
    for (const o of w.groep.children.slice(before)) clearHaze(o, w.site);
  };
}
