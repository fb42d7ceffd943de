/** What the builders of the road share: its measures, room beside it, lines across it. */
import { clamp, mixc, mulc, smooth01, type Vec3 } from '../../core/base/math';
import { fbm, vnoise } from '../../core/base/noise';
import type { MeshData } from '../../core/shapes/mesh';
import { GRASS_W, ROAD_EDGE } from './circuits';
import type { PathSample, Theme, TrackPath } from './types';

/** Where the verge of a free road ends (m). */
export const VERGE_END = ROAD_EDGE + GRASS_W;

/** The guardrail, 1 m outside the farthest that a car's middle may go, and ground to stand on (m). */
export const RAIL = ROAD_EDGE + 4.4;
export const RAIL_FOOT = RAIL + 0.7;

/** A road more than this lower is passed over on a bridge (m). */
const PASSES_UNDER = 3.5;
/** A lower road within this distance of the centre line needs a bridge; farther off a wall does (m). */
const BRIDGE_REACH = 20;
/** How far other stretches of road are looked for (m). */
const SIGHT = 34;

export const ringIndex = (i: number, n: number): number => ((i % n) + n) % n;
const farApart = (i: number, j: number, n: number): number =>
  Math.min(Math.abs(i - j), n - Math.abs(i - j));

/** Whether the last sample joins the first; a stunt track may be open. */
export function isClosed({ samples }: Pick<TrackPath, 'samples'>): boolean {
  const a = samples[samples.length - 1];
  return Math.hypot(a.x - samples[0].x, a.z - samples[0].z) < 12;
}

/** Lateral offset of the racing line at sample i: outside before a bend, inside at its apex (m). */
export function idealeLijn({ samples }: Pick<TrackPath, 'samples'>, i: number): number {
  const n = samples.length;
  return clamp(16 * samples[(i + 8) % n].turn - 30 * samples[(i + 2) % n].turn, -4, 4);
}

/** How much the road at sample i is braked on: 1 just before a sharp bend. */
export function brakingAt(samples: readonly PathSample[], i: number): number {
  const n = samples.length;
  let top = 0;
  for (let k = 3; k <= 15; k++) top = Math.max(top, Math.abs(samples[(i + k) % n].turn));
  return smooth01(0.08, 0.16, top) * (Math.abs(samples[i].turn) < 0.05 ? 1 : 0.4);
}

/** Colour of the grass verge at a sample. */
export function grasKleur(theme: Theme, { x, z }: { x: number; z: number }): Vec3 {
  const patch = fbm(x / 45, z / 45, 31, 3);
  return mulc(mixc(theme.grass[0], theme.grass[1], patch), 0.94 + 0.08 * vnoise(x / 7, z / 7, 77));
}

/** Calls `visit` for every sample within `SIGHT` of sample i, itself included. */
function eachNeighbour(s: readonly PathSample[]): (i: number, visit: (j: number) => void) => void {
  const cells = new Map<number, number[]>();
  const key = (x: number, z: number) =>
    (Math.floor(x / SIGHT) + 32768) * 65536 + Math.floor(z / SIGHT) + 32768;
  s.forEach((p, i) => {
    const k = key(p.x, p.z);
    const cel = cells.get(k);
    if (cel) cel.push(i);
    else cells.set(k, [i]);
  });
  return (i, visit) => {
    const p = s[i];
    const here = key(p.x, p.z);
    for (let a = -1; a <= 1; a++) {
      for (let b = -1; b <= 1; b++) {
        for (const j of cells.get(here + a * 65536 + b) ?? []) {
          if ((s[j].x - p.x) ** 2 + (s[j].z - p.z) ** 2 < SIGHT * SIGHT) visit(j);
        }
      }
    }
  };
}

/** Per sample the height of a road that passes beneath, or null. There the road is a bridge. */
export function bruggen({ samples: s }: Pick<TrackPath, 'samples'>): (number | null)[] {
  const neighbours = eachNeighbour(s);
  return s.map((p, i) => {
    let below = -1;
    neighbours(i, (j) => {
      if (s[j].y >= p.y - PASSES_UNDER || farApart(i, j, s.length) < 15) return;
      if (Math.hypot(s[j].x - p.x, s[j].z - p.z) >= BRIDGE_REACH) return;
      if (below < 0 || j < below) below = j;
    });
    return below < 0 ? null : s[below].y;
  });
}

/**
 * Room beside every sample before another stretch of road is nearer, on the side of `right` and on
 * the other (m from the centre line). Inside a tight bend that is the middle of the bend.
 */
export function sideRoom(
  { samples: s }: Pick<TrackPath, 'samples'>,
  bridge: readonly (number | null)[],
): [Float64Array, Float64Array] {
  const n = s.length;
  const left = new Float64Array(n).fill(99);
  const right = new Float64Array(n).fill(99);
  const neighbours = eachNeighbour(s);
  for (let i = 0; i < n; i++) {
    const p = s[i];
    neighbours(i, (j) => {
      if (farApart(i, j, n) < 2) return;
      const q = s[j];
      // what passes over or under leaves the sides alone
      if (q.y > p.y + PASSES_UNDER || (bridge[i] !== null && q.y < p.y - PASSES_UNDER)) return;
      const dx = q.x - p.x;
      const dz = q.z - p.z;
      const lat = dx * p.right[0] + dz * p.right[2];
      const d2 = dx * dx + dz * dz;
      // halfway between the two, but never less than the guardrail needs while that keeps clear of
      // the other road; around its own bend a verge may fold over a little
      const rail =
        farApart(i, j, n) < 15 ? RAIL_FOOT : Math.min(RAIL_FOOT, Math.sqrt(d2) - ROAD_EDGE - 0.8);
      const room = Math.max(rail, d2 / (2 * Math.abs(lat) + 1e-9));
      const side = lat > 0 ? left : right;
      if (room < side[i]) side[i] = room;
    });
  }
  return [left, right];
}

/** A line across the road, on which the corners of strips lie. */
export interface CrossLine {
  x: number;
  y: number;
  z: number;
  right: Vec3;
  /** height gained per metre driven */
  steepness: number;
}

export function crossLines(s: readonly PathSample[], round: boolean): CrossLine[] {
  const n = s.length;
  return s.map(({ x, y, z, right }, i) => {
    const a = s[round ? ringIndex(i - 1, n) : Math.max(0, i - 1)];
    const b = s[round ? (i + 1) % n : Math.min(n - 1, i + 1)];
    return { x, y, z, right, steepness: (b.y - a.y) / (Math.hypot(b.x - a.x, b.z - a.z) || 1) };
  });
}

/** Between two lines. `right` gets a little shorter in a bend: edges stay straight from a to b. */
export function lineBetween(a: CrossLine, b: CrossLine, t: number): CrossLine {
  const lerp = (p: number, q: number) => p + (q - p) * t;
  return {
    x: lerp(a.x, b.x),
    y: lerp(a.y, b.y),
    z: lerp(a.z, b.z),
    right: [lerp(a.right[0], b.right[0]), 0, lerp(a.right[2], b.right[2])],
    steepness: lerp(a.steepness, b.steepness),
  };
}

/** One end of a strip: offset and height above the road of both its edges (m), and their colours. */
export type StripEnd = [o0: number, h0: number, o1: number, h1: number, c0: Vec3, c1: Vec3];

/**
 * A strip along the road. Its normals follow the slope of the road at either end, so that strips in
 * a row are shaded as one surface. They point up, and on an upright strip away from the road; with
 * `outer` given (the sign of its offsets) a strip that rises faces the road.
 */
export function roadStrip(
  m: MeshData,
  p: CrossLine,
  q: CrossLine,
  a: StripEnd,
  b: StripEnd,
  outer = Math.sign(a[2] - a[0] + b[2] - b[0]) || Math.sign(a[0]),
): void {
  const v = m.p.length / 3;
  addCorners(m, p, a, outer);
  addCorners(m, q, b, outer);
  if (outer > 0) m.i.push(v, v + 3, v + 1, v, v + 2, v + 3);
  else m.i.push(v, v + 1, v + 3, v, v + 3, v + 2);
}

function addCorners(
  m: MeshData,
  p: CrossLine,
  [o0, h0, o1, h1, c0, c1]: StripEnd,
  outer: number,
): void {
  const [rx, , rz] = p.right;
  m.p.push(p.x + rx * o0, p.y + h0, p.z + rz * o0, p.x + rx * o1, p.y + h1, p.z + rz * o1);
  m.c.push(c0[0], c0[1], c0[2], c1[0], c1[1], c1[2]);
  // the driving direction (-rz, helling, rx) times the way across the strip (rx l, d, rz l)
  const l = (o1 - o0) * outer;
  const d = (h1 - h0) * outer;
  const nx = p.steepness * rz * l - rx * d;
  const nz = -rz * d - p.steepness * rx * l;
  m.n.push(nx, l, nz, nx, l, nz);
}
