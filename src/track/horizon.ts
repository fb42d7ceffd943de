import * as THREE from 'three';
import { laagAan } from '../core/address';
import { chain } from '../core/chain';
import { mixc, mulc, smooth01, V3, type Vec3 } from '../core/math';
import { leegMesh, type MeshData } from '../core/mesh';
import { fbm, vnoise } from '../core/noise';
import { pbrKaarten } from './groundmaps';
import { lvHq } from './groundmaterials';
import { metStukken } from './groundshader';
import type { Bioom, Landscape, Theme } from './types';

/** A ring of mountains: distance from the middle (m), height (m) and haze (0..1). */
type Ring = readonly [number, number, number];

interface Bergen {
  ringen: readonly Ring[];
  /** the flatter, hazier rings without the green hills */
  vlak: readonly Ring[];
  kleur: Vec3;
  /** dark and light of wooded hills */
  groen?: readonly [Vec3, Vec3];
}

const BERGEN: Record<Bioom, Bergen> = {
  bos: {
    ringen: [
      [1000, 150, 0.3],
      [1650, 280, 0.52],
    ],
    vlak: [
      [1100, 70, 0.5],
      [1700, 150, 0.7],
    ],
    kleur: [0.17, 0.3, 0.19],
    groen: [
      [0.05, 0.13, 0.05],
      [0.13, 0.25, 0.07],
    ],
  },
  kust: {
    ringen: [
      [1150, 110, 0.36],
      [1800, 220, 0.58],
    ],
    vlak: [
      [1200, 55, 0.55],
      [1800, 120, 0.74],
    ],
    kleur: [0.3, 0.36, 0.28],
    groen: [
      [0.07, 0.15, 0.07],
      [0.17, 0.28, 0.1],
    ],
  },
  duin: {
    ringen: [
      [1100, 90, 0.38],
      [1700, 170, 0.6],
    ],
    vlak: [
      [1150, 40, 0.55],
      [1700, 80, 0.74],
    ],
    kleur: [0.8, 0.62, 0.4],
    groen: [
      [0.5, 0.36, 0.2],
      [0.62, 0.48, 0.28],
    ],
  },
  berg: {
    ringen: [
      [950, 340, 0.26],
      [1600, 560, 0.48],
    ],
    vlak: [
      [1000, 260, 0.38],
      [1650, 460, 0.6],
    ],
    kleur: [0.34, 0.36, 0.4],
    groen: [
      [0.05, 0.12, 0.05],
      [0.12, 0.2, 0.07],
    ],
  },
  stad: { ringen: [[1500, 60, 0.7]], vlak: [[1500, 60, 0.7]], kleur: [0.06, 0.07, 0.12] },
  boer: {
    ringen: [
      [1300, 90, 0.42],
      [1950, 170, 0.62],
    ],
    vlak: [
      [1400, 45, 0.62],
      [2000, 100, 0.78],
    ],
    kleur: [0.24, 0.38, 0.2],
    groen: [
      [0.08, 0.17, 0.05],
      [0.2, 0.32, 0.08],
    ],
  },
  mexico: {
    ringen: [
      [1100, 190, 0.34],
      [1700, 320, 0.55],
    ],
    vlak: [
      [1150, 120, 0.5],
      [1750, 230, 0.7],
    ],
    kleur: [0.66, 0.4, 0.28],
    groen: [
      [0.42, 0.17, 0.08],
      [0.6, 0.3, 0.14],
    ],
  },
  ijs: {
    ringen: [
      [1000, 300, 0.26],
      [1650, 520, 0.46],
    ],
    vlak: [
      [1050, 230, 0.36],
      [1700, 420, 0.58],
    ],
    kleur: [0.13, 0.14, 0.17],
  },
};

const WIT: Vec3 = [0.95, 0.97, 1];

/** Where a ring's foot and back lie, as shares of its distance. */
const VOET = 0.84;
const RUG = 1.3;
/** Least room between the road and the nearest mountains (m). */
const RUIMTE = 700;
/** Height above the lowest road up to which mist hangs before the mountains (m). */
const MIST = 75;

/** One ring as a grid of points: rows from its foot to its back, columns around. */
interface Rooster {
  rijen: number;
  kolommen: number;
  /** height above the foot of each point (m), and the points themselves */
  h: Float64Array;
  p: Vec3[];
}

/** Ridges that branch: fine ones only grow on the flanks of large ones. About 0..1. */
function graten(x: number, z: number, zaad: number, octaven: number): number {
  let som = 0;
  let deel = 1;
  let amp = 0.55;
  let f = 1;
  for (let o = 0; o < octaven; o++) {
    const rug = 1 - Math.abs(2 * vnoise(x * f, z * f, zaad + 17 * o) - 1);
    deel = Math.min(1, rug * rug * deel * 1.5);
    som += deel * amp;
    amp *= 0.5;
    f *= 2.07;
  }
  return som;
}

function legRing(L: Landscape, li: number, [R, A]: Ring, hq: boolean): Rooster {
  const kolommen = hq ? 900 : 300;
  const rijen = hq ? 34 : 14;
  const scherp = L.bioom === 'berg' || L.bioom === 'ijs';
  const maat = 220 + 1.5 * A;
  const h = new Float64Array((rijen + 1) * kolommen);
  const p: Vec3[] = [];
  for (let j = 0, k = 0; j <= rijen; j++) {
    const v = j / rijen;
    const straal = R * (VOET + (RUG - VOET) * v);
    const profiel = smooth01(0, 0.62, v) * (1 - 0.35 * smooth01(0.75, 1, v));
    for (let i = 0; i < kolommen; i++, k++) {
      const a = (2 * Math.PI * i) / kolommen;
      const ca = Math.cos(a);
      const sa = Math.sin(a);
      const x = (straal * ca) / maat + 9 * li;
      const z = (straal * sa) / maat;
      const massief = fbm(0.45 * x, 0.45 * z, 91 + li, 2);
      const krom = 0.35 * (fbm(1.3 * x, 1.3 * z, 111 + li, 2) - 0.5);
      const rib = graten(x + krom, z - krom, 131 + li, hq ? 6 : 4);
      const vorm = scherp ? 1.5 * rib : 0.65 * rib + 0.5 * fbm(1.5 * x, 1.5 * z, 171 + li, 3);
      let hoog = A * (0.12 + vorm * (0.35 + 1.3 * massief)) * profiel;
      if (L.bioom === 'kust') {
        const zeewaarts = ca * L.zeeRichting[0] + sa * L.zeeRichting[2];
        hoog *= 1 - 0.92 * smooth01(-0.1, 0.45, zeewaarts);
      }
      h[k] = hoog;
      p.push([L.cx + straal * ca, L.minY - 25 + hoog - 40 * (1 - v), L.cz + straal * sa]);
    }
  }
  return { rijen, kolommen, h, p };
}

/** Normal of a grid point from its neighbours, toward the middle of the world. */
function ringNormaal(L: Landscape, { rijen, kolommen, p }: Rooster, j: number, i: number): Vec3 {
  const punt = (r: number, c: number) => p[r * kolommen + ((c + kolommen) % kolommen)];
  const [x, , z] = punt(j, i);
  const n = V3.norm(
    V3.cross(
      V3.sub(punt(Math.min(rijen, j + 1), i), punt(Math.max(0, j - 1), i)),
      V3.sub(punt(j, i + 1), punt(j, i - 1)),
    ),
  );
  const naarMidden = V3.dot(n, V3.norm([L.cx - x, 0, L.cz - z]));
  return naarMidden < -0.2 || n[1] < 0 ? mulc(n, -1) : n;
}

/** A colour under so much light of the sky and of the sun, the latter in the sun's own colour. */
const belicht = (c: Vec3, { sunCol }: Theme, hemel: number, zon: number): Vec3 => [
  c[0] * (hemel + zon * sunCol[0]),
  c[1] * (hemel + zon * sunCol[1]),
  c[2] * (hemel + zon * sunCol[2]),
];

/** Bare mountains in the light of the theme, fading into the sky. */
function bergKleur(
  L: Landscape,
  theme: Theme,
  zon: Vec3,
  hq: boolean,
  [, A, H]: Ring,
  [x, , z]: Vec3,
  n: Vec3,
  h: number,
  v: number,
): Vec3 {
  const { bioom } = L;
  const steil = 1 - Math.max(0, n[1]);
  const rel = h / (2.2 * A);
  let c = mulc(BERGEN[bioom].kleur, 0.8 + 0.35 * rel);
  if (bioom === 'bos') c = mixc(c, [0.32, 0.36, 0.3], 0.6 * smooth01(0.45, 0.8, rel));
  if (bioom === 'berg' || bioom === 'ijs') {
    const grens =
      (bioom === 'ijs' ? 0.22 : hq ? 0.56 : 0.42) + 0.25 * (fbm(x / 90, z / 90, 151, 3) - 0.5);
    let sneeuw = smooth01(grens, grens + 0.08, rel) * (1 - smooth01(0.3, 0.5, steil));
    if (bioom === 'ijs') sneeuw = Math.max(sneeuw, 0.9 * (1 - smooth01(0.2, 0.36, steil)));
    c = mixc(c, WIT, sneeuw);
  }
  c = belicht(c, theme, 0.42 + 0.12 * n[1], 0.68 * Math.max(0, V3.dot(n, zon)));
  const laag = 0.12 * (1 - v) + 0.1 * (1 - smooth01(0, 0.35, rel));
  return mixc(c, theme.skyBot, Math.min(0.92, (hq ? 0.72 * H : H) + laag));
}

/** The far mountains around a landscape, with their light in the colours. Sets `horizonMax`. */
export const bouwHorizon = chain((L: Landscape, theme: Theme): MeshData => {
  const hq = lvHq();
  const soort = BERGEN[L.bioom];
  const tabel = laagAan('v190') ? soort.ringen : soort.vlak;
  const s = Math.max(1, (L.rMax + RUIMTE) / (VOET * tabel[0][0]));
  const ringen = tabel.map(([R, A, H]): Ring => [R * s, A * (1 + 0.4 * (s - 1)), H]);
  L.horizonMax = ringen[ringen.length - 1][0] * RUG;
  const zon = V3.norm(theme.sunDir);

  const m = leegMesh();
  ringen.forEach((ring, li) => {
    const r = legRing(L, li, ring, hq);
    const { rijen, kolommen } = r;
    const begin = m.p.length / 3;
    for (let j = 0, k = 0; j <= rijen; j++) {
      for (let i = 0; i < kolommen; i++, k++) {
        const n = ringNormaal(L, r, j, i);
        m.p.push(...r.p[k]);
        m.n.push(...n);
        m.c.push(...bergKleur(L, theme, zon, hq, ring, r.p[k], n, r.h[k], j / rijen));
      }
    }
    // A skirt under the front, so that no gap shows below the mountains.
    const rok = m.p.length / 3;
    for (let i = 0; i < kolommen; i++) {
      const o = (begin + i) * 3;
      m.p.push(m.p[o], L.minY - 160, m.p[o + 2]);
      m.n.push(0, 1, 0);
      m.c.push(m.c[o], m.c[o + 1], m.c[o + 2]);
    }
    for (let i = 0; i < kolommen; i++) {
      const naast = (i + 1) % kolommen;
      for (let j = 0; j < rijen; j++) {
        const a = begin + j * kolommen + i;
        const b = begin + j * kolommen + naast;
        m.i.push(a, a + kolommen, b, b, a + kolommen, b + kolommen);
      }
      m.i.push(begin + i, begin + naast, rok + i, rok + i, begin + naast, rok + naast);
    }
  });
  if (groeneHeuvels(L.bioom, theme)) kleurGroen(m, L, theme);
  legMist(m, L, theme);
  return m;
});

/** Mist in the valleys before the mountains, where the land has faded into the fog. */
function legMist(m: MeshData, L: Landscape, { fogCol }: Theme): void {
  for (let o = 0; o < m.p.length; o += 3) {
    const mist = 0.92 * (1 - smooth01(-25, MIST, m.p[o + 1] - L.minY));
    for (let k = 0; k < 3; k++) m.c[o + k] += (fogCol[k] - m.c[o + k]) * mist;
  }
}

/** By day the hills of the green biomes are wooded. */
const groeneHeuvels = (bioom: Bioom, theme: Theme): boolean =>
  laagAan('v190') && !!BERGEN[bioom].groen && theme.sterren < 0.8;

const GROND_KLEUR: Partial<Record<Bioom, (c: Vec3, p: Helling) => Vec3>> = {
  bos: (c, p) => mixc(c, [0.3, 0.3, 0.27], 0.5 * smooth01(0.7, 0.95, p.deel)),
  berg(c, p) {
    const kaal = Math.max(smooth01(0.26, 0.42, p.deel), smooth01(0.22, 0.4, p.steil));
    const grens = 0.32 + 0.16 * p.vlek;
    const sneeuw = smooth01(grens, grens + 0.1, p.deel) * (1 - 0.85 * smooth01(0.3, 0.5, p.steil));
    return mixc(mixc(c, [0.3, 0.27, 0.24], kaal), [0.92, 0.94, 0.98], sneeuw);
  },
  mexico(c, p) {
    const lagen = 0.5 * Math.sin(p.hoog / 9) + 0.5;
    const struiken = 0.35 * (1 - smooth01(20, 60, p.hoog));
    return mixc(mixc(c, [0.72, 0.42, 0.22], 0.45 * lagen), [0.24, 0.3, 0.12], struiken);
  },
  duin: (c, p) => mixc(c, [0.32, 0.4, 0.16], 0.4 * smooth01(0.55, 0.75, p.fijn)),
};

/** A point of a wooded hill. */
interface Helling {
  /** height above the lowest road (m), and as a share of the highest mountain */
  hoog: number;
  deel: number;
  steil: number;
  vlek: number;
  fijn: number;
}

/** Colours the rings as forest with meadows, bare or snowy above. */
function kleurGroen(m: MeshData, L: Landscape, theme: Theme): void {
  const [donker, licht] = BERGEN[L.bioom].groen ?? [];
  if (!donker || !licht) return;
  const zon = V3.norm(theme.sunDir);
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
    const hoog = Math.max(0, y - L.minY);
    const p: Helling = {
      hoog,
      deel: hoog / hMax,
      steil: 1 - Math.max(0, n[1]),
      vlek: fbm(x / 140, z / 140, 191, 3),
      fijn: fbm(x / 35, z / 35, 193, 2),
    };
    let c = mixc(donker, licht, 0.8 * smooth01(0.5, 0.75, p.vlek));
    c = mulc(c, 0.82 + 0.36 * p.fijn);
    c = GROND_KLEUR[L.bioom]?.(c, p) ?? c;
    c = belicht(c, theme, 0.69 + 0.12 * n[1], 1.06 * Math.max(0, V3.dot(n, zon)));
    const ver = (Math.hypot(x - L.cx, z - L.cz) - dMin) / Math.max(1, dMax - dMin);
    c = mixc(c, theme.skyBot, 0.04 + 0.26 * ver);
    m.c[o] = c[0];
    m.c[o + 1] = c[1];
    m.c[o + 2] = c[2];
  }
}

const ROTS_KOP = /* glsl */ `
varying vec3 vPlek;
uniform sampler2D uRots;
uniform vec3 uLucht;
// Lightness of rock around its mean of 1, from three sides.
float rots(vec3 p, vec3 w) {
  return (texture2D(uRots, p.zy).g * w.x + texture2D(uRots, p.xy).g * w.z +
    texture2D(uRots, p.xz).g * w.y) / 0.49;
}
`;

/** Rock, gullies and snow on the far mountains, tree crowns where they are green. */
const ROTS = /* glsl */ `
{
  vec3 n = normalize(cross(dFdx(vPlek), dFdy(vPlek)));
  vec3 w = n * n * n * n;
  w /= w.x + w.y + w.z + 0.0001;
  float fijn = rots(vPlek / 62.0, w);
  float grof = rots(vPlek.zxy / 270.0 + 0.3, w);
  float geul = texture2D(uRots, vec2((vPlek.x + vPlek.z) / 190.0, vPlek.y / 900.0)).g / 0.49;
  vec3 c = diffuseColor.rgb;
  float sneeuw = smoothstep(0.6, 0.85, min(c.r, min(c.g, c.b)));
  float bos = smoothstep(0.0, 0.05, c.g - max(c.r, c.b));
  float d = fijn * grof * mix(1.0, geul, 0.6);
  d = mix(1.0 + 1.6 * (d - 1.0), 1.0 + 0.5 * (d - 1.0), sneeuw);
  d = mix(d, 1.0 + 1.1 * (fijn * rots(vPlek / 23.0, w) - 1.0), bos);
  float waas = 1.0 - smoothstep(0.06, 0.32, distance(c, uLucht));
  diffuseColor.rgb *= mix(clamp(d, 0.35, 1.5), 1.0, 0.45 * waas);
}
`;

/** The unlit material of the far mountains. */
export function maakHorizonMat(theme: Theme): THREE.MeshBasicMaterial {
  const mat = new THREE.MeshBasicMaterial({
    vertexColors: true,
    fog: false,
    side: THREE.DoubleSide,
  });
  if (!lvHq()) return mat;
  const uniforms = {
    uRots: { value: pbrKaarten().rotsk },
    uLucht: { value: new THREE.Vector3(...theme.skyBot) },
  };
  mat.onBeforeCompile = (s) => {
    Object.assign(s.uniforms, uniforms);
    s.vertexShader = metStukken(s.vertexShader, {
      common: 'varying vec3 vPlek;',
      project_vertex: 'vPlek = (modelMatrix * vec4(transformed, 1.0)).xyz;',
    });
    s.fragmentShader = metStukken(s.fragmentShader, {
      common: ROTS_KOP,
      color_fragment: ROTS,
    });
  };
  mat.customProgramCacheKey = () => 'horizon';
  return mat;
}
