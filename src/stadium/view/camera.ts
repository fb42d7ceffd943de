/** The race's camera in the stadium: through loops and rolls it rides along on their road. */
import { clamp, V3, type Vec3 } from '../../core/base/math';
import type { CameraPose, CarState, RaceState } from '../../race/model/types';
import { cameraRig } from '../../race/view/camera';
import { staysLevel } from '../../stunt/view/camera';
import { sampleAt } from '../../track/model/path';
import type { LoopRide, RollRide } from '../race/model';
import { gk175Tab, newLoopFrame } from '../shapes/loop';
import { newRollFrame } from '../shapes/roll';
import { loopAt, rollAt, shownAt } from './place';

/** Metres behind the car and before it, on the loop's own road. */
const BEHIND = 8.5;
const AHEAD = 7;
/** From one way of looking to another (s). */
const GLIDE = 0.5;

const here = newLoopFrame();
const behind = newLoopFrame();
const ahead = newLoopFrame();
const roll = newRollFrame();

/** A point so far along a direction and so far along another. */
const off = (p: Vec3, t: Vec3, along: number, n: Vec3, high: number): Vec3 => [
  p[0] + along * t[0] + high * n[0],
  p[1] + along * t[1] + high * n[1],
  p[2] + along * t[2] + high * n[2],
];

const blend = (a: Vec3, b: Vec3, w: number): Vec3 => [
  a[0] + (b[0] - a[0]) * w,
  a[1] + (b[1] - a[1]) * w,
  a[2] + (b[2] - a[2]) * w,
];

/** Before the loop and behind it the road goes on straight. */
function onLoop(
  race: RaceState,
  car: CarState,
  ride: LoopRide,
  at: number,
  out: typeof here,
): number {
  const inside = clamp(at, 0, gk175Tab(ride.lp).S);
  loopAt(race, car, ride, inside, out);
  return at - inside;
}

function loopCamera(race: RaceState, car: CarState, ride: LoopRide, fov: number): CameraPose {
  const at = shownAt(race, ride);
  onLoop(race, car, ride, at, here);
  const over = onLoop(race, car, ride, at - BEHIND, behind);
  const beyond = onLoop(race, car, ride, at + AHEAD, ahead);
  return {
    eye: off(behind.p, behind.t, over, behind.n, 3.4),
    target: off(ahead.p, ahead.t, beyond, ahead.n, 0.4),
    up: V3.norm(blend(here.n, behind.n, 0.4)),
    fov,
    vast: true,
  };
}

const UP: Vec3 = [0, 1, 0];

/** It turns with the road, unless the player wants it upright. */
function rollCamera(race: RaceState, ride: RollRide, fov: number): CameraPose {
  const { p, t, n } = rollAt(race, ride, shownAt(race, ride), roll);
  const pose = { fov, vast: true };
  if (staysLevel()) {
    const { r, s } = ride;
    const { x, y, z } = sampleAt(race.path, r.d + Math.min(s, r.len));
    return {
      ...pose,
      eye: [x - 16 * t[0], y + r.R / 2 + 7, z - 16 * t[2]],
      target: [p[0] + 4 * t[0], p[1], p[2] + 4 * t[2]],
      up: [...UP],
    };
  }
  const up = V3.norm(blend(n, UP, 0.25));
  return { ...pose, eye: off(p, t, -9, up, 3.4), target: off(p, t, 6, up, 1.2), up };
}

type View = 'road' | 'loop' | 'roll';

/** What was shown last, and what a glide comes from. */
interface Memory {
  view: View;
  last: CameraPose | null;
  from: CameraPose | null;
  t: number;
  /** race time of the last picture (s) */
  at: number;
}
/** After so long with another camera nothing glides (s). */
const AWAY = 0.3;
const memories = new WeakMap<RaceState, Memory>();

/** Into a loop or a roll, and out of it, the camera glides. */
export function stadiumCamera(race: RaceState, car: CarState): CameraPose {
  let m = memories.get(race);
  if (!m) memories.set(race, (m = { view: 'road', last: null, from: null, t: GLIDE, at: 0 }));
  const view: View = car.loop ? 'loop' : car.rol ? 'roll' : 'road';
  // It goes on everywhere: its field of view widens with speed, and afterwards it looks ahead at once.
  let pose = cameraRig(race, car);
  if (car.loop) pose = loopCamera(race, car, car.loop, pose.fov);
  else if (car.rol) pose = rollCamera(race, car.rol, pose.fov);
  if (race.raceTime - m.at > AWAY) m.last = m.from = null;
  m.at = race.raceTime;
  if (view !== m.view && m.last) {
    m.from = m.last;
    m.t = 0;
  }
  m.view = view;
  m.t += race._dt ?? 1 / 60;
  if (m.from && m.t < GLIDE && race.camEye) {
    const w = (m.t / GLIDE) ** 2 * (3 - (2 * m.t) / GLIDE);
    pose = {
      ...pose,
      eye: blend(m.from.eye, pose.eye, w),
      target: blend(m.from.target, pose.target, w),
      up: V3.norm(blend(m.from.up, pose.up, w)),
      fov: m.from.fov + (pose.fov - m.from.fov) * w,
      vast: true,
    };
  }
  m.last = pose;
  return pose;
}
