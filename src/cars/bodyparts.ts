import { mulc, type Vec3 } from '../core/math';
import { bol, doos } from '../core/mesh';
import type { BodyWheel, CarMeshData, CarShape } from './bodygen';
import { buis, face, prisma, type ZijPunt } from './primitives';

/** Parts of the body that the player replaced in the workshop; the builders leave them out. */
export interface CarOpties {
  geenVleugel?: boolean;
  geenUitlaat?: boolean;
}

/** One car while it is being built. */
export interface Bouw {
  m: CarMeshData;
  /** paint and accent */
  body: Vec3;
  acc: Vec3;
  opties: CarOpties;
}

/**
 * Fixed colours. Whoever repaints a body tells carbon, glass and grille apart by these very values.
 */
export const CARBON: Vec3 = [0.07, 0.075, 0.09];
export const CARBON2: Vec3 = [0.12, 0.125, 0.145];
export const ZWART: Vec3 = [0.025, 0.025, 0.028];
export const CHROOM: Vec3 = [0.86, 0.87, 0.9];
const ROOSTER: Vec3 = [0.021, 0.021, 0.021];

/** The sides of a car, as a factor for x. */
export const ZIJDEN = [-1, 1] as const;

/** A box given on the +x side, put on the side `s`. */
export function zijDoos(
  b: Bouw,
  s: number,
  x: readonly [number, number],
  y: readonly [number, number],
  z: readonly [number, number],
  kleur: Vec3,
): void {
  doos(
    b.m,
    Math.min(s * x[0], s * x[1]),
    y[0],
    z[0],
    Math.max(s * x[0], s * x[1]),
    y[1],
    z[1],
    kleur,
  );
}

/** Door mirror on the flank. */
export function spiegel(b: Bouw, L: CarShape, s: number, z: number, y: number, kleur: Vec3): void {
  const x = L.zijX(y - 0.06, z);
  const voet: Vec3 = [s * (x - 0.1), y - 0.06, z + 0.03];
  buis(b.m, [voet, [s * (x + 0.06), y, z]], 0.014, 6, CARBON);
  bol(b.m, s * (x + 0.1), y + 0.01, z - 0.03, 0.08, 0.038, 0.05, kleur, 12, 6);
  bol(b.m, s * (x + 0.1), y + 0.01, z - 0.07, 0.066, 0.028, 0.012, [0.5, 0.55, 0.62], 10, 5);
}

/** Headlight with two lenses under a line of light, w by h around (x, y). */
export function koplamp(
  b: Bouw,
  L: CarShape,
  s: number,
  x: number,
  y: number,
  w: number,
  h: number,
  kleur: { lens?: Vec3; led?: Vec3 } = {},
): void {
  const z = L.voorZ(x, y);
  const zi = L.voorZ(x - 0.8 * w, y);
  const zo = L.voorZ(x + 0.8 * w, y);
  const lens = kleur.lens ?? [1.9, 1.85, 1.6];
  bol(b.m, s * x, y, z - 0.03, w, h, 0.06, ZWART, 14, 6);
  bol(b.m, s * (x - 0.35 * w), y - 0.1 * h, z - 0.012, 0.55 * h, 0.55 * h, 0.03, lens, 10, 5);
  bol(b.m, s * (x + 0.3 * w), y - 0.1 * h, z - 0.018, 0.48 * h, 0.48 * h, 0.03, lens, 10, 5);
  const lijn: Vec3[] = [
    [s * (x - 0.95 * w), y + 0.55 * h, zi - 0.005],
    [s * x, y + 0.75 * h, z + 0.005],
    [s * (x + 0.95 * w), y + 0.35 * h, zo - 0.03],
  ];
  buis(b.m, lijn, 0.011, 5, kleur.led ?? [2.2, 2.2, 2.1]);
}

export function achterlicht(
  b: Bouw,
  L: CarShape,
  s: number,
  x: number,
  y: number,
  w: number,
  h: number,
  kleur: Vec3 = [1.6, 0.06, 0.05],
): void {
  const z = L.achterZ(x, y);
  bol(b.m, s * x, y, z + 0.012, w, h, 0.03, ZWART, 12, 5);
  bol(b.m, s * x, y, z - 0.006, 0.88 * w, 0.6 * h, 0.022, kleur, 12, 5);
  const punt = (px: number): Vec3 => [s * px, y + 0.15 * h, L.achterZ(px, y) - 0.012];
  buis(b.m, [punt(x - 0.8 * w), punt(x + 0.8 * w)], 0.008, 5, [2.2, 0.2, 0.15]);
}

/** Rim along a wheel's arch on both sides, where the arch lies in the flank. */
export function boogrand(
  b: Bouw,
  L: CarShape,
  w: Pick<BodyWheel, 'z'> & Partial<BodyWheel>,
  kleur: Vec3,
  dik = 0.016,
): void {
  const wx = w.x ?? 0.93;
  const wy = w.y ?? 0.42;
  const r = (w.r ?? 0.5) + 0.01;
  const stukken: Vec3[][] = [[]];
  for (let i = 0; i <= 18; i++) {
    const a = (0.12 + (i / 18) * 0.76) * Math.PI;
    const z = w.z + r * Math.cos(a);
    const y = wy + r * Math.sin(a);
    const x = L.zijX(Math.max(0.25, y - 0.02), z);
    if (x <= wx - 0.12 || y > L.bovenY(wx - 0.05, z) - 0.015) stukken.push([]);
    else stukken[stukken.length - 1].push([x + 0.004, y, z]);
  }
  for (const stuk of stukken) {
    if (stuk.length < 2) continue;
    for (const s of ZIJDEN) {
      buis(
        b.m,
        stuk.map(([x, y, z]): Vec3 => [s * x, y, z]),
        dik,
        6,
        kleur,
      );
    }
  }
}

/** Thin blade under the nose that follows its outline and stands out by `uit`. */
export function splitter(
  b: Bouw,
  L: CarShape,
  y0: number,
  y1: number,
  uit: number,
  maxX: number,
  zAchter: number,
  kleur: Vec3,
): void {
  const stappen = 28;
  const rand = (i: number): { x: number; z: number } => {
    const x = -maxX + (2 * maxX * i) / stappen;
    const t = Math.abs(x) / maxX;
    const neus = L.voorZ(0.97 * Math.abs(x), y1 + 0.06) + uit * (1 - 0.6 * t * t);
    return { x, z: Math.max(zAchter + 0.05, neus) };
  };
  const midden: Vec3 = [0, (y0 + y1) / 2, zAchter];
  for (let i = 0; i < stappen; i++) {
    const p = rand(i);
    const q = rand(i + 1);
    const plaat = (y: number, k: Vec3) =>
      face(b.m, [p.x, y, zAchter], [q.x, y, zAchter], [q.x, y, q.z], [p.x, y, p.z], k, midden);
    plaat(y1, kleur);
    plaat(y0, mulc(kleur, 0.7));
    face(b.m, [p.x, y0, p.z], [q.x, y0, q.z], [q.x, y1, q.z], [p.x, y1, p.z], kleur, midden);
  }
  for (const { x, z } of [rand(0), rand(stappen)]) {
    face(b.m, [x, y0, zAchter], [x, y0, z], [x, y1, z], [x, y1, zAchter], kleur, midden);
  }
}

/** Rear wing from its leading edge z0 back to z1, with an end plate on each side. */
export function vleugel(
  b: Bouw,
  z0: number,
  z1: number,
  y: number,
  span: number,
  kleur: Vec3,
  eind: Vec3 = kleur,
): void {
  if (b.opties.geenVleugel) return;
  const blad: ZijPunt[] = [
    [z0, y],
    [z0 - 0.15, y + 0.05],
    [z1, y + 0.03],
    [z1 - 0.02, y - 0.03],
    [z0 - 0.17, y - 0.03],
  ];
  prisma(b.m, blad, -span, span, kleur);
  const plaat: ZijPunt[] = [
    [z0 + 0.03, y - 0.1],
    [z0 + 0.03, y + 0.11],
    [z1 - 0.04, y + 0.11],
    [z1 - 0.04, y - 0.12],
  ];
  for (const s of ZIJDEN) prisma(b.m, plaat, s * span - 0.012, s * span + 0.012, eind);
}

/** Whether a point of the front or rear view lies in a region. */
export type Gebied = (x: number, y: number) => boolean;

export const inPoly =
  (punten: readonly (readonly [x: number, y: number])[]): Gebied =>
  (x, y) => {
    let binnen = false;
    punten.forEach(([ax, ay], i) => {
      const [bx, by] = punten[(i + 1) % punten.length];
      if (ay > y !== by > y && ax + ((bx - ax) * (y - ay)) / (by - ay) > x) binnen = !binnen;
    });
    return binnen;
  };

export const inRondRechthoek =
  (cx: number, cy: number, hw: number, hh: number, r: number): Gebied =>
  (x, y) => {
    const dx = Math.abs(x - cx) - hw + r;
    const dy = Math.abs(y - cy) - hh + r;
    return dx <= r && dy <= r && (dx <= 0 || dy <= 0 || Math.hypot(dx, dy) <= r);
  };

/** Grille in the part of a rectangle that a region covers, 6 mm in front of the skin. */
export interface Rooster {
  binnen: Gebied;
  x: readonly [number, number];
  y: readonly [number, number];
  rand?: Vec3;
  randDik?: number;
}

export function roosterPaneel(b: Bouw, L: CarShape, r: Rooster): void {
  const plek = (x: number, y: number): Vec3 => [x, y, L.voorZ(x, y) + 0.006];
  const [x0, x1] = r.x;
  const [y0, y1] = r.y;
  const [nx, ny] = [30, 14];
  const px = (i: number) => x0 + ((x1 - x0) * i) / nx;
  const py = (j: number) => y0 + ((y1 - y0) * j) / ny;
  for (let i = 0; i < nx; i++) {
    for (let j = 0; j < ny; j++) {
      const hoeken = [
        [px(i), py(j)],
        [px(i + 1), py(j)],
        [px(i + 1), py(j + 1)],
        [px(i), py(j + 1)],
      ];
      if (!hoeken.every(([x, y]) => r.binnen(x, y))) continue;
      const [a, c, d, e] = hoeken.map(([x, y]) => plek(x, y));
      face(b.m, a, c, d, e, ROOSTER, [a[0], a[1], a[2] - 1]);
    }
  }
  if (!r.rand) return;
  const cx = (x0 + x1) / 2;
  const cy = (y0 + y1) / 2;
  const omtrek: Vec3[] = [];
  for (let k = 0; k <= 64; k++) {
    const a = (k / 64) * 2 * Math.PI;
    let lo = 0;
    let hi = Math.max(x1 - x0, y1 - y0);
    for (let q = 0; q < 18; q++) {
      const h = (lo + hi) / 2;
      if (r.binnen(cx + h * Math.cos(a), cy + h * Math.sin(a))) lo = h;
      else hi = h;
    }
    omtrek.push(plek(cx + lo * Math.cos(a), cy + lo * Math.sin(a)));
  }
  buis(b.m, omtrek, r.randDik ?? 0.012, 6, r.rand);
}

/** Slats of a vent in the flank, from z0 back to z1, upward from y0. */
export function kieuwen(
  b: Bouw,
  L: CarShape,
  s: number,
  z0: number,
  z1: number,
  y0: number,
  n: number,
  kleur: Vec3,
): void {
  for (let k = 0; k < n; k++) {
    const y = y0 + 0.06 * k;
    const x = L.zijX(y, (z0 + z1) / 2);
    zijDoos(b, s, [x - 0.02, x + 0.004], [y, y + 0.028], [z1, z0], kleur);
  }
}

/** Exhaust tip that points backward. */
export function uitlaat(
  b: Bouw,
  x: number,
  y: number,
  z: number,
  r: number,
  kleur: Vec3 = [0.62, 0.6, 0.58],
): void {
  if (b.opties.geenUitlaat) return;
  const lijn = (voor: number, achter: number): Vec3[] => [
    [x, y, z + voor],
    [x, y, z + achter],
  ];
  buis(b.m, lijn(0.2, -0.02), r, 16, kleur);
  buis(b.m, lijn(-0.005, -0.025), 0.8 * r, 16, [0.015, 0.015, 0.015]);
}

/** Arched flare over a wheel at (zc, yc), between two radii. */
export function wielkast(
  b: Bouw,
  zc: number,
  yc: number,
  r0: number,
  r1: number,
  x0: number,
  x1: number,
  kleur: Vec3,
): void {
  const punt = (r: number, i: number): ZijPunt => {
    const a = (0.06 + (i / 9) * 0.88) * Math.PI;
    return [zc + r * Math.cos(a), yc + r * Math.sin(a)];
  };
  for (let i = 0; i < 9; i++) {
    const blok = [punt(r0, i), punt(r1, i), punt(r1, i + 1), punt(r0, i + 1)];
    prisma(b.m, blok, x0, x1, kleur, mulc(kleur, 0.85));
  }
}

/** Thin ring that faces forward. */
export function ringBuis(
  b: Bouw,
  cx: number,
  cy: number,
  cz: number,
  r: number,
  n: number,
  kleur: Vec3,
  dik = 0.01,
): void {
  const punten = Array.from({ length: n + 1 }, (_, i): Vec3 => {
    const a = (i / n) * 2 * Math.PI;
    return [cx + r * Math.cos(a), cy + r * Math.sin(a), cz];
  });
  buis(b.m, punten, dik, 5, kleur);
}
