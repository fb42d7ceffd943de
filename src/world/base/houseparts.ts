/** Walls, windows and roofs, of which the buildings are put together. */

import { mulc, type Vec3 } from '../../core/base/math';
import { doos, type MeshData, push4 } from '../../core/shapes/mesh';
import { quadAwayFrom, triangleAwayFrom } from './shapes';

/** Foundations reach this deep (m), so that a building on a slope nowhere stands free. */
export const FOUNDATION = -3.5;

/** One side of a box-shaped building. */
export type BuildingSide = '+x' | '-x' | '+z' | '-z';

/**
 * A rectangle lying on a wall. `face` is where the wall stands on its own axis, `from` and `end` run
 * along it; the rectangle stands `out` metres proud.
 */
export function rectOnWall(
  m: MeshData,
  side: BuildingSide,
  face: number,
  from: number,
  end: number,
  y0: number,
  y1: number,
  colour: Vec3,
  out = 0.03,
): void {
  const draw = side[0] === '+' ? 1 : -1;
  const w = face + draw * out;
  const p = (along: number, y: number): Vec3 => (side[1] === 'x' ? [w, y, along] : [along, y, w]);
  const inner: Vec3 = side[1] === 'x' ? [w - draw, y0, from] : [from, y0, w - draw];
  quadAwayFrom(m, p(from, y0), p(end, y0), p(end, y1), p(from, y1), colour, inner);
}

/** A window: frame, pane with a lighter upper part, and a sill. */
export function raam(
  m: MeshData,
  side: BuildingSide,
  face: number,
  middle: number,
  width: number,
  y0: number,
  y1: number,
  glass: Vec3,
  frame: Vec3 = [0.94, 0.93, 0.9],
): void {
  const h = width / 2;
  const r = Math.min(0.1, width * 0.09);
  rectOnWall(m, side, face, middle - h - r, middle + h + r, y0 - r, y1 + r, frame, 0.03);
  const half = (y0 + y1) / 2;
  rectOnWall(m, side, face, middle - h, middle - r / 3, y0, half, glass, 0.05);
  rectOnWall(m, side, face, middle + r / 3, middle + h, y0, half, glass, 0.05);
  const light: Vec3 = [glass[0] * 1.25, glass[1] * 1.25, glass[2] * 1.25];
  rectOnWall(m, side, face, middle - h, middle + h, half + r / 2, y1, light, 0.05);
  rectOnWall(
    m,
    side,
    face,
    middle - h - r,
    middle + h + r,
    y0 - r - 0.08,
    y0 - r,
    mulc(frame, 0.6),
    0.1,
  );
}

export interface Roof {
  /** half the width across the ridge, including the overhang (m) */
  half: number;
  /** ends along the ridge, including the overhang (m) */
  van: number;
  tot: number;
  /** height of the eaves and of the ridge (m) */
  eaves: number;
  ridge: number;
  /** along which axis the ridge runs */
  as: 'x' | 'z';
  dik?: number;
  /** where the ridge stands on the other axis */
  midden?: number;
  /** colour of the underside and the edges */
  rand?: Vec3;
}

/** A pitched roof with thickness: two slopes, their edges and undersides. */
export function zadeldak(
  m: MeshData,
  d: Roof,
  colour: Vec3,
  colour2: Vec3 = mulc(colour, 0.86),
): void {
  const thickness = d.dik ?? 0.18;
  const c0 = d.midden ?? 0;
  const edge = d.rand ?? mulc(colour, 0.55);
  const p = (across: number, y: number, along: number): Vec3 =>
    d.as === 'z' ? [c0 + across, y, along] : [along, y, c0 + across];
  const inner = p(0, d.eaves - 1, (d.van + d.tot) / 2);
  const top = p(0, d.ridge + 5, (d.van + d.tot) / 2);
  for (const k of [1, -1]) {
    const a = p(k * d.half, d.eaves, d.van);
    const b = p(k * d.half, d.eaves, d.tot);
    const e = p(0, d.ridge, d.tot);
    const f = p(0, d.ridge, d.van);
    const low = (q: Vec3): Vec3 => [q[0], q[1] - thickness, q[2]];
    quadAwayFrom(m, a, b, e, f, k > 0 ? colour : colour2, inner);
    quadAwayFrom(m, low(a), low(b), low(e), low(f), edge, top);
    quadAwayFrom(m, a, b, low(b), low(a), edge, p(0, d.eaves, d.van));
    quadAwayFrom(m, a, f, low(f), low(a), edge, p(0, d.eaves, d.tot));
    quadAwayFrom(m, b, e, low(e), low(b), edge, p(0, d.eaves, d.van));
  }
}

/** The triangles between wall and ridge at both ends. */
export function gables(
  m: MeshData,
  half: number,
  from: number,
  end: number,
  wall: number,
  ridge: number,
  axis: 'x' | 'z',
  colour: Vec3,
  middle = 0,
): void {
  const p = (across: number, y: number, along: number): Vec3 =>
    axis === 'z' ? [middle + across, y, along] : [along, y, middle + across];
  for (const [ending, other] of [
    [from, end],
    [end, from],
  ]) {
    triangleAwayFrom(
      m,
      p(-half, wall, ending),
      p(half, wall, ending),
      p(0, ridge, ending),
      colour,
      p(0, wall, other),
    );
  }
}

/** Walls of a building without a top, from below the ground up, darker at the foot. */
export function muren(
  m: MeshData,
  x0: number,
  z0: number,
  x1: number,
  z1: number,
  height: number,
  colour: Vec3,
  side: Vec3 = mulc(colour, 0.9),
  plinth: Vec3 = [0.42, 0.4, 0.38],
  plinthHeight = 0.45,
): void {
  doos(
    m,
    x0 - 0.06,
    FOUNDATION,
    z0 - 0.06,
    x1 + 0.06,
    plinthHeight,
    z1 + 0.06,
    mulc(plinth, 1.1),
    plinth,
  );
  const angle: readonly (readonly [number, number, number, number, Vec3, Vec3])[] = [
    [x0, z0, x1, z0, colour, [0, 0, -1]],
    [x1, z1, x0, z1, colour, [0, 0, 1]],
    [x0, z1, x0, z0, side, [-1, 0, 0]],
    [x1, z0, x1, z1, side, [1, 0, 0]],
  ];
  for (const [ax, az, bx, bz, c, n] of angle) {
    push4(
      m,
      [bx, plinthHeight, bz],
      [ax, plinthHeight, az],
      [ax, height, az],
      [bx, height, bz],
      n,
      c,
    );
  }
}
