/** Exhaust flames: a core and a mantle for a boosting car, and for whatever else burns behind. */
import * as THREE from 'three';
import { FLAME_COLOUR, playerFlame } from '../../race/model/flame';
import type { CarState, RaceState } from '../../race/model/types';
import { pictureNr } from './atlas';
import { addSprite } from './sprites';
import type { ItemStage } from './stage';

const GLOW = pictureNr('gloed');
const local = new THREE.Matrix4();
const out = new THREE.Matrix4();
const point = new THREE.Vector3();

/** One flame at a place in a frame, pointing along its -z: radius and length in metres. */
export function drawFlame(
  { copies }: ItemStage,
  frame: THREE.Matrix4,
  x: number,
  y: number,
  z: number,
  radius: number,
  length: number,
  colour: THREE.Color,
): void {
  local.makeScale(radius, radius, length).setPosition(x, y, z);
  copies.vlam.add(out.multiplyMatrices(frame, local), colour, 1, 0);
  local.makeScale(radius * 0.46, radius * 0.46, length * 0.55).setPosition(x, y, z);
  copies.vlam.add(out.multiplyMatrices(frame, local), colour, 1, 1);
}

/** How strongly each car's flames burn, 0..1. */
const strengths = new WeakMap<CarState, number>();

const rivalFlame = new THREE.Color(FLAME_COLOUR);
const pale = new THREE.Color(0xcfe2ff);
const ball = new THREE.Color();

/** The flames of one car, and the balls of light behind them. */
export function gkBoostVlammen(
  race: RaceState,
  stage: ItemStage,
  car: CarState,
  on: boolean,
  dt: number,
): void {
  let s = strengths.get(car) ?? 0;
  if (!on && s < 0.01) return;
  s += ((on ? 1 : 0) - s) * Math.min(1, dt * (on ? 10 : 5));
  strengths.set(car, s);
  if (!car.group || s < 0.01) return;
  const frame = car.group.matrixWorld;
  const colour = car.isPlayer ? playerFlame : rivalFlame;
  const t = race.raceTime;
  const length = car.model?.lengte ?? race.phys.lengte;
  const width = car.model?.breedte ?? race.phys.breedte;
  const z = 0.05 - length / 2;
  for (const side of [-1, 1]) {
    const f = 3.7 * side + car.number;
    const x = 0.2 * side * width;
    const flicker = 0.85 + 0.15 * Math.sin(37 * t + f) + 0.1 * Math.sin(23 * t + 2 * f);
    const L = (1.1 + 0.9 * Math.min(1.3, car.speed / 60)) * flicker * s;
    drawFlame(stage, frame, x, 0.42, z, 0.26 * s, 1.8 * L, colour);
    const glow = (back: number, up: number, size: number, c: THREE.Color, o: number): void => {
      point.set(x, 0.42 + up, z - back).applyMatrix4(frame);
      addSprite(stage.sprites, GLOW, point.x, point.y, point.z, size, size, 0, c, o, 1);
    };
    glow(0, 0, 0.8 + 0.3 * flicker, pale, 0.5 * s);
    for (let j = 0; j < 5; j++) {
      const wobble = 0.9 + 0.25 * Math.sin(41 * t + 1.7 * j + f);
      // From white-hot to the flame's own colour, and darker behind.
      ball
        .copy(pale)
        .lerp(colour, Math.min(1, 0.35 + 0.4 * j))
        .multiplyScalar(1 - 0.13 * j);
      glow(
        (0.25 + 0.42 * j) * L,
        0.04 * j,
        (0.75 - 0.09 * j) * wobble * (0.6 + 0.4 * s),
        ball,
        (0.6 - 0.1 * j) * s,
      );
    }
  }
}
