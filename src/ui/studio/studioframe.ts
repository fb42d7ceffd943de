/** One frame of the show room: lights, flames, the turntable and the camera follow what is shown. */
import * as THREE from 'three';
import { stepHighlight } from './highlight';
import { NAME, type Studio, VIEW_ANGLE } from './studio';
import type { ShownCar } from './studiocar';
import { burn } from './studioflames';
import { garageStudio, type StudioFocus } from './studioview';

/** The part of the canvas that no menu covers, as shares of its height. */
export interface FreeRoom {
  /** height over the canvas' height, and width over height */
  h: number;
  aspect: number;
}

/** What eases from frame to frame. */
const now = {
  /** angle of the table; null before the first frame */
  angle: null as number | null,
  /** a close-up turned the table */
  turned: false,
  night: 0,
  flame: 0,
  close: 0,
  sway: 0,
};
const eye = new THREE.Vector3(4, 2, 9);
const lookAt = new THREE.Vector3(0, 0.6, 0);
const eyeGoal = new THREE.Vector3();
const lookGoal = new THREE.Vector3();

/** A car that no one has measured yet (m). */
const UNKNOWN = { R: 2.75, H: 1.3 };
/** The angle (rad) at which each close-up shows the car, from the bearing of its camera. */
const CLOSE_UPS: Readonly<
  Record<
    Exclude<StudioFocus, 'overzicht'>,
    { hoek: number; bearing: number; near: number; above: number }
  >
> = {
  voor: { hoek: 0.78, bearing: VIEW_ANGLE, near: 0.86, above: 0.9 },
  achter: { hoek: Math.PI + 0.55, bearing: VIEW_ANGLE, near: 0.93, above: 0.8 },
  zij: { hoek: -Math.PI / 2, bearing: 0, near: 0.96, above: 0.35 },
  boven: { hoek: 0.75, bearing: VIEW_ANGLE, near: 0.7, above: 4 },
  wiel: { hoek: -Math.PI / 2 + 0.42, bearing: 0, near: 1, above: 0.3 },
};

const ease = (from: number, to: number, rate: number, dt: number): number =>
  from + (to - from) * (1 - Math.exp(-rate * dt));

/** The shorter way round. */
const wrapped = (a: number): number => Math.atan2(Math.sin(a), Math.cos(a));

/** Distances from which something of this size fills the free room. */
function distances(cam: THREE.PerspectiveCamera, room: FreeRoom) {
  const v = Math.atan(Math.tan((cam.fov * Math.PI) / 360) * room.h);
  const b = Math.atan(Math.tan(v) * room.aspect);
  return {
    car: ({ R, H }: { R: number; H: number }): number =>
      1.06 * Math.max(R / Math.sin(b), (0.5 * H + 0.42 * R) / Math.sin(v)),
    ball: (R: number): number => R / Math.sin(Math.min(v, b)),
  };
}

function turnTable({ draai, spiegel }: Studio, free: number, dt: number): void {
  const { focus, focusDraai } = garageStudio;
  now.sway += dt;
  if (focus === 'overzicht') {
    // Back from a close-up it takes the shorter way.
    if (now.turned) now.angle = free + wrapped((now.angle ?? free) - free);
    now.turned = false;
    now.angle = now.angle === null ? free : ease(now.angle, free, 6, dt);
  } else {
    const sway = Math.sin(0.35 * now.sway) * (focus === 'wiel' ? 0.22 : 0.3);
    const goal = CLOSE_UPS[focus].hoek + focusDraai + sway;
    const from = now.angle ?? goal;
    now.turned = true;
    now.angle = from + wrapped(goal - from) * (1 - Math.exp(-3.2 * dt));
  }
  draai.rotation.y = now.angle;
  spiegel.rotation.y = now.angle;
}

function aim(
  cam: THREE.PerspectiveCamera,
  studio: Studio,
  car: ShownCar | null,
  room: FreeRoom,
  t: number,
  dt: number,
): void {
  const { focus } = garageStudio;
  const { R, H } = car ?? UNKNOWN;
  const far = distances(cam, room);
  const d = far.car({ R, H });
  const middle = Math.max(0.5, 0.45 * H);
  if (focus === 'overzicht') {
    const height = middle + (1.4 * d) / 9 + 0.05 * Math.sin(0.4 * t);
    eyeGoal.set(Math.sin(VIEW_ANGLE) * d, height, Math.cos(VIEW_ANGLE) * d);
    lookGoal.set(0, middle, 0);
  } else if (focus === 'wiel' && car) {
    // Straight in front of the hub, wherever the table has brought it.
    const { hub, R: wheelR } = car.wheel;
    lookGoal.copy(hub).add(car.group.position).applyEuler(studio.draai.rotation);
    const away = far.ball(1.3 * wheelR);
    eyeGoal.set(lookGoal.x, lookGoal.y + 0.14 * away, lookGoal.z + away);
  } else {
    const { bearing, near, above } = CLOSE_UPS[focus];
    // The glow lies on the ground: one sees it from higher up.
    const height = middle + above + (garageStudio.nacht ? 0.16 * d : 0);
    eyeGoal.set(Math.sin(bearing) * near * d, height, Math.cos(bearing) * near * d);
    lookGoal.set(0, focus === 'boven' ? 0.3 * H : middle, 0);
  }
  const k = 1 - Math.exp(-3.4 * dt);
  eye.lerp(eyeGoal, k);
  lookAt.lerp(lookGoal, k);
  cam.position.copy(eye);
  cam.lookAt(lookAt);
  const { fog } = studio;
  fog.near = Math.max(12, d + 2);
  fog.far = Math.max(26, d + 18);
}

/** The name hangs lower where the top of the free room would cut it. */
function hangName({ name }: Studio, cam: THREE.PerspectiveCamera, room: FreeRoom): void {
  const half = Math.atan(Math.tan((cam.fov * Math.PI) / 360) * room.h);
  const away = Math.hypot(eye.x, eye.z);
  const tilt = Math.atan2(lookAt.y - eye.y, away);
  const top = eye.y + (away + NAME.away) * Math.tan(tilt + half);
  name.position.y = Math.min(NAME.y, top - 0.55);
}

function light(studio: Studio, car: ShownCar | null, t: number, dt: number): void {
  const s = garageStudio;
  now.night = ease(now.night, s.nacht ? 1 : 0, 4, dt);
  now.flame = ease(now.flame, s.vlam ? 1 : 0, 6, dt);
  now.close = ease(now.close, s.focus === 'overzicht' ? 0 : 1, 5, dt);
  s.puls = Math.max(0, s.puls - 1.4 * dt);
  const { night: n, close: c } = now;
  const p = s.puls;
  const { warm, oranje, rood, hemel, onder, boven, dichtbij } = studio.lampen;
  // Without the lamps above the car the others shine brighter.
  const alone = boven ? 1 : 1.7;
  warm.intensity = 24 * alone * (1 - 0.9 * n) + 30 * p;
  oranje.intensity = 26 * (1 - 0.7 * n) * (1 - 0.75 * c);
  rood.intensity = 22 * (1 - 0.7 * n) * (1 - 0.6 * c);
  hemel.intensity = 0.85 * alone * (1 - 0.8 * n);
  if (onder) onder.intensity = 34 * (1 - 0.9 * n);
  if (boven) boven.intensity = 30 * (1 - 0.85 * n);
  if (dichtbij) {
    dichtbij.intensity = 7 * c * (1 - n);
    dichtbij.position.copy(eye);
  }
  studio.ring.color
    .setRGB(1.6 + 3 * p, 1.6 * (0.42 + p), 0.096 + 2 * p)
    .multiplyScalar(1 - 0.8 * n);
  studio.wand.color.setScalar(1 - 0.75 * n);
  if (!car) return;
  const breath = 0.93 + 0.07 * Math.sin(3 * t);
  car.glow.opacity = car.glowByDay * (1 - n) + n * breath;
  car.neon.opacity = Math.max(n, car.glowByDay);
  car.neon.visible = car.neon.opacity > 0.01;
  car.group.scale.setScalar(1 + 0.025 * (p > 0 ? Math.sin(Math.min(1, 1 - p) * Math.PI) : 0));
}

/** Draws nothing itself. `free` is the angle to which the player turned the whole car (rad). */
export function frameStudio(
  studio: Studio,
  car: ShownCar | null,
  cam: THREE.PerspectiveCamera,
  room: FreeRoom,
  free: number,
  t: number,
  dt: number,
): void {
  stepHighlight(Math.min(0.1, dt));
  light(studio, car, t, dt);
  burn(studio.flames, now.flame, t);
  turnTable(studio, free, dt);
  aim(cam, studio, car, room, t, dt);
  hangName(studio, cam, room);
}
