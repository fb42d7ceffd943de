/** The houses of a street, and the yachts before them. */

import { mulc, type Vec3 } from '../../core/math';
import { doos, leegMesh, type MeshData } from '../../core/mesh';
import { rng } from '../../core/noise';
import { opMuur, zadeldak } from '../base/houseparts';
import { paneel, punt, verf } from '../base/shapes';

/** Houses that stand in rows along a street. All are as wide and deep as this; -z faces the road (m). */
export const HOUSE_WIDE = 13;
export const HOUSE_DEEP = 11;
/** The pavement in front of each (m). */
export const STOEP = 2.6;

const X = HOUSE_WIDE / 2;
const Z = HOUSE_DEEP / 2;
/** On a steep street the foundation shows (m). */
const VOET = -7;
const BEGANE = 4;

const STEEN: Vec3 = [0.6, 0.57, 0.52];
const WIT: Vec3 = [1, 0.98, 0.94];
const GLAS: Vec3 = [0.13, 0.2, 0.28];
/** Lamplight of different rooms, and of shops. */
const LICHT: readonly Vec3[] = [
  [1.45, 0.72, 0.2],
  [1.3, 0.5, 0.13],
  [1.35, 0.9, 0.42],
  [0.45, 0.8, 1.3],
];
const ETALAGES: readonly Vec3[] = [
  [1.5, 0.72, 0.2],
  [1.4, 0.92, 0.42],
  [1.3, 0.38, 0.26],
];

interface Straatbeeld {
  nacht: boolean;
  /** with balconies' bars, shutters and flowers */
  fijn: boolean;
}

type Ruit = () => Vec3;

/** Panes by day; by night some rooms are lit. */
const ruiten =
  (nacht: boolean, r: () => number, aan = 0.5): Ruit =>
  () => {
    const lit = r() < aan;
    const kleur = LICHT[Math.floor(r() * LICHT.length)];
    return nacht && lit ? kleur : GLAS;
  };

function romp(m: MeshData, hoog: number, muur: Vec3): void {
  doos(m, -X, VOET, -Z, X, hoog, Z, mulc(STEEN, 0.8), muur, mulc(muur, 0.93));
  // Pavement with a kerb, and a plinth.
  doos(m, -X, VOET, -Z - STOEP, X, 0.14, -Z, STEEN, mulc(STEEN, 0.8));
  opMuur(m, '-z', -Z, -X, X, 0.14, 0.8, mulc(STEEN, 0.75), 0.04);
}

/** Windows in the walls that are rarely seen. */
function zijramen(m: MeshData, lagen: number, hoog: number, ruit: Ruit): void {
  for (let k = 0; k < lagen; k++) {
    const y = BEGANE + k * hoog + 0.9;
    for (const a of [-2.6, 2.6]) {
      opMuur(m, '+x', X, a - 0.6, a + 0.6, y, y + 1.6, ruit(), 0.03);
      opMuur(m, '-x', -X, a - 0.6, a + 0.6, y, y + 1.6, ruit(), 0.03);
    }
    for (const a of [-4.2, 0, 4.2]) opMuur(m, '+z', Z, a - 0.7, a + 0.7, y, y + 1.6, ruit(), 0.03);
  }
}

/** A wide pane with its bars; by night goods and guests stand dark against the light. */
function etalage(m: MeshData, van: number, tot: number, y0: number, y1: number, nacht: boolean) {
  const n = Math.max(1, Math.round((tot - van) / 1.25));
  const b = (tot - van) / n;
  for (let k = 0; k < n; k++) {
    const x = van + k * b;
    const c = ETALAGES[Math.floor(Math.abs(van) + k / 2) % ETALAGES.length];
    opMuur(m, '-z', -Z, x + 0.05, x + b - 0.05, y0, y1, nacht ? c : GLAS, 0.08);
    if (!nacht) continue;
    const hoog = 0.5 + 0.35 * ((k * 3 + Math.round(van + 9)) % 4);
    opMuur(m, '-z', -Z, x + 0.2, x + 0.2 + 0.45 * b, y0, y0 + hoog, [0.08, 0.05, 0.04], 0.1);
  }
}

/** A shop front or café under a striped awning. */
function winkel(m: MeshData, doek: Vec3, nacht: boolean): void {
  for (const [a, b] of [
    [-5.7, -2],
    [2, 5.7],
  ]) {
    opMuur(m, '-z', -Z, a - 0.15, b + 0.15, 0.7, 3.05, mulc(doek, 0.45), 0.05);
    etalage(m, a, b, 0.85, 2.9, nacht);
  }
  opMuur(m, '-z', -Z, -0.75, 0.75, 0.14, 2.8, mulc(doek, 0.3), 0.05);
  etalage(m, -0.5, 0.5, 1, 2.5, nacht);
  const banen = 9;
  for (let k = 0; k < banen; k++) {
    const x0 = -6 + (12 * k) / banen;
    const x1 = x0 + 12 / banen;
    const c = k % 2 ? WIT : doek;
    const [y, z] = [2.75, -Z - 1.7];
    paneel(m, [x0, 3.5, -Z], [x1, 3.5, -Z], [x1, y, z], [x0, y, z], c, [0, 0, 0]);
    paneel(m, [x0, y, z], [x1, y, z], [x1, y - 0.3, z], [x0, y - 0.3, z], mulc(c, 0.9), [0, 2, 0]);
  }
}

/** A balcony: slab, rail and bars. */
function balkon(m: MeshData, x0: number, x1: number, y: number, fijn: boolean): void {
  const ijzer: Vec3 = [0.07, 0.08, 0.09];
  const voor = -Z - 0.95;
  doos(m, x0, y - 0.18, voor, x1, y, -Z, WIT, mulc(WIT, 0.85));
  opMuur(m, '-z', voor, x0, x1, y + 0.95, y + 1.03, ijzer, 0);
  if (!fijn) return;
  const n = Math.round((x1 - x0) / 0.42);
  for (let k = 0; k <= n; k++) {
    const x = x0 + ((x1 - x0 - 0.05) * k) / n;
    opMuur(m, '-z', voor, x, x + 0.05, y, y + 0.95, ijzer, 0);
  }
}

/** An old apartment house: shutters, iron balconies, a cornice and a slate roof with dormers. */
function herenhuis({ nacht, fijn }: Straatbeeld): MeshData {
  const m = leegMesh();
  const r = rng(41);
  const ruit = ruiten(nacht, r);
  const lagen = 4;
  const H = 3.35;
  const top = BEGANE + lagen * H;
  const luik = verf('#6f8f8c');
  romp(m, top, WIT);
  winkel(m, verf('#b5402f'), nacht);
  opMuur(m, '-z', -Z, -X, X, 3.7, BEGANE, mulc(WIT, 1.06), 0.16);
  for (let k = 0; k < lagen; k++) {
    const y = BEGANE + k * H;
    for (const x of [-4.7, -1.6, 1.6, 4.7]) {
      opMuur(m, '-z', -Z, x - 0.68, x + 0.68, y + 0.1, y + 2.6, mulc(WIT, 1.07), 0.03);
      opMuur(m, '-z', -Z, x - 0.52, x + 0.52, y + 0.1, y + 2.45, ruit(), 0.06);
      if (!fijn) continue;
      opMuur(m, '-z', -Z, x - 1.22, x - 0.7, y + 0.1, y + 2.5, luik, 0.09);
      opMuur(m, '-z', -Z, x + 0.7, x + 1.22, y + 0.1, y + 2.5, luik, 0.09);
    }
    if (k === 0 || k === 3) balkon(m, -6, 6, y + 0.08, fijn);
    else balkon(m, -2.9, 2.9, y + 0.08, fijn);
  }
  doos(m, -X, top - 0.35, -Z - 0.5, X, top, Z + 0.1, mulc(WIT, 1.05), mulc(WIT, 0.95));
  // The roof leans back, steeply at first.
  const lei: Vec3 = [0.2, 0.23, 0.28];
  const hart: Vec3 = [0, top, 0];
  const [a, b] = [top, top + 3];
  for (const k of [1, -1]) {
    const z0 = k * Z;
    const z1 = k * (Z - 1.5);
    paneel(m, [-X, a, z0], [X, a, z0], [X, b, z1], [-X, b, z1], lei, hart);
    const x = k * X;
    paneel(m, [x, a, -Z], [x, a, Z], [x, b, Z - 1.5], [x, b, -Z + 1.5], mulc(WIT, 0.8), hart);
  }
  paneel(m, [-X, b, 4], [X, b, 4], [X, b, -4], [-X, b, -4], mulc(lei, 1.3), hart);
  for (const x of [-4, 0, 4]) {
    doos(m, x - 0.8, top + 0.3, -Z + 0.1, x + 0.8, top + 2.3, -Z + 2, lei, mulc(WIT, 0.95));
    opMuur(m, '-z', -Z + 0.1, x - 0.5, x + 0.5, top + 0.6, top + 2, ruit(), 0.04);
  }
  zijramen(m, lagen, H, ruit);
  return m;
}

/** A lower house under tiles, with a café below. */
function pannenhuis({ nacht, fijn }: Straatbeeld): MeshData {
  const m = leegMesh();
  const r = rng(57);
  const ruit = ruiten(nacht, r);
  const lagen = 2;
  const H = 3.2;
  const top = BEGANE + lagen * H;
  const luik = verf('#3f7a5c');
  romp(m, top, WIT);
  winkel(m, verf('#2f6f9a'), nacht);
  for (let k = 0; k < lagen; k++) {
    const y = BEGANE + k * H + 0.75;
    for (const x of [-4.4, 0, 4.4]) {
      opMuur(m, '-z', -Z, x - 0.66, x + 0.66, y - 0.14, y + 1.74, mulc(WIT, 1.07), 0.03);
      opMuur(m, '-z', -Z, x - 0.52, x + 0.52, y, y + 1.6, ruit(), 0.06);
      opMuur(m, '-z', -Z, x - 1.25, x - 0.68, y - 0.05, y + 1.65, luik, 0.09);
      opMuur(m, '-z', -Z, x + 0.68, x + 1.25, y - 0.05, y + 1.65, luik, 0.09);
      if (k > 0 || !fijn) continue;
      // Geraniums.
      doos(m, x - 0.6, y - 0.35, -Z - 0.35, x + 0.6, y - 0.12, -Z, mulc(luik, 0.6));
      doos(
        m,
        x - 0.6,
        y - 0.12,
        -Z - 0.38,
        x + 0.6,
        y + 0.14,
        -Z,
        [0.78, 0.08, 0.1],
        [0.5, 0.1, 0.1],
      );
    }
  }
  const pan = verf('#c07a55');
  const dak = { half: Z + 0.7, van: -X, tot: X, goot: top - 0.1, nok: top + 2.6, as: 'x' } as const;
  for (const k of [1, -1]) {
    const x = k * (X - 0.02);
    paneel(m, [x, top, -Z], [x, top, Z], [x, top + 2.4, 0], [x, top, -Z], WIT, [0, top, 0]);
  }
  zadeldak(m, dak, pan);
  doos(m, 3.4, top + 0.6, 0.9, 4.3, top + 3.6, 1.8, pan, mulc(WIT, 0.8));
  zijramen(m, lagen, H, ruit);
  return m;
}

/** A block of flats of the riviera: a white terrace with a glass rail on every floor. */
function terrasflat({ nacht, fijn }: Straatbeeld): MeshData {
  const m = leegMesh();
  const r = rng(73);
  const ruit = ruiten(nacht, r, 0.45);
  const lagen = 8;
  const H = 3.05;
  const top = BEGANE + lagen * H;
  const rail: Vec3 = [0.42, 0.56, 0.62];
  const doeken = ['#e0a03a', '#d8d2c4', '#3f86a8'].map(verf);
  romp(m, top, WIT);
  etalage(m, -5.9, 5.9, 0.8, 3.3, nacht);
  for (const x of [-3.1, 0, 3.1]) opMuur(m, '-z', -Z, x - 0.12, x + 0.12, 0.14, 3.3, WIT, 0.1);
  for (let k = 0; k < lagen; k++) {
    const y = BEGANE + k * H;
    const voor = -Z - 1.35;
    doos(m, -X + 0.2, y - 0.22, voor, X - 0.2, y, -Z, mulc(WIT, 1.05), mulc(WIT, 1.05));
    opMuur(m, '-z', voor, -X + 0.25, X - 0.25, y, y + 0.85, rail, -0.04);
    opMuur(m, '-z', voor, -X + 0.2, X - 0.2, y + 0.85, y + 0.95, WIT, 0);
    for (const x of [-4.6, -1.55, 1.55, 4.6])
      opMuur(m, '-z', -Z, x - 1.2, x + 1.2, y + 0.1, y + 2.35, ruit(), 0.04);
    // Walls between the flats, and here and there a sunshade.
    for (const x of fijn ? [-X + 0.2, -0.08, X - 0.36] : [])
      doos(m, x, y, voor + 0.1, x + 0.16, y + H - 0.22, -Z, WIT);
    const kant = r() < 0.5 ? -6 : 0.3;
    const doek = doeken[Math.floor(r() * doeken.length)];
    if (r() < 0.55 && fijn) {
      const [a, b] = [kant, kant + 5.7];
      const [hoog, laag] = [y + H - 0.3, y + H - 0.95];
      const z = voor - 0.35;
      paneel(m, [a, hoog, -Z], [b, hoog, -Z], [b, laag, z], [a, laag, z], doek, [0, y, 0]);
    }
  }
  doos(m, -X, top, -Z, X, top + 0.7, -Z + 0.2, WIT);
  doos(m, -2.5, top, -1.5, 2.5, top + 2.6, 3, mulc(WIT, 0.8), mulc(WIT, 0.9));
  zijramen(m, lagen, H, ruit);
  return m;
}

/** An office of glass between stone piers. */
function kantoor({ nacht }: Straatbeeld): MeshData {
  const m = leegMesh();
  const r = rng(91);
  const ruit = ruiten(nacht, r, 0.4);
  const lagen = 6;
  const H = 3.6;
  const top = BEGANE + 0.4 + lagen * H;
  const steen: Vec3 = [0.62, 0.6, 0.58];
  const spiegel: Vec3 = [0.2, 0.31, 0.4];
  romp(m, top, steen);
  etalage(m, -6, 6, 0.4, 3.4, nacht);
  doos(m, -3, 3.4, -Z - 1.9, 3, 3.65, -Z, [0.16, 0.17, 0.2]);
  for (let k = 0; k < lagen; k++) {
    const y = BEGANE + 0.5 + k * H;
    for (let q = 0; q < 5; q++) {
      const x = -4.8 + 2.4 * q;
      const c = ruit();
      const uit = c === GLAS ? mulc(spiegel, 0.8 + 0.4 * r()) : c;
      opMuur(m, '-z', -Z, x - 1.05, x + 1.05, y + 0.35, y + 2.9, uit, 0.04);
    }
  }
  for (let q = 0; q < 6; q++) {
    const x = -6.05 + 2.42 * q;
    doos(m, x - 0.14, BEGANE, -Z - 0.4, x + 0.14, top + 0.5, -Z, mulc(steen, 1.15));
  }
  doos(m, -X, top, -Z - 0.4, X, top + 0.6, Z, mulc(steen, 0.8), mulc(steen, 1.1));
  doos(m, -3.5, top + 0.6, -1, 1.5, top + 2.6, 3.5, mulc(steen, 0.7), mulc(steen, 0.85));
  zijramen(m, lagen, H, ruit);
  return m;
}

/** A plain house for the streets behind: windows all around under a tiled roof. */
export function achterhuis(nacht: boolean): MeshData {
  const m = leegMesh();
  const r = rng(23);
  const ruit = ruiten(nacht, r, 0.35);
  const [x, z, top] = [5.5, 5, 13];
  doos(m, -x, VOET, -z, x, top, z, WIT, WIT, mulc(WIT, 0.93));
  for (let k = 0; k < 4; k++) {
    const y = 1.2 + 3.1 * k;
    for (const a of [-3.2, 0, 3.2]) {
      opMuur(m, '-z', -z, a - 0.6, a + 0.6, y, y + 1.6, ruit());
      opMuur(m, '+z', z, a - 0.6, a + 0.6, y, y + 1.6, ruit());
      opMuur(m, '+x', x, a - 0.6, a + 0.6, y, y + 1.6, ruit());
      opMuur(m, '-x', -x, a - 0.6, a + 0.6, y, y + 1.6, ruit());
    }
  }
  // A hipped roof.
  const pan = verf('#c08a6c');
  const hart: Vec3 = [0, top, 0];
  const [b, d, n] = [x + 0.5, z + 0.5, top + 2.4];
  for (const k of [1, -1]) {
    paneel(m, [-b, top, k * d], [b, top, k * d], [1.5, n, 0], [-1.5, n, 0], pan, hart);
    punt(m, [k * b, top, -d], [k * b, top, d], [k * 1.5, n, 0], mulc(pan, 0.85), hart);
  }
  return m;
}

export const HOUSES = { herenhuis, pannenhuis, terrasflat, kantoor };
export type HouseKind = keyof typeof HOUSES;

/** A motor yacht of 17 m, its bow to -z, floating at 0. */
export function jacht(): MeshData {
  const m = leegMesh();
  const wit: Vec3 = [0.95, 0.95, 0.95];
  const blauw: Vec3 = [0.05, 0.09, 0.18];
  // From stern to bow: [z, half width at the water, at the deck, height of the deck].
  const spant = [
    [8, 1.9, 2.2, 1.5],
    [2, 2.1, 2.5, 1.7],
    [-4, 1.5, 2.2, 2.1],
    [-9, 0.05, 0.1, 2.7],
  ] as const;
  for (let s = 0; s < 3; s++) {
    const [z0, w0, d0, y0] = spant[s];
    const [z1, w1, d1, y1] = spant[s + 1];
    const hart: Vec3 = [0, 0.5, (z0 + z1) / 2];
    for (const k of [1, -1]) {
      const [a, b]: Vec3[] = [
        [k * w0, -0.6, z0],
        [k * w1, -0.6, z1],
      ];
      const streep = (x: number, z: number): Vec3 => [k * x, 0.35, z];
      paneel(m, a, b, streep(w1 * 1.05, z1), streep(w0 * 1.05, z0), blauw, hart);
      const dek: Vec3[] = [
        [k * d1, y1, z1],
        [k * d0, y0, z0],
      ];
      paneel(m, streep(w0 * 1.05, z0), streep(w1 * 1.05, z1), dek[0], dek[1], wit, hart);
    }
    paneel(m, [-d0, y0, z0], [d0, y0, z0], [d1, y1, z1], [-d1, y1, z1], [0.6, 0.42, 0.26], hart);
  }
  paneel(m, [-1.9, -0.6, 8], [1.9, -0.6, 8], [2.2, 1.5, 8], [-2.2, 1.5, 8], wit, [0, 0, 0]);
  doos(m, -1.8, 1.6, -3.4, 1.8, 3.7, 5.5, wit);
  doos(m, -1.85, 2.5, -3.45, 1.85, 3.2, 4.8, blauw);
  doos(m, -2, 3.7, -3, 2, 3.85, 6.8, wit);
  doos(m, -1.4, 3.85, -1.6, 1.4, 5.2, 2.6, wit);
  doos(m, -1.45, 4.3, -1.65, 1.45, 4.9, 2, blauw);
  doos(m, -1.6, 5.2, -1.4, 1.6, 5.32, 3.4, wit);
  doos(m, -0.06, 5.3, 1, 0.06, 7.6, 1.12, wit);
  return m;
}
