import * as THREE from 'three';
import { carMesh } from '../../cars/carmesh';
import { maakRaceAuto } from '../../cars/racecar';
import { carWheelMounts, wheelMesh } from '../../cars/wheels/mounts';
import type { Engine } from '../../core/engine';
import { meldFout } from '../../core/guard';
import { PartList } from '../../core/parts';
import type { CarState, CarWheel, RaceState } from '../model/types';

/** Trim of the plain car that stands in when the full model can't be built. */
const SIERRAND = '#1f2937';

/** The plain body and wheels of a car type. */
function eenvoudig(car: CarState, groep: THREE.Group, e: Engine): CarWheel[] {
  groep.add(e.mesh(carMesh(car.color, SIERRAND, car.type), e.carMaterial));
  const wiel = e.geometry(wheelMesh(car.type));
  return carWheelMounts(car.type).map((m) => {
    const pivot = new THREE.Group();
    pivot.position.set(m.x, m.y, m.z);
    pivot.scale.setScalar(m.schaal ?? 1);
    const spin = new THREE.Group();
    const band = new THREE.Mesh(wiel, e.material);
    band.castShadow = true;
    band.receiveShadow = true;
    spin.add(band);
    pivot.add(spin);
    return { pivot, spin, front: m.front };
  });
}

/** What a car carries besides its model, in order: lights, numbers, the cockpit. */
export const CAR_EXTRAS = new PartList<RaceState, CarState>();

/** Builds one car of the grid into the race group. */
export function bouwRaceAuto(race: RaceState, car: CarState, e: Engine): void {
  const groep = new THREE.Group();
  let wielen: CarWheel[];
  try {
    const model = maakRaceAuto(car, e.envRT?.texture ?? null);
    groep.add(model.body);
    car.schijfMat = model.schijfMat;
    wielen = model.wielen;
  } catch (fout) {
    meldFout('raceauto', fout);
    groep.clear();
    car.schijfMat = null;
    wielen = eenvoudig(car, groep, e);
  }
  for (const w of wielen) groep.add(w.pivot);
  car.wheels = wielen;

  const schaduw = new THREE.Mesh(e.contactShadowGeo, e.contactShadowMat);
  schaduw.scale.set(1.45 * race.phys.breedte, 1, 1.15 * race.phys.lengte);
  schaduw.position.y = 0.02;
  schaduw.renderOrder = -1;
  groep.add(schaduw);

  car.group = groep;
  e.raceGroup.add(groep);
  const body = groep.children[0] as THREE.Mesh;
  body.geometry.computeBoundingBox();
  const maat = body.geometry.boundingBox?.getSize(new THREE.Vector3()) ?? new THREE.Vector3();
  car.lengte = Math.max(3.6, maat.z - 0.05);
  car.breedte = Math.max(1.6, maat.x - 0.05);
  CAR_EXTRAS.run(race, car);
}
