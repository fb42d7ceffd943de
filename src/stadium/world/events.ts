/** What goes on around the track of the stadium: festivals on the field, and life along the road. */

import type { Vec3 } from '../../core/base/math';
import { rng } from '../../core/base/noise';
import { gk199LichtMob } from '../../core/base/quality';
import { STEP } from '../../track/model/circuits';
import { sampleAt } from '../../track/model/path';
import type { Build } from '../../world/base/types';
import { gk189Slingers, type LineEnd } from '../../world/dressing/bunting';
import { modelExists } from '../../world/models/merged';
import { asModels, gk184Persoon, peopleExist, type Thing } from '../../world/models/people';
import { STUNT_RAND } from '../shapes/elements';
import { findPlace } from './field';
import { isOpen, type StadiumWorld, toRoad } from './survey';

/** Things of one kind: the models that take turns, and their height (m). */
const KINDS = {
  stage: [['p_podium2'], 11],
  speaker: [['p_speaker'], 2.6],
  balloons: [['p_ballonnen'], 2.4],
  foodTruck: [['p_sushitruck'], 3.3],
  stall: [['p_marktkraam'], 3.1],
  parasol: [['p_parasol'], 2.7],
  tent: [['k_tent', 'k_tentLong'], 4.2],
  garage: [['k_pitsGarage'], 5.6],
  camper: [['p_camper'], 3.4],
  bus: [['p_bus'], 3.4],
  car: [['c_sedan', 'c_hatchback_sports', 'c_sedan_sports', 'c_taxi'], 1.5],
  truck: [['c_truck', 'c_delivery'], 3],
  racer: [['k_raceCarRed', 'k_raceCarOrange'], 1.2],
  flag: [['k_flagCheckers', 'k_flagRed'], 6.5],
  tower: [['k_bannerTowerRed', 'k_bannerTowerGreen'], 9],
  mast: [['k_lightPostLarge'], 13],
  board: [['k_billboard', 'k_billboardDouble_exclusive'], 8],
  stand: [['k_grandStandCovered'], 10],
  lights: [['k_lightColored'], 7],
  camera: [['p_camstatief'], 2],
  spot: [['p_spot'], 2.4],
} as const satisfies Record<string, readonly [readonly string[], number]>;
type Kind = keyof typeof KINDS;

/**
 * Both places that pick a tint work from the length of this list, by remainder or by a random
 * index, so colours can be added or dropped freely.
 */
const TENTS: readonly Vec3[] = [
  [1, 0.45, 0.15],
  [0.25, 0.5, 1],
  [1, 1, 1],
  [1, 0.85, 0.2],
  [0.9, 0.2, 0.3],
];

/**
 * The height is read from `hill` at this moment, so what is put down before `planHills` sets
 * `w.hill` doesn't rise with the new hills.
 */
function put({ guests, ground, hill }: StadiumWorld, kind: Kind, thing: Omit<Thing, 'y'>): void {
  const [keys, height] = KINDS[kind];
  const y = ground + hill(thing.x, thing.z);
  guests.models.push(...asModels(keys, [{ ...thing, y }], height));
}

/**
 * Four layouts take turns by zone number, so eight zones give two rounds. A zone that finds no
 * spot still uses up its number, and its layout is skipped for that round.
 */
const ZONES = 8;
/** Free ground around a festival, and its distance to the road (m). */
const ZONE = { radius: 38, road: 50 };
/** Layouts are told in units of so many metres. */
const UNIT = 1.5;

type Layout = (at: Site, r: () => number, nr: number) => void;

/** Places things and people in the frame of a festival, whose z looks at the middle of the field. */
interface Site {
  /**
   * Here x and z count in units of 1.5 m and `turn` is added to the festival's own direction.
   * `more` is spread last, so it can override whatever was worked out before it.
   */
  put: (kind: Kind, x: number, z: number, turn?: number, more?: Partial<Thing>) => void;
  person: (x: number, z: number, turn: number, cheers: boolean) => void;
}

const LAYOUTS: readonly Layout[] = [
  // a stage with its crowd
  ({ put, person }, r) => {
    // Positive z runs towards the middle of the field, so z = -14 puts the stage 21 m behind the
    // spot. The crowd gets half a turn, which sets it against the frame's direction.
    put('stage', 0, -14);
    for (const x of [-12, 12]) put('speaker', x, -8);
    for (let k = 0; k < 60; k++) person(30 * (r() - 0.5), -2 + 18 * r(), Math.PI, true);
    for (const x of [-18, 18]) put('balloons', x, 6, 0, { scale: 2.6 });
    for (const x of [-20, 20]) put('tower', x, -14);
  },
  // food and market
  ({ put, person }, r, nr) => {
    put('foodTruck', -12, -8, 0.3);
    put('foodTruck', 12, -9, -0.3);
    for (let k = 0; k < 4; k++) put('stall', -15 + 10 * k, 8, Math.PI);
    for (let k = 0; k < 8; k++)
      put('parasol', -10.5 + 7 * (k % 4), (k < 4 ? -1 : 3) + 2 * r(), 6 * r());
    for (let k = 0; k < 36; k++) person(34 * (r() - 0.5), 22 * (r() - 0.5), 6.28 * r(), r() < 0.3);
    for (let k = 0; k < 3; k++)
      put('tent', -18 + 18 * k, -18, 0, { scale: 1.4, tint: TENTS[(nr + k) % TENTS.length] });
  },
  // a car park
  ({ put, person }, r) => {
    // Four rows of nine places, of which about 31 of the 36 are filled. Odd rows get half a turn,
    // so that neighbouring rows stand opposite ways.
    for (let row = 0; row < 4; row++)
      for (let k = 0; k < 9; k++)
        if (r() < 0.86)
          put('car', -20 + 5 * k, -13 + 8 * row, row % 2 ? Math.PI : 0, { k: row + k });
    put('camper', 24, -6, Math.PI / 2);
    put('bus', -25, 0, 0);
    for (let k = 0; k < 12; k++) person(44 * (r() - 0.5), 30 * (r() - 0.5), 6.28 * r(), false);
  },
  // a team's paddock
  ({ put, person }, r, nr) => {
    for (let k = 0; k < 3; k++) put('garage', -7 + 7 * k, -14);
    // Both tents share one tint, taken from the zone number: zone 3 gives (3 + 2) % 5 = 0, zone 7
    // gives 4.
    for (const x of [-18, 18])
      put('tent', x, 6, Math.PI, { scale: 1.4, tint: TENTS[(nr + 2) % TENTS.length] });
    put('truck', -22, -4, Math.PI / 2, { k: 0 });
    put('truck', 22, -4, -Math.PI / 2, { k: 1 });
    for (let k = 0; k < 5; k++) put('racer', -12 + 6 * k, 0, Math.PI + 0.3 * (r() - 0.5), { k });
    for (let k = 0; k < 20; k++) person(36 * (r() - 0.5), 4 + 10 * r(), Math.PI, r() < 0.4);
  },
];

/** Festivals on the field, by turns of four kinds, and people before the stands. */
export function planFestivals(w: StadiumWorld): undefined {
  if (!peopleExist()) return;
  const { L, def, room, guests, ground, colour, ring } = w;
  // One series of random numbers serves the search for places and the layouts alike. An extra draw
  // anywhere shifts what comes after it, also in later festivals.
  const r = rng(def.id.length * 977 + 41);
  const share = gk199LichtMob() ? 0.45 : 1;
  for (let nr = 0; nr < ZONES; nr++) {
    const spot = findPlace(w, r, ZONE.radius, ZONE.road, 160);
    if (!spot) continue;
    // The claim is 12 m wider than the circle that was searched, because the corners reach
    // further: a mast at (22, 20) stands 33 m and 30 m out, about 45 m from the spot, which is
    // within the 50 m claimed.
    room.claim(spot, ZONE.radius + 12);
    const rot = Math.atan2(L.cx - spot.x, L.cz - spot.z);
    // The unit is folded into the cosine and sine, so `at` turns and scales in one go. With the
    // middle straight along +z the turn is 0, and (2, -14) lands 3 m along x and 21 m back. Sizes
    // of models aren't scaled by it.
    const [c, s] = [UNIT * Math.cos(rot), UNIT * Math.sin(rot)];
    const at = (x: number, z: number) => ({ x: spot.x + x * c + z * s, z: spot.z - x * s + z * c });
    const site: Site = {
      put: (kind, x, z, turn = 0, more = {}) =>
        put(w, kind, { ...at(x, z), rot: rot + turn, ...more }),
      person(x, z, turn, cheers) {
        // Thinning happens here, so that the layouts needn't know of it: at a share of 0.45 a
        // crowd of sixty keeps about 27. The draw is made even when the share is 1.
        if (r() > share) return;
        const p = at(x, z);
        const someone = gk184Persoon(r, p.x, ground, p.z, rot + turn + 0.7 * (r() - 0.5), colour);
        (cheers ? guests.cheering : guests.standing).push(someone);
      },
    };
    LAYOUTS[nr % LAYOUTS.length](site, r, nr);
    for (const [x, z] of [
      [-22, -20],
      [22, 20],
    ]) {
      site.put('mast', x, z);
      site.put('flag', -x, z);
    }
  }
  // Twelve groups stand 30 degrees apart on the ring, their z pointing inward. People come 3 to 9
  // m inside the ring and up to 50 m to either side, 24 to a group at full share and 11 at 0.45.
  for (let t = 0; t < 12; t++) {
    const a = (2 * Math.PI * t) / 12;
    const rot = Math.atan2(-Math.cos(a), -Math.sin(a));
    for (let k = Math.round(24 * share); k > 0; k--) {
      const [x, z] = [100 * (r() - 0.5), 3 + 6 * r()];
      guests.cheering.push(
        gk184Persoon(
          r,
          L.cx + ring * Math.cos(a) + x * Math.cos(rot) + z * Math.sin(rot),
          ground,
          L.cz + ring * Math.sin(a) - x * Math.sin(rot) + z * Math.cos(rot),
          rot + 0.6 * (r() - 0.5),
          colour,
        ),
      );
    }
  }
}

/** Beside the road, where one sees the floor from it: nearer than this lies below the deck (m). */
const ALONG = { from: 17, room: 5, every: 6 };

/** Small stands, boards, flags and tents along both sides of the road, with people between them. */
export function planTrackside(w: StadiumWorld): undefined {
  if (!peopleExist()) return;
  const { path, def, room, guests, ground, colour } = w;
  const { samples } = path;
  const r = rng(def.id.length * 31 + 7);
  const share = gk199LichtMob() ? 0.4 : 1;
  for (let i = 0; i < samples.length; i += ALONG.every) {
    if (isOpen(w, i * STEP, 8)) continue;
    for (const side of [-1, 1]) {
      const { x, z, right } = samples[i];
      // The two sides run through the same eight slots, three steps apart. At i = 0 one side has
      // slot 0, a stand, and the other slot 3, a flag; at i = 30 the other side gets its stand.
      const slot = (i / ALONG.every + (side > 0 ? 3 : 0)) % 8;
      const out = ALONG.from + 6 * r() + (slot === 0 ? 10 : 0);
      const spot = { x: x + side * out * right[0], z: z + side * out * right[2] };
      const size = slot === 0 ? 9 : ALONG.room;
      // The spot lies at least 17 m from its own sample, but the road may come back elsewhere.
      // Measuring to the whole road catches a bend or a second stretch that passes closer than 16
      // m.
      if (!room.isFree(spot, size) || toRoad(w, spot.x, spot.z) < ALONG.from - 1) continue;
      const rot = Math.atan2(-side * right[0], -side * right[2]);
      const one = (kind: Kind, more: Partial<Thing> = {}): void =>
        put(w, kind, { ...spot, rot, ...more });
      if (slot === 0) one('stand');
      else if (slot === 2 || slot === 6) one('board');
      else if (slot === 4) one(r() < 0.5 ? 'tower' : 'mast');
      else if (slot === 1) one('tent', { tint: TENTS[Math.floor(r() * TENTS.length)] });
      else if (slot === 5) one('parasol', { scale: 1.2 });
      else one('flag');
      // Odd slots hold the light things, tents, flags and parasols, and claim their ground as
      // 'slight'. Stands, boards, towers and masts claim it in full.
      room.claim(spot, size, slot % 2 ? 'slight' : undefined);
      for (let n = Math.round((3 + 4 * r()) * share); n > 0; n--) {
        const [a, b] = [14 * (r() - 0.5), 3 + 3 * r()];
        // People stand 3 to 6 m nearer to the road than the thing behind them, and up to 7 m along
        // it. The along direction is `right` turned a quarter in the plane.
        const p = {
          x: spot.x - side * b * right[0] - a * right[2],
          z: spot.z - side * b * right[2] + a * right[0],
        };
        const someone = gk184Persoon(r, p.x, ground, p.z, rot + 0.5 * (r() - 0.5), colour);
        (r() < 0.6 ? guests.cheering : guests.standing).push(someone);
      }
    }
  }
}

/** Lit poles and television crews beside the road, and lamps before the stands. */
export function planCrews(w: StadiumWorld): undefined {
  const { path, def, room, guests, ground, colour } = w;
  const r = rng(def.id.length * 17 + 3);
  for (let i = 6; i < path.samples.length; i += 9) {
    // As i grows by 9, i / 3 grows by 3 and changes parity, so the sides alternate: 6 gives 2, 15
    // gives 5, 24 gives 8. This needs a start and a step that 3 divides.
    const side = (i / 3) % 2 ? 1 : -1;
    const { x, z, right } = sampleAt(path, i * STEP);
    const spot = { x: x + side * 15.1 * right[0], z: z + side * 15.1 * right[2] };
    if (toRoad(w, spot.x, spot.z) < 12 || !room.isFree(spot, 1.5)) continue;
    room.claim(spot, 1.5, 'slight');
    const rot = Math.atan2(-side * right[0], -side * right[2]);
    // Only i = 6, 33, 60 and so on get a camera; the two places in between get coloured lamps.
    // Three steps being odd, the cameras change sides too.
    if ((i - 6) % 27) {
      put(w, 'lights', { ...spot, rot: 6 * r() });
      continue;
    }
    put(w, 'camera', { ...spot, rot });
    // The operator stands 1.2 m behind the camera, seen from the road, and is left out if the
    // tripod has no model, since he would then stand there with nothing.
    if (modelExists('p_camstatief') && peopleExist())
      guests.standing.push(
        gk184Persoon(
          r,
          spot.x + side * 1.2 * right[0],
          ground,
          spot.z + side * 1.2 * right[2],
          rot,
          colour,
        ),
      );
  }
  for (const lamp of standLamps(w)) put(w, 'spot', lamp);
}

/** Three lamps before each stand. */
export const standLamps = ({ L, ring }: StadiumWorld): { x: number; z: number; rot: number }[] =>
  Array.from({ length: 12 }, (_, t) => {
    // The lamps stand 12 m inside the ring, in the middle of a stand and 35 m to either side. The
    // extra half turn points them outward, away from the field.
    const a = (2 * Math.PI * t) / 12;
    const rot = Math.atan2(-Math.cos(a), -Math.sin(a));
    return [-35, 0, 35].map((x) => ({
      x: L.cx + (ring - 12) * Math.cos(a) + x * Math.cos(rot),
      z: L.cz + (ring - 12) * Math.sin(a) - x * Math.sin(rot),
      rot: rot + Math.PI,
    }));
  }).flat();

/** Lines of pennants on the ground, in samples of the road; their poles stand so far from its middle (m). */
const BUNTING = { every: 20, span: 9, off: STUNT_RAND + 24, high: 8 };

/** Bunting along the road, by turns on its two sides. */
export function planBunting(w: StadiumWorld): Build {
  const { groep, path, room, ground, accent } = w;
  const { every, span, off, high } = BUNTING;
  const { samples } = path;
  const ends: LineEnd[] = [];
  for (let i = 0; i + span < samples.length; i += every) {
    const side = (i / every) % 2 ? -off : off;
    const line = [samples[i], samples[i + span]].map(
      ({ x, z, right }): LineEnd => [x + side * right[0], ground + high, z + side * right[2], high],
    );
    // A pole is measured from the bare ground, so it needs a level spot. The `off - 4` leaves some
    // slack for bends, where the road can be nearer than the pole's own offset.
    const stands = ([x, , z]: LineEnd): boolean =>
      toRoad(w, x, z) > off - 4 && w.hill(x, z) < 0.3 && room.isFree({ x, z }, 1);
    // A line goes up whole or not at all. `ends` therefore stays a list of pairs, with the two
    // poles of a line next to each other.
    if (!line.every(stands)) continue;
    for (const [x, , z] of line) room.claim({ x, z }, 0.4, 'slight');
    ends.push(...line);
  }
  return () => gk189Slingers(groep, ends, accent);
}
