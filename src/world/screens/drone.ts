/**
 * Live television: a drone flies beside the player's car, and what it films is on the big screens of the
 * level, under a "LIVE" badge and a bar with the name of the place.
 */
import * as THREE from 'three';
import { __t } from '../../core/base/text';
import type { Engine } from '../../core/picture/engine';
import { canvasTex } from '../../core/shapes/canvas';
import { HEAVY } from '../../core/shapes/lettering';
import type { RaceState } from '../../race/model/types';
import type { CircuitDef, TrackPath } from '../../track/model/types';
import { type Drone, gk182Drone } from './dronemodel';
import { LiveFeed, markLive } from './live';

/** Sizes of the planes that show its picture, before any scaling (m). */
const PLANES = [
  [36, 14],
  [40, 16],
] as const;
const PICTURE = [384, 154] as const;
const FOV = 30;
/** Time between two pictures: four frames of 60 a second (s). */
const EVERY = 4 / 60;

/** It flies ahead of the car by this and up to so much more, aside likewise, and so high over it (m). */
const AHEAD = [6, 8] as const;
const ASIDE = [13, 4] as const;
const ABOVE = 6.5;
/**
 * Where something stands in its way it comes closer, to this at most, and rises by so much a metre. It
 * stays under the boards of the gates.
 */
const CLOSEST = 9;
const RISE = 0.25;
/** When the car is suddenly so far away, put back on the road, it is there at once (m). */
const LOST = 60;
/** It swings to and fro (rad per s), and keeps this share of its way in a frame of 1/60 s. */
const SWING = 0.21;
const LAG = 0.93;

const W = 512;
const H = 205;

/** What a broadcast writes over its picture. */
function paintOverlay(
  c: CanvasRenderingContext2D,
  { naam }: Pick<CircuitDef, 'naam'>,
  colour: string,
) {
  c.clearRect(0, 0, W, H);
  markLive(c);
  const fade = c.createLinearGradient(0, H - 40, 0, H);
  fade.addColorStop(0, 'rgba(5,8,16,0)');
  fade.addColorStop(0.35, 'rgba(5,8,16,0.8)');
  fade.addColorStop(1, 'rgba(5,8,16,0.9)');
  c.fillStyle = fade;
  c.fillRect(0, H - 40, W, 40);
  c.fillStyle = colour;
  c.fillRect(0, H - 5, W, 5);
  const write = (text: string, x: number, y: number, ink: string, font: string) => {
    c.fillStyle = ink;
    c.font = `${font} ${HEAVY}`;
    c.fillText(text, x, y);
  };
  c.textBaseline = 'middle';
  c.textAlign = 'left';
  write('GRIMMOX KORVEL TV', 14, H - 20, '#ff6600', 'italic 400 19px');
  c.textAlign = 'right';
  write(__t(naam).toUpperCase(), W - 14, H - 20, '#ffffff', '400 17px');
}

/** How far from the middle of the road the way is clear, per sample, to the driver's left and right (m). */
export type ClearWay = Readonly<Record<1 | -1, Float32Array>>;

interface LiveTv {
  feed: LiveFeed;
  over: THREE.CanvasTexture;
  /** the drone of the last world that had one, and where it may fly */
  drone: Drone | null;
  path: TrackPath | null;
  clear: ClearWay | null;
  /** where it is in its swing (rad), and whether it has set off */
  hoek: number;
  flies: boolean;
}

let GK182: LiveTv | null = null;

const ahead = new THREE.Vector3();
const goal = new THREE.Vector3();
const look = new THREE.Vector3();

/** Looks from the drone at the car. */
function aim(camera: THREE.PerspectiveCamera, race: RaceState): boolean {
  const tv = GK182;
  const car = race.cars[0].group;
  if (!tv?.drone || !car) return false;
  camera.position.copy(tv.drone.group.position);
  camera.position.y -= 0.5;
  camera.lookAt(look);
  camera.updateMatrixWorld();
  return true;
}

function makeTv(): LiveTv {
  const over = canvasTex(W, H, () => {});
  const feed = new LiveFeed(PICTURE, FOV, EVERY, aim, over);
  return { feed, over, drone: null, path: null, clear: null, hoek: 0, flies: false };
}

const isScreen = (o: THREE.Object3D): o is THREE.Mesh<THREE.PlaneGeometry> => {
  if (!(o instanceof THREE.Mesh) || !(o.geometry instanceof THREE.PlaneGeometry)) return false;
  const { width, height } = o.geometry.parameters;
  return PLANES.some(([w, h]) => w === width && h === height);
};

/**
 * Starts the live television of a world: every plane of one of the two sizes in the group shows it.
 * Without such a plane nothing starts.
 */
export function gk182Start(
  engine: Engine,
  group: THREE.Object3D,
  def: Pick<CircuitDef, 'naam'>,
  colour = '#ff6600',
  path: TrackPath | null = null,
  clear: ClearWay | null = null,
): void {
  const screens: THREE.Mesh<THREE.PlaneGeometry>[] = [];
  group.traverse((o) => {
    if (isScreen(o)) screens.push(o);
  });
  if (screens.length === 0) return;
  const tv = (GK182 ??= makeTv());
  const c = (tv.over.image as HTMLCanvasElement).getContext('2d');
  if (c) paintOverlay(c, def, colour);
  tv.over.needsUpdate = true;
  tv.feed.begin();
  for (const screen of screens) tv.feed.join(screen);
  const drone = gk182Drone(engine);
  drone.group.visible = false;
  // Nobody measures the world by it.
  drone.group.userData.joined = true;
  group.add(drone.group);
  Object.assign(tv, { drone, path, clear, hoek: 2 * Math.PI * Math.random(), flies: false });
}

/** How far the way is clear beside the road, near where the drone wants to be. */
function clearAside({ path, clear }: LiveTv, distance: number, side: 1 | -1): number {
  if (!path || !clear) return Infinity;
  const n = path.samples.length;
  const i = Math.floor((distance / path.totalLength) * n);
  let least = Infinity;
  for (let k = 1; k < 8; k++) least = Math.min(least, clear[side][(((i + k) % n) + n) % n]);
  return least;
}

/** Flies the drone in a frame of the race; dt is the frame's time (s), t the page's. */
export function gk182Frame({ cars: [car] }: RaceState, dt: number, t: number): void {
  const tv = GK182;
  if (!tv?.drone?.group.parent || !car.group) return;
  const { group, shine } = tv.drone;
  const { position, quaternion } = car.group;
  ahead.set(0, 0, 1).applyQuaternion(quaternion).setY(0);
  if (ahead.lengthSq() < 1e-4) ahead.set(0, 0, 1);
  ahead.normalize();
  tv.hoek += SWING * dt;
  const a = Math.sin(1.2 * Math.sin(tv.hoek));
  // To the driver's left of the car when it is positive, as the road's own lateral places.
  const side = a >= 0 ? 1 : -1;
  const wanted = ASIDE[0] + ASIDE[1] * Math.abs(a);
  const aside = Math.max(
    CLOSEST,
    Math.min(wanted, clearAside(tv, car.distance, side) - side * car.lateral),
  );
  const forth = AHEAD[0] + AHEAD[1] * Math.abs(Math.sin(0.7 * tv.hoek));
  goal.copy(position).addScaledVector(ahead, forth);
  goal.x += ahead.z * side * aside;
  goal.z -= ahead.x * side * aside;
  goal.y += ABOVE + 0.8 * Math.sin(0.6 * t) + RISE * (wanted - aside);
  if (tv.flies && group.position.distanceTo(goal) < LOST)
    group.position.lerp(goal, 1 - LAG ** (60 * dt));
  else group.position.copy(goal);
  tv.flies = true;
  group.visible = true;
  look.copy(position).addScaledVector(ahead, 2);
  look.y += 0.8;
  group.rotation.set(
    0,
    Math.atan2(look.x - group.position.x, look.z - group.position.z),
    0.05 * Math.sin(1.3 * t),
  );
  shine((2 * t) % 1 < 0.6);
}

/** The drone of the race's world, and its picture; null without one. */
export const liveDrone = (): { feed: LiveFeed; group: THREE.Object3D } | null =>
  GK182?.drone?.group.parent ? { feed: GK182.feed, group: GK182.drone.group } : null;
