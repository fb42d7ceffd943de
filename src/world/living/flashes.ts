/** Cameras that flash in the crowd wherever the player is. */
import * as THREE from 'three';
import { decorAnim } from '../../core/picture/engine';
import { zachteGloed } from '../../core/shapes/canvas';
import { SIDES } from '../base/beside';
import type { World } from '../base/types';
import { gk216BaanAf } from '../dressing/straights';
import { gk218Speler } from './moments';

/** So many at most go off at once, each with this chance, so often (s). */
const FLASHES = 90;
const CHANCE = 0.18;
const EVERY = 0.09;
/** Only near the player (m). */
const NEAR = 60;
const EYES = 1.6;
/** A place every so many samples. */
const STEP = 3;
const NOWHERE = -9999;

/** Along both sides of the road, so far from its middle (m). */
export function gk218Flitsen({ groep, path, floor }: World, off: number): void {
  const places: number[] = [];
  for (let i = 0; i < path.samples.length; i += STEP) {
    const { x, z, right } = path.samples[i];
    for (const side of SIDES) {
      const px = x + right[0] * side * off;
      const pz = z + right[2] * side * off;
      if (gk216BaanAf(path, px, pz) >= off - 2) places.push(px, floor(px, pz) + EYES, pz);
    }
  }
  const at = new THREE.Float32BufferAttribute(new Float32Array(3 * FLASHES).fill(NOWHERE), 3);
  const geo = new THREE.BufferGeometry();
  geo.setAttribute('position', at);
  const flashes = new THREE.Points(
    geo,
    new THREE.PointsMaterial({
      map: zachteGloed(),
      size: 1.6,
      transparent: true,
      opacity: 0.95,
      depthWrite: false,
      blending: THREE.AdditiveBlending,
      toneMapped: false,
    }),
  );
  flashes.frustumCulled = false;
  groep.add(flashes);
  const near = new Int32Array(places.length / 3);
  let due = 0;
  decorAnim.push(function cameraFlashes(t) {
    if (t < due) return;
    due = t + EVERY;
    const p = gk218Speler();
    let found = 0;
    if (p)
      for (let k = 0; k < places.length; k += 3)
        if ((places[k] - p.x) ** 2 + (places[k + 2] - p.z) ** 2 < NEAR * NEAR) near[found++] = k;
    let lit = 0;
    for (let n = 0; n < FLASHES && found > 0; n++) {
      if (Math.random() > CHANCE) continue;
      const k = near[Math.floor(found * Math.random())];
      const x = places[k] + 3 * (Math.random() - 0.5);
      at.setXYZ(lit++, x, places[k + 1], places[k + 2] + 3 * (Math.random() - 0.5));
    }
    geo.setDrawRange(0, lit);
    flashes.visible = lit > 0;
    at.needsUpdate = true;
  });
}
