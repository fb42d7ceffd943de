/** Palms. */

import { hex2rgb3, mulc, V3, type Vec3 } from '../../core/base/math';
import { kwaliteit } from '../../core/base/quality';
import { bol, leegMesh, type MeshData, type MeshInstance } from '../../core/shapes/mesh';
import type { Placer } from '../base/scatter';
import { staaf } from '../base/shapes';
import { leaf } from './trees';

/** The top of the trunk, which leans (m). */
const PALM_CROWN: Vec3 = [0.98, 6.7, 0];

/** One frond: an arching stem with `pieces` pairs of leaves hanging to both sides. */
function frond(
  m: MeshData,
  angle: number,
  long: number,
  op: number,
  colour: Vec3,
  pieces: number,
): void {
  const dx = Math.cos(angle);
  const dz = Math.sin(angle);
  const line = (f: number): Vec3 => [
    PALM_CROWN[0] + dx * long * f * (1 - 0.12 * f),
    PALM_CROWN[1] + long * (op * f - (0.52 + op * 0.75) * f * f),
    PALM_CROWN[2] + dz * long * f * (1 - 0.12 * f),
  ];
  for (let k = 0; k < pieces; k++) {
    const f0 = (k + 0.25) / pieces;
    const f1 = (k + 1.35) / pieces;
    const a = line(f0);
    const b = line(f1);
    const width = 0.62 * Math.sin(Math.PI * (0.22 + 0.7 * f0)) + 0.1;
    const c = mulc(colour, 0.82 + 0.3 * f0);
    for (const side of [1, -1]) {
      const point = line(Math.min(1.05, f1 + 0.06));
      const tip: Vec3 = [
        point[0] - dz * width * side,
        point[1] - 0.18 - 0.3 * f0,
        point[2] + dx * width * side,
      ];
      const light = V3.norm([dx * 0.35 - dz * 0.4 * side, 0.85, dz * 0.35 + dx * 0.4 * side]);
      leaf(m, [a, b, tip], light, [mulc(c, 0.72), c, mulc(c, 1.15)]);
    }
  }
}

/** A palm of 9 m; from afar, and on slow devices, with fewer and larger leaves. */
export function palm(far = kwaliteit() === 'laag'): MeshData {
  const pieces = far ? 3 : 7;
  const wood = leegMesh();
  const trunk = hex2rgb3('#8a6a44');
  let x = 0;
  for (let s = 0; s < 7; s++) {
    const next = x + 0.08 + 0.02 * s;
    const c = mulc(trunk, s % 2 ? 0.86 : 1.05);
    const y = s === 0 ? -0.5 : s * 0.97;
    staaf(
      wood,
      [x, y, 0],
      [next, (s + 1) * 0.97, 0],
      0.25 - 0.015 * s,
      0.2 - 0.014 * s,
      7,
      mulc(c, 0.7),
      c,
    );
    x = next;
  }
  for (let k = 0; k < 4; k++) {
    const a = k * 1.7;
    bol(
      wood,
      PALM_CROWN[0] + Math.cos(a) * 0.2,
      PALM_CROWN[1] - 0.22,
      Math.sin(a) * 0.2,
      0.15,
      0.18,
      0.15,
      hex2rgb3('#6b4a2a'),
      6,
      4,
    );
  }
  wood.glad = 60;
  const m = wood;
  const green = hex2rgb3('#3f8a3a');
  for (let b = 0; b < 9; b++)
    frond(m, b * 0.698, 3.7, 0.42, mulc(green, 0.85 + 0.1 * (b % 3)), pieces);
  for (let b = 0; b < 5; b++) frond(m, b * 1.257 + 0.35, 2.9, 0.85, mulc(green, 1.12), pieces);
  m._gfx2 = ['palm'];
  return m;
}

/** Places palms with the world builder's placer. */
export function zetPalm(place: Placer, list: readonly MeshInstance[]): void {
  place(palm(), list, undefined, palm(true));
}
