/** The camera behind a truck, which also stands on its head when the road does. */
import type { Vec3 } from '../../core/base/math';
import { clamp, V3 } from '../../core/base/math';
import { store } from '../../core/base/storage';
import type { CameraPose, CarState, RaceState } from '../../race/model/types';
import { giantFactor } from '../../race/view/camera';
import { punt, roadPoint } from '../point';
import { isTruck, type Truck, trackOf } from '../race/model';
import type { StuntTrack } from '../types';

/** How fast the view follows the truck's way and its up (1/s): flat road, other road, in the air. */
const FOLLOW = { ahead: [9, 10, 3], up: [6, 6.5, 2.2] } as const;
/** Distance behind and above the truck, and what speed adds (m); the far camera stands further off. */
const PLACE = { back: 8.5, height: 3.3, faster: [1.3, 0.3], far: [4, 1.5] } as const;
/** How fast the camera goes onto the road behind the truck, and off it again (per s). */
const RAIL = { on: 4, off: 2.5 };
/** The eye keeps this far above the ground and above the road behind the truck (m). */
const ABOVE = { ground: 1.4, road: 1.8 };
const UNDER = [2, 5, 8, 11, 14];

interface StuntCamera {
  fwd: Vec3;
  up: Vec3;
  railT: number;
}
const cameras = new WeakMap<RaceState, StuntCamera>();

/** The next picture begins anew behind the truck. */
export const restartCamera = (race: RaceState): boolean => cameras.delete(race);

const q = roadPoint();
const eye: Vec3 = [0, 0, 0];
const pose: CameraPose = { eye, target: [0, 0, 0], up: [0, 1, 0], fov: 64, vast: true, near: 0.5 };

function toward(from: Vec3, to: Vec3, part: number): void {
  for (let k = 0; k < 3; k++) from[k] += (to[k] - from[k]) * part;
}

const lies = (a: Vec3, b: Vec3, n: Vec3): number =>
  (a[0] - b[0]) * n[0] + (a[1] - b[1]) * n[1] + (a[2] - b[2]) * n[2];

/** Road behind the truck must not come between it and the eye. */
function overRoad(track: StuntTrack, { s3a: a }: Truck): void {
  if (!a.opWeg && a.luchtT > 3) return;
  const from = a.opWeg ? a.s : a.losS;
  for (const d of UNDER) {
    const { p, u, r, t, b, gat } = punt(track, Math.max(0, from - d), q);
    if (gat || Math.abs(lies(eye, p, r)) > b / 2 + 3 || Math.abs(lies(eye, p, t)) > 3.5) continue;
    const high = lies(eye, p, u);
    if (high < ABOVE.road && high > -ABOVE.road * 4)
      for (let k = 0; k < 3; k++) eye[k] += u[k] * (ABOVE.road - high);
  }
}

export const STUNT_CAMERA_KEY = 'gt-stuntcam';
/** With this setting the picture stays upright in corkscrews. */
export const staysLevel = (): boolean => store.read(STUNT_CAMERA_KEY) === 'recht';
let level = false;

/** Asks for the setting again; once a race. */
export function readStuntCamera(): void {
  level = staysLevel();
}

export function s3Cam(race: RaceState, car: CarState): CameraPose {
  if (!isTruck(car) || !car.group) return pose;
  const { s3a: a } = car;
  const track = trackOf(race);
  const dt = race._dt ?? 1 / 60;
  const f = a.frame;
  const flat = a.opWeg && !f.el && f.pijp <= 0 && f.u[1] > 0.6;
  const place = car.group.position;

  const ahead: Vec3 = a.opWeg ? [...f.t] : V3.norm([a.vel[0], 0.4 * a.vel[1], a.vel[2]]);
  let up: Vec3 = a.opWeg ? [...f.u] : [0, 1, 0];
  if (flat) {
    up = [0.12 * f.u[0], 0.88 + 0.12 * f.u[1], 0.12 * f.u[2]];
    const turn = (a.e + 0.5 * car.driftHoek) * 0.75;
    const [c, s] = [Math.cos(turn), Math.sin(turn)];
    for (let k = 0; k < 3; k++) ahead[k] = f.t[k] * c - f.r[k] * s;
  } else if (level) {
    // Upright as far as the way allows it.
    up = V3.norm([
      0.15 * up[0] - 0.6 * ahead[1] * ahead[0],
      1,
      0.15 * up[2] - 0.6 * ahead[1] * ahead[2],
    ]);
  }

  let C = cameras.get(race);
  if (!C) cameras.set(race, (C = { fwd: [...ahead], up: [...up], railT: 0 }));
  const phase = flat ? 0 : a.opWeg ? 1 : 2;
  toward(C.fwd, ahead, 1 - Math.exp(-FOLLOW.ahead[phase] * dt));
  toward(C.up, up, 1 - Math.exp(-FOLLOW.up[phase] * dt));
  const F = V3.norm(C.fwd);
  const U = V3.norm(C.up);

  const s = clamp(car.speed / 52, 0, 1.4);
  const far = race.camMode === 'ver' ? PLACE.far : [0, 0];
  const giant = giantFactor(car.it?.schaal);
  const back = (PLACE.back + PLACE.faster[0] * s + far[0]) * giant;
  const height = (PLACE.height + PLACE.faster[1] * s + far[1]) * giant;
  const at: Vec3 = [place.x, place.y, place.z];
  for (let k = 0; k < 3; k++) eye[k] = at[k] - F[k] * back + U[k] * height;

  const onRail = a.opWeg && !flat && !level;
  C.railT = clamp(C.railT + (onRail ? RAIL.on : -RAIL.off) * dt, 0, 1);
  if (C.railT > 0 && a.opWeg) {
    const { p, r, u, b } = punt(track, Math.max(0, a.s - back), q);
    const x = clamp(a.x, 1 - b / 2, b / 2 - 1);
    const w = C.railT ** 2 * (3 - 2 * C.railT);
    for (let k = 0; k < 3; k++) eye[k] += (p[k] + r[k] * x + u[k] * height - eye[k]) * w;
  }
  for (let k = 0; k < 3; k++) {
    pose.target[k] = at[k] + F[k] * 7 + U[k] * 1.3;
    pose.up[k] = U[k];
  }
  if (track.grond) eye[1] = Math.max(eye[1], track.grond(eye[0], eye[2]) + ABOVE.ground);
  if (race.shake > 0) {
    eye[0] += (Math.random() - 0.5) * 0.6 * race.shake;
    eye[1] += (Math.random() - 0.5) * 0.6 * race.shake;
  }
  overRoad(track, car);
  pose.fov = 64 + 15 * s + (a.boostT > 0 ? 8 : 0);
  return pose;
}
