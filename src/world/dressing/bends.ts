/**
 * What belongs to a race beside its bends: tyres, blocks and film crews behind the guardrail, round
 * stands and coloured lights along the lap, and at the sharpest bends a fence full of people with a
 * marshal and a camera tower.
 */
import { mulc, type Vec3 } from '../../core/base/math';
import { rng } from '../../core/base/noise';
import { cilinder, doos, leegMesh, type MeshData, type MeshInstance } from '../../core/shapes/mesh';
import { ROAD_EDGE } from '../../track/model/circuits';
import { ROAD_SIDES, type Side, type Spot } from '../base/beside';
import { isFoothold, offBanks } from '../base/foothold';
import { placeCopies } from '../base/scatter';
import { beforeScreen } from '../base/screens';
import { screenColour, staaf } from '../base/shapes';
import { onWall } from '../base/surface';
import type { Build, World } from '../base/types';
import { modelExists } from '../models/merged';
import { asModels, gk184Persoon } from '../models/people';
import { marshalpost } from '../trackside/props';
import { CLUB, hasFans } from './crowd';
import { BEHIND_RAIL, hidesRoad, innerSide, isDry, onVerge } from './spots';

/** Bends sharper than this have tyres, blocks and cameras (rad per sample). */
const BEND = 0.08;
/** Half of what each takes (m). */
const ROOM = { tyres: 0.8, block: 1.2, camera: 1.3, stand: 9.5, lights: 0.9, hut: 1.6, tower: 2 };

/** Whether a thing fits: dry, clear of every stretch of road, and on free ground. */
const fits = (w: World, spot: Spot, clear: number, radius: number): boolean =>
  w.L.idx(spot.x, spot.z, clear + 20).d > clear &&
  isDry(w, spot.y) &&
  w.room.isFree(spot, radius) &&
  !onWall(w.floor, spot.x, spot.z);

/** Puts a model down and takes its ground. */
function put(
  { common, room }: World,
  key: string,
  height: number,
  spot: Spot,
  radius: number,
  weight?: 'slight',
): void {
  common.models.push(...asModels([key], [spot], height));
  room.claim(spot, radius, weight);
}

/** Where a round stand looks for a place: samples along the lap, and metres from the middle of the road. */
const STAND_SHIFTS = [0, 4, -4, 8, -8, 12, -12];
const STAND_OFFS = [ROAD_EDGE + 30, ROAD_EDGE + 36, ROAD_EDGE + 25];
/** It stands level, on a floor that reaches so deep into lower ground, and covers so much of it (m). */
const STAND_DEEP = 4;
const STAND_HALF = [10.4, 7.9] as const;

function findRoundStand(w: World, at: number, side: Side): Spot | null {
  for (const kant of [side, -side as Side])
    for (const shift of STAND_SHIFTS)
      for (const off of STAND_OFFS) {
        const spot = onVerge(w, at + shift, kant, off);
        if (!fits(w, spot, ROAD_EDGE + 17, ROOM.stand) || hidesRoad(w, spot, STAND_HALF[0]))
          continue;
        const [c, s] = [Math.cos(spot.rot), Math.sin(spot.rot)];
        const ground = [-1, 0, 1].flatMap((a) =>
          [-1, 0, 1].map((b) => {
            const [x, z] = [a * STAND_HALF[0], b * STAND_HALF[1]];
            return w.floor(spot.x + c * x + s * z, spot.z - s * x + c * z);
          }),
        );
        const y = Math.max(...ground);
        if (y - Math.min(...ground) < STAND_DEEP - 0.3) return { ...spot, y };
      }
  return null;
}

/** Where a light has no room, or would hide a screen, it moves on by so many samples. */
const LIGHT_SHIFTS = [0, 2, -2, 4, -4];

/** Round stands by turns left and right, ten a lap, and a coloured light on both sides. */
export function roundStands(w: World): Build {
  const n = w.path.samples.length;
  const step = Math.max(40, Math.round(n / 10));
  const stands: Spot[] = [];
  let lights = 0;
  let wanted = 0;
  for (let m = 20; m < n; m += step, wanted++) {
    const stand = findRoundStand(w, m, wanted % 2 ? 1 : -1);
    if (stand) {
      put(w, 'k_grandStandRound', 9, stand, ROOM.stand);
      stands.push(stand);
    }
    for (const side of ROAD_SIDES) {
      const spot = LIGHT_SHIFTS.map((k) => onVerge(w, m + k, side, BEHIND_RAIL + 0.6)).find(
        (at) => fits(w, at, BEHIND_RAIL, ROOM.lights) && !beforeScreen(w, at),
      );
      if (!spot) continue;
      put(w, 'k_lightColored', 7, { ...spot, rot: 0 }, ROOM.lights, 'slight');
      lights++;
    }
  }
  w.common.fixed['round stands'] = [wanted, stands.length];
  w.common.fixed['coloured lights'] = [2 * wanted, lights];
  return () => placeCopies(w.engine, w.groep, standFloor(), stands);
}

/** What a round stand stands on. */
function standFloor(): MeshData {
  const m = leegMesh();
  const concrete = screenColour('#a3a39c');
  cilinder(
    m,
    0,
    -STAND_DEEP,
    0,
    STAND_HALF[0],
    STAND_DEEP + 0.06,
    20,
    mulc(concrete, 0.75),
    concrete,
  );
  for (let k = 2; k < m.p.length; k += 3) m.p[k] *= STAND_HALF[1] / STAND_HALF[0];
  return m;
}

/** Samples at which the road bends so sharply that things stand beside it, with the side of its inside. */
const sharp = ({ samples }: World['path']): [i: number, inside: Side][] =>
  samples.flatMap(({ turn }, i) =>
    i % 6 === 0 && Math.abs(turn) >= BEND ? [[i, innerSide(turn)]] : [],
  );

/** Stacks of tyres behind the guardrail, inside the bends. */
export function tyreStacks(w: World): undefined {
  const r = rng(w.def.id.length * 53 + 29);
  for (const [i, side] of sharp(w.path)) {
    const spot = onVerge(w, i, side, BEHIND_RAIL + 0.4);
    if (!fits(w, spot, BEHIND_RAIL, ROOM.tyres)) continue;
    put(w, 'p_banden', 1, { ...spot, rot: spot.rot + 0.4 * r() }, ROOM.tyres, 'slight');
  }
}

/** Film crews inside the bends and blocks outside them. */
export function gk188Circuit(w: World): undefined {
  const r = rng(w.def.id.length * 29 + 11);
  for (const [i, side] of sharp(w.path)) {
    const camera = onVerge(w, i, side, ROAD_EDGE + 8.5);
    if (i % 24 === 0 && fits(w, camera, ROAD_EDGE + 7, ROOM.camera)) {
      put(w, 'p_camstatief', 2, camera, ROOM.camera, 'slight');
      // He stands behind it, a step aside.
      const man = onVerge(w, i, side, ROAD_EDGE + 9.5, -0.35);
      w.common.people.standing.push(gk184Persoon(r, man.x, man.y, man.z, man.rot, CLUB));
    }
    const block = onVerge(w, i, side > 0 ? -1 : 1, BEHIND_RAIL + 0.4);
    if (i % 18 === 0 && fits(w, block, BEHIND_RAIL, ROOM.block))
      put(w, 'p_betonblok', 1, { ...block, rot: block.rot + Math.PI / 2 }, ROOM.block, 'slight');
  }
}

/** Bends that draw a crowd (rad per sample), so many samples apart at least, and the most of them. */
const SHARP = 0.06;
const APART = 60;
const MOST = 7;
/** The fence, and the rows of people behind it (m from the middle of the road). */
const FENCE = ROAD_EDGE + 12.4;
const ROWS = [1.2, 2.3];

/** The sharpest bends of a lap, the sharpest first, as samples. */
function sharpestBends(samples: readonly { turn: number }[]): number[] {
  const found: number[] = [];
  for (let i = 0; i < samples.length; i += 4) {
    const last = found.at(-1);
    if (Math.abs(samples[i].turn) > SHARP && (last === undefined || i - last > APART))
      found.push(i);
  }
  const sharpness = (i: number) => Math.abs(samples[i].turn);
  return found.sort((a, b) => sharpness(b) - sharpness(a)).slice(0, MOST);
}

/** Marshals and camera towers: at so many of the sharpest bends, samples from it, and metres from the road. */
const HUTS = { bends: 4, from: -18, off: ROAD_EDGE + 7.4, clear: ROAD_EDGE + 6 };
const TOWERS = { bends: 2, from: 14, off: ROAD_EDGE + 10.4, clear: ROAD_EDGE + 8 };

/** Where something stands already they move on by so many samples, or to the other side. */
const SHIFTS = [0, 2, -2, 4, -4, 6, -6];

/** Marshals before the sharpest bends, and towers from which they are filmed. */
export function cameraTowers(w: World): Build {
  const { engine, groep, path, floor, room, common, zet } = w;
  const { samples } = path;
  const bends = sharpestBends(samples);
  const find = ({ bends: most, from, off, clear }: typeof HUTS, radius: number): Spot[] =>
    bends.slice(0, most).flatMap((i) => {
      const inside = innerSide(samples[i].turn);
      const spot = [inside, -inside as Side]
        .flatMap((side) => SHIFTS.map((shift) => onVerge(w, i + from + shift, side, off)))
        .find((place) => fits(w, place, clear, radius));
      if (!spot) return [];
      room.claim(spot, radius);
      return [{ ...spot, y: floor(spot.x, spot.z) }];
    });
  const towers = find(TOWERS, ROOM.tower);
  const huts = find(HUTS, ROOM.hut);
  common.fixed['camera towers'] = [Math.min(TOWERS.bends, bends.length), towers.length];
  common.fixed["marshals' huts"] = [Math.min(HUTS.bends, bends.length), huts.length];
  return () => {
    const standing = offBanks(w, towers, ROOM.tower);
    if (standing.length > 0) placeCopies(engine, groep, cameraTower(), standing);
    if (huts.length > 0)
      zet(
        marshalpost(),
        offBanks(w, huts, ROOM.hut).map((hut) => ({ ...hut, rot: hut.rot + Math.PI })),
      );
  };
}

/** Fences with people at the sharpest bends, from one generator. */
export function sharpBends(w: World): Build {
  const { engine, groep, def, path, room, common } = w;
  const { samples } = path;
  const r = rng(def.id.length * 53 + 11);
  const fences: MeshInstance[] = [];
  const kit = hasFans(w);
  const segment = (i: number, side: 1 | -1): void => {
    const a = onVerge(w, i, side, FENCE);
    const b = onVerge(w, i + 1, side, FENCE);
    // The whole strip, people and all, must be free.
    const middle = onVerge(w, i, side, FENCE + ROWS[0], 2);
    if (!fits(w, a, FENCE - 0.5, 0.3) || !fits(w, middle, FENCE, 1.8)) return;
    if (Math.abs(a.y - b.y) > 1) return;
    if (isFoothold(w.floor, a.x, a.z)) fences.push({ ...a, rot: Math.atan2(a.z - b.z, b.x - a.x) });
    if (!kit) return;
    for (const row of ROWS) {
      for (const ahead of [0.4, 1.5, 2.6]) {
        if (r() >= 0.62) continue;
        const p = onVerge(w, i, side, FENCE + row + 0.4 * r(), ahead + 0.5 * r());
        common.people.cheering.push(gk184Persoon(r, p.x, p.y, p.z, p.rot, CLUB));
      }
    }
  };

  for (const i of sharpestBends(samples)) {
    const side = innerSide(samples[i].turn);
    for (let d = -10; d <= 10; d++) segment(i + d, side);
    for (let d = -10; d <= 10; d++) room.claim(onVerge(w, i + d, side, FENCE + 1.5), 1.5, 'slight');
  }
  return () => {
    if (fences.length > 0) placeCopies(engine, groep, fenceSegment(), fences, false, 300);
  };
}

/** Four metres of fence along +x, from its post on. */
function fenceSegment(): MeshData {
  const m = leegMesh();
  const steel = screenColour('#9aa3ad');
  doos(m, 0, 0.9, -0.02, 4.05, 1.05, 0.02, steel);
  doos(m, 0, 0.45, -0.015, 4.05, 0.5, 0.015, steel);
  doos(m, -0.04, -0.6, -0.04, 0.04, 1.1, 0.04, screenColour('#6b7280'));
  return m;
}

/** A scaffold with a camera under a roof; it films toward +z. */
function cameraTower(): MeshData {
  const m = leegMesh();
  const steel = screenColour('#9ca3af');
  const deck = screenColour('#6b7280');
  const black: Vec3 = [0.04, 0.04, 0.05];
  for (const x of [-0.9, 0.9]) {
    for (const z of [-0.9, 0.9]) staaf(m, [x, -1, z], [x, 7.6, z], 0.06, 0.05, 5, steel);
    for (const y of [0.2, 3]) {
      staaf(m, [x, y, -0.9], [x, y + 2.8, 0.9], 0.03, 0.03, 4, steel);
      staaf(m, [-0.9, y, x], [0.9, y + 2.8, x], 0.03, 0.03, 4, steel);
    }
    staaf(m, [x, 7, -0.9], [x, 7, 0.9], 0.03, 0.03, 4, steel);
  }
  doos(m, -1.1, 6, -1.1, 1.1, 6.2, 1.1, deck, mulc(deck, 0.8));
  staaf(m, [0, 6.2, 0.3], [0, 7, 0.3], 0.09, 0.06, 6, black);
  doos(m, -0.22, 7, -0.3, 0.22, 7.4, 0.6, black, [0.09, 0.09, 0.1]);
  cilinder(m, 0, 7.42, 0.1, 0.08, 0.12, 8, [0.8, 0.1, 0.05]);
  doos(m, -1.2, 7.9, -1.2, 1.2, 8, 1.2, screenColour('#2563eb'));
  for (const x of [-0.9, 0.9])
    for (const z of [-0.9, 0.9]) staaf(m, [x, 7.6, z], [x, 7.95, z], 0.05, 0.05, 5, steel);
  return m;
}

/** Whether the models of race furniture are there. */
export const hasProps = (w: World): boolean => hasFans(w) && modelExists('k_lightColored');
