/**
 * What enlivens the straights: the lap is cut into stretches, and each side of a stretch has a scene
 * of its own, never the same as the one before it.
 */

import { mulc, type Vec3 } from '../../core/base/math';
import { hash2 } from '../../core/base/noise';
import { kwaliteit } from '../../core/base/quality';
import {
  cilinder,
  doos,
  leegMesh,
  type MeshData,
  type MeshInstance,
  turnOutward,
} from '../../core/shapes/mesh';
import { sampleAt } from '../../track/model/path';
import { beside, type Side, type Spot } from '../base/beside';
import { offBanks } from '../base/foothold';
import { placeCopies } from '../base/scatter';
import { treeBeforeScreen } from '../base/screens';
import { lump, quadAwayFrom, screenColour, staaf } from '../base/shapes';
import { onWall } from '../base/surface';
import type { Build, World } from '../base/types';
import { loof } from '../nature/trees';
import { boardFits } from './boards';
import { crowdHeight } from './details';
import { standingPerson } from './people';

/** Length of a stretch (m). */
const STRETCH = 66;
/** Share of the stretches that stay open, for the view. */
const OPEN_SHARE = 0.2;
/** A stretch that bends more than this in all is left to the bends' own crowds (rad). */
const BEND = 0.45;

type Scene = 'hedge' | 'poplars' | 'campers' | 'crowd' | 'boards' | 'bales' | 'flags' | 'fence';

/** By landscape, and by circuits that differ from theirs. */
const SCENES: Partial<Record<string, readonly Scene[]>> = {
  bos: ['crowd', 'hedge', 'campers', 'poplars', 'boards', 'bales', 'flags'],
  kust: ['crowd', 'fence', 'campers', 'boards', 'flags', 'hedge'],
  duin: ['crowd', 'fence', 'boards', 'campers', 'flags'],
  berg: ['fence', 'crowd', 'bales', 'campers', 'boards'],
  ijs: ['crowd', 'flags', 'boards'],
  'gp-monza': ['hedge', 'crowd', 'flags', 'hedge', 'boards'],
  'gp-spa': ['fence', 'crowd', 'campers', 'boards'],
  'gp-suzuka': ['flags', 'crowd', 'boards', 'flags'],
  'gp-nurburgring': ['fence', 'campers', 'crowd', 'bales'],
  'gp-silverstone': ['flags', 'boards', 'bales', 'crowd'],
};

/** Sharper bends have a catch net with banners, which hides the verge (rad per sample). */
const NET_BEND = 0.03;
/** From the middle of the road (m): just behind the rail, on the verge, and in the field beyond. */
const RAIL = 13.5;
const VERGE = 15;
const FIELD = 21.5;
/** Where something stands, a crowd moves along its stretch (m). */
const CROWD_SHIFTS = [0, 8, -8, 16, -16];
/** Radius of the ground that each takes (m). */
const ROOM = { campers: 6, crowd: 6, row: 3.2, poplar: 4, board: 4, flag: 1 };
/** How far a piece of a hedge and the crown of a poplar reach from their middle (m). */
const REACH = { hedge: 3, poplar: 2 };
const HEDGE_HIGH = 3;

/** Which scene belongs to each stretch and where its things stand. No chance is involved. */
export function roadsideScenes(w: World): Build | undefined {
  const { engine, groep, path, L, floor, bioom, room, common, zet } = w;
  const kinds = SCENES[w.def.id] ?? SCENES[bioom];
  if (!kinds) return undefined;
  const hedges: MeshInstance[] = [];
  const poplars: MeshInstance[] = [];
  const campers: MeshInstance[] = [];
  const bales: MeshInstance[] = [];
  const fences: MeshInstance[] = [];
  const crowds: MeshInstance[][] = [[], [], []];
  const boards: MeshInstance[] = [];
  const flags: MeshInstance[][] = [[], []];
  const pit = L.pitPlek;
  const sea = L.zeeNiveau ?? -Infinity;
  const seed = path.samples.length;

  /** A spot beside the road; null where something is in the way. */
  const free = (d: number, side: Side, off: number, radius: number): Spot | null => {
    if (off <= VERGE && Math.abs(sampleAt(path, d).turn) > NET_BEND) return null;
    const spot = beside(w, d, side, off, '-z');
    const { x, y, z } = spot;
    if (L.idx(x, z, 40).d < off - 0.6) return null;
    if (pit && Math.hypot(pit.x - x, pit.z - z) < 46) return null;
    if (!room.isFree(spot, radius)) return null;
    return y < sea + 1 || onWall(floor, x, z) ? null : spot;
  };
  const row = (
    list: MeshInstance[],
    d0: number,
    side: 1 | -1,
    off: number,
    every: number,
    radius: number,
    other: (nr: number) => Partial<MeshInstance> = () => ({}),
  ): void => {
    const n = Math.floor((STRETCH - 6) / every);
    for (let k = 0; k < n; k++) {
      const p = free(d0 + 3 + (k + 0.5) * every, side, off, radius);
      if (p) list.push({ ...p, ...other(k) });
    }
  };

  const scene: Record<Scene, (d: number, side: 1 | -1) => void> = {
    hedge: (d, side) => row(hedges, d, side, VERGE, 6, 3),
    fence: (d, side) => row(fences, d, side, VERGE, 6, 3),
    poplars: (d, side) =>
      row(poplars, d, side, FIELD, 9.5, 3, (k) => ({
        rot: k * 2.1,
        scale: 0.85 + 0.35 * hash2(k, Math.round(d), 5),
      })),
    campers: (d, side) =>
      row(campers, d, side, FIELD, 12, 5, (k) => {
        const t = hash2(k, Math.round(d), 6);
        return { tint: [1 - 0.3 * t, 0.97 - 0.1 * t, t > 0.5 ? 1 : 0.75 + 0.4 * t] };
      }),
    bales: (d, side) =>
      row(bales, d, side, FIELD + 5, 19, 4, (k) => ({ rot: 1.3 * k + d, scale: 1.15 })),
    flags: (d, side) => {
      row(flags[0], d, side, RAIL + 1, 16, 1);
      row(flags[1], d + 8, side, RAIL + 1, 16, 1);
    },
    boards: (d, side) => {
      // In pairs of two kinds.
      const kind = Math.round(d / STRETCH);
      for (const k of [0, 1]) {
        const some: MeshInstance[] = [];
        row(some, d + 8 * k, side, RAIL + 0.2, 30, 4);
        // Inside a bend two of them come close.
        const fitting = some.filter((p) => boardFits(w, p));
        common.boards[(kind + k) % 3].push(...fitting);
        boards.push(...fitting);
      }
    },
    crowd(d, side) {
      const middle = CROWD_SHIFTS.map((shift) => d + STRETCH / 2 + shift).find((at) =>
        [-11, 0, 11].every((along) => free(at + along, side, 19.1, 3)),
      );
      const fence = middle !== undefined && free(middle, side, 19.1, 3);
      if (!fence) return;
      const road = sampleAt(path, middle).y;
      common.fences.push({ ...fence, y: crowdHeight(fence.y, road) });
      for (const k of [-1, 0, 1]) {
        const p = free(middle + 8.6 * k, side, 22.1, 4);
        const around = [0, -4, 4].map((o) => free(middle + 8.6 * k + o, side, o ? 22.1 : 25, 4));
        if (p && around.every((q) => q && Math.abs(q.y - p.y) < 1.5))
          crowds[k + 1].push({ ...p, y: crowdHeight(p.y, road) });
      }
    },
  };

  for (const side of [1, -1] as const) {
    let last = -1;
    for (let nr = 2; (nr + 1) * STRETCH < path.totalLength; nr++) {
      const d = nr * STRETCH;
      const bends = Math.abs(sampleAt(path, d + STRETCH).heading - sampleAt(path, d).heading);
      if (bends > BEND || hash2(nr, side, seed) < OPEN_SHARE) continue;
      let choice = Math.floor(hash2(nr, side, seed + 1) * kinds.length);
      if (choice === last) choice = (choice + 1) % kinds.length;
      last = choice;
      scene[kinds[choice]](d, side);
    }
  }

  // Claimed when all scenes are known, since the things of one scene stand close together.
  const claim = (list: readonly MeshInstance[], r: number, weight?: 'slight') => {
    for (const p of list) room.claim(p, r, weight);
  };
  claim(campers, ROOM.campers);
  claim(crowds.flat(), ROOM.crowd);
  claim([...hedges, ...fences, ...bales], ROOM.row);
  claim(poplars, ROOM.poplar);
  claim(boards, ROOM.board);
  claim(flags.flat(), ROOM.flag, 'slight');
  crowds.forEach((list, k) => void common.crowds[k].push(...list));
  flags.forEach((list, k) => void common.flags[k].push(...list));

  return () => {
    const seen = hedges.filter((p) => !treeBeforeScreen(w, p, REACH.hedge, HEDGE_HIGH));
    zet(hedge(), seen);
    zet(
      populier(),
      poplars.filter((p) => !treeBeforeScreen(w, p, REACH.poplar)),
    );
    const shadow = kwaliteit() !== 'laag';
    for (const [m, list] of [
      [camper, offBanks(w, campers, ROOM.campers)],
      [strawBales, bales],
      [woodenFence, fences],
    ] as const)
      if (list.length > 0) placeCopies(engine, groep, m(), list, shadow);
  };
}

/** Bushes in a row, 6 m long. */
export function hedge(): MeshData {
  const m = leegMesh();
  const lumps = Array.from({ length: 6 }, (_, k): [number, number, number, number] => [
    -2.7 + 1.08 * k,
    0.4 + 0.3 * hash2(k, 1, 4),
    0.35 * hash2(k, 2, 4),
    0.9 + 0.25 * hash2(k, 3, 4),
  ]);
  loof(m, lumps, screenColour('#7fae4e'), 41, kwaliteit() === 'laag' ? 0 : 9);
  m._mat = 'blad';
  m._gfx2 = ['q_haag'];
  return m;
}

/** Tufts of leaves on a poplar. */
const TUFTS = 13;

/** A poplar: a tall, narrow crown down to a man's height. */
export function populier(): MeshData {
  const m = leegMesh();
  const green = screenColour('#6d9c48');
  const crown = { y: 6.4, r: 1.35, high: 5.1 };
  lump(m, {
    x: 0,
    y: crown.y,
    z: 0,
    rx: crown.r,
    ry: crown.high,
    rz: crown.r,
    seg: 7,
    ring: 7,
    ruw: 0.12,
    seed: 43,
    kleur: (op, [, y]) => mulc(green, 0.5 + 0.03 * y + 0.08 * op),
  });
  // Tufts that reach upward all around, so that its outline is ragged.
  for (let k = 0; k < TUFTS; k++) {
    const y = crown.y + crown.high * (-0.74 + (1.62 * k) / TUFTS);
    const r = crown.r * Math.sqrt(1 - ((y - crown.y) / crown.high) ** 2);
    const a = 2.4 * k;
    const shade = 0.85 + 0.3 * hash2(k, 3, 44);
    lump(m, {
      x: 0.72 * r * Math.cos(a),
      y: y + 0.5,
      z: 0.72 * r * Math.sin(a),
      rx: 0.3 + 0.34 * r,
      ry: 1.35,
      rz: 0.3 + 0.34 * r,
      seg: 5,
      ring: 3,
      ruw: 0.3,
      seed: 50 + k,
      kleur: (op) => mulc(green, shade * (0.8 + 0.02 * y + 0.22 * op)),
    });
  }
  staaf(m, [0, -0.8, 0], [0, 2.4, 0], 0.22, 0.16, 6, screenColour('#7d6a50'));
  m._mat = 'blad';
  m._gfx2Boom = ['populier'];
  return m;
}

/** A camper van with its awning out and two people who watch the race. */
export function camper(): MeshData {
  const m = leegMesh();
  const white: Vec3 = [0.94, 0.94, 0.92];
  const pane: Vec3 = [0.1, 0.13, 0.17];
  const stripe = screenColour('#d9662c');
  doos(m, -3, 0.45, 0.2, 2.1, 3.1, 2.4, white, white, mulc(white, 0.92));
  doos(m, 2.1, 0.45, 0.3, 3.5, 1.5, 2.3, white, white);
  doos(m, 2.1, 1.5, 0.35, 2.9, 2.5, 2.25, white, pane, pane);
  doos(m, -3.02, 1.05, 0.18, 2.12, 1.3, 2.42, stripe);
  for (const [a, b] of [
    [-2.4, -1.2],
    [0.7, 1.7],
  ])
    doos(m, a, 1.7, 0.17, b, 2.4, 0.2, pane);
  doos(m, -0.7, 0.6, 0.17, 0.2, 2.5, 0.2, mulc(white, 0.8));
  for (const x of [-2, 2.5]) {
    for (const z of [0.25, 2.1])
      doos(m, x - 0.36, -0.1, z, x + 0.36, 0.6, z + 0.25, [0.05, 0.05, 0.05]);
  }
  // Awning, in stripes.
  for (let k = 0; k < 8; k++) {
    const x = -2.9 + 0.55 * k;
    const c = k % 2 ? stripe : white;
    const y = 2.3;
    quadAwayFrom(
      m,
      [x, 2.95, 0.2],
      [x + 0.55, 2.95, 0.2],
      [x + 0.55, y, -2],
      [x, y, -2],
      c,
      [0, 0, 0],
    );
  }
  for (const x of [-2.85, 1.45]) staaf(m, [x, -0.5, -1.95], [x, 2.3, -1.95], 0.03, 0.03, 4, white);
  doos(m, -1.6, 0.68, -1.4, -0.4, 0.74, -0.7, [0.7, 0.68, 0.62]);
  doos(m, -1.05, -0.3, -1.1, -0.95, 0.68, -1, [0.4, 0.4, 0.42]);
  const person = {
    y: 0,
    lengte: 1,
    arm: false,
    cap: true,
    haar: 0.3,
    huid: screenColour('#e0ac85'),
  };
  standingPerson(m, {
    ...person,
    x: 0.5,
    z: -1.6,
    sweater: screenColour('#e8c12e'),
    broek: screenColour('#34435c'),
  });
  standingPerson(m, {
    ...person,
    x: 2.4,
    z: -1,
    sweater: screenColour('#c8342c'),
    broek: screenColour('#2b2b30'),
    arm: true,
  });
  return m;
}

/** Three round bales of straw. */
export function strawBales(): MeshData {
  const m = leegMesh();
  const straw = screenColour('#d8b35c');
  for (const [x, z] of [
    [0, 0],
    [1.9, 0.5],
  ]) {
    staaf(m, [x, 0.75, z - 0.65], [x, 0.75, z + 0.65], 0.85, 0.85, 12, straw, mulc(straw, 0.85));
    for (const k of [-1, 1]) {
      const round = leegMesh();
      cilinder(round, 0, 0, 0, 0.85, 0.01, 12, mulc(straw, 0.8));
      for (let v = 0; v < round.p.length; v += 3) {
        m.p.push(x + round.p[v], 0.75 + round.p[v + 2], z + k * 0.65);
        m.n.push(0, 0, k);
        m.c.push(...mulc(straw, 0.82));
      }
      const s = m.p.length / 3 - round.p.length / 3;
      for (const i of round.i) m.i.push(s + i);
    }
  }
  return turnOutward(m);
}

/** A fence of split rails, 6 m long. */
export function woodenFence(): MeshData {
  const m = leegMesh();
  const wood = screenColour('#a58a68');
  for (const x of [-3, 0])
    doos(m, x - 0.08, -0.8, -0.08, x + 0.08, 1.25, 0.08, wood, mulc(wood, 0.85));
  for (const [y, k] of [
    [0.5, 0.05],
    [0.95, -0.04],
  ])
    doos(m, -3, y + k, -0.12, 3, y + 0.13 + k, -0.05, wood, mulc(wood, 0.9));
  return m;
}
