import type { Vec3 } from '../../core/math';
import { type BodyDef, lijf, wielenVoor } from '../bodygen';
import {
  achterlicht,
  type Bouw,
  boogrand,
  kieuwen,
  koplamp,
  spiegel,
  splitter,
  uitlaat,
  vleugel,
  ZIJDEN,
  ZWART,
} from '../bodyparts';
import { prisma } from '../primitives';

const DONKER: Vec3 = [0.07, 0.075, 0.09];

export const GT: BodyDef = {
  z0: -2.32,
  z1: 2.36,
  breed: [
    [-2.32, 0.86],
    [-1.8, 0.95],
    [-0.4, 0.95],
    [1, 0.92],
    [2, 0.88],
    [2.36, 0.8],
  ],
  bodem: [
    [-2.32, 0.3],
    [-1.9, 0.21],
    [2, 0.2],
    [2.36, 0.27],
  ],
  gordel: [
    [-2.32, 0.84],
    [-1.4, 0.83],
    [0, 0.77],
    [1.2, 0.76],
    [2, 0.66],
    [2.36, 0.52],
  ],
  dak: [
    [-2.32, 0.86],
    [-2, 0.95],
    [-1.5, 1],
    [-0.75, 1.19],
    [-0.1, 1.2],
    [0.5, 0.99],
    [0.85, 0.86],
    [1.6, 0.8],
    [2.2, 0.66],
    [2.36, 0.56],
  ],
  heup: 0.16,
  heupH: 0.17,
  heupLang: 0.62,
  cabine: [-1.75, 0.75],
  dakVlak: [-0.02, -1.15],
  kapBreed: 0.66,
  dek: 0.03,
  nKap: 4.2,
  nCab: 2.6,
  inval: 0.05,
  taille: 0.45,
  neusR: 0.38,
  neusW: 0.5,
  staartR: 0.14,
  staartW: 0.86,
  wielen: wielenVoor(0.93, 1.38, -1.38),
  inlaat: { z: 2.05, y: 0.42, b: 0.8 },
  zijInlaat: { z: [-0.1, -1], y: [0.42, 0.68], schuin: 0.15 },
  dorpelKleur: DONKER,
};

/** Gran turismo for the track: wide hips, wing on uprights, diffuser. */
export function bouwGT(b: Bouw): void {
  const L = lijf(b.m, b.body, GT);
  for (const s of ZIJDEN) {
    spiegel(b, L, s, 0.62, 1, b.body);
    koplamp(b, L, s, 0.58, 0.66, 0.2, 0.06);
    achterlicht(b, L, s, 0.58, 0.76, 0.24, 0.05);
    kieuwen(b, L, s, 0.86, 0.62, 0.5, 3, ZWART);
  }
  for (const w of GT.wielen) boogrand(b, L, w, DONKER);
  splitter(b, L, 0.18, 0.215, 0.07, 0.86, 1.95, DONKER);
  prisma(
    b.m,
    [
      [-1.9, 0.24],
      [-1.9, 0.29],
      [-2.36, 0.46],
      [-2.38, 0.4],
    ],
    -0.72,
    0.72,
    DONKER,
  );
  for (const x of [-0.5, -0.25, 0.25, 0.5]) {
    prisma(
      b.m,
      [
        [-1.95, 0.25],
        [-2.38, 0.44],
        [-2.38, 0.25],
      ],
      x - 0.01,
      x + 0.01,
      DONKER,
    );
  }
  vleugel(b, -1.86, -2.36, 1.22, 0.92, DONKER, b.body);
  if (!b.opties.geenVleugel) {
    for (const s of ZIJDEN) {
      const x = 0.45 * s;
      prisma(
        b.m,
        [
          [-1.98, 0.92],
          [-2.02, 1.21],
          [-2.14, 1.21],
          [-2.12, 0.9],
        ],
        x - 0.02,
        x + 0.02,
        DONKER,
      );
    }
  }
  for (const x of [-0.38, 0.38]) uitlaat(b, x, 0.34, -2.34, 0.05);
}
