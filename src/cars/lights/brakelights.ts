/** Brake lights that glow when a car slows down. */
import * as THREE from 'three';
import type { Vec3 } from '../../core/base/math';
import { zachteGloed } from '../../core/shapes/canvas';
import type { RaceModel } from '../base/types';
import { PaintMaterial } from '../paint/paint';
import { lampSpot } from './lamps';

/** Brake lamps of a car at the most. */
export const LAMPS = 2;

/** Slowing down by more than this lights up a computer car (m/s2). */
const BRAKING = 3;
/** Strength at rest, by day and in the dark, and how fast it follows (1/s). */
const REST_DAY = 0.12;
const REST_DARK = 0.45;
const FOLLOWS = 14;
/** Side of a glow (m). */
const SIZE = 0.85;
const SIZE_BRAKING = 1.25;
/** How far behind the lamp the glow hangs; against the paint it would flicker (m). */
const BEHIND = 0.12;

export interface BrakingCar {
  model?: RaceModel;
  speed: number;
  /** speed at the last picture (m/s) */
  _brakeV?: number;
}

/** What the lights need to know of the race. */
export interface BrakingRace {
  input: { rem: number; forward: number } | null;
  theme: { naam: string };
}

/** A pair this close together is one light in the middle (m). */
const MIDDLE = 0.15;

/** One spot behind each red lamp. Left first. */
function places(body: THREE.Object3D): Vec3[] {
  const lamp = lampSpot(body, -1);
  if (!lamp) return [];
  const [x, y, z] = lamp;
  if (x < MIDDLE) return [[0, y, z - BEHIND]];
  return [
    [x, y, z - BEHIND],
    [-x, y, z - BEHIND],
  ];
}

let material: THREE.SpriteMaterial | undefined;

/** Hangs a red glow behind each brake lamp of a car. */
export function voegRemlichtenToe(model: RaceModel): void {
  const { body } = model;
  material ??= new THREE.SpriteMaterial({
    map: zachteGloed(),
    color: '#ff2a1a',
    transparent: true,
    blending: THREE.AdditiveBlending,
    depthWrite: false,
    opacity: 0.2,
  });
  // Each car brakes for itself.
  const glow = material.clone();
  model.remlichten = places(body).map((place) => {
    const light = new THREE.Sprite(glow);
    light.position.set(...place);
    light.scale.setScalar(SIZE);
    body.add(light);
    return light;
  });
}

function isBraking(race: BrakingRace, auto: BrakingCar, nr: number, dt: number): boolean {
  if (nr === 0) return race.input !== null && (race.input.rem > 0 || race.input.forward < 0);
  return ((auto._brakeV || auto.speed) - auto.speed) / Math.max(dt, 0.001) > BRAKING;
}

/** Per frame and car; `nr` is its place in the race, 0 the player. dt in seconds. */
export function updateRemlichten(
  race: BrakingRace,
  auto: BrakingCar,
  nr: number,
  dt: number,
): void {
  if (!auto.model?.remlichten.length) return;
  const { body, remlichten: lights } = auto.model;
  const on = isBraking(race, auto, nr, dt);
  auto._brakeV = auto.speed;
  const { naam } = race.theme;
  const rest = naam === 'nacht' || naam === 'avond' ? REST_DARK : REST_DAY;
  const glow = lights[0].material;
  glow.opacity += ((on ? 1 : rest) - glow.opacity) * Math.min(1, FOLLOWS * dt);
  // The road would cut a glow that reaches below it.
  const size = Math.min(on ? SIZE_BRAKING : SIZE, 2 * lights[0].position.y);
  for (const light of lights) light.scale.setScalar(size);
  if (body.material instanceof PaintMaterial) {
    body.material.lak.uBrake.value = glow.opacity;
  }
}
