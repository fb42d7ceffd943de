/** Masts whose front shows the drone's live picture, and whose back a TV channel. */
import * as THREE from 'three';
import type { Vec3 } from '../../core/base/math';
import { hasLive } from './livetv';
import { type MastKind, type MastSite, type MastSpot, placeMasts } from './masts';
import { TvFaces } from './tvfaces';

/** The plane by which the live television knows its screens, and its scale on a mast. */
const PLANE = [36, 14] as const;
const SCALE = 0.42;
const RED: Vec3 = [1.5, 0.05, 0.02];

const KIND: MastKind = {
  wide: SCALE * PLANE[0],
  high: SCALE * PLANE[1],
  rim: 1.2,
  deep: 1,
  post: 0.8,
  steel: '#23272d',
  light: RED,
};

/** A screen for the live television, around its middle. */
export function liveScreen(
  { x, y, z, rot }: { x: number; y: number; z: number; rot: number },
  scale: number,
): THREE.Mesh {
  const o = new THREE.Mesh(new THREE.PlaneGeometry(...PLANE));
  o.position.set(x, y, z);
  o.rotation.y = rot;
  o.scale.setScalar(scale);
  return o;
}

/** Below "hoog", where there are no live pictures, both sides show a channel. */
export function gk218LiveMasten(site: MastSite, spots: readonly MastSpot[]): void {
  const tv = new TvFaces();
  for (const [i, spot] of placeMasts(site, KIND, spots).entries()) {
    tv.add(i, { ...spot, rot: spot.rot + Math.PI }, KIND.wide, KIND.high, KIND.deep + 0.1);
    if (hasLive()) site.groep.add(liveScreen(spot, SCALE));
    else tv.add(i + 1, spot, KIND.wide, KIND.high);
  }
  tv.place(site.groep);
}
