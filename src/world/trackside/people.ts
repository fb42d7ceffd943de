/** Single people, near and from afar. */

import { mixc, mulc, V3, type Vec3 } from '../../core/math';
import type { MeshData } from '../../core/mesh';
import { staaf, verf } from '../base/shapes';

/** Spectators: a few dozen triangles each, since hundreds are drawn at once. */

export const HUID = ['#f1c7a5', '#d8a27c', '#a86e4a', '#7a4a2e', '#4e3020', '#eab894'].map(verf);
const HAAR: readonly Vec3[] = [
  [0.16, 0.1, 0.07],
  [0.34, 0.21, 0.12],
  [0.62, 0.46, 0.24],
  [0.08, 0.07, 0.07],
  [0.55, 0.53, 0.5],
];

/**
 * A box that narrows or widens upward, without a bottom, whose corners are shaded round. `voor`
 * leaves out the back (+z) as well, for people of whom the back is never seen.
 */
export function romp(
  m: MeshData,
  x: number,
  z: number,
  y0: number,
  y1: number,
  onder: readonly [number, number],
  boven: readonly [number, number],
  kleur: Vec3,
  top: Vec3 = kleur,
  voor = false,
): void {
  const s = m.p.length / 3;
  for (const [y, [a, b], op, c] of [
    [y0, onder, -0.1, mulc(kleur, 0.78)],
    [y1, boven, 0.5, top],
  ] as const) {
    for (const [i, k] of [
      [-1, -1],
      [1, -1],
      [1, 1],
      [-1, 1],
    ]) {
      m.p.push(x + i * a, y, z + k * b);
      m.n.push(...V3.norm([i * 0.7, op, k * 0.8]));
      m.c.push(...c);
    }
  }
  for (let k = 0; k < 4; k++) {
    if (voor && k === 2) continue;
    const l = (k + 1) % 4;
    m.i.push(s + k, s + k + 4, s + l + 4, s + k, s + l + 4, s + l);
  }
  m.i.push(s + 4, s + 7, s + 6, s + 4, s + 6, s + 5);
}

/** Head with hair; `y` is the underside of the chin. */
export function hoofd(
  m: MeshData,
  x: number,
  y: number,
  z: number,
  huid: Vec3,
  keus: number,
): void {
  const haar = HAAR[Math.floor(keus * HAAR.length) % HAAR.length];
  romp(m, x, z, y - 0.06, y + 0.13, [0.08, 0.08], [0.115, 0.12], huid);
  romp(m, x, z + 0.02, y + 0.12, y + 0.26, [0.122, 0.125], [0.075, 0.08], haar, mulc(haar, 1.25));
}

export interface Toeschouwer {
  x: number;
  y: number;
  z: number;
  /** 1 is a man of 1.75 m */
  lengte: number;
  trui: Vec3;
  broek: Vec3;
  huid: Vec3;
  /** 0..1, picks the hair */
  haar: number;
  arm: boolean;
  pet: boolean;
}

/** Someone who stands and looks along -z. */
export function staand(m: MeshData, t: Toeschouwer): void {
  const { x, y, z, lengte: h, trui } = t;
  romp(m, x - 0.1, z, y, y + 0.84 * h, [0.075, 0.09], [0.095, 0.11], t.broek);
  romp(m, x + 0.1, z, y, y + 0.84 * h, [0.075, 0.09], [0.095, 0.11], t.broek);
  romp(m, x, z, y + 0.78 * h, y + 1.43 * h, [0.17, 0.11], [0.23, 0.12], trui, mulc(trui, 1.1));
  const schouder = y + 1.38 * h;
  const mouw = mulc(trui, 0.88);
  const arm = (k: number, op: boolean) => {
    const hand: Vec3 = op
      ? [x + k * 0.36, schouder + 0.58, z - 0.08]
      : [x + k * 0.29, schouder - 0.5, z - 0.12];
    staaf(m, [x + k * 0.24, schouder, z], hand, 0.055, 0.04, 4, mouw, mixc(mouw, t.huid, 0.7));
  };
  arm(-1, t.arm);
  arm(1, t.arm && t.haar > 0.5);
  hoofd(m, x, y + 1.5 * h, z, t.huid, t.haar);
  if (t.pet) {
    romp(m, x, z - 0.02, y + 1.68 * h, y + 1.78 * h, [0.14, 0.19], [0.1, 0.1], [0.95, 0.95, 0.95]);
  }
}
