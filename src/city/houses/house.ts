/** What a house of a city is: what decides its looks, and the boxes that it is put together from. */
import type { Vec3 } from '../../core/base/math';
import type { CityStyle } from '../base/cities';
import type { Stad2Mesh } from '../base/mesh';
import { pick, type Rect, type Site } from '../base/site';
import type { FacadeKind } from './facades';

/** Height of a shop, of a floor above it, and width of a window with its wall (m). */
export const SHOP = 4.5;
export const FLOOR = 3.5;
export const BAY = 3.2;

/** A side of a house that looks at a street: its middle, the way it faces, its width (m). */
export interface Front {
  x: number;
  z: number;
  nx: number;
  nz: number;
  wide: number;
}

/** A made building, in the place of painted walls. */
export interface MadeModel {
  key: string;
  /** how much larger than made */
  scale: number;
  rot: number;
  tint: Vec3;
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
  model?: MadeModel;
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
    [0.5, 0.47, 0.47],
    [1.3, 1.1, 0.95],
    [1.5, 1.45, 1.3],
    [1.1, 1.2, 1.25],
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

/** Pastel walls in the evening sun. */
const TINTS_LA: readonly Vec3[] = [
  [1.1, 0.78, 0.74],
  [0.78, 1, 0.92],
  [1.12, 0.96, 0.7],
  [0.76, 0.92, 1.1],
  [1.05, 1, 0.95],
];
const STUCCO: Partial<Record<CityStyle, readonly Vec3[]>> = { rio: TINTS_RIO, la: TINTS_LA };

export const tintFor = ({ r, stijl }: Site, kind: FacadeKind): Vec3 =>
  pick(r, (kind === 'stucco' && STUCCO[stijl]) || TINTS[kind]);

/** A height that ends between two rows of windows. */
export const wholeFloors = (high: number, shop: boolean): number => {
  const base = shop ? SHOP : 0;
  return base + Math.max(1, Math.round((high - base) / FLOOR)) * FLOOR;
};

export const DAYLIGHT: Vec3 = [1, 1, 1];
export const UNIT: Vec3 = [0.62, 0.62, 0.6];
export const SLAB: Vec3 = [0.46, 0.44, 0.42];

export const grown = ([x0, z0, x1, z1]: Rect, by: number): Rect => [
  x0 - by,
  z0 - by,
  x1 + by,
  z1 + by,
];

/** A box between two heights, `by` metres larger than the house all around. */
export function slab(
  m: Stad2Mesh,
  at: Rect,
  by: number,
  y0: number,
  y1: number,
  colour: Vec3,
): void {
  const [x0, z0, x1, z1] = grown(at, by);
  m.doos(x0, z0, x1, z1, y0, y1, colour);
}

/**
 * A point before a front: `a` along it from its middle, to the right as seen from the street, and
 * `out` from the wall (m).
 */
export const beforeFront = (
  { x, z, nx, nz }: Omit<Front, 'wide'>,
  a: number,
  out: number,
  y: number,
): Vec3 => [x + nz * a + nx * out, y, z - nx * a + nz * out];

/** A box along a front: `a0` to `a1` along it from its middle, `d0` to `d1` out from the wall. */
export function plate(
  m: Stad2Mesh,
  front: Omit<Front, 'wide'>,
  a0: number,
  a1: number,
  d0: number,
  d1: number,
  y0: number,
  y1: number,
  colour: Vec3,
): void {
  const [px, , pz] = beforeFront(front, a0, d0, y0);
  const [qx, , qz] = beforeFront(front, a1, d1, y1);
  m.doos(Math.min(px, qx), Math.min(pz, qz), Math.max(px, qx), Math.max(pz, qz), y0, y1, colour);
}

/** Left, right, bottom and top of what a face shows of a picture. */
export type PicturePart = readonly [number, number, number, number];

/** An upright face along a front, seen from the street. */
export function uprightFace(
  m: Stad2Mesh,
  front: Omit<Front, 'wide'>,
  a0: number,
  a1: number,
  out: number,
  y0: number,
  y1: number,
  colour: Vec3,
  [u0, u1, v0, v1]: PicturePart = [0, 1, 0, 1],
): void {
  m.quad(
    beforeFront(front, a0, out, y0),
    beforeFront(front, a1, out, y0),
    beforeFront(front, a1, out, y1),
    beforeFront(front, a0, out, y1),
    [front.nx, 0, front.nz],
    [
      [u0, v0],
      [u1, v0],
      [u1, v1],
      [u0, v1],
    ],
    colour,
  );
}
