/** From the corners of a city's route to the closed line of points that its races run on. */
import type { Vec3 } from '../../core/base/math';
import type { CityDef } from './cities';

/** Distance between two points of a track (m). */
const SPACING = 4;
/** Radius of a corner that asks for none (m), and the most of a leg that one corner takes. */
const RADIUS = 18;
const LEG_SHARE = 0.45;
/** Pieces of an arc. */
const ARC = 12;
/** The start lies this share of the longest leg before its middle. */
const START_BACK = 0.18;

type Point = readonly [number, number];

const along = (a: Point, b: Point): Point => {
  const d = Math.hypot(b[0] - a[0], b[1] - a[1]);
  return [(b[0] - a[0]) / d, (b[1] - a[1]) / d];
};

/** The route with its corners rounded: straight legs and arcs of some points each. */
function roundCorners(corners: readonly Point[], radii: readonly number[]): Point[] {
  const n = corners.length;
  const line: Point[] = [];
  for (let k = 0; k < n; k++) {
    const before = corners[(k + n - 1) % n];
    const here = corners[k];
    const after = corners[(k + 1) % n];
    const d1 = along(before, here);
    const d2 = along(here, after);
    const room = Math.min(
      Math.hypot(here[0] - before[0], here[1] - before[1]),
      Math.hypot(after[0] - here[0], after[1] - here[1]),
    );
    const r = Math.min(radii[k] || RADIUS, LEG_SHARE * room);
    const side = d1[0] * d2[1] - d1[1] * d2[0] > 0 ? 1 : -1;
    const cx = here[0] - d1[0] * r - d1[1] * r * side;
    const cz = here[1] - d1[1] * r + d1[0] * r * side;
    for (let q = 0; q <= ARC; q++) {
      const a = (q / ARC) * (Math.PI / 2);
      // From the end of one leg to the beginning of the next.
      line.push([
        cx + r * (d1[0] * Math.sin(a) - d2[0] * Math.cos(a)),
        cz + r * (d1[1] * Math.sin(a) - d2[1] * Math.cos(a)),
      ]);
    }
  }
  // The closed line begins where the last corner ends.
  return [line[line.length - 1], ...line.slice(0, -1)];
}

/** Points at equal distances along a closed line. */
function spreadPoints(line: readonly Point[]): Point[] {
  const n = line.length;
  const lengths = line.map((p, k) => {
    const q = line[(k + 1) % n];
    return Math.hypot(q[0] - p[0], q[1] - p[1]);
  });
  const total = lengths.reduce((sum, d) => sum + d, 0);
  const count = Math.round(total / SPACING);
  const points: Point[] = [];
  let k = 0;
  let passed = 0;
  for (let q = 0; q < count; q++) {
    const d = (q * total) / count;
    while (k < n - 1 && passed + lengths[k] < d) passed += lengths[k++];
    const f = lengths[k] > 0 ? (d - passed) / lengths[k] : 0;
    const [a, b] = [line[k], line[(k + 1) % n]];
    points.push([a[0] + (b[0] - a[0]) * f, a[1] + (b[1] - a[1]) * f]);
  }
  return points;
}

/** Where a race starts: on the longest leg, a little before its middle. */
function startOf(corners: readonly Point[]): Point {
  let best = { long: 0, at: corners[0] };
  corners.forEach((a, k) => {
    const b = corners[(k + 1) % corners.length];
    const long = Math.hypot(b[0] - a[0], b[1] - a[1]);
    const f = 0.5 - START_BACK;
    if (long > best.long + 1e-6)
      best = { long, at: [a[0] + (b[0] - a[0]) * f, a[1] + (b[1] - a[1]) * f] };
  });
  return best.at;
}

const toCentimetres = (v: number): number => Math.round(v * 100) / 100 || 0;

/**
 * The points of a city's lap, the first on the start line at the origin. Notes in the city where its
 * start lies in the street grid.
 */
export function stad2Punten(city: Pick<CityDef, 'B' | 'route' | 'r' | 'oorsprong'>): Vec3[] {
  const corners = city.route.map(([x, z]): Point => [x * city.B, z * city.B]);
  const points = spreadPoints(roundCorners(corners, city.r));
  const start = startOf(corners);
  const off = points.map(([x, z]) => Math.hypot(x - start[0], z - start[1]));
  const first = off.indexOf(Math.min(...off));
  const [x0, z0] = points[first];
  city.oorsprong = [x0, z0];
  return [...points.slice(first), ...points.slice(0, first)].map(([x, z]) => [
    toCentimetres(x - x0),
    0,
    toCentimetres(z - z0),
  ]);
}
