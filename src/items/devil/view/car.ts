/**
 * The burning car that takes the place of the player's own. It is built with the race, hidden, and
 * the two change places in one moment: everything that knows a car by its model goes along.
 */
import * as THREE from 'three';
import { aimBeams } from '../../../cars/lights/beams';
import { type BrakingCar, voegRemlichtenToe } from '../../../cars/lights/brakelights';
import { maakRaceAuto, type RaceCar } from '../../../cars/racecar';
import { type LodCar, showNear } from '../../../cars/wheels/wheellod';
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

type Dressed = CarState & BrakingCar & LodCar;

/** What a car looks like, and what is measured on it. */
type Costume = Pick<
  Dressed,
  'wheels' | 'schijfMat' | 'remlichten' | '_lod' | 'lengte' | 'breedte'
> & { body: THREE.Mesh; shadow: THREE.Vector3 };

interface Wardrobe {
  own: Costume;
  devil: Costume;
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

const costumeOf = (car: Dressed, body: THREE.Mesh): Costume => ({
  body,
  wheels: car.wheels,
  schijfMat: car.schijfMat,
  remlichten: car.remlichten,
  _lod: car._lod,
  lengte: car.lengte,
  breedte: car.breedte,
  shadow: car.schaduw?.scale.clone() ?? new THREE.Vector3(1, 1, 1),
});

const show = ({ body, wheels }: Costume, on: boolean): void => {
  body.visible = on;
  for (const { pivot } of wheels ?? []) pivot.visible = on;
};

/** Builds the devil car into the player's scene group, out of sight. */
export function gkDuivelModelKlaar({ cars: [car] }: RaceState, e: Engine): void {
  const { group } = car;
  const ownBody = group?.children[0];
  if (!group || !(ownBody instanceof THREE.Mesh)) return;
  const { body, wielen, schijfMat } = maakRaceAuto(DEVIL_CAR, e.envRT?.texture ?? null);
  e.casters.standIn(body, carShadowShape(body.geometry));
  group.add(body, ...wielen.map(({ pivot }) => pivot));
  body.geometry.computeBoundingBox();
  const size =
    body.geometry.boundingBox?.getSize(new THREE.Vector3()) ?? new THREE.Vector3(2, 1, 4);
  // Its own lamps are found on its own body.
  const lamps: BrakingCar = { group: new THREE.Group(), speed: 0 };
  lamps.group?.children.push(body);
  voegRemlichtenToe(lamps);

  const own = costumeOf(car, ownBody);
  const shadow = own.shadow.clone();
  shadow.x *= size.x / (own.breedte ?? size.x);
  shadow.z *= size.z / (own.lengte ?? size.z);
  const devil: Costume = {
    body,
    wheels: wielen,
    schijfMat,
    remlichten: lamps.remlichten,
    lengte: size.z - 0.05,
    breedte: size.x - 0.05,
    shadow,
  };
  const shine = makeShine(e, size.z);
  shine.visible = false;
  group.add(shine);
  show(devil, false);
  wardrobes.set(car, { own, devil, shine });
}

/** Puts the player into the devil car, or back into his own. */
export function gkDuivelWissel({ cars }: RaceState, devil: boolean): void {
  const car: Dressed = cars[0];
  const wardrobe = wardrobes.get(car);
  const { group } = car;
  if (!wardrobe || !group) return;
  const [off, on] = devil ? [wardrobe.own, wardrobe.devil] : [wardrobe.devil, wardrobe.own];
  if (group.children[0] === on.body) return;
  showNear(car);
  off._lod = car._lod;
  show(off, false);
  const { body, shadow, ...rest } = on;
  Object.assign(car, rest, { _lod: on._lod });
  show(on, true);
  // Whoever looks for a car's body takes the first in its group.
  group.children.splice(group.children.indexOf(body), 1);
  group.children.unshift(body);
  car.schaduw?.scale.copy(shadow);
  wardrobe.shine.visible = devil;
  aimBeams(group);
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
