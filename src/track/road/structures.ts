/** The pit building and the start gantry. */
import { chain } from '../../core/base/chain';
import { mulc, type Vec3 } from '../../core/base/math';
import { bol, doos, leegMesh, type MeshData } from '../../core/shapes/mesh';
import { RAIL } from '../model/roadtables';

export { bouwVangnetten, vangnetTexturen } from './catchnets';
export { bordTextuur, plaatsAfstandsborden } from './distanceboards';
export { bouwRandlijnen } from './edgelines';

const ORANGE: Vec3 = [1, 0.4, 0];

/** Its windows by day, and brighter than white at night (red, green, blue). */
const PANES: Vec3 = [0.55, 0.75, 0.95];
const LIT_PANES: Vec3 = [1.28, 0.8, 0.36];

/** The pit building: long side along x, garage doors toward -z, on the ground at y = 0. */
export function pitMesh(lit = false): MeshData {
  const m = leegMesh();
  doos(m, -24, 0, -5, 24, 5.2, 5, [0.92, 0.92, 0.93], [0.84, 0.84, 0.86]);
  doos(m, -24.5, 5.2, -6.5, 24.5, 5.6, 5.5, ORANGE);
  doos(m, -24, 5.6, -4, 24, 8.2, 4.5, [0.25, 0.3, 0.4]);
  for (let k = 0; k < 12; k++) {
    const x = -22 + 3.8 * k;
    doos(m, x, 0.1, -5.05, x + 3, 3.6, -5, [0.12, 0.13, 0.16]);
    doos(m, x, 3.8, -5.05, x + 3, 4.5, -5, k % 2 ? [0.15, 0.4, 0.85] : [0.9, 0.9, 0.95]);
  }
  for (let w = 0; w < 16; w++) {
    const x = -23 + 3 * w;
    doos(m, x, 6, -4.06, x + 2, 7.6, -4, lit ? LIT_PANES : PANES);
  }
  return m;
}

/** The start gantry with its five lights: across the road along x, lights toward -z. */
export const gantryMesh = chain((): MeshData => {
  const m = leegMesh();
  for (const x of [-RAIL, RAIL]) doos(m, x - 0.4, 0, -0.4, x + 0.4, 8.4, 0.4, [0.24, 0.25, 0.3]);
  doos(m, -RAIL - 0.6, 7.2, -0.7, RAIL + 0.6, 8.6, 0.7, ORANGE, mulc(ORANGE, 0.8));
  doos(m, -6, 7.45, -0.75, 6, 8.35, -0.7, [0.97, 0.97, 0.95]);
  for (let i = 0; i < 5; i++) {
    const c = -2.4 + 1.2 * i;
    doos(m, c - 0.45, 6.2, -0.35, c + 0.45, 7.2, 0.35, [0.06, 0.06, 0.07]);
    bol(m, c, 6.7, -0.4, 0.28, 0.28, 0.06, [1.8, 0.2, 0.15], 10, 5);
  }
  return m;
});
