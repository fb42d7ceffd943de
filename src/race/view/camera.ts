import { chain } from '../../core/chain';
import { engine } from '../../core/engine';
import { clamp, type Vec3, wrapPi } from '../../core/math';
import { type CameraId, changeSettings, keuze } from '../../core/settings';
import { winkel } from '../../core/storage';
import { __t, gkT } from '../../core/text';
import { carsThat } from '../../data/cars/list';
import { gladY } from '../../track/along';
import { sampleAt } from '../../track/path';
import { showMessage } from '../model/feedback';
import { state } from '../model/state';
import type { CameraPose, CarState, RaceState } from '../model/types';
import { brugPlafond, OPEN_LUCHT, opWegOnderOog } from './cameraclear';
import { rotateAroundAxis } from './place';

/** Modes in stepping order. */
export const CAM_STANDEN: readonly CameraId[] = ['chase', 'dicht', 'hoog', 'cockpit', 'ver'];

/** The settings restore doesn't know "hoog"; this key does. */
const SLEUTEL = 'gk-camera-117';

export function camNaam(stand: CameraId): string {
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
const ACHTER = { afstand: 8.4, hoogte: 3.0, doel: 1.0, vooruit: 9 };
/** Trucks are higher and longer. */
const GROOT = { afstand: 3, hoogte: 5.2, doel: 2.2 };
const GROTE_AUTOS = carsThat((car) => car.truck);
const STAND_AFSTAND: Partial<Record<CameraId, number>> = { ver: 1.55, dicht: 0.66 };
const STAND_HOOGTE: Partial<Record<CameraId, number>> = { ver: 1.6, dicht: 0.62 };

/** How fast a value follows its wish, whatever the frame rate. */
const volg = (tempo: number, dt: number): number => 1 - Math.exp(-tempo * dt);

/** Working values of the camera; empty at the start of each race. */
interface CamWerk {
  heading?: number;
  roll: number;
  fov: number;
}
const werk = new WeakMap<RaceState, CamWerk>();

function camWerk(race: RaceState): CamWerk {
  let w = werk.get(race);
  if (!w) werk.set(race, (w = { roll: 0, fov: 60 }));
  return w;
}

/** The camera on the road, before the layers for wide screens, modes and speed. */
function wegCamera(race: RaceState, car: CarState): CameraPose {
  const { path } = race;
  const dt = race._dt ?? 1 / 60;
  const w = camWerk(race);
  const s = sampleAt(path, car.distance);
  const px = s.x + s.right[0] * car.lateral;
  const pz = s.z + s.right[2] * car.lateral;
  const sf = clamp(car.speed / Math.max(1, race.phys.maxSpeed), 0, 1);

  // Mostly the car's nose, a quarter the road.
  const wens = s.heading + 0.75 * wrapPi(car.heading - s.heading);
  w.heading = w.heading === undefined ? wens : w.heading + wrapPi(wens - w.heading) * volg(7.6, dt);
  const fx = Math.cos(w.heading);
  const fz = Math.sin(w.heading);

  const rol = clamp(-s.turn * sf * 4 - car.yawRate * sf * 0.03, -0.11, 0.11);
  w.roll += (rol - w.roll) * volg(6.3, dt);
  const up = rotateAroundAxis([0, 1, 0], [fx, 0, fz], w.roll);

  const fov = 58 + 31 * sf * sf + (race.boost.actief > 0 ? 10 : 0) + (race.fovKick ?? 0);
  w.fov += (fov - w.fov) * volg(3.7, dt);

  const jx = (Math.random() - 0.5) * race.shake * 0.35;
  const jy = (Math.random() - 0.5) * race.shake * 0.25;

  const groot = GROTE_AUTOS.has(car.type);
  const achter =
    (ACHTER.afstand - 0.9 * sf + (groot ? GROOT.afstand : 0)) * (STAND_AFSTAND[race.camMode] ?? 1);
  const hoogte =
    ((groot ? GROOT.hoogte : ACHTER.hoogte) - 0.35 * sf) * (STAND_HOOGTE[race.camMode] ?? 1);
  const hier = gladY(path, car.distance);
  const daar = gladY(path, car.distance - achter) - 0.4;
  // A smooth maximum of the road here and the road under the camera.
  const basis = (hier + daar + Math.sqrt((hier - daar) ** 2 + 1)) / 2;
  const eye: Vec3 = [px - fx * achter + jx, basis + hoogte + jy, pz - fz * achter];

  opWegOnderOog(path, car.distance, eye);
  const plafond = Math.min(
    brugPlafond(race, car.distance),
    brugPlafond(race, car.distance - achter),
    brugPlafond(race, car.distance - achter / 2),
  );
  if (plafond < OPEN_LUCHT) eye[1] = Math.min(eye[1], s.y + Math.max(1.25, plafond - 1.3));

  const target: Vec3 = [
    px + fx * ACHTER.vooruit,
    0.6 * hier + 0.4 * gladY(path, car.distance + 9) + (groot ? GROOT.doel : ACHTER.doel),
    pz + fz * ACHTER.vooruit,
  ];
  const lucht = car.lucht ?? 0;
  eye[1] += 0.85 * lucht;
  target[1] += 0.95 * lucht;
  return { eye, target, up, fov: w.fov, vast: false };
}

/** The 58 degrees of a 16:9 screen, narrowed on a wider one to show the same height of road. */
function breedBeeld(pose: CameraPose): void {
  const verhouding = engine?.camera.aspect ?? 1.78;
  if (verhouding <= 1.8) return;
  const basis =
    (2 * Math.atan((Math.tan((29 * Math.PI) / 180) * 1.78) / verhouding) * 180) / Math.PI;
  pose.fov = basis + Math.max(0, pose.fov - 58) * 1.15;
}

function standVanBoven(race: RaceState, car: CarState, pose: CameraPose): void {
  const p = car.group?.position;
  if (!p) return;
  const dx = pose.target[0] - pose.eye[0];
  const dz = pose.target[2] - pose.eye[2];
  const l = Math.hypot(dx, dz) || 1;
  const fx = dx / l;
  const fz = dz / l;
  pose.eye = [p.x - 6.2 * fx, p.y + 5, p.z - 6.2 * fz];
  pose.target = [p.x + 9 * fx, p.y + 0.4, p.z + 9 * fz];
  const plafond = brugPlafond(race, car.distance);
  if (plafond < OPEN_LUCHT) pose.eye[1] = Math.min(pose.eye[1], p.y + Math.max(1.6, plafond - 1.3));
}

function standDichtbij(car: CarState, pose: CameraPose): void {
  const p = car.group?.position;
  if (!p) return;
  pose.eye[0] = p.x + (pose.eye[0] - p.x) * 0.8;
  pose.eye[1] += 0.15;
  pose.eye[2] = p.z + (pose.eye[2] - p.z) * 0.8;
}

function snelheidsGevoel(race: RaceState, car: CarState, pose: CameraPose): void {
  const top = Math.max(1, race.phys.maxSpeed * (race.pkF?.top ?? 1));
  const f = clamp(car.speed / top, 0, 1.2);
  pose.fov += 6 * f * f;
  if (f <= 0.7) return;
  const uitslag = (f - 0.7) * 0.06;
  const t = performance.now() / 1000;
  pose.eye[0] += Math.sin(23 * t) * uitslag;
  pose.eye[1] += Math.sin(31.7 * t) * uitslag;
  pose.eye[2] += Math.sin(19.3 * t) * uitslag;
}

/** The race camera for the player's car. Stunt tracks and the cockpit answer before it. */
export const cameraRig = chain((race: RaceState, car: CarState): CameraPose => {
  const pose = wegCamera(race, car);
  breedBeeld(pose);
  if (race.camMode === 'hoog') standVanBoven(race, car, pose);
  if (race.camMode === 'dicht') standDichtbij(car, pose);
  snelheidsGevoel(race, car, pose);
  return pose;
});

/** Steps to the next mode and keeps it for the next race. */
export function toggleCamera(): void {
  if (!state) return;
  const nr = CAM_STANDEN.indexOf(state.camMode);
  const stand = CAM_STANDEN[(nr + 1) % CAM_STANDEN.length];
  state.camMode = stand;
  changeSettings({ camera: stand });
  winkel.schrijf(SLEUTEL, JSON.stringify(stand));
  state.camEye = null;
  state.camTarget = null;
  showMessage(state, {
    tekst: `🎥 ${camNaam(stand)}`,
    sub: keuze.besturing === 'mobiel' ? __t('Tik op de camera voor de volgende stand') : '',
    t: 1.2,
  });
}

/** Brings back the one mode that the settings restore leaves out. */
export function herstelCamera(): void {
  if (winkel.lees(SLEUTEL) === '"hoog"') keuze.camera = 'hoog';
}
