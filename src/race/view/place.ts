/** Puts a car's model on the road. */
import * as THREE from 'three';
import { chain } from '../../core/base/chain';
import type { Vec3 } from '../../core/base/math';
import { gladYw } from '../../track/model/along';
import { STEP } from '../../track/model/circuits';
import type { TrackPath } from '../../track/model/types';
import { state } from '../model/state';
import type { CarState } from '../model/types';

/** Half the distance between the two probes that measure the slope under a car (m). */
const PROBE = 2.2;

/** A vector turned by an angle (rad) about a unit axis. */
export function rotateAroundAxis(v: Vec3, axis: Vec3, angle: number): Vec3 {
  const c = Math.cos(angle);
  const s = Math.sin(angle);
  const d = (axis[0] * v[0] + axis[1] * v[1] + axis[2] * v[2]) * (1 - c);
  return [
    v[0] * c + (axis[1] * v[2] - axis[2] * v[1]) * s + axis[0] * d,
    v[1] * c + (axis[2] * v[0] - axis[0] * v[2]) * s + axis[1] * d,
    v[2] * c + (axis[0] * v[1] - axis[1] * v[0]) * s + axis[2] * d,
  ];
}

/** What placing needs; the ghost of the best lap has no more than this. */
export type Placeable = Pick<CarState, 'distance' | 'lateral' | 'heading' | 'group'> &
  Partial<Pick<CarState, 'driftHoek' | 'lucht' | 'luchtPitch'>>;

const place = { x: 0, z: 0, heading: 0 };

/** Ground position and heading at a distance and lateral offset, into one record of this file. */
function onTrack(path: TrackPath, distance: number, lateral: number): typeof place {
  const n = path.samples.length;
  const f = (((distance % path.totalLength) + path.totalLength) % path.totalLength) / STEP;
  const i = Math.floor(f) % n;
  const t = f - Math.floor(f);
  const a = path.samples[i];
  const b = path.samples[(i + 1) % n];
  const hb = i + 1 === n ? b.heading + path.headingPerLap : b.heading;
  place.heading = a.heading + (hb - a.heading) * t;
  place.x = a.x + (b.x - a.x) * t + Math.sin(place.heading) * lateral;
  place.z = a.z + (b.z - a.z) * t - Math.cos(place.heading) * lateral;
  return place;
}

function placeCarBasis(car: Placeable): void {
  const path = state?.path;
  const g = car.group;
  if (!path || !g) return;
  const front = onTrack(path, car.distance + PROBE, 0);
  const vx = front.x;
  const vz = front.z;
  const behind = onTrack(path, car.distance - PROBE, 0);
  const face = Math.hypot(vx - behind.x, vz - behind.z) || 1;
  const rise = gladYw(path, car.distance + PROBE, 4) - gladYw(path, car.distance - PROBE, 4);
  const air = car.lucht ?? 0;
  const pitch = air ? (car.luchtPitch ?? 0) : Math.atan2(rise, face);

  const s = onTrack(path, car.distance, car.lateral);
  const heading = Number.isFinite(car.heading) ? car.heading : s.heading;
  g.position.set(s.x, gladYw(path, car.distance, 4) + air, s.z);
  g.rotation.order = 'YXZ';
  // The model's nose is its +z; turning about x by a negative angle lifts it.
  g.rotation.set(-pitch, Math.PI / 2 - heading - (car.driftHoek ?? 0), 0);
}

/** Puts a car's scene group at its place on the road. Stunts and items lie around it. */
export const placeCar = chain(placeCarBasis);

const point = new THREE.Vector3();
/** World position of a wheel's hub, into a shared vector. */
export const hubPosition = (wheel: THREE.Object3D): THREE.Vector3 => wheel.getWorldPosition(point);
