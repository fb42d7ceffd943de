/**
 * Race furniture around a circuit, made as models: garages, masts, boards and stands; cacti in the
 * desert and herds on farmland. The same at every visit.
 */
import type { Vec3 } from '../core/base/math';
import { rng } from '../core/base/noise';
import type { MeshInstance } from '../core/shapes/mesh';
import { ROAD_EDGE } from '../track/model/circuits';
import { sampleAt } from '../track/model/path';
import { beside, type Side } from './base/beside';
import { beforeScreen, treeBeforeScreen } from './base/screens';
import type { World } from './base/types';
import { byKit } from './models/copies';
import { gkKitAan } from './models/library';
import { fitHeight, modelExists } from './models/merged';

/** Garages along the first stretch of the lap, this far apart (m). */
const GARAGE_APART = 9.5;
const GARAGES_END = 150;
/** The office stands so far behind the last of them, or as soon after it as there is room (m). */
const OFFICE_APART = 13.5;
const OFFICE_END = 200;
const MAST_APART = 85;
const BOARD_APART = 260;
/** Where they would hide a screen, both move on by so much (m). */
const SHIFTS = [0, 12, -12, 24, -24, 36, -36];
/** A hand-built board this near to a model of one steps back (m). */
const BOARD_ROOM = 30;
/** Lap length for which the counts are told (m), and the most they grow with a longer one. */
const LAP = 2400;
const LAP_MOST = 2.4;
/** Covered stands stand in bends sharper than this (rad per sample). */
const BEND = 0.08;
/** The desert gets its cacti up to here (m). */
const DESERT = 260;

/** What the parts below need: the world, its one generator, and a way to put something down. */
interface Site extends World {
  r: () => number;
  /** how much more a longer lap gets */
  longer: number;
}

/** The spot on its ground, or null where something of that radius doesn't fit. */
function standOn(
  { L, floor, room }: World,
  spot: MeshInstance,
  radius: number,
  clear = ROAD_EDGE + 3,
): MeshInstance | null {
  const { x, z } = spot;
  if (L.idx(x, z, clear + 4).d < clear) return null;
  const y = floor(x, z);
  if (L.zeeNiveau !== null && y < L.zeeNiveau + 0.6) return null;
  if (!room.isFree(spot, radius)) return null;
  const around = [
    floor(x + radius, z),
    floor(x - radius, z),
    floor(x, z + radius),
    floor(x, z - radius),
  ];
  const most = Math.max(1.2, 0.25 * radius);
  if (around.some((h) => Math.abs(h - y) > most)) return null;
  return { ...spot, y: Math.min(y, ...around) };
}

/** Puts copies down, shared out over the keys; `sunk`: how far they stand in the ground (m). */
function put(
  { common }: World,
  keys: readonly string[],
  list: readonly MeshInstance[],
  height: number,
  sunk = 0.05,
): void {
  for (const [key, share] of byKit(list, keys)) {
    if (!modelExists(key)) continue;
    const { scale } = fitHeight(key, height);
    for (const k of share)
      common.models.push({ ...k, key, y: k.y - sunk, scale: scale * (k.scale || 1) });
  }
}

/** Fits a spot in, takes its ground and keeps it. */
function keep(
  site: Site,
  list: MeshInstance[],
  spot: MeshInstance,
  radius: number,
  clear?: number,
  weight?: 'slight',
): MeshInstance | null {
  const found = standOn(site, spot, radius, clear);
  if (!found) return null;
  site.room.claim(found, radius, weight);
  list.push(found);
  return found;
}

function paddockRow(site: Site): void {
  const { r } = site;
  const garages: MeshInstance[] = [];
  let last = 0;
  for (let d = 10; d <= GARAGES_END; d += GARAGE_APART)
    if (keep(site, garages, beside(site, d, -1, ROAD_EDGE + 15, '+z'), 4.6)) last = d;
  put(site, ['k_pitsGarage'], garages, 5.6);
  if (garages.length < 3) return;
  const offices: MeshInstance[] = [];
  for (let d = last + OFFICE_APART; offices.length === 0 && d < OFFICE_END; d += 4)
    keep(site, offices, beside(site, d, -1, ROAD_EDGE + 15, '+z'), 4.4);
  put(site, ['k_pitsOffice'], offices, 7);
  site.common.fixed['pit offices'] = [1, offices.length];
  const tents: MeshInstance[] = [];
  for (let t = 0; t < 4; t++) {
    const along = 20 + 30 * t + 10 * r();
    const tent = keep(site, tents, beside(site, along, -1, ROAD_EDGE + 30 + 6 * r(), '+z'), 4.5);
    if (!tent) continue;
    tent.rot = (tent.rot ?? 0) + (r() - 0.5) * 0.3;
    tent.scale = 0.9 + 0.3 * r();
  }
  put(site, ['k_tent', 'k_tentLong'], tents, 4.2);
  // Trees keep clear of the corners too.
  for (const house of [...garages, ...offices]) site.room.claim(house, 6.4);
}

function startLine(site: Site): void {
  const flags: MeshInstance[] = [];
  const towers: MeshInstance[] = [];
  for (const side of [1, -1] as const) {
    for (const d of [-8, 6]) {
      // Behind the guardrail with the whole cloth, which hangs across.
      const spot = standOn(site, beside(site, d, side, ROAD_EDGE + 6.8, '+z'), 0.6, ROAD_EDGE + 5);
      if (spot) flags.push({ ...spot, rot: (spot.rot ?? 0) + Math.PI / 2 });
    }
    for (const d of [-30, 40])
      keep(
        site,
        towers,
        beside(site, d, side, ROAD_EDGE + 5.4, '+z'),
        1.6,
        ROAD_EDGE + 4.4,
        'slight',
      );
  }
  put(site, ['k_flagCheckers'], flags, 6.5);
  put(site, ['k_bannerTowerRed', 'k_bannerTowerGreen'], towers, 9);
}

function alongTheLap(site: Site): void {
  const { r, path, common, longer } = site;
  const lap = path.totalLength;
  /** The first spot that leaves the view of every screen free. */
  const aside = (
    along: number,
    side: Side,
    off: number,
    hides: (at: MeshInstance) => boolean,
  ): MeshInstance | undefined =>
    SHIFTS.map((shift) => beside(site, along + shift, side, off, '+z')).find((at) => !hides(at));
  const masts: MeshInstance[] = [];
  for (let j = 0; j < Math.floor(lap / MAST_APART); j++) {
    const off = ROAD_EDGE + 9 + 3 * r();
    const spot = aside(MAST_APART * j + 40, j % 2 ? 1 : -1, off, (at) => beforeScreen(site, at));
    if (spot) keep(site, masts, spot, 1.2, ROAD_EDGE + 6, 'slight');
  }
  const boards: MeshInstance[] = [];
  for (let b = 0; b < Math.floor(lap / BOARD_APART); b++) {
    const along = BOARD_APART * b + 130 + 40 * r();
    const off = ROAD_EDGE + 16 + 8 * r();
    const spot = aside(along, b % 2 ? -1 : 1, off, (at) => treeBeforeScreen(site, at, 5));
    if (spot) keep(site, boards, spot, 5, ROAD_EDGE + 12);
  }
  const stands: MeshInstance[] = [];
  const wanted = Math.round(3 * longer);
  for (let draw = 0, tried = 0; draw < 1000 && tried < 60 && stands.length < wanted; draw++) {
    const d = r() * lap;
    const { turn } = sampleAt(path, d);
    if (Math.abs(turn) < BEND) continue;
    tried++;
    keep(site, stands, beside(site, d, turn > 0 ? -1 : 1, ROAD_EDGE + 26, '+z'), 9, ROAD_EDGE + 18);
  }
  put(site, ['k_lightPostLarge'], masts, 13);
  put(site, ['k_billboard', 'k_billboardDouble_exclusive'], boards, 9);
  put(site, ['k_grandStandCovered'], stands, 10);
  for (const stand of stands) site.room.claim(stand, 11);
  if (!modelExists('k_billboard')) return;
  for (const list of common.boards) {
    const left = list.filter((p) =>
      boards.every((q) => Math.hypot(p.x - q.x, p.z - q.z) > BOARD_ROOM),
    );
    list.splice(0, list.length, ...left);
  }
}

function cacti(site: Site): void {
  const { r, L, longer } = site;
  const list: MeshInstance[] = [];
  const wanted = Math.round(170 * longer);
  const x0 = L.minX - 300;
  const z0 = L.minZ - 300;
  for (let attempt = 0; attempt < 10 * wanted && list.length < wanted; attempt++) {
    const x = x0 + r() * (L.maxX + 300 - x0);
    const z = z0 + r() * (L.maxZ + 300 - z0);
    const { d } = L.idx(x, z, DESERT);
    if (d < ROAD_EDGE + 6 || d > DESERT) continue;
    const spot = keep(site, list, { x, y: 0, z }, 1.2, ROAD_EDGE + 6, 'slight');
    if (!spot) continue;
    spot.rot = 6.28 * r();
    spot.scale = 0.7 + 0.8 * r();
    spot.tint = [0.85 + 0.2 * r(), 0.9 + 0.15 * r(), 0.85 + 0.2 * r()] as Vec3;
  }
  put(site, ['k_cactus_tall', 'k_cactus_short'], list, 4.5);
}

function herds(site: Site): void {
  const { r, path, longer } = site;
  const cows: MeshInstance[] = [];
  const sheep: MeshInstance[] = [];
  const count = Math.round(9 * longer);
  for (let h = 0; h < count; h++) {
    const along = ((h + 0.5 * r()) / count) * path.totalLength;
    const side = r() < 0.5 ? -1 : 1;
    const centre = beside(site, along, side, ROAD_EDGE + 28 + 70 * r(), '+z');
    const list = r() < 0.4 ? sheep : cows;
    for (let tried = 0; tried < 5 + Math.floor(4 * r()); tried++) {
      const x = centre.x + (r() - 0.5) * 22;
      const z = centre.z + (r() - 0.5) * 22;
      const animal = keep(site, list, { x, y: 0, z }, 1.6, ROAD_EDGE + 14);
      if (!animal) continue;
      animal.rot = 6.28 * r();
      animal.scale = 0.9 + 0.25 * r();
    }
  }
  put(site, ['p_koe', 'p_koe2'], cows, 1.55, 0);
  put(site, ['p_schaap'], sheep, 1, 0);
}

/** Every model that may stand around a circuit of a landscape. */
export const propKeys = (bioom: string): readonly string[] => [
  ...(bioom === 'boer' ? ['p_koe'] : []),
  ...(bioom === 'mexico' || bioom === 'duin' ? ['k_cactus_tall'] : []),
  ...(bioom === 'boer' || bioom === 'mexico' || bioom === 'stad' ? [] : ['k_pitsGarage']),
];

/** Decides where everything stands; the part that draws all models does the rest. */
export function circuitProps(w: World): undefined {
  if (!gkKitAan()) return;
  const { path, def, bioom } = w;
  const longer = Math.min(LAP_MOST, Math.max(1, path.totalLength / LAP));
  const site: Site = { ...w, r: rng(def.id.length * 211 + 17), longer };
  if (bioom !== 'mexico' && bioom !== 'boer') {
    paddockRow(site);
    startLine(site);
    alongTheLap(site);
  }
  // The dunes by the sea have none.
  if (bioom === 'mexico' || (bioom === 'duin' && def.theme === 'zand')) cacti(site);
  if (bioom === 'boer') herds(site);
}
