/** The dark edge of the woods on the horizon, in one draw; on the coast it leaves the sea open. */
import { mixc, mulc, type Vec3 } from '../../core/base/math';
import { fbm, hash2 } from '../../core/base/noise';
import { leegMesh, push4 } from '../../core/shapes/mesh';
import type { Biome } from '../../track/model/types';
import { screenColour } from '../base/shapes';
import { onLand } from '../base/surface';
import type { World } from '../base/types';

const SEGMENTS = 900;
/** How far beyond the circuit it stands (m); where there is no land so far out, it comes nearer. */
const BEYOND = 520;
const NEARER = 20;
/** Outlines of a tree: share of its width, share of its height. */
const ROUND = [
  [0, 0.82],
  [0.2, 0.95],
  [0.5, 1],
  [0.8, 0.9],
  [1, 0.82],
] as const;
const POINTED = [
  [0, 0.5],
  [0.22, 0.62],
  [0.5, 1],
  [0.74, 0.66],
  [1, 0.5],
] as const;
/** How many are pointed; elsewhere none. */
const POINTED_SHARE: Partial<Record<Biome, number>> = { berg: 1, ijs: 1, bos: 0.3 };

export function placeTreeLine({ engine, groep, L, floor, bioom }: World): void {
  const dark = screenColour(bioom === 'ijs' ? '#4d6a72' : '#335c34');
  const light = mulc(dark, 1.25);
  const share = POINTED_SHARE[bioom] ?? 0;
  const m = leegMesh();
  const place = (k: number): Vec3 | null => {
    const a = (k / SEGMENTS) * 2 * Math.PI;
    const [c, s] = [Math.cos(a), Math.sin(a)];
    let far = L.rMax + BEYOND;
    while (far > L.rMax && !onLand(L, L.cx + c * far, L.cz + s * far)) far -= NEARER;
    const [x, z] = [L.cx + c * far, L.cz + s * far];
    const y = floor(x, z);
    const wet = L.zeeNiveau !== null && y < L.zeeNiveau + 1;
    return far <= L.rMax || wet ? null : [x, y - 1, z];
  };
  const up = ([x, y, z]: Vec3, h: number): Vec3 => [x, y + h, z];
  let a = place(0);
  for (let k = 0; k < SEGMENTS; k++) {
    const b = place(k + 1);
    const am = ((k + 0.5) / SEGMENTS) * 2 * Math.PI;
    const inward: Vec3 = [-Math.cos(am), 0, -Math.sin(am)];
    // No two neighbours are alike.
    const own = hash2(k, 7, 302);
    const top = (9 + 14 * fbm(9 * Math.cos(am), 9 * Math.sin(am), 301, 3)) * (0.8 + 0.34 * own);
    const colour = mixc(dark, light, hash2(k, 8, 302));
    const outline = hash2(k, 9, 302) < share ? POINTED : ROUND;
    if (a && b && Math.hypot(a[0] - b[0], a[2] - b[2]) < 60) {
      const slant: Vec3 = [inward[0], 0.3, inward[2]];
      for (let i = 1; i < outline.length; i++) {
        const [from, to] = [outline[i - 1], outline[i]];
        const [p, q] = [mixc(a, b, from[0]), mixc(a, b, to[0])];
        push4(m, p, q, up(q, to[1] * top), up(p, from[1] * top), slant, colour);
      }
    }
    a = b;
  }
  if (m.i.length === 0) return;
  const o = engine.mesh(m);
  o.castShadow = o.receiveShadow = false;
  o.userData.brok = true;
  o.geometry.computeBoundingSphere();
  groep.add(o);
}
