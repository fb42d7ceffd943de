/** The ground plan of a city: its street grid, where the track runs in it, and its light. */
import { GRASS_W, ROAD_EDGE } from '../../track/model/circuits';
import { RAIL_FOOT } from '../../track/model/roadtables';
import type { Landscape, Theme } from '../../track/model/types';
import type { Room } from '../../world/base/room';
import type { World } from '../../world/base/types';
import { stad2Rng } from './chance';
import type { CityGrid, CityStyle } from './cities';
import type { Sights } from './sightlines';

/** Houses keep this far from the middle of the track, its pavement included (m). */
export const BUILD_LINE = ROAD_EDGE + GRASS_W + 3.2;
/** Half a street, and its pavement on either side (m). */
export const STREET_HALF = 7;
export const PAVEMENT_W = 3;
/** Half a canal and the quay on either side (m). */
export const CANAL_HALF = 8.5;
export const QUAY_W = 4;
/** Blocks that a city has around its track. */
const AROUND = 3;
/** How far the true distance to the track is looked for (m). */
const SIGHT = 170;

/** Rectangle on the ground: x0, z0, x1, z1 (m). */
export type Rect = readonly [number, number, number, number];

/**
 * A wide canal beside a straight of the track: between which lines of the grid, along line `k`, and on
 * which side of it.
 */
interface BesideTrack {
  along: 'x' | 'z';
  k: number;
  side: 1 | -1;
  from: number;
  to: number;
}

/**
 * On the long straight down the west the road runs on a dam between two of them. Some go on past a
 * corner, so that one drives toward them.
 */
const ALONG_WATER: readonly BesideTrack[] = [
  { along: 'x', k: 0, side: 1, from: 3, to: 6 },
  { along: 'z', k: 6, side: 1, from: 0, to: 3 },
  { along: 'z', k: 8, side: 1, from: 2, to: 6 },
  { along: 'x', k: 6, side: 1, from: 4, to: 8 },
  { along: 'z', k: 4, side: -1, from: 4, to: 6.6 },
  { along: 'x', k: 4, side: -1, from: 2, to: 4 },
  { along: 'z', k: 2, side: -1, from: 3, to: 6 },
  { along: 'z', k: 0, side: -1, from: 0, to: 6.6 },
  { along: 'z', k: 0, side: 1, from: 0, to: 6 },
];
/**
 * The water beside the track begins behind the guardrail and the lamps, and is half so wide; its far
 * quay begins where it ends (m from the middle of the track).
 */
const BASIN_HALF = 14;
export const WATER_FROM = RAIL_FOOT + 2.2;
export const WATER_TO = WATER_FROM + 2 * BASIN_HALF;
/** It keeps so far from the middle of every other stretch of track (m). */
const BASIN_CLEAR = BUILD_LINE + 0.6;

/** A stretch of water: its middle, half its width, and where it begins and ends (m). */
export interface Basin {
  along: 'x' | 'z';
  line: number;
  half: number;
  from: number;
  to: number;
  /** on which side of the track it lies */
  side: 1 | -1;
}

/** Where a city ends at open water: along the outermost street of its track on one side. */
export interface Shore {
  /** the side that the water lies on: north is -z, west is -x */
  side: 'north' | 'south' | 'west';
  /** a beach, or else a quay of stone */
  sand: boolean;
  /** from the middle of that street to the end of the level ground, and to where its foot lies under water (m) */
  flat: number;
  foot: number;
  water: string;
}

const SHORES: Partial<Record<CityStyle, Shore>> = {
  ny: { side: 'south', sand: false, flat: 34, foot: 34, water: '#1d4b66' },
  tokio: { side: 'north', sand: false, flat: 32, foot: 32, water: '#1c3d5a' },
  ams: { side: 'north', sand: false, flat: 32, foot: 32, water: '#2b5a6e' },
  la: { side: 'west', sand: true, flat: 46, foot: 92, water: '#1e6f8f' },
  dubai: { side: 'north', sand: true, flat: 40, foot: 84, water: '#167a8a' },
  rio: { side: 'south', sand: true, flat: 84, foot: 118, water: '#1f6f8b' },
};

/** A round piece of ground that a far sight takes (m). */
export interface Plot {
  x: number;
  z: number;
  r: number;
}

export interface Site {
  stijl: CityStyle;
  /** absent where the city goes on all around */
  shore?: Shore;
  /** the ground of its famous sights, and what lies before them; empty in a model */
  sightPlots: Plot[];
  B: number;
  /** the street grid follows the track */
  own: boolean;
  /** the world x and z of the middle of a street */
  gx(i: number): number;
  gz(j: number): number;
  kx0: number;
  kx1: number;
  kz0: number;
  kz1: number;
  midX: number;
  midZ: number;
  /** from the middle to a corner of the grid (m) */
  maxR: number;
  /** the city's one random stream; only plans draw from it, in the order of the world's parts */
  r: () => number;
  night: boolean;
  /** strength of lit windows, and of the shops */
  windows: number;
  shops: number;
  L: Landscape;
  /** height of the ground (m) */
  ground(x: number, z: number): number;
  /** distance to the middle of the track (m); beyond 170 it is Infinity */
  road(x: number, z: number): number;
  /** whether a point is farther from the track than houses keep, and so many metres more */
  isFree(x: number, z: number, more?: number): boolean;
  /** whether a line of the grid, along x or along z, is a canal */
  isCanal(along: 'x' | 'z', k: number): boolean;
  /** the water beside the track, between its corners */
  basins: readonly Basin[];
  /** whether there is water beside the track from one line to the next, on that side of line k */
  hasWater(along: 'x' | 'z', k: number, side: 1 | -1, from: number): boolean;
  /** whether a point lies in the block of a model that the city is built on; true in a race */
  inside(x: number, z: number, margin?: number): boolean;
  /** a model on the picker's table */
  table: boolean;
  /** ground that is taken by others; absent in a model */
  room?: Room;
  /** what one sees from the road, once the houses are planned */
  sights?: Sights;
}

/** A world with a street grid. */
export interface CityWorld extends World {
  site: Site;
}

/** When windows and shops are lit, by the strength of the stars. */
function cityHours({ sterren }: Pick<Theme, 'sterren'>, stijl: CityStyle) {
  const night = sterren >= 0.5;
  const evening = !night && sterren > 0.1;
  return {
    night,
    windows: night ? (stijl === 'tokio' ? 0.62 : 0.75) : evening ? 0.35 : 0,
    shops: night ? 1.6 : evening ? 0.8 : 0.15,
  };
}

export function makeSite(
  city: CityGrid,
  L: Landscape,
  theme: Theme,
  ground: Site['ground'],
  room?: Room,
  bounds?: Rect,
): Site {
  const { B, stijl, route } = city;
  const [ox, oz] = city.oorsprong ?? [0, 0];
  const gx = (i: number) => i * B - ox;
  const gz = (j: number) => j * B - oz;
  const xs = route?.map(([x]) => x) ?? [Math.floor(L.minX / B), Math.ceil(L.maxX / B)];
  const zs = route?.map(([, z]) => z) ?? [Math.floor(L.minZ / B), Math.ceil(L.maxZ / B)];
  // The water lies right beside the outermost stretch of the track.
  const shore = route && SHORES[stijl];
  const around = (side: Shore['side']): number => (shore?.side === side ? 0 : AROUND);
  const kx0 = Math.min(...xs) - around('west');
  const kx1 = Math.max(...xs) + AROUND;
  const kz0 = Math.min(...zs) - around('north');
  const kz1 = Math.max(...zs) + around('south');
  const beside = stijl === 'ams' ? ALONG_WATER : [];
  const midX = (gx(kx0) + gx(kx1)) / 2;
  const midZ = (gz(kz0) + gz(kz1)) / 2;
  const site: Site = {
    stijl,
    shore,
    sightPlots: [],
    B,
    own: route !== undefined,
    gx,
    gz,
    kx0,
    kx1,
    kz0,
    kz1,
    midX,
    midZ,
    maxR: Math.hypot(gx(kx1) - midX, gz(kz1) - midZ),
    r: stad2Rng(city.id.length * 7919 + 13),
    ...cityHours(theme, stijl),
    L,
    ground,
    road: (x, z) => L.idx(x, z, SIGHT).d,
    isFree: (x, z, more = 0) => L.idx(x, z, BUILD_LINE + more + 4).d > BUILD_LINE + more,
    isCanal: (along, k) =>
      stijl === 'ams' &&
      (along === 'x'
        ? k > kz0 && k < kz1 && (k - kz0) % 3 === 1
        : k > kx0 && k < kx1 && (k - kx0) % 4 === 2),
    basins: [],
    hasWater: (along, k, side, from) =>
      beside.some(
        (b) => b.along === along && b.k === k && b.side === side && from >= b.from && from < b.to,
      ),
    inside: (x, z, margin = 0) =>
      !bounds ||
      (x > bounds[0] + margin &&
        z > bounds[1] + margin &&
        x < bounds[2] - margin &&
        z < bounds[3] - margin),
    table: bounds !== undefined,
    room,
  };
  site.basins = beside.flatMap((b) => basinOf(site, b));
  return site;
}

/** Where there is room for the water along a straight; it ends before a street, or in another canal. */
function basinOf(site: Site, { along, k, side, from, to }: BesideTrack): Basin[] {
  const [g, own] = along === 'x' ? [site.gx, site.gz(k)] : [site.gz, site.gx(k)];
  const line = own + side * (WATER_FROM + BASIN_HALF);
  const cross = along === 'x' ? 'z' : 'x';
  const reach = (n: number): number =>
    site.isCanal(cross, n) ? CANAL_HALF : -STREET_HALF - PAVEMENT_W;
  const free = (v: number): boolean =>
    [0, BASIN_HALF].every((w) => {
      const across = line + side * w;
      return (along === 'x' ? site.road(v, across) : site.road(across, v)) > BASIN_CLEAR;
    });
  let [a, b] = [g(from) - reach(from), g(to) + reach(to)];
  while (a < b && !free(a)) a++;
  while (a < b && !free(b)) b--;
  return b - a > 2 * BASIN_HALF ? [{ along, line, half: BASIN_HALF, from: a, to: b, side }] : [];
}

/** Whether a point lies in the water beside the track, or so many metres from it. */
export const inBasin = (
  { basins }: Pick<Site, 'basins'>,
  x: number,
  z: number,
  more = 0,
): boolean =>
  basins.some(({ along, line, half, from, to }) => {
    const [v, w] = along === 'x' ? [x, z - line] : [z, x - line];
    return v > from - more && v < to + more && Math.abs(w) < half + more;
  });

/** One of a list by the next number of a stream. */
export const pick = <T>(r: () => number, list: readonly T[]): T =>
  list[Math.floor(r() * list.length)];
