import { laagAan } from '../core/address';
import { chain } from '../core/chain';
import { mixc, mulc, smooth01, type Vec3 } from '../core/math';
import { leegMesh, type MeshData } from '../core/mesh';
import { fbm, vnoise } from '../core/noise';
import { bouwBruggen } from './bridges';
import { ROAD_HALF, STEP } from './circuits';
import { ruimRijbaan } from './clearance';
import { ligtGrind } from './gravel';
import { huidigLandschap } from './landscape';
import {
  BERM,
  bruggen,
  type Dwars,
  dwarslijnen,
  grasKleur,
  idealeLijn,
  isRond,
  RAIL_VOET,
  RAND,
  remzone,
  type Snede,
  strook,
  tussenlijn,
  zijruimte,
} from './roadtables';
import { terreinKleur } from './terraincolour';
import type { Landscape, PathSample, Theme, TrackPath } from './types';

export { bouwVangrail } from './guardrail';
export { bruggen, grasKleur, idealeLijn } from './roadtables';

const KERB_ROOD: Vec3 = [0.7, 0.05, 0.05];
const KERB_WIT: Vec3 = [0.957, 0.957, 0.949];
const GRIND: Vec3 = [0.78, 0.7, 0.55];
const START_WIT: Vec3 = [0.95, 0.95, 0.96];
const START_ZWART: Vec3 = [0.07, 0.07, 0.09];
const WAND_BOVEN: Vec3 = [0.62, 0.62, 0.64];
const WAND_VOET: Vec3 = [0.42, 0.42, 0.45];
const BRUGDEK: Vec3 = [0.44, 0.44, 0.45];

/** Bends sharper than this have kerbs (rad per sample). */
const KERB_BOCHT = 0.05;
/** How far the kerb's outer lip hangs over, and where its foot lies (m). */
const LIP = 0.12;
const KERB_HOOG = 0.07;
const KERB_VOET = -0.05;
/** Height of the verge; behind the guardrail, from its shoulder on, it falls away (m). */
const BERM_HOOG = -0.06;
const SCHOUDER = 13;
const SCHOUDER_VAL = 0.13;
/** Grass between the road and a gravel trap (m). */
const GRIND_NAAST = 1.2;
/** Half the width of a verge on a bridge (m). */
const BRUG_HALF = 12;
/** The least depth and reach of the slope below a verge (m). */
const VOET = -2.6;
const TALUD = 5;

/** Columns of asphalt corners; the strips between them leave room for the painted lines. */
const LIJN_IN = 5.82;
const LIJN_UIT = 6.02;
const STREEP = 0.13;
const VAKKEN: readonly (readonly number[])[] = [
  [-ROAD_HALF, -LIJN_UIT],
  [-LIJN_IN, -3.6, -2.4, -1.2, -STREEP],
  [STREEP, 1.2, 2.4, 3.6, LIJN_IN],
  [LIJN_UIT, ROAD_HALF],
];

/** Starting places: metres before the line and offset. The marks lie in front of the cars' noses. */
const PLAATSEN = [6, 13, 20, 27, 34, 41];
const PLAATS_NAAST = 2.3;
const NEUS = 2.7;

/** What the strips of one road share. */
interface Baan {
  s: readonly PathSample[];
  n: number;
  lijnen: Dwars[];
  theme: Theme;
  gp: boolean;
  /** per segment: the rumble strips, and whether it is a bridge */
  kerb: boolean[];
  brug: boolean[];
}

/** Asphalt at a sample and offset: patches, a dark rubber line, darker still where cars brake. */
function asfalt({ s, theme }: Baan, i: number, o: number, lijn: number, rem: number): Vec3 {
  const { x, z } = s[i];
  const vlek = 0.9 + 0.2 * fbm(x / 9 + 0.05 * o, z / 9, 5, 3);
  const korrel = 0.86 + 0.14 * vnoise(x / 2.2 + o, z / 2.2, 8);
  const rubber = Math.exp(-((o - lijn) ** 2) / 2.2);
  return mulc(theme.road, vlek * korrel * (1 - 0.13 * rubber - 0.1 * rubber * rem));
}

/** The asphalt, in lanes that share their corners from sample to sample. */
function bouwAsfalt(m: MeshData, baan: Baan, path: TrackPath, segmenten: number): void {
  const { s, n, lijnen, theme } = baan;
  const breed = VAKKEN.flat().length;
  const begin = m.p.length / 3;
  for (let i = 0; i < n; i++) {
    const { x, y, z, right, helling } = lijnen[i];
    const [rx, , rz] = right;
    const lijn = idealeLijn(path, i);
    const rem = remzone(s, i);
    for (const vak of VAKKEN) {
      for (const o of vak) {
        const kleur = asfalt(baan, i, o, lijn, rem);
        m.p.push(x + rx * o, y, z + rz * o);
        m.n.push(helling * rz, 1, -helling * rx);
        m.c.push(kleur[0], kleur[1], kleur[2]);
      }
    }
  }
  const verf = mulc(theme.lane, 0.92);
  const strepen = path.soort !== 'gp' && path.soort !== 'stunt';
  for (let i = 2; i < segmenten; i++) {
    const j = (i + 1) % n;
    let a = begin + i * breed;
    let b = begin + j * breed;
    for (const vak of VAKKEN) {
      for (let k = 1; k < vak.length; k++, a++, b++) m.i.push(a, b, a + 1, a + 1, b, b + 1);
      a++;
      b++;
    }
    const lijn = (o0: number, o1: number, c: Vec3, d = c) =>
      strook(m, lijnen[i], lijnen[j], [o0, 0, o1, 0, c, c], [o0, 0, o1, 0, d, d]);
    lijn(-LIJN_UIT, -LIJN_IN, verf);
    lijn(LIJN_IN, LIJN_UIT, verf);
    if (strepen && i % 5 < 2) lijn(-STREEP, STREEP, theme.lane);
    else {
      const midden = (k: number) => asfalt(baan, k, 0, idealeLijn(path, k), remzone(s, k));
      lijn(-STREEP, STREEP, midden(i), midden(j));
    }
  }
}

/** Chequers over the first two segments, and the marks of the starting places. */
function bouwStart(m: MeshData, { lijnen, n, theme }: Baan): void {
  const kolommen = 10;
  const rijen = 6;
  const vak = (2 * ROAD_HALF) / kolommen;
  const op = (f: number) => {
    const i = Math.floor(f);
    return tussenlijn(lijnen[(i + n) % n], lijnen[(i + 1 + n) % n], f - i);
  };
  for (let r = 0; r < rijen; r++) {
    const a = op((r * 2) / rijen);
    const b = op(((r + 1) * 2) / rijen);
    for (let k = 0; k < kolommen; k++) {
      const c = (k + r) % 2 ? START_ZWART : START_WIT;
      const d: Snede = [k * vak - ROAD_HALF, 0, (k + 1) * vak - ROAD_HALF, 0, c, c];
      strook(m, a, b, d, d);
    }
  }
  const verf = theme.lane;
  PLAATSEN.forEach((afstand, nr) => {
    const midden = nr % 2 ? -PLAATS_NAAST : PLAATS_NAAST;
    const streep = (van: number, tot: number, o0: number, o1: number) => {
      const d: Snede = [midden + o0, 0.016, midden + o1, 0.016, verf, verf];
      strook(m, op((NEUS - afstand + van) / STEP), op((NEUS - afstand + tot) / STEP), d, d);
    };
    streep(0, 0.2, -1.25, 1.25);
    streep(-0.9, 0, -1.25, -1.1);
    streep(-0.9, 0, 1.1, 1.25);
  });
}

/** Height of the verge at an offset, from the road. */
const hoogte = (o: number): number => BERM_HOOG - SCHOUDER_VAL * Math.max(0, o - SCHOUDER);

/** The shape of one side of the road at every sample (m from the centre line, m above the road). */
interface Zijkant {
  kant: 1 | -1;
  /** where the verge ends */
  eind: Float64Array;
  /** how far the slope reaches beyond it, and the depth of its foot */
  talud: Float64Array;
  voet: Float64Array;
}

/** Lets a row of widths grow by at most `stap` from sample to sample. */
function verloop(v: Float64Array, stap: number): void {
  const n = v.length;
  for (let i = 0; i < 2 * n; i++) v[(i + 1) % n] = Math.min(v[(i + 1) % n], v[i % n] + stap);
  for (let i = 2 * n; i > 0; i--) v[(i - 1) % n] = Math.min(v[(i - 1) % n], v[i % n] + stap);
}

function vormZijkant(baan: Baan, kant: 1 | -1, ruimte: Float64Array, L: Landscape | null): Zijkant {
  const { s, n, brug } = baan;
  const eind = new Float64Array(n);
  const talud = new Float64Array(n);
  const voet = new Float64Array(n);
  /** ground at an offset, from the road's height */
  const grond = (i: number, o: number): number => {
    if (!L?.meshY) return -1.6;
    const { x, y, z, right } = s[i];
    return L.meshY(x + right[0] * o * kant, z + right[2] * o * kant) - y;
  };
  const opBrug = (i: number) => brug[i] || brug[(i + n - 1) % n];
  for (let i = 0; i < n; i++) {
    // two verges that meet overlap a little, so that no slit stays open
    const vrij = ruimte[i] + 0.15;
    eind[i] = Math.min(BERM, vrij);
    const diep = -grond(i, Math.min(vrij, BERM + TALUD));
    if (diep > 2.4) {
      // room for a bank down to the lower land or road, before there is nothing left but a wall
      eind[i] = Math.min(eind[i], Math.max(RAIL_VOET, vrij - 0.7 * (diep - 1.4)));
    }
    if (opBrug(i)) eind[i] = BRUG_HALF;
    eind[i] = Math.max(eind[i], RAND + 0.3);
  }
  verloop(eind, 1.6);
  for (let i = 0; i < n; i++) {
    if (opBrug(i)) continue;
    let bereik = TALUD;
    for (let k = 0; k < 2; k++) {
      const f = Math.min(VOET, grond(i, eind[i] + bereik) - 0.6);
      bereik = Math.max(TALUD, Math.min(8, -0.8 * f));
    }
    talud[i] = Math.max(0, Math.min(bereik, ruimte[i] + 0.15 - eind[i]));
  }
  verloop(talud, 1.5);
  for (let i = 0; i < n; i++) {
    // never above the ground, not even halfway down
    const o = eind[i];
    const r = talud[i];
    const half = 2 * (grond(i, o + r / 2) - 0.6) + 0.06;
    voet[i] = Math.min(VOET, grond(i, o + r) - 0.6, half, grond(i, o) - 0.6);
  }
  return { kant, eind, talud, voet };
}

/** Kerb or edge strip, verge, and the slope or wall below it, along one side. */
function bouwZijkant(
  m: MeshData,
  baan: Baan,
  zij: Zijkant,
  segmenten: number,
  L: Landscape | null,
): void {
  const { s, n, lijnen, theme, kerb, brug, gp } = baan;
  const { kant, eind, talud, voet } = zij;
  const stad = L?.bioom === 'stad' ? L : null;
  const asfaltrand = mulc(theme.road, 0.82);
  const rand = gp || stad ? asfaltrand : mixc(theme.grass[0], [0.5, 0.48, 0.42], 0.35);
  const plek = (i: number, o: number) => ({
    x: s[i].x + s[i].right[0] * o * kant,
    z: s[i].z + s[i].right[2] * o * kant,
  });
  const groen = (i: number, o: number): Vec3 => {
    const p = plek(i, o);
    // a town has pavement beside its streets
    return stad ? terreinKleur(stad, theme, p.x, p.z, s[i].y, 0) : grasKleur(theme, p);
  };
  const beton = (): Vec3 => BRUGDEK;
  const grind = (i: number, o: number): Vec3 => {
    const { x, z } = plek(i, o);
    return mulc(GRIND, 1 - 0.15 * vnoise(x / 3, z / 3, 4));
  };
  /** the foot of a slope has the colour of the land it runs into */
  const land = Array.from({ length: n }, (_, i): Vec3 => {
    const { x, z } = plek(i, eind[i] + talud[i]);
    return L ? terreinKleur(L, theme, x, z, s[i].y + voet[i], 0.1) : mulc(groen(i, eind[i]), 0.8);
  });
  // Gravel per sample: 0 none, 1 behind the shoulder, 2 the whole trap. So a trap begins narrow.
  const grindStand = Float64Array.from({ length: n }, (_, i) =>
    ligtGrind(s, i, kant) && ligtGrind(s, i + n - 1, kant) ? 2 : 0,
  );
  verloop(grindStand, 1);
  /** the verge's two inner seams: where a trap begins, and the shoulder or what lies beyond it */
  const naad1 = (k: number) =>
    Math.min(eind[k], grindStand[k] === 2 ? RAND + GRIND_NAAST : SCHOUDER);
  const naad2 = (k: number) => (grindStand[k] === 0 ? eind[k] : Math.min(eind[k], SCHOUDER));
  /** how much of a wall the side is: 0 a green bank, 1 upright concrete */
  const muur = (k: number) =>
    Math.max(smooth01(2, 0.8, talud[k]), smooth01(2, 2.8, -voet[k] / Math.max(talud[k], 0.1)));
  const hoogKerb = (i: number) => (kerb[i] && kerb[(i + n - 1) % n] ? 1 : 0);

  for (let i = 0; i < segmenten; i++) {
    const j = (i + 1) % n;
    const a = lijnen[i];
    const b = lijnen[j];
    const ka = hoogKerb(i);
    const kb = hoogKerb(j);
    if (kerb[i]) {
      const midden = tussenlijn(a, b, 0.5);
      // the first and the last block of a row rise from the road
      const top = (k: number, c: Vec3): Snede => [
        kant * ROAD_HALF,
        0,
        kant * RAND,
        KERB_HOOG * k,
        c,
        c,
      ];
      const lip = (k: number, c: Vec3): Snede => [
        kant * RAND,
        KERB_HOOG * k,
        kant * (RAND + LIP * k),
        KERB_VOET * k,
        mulc(c, 0.7),
        mulc(c, 0.7),
      ];
      for (const [p, q, kp, kq, c] of [
        [a, midden, ka, 1, KERB_ROOD],
        [midden, b, 1, kb, KERB_WIT],
      ] as const) {
        strook(m, p, q, top(kp, c), top(kq, c));
        strook(m, p, q, lip(kp, c), lip(kq, c));
      }
    } else {
      const c = brug[i] ? asfaltrand : rand;
      const d: Snede = [kant * ROAD_HALF, 0, kant * RAND, 0, c, c];
      strook(m, a, b, d, d);
    }

    const gras = brug[i] ? beton : groen;
    const strip = (k: number, van: number, tot: number, kleur: typeof groen): Snede => [
      kant * van,
      hoogte(van),
      kant * tot,
      hoogte(tot),
      kleur(k, van),
      kleur(k, tot),
    ];
    const binnen = (k: number, kerbDeel: number): Snede => {
      const d = strip(k, RAND + LIP * kerbDeel, naad1(k), gras);
      d[1] = KERB_VOET * kerbDeel;
      return d;
    };
    strook(m, a, b, binnen(i, ka), binnen(j, kb));
    const stand = Math.max(grindStand[i], grindStand[j]);
    const midden = stand === 2 ? grind : gras;
    strook(m, a, b, strip(i, naad1(i), naad2(i), midden), strip(j, naad1(j), naad2(j), midden));
    if (stand) {
      strook(m, a, b, strip(i, naad2(i), eind[i], grind), strip(j, naad2(j), eind[j], grind));
    }
    if (brug[i]) continue;
    const onder = (k: number): Snede => {
      const wand = muur(k);
      return [
        kant * eind[k],
        hoogte(eind[k]),
        kant * (eind[k] + talud[k]),
        voet[k],
        mixc(gras(k, eind[k]), WAND_BOVEN, wand),
        mixc(land[k], WAND_VOET, wand),
      ];
    };
    strook(m, a, b, onder(i), onder(j));
    // a bank is rounded, not folded: its shading leans toward that of the land around
    const rond = m.n.length - 12;
    const leun = [i, j].map((k) => 1.2 * talud[k] * (1 - muur(k)));
    for (let k = 0; k < 4; k++) m.n[rond + 3 * k + 1] += leun[k >> 1];
  }
}

function bouwBaan(path: TrackPath, theme: Theme): MeshData {
  const s = path.samples;
  const n = s.length;
  const segmenten = isRond(path) ? n : n - 1;
  const onder = bruggen(path);
  const bocht = (i: number) => Math.abs(s[(i + n) % n].turn);
  const baan: Baan = {
    s,
    n,
    lijnen: dwarslijnen(s, segmenten === n),
    theme,
    gp: path.soort === 'gp',
    kerb: s.map((_, i) => Math.max(bocht(i - 2), bocht(i), bocht(i + 2)) > KERB_BOCHT),
    brug: s.map((_, i) => onder[i] !== null || onder[(i + 1) % n] !== null),
  };
  const L = huidigLandschap?.meshY ? huidigLandschap : null;
  const m = leegMesh();
  bouwAsfalt(m, baan, path, segmenten);
  bouwStart(m, baan);
  const [links, rechts] = zijruimte(path, onder);
  bouwZijkant(m, baan, vormZijkant(baan, -1, rechts, L), segmenten, L);
  bouwZijkant(m, baan, vormZijkant(baan, 1, links, L), segmenten, L);
  bouwBruggen(m, path, baan.lijnen, onder, baan.brug, BRUG_HALF);
  return laagAan('v198') ? ruimRijbaan(m, path) : m;
}

/**
 * Everything of a track that lies on the ground: asphalt, start, kerbs, verges with their slopes,
 * and bridges. Reads the current landscape, whose terrain has been built before.
 */
export const buildTrackMesh = chain(bouwBaan);
