/**
 * A show in the style of the country that a level lies in: covered stands full of people in its colours,
 * boards of its brands, and two big screens. Everything finds free and level ground of its own.
 */
import { mulc, type Vec3, wrapPi } from '../../core/base/math';
import { rng } from '../../core/base/noise';
import { kwaliteit } from '../../core/base/quality';
import { doos, leegMesh, type MeshData, type MeshInstance } from '../../core/shapes/mesh';
import { ROAD_EDGE, STEP } from '../../track/model/circuits';
import { sampleAt } from '../../track/model/path';
import { inVillage } from '../../track/model/sights';
import type { Spot } from '../base/beside';
import { isNight } from '../base/light';
import { beforeScreen, type ScreenKind } from '../base/screens';
import { screenColour } from '../base/shapes';
import type { Build, World } from '../base/types';
import { gk217Persoon } from '../dressing/festivities';
import { type FlagSpot, waveCloths } from '../dressing/flags';
import { keepInSight, towardCars } from '../dressing/screens';
import { BEHIND_RAIL, hidesRoad, isDry, onVerge } from '../dressing/spots';
import { gk222PubliekVerzamel, peopleExist } from '../models/people';
import { AdFaces } from '../screens/ads';
import { findScreen, standsOut } from '../screens/beside';
import { gk222Scherm, type LedScreen } from '../screens/led';
import { placeShining } from '../screens/masts';
import { type Country, countryOf, notWhite, twoColours } from './countries';
import {
  countryStand,
  DEEP,
  FRONT,
  POLE_HIGH,
  poleTops,
  STAND_FOOT,
  seated,
  takenSeats,
  WIDE,
} from './stand';

/** A place is also tried so many metres before and after it. */
const SHIFTS = [0, 15, 30, 45, 60, 75, 90].flatMap((d) => (d ? [-d, d] : [0]));

/** Stands: one at the start, and at the sharpest bends that lie so far apart (m). */
const STAND_START = 40;
const STANDS_APART = 260;
const STANDS_MOST = 7;
const STAND_PER = 900;
/** A bend is what the road turns within this (m). */
const BEND = 30;
const STAND_OFF = [ROAD_EDGE + 13, ROAD_EDGE + 19, ROAD_EDGE + 27];
/** Every other road keeps this far (m), and the pit building. */
const STAND_CLEAR = ROAD_EDGE + 5;
const PIT = 46;
/** The floor of a stand is at most so much above or below the road (m). */
const LEVEL = 5;
/** So many of the guests wear the country's colours. */
const FANS = 0.5;

/** Boards: metres between two, size, where the legs are, and where the middle hangs (m). */
const BOARD_EVERY = 140;
const BOARD_FIRST = 120;
const BOARD = [10, 3.1] as const;
const BOARD_LEG = 3.6;
const BOARD_MIDDLE = 3.4;
const BOARD_TOP = BOARD_MIDDLE + BOARD[1] / 2;
const BOARD_LOOKS = [45, 25];
/** Under it the ground may fall so much; its legs reach deeper, also those of a small one (m). */
const BOARD_FALL = 2.8;
const BOARD_DEEP = 5;
/** How far from the road they are tried (m), and their scale: in a street they fit before the houses. */
const BOARD_KINDS = {
  open: { offs: [ROAD_EDGE + 8.5, ROAD_EDGE + 11], scale: 1 },
  street: { offs: [ROAD_EDGE + 8.9], scale: 0.75 },
};
/** One reads a whole board in a street from so far before it on (m). */
const READ_FROM = [45, 30];

/** The screens of lamps: where, as shares of the lap, and their size in the open and in a street. */
const SCREENS = [0.22, 0.66];
const SCREEN_OUT = 22;
const SCREEN_WIDE = { open: 16, street: 12 };
const SCREEN_LEGS = 4;

const BRAND = ['GRIMMOX KORVEL 868', 'P3lmora'];

interface Show extends World {
  country: Country;
  r: () => number;
  dark: boolean;
  ads: AdFaces;
}

/** The ground under a stand: its highest point, or null where it is too uneven, wet or taken. */
function standOn(w: World, { x, z, rot }: Spot, roadY: number): number | null {
  const [c, s] = [Math.cos(rot), Math.sin(rot)];
  let [low, high] = [Infinity, -Infinity];
  for (const a of [-1, -0.5, 0, 0.5, 1]) {
    for (const b of [FRONT, 0, -DEEP / 2, -DEEP]) {
      const px = x + (c * a * WIDE) / 2 + s * b;
      const pz = z - (s * a * WIDE) / 2 + c * b;
      if (w.L.idx(px, pz, 40).d < STAND_CLEAR || !w.room.isFree({ x: px, z: pz }, 1.5)) return null;
      const y = w.floor(px, pz);
      low = Math.min(low, y);
      high = Math.max(high, y);
    }
  }
  if (high - low > STAND_FOOT - 0.4 || Math.abs(high - roadY) > LEVEL || !isDry(w, low))
    return null;
  return high;
}

function findStand(w: World, d: number): Spot | null {
  const pit = w.L.pitPlek;
  for (const shift of SHIFTS) {
    const at = d + shift;
    if (inVillage(w.def, w.path, at)) continue;
    const i = Math.round(at / STEP);
    for (const off of STAND_OFF) {
      for (const side of [-1, 1] as const) {
        const spot = onVerge(w, i, side, off);
        if (w.L.idx(spot.x, spot.z, 60).d < off - 2) continue;
        if (pit && Math.hypot(pit.x - spot.x, pit.z - spot.z) < PIT) continue;
        const y = standOn(w, spot, sampleAt(w.path, at).y);
        if (y !== null) return { ...spot, y };
      }
    }
  }
  return null;
}

const turn = (a: number, b: number): number =>
  Math.abs(Math.atan2(Math.sin(a - b), Math.cos(a - b)));

/** Where stands are wanted along the lap (m): the start first, then the sharpest bends. */
export function standPlaces({ path }: Pick<World, 'path'>): number[] {
  const lap = path.totalLength;
  const bends: { d: number; bend: number }[] = [];
  for (let d = 60; d < lap - 60; d += 20)
    bends.push({ d, bend: turn(sampleAt(path, d + BEND).heading, sampleAt(path, d).heading) });
  bends.sort((a, b) => b.bend - a.bend);
  const most = Math.min(STANDS_MOST, 3 + Math.floor(lap / STAND_PER));
  const places = [STAND_START];
  for (const { d } of bends)
    if (places.length < most && places.every((p) => Math.abs(p - d) > STANDS_APART)) places.push(d);
  return places;
}

/** A spot's point in the world. */
const onSpot = ({ x, y, z, rot }: Spot, p: MeshInstance): MeshInstance => ({
  x: x + Math.cos(rot) * p.x + Math.sin(rot) * p.z,
  y: y + p.y,
  z: z - Math.sin(rot) * p.x + Math.cos(rot) * p.z,
});

function stands(w: Show): Build {
  const { common, country, r, room, dark, ads } = w;
  const single = kwaliteit() !== 'laag' && peopleExist();
  const cloths: FlagSpot[] = [];
  const shapes: [MeshData, Spot][] = [];
  const fans = country.colours.map(screenColour);
  standPlaces(w).forEach((d, nr) => {
    const spot = findStand(w, d);
    if (!spot) return;
    for (const along of [-10.5, 0, 10.5]) room.claim(onSpot(spot, { x: along, y: 0, z: -3 }), 7);
    const shape = countryStand(...twoColours(country, nr), dark);
    const seats = [...takenSeats(r)];
    common.people.stands.push(spot);
    if (single) {
      const people = seats.map(({ x, y, z, rot }) =>
        gk217Persoon(r, [x, y, z], rot, country.colours, FANS),
      );
      common.people.cheering.push(...gk222PubliekVerzamel(people, spot));
    } else
      seated(shape, seats, (): Vec3 => {
        const fan = fans[Math.floor(fans.length * r())];
        return r() < FANS ? fan : mulc([0.7, 0.68, 0.66], 0.4 + 0.6 * r());
      });
    ads.add(nr % 3, { ...onSpot(spot, { x: 0, y: 6.9, z: 1.72 }), rot: spot.rot }, 24, 1.6);
    for (const top of poleTops) cloths.push({ ...onSpot(spot, top), wind: -spot.rot });
    shapes.push([shape, spot]);
  });
  return () => {
    for (const [shape, spot] of shapes) w.zet(shape, [spot]);
    waveCloths(w.groep, cloths, country.flag, POLE_HIGH, 1.8);
  };
}

/** The frame of a board on its legs; lamps light it when it's dark. */
function boardFrame(dark: boolean): MeshData {
  const m = leegMesh();
  const steel = screenColour('#2a303b');
  const [w, h] = [BOARD[0] / 2 + 0.2, BOARD[1] / 2 + 0.2];
  doos(m, -w, BOARD_MIDDLE - h, -0.14, w, BOARD_MIDDLE + h, 0.14, steel);
  for (const x of [-BOARD_LEG, BOARD_LEG])
    doos(m, x - 0.15, -BOARD_DEEP, -0.15, x + 0.15, 1.8, 0.15, steel);
  if (dark) doos(m, -5, 5.25, 0.2, 5, 5.4, 0.6, [2.2, 2, 1.6]);
  return m;
}

/** Who drives looks no farther aside than this (rad). */
const ASIDE = 0.7;

/** Whether one has a place before oneself, so many metres along the lap. */
function isAhead({ path }: World, { x, z }: Spot, from: number): boolean {
  const eye = sampleAt(path, from);
  return Math.abs(wrapPi(Math.atan2(z - eye.z, x - eye.x) - eye.heading)) < ASIDE;
}

type BoardKind = (typeof BOARD_KINDS)[keyof typeof BOARD_KINDS];

/** A place for a board beside a sample of the road. */
interface BoardSpot extends Spot {
  i: number;
}

function findBoard(w: World, d: number, { offs, scale }: BoardKind): BoardSpot | null {
  for (const shift of SHIFTS) {
    if (inVillage(w.def, w.path, d + shift)) continue;
    const i = Math.round((d + shift) / STEP);
    for (const off of offs) {
      for (const side of [-1, 1] as const) {
        const place = onVerge(w, i, side, off);
        for (const before of BOARD_LOOKS) {
          if (!isAhead(w, place, STEP * i - before)) continue;
          const spot = towardCars(w, place, i, before);
          const ends = [-5, 0, 5].map((x) => onSpot(spot, { x: scale * x, y: 0, z: 0 }));
          const fits = ends.every(
            (p) =>
              w.L.idx(p.x, p.z, 40).d > BEHIND_RAIL &&
              w.room.isFree(p, 1.5) &&
              !beforeScreen(w, p, BOARD_TOP),
          );
          if (!fits || !isDry(w, spot.y) || hidesRoad(w, spot, 5 * scale)) continue;
          // It hangs over the highest ground, and its legs reach the lowest.
          const heights = ends.map((p) => w.floor(p.x, p.z));
          const y = Math.max(...heights);
          if (y - Math.min(...heights) < BOARD_FALL) return { ...spot, y, i };
        }
      }
    }
  }
  return null;
}

function boards(w: Show): Build {
  const { r, path, ads, room, dark, common } = w;
  const street = w.bioom === 'stad';
  const kind = BOARD_KINDS[street ? 'street' : 'open'];
  const { scale } = kind;
  const [wide, high] = BOARD.map((side) => scale * side);
  const size: ScreenKind = { wide, high, middle: BOARD_MIDDLE, deep: 0.28 };
  const spots: Spot[] = [];
  let wanted = 0;
  for (let d = BOARD_FIRST; d < path.totalLength - 80; d += BOARD_EVERY) {
    wanted++;
    const spot = findBoard(w, d, kind);
    if (!spot) continue;
    for (const x of [-BOARD_LEG, 0, BOARD_LEG])
      room.claim(onSpot(spot, { x: scale * x, y: 0, z: 0 }), 2, 'slight');
    if (street)
      for (const from of READ_FROM) keepInSight(w, spot, wide, STEP * spot.i - from, BEHIND_RAIL);
    common.billboards.push({ ...spot, kind: size });
    const ad = Math.floor(5 * r());
    // On its back too: from another stretch of road a bare one is a dark hole in the land.
    for (const turn of [0, Math.PI])
      ads.add(ad, { ...spot, y: spot.y + BOARD_MIDDLE, rot: spot.rot + turn }, wide, high, 0.16);
    // A small one hangs as high as the others.
    spots.push({ ...spot, y: spot.y + BOARD_MIDDLE * (1 - scale), scale });
  }
  common.fixed['country boards'] = [wanted, spots.length];
  return () => placeShining(w, boardFrame(dark), spots);
}

function screens(w: Show): Build {
  const { path, country, ads } = w;
  const wide = SCREEN_WIDE[w.bioom === 'stad' ? 'street' : 'open'];
  const high = (9 / 16) * wide;
  const kind: ScreenKind = { wide: wide + 1.2, high, middle: SCREEN_LEGS + high / 2, deep: 0.9 };
  const list: LedScreen[] = [];
  SCREENS.forEach((share, nr) => {
    const off = standsOut(w, SCREEN_OUT);
    const spot = findScreen(w, share * path.totalLength, nr % 2 ? 1 : -1, off, kind);
    if (!spot) return;
    const y = spot.y + SCREEN_LEGS;
    list.push({ ...spot, y, wide, legs: SCREEN_LEGS + 2, live: nr === 1, ad: nr });
  });
  w.common.fixed['film screens'] = [SCREENS.length, list.length];
  const rim = notWhite(country, 0, country.colours[1]);
  return () => gk222Scherm(w, w.def, list, { frame: '#15181f', rim }, ads);
}

function showOf(w: World, seed: number): Show {
  const country = countryOf(w.def.id);
  const ads = [...country.brands, ...BRAND].map((text, nr) => ({
    text,
    colour: notWhite(country, nr, '#ff6a1a'),
    letters: '#ffffff',
  }));
  return {
    ...w,
    country,
    ads: new AdFaces(ads),
    r: rng(w.def.id.length * 7919 + seed),
    dark: isNight(w.theme) || w.theme.naam === 'avond',
  };
}

/** The screens and the covered stands. */
export function gk222LevelShow(w: World): Build {
  const show = showOf(w, 0);
  const builds = [screens(show), stands(show)];
  return () => {
    for (const build of builds) build();
    show.ads.place(w.groep);
  };
}

/** The boards, which leave the ground to every stand. */
export function countryBoards(w: World): Build {
  const show = showOf(w, 1);
  const build = boards(show);
  return () => {
    build();
    show.ads.place(w.groep);
  };
}
