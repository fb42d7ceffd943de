/** Builds the houses of a city: walls, shops and roofs, by material. */
import type { Vec3 } from '../../core/base/math';
import { kwaliteit } from '../../core/base/quality';
import type { CityStyle } from '../base/cities';
import { type CityLayer, type Stad2Mesh, WHOLE_PICTURE } from '../base/mesh';
import { waterTower } from '../base/setpieces';
import type { Rect } from '../base/site';
import type { FacadeKind } from './facades';
import { canalRoof } from './gables';
import {
  BAY,
  beforeFront,
  DAYLIGHT,
  type Front,
  grown,
  type House,
  plate,
  SHOP,
  SLAB,
  slab,
  UNIT,
  uprightFace,
  wholeFloors,
} from './house';
import { roofUnits, trimmings } from './trimmings';

/** The canal houses' bays are narrower (m). */
const BAY_CANAL = 2.6;

/** Where the faces of all houses go. */
export interface HouseLayers {
  walls: Readonly<Record<FacadeKind, CityLayer>>;
  shops: CityLayer;
  /** roofs and everything without a picture */
  solid: CityLayer;
  /** what shops shine on the pavement; bright where v is 0 */
  shine: CityLayer;
}

/** How brightly the shops of a house shine, and in which colour. */
const SHOP_LIGHTS: readonly Vec3[] = [
  [1, 0.9, 0.72],
  [0.8, 0.9, 1],
  [0.34, 0.32, 0.3],
  [1, 0.72, 0.5],
  [0.7, 0.62, 0.5],
  [0.95, 0.95, 0.9],
  [0.22, 0.22, 0.25],
];

const SLAB_GLASS: Vec3 = [0.32, 0.36, 0.4];
const ROOF_TILES: Vec3 = [0.5, 0.24, 0.15];

/** The four walls of a box, each with whole windows: its picture is stretched a little. */
function windowWalls(
  m: Stad2Mesh,
  [x0, z0, x1, z1]: Rect,
  y0: number,
  y1: number,
  tegel: readonly [number, number],
  bay: number,
  nr: number,
  colour: Vec3,
): void {
  const perRepeat = Math.round(tegel[0] / bay);
  const rows = (y1 - y0) / tegel[1];
  // Each house begins at another window, and at another floor of the picture.
  const v0 = tegel[1] === SHOP ? 0 : (nr % 4) / 4;
  let first = nr % perRepeat;
  for (const [ax, az, bx, bz, n] of [
    [x0, z1, x1, z1, [0, 0, 1]],
    [x1, z1, x1, z0, [1, 0, 0]],
    [x1, z0, x0, z0, [0, 0, -1]],
    [x0, z0, x0, z1, [-1, 0, 0]],
  ] as [number, number, number, number, Vec3][]) {
    const bays = Math.max(1, Math.round(Math.abs(bx - ax + bz - az) / bay));
    const u0 = first / perRepeat;
    const u1 = (first + bays) / perRepeat;
    m.quad(
      [ax, y0, az],
      [bx, y0, bz],
      [bx, y1, bz],
      [ax, y1, az],
      n,
      [
        [u0, v0],
        [u1, v0],
        [u1, v0 + rows],
        [u0, v0 + rows],
      ],
      colour,
    );
    first += 1;
  }
}

/** What stands on a roof shows up to here from the track, and on no higher roofs (m). */
const ROOF_SEEN = 60;
const ROOF_HIGH = 30;
/** What lies nearer than this to the track shows its trimmings (m). */
const CLOSE = 48;

/** Builds a house into the layers. `tegel` is what a repeat of its front covers. */
export function gebouw(
  { walls, shops, solid, shine }: HouseLayers,
  stijl: CityStyle,
  h: House,
  tegel: readonly [number, number],
  /** shops shine */
  lit: boolean,
): void {
  const { at, y, high, kind, tint, shop, nr } = h;
  const [x0, z0, x1, z1] = at;
  const [mx, mz] = [(x0 + x1) / 2, (z0 + z1) / 2];
  if (h.model) {
    if (lit && h.road < CLOSE) litShops(shops.at(mx, mz), solid.at(mx, mz), shine.at(mx, mz), h);
    return;
  }
  const wall = walls[kind].at(mx, mz);
  const roof = solid.at(mx, mz);
  const bay = kind === 'gracht' ? BAY_CANAL : BAY;
  const top = y + high;
  const foot = shop ? y + SHOP : y;
  if (shop) {
    // Each house has other shops, and some have closed for the night.
    const light = lit ? SHOP_LIGHTS[nr % SHOP_LIGHTS.length] : DAYLIGHT;
    windowWalls(shops.at(mx, mz), at, y, y + SHOP, [12.8, SHOP], BAY, 4 * nr + (nr % 4), light);
  }
  if (h.shape === 'tower') {
    const w = Math.min(x1 - x0, z1 - z0);
    const h1 = foot + wholeFloors(0.55 * high, false);
    const h2 = y + SHOP + wholeFloors(0.82 * high - SHOP, false);
    const steps: [number, number, number][] = [
      [0, foot, h1],
      [-0.14 * w, h1, h2],
      [-0.28 * w, h2, top],
    ];
    for (const [by, y0, y1] of steps) {
      windowWalls(wall, grown(at, by), y0, y1, tegel, bay, nr, tint);
      const last = y1 === top;
      const colour: Vec3 = last ? [0.42, 0.42, 0.44] : [0.5, 0.48, 0.46];
      slab(roof, grown(at, by), 0.25, y1 - 0.1, y1 + (last ? 1.2 : 0.9), colour);
    }
    const half = 0.12 * w;
    const spire = top + 0.12 * high;
    roof.doos(mx - half, mz - half, mx + half, mz + half, top, spire, [0.62, 0.6, 0.58]);
    roof.doos(mx - 0.4, mz - 0.4, mx + 0.4, mz + 0.4, spire, spire + 0.1 * high, UNIT);
  } else {
    windowWalls(wall, at, foot, top, tegel, bay, nr, tint);
    if (h.shape === 'block') {
      const tiled = stijl === 'rio' || stijl === 'monaco';
      slab(
        roof,
        at,
        0.15,
        top - 0.1,
        top + 1,
        kind === 'glas' ? SLAB_GLASS : tiled ? ROOF_TILES : SLAB,
      );
      if (h.road < ROOF_SEEN && high < ROOF_HIGH)
        roofUnits(roof, at, top + 1, stijl === 'tokio' ? 4 : 2, nr);
      if (
        stijl === 'ny' &&
        h.road < 2 * ROOF_SEEN &&
        kind === 'baksteen' &&
        nr % 20 < 9 &&
        x1 - x0 > 6 &&
        z1 - z0 > 6
      )
        waterTower(roof, x0 + (x1 - x0) * (0.3 + (nr % 7) / 15), top + 1, mz);
    } else canalRoof(roof, h);
  }
  if (h.road >= CLOSE) return;
  trimmings(roof, shops.at(mx, mz), stijl, h);
  if (shop && lit && kwaliteit() !== 'laag')
    for (const front of h.fronts) shopShine(shine.at(mx, mz), front, y, nr);
}

/** The lit shops of a made building, which has only dark ones: a strip right before its wall. */
function litShops(m: Stad2Mesh, solid: Stad2Mesh, shine: Stad2Mesh, { fronts, y, nr }: House) {
  for (const front of fronts) {
    const [a, u0] = [front.wide / 2, (nr % 4) / 4];
    const u1 = u0 + Math.max(1, Math.round(front.wide / BAY)) / 4;
    const colour = SHOP_LIGHTS[nr % SHOP_LIGHTS.length];
    uprightFace(m, front, -a, a, SHOP_OUT, y, y + SHOP, colour, [u0, u1, 0, 1]);
    plate(solid, front, -a, a, -0.5, 0.25, y + SHOP - 0.1, y + SHOP + 0.2, [0.62, 0.58, 0.5]);
    shopShine(shine, front, y, nr);
  }
}
const SHOP_OUT = 0.08;

/** How far the light of a shop reaches over the pavement, and how high it lies over it (m). */
const SHINE_REACH = 8.5;
const SHINE_UP = 0.05;

function shopShine(m: Stad2Mesh, front: Front, y: number, nr: number): void {
  const p = (a: number, d: number): Vec3 => beforeFront(front, a, d, y + SHINE_UP);
  const half = front.wide / 2;
  m.quad(
    p(-half, 0),
    p(half, 0),
    p(half, SHINE_REACH),
    p(-half, SHINE_REACH),
    [0, 1, 0],
    WHOLE_PICTURE,
    SHOP_LIGHTS[nr % SHOP_LIGHTS.length],
  );
}
