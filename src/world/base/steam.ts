/** Steam over hot springs, and the geyser. */

import * as THREE from 'three';
import { decorAnim } from '../../core/picture/engine';
import { canvasTex, radialFill } from '../../core/shapes/canvas';

/** Time between two eruptions (s), the part of it that the geyser erupts, and how high (m). */
const CYCLE = 11;
const ERUPTION_SHARE = 0.28;

export const stoomTextuur = (): THREE.CanvasTexture =>
  canvasTex(64, 64, (ctx) =>
    radialFill(ctx, 64, 2, [
      [0, 'rgba(255,255,255,0.85)'],
      [0.5, 'rgba(240,246,252,0.35)'],
      [1, 'rgba(240,246,252,0)'],
    ]),
  );

/** How strongly the geyser erupts t seconds after it was made: 0 at rest, at most 1. */
export function eruption(t: number): number {
  const c = (t % CYCLE) / CYCLE;
  return c < ERUPTION_SHARE ? Math.sin((Math.PI * c) / ERUPTION_SHARE) : 0;
}

/** Height (m) over the source of steam that has risen for the part f of its way. */
export const steamHeight = (f: number, geyser: boolean, e: number): number =>
  geyser ? 4 + 10 * f + 26 * e * f : 0.5 + 9 * f;

/** Steam over a hot spring, or over the geyser, which throws it up to 40 m every 11 s. */
export function maakStoom(
  group: THREE.Object3D,
  x: number,
  y: number,
  z: number,
  n: number,
  geyser: boolean,
  texture: THREE.Texture,
): void {
  const cloud = new THREE.Group();
  cloud.position.set(x, y, z);
  const flakes = Array.from({ length: n }, (_, i) => {
    const sprite = new THREE.Sprite(
      new THREE.SpriteMaterial({
        map: texture,
        color: '#f4f8fc',
        transparent: true,
        depthWrite: false,
        fog: true,
        opacity: 0,
      }),
    );
    cloud.add(sprite);
    return {
      sprite,
      fase: i / n,
      kant: Math.random() * 6.28,
      snelheid: 0.8 + 0.4 * Math.random(),
    };
  });
  group.add(cloud);
  let t0 = -1;
  decorAnim.push(function steam(now) {
    if (t0 < 0) t0 = now;
    const t = now - t0;
    const e = geyser ? eruption(t) : 0;
    for (const { sprite, fase, kant, snelheid } of flakes) {
      const f = (fase + 0.12 * snelheid * t) % 1;
      const drift = f * f * (geyser ? 9 : 5);
      const width = 0.4 + 1.6 * f;
      sprite.position.set(
        Math.cos(kant) * width + drift,
        steamHeight(f, geyser, e),
        Math.sin(kant) * width + 0.4 * drift,
      );
      sprite.scale.setScalar(geyser ? 2.5 + 7 * f + 3 * e : 1.6 + 5.5 * f);
      sprite.material.opacity = Math.sin(Math.PI * f) * (geyser ? 0.35 + 0.5 * e : 0.3);
    }
  });
}
