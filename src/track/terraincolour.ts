import { mixc, mulc, smooth01, type Vec3 } from '../core/math';
import { fbm } from '../core/noise';
import type { Bioom, Landscape, Theme } from './types';

const ZAND: Vec3 = [0.9, 0.74, 0.48];
const KADE: Vec3 = [0.55, 0.5, 0.42];
const ROTS: Vec3 = [0.48, 0.46, 0.43];

/** A point of the land: place, height and steepness (0 flat, 1 vertical). */
interface Plek {
  L: Landscape;
  x: number;
  z: number;
  y: number;
  steil: number;
  /** 0..1 patches of some 45 m */
  vlek: number;
}

/** fbm with the size of its patches in metres. */
const ruis = (p: Plek, maat: number, zaad: number, octaven: number): number =>
  fbm(p.x / maat, p.z / maat, zaad, octaven);

/** What a biome makes of the theme's grass `c`; `gras` is its second grass colour. */
const BODEM: Partial<Record<Bioom, (c: Vec3, p: Plek, gras: Vec3) => Vec3>> = {
  duin(_, p, gras) {
    const zand = mixc(ZAND, [0.78, 0.6, 0.38], p.vlek);
    return mixc(zand, gras, 0.85 * smooth01(0.58, 0.72, ruis(p, 70, 51, 3)));
  },
  kust(c, p) {
    const zee = p.L.zeeNiveau ?? -Infinity;
    return p.y < zee + 3.2 ? mixc(c, ZAND, smooth01(zee + 3.2, zee + 1.2, p.y)) : c;
  },
  ijs(_, p) {
    const lava = smooth01(0.6, 0.7, ruis(p, 60, 81, 3));
    const wind = fbm(p.x / 13 + p.z / 40, p.z / 13, 87, 3);
    const schaduw = smooth01(0.35, 0.75, ruis(p, 26, 89, 2));
    let c = mixc([0.98, 0.99, 1], [0.76, 0.84, 0.96], 0.7 * p.vlek + 0.3 * schaduw);
    c = mixc(c, [0.88, 0.93, 1], 0.5 * smooth01(0.45, 0.6, wind));
    if (lava > 0) {
      const mos = smooth01(0.66, 0.74, ruis(p, 30, 83, 2)) * lava;
      c = mixc(c, [0.13, 0.13, 0.15], 0.9 * lava);
      c = mixc(c, [0.42, 0.48, 0.3], 0.6 * mos);
    }
    const zee = p.L.zeeNiveau;
    if (zee === null || p.y >= zee + 2.5) return c;
    return mixc(c, [0.7, 0.82, 0.95], smooth01(zee + 2.5, zee + 0.6, p.y));
  },
  stad(c, p) {
    let plein = mixc([0.5, 0.48, 0.45], [0.4, 0.39, 0.38], ruis(p, 7, 63, 2));
    plein = mixc(plein, [0.3, 0.3, 0.32], 0.6 * smooth01(0.55, 0.7, ruis(p, 40, 65, 2)));
    const grond = mixc(plein, c, smooth01(0.66, 0.8, ruis(p, 90, 61, 2)));
    const zee = p.L.zeeNiveau;
    // Quays are of pale stone down into the water.
    if (zee !== null && p.y < zee + 3) return mixc(grond, KADE, smooth01(zee + 3, zee + 1.5, p.y));
    const berm = mixc([0.2, 0.33, 0.12], [0.28, 0.4, 0.16], ruis(p, 11, 67, 2));
    return mixc(grond, berm, smooth01(0.12, 0.4, p.steil));
  },
  mexico(_, p) {
    let c = mixc([0.86, 0.6, 0.4], [0.74, 0.46, 0.3], p.vlek);
    c = mixc(c, [0.62, 0.36, 0.24], 0.6 * smooth01(0.55, 0.75, ruis(p, 60, 211, 3)));
    return mixc(c, [0.55, 0.58, 0.32], 0.45 * smooth01(0.62, 0.75, ruis(p, 35, 213, 2)));
  },
  boer(c, p) {
    const akker = mixc(c, [0.42, 0.62, 0.24], 0.35);
    return mixc(akker, [0.55, 0.66, 0.3], 0.4 * smooth01(0.55, 0.7, ruis(p, 50, 215, 2)));
  },
};

/** Bare rock in layers, which shows where the land is steep. */
function rotsKleur(p: Plek): Vec3 {
  const ruw = 0.72 + 0.5 * fbm(p.x / 9 + p.y / 3, p.z / 9 - p.y / 3, 97, 3);
  const lagen = 0.88 + 0.12 * Math.sin(0.9 * p.y + 6 * ruis(p, 30, 99, 2));
  return mulc(ROTS, ruw * lagen);
}

/** Colour of the land at a point. `steil` is 1 minus the upward part of the surface's normal. */
export function terreinKleur(
  L: Landscape,
  theme: Theme,
  x: number,
  z: number,
  y: number,
  steil: number,
): Vec3 {
  const p: Plek = { L, x, z, y, steil, vlek: fbm(x / 45, z / 45, 31, 3) };
  const [g0, g1] = theme.grass;
  let c = mixc(g0, g1, p.vlek);
  c = mulc(c, 1 - 0.22 * smooth01(0.55, 0.8, ruis(p, 110, 41, 3)));
  c = BODEM[L.bioom]?.(c, p, g1) ?? c;

  const kaal = smooth01(0.55, 0.95, steil);
  const rots = kaal > 0 ? rotsKleur(p) : ROTS;
  c = mixc(c, rots, kaal * (L.bioom === 'stad' ? 0.2 : 1));

  if (L.bioom === 'berg') {
    const grens = y + 30 * ruis(p, 60, 71, 2);
    const sneeuw = smooth01(L.minY + 165, L.minY + 200, grens);
    c = mixc(c, [0.93, 0.95, 0.98], sneeuw * (1 - 0.5 * smooth01(0.9, 1.3, steil)));
  }
  const klif = L.bioom === 'ijs' ? smooth01(0.75, 1.1, steil) : 0;
  if (klif > 0) {
    // Dark cliffs with snow on their ledges.
    const richel = smooth01(0.55, 0.7, fbm(x / 6 + y / 1.5, z / 6, 113, 3));
    const wand = mulc([0.2, 0.2, 0.22], rots[0] / ROTS[0]);
    c = mixc(c, mixc(wand, [0.9, 0.93, 0.98], 0.75 * richel), 0.85 * klif);
  }
  return c;
}
