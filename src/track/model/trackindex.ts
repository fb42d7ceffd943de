/** Finds the nearest road from anywhere on the map. */
import { smooth01 } from '../../core/base/math';
import { STEP } from './circuits';
import type { TrackHit, TrackIndex, TrackPath } from './types';

/** Side of the ground cells into which the samples are sorted (m). */
const CELL = 24;
const REACH = 72;
/** Samples this near count when a lower road is looked for (m). */
const NEAR = 33;
/** From here to there the height of the nearest road gives way to that of all roads around (m). */
const OWN_UNTIL = 10;
const TOGETHER = 22;

const cel = (m: number): number => Math.floor(m / CELL);

/**
 * Answers for any ground point how far the road is, which sample is nearest and which road height
 * the ground follows. Farther out the heights of all stretches around flow into each other: the land
 * between two roads slopes from one to the other. Beside a bridge the height is that of the lower
 * road, so that the ground never covers it. Whole cells are searched: `d` can exceed the asked range.
 */
export function baanIndex(path: Pick<TrackPath, 'samples'>): TrackIndex {
  const s = path.samples;
  const n = s.length;
  let x0 = Infinity;
  let z0 = Infinity;
  let x1 = -Infinity;
  let z1 = -Infinity;
  for (const p of s) {
    x0 = Math.min(x0, cel(p.x));
    x1 = Math.max(x1, cel(p.x));
    z0 = Math.min(z0, cel(p.z));
    z1 = Math.max(z1, cel(p.z));
  }
  const width = x1 - x0 + 1;
  const depth = z1 - z0 + 1;
  const cells: (number[] | undefined)[] = new Array(width * depth);
  s.forEach((p, i) => {
    (cells[(cel(p.x) - x0) * depth + cel(p.z) - z0] ??= []).push(i);
  });

  /** Per radius in cells: the cells around the track from which a sample can be met. */
  const reachable: Uint8Array[] = [];
  const around = (r: number): Uint8Array => {
    const d = depth + 2 * r;
    const field = new Uint8Array((width + 2 * r) * d);
    for (let cx = 0; cx < width; cx++) {
      for (let cz = 0; cz < depth; cz++) {
        if (!cells[cx * depth + cz]) continue;
        for (let a = 0; a <= 2 * r; a++)
          field.fill(1, (cx + a) * d + cz, (cx + a) * d + cz + 2 * r + 1);
      }
    }
    return field;
  };

  const near: number[] = [];

  /** Height of the road at the foot of the perpendicular, at most one step from sample i. */
  const roadHeight = (x: number, z: number, i: number): number => {
    const p = s[i];
    const part = (q: { x: number; z: number }) =>
      Math.min(1, ((x - p.x) * (q.x - p.x) + (z - p.z) * (q.z - p.z)) / (STEP * STEP));
    const front = s[(i + 1) % n];
    const f = part(front);
    if (f >= 0) return p.y + (front.y - p.y) * f;
    const behind = s[(i + n - 1) % n];
    return p.y + (behind.y - p.y) * Math.max(0, part(behind));
  };

  /** The lowest other road near the point, or `roadY` when none of them counts. */
  const followHeight = (x: number, z: number, i: number, roadY: number): number => {
    let below = Infinity;
    for (const j of near) {
      const apart = Math.min(Math.abs(j - i), n - Math.abs(j - i));
      const counts = apart > 15 || (apart > 6 && s[j].y < s[i].y - 2.5);
      if (counts && s[j].y < below) below = s[j].y;
    }
    if (below < roadY - 3.5) return below;
    if (below < roadY - 0.5) {
      for (const j of near) {
        if (s[j].y === below && Math.hypot(s[j].x - x, s[j].z - z) < 13) return below;
      }
    }
    return roadY;
  };

  return (x, z, reach): TrackHit => {
    const r = Math.ceil((reach || REACH) / CELL);
    const cx = cel(x) - x0;
    const cz = cel(z) - z0;
    const farOff = cx < -r || cz < -r || cx >= width + r || cz >= depth + r;
    if (farOff || !(reachable[r] ??= around(r))[(cx + r) * (depth + 2 * r) + cz + r]) {
      return { d: Infinity, y: 0, i: -1 };
    }
    let best = Infinity;
    let i = -1;
    let sum = 0;
    let weight = 0;
    near.length = 0;
    const aEnd = Math.min(width - 1, cx + r);
    const bEnd = Math.min(depth - 1, cz + r);
    for (let a = Math.max(0, cx - r); a <= aEnd; a++) {
      for (let b = Math.max(0, cz - r); b <= bEnd; b++) {
        const list = cells[a * depth + b];
        if (!list) continue;
        for (const j of list) {
          const dx = s[j].x - x;
          const dz = s[j].z - z;
          const d2 = dx * dx + dz * dz;
          if (d2 < best) {
            best = d2;
            i = j;
          }
          if (d2 < NEAR * NEAR) near.push(j);
          const w = 1 / (d2 * d2 * d2 + 1);
          sum += w * s[j].y;
          weight += w;
        }
      }
    }
    const d = Math.sqrt(best);
    const own = roadHeight(x, z, i);
    const roadY = own + (sum / weight - own) * smooth01(OWN_UNTIL, TOGETHER, d);
    return { d, y: followHeight(x, z, i, roadY), i };
  };
}
