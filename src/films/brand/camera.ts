/** The cameras of the game's own film, each around whatever it films. */
import type { Vec3 } from '../../core/base/math';
import { engine } from '../../core/picture/engine';
import type { CameraPose, CarState, RaceState } from '../../race/model/types';
import { trackHeight } from '../../track/model/along';
import { sampleAt } from '../../track/model/path';
import { groundAt } from '../flightpath';
import type { Scene } from './scene';

/** Something on the road as a camera sees it: where it is, what is ahead, what is to the driver's left. */
export interface CarFrame {
  p: Vec3;
  f: Vec3;
  r: Vec3;
}

/** A place of the road, so far to the driver's left of its middle and above it (m). */
export function roadFrame({ path }: RaceState, d: number, lat = 0, up = 0): CarFrame {
  const { heading, right: r, x, y, z } = sampleAt(path, d);
  return {
    p: [x + lat * r[0], y + up, z + lat * r[2]],
    f: [Math.cos(heading), 0, Math.sin(heading)],
    r,
  };
}

/** A car, where it is drawn. */
export function zbFrame(race: RaceState, car: CarState): CarFrame {
  const frame = roadFrame(race, car.distance, car.lateral);
  const p = car.group?.position;
  if (p) frame.p = [p.x, p.y, p.z];
  return frame;
}

/** So far ahead of it, to the driver's left and above (m). */
export const besideFilmCar = (
  { p, f, r }: CarFrame,
  ahead: number,
  left: number,
  up: number,
): Vec3 => [p[0] + ahead * f[0] + left * r[0], p[1] + up, p[2] + ahead * f[2] + left * r[2]];

/** On a circle around it: 0 rad is straight ahead, a quarter further the driver's left. */
export const around = (car: CarFrame, angle: number, far: number, up: number): Vec3 =>
  besideFilmCar(car, far * Math.cos(angle), far * Math.sin(angle), up);

/** Where to look for a car to stand so far to the right of the picture's middle (m), and a little low. */
export function toTheRight(eye: Vec3, [x, y, z]: Vec3, by: number): Vec3 {
  const [dx, dz] = [x - eye[0], z - eye[2]];
  const k = by / Math.hypot(dx, dz);
  return [x + k * dz, y + 1.1, z - k * dx];
}

export interface Look {
  eye: Vec3;
  target: Vec3;
  /** degrees */
  fov: number;
  /** what has to be sharp; absent: the player's car */
  sharp?: Vec3;
}

/** A camera: what it sees of the player's car, so many seconds after the shot began. */
export type View = (car: CarFrame, t: number, scene: Scene) => Look;

/** The eye stays so far above whatever is under it, and above the road up to so far beside it (m). */
const ABOVE = 0.3;
const ROAD = 9;
/** A hard blow shakes the picture (m). */
const SHAKES = 0.16;

/** The film's picture at this moment. */
export function trailerRig(scene: Scene, view: View): CameraPose {
  const { race, film, player } = scene;
  const car = zbFrame(race, player);
  const {
    eye,
    target,
    fov,
    sharp = car.p,
  } = view(car, (performance.now() - film.t0) / 1000, scene);
  const [dx, dz] = [eye[0] - car.p[0], eye[2] - car.p[2]];
  const d = player.distance + dx * car.f[0] + dz * car.f[2];
  const aside = player.lateral + dx * car.r[0] + dz * car.r[2];
  const road = Math.abs(aside) < ROAD ? trackHeight(race.path, d) : Number.NEGATIVE_INFINITY;
  eye[1] = Math.max(eye[1], road + ABOVE, groundAt(eye[0], eye[2]) + ABOVE);
  const s = race.shake * race.shake * SHAKES;
  const t = performance.now() / 1000;
  target[0] += s * Math.sin(71 * t);
  target[1] += s * Math.sin(93 * t + 1);
  target[2] += s * Math.sin(83 * t + 2);
  film.focus = Math.hypot(sharp[0] - eye[0], sharp[1] + 0.6 - eye[1], sharp[2] - eye[2]);
  return { eye, target, up: [0, 1, 0], fov: widen(fov), vast: true, near: 0.3 };
}

const WIDE = 1.2;
const aspect = (): number => engine?.camera.aspect ?? 1.78;

/** The picture stands upright, as on a phone. */
export const isTall = (): boolean => aspect() < WIDE;

/** There it is higher, so that a car isn't cut off at both ends. */
const widen = (fov: number): number =>
  isTall()
    ? (360 / Math.PI) * Math.atan(Math.tan((fov * Math.PI) / 360) * (WIDE / aspect()) ** 0.75)
    : fov;
