/** Sailing boats that go to and fro off the shore of a city. */
import * as THREE from 'three';
import type { Vec3 } from '../../core/base/math';
import { decorAnim } from '../../core/picture/engine';
import { doos, leegMesh, type MeshData, push3 } from '../../core/shapes/mesh';
import { staaf } from '../../world/base/shapes';
import { measureRoofs, type Roofs } from '../../world/dressing/roofs';
import type { CityStyle } from '../base/cities';
import { goToAndFro, type Shuttle } from '../base/shuttle';
import type { CityWorld, Site } from '../base/site';
import { SEA_LEVEL, shorePoint } from './shore';

type Point = readonly [x: number, z: number];
type Course = readonly [from: Point, to: Point];

const between = (from: number, to: number): number => from + (to - from) * Math.random();

/** Along the beach and a little beyond the city. */
function alongShore(site: Site): Course {
  const out = between(180, 630);
  const at = (along: number): Point => shorePoint(site, along, out);
  return [at(site.gx(site.kx0) - 300), at(site.gx(site.kx1) + 300)];
}

/** Out to sea and back, across what one sees from the road along the beach. */
function outToSea(site: Site): Course {
  const along = site.midZ + between(-500, 500);
  return [shorePoint(site, along, 230), shorePoint(site, along, 900)];
}

/** How many sail off a city, and where. */
const FLEETS: Partial<Record<CityStyle, readonly [number, (site: Site) => Course]>> = {
  rio: [9, alongShore],
  la: [7, outToSea],
};
/** They keep so far from rocks and piers, and turn in half a circle of this radius (m). */
const CLEAR = 40;
const TURN = 14;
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

interface Boat {
  x: number;
  z: number;
  /** of the course: its direction, its heading, and how long it is (m) */
  ux: number;
  uz: number;
  rot: number;
  long: number;
  phase: number;
  speed: number;
}

/** A boat on the longest stretch of a course on which nothing rises from the water. */
function launch([[x0, z0], [x1, z1]]: Course, water: number, roofs: Roofs): Boat {
  const whole = Math.hypot(x1 - x0, z1 - z0);
  const [ux, uz] = [(x1 - x0) / whole, (z1 - z0) / whole];
  let [from, long, open] = [0, 0, 0];
  for (let d = 0; d <= whole; d += CLEAR / 2) {
    if (roofs(x0 + ux * d, z0 + uz * d, CLEAR) > water + 1) open = d + CLEAR / 2;
    else if (d - open > long) [from, long] = [open, d - open];
  }
  const at = { x: x0 + ux * from, z: z0 + uz * from, rot: Math.atan2(ux, uz) };
  return { ...at, ux, uz, long, phase: between(0, 1000), speed: between(3, 6) };
}

export const hasBoats = ({ site }: CityWorld): boolean => FLEETS[site.stijl] !== undefined;

export function gk218Boten({ engine, site, groep }: CityWorld): void {
  const fleet = FLEETS[site.stijl];
  if (!fleet) return;
  const [count, course] = fleet;
  const y = site.ground(site.midX, site.midZ) + SEA_LEVEL + 0.15;
  const roofs = measureRoofs(groep);
  const boats = Array.from({ length: count }, () => launch(course(site), y, roofs));
  const o = new THREE.InstancedMesh(engine.geometry(boat()), engine.material, count);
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
  const way: Shuttle = { aside: 0, ahead: 0, turn: 0 };
  decorAnim.push(function sailingBoats(t) {
    for (let k = 0; k < count; k++) {
      const { x, z, ux, uz, rot, long, phase, speed } = boats[k];
      goToAndFro(way, t * speed + phase, long, TURN);
      at.position.set(
        x + ux * way.ahead + uz * way.aside,
        y + 0.15 * Math.sin(t + phase),
        z + uz * way.ahead - ux * way.aside,
      );
      at.rotation.set(
        0.05 * Math.sin(0.9 * t + phase),
        rot + way.turn,
        0.1 + 0.06 * Math.sin(0.7 * t + phase),
      );
      at.updateMatrix();
      o.setMatrixAt(k, at.matrix);
    }
    o.instanceMatrix.needsUpdate = true;
  });
}
