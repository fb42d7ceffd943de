import { mulc, type Vec3 } from '../../core/math';
import {
  cilinder,
  doos,
  leegMesh,
  type MeshData,
  type MeshInstance,
  naarBuiten,
} from '../../core/mesh';
import { hash2 } from '../../core/noise';
import { kwaliteit } from '../../core/quality';
import { sampleAt } from '../../track/path';
import type { Bioom, Landscape, TrackPath } from '../../track/types';
import type { Bezet } from '../base/room';
import { legKopieen } from '../base/scatter';
import { klont, paneel, staaf, verf } from '../base/shapes';
import { opMuur, type Vloer } from '../base/surface';
import type { Wereld } from '../base/types';
import { loof } from '../nature/trees';
import { staand } from './people';

/**
 * What enlivens the straights: the lap is cut into stretches, and each side of a stretch has a scene
 * of its own, never the same as the one before it.
 */
const STREK = 66;
/** Share of the stretches that stay open, for the view. */
const OPEN = 0.2;
/** A stretch that bends more than this in all is left to the bends' own crowds (rad). */
const BOCHT = 0.45;

type Tafereel = 'haag' | 'populier' | 'kamp' | 'volk' | 'borden' | 'balen' | 'vlaggen' | 'hek';

const TAFERELEN: Partial<Record<Bioom, readonly Tafereel[]>> = {
  bos: ['volk', 'haag', 'kamp', 'populier', 'borden', 'balen', 'vlaggen'],
  kust: ['volk', 'hek', 'kamp', 'borden', 'vlaggen', 'haag'],
  duin: ['volk', 'hek', 'borden', 'kamp', 'vlaggen'],
  berg: ['hek', 'volk', 'balen', 'kamp', 'borden'],
  ijs: ['volk', 'vlaggen', 'borden'],
};

/** Sharper bends have a catch net with banners, which hides the verge (rad per sample). */
const NET = 0.03;
/** From the middle of the road (m): just behind the rail, on the verge, and in the field beyond. */
const RAIL = 13.5;
const BERM = 15;
const VELD = 21.5;

export interface Zoom {
  hagen: MeshInstance[];
  populieren: MeshInstance[];
  kampen: MeshInstance[];
  balen: MeshInstance[];
  hekken: MeshInstance[];
  /** for the shapes that stand elsewhere too */
  publiek: [MeshInstance[], MeshInstance[], MeshInstance[]];
  vangHekken: MeshInstance[];
  borden: [MeshInstance[], MeshInstance[], MeshInstance[]];
  vlaggen: [MeshInstance[], MeshInstance[]];
}

/** Which scene belongs to each stretch and where its things stand. No chance is involved. */
export function planZoom(
  path: TrackPath,
  L: Landscape,
  vloer: Vloer,
  bioom: Bioom,
  bezet: readonly Bezet[],
): Zoom {
  const plan: Zoom = {
    hagen: [],
    populieren: [],
    kampen: [],
    balen: [],
    hekken: [],
    publiek: [[], [], []],
    vangHekken: [],
    borden: [[], [], []],
    vlaggen: [[], []],
  };
  const soorten = TAFERELEN[bioom];
  if (!soorten) return plan;
  const pit = L.pitPlek;
  const zee = L.zeeNiveau ?? -Infinity;
  const zaad = path.samples.length;

  /** A spot beside the road whose -z looks at it; null where something is in the way. */
  const naast = (d: number, kant: 1 | -1, af: number, straal: number): MeshInstance | null => {
    const s = sampleAt(path, d);
    if (af <= BERM && Math.abs(s.turn) > NET) return null;
    const x = s.x + s.right[0] * kant * af;
    const z = s.z + s.right[2] * kant * af;
    if (L.idx(x, z, 40).d < af - 0.6) return null;
    if (pit && Math.hypot(pit.x - x, pit.z - z) < 46) return null;
    if (bezet.some((b) => Math.hypot(b.x - x, b.z - z) < b.r + straal)) return null;
    const y = vloer(x, z);
    if (y < zee + 1 || opMuur(vloer, x, z)) return null;
    return { x, y, z, rot: -s.heading + (kant > 0 ? Math.PI : 0) };
  };
  const rij = (
    lijst: MeshInstance[],
    d0: number,
    kant: 1 | -1,
    af: number,
    om: number,
    straal: number,
    anders: (nr: number) => Partial<MeshInstance> = () => ({}),
  ): void => {
    const n = Math.floor((STREK - 6) / om);
    for (let k = 0; k < n; k++) {
      const p = naast(d0 + 3 + (k + 0.5) * om, kant, af, straal);
      if (p) lijst.push({ ...p, ...anders(k) });
    }
  };

  const zet: Record<Tafereel, (d: number, kant: 1 | -1) => void> = {
    haag: (d, kant) => rij(plan.hagen, d, kant, BERM, 6, 3),
    hek: (d, kant) => rij(plan.hekken, d, kant, BERM, 6, 3),
    populier: (d, kant) =>
      rij(plan.populieren, d, kant, VELD, 9.5, 3, (k) => ({
        rot: k * 2.1,
        scale: 0.85 + 0.35 * hash2(k, Math.round(d), 5),
      })),
    kamp: (d, kant) =>
      rij(plan.kampen, d, kant, VELD, 12, 5, (k) => {
        const t = hash2(k, Math.round(d), 6);
        return { tint: [1 - 0.3 * t, 0.97 - 0.1 * t, t > 0.5 ? 1 : 0.75 + 0.4 * t] };
      }),
    balen: (d, kant) =>
      rij(plan.balen, d, kant, VELD + 5, 19, 4, (k) => ({ rot: 1.3 * k + d, scale: 1.15 })),
    vlaggen: (d, kant) => {
      rij(plan.vlaggen[0], d, kant, RAIL + 1, 16, 1);
      rij(plan.vlaggen[1], d + 8, kant, RAIL + 1, 16, 1);
    },
    borden: (d, kant) => {
      // In pairs of two kinds.
      const soort = Math.round(d / STREK);
      for (const k of [0, 1]) rij(plan.borden[(soort + k) % 3], d + 8 * k, kant, RAIL + 0.2, 30, 4);
    },
    volk(d, kant) {
      const midden = d + STREK / 2;
      const weg = sampleAt(path, midden).y;
      const hek = naast(midden, kant, 19.1, 14);
      if (!hek) return;
      // People want to see the road: where the ground lies lower, their bank is higher.
      const zicht = (y: number) => Math.max(y, Math.min(weg + 0.35, y + 2.1));
      plan.vangHekken.push({ ...hek, y: zicht(hek.y) });
      for (const k of [-1, 0, 1]) {
        const p = naast(midden + 8.6 * k, kant, 22.1, 5);
        const rond = [0, -4, 4].map((o) => naast(midden + 8.6 * k + o, kant, o ? 22.1 : 25, 5));
        if (p && rond.every((q) => q && Math.abs(q.y - p.y) < 1.5))
          plan.publiek[k + 1].push({ ...p, y: zicht(p.y) });
      }
    },
  };

  for (const kant of [1, -1] as const) {
    let vorige = -1;
    for (let nr = 2; (nr + 1) * STREK < path.totalLength; nr++) {
      const d = nr * STREK;
      const buigt = Math.abs(sampleAt(path, d + STREK).heading - sampleAt(path, d).heading);
      if (buigt > BOCHT || hash2(nr, kant, zaad) < OPEN) continue;
      let keus = Math.floor(hash2(nr, kant, zaad + 1) * soorten.length);
      if (keus === vorige) keus = (keus + 1) % soorten.length;
      vorige = keus;
      zet[soorten[keus]](d, kant);
    }
  }
  return plan;
}

/** The room that the scenes take, for everything that grows. */
export const bezetDoor = (plan: Zoom): Bezet[] => [
  ...[...plan.kampen, ...plan.publiek.flat()].map(({ x, z }) => ({ x, z, r: 6 })),
  ...[...plan.hagen, ...plan.hekken, ...plan.balen].map(({ x, z }) => ({ x, z, r: 3.2 })),
  ...[...plan.populieren, ...plan.borden.flat()].map(({ x, z }) => ({ x, z, r: 4 })),
];

/** Bushes in a row, 6 m long. */
export function haag(): MeshData {
  const m = leegMesh();
  const lompen = Array.from({ length: 6 }, (_, k): [number, number, number, number] => [
    -2.7 + 1.08 * k,
    0.4 + 0.3 * hash2(k, 1, 4),
    0.35 * hash2(k, 2, 4),
    0.9 + 0.25 * hash2(k, 3, 4),
  ]);
  loof(m, lompen, verf('#7fae4e'), 41, kwaliteit() === 'laag' ? 0 : 9);
  m._mat = 'blad';
  return m;
}

/** A poplar: a tall, narrow crown down to a man's height. */
export function populier(): MeshData {
  const m = leegMesh();
  const groen = verf('#6d9c48');
  klont(m, {
    x: 0,
    y: 6.4,
    z: 0,
    rx: 1.5,
    ry: 5.2,
    rz: 1.5,
    seg: 9,
    ring: 11,
    ruw: 0.17,
    seed: 43,
    kleur: (op, [x, y, z]) =>
      mulc(groen, (0.72 + 0.03 * y + 0.12 * op) * (0.8 + 0.4 * hash2(3 * x, 2 * y + 3 * z, 44))),
  });
  staaf(m, [0, -0.8, 0], [0, 2.4, 0], 0.22, 0.16, 6, verf('#7d6a50'));
  m._mat = 'blad';
  return m;
}

/** A camper van with its awning out and two people who watch the race. */
export function camper(): MeshData {
  const m = leegMesh();
  const wit: Vec3 = [0.94, 0.94, 0.92];
  const ruit: Vec3 = [0.1, 0.13, 0.17];
  const streep = verf('#d9662c');
  doos(m, -3, 0.45, 0.2, 2.1, 3.1, 2.4, wit, wit, mulc(wit, 0.92));
  doos(m, 2.1, 0.45, 0.3, 3.5, 1.5, 2.3, wit, wit);
  doos(m, 2.1, 1.5, 0.35, 2.9, 2.5, 2.25, wit, ruit, ruit);
  doos(m, -3.02, 1.05, 0.18, 2.12, 1.3, 2.42, streep);
  for (const [a, b] of [
    [-2.4, -1.2],
    [0.7, 1.7],
  ])
    doos(m, a, 1.7, 0.17, b, 2.4, 0.2, ruit);
  doos(m, -0.7, 0.6, 0.17, 0.2, 2.5, 0.2, mulc(wit, 0.8));
  for (const x of [-2, 2.5]) {
    for (const z of [0.25, 2.1])
      doos(m, x - 0.36, -0.1, z, x + 0.36, 0.6, z + 0.25, [0.05, 0.05, 0.05]);
  }
  // Awning, in stripes.
  for (let k = 0; k < 8; k++) {
    const x = -2.9 + 0.55 * k;
    const c = k % 2 ? streep : wit;
    const y = 2.3;
    paneel(m, [x, 2.95, 0.2], [x + 0.55, 2.95, 0.2], [x + 0.55, y, -2], [x, y, -2], c, [0, 0, 0]);
  }
  for (const x of [-2.85, 1.45]) staaf(m, [x, -0.5, -1.95], [x, 2.3, -1.95], 0.03, 0.03, 4, wit);
  doos(m, -1.6, 0.68, -1.4, -0.4, 0.74, -0.7, [0.7, 0.68, 0.62]);
  doos(m, -1.05, -0.3, -1.1, -0.95, 0.68, -1, [0.4, 0.4, 0.42]);
  const mens = { y: 0, lengte: 1, arm: false, pet: true, haar: 0.3, huid: verf('#e0ac85') };
  staand(m, { ...mens, x: 0.5, z: -1.6, trui: verf('#e8c12e'), broek: verf('#34435c') });
  staand(m, { ...mens, x: 2.4, z: -1, trui: verf('#c8342c'), broek: verf('#2b2b30'), arm: true });
  return m;
}

/** Three round bales of straw. */
export function strobalen(): MeshData {
  const m = leegMesh();
  const stro = verf('#d8b35c');
  for (const [x, z] of [
    [0, 0],
    [1.9, 0.5],
  ]) {
    staaf(m, [x, 0.75, z - 0.65], [x, 0.75, z + 0.65], 0.85, 0.85, 12, stro, mulc(stro, 0.85));
    for (const k of [-1, 1]) {
      const rond = leegMesh();
      cilinder(rond, 0, 0, 0, 0.85, 0.01, 12, mulc(stro, 0.8));
      for (let v = 0; v < rond.p.length; v += 3) {
        m.p.push(x + rond.p[v], 0.75 + rond.p[v + 2], z + k * 0.65);
        m.n.push(0, 0, k);
        m.c.push(...mulc(stro, 0.82));
      }
      const s = m.p.length / 3 - rond.p.length / 3;
      for (const i of rond.i) m.i.push(s + i);
    }
  }
  return naarBuiten(m);
}

/** A fence of split rails, 6 m long. */
export function houtHek(): MeshData {
  const m = leegMesh();
  const hout = verf('#a58a68');
  for (const x of [-3, 0])
    doos(m, x - 0.08, -0.8, -0.08, x + 0.08, 1.25, 0.08, hout, mulc(hout, 0.85));
  for (const [y, k] of [
    [0.5, 0.05],
    [0.95, -0.04],
  ])
    doos(m, -3, y + k, -0.12, 3, y + 0.13 + k, -0.05, hout, mulc(hout, 0.9));
  return m;
}

export function plaatsZoom({ engine, groep, zet }: Wereld, plan: Zoom): void {
  zet(haag(), plan.hagen);
  zet(populier(), plan.populieren);
  const schaduw = kwaliteit() !== 'laag';
  for (const [m, lijst] of [
    [camper, plan.kampen],
    [strobalen, plan.balen],
    [houtHek, plan.hekken],
  ] as const)
    if (lijst.length > 0) legKopieen(engine, groep, m(), lijst, schaduw);
}
