/** Blocks of spectators and the fence before them. */

import { mulc, type Vec3 } from '../../core/math';
import { doos, leegMesh, type MeshData, voegToe } from '../../core/mesh';
import { rng } from '../../core/noise';
import { verf } from '../base/shapes';
import { HUID, romp, staand } from './people';

const TRUIEN = [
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
].map(verf);
const BROEKEN = ['#1f2937', '#334155', '#3b4a6b', '#4b3b2a', '#111827'].map(verf);

const uit = (lijst: readonly Vec3[], r: () => number): Vec3 =>
  lijst[Math.floor(r() * lijst.length)];

/**
 * Up to 27 people on a bank of earth, rising toward +z and looking along -z. Seen from afar each is
 * no more than a coat, a head and legs.
 */
export function publiek(seed: number, ver = false): MeshData {
  const m = leegMesh();
  const r = rng(seed);
  for (let rij = 0; rij < 3; rij++) {
    for (let plek = 0; plek < 9; plek++) {
      if (r() < 0.18) continue;
      const x = -3.6 + 0.9 * plek + 0.35 * (r() - 0.5);
      const z = 0.85 * rij + 0.25 * (r() - 0.5);
      const lengte = 0.9 + 0.25 * r();
      const trui = uit(TRUIEN, r);
      const broek = uit(BROEKEN, r);
      const huid = uit(HUID, r);
      const arm = r() < 0.3;
      const pet = r() < 0.2;
      const haar = (plek * 0.37 + rij * 0.61 + seed * 0.13) % 1;
      const y = 0.35 * rij + 0.02;
      if (ver) {
        const deel = (y0: number, y1: number, b: number, c: Vec3) =>
          romp(m, x, z, y + y0 * lengte, y + y1 * lengte, [b, 0.1], [b, 0.1], c, c, true);
        deel(0, 0.8, 0.16, broek);
        deel(0.8, 1.45, 0.24, trui);
        deel(1.48, 1.75, 0.11, huid);
      } else staand(m, { x, y, z, lengte, trui, broek, huid, haar, arm, pet });
    }
  }
  const bank = leegMesh();
  const aarde: Vec3 = [0.36, 0.42, 0.22];
  for (let rij = 0; rij < 3; rij++) {
    const z = 0.85 * rij - 0.43;
    doos(bank, -4.2, -4, z, 4.2, 0.35 * rij + 0.02, z + 0.95, aarde, mulc(aarde, 0.8));
  }
  voegToe(m, bank);
  return m;
}

/** A catch fence along x: posts, cables and vertical wires, open enough to look through. */
export function vangHek(lengte: number): MeshData {
  const m = leegMesh();
  const half = lengte / 2;
  const paal: Vec3 = [0.42, 0.44, 0.48];
  const kabel: Vec3 = [0.55, 0.57, 0.6];
  const draad: Vec3 = [0.5, 0.52, 0.56];
  for (let x = -half; x <= half + 0.01; x += 2.5) {
    doos(m, x - 0.06, -3, -0.06, x + 0.06, 3.2, 0.06, paal);
  }
  for (const y of [0.6, 1.3, 2.0, 2.7, 3.15])
    doos(m, -half, y - 0.02, -0.02, half, y + 0.02, 0.02, kabel);
  for (let x = -half; x < half; x += 0.5)
    doos(m, x - 0.01, 0.3, -0.01, x + 0.01, 3.15, 0.01, draad);
  return m;
}
