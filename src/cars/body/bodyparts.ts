import { mulc, type Vec3 } from '../../core/math';
import { bol, doos } from '../../core/mesh';
import { type BodyDef, type CarMeshData, type Lijf, lijf, wielkasten } from './bodygen';
import { buis, face, type LoftSection, loft, prisma, type ZijPunt } from './primitives';
import {
  type Blik,
  binnen,
  cirkel,
  lijn,
  naarMesh,
  neemUit,
  type Omtrek,
  type Punt,
  rond,
  type Stof,
  verdiep,
  verf,
} from './skin';

/** How a body is built: without the parts that the player replaced in the workshop, and how finely. */
export interface CarOpties {
  geenVleugel?: boolean;
  geenUitlaat?: boolean;
  /** fewer faces, for cars that are only seen from some metres away */
  grof?: boolean;
}

/** One car while it is being built. */
export interface Bouw {
  m: CarMeshData;
  /** paint and accent */
  body: Vec3;
  acc: Vec3;
  opties: CarOpties;
}

/** A closed car: a skin in which things can be cut, and the solid parts around it. */
export interface Carrosserie extends Bouw, Lijf {}

/**
 * Fixed colours. Whoever repaints a body tells glass, carbon and grille apart by these very values:
 * lamp covers are glass too.
 */
export const CARBON: Vec3 = [0.07, 0.075, 0.09];
export const CARBON2: Vec3 = [0.12, 0.125, 0.145];
export const ZWART: Vec3 = [0.025, 0.025, 0.028];
export const CHROOM: Vec3 = [0.86, 0.87, 0.9];
export const ROOSTER: Vec3 = [0.021, 0.021, 0.021];
export const LAMPGLAS: Vec3 = [0.03, 0.035, 0.06];
export const WIT: Vec3 = [2.2, 2.2, 2.1];
export const ROOD: Vec3 = [1.7, 0.07, 0.05];
export const AMBER: Vec3 = [2, 0.8, 0.1];

/** The sides of a car, as a factor for x. */
export const ZIJDEN = [-1, 1] as const;

/** Starts a closed car: its skin with the wheel arches cut out and the underside darkened. */
export function begin(b: Bouw, def: BodyDef): Carrosserie {
  const c = { ...b, ...lijf(def, b.body, b.opties.grof) };
  c.m.vorm = c.vorm;
  wielkasten(c);
  verf(c.huid, [(q) => -0.8 - q.n[1]], 'trim', ZWART);
  return c;
}

/** Puts the skin into the mesh once everything has been cut. */
export const klaar = (c: Carrosserie): void => naarMesh(c.m, c.huid);

const WEG: Record<Blik, Vec3> = {
  voor: [0, 0, -1],
  achter: [0, 0, 1],
  zij: [-1, 0, 0],
  boven: [0, -1, 0],
};

export interface Vlek {
  stof?: Stof;
  kleur: Vec3;
  /** sunk into the body (m) */
  diep?: number;
  wand?: Vec3;
  /** frame around it: colour and width */
  rand?: Vec3;
  randDik?: number;
  /** corners rounded over this distance */
  rond?: number;
  /** materials in which it may lie */
  op?: readonly Stof[];
}

/** A region of the skin within a convex outline: a lamp, a grille, a vent, a panel. */
export function vlek(c: Carrosserie, blik: Blik, omtrek: Omtrek, v: Vlek): void {
  const lijnen = v.rond ? rond(omtrek, v.rond) : omtrek;
  if (v.rand) verf(c.huid, binnen(blik, lijnen, v.randDik ?? 0.012), 'trim', v.rand, v.op);
  const gebied = neemUit(c.huid, binnen(blik, lijnen), v.rand ? ['trim'] : v.op);
  const stof = v.stof ?? 'trim';
  if (v.diep) {
    const weg = mulc(WEG[blik], v.diep);
    verdiep(c.huid, gebied, () => weg, stof, v.kleur, v.wand ?? v.rand ?? ZWART);
  } else {
    for (const vlak of gebied) c.huid.push({ ...vlak, stof, kleur: v.kleur });
  }
}

/** Gap between two panels. */
export const naad = (c: Carrosserie, blik: Blik, punten: Omtrek, breed = 0.008): void =>
  lijn(c.huid, blik, punten, breed, 'trim', [0.012, 0.012, 0.014]);

/** Line of light in a lamp, or a strip of trim in paint. */
export const strook = (
  c: Carrosserie,
  blik: Blik,
  punten: Omtrek,
  breed: number,
  kleur: Vec3,
  op: readonly Stof[] = ['trim', 'glas'],
): void => lijn(c.huid, blik, punten, breed, 'licht', kleur, op);

/** A box given on the +x side, on both sides. */
export function zijDozen(
  b: Bouw,
  x: readonly [number, number],
  y: readonly [number, number],
  z: readonly [number, number],
  kleur: Vec3,
): void {
  doos(b.m, x[0], y[0], z[0], x[1], y[1], z[1], kleur);
  doos(b.m, -x[1], y[0], z[0], -x[0], y[1], z[1], kleur);
}

/** Door mirrors on arms that stand on the body at (x, z); their glass looks back. */
export function spiegels(
  c: Carrosserie,
  [x, z]: readonly [number, number],
  uit: number,
  hoog: number,
  kleur: Vec3,
): void {
  const y = c.vorm.bovenY(x, z);
  const my = y + hoog;
  for (const s of ZIJDEN) {
    const arm: Vec3[] = [
      [s * (x - 0.01), y - 0.02, z],
      [s * (x + uit * 0.4), y + hoog * 0.55, z],
      [s * (x + uit - 0.03), my - 0.02, z - 0.01],
    ];
    buis(c.m, arm, 0.015, 6, ZWART);
    const kap = (dz: number, w: number, h: number): LoftSection => {
      return { z: z + dz, cx: s * (x + uit), cy: my, w, h, n: 2.7 };
    };
    const secties = [kap(-0.06, 0.096, 0.054), kap(-0.035, 0.104, 0.061), kap(0.01, 0.098, 0.055)];
    secties.push(kap(0.045, 0.074, 0.038), kap(0.06, 0.04, 0.018));
    loft(c.m, secties, 20, () => kleur, CHROOM, kleur);
  }
}

/** Trim around the wheel arches: a rim, and a flat band of the given width in the flank. */
export function boogranden(c: Carrosserie, kleur: Vec3, dik = 0.012, band = 0): void {
  for (const w of c.def.wielen) {
    if (band) {
      const ring = ({ p: [, y, z] }: Punt): number => w.r + band - Math.hypot(y - w.y, z - w.z);
      verf(c.huid, [ring, (q) => -1 - q.s, (q) => q.p[0] - w.x + 0.2], 'trim', kleur);
    }
    const punten: Vec3[] = [];
    for (let i = 0; i <= 32; i++) {
      const a = (-0.16 + (i / 32) * 1.32) * Math.PI;
      const z = w.z + w.r * Math.cos(a);
      const y = w.y + w.r * Math.sin(a);
      const x = c.vorm.zijX(y, z);
      if (x > w.x - 0.2) punten.push([x, y, z]);
    }
    for (const s of ZIJDEN) {
      buis(
        c.m,
        punten.map(([x, y, z]): Vec3 => [s * x, y, z]),
        dik,
        6,
        kleur,
      );
    }
  }
}

/** Handle in a door: a bar over a dark hollow. */
export function greep(c: Carrosserie, z: number, y: number, kleur: Vec3 = ZWART): void {
  const omtrek: Omtrek = [
    [z - 0.05, y - 0.018],
    [z + 0.05, y - 0.018],
    [z + 0.05, y + 0.012],
    [z - 0.05, y + 0.012],
  ];
  vlek(c, 'zij', omtrek, { kleur: ZWART, rond: 0.012, diep: 0.012 });
  for (const s of ZIJDEN) {
    const bar = [-0.085, -0.06, 0, 0.06, 0.085].map((dz, i): Vec3 => {
      const uit = i === 0 || i === 4 ? -0.004 : 0.012;
      return [s * (c.vorm.zijX(y, z + dz) + uit), y, z + dz];
    });
    buis(c.m, bar, 0.0095, 8, kleur);
  }
}

/** Round lamp in the skin with a rim; a sunk bowl with a bright lens. */
export function rondeLamp(
  c: Carrosserie,
  blik: Blik,
  x: number,
  y: number,
  r: number,
  licht: Vec3,
  rand: Vec3,
): void {
  vlek(c, blik, cirkel(x, y, r), { kleur: LAMPGLAS, rand, randDik: 0.2 * r, diep: 0.012 });
  vlek(c, blik, cirkel(x, y, 0.66 * r), { stof: 'licht', kleur: licht, op: ['trim'] });
}

/** Sill that closes the gap between the wheels, from the underside outward. */
export function drempels(c: Carrosserie, y0: number, y1: number, uit: number, kleur: Vec3): void {
  const [voor, achter] = [c.def.wielen[0], c.def.wielen[c.def.wielen.length - 1]];
  const z1 = voor.z - voor.r - 0.01;
  const z0 = achter.z + achter.r + 0.01;
  const n = 16;
  const rand = (i: number): { x: number; z: number } => {
    const z = z0 + ((z1 - z0) * i) / n;
    return { x: c.vorm.zijX(y1 + 0.03, z) + uit, z };
  };
  for (const s of ZIJDEN) {
    for (let i = 0; i < n; i++) {
      const [p, q] = [rand(i), rand(i + 1)];
      const binnenX = 0.6;
      const ref: Vec3 = [s * binnenX, (y0 + y1) / 2, (p.z + q.z) / 2];
      const vlak = (
        ax: number,
        ay: number,
        bx: number,
        by: number,
        cx: number,
        cy: number,
        dx: number,
        dy: number,
        k: Vec3,
      ) =>
        face(
          c.m,
          [s * ax, ay, p.z],
          [s * bx, by, q.z],
          [s * cx, cy, q.z],
          [s * dx, dy, p.z],
          k,
          ref,
        );
      vlak(p.x, y0, q.x, y0, q.x, y1, p.x, y1, kleur);
      vlak(p.x, y1, q.x, y1, q.x - uit - 0.02, y1 + 0.025, p.x - uit - 0.02, y1 + 0.025, kleur);
      vlak(binnenX, y0, binnenX, y0, q.x, y0, p.x, y0, mulc(kleur, 0.6));
    }
    for (const { x, z } of [rand(0), rand(n)]) {
      const ref: Vec3 = [s * x, y0, 0];
      face(c.m, [s * 0.6, y0, z], [s * x, y0, z], [s * x, y1, z], [s * 0.6, y1, z], kleur, ref);
    }
  }
}

/** Thin blade under the nose that follows its outline and stands out by `uit`. */
export function splitter(
  c: Carrosserie,
  y0: number,
  y1: number,
  uit: number,
  maxX: number,
  zAchter: number,
  kleur: Vec3,
): void {
  const stappen = 32;
  const rand = (i: number): { x: number; z: number } => {
    const x = -maxX + (2 * maxX * i) / stappen;
    const t = Math.abs(x) / maxX;
    const neus = c.vorm.voorZ(0.97 * Math.abs(x), y1 + 0.08) + uit * (1 - 0.6 * t * t);
    return { x, z: Math.max(zAchter + 0.05, neus) };
  };
  const midden: Vec3 = [0, (y0 + y1) / 2, zAchter];
  for (let i = 0; i < stappen; i++) {
    const p = rand(i);
    const q = rand(i + 1);
    const plaat = (y: number, k: Vec3) =>
      face(c.m, [p.x, y, zAchter], [q.x, y, zAchter], [q.x, y, q.z], [p.x, y, p.z], k, midden);
    plaat(y1, kleur);
    plaat(y0, mulc(kleur, 0.7));
    face(c.m, [p.x, y0, p.z], [q.x, y0, q.z], [q.x, y1, q.z], [p.x, y1, p.z], kleur, midden);
  }
  for (const { x, z } of [rand(0), rand(stappen)]) {
    face(c.m, [x, y0, zAchter], [x, y0, z], [x, y1, z], [x, y1, zAchter], kleur, midden);
  }
}

/** Sloping plate under the tail with upright fins. */
export function diffusor(
  b: Bouw,
  z: readonly [voor: number, achter: number],
  y: readonly [laag: number, hoog: number],
  half: number,
  vinnen: readonly number[],
  kleur: Vec3,
): void {
  const plaat: ZijPunt[] = [
    [z[0], y[0]],
    [z[0], y[0] + 0.05],
    [z[1], y[1] + 0.03],
    [z[1] - 0.02, y[1] - 0.03],
  ];
  prisma(b.m, plaat, -half, half, kleur);
  for (const x of vinnen) {
    const vin: ZijPunt[] = [
      [z[0] - 0.05, y[0] + 0.01],
      [z[1] - 0.02, y[1] - 0.01],
      [z[1] - 0.02, y[0] + 0.01],
    ];
    for (const s of x === 0 ? [1] : ZIJDEN) prisma(b.m, vin, s * x - 0.011, s * x + 0.011, kleur);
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
    [z0 - 0.04, y + 0.028],
    [z0 - 0.15, y + 0.05],
    [z1, y + 0.03],
    [z1 - 0.02, y - 0.012],
    [z0 - 0.17, y - 0.018],
    [z0 - 0.04, y - 0.012],
  ];
  prisma(b.m, blad, -span, span, kleur);
  const plaat: ZijPunt[] = [
    [z0 + 0.03, y - 0.08],
    [z0 - 0.02, y + 0.1],
    [z1 - 0.04, y + 0.11],
    [z1 - 0.04, y - 0.02],
    [z1 + 0.12, y - 0.12],
  ];
  for (const s of ZIJDEN) prisma(b.m, plaat, s * span - 0.012, s * span + 0.012, eind);
}

/** Frame, axles and differentials of a car that stands high on its wheels. */
export function onderstel(c: Carrosserie, y: number): void {
  const [voor, achter] = [c.def.z1 - 0.25, c.def.z0 + 0.25];
  zijDozen(c, [0.34, 0.46], [y - 0.12, y + 0.04], [achter, voor], ZWART);
  for (const w of c.def.wielen) {
    const as: Vec3[] = [
      [-w.x, w.y, w.z],
      [w.x, w.y, w.z],
    ];
    buis(c.m, as, 0.055, 10, CARBON2);
    bol(c.m, 0.12, w.y, w.z, 0.15, 0.14, 0.15, CARBON2, 14, 8);
  }
  const cardan: Vec3[] = [
    [0.12, c.def.wielen[0].y + 0.05, voor - 0.6],
    [0.12, c.def.wielen[0].y + 0.05, achter + 0.6],
  ];
  buis(c.m, cardan, 0.04, 8, CARBON2);
}

/** Wheel that is carried along; it lies against `plek` and faces along `as`. */
export function reservewiel(
  b: Bouw,
  plek: Vec3,
  as: Vec3,
  r: number,
  dik: number,
  velg: Vec3,
): void {
  const punt = (d: number): Vec3 => [plek[0] + as[0] * d, plek[1] + as[1] * d, plek[2] + as[2] * d];
  // Rings of the outline: depth, radius, colour of the band up to the next one.
  const profiel: readonly (readonly [number, number, Vec3])[] = [
    [0, 0.9 * r, ZWART],
    [0.15 * dik, r, ZWART],
    [0.82 * dik, r, ZWART],
    [0.97 * dik, 0.93 * r, ZWART],
    [dik, 0.8 * r, ZWART],
    [0.93 * dik, 0.6 * r, velg],
    [0.8 * dik, 0.56 * r, velg],
    [0.86 * dik, 0.2 * r, velg],
    [0.98 * dik, 0.17 * r, velg],
    [dik, 0, velg],
  ];
  const ligt = as[1] !== 0;
  const opRing = (d: number, straal: number, i: number): Vec3 => {
    const a = (i / 32) * 2 * Math.PI;
    const [x, y, z] = punt(d);
    const [u, v] = [straal * Math.cos(a), straal * Math.sin(a)];
    return ligt ? [x + u, y, z + v] : [x + u, y + v, z];
  };
  const ring = (k: number, i: number): Vec3 => opRing(profiel[k][0], profiel[k][1], i);
  for (let k = 0; k < profiel.length - 1; k++) {
    for (let i = 0; i < 32; i++) {
      const hoek: [Vec3, Vec3, Vec3] = [ring(k, i), ring(k, i + 1), ring(k + 1, i + 1)];
      const vierde = k === profiel.length - 2 ? null : ring(k + 1, i);
      // The outline runs from the back over the tread to the front: outside lies to its left.
      const [[d0, r0, kleur], [d1, r1]] = [profiel[k], profiel[k + 1]];
      const achter = opRing((d0 + d1) / 2 + (r1 - r0), (r0 + r1) / 2 - (d1 - d0), i + 0.5);
      face(b.m, ...hoek, vierde, kleur, achter);
    }
  }
}

/**
 * Spoiler along the rear edge of a deck or a roof: it grows out of the surface at z0 and ends at z1,
 * `hoog` above where it began, lower toward the sides.
 */
export function lip(
  c: Carrosserie,
  [z0, z1]: readonly [number, number],
  half: number,
  hoog: number,
  kleur: Vec3,
): void {
  if (c.opties.geenVleugel) return;
  const n = 20;
  /** Front edge, rear edge above and below, and where the underside begins. */
  const snede = (i: number): [Vec3, Vec3, Vec3, Vec3] => {
    const x = -half + (2 * half * i) / n;
    const t = 1 - (Math.abs(x) / half) ** 6;
    const y = c.vorm.bovenY(x, z0);
    const achter = z1 + 0.06 * (1 - t) + 0.12 * x * x;
    return [
      [x, y - 0.004, z0],
      [x, y + hoog * t, achter],
      [x, y + hoog * t - 0.035, achter + 0.01],
      [x, y - 0.04, z0],
    ];
  };
  for (let i = 0; i < n; i++) {
    const [a, b] = [snede(i), snede(i + 1)];
    const midden: Vec3 = [a[0][0], a[0][1], (z0 + z1) / 2];
    face(c.m, a[0], b[0], b[1], a[1], kleur, [midden[0], midden[1] - 0.5, midden[2]]);
    face(c.m, a[1], b[1], b[2], a[2], mulc(kleur, 0.8), midden);
    face(c.m, a[2], b[2], b[3], a[3], mulc(kleur, 0.7), [midden[0], midden[1] + 0.5, midden[2]]);
  }
  for (const i of [0, n]) face(c.m, ...snede(i), mulc(kleur, 0.8), [0, c.vorm.bovenY(0, z0), z0]);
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
  const roet: Vec3 = [0.015, 0.015, 0.015];
  const wand = 0.84 * r;
  const zijden = b.opties.grof ? 12 : 18;
  const punt = (i: number, straal: number, dz: number): Vec3 => {
    const a = (i / zijden) * 2 * Math.PI;
    return [x + straal * Math.cos(a), y + straal * Math.sin(a), z + dz];
  };
  for (let i = 0; i < zijden; i++) {
    /** A band of the pipe between two rings; it looks away from `ref`. */
    const band = (r0: number, z0: number, r1: number, z1: number, k: Vec3, ref: Vec3) =>
      face(b.m, punt(i, r0, z0), punt(i + 1, r0, z0), punt(i + 1, r1, z1), punt(i, r1, z1), k, ref);
    band(r, 0.2, r, -0.03, kleur, [x, y, z]);
    band(r, -0.03, wand, -0.03, kleur, [x, y, z]);
    band(wand, -0.03, wand, 0.02, roet, punt(i + 0.5, 2 * r, 0));
    face(b.m, punt(i, wand, 0.02), punt(i + 1, wand, 0.02), [x, y, z + 0.02], null, roet, [
      x,
      y,
      0,
    ]);
  }
}

/** Thin ring that faces forward. */
export function ringBuis(
  b: Bouw,
  cx: number,
  cy: number,
  cz: number,
  r: number,
  kleur: Vec3,
  dik = 0.01,
): void {
  const punten = Array.from({ length: 25 }, (_, i): Vec3 => {
    const a = (i / 24) * 2 * Math.PI;
    return [cx + r * Math.cos(a), cy + r * Math.sin(a), cz];
  });
  buis(b.m, punten, dik, 6, kleur);
}
