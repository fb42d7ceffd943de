/** Cameras that flash in the crowd wherever the player is. */
import * as THREE from 'three';
import { decorAnim } from '../../core/picture/engine';
import { canvasTex, radialFill } from '../../core/shapes/canvas';
import type { World } from '../base/types';
import { gk218Speler } from './moments';

/** So many at most go off at once, each with this chance, so often (s). */
const FLASHES = 90;
const CHANCE = 0.18;
const EVERY = 0.09;
/** Only near the player (m). */
const NEAR = 60;
/** People hold their cameras over the heads before them (m). */
const HELD = 1.9;
const NOWHERE = -9999;
/** Width of the picture (px), of a ray at the middle as a share of that, and of the star (m). */
const PICTURE = 64;
const RAY = 0.035;
const SIZE = 1.9;

let star: THREE.Texture | undefined;

/** Four thin rays from a bright point: a round glow would be a white ball by day. */
export const flashPicture = (): THREE.Texture =>
  (star ??= canvasTex(PICTURE, PICTURE, (ctx) => {
    const middle = PICTURE / 2;
    const thin = RAY * PICTURE;
    ctx.beginPath();
    for (let k = 0; k < 8; k++) {
      const [a, far] = [(k * Math.PI) / 4, k % 2 ? thin * Math.SQRT2 : middle];
      ctx.lineTo(middle + far * Math.cos(a), middle + far * Math.sin(a));
    }
    ctx.fillStyle = '#fff';
    ctx.fill();
    radialFill(ctx, PICTURE, 0, [
      [0, 'rgba(255,255,255,1)'],
      [0.1, 'rgba(255,255,255,0.75)'],
      [0.3, 'rgba(255,255,255,0)'],
    ]);
  }));

/** Only where people stand; so every part has placed its own by then. */
export function gk218Flitsen({ groep, common: { people } }: World): void {
  const crowd = [...people.cheering, ...people.standing];
  const at = new THREE.Float32BufferAttribute(new Float32Array(3 * FLASHES).fill(NOWHERE), 3);
  const geo = new THREE.BufferGeometry();
  geo.setAttribute('position', at);
  const flashes = new THREE.Points(
    geo,
    new THREE.PointsMaterial({
      map: flashPicture(),
      size: SIZE,
      transparent: true,
      depthWrite: false,
      blending: THREE.AdditiveBlending,
      toneMapped: false,
      // A light is as bright in the haze.
      fog: false,
    }),
  );
  flashes.frustumCulled = false;
  groep.add(flashes);
  const near = new Int32Array(crowd.length);
  let due = 0;
  decorAnim.push(function cameraFlashes(t) {
    if (t < due) return;
    due = t + EVERY;
    const p = gk218Speler();
    let found = 0;
    if (p)
      for (let k = 0; k < crowd.length; k++)
        if ((crowd[k].x - p.x) ** 2 + (crowd[k].z - p.z) ** 2 < NEAR * NEAR) near[found++] = k;
    let lit = 0;
    for (let n = 0; n < FLASHES && found > 0; n++) {
      if (Math.random() > CHANCE) continue;
      const { x, y, z } = crowd[near[Math.floor(found * Math.random())]];
      at.setXYZ(lit++, x, y + HELD, z);
    }
    geo.setDrawRange(0, lit);
    flashes.visible = lit > 0;
    at.needsUpdate = true;
  });
}
