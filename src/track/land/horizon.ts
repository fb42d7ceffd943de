/** The mountains on the horizon. */
import * as THREE from 'three';
import { layerOn } from '../../core/base/address';
import { chain } from '../../core/base/chain';
import { mixc, mulc, smooth01, V3, type Vec3 } from '../../core/base/math';
import { fbm, vnoise } from '../../core/base/noise';
import { kwaliteit } from '../../core/base/quality';
import type { Region } from '../../core/base/theme';
import { leegMesh, type MeshData } from '../../core/shapes/mesh';
import type { Biome, Landscape, Theme } from '../model/types';
import { loadPicture, PBR_TEX, pbrKaarten } from './groundmaps';
import { lvHq } from './groundmaterials';
import { withPieces } from './groundshader';

type Volcano = NonNullable<Region['volcano']>;

/** A ring of mountains: distance from the middle (m), height (m) and haze (0..1). */
type MountainRing = readonly [number, number, number];

interface Mountains {
  rings: readonly MountainRing[];
  /** the flatter, hazier rings without the green hills */
  face: readonly MountainRing[];
  colour: Vec3;
  /** dark and light of wooded hills */
  green?: readonly [Vec3, Vec3];
}

const MOUNTAINS: Record<Biome, Mountains> = {
  bos: {
    rings: [
      [1000, 150, 0.3],
      [1650, 280, 0.52],
    ],
    face: [
      [1100, 70, 0.5],
      [1700, 150, 0.7],
    ],
    colour: [0.17, 0.3, 0.19],
    green: [
      [0.05, 0.13, 0.05],
      [0.13, 0.25, 0.07],
    ],
  },
  kust: {
    rings: [
      [1150, 110, 0.36],
      [1800, 220, 0.58],
    ],
    face: [
      [1200, 55, 0.55],
      [1800, 120, 0.74],
    ],
    colour: [0.3, 0.36, 0.28],
    green: [
      [0.07, 0.15, 0.07],
      [0.17, 0.28, 0.1],
    ],
  },
  duin: {
    rings: [
      [1100, 90, 0.38],
      [1700, 170, 0.6],
    ],
    face: [
      [1150, 40, 0.55],
      [1700, 80, 0.74],
    ],
    colour: [0.8, 0.62, 0.4],
    green: [
      [0.5, 0.36, 0.2],
      [0.62, 0.48, 0.28],
    ],
  },
  berg: {
    rings: [
      [950, 340, 0.26],
      [1600, 560, 0.48],
    ],
    face: [
      [1000, 260, 0.38],
      [1650, 460, 0.6],
    ],
    colour: [0.34, 0.36, 0.4],
    green: [
      [0.05, 0.12, 0.05],
      [0.12, 0.2, 0.07],
    ],
  },
  stad: { rings: [[1500, 60, 0.7]], face: [[1500, 60, 0.7]], colour: [0.06, 0.07, 0.12] },
  boer: {
    rings: [
      [1300, 90, 0.42],
      [1950, 170, 0.62],
    ],
    face: [
      [1400, 45, 0.62],
      [2000, 100, 0.78],
    ],
    colour: [0.24, 0.38, 0.2],
    green: [
      [0.08, 0.17, 0.05],
      [0.2, 0.32, 0.08],
    ],
  },
  mexico: {
    rings: [
      [1100, 190, 0.34],
      [1700, 320, 0.55],
    ],
    face: [
      [1150, 120, 0.5],
      [1750, 230, 0.7],
    ],
    colour: [0.66, 0.4, 0.28],
    green: [
      [0.42, 0.17, 0.08],
      [0.6, 0.3, 0.14],
    ],
  },
  ijs: {
    rings: [
      [1000, 300, 0.26],
      [1650, 520, 0.46],
    ],
    face: [
      [1050, 230, 0.36],
      [1700, 420, 0.58],
    ],
    colour: [0.13, 0.14, 0.17],
  },
};

const WHITE: Vec3 = [0.95, 0.97, 1];

/** Where a ring's foot and back lie, as shares of its distance. */
const FOOT = 0.84;
const BACK = 1.3;
/** Least room between the road and the nearest mountains (m). */
const LEAST_ROOM = 700;
/** Where the mountains sink toward the sea: the cosine of the way there, for a coast and a headland. */
const BESIDE_COAST = [-0.1, 0.45] as const;
const BESIDE_NECK = [-0.75, -0.3] as const;
/** Height above the lowest road up to which mist hangs before the mountains (m). */
const MIST_HEIGHT = 75;

/** The top of a volcano is flat, at this share of its height; snow lies from the second on. */
const CRATER = 0.93;
const SNOW_CAP = 0.62;

/** One ring as a grid of points: rows from its foot to its back, columns around. */
interface RingGrid {
  rows: number;
  columns: number;
  /** height above the foot of each point (m), and the points themselves */
  h: Float64Array;
  p: Vec3[];
}

/** Ridges that branch: fine ones only grow on the flanks of large ones. About 0..1. */
function ridges(x: number, z: number, seed: number, octaves: number): number {
  let sum = 0;
  let part = 1;
  let amp = 0.55;
  let f = 1;
  for (let o = 0; o < octaves; o++) {
    const back = 1 - Math.abs(2 * vnoise(x * f, z * f, seed + 17 * o) - 1);
    part = Math.min(1, back * back * part * 1.5);
    sum += part * amp;
    amp *= 0.5;
    f *= 2.07;
  }
  return sum;
}

/** Height of a volcano at a point (m): steeper the higher, and flat on top. */
function volcanoAt({ foot, high }: Volcano, far: number): number {
  const up = Math.max(0, 1 - far / foot);
  return high * Math.min(CRATER, up ** 1.7 * 1.25);
}

function layRing(
  L: Landscape,
  li: number,
  [R, A]: MountainRing,
  hq: boolean,
  { alpine, volcano }: { alpine?: boolean; volcano?: Volcano },
): RingGrid {
  const columns = hq ? 900 : 300;
  const rows = hq ? 34 : 14;
  const sharp = alpine || L.bioom === 'berg' || L.bioom === 'ijs';
  const peak = volcano && { x: R * Math.cos(volcano.way), z: R * Math.sin(volcano.way) };
  const size = 220 + 1.5 * A;
  const h = new Float64Array((rows + 1) * columns);
  const p: Vec3[] = [];
  for (let j = 0, k = 0; j <= rows; j++) {
    const v = j / rows;
    const radius = R * (FOOT + (BACK - FOOT) * v);
    const profile = smooth01(0, 0.62, v) * (1 - 0.35 * smooth01(0.75, 1, v));
    for (let i = 0; i < columns; i++, k++) {
      const a = (2 * Math.PI * i) / columns;
      const ca = Math.cos(a);
      const sa = Math.sin(a);
      const x = (radius * ca) / size + 9 * li;
      const z = (radius * sa) / size;
      const solid = fbm(0.45 * x, 0.45 * z, 91 + li, 2);
      const bent = 0.35 * (fbm(1.3 * x, 1.3 * z, 111 + li, 2) - 0.5);
      const rib = ridges(x + bent, z - bent, 131 + li, hq ? 6 : 4);
      const shape = sharp ? 1.5 * rib : 0.65 * rib + 0.5 * fbm(1.5 * x, 1.5 * z, 171 + li, 3);
      let height = A * (0.12 + shape * (0.35 + 1.3 * solid)) * profile;
      if (L.bioom === 'kust') {
        const seaward = ca * L.zeeRichting[0] + sa * L.zeeRichting[2];
        const [low, high] = L.headland ? BESIDE_NECK : BESIDE_COAST;
        height *= 1 - 0.92 * smooth01(low, high, seaward);
      }
      if (volcano && peak) {
        const cone = volcanoAt(volcano, Math.hypot(radius * ca - peak.x, radius * sa - peak.z));
        height = Math.max(height, cone * (0.97 + 0.06 * rib));
      }
      h[k] = height;
      p.push([L.cx + radius * ca, L.minY - 25 + height - 40 * (1 - v), L.cz + radius * sa]);
    }
  }
  return { rows, columns, h, p };
}

/** Normal of a grid point from its neighbours, toward the middle of the world. */
function ringNormal(L: Landscape, { rows, columns, p }: RingGrid, j: number, i: number): Vec3 {
  const point = (r: number, c: number) => p[r * columns + ((c + columns) % columns)];
  const [x, , z] = point(j, i);
  const n = V3.norm(
    V3.cross(
      V3.sub(point(Math.min(rows, j + 1), i), point(Math.max(0, j - 1), i)),
      V3.sub(point(j, i + 1), point(j, i - 1)),
    ),
  );
  const toMiddle = V3.dot(n, V3.norm([L.cx - x, 0, L.cz - z]));
  return toMiddle < -0.2 || n[1] < 0 ? mulc(n, -1) : n;
}

/** Light of the sky on a clear day; that of a theme is told against it. */
const DAYLIGHT = 0.65;

/** A colour under so much light of the sky and of the sun, each in its own colour. */
function lit(c: Vec3, { sunCol, ambTop, luchtI = 1 }: Theme, sky: number, sun: number): Vec3 {
  const k = (sky * luchtI) / DAYLIGHT;
  return [
    c[0] * (k * ambTop[0] + sun * sunCol[0]),
    c[1] * (k * ambTop[1] + sun * sunCol[1]),
    c[2] * (k * ambTop[2] + sun * sunCol[2]),
  ];
}

/** Bare mountains in the light of the theme, fading into the sky. */
function mountainColour(
  L: Landscape,
  theme: Theme,
  sun: Vec3,
  hq: boolean,
  [, A, H]: MountainRing,
  [x, , z]: Vec3,
  n: Vec3,
  h: number,
  v: number,
): Vec3 {
  const { bioom } = L;
  const steep = 1 - Math.max(0, n[1]);
  const rel = h / (2.2 * A);
  let c = mulc(MOUNTAINS[bioom].colour, 0.8 + 0.35 * rel);
  if (bioom === 'bos') c = mixc(c, [0.32, 0.36, 0.3], 0.6 * smooth01(0.45, 0.8, rel));
  if (bioom === 'berg' || bioom === 'ijs') {
    const limit =
      (bioom === 'ijs' ? 0.22 : hq ? 0.56 : 0.42) + 0.25 * (fbm(x / 90, z / 90, 151, 3) - 0.5);
    let snow = smooth01(limit, limit + 0.08, rel) * (1 - smooth01(0.3, 0.5, steep));
    if (bioom === 'ijs') snow = Math.max(snow, 0.9 * (1 - smooth01(0.2, 0.36, steep)));
    c = mixc(c, WHITE, snow);
  }
  c = lit(c, theme, 0.42 + 0.12 * n[1], 0.68 * Math.max(0, V3.dot(n, sun)));
  const low = 0.12 * (1 - v) + 0.1 * (1 - smooth01(0, 0.35, rel));
  return mixc(c, theme.skyBot, Math.min(0.92, (hq ? 0.72 * H : H) + low));
}

/** The far mountains around a landscape, with their light in the colours. Sets `horizonMax`. */
export const bouwHorizon = chain((L: Landscape, theme: Theme): MeshData => {
  const hq = lvHq();
  const kind = MOUNTAINS[L.bioom];
  const { region } = theme;
  const table = (layerOn('v190') ? kind.rings : kind.face).map(
    ([R, A, H], li): MountainRing => [R, A * (region?.hills?.[li].high ?? 1), H],
  );
  const s = Math.max(1, (L.rMax + LEAST_ROOM) / (FOOT * table[0][0]));
  const rings = table.map(([R, A, H]): MountainRing => [R * s, A * (1 + 0.4 * (s - 1)), H]);
  L.horizonMax = rings[rings.length - 1][0] * BACK;
  const sun = V3.norm(theme.sunDir);

  const m = leegMesh();
  /** of each ring: its first corner, and whether it is alpine */
  const laid: { begin: number; alpine: boolean }[] = [];
  rings.forEach((ring, li) => {
    const { alpine } = region?.hills?.[li] ?? {};
    const r = layRing(L, li, ring, hq, { alpine, volcano: li ? region?.volcano : undefined });
    const { rows, columns } = r;
    const begin = m.p.length / 3;
    laid.push({ begin, alpine: alpine ?? false });
    for (let j = 0, k = 0; j <= rows; j++) {
      for (let i = 0; i < columns; i++, k++) {
        const n = ringNormal(L, r, j, i);
        m.p.push(...r.p[k]);
        m.n.push(...n);
        m.c.push(...mountainColour(L, theme, sun, hq, ring, r.p[k], n, r.h[k], j / rows));
      }
    }
    // A skirt under the front, so that no gap shows below the mountains.
    const skirt = m.p.length / 3;
    for (let i = 0; i < columns; i++) {
      const o = (begin + i) * 3;
      m.p.push(m.p[o], L.minY - 160, m.p[o + 2]);
      m.n.push(0, 1, 0);
      m.c.push(m.c[o], m.c[o + 1], m.c[o + 2]);
    }
    for (let i = 0; i < columns; i++) {
      const beside = (i + 1) % columns;
      for (let j = 0; j < rows; j++) {
        const a = begin + j * columns + i;
        const b = begin + j * columns + beside;
        m.i.push(a, a + columns, b, b, a + columns, b + columns);
      }
      m.i.push(begin + i, begin + beside, skirt + i, skirt + i, begin + beside, skirt + beside);
    }
  });
  if (greenHills(L.bioom, theme)) colourGreen(m, L, theme, laid);
  layMist(m, L, theme);
  return m;
});

/** Mist in the valleys before the mountains, where the land has faded into the fog. */
function layMist(m: MeshData, L: Landscape, { fogCol, region }: Theme): void {
  const top = region?.mist ?? MIST_HEIGHT;
  for (let o = 0; o < m.p.length; o += 3) {
    const fog = 0.92 * (1 - smooth01(-25, top, m.p[o + 1] - L.minY));
    for (let k = 0; k < 3; k++) m.c[o + k] += (fogCol[k] - m.c[o + k]) * fog;
  }
}

/** By day the hills of the green biomes are wooded. */
const greenHills = (biome: Biome, theme: Theme): boolean =>
  layerOn('v190') && !!MOUNTAINS[biome].green && theme.sterren < 0.8;

const GROUND_COLOURS: Partial<Record<Biome, (c: Vec3, p: HillPoint) => Vec3>> = {
  bos: (c, p) => mixc(c, [0.3, 0.3, 0.27], 0.5 * smooth01(0.7, 0.95, p.throttleShare)),
  berg(c, p) {
    const bare = Math.max(smooth01(0.26, 0.42, p.throttleShare), smooth01(0.22, 0.4, p.steep));
    const limit = 0.32 + 0.16 * p.patch;
    const snow =
      smooth01(limit, limit + 0.1, p.throttleShare) * (1 - 0.85 * smooth01(0.3, 0.5, p.steep));
    return mixc(mixc(c, [0.3, 0.27, 0.24], bare), [0.92, 0.94, 0.98], snow);
  },
  mexico(c, p) {
    const layers = 0.5 * Math.sin(p.height / 9) + 0.5;
    const bushes = 0.35 * (1 - smooth01(20, 60, p.height));
    return mixc(mixc(c, [0.72, 0.42, 0.22], 0.45 * layers), [0.24, 0.3, 0.12], bushes);
  },
  duin: (c, p) => mixc(c, [0.32, 0.4, 0.16], 0.4 * smooth01(0.55, 0.75, p.fine)),
};

/** A point of a wooded hill. */
interface HillPoint {
  /** height above the lowest road (m), and as a share of the highest mountain */
  height: number;
  throttleShare: number;
  steep: number;
  patch: number;
  fine: number;
}

/** The bare flanks of a volcano, and its snow with a ragged edge. */
function volcanoColour(c: Vec3, { high }: Volcano, p: HillPoint): Vec3 {
  const snowLine = (SNOW_CAP + 0.3 * (p.patch - 0.5) + 0.16 * (p.fine - 0.5)) * high;
  const bare = mixc(c, [0.16, 0.19, 0.26], smooth01(0.25 * high, 0.4 * high, p.height));
  return mixc(bare, WHITE, smooth01(snowLine, snowLine + 0.05 * high, p.height));
}

/** Colours the rings as forest with meadows, bare or snowy above. */
function colourGreen(
  m: MeshData,
  L: Landscape,
  theme: Theme,
  rings: readonly { begin: number; alpine: boolean }[],
): void {
  const { region } = theme;
  const [dark, light] = region?.woods ?? MOUNTAINS[L.bioom].green ?? [];
  if (!dark || !light) return;
  const sun = V3.norm(theme.sunDir);
  // A low sun lights up the haze before the hills.
  const haze = 0.04 + 0.06 * (1 - smooth01(0.16, 0.4, sun[1]));
  let dMin = Infinity;
  let dMax = 0;
  let hMax = 1;
  for (let o = 0; o < m.p.length; o += 3) {
    const d = Math.hypot(m.p[o] - L.cx, m.p[o + 2] - L.cz);
    dMin = Math.min(dMin, d);
    dMax = Math.max(dMax, d);
    hMax = Math.max(hMax, m.p[o + 1] - L.minY);
  }
  for (let o = 0; o < m.p.length; o += 3) {
    const [x, y, z] = [m.p[o], m.p[o + 1], m.p[o + 2]];
    const n: Vec3 = [m.n[o], m.n[o + 1], m.n[o + 2]];
    const height = Math.max(0, y - L.minY);
    const p: HillPoint = {
      height,
      throttleShare: height / hMax,
      steep: 1 - Math.max(0, n[1]),
      patch: fbm(x / 140, z / 140, 191, 3),
      fine: fbm(x / 35, z / 35, 193, 2),
    };
    let c = mixc(dark, light, 0.8 * smooth01(0.5, 0.75, p.patch));
    c = mulc(c, 0.82 + 0.36 * p.fine);
    const alpine = rings.findLast(({ begin }) => 3 * begin <= o)?.alpine;
    if (!region?.woods || alpine) c = GROUND_COLOURS[alpine ? 'berg' : L.bioom]?.(c, p) ?? c;
    if (region?.volcano) c = volcanoColour(c, region.volcano, p);
    c = lit(c, theme, 0.69 + 0.12 * n[1], 1.06 * Math.max(0, V3.dot(n, sun)));
    const far = (Math.hypot(x - L.cx, z - L.cz) - dMin) / Math.max(1, dMax - dMin);
    // High mountains far off are blue; low hills fade into the sky behind them.
    const air = alpine || region?.volcano ? mixc(theme.skyBot, theme.skyMid, 0.8) : theme.skyBot;
    c = mixc(c, air, haze + 0.26 * far);
    m.c[o] = c[0];
    m.c[o + 1] = c[1];
    m.c[o + 2] = c[2];
  }
}

const ROCK_HEAD = /* glsl */ `
varying vec3 vPlek;
uniform sampler2D uRock;
uniform vec3 uSky;
// Askew to the world: repeats that run level and upright make a smooth slope look woven.
const mat3 SCHEEF = mat3(0.77, -0.48, 0.42, 0.64, 0.58, -0.51, 0.0, 0.66, 0.75);
// Lightness of rock around its mean of 1, from three sides.
float rots(vec3 p, vec3 w) {
  return (texture2D(uRock, p.zy).g * w.x + texture2D(uRock, p.xy).g * w.z +
    texture2D(uRock, p.xz).g * w.y) / 0.49;
}
`;

/** Rock, gullies and snow on the far mountains, tree crowns where they are green. */
const ROCK_SHADER = /* glsl */ `
{
  vec3 p = SCHEEF * vPlek;
  vec3 n = normalize(cross(dFdx(p), dFdy(p)));
  vec3 w = n * n * n * n;
  w /= w.x + w.y + w.z + 0.0001;
  float fijn = rots(p / 62.0, w);
  float grof = rots(p.zxy / 270.0 + 0.3, w);
  float geul = texture2D(uRock, vec2((vPlek.x + vPlek.z) / 190.0, vPlek.y / 900.0)).g / 0.49;
  vec3 c = diffuseColor.rgb;
  float sneeuw = smoothstep(0.6, 0.85, min(c.r, min(c.g, c.b)));
  float bos = smoothstep(0.0, 0.05, c.g - max(c.r, c.b));
  float d = fijn * grof * mix(1.0, geul, 0.6);
  d = mix(1.0 + 1.6 * (d - 1.0), 1.0 + 0.5 * (d - 1.0), sneeuw);
  d = mix(d, 1.0 + 1.1 * (fijn * rots(p / 23.0, w) - 1.0), bos);
  float waas = 1.0 - smoothstep(0.06, 0.32, distance(c, uSky));
  diffuseColor.rgb *= mix(clamp(d, 0.35, 1.5), 1.0, 0.45 * waas);
}
`;

let plainRock: THREE.Texture | undefined;

/** The rock of the ground, or its picture alone where the ground itself has none. */
const rockPicture = (): THREE.Texture =>
  lvHq() ? pbrKaarten().rotsk : (plainRock ??= loadPicture(PBR_TEX.rots.k, PBR_TEX.rots.gem));

/** The unlit material of the far mountains. */
export function maakHorizonMat(theme: Theme): THREE.MeshBasicMaterial {
  const mat = new THREE.MeshBasicMaterial({
    vertexColors: true,
    fog: false,
    // The side that looks up and toward the land: what lies behind a ridge isn't drawn.
    side: THREE.BackSide,
  });
  if (kwaliteit() === 'laag') return mat;
  const uniforms = {
    uRock: { value: rockPicture() },
    uSky: { value: new THREE.Vector3(...theme.skyBot) },
  };
  mat.onBeforeCompile = (s) => {
    Object.assign(s.uniforms, uniforms);
    s.vertexShader = withPieces(s.vertexShader, {
      common: 'varying vec3 vPlek;',
      project_vertex: 'vPlek = (modelMatrix * vec4(transformed, 1.0)).xyz;',
    });
    s.fragmentShader = withPieces(s.fragmentShader, {
      common: ROCK_HEAD,
      color_fragment: ROCK_SHADER,
    });
  };
  mat.customProgramCacheKey = () => 'horizon';
  return mat;
}
