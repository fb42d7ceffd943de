/** Keeps the camera out of the ground and under bridges. */
import { clamp, type Vec3 } from '../../core/base/math';
import { huidigLandschap } from '../../track/land/landscape';
import { gladY } from '../../track/model/along';
import { ROAD_EDGE, STEP } from '../../track/model/circuits';
import type { TrackPath } from '../../track/model/types';
import type { RaceState } from '../model/types';

/** Above this a ceiling is the open sky. */
export const OPEN_SKY = 1e8;
/** A road this much higher is a bridge one drives under (m). */
const BRIDGE_LOW = 4.5;
const BRIDGE_HIGH = 14;
/** The camera never rises more than this to keep clear (m). */
const MOST_LIFT = 3.6;
/** Space kept between the eye and the ground, and between the line of sight and the ground (m). */
const ABOVE_GROUND = 1.8;
const ABOVE_SIGHTLINE = 0.7;

const ceilings = new WeakMap<RaceState, Float32Array>();

function makeCeilings({ samples }: TrackPath): Float32Array {
  const n = samples.length;
  const out = new Float32Array(n).fill(1e9);
  const far = (ROAD_EDGE + 4) ** 2;
  for (let i = 0; i < n; i++) {
    const a = samples[i];
    for (let j = 0; j < n; j++) {
      const b = samples[j];
      const dy = b.y - a.y;
      if (dy < BRIDGE_LOW || dy > BRIDGE_HIGH) continue;
      const steps = Math.abs(i - j);
      if (Math.min(steps, n - steps) < 25) continue;
      if ((b.x - a.x) ** 2 + (b.z - a.z) ** 2 < far) out[i] = Math.min(out[i], dy);
    }
  }
  return out;
}

/** Free height above the road at a distance: the lowest road overhead, or 1e9 under the sky. */
export function brugPlafond(race: RaceState, distance: number): number {
  let table = ceilings.get(race);
  if (!table) ceilings.set(race, (table = makeCeilings(race.path)));
  const n = table.length;
  const L = race.path.totalLength;
  const k = Math.round(((((distance % L) + L) % L) / L) * n) % n;
  return Math.min(table[(k + n - 1) % n], table[k], table[(k + 1) % n]);
}

/** Lifts an eye above the piece of the car's own road that lies under it. */
export function aboveRoadBelow(path: TrackPath, distance: number, eye: Vec3): void {
  const hit = huidigLandschap?.idx(eye[0], eye[2], 24);
  if (!hit || hit.i < 0 || hit.d >= 9) return;
  const n = path.samples.length;
  const own = Math.round(distance / STEP);
  const difference = (((hit.i - own) % n) + n) % n;
  if (Math.min(difference, n - difference) > 12) return;
  const a = path.samples[hit.i];
  const b = path.samples[(hit.i + 1) % n];
  const lengte = (b.x - a.x) ** 2 + (b.z - a.z) ** 2 || 1;
  const t = clamp(((eye[0] - a.x) * (b.x - a.x) + (eye[2] - a.z) * (b.z - a.z)) / lengte, -1, 1);
  eye[1] = Math.max(eye[1], gladY(path, (hit.i + t) * STEP) + 1.9);
}

/** Ground under a point seen from a height, or null where only a bridge hangs overhead. */
function groundBelow(path: TrackPath, x: number, z: number, y: number): number | null {
  const land = huidigLandschap;
  if (!land) return null;
  const hit = land.hoogte(x, z);
  if (hit.i >= 0 && hit.d < ROAD_EDGE + 2.5) {
    const roadY = path.samples[hit.i].y;
    return roadY > y + 2.5 ? null : roadY;
  }
  return land.meshY ? Math.max(hit.y, land.meshY(x, z)) : hit.y;
}

const liftToClear = new WeakMap<RaceState, number>();

/** Raises the eye clear of the ground and of crests between it and what it looks at. */
export function camVrijVanTerrein(race: RaceState, eye: Vec3, target: Vec3, dt: number): void {
  if (!huidigLandschap) return;
  const { path } = race;
  let needed = 0;
  const below = groundBelow(path, eye[0], eye[2], eye[1]);
  if (below !== null) needed = Math.max(0, below + ABOVE_GROUND - eye[1]);
  for (let q = 0.2; q < 0.9; q += 0.2) {
    const y = eye[1] + (target[1] - eye[1]) * q;
    const ground = groundBelow(
      path,
      eye[0] + (target[0] - eye[0]) * q,
      eye[2] + (target[2] - eye[2]) * q,
      y,
    );
    if (ground === null) continue;
    const missing = ground + ABOVE_SIGHTLINE - y;
    if (missing > 0) needed = Math.max(needed, missing / (1 - q));
  }
  needed = Math.min(needed, MOST_LIFT);
  const now = liftToClear.get(race) ?? 0;
  const tempo = needed > now ? 14 : 2.2;
  const fresh = now + (needed - now) * (1 - Math.exp(-tempo * (dt || 0.016)));
  liftToClear.set(race, fresh);
  eye[1] += fresh;
}
