/** Walls, windows and roofs, of which the buildings are put together. */

import { mulc, type Vec3 } from '../../core/math';
import { doos, type MeshData, push4 } from '../../core/mesh';
import { paneel, punt } from './shapes';

/** Foundations reach this deep (m), so that a building on a slope nowhere stands free. */
export const FUNDERING = -3.5;

/** One side of a box-shaped building. */
export type Kant = '+x' | '-x' | '+z' | '-z';

/**
 * A rectangle lying on a wall. `vlak` is where the wall stands on its own axis, `van` and `tot` run
 * along it; the rectangle stands `uit` metres proud.
 */
export function opMuur(
  m: MeshData,
  kant: Kant,
  vlak: number,
  van: number,
  tot: number,
  y0: number,
  y1: number,
  kleur: Vec3,
  uit = 0.03,
): void {
  const teken = kant[0] === '+' ? 1 : -1;
  const w = vlak + teken * uit;
  const p = (langs: number, y: number): Vec3 => (kant[1] === 'x' ? [w, y, langs] : [langs, y, w]);
  const binnen: Vec3 = kant[1] === 'x' ? [w - teken, y0, van] : [van, y0, w - teken];
  paneel(m, p(van, y0), p(tot, y0), p(tot, y1), p(van, y1), kleur, binnen);
}

/** A window: frame, pane with a lighter upper part, and a sill. */
export function raam(
  m: MeshData,
  kant: Kant,
  vlak: number,
  midden: number,
  breed: number,
  y0: number,
  y1: number,
  glas: Vec3,
  kozijn: Vec3 = [0.94, 0.93, 0.9],
): void {
  const h = breed / 2;
  const r = Math.min(0.1, breed * 0.09);
  opMuur(m, kant, vlak, midden - h - r, midden + h + r, y0 - r, y1 + r, kozijn, 0.03);
  const half = (y0 + y1) / 2;
  opMuur(m, kant, vlak, midden - h, midden - r / 3, y0, half, glas, 0.05);
  opMuur(m, kant, vlak, midden + r / 3, midden + h, y0, half, glas, 0.05);
  const licht: Vec3 = [glas[0] * 1.25, glas[1] * 1.25, glas[2] * 1.25];
  opMuur(m, kant, vlak, midden - h, midden + h, half + r / 2, y1, licht, 0.05);
  opMuur(
    m,
    kant,
    vlak,
    midden - h - r,
    midden + h + r,
    y0 - r - 0.08,
    y0 - r,
    mulc(kozijn, 0.6),
    0.1,
  );
}

export interface Dak {
  /** half the width across the ridge, including the overhang (m) */
  half: number;
  /** ends along the ridge, including the overhang (m) */
  van: number;
  tot: number;
  /** height of the eaves and of the ridge (m) */
  goot: number;
  nok: number;
  /** along which axis the ridge runs */
  as: 'x' | 'z';
  dik?: number;
  /** where the ridge stands on the other axis */
  midden?: number;
  /** colour of the underside and the edges */
  rand?: Vec3;
}

/** A pitched roof with thickness: two slopes, their edges and undersides. */
export function zadeldak(m: MeshData, d: Dak, kleur: Vec3, kleur2: Vec3 = mulc(kleur, 0.86)): void {
  const dik = d.dik ?? 0.18;
  const c0 = d.midden ?? 0;
  const rand = d.rand ?? mulc(kleur, 0.55);
  const p = (dwars: number, y: number, langs: number): Vec3 =>
    d.as === 'z' ? [c0 + dwars, y, langs] : [langs, y, c0 + dwars];
  const binnen = p(0, d.goot - 1, (d.van + d.tot) / 2);
  const top = p(0, d.nok + 5, (d.van + d.tot) / 2);
  for (const k of [1, -1]) {
    const a = p(k * d.half, d.goot, d.van);
    const b = p(k * d.half, d.goot, d.tot);
    const e = p(0, d.nok, d.tot);
    const f = p(0, d.nok, d.van);
    const laag = (q: Vec3): Vec3 => [q[0], q[1] - dik, q[2]];
    paneel(m, a, b, e, f, k > 0 ? kleur : kleur2, binnen);
    paneel(m, laag(a), laag(b), laag(e), laag(f), rand, top);
    paneel(m, a, b, laag(b), laag(a), rand, p(0, d.goot, d.van));
    paneel(m, a, f, laag(f), laag(a), rand, p(0, d.goot, d.tot));
    paneel(m, b, e, laag(e), laag(b), rand, p(0, d.goot, d.van));
  }
}

/** The triangles between wall and ridge at both ends. */
export function topgevels(
  m: MeshData,
  half: number,
  van: number,
  tot: number,
  muur: number,
  nok: number,
  as: 'x' | 'z',
  kleur: Vec3,
  midden = 0,
): void {
  const p = (dwars: number, y: number, langs: number): Vec3 =>
    as === 'z' ? [midden + dwars, y, langs] : [langs, y, midden + dwars];
  for (const [eind, ander] of [
    [van, tot],
    [tot, van],
  ]) {
    punt(m, p(-half, muur, eind), p(half, muur, eind), p(0, nok, eind), kleur, p(0, muur, ander));
  }
}

/** Walls of a building without a top, from below the ground up, darker at the foot. */
export function muren(
  m: MeshData,
  x0: number,
  z0: number,
  x1: number,
  z1: number,
  hoog: number,
  kleur: Vec3,
  zij: Vec3 = mulc(kleur, 0.9),
  plint: Vec3 = [0.42, 0.4, 0.38],
  plintHoog = 0.45,
): void {
  doos(
    m,
    x0 - 0.06,
    FUNDERING,
    z0 - 0.06,
    x1 + 0.06,
    plintHoog,
    z1 + 0.06,
    mulc(plint, 1.1),
    plint,
  );
  const hoek: readonly (readonly [number, number, number, number, Vec3, Vec3])[] = [
    [x0, z0, x1, z0, kleur, [0, 0, -1]],
    [x1, z1, x0, z1, kleur, [0, 0, 1]],
    [x0, z1, x0, z0, zij, [-1, 0, 0]],
    [x1, z0, x1, z1, zij, [1, 0, 0]],
  ];
  for (const [ax, az, bx, bz, c, n] of hoek) {
    push4(m, [bx, plintHoog, bz], [ax, plintHoog, az], [ax, hoog, az], [bx, hoog, bz], n, c);
  }
}
