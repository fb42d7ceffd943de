/** A second helicopter that circles over the player, by night with a beam of light on his car. */
import * as THREE from 'three';
import { decorAnim } from '../../core/picture/engine';
import { beamMaterial, beamShape } from '../base/beam';
import { flyingMesh, helicopter, rotor, warningLight } from '../dressing/aircraft';
import type { Roofs } from '../dressing/roofs';
import type { MastSite } from '../screens/masts';
import { gk218Speler } from './moments';

/** Its circle around the player, its height over him (m), and its pace (rad per s). */
const AROUND = 70;
const ABOVE = 55;
const PACE = 0.24;
/** It keeps so far from the other one (m), and above roofs. */
const APART = 60;
const CLEAR = 16;
/** Share of its way that remains after a second, along the ground and up. */
const LAG = 0.48;
const LAG_UP = 0.3;
const BEAM = 70;

const down = new THREE.Vector3();
const UP = new THREE.Vector3(0, 1, 0);

export function gk218Heli(
  { engine, groep }: MastSite,
  night: boolean,
  /** the helicopter that films */
  other: THREE.Object3D,
  roofs: Roofs | null,
): void {
  const heli = new THREE.Group();
  const blades = flyingMesh(engine, rotor());
  blades.position.y = 1.95;
  const lamp = warningLight();
  heli.add(flyingMesh(engine, helicopter('#1d2735', '#ff6a1a')), blades, lamp);
  heli.scale.setScalar(1.3);
  heli.rotation.order = 'YXZ';
  heli.visible = false;
  groep.add(heli);
  const beam = night ? new THREE.Mesh(beamShape(BEAM, 0.5, 9), beamMaterial('#fff2c8', 0.3)) : null;
  if (beam) {
    beam.frustumCulled = false;
    beam.userData.joined = true;
    groep.add(beam);
  }
  const goal = new THREE.Vector3();
  let hoek = 6 * Math.random();
  let last = -1;
  let started = false;
  decorAnim.push(function secondHelicopter(t) {
    const p = gk218Speler();
    const dt = last < 0 ? 0 : Math.min(0.1, t - last);
    last = t;
    heli.visible = !!p;
    if (beam) beam.visible = !!p;
    if (!p) return;
    const { position } = heli;
    hoek += PACE * dt;
    goal.set(
      p.x + AROUND * Math.cos(hoek),
      p.y + ABOVE + 6 * Math.sin(0.3 * t),
      p.z + AROUND * Math.sin(hoek),
    );
    const near = Math.hypot(goal.x - other.position.x, goal.z - other.position.z);
    goal.y += Math.max(0, 0.6 * (APART - near));
    if (roofs)
      goal.y = Math.max(
        goal.y,
        roofs(goal.x, goal.z, 40) + CLEAR,
        roofs(position.x, position.z, 40) + CLEAR,
      );
    if (!started) position.copy(goal);
    started = true;
    const along = 1 - LAG ** dt;
    position.x += (goal.x - position.x) * along;
    position.z += (goal.z - position.z) * along;
    position.y += (goal.y - position.y) * (1 - LAG_UP ** dt);
    // Its nose, which is its +x, points at the player and a little down.
    heli.rotation.set(0, Math.atan2(position.z - p.z, p.x - position.x), -0.18);
    blades.rotation.y = 22 * t;
    lamp.visible = t % 1.2 < 0.3;
    if (!beam) return;
    beam.position.copy(position);
    beam.position.y -= 2;
    down.copy(p).sub(beam.position);
    // As long as the way to the car.
    beam.scale.setScalar(1).setY(down.length() / BEAM);
    beam.quaternion.setFromUnitVectors(UP, down.normalize());
  });
}
