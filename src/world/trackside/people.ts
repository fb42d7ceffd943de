/** Single people, near and from afar. */

import { mixc, mulc, V3, type Vec3 } from '../../core/base/math';
import type { MeshData } from '../../core/shapes/mesh';
import { screenColour, staaf } from '../base/shapes';

/** Spectators: a few dozen triangles each, since hundreds are drawn at once. */

export const SKIN = ['#f1c7a5', '#d8a27c', '#a86e4a', '#7a4a2e', '#4e3020', '#eab894'].map(
  screenColour,
);
const HAIR: readonly Vec3[] = [
  [0.16, 0.1, 0.07],
  [0.34, 0.21, 0.12],
  [0.62, 0.46, 0.24],
  [0.08, 0.07, 0.07],
  [0.55, 0.53, 0.5],
];

/**
 * A box that narrows or widens upward, without a bottom, whose corners are shaded round. `front`
 * leaves out the back (+z) as well, for people of whom the back is never seen.
 */
export function torsoBox(
  m: MeshData,
  x: number,
  z: number,
  y0: number,
  y1: number,
  below: readonly [number, number],
  above: readonly [number, number],
  colour: Vec3,
  top: Vec3 = colour,
  front = false,
): void {
  const s = m.p.length / 3;
  for (const [y, [a, b], sitting, c] of [
    [y0, below, -0.1, mulc(colour, 0.78)],
    [y1, above, 0.5, top],
  ] as const) {
    for (const [i, k] of [
      [-1, -1],
      [1, -1],
      [1, 1],
      [-1, 1],
    ]) {
      m.p.push(x + i * a, y, z + k * b);
      m.n.push(...V3.norm([i * 0.7, sitting, k * 0.8]));
      m.c.push(...c);
    }
  }
  for (let k = 0; k < 4; k++) {
    if (front && k === 2) continue;
    const l = (k + 1) % 4;
    m.i.push(s + k, s + k + 4, s + l + 4, s + k, s + l + 4, s + l);
  }
  m.i.push(s + 4, s + 7, s + 6, s + 4, s + 6, s + 5);
}

/** Head with hair; `y` is the underside of the chin. */
export function head(
  m: MeshData,
  x: number,
  y: number,
  z: number,
  skin: Vec3,
  choice: number,
): void {
  const hair = HAIR[Math.floor(choice * HAIR.length) % HAIR.length];
  torsoBox(m, x, z, y - 0.06, y + 0.13, [0.08, 0.08], [0.115, 0.12], skin);
  torsoBox(
    m,
    x,
    z + 0.02,
    y + 0.12,
    y + 0.26,
    [0.122, 0.125],
    [0.075, 0.08],
    hair,
    mulc(hair, 1.25),
  );
}

export interface Spectator {
  x: number;
  y: number;
  z: number;
  /** 1 is a man of 1.75 m */
  lengte: number;
  sweater: Vec3;
  broek: Vec3;
  huid: Vec3;
  /** 0..1, picks the hair */
  haar: number;
  arm: boolean;
  cap: boolean;
}

/** Someone who stands and looks along -z. */
export function standingPerson(m: MeshData, t: Spectator): void {
  const { x, y, z, lengte: h, sweater } = t;
  torsoBox(m, x - 0.1, z, y, y + 0.84 * h, [0.075, 0.09], [0.095, 0.11], t.broek);
  torsoBox(m, x + 0.1, z, y, y + 0.84 * h, [0.075, 0.09], [0.095, 0.11], t.broek);
  torsoBox(
    m,
    x,
    z,
    y + 0.78 * h,
    y + 1.43 * h,
    [0.17, 0.11],
    [0.23, 0.12],
    sweater,
    mulc(sweater, 1.1),
  );
  const shoulder = y + 1.38 * h;
  const sleeve = mulc(sweater, 0.88);
  const arm = (k: number, sitting: boolean) => {
    const hand: Vec3 = sitting
      ? [x + k * 0.36, shoulder + 0.58, z - 0.08]
      : [x + k * 0.29, shoulder - 0.5, z - 0.12];
    staaf(m, [x + k * 0.24, shoulder, z], hand, 0.055, 0.04, 4, sleeve, mixc(sleeve, t.huid, 0.7));
  };
  arm(-1, t.arm);
  arm(1, t.arm && t.haar > 0.5);
  head(m, x, y + 1.5 * h, z, t.huid, t.haar);
  if (t.cap) {
    torsoBox(
      m,
      x,
      z - 0.02,
      y + 1.68 * h,
      y + 1.78 * h,
      [0.14, 0.19],
      [0.1, 0.1],
      [0.95, 0.95, 0.95],
    );
  }
}
