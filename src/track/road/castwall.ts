/** High walls below a road: concrete cast in courses, with pillars before it. */
import { mulc, V3, type Vec3 } from '../../core/base/math';
import { type MeshData, push4 } from '../../core/shapes/mesh';
import { type CrossLine, lineBetween, roadStrip, type StripEnd } from '../model/roadtables';

/** Walls lower than this are left plain (m). */
const PLAIN = 4;
/** Height of a course, and of the joint below it (m). */
const COURSE = 2.7;
const JOINT = 0.16;
const JOINT_SHADE = 0.55;
/** The edge on top (m). */
const COPING = 0.55;
/** A pillar stands before every so many segments; its width as a share of one, and its depth (m). */
const PILLAR_EVERY = 2;
const PILLAR_WIDE = 0.22;
const PILLAR_DEEP = 0.45;

/** The part of a wall's end between two depths below its top (m). */
function slice([o0, h0, o1, h1, c0, c1]: StripEnd, from: number, to: number, f: number): StripEnd {
  const at = (depth: number): number => Math.min(1, depth / (h0 - h1));
  const mid = (a: number, b: number, t: number): number => a + (b - a) * t;
  const [t, u] = [at(from), at(to)];
  const colour = (k: number): Vec3 =>
    mulc([mid(c0[0], c1[0], k), mid(c0[1], c1[1], k), mid(c0[2], c1[2], k)], f);
  return [mid(o0, o1, t), mid(h0, h1, t), mid(o0, o1, u), mid(h0, h1, u), colour(t), colour(u)];
}

/** The wall of segment `nr` between two lines across the road; false when it is too low for that. */
export function castWall(
  m: MeshData,
  p: CrossLine,
  q: CrossLine,
  a: StripEnd,
  b: StripEnd,
  nr: number,
): boolean {
  const high = Math.min(a[1] - a[3], b[1] - b[3]);
  if (high < PLAIN) return false;
  const most = Math.max(a[1] - a[3], b[1] - b[3]);
  const band = (from: number, to: number, shade: number): void =>
    roadStrip(m, p, q, slice(a, from, to, shade), slice(b, from, to, shade));
  band(0, COPING, 1.12);
  for (let from = COPING, row = 0; from < most; from += COURSE, row++) {
    band(from, from + JOINT, JOINT_SHADE);
    // No two castings are quite alike.
    band(from + JOINT, from + COURSE, 0.93 + 0.05 * ((7 * (nr >> 1) + 5 * row) % 3));
  }
  if (nr % PILLAR_EVERY === 0) addPillar(m, p, q, a, b);
  return true;
}

function addPillar(m: MeshData, p: CrossLine, q: CrossLine, a: StripEnd, b: StripEnd): void {
  const hand = Math.sign(a[0]);
  const lines = [p, lineBetween(p, q, PILLAR_WIDE)];
  const part = (k: 0 | 1 | 2 | 3): number => a[k] + (b[k] - a[k]) * PILLAR_WIDE;
  const far: StripEnd = [part(0), part(1), part(2), part(3), a[4], a[5]];
  const front = [a, far].map(([o0, h0, o1, h1, c0, c1]): StripEnd => {
    const out = hand * PILLAR_DEEP;
    return [o0 + out, h0 - COPING, o1 + out, h1, mulc(c0, 1.08), c1];
  });
  roadStrip(m, lines[0], lines[1], front[0], front[1]);
  for (const [k, line] of lines.entries()) {
    const [o0, h0, o1, h1, c0] = front[k];
    const at = (o: number, h: number): Vec3 => [
      line.x + line.right[0] * o,
      line.y + h,
      line.z + line.right[2] * o,
    ];
    const back = hand * (PILLAR_DEEP + 0.1);
    const way = k ? 1 : -1;
    const facing = V3.norm([-line.right[2] * way, 0, line.right[0] * way]);
    push4(m, at(o0 - back, h0), at(o0, h0), at(o1, h1), at(o1 - back, h1), facing, mulc(c0, 0.8));
  }
}
