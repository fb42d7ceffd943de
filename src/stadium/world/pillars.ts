/** What carries the road of the stadium: a viaduct's pillars, or plain square ones. */
import type { Vec3 } from '../../core/base/math';
import { type Frame, type Skin, type Tone, tone } from '../../stunt/world/surfaces/skin';
import { CAST_TILE, PLAIN_CLOTH, type RoadSkins, WHITE_SPOT } from './paint';
import { roadPlace, type Stadium } from './survey';

/**
 * `pad` is the gap between the beam and the girder above it, which the small dark blocks fill.
 */
const BEAM = { high: 1.9, pad: 0.22 };
/** Taller double pillars are tied together halfway up (m). */
const TIED = 22;

const FOOT = tone('#c4c4c0', 0.06);
const SHAFT = tone('#ffffff', 0.1);
const DARK = tone('#3c3c40');
const STRIPE = tone('#f2f2f2', 0.3);

/** Corners of an octagon that fills a rectangle, its corners cut off. */
function outline(hr: number, hf: number, cut: number): [number, number][] {
  // The corners go round in order, which `column` needs for its outward normals. Both half sizes
  // must be larger than `cut`, or the sides would cross.
  return [
    [hr, cut - hf],
    [hr, hf - cut],
    [hr - cut, hf],
    [cut - hr, hf],
    [-hr, hf - cut],
    [-hr, cut - hf],
    [cut - hr, -hf],
    [hr - cut, -hf],
  ];
}

/** An upright column with cut corners, a little wider at its foot. */
function column(
  skin: Skin,
  { p, r, t }: Frame,
  aside: number,
  [hr, hf]: readonly [number, number],
  low: number,
  high: number,
): void {
  const cut = 0.42;
  const ring = outline(hr, hf, cut);
  // `wide` scales about the column's own axis, not the middle of the road, so the foot widens
  // without moving.
  const at = (k: number, y: number, wide: number): Vec3 => {
    const [a, b] = ring[k % ring.length];
    const side = aside + a * wide;
    return [p[0] + side * r[0] + b * wide * t[0], y, p[2] + side * r[2] + b * wide * t[2]];
  };
  let u = 0;
  for (let k = 0; k < ring.length; k++) {
    const [a, b] = [ring[k], ring[(k + 1) % ring.length]];
    // A quarter turn of the edge points outward: the first edge runs along `t` at `hr`, and its
    // normal comes out along `r`.
    const out = [b[1] - a[1], a[0] - b[0]];
    const long = Math.hypot(out[0], out[1]);
    const n: Vec3 = [
      (out[0] * r[0] + out[1] * t[0]) / long,
      0,
      (out[0] * r[2] + out[1] * t[2]) / long,
    ];
    // Carries the picture on around the corner: a side of 2 m moves it on by a quarter of the 8 m
    // tile.
    const next = u + long / CAST_TILE;
    const corner = (i: number, y: number, wide: number, place: number, look: Tone): number =>
      skin.corner(at(i, y, wide), n, place, y / CAST_TILE, look);
    const c0 = corner(k, low, 1.07, u, FOOT);
    const c1 = corner(k + 1, low, 1.07, next, FOOT);
    const c2 = corner(k + 1, high, 1, next, SHAFT);
    const c3 = corner(k, high, 1, u, SHAFT);
    skin.triangle(c0, c2, c1);
    skin.triangle(c0, c3, c2);
    u = next;
  }
}

/** The beam across a pillar: its ends slope outward to the deck that it carries. */
function crossBeam(
  skin: Skin,
  q: Frame,
  [bottom, top]: readonly [number, number],
  low: number,
  high: number,
  look: Tone,
): void {
  const face = (z: 1 | -1): Frame => ({
    ...q,
    p: [q.p[0] + 1.15 * z * q.t[0], 0, q.p[2] + 1.15 * z * q.t[2]],
  });
  // Pairs of sideways place and height, measured from the middle, so `top` and `bottom` are half
  // lengths.
  const shape = [top, high, -top, high, -bottom, low, bottom, low];
  skin.plate(face(1), shape, 1, 0.2, look);
  skin.plate(face(-1), shape, -1, 0.2, look);
  const [front, back] = [
    { ...face(1), s: 2.3 },
    { ...face(-1), s: 0 },
  ];
  const cloth = { u: [0, 0.5] as const, period: CAST_TILE };
  // Covers one sloping end, the underside and the other end, between two faces 2.3 m apart. The
  // upper side is left open.
  skin.strip([back, front], () => [top, high, bottom, low, -bottom, low, -top, high], cloth, look);
}

/** A pillar of two columns under the road, whose deck and girder reach `under` metres down. */
export function pillar(
  { path, ground, colour, feet, low }: Stadium,
  { concrete, paint }: RoadSkins,
  s: number,
  under: number,
  W: number,
): void {
  const place = roadPlace(path, s);
  const head = place.p[1] - under;
  // With its own height at 0, the frame lets all the heights below be given as world heights.
  const q: Frame = { ...place, p: [place.p[0], 0, place.p[2]] };
  const H = head - ground;
  const beamTop = head - BEAM.pad;
  const beamLow = beamTop - BEAM.high;
  const off = W / 2;
  // Taller pillars are thicker, up to a limit: at a height of 24 m the half sizes are 1.55 and
  // 1.27, and from 40 m on they stay 1.75 and 1.4.
  const size = [1.25 + Math.min(0.5, H / 80), 1 + Math.min(0.4, H / 90)] as const;
  concrete.box(
    q,
    [0, ground + 0.2, 0],
    [off + 2.1, 0.5, 1.8],
    FOOT,
    0,
    CAST_TILE,
    1 + 2 + 4 + 16 + 32,
  );
  // Reaches 0.1 m into the foot and 0.05 m into the beam, so no gap shows at the joints.
  for (const side of [-off, off]) column(concrete, q, side, size, ground + 0.6, beamLow + 0.05);
  // The tie ends at the axes of the columns, so its ends are hidden and not drawn.
  if (H > TIED)
    concrete.box(q, [0, ground + H / 2, 0], [off, 0.8, 0.7], SHAFT, 0, CAST_TILE, 4 + 8 + 16 + 32);
  const long = W - 0.2;
  const look: Tone = { colour, glow: 0.06 };
  crossBeam(concrete, q, [off + 1.8, long], beamLow, beamTop, look);
  // The stripes lie 1 to 3 cm in front of the beam's faces, and only the side that looks outward
  // is drawn: 16 ahead, 32 behind.
  if (!low)
    for (const z of [-1, 1])
      paint.box(
        q,
        [0, beamTop - 0.3, 1.17 * z],
        [long - 0.3, 0.12, 0.01],
        STRIPE,
        WHITE_SPOT,
        0,
        z > 0 ? 16 : 32,
      );
  // Five blocks, or three when `low`. For a `W` of 12 they stand at -11, -5.5, 0, 5.5 and 11 m,
  // and stick 2 cm into beam and girder.
  for (let k = -2; k <= 2; k += low ? 2 : 1)
    paint.box(
      q,
      [(k * (long - 0.8)) / 2, head - BEAM.pad / 2, 0],
      [0.35, BEAM.pad / 2 + 0.02, 0.45],
      DARK,
      WHITE_SPOT,
      0,
      1 + 2 + 16 + 32,
    );
  // The soft shadows on the floor are laid around these feet, so the pillars must be made before
  // them.
  feet.push({ ...q, W });
}

/** A square post with a band in the colour of the track. */
export function squarePillar(
  { path, ground, colour }: Stadium,
  { concrete, paint }: RoadSkins,
  s: number,
  under: number,
): void {
  const place = roadPlace(path, s);
  const head = place.p[1] - under;
  const q: Frame = { ...place, p: [place.p[0], 0, place.p[2]] };
  const middle = (head + ground) / 2;
  const sides = 1 + 2 + 16 + 32;
  // Centre and half height together make the post reach exactly from the ground to the girder; its
  // top and bottom are hidden and left out.
  concrete.box(q, [0, middle, 0], [2.1, head - middle, 2.1], SHAFT, 0, CAST_TILE, sides);
  // The band stands out 0.1 m from the post, from 1.6 to 0.4 m below its top.
  paint.box(
    q,
    [0, head - 1, 0],
    [2.2, 0.6, 2.2],
    { colour, glow: 0.2 },
    PLAIN_CLOTH.u[0],
    0,
    sides,
  );
}
