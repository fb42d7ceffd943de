/** The line on the road that tells where to brake. */
import * as THREE from 'three';
import { clamp } from '../../core/base/math';
import { keuze } from '../../core/base/settings';
import { kromming } from '../../track/model/along';
import { sampleAt } from '../../track/model/path';
import type { TrackPath } from '../../track/model/types';
import { ARCADE, gk219Stand } from '../model/handling';
import type { CarPhysics, RaceState } from '../model/types';

/** Points shown ahead of the car, and their spacing (m). */
const REMLIJN_N = 80;
const REMLIJN_STAP = 3;
/** The ribbon begins this far ahead of the car, and has this half width and height (m). */
const AHEAD = 6;
const HALF = 0.48;
const HEIGHT = 0.05;
/** The line keeps a little of the car's grip and braking in hand. */
const IN_HAND = { grip: 0.97, brake: 0.72 };
const STRAIGHT_RADIUS = 999;

/** Colours and opacity: fine, nearly too fast, brake now. */
const FINE = [0.2, 0.95, 0.45, 0.5] as const;
const NEARLY = [1, 0.78, 0.1, 0.7] as const;
const BRAKE_NOW = [1, 0.16, 0.12, 0.9] as const;

export interface BrakeLine {
  /** spacing of the prepared points (m) */
  stap: number;
  /** highest speed at each point from which every later bend can still be made (m/s) */
  limiet: Float32Array;
  /** both edges of the ribbon at each point */
  rand: Float32Array;
}

/** The line around the whole lap, worked out once. */
export function computeBrakeLine(path: TrackPath, phys: CarPhysics): BrakeLine {
  const L = path.totalLength;
  const n = Math.max(8, Math.floor(L / REMLIJN_STAP));
  const stap = L / n;
  const rough = Array.from({ length: n }, (_, i) => {
    const d = i * stap;
    const out = sampleAt(path, d + 26).turn * 16 - sampleAt(path, d + 6).turn * 30;
    return clamp(out, -3.6, 3.6);
  });
  const grip = phys.grip * ARCADE.grip * IN_HAND.grip;
  const brake = phys.brake * ARCADE.rem * IN_HAND.brake;
  const limiet = new Float32Array(n);
  const rand = new Float32Array(n * 6);
  for (let i = 0; i < n; i++) {
    const beside = (rough[(i + n - 1) % n] + 2 * rough[i] + rough[(i + 1) % n]) / 4;
    const k = kromming(path, i * stap);
    const bend = Math.abs(k / Math.max(0.35, 1 + k * beside));
    limiet[i] = bend < 0.0001 ? STRAIGHT_RADIUS : Math.sqrt(grip / bend);
    const s = sampleAt(path, i * stap);
    for (const [nr, side] of [beside - HALF, beside + HALF].entries()) {
      rand[i * 6 + nr * 3] = s.x + s.right[0] * side;
      rand[i * 6 + nr * 3 + 1] = s.y + HEIGHT;
      rand[i * 6 + nr * 3 + 2] = s.z + s.right[2] * side;
    }
  }
  // Twice around, so that a bend just after the line slows the end of the lap before it.
  for (let i = 2 * n - 1; i >= 0; i--) {
    const next = limiet[(i + 1) % n];
    const here = i % n;
    limiet[here] = Math.min(limiet[here], Math.sqrt(next * next + 2 * brake * stap));
  }
  return { stap, limiet, rand };
}

/** What the line shows where a point allows a speed and the car drives another; null is nothing. */
export function lineColour(
  limiet: number,
  speed: number,
  top: number,
): readonly [number, number, number, number] | null {
  if (limiet > 1.05 * top) return null;
  if (speed > limiet + 1.5) return BRAKE_NOW;
  return speed > limiet - 4 ? NEARLY : FINE;
}

const remlijnAan = (): boolean => keuze.remlijn !== 'uit';

function fillRibbon(
  line: BrakeLine,
  race: RaceState,
  top: number,
  pos: Float32Array,
  colour: Float32Array,
) {
  const { distance, speed } = race.cars[0];
  const L = race.path.totalLength;
  const n = line.limiet.length;
  const first = Math.ceil(((((distance + AHEAD) % L) + L) % L) / line.stap);
  for (let i = 0; i < REMLIJN_N; i++) {
    const point = (first + i) % n;
    for (let k = 0; k < 6; k++) pos[i * 6 + k] = line.rand[point * 6 + k];
    const c = lineColour(line.limiet[point], speed, top);
    const soft = Math.min(1, i / 4, (REMLIJN_N - i) / 10);
    for (let k = 0; k < 8; k += 4) {
      colour[i * 8 + k] = c?.[0] ?? 0;
      colour[i * 8 + k + 1] = c?.[1] ?? 0;
      colour[i * 8 + k + 2] = c?.[2] ?? 0;
      colour[i * 8 + k + 3] = (c?.[3] ?? 0) * soft;
    }
  }
}

/** A ribbon on the road ahead that shows where to brake. */
export function maakRemlijn(race: RaceState, group: THREE.Object3D): void {
  // The first step makes the car faster; the line stays that of the car before it.
  const phys = { ...race.phys };
  const top = phys.maxSpeed;
  let handling = gk219Stand();
  let line = computeBrakeLine(race.path, phys);
  const pos = new Float32Array(REMLIJN_N * 6);
  const colour = new Float32Array(REMLIJN_N * 8);
  const index: number[] = [];
  for (let i = 0; i < REMLIJN_N - 1; i++) {
    const a = 2 * i;
    index.push(a, a + 1, a + 3, a, a + 3, a + 2);
  }
  const geo = new THREE.BufferGeometry();
  geo.setAttribute('position', new THREE.BufferAttribute(pos, 3));
  geo.setAttribute('color', new THREE.BufferAttribute(colour, 4));
  geo.setIndex(index);
  const mesh = new THREE.Mesh(
    geo,
    new THREE.MeshBasicMaterial({
      vertexColors: true,
      transparent: true,
      depthWrite: false,
      side: THREE.DoubleSide,
      forceSinglePass: true,
      toneMapped: false,
      polygonOffset: true,
      polygonOffsetFactor: -4,
      polygonOffsetUnits: -4,
    }),
  );
  mesh.frustumCulled = false;
  mesh.renderOrder = 2;
  mesh.onBeforeRender = () => {
    const on = remlijnAan() && !race.raceDone && !race.cars[0].finished;
    geo.setDrawRange(0, on ? index.length : 0);
    if (!on) return;
    // The pause can give the car another grip.
    if (handling !== gk219Stand()) {
      handling = gk219Stand();
      line = computeBrakeLine(race.path, phys);
    }
    fillRibbon(line, race, top, pos, colour);
    geo.attributes.position.needsUpdate = true;
    geo.attributes.color.needsUpdate = true;
  };
  group.add(mesh);
}
