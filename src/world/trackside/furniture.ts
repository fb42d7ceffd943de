import * as THREE from 'three';
import { zachteGloed } from '../../core/canvas';
import type { MeshInstance } from '../../core/mesh';
import { KERB_W, ROAD_HALF } from '../../track/circuits';
import { ligtGrind } from '../../track/gravel';
import { plaatsAfstandsborden } from '../../track/structures';
import type { Bioom, Landscape, PathSample, Theme, TrackPath } from '../../track/types';
import { isNacht, isSchemer } from '../base/light';
import type { Bezet } from '../base/room';
import { opMuur, type Vloer } from '../base/surface';
import type { Wereld } from '../base/types';
import { plaatsMerkborden } from './boards';
import { recht } from './footbridge';
import { bandenstapel, lantaarn, lichtmast, lichtVlekMat, marshalpost } from './props';
import { tribune } from './stand';

/** Outer edge of the kerb (m from the centre line). */
const RAND = ROAD_HALF + KERB_W;
/** What stands beside the road keeps this far from the middle of any road (m). */
const VRIJ = RAND + 6;
/** Low things just behind the guardrail may stand a little nearer. */
const VRIJ_RAIL = RAND + 4.7;
/** A stand's reach from its middle, along the road and away from it (m). */
const TRIBUNE_LANGS = 15;
const TRIBUNE_VOOR = 3.4;
const TRIBUNE_ACHTER = 4.5;
/** Every so many samples a street light, by turns left and right. */
const MAST_ELKE = 12;
const MAST_HOOG = 16.7;
/** By night they stand closer. */
const MAST_ELKE_NACHT = 8;
/** Side of a pool of light (m), and the cells in which it follows the ground. */
const VLEK = 27;
const VLEK_VAKKEN = 9;
/** A pool's cell that rises more than this lies against a wall (m). */
const STEIL = 2;

export interface Meubels {
  tribunes: MeshInstance[];
  borden: [MeshInstance[], MeshInstance[], MeshInstance[]];
  masten: MeshInstance[];
  /** the road sample beside each mast */
  licht: PathSample[];
  posten: MeshInstance[];
  banden: MeshInstance[];
  lantaarns: MeshInstance[];
}

/** Where everything along the road stands. No chance is involved. */
export function planMeubels(
  path: TrackPath,
  L: Landscape,
  vloer: Vloer,
  bioom: Bioom,
  theme: Theme,
): Meubels {
  const s = path.samples;
  const n = s.length;
  const gp = path.soort === 'gp';
  const plan: Meubels = {
    tribunes: [],
    borden: [[], [], []],
    masten: [],
    licht: [],
    posten: [],
    banden: [],
    lantaarns: [],
  };
  const langs = (i: number, kant: 1 | -1, af: number): MeshInstance => {
    const p = s[i % n];
    const x = p.x + p.right[0] * kant * (RAND + af);
    const z = p.z + p.right[2] * kant * (RAND + af);
    return { x, y: vloer(x, z), z, rot: -p.heading + (kant > 0 ? Math.PI : 0) };
  };
  const vrij = ({ x, z }: MeshInstance, min = VRIJ): boolean => L.idx(x, z, 40).d > min;

  const tribuneBij = (i: number, kant: 1 | -1): void => {
    const p = langs(i, kant, 12);
    if (!vrij(p)) return;
    // Its floor lies on the highest ground under it; its walls reach down to the rest.
    const c = Math.cos(p.rot ?? 0);
    const d = Math.sin(p.rot ?? 0);
    for (const x of [-TRIBUNE_LANGS, 0, TRIBUNE_LANGS]) {
      for (const z of [-TRIBUNE_VOOR, TRIBUNE_ACHTER]) {
        const px = p.x + x * c + z * d;
        const pz = p.z - x * d + z * c;
        if (L.idx(px, pz, 40).d < VRIJ) return;
        p.y = Math.max(p.y, vloer(px, pz));
      }
    }
    if (plan.tribunes.some((q) => Math.hypot(q.x - p.x, q.z - p.z) < 2 * TRIBUNE_LANGS + 0.5))
      return;
    const pit = L.pitPlek;
    if (pit && Math.hypot(pit.x - p.x, pit.z - p.z) < 44) return;
    plan.tribunes.push(p);
  };
  // Stands along the start, then outside the bends.
  for (const i of [4, 12, 20, 28, 36]) if (recht(s, i, 4)) tribuneBij(i, 1);
  const [elke, meest] = gp ? [28, 18] : [49, 9];
  for (let i = 8; i < n; i += 7) {
    const { turn } = s[(i + 4) % n];
    if (Math.abs(turn) > 0.1 && i % elke === 8 && plan.tribunes.length < meest && recht(s, i, 3)) {
      tribuneBij(i, turn > 0 ? 1 : -1);
    }
    if (i % 35 === 15) {
      const p = langs(i, i % 70 === 15 ? 1 : -1, 6.2);
      if (vrij(p) && !opMuur(vloer, p.x, p.z)) plan.borden[i % 3].push(p);
    }
  }
  for (let i = 30; i < n; i += 60) {
    const p = langs(i, -1, 6.6);
    const bord = plan.borden.flat().some((q) => Math.hypot(q.x - p.x, q.z - p.z) < 9);
    if (vrij(p) && !bord && !opMuur(vloer, p.x, p.z)) plan.posten.push(p);
  }
  planBanden(plan, path, langs, vrij);

  const donker = isSchemer(theme);
  if (bioom === 'stad') {
    const om = donker ? MAST_ELKE_NACHT : MAST_ELKE;
    for (let i = om; i < n - 4; i += om) {
      const kant = (i / om) % 2 ? 1 : -1;
      const p = langs(i, kant, 6.4);
      if (!vrij(p)) continue;
      plan.masten.push(p);
      plan.licht.push(s[i]);
    }
  } else if (donker) {
    for (let i = 10; i < n; i += 10) {
      const p = langs(i, -1, 5.1);
      if (vrij(p, VRIJ_RAIL)) plan.lantaarns.push(p);
    }
  }
  return plan;
}

/** Tyre walls behind the guardrail where a gravel trap ends: outside the sharp bends. */
function planBanden(
  plan: Meubels,
  { samples: s }: TrackPath,
  langs: (i: number, kant: 1 | -1, af: number) => MeshInstance,
  vrij: (p: MeshInstance, min?: number) => boolean,
): void {
  for (let i = 8; i < s.length - 8; i += 2) {
    for (const kant of [1, -1] as const) {
      if (!ligtGrind(s, i, kant)) continue;
      const p = langs(i, kant, 5.1);
      if (vrij(p, VRIJ_RAIL)) plan.banden.push(p);
    }
  }
}

/** The room that stands take, for everything that grows. */
export const bezetDoor = (plan: Meubels): Bezet[] =>
  plan.tribunes.flatMap(({ x, z, rot = 0 }) =>
    [-10, 0, 10].map((af) => ({ x: x + Math.cos(rot) * af, z: z - Math.sin(rot) * af, r: 8 })),
  );

export function plaatsMeubels(w: Wereld, plan: Meubels): void {
  const { engine, groep, zet, path } = w;
  zet(tribune(), plan.tribunes);
  plaatsMerkborden(engine, groep, plan.borden);
  zet(bandenstapel(), plan.banden);
  zet(marshalpost(), plan.posten);
  zet(lantaarn(), plan.lantaarns);
  zet(lichtmast(), plan.masten);
  if (plan.masten.length > 0 && isNacht(w.theme)) bouwLicht(w, plan);
  plaatsAfstandsborden(groep, path);
}

/** Pools of light under the street lights, and a glow around their lamps. */
function bouwLicht({ groep, vloer, L }: Wereld, { masten, licht }: Meubels): void {
  // A pool follows the ground: a small grid that hangs just above what is drawn.
  const p: number[] = [];
  const uv: number[] = [];
  const i: number[] = [];
  licht.forEach((weg, nr) => {
    // Its middle lies on the road, a little toward the mast.
    const x0 = weg.x + 0.2 * (masten[nr].x - weg.x) - VLEK / 2;
    const z0 = weg.z + 0.2 * (masten[nr].z - weg.z) - VLEK / 2;
    const begin = p.length / 3;
    for (let a = 0; a <= VLEK_VAKKEN; a++) {
      for (let b = 0; b <= VLEK_VAKKEN; b++) {
        const u = a / VLEK_VAKKEN;
        const v = b / VLEK_VAKKEN;
        const x = x0 + u * VLEK;
        const z = z0 + v * VLEK;
        p.push(x, vloer(x, z) + 0.08, z);
        uv.push(u, v);
        if (a === VLEK_VAKKEN || b === VLEK_VAKKEN) continue;
        const k = begin + a * (VLEK_VAKKEN + 1) + b;
        i.push(k, k + 1, k + VLEK_VAKKEN + 2, k, k + VLEK_VAKKEN + 2, k + VLEK_VAKKEN + 1);
      }
    }
  });
  // It ends at the foot of a wall.
  const plat = i.filter((_, nr) => {
    const [a, b, c] = [0, 1, 2].map((k) => p[3 * i[nr - (nr % 3) + k] + 1]);
    return Math.max(a, b, c) - Math.min(a, b, c) < STEIL;
  });
  const vlakken = new THREE.BufferGeometry();
  vlakken.setAttribute('position', new THREE.Float32BufferAttribute(p, 3));
  vlakken.setAttribute('uv', new THREE.Float32BufferAttribute(uv, 2));
  vlakken.setIndex(plat);
  const vlek = new THREE.Mesh(vlakken, lichtVlekMat('#ffa45c', 0.6));
  vlek.renderOrder = 1;
  groep.add(vlek);

  const geo = new THREE.BufferGeometry();
  L.lampen = masten.map(({ x, y, z }) => ({ plek: [x, y + MAST_HOOG, z], voet: y }));
  const plekken = L.lampen.flatMap(({ plek }) => plek);
  geo.setAttribute('position', new THREE.Float32BufferAttribute(plekken, 3));
  const mat = new THREE.PointsMaterial({
    map: zachteGloed(),
    color: '#fff2d8',
    size: 9,
    sizeAttenuation: true,
    transparent: true,
    depthWrite: false,
    blending: THREE.AdditiveBlending,
  });
  groep.add(new THREE.Points(geo, mat));
}
