/** Blocks of spectators and the fence before them. */

import { mulc, type Vec3 } from '../../core/base/math';
import { rng } from '../../core/base/noise';
import {
  doos,
  leegMesh,
  type MeshData,
  type MeshInstance,
  push4,
  voegToe,
} from '../../core/shapes/mesh';
import { screenColour } from '../base/shapes';
import { SKIN, standingPerson, torsoBox } from './people';

const SWEATERS = [
  '#ff6600',
  '#1d4ed8',
  '#dc2626',
  '#f8fafc',
  '#16a34a',
  '#facc15',
  '#111827',
  '#7c3aed',
  '#0ea5e9',
  '#f97316',
  '#e11d48',
].map(screenColour);
const TROUSERS = ['#1f2937', '#334155', '#3b4a6b', '#4b3b2a', '#111827'].map(screenColour);

const pickFrom = (list: readonly Vec3[], r: () => number): Vec3 =>
  list[Math.floor(r() * list.length)];

/** The places on a bank: three rows, each higher than the one before it. */
export const CROWD_SEATS = Array.from({ length: 27 }, (_, k) => {
  const row = Math.floor(k / 9);
  return { x: -3.6 + 0.9 * (k % 9), y: 0.35 * row + 0.02, z: 0.85 * row };
});

/** The bank of earth on which a crowd stands; it runs out into the ground on every side. */
export function earthBank(earth: Vec3 = [0.36, 0.42, 0.22]): MeshData {
  const bank = leegMesh();
  for (let row = 0; row < 3; row++) {
    const z = 0.85 * row - 0.43;
    doos(bank, -4.2, -4, z, 4.2, 0.35 * row + 0.02, z + 0.95, earth, mulc(earth, 0.8));
  }
  const [low, high, front, back]: Vec3[] = [
    [4.2, 0.02, -0.43],
    [4.2, 0.72, 2.22],
    [8.6, -4, -1.5],
    [8.6, -4, 7.5],
  ];
  const mirror = ([x, y, z]: Vec3): Vec3 => [-x, y, z];
  const slope = mulc(earth, 0.92);
  push4(bank, low, high, back, front, [0.7, 0.7, 0], slope);
  push4(bank, mirror(low), mirror(high), mirror(back), mirror(front), [-0.7, 0.7, 0], slope);
  push4(bank, high, mirror(high), mirror(back), back, [0, 0.7, 0.7], slope);
  push4(bank, low, mirror(low), mirror(front), front, [0, 0.7, -0.7], slope);
  return bank;
}

/** Banks closer than this stand side by side (m), and a neighbour may be higher by so much. */
const NEIGHBOUR = 10;
const HIGHER = 0.5;

/** Lower banks rise toward higher ones beside them, whose slopes would bury their people. */
export function evenBanks(banks: readonly MeshInstance[]): void {
  for (const a of [...banks].sort((p, q) => q.y - p.y))
    for (const b of banks)
      if (Math.hypot(a.x - b.x, a.z - b.z) < NEIGHBOUR) b.y = Math.max(b.y, a.y - HIGHER);
}

/**
 * Up to 27 people on a bank of earth, rising toward +z and looking along -z. Seen from afar each is
 * no more than a coat, a head and legs.
 */
export function publiek(seed: number, far = false): MeshData {
  const m = leegMesh();
  const r = rng(seed);
  for (let row = 0; row < 3; row++) {
    for (let place = 0; place < 9; place++) {
      if (r() < 0.18) continue;
      const x = -3.6 + 0.9 * place + 0.35 * (r() - 0.5);
      const z = 0.85 * row + 0.25 * (r() - 0.5);
      const lengte = 0.9 + 0.25 * r();
      const sweater = pickFrom(SWEATERS, r);
      const broek = pickFrom(TROUSERS, r);
      const huid = pickFrom(SKIN, r);
      const arm = r() < 0.3;
      const cap = r() < 0.2;
      const haar = (place * 0.37 + row * 0.61 + seed * 0.13) % 1;
      const y = 0.35 * row + 0.02;
      if (far) {
        const part = (y0: number, y1: number, b: number, c: Vec3) =>
          torsoBox(m, x, z, y + y0 * lengte, y + y1 * lengte, [b, 0.1], [b, 0.1], c, c, true);
        part(0, 0.8, 0.16, broek);
        part(0.8, 1.45, 0.24, sweater);
        part(1.48, 1.75, 0.11, huid);
      } else standingPerson(m, { x, y, z, lengte, sweater, broek, huid, haar, arm, cap });
    }
  }
  voegToe(m, earthBank());
  return m;
}

/** A catch fence along x: posts, cables and vertical wires, open enough to look through. */
export function vangHek(lengte: number): MeshData {
  const m = leegMesh();
  const half = lengte / 2;
  const post: Vec3 = [0.42, 0.44, 0.48];
  const cable: Vec3 = [0.55, 0.57, 0.6];
  const wire: Vec3 = [0.5, 0.52, 0.56];
  for (let x = -half; x <= half + 0.01; x += 2.5) {
    doos(m, x - 0.06, -3, -0.06, x + 0.06, 3.2, 0.06, post);
  }
  for (const y of [0.6, 1.3, 2.0, 2.7, 3.15])
    doos(m, -half, y - 0.02, -0.02, half, y + 0.02, 0.02, cable);
  for (let x = -half; x < half; x += 0.5) doos(m, x - 0.01, 0.3, -0.01, x + 0.01, 3.15, 0.01, wire);
  return m;
}
