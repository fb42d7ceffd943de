/** The shapes of trees, bushes, grass and flowers. */

import { hex2rgb3, mixc, mulc, V3, type Vec3 } from '../../core/math';
import { leegMesh, type MeshData } from '../../core/mesh';
import { rng } from '../../core/noise';
import { kwaliteit } from '../../core/quality';
import { driehoek, type Klont, klont, punt, staaf } from '../base/shapes';

/** Trunks start this far under the ground, so that none floats on a slope (m). */
const WORTEL = -0.5;

/** Half the distance between the two sides of a leaf (m). */
const BLAD_DIK = 0.006;

const VOL = 2 * Math.PI;

/** Base height, radius and height of the needle layers of a pine (m), from low to high. */
const NAALDLAGEN = [
  [1.0, 2.35, 2.2],
  [2.0, 2.0, 2.1],
  [3.0, 1.65, 1.95],
  [3.95, 1.3, 1.8],
  [4.85, 0.95, 1.6],
  [5.7, 0.55, 1.35],
] as const;

/** The same for the simple pine of the lowest quality. */
const NAALDLAGEN_LAAG = [
  [1.2, 2.1, 3.2],
  [2.7, 1.65, 2.8],
  [4.1, 1.15, 2.4],
  [5.4, 0.6, 1.7],
] as const;

/**
 * One layer of branches: a star of hanging tips. The hollows between the branches and the part
 * under the next layer are darker, which gives the tree its depth.
 */
function naaldlaag(
  m: MeshData,
  [y, r, h]: readonly [number, number, number],
  c: Vec3,
  licht: number,
  takken: number,
  r1: () => number,
): void {
  const draai = r1() * VOL;
  const rand: Vec3[] = [];
  const hoek: number[] = [];
  const n = takken * 2;
  for (let i = 0; i < n; i++) {
    const a = draai + (i / n) * VOL;
    const tak = i % 2 === 0;
    const straal = r * (tak ? 0.9 + 0.2 * r1() : 0.62);
    rand.push([Math.cos(a) * straal, tak ? y - 0.32 : y + 0.12, Math.sin(a) * straal]);
    hoek.push(a);
  }
  const top: Vec3 = [0, y + h, 0];
  const punten = [mulc(c, licht * 1.06), mulc(c, licht * 0.66)];
  const kern = mulc(c, licht * 0.72);
  const normaal = (a: number): Vec3 => V3.norm([Math.cos(a) * h, r * 0.9, Math.sin(a) * h]);
  for (let i = 0; i < n; i++) {
    const j = (i + 1) % n;
    const a0 = hoek[i];
    const a1 = a0 + VOL / n;
    driehoek(
      m,
      [rand[i], top, rand[j]],
      [normaal(a0), normaal((a0 + a1) / 2), normaal(a1)],
      [punten[i % 2], kern, punten[j % 2]],
    );
  }
}

/** A pine with six layers of needles. */
export function denV65(c: Vec3 = hex2rgb3('#2e6b3a')): MeshData {
  const m = leegMesh();
  const r = rng(Math.round((c[0] + 3 * c[1] + 7 * c[2]) * 1000));
  const stam = hex2rgb3('#5a3d26');
  staaf(m, [0, WORTEL, 0], [0, 2.6, 0], 0.27, 0.18, 6, mulc(stam, 0.8), stam);
  for (const [j, laag] of NAALDLAGEN.entries()) {
    naaldlaag(m, laag, c, 0.84 + 0.09 * j, j < 4 ? 8 : 6, r);
  }
  m._mat = 'naald';
  return m;
}

/** A pine; on the lowest quality the simple one. */
export const den = (c: Vec3 = hex2rgb3('#2e6b3a')): MeshData =>
  kwaliteit() === 'laag' ? denVer(c) : denV65(c);

/** A pine of four plain cones, for far away. */
export function denVer(c: Vec3 = hex2rgb3('#2e6b3a')): MeshData {
  const m = leegMesh();
  const stam = hex2rgb3('#5a3d26');
  staaf(m, [0, WORTEL, 0], [0, 1.7, 0], 0.24, 0.2, 5, stam);
  NAALDLAGEN_LAAG.forEach(([y, r, h], j) => {
    const licht = 0.86 + 0.12 * j;
    const top: Vec3 = [0, y + h, 0];
    for (let i = 0; i < 6; i++) {
      const a0 = ((i + j * 0.5) / 6) * VOL;
      const a1 = a0 + VOL / 6;
      const op = (a: number): Vec3 => [Math.cos(a) * r, y, Math.sin(a) * r];
      const nrm = (a: number): Vec3 => V3.norm([Math.cos(a) * h, r, Math.sin(a) * h]);
      const rand = mulc(c, licht);
      driehoek(
        m,
        [op(a0), top, op(a1)],
        [nrm(a0), nrm((a0 + a1) / 2), nrm(a1)],
        [rand, mulc(rand, 0.7), rand],
      );
    }
  });
  return m;
}

/** Centre x, y, z and size of the lumps that make a broadleaf crown (m). */
const KROON = [
  [0, 3.7, 0, 2.1],
  [1.4, 4.1, 0.5, 1.6],
  [-1.2, 4.3, -0.6, 1.55],
  [0.5, 4.5, -1.3, 1.45],
  [-0.6, 4.2, 1.3, 1.5],
  [0.2, 5.4, 0.1, 1.35],
  [1.1, 5.0, -0.7, 1.15],
  [-1.0, 5.2, 0.6, 1.1],
] as const;
const KROON_LAAG = [
  [0, 3.7, 0, 2.2],
  [1.1, 4.5, 0.4, 1.6],
  [-0.8, 4.9, -0.5, 1.5],
] as const;

const inKlont = (k: Klont, p: Vec3, marge: number): boolean =>
  ((p[0] - k.x) / k.rx) ** 2 + ((p[1] - k.y) / k.ry) ** 2 + ((p[2] - k.z) / k.rz) ** 2 <
  marge * marge;

type Lomp = readonly [x: number, y: number, z: number, maat: number];

/** Directions spread evenly over a ball, so that no side stays bare. */
function rondom(aantal: number, k: number): Vec3 {
  const op = 1 - (2 * (k + 0.5)) / aantal;
  const plat = Math.sqrt(1 - op * op);
  const a = k * 2.39996;
  return [plat * Math.cos(a), op, plat * Math.sin(a)];
}

/**
 * A thin leaf that is lit the same from both sides: two faces a hair apart, each seen from its own
 * side only.
 */
export function blad(
  m: MeshData,
  punten: readonly Vec3[],
  licht: Vec3,
  kleuren: readonly Vec3[],
): void {
  const dik = V3.norm(V3.cross(V3.sub(punten[1], punten[0]), V3.sub(punten[2], punten[0])));
  for (const kant of [1, -1]) {
    const s = m.p.length / 3;
    punten.forEach((p, k) => {
      const d = kant * BLAD_DIK;
      m.p.push(p[0] + dik[0] * d, p[1] + dik[1] * d, p[2] + dik[2] * d);
      m.n.push(...licht);
      m.c.push(...kleuren[k]);
    });
    for (let k = 2; k < punten.length; k++) {
      if (kant > 0) m.i.push(s, s + k - 1, s + k);
      else m.i.push(s, s + k, s + k - 1);
    }
  }
}

/**
 * Foliage: sprays of leaves over a few large lumps. Light falls from above, so the underside of
 * each lump and of the whole crown is darker; all faces take their light from the crown as a whole.
 */
export function loof(
  m: MeshData,
  lompen: readonly Lomp[],
  c: Vec3,
  seed: number,
  bladeren: number,
): void {
  const r = rng(seed);
  const onder = Math.min(...lompen.map(([, y, , s]) => y - 0.95 * s));
  const boven = Math.max(...lompen.map(([, y, , s]) => y + 0.95 * s));
  const midden = onder + (boven - onder) * 0.3;
  const groot = lompen.map(([x, y, z, maat], nr): Klont => {
    const schijn = 0.9 + r() * 0.2;
    const s = maat * (0.92 + r() * 0.16);
    return {
      x,
      y,
      z,
      rx: s,
      ry: 0.88 * s,
      rz: s,
      seg: 6,
      ring: 4,
      ruw: 0.08,
      seed: seed + nr,
      kleur: (op, p) => {
        const hoog = (p[1] - onder) / (boven - onder);
        const f = schijn * (0.42 + 0.5 * hoog + 0.14 * op);
        return mixc(mulc(c, f), [f * 0.5, f * 0.52, f * 0.1], 0.22 * hoog);
      },
    };
  });
  for (const k of groot) {
    k.binnen = (p) => groot.some((q) => q !== k && inKlont(q, p, 0.9));
    klont(m, k);
    for (let t = 0; t < bladeren; t++) {
      const n = rondom(bladeren, t);
      const schijn = 0.8 + 0.45 * r();
      const draai = r() * VOL;
      const s = k.rx * (0.26 + 0.12 * r());
      const f = 1 + 0.1 * r();
      const kantel = r() - 0.5;
      const p: Vec3 = [k.x + n[0] * k.rx * f, k.y + n[1] * k.ry * f, k.z + n[2] * k.rz * f];
      if (groot.some((q) => q !== k && inKlont(q, p, 1))) continue;
      const u = V3.norm(V3.cross(Math.abs(n[1]) > 0.9 ? [1, 0, 0] : [0, 1, 0], n));
      const v = V3.cross(n, u);
      const hoek = (g: number, lang: number, uit: number): Vec3 => {
        const ca = Math.cos(draai + g) * s * lang;
        const sa = Math.sin(draai + g) * s * lang;
        return [
          p[0] + u[0] * ca + v[0] * sa + n[0] * uit * s,
          p[1] + u[1] * ca + v[1] * sa + n[1] * uit * s,
          p[2] + u[2] * ca + v[2] * sa + n[2] * uit * s,
        ];
      };
      const licht = V3.norm([p[0] * 0.7 + n[0], p[1] - midden + n[1], p[2] * 0.7 + n[2]]);
      const kleur = mulc(k.kleur(n[1], p), schijn);
      const donker = mulc(kleur, 0.8);
      blad(
        m,
        [hoek(0, 1.2, kantel), hoek(1.2, 0.85, 0.25), hoek(3.2, 1, -kantel), hoek(4.9, 0.85, 0.2)],
        licht,
        [mulc(kleur, 1.1), kleur, donker, kleur],
      );
    }
  }
}

/** A broadleaf tree with a full crown. */
export function loofboomV65(c: Vec3 = hex2rgb3('#4f8f2f')): MeshData {
  const m = leegMesh();
  const stam = hex2rgb3('#62452c');
  staaf(m, [0, WORTEL, 0], [0.05, 3, 0], 0.34, 0.2, 7, mulc(stam, 0.75), stam);
  staaf(m, [0, 1.7, 0], [1.1, 3.6, 0.4], 0.13, 0.07, 5, stam);
  staaf(m, [0, 1.9, 0], [-0.9, 3.7, -0.5], 0.12, 0.06, 5, stam);
  const seed = Math.round((5 * c[0] + 11 * c[1] + 3 * c[2]) * 1000) + 3;
  loof(m, KROON, c, seed, 26);
  m._mat = 'blad';
  return m;
}

/** A broadleaf tree; on the lowest quality the simple one. */
export const loofboom = (c: Vec3 = hex2rgb3('#4f8f2f')): MeshData =>
  kwaliteit() === 'laag' ? loofboomVer(c) : loofboomV65(c);

/** A broadleaf tree whose crown has three lumps, for far away. */
export function loofboomVer(c: Vec3 = hex2rgb3('#4f8f2f')): MeshData {
  const m = leegMesh();
  staaf(m, [0, WORTEL, 0], [0, 2.6, 0], 0.3, 0.22, 5, hex2rgb3('#62452c'));
  loof(m, KROON_LAAG, c, 11, 0);
  return m;
}

export function struik(): MeshData {
  const m = leegMesh();
  const lompen = [
    [0, 0.4, 0, 1.0],
    [0.75, 0.42, 0.3, 0.75],
    [-0.55, 0.5, -0.25, 0.72],
  ] as const;
  loof(m, lompen, hex2rgb3('#4a7d2c'), 29, kwaliteit() === 'laag' ? 0 : 20);
  m._mat = 'blad';
  return m;
}

/** A blade of grass: `tip` is where it ends, `voet` half its width at the ground. */
export function halm(
  m: MeshData,
  a: number,
  voet: number,
  tip: Vec3,
  x: number,
  z: number,
  c: Vec3,
): void {
  const dx = -Math.sin(a) * voet;
  const dz = Math.cos(a) * voet;
  const onder = mulc(c, 0.62);
  blad(
    m,
    [
      [x + dx, -0.06, z + dz],
      [x - dx, -0.06, z - dz],
      [x + tip[0], tip[1], z + tip[2]],
    ],
    V3.norm([Math.cos(a) * 0.4, 0.9, Math.sin(a) * 0.4]),
    [onder, onder, mulc(c, 1.12)],
  );
}

/** A clump of marram grass, as tall as a child: three tufts that lean outward. */
export function duingras(): MeshData {
  const m = leegMesh();
  const c = hex2rgb3('#a9ab55');
  for (let k = 0; k < 21; k++) {
    const a = k * 0.9 + (k % 2) * 0.2;
    const pol = (k % 3) * 2.094;
    const ver = 0.62 - (k % 4) * 0.13;
    const hoog = 0.95 + 0.22 * (k % 4);
    halm(
      m,
      a,
      0.07,
      [Math.cos(a) * ver, hoog, Math.sin(a) * ver],
      Math.cos(pol) * 0.32,
      Math.sin(pol) * 0.32,
      mulc(c, 0.78 + 0.14 * (k % 3)),
    );
  }
  return m;
}

/** A tuft of grass in the colour of the theme's lawn. */
export function graspol(theme: { grass: readonly Vec3[] }): MeshData {
  const m = leegMesh();
  const g = mulc(mixc(theme.grass[0], [0.55, 0.75, 0.3], 0.25), 1.15);
  for (let k = 0; k < 9; k++) {
    const a = (k / 9) * VOL + (k % 2) * 0.25;
    const ver = 0.16 + 0.07 * (k % 3);
    const hoog = 0.28 + 0.13 * (k % 3);
    halm(
      m,
      a,
      0.035,
      [Math.cos(a) * ver, hoog, Math.sin(a) * ver],
      Math.cos(a * 2.4) * 0.07,
      Math.sin(a * 2.4) * 0.07,
      mulc(g, 0.85 + 0.1 * (k % 3)),
    );
  }
  return m;
}

const BLOEMKLEUREN: readonly Vec3[] = [
  [0.98, 0.95, 0.9],
  [0.98, 0.85, 0.2],
  [0.85, 0.3, 0.6],
  [0.6, 0.5, 0.95],
];

/** Wild flowers: five heads on their stems. */
export function bloemen(): MeshData {
  const m = leegMesh();
  const steel: Vec3 = [0.3, 0.55, 0.2];
  for (let k = 0; k < 7; k++) {
    const a = 1.3 * k;
    const ver = k % 2 ? 0.45 : 0.22;
    const x = Math.cos(a) * ver;
    const z = Math.sin(a) * ver;
    const y = 0.24 + 0.06 * (k % 3);
    halm(m, a, 0.02, [0, y, 0], x, z, steel);
    halm(m, a + 1.6, 0.03, [0.12, 0.16, 0.05], x, z, steel);
    const kleur = BLOEMKLEUREN[k % 4];
    const hart: Vec3 = [x, y - 0.02, z];
    for (let b = 0; b < 5; b++) {
      const a0 = (b / 5) * VOL;
      const blad = (g: number, r: number, op: number): Vec3 => [
        x + Math.cos(g) * r,
        y + op,
        z + Math.sin(g) * r,
      ];
      punt(m, hart, blad(a0, 0.075, 0.035), blad(a0 + 1.1, 0.075, 0.035), kleur, [x, y - 1, z]);
    }
  }
  return m;
}
