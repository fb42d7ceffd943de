/**
 * What belongs to a race beside its bends: tyres, blocks and film crews behind the guardrail, round
 * stands and coloured lights along the lap, and at the sharpest bends a fence full of people with a
 * marshal and a camera tower.
 */
import { mulc, type Vec3 } from '../../core/base/math';
import { rng } from '../../core/base/noise';
import { cilinder, doos, leegMesh, type MeshData, type MeshInstance } from '../../core/shapes/mesh';
import { ROAD_EDGE } from '../../track/model/circuits';
import { SIDES, type Spot } from '../base/beside';
import { placeCopies } from '../base/scatter';
import { screenColour, staaf } from '../base/shapes';
import { onWall } from '../base/surface';
import type { Build, World } from '../base/types';
import { modelExists } from '../models/merged';
import { asModels, gk184Persoon } from '../models/people';
import { marshalpost } from '../trackside/props';
import { CLUB, hasFans } from './crowd';
import { BEHIND_RAIL, innerSide, isDry, onVerge, unevenness } from './spots';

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

/** Film crews, tyres, blocks, round stands and coloured lights, from one generator. */
export function gk188Circuit(w: World): undefined {
  const { def, path, room, common } = w;
  const { samples } = path;
  const n = samples.length;
  const r = rng(def.id.length * 29 + 11);
  const put = (key: string, height: number, spot: Spot, radius: number, slight = true): void => {
    common.models.push(...asModels([key], [spot], height));
    room.claim(spot, radius, slight ? 'slight' : undefined);
  };
  for (let i = 0; i < n; i += 6) {
    const { turn } = samples[i];
    if (Math.abs(turn) < BEND) continue;
    const side = innerSide(turn);
    const tyres = onVerge(w, i, side, BEHIND_RAIL + 0.4);
    if (fits(w, tyres, BEHIND_RAIL, ROOM.tyres))
      put('p_banden', 1, { ...tyres, rot: tyres.rot + 0.4 * r() }, ROOM.tyres);
    const camera = onVerge(w, i, side, ROAD_EDGE + 8.5);
    if (i % 24 === 0 && fits(w, camera, ROAD_EDGE + 7, ROOM.camera)) {
      put('p_camstatief', 2, camera, ROOM.camera);
      // He stands behind it, a step aside.
      const man = onVerge(w, i, side, ROAD_EDGE + 9.5, -0.35);
      common.people.standing.push(gk184Persoon(r, man.x, man.y, man.z, man.rot, CLUB));
    }
    const block = onVerge(w, i, side > 0 ? -1 : 1, BEHIND_RAIL + 0.4);
    if (i % 18 === 0 && fits(w, block, BEHIND_RAIL, ROOM.block))
      put('p_betonblok', 1, { ...block, rot: block.rot + Math.PI / 2 }, ROOM.block);
  }
  const step = Math.max(40, Math.round(n / 10));
  for (let m = 20; m < n; m += step) {
    // By turns left and right.
    const stand = onVerge(w, m, Math.round(m / step) % 2 ? 1 : -1, ROAD_EDGE + 30);
    if (fits(w, stand, ROAD_EDGE + 22, ROOM.stand) && unevenness(w, stand, 8) < 1.6)
      put('k_grandStandRound', 9, stand, ROOM.stand, false);
    for (const side of SIDES) {
      const lights = onVerge(w, m, side, BEHIND_RAIL + 0.6);
      if (fits(w, lights, BEHIND_RAIL, ROOM.lights))
        put('k_lightColored', 7, { ...lights, rot: 0 }, ROOM.lights);
    }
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

/** Fences with people, marshals and camera towers at the sharpest bends, from one generator. */
export function sharpBends(w: World): Build {
  const { engine, groep, def, path, floor, room, common, zet } = w;
  const { samples } = path;
  const r = rng(def.id.length * 53 + 11);
  const fences: MeshInstance[] = [];
  const towers: MeshInstance[] = [];
  const huts: MeshInstance[] = [];
  const kit = hasFans(w);
  const segment = (i: number, side: 1 | -1): void => {
    const a = onVerge(w, i, side, FENCE);
    const b = onVerge(w, i + 1, side, FENCE);
    // The whole strip, people and all, must be free.
    const middle = onVerge(w, i, side, FENCE + ROWS[0], 2);
    if (!fits(w, a, FENCE - 0.5, 0.3) || !fits(w, middle, FENCE, 1.8)) return;
    if (Math.abs(a.y - b.y) > 1) return;
    fences.push({ ...a, rot: Math.atan2(a.z - b.z, b.x - a.x) });
    if (!kit) return;
    for (const row of ROWS) {
      for (const ahead of [0.4, 1.5, 2.6]) {
        if (r() >= 0.62) continue;
        const p = onVerge(w, i, side, FENCE + row + 0.4 * r(), ahead + 0.5 * r());
        common.people.cheering.push(gk184Persoon(r, p.x, p.y, p.z, p.rot, CLUB));
      }
    }
  };

  for (const [nr, i] of sharpestBends(samples).entries()) {
    const side = innerSide(samples[i].turn);
    for (let d = -10; d <= 10; d++) segment(i + d, side);
    for (let d = -10; d <= 10; d++) room.claim(onVerge(w, i + d, side, FENCE + 1.5), 1.5, 'slight');
    const hut = onVerge(w, i - 18, side, ROAD_EDGE + 7.4);
    if (nr < 4 && fits(w, hut, ROAD_EDGE + 6, ROOM.hut)) {
      huts.push({ ...hut, rot: hut.rot + Math.PI });
      room.claim(hut, ROOM.hut, 'slight');
    }
    const tower = onVerge(w, i + 14, side, ROAD_EDGE + 10.4);
    if (nr < 2 && fits(w, tower, ROAD_EDGE + 8, ROOM.tower)) {
      towers.push({ ...tower, y: floor(tower.x, tower.z) });
      room.claim(tower, ROOM.tower);
    }
  }
  return () => {
    if (fences.length > 0) placeCopies(engine, groep, fenceSegment(), fences, false, 300);
    if (huts.length > 0) zet(marshalpost(), huts);
    if (towers.length > 0) placeCopies(engine, groep, cameraTower(), towers);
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
