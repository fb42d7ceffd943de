/** The streets of a town circuit: houses, squares, quays and the boats before them. */

import { mulc, type Vec3 } from '../../core/base/math';
import { hash2 } from '../../core/base/noise';
import { kwaliteit } from '../../core/base/quality';
import { doos, leegMesh, type MeshData, type MeshInstance } from '../../core/shapes/mesh';
import { sampleAt } from '../../track/model/path';
import { beside, type Side, type Spot } from '../base/beside';
import { isNight } from '../base/light';
import { treeBeforeScreen } from '../base/screens';
import { screenColour } from '../base/shapes';
import type { Build, World } from '../base/types';
import { zetPalm } from '../nature/palms';
import { loofboom } from '../nature/trees';
import { publiek } from '../trackside/crowd';
import { parasol } from '../trackside/details';
import { BRICK_HOUSES } from './brickhouses';
import { placeNeon } from './neon';
import { HOUSE_DEEP, HOUSE_WIDE, HOUSES, yacht } from './townhouses';

/** An awning reaches so far before its house (m). */
const AWNING = 1.7;
/** House fronts stand this far from the middle of the road (m). */
const FRONT = 16.6;
/** The same for what stands on squares and quays (m). */
const SQUARE = 17;
/** Along the road: squares are as long as this, and so many stretches are one. */
const BLOCK = 56;
const OPEN_SHARE = 0.17;
/** Half of the ground around the pit building that stays free, along and across (m). */
const PIT_ROOM = [44, 26] as const;
/** Boats lie this far from the middle of the road, in rows (m). */
const MOORINGS = [50, 78, 112];

/** Plaster of the south, and the greyer one of a big town. */
const PLASTER = ['#fbe9c6', '#f9d5b4', '#fdf6e6', '#f6c7b0', '#fbf8f2', '#fbe2a8', '#f4e0dc'];
const GREY = ['#e9e5df', '#d8cfc6', '#f1e8da', '#ccd0d8', '#e2cbb6'];

/** Radius of the ground that each takes (m). */
const ROOM = { house: 9.5, crowd: 6, tree: 2 };
/** How far the crown of a tree reaches from its trunk (m). */
const CROWN = 2.5;

const KINDS = { ...HOUSES, ...BRICK_HOUSES };
type HouseKind = keyof typeof KINDS;
type House = MeshInstance & { kind: HouseKind; nr: number };

/** Where the ground rises or falls more than this within 4 m, there is no pavement to stand on (m). */
const STEP = 1.5;
/** The road bends where it turns more than this from sample to sample (rad). */
const INSIDE = 0.015;

/** Which house stands at a number of the street: the south is old and pastel, the big town of brick and glass. */
function chooseHouse(chance: number, south: boolean): HouseKind {
  if (south) {
    if (chance < 0.42) return 'herenhuis';
    return chance < 0.7 ? 'pannenhuis' : chance < 0.94 ? 'terrasflat' : 'kantoor';
  }
  if (chance < 0.3) return 'kantoor';
  return chance < 0.68 ? 'tenement' : 'brownstone';
}

/**
 * Rows of houses behind the rails of a town circuit, with squares between them and a quay where the
 * road runs along the water. No chance is involved.
 */
export function street(w: World): Build {
  const { path, L, floor, room } = w;
  const houses: House[] = [];
  const trees: MeshInstance[] = [];
  const parasols: MeshInstance[] = [];
  const crowd: MeshInstance[] = [];
  const railing: MeshInstance[] = [];
  const yachts: MeshInstance[] = [];
  const sea = L.zeeNiveau;
  const south = sea !== null;
  const colours = (south ? PLASTER : GREY).map(screenColour);
  const pit = L.pitPlek;

  const at = (d: number, side: Side, off: number): Spot => beside(w, d, side, off, '-z');
  const wet = (p: MeshInstance): boolean => sea !== null && floor(p.x, p.z) < sea + 0.4;
  /** Whether a rectangle around a spot keeps clear of roads and of what stands already. */
  const fits = (p: MeshInstance, wide: number, deep: number, road: number): boolean => {
    const c = Math.cos(p.rot ?? 0);
    const s = Math.sin(p.rot ?? 0);
    for (const x of [-wide / 2, 0, wide / 2]) {
      for (const z of [-deep / 2, deep / 2]) {
        if (L.idx(p.x + x * c + z * s, p.z - x * s + z * c, 40).d < road) return false;
      }
    }
    if (pit) {
      const dx = p.x - pit.x;
      const dz = p.z - pit.z;
      const along = Math.abs(dx * pit.fw[0] + dz * pit.fw[1]);
      const across = Math.abs(dx * pit.right[0] + dz * pit.right[2]);
      if (along < PIT_ROOM[0] && across < PIT_ROOM[1]) return false;
    }
    return room.isOpenBox(p, wide, deep);
  };
  const apart = (list: readonly MeshInstance[], p: MeshInstance, off: number): boolean =>
    !list.some((q) => Math.hypot(q.x - p.x, q.z - p.z) < off);

  for (const side of [1, -1] as const) {
    let last: House | null = null;
    for (let d = 30; d < path.totalLength - 8; d += 0.5) {
      const block = Math.floor(d / BLOCK);
      if (hash2(block, side, 7) < OPEN_SHARE) continue;
      const p = at(d, side, FRONT + HOUSE_DEEP / 2);
      if (last && Math.hypot(last.x - p.x, last.z - p.z) < HOUSE_WIDE + 0.02) continue;
      if (!fits(p, HOUSE_WIDE, HOUSE_DEEP, FRONT - 0.9)) continue;
      // Its awning hangs over the pavement.
      if (!room.isOpenBox(at(d, side, FRONT - AWNING / 2), HOUSE_WIDE, AWNING)) continue;
      const neighbour = last;
      if (houses.some((h) => h !== neighbour && Math.hypot(h.x - p.x, h.z - p.z) < 16.5)) continue;
      if (wet(at(d, side, FRONT + HOUSE_DEEP + 6))) continue;
      // Level with the pavement's highest point; the foundation covers the rest.
      for (const along of [-5, 5]) p.y = Math.max(p.y, at(d + along, side, FRONT - 1.5).y);
      const nr = houses.length;
      const kind = chooseHouse(hash2(nr, side, 3), south);
      const tint = colours[Math.floor(hash2(nr, side, 5) * colours.length)];
      last = { ...p, tint, kind, nr };
      houses.push(last);
    }
    for (let d = 12; d < path.totalLength - 8; d += 8) {
      const p = at(d, side, SQUARE + 1);
      const water = wet(at(d, side, 42));
      if (!fits(p, 8, 2, SQUARE - 1.6) || !apart(houses, p, 11)) continue;
      const around = [at(d - 4, side, SQUARE), at(d + 4, side, SQUARE), at(d, side, SQUARE + 4)];
      if (!water && around.some((q) => Math.abs(q.y - p.y) > STEP)) continue;
      if (water) {
        // At the height of the road, so that it shows above the rail.
        const fence = at(d, side, SQUARE + 2.6);
        railing.push({ ...fence, y: Math.max(fence.y, sampleAt(path, d).y + 0.1) });
      }
      const k = Math.round(d / 8);
      if (k % 2 === 0) {
        // Palms are slender; broad crowns are lower, fewer, and never inside a bend, which they'd hide.
        const scale = (south ? 1.1 : 0.75) + 0.35 * hash2(k, side, 9);
        const inside = side * sampleAt(path, d).turn < -INSIDE;
        if ((south || (k % 4 === 0 && !inside)) && !treeBeforeScreen(w, p, CROWN * scale))
          trees.push({ ...p, scale });
      } else if (!water && hash2(k, side, 11) < 0.45) crowd.push(at(d, side, SQUARE));
      else if (south && !water) parasols.push({ ...at(d, side, SQUARE + 2), rot: k });
    }
    if (sea === null) continue;
    for (let d = 0; d < path.totalLength; d += 11) {
      MOORINGS.forEach((off, row) => {
        const chance = hash2(Math.round(d / 11), row, 13 + side);
        const p = at(d, side, off + 4 * chance);
        if (chance < 0.34 + 0.16 * row || L.idx(p.x, p.z, 60).d < off - 6) return;
        if (floor(p.x, p.z) > sea - 1.6 || !apart(yachts, p, 9.5) || !room.isFree(p, 5)) return;
        const rot = (p.rot ?? 0) + (chance > 0.7 ? Math.PI : 0) + 0.12 * (chance - 0.5);
        yachts.push({ ...p, y: sea, rot, scale: 0.75 + 0.3 * row + 0.35 * chance });
      });
    }
  }
  for (const p of houses) room.claim(p, ROOM.house);
  for (const p of crowd) room.claim(p, ROOM.crowd);
  for (const p of [...trees, ...parasols]) room.claim(p, ROOM.tree, 'slight');
  return () => {
    const night = isNight(w.theme);
    const look = { night, fine: kwaliteit() !== 'laag' };
    for (const [kind, build] of Object.entries(KINDS)) {
      const list = houses.filter((h) => h.kind === kind);
      if (list.length > 0) w.zet(build(look), list);
    }
    if (south) zetPalm(w.zet, trees);
    else w.zet(loofboom(), trees);
    w.zet(balustrade(), railing);
    w.zet(yacht(), yachts);
    w.zet(publiek(47), crowd, undefined, publiek(47, true));
    w.zet(parasol(screenColour('#d8452f')), parasols);
    if (night) placeNeon(w, houses);
  };
}

/** A stone balustrade, 8 m long. */
function balustrade(): MeshData {
  const m = leegMesh();
  const stone: Vec3 = [0.8, 0.77, 0.7];
  doos(m, -4, -4, -0.22, 4, 0.2, 0.22, stone, mulc(stone, 0.8));
  doos(m, -4, 0.9, -0.2, 4, 1.05, 0.2, stone, mulc(stone, 0.9));
  for (let x = -3.75; x < 4; x += 0.75)
    doos(m, x - 0.1, 0.2, -0.1, x + 0.1, 0.9, 0.1, stone, mulc(stone, 0.88));
  return m;
}
