import * as THREE from 'three';
import type { World } from '../../src/world/base/types';

/** What hides things: from x to x and z to z, its foot and its height. */
interface House {
  at: readonly [number, number, number, number];
  y: number;
  high: number;
}

/** Of a picture: half its height (tangent of the angle), and how much wider it is than high. */
const HALF = Math.tan((62 / 2) * (Math.PI / 180));
const WIDE = 16 / 9;
const EYE = 3.2;
const SPEED = 45;

/**
 * How high each sight stands in the picture at most (share of its height) and where on the lap (m), and
 * for how long one sees it (s). Nobody knows a thing that is farther away than `farthest` (m).
 * SHOW=1 prints them.
 */
export function inView(
  w: Pick<World, 'path' | 'groep'>,
  blocks: Iterable<House> = [],
  farthest = Infinity,
): Map<string, { size: number; time: number; at: number }> {
  const { samples, totalLength } = w.path;
  const houses = [...blocks].map(({ at, y, high }) => ({
    at,
    top: y + high,
  }));
  const boxes = new Map<string, THREE.Box3>();
  for (const o of w.groep.children) {
    const name: unknown = o.userData.sight;
    if (typeof name !== 'string' || o.userData.drawnFor) continue;
    boxes.set(name, (boxes.get(name) ?? new THREE.Box3()).expandByObject(o));
  }
  /** the lowest angle (tangent) over the houses toward a point */
  const over = (x: number, y: number, z: number, tx: number, tz: number): number => {
    let least = -Infinity;
    for (const { at, top } of houses) {
      const [dx, dz] = [tx - x, tz - z];
      let [t0, t1] = [0, 1];
      for (const [from, way, a, b] of [
        [x, dx, at[0], at[2]],
        [z, dz, at[1], at[3]],
      ]) {
        const [u, v] =
          way === 0 ? [a > from || b < from ? 2 : 0, 1] : [(a - from) / way, (b - from) / way];
        t0 = Math.max(t0, Math.min(u, v));
        t1 = Math.min(t1, Math.max(u, v));
      }
      if (t0 < t1) least = Math.max(least, (top - y) / (t0 * Math.hypot(dx, dz)));
    }
    return least;
  };
  const found = new Map<string, { size: number; time: number; at: number }>();
  const every = 5;
  for (const [name, box] of boxes) {
    const best = { size: 0, time: 0, at: 0 };
    for (let i = 0; i < samples.length; i += every) {
      const s = samples[i];
      const next = samples[(i + 1) % samples.length];
      const y = s.y + EYE;
      const long = Math.hypot(next.x - s.x, next.z - s.z);
      const [fx, fz] = [(next.x - s.x) / long, (next.z - s.z) / long];
      let size = 0;
      // Of something long one sees the part that lies ahead.
      for (const u of [0, 0.15, 0.3, 0.5, 0.7, 0.85, 1])
        for (const v of [0.25, 0.5, 0.75]) {
          const tx = box.min.x + u * (box.max.x - box.min.x);
          const tz = box.min.z + v * (box.max.z - box.min.z);
          const ahead = (tx - s.x) * fx + (tz - s.z) * fz;
          const aside = Math.abs((tx - s.x) * -fz + (tz - s.z) * fx);
          if (ahead < 12 || aside > ahead * HALF * WIDE) continue;
          const far = Math.hypot(tx - s.x, tz - s.z);
          if (far > farthest) continue;
          const low = Math.max((box.min.y - y) / far, over(s.x, y, s.z, tx, tz));
          size = Math.max(size, (Math.min((box.max.y - y) / far, HALF) - low) / (2 * HALF));
        }
      if (size > best.size) best.at = Math.round((i * totalLength) / samples.length);
      best.size = Math.max(best.size, size);
      if (size > 0.015) best.time += (every * totalLength) / samples.length / SPEED;
    }
    found.set(name, best);
  }
  return found;
}
