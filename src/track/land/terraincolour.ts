/** The colours of the land. */
import { mixc, mulc, smooth01, type Vec3 } from '../../core/base/math';
import { fbm } from '../../core/base/noise';
import type { Biome, Landscape, Theme } from '../model/types';

const SAND: Vec3 = [0.9, 0.74, 0.48];
const QUAY: Vec3 = [0.55, 0.5, 0.42];
const ROCK: Vec3 = [0.48, 0.46, 0.43];
const SNOW: Vec3 = [0.93, 0.95, 0.98];

/** A point of the land: place, height and steepness (0 flat, 1 vertical). */
interface LandSpot {
  L: Landscape;
  x: number;
  z: number;
  y: number;
  steep: number;
  /** 0..1 patches of some 45 m */
  patch: number;
}

/** fbm with the size of its patches in metres. */
const noise = (p: LandSpot, size: number, seed: number, octaves: number): number =>
  fbm(p.x / size, p.z / size, seed, octaves);

/** What a biome makes of the theme's grass `c`; `grass` is its second grass colour. */
const SOIL: Partial<Record<Biome, (c: Vec3, p: LandSpot, grass: Vec3) => Vec3>> = {
  duin(_, p, grass) {
    const sand = mixc(SAND, [0.78, 0.6, 0.38], p.patch);
    return mixc(sand, grass, 0.85 * smooth01(0.58, 0.72, noise(p, 70, 51, 3)));
  },
  kust(c, p) {
    const sea = p.L.zeeNiveau ?? -Infinity;
    return p.y < sea + 3.2 ? mixc(c, SAND, smooth01(sea + 3.2, sea + 1.2, p.y)) : c;
  },
  ijs(_, p) {
    const lava = smooth01(0.6, 0.7, noise(p, 60, 81, 3));
    const wind = fbm(p.x / 13 + p.z / 40, p.z / 13, 87, 3);
    const shadow = smooth01(0.35, 0.75, noise(p, 26, 89, 2));
    let c = mixc([0.98, 0.99, 1], [0.76, 0.84, 0.96], 0.7 * p.patch + 0.3 * shadow);
    c = mixc(c, [0.88, 0.93, 1], 0.5 * smooth01(0.45, 0.6, wind));
    if (lava > 0) {
      const moss = smooth01(0.66, 0.74, noise(p, 30, 83, 2)) * lava;
      c = mixc(c, [0.13, 0.13, 0.15], 0.9 * lava);
      c = mixc(c, [0.42, 0.48, 0.3], 0.6 * moss);
    }
    const sea = p.L.zeeNiveau;
    if (sea === null || p.y >= sea + 2.5) return c;
    return mixc(c, [0.7, 0.82, 0.95], smooth01(sea + 2.5, sea + 0.6, p.y));
  },
  stad(c, p) {
    let square = mixc([0.5, 0.48, 0.45], [0.4, 0.39, 0.38], noise(p, 7, 63, 2));
    square = mixc(square, [0.3, 0.3, 0.32], 0.6 * smooth01(0.55, 0.7, noise(p, 40, 65, 2)));
    const ground = mixc(square, c, smooth01(0.66, 0.8, noise(p, 90, 61, 2)));
    const sea = p.L.zeeNiveau;
    // Quays are of pale stone down into the water.
    if (sea !== null && p.y < sea + 3) return mixc(ground, QUAY, smooth01(sea + 3, sea + 1.5, p.y));
    const verge = mixc([0.2, 0.33, 0.12], [0.28, 0.4, 0.16], noise(p, 11, 67, 2));
    return mixc(ground, verge, smooth01(0.12, 0.4, p.steep));
  },
  mexico(_, p) {
    let c = mixc([0.86, 0.6, 0.4], [0.74, 0.46, 0.3], p.patch);
    c = mixc(c, [0.62, 0.36, 0.24], 0.6 * smooth01(0.55, 0.75, noise(p, 60, 211, 3)));
    return mixc(c, [0.55, 0.58, 0.32], 0.45 * smooth01(0.62, 0.75, noise(p, 35, 213, 2)));
  },
  boer(c, p) {
    const field = mixc(c, [0.42, 0.62, 0.24], 0.35);
    return mixc(field, [0.55, 0.66, 0.3], 0.4 * smooth01(0.55, 0.7, noise(p, 50, 215, 2)));
  },
};

/** Bare rock in layers, which shows where the land is steep. */
function rockColour(p: LandSpot): Vec3 {
  const rough = 0.72 + 0.5 * fbm(p.x / 9 + p.y / 3, p.z / 9 - p.y / 3, 97, 3);
  const layers = 0.88 + 0.12 * Math.sin(0.9 * p.y + 6 * noise(p, 30, 99, 2));
  return mulc(ROCK, rough * layers);
}

/** Between these heights above the lowest point of the road the mountains turn white (m). */
const SNOW_FROM = 95;
const SNOW_FULL = 130;

/** How much of the ground is under snow at a point, 0..1. */
export function snowAt(
  L: Pick<Landscape, 'bioom' | 'minY'>,
  x: number,
  z: number,
  y: number,
): number {
  if (L.bioom !== 'berg') return 0;
  const height = y - L.minY + 30 * fbm(x / 60, z / 60, 71, 2);
  return smooth01(SNOW_FROM, SNOW_FULL, height);
}

/** Colour of the land at a point. `steep` is 1 minus the upward part of the surface's normal. */
export function terreinKleur(
  L: Landscape,
  theme: Theme,
  x: number,
  z: number,
  y: number,
  steep: number,
): Vec3 {
  const p: LandSpot = { L, x, z, y, steep, patch: fbm(x / 45, z / 45, 31, 3) };
  const [g0, g1] = theme.grass;
  let c = mixc(g0, g1, p.patch);
  c = mulc(c, 1 - 0.22 * smooth01(0.55, 0.8, noise(p, 110, 41, 3)));
  c = SOIL[L.bioom]?.(c, p, g1) ?? c;
  for (const { colour, from, size } of theme.region?.patches ?? [])
    c = mixc(
      c,
      mulc(colour, 0.85 + 0.3 * p.patch),
      0.85 * smooth01(from, from + 0.1, noise(p, size, 43, 3)),
    );

  // Grass holds on to a slope, but not over the sea.
  const bare = L.bioom === 'kust' ? smooth01(0.2, 0.42, steep) : smooth01(0.55, 0.95, steep);
  const rots = bare > 0 ? rockColour(p) : ROCK;
  c = mixc(c, rots, bare * (L.bioom === 'stad' ? 0.2 : 1));

  const snow = snowAt(L, x, z, y);
  if (snow > 0) c = mixc(c, SNOW, snow * (1 - 0.5 * smooth01(0.9, 1.3, steep)));
  const cliff = L.bioom === 'ijs' ? smooth01(0.75, 1.1, steep) : 0;
  if (cliff > 0) {
    // Dark cliffs with snow on their ledges.
    const ledge = smooth01(0.55, 0.7, fbm(x / 6 + y / 1.5, z / 6, 113, 3));
    const wall = mulc([0.2, 0.2, 0.22], rots[0] / ROCK[0]);
    c = mixc(c, mixc(wall, [0.9, 0.93, 0.98], 0.75 * ledge), 0.85 * cliff);
  }
  return c;
}
