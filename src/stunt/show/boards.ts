/** Giant screens and billboards along a stunt track, and the things of a building site at its stunts. */

import type { Vec3 } from '../../core/base/math';
import { rng } from '../../core/base/noise';
import { kwaliteit } from '../../core/base/quality';
import { asModels, type Thing } from '../../world/models/people';
import { punt } from '../point';
import type { StuntTrackPoint } from '../types';
import { type StuntWorld, settle } from '../world/land/survey';
import { tone } from '../world/surfaces/skin';
import { upright } from '../world/surfaces/structures';
import { carry } from './pillars';
import { places } from './places';
import { besideDeck, clearOf, type Flat, facing, hidesScreen, toPoint } from './spots';

const STEEL = tone('#2a2d34', 0.05);
const CASING = tone('#14161b', 0.05);
const ORANGE = tone('#ff9540', 1.9);
const WARM = tone('#fff2d9', 1.7);

/**
 * The limit of 0.9 on the upward part of `u` lets the road tilt by about 26 degrees.
 */
const isLevel = ({ gat, el, u }: StuntTrackPoint): boolean => !gat && !el && u[1] >= 0.9;

/** Giant screens: size, height over the ground and over a high road, the most it may be (m). */
const GIANT = { wide: 26, high: 13, up: 15, over: 2, most: 60 };
/**
 * Serves both as the free radius on the land and as the clearance to the road. It must stay above
 * half the casing's width, 26 / 2 + 0.7 = 13.7.
 */
const GIANT_ROOM = 14;

/** Double-sided screens on posts, well away from the road every few hundred metres. */
export function gk214Schermen(w: StuntWorld): undefined {
  if (kwaliteit() === 'laag') return;
  const { track, floor, room, structures } = w;
  // The seed hangs on the track's length, so the same track draws the same numbers again. An extra
  // or missing `r()` call shifts all the places after it.
  const r = rng(Math.floor(track.lengte) + 214);
  const clear = clearOf(w, { aside: 12, below: 12, above: 12 });
  const { wide, high } = GIANT;
  let nr = 0;
  // The next stop follows 380 to 540 m on, also when this one found no place. A stop gets six
  // tries with a new side and distance, and the first that fits ends them.
  for (let s = 260; s < track.lengte - 200; s += 380 + r() * 160) {
    const q = punt(track, s);
    if (!isLevel(q)) continue;
    for (let k = 0; k < 6; k++) {
      const side = r() < 0.5 ? 1 : -1;
      const away = q.b / 2 + 30 + r() * 25;
      const [x0, z0] = besideDeck(q, side * away);
      const [x, z] = [x0 + q.t[0] * (20 + 30 * r()), z0 + q.t[2] * (20 + 30 * r())];
      const low = floor(x, z);
      // This is the picture's lower edge. Over ground at 0 a road at 40 puts it at 42, while a
      // road at 5 leaves it at 15. With the road at 59 it would be 61, over the most allowed, and
      // the try fails.
      const y = Math.max(low + GIANT.up, q.p[1] + GIANT.over);
      if (y - low > GIANT.most || !room.isFree({ x, z }, GIANT_ROOM)) continue;
      // Tested from the ground up to 2 m over the top, as the posts take the space below the
      // screen.
      if (!clear(x, z, GIANT_ROOM, low, y + high + 2)) continue;
      // Turned to the road 40 m before the stop, so that a driver has the picture in front while
      // still coming.
      const rot = toPoint([x, z], punt(track, s - 40));
      room.claim({ x, z }, GIANT_ROOM);
      const frame = upright({ x, y: y + high / 2, z, rot });
      const skin = structures.at({ x, z });
      skin.box(frame, [0, 0, 0], [wide / 2 + 0.7, high / 2 + 0.7, 0.8], CASING, 0);
      for (const up of [-1, 1])
        skin.box(frame, [0, up * (high / 2 + 0.75), 0], [wide / 2 + 0.8, 0.18, 0.9], ORANGE, 0);
      const face = { x, y: y + high / 2, z, rot };
      structures.tv.add(nr, face, wide, high, 0.84);
      // The back takes the next number, and the front of the following screen shares it: the first
      // screen has 0 and 1, the second 1 and 2.
      structures.tv.add(++nr, { ...face, rot: rot + Math.PI }, wide, high, 0.84);
      // The posts end at y - 0.7, which is just where the casing's lower edge is.
      carry(w, { x, y: y - 0.7, z, rot, low }, 0.3 * wide, STEEL);
      break;
    }
  }
}

/** A billboard (m), and the most that its lower edge may be over the ground. */
const BOARD = { wide: 15, high: 5.6, most: 24 };

export function planBillboards(w: StuntWorld): undefined {
  if (kwaliteit() === 'laag') return;
  const { track, floor, room, structures } = w;
  const r = rng(Math.floor(track.lengte) * 7 + 216);
  const clear = clearOf(w, { aside: 3, below: 8, above: 6 });
  const { wide, high } = BOARD;
  let side = -1;
  let n = 0;
  for (let s = 90; s < track.lengte - 60; s += 110 + r() * 50) {
    const q = punt(track, s);
    if (!isLevel(q)) continue;
    // The side changes at each level stop, even if no board fits there, so a left out board does
    // not upset the alternation.
    side = -side;
    for (let k = 0; k < 4; k++) {
      // A later try starts 3 m farther out, on the same side.
      const away = q.b / 2 + 6 + r() * 5 + 3 * k;
      const [x, z] = besideDeck(q, side * away, 8);
      const low = floor(x, z);
      const y = Math.max(low + 2.5, q.p[1] + 1.2);
      // Ends the tries for this stop, where the other tests go on to the next distance. With the
      // ground at 0 a road at 23 asks for 24.2, which is too high.
      if (y - low > BOARD.most) break;
      if (!clear(x, z, wide / 2, q.p[1] - 1, y + high + 1)) continue;
      if (!room.isFree({ x, z }, 6) || hidesScreen(w, [x, z], wide / 2)) continue;
      room.claim({ x, z }, 6);
      const before = punt(track, s - 70);
      // Aims at a point 70 m back and 6 m over the centre line, on the side away from the board,
      // so the picture turns well toward the road.
      const rot = facing([x, z], besideDeck(before, -side * 6));
      const middle = y + high / 2;
      const frame = upright({ x, y: middle, z, rot });
      const skin = structures.at({ x, z });
      skin.box(frame, [0, 0, 0], [wide / 2 + 0.4, high / 2 + 0.4, 0.35], STEEL, 0);
      skin.box(frame, [0, high / 2 + 0.45, 0], [wide / 2 + 0.4, 0.12, 0.45], WARM, 0);
      for (const aside of [-4.95, 0, 4.95])
        skin.box(frame, [aside, high / 2 + 0.75, 0.6], [0.25, 0.15, 0.45], STEEL, 0);
      const face = { x, y: middle, z, rot };
      // `n` counts boards that were really placed. Odd ones get television on the front: n = 1
      // shows 0 and n = 3 shows 1. Even ones get a poster: n = 2 shows 6 or 7.
      if (n % 2) structures.tv.add(Math.floor(n / 2), face, wide, high, 0.38);
      else structures.poster(3 * n + Math.floor(2 * r()), face, wide, high, 0.38);
      structures.poster(n + 4, { ...face, rot: rot + Math.PI }, wide, high, 0.38);
      carry(w, { x, y: y - 0.4, z, rot, low }, 0.32 * wide, STEEL, 0.2);
      n++;
      break;
    }
  }
}

const BARRIERS = ['ph_concrete_road_barrier', 'ph_concrete_road_barrier_02'];
const BARRELS = ['ph_barrel_01', 'ph_barrel_02'];
/** The ground of a building site may lie so far from its road (m); a lamp's a little farther. */
const NEAR_ROAD = 6;
const LAMP_NEAR = 8;

/** Concrete blocks, barrels, tanks, tyres and lamps at the start, the finish and before every stunt. */
export function planSites(w: StuntWorld): undefined {
  if (kwaliteit() === 'laag') return;
  const { track, floor, room, invite } = w;
  const r = rng(Math.floor(track.lengte) * 7 + 217);
  const clear = clearOf(w, { aside: 3, below: 8, above: 6 });
  // Tests whether the spot is open but claims nothing itself, so neighbours in a row can stand
  // closer than their radii. When `settle` leaves no model there is nothing to invite.
  const put = (keys: readonly string[], thing: Thing, high: number, radius: number): void => {
    const { x, z } = thing;
    if (!room.isOpen({ x, z }, radius)) return;
    const models = asModels(keys, [thing], high).flatMap((m) => settle(floor, m, 0.25));
    if (models.length > 0) invite({ models });
  };
  const stunts = track.extra.elementen.filter(({ soort }) => soort !== 'schans');
  // Sites lie 20 m before their stunt: one that begins at 400 gets its things around 380.
  for (const s of [30, track.lengte - 50, ...stunts.map(({ s0 }) => s0 - 20)]) {
    const q = punt(track, s);
    // Not `isLevel`: here the road may be part of a stunt and may tilt to about 32 degrees.
    if (q.gat || q.u[1] < 0.85) continue;
    const along = Math.atan2(q.t[0], q.t[2]);
    for (const side of [-1, 1]) {
      const away = q.b / 2 + 4.5;
      // Keeps things off ground that lies far below or above the road. With the road at 12 and the
      // ground at 5 the gap is 7 m: too much for a barrel, still fine for a lamp.
      const free = ([x, z]: Flat, radius: number, near = NEAR_ROAD, high = 2): boolean => {
        const y = floor(x, z);
        return Math.abs(y - q.p[1]) <= near && clear(x, z, radius, y, y + high);
      };
      const at = ([x, z]: Flat): { x: number; y: number; z: number } => ({ x, y: floor(x, z), z });
      for (let j = -3; j <= 3; j++) {
        const spot = besideDeck(q, side * away, 1.7 * j);
        if (!free(spot, 1)) continue;
        put(BARRIERS, { ...at(spot), rot: along + Math.PI / 2, k: Math.abs(j) % 2 }, 1.1, 0.8);
      }
      for (let k = 0; k < 6; k++) {
        const [x, z] = besideDeck(q, side * (away + 3 + r() * 6));
        const spot: Flat = [x + q.t[0] * (r() - 0.5) * 14, z + q.t[2] * (r() - 0.5) * 14];
        if (!free(spot, 1)) continue;
        const thing = { ...at(spot), rot: r() * 6.28, scale: 0.9 + r() * 0.2, k };
        // Of six loose things, numbers 2 and 5 are tanks and the rest barrels.
        if (k % 3 === 2) put(['ph_propane_tank'], thing, 1.2, 0.8);
        else put(BARRELS, thing, 1.25, 0.6);
      }
      // Nine stacks of two tyres, from 9 to 19 m past the site's middle.
      for (let k = -4; k <= 4; k++) {
        const spot = besideDeck(q, side * (away + 1.6), 1.25 * k + 14);
        if (!free(spot, 0.6)) continue;
        const low = at(spot);
        for (const up of [0, 1.15])
          put(['ph_old_tyre'], { ...low, y: low.y + up, rot: along }, 1.15, 0.6);
      }
      const spot = besideDeck(q, side * (away + 2));
      if (!free(spot, 0.5, LAMP_NEAR, 8)) continue;
      put(['ph_street_lamp_01'], { ...at(spot), rot: toPoint(spot, q) }, 8, 0.6);
    }
  }
}

const CLIFFS = ['ph_mountainside', 'ph_namaqualand_cliff_01', 'ph_namaqualand_cliff_02'];
const CLIFF_FACE = 'ph_rock_face_01';
const CLIFF_HIGH = 80;
/**
 * Multiplies the model's own colours: above 1 brightens, below 1 darkens. A theme that is not
 * listed takes the fallback in `planCliffs`.
 */
const TINTS: Readonly<Record<string, Vec3>> = {
  zand: [1.2, 0.85, 0.6],
  ijs: [1.4, 1.45, 1.55],
  hel: [0.5, 0.25, 0.2],
  nacht: [0.6, 0.62, 0.7],
  avond: [1.05, 0.9, 0.8],
};

/** Cliffs far out, on the land before the mountains. */
export function planCliffs(w: StuntWorld): undefined {
  if (kwaliteit() === 'laag') return;
  const { track, floor, room, thema, invite } = w;
  const r = rng(Math.floor(track.lengte) * 7 + 218);
  const clear = clearOf(w, { aside: 3, below: 8, above: 6 });
  const { onLand } = places(w);
  const tint = TINTS[thema] ?? [1.15, 1.1, 1];
  for (let s = 60; s < track.lengte; s += 160 + r() * 120) {
    const q = punt(track, s);
    if (q.gat) continue;
    const side = r() < 0.5 ? 1 : -1;
    const spot = besideDeck(q, side * (q.b / 2 + 160 + r() * 260));
    const high = 45 + r() * 80;
    const turn = toPoint(spot, q) + (r() - 0.5) * 0.8;
    const k = Math.floor(r() * 4);
    const [x, z] = spot;
    const y = floor(x, z);
    if (!onLand(x, z, 0.8 * high) || !clear(x, z, 1.2 * high, y - 10, y + high)) continue;
    if (!room.isFree({ x, z }, 0.9 * high)) continue;
    // Sunk 4 m so that the foot does not show on uneven ground. The models are asked for at 80 m
    // and scaled: a cliff of 100 m gets 1.25.
    const thing = { x, y: y - 4, z, rot: turn, k, tint, scale: high / CLIFF_HIGH };
    // Ground is claimed after the invitation is accepted, so a refused cliff leaves its place to
    // others.
    if (invite({ models: asModels([...CLIFFS, CLIFF_FACE], [thing], CLIFF_HIGH, false) }))
      room.claim({ x, z }, 0.9 * high);
  }
}
