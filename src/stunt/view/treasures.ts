/** Coins and gold rings over a stunt track. */
import * as THREE from 'three';
import { decorAnim } from '../../core/picture/engine';
import { muntGeoMat } from '../../items/view/coin';
import type { RaceState } from '../../race/model/types';
import { punt } from '../point';
import { trackOf } from '../race/model';
import { treasuresOf } from '../race/pickups';
import { matrixAt } from '../world/surfaces/skin';

const COIN = 0.85;
const RING = { radius: 3.4, tube: 0.4 };

const turn = new THREE.Matrix4();
const place = new THREE.Vector3();
const spin = new THREE.Quaternion();
const UP = new THREE.Vector3(0, 1, 0);
const size = new THREE.Vector3();

export function s3MuntenEnRingen(race: RaceState, group: THREE.Object3D): void {
  const track = trackOf(race);
  const { munten, ringen } = treasuresOf(race);
  const { geo, mats } = muntGeoMat(COIN);
  // Copy k belongs to munten[k] for good, so the list must keep its order and length while the
  // animation runs.
  const coins = new THREE.InstancedMesh(geo, mats, munten.length);
  // The copies get their places only in the animation below and keep moving, so bounds worked out
  // once could hide coins that are in view.
  coins.frustumCulled = false;
  group.add(coins);

  const gold = new THREE.MeshStandardMaterial({
    color: '#ffc22e',
    metalness: 0.8,
    roughness: 0.28,
    emissive: '#ffa000',
    emissiveIntensity: 0.8,
  });
  const torus = new THREE.TorusGeometry(RING.radius, RING.tube, 10, 40);
  const rings = ringen.map(({ s, pos }) => {
    const ring = new THREE.Mesh(torus, gold);
    // The road gives only the turn; the place comes from the ring's own pos.
    ring.quaternion.setFromRotationMatrix(matrixAt(punt(track, s)));
    ring.position.set(...pos);
    group.add(ring);
    return ring;
  });

  decorAnim.push((time) => {
    munten.forEach(({ pos, s, weg }, k) => {
      // The distance s shifts the phase, so neighbours don't bob in step.
      place.set(pos[0], pos[1] + 0.12 * Math.sin(3 * time + s), pos[2]);
      spin.setFromAxisAngle(UP, 3 * time + 0.3 * s);
      // A taken coin keeps its slot and shrinks to almost nothing. The flag is read anew each
      // time, so a cleared one brings the coin back.
      coins.setMatrixAt(k, turn.compose(place, spin, size.setScalar(weg ? 0.0001 : 1)));
    });
    // Without this, three.js wouldn't send the changed matrices to the graphics card.
    coins.instanceMatrix.needsUpdate = true;
    rings.forEach((ring, k) => {
      ring.visible = !ringen[k].weg;
    });
  });
}
