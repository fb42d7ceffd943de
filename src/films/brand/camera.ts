/** The cameras of the game's own film: one for each kind of shot, around whatever it films. */
import { mixc, type Vec3 } from '../../core/base/math';
import { engine } from '../../core/picture/engine';
import type { CameraPose, CarState, RaceState } from '../../race/model/types';
import { sampleAt } from '../../track/model/path';
import { groundAt } from '../flightpath';
import type { BrandFilm, ShotName } from './state';

/** A car as a camera sees it: where it is, what is ahead and what is to the driver's left. */
interface CarFrame {
  p: Vec3;
  f: Vec3;
  r: Vec3;
}

function zbFrame({ path }: RaceState, car: CarState): CarFrame {
  const { heading, right, x, y, z } = sampleAt(path, car.distance);
  const p = car.group?.position;
  return {
    p: p ? [p.x, p.y, p.z] : [x, y, z],
    f: [Math.cos(heading), 0, Math.sin(heading)],
    r: right,
  };
}

/** A place so far ahead of a car, to the driver's left of it and above it (m). */
const beside = ({ p, f, r }: CarFrame, ahead: number, left: number, up: number): Vec3 => [
  p[0] + ahead * f[0] + left * r[0],
  p[1] + up,
  p[2] + ahead * f[2] + left * r[2],
];

/** A place on a circle around a car: 0 rad is straight ahead, and it goes by the driver's left. */
const around = (car: CarFrame, angle: number, far: number, up: number): Vec3 =>
  beside(car, far * Math.cos(angle), far * Math.sin(angle), up);

interface Look {
  eye: Vec3;
  target: Vec3;
  fov: number;
}

type Shot = (car: CarFrame, t: number, race: RaceState, film: BrandFilm) => Look;

const trailing: Shot = (car) => ({
  eye: beside(car, -7, 0, 2.2),
  target: beside(car, 8, 0, 0.6),
  fov: 55,
});

/** Each gets the seconds since it began. */
const SHOTS: Partial<Record<ShotName, Shot>> = {
  held: (car, t) => ({
    eye: around(car, 0.75 - 0.32 * t, 7.5 - 0.6 * t, 1 + 0.15 * t),
    target: beside(car, 0, 0, 0.55),
    fov: 38,
  }),
  voor: (car, t) => ({
    eye: beside(car, 9 + 1.5 * t, 0.6, 0.7),
    target: beside(car, 0, 0, 0.6),
    fov: 40,
  }),
  zij: (car, t) => ({
    eye: beside(car, 3 - 2.5 * t, 6.5, 1),
    target: beside(car, 4 - 2.5 * t, 0, 0.6),
    fov: 48,
  }),
  laag: (car, t) => ({
    eye: beside(car, 5 - 6 * t, 2.6, 0.35),
    target: beside(car, -1, 0, 0.45),
    fov: 62,
  }),
  raket(car, _, race, film) {
    const rocket = race.items?.raketten[0];
    if (rocket) {
      const s = sampleAt(race.path, rocket.d);
      const at: CarFrame = {
        p: [s.x + s.right[0] * rocket.lat, s.y + rocket.hoogte, s.z + s.right[2] * rocket.lat],
        f: [Math.cos(s.heading), 0, Math.sin(s.heading)],
        r: s.right,
      };
      film.laatsteRaket = { eye: beside(at, -4.5, 1.6, 1.3), doel: beside(at, 6, 0, 0) };
      return { eye: film.laatsteRaket.eye, target: film.laatsteRaket.doel, fov: 52 };
    }
    const last = film.laatsteRaket;
    return last ? { eye: last.eye, target: last.doel, fov: 58 } : trailing(car, _, race, film);
  },
  crash(car, t, race, { crashAuto }) {
    const hit = crashAuto ? zbFrame(race, crashAuto) : car;
    return { eye: around(hit, 0.4 + 1.1 * t, 9, 2.4), target: beside(hit, 0, 0, 1.6), fov: 48 };
  },
  mega: (car, t) => ({
    eye: around(car, 0.6 + 0.5 * t, 13, 4.5),
    target: beside(car, 0, 0, 1.6),
    fov: 50,
  }),
  kust(_car, t, { path }, { kustD }) {
    const d = kustD + 60 * t;
    const s = sampleAt(path, d);
    const there = sampleAt(path, d + 40);
    return {
      eye: [s.x - 25 * s.right[0], s.y + 18, s.z - 25 * s.right[2]],
      target: [there.x, there.y + 1, there.z],
      fov: 58,
    };
  },
  slot: (car, t) => ({
    eye: around(car, 0.95 - 0.25 * t, 8, 1.4),
    target: beside(car, 0, 0, 0.7),
    fov: 40,
  }),
};

/** The eye stays so far above whatever is under it (m). */
const ABOVE_GROUND = 0.3;
/** How much of a lift that is no longer needed is left after a second. */
const SINKS = 0.01;

/** What the camera remembers within a shot. */
const memory = { shot: '', lift: 0 };

/** A hard blow shakes the picture (m). */
const SHAKES = 0.22;

function shake(race: RaceState, look: Look): void {
  const s = race.shake * race.shake * SHAKES;
  const t = performance.now() / 1000;
  const by: Vec3 = [s * Math.sin(71 * t), s * Math.sin(93 * t + 1), s * Math.sin(83 * t + 2)];
  for (let k = 0; k < 3; k++) look.target[k] += by[k];
}

/** The film's picture at this moment. */
export function trailerRig(race: RaceState, player: CarState, film: BrandFilm): CameraPose {
  const car = zbFrame(race, player);
  const t = (performance.now() - film.t0) / 1000;
  const shot = (film.shot && SHOTS[film.shot]) || trailing;
  const look: Look = film.vast
    ? { eye: [...film.vast.eye], target: film.vast.target(), fov: film.vast.fov ?? 50 }
    : shot(car, t, race, film);
  const size = player.it?.schaal ?? 1;
  const eye: Vec3 = size > 1.05 && !film.vast ? mixc(car.p, look.eye, size) : [...look.eye];
  if (memory.shot !== film.shot) Object.assign(memory, { shot: film.shot, lift: 0 });
  const needed = Math.max(0, groundAt(eye[0], eye[2]) + ABOVE_GROUND - eye[1]);
  memory.lift = Math.max(needed, memory.lift * SINKS ** (race._dt ?? 0));
  eye[1] += memory.lift;
  shake(race, look);
  const { crashAuto, shot: name } = film;
  const sharp = name === 'crash' && crashAuto ? zbFrame(race, crashAuto).p : car.p;
  const at = name === 'kust' ? look.target : sharp;
  film.focus = Math.hypot(at[0] - eye[0], at[1] + 0.6 - eye[1], at[2] - eye[2]);
  return { eye, target: look.target, up: [0, 1, 0], fov: widen(look.fov), vast: true, near: 0.3 };
}

/** On an upright phone the picture is higher, so that a car isn't cut off at both ends. */
function widen(fov: number): number {
  const aspect = engine?.camera.aspect ?? 1.78;
  if (aspect > 1.2) return fov;
  return (360 / Math.PI) * Math.atan(Math.tan((fov * Math.PI) / 360) * (1.2 / aspect) ** 0.75);
}
