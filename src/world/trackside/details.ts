/** Crowds outside the bends, the paddock behind the pits, pebbles and parasols. */

import { mulc, type Vec3 } from '../../core/base/math';
import { rng } from '../../core/base/noise';
import { kwaliteit } from '../../core/base/quality';
import { doos, leegMesh, type MeshData, type MeshInstance } from '../../core/shapes/mesh';
import { ROAD_EDGE } from '../../track/model/circuits';
import { beside, type Spot } from '../base/beside';
import { placeCopies } from '../base/scatter';
import { lump, screenColour, staaf, triangleAwayFrom } from '../base/shapes';
import type { Build, World } from '../base/types';
import { evenBanks, publiek, vangHek } from './crowd';
import { paddockTent, teamTruck } from './paddock';

/** Bends sharper than this draw a crowd (rad per sample), at most one per so many samples. */
const BEND = 0.085;
const CROWDS_APART = 26;
/** The ground that the crowd of one bend takes, along the road and away from it (m). */
const CROWD = [28, 8] as const;
/** Where the ground rises or falls more than this over 3 m, no crowd stands (m). */
const SLOPE = 1.5;
/** The most by which a crowd's bank is raised (m). */
const BANK_HEIGHT = 2.1;
/** Pebbles are too small to be seen from farther away (m). */
const PEBBLE_SIGHT = 250;
/** The paddock's ground differs at most this much from the pit building's (m). */
const LEVEL = 2.5;
/** Radius of the ground that each takes (m). */
const ROOM = { crowd: 6, lorry: 8.5, tent: 5.5, flag: 3, parasol: 1.5 };

const TEAMS = ['#ff7a26', '#4d73ff', '#f2f2f2', '#e63333', '#40bf66', '#ffd133'].map(screenColour);

/** Two pebbles. */
export function kiezel(): MeshData {
  const m = leegMesh();
  const stone = (x: number, z: number, rx: number, ry: number, rz: number, c: Vec3, seed: number) =>
    lump(m, {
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
  stone(0, 0, 0.22, 0.12, 0.17, [0.55, 0.53, 0.5], 3);
  stone(0.35, 0.15, 0.13, 0.08, 0.11, [0.62, 0.6, 0.56], 4);
  return m;
}

/** A beach parasol, in gores of its colour and white, with a lounger and a towel. */
export function parasol(colour: Vec3): MeshData {
  const m = leegMesh();
  const canvas: Vec3 = [0.95, 0.9, 0.8];
  staaf(m, [0, -0.4, 0], [0.1, 2.45, 0], 0.035, 0.03, 5, [0.9, 0.9, 0.9]);
  const top: Vec3 = [0.1, 2.55, 0];
  for (let k = 0; k < 10; k++) {
    const edge = (g: number, y: number): Vec3 => [0.1 + Math.cos(g) * 1.5, y, Math.sin(g) * 1.5];
    const a = (k / 10) * 6.2832;
    const b = a + 0.62832;
    const c: Vec3 = k % 2 ? [0.96, 0.95, 0.92] : colour;
    triangleAwayFrom(m, edge(a, 1.95), edge(b, 1.95), top, c, [0.1, 1, 0]);
    triangleAwayFrom(
      m,
      edge(a, 1.95),
      edge(b, 1.95),
      edge((a + b) / 2, 1.78),
      mulc(c, 0.85),
      [0.1, 1.9, 0],
    );
  }
  doos(m, 0.6, 0.2, -0.33, 2.0, 0.28, 0.33, canvas, mulc(canvas, 0.7));
  for (const x of [0.75, 1.85])
    doos(m, x - 0.03, -0.3, -0.3, x + 0.03, 0.2, 0.3, [0.8, 0.78, 0.72]);
  triangleAwayFrom(
    m,
    [0.6, 0.28, -0.33],
    [0.6, 0.28, 0.33],
    [0.05, 0.75, 0.33],
    canvas,
    [1, -1, 0],
  );
  triangleAwayFrom(
    m,
    [0.6, 0.28, -0.33],
    [0.05, 0.75, 0.33],
    [0.05, 0.75, -0.33],
    canvas,
    [1, -1, 0],
  );
  doos(m, 0.9, 0.28, -0.28, 1.8, 0.3, 0.28, mulc(colour, 1.05));
  return m;
}

const clearOfRoad = ({ L }: World, x: number, z: number, m: number): boolean => {
  const { i, d } = L.idx(x, z, 60);
  return i < 0 || d > m;
};

/** Height of the ground under a crowd: people want to see the road, so where it lies lower, their bank is higher. */
export const crowdHeight = (ground: number, road: number): number =>
  Math.max(ground, Math.min(road + 0.35, ground + BANK_HEIGHT));

/** Spectators behind a fence, outside the tightest bends. */
export function planBendCrowds(w: World): undefined {
  const { path, L, room, common } = w;
  const s = path.samples;
  const stands: MeshInstance[] = [];
  let last = -999;
  for (let i = 20; i < s.length - 10; i += 3) {
    const { y: road, turn } = s[i];
    if (Math.abs(turn) < BEND || i - last < CROWDS_APART) continue;
    // Outside of the bend: a growing heading bends away from `right`.
    const side = turn > 0 ? 1 : -1;
    const at = (off: number, along: number): Spot => beside(w, s[i], side, off, '-z', along);
    const good = ([-14, 0, 14] as const).every((along) => {
      const fence = at(ROAD_EDGE + 12, along);
      const crowd = at(ROAD_EDGE + 15, along);
      const more = along === 0 ? 2 : 0;
      return (
        clearOfRoad(w, fence.x, fence.z, ROAD_EDGE + 6 + more) &&
        clearOfRoad(w, crowd.x, crowd.z, ROAD_EDGE + 8 + more)
      );
    });
    const middle = at(ROAD_EDGE + 15, 0);
    if (!good) continue;
    if (L.zeeNiveau !== null && L.hoogte(middle.x, middle.z).y < L.zeeNiveau + 1) continue;
    if (!room.isOpenBox(middle, ...CROWD)) continue;
    last = i;
    const fence = at(ROAD_EDGE + 12, 0);
    common.fences.push({ ...fence, y: crowdHeight(fence.y, road) });
    for (const c of [-1, 0, 1]) {
      const p = at(ROAD_EDGE + 15, c * 8.6);
      // Nobody stands on a steep bank or against a wall.
      const steep = [
        [3, 0],
        [0, -4],
        [0, 4],
      ].some(([back, along]) => {
        const { y } = at(ROAD_EDGE + 15 + back, c * 8.6 + along);
        return Math.abs(y - p.y) > SLOPE;
      });
      if (!clearOfRoad(w, p.x, p.z, ROAD_EDGE + 9.5) || steep) continue;
      common.crowds[(i + c + 3) % 3].push({ ...p, y: crowdHeight(p.y, road) });
      stands.push(p);
    }
  }
  // Claimed together: neighbours in one bend may overlap.
  for (const p of stands) room.claim(p, ROOM.crowd);
}

/** Draws the spectators of all parts and the fences before them. */
export function placeCrowds({ engine, groep, common, zet }: World): void {
  evenBanks(common.crowds.flat());
  for (const [nr, spots] of common.crowds.entries()) {
    const seed = 31 + 17 * nr;
    if (spots.length > 0) zet(publiek(seed), spots, undefined, publiek(seed, true));
  }
  if (common.fences.length > 0) placeCopies(engine, groep, vangHek(28), common.fences);
}

/** Flags in front of the pit building, tents and team lorries behind it. */
export function paddock(w: World): Build | undefined {
  const { engine, groep, L, floor, room, common } = w;
  const pit = L.pitPlek;
  if (!pit) return undefined;
  const { fw, right, kant, heading } = pit;
  const front = -heading + (kant > 0 ? Math.PI : 0);
  const level = floor(pit.x, pit.z);
  const lorries: MeshInstance[] = [];
  const tents: MeshInstance[] = [];
  const put = (
    list: MeshInstance[],
    along: number,
    behind: number,
    clear: number,
    takes: number,
    extra: Partial<MeshInstance> = {},
  ) => {
    const x = pit.x + fw[0] * along + right[0] * kant * behind;
    const z = pit.z + fw[1] * along + right[2] * kant * behind;
    const y = floor(x, z);
    if (!clearOfRoad(w, x, z, ROAD_EDGE + clear) || Math.abs(y - level) > LEVEL) return;
    list.push({ x, y, z, rot: front, ...extra });
    room.claim({ x, z }, takes);
  };
  for (let q = 0; q < 6; q++) {
    const along = -20.5 + 8.2 * q;
    put(lorries, along, 20, 14, ROOM.lorry, { rot: front + Math.PI / 2, tint: TEAMS[q] });
    put(tents, along, 9.5, 10, ROOM.tent, { tint: q % 2 ? undefined : TEAMS[q] });
  }
  for (let f = 0; f < 9; f++) put(common.flags[f % 2], -26 + 6.5 * f, -9, 6, ROOM.flag);
  return () => {
    if (lorries.length > 0) placeCopies(engine, groep, teamTruck(), lorries);
    if (tents.length > 0) placeCopies(engine, groep, paddockTent(), tents);
  };
}

/** Pebbles on the verges and parasols on the beach, from one generator. */
export function pebblesAndParasols(w: World): Build {
  const { engine, groep, path, L, room } = w;
  const r = rng(Math.floor(path.totalLength));
  const stones = L.bioom !== 'stad' && kwaliteit() !== 'laag' ? pebbles(w, r) : [];
  const beach =
    L.bioom === 'kust' && L.zeeNiveau !== null ? placeParasols(w, L.zeeNiveau, r) : [[], []];
  for (const p of beach.flat()) room.claim(p, ROOM.parasol, 'slight');
  return () => {
    if (stones.length > 0) placeCopies(engine, groep, kiezel(), stones, false, PEBBLE_SIGHT);
    const [orange, blue] = beach;
    if (orange.length > 0) placeCopies(engine, groep, parasol(screenColour('#ff6600')), orange);
    if (blue.length > 0) placeCopies(engine, groep, parasol(screenColour('#1d4ed8')), blue);
  };
}

function pebbles(w: World, r: () => number): MeshInstance[] {
  const { path, floor } = w;
  const list: MeshInstance[] = [];
  for (let i = 0; i < path.samples.length; i += 2) {
    const s = path.samples[i];
    for (const side of [-1, 1]) {
      if (r() < 0.45) continue;
      const off = (ROAD_EDGE + 4.5 + 9 * r()) * side;
      const x = s.x + s.right[0] * off + 3 * (r() - 0.5);
      const z = s.z + s.right[2] * off + 3 * (r() - 0.5);
      if (!clearOfRoad(w, x, z, ROAD_EDGE + 4)) continue;
      list.push({
        x,
        y: floor(x, z),
        z,
        rot: 6.28 * r(),
        scale: 0.6 + 1.1 * r(),
        tint: [0.85 + 0.3 * r(), 0.85 + 0.25 * r(), 0.85 + 0.2 * r()],
      });
    }
  }
  return list;
}

/** Up to forty parasols on the beach, orange and blue by turns. */
function placeParasols({ L, floor }: World, sea: number, r: () => number): MeshInstance[][] {
  const lists: MeshInstance[][] = [[], []];
  for (let attempt = 0, standing = 0; attempt < 3000 && standing < 40; attempt++) {
    const x = L.cx + 1400 * (r() - 0.5);
    const z = L.cz + 1400 * (r() - 0.5);
    const h = L.hoogte(x, z);
    if (h.d < 30 || h.y < sea + 0.4 || h.y > sea + 2.6) continue;
    lists[standing % 2].push({ x, y: floor(x, z), z, rot: 6.28 * r() });
    standing++;
  }
  return lists;
}
