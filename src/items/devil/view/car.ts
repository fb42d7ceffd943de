/**
 * The burning car that takes the place of the player's own. It is built with the race, hidden, and
 * the two change places in one moment: everything that knows a car by its model goes along.
 */
import * as THREE from 'three';
import type { RaceModel } from '../../../cars/base/types';
import { aimBeams } from '../../../cars/lights/beams';
import { voegRemlichtenToe } from '../../../cars/lights/brakelights';
import { maakRaceAuto, type RaceCar } from '../../../cars/racecar';
import { showNear } from '../../../cars/wheels/wheellod';
import { carShadowShape } from '../../../core/picture/casters';
import type { Engine } from '../../../core/picture/engine';
import { zachteGloed } from '../../../core/shapes/canvas';
import { shareMaterial } from '../../../core/shapes/release';
import type { CarState, RaceState } from '../../../race/model/types';

const DEVIL_CAR: RaceCar = {
  isPlayer: true,
  type: 'devavi',
  color: '#c40c0c',
  look: { kentekenTekst: 'GRIMMOX' },
};

interface Wardrobe {
  own: RaceModel;
  devil: RaceModel;
  /** the light of its fire on the road */
  shine: THREE.Mesh<THREE.BufferGeometry, THREE.MeshBasicMaterial>;
}

const wardrobes = new WeakMap<CarState, Wardrobe>();

/** Side of the light around the car against its length, and its height over the road (m). */
const SHINE = { size: 2.3, up: 0.05 };

let shineMaterial: THREE.MeshBasicMaterial | undefined;

function makeShine(e: Engine, length: number): Wardrobe['shine'] {
  shineMaterial ??= shareMaterial(
    new THREE.MeshBasicMaterial({
      map: zachteGloed(),
      color: 0xff4a0c,
      transparent: true,
      blending: THREE.AdditiveBlending,
      depthWrite: false,
      fog: false,
      toneMapped: false,
      polygonOffset: true,
      polygonOffsetFactor: -6,
    }),
  );
  const shine = new THREE.Mesh(e.contactShadowGeo, shineMaterial);
  shine.position.y = SHINE.up;
  shine.scale.set(0.85 * SHINE.size * length, 1, SHINE.size * length);
  return shine;
}

const show = ({ body, wielen }: RaceModel, on: boolean): void => {
  body.visible = on;
  for (const { pivot } of wielen) pivot.visible = on;
};

/** Builds the devil car into the player's scene group, out of sight. */
export function gkDuivelModelKlaar({ cars: [car] }: RaceState, e: Engine): void {
  const { group, model: own } = car;
  if (!group || !own) return;
  const devil = maakRaceAuto(DEVIL_CAR, e.envRT?.texture ?? null);
  e.casters.standIn(devil.body, carShadowShape(devil.body.geometry));
  group.add(devil.body, ...devil.wielen.map(({ pivot }) => pivot));
  voegRemlichtenToe(devil);
  const shine = makeShine(e, devil.lengte);
  shine.visible = false;
  group.add(shine);
  show(devil, false);
  wardrobes.set(car, { own, devil, shine });
}

/** Puts the player into the devil car, or back into his own. */
export function gkDuivelWissel({ cars: [car] }: RaceState, devil: boolean): void {
  const wardrobe = wardrobes.get(car);
  if (!wardrobe) return;
  const [off, on] = devil ? [wardrobe.own, wardrobe.devil] : [wardrobe.devil, wardrobe.own];
  if (car.model === on) return;
  showNear(off);
  show(off, false);
  show(on, true);
  car.model = on;
  if (car.schaduw) {
    car.schaduw.scale.x *= on.breedte / off.breedte;
    car.schaduw.scale.z *= on.lengte / off.lengte;
  }
  wardrobe.shine.visible = devil;
  aimBeams(car);
}

/** The fire flickers on the road and in the paint, which glows from within. */
export function flicker({ cars, raceTime: t }: RaceState): void {
  const wardrobe = wardrobes.get(cars[0]);
  if (!wardrobe?.shine.visible) return;
  const { shine, devil } = wardrobe;
  const f = 0.6 * Math.sin(11 * t) + 0.4 * Math.sin(27 * t + 1);
  shine.material.opacity = 0.5 + 0.15 * f;
  const { material: paint } = devil.body;
  if (!(paint instanceof THREE.MeshStandardMaterial)) return;
  paint.emissive.setRGB(1, 0.05, 0.01);
  paint.emissiveIntensity = 0.16 + 0.05 * f;
}
