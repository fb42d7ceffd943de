/** The player's best lap as a see-through car. */
import * as THREE from 'three';
import type { Engine } from '../../core/picture/engine';
import { shareMaterial } from '../../core/shapes/release';
import type { RaceState } from '../model/types';
import { ghostPlace } from '../rules/flow';
import { type Placeable, placeCar } from './place';

const OPACITY = 0.28;

let geestMat: THREE.MeshBasicMaterial | undefined;
let ghost: { race: RaceState; group: THREE.Group } | null = null;

/** Makes it with the race, out of sight, in the shape of the player's car. */
export function buildGhost(race: RaceState, e: Engine): void {
  const body = race.cars[0].model?.body;
  ghost = null;
  if (!body) return;
  geestMat ??= shareMaterial(
    new THREE.MeshBasicMaterial({
      color: 0x9fd8ff,
      transparent: true,
      opacity: OPACITY,
      depthWrite: false,
      side: THREE.DoubleSide,
      forceSinglePass: true,
    }),
  );
  const group = new THREE.Group();
  const mesh = new THREE.Mesh(body.geometry, geestMat);
  mesh.position.copy(body.position);
  mesh.renderOrder = 3;
  group.add(mesh);
  group.visible = false;
  e.raceGroup.add(group);
  ghost = { race, group };
}

const car: Placeable = { distance: 0, lateral: 0, heading: 0 };

export function drawGhost(race: RaceState): void {
  if (!ghost || ghost.race !== race || !geestMat) return;
  const at = ghostPlace(race);
  ghost.group.visible = !!at && at.shows > 0.03;
  if (!at || !ghost.group.visible) return;
  geestMat.opacity = OPACITY * at.shows;
  Object.assign(car, { distance: at.distance, lateral: at.lateral, heading: at.heading });
  car.group = ghost.group;
  placeCar(car);
}
