/** One drawn frame of a race. */
import * as THREE from 'three';
import { clamp, type Vec3 } from '../core/base/math';
import { page } from '../core/base/page';
import { PartList } from '../core/base/parts';
import { kwaliteit, type QualityLevel } from '../core/base/quality';
import { SHADOW_SQUARE } from '../core/picture/casters';
import { engine } from '../core/picture/engine';
import { room } from '../core/picture/fit';
import { drawRaceDisplay } from './display/display';
import { WALL_LAT } from './model/cartypes';
import type { CameraPose, CarState, RaceState } from './model/types';
import { camVrijVanTerrein } from './view/cameraclear';
import { stoot } from './view/smoke';

/** What one drawn frame does, in order, with the frame's time (s). */
export const FRAME = new PartList<RaceState, number>();

/** One car at its place, while a frame is drawn. */
export interface PlacedCar {
  car: CarState;
  /** place in the list of cars; 0 is the player */
  nr: number;
  /** the frame's time (s) */
  dt: number;
}

/** What is done to each car after it was placed. */
export const CAR_FRAME = new PartList<RaceState, PlacedCar>();

const placed: PlacedCar = { car: {} as CarState, nr: 0, dt: 0 };

export function placeCars(race: RaceState, dt: number): void {
  placed.dt = dt;
  for (placed.nr = 0; placed.nr < race.cars.length; placed.nr++) {
    placed.car = race.cars[placed.nr];
    race.kind.place(placed.car);
    CAR_FRAME.run(race, placed);
  }
}

/** Brake discs glow after hard braking from speed. */
export function glowBrakes(race: RaceState, dt: number): void {
  const car = race.cars[0];
  if (!car.model) return;
  const force = car.speed > 15 ? ((race.input?.rem ?? 0) * car.speed) / 60 : 0;
  car.hitte = clamp((car.hitte ?? 0) + force * dt * 1.6 - dt * 0.35, 0, 1);
  car.model.schijfMat.emissiveIntensity = car.hitte ** 2 * 2.2;
}

const place = new THREE.Vector3();

/** Sparks where the player's car scrapes the guardrail or has just hit something. */
export function flySparks(race: RaceState): void {
  const car = race.cars[0];
  if (!car.group) return;
  const scrapes = race.kind.has.rail && Math.abs(car.lateral) > WALL_LAT - 0.15 && car.speed > 10;
  const count = (race.botsFlits > 0.12 ? 3 : 0) + (scrapes && Math.random() < 0.7 ? 2 : 0);
  for (let i = 0; i < count; i++) {
    place.set(Math.sign(car.lateral) * (scrapes ? 1 : 0.6), 0.2, (Math.random() - 0.3) * 2);
    stoot(car.group.localToWorld(place), 'vonk', 1);
  }
}

/** A camera of the game; null leaves the picture to the next one. */
export interface FrameCamera {
  name: string;
  /** kept out of the ground, and smoothed */
  free?: boolean;
  pose: (race: RaceState) => CameraPose | null;
}

let cameras: readonly FrameCamera[] = [];

/** Hands in the cameras in order of precedence. */
export function setCameras(list: readonly FrameCamera[]): void {
  cameras = list;
}

const eye: Vec3 = [0, 0, 0];

function follow(now: Vec3 | null | undefined, target: Vec3, part: number): Vec3 {
  if (!now) return [...target];
  for (let k = 0; k < 3; k++) now[k] += (target[k] - now[k]) * part;
  return now;
}

export function aimCamera(race: RaceState, dt: number): void {
  if (!engine) return;
  let pose: CameraPose | null = null;
  let free = false;
  for (const camera of cameras) {
    pose = camera.pose(race);
    if (!pose) continue;
    free = !!camera.free && !pose.vast;
    break;
  }
  if (!pose) return;
  const part = 1 - Math.exp(-11 * dt);
  race.camEye = pose.vast ? [...pose.eye] : follow(race.camEye, pose.eye, part);
  race.camTarget = pose.vast ? [...pose.target] : follow(race.camTarget, pose.target, part);
  for (let k = 0; k < 3; k++) eye[k] = race.camEye[k];
  if (free) camVrijVanTerrein(race, eye, pose.target, dt);

  const c = engine.camera;
  const depth = engine.renderer.capabilities.logarithmicDepthBuffer;
  const near = pose.near ?? (pose.vast ? (depth ? 0.04 : 0.1) : 0.3);
  if (c.near !== near || Math.abs(c.fov - pose.fov) > 0.02) {
    c.near = near;
    c.fov = pose.fov;
    c.updateProjectionMatrix();
  }
  c.up.set(...pose.up);
  c.position.set(...eye);
  c.lookAt(...race.camTarget);
}

/** The square that has shadows reaches to so far before its middle (m). */
const SHADOW_REACH = SHADOW_SQUARE / 2 - 2;
/** Under a low sun shadows also need room behind that middle: its light reaches so much farther (m). */
const BEHIND = 8;

const look = new THREE.Vector3();
const shadowed: Vec3 = [0, 0, 0];

/** The middle of what has shadows: as far ahead as leaves the ground from the camera on inside. */
function shadowFocus({ theme }: RaceState, car: THREE.Vector3, camera: THREE.Camera): Vec3 {
  const { position } = camera;
  const away = Math.hypot(position.x - car.x, position.z - car.z);
  camera.getWorldDirection(look).setY(0);
  look.multiplyScalar(Math.max(0, SHADOW_REACH - away)).add(car);
  for (let k = 0; k < 3; k++) shadowed[k] = look.getComponent(k) - BEHIND * theme.sunDir[k];
  return shadowed;
}

/** How long the script last took to draw the world (ms). */
export const worldDrawing = { took: 0 };

export function drawWorld(race: RaceState): void {
  const p = race.cars[0].group?.position;
  if (!engine || !p) return;
  const begin = performance.now();
  engine.followShadow(shadowFocus(race, p, engine.camera));
  engine.render();
  worldDrawing.took = performance.now() - begin;
}

/**
 * The display is drawn no more often than this (s). Where script is dear that is with every second
 * picture, elsewhere with every one, unless the screen is a very fast one.
 */
const DISPLAY_EVERY = { low: 0.02, high: 0.01 };
const LOW: ReadonlySet<QualityLevel> = new Set(['laag', 'middel']);

/** The display as it was last drawn, and for how long it has shown (s). */
const display = { race: null as RaceState | null, w: 0, h: 0, shows: 0 };

function displayIsDue(race: RaceState, { width, height }: HTMLCanvasElement, dt: number): boolean {
  const { race: drawn, w, h, shows } = display;
  const same = race === drawn && width === w && height === h;
  display.shows = shows + dt;
  const every = LOW.has(kwaliteit()) ? DISPLAY_EVERY.low : DISPLAY_EVERY.high;
  if (same && display.shows < every) return false;
  Object.assign(display, { race, w: width, h: height, shows: 0 });
  return true;
}

export function drawDisplay(race: RaceState, dt: number): void {
  if (!page || !displayIsDue(race, page.hud, dt)) return;
  const { hud, hctx } = page;
  const scale = hud.width / Math.max(1, room.w);
  hctx.setTransform(scale, 0, 0, scale, 0, 0);
  drawRaceDisplay(race, hctx, room.w, room.h, dt);
}

/** Draws one frame; dt is the frame's time (s). */
export function drawFrame(race: RaceState, dt: number): void {
  race._dt = dt;
  FRAME.run(race, dt);
}
