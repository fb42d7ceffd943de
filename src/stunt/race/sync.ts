/** Copies a truck's place on its track into the car's own record, which the rest of the race reads. */
import { gk219K } from '../../race/model/handling';
import type { CarState } from '../../race/model/types';
import { punt, roadPoint } from '../point';
import type { StuntTrack } from '../types';
import { hulp } from '../vectors';

const WHEEL = 0.42;
/** On steeper road the heading stays what it was. */
const LEVEL = { along: 0.6, up: 0.5 };

/** The road's curve is felt so far ahead of a truck (m). */
const FELT = 4;
const ahead = roadPoint();

/** In the air the distance grows by the ground covered, so that places count the way flown. */
export function copySync(track: StuntTrack, car: CarState, dt: number): void {
  const a = car.s3a;
  if (!a) return;
  const [vx, vy, vz] = a.vel;
  const speed = a.opWeg ? Math.abs(a.v) : Math.sqrt(vx * vx + vy * vy + vz * vz);
  car.distance = a.opWeg ? a.s : Math.min(track.lengte, a.losS + a.flown);
  car.lateral = a.x;
  car.speed = speed * gk219K();
  if (!car.isPlayer) car.steer = 0;
  car.yawRate = 0;
  const way = a.opWeg ? a.frame.t : a.vel;
  const along = Math.sqrt(way[0] * way[0] + way[2] * way[2]);
  if (along > LEVEL.along && !(a.opWeg && a.frame.el) && a.frame.u[1] >= LEVEL.up)
    car.heading = Math.atan2(way[2], way[0]);
  car.wheelSpin += (speed * dt) / WHEEL;
  car.lucht = a.opWeg ? 0 : 1;
  car.surface = !a.opWeg ? null : a.opIjs ? 'ijs' : a.ondergrond;
  car.hollow = a.opWeg ? hulp.dot(punt(track, a.s + FELT, ahead).t, a.frame.u) / FELT : 0;
}
