/** The camera behind the player's car and its modes. */
import { chain } from '../../core/base/chain';
import { clamp, type Vec3, wrapPi } from '../../core/base/math';
import { type CameraId, changeSettings, keuze } from '../../core/base/settings';
import { store } from '../../core/base/storage';
import { __t, gkT } from '../../core/base/text';
import { engine } from '../../core/picture/engine';
import { carsThat } from '../../data/cars/list';
import { hopHeight } from '../../items/view/pose';
import { gladY } from '../../track/model/along';
import { sampleAt } from '../../track/model/path';
import { showMessage } from '../model/feedback';
import { state } from '../model/state';
import type { CameraPose, CarState, RaceState } from '../model/types';
import { aboveRoadBelow, brugPlafond, OPEN_SKY } from './cameraclear';
import { rotateAroundAxis } from './place';

/** Modes in stepping order. */
const CAM_STANDEN: readonly CameraId[] = ['chase', 'dicht', 'hoog', 'cockpit', 'ver'];

/** The settings restore doesn't know "hoog"; this key does. */
const KEY = 'gk-camera-117';

export function cameraName(stand: CameraId): string {
  switch (stand) {
    case 'chase':
      return gkT('normaal', 'normal', 'normal', 'normal');
    case 'dicht':
      return gkT('dichtbij', 'close', 'nah', 'cerca');
    case 'hoog':
      return gkT('van boven', 'high', 'von oben', 'desde arriba');
    case 'cockpit':
      return 'cockpit';
    case 'ver':
      return gkT('ver weg', 'far', 'weit weg', 'lejos');
  }
}

/** Camera standing behind a car: metres back, up and forward, and how the mode changes them. */
const CHASE = { afstand: 8.4, hoogte: 3.0, doel: 1.0, ahead: 9 };
/** Trucks are higher and longer. */
const TRUCK_CAMERA = { distance: 3, height: 5.2, target: 2.2 };
const TRUCKS = carsThat((car) => car.truck);
const MODE_DISTANCE: Partial<Record<CameraId, number>> = { ver: 1.55, dicht: 0.66 };
const MODE_HEIGHT: Partial<Record<CameraId, number>> = { ver: 1.6, dicht: 0.62 };

/** Behind a car that items have grown: more metres per size. */
export const giantFactor = (size = 1): number => (size > 1.02 ? 1 + 0.55 * (size - 1) : 1);

/** How fast a value follows its wish, whatever the frame rate. */
const followRate = (tempo: number, dt: number): number => 1 - Math.exp(-tempo * dt);

/** Working values of the camera; empty at the start of each race. */
interface CameraMemory {
  heading?: number;
  roll: number;
  fov: number;
}
const cameraMemory = new WeakMap<RaceState, CameraMemory>();

function cameraMemoryOf(race: RaceState): CameraMemory {
  let w = cameraMemory.get(race);
  if (!w) cameraMemory.set(race, (w = { roll: 0, fov: 60 }));
  return w;
}

/** The field of view widens with speed and boosts (degrees). */
function widen(w: CameraMemory, race: RaceState, sf: number, dt: number): void {
  const fov = 58 + 31 * sf * sf + (race.boost.actief > 0 ? 10 : 0) + (race.fovKick ?? 0);
  w.fov += (fov - w.fov) * followRate(3.7, dt);
}

/** The same for a camera in the car. The one behind it begins anew afterwards. */
export function fovInside(race: RaceState, sf: number): number {
  const w = cameraMemoryOf(race);
  widen(w, race, sf, race._dt ?? 1 / 60);
  w.heading = undefined;
  return w.fov;
}

/** The camera on the road, before the layers for wide screens, modes and speed. */
function roadCamera(race: RaceState, car: CarState): CameraPose {
  const { path } = race;
  const dt = race._dt ?? 1 / 60;
  const w = cameraMemoryOf(race);
  const s = sampleAt(path, car.distance);
  const px = s.x + s.right[0] * car.lateral;
  const pz = s.z + s.right[2] * car.lateral;
  const sf = clamp(car.speed / Math.max(1, race.phys.maxSpeed), 0, 1);

  // Mostly the car's nose, a quarter the road.
  const wish = s.heading + 0.75 * wrapPi(car.heading - s.heading);
  w.heading =
    w.heading === undefined ? wish : w.heading + wrapPi(wish - w.heading) * followRate(7.6, dt);
  const fx = Math.cos(w.heading);
  const fz = Math.sin(w.heading);

  const rol = clamp(-s.turn * sf * 4 - car.yawRate * sf * 0.03, -0.11, 0.11);
  w.roll += (rol - w.roll) * followRate(6.3, dt);
  const up = rotateAroundAxis([0, 1, 0], [fx, 0, fz], w.roll);

  widen(w, race, sf, dt);
  const jx = (Math.random() - 0.5) * race.shake * 0.35;
  const jy = (Math.random() - 0.5) * race.shake * 0.25;

  const large = TRUCKS.has(car.type);
  const giant = giantFactor(car.it?.schaal);
  const behind =
    (CHASE.afstand - 0.9 * sf + (large ? TRUCK_CAMERA.distance : 0)) *
    (MODE_DISTANCE[race.camMode] ?? 1) *
    giant;
  const height =
    ((large ? TRUCK_CAMERA.height : CHASE.hoogte) - 0.35 * sf) *
    (MODE_HEIGHT[race.camMode] ?? 1) *
    giant;
  const here = gladY(path, car.distance);
  const there = gladY(path, car.distance - behind) - 0.4;
  // A smooth maximum of the road here and the road under the camera.
  const basis = (here + there + Math.sqrt((here - there) ** 2 + 1)) / 2;
  const eye: Vec3 = [px - fx * behind + jx, basis + height + jy, pz - fz * behind];

  aboveRoadBelow(path, car.distance, eye);
  const ceiling = Math.min(
    brugPlafond(race, car.distance),
    brugPlafond(race, car.distance - behind),
    brugPlafond(race, car.distance - behind / 2),
  );
  if (ceiling < OPEN_SKY) eye[1] = Math.min(eye[1], s.y + Math.max(1.25, ceiling - 1.3));

  const target: Vec3 = [
    px + fx * CHASE.ahead,
    0.6 * here + 0.4 * gladY(path, car.distance + 9) + (large ? TRUCK_CAMERA.target : CHASE.doel),
    pz + fz * CHASE.ahead,
  ];
  const air = car.lucht ?? 0;
  // A car that an item threw up is watched from below.
  const hop = hopHeight(car);
  eye[1] += 0.85 * air + 0.15 * hop;
  target[1] += 0.95 * air + 0.5 * hop;
  return { eye, target, up, fov: w.fov, vast: false };
}

/** The 58 degrees of a 16:9 screen, narrowed on a wider one to show the same height of road. */
function wideScreenFov(pose: CameraPose): void {
  const ratio = engine?.camera.aspect ?? 1.78;
  if (ratio <= 1.8) return;
  const basis = (2 * Math.atan((Math.tan((29 * Math.PI) / 180) * 1.78) / ratio) * 180) / Math.PI;
  pose.fov = basis + Math.max(0, pose.fov - 58) * 1.15;
}

function topView(race: RaceState, car: CarState, pose: CameraPose): void {
  const p = car.group?.position;
  if (!p) return;
  const dx = pose.target[0] - pose.eye[0];
  const dz = pose.target[2] - pose.eye[2];
  const l = Math.hypot(dx, dz) || 1;
  const fx = dx / l;
  const fz = dz / l;
  pose.eye = [p.x - 6.2 * fx, p.y + 5, p.z - 6.2 * fz];
  pose.target = [p.x + 9 * fx, p.y + 0.4, p.z + 9 * fz];
  const ceiling = brugPlafond(race, car.distance);
  if (ceiling < OPEN_SKY) pose.eye[1] = Math.min(pose.eye[1], p.y + Math.max(1.6, ceiling - 1.3));
}

function closeView(car: CarState, pose: CameraPose): void {
  const p = car.group?.position;
  if (!p) return;
  pose.eye[0] = p.x + (pose.eye[0] - p.x) * 0.8;
  pose.eye[1] += 0.15;
  pose.eye[2] = p.z + (pose.eye[2] - p.z) * 0.8;
}

function speedFeeling(race: RaceState, car: CarState, pose: CameraPose): void {
  const top = Math.max(1, race.phys.maxSpeed * (race.pkF?.top ?? 1));
  const f = clamp(car.speed / top, 0, 1.2);
  pose.fov += 6 * f * f;
  if (f <= 0.7) return;
  const result = (f - 0.7) * 0.06;
  const t = performance.now() / 1000;
  pose.eye[0] += Math.sin(23 * t) * result;
  pose.eye[1] += Math.sin(31.7 * t) * result;
  pose.eye[2] += Math.sin(19.3 * t) * result;
}

/** The race camera for the player's car. Stunt tracks have one of their own. */
export const cameraRig = chain((race: RaceState, car: CarState): CameraPose => {
  const pose = roadCamera(race, car);
  wideScreenFov(pose);
  if (race.camMode === 'hoog') topView(race, car, pose);
  if (race.camMode === 'dicht') closeView(car, pose);
  speedFeeling(race, car, pose);
  return pose;
});

/** Steps to the next mode and keeps it for the next race. */
export function toggleCamera(): void {
  if (!state) return;
  const modes = state.kind.cameras ?? CAM_STANDEN;
  // A mode that looks like the first one here counts as that.
  const nr = Math.max(0, modes.indexOf(state.camMode));
  const stand = modes[(nr + 1) % modes.length];
  state.camMode = stand;
  changeSettings({ camera: stand });
  store.write(KEY, JSON.stringify(stand));
  state.camEye = null;
  state.camTarget = null;
  showMessage(state, {
    tekst: `🎥 ${cameraName(stand)}`,
    sub: keuze.besturing === 'mobiel' ? __t('Tik op de camera voor de volgende stand') : '',
    t: 1.2,
  });
}

/** Brings back the one mode that the settings restore leaves out. */
export function restoreCamera(): void {
  if (store.read(KEY) === '"hoog"') keuze.camera = 'hoog';
}
