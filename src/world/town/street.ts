import { mulc, type Vec3 } from '../../core/math';
import { doos, leegMesh, type MeshData, type MeshInstance } from '../../core/mesh';
import { hash2 } from '../../core/noise';
import { kwaliteit } from '../../core/quality';
import { sampleAt } from '../../track/path';
import type { Landscape, TrackPath } from '../../track/types';
import { isNacht } from '../base/light';
import type { Bezet } from '../base/room';
import { verf } from '../base/shapes';
import type { Vloer } from '../base/surface';
import type { Wereld } from '../base/types';
import { zetPalm } from '../nature/palms';
import { publiek } from '../trackside/crowd';
import { parasol } from '../trackside/details';
import { bouwNeon } from './neon';
import { achterhuis, HUIS_BREED, HUIS_DIEP, HUIZEN, type Huissoort, jacht } from './townhouses';

/** House fronts stand this far from the middle of the road (m). */
const ROOILIJN = 16.6;
/** The same for what stands on squares and quays (m). */
const PLEIN = 17;
/** Along the road: squares are as long as this, and so many stretches are one. */
const BLOK = 56;
const OPEN = 0.17;
/** Half of the ground around the pit building that stays free, along and across (m). */
const PIT = [44, 26] as const;
/** Rows of houses behind the street, from the middle of the road, and how many places they fill (m). */
const ACHTER = [47, 65, 86, 110];
const BEBOUWD = 0.72;
/** Boats lie this far from the middle of the road, in rows (m). */
const LIGPLAATSEN = [50, 78, 112];

/** Plaster of the south, and the greyer one of a big town. */
const PLEISTER = ['#fbe9c6', '#f9d5b4', '#fdf6e6', '#f6c7b0', '#fbf8f2', '#fbe2a8', '#f4e0dc'];
const GRIJS = ['#e9e5df', '#d8cfc6', '#f1e8da', '#ccd0d8', '#e2cbb6'];

type Huis = MeshInstance & { soort: Huissoort; nr: number };

export interface Straat {
  huizen: Huis[];
  /** in the streets behind */
  achter: MeshInstance[];
  palmen: MeshInstance[];
  parasols: MeshInstance[];
  volk: MeshInstance[];
  leuning: MeshInstance[];
  jachten: MeshInstance[];
}

/** Where the ground rises or falls more than this within 4 m, there is no pavement to stand on (m). */
const TREDE = 1.5;

/** Which house stands at a number of the street: the south is old and pastel, the big town high. */
function kiesHuis(kans: number, zuid: boolean): Huissoort {
  if (zuid) {
    if (kans < 0.42) return 'herenhuis';
    return kans < 0.7 ? 'pannenhuis' : kans < 0.94 ? 'terrasflat' : 'kantoor';
  }
  if (kans < 0.34) return 'kantoor';
  return kans < 0.62 ? 'terrasflat' : kans < 0.9 ? 'herenhuis' : 'pannenhuis';
}

/**
 * Rows of houses behind the rails of a town circuit, with squares between them and a quay where the
 * road runs along the water. No chance is involved.
 */
export function planStraat(
  path: TrackPath,
  L: Landscape,
  vloer: Vloer,
  bezet: readonly Bezet[],
): Straat {
  const plan: Straat = {
    huizen: [],
    achter: [],
    palmen: [],
    parasols: [],
    volk: [],
    leuning: [],
    jachten: [],
  };
  const zee = L.zeeNiveau;
  const zuid = zee !== null;
  const kleuren = (zuid ? PLEISTER : GRIJS).map(verf);
  const pit = L.pitPlek;

  /** A spot beside the road, turned so that -z looks at it. */
  const naast = (d: number, kant: 1 | -1, af: number): MeshInstance => {
    const s = sampleAt(path, d);
    const x = s.x + s.right[0] * kant * af;
    const z = s.z + s.right[2] * kant * af;
    return { x, y: vloer(x, z), z, rot: -s.heading + (kant > 0 ? Math.PI : 0) };
  };
  const nat = (p: MeshInstance): boolean => zee !== null && vloer(p.x, p.z) < zee + 0.4;
  /** Whether a rectangle around a spot keeps clear of roads and of what stands already. */
  const past = (p: MeshInstance, breed: number, diep: number, weg: number): boolean => {
    const c = Math.cos(p.rot ?? 0);
    const s = Math.sin(p.rot ?? 0);
    for (const x of [-breed / 2, 0, breed / 2]) {
      for (const z of [-diep / 2, diep / 2]) {
        if (L.idx(p.x + x * c + z * s, p.z - x * s + z * c, 40).d < weg) return false;
      }
    }
    const binnen = (bx: number, bz: number, r: number): boolean => {
      const dx = bx - p.x;
      const dz = bz - p.z;
      return Math.abs(dx * c - dz * s) < breed / 2 + r && Math.abs(dx * s + dz * c) < diep / 2 + r;
    };
    if (pit) {
      const dx = p.x - pit.x;
      const dz = p.z - pit.z;
      const langs = Math.abs(dx * pit.fw[0] + dz * pit.fw[1]);
      const dwars = Math.abs(dx * pit.right[0] + dz * pit.right[2]);
      if (langs < PIT[0] && dwars < PIT[1]) return false;
    }
    return !bezet.some((b) => binnen(b.x, b.z, 0.8 * b.r));
  };
  const ver = (lijst: readonly MeshInstance[], p: MeshInstance, af: number): boolean =>
    !lijst.some((q) => Math.hypot(q.x - p.x, q.z - p.z) < af);

  for (const kant of [1, -1] as const) {
    let vorige: Huis | null = null;
    for (let d = 30; d < path.totalLength - 8; d += 0.5) {
      const blok = Math.floor(d / BLOK);
      if (hash2(blok, kant, 7) < OPEN) continue;
      const p = naast(d, kant, ROOILIJN + HUIS_DIEP / 2);
      if (vorige && Math.hypot(vorige.x - p.x, vorige.z - p.z) < HUIS_BREED + 0.02) continue;
      if (!past(p, HUIS_BREED, HUIS_DIEP, ROOILIJN - 0.9)) continue;
      const buur = vorige;
      if (plan.huizen.some((h) => h !== buur && Math.hypot(h.x - p.x, h.z - p.z) < 16.5)) continue;
      if (nat(naast(d, kant, ROOILIJN + HUIS_DIEP + 6))) continue;
      // Level with the pavement's highest point; the foundation covers the rest.
      for (const langs of [-5, 5]) p.y = Math.max(p.y, naast(d + langs, kant, ROOILIJN - 1.5).y);
      const nr = plan.huizen.length;
      const soort = kiesHuis(hash2(nr, kant, 3), zuid);
      const tint = kleuren[Math.floor(hash2(nr, kant, 5) * kleuren.length)];
      vorige = { ...p, tint, soort, nr };
      plan.huizen.push(vorige);
    }
    for (let d = 12; d < path.totalLength - 8; d += 8) {
      const p = naast(d, kant, PLEIN + 1);
      const water = nat(naast(d, kant, 42));
      if (!past(p, 8, 2, PLEIN - 1.6) || !ver(plan.huizen, p, 11)) continue;
      const rond = [
        naast(d - 4, kant, PLEIN),
        naast(d + 4, kant, PLEIN),
        naast(d, kant, PLEIN + 4),
      ];
      if (!water && rond.some((q) => Math.abs(q.y - p.y) > TREDE)) continue;
      if (water) {
        // At the height of the road, so that it shows above the rail.
        const hek = naast(d, kant, PLEIN + 2.6);
        plan.leuning.push({ ...hek, y: Math.max(hek.y, sampleAt(path, d).y + 0.1) });
      }
      const k = Math.round(d / 8);
      if (k % 2 === 0) plan.palmen.push({ ...p, scale: 1.1 + 0.35 * hash2(k, kant, 9) });
      else if (!water && hash2(k, kant, 11) < 0.45) plan.volk.push(naast(d, kant, PLEIN));
      else if (zuid && !water) plan.parasols.push({ ...naast(d, kant, PLEIN + 2), rot: k });
    }
    if (zee === null) continue;
    for (let d = 0; d < path.totalLength; d += 11) {
      LIGPLAATSEN.forEach((af, rij) => {
        const kans = hash2(Math.round(d / 11), rij, 13 + kant);
        const p = naast(d, kant, af + 4 * kans);
        if (kans < 0.34 + 0.16 * rij || L.idx(p.x, p.z, 60).d < af - 6) return;
        if (vloer(p.x, p.z) > zee - 1.6 || !ver(plan.jachten, p, 9.5)) return;
        const rot = (p.rot ?? 0) + (kans > 0.7 ? Math.PI : 0) + 0.12 * (kans - 0.5);
        plan.jachten.push({ ...p, y: zee, rot, scale: 0.75 + 0.3 * rij + 0.35 * kans });
      });
    }
  }
  for (const kant of [1, -1] as const) {
    ACHTER.forEach((af, rij) => {
      for (let d = 9 * rij; d < path.totalLength; d += 17) {
        const nr = Math.round(d);
        if (hash2(nr, rij, 31 + kant) > BEBOUWD) continue;
        const p = naast(d, kant, af + 5 * hash2(nr, rij, 37));
        if (nat(p) || !past(p, 12, 11, 31)) continue;
        if (!ver(plan.huizen, p, 16) || !ver(plan.achter, p, 15.5)) continue;
        const tint = kleuren[Math.floor(hash2(nr, rij, 41) * kleuren.length)];
        plan.achter.push({ ...p, tint, scale: 0.85 + 0.5 * hash2(nr, rij, 43) });
      }
    });
  }
  return plan;
}

/** The room that houses and crowds take, for everything that grows. */
export const bezetDoor = (plan: Straat): Bezet[] => [
  ...[...plan.huizen, ...plan.achter].map(({ x, z }) => ({ x, z, r: 9.5 })),
  ...plan.volk.map(({ x, z }) => ({ x, z, r: 6 })),
];

/** A stone balustrade, 8 m long. */
function balustrade(): MeshData {
  const m = leegMesh();
  const steen: Vec3 = [0.8, 0.77, 0.7];
  doos(m, -4, -4, -0.22, 4, 0.2, 0.22, steen, mulc(steen, 0.8));
  doos(m, -4, 0.9, -0.2, 4, 1.05, 0.2, steen, mulc(steen, 0.9));
  for (let x = -3.75; x < 4; x += 0.75)
    doos(m, x - 0.1, 0.2, -0.1, x + 0.1, 0.9, 0.1, steen, mulc(steen, 0.88));
  return m;
}

export function plaatsStraat(w: Wereld, plan: Straat): void {
  const nacht = isNacht(w.theme);
  const beeld = { nacht, fijn: kwaliteit() !== 'laag' };
  for (const soort of ['herenhuis', 'pannenhuis', 'terrasflat', 'kantoor'] as const) {
    const rij = plan.huizen.filter((h) => h.soort === soort);
    if (rij.length > 0) w.zet(HUIZEN[soort](beeld), rij);
  }
  w.zet(achterhuis(nacht), plan.achter);
  zetPalm(w.zet, plan.palmen);
  w.zet(balustrade(), plan.leuning);
  w.zet(jacht(), plan.jachten);
  w.zet(publiek(47), plan.volk, undefined, publiek(47, true));
  w.zet(parasol(verf('#d8452f')), plan.parasols);
  if (nacht) bouwNeon(w.groep, plan.huizen);
}
