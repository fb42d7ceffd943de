/** What only houses near the track show: awnings, fire escapes, cornices, and what stands on roofs. */
import { mulc, type Vec3 } from '../../core/base/math';
import { kwaliteit } from '../../core/base/quality';
import type { CityStyle } from '../base/cities';
import { type Stad2Mesh, WHOLE_PICTURE } from '../base/mesh';
import { pick, type Rect } from '../base/site';
import {
  BAY,
  beforeFront,
  DAYLIGHT,
  FLOOR,
  type Front,
  type House,
  plate,
  SHOP,
  slab,
  UNIT,
  uprightFace,
} from './house';

const IRON: Vec3 = [0.1, 0.1, 0.11];

/** Where the picture of the shops has its awnings: of four, each between these, and how high. */
const AWNING_U = [4 / 512, 124 / 512] as const;
const AWNING_V = [1 - 52 / 180, 1 - 26 / 180] as const;
const BELOW: Vec3 = [0.5, 0.5, 0.5];

/** Awnings over some of the shops, that slope down over the pavement; striped as the shops' picture. */
function awnings(m: Stad2Mesh, front: Front, y: number, nr: number): void {
  const { nx, nz, wide } = front;
  const shops = Math.max(1, Math.round(wide / BAY));
  const p = (a: number, d: number, up: number): Vec3 => beforeFront(front, a, d, y + up);
  const up: Vec3 = [nx * 0.4, 0.9, nz * 0.4];
  for (let s = 0; s < shops; s++) {
    if ((nr * 7 + s * 3) % 5 < 2) continue;
    const a = (s * wide) / shops - wide / 2 + 0.12;
    const b = a + wide / shops - 0.24;
    const u = ((nr + s) % 4) / 4;
    const corners = [p(a, 1.25, 3), p(b, 1.25, 3), p(b, 0.05, 3.75), p(a, 0.05, 3.75)] as const;
    const uv = [
      [u + AWNING_U[0], AWNING_V[0]],
      [u + AWNING_U[1], AWNING_V[0]],
      [u + AWNING_U[1], AWNING_V[1]],
      [u + AWNING_U[0], AWNING_V[1]],
    ] as const;
    m.quad(...corners, up, uv, DAYLIGHT);
    m.quad(...corners, mulc(up, -1), uv, BELOW);
  }
}

/** Iron balconies with stairs from one to the next, down a brick front. */
function fireEscape(m: Stad2Mesh, front: Front, y: number, top: number): void {
  const half = Math.min(2.9, front.wide / 2 - 0.6);
  const deep = 1.15;
  const low = kwaliteit() === 'laag';
  for (let level = y + SHOP + 0.55, k = 0; level + 2 < top; level += FLOOR, k++) {
    plate(m, front, -half, half, 0, deep, level - 0.07, level, IRON);
    for (const h of low ? [1] : [0.5, 1])
      uprightFace(m, front, -half, half, deep, level + h - 0.05, level + h, IRON);
    for (const a of low ? [] : [-half, -half / 3, half / 3, half - 0.06])
      uprightFace(m, front, a, a + 0.06, deep, level, level + 1, IRON);
    if (level + FLOOR + 2 >= top) break;
    // One flight of stairs, to the other end of the next balcony.
    const side = k % 2 ? 1 : -1;
    flight(m, front, -0.8 * side * half, 0.8 * side * half, level);
  }
}

/** A flight of stairs along a wall, seen from above and from below. */
function flight(m: Stad2Mesh, front: Front, from: number, to: number, y: number): void {
  const corners = [
    beforeFront(front, from, 0.3, y),
    beforeFront(front, to, 0.3, y + FLOOR),
    beforeFront(front, to, 0.85, y + FLOOR),
    beforeFront(front, from, 0.85, y),
  ] as const;
  for (const up of [1, -1]) m.quad(...corners, [0, up, 0], WHOLE_PICTURE, IRON);
}

/** What only houses beside the track show. */
export function trimmings(m: Stad2Mesh, shops: Stad2Mesh, stijl: CityStyle, h: House): void {
  const { at, y, high, kind, shop, nr, fronts } = h;
  const top = y + high;
  const low = kwaliteit() === 'laag';
  const pale: Vec3 =
    kind === 'baksteen' || kind === 'gracht' ? [0.62, 0.58, 0.5] : [0.7, 0.68, 0.63];
  if (shop && kind !== 'glas') slab(m, at, 0.18, y + SHOP - 0.12, y + SHOP + 0.18, pale);
  if (kind !== 'glas' && h.shape === 'block') {
    const colour = kind === 'baksteen' ? pick(() => ((nr * 37) % 100) / 100, CORNICES) : pale;
    slab(m, at, 0.55, top - 0.25, top + 0.35, colour);
    if (!low) slab(m, at, 0.3, top - 0.75, top - 0.25, mulc(colour, 0.82));
  }
  for (const front of fronts) {
    if (shop && stijl !== 'tokio' && stijl !== 'dubai') awnings(shops, front, y, nr);
    if (stijl === 'ny' && kind === 'baksteen' && nr % 3 > 0 && high > 12 && front.wide > 6)
      fireEscape(m, front, y, Math.min(top, y + SHOP + (low ? 4 : 7) * FLOOR));
  }
}

const CORNICES: readonly Vec3[] = [
  [0.12, 0.2, 0.16],
  [0.3, 0.27, 0.22],
  [0.5, 0.46, 0.38],
  [0.2, 0.1, 0.08],
];

/** Roof units, from a house's own number. */
export function roofUnits(
  m: Stad2Mesh,
  [x0, z0, x1, z1]: Rect,
  top: number,
  count: number,
  nr: number,
) {
  for (let k = 0; k < count; k++) {
    const f = (q: number) => ((nr * (13 + 7 * q) + k * (29 + 11 * q)) % 97) / 97;
    const a = 1.2 + 2.2 * f(0);
    const x = x0 + 1 + f(1) * Math.max(0, x1 - x0 - a - 2);
    const z = z0 + 1 + f(2) * Math.max(0, z1 - z0 - a - 2);
    if (x1 - x0 > 5 && z1 - z0 > 5)
      m.doos(x, z, x + a, z + 0.8 * a, top, top + 1 + 1.6 * f(3), UNIT);
  }
}
