import type { Engine } from '../../core/engine';
import { mulc, type Vec3 } from '../../core/math';
import { doos, leegMesh, type MeshData, type MeshInstance } from '../../core/mesh';
import { rng } from '../../core/noise';
import { kwaliteit } from '../../core/quality';
import { KERB_W, ROAD_HALF } from '../../track/circuits';
import type { Landscape, TrackPath } from '../../track/types';
import type { Bezet } from '../base/room';
import { legKopieen, type Zet } from '../base/scatter';
import { klont, punt, staaf, verf } from '../base/shapes';
import type { Vloer } from '../base/surface';
import { publiek, vangHek } from './crowd';
import { paddockTent, teamTruck } from './paddock';
import { vlaggenmast } from './props';

/** Outer edge of the kerb, from which everything beside the road is measured (m). */
const RAND = ROAD_HALF + KERB_W;
/** Bends sharper than this draw a crowd (rad per sample), at most one per so many samples. */
const BOCHT = 0.085;
const APART = 26;
/** Where the ground rises or falls more than this over 3 m, no crowd stands (m). */
const HELLING = 1.5;
/** The most by which a crowd's bank is raised (m). */
const BANK = 2.1;
/** Pebbles are too small to be seen from farther away (m). */
const KIEZEL_ZICHT = 250;
/** The paddock's ground differs at most this much from the pit building's (m). */
const VLAK = 2.5;

const TEAMS = ['#ff7a26', '#4d73ff', '#f2f2f2', '#e63333', '#40bf66', '#ffd133'].map(verf);

/** Two pebbles. */
export function kiezel(): MeshData {
  const m = leegMesh();
  const steen = (x: number, z: number, rx: number, ry: number, rz: number, c: Vec3, seed: number) =>
    klont(m, {
      x,
      y: 0.02,
      z,
      rx,
      ry,
      rz,
      seg: 5,
      ring: 3,
      ruw: 0.15,
      seed,
      kleur: (op) => mulc(c, 0.85 + 0.2 * op),
    });
  steen(0, 0, 0.22, 0.12, 0.17, [0.55, 0.53, 0.5], 3);
  steen(0.35, 0.15, 0.13, 0.08, 0.11, [0.62, 0.6, 0.56], 4);
  return m;
}

/** A beach parasol, in gores of its colour and white, with a lounger and a towel. */
export function parasol(kleur: Vec3): MeshData {
  const m = leegMesh();
  const doek: Vec3 = [0.95, 0.9, 0.8];
  staaf(m, [0, -0.4, 0], [0.1, 2.45, 0], 0.035, 0.03, 5, [0.9, 0.9, 0.9]);
  const top: Vec3 = [0.1, 2.55, 0];
  for (let k = 0; k < 10; k++) {
    const rand = (g: number, y: number): Vec3 => [0.1 + Math.cos(g) * 1.5, y, Math.sin(g) * 1.5];
    const a = (k / 10) * 6.2832;
    const b = a + 0.62832;
    const c: Vec3 = k % 2 ? [0.96, 0.95, 0.92] : kleur;
    punt(m, rand(a, 1.95), rand(b, 1.95), top, c, [0.1, 1, 0]);
    punt(m, rand(a, 1.95), rand(b, 1.95), rand((a + b) / 2, 1.78), mulc(c, 0.85), [0.1, 1.9, 0]);
  }
  doos(m, 0.6, 0.2, -0.33, 2.0, 0.28, 0.33, doek, mulc(doek, 0.7));
  for (const x of [0.75, 1.85])
    doos(m, x - 0.03, -0.3, -0.3, x + 0.03, 0.2, 0.3, [0.8, 0.78, 0.72]);
  punt(m, [0.6, 0.28, -0.33], [0.6, 0.28, 0.33], [0.05, 0.75, 0.33], doek, [1, -1, 0]);
  punt(m, [0.6, 0.28, -0.33], [0.05, 0.75, 0.33], [0.05, 0.75, -0.33], doek, [1, -1, 0]);
  doos(m, 0.9, 0.28, -0.28, 1.8, 0.3, 0.28, mulc(kleur, 1.05));
  return m;
}

export interface Details {
  hekken: MeshInstance[];
  /** crowd blocks, by the three variants */
  publiek: [MeshInstance[], MeshInstance[], MeshInstance[]];
  trucks: MeshInstance[];
  tenten: MeshInstance[];
  vlaggen: [MeshInstance[], MeshInstance[]];
}

const vrijVan =
  (L: Landscape) =>
  (x: number, z: number, m: number): boolean => {
    const { i, d } = L.idx(x, z, 60);
    return i < 0 || d > m;
  };

/** Where crowds and paddock stand. No chance is involved, so that the rest can keep clear of them. */
export function planDetails(
  path: TrackPath,
  L: Landscape,
  vloer: Vloer,
  bezet: readonly Bezet[],
): Details {
  const plan: Details = {
    hekken: [],
    publiek: [[], [], []],
    trucks: [],
    tenten: [],
    vlaggen: [[], []],
  };
  planPubliek(plan, path, L, vloer, bezet);
  planPaddock(plan, L, vloer);
  return plan;
}

/** Spectators behind a fence, outside the tightest bends. */
function planPubliek(
  plan: Details,
  path: TrackPath,
  L: Landscape,
  vloer: Vloer,
  bezet: readonly Bezet[],
): void {
  const s = path.samples;
  const vrij = vrijVan(L);
  let laatste = -999;
  for (let i = 20; i < s.length - 10; i += 3) {
    const { x, y: weg, z, heading, turn, right } = s[i];
    if (Math.abs(turn) < BOCHT || i - laatste < APART) continue;
    // Outside of the bend: a growing heading bends away from `right`.
    const kant = turn > 0 ? 1 : -1;
    const naast = (af: number, langs: number) => ({
      x: x + right[0] * kant * af + Math.cos(heading) * langs,
      z: z + right[2] * kant * af + Math.sin(heading) * langs,
    });
    const goed = ([-14, 0, 14] as const).every((langs) => {
      const hek = naast(RAND + 12, langs);
      const volk = naast(RAND + 15, langs);
      const ruimer = langs === 0 ? 2 : 0;
      return vrij(hek.x, hek.z, RAND + 6 + ruimer) && vrij(volk.x, volk.z, RAND + 8 + ruimer);
    });
    const midden = naast(RAND + 15, 0);
    if (!goed) continue;
    if (L.zeeNiveau !== null && L.hoogte(midden.x, midden.z).y < L.zeeNiveau + 1) continue;
    if (bezet.some((b) => Math.hypot(b.x - midden.x, b.z - midden.z) < b.r + 14)) continue;
    laatste = i;
    const rot = -heading + (kant === 1 ? Math.PI : 0);
    const hek = naast(RAND + 12, 0);
    // People want to see the road: where the ground lies lower, their bank is higher.
    const zicht = (grond: number): number => Math.max(grond, Math.min(weg + 0.35, grond + BANK));
    plan.hekken.push({ ...hek, y: zicht(vloer(hek.x, hek.z)), rot });
    for (const c of [-1, 0, 1]) {
      const p = naast(RAND + 15, c * 8.6);
      const y = vloer(p.x, p.z);
      // Nobody stands on a steep bank or against a wall.
      const steil = [
        [3, 0],
        [0, -4],
        [0, 4],
      ].some(([achter, opzij]) => {
        const q = naast(RAND + 15 + achter, c * 8.6 + opzij);
        return Math.abs(vloer(q.x, q.z) - y) > HELLING;
      });
      if (vrij(p.x, p.z, RAND + 9.5) && !steil)
        plan.publiek[(i + c + 3) % 3].push({ ...p, y: zicht(y), rot });
    }
  }
}

/** Flags in front of the pit building, tents and team lorries behind it. */
function planPaddock(plan: Details, L: Landscape, vloer: Vloer): void {
  const pit = L.pitPlek;
  if (!pit) return;
  const { fw, right, kant, heading } = pit;
  const vrij = vrijVan(L);
  const voor = -heading + (kant > 0 ? Math.PI : 0);
  const vloerPit = vloer(pit.x, pit.z);
  const zet = (lijst: MeshInstance[], langs: number, achter: number, ruim: number, extra = {}) => {
    const x = pit.x + fw[0] * langs + right[0] * kant * achter;
    const z = pit.z + fw[1] * langs + right[2] * kant * achter;
    const y = vloer(x, z);
    if (!vrij(x, z, RAND + ruim) || Math.abs(y - vloerPit) > VLAK) return;
    lijst.push({ x, y, z, rot: voor, ...extra });
  };
  for (let q = 0; q < 6; q++) {
    const langs = -20.5 + 8.2 * q;
    zet(plan.trucks, langs, 20, 14, { rot: voor + Math.PI / 2, tint: TEAMS[q] });
    zet(plan.tenten, langs, 9.5, 10, { tint: q % 2 ? undefined : TEAMS[q] });
  }
  for (let f = 0; f < 9; f++) zet(plan.vlaggen[f % 2], -26 + 6.5 * f, -9, 6);
}

/** The room that crowds and paddock take, for everything that grows. */
export const bezetDoor = (plan: Details): Bezet[] => [
  ...plan.publiek.flat().map(({ x, z }) => ({ x, z, r: 6 })),
  ...plan.trucks.map(({ x, z }) => ({ x, z, r: 8.5 })),
  ...plan.tenten.map(({ x, z }) => ({ x, z, r: 5.5 })),
  ...plan.vlaggen.flat().map(({ x, z }) => ({ x, z, r: 3 })),
];

/** Adds crowds, paddock, pebbles on the verges and parasols on the beach. */
export function plaatsDetails(
  engine: Engine,
  groep: { add(o: object): unknown },
  path: TrackPath,
  L: Landscape,
  vloer: Vloer,
  plan: Details,
  zet: Zet,
): void {
  const kopieen = (m: () => MeshData, lijst: readonly MeshInstance[]): void => {
    if (lijst.length > 0) legKopieen(engine, groep, m(), lijst);
  };
  const r = rng(Math.floor(path.totalLength));
  for (const [nr, lijst] of plan.publiek.entries()) {
    const zaad = 31 + 17 * nr;
    if (lijst.length > 0) zet(publiek(zaad), lijst, undefined, publiek(zaad, true));
  }
  kopieen(() => vangHek(28), plan.hekken);
  kopieen(teamTruck, plan.trucks);
  kopieen(paddockTent, plan.tenten);
  kopieen(() => vlaggenmast(verf('#ff6600')), plan.vlaggen[0]);
  kopieen(() => vlaggenmast(verf('#0f172a')), plan.vlaggen[1]);
  if (L.bioom !== 'stad' && kwaliteit() !== 'laag')
    legKopieen(engine, groep, kiezel(), kiezels(path, L, vloer, r), false, KIEZEL_ZICHT);
  if (L.bioom === 'kust' && L.zeeNiveau !== null) {
    const [oranje, blauw] = parasols(L, L.zeeNiveau, vloer, r);
    kopieen(() => parasol(verf('#ff6600')), oranje);
    kopieen(() => parasol(verf('#1d4ed8')), blauw);
  }
}

function kiezels(path: TrackPath, L: Landscape, vloer: Vloer, r: () => number): MeshInstance[] {
  const vrij = vrijVan(L);
  const lijst: MeshInstance[] = [];
  for (let i = 0; i < path.samples.length; i += 2) {
    const s = path.samples[i];
    for (const kant of [-1, 1]) {
      if (r() < 0.45) continue;
      const af = (RAND + 4.5 + 9 * r()) * kant;
      const x = s.x + s.right[0] * af + 3 * (r() - 0.5);
      const z = s.z + s.right[2] * af + 3 * (r() - 0.5);
      if (!vrij(x, z, RAND + 4)) continue;
      lijst.push({
        x,
        y: vloer(x, z),
        z,
        rot: 6.28 * r(),
        scale: 0.6 + 1.1 * r(),
        tint: [0.85 + 0.3 * r(), 0.85 + 0.25 * r(), 0.85 + 0.2 * r()],
      });
    }
  }
  return lijst;
}

/** Up to forty parasols on the beach, orange and blue by turns. */
function parasols(
  L: Landscape,
  zee: number,
  vloer: Vloer,
  r: () => number,
): [MeshInstance[], MeshInstance[]] {
  const lijsten: [MeshInstance[], MeshInstance[]] = [[], []];
  for (let poging = 0, staat = 0; poging < 3000 && staat < 40; poging++) {
    const x = L.cx + 1400 * (r() - 0.5);
    const z = L.cz + 1400 * (r() - 0.5);
    const h = L.hoogte(x, z);
    if (h.d < 30 || h.y < zee + 0.4 || h.y > zee + 2.6) continue;
    lijsten[staat % 2].push({ x, y: vloer(x, z), z, rot: 6.28 * r() });
    staat++;
  }
  return lijsten;
}
