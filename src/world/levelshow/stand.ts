/** A covered stand in the colours of its country, with its rows rising backwards along -z. */
import { mulc, type Vec3 } from '../../core/base/math';
import { cilinder, doos, leegMesh, type MeshData, type MeshInstance } from '../../core/shapes/mesh';
import { screenColour, staaf } from '../base/shapes';
import { SKIN, torsoBox } from '../trackside/people';

export const WIDE = 30;
const ROWS = 6;
/** Each row's step, up and back, and the height of the first (m). */
const RISE = 0.65;
const BACK = 1.3;
const FIRST = 0.6;
/** Underside of the roof (m). */
const ROOF = 7.9;
/** It stands on a block that reaches so deep into lower ground (m). */
export const STAND_FOOT = 4;
/** How far it reaches before and behind its origin (m). */
export const FRONT = 2.2;
export const DEEP = 8;

const SEATS = 26;
/** Poles of the flags on the roof: along it, and how high its top is there (m). */
const POLES = [-10, 0, 10];
const POLE_FOOT = ROOF + 0.25;
export const POLE_HIGH = 3.2;

const HAIR = ['#1c120c', '#7a4a1f', '#3d2412', '#d8b46a'].map(screenColour);

/** Whoever sits or stands there, seen from the stand. */
export interface Seat extends MeshInstance {
  rot: number;
}

/** The places that are taken; one draw from the generator for each, and three more for a guest. */
export function* takenSeats(r: () => number): Generator<Seat> {
  for (let row = 0; row < ROWS; row++) {
    for (let k = 0; k < SEATS; k++) {
      if (r() >= 0.88) continue;
      yield {
        x: -14.3 + (k * 28.6) / (SEATS - 1) + 0.3 * (r() - 0.5),
        y: FIRST + RISE * row,
        z: -BACK * row + 0.2 * (r() - 0.5),
        rot: 0.3 * (r() - 0.5),
      };
    }
  }
}

/** Where the cloth of the flag on a pole hangs, seen from the stand. */
export const poleTops = POLES.map((x): MeshInstance => ({ x, y: POLE_FOOT, z: -1 }));

/** The stand with a roof in one colour; the second colour runs along its front and its rows. */
export function countryStand(roof: string, trim: string, dark: boolean): MeshData {
  const m = leegMesh();
  const body = screenColour(dark ? '#33363f' : '#d6d9de');
  const side = mulc(body, 0.8);
  const cloth = screenColour(roof);
  const line = screenColour(trim);
  const half = WIDE / 2;
  for (let row = 0; row < ROWS; row++) {
    const top = FIRST + RISE * row;
    const z = -BACK * row;
    doos(m, -half, row === 0 ? -STAND_FOOT : 0, z - BACK / 2, half, top, z + BACK / 2, body, side);
    // The edge of each step.
    doos(m, -half, top - 0.12, z + BACK / 2, half, top, z + BACK / 2 + 0.03, line);
  }
  const wall = -7.3;
  doos(m, -half, -STAND_FOOT, wall, half, 0.4, -0.7, side);
  // Its back and its flanks, which a driver sees first, are painted in broad bands.
  const bands: [number, number, Vec3][] = [
    [0, 2.4, body],
    [2.4, 4.8, line],
    [4.8, ROOF, cloth],
  ];
  for (const [low, high, colour] of bands)
    doos(m, -half, low, wall - 0.15, half, high, wall + 0.15, colour);
  for (const x of [-half, half]) {
    doos(m, x - 0.1, 0, wall, x + 0.1, 2.4, -1.2, cloth);
    doos(m, x - 0.1, 2.4, wall, x + 0.1, 4.8, -1.2, line);
  }
  for (const x of [-15, -7.5, 0, 7.5, 15]) {
    cilinder(m, x, 0, -7.1, 0.2, ROOF, 6, side);
    staaf(m, [x, ROOF - 0.15, -7.1], [x, ROOF + 0.12, 1.6], 0.1, 0.08, 5, side);
  }
  // The roof rises toward its front.
  const from = m.p.length;
  doos(m, -half - 1, ROOF - 0.2, -7.95, half + 1, ROOF + 0.2, 2.25, cloth, mulc(cloth, 0.85));
  for (let k = from; k < m.p.length; k += 3) m.p[k + 1] += 0.06 * (m.p[k + 2] + 2.85);
  for (const { x, y, z } of poleTops) cilinder(m, x, y - 0.3, z, 0.05, POLE_HIGH + 0.3, 6, side);
  return m;
}

/** Everybody on a stand as part of its shape, where no single people are drawn. */
export function seated(m: MeshData, seats: Iterable<Seat>, clothes: () => Vec3): void {
  let nr = 0;
  for (const { x, y, z } of seats) {
    const [skin, hair] = [SKIN[nr++ % SKIN.length], HAIR[nr % HAIR.length]];
    torsoBox(m, x, z, y, y + 1.42, [0.17, 0.1], [0.24, 0.14], clothes());
    torsoBox(m, x, z, y + 1.46, y + 1.74, [0.1, 0.1], [0.12, 0.12], skin, hair);
  }
}
