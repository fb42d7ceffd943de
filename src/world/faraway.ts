/** Tells the engine what it needn't draw from afar, once everything stands. */

import * as THREE from 'three';
import type { World } from './base/types';

/** Single things smaller than this are hidden at a distance (radius, m). */
const SMALL = 8;

export function markFaraway({ engine, groep }: Pick<World, 'engine' | 'groep'>): void {
  const box = new THREE.Box3();
  const ball = new THREE.Sphere();
  for (const o of groep.children) {
    if (o.userData.brok || o instanceof THREE.InstancedMesh || !o.visible) continue;
    if (o instanceof THREE.Sprite) {
      ball.center.copy(o.position);
      ball.radius = Math.max(o.scale.x, o.scale.y) / 2;
    } else if (o instanceof THREE.Mesh || (o.children.length > 0 && o.children.length <= 6)) {
      box.setFromObject(o);
      if (box.isEmpty()) continue;
      box.getBoundingSphere(ball);
    } else continue;
    if (ball.radius >= SMALL) continue;
    o.userData.klein = true;
    o.userData.kc = ball.center.clone();
  }
  engine._brokken = [];
  groep.traverse((o) => {
    if (o.userData.brok || o.userData.klein) engine._brokken.push(o);
  });
}
