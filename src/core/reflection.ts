import * as THREE from 'three';
import type { Vec3 } from './math';
import type { Theme } from './theme';

/** Light panels low in the sky, as a photographer would set them: angle (rad) and width (m). */
const PANELEN: readonly (readonly [number, number])[] = [
  [0.6, 468],
  [2.4, 286],
  [4.1, 390],
];

const effen = (kleur: Vec3, side: THREE.Side = THREE.DoubleSide) =>
  new THREE.MeshBasicMaterial({ color: new THREE.Color(...kleur), side, fog: false });

/** The surroundings that the car paint reflects: sky, a dark ground, a band of land, panels, sun. */
export function reflectieScene(theme: Theme, hemel: THREE.Group): THREE.Scene {
  const scene = new THREE.Scene();
  scene.add(hemel);
  const g: Vec3 = theme.grass?.[0] ?? [0.2, 0.3, 0.15];

  const grond = new THREE.Mesh(
    new THREE.CircleGeometry(900, 32),
    effen([0.05 + 0.18 * g[0], 0.05 + 0.18 * g[1], 0.05 + 0.18 * g[2]]),
  );
  grond.rotation.x = -Math.PI / 2;
  grond.position.y = -8;
  scene.add(grond);

  const band = new THREE.Mesh(
    new THREE.CylinderGeometry(700, 700, 90, 48, 1, true),
    effen([0.03 + 0.22 * g[0], 0.03 + 0.22 * g[1], 0.035 + 0.22 * g[2]], THREE.BackSide),
  );
  band.position.y = 20;
  scene.add(band);

  for (const [hoek, breedte] of PANELEN) {
    const paneel = new THREE.Mesh(new THREE.PlaneGeometry(breedte, 70), effen([1.6, 1.6, 1.65]));
    paneel.position.set(Math.cos(hoek) * 650, 120, Math.sin(hoek) * 650);
    paneel.lookAt(0, 120, 0);
    scene.add(paneel);
  }

  const sterkte = theme.naam === 'nacht' ? 1.5 : 2.2;
  const [r, gr, b] = theme.sunCol;
  const zon = new THREE.Mesh(
    new THREE.SphereGeometry(28, 12, 8),
    effen([r * sterkte, gr * sterkte, b * sterkte]),
  );
  const d = theme.sunDir;
  zon.position.set(600 * d[0], Math.max(40, 600 * d[1]), 600 * d[2]);
  scene.add(zon);
  return scene;
}
