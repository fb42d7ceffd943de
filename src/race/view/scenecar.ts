/** Builds the cars of a race into its scene. */
import * as THREE from 'three';
import { carMesh } from '../../cars/carmesh';
import { maakRaceAuto } from '../../cars/racecar';
import { carWheelMounts, wheelMesh } from '../../cars/wheels/mounts';
import { reportFault } from '../../core/base/guard';
import { PartList } from '../../core/base/parts';
import { carShadowShape } from '../../core/picture/casters';
import type { Engine } from '../../core/picture/engine';
import type { CarState, CarWheel, RaceState } from '../model/types';

/** Trim of the plain car that stands in when the full model can't be built. */
const TRIM_COLOUR = '#1f2937';

/** The plain body and wheels of a car type. */
function plainCar(car: CarState, group: THREE.Group, e: Engine): CarWheel[] {
  group.add(e.mesh(carMesh(car.color, TRIM_COLOUR, car.type), e.carMaterial));
  const wheel = e.geometry(wheelMesh(car.type));
  return carWheelMounts(car.type).map((m) => {
    const pivot = new THREE.Group();
    pivot.position.set(m.x, m.y, m.z);
    pivot.scale.setScalar(m.schaal ?? 1);
    const spin = new THREE.Group();
    const wheelMesh = new THREE.Mesh(wheel, e.material);
    wheelMesh.castShadow = true;
    wheelMesh.receiveShadow = true;
    spin.add(wheelMesh);
    pivot.add(spin);
    return { pivot, spin, front: m.front };
  });
}

/** What a car carries besides its model, in order: lights, numbers, the cockpit. */
export const CAR_EXTRAS = new PartList<RaceState, CarState>();

/** Builds one car of the grid into the race group. */
export function buildRaceCar(race: RaceState, car: CarState, e: Engine): void {
  const group = new THREE.Group();
  let wheels: CarWheel[];
  try {
    const model = maakRaceAuto(car, e.envRT?.texture ?? null);
    group.add(model.body);
    e.casters.standIn(model.body, carShadowShape(model.body.geometry));
    car.schijfMat = model.schijfMat;
    wheels = model.wielen;
  } catch (error) {
    reportFault('raceauto', error);
    group.clear();
    car.schijfMat = null;
    wheels = plainCar(car, group, e);
  }
  for (const w of wheels) group.add(w.pivot);
  car.wheels = wheels;

  const shadow = new THREE.Mesh(e.contactShadowGeo, e.contactShadowMat);
  shadow.scale.set(1.45 * race.phys.breedte, 1, 1.15 * race.phys.lengte);
  shadow.position.y = 0.02;
  shadow.renderOrder = -1;
  group.add(shadow);
  car.schaduw = shadow;

  car.group = group;
  e.raceGroup.add(group);
  const body = group.children[0] as THREE.Mesh;
  body.geometry.computeBoundingBox();
  const size = body.geometry.boundingBox?.getSize(new THREE.Vector3()) ?? new THREE.Vector3();
  car.lengte = Math.max(3.6, size.z - 0.05);
  car.breedte = Math.max(1.6, size.x - 0.05);
  CAR_EXTRAS.run(race, car);
}
