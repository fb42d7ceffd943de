import * as THREE from 'three';
import { zachteGloed } from '../../core/canvas';
import type { Vec3 } from '../../core/math';
import { LakMateriaal } from '../paint/paint';
import { lampPlek } from './lamps';

/** Slowing down by more than this lights up a computer car (m/s2). */
const REMT = 3;
/** Strength at rest, by day and in the dark, and how fast it follows (1/s). */
const RUST_DAG = 0.12;
const RUST_DONKER = 0.45;
const VOLGT = 14;
/** Side of a glow (m). */
const MAAT = 0.85;
const MAAT_REMT = 1.25;
/** How far behind the lamp the glow hangs; against the paint it would flicker (m). */
const ACHTER = 0.12;

export interface RemAuto {
  group?: THREE.Object3D;
  speed: number;
  /** the glows behind the car */
  remlichten?: THREE.Sprite[];
  /** speed at the last picture (m/s) */
  _remV?: number;
}

/** What the lights need to know of the race. */
export interface RemRace {
  input: { rem: number; forward: number } | null;
  theme: { naam: string };
}

/** A pair this close together is one light in the middle (m). */
const MIDDEN = 0.15;

/** One spot behind each red lamp. Left first. */
function plekken(body: THREE.Object3D): Vec3[] {
  const lamp = lampPlek(body, -1);
  if (!lamp) return [];
  const [x, y, z] = lamp;
  if (x < MIDDEN) return [[0, y, z - ACHTER]];
  return [
    [x, y, z - ACHTER],
    [-x, y, z - ACHTER],
  ];
}

let materiaal: THREE.SpriteMaterial | undefined;

/** Hangs a red glow behind each brake lamp of a car that stands in its scene group. */
export function voegRemlichtenToe(auto: RemAuto): void {
  const body = auto.group?.children[0];
  if (!body) return;
  materiaal ??= new THREE.SpriteMaterial({
    map: zachteGloed(),
    color: '#ff2a1a',
    transparent: true,
    blending: THREE.AdditiveBlending,
    depthWrite: false,
    opacity: 0.2,
  });
  // Each car brakes for itself.
  const gloed = materiaal.clone();
  auto.remlichten = plekken(body).map((plek) => {
    const licht = new THREE.Sprite(gloed);
    licht.position.set(...plek);
    licht.scale.setScalar(MAAT);
    body.add(licht);
    return licht;
  });
}

function remt(race: RemRace, auto: RemAuto, nr: number, dt: number): boolean {
  if (nr === 0) return race.input !== null && (race.input.rem > 0 || race.input.forward < 0);
  return ((auto._remV || auto.speed) - auto.speed) / Math.max(dt, 0.001) > REMT;
}

/** Per frame and car; `nr` is its place in the race, 0 the player. dt in seconds. */
export function updateRemlichten(race: RemRace, auto: RemAuto, nr: number, dt: number): void {
  const lichten = auto.remlichten;
  if (!lichten?.length) return;
  const aan = remt(race, auto, nr, dt);
  auto._remV = auto.speed;
  const { naam } = race.theme;
  const rust = naam === 'nacht' || naam === 'avond' ? RUST_DONKER : RUST_DAG;
  const gloed = lichten[0].material;
  gloed.opacity += ((aan ? 1 : rust) - gloed.opacity) * Math.min(1, VOLGT * dt);
  // The road would cut a glow that reaches below it.
  const maat = Math.min(aan ? MAAT_REMT : MAAT, 2 * lichten[0].position.y);
  for (const licht of lichten) licht.scale.setScalar(maat);
  const body = lichten[0].parent;
  if (body instanceof THREE.Mesh && body.material instanceof LakMateriaal) {
    body.material.lak.uRem.value = gloed.opacity;
  }
}
