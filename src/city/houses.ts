/** A house of a city: what decides its looks, and its walls, roof and trimmings. */
import { mulc, type Vec3 } from '../core/math';
import type { CityStyle } from './cities';
import type { FacadeKind } from './facades';
import type { CityLayer, Stad2Mesh } from './mesh';
import { waterTower } from './setpieces';
import { pick, type Rect, type Site } from './site';

/** Height of a shop, of a floor above it, and width of a window with its wall (m). */
export const SHOP = 4.5;
export const FLOOR = 3.5;
const BAY = 3.2;
/** The canal houses' bays are narrower (m). */
const BAY_CANAL = 2.6;

/** A side of a house that looks at a street: its middle, the way it faces, its width (m). */
export interface Front {
  x: number;
  z: number;
  nx: number;
  nz: number;
  wide: number;
}

export interface House {
  at: Rect;
  /** height of its floor, and its own (m) */
  y: number;
  high: number;
  kind: FacadeKind;
  tint: Vec3;
  shop: boolean;
  /** a tower that steps back, or a gable whose ridge runs along x or z */
  shape: 'block' | 'tower' | 'x' | 'z';
  fronts: readonly Front[];
  /** distance to the middle of the track (m) */
  road: number;
  /** decides its trimmings */
  nr: number;
}

const TINTS: Readonly<Record<FacadeKind, readonly Vec3[]>> = {
  baksteen: [
    [1, 1, 1],
    [0.86, 0.78, 0.74],
    [1.08, 0.96, 0.9],
    [0.72, 0.62, 0.58],
    [1.12, 1.02, 0.86],
  ],
  gracht: [
    [1, 1, 1],
    [0.62, 0.52, 0.48],
    [0.45, 0.42, 0.42],
    [1.1, 0.92, 0.82],
    [0.85, 0.7, 0.62],
    [0.92, 0.94, 0.98],
  ],
  steen: [
    [1, 1, 1],
    [1.05, 1, 0.9],
    [0.9, 0.9, 0.92],
    [0.98, 0.92, 0.84],
  ],
  glas: [
    [1, 1, 1],
    [0.86, 1, 1.05],
    [0.95, 0.95, 1.1],
    [0.82, 0.9, 0.86],
  ],
  tokio: [
    [1, 1, 1],
    [0.92, 0.94, 0.96],
    [1.05, 1.02, 0.95],
    [0.85, 0.85, 0.86],
  ],
  stucco: [
    [1, 1, 1],
    [1.04, 0.9, 0.86],
    [1.06, 1, 0.86],
    [0.95, 0.98, 1.03],
    [1.1, 0.94, 0.8],
  ],
  zandsteen: [
    [1, 1, 1],
    [1.05, 1, 0.92],
    [0.94, 0.9, 0.84],
  ],
};
const TINTS_RIO: readonly Vec3[] = [
  [1.15, 1.05, 0.55],
  [0.62, 0.86, 1.15],
  [1.15, 0.72, 0.8],
  [0.72, 1.05, 0.72],
  [1.2, 0.85, 0.55],
  [1, 1, 1],
  [0.95, 0.75, 1.1],
];

export const tintFor = ({ r, stijl }: Site, kind: FacadeKind): Vec3 =>
  pick(r, kind === 'stucco' && stijl === 'rio' ? TINTS_RIO : TINTS[kind]);

/** A height that ends between two rows of windows. */
export const wholeFloors = (high: number, shop: boolean): number => {
  const base = shop ? SHOP : 0;
  return base + Math.max(1, Math.round((high - base) / FLOOR)) * FLOOR;
};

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

const DAYLIGHT: Vec3 = [1, 1, 1];

const SLAB_GLASS: Vec3 = [0.32, 0.36, 0.4];
const SLAB: Vec3 = [0.46, 0.44, 0.42];
const ROOF_TILES: Vec3 = [0.5, 0.24, 0.15];
const UNIT: Vec3 = [0.62, 0.62, 0.6];
const IRON: Vec3 = [0.1, 0.1, 0.11];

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

const grown = ([x0, z0, x1, z1]: Rect, by: number): Rect => [x0 - by, z0 - by, x1 + by, z1 + by];

/** A box between two heights, `by` metres larger than the house all around. */
function slab(m: Stad2Mesh, at: Rect, by: number, y0: number, y1: number, colour: Vec3): void {
  const [x0, z0, x1, z1] = grown(at, by);
  m.doos(x0, z0, x1, z1, y0, y1, colour);
}

/** A box along a front: `a0` to `a1` along it from its middle, `d0` to `d1` out from the wall. */
export function plate(
  m: Stad2Mesh,
  { x, z, nx, nz }: Front,
  a0: number,
  a1: number,
  d0: number,
  d1: number,
  y0: number,
  y1: number,
  colour: Vec3,
): void {
  // Along the front: to the right as seen from the street.
  const px = [x + nz * a0 + nx * d0, x + nz * a1 + nx * d1];
  const pz = [z - nx * a0 + nz * d0, z - nx * a1 + nz * d1];
  m.doos(Math.min(...px), Math.min(...pz), Math.max(...px), Math.max(...pz), y0, y1, colour);
}

/** A sloping face from a wall, seen from both sides: an awning, a flight of stairs. */
function slope(
  m: Stad2Mesh,
  { x, z, nx, nz }: Front,
  [a0, d0, y0]: readonly [number, number, number],
  [a1, d1, y1]: readonly [number, number, number],
  colour: Vec3,
): void {
  const p = (a: number, d: number, y: number): Vec3 => [
    x + nz * a + nx * d,
    y,
    z - nx * a + nz * d,
  ];
  const up: Vec3 = [nx * 0.4, 0.9, nz * 0.4];
  const uv = [
    [0, 0],
    [1, 0],
    [1, 1],
    [0, 1],
  ] as const;
  const corners = [p(a0, d0, y0), p(a1, d0, y0), p(a1, d1, y1), p(a0, d1, y1)] as const;
  m.quad(...corners, up, uv, colour);
  m.quad(...corners, mulc(up, -1), uv, mulc(colour, 0.6));
}

const AWNINGS: readonly Vec3[] = [
  [0.36, 0.05, 0.05],
  [0.04, 0.2, 0.09],
  [0.05, 0.1, 0.32],
  [0.42, 0.2, 0.04],
  [0.3, 0.3, 0.31],
];

/** Awnings over the shops: stripes that slope down over the pavement. */
function awnings(m: Stad2Mesh, front: Front, y: number, nr: number): void {
  const shops = Math.max(1, Math.round(front.wide / BAY));
  const wide = front.wide / shops;
  for (let s = 0; s < shops; s++) {
    if ((nr * 7 + s * 3) % 5 < 2) continue;
    const colour = AWNINGS[(nr + (s >> 1)) % AWNINGS.length];
    const a = s * wide - front.wide / 2 + 0.12;
    const stripes = 6;
    const w = (wide - 0.24) / stripes;
    for (let k = 0; k < stripes; k++) {
      const c: Vec3 = k % 2 ? colour : [0.86, 0.83, 0.76];
      slope(m, front, [a + k * w, 0.05, y + 3.75], [a + (k + 1) * w, 1.25, y + 3.0], c);
    }
  }
}

/** Iron balconies with stairs from one to the next, down a brick front. */
function fireEscape(m: Stad2Mesh, front: Front, y: number, top: number): void {
  const half = Math.min(2.9, front.wide / 2 - 0.6);
  const deep = 1.15;
  for (let level = y + SHOP + 0.55, k = 0; level + 2 < top; level += FLOOR, k++) {
    plate(m, front, -half, half, 0, deep, level - 0.07, level, IRON);
    for (const h of [0.5, 1])
      plate(m, front, -half, half, deep - 0.05, deep, level + h - 0.05, level + h, IRON);
    for (const a of [-half, -half / 3, half / 3, half - 0.06])
      plate(m, front, a, a + 0.06, deep - 0.06, deep, level, level + 1, IRON);
    if (level + FLOOR + 2 >= top) break;
    // One flight of stairs, to the other end of the next balcony.
    const side = k % 2 ? 1 : -1;
    flight(m, front, -0.8 * side * half, 0.8 * side * half, level);
  }
}

/** A flight of stairs along a wall, seen from above and from below. */
function flight(m: Stad2Mesh, { x, z, nx, nz }: Front, from: number, to: number, y: number): void {
  const p = (a: number, d: number, h: number): Vec3 => [
    x + nz * a + nx * d,
    h,
    z - nx * a + nz * d,
  ];
  const corners = [
    p(from, 0.3, y),
    p(to, 0.3, y + FLOOR),
    p(to, 0.85, y + FLOOR),
    p(from, 0.85, y),
  ];
  const uv = [
    [0, 0],
    [1, 0],
    [1, 1],
    [0, 1],
  ] as const;
  for (const up of [1, -1])
    m.quad(corners[0], corners[1], corners[2], corners[3], [0, up, 0], uv, IRON);
}

/** What only houses beside the track show. */
function trimmings(m: Stad2Mesh, stijl: CityStyle, h: House): void {
  const { at, y, high, kind, shop, nr, fronts } = h;
  const top = y + high;
  const pale: Vec3 =
    kind === 'baksteen' || kind === 'gracht' ? [0.62, 0.58, 0.5] : [0.7, 0.68, 0.63];
  if (shop && kind !== 'glas') slab(m, at, 0.18, y + SHOP - 0.12, y + SHOP + 0.18, pale);
  if (kind !== 'glas' && h.shape === 'block') {
    const colour = kind === 'baksteen' ? pick(() => ((nr * 37) % 100) / 100, CORNICES) : pale;
    slab(m, at, 0.55, top - 0.25, top + 0.35, colour);
    slab(m, at, 0.3, top - 0.75, top - 0.25, mulc(colour, 0.82));
  }
  for (const front of fronts) {
    if (shop && stijl !== 'tokio' && stijl !== 'dubai') awnings(m, front, y, nr);
    if (stijl === 'ny' && kind === 'baksteen' && nr % 3 > 0 && high > 12 && front.wide > 6)
      fireEscape(m, front, y, Math.min(top, y + SHOP + 7 * FLOOR));
  }
}

const CORNICES: readonly Vec3[] = [
  [0.12, 0.2, 0.16],
  [0.3, 0.27, 0.22],
  [0.5, 0.46, 0.38],
  [0.2, 0.1, 0.08],
];

/** Roof units, from a house's own number. */
function roofUnits(m: Stad2Mesh, [x0, z0, x1, z1]: Rect, top: number, count: number, nr: number) {
  for (let k = 0; k < count; k++) {
    const f = (q: number) => ((nr * (13 + 7 * q) + k * (29 + 11 * q)) % 97) / 97;
    const a = 1.2 + 2.2 * f(0);
    const x = x0 + 1 + f(1) * Math.max(0, x1 - x0 - a - 2);
    const z = z0 + 1 + f(2) * Math.max(0, z1 - z0 - a - 2);
    if (x1 - x0 > 5 && z1 - z0 > 5)
      m.doos(x, z, x + a, z + 0.8 * a, top, top + 1 + 1.6 * f(3), UNIT);
  }
}

/** How far the faces of a gable lie behind its plane (m), and which way they look. */
const THICK = [
  [-0.1, 1],
  [0.3, -1],
] as const;
const THIN = [[0, 1]] as const;

/** A stepped gable in the plane `at` across `a0` to `a1`, looking along `out`. */
export function stad2Trapgevel(
  m: Stad2Mesh,
  a0: number,
  a1: number,
  at: number,
  y: number,
  high: number,
  out: 1 | -1,
  along: 'x' | 'z',
  colour: Vec3,
  /** with its thickness and copings */
  close = true,
): void {
  const middle = (a0 + a1) / 2;
  const half = (a1 - a0) / 2;
  const p = (a: number, h: number, back: number): Vec3 =>
    along === 'x' ? [a, h, at - out * back] : [at - out * back, h, a];
  const n: Vec3 = along === 'x' ? [0, 0, out] : [out, 0, 0];
  const uv = [
    [0, 0],
    [1, 0],
    [1, 1],
    [0, 1],
  ] as const;
  // A wall of some thickness, with a pale coping on every step.
  const wall = (w: number, y0: number, y1: number, c: Vec3): void => {
    for (const [back, dir] of close ? THICK : THIN)
      m.quad(
        p(middle - w, y0, back),
        p(middle + w, y0, back),
        p(middle + w, y1, back),
        p(middle - w, y1, back),
        mulc(n, dir),
        uv,
        c,
      );
  };
  const block = (w0: number, w1: number, y0: number, y1: number, c: Vec3): void => {
    const [b0, b1] = [at + out * 0.16, at - out * 0.34].sort((s, t) => s - t);
    if (along === 'x') m.doos(middle + w0, b0, middle + w1, b1, y0, y1, c);
    else m.doos(b0, middle + w0, b1, middle + w1, y0, y1, c);
  };
  const white: Vec3 = [0.9, 0.88, 0.82];
  for (let t = 0; t < 3; t++) {
    const w = half * (1 - (0.8 * t) / 3);
    const next = half * (1 - (0.8 * (t + 1)) / 3);
    const top = y + (high * (t + 1)) / 3 + 0.4;
    wall(w, y + (high * t) / 3, top, colour);
    if (!close) continue;
    block(-w - 0.06, -next + 0.1, top - 0.02, top + 0.16, white);
    block(next - 0.1, w + 0.06, top - 0.02, top + 0.16, white);
  }
  if (close) wall(0.35, y + high, y + high + 1.3, white);
}

const GABLES: readonly Vec3[] = [
  [0.5, 0.28, 0.22],
  [0.42, 0.24, 0.19],
  [0.36, 0.22, 0.18],
  [0.82, 0.8, 0.76],
  [0.56, 0.36, 0.28],
];
/** Gables nearer than this to the track show their copings, farther ones no steps (m). */
const GABLE_CLOSE = 75;
const GABLE_FAR = 260;
const TILES: Vec3 = [0.24, 0.2, 0.2];

/** The saddle roof of a canal house with a gable at both ends of its ridge. */
function canalRoof(m: Stad2Mesh, { at, y, high, shape, nr, road, fronts }: House): void {
  const top = y + high;
  const gable = 4 + ((nr * 13) % 25) / 10;
  const colour = GABLES[nr % GABLES.length];
  const [x0, z0, x1, z1] = at;
  if (road < GABLE_CLOSE) slab(m, at, 0.12, top - 0.35, top + 0.05, [0.9, 0.88, 0.84]);
  const uv = [
    [0, 0],
    [1, 0],
    [1, 1],
    [0, 1],
  ] as const;
  const ridge = top + gable;
  const alongZ = shape === 'z';
  const half = (alongZ ? x1 - x0 : z1 - z0) / 2;
  for (const side of [-1, 1] as const) {
    const eave = alongZ ? (side < 0 ? x0 : x1) : side < 0 ? z0 : z1;
    const mid = alongZ ? (x0 + x1) / 2 : (z0 + z1) / 2;
    const [b0, b1] = alongZ ? [z0, z1] : [x0, x1];
    const p = (a: number, h: number, b: number): Vec3 => (alongZ ? [a, h, b] : [b, h, a]);
    const l = Math.hypot(half, gable);
    const n = p((side * gable) / l, half / l, 0);
    m.quad(p(eave, top, b0), p(eave, top, b1), p(mid, ridge, b1), p(mid, ridge, b0), n, uv, TILES);
  }
  // The gable toward the street; the other one is only a wall, and far ones are no more than that.
  const [x, z] = [(x0 + x1) / 2, (z0 + z1) / 2];
  for (const out of [-1, 1] as const) {
    const front = fronts.some((f) => (alongZ ? f.nz : f.nx) === out);
    const close = front && road < GABLE_CLOSE;
    const plane = alongZ ? (out < 0 ? z0 : z1) : out < 0 ? x0 : x1;
    if (front && road < GABLE_FAR) {
      if (alongZ) stad2Trapgevel(m, x0, x1, plane, top, gable, out, 'x', colour, close);
      else stad2Trapgevel(m, z0, z1, plane, top, gable, out, 'z', colour, close);
      continue;
    }
    const p = (a: number, h: number): Vec3 => (alongZ ? [a, h, plane] : [plane, h, a]);
    const [a0, a1, mid] = alongZ ? [x0, x1, x] : [z0, z1, z];
    const n: Vec3 = alongZ ? [0, 0, out] : [out, 0, 0];
    m.tri(p(a0, top), p(a1, top), p(mid, ridge), n, [uv[0], uv[1], uv[2]], colour);
  }
}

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
      if (h.road < 160) roofUnits(roof, at, top + 1, stijl === 'tokio' ? 4 : 2, nr);
      if (stijl === 'ny' && kind === 'baksteen' && nr % 20 < 9 && x1 - x0 > 6 && z1 - z0 > 6)
        waterTower(roof, x0 + (x1 - x0) * (0.3 + (nr % 7) / 15), top + 1, mz);
    } else canalRoof(roof, h);
  }
  if (h.road >= CLOSE) return;
  trimmings(roof, stijl, h);
  if (shop && lit) for (const front of h.fronts) shopShine(shine.at(mx, mz), front, y, nr);
}

/** How far the light of a shop reaches over the pavement, and how high it lies over it (m). */
const SHINE_REACH = 8.5;
const SHINE_UP = 0.05;

function shopShine(m: Stad2Mesh, { x, z, nx, nz, wide }: Front, y: number, nr: number): void {
  const p = (a: number, d: number): Vec3 => [
    x + nz * a + nx * d,
    y + SHINE_UP,
    z - nx * a + nz * d,
  ];
  const half = wide / 2;
  m.quad(
    p(-half, 0),
    p(half, 0),
    p(half, SHINE_REACH),
    p(-half, SHINE_REACH),
    [0, 1, 0],
    [
      [0, 0],
      [1, 0],
      [1, 1],
      [0, 1],
    ],
    SHOP_LIGHTS[nr % SHOP_LIGHTS.length],
  );
}
