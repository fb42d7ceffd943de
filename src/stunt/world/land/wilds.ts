/** What nature left around a stunt track: rocks and tufts on its dams, boulders and woods on the hills. */
import type { Vec3 } from '../../../core/base/math';
import { rng } from '../../../core/base/noise';
import { kwaliteit } from '../../../core/base/quality';
import { fitHeight, modelExists } from '../../../world/models/merged';
import { asModels, type Thing } from '../../../world/models/people';
import { nearRoad, roadDistance } from '../road/near';
import { ruis } from './lands';
import { type StuntWorld, settle } from './survey';
import type { StuntTree } from './woods';

/** On the dams: a thing every so many points, on level road lower than this (m). */
const DAM = { every: 18, highest: 15, upright: 0.9 };
/** Groups of rocks keep this far from the road (m); so many pieces are wanted. */
const GROUPS = { away: 32, pieces: 130, few: 40, tries: 20 };
/** The land's edge, where mountains stand (m). */
const EDGE = 90;
/** Most that a rock is sunk into a slope, as a share of its height. */
const ROCK_SUNK = 0.65;
const WOODS = {
  wanted: { laag: 900, middel: 2200, hoog: 3800, ultra: 4800 },
  tries: 30,
  away: 24,
  /** ground that slopes more is bare */
  slope: 0.6,
  /** below this noise lie meadows */
  meadow: 0.15,
};
const GROVE = { tries: 420, away: 14, beyond: 70 };

/** Room that a tree or rock wants from what people built (m). */
const TRUNK = 1.5;

const heightOf = (key: string): number => {
  if (key === 's_Bush_Common_Flowers') return 1.8;
  if (key === 'k_cactus_short') return 2.4;
  return 1.1;
};

/** Rocks and tufts beside low road. */
export function planDams(w: StuntWorld): undefined {
  const { track, land, floor, room } = w;
  const r = rng(Math.trunc(track.lengte));
  const rocks: Thing[] = [];
  const tufts: Thing[] = [];
  for (let i = 0; i < track.pts.length; i += DAM.every) {
    const q = track.pts[i];
    if (q.gat || q.el || q.p[1] >= DAM.highest || q.u[1] < DAM.upright) continue;
    for (const side of [-1, 1]) {
      if (r() < 0.35) continue;
      const away = side * (q.b / 2 + 3 + 9 * r());
      const x = q.p[0] + away * q.r[0];
      const z = q.p[2] + away * q.r[2];
      const rock = r() < 0.55;
      const thing: Thing = {
        x,
        y: floor(x, z) - 0.3,
        z,
        rot: 2 * Math.PI * r(),
        scale: rock ? 0.7 + 1.3 * r() : 0.8 + 0.6 * r(),
        k: Math.floor(4 * r()),
        tint: rock ? land.rock : undefined,
      };
      if (room.isOpen(thing, TRUNK)) (rock ? rocks : tufts).push(thing);
    }
  }
  const boulders = ['s_Rock_Medium_1', 's_Rock_Medium_2', 's_Rock_Medium_3'].filter(modelExists);
  const plants = land.tufts.filter(modelExists);
  for (const model of [
    ...asModels(boulders, rocks, 2.4),
    ...asModels(plants, tufts, heightOf, false),
  ])
    w.invite({ models: settle(floor, model, ROCK_SUNK) });
}

/** Groups of rocks on the hills. */
export function planBoulders(w: StuntWorld): undefined {
  const { track, land, floor, room, terrain } = w;
  if (!terrain) return undefined;
  const r = rng(Math.trunc(track.lengte) + 1);
  const away = roadDistance(nearRoad(track.pts, 12), 64);
  const keys = land.rocks.filter(modelExists);
  const wanted = kwaliteit() === 'laag' ? GROUPS.few : GROUPS.pieces;
  const wide = (terrain.nx - 1) * terrain.cel;
  const deep = (terrain.nz - 1) * terrain.cel;
  let count = 0;
  for (let tries = 0; tries < GROUPS.tries * wanted && count < wanted; tries++) {
    const x = terrain.x0 + wide * r();
    const z = terrain.z0 + deep * r();
    if (away(x, z) < GROUPS.away) continue;
    const [u, v] = [x - terrain.x0, z - terrain.z0];
    if (Math.min(u, v, wide - u, deep - v) < EDGE) continue;
    const size = 14 + 30 * r();
    const group: Thing[] = [0, 1, 2].map(() => {
      const px = x + (r() - 0.5) * 1.2 * size;
      const pz = z + (r() - 0.5) * 1.2 * size;
      return {
        x: px,
        y: floor(px, pz) - 1,
        z: pz,
        rot: 2 * Math.PI * r(),
        scale: ((0.7 + 0.9 * r()) * size) / 24,
        k: Math.floor(keys.length * r()),
        tint: land.rock ?? [1.1, 1.07, 1],
      };
    });
    const tall = (key: string): number => (/tall|stone/.test(key) ? 22 : 11);
    const models = asModels(
      keys,
      group.filter((k) => room.isOpen(k, 8)),
      tall,
    ).flatMap((m) => settle(floor, m, ROCK_SUNK));
    if (models.length > 0 && w.invite({ models })) count += models.length;
  }
}

const treeHeight = (key: string): number => {
  if (key.startsWith('k_cactus')) return 6;
  return /Twisted|DeadTree_3/.test(key) ? 14 : 11;
};

const groveHeight = (key: string): number => {
  if (/Pine|q_den/.test(key)) return 13;
  if (/Common|q_loof/.test(key)) return key.includes('Bush') ? 2.4 : 11;
  if (key.includes('Twisted')) return 15;
  if (key.includes('Dead')) return 12;
  if (key.includes('tall')) return key.startsWith('k_') ? 6 : 14;
  return 3;
};

/** Whether a tree reaches into the space of trucks, however it and its square picture are turned. */
function overhangs({ space }: StuntWorld, { key, height, x, y, z }: StuntTree): boolean {
  const crown = Math.SQRT2 * Math.hypot(...fitHeight(key, height).half);
  return space([x - crown, y, z - crown], [x + crown, y + height, z + crown]);
}

/** Woods on the hills, most of them in sight of the road, with open meadows between them. */
function woods(w: StuntWorld): StuntTree[] {
  const { track, land, terrain, floor, room } = w;
  const keys = land.woods.filter(modelExists);
  if (!terrain || keys.length === 0) return [];
  const { pts } = track;
  const r = rng(Math.trunc(track.lengte) + 2);
  const away = roadDistance(
    nearRoad(pts, 8, () => true),
    48,
  );
  const wanted = Math.round(WOODS.wanted[kwaliteit()] * land.wooded);
  const trees: StuntTree[] = [];
  for (let tries = 0; tries < WOODS.tries * wanted && trees.length < wanted; tries++) {
    const { p } = pts[Math.floor(pts.length * r())];
    const a = 2 * Math.PI * r();
    const far = 30 + 240 * r() ** 0.8;
    const x = p[0] + far * Math.cos(a);
    const z = p[2] + far * Math.sin(a);
    if (terrain.hoogte(x, z) < 0 || ruis(1.9 * x + 300, 1.9 * z) < WOODS.meadow) continue;
    if (away(x, z) < WOODS.away || !room.isOpen({ x, z }, TRUNK)) continue;
    const y = floor(x, z);
    const [east, south] = [floor(x + 4, z), floor(x, z + 4)];
    if (Math.hypot(east - y, south - y) / 4 > WOODS.slope) continue;
    const tint: Vec3 = land.tree ?? [0.92 + 0.12 * r(), 0.95 + 0.1 * r(), 0.9 + 0.1 * r()];
    const key = keys[(7 * trees.length + Math.floor(Math.abs(13 * x + 7 * z))) % keys.length];
    const rot = 2 * Math.PI * r();
    const height = treeHeight(key) * (0.8 + 0.8 * r());
    const tree = { key, height, x, y: Math.min(y, east, south) - 0.3, z, rot, tint };
    if (!overhangs(w, tree)) trees.push(tree);
  }
  return trees;
}

/** Trees or rocks of the land on the ground beyond the stadium. */
function grove(w: StuntWorld): StuntTree[] {
  const { track, land, box, floor, room } = w;
  const keys = land.grove.filter(modelExists);
  if (keys.length === 0) return [];
  const r = rng(track.def.naam.length * 977 + 14);
  const away = roadDistance(
    nearRoad(track.pts, 3, () => true),
    32,
    true,
  );
  const ex = (box.maxX - box.minX) / 2 + GROVE.beyond;
  const ez = (box.maxZ - box.minZ) / 2 + GROVE.beyond;
  const count = kwaliteit() === 'laag' ? 0.35 * GROVE.tries : GROVE.tries;
  const trees: StuntTree[] = [];
  for (let k = 0; k < count; k++) {
    const a = 2 * Math.PI * r();
    const f = 1.12 + 0.9 * r();
    const x = (box.minX + box.maxX) / 2 + ex * f * Math.cos(a);
    const z = (box.minZ + box.maxZ) / 2 + ez * f * Math.sin(a);
    const rot = 2 * Math.PI * r();
    const scale = 0.8 + 0.7 * r();
    const key = keys[Math.floor(keys.length * r())];
    if (away(x, z) < GROVE.away || !room.isOpen({ x, z }, TRUNK)) continue;
    const height = groveHeight(key) * scale;
    const tint = /rock/.test(key) ? land.rock : land.tree;
    const tree = { key, height, x, y: floor(x, z) - 0.3, z, rot, tint: tint ?? [1, 1, 1] };
    if (!overhangs(w, tree)) trees.push(tree);
  }
  return trees;
}

export const planWoods = (w: StuntWorld): StuntTree[] => [...woods(w), ...grove(w)];
