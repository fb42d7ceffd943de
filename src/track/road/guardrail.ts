/** The guardrail. */
import { mulc, type Vec3 } from '../../core/base/math';
import { kwaliteit } from '../../core/base/quality';
import { doos, leegMesh, type MeshData } from '../../core/shapes/mesh';
import { ROAD_EDGE } from '../model/circuits';
import { longPieces, pointsAt } from '../model/longpieces';
import {
  crossLines,
  isClosed,
  RAIL,
  roadStrip,
  type StripEnd,
  VERGE_END,
} from '../model/roadtables';
import type { Landscape, TrackPath } from '../model/types';

const STEEL: Vec3 = [0.74, 0.76, 0.8];
/** How dark its upper edge is, which one sees from behind. */
const BACK_SHADE = 0.68;
const POST: Vec3 = [0.32, 0.33, 0.36];

/** Beside water two slim bars leave the view open: from and to which height (m). */
const BARS = [
  [0.38, 0.44],
  [0.72, 0.78],
] as const;
const IRON: Vec3 = [0.13, 0.17, 0.16];

/** Corrugated rail: height (m) and how far each crease lies behind the front. */
type Profile = readonly (readonly [number, number])[];
const RAIL_PROFILE: Profile = [
  [0.42, 0.06],
  [0.5, 0],
  [0.6, 0.07],
  [0.7, 0],
  [0.78, 0.06],
];

/** The same on "laag": one fold that catches the light. */
const RAIL_PLAIN: Profile = [
  [0.42, 0.06],
  [0.6, 0],
  [0.78, 0.06],
];

/**
 * Whether a place beside sample i keeps its distance from every stretch of road of about the same
 * height; `own` leaves out that many samples to either side of i.
 */
export function clearOfTrack(
  { samples: s }: Pick<TrackPath, 'samples'>,
  i: number,
  offset: number,
  distance: number,
  own = 0,
): boolean {
  const p = s[i];
  const x = p.x + p.right[0] * offset;
  const z = p.z + p.right[2] * offset;
  for (let j = 0; j < s.length; j += 2) {
    const far = Math.abs(i - j);
    if (far < own || s.length - far < own) continue;
    const q = s[j];
    const dx = q.x - x;
    const dz = q.z - z;
    if (dx * dx + dz * dz < distance * distance && Math.abs(q.y - p.y) <= 4.5) return false;
  }
  return true;
}

/** From afar it is one strip in long pieces, which hides within the folds of the full rail. */
const FAR_RAIL = { offset: RAIL + 0.1, low: 0.45, high: 0.75 };
const FAR_STRAIGHT = { aside: 0.03, high: 0.025, longest: 8 };

/**
 * The guardrail along both sides with the posts that carry it, left out where it would touch another
 * stretch of road; and what one sees of it from afar. `paint` is its colour where it isn't bare steel.
 * At a quay it is an open railing.
 */
export function bouwVangrail(
  path: TrackPath,
  atQuay?: Landscape['atQuay'],
  paint: Vec3 = STEEL,
): { rail: MeshData; far: MeshData } {
  const dark = mulc(paint, BACK_SHADE);
  const s = path.samples;
  const n = s.length;
  const segments = isClosed(path) ? n : n - 1;
  const lines = crossLines(s, segments === n);
  const profile = kwaliteit() === 'laag' ? RAIL_PLAIN : RAIL_PROFILE;
  const m = leegMesh();
  const far = leegMesh();
  for (const side of [-1, 1]) {
    const free = s.map((_, i) => clearOfTrack(path, i, side * RAIL, ROAD_EDGE + 1.2));
    const quay = s.map(({ x, z, right: [rx, , rz] }) =>
      Boolean(atQuay?.(x + rx * side * VERGE_END, z + rz * side * VERGE_END)),
    );
    const { offset, low, high } = FAR_RAIL;
    const shown = free.map((yes, k) => yes && !quay[k]);
    const points = lines.map((line, k) => (shown[k] ? pointsAt(line, [[side * offset, low]]) : []));
    for (const [i, j] of longPieces(points, [0, segments], FAR_STRAIGHT)) {
      if (!shown[i] || !shown[j % n]) continue;
      const d: StripEnd = [side * offset, low, side * offset, high, paint, paint];
      roadStrip(far, lines[i], lines[j % n], d, d, side);
    }
    for (let i = 0; i < segments; i++) {
      const j = (i + 1) % n;
      if (!free[i] || !free[j]) continue;
      const x = s[i].x + s[i].right[0] * side * (RAIL + 0.14);
      const z = s[i].z + s[i].right[2] * side * (RAIL + 0.14);
      if (quay[i] && quay[j]) {
        for (const [from, to] of BARS) {
          const d: StripEnd = [side * RAIL, from, side * RAIL, to, IRON, IRON];
          roadStrip(m, lines[i], lines[j], d, d, side);
        }
        doos(m, x - 0.05, s[i].y - 0.3, z - 0.05, x + 0.05, s[i].y + 0.84, z + 0.05, IRON);
        continue;
      }
      for (let k = 1; k < profile.length; k++) {
        const [h0, d0] = profile[k - 1];
        const [h1, d1] = profile[k];
        const d: StripEnd = [side * (RAIL + d0), h0, side * (RAIL + d1), h1, paint, paint];
        roadStrip(m, lines[i], lines[j], d, d, side);
      }
      const back: StripEnd = [side * (RAIL + 0.06), 0.78, side * (RAIL + 0.14), 0.78, dark, dark];
      roadStrip(m, lines[i], lines[j], back, back);
      doos(m, x - 0.07, s[i].y - 0.3, z - 0.07, x + 0.07, s[i].y + 0.8, z + 0.07, POST);
    }
  }
  return { rail: m, far };
}
