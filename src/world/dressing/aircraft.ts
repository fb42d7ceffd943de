/** The helicopter that films the player and the zeppelin that circles over a circuit. */
import * as THREE from 'three';
import { mergeGeometries } from 'three/addons/utils/BufferGeometryUtils.js';
import { mulc, type Vec3 } from '../../core/base/math';
import { decorAnim, type Engine } from '../../core/picture/engine';
import { zachteGloed } from '../../core/shapes/canvas';
import { bol, doos, leegMesh, type MeshData } from '../../core/shapes/mesh';
import { state } from '../../race/model/state';
import { sampleAt } from '../../track/model/path';
import { screenColour, staaf } from '../base/shapes';
import type { World } from '../base/types';
import { gkKitBanner } from '../models/materials';
import type { Roofs } from './roofs';

/** Where the helicopter flies: ahead of the player, beside and above the road (m). */
const AHEAD = 40;
const ASIDE = 35;
const ABOVE = 32;
/** Room that it leaves above roofs, and how far around it looks for them (m). */
const CLEARANCE = 14;
const AROUND = 45;
/** Share of the way to where it wants to be that remains after a second. */
const LAG = 0.298;
/** How much it dips its nose at a speed (rad per m/s), and the most. */
const DIP = 0.01;
const DIP_MOST = 0.3;

/** The middle of a circuit and half of its larger side; the highest point of its road (m). */
export interface Extent {
  cx: number;
  cz: number;
  half: number;
  maxY: number;
}

/** Looks along +x, its middle at the origin; `stripe` runs along its belly. */
export function helicopter(paint = '#ff6600', stripe?: string): MeshData {
  const m = leegMesh();
  const orange = screenColour(paint);
  const dark = screenColour('#1f2937');
  if (stripe) bol(m, -0.1, -0.35, 0, 2.66, 0.55, 1.32, screenColour(stripe), 14, 5);
  const glass: Vec3 = [0.05, 0.08, 0.12];
  bol(m, 0, 0, 0, 2.7, 1.35, 1.3, orange, 14, 9);
  bol(m, 1.15, 0.12, 0, 1.75, 1.1, 1.16, glass, 12, 8);
  staaf(m, [-1.8, 0.3, 0], [-7, 0.75, 0], 0.42, 0.16, 8, orange, dark);
  doos(m, -7.5, 0.5, -0.05, -6.7, 2, 0.05, orange);
  doos(m, -6.6, 0.65, -0.9, -6.1, 0.72, 0.9, dark);
  staaf(m, [0, 1.2, 0], [0, 1.9, 0], 0.22, 0.12, 6, dark);
  for (const z of [-1.05, 1.05]) {
    staaf(m, [-1.7, -1.75, z], [1.9, -1.75, z], 0.07, 0.07, 5, dark);
    for (const x of [-0.9, 1]) staaf(m, [x, -1, 0.6 * z], [x, -1.75, z], 0.05, 0.05, 4, dark);
  }
  // The camera under its nose.
  bol(m, 1.9, -1.25, 0, 0.34, 0.34, 0.34, [0.03, 0.03, 0.04], 8, 6);
  m.glad = 40;
  return m;
}

/** Two crossed blades. */
export function rotor(): MeshData {
  const m = leegMesh();
  const blade: Vec3 = [0.03, 0.035, 0.045];
  doos(m, -5.5, -0.04, -0.2, 5.5, 0.04, 0.2, blade);
  doos(m, -0.2, -0.03, -5.5, 0.2, 0.05, 5.5, blade);
  return m;
}

export const flyingMesh = (engine: Engine, m: MeshData): THREE.Mesh => {
  const o = engine.mesh(m);
  o.castShadow = o.receiveShadow = false;
  return o;
};

/** The red light under a helicopter, which blinks. */
export function warningLight(): THREE.Sprite {
  const lamp = new THREE.Sprite(
    new THREE.SpriteMaterial({
      map: zachteGloed(),
      color: '#ff2020',
      transparent: true,
      depthWrite: false,
      blending: THREE.AdditiveBlending,
    }),
  );
  lamp.scale.setScalar(3);
  lamp.position.y = -1.6;
  return lamp;
}

/** It follows the player while he races on this road, and else circles over the circuit. */
export function placeHelicopter(
  { engine, groep, path }: Pick<World, 'engine' | 'groep' | 'path'>,
  { cx, cz, half, maxY }: Extent,
  roofs: Roofs | null,
): THREE.Object3D {
  const heli = new THREE.Group();
  const blades = flyingMesh(engine, rotor());
  blades.position.y = 1.95;
  const lamp = warningLight();
  heli.add(flyingMesh(engine, helicopter()), blades, lamp);
  heli.position.set(cx, maxY + 60, cz);
  heli.rotation.order = 'YXZ';
  groep.add(heli);

  const goal = new THREE.Vector3();
  const road = sampleAt(path, 0);
  let last = -1;
  decorAnim.push(function tvHelicopter(t) {
    const dt = last < 0 ? 0 : Math.min(0.1, Math.max(0, t - last));
    last = t;
    blades.rotation.y = 30 * t;
    lamp.visible = t % 1 < 0.5;
    const player = state?.path === path ? state.cars[0] : undefined;
    if (player) {
      const { x, y, z, right } = sampleAt(path, player.distance + AHEAD, road);
      goal.set(x + right[0] * ASIDE, y + ABOVE, z + right[2] * ASIDE);
    } else {
      const a = 0.08 * t;
      goal.set(cx + 0.6 * half * Math.cos(a), maxY + 60, cz + 0.6 * half * Math.sin(a));
    }
    const { position: p } = heli;
    // Over a town it climbs before it gets there.
    if (roofs)
      goal.y = Math.max(
        goal.y,
        roofs(goal.x, goal.z, AROUND) + CLEARANCE,
        roofs(p.x, p.z, AROUND) + CLEARANCE,
      );
    if (dt === 0) return;
    const share = 1 - LAG ** dt;
    const dx = (goal.x - p.x) * share;
    const dz = (goal.z - p.z) * share;
    const rise = (goal.y - p.y) * (roofs ? 1 - LAG ** (3 * dt) : share);
    p.set(p.x + dx, p.y + rise, p.z + dz);
    const speed = Math.hypot(dx, dz) / dt;
    if (speed < 0.6) return;
    heli.rotation.set(0, Math.atan2(-dz, dx), -Math.min(DIP_MOST, DIP * speed));
  });
  return heli;
}

/** Size of the zeppelin's screens, and how far they hang from its middle (m). */
const SCREEN = [32, 6.5] as const;
const HULL = 9;

/** Along x, with fins and a gondola. */
export function zeppelin(): MeshData {
  const m = leegMesh();
  const white = screenColour('#f1f5f9');
  const orange = screenColour('#ff6600');
  bol(m, 0, 0, 0, 3.2 * HULL, HULL, HULL, white, 20, 16);
  for (const [y, z] of [
    [1, 0],
    [-1, 0],
    [0, 1],
    [0, -1],
  ]) {
    const [h, w] = [Math.abs(y) * 5.5 + 0.25, Math.abs(z) * 5.5 + 0.25];
    doos(m, -28, 5 * y - h, 5 * z - w, -21, 5 * y + h, 5 * z + w, orange, mulc(orange, 0.85));
  }
  doos(m, -3, -10.6, -1.4, 5, -8.4, 1.4, screenColour('#334155'));
  m.glad = 45;
  return m;
}

export function placeZeppelin(
  { engine, groep }: Pick<World, 'engine' | 'groep'>,
  { cx, cz, half, maxY }: Extent,
  roofs: Roofs | null,
): void {
  const ship = new THREE.Group();
  const material = new THREE.MeshBasicMaterial({ map: gkKitBanner(), toneMapped: false });
  // Each looks outward, so that nobody reads it from behind.
  const faces = [0, Math.PI].map((turn) =>
    new THREE.PlaneGeometry(...SCREEN).translate(0, 0, HULL + 0.15).rotateY(turn),
  );
  ship.add(new THREE.Mesh(mergeGeometries(faces), material));
  ship.add(flyingMesh(engine, zeppelin()));
  // Until it flies it lies on the ground, where nobody may take it for an obstacle.
  ship.userData.joined = true;
  groep.add(ship);
  const far = 0.9 * half + 60;
  let high = maxY + 110;
  if (roofs)
    for (let a = 0; a < 6.28; a += 0.1)
      high = Math.max(high, roofs(cx + far * Math.cos(a), cz + far * Math.sin(a), 60) + 35);
  decorAnim.push(function flyZeppelin(t) {
    const a = 0.025 * t + 1;
    ship.position.set(cx + far * Math.cos(a), high + 4 * Math.sin(0.3 * t), cz + far * Math.sin(a));
    // Nose first along its circle.
    ship.rotation.y = -a - Math.PI / 2;
  });
}
