/** Finds places beside a stunt track: clear of every road above and below, and in sight of who drives there. */
import type { Vec3 } from '../../core/base/math';
import type { MeshInstance } from '../../core/shapes/mesh';
import { punt, roadPoint } from '../point';
import type { StuntTrackPoint } from '../types';
import type { StuntWorld } from '../world/land/survey';

export type Flat = readonly [x: number, z: number];

/** Room that a thing leaves beside roads, and how far below and above it a road still counts (m). */
export interface Margins {
  aside: number;
  below: number;
  above: number;
}

/** Whether a thing of this radius, from one height to another, keeps its margins to every road. */
export type Clear = (x: number, z: number, radius: number, low: number, high: number) => boolean;

/** Half the width of the widest road (m). */
const WIDEST = 16;

export const clearOf =
  ({ near }: StuntWorld, { aside, below, above }: Margins): Clear =>
  (x, z, radius, low, high) => {
    let clear = true;
    near(x, z, radius + aside + WIDEST, ({ p, b }) => {
      if (!clear || p[1] <= low - below || p[1] >= high + above) return;
      const room = radius + b / 2 + aside;
      const [dx, dz] = [p[0] - x, p[2] - z];
      if (dx * dx + dz * dz < room * room) clear = false;
    });
    return clear;
  };

/** The level direction across a road, toward r. */
export function across({ r }: StuntTrackPoint): Flat {
  const level = Math.hypot(r[0], r[2]) || 1;
  return [r[0] / level, r[2] / level];
}

/** So far beside the road's middle, toward r where positive, and so far along it (m). */
export function besideDeck(q: StuntTrackPoint, out: number, ahead = 0): Flat {
  const [rx, rz] = across(q);
  return [q.p[0] + out * rx + ahead * q.t[0], q.p[2] + out * rz + ahead * q.t[2]];
}

/** Turns a thing at a place so that it looks at another. */
export const facing = ([x, z]: Flat, [tx, tz]: Flat): number => Math.atan2(tx - x, tz - z);

export const toPoint = (spot: Flat, { p }: StuntTrackPoint): number => facing(spot, [p[0], p[2]]);

/** A driver looks from so far before a place (m), so high over the road, and no farther aside than this. */
const LOOKS = [55, 100, 160];
const EYE = 4.4;
const ASIDE = 0.7;
/** Steps of a look (m), and what a road hides: from its deck's underside to the top of its rail. */
const STEP = 4;
const DECK = 2.6;
const RAIL = 1.25;

const from = roadPoint();

/** Whether a truck that comes has a thing in view whose middle is here. */
export function inSight(w: StuntWorld, s: number, [x, y, z]: Readonly<Vec3>): boolean {
  return LOOKS.some((before) => {
    const { p, u, t } = punt(w.track, Math.max(0, s - before), from);
    const eye: Vec3 = [p[0] + EYE * u[0], p[1] + EYE * u[1], p[2] + EYE * u[2]];
    const way: Vec3 = [x - eye[0], y - eye[1], z - eye[2]];
    const far = Math.hypot(...way);
    if (u[1] < 0.8 || (way[0] * t[0] + way[1] * t[1] + way[2] * t[2]) / far < ASIDE) return false;
    const steps = Math.ceil(far / STEP);
    for (let k = 1; k < steps; k++) {
      const [px, py, pz] = way.map((v, axis) => eye[axis] + (v * k) / steps);
      if (w.floor(px, pz) > py) return false;
      let hidden = false;
      w.near(px, pz, 0, (q) => {
        if (hidden || q.gat || py < q.p[1] - DECK || py > q.p[1] + RAIL) return;
        const [dx, dz] = [q.p[0] - px, q.p[2] - pz];
        if (dx * dx + dz * dz < (q.b * q.b) / 4) hidden = true;
      });
      if (hidden) return false;
    }
    return true;
  });
}

/** Whether a board of this half width (m) would stand before a screen that one looks at. */
export const hidesScreen = ({ views }: StuntWorld, [x, z]: Flat, wide: number): boolean =>
  views.some(({ from: [fx, fz], to: [tx, tz], half }) => {
    const [dx, dz] = [tx - fx, tz - fz];
    const far = Math.hypot(dx, dz);
    const share = ((x - fx) * dx + (z - fz) * dz) / far ** 2;
    const aside = Math.abs((x - fx) * dz - (z - fz) * dx) / far;
    return share > 0 && share < 1 && aside < wide + share * half;
  });

/** The lowest and highest ground under a turned rectangle of these half sizes (m). */
export function groundUnder(
  { floor }: StuntWorld,
  { x, z, rot = 0 }: Pick<MeshInstance, 'x' | 'z' | 'rot'>,
  wide: number,
  deep: number,
): [number, number] {
  const [c, s] = [Math.cos(rot), Math.sin(rot)];
  let [low, high] = [Infinity, -Infinity];
  for (const a of [-1, -0.5, 0, 0.5, 1])
    for (const b of [-1, 0, 1]) {
      const y = floor(x + c * a * wide + s * b * deep, z - s * a * wide + c * b * deep);
      low = Math.min(low, y);
      high = Math.max(high, y);
    }
  return [low, high];
}
