/** Coins over the road of the stadium, and the rings that one flies and drives through. */
import * as THREE from 'three';
import { decorAnim } from '../../core/picture/engine';
import { muntGeoMat } from '../../items/view/coin';
import type { RaceState } from '../../race/model/types';
import { lapOf } from '../race/model';
import { runOf } from '../race/run';
import { roadPlace } from '../world/survey';

const RADIUS = 0.85;
/**
 * Scaled to nothing: an instance can't be hidden by itself, but one shrunk to a point is not
 * drawn.
 */
const AWAY = new THREE.Matrix4().makeScale(0, 0, 0);

export function showCoins(race: RaceState, groep: THREE.Object3D): void {
  const { munten } = runOf(race);
  if (munten.length === 0) return;
  const { geo, mats } = muntGeoMat(RADIUS);
  const o = new THREE.InstancedMesh(geo, mats, munten.length);
  // The coins get their places only in the animation below, so bounds taken earlier would be
  // wrong.
  o.frustumCulled = false;
  groep.add(o);
  // The places are worked out once, as only the spin and the bobbing change later.
  const places = munten.map(({ d, lat, h }) => {
    const { p, r } = roadPlace(race.path, d);
    return new THREE.Vector3(p[0] + lat * r[0], p[1] + h, p[2] + lat * r[2]);
  });
  const pose = new THREE.Matrix4();
  decorAnim.push(function coins(t) {
    const lap = lapOf(race, race.cars[0]);
    for (let k = 0; k < munten.length; k++) {
      const { d, ronde } = munten[k];
      // A coin is away while its `ronde` is the player's current lap. When the lap counts on, the
      // two differ and the coin is back without any reset.
      if (ronde === lap) {
        o.setMatrixAt(k, AWAY);
        continue;
      }
      const { x, y, z } = places[k];
      // makeRotationY overwrites the whole matrix, so the position is set after it. The distance
      // `d` shifts the phase, so that coins in a row don't turn and bob in step.
      pose.makeRotationY(3 * t + 0.3 * d).setPosition(x, y + 0.12 * Math.sin(3 * t + d), z);
      o.setMatrixAt(k, pose);
    }
    o.instanceMatrix.needsUpdate = true;
  });
}

export function showRings(
  race: RaceState,
  groep: THREE.Object3D,
  colour: THREE.ColorRepresentation,
): void {
  const { ringen } = runOf(race);
  const gold = new THREE.MeshLambertMaterial({
    color: '#ffc22e',
    emissive: '#ffa000',
    emissiveIntensity: 0.8,
  });
  const neon = new THREE.MeshBasicMaterial({ color: colour, toneMapped: false });
  const shapes = new Map<boolean, THREE.TorusGeometry>();
  const rings = ringen.map(({ d, h, r, goud }) => {
    let shape = shapes.get(goud);
    if (!shape) shapes.set(goud, (shape = new THREE.TorusGeometry(r, goud ? 0.45 : 0.32, 8, 32)));
    const o = new THREE.Mesh(shape, goud ? gold : neon);
    const { p, t } = roadPlace(race.path, d);
    o.position.set(p[0], p[1] + h, p[2]);
    // Turns the hole of the ring to face along the road, seen from above: for a road along x this
    // is atan2(1, 0), a quarter turn. The ring stays upright on a slope.
    o.rotation.y = Math.atan2(t[0], t[2]);
    groep.add(o);
    return o;
  });
  decorAnim.push(function pulsingRings(t) {
    const lap = lapOf(race, race.cars[0]);
    for (let k = 0; k < rings.length; k++) {
      // Follows the same rule as the coins: gone for the lap that it carries, back in the next.
      rings[k].visible = ringen[k].ronde !== lap;
      rings[k].scale.setScalar(1 + 0.04 * Math.sin(4 * t + k));
    }
  });
}
