/** Builds the cars of a race into its scene. */
import * as THREE from 'three';
import type { CarModelWheel, RaceModel } from '../../cars/base/types';
import { carMesh } from '../../cars/carmesh';
import { maakRaceAuto, raceModel } from '../../cars/racecar';
import { carWheelMounts, wheelMesh } from '../../cars/wheels/mounts';
import { reportFault } from '../../core/base/guard';
import { PartList } from '../../core/base/parts';
import { carShadowShape } from '../../core/picture/casters';
import type { Engine } from '../../core/picture/engine';
import type { CarState, RaceState } from '../model/types';

/** Trim of the plain car that stands in when the full model can't be built. */
const TRIM_COLOUR = '#1f2937';

/** The plain body and wheels of a car type. */
function plainCar(car: CarState, e: Engine): RaceModel {
  const body = e.mesh(carMesh(car.color, TRIM_COLOUR, car.type), e.carMaterial);
  const wheel = e.geometry(wheelMesh(car.type));
  const wielen = carWheelMounts(car.type).map((m): CarModelWheel => {
    const pivot = new THREE.Group();
    pivot.position.set(m.x, m.y, m.z);
    pivot.scale.setScalar(m.schaal ?? 1);
    const spin = new THREE.Group();
    const wheelMesh = new THREE.Mesh(wheel, e.material);
    wheelMesh.castShadow = true;
    wheelMesh.receiveShadow = true;
    spin.add(wheelMesh);
    pivot.add(spin);
    return { pivot, spin, front: m.front, schijf: e.material };
  });
  return raceModel({ body, wielen, schijfMat: { emissiveIntensity: 0 } });
}

/** What a car carries besides its model, in order: lights, numbers, the cockpit. */
export const CAR_EXTRAS = new PartList<RaceState, CarState>();

/** Builds one car of the grid into the race group. */
export function buildRaceCar(race: RaceState, car: CarState, e: Engine): void {
  let model: RaceModel;
  try {
    model = maakRaceAuto(car, e.envRT?.texture ?? null);
    e.casters.standIn(model.body, carShadowShape(model.body.geometry));
  } catch (error) {
    reportFault('raceauto', error);
    model = plainCar(car, e);
  }
  const group = new THREE.Group().add(model.body, ...model.wielen.map(({ pivot }) => pivot));

  const shadow = new THREE.Mesh(e.contactShadowGeo, e.contactShadowMat);
  shadow.scale.set(1.45 * race.phys.breedte, 1, 1.15 * race.phys.lengte);
  shadow.position.y = 0.02;
  shadow.renderOrder = -1;
  group.add(shadow);
  car.schaduw = shadow;
  car.model = model;
  car.group = group;
  e.raceGroup.add(group);
  CAR_EXTRAS.run(race, car);
}
