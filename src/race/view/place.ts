import * as THREE from 'three';
import { chain } from '../../core/chain';
import type { Vec3 } from '../../core/math';
import { gladYw } from '../../track/along';
import { STEP } from '../../track/circuits';
import type { TrackPath } from '../../track/types';
import { state } from '../model/state';
import type { CarState } from '../model/types';

/** Half the distance between the two probes that measure the slope under a car (m). */
const PROEF = 2.2;

/** A vector turned by an angle (rad) about a unit axis. */
export function rotateAroundAxis(v: Vec3, as: Vec3, hoek: number): Vec3 {
  const c = Math.cos(hoek);
  const s = Math.sin(hoek);
  const d = (as[0] * v[0] + as[1] * v[1] + as[2] * v[2]) * (1 - c);
  return [
    v[0] * c + (as[1] * v[2] - as[2] * v[1]) * s + as[0] * d,
    v[1] * c + (as[2] * v[0] - as[0] * v[2]) * s + as[1] * d,
    v[2] * c + (as[0] * v[1] - as[1] * v[0]) * s + as[2] * d,
  ];
}

/** What placing needs; the ghost of the best lap has no more than this. */
export type Geplaatst = Pick<CarState, 'distance' | 'lateral' | 'heading' | 'group'> &
  Partial<Pick<CarState, 'driftHoek' | 'lucht' | 'luchtPitch'>>;

const plek = { x: 0, z: 0, heading: 0 };

/** Ground position and heading at a distance and lateral offset, into one record of this file. */
function opDeBaan(path: TrackPath, afstand: number, lateraal: number): typeof plek {
  const n = path.samples.length;
  const f = (((afstand % path.totalLength) + path.totalLength) % path.totalLength) / STEP;
  const i = Math.floor(f) % n;
  const t = f - Math.floor(f);
  const a = path.samples[i];
  const b = path.samples[(i + 1) % n];
  const hb = i + 1 === n ? b.heading + path.headingPerLap : b.heading;
  plek.heading = a.heading + (hb - a.heading) * t;
  plek.x = a.x + (b.x - a.x) * t + Math.sin(plek.heading) * lateraal;
  plek.z = a.z + (b.z - a.z) * t - Math.cos(plek.heading) * lateraal;
  return plek;
}

function placeCarBasis(car: Geplaatst): void {
  const path = state?.path;
  const g = car.group;
  if (!path || !g) return;
  const voor = opDeBaan(path, car.distance + PROEF, 0);
  const vx = voor.x;
  const vz = voor.z;
  const achter = opDeBaan(path, car.distance - PROEF, 0);
  const vlak = Math.hypot(vx - achter.x, vz - achter.z) || 1;
  const stijging = gladYw(path, car.distance + PROEF, 4) - gladYw(path, car.distance - PROEF, 4);
  const lucht = car.lucht ?? 0;
  const pitch = lucht ? (car.luchtPitch ?? 0) : Math.atan2(stijging, vlak);

  const s = opDeBaan(path, car.distance, car.lateral);
  const heading = Number.isFinite(car.heading) ? car.heading : s.heading;
  g.position.set(s.x, gladYw(path, car.distance, 4) + lucht, s.z);
  g.rotation.order = 'YXZ';
  // The model's nose is its +z; turning about x by a negative angle lifts it.
  g.rotation.set(-pitch, Math.PI / 2 - heading - (car.driftHoek ?? 0), 0);
}

/** Puts a car's scene group at its place on the road. Stunts and items lie around it. */
export const placeCar = chain(placeCarBasis);

const punt = new THREE.Vector3();
/** World position of a wheel's hub, into a shared vector. */
export const naafPlek = (wiel: THREE.Object3D): THREE.Vector3 => wiel.getWorldPosition(punt);
