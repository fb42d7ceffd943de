/** Keeps slopes and walls out of the road that passes under them. */
import type { MeshData } from '../../core/shapes/mesh';
import { ROAD_EDGE } from './circuits';
import type { TrackPath } from './types';

/** Side of the ground cells (m). */
const CELL = 12;
/** Half the width that must stay free, and the heights over the road between which it must (m). */
const CLEARANCE = ROAD_EDGE + 0.4;
const LOW = 0.3;
const HIGH = 4.8;
/** The road itself: as wide and as thick as this around its own samples (m). */
const DECK = ROAD_EDGE + 0.25;
const DECK_THICKNESS = 0.6;
/** Samples this close along the track are the same stretch. */
const SAME_ROAD = 12;

/**
 * Takes away the triangles of slopes, walls and verges that stick into the driving space of another
 * stretch of road. The corners stay, only the list of triangles changes.
 */
export function clearRoadway(m: MeshData, { samples: s }: Pick<TrackPath, 'samples'>): MeshData {
  const n = s.length;
  const cells = new Map<number, number[]>();
  const key = (x: number, z: number) =>
    (Math.floor(x / CELL) + 32768) * 65536 + Math.floor(z / CELL) + 32768;
  s.forEach((p, i) => {
    const k = key(p.x, p.z);
    const cel = cells.get(k);
    if (cel) cel.push(i);
    else cells.set(k, [i]);
  });
  const far = (i: number, j: number) => {
    const d = Math.abs(i - j);
    return Math.min(d, n - d) >= SAME_ROAD;
  };

  /** Samples in the (2r + 1)² cells around a cell, kept per cell. */
  const round = (r: number) => {
    const known = new Map<number, number[]>();
    return (k: number): number[] => {
      let list = known.get(k);
      if (!list) {
        list = [];
        for (let a = -r; a <= r; a++) {
          for (let b = -r; b <= r; b++) list.push(...(cells.get(k + a * 65536 + b) ?? []));
        }
        known.set(k, list);
      }
      return list;
    };
  };
  const nearby = round(2);
  const closeBy = round(1);
  /** Per cell: whether two stretches of road come near it at all. */
  const busyCells = new Map<number, boolean>();
  const isBusy = (k: number): boolean => {
    let d = busyCells.get(k);
    if (d === undefined) {
      const list = around3(k);
      d = list.some((i) => far(i, list[0]));
      busyCells.set(k, d);
    }
    return d;
  };
  const around3 = round(3);

  const owner = (x: number, y: number, z: number): number => {
    let best = Infinity;
    let who = -1;
    for (const i of nearby(key(x, z))) {
      const p = s[i];
      const d = (p.x - x) ** 2 + (p.z - z) ** 2 + 4 * (p.y - y) ** 2;
      if (d < best) {
        best = d;
        who = i;
      }
    }
    return who;
  };
  const inOtherTrack = (x: number, y: number, z: number, from: number): boolean =>
    closeBy(key(x, z)).some((i) => {
      const { x: px, y: py, z: pz, right } = s[i];
      if (y - py < LOW || y - py > HIGH || (from >= 0 && !far(i, from))) return false;
      const dx = x - px;
      const dz = z - pz;
      return (
        Math.abs(dx * right[0] + dz * right[2]) < CLEARANCE &&
        Math.abs(dz * right[0] - dx * right[2]) < 2.6
      );
    });

  const stays = (a: number, b: number, c: number): boolean => {
    const { p } = m;
    const x = (p[a] + p[b] + p[c]) / 3;
    const y = (p[a + 1] + p[b + 1] + p[c + 1]) / 3;
    const z = (p[a + 2] + p[b + 2] + p[c + 2]) / 3;
    if (!isBusy(key(x, z))) return true;
    const from = owner(x, y, z);
    if (from >= 0) {
      const e = s[from];
      const beside = (x - e.x) * e.right[0] + (z - e.z) * e.right[2];
      if (Math.abs(beside) < DECK && Math.abs(y - e.y) < DECK_THICKNESS) return true;
    }
    if (inOtherTrack(x, y, z, from)) return false;
    const along = (q: number, r: number, t: number) =>
      inOtherTrack(
        p[q] + (p[r] - p[q]) * t,
        p[q + 1] + (p[r + 1] - p[q + 1]) * t,
        p[q + 2] + (p[r + 2] - p[q + 2]) * t,
        from,
      );
    const long = (q: number, r: number) => Math.hypot(p[r] - p[q], p[r + 2] - p[q + 2]);
    if (along(a, b, 0) || along(b, c, 0) || along(c, a, 0)) return false;
    if (along(a, b, 0.5) || along(b, c, 0.5) || along(c, a, 0.5)) return false;
    if (Math.max(long(a, b), long(b, c)) <= 8) return true;
    return ![0.25, 0.75].some((t) => along(a, b, t) || along(b, c, t));
  };

  const kept: number[] = [];
  for (let t = 0; t < m.i.length; t += 3) {
    const [a, b, c] = [m.i[t], m.i[t + 1], m.i[t + 2]];
    if (stays(a * 3, b * 3, c * 3)) kept.push(a, b, c);
  }
  m.i = kept;
  return m;
}
