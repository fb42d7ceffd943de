/** The covered grandstand with its crowd. */

import { mulc, type Vec3 } from '../../core/math';
import { cilinder, doos, leegMesh, type MeshData, push4, voegToe } from '../../core/mesh';
import { rng } from '../../core/noise';
import { kwaliteit } from '../../core/quality';
import { opMuur } from '../base/houseparts';
import { paneel, staaf, verf } from '../base/shapes';
import { hoofd, romp } from './people';

/** Half the length of the stand (m). */
const HALF = 15;
const RIJEN = 9;
/** Step from row to row, up and back (m). */
const OP = 0.45;
const DIEP = 0.78;
/** Distance between two seats, and of an aisle's middle within which seats are left out (m). */
const STOEL = 0.62;
const GANG = 0.55;
const GANGEN = [-10, 0, 10];
const VOET = -4;

const BETON: Vec3 = [0.78, 0.77, 0.75];
const BETONZIJ: Vec3 = [0.6, 0.6, 0.6];
const ORANJE = verf('#ff6600');
const BLAUW = verf('#2b4f9a');
const FAN = verf('#ff7a1a');
const KLEDING: readonly Vec3[] = [
  [0.92, 0.92, 0.9],
  [0.16, 0.2, 0.32],
  [0.12, 0.12, 0.14],
  [0.6, 0.62, 0.66],
  [0.75, 0.2, 0.18],
  [0.3, 0.45, 0.7],
  [0.85, 0.7, 0.45],
];
const HUIDEN: readonly Vec3[] = [
  [0.92, 0.75, 0.62],
  [0.78, 0.58, 0.44],
  [0.55, 0.38, 0.28],
  [0.95, 0.82, 0.7],
];

/** Seats in reach of the crowd's eye: x positions of one row. */
function stoelen(): number[] {
  const lijst: number[] = [];
  for (let j = 0; ; j++) {
    const x = -14.6 + STOEL * j;
    if (x >= 14.7) return lijst;
    if (!GANGEN.some((g) => Math.abs(x - g) < GANG)) lijst.push(x);
  }
}

function rij(
  m: MeshData,
  mensen: MeshData,
  nr: number,
  plekken: readonly number[],
  r: () => number,
) {
  const y = 1.3 + OP * nr;
  const z0 = -3 + DIEP * nr;
  // Tread and riser; the block under them is closed by the back wall.
  push4(
    m,
    [-HALF, y, z0],
    [HALF, y, z0],
    [HALF, y, z0 + DIEP],
    [-HALF, y, z0 + DIEP],
    [0, 1, 0],
    BETON,
  );
  push4(
    m,
    [-HALF, y - OP, z0],
    [HALF, y - OP, z0],
    [HALF, y, z0],
    [-HALF, y, z0],
    [0, 0, -1],
    BETONZIJ,
  );
  for (const g of GANGEN) {
    doos(
      m,
      g - 0.5,
      y - OP,
      z0 - 0.3,
      g + 0.5,
      y - OP / 2,
      z0,
      mulc(BETON, 1.1),
      mulc(BETONZIJ, 1.1),
    );
    opMuur(
      m,
      '-z',
      z0 - 0.3,
      g - 0.5,
      g + 0.5,
      y - OP / 2 - 0.06,
      y - OP / 2,
      [0.95, 0.8, 0.15],
      0.01,
    );
  }
  const simpel = kwaliteit() === 'laag';
  for (const x of plekken) {
    const midden = x >= -5 && x < 5;
    const stoel = midden ? ORANJE : BLAUW;
    const zit = y + 0.4;
    const zs = z0 + 0.4;
    push4(
      m,
      [x - 0.25, zit, zs],
      [x + 0.25, zit, zs],
      [x + 0.25, zit, zs + 0.3],
      [x - 0.25, zit, zs + 0.3],
      [0, 1, 0],
      stoel,
    );
    push4(
      m,
      [x - 0.25, zit - 0.16, zs],
      [x + 0.25, zit - 0.16, zs],
      [x + 0.25, zit, zs],
      [x - 0.25, zit, zs],
      [0, 0, -1],
      mulc(stoel, 0.8),
    );
    push4(
      m,
      [x - 0.25, zit, zs + 0.3],
      [x + 0.25, zit, zs + 0.3],
      [x + 0.25, zit + 0.38, zs + 0.34],
      [x - 0.25, zit + 0.38, zs + 0.34],
      [0, 0, -1],
      stoel,
    );
    if (r() >= 0.78) continue;
    const trui = midden && r() < 0.5 ? FAN : KLEDING[Math.floor(r() * KLEDING.length)];
    const huid = HUIDEN[Math.floor(r() * HUIDEN.length)];
    const juicht = r() < 0.12;
    const zp = zs + 0.14;
    romp(mensen, x, zp, zit, zit + 0.56, [0.17, 0.11], [0.21, 0.11], trui, mulc(trui, 1.12), true);
    if (simpel) {
      romp(
        mensen,
        x,
        zp,
        zit + 0.58,
        zit + 0.86,
        [0.1, 0.11],
        [0.1, 0.1],
        huid,
        mulc(huid, 0.4),
        true,
      );
      continue;
    }
    const schoot: Vec3 = [0.2, 0.23, 0.32];
    romp(
      mensen,
      x,
      zp - 0.2,
      zit - 0.05,
      zit + 0.13,
      [0.16, 0.16],
      [0.15, 0.16],
      schoot,
      schoot,
      true,
    );
    hoofd(mensen, x, zit + 0.64, zp, huid, (x * 7.3 + nr * 0.37 + 199) % 1);
    if (juicht) {
      staaf(
        mensen,
        [x + 0.2, zit + 0.5, zp],
        [x + 0.27, zit + 1.1, zp - 0.1],
        0.05,
        0.035,
        4,
        trui,
        huid,
      );
      staaf(
        mensen,
        [x - 0.2, zit + 0.5, zp],
        [x - 0.27, zit + 1.1, zp - 0.1],
        0.05,
        0.035,
        4,
        trui,
        huid,
      );
    }
  }
}

/** A covered stand of 30 m, full of people. The seats rise toward +z and look along -z. */
export function tribune(): MeshData {
  const m = leegMesh();
  const mensen = leegMesh();
  const r = rng(31);
  doos(m, -HALF, VOET, -3.4, HALF, 1.3, -3, BETON, BETONZIJ);
  doos(m, -HALF, 1.3, -3.42, HALF, 1.5, -2.95, ORANJE);
  // Bays in the front wall, so that it doesn't read as one bare slab.
  for (let k = 0; k < 12; k++) {
    opMuur(
      m,
      '-z',
      -3.4,
      -14.7 + 2.5 * k,
      -14.7 + 2.5 * k + 2.1,
      0.25,
      1.1,
      mulc(BLAUW, k % 2 ? 0.9 : 1.1),
      0.02,
    );
  }
  const plekken = stoelen();
  for (let nr = 0; nr < RIJEN; nr++) rij(m, mensen, nr, plekken, r);

  const top = 1.3 + RIJEN * OP;
  const achter = -3 + RIJEN * DIEP;
  doos(m, -HALF, VOET, achter, HALF, top + 1.2, achter + 0.4, BETON, BETONZIJ);
  for (const x of [-HALF, HALF]) {
    const wand = mulc(BETONZIJ, 0.86);
    const binnen: Vec3 = [0, 0, 0];
    paneel(
      m,
      [x, VOET, -3.4],
      [x, VOET, achter + 0.4],
      [x, top + 1.2, achter + 0.4],
      [x, 1.6, -3.4],
      wand,
      binnen,
    );
    const leuning = x * 0.995;
    staaf(m, [leuning, 2.4, -3.2], [leuning, top + 1.7, achter], 0.04, 0.04, 5, [0.7, 0.72, 0.75]);
  }
  // Back: doors and a band of windows for those who arrive.
  for (let k = 0; k < 6; k++) {
    const x = -13.3 + 4.6 * k;
    opMuur(m, '+z', achter + 0.4, x, x + 3.4, 3.3, 4.9, [0.2, 0.27, 0.36], 0.03);
    if (k % 2) opMuur(m, '+z', achter + 0.4, x + 0.8, x + 2.4, 0, 2.4, [0.25, 0.26, 0.3], 0.03);
  }
  opMuur(m, '+z', achter + 0.4, -HALF, HALF, 5.7, 6.3, ORANJE, 0.03);

  const paal: Vec3 = [0.4, 0.42, 0.46];
  const zDak = achter + 0.8;
  for (const x of [-14, -7, 0, 7, 14]) {
    cilinder(m, x, top + 1, achter + 0.2, 0.17, 3.2, 8, paal);
    // Truss that carries the roof to the front.
    staaf(m, [x, top + 4.05, zDak], [x, top + 2.85, -3.7], 0.09, 0.07, 5, paal);
    staaf(m, [x, top + 1.9, achter + 0.2], [x, top + 3.2, -0.2], 0.07, 0.06, 5, paal);
  }
  const dak: Vec3 = [0.88, 0.89, 0.9];
  const g0 = top + 4.2;
  const g1 = top + 3;
  const d = HALF + 0.6;
  paneel(m, [-d, g0, zDak], [d, g0, zDak], [d, g1, -3.8], [-d, g1, -3.8], dak, [0, 0, 0]);
  paneel(
    m,
    [-d, g0 - 0.14, zDak],
    [d, g0 - 0.14, zDak],
    [d, g1 - 0.14, -3.8],
    [-d, g1 - 0.14, -3.8],
    mulc(dak, 0.7),
    [0, 99, 0],
  );
  doos(m, -d, g1 - 0.8, -3.86, d, g1 + 0.02, -3.78, ORANJE);
  doos(m, -d, g0 - 0.3, zDak - 0.05, d, g0 + 0.02, zDak + 0.05, ORANJE);
  for (let k = 0; k < 6; k++) {
    const x = -14 + 5 * k;
    opMuur(m, '-z', -3.86, x, x + 2.6, top + 2.35, top + 2.85, [0.97, 0.97, 0.95], 0.03);
    opMuur(
      m,
      '-z',
      -3.86,
      x + 0.25,
      x + 1.3 + 0.25 * (k % 3),
      top + 2.52,
      top + 2.68,
      k % 2 ? BLAUW : [0.1, 0.1, 0.12],
      0.05,
    );
  }
  voegToe(m, mensen);
  return m;
}
