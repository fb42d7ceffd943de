/** Sailing boats that go to and fro off the shore of a city. */
import * as THREE from 'three';
import type { Vec3 } from '../core/base/math';
import { decorAnim } from '../core/picture/engine';
import { doos, leegMesh, type MeshData, push3 } from '../core/shapes/mesh';
import { staaf } from '../world/base/shapes';
import { SEA_LEVEL } from './shore';
import type { CityWorld } from './site';

const COUNT = 9;
/** They turn so far beyond the city, and sail between these distances from its last street (m). */
const BEYOND = 300;
const LINES = [180, 630] as const;
const SAILS = ['#ffffff', '#ff6a1a', '#ffd400', '#38bdf8'];
const SCALE = 1.6;

/** Its bow along +z. The colour of a copy is that of its sail; the hull is a dark shade of it. */
function boat(): MeshData {
  const m = leegMesh();
  const white: Vec3 = [1, 1, 1];
  const hull: Vec3 = [0.16, 0.18, 0.24];
  const deck: Vec3 = [0.6, 0.5, 0.4];
  doos(m, -1.2, -0.5, -4, 1.2, 1, 2.2, deck, hull);
  for (const k of [-1, 1]) {
    push3(m, [1.2 * k, -0.5, 2.2], [0, -0.3, 4.8], [0, 1.15, 4.8], [k, 0, 0.4], hull);
    push3(m, [1.2 * k, -0.5, 2.2], [0, 1.15, 4.8], [1.2 * k, 1, 2.2], [k, 0, 0.4], hull);
  }
  push3(m, [-1.2, 1, 2.2], [1.2, 1, 2.2], [0, 1.15, 4.8], [0, 1, 0], deck);
  staaf(m, [0, 1, 0.2], [0, 12, 0.2], 0.12, 0.07, 6, [0.8, 0.8, 0.8]);
  for (const k of [-1, 1]) {
    push3(m, [0, 1.8, -3.6], [0, 11.6, 0], [0, 1.8, 0], [k, 0, 0], white);
    push3(m, [0, 1.6, 4.4], [0, 10.4, 0.4], [0, 1.9, 0.8], [k, 0, 0], white);
  }
  return m;
}

/** Where there is a sea. */
export function gk218Boten({ engine, site, groep }: CityWorld): void {
  const { gx, gz, kx0, kx1, kz1, midX, ground } = site;
  const y = ground(midX, gz(kz1)) + SEA_LEVEL + 0.15;
  const [x0, x1] = [gx(kx0) - BEYOND, gx(kx1) + BEYOND];
  const long = x1 - x0;
  const boats = Array.from({ length: COUNT }, () => ({
    phase: 1000 * Math.random(),
    speed: 3 + 3 * Math.random(),
    z: gz(kz1) + LINES[0] + (LINES[1] - LINES[0]) * Math.random(),
  }));
  const o = new THREE.InstancedMesh(engine.geometry(boat()), engine.material, COUNT);
  boats.forEach((_, k) => {
    o.setColorAt(k, new THREE.Color(SAILS[k % SAILS.length]));
  });
  o.frustumCulled = false;
  // They are never where they are measured.
  o.userData.drawnFor = groep;
  groep.add(o);
  const at = new THREE.Object3D();
  at.scale.setScalar(SCALE);
  at.rotation.order = 'YXZ';
  decorAnim.push(function sailingBoats(t) {
    for (let k = 0; k < COUNT; k++) {
      const { phase, speed, z } = boats[k];
      const way = (t * speed + phase) % (2 * long);
      const back = way > long;
      at.position.set(back ? x1 - (way - long) : x0 + way, y + 0.15 * Math.sin(t + phase), z);
      at.rotation.set(
        0.05 * Math.sin(0.9 * t + phase),
        back ? -Math.PI / 2 : Math.PI / 2,
        0.1 + 0.06 * Math.sin(0.7 * t + phase),
      );
      at.updateMatrix();
      o.setMatrixAt(k, at.matrix);
    }
    o.instanceMatrix.needsUpdate = true;
  });
}
