/** Team lorries and tents of the paddock. */

import { mulc, type Vec3 } from '../../core/math';
import { doos, leegMesh, type MeshData } from '../../core/mesh';
import { opMuur } from '../base/houseparts';
import { punt, staaf } from '../base/shapes';

const ZWART: Vec3 = [0.06, 0.06, 0.07];
const RUIT: Vec3 = [0.14, 0.2, 0.28];

/** A wheel of a lorry: tyre and rim, axle along z. */
function wiel(m: MeshData, x: number, z: number): void {
  const buiten = Math.sign(z);
  staaf(m, [x, 0.5, z - 0.18], [x, 0.5, z + 0.18], 0.5, 0.5, 12, ZWART);
  const rand = (k: number, r: number): Vec3 => [
    x + Math.cos((k / 12) * 6.2832) * r,
    0.5 + Math.sin((k / 12) * 6.2832) * r,
    z + buiten * 0.18,
  ];
  const hart: Vec3 = [x, 0.5, z + buiten * 0.12];
  for (let k = 0; k < 12; k++) {
    const velg: Vec3 = k % 2 ? [0.5, 0.5, 0.52] : [0.3, 0.3, 0.32];
    punt(m, rand(k, 0.3), rand(k + 1, 0.3), hart, velg, [x, 0.5, 0]);
    punt(m, rand(k, 0.5), rand(k + 1, 0.5), rand(k, 0.3), ZWART, [x, 0.5, 0]);
    punt(m, rand(k + 1, 0.5), rand(k + 1, 0.3), rand(k, 0.3), ZWART, [x, 0.5, 0]);
  }
}

/** A team's race transporter, 12.5 m long along x with the cab at +x. Its white takes the tint. */
export function teamTruck(): MeshData {
  const m = leegMesh();
  const wit: Vec3 = [0.95, 0.95, 0.96];
  const zij: Vec3 = [0.9, 0.9, 0.92];
  const band: Vec3 = [0.2, 0.2, 0.22];
  doos(m, -6.5, 0.62, -1.05, 5.9, 1.0, 1.05, ZWART);
  doos(m, -6.5, 1, -1.25, 3.2, 4.1, 1.25, wit, zij);
  for (const kant of ['+z', '-z'] as const) {
    const z = kant === '+z' ? 1.25 : -1.25;
    opMuur(m, kant, z, -6.5, 3.2, 1.4, 1.9, band, 0.015);
    opMuur(m, kant, z, -6.5, 3.2, 3.75, 3.95, band, 0.015);
    // Slanting stripes give the trailer speed.
    for (let k = 0; k < 4; k++) {
      const x = -5.6 + 0.9 * k;
      const buiten = z + Math.sign(z) * 0.02;
      const hoek = (dx: number, y: number): Vec3 => [x + dx, y, buiten];
      const c = k % 2 ? band : mulc(band, 2.2);
      punt(m, hoek(0, 1.95), hoek(0.45, 1.95), hoek(1.45, 3.7), c, [0, 2, 0]);
      punt(m, hoek(0, 1.95), hoek(1.45, 3.7), hoek(1, 3.7), c, [0, 2, 0]);
    }
    opMuur(m, kant, z, -0.4, 0.5, 1.05, 3.1, mulc(zij, 0.82), 0.02);
  }
  opMuur(m, '-x', -6.5, -1.1, 1.1, 1.2, 3.95, mulc(zij, 0.8), 0.02);
  for (const z of [-1.05, 0.95])
    opMuur(m, '-x', -6.5, z, z + 0.14, 0.7, 0.95, [0.8, 0.1, 0.08], 0.03);
  // Cab with a raked front.
  doos(m, 3.5, 0.7, -1.2, 5.9, 2.1, 1.2, wit, [0.88, 0.88, 0.9]);
  doos(m, 3.5, 2.1, -1.2, 5.3, 3.5, 1.2, wit, [0.88, 0.88, 0.9]);
  punt(m, [5.3, 3.5, -1.2], [5.9, 2.1, -1.2], [5.9, 2.1, 1.2], RUIT, [4, 2, 0]);
  punt(m, [5.3, 3.5, -1.2], [5.9, 2.1, 1.2], [5.3, 3.5, 1.2], RUIT, [4, 2, 0]);
  for (const z of [-1.2, 1.2]) punt(m, [5.3, 3.5, z], [5.9, 2.1, z], [5.3, 2.1, z], zij, [5, 2, 0]);
  opMuur(m, '+z', 1.2, 4.3, 5.2, 2.2, 3.1, RUIT, 0.02);
  opMuur(m, '-z', -1.2, 4.3, 5.2, 2.2, 3.1, RUIT, 0.02);
  opMuur(m, '+x', 5.9, -1.0, 1.0, 1.1, 1.7, ZWART, 0.02);
  for (const z of [-1.05, 0.75]) opMuur(m, '+x', 5.9, z, z + 0.3, 0.8, 1.0, [1.3, 1.28, 1.1], 0.03);
  for (const x of [-5.4, -4.2, 0.6, 4.8]) for (const z of [-1.05, 1.05]) wiel(m, x, z);
  return m;
}

/** A square tent of the paddock, open to all sides, with a table under it. */
export function paddockTent(): MeshData {
  const m = leegMesh();
  const doek: Vec3 = [0.96, 0.96, 0.96];
  const paal: Vec3 = [0.7, 0.7, 0.72];
  const top: Vec3 = [0, 3.6, 0];
  for (const x of [-2.4, 2.4]) {
    for (const z of [-2.4, 2.4]) doos(m, x - 0.05, -0.8, z - 0.05, x + 0.05, 2.4, z + 0.05, paal);
  }
  for (let k = 0; k < 4; k++) {
    const a = k * 1.5708 + 0.7854;
    const hoek = (g: number, y: number): Vec3 => [Math.cos(g) * 3.68, y, Math.sin(g) * 3.68];
    const c = mulc(doek, k % 2 ? 0.9 : 1);
    const l = hoek(a, 2.4);
    const r = hoek(a + 1.5708, 2.4);
    // Each slope sags a little toward its middle.
    const zak: Vec3 = [(l[0] + r[0]) * 0.25, 2.78, (l[2] + r[2]) * 0.25];
    punt(m, l, r, zak, c, [0, 1, 0]);
    punt(m, l, zak, top, mulc(c, 0.96), [0, 1, 0]);
    punt(m, r, zak, top, mulc(c, 1.02), [0, 1, 0]);
    const l0 = hoek(a, 2.08);
    const r0 = hoek(a + 1.5708, 2.08);
    punt(m, l, r, r0, mulc(c, 0.85), [0, 2.2, 0]);
    punt(m, l, r0, l0, mulc(c, 0.85), [0, 2.2, 0]);
  }
  doos(m, -1.2, 0.7, -0.5, 1.2, 0.76, 0.5, [0.85, 0.85, 0.86]);
  for (const x of [-1.1, 1.1]) doos(m, x - 0.04, -0.4, -0.4, x + 0.04, 0.7, 0.4, paal);
  doos(m, -0.9, 0.76, -0.25, -0.3, 1.1, 0.2, [0.3, 0.32, 0.36]);
  doos(m, 0.2, 0.76, -0.2, 0.9, 0.98, 0.25, [0.7, 0.2, 0.15]);
  return m;
}
