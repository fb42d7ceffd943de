/** What films of the game show, from the page's own side: races seen from outside, and cars on the turntable. */
import * as THREE from 'three';
import { stuntPlayer } from '../../dev/players/stuntdriver';
import { fetchCarModels } from '../../src/cars/loaded/library';
import { keuze } from '../../src/core/base/settings';
import { engine } from '../../src/core/picture/engine';
import { makeRenderer } from '../../src/core/picture/renderer';
import { drawFrame, FRAME } from '../../src/race/frame';
import { state } from '../../src/race/model/state';
import type { TrackSpot } from '../../src/race/model/types';
import { STAP, update } from '../../src/race/step';
import { nieuweAuto } from '../../src/stunt/car';
import { firstPose } from '../../src/stunt/race/pose';
import { sampleAt } from '../../src/track/model/path';
import { bouwStudio, type Studio } from '../../src/ui/studio/studio';
import { placeStudioCar } from '../../src/ui/studio/studiocar';

type Move = readonly [left: number, up: number, ahead: number];

/** A race. The camera goes from one place to another, as the car sees it or the place where it stands. */
export interface RaceShot {
  id: string;
  seconds: number;
  /** where the player is at the beginning (m) */
  at: number;
  from: Move;
  to: Move;
  /** the camera stays here (m along the track), and doesn't go with the car */
  stands?: number;
  fov: number;
}

/** A car on the turntable; the camera goes from one side to another (rad). */
export interface StudioShot {
  type: string;
  colour: string;
  seconds: number;
  turn: readonly [number, number];
  away: number;
  high: number;
  /** the light comes up */
  dawns?: boolean;
}

export type Shot = RaceShot | StudioShot;

const SPEED = 44;
/** How far the others are from the player (m). */
const OTHERS = [0, 12, 22, 33, -12, -23];
/** What goes on while a race is filmed; the rest is for the player. */
const PARTS = new Set(['cars', 'brake glow', 'sparks', 'skid marks', 'smoke']);

function placeCars({ at }: RaceShot): void {
  if (!state) return;
  const { path, cars } = state;
  const track = path.s3;
  cars.forEach((car, k) => {
    const distance = at + OTHERS[k];
    Object.assign(car, { distance, finished: false, driftHoek: 0, steer: 0, speed: SPEED });
    if (track) {
      car.s3a = nieuweAuto(track, distance, car._lijnBasis);
      Object.assign(car.s3a, { v: SPEED, cpS: distance, cpV: SPEED });
      car._cpI = track.extra.cp.filter((s) => s <= distance).length;
      firstPose(car);
    } else
      Object.assign(car, {
        heading: sampleAt(path, distance).heading,
        lateral: k % 2 ? 2.2 : -2.2,
      });
  });
  if (track) state.readInput = stuntPlayer();
  else state.selfDriving = true;
}

export function stageRace(shot: RaceShot): void {
  if (!state) return;
  Object.assign(state, { introT: 0, countdown: 0, raceTime: 31, melding: null, raceDone: false });
  FRAME.set(FRAME.parts.filter(({ name }) => PARTS.has(name)));
  placeCars(shot);
  for (let t = 0; t < 0.5; t += STAP) update(STAP);
  due = 0;
  way.set(0, 0, 0);
}

let due = 0;
const way = new THREE.Vector3();
const nose = new THREE.Vector3();
const middle = new THREE.Vector3();

/** The place by which the camera is held, and the direction that counts as ahead there. */
function hold({ stands }: RaceShot): void {
  const group = state?.cars[0].group;
  if (!state || !group) return;
  if (stands === undefined) {
    nose.set(0, 0, 1).applyQuaternion(group.quaternion).setY(0).normalize();
    if (way.lengthSq() === 0) way.copy(nose);
    way.lerp(nose, 0.08).normalize();
    middle.copy(group.position);
    return;
  }
  const spot: TrackSpot = { p: [0, 0, 0], vooruit: [1, 0, 0], op: [0, 1, 0] };
  state.kind.spot(state.path, stands, 0, 0, spot);
  middle.set(...spot.p);
  way.set(spot.vooruit[0], 0, spot.vooruit[2]).normalize();
}

function drawRace(shot: RaceShot, share: number, dt: number): HTMLCanvasElement {
  if (!state || !engine) throw new Error('no race');
  for (due += dt; due >= STAP; due -= STAP) update(STAP);
  drawFrame(state, dt);
  hold(shot);
  const eased = share * share * (3 - 2 * share);
  const [left, up, ahead] = shot.from.map((v, k) => v + eased * (shot.to[k] - v));
  const { camera } = engine;
  const { position: p } = state.cars[0].group ?? new THREE.Group();
  camera.position.set(
    middle.x + way.z * left + way.x * ahead,
    middle.y + up,
    middle.z - way.x * left + way.z * ahead,
  );
  camera.up.set(0, 1, 0);
  camera.near = 0.3;
  camera.fov = shot.fov;
  camera.lookAt(p.x, p.y + 1, p.z);
  camera.updateProjectionMatrix();
  engine.followShadow([p.x, p.y, p.z]);
  engine.render();
  return engine.renderer.domElement;
}

interface Room {
  renderer: THREE.WebGLRenderer;
  scene: THREE.Scene;
  camera: THREE.PerspectiveCamera;
  studio: Studio;
}

let room: Room | null = null;

export async function stageStudio({ type, colour }: StudioShot): Promise<void> {
  keuze.kwaliteit = 'hoog';
  await fetchCarModels([type]);
  if (!room) {
    const renderer = makeRenderer({ canvas: document.createElement('canvas'), antialias: true });
    renderer.shadowMap.enabled = true;
    const scene = new THREE.Scene();
    const camera = new THREE.PerspectiveCamera(32, 16 / 9, 0.1, 60);
    room = { renderer, scene, camera, studio: bouwStudio(renderer, scene) };
  }
  placeStudioCar(room.studio, type, colour, {});
}

function drawStudio(shot: StudioShot, share: number, wide: number): HTMLCanvasElement {
  if (!room) throw new Error('no showroom');
  const { renderer, scene, camera, studio } = room;
  renderer.setSize(2 * wide, (18 / 16) * wide, false);
  const a = shot.turn[0] + share * (shot.turn[1] - shot.turn[0]);
  camera.position.set(shot.away * Math.sin(a), shot.high, shot.away * Math.cos(a));
  camera.lookAt(0, 0.65, 0);
  const light = shot.dawns ? Math.min(1, 0.05 + 1.8 * share) : 1;
  studio.lampen.warm.intensity = 30 * light;
  studio.lampen.hemel.intensity = 0.85 * light;
  renderer.render(scene, camera);
  return renderer.domElement;
}

const sheet = document.createElement('canvas');

/** The picture dt seconds after the last one, `share` of the way through a shot. */
export function picture(
  shot: Shot,
  share: number,
  dt: number,
  [wide, high]: readonly [number, number],
): string {
  const seen = 'type' in shot ? drawStudio(shot, share, wide) : drawRace(shot, share, dt);
  if (sheet.width !== wide) Object.assign(sheet, { width: wide, height: high });
  const ctx = sheet.getContext('2d');
  if (ctx) ctx.imageSmoothingQuality = 'high';
  ctx?.drawImage(seen, 0, 0, wide, high);
  return sheet.toDataURL('image/jpeg', 0.93);
}
