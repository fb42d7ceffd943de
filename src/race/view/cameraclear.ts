import { clamp, type Vec3 } from '../../core/math';
import { gladY } from '../../track/along';
import { KERB_W, ROAD_HALF, STEP } from '../../track/circuits';
import { huidigLandschap } from '../../track/landscape';
import type { TrackPath } from '../../track/types';
import type { RaceState } from '../model/types';

/** Above this a ceiling is the open sky. */
export const OPEN_LUCHT = 1e8;
/** A road this much higher is a bridge one drives under (m). */
const BRUG_LAAG = 4.5;
const BRUG_HOOG = 14;
/** The camera never rises more than this to keep clear (m). */
const MEESTE_LIFT = 3.6;
/** Space kept between the eye and the ground, and between the line of sight and the ground (m). */
const BOVEN_GROND = 1.8;
const BOVEN_ZICHTLIJN = 0.7;

const plafonds = new WeakMap<RaceState, Float32Array>();

function maakPlafonds({ samples }: TrackPath): Float32Array {
  const n = samples.length;
  const uit = new Float32Array(n).fill(1e9);
  const ver = (ROAD_HALF + KERB_W + 4) ** 2;
  for (let i = 0; i < n; i++) {
    const a = samples[i];
    for (let j = 0; j < n; j++) {
      const b = samples[j];
      const dy = b.y - a.y;
      if (dy < BRUG_LAAG || dy > BRUG_HOOG) continue;
      const stappen = Math.abs(i - j);
      if (Math.min(stappen, n - stappen) < 25) continue;
      if ((b.x - a.x) ** 2 + (b.z - a.z) ** 2 < ver) uit[i] = Math.min(uit[i], dy);
    }
  }
  return uit;
}

/** Free height above the road at a distance: the lowest road overhead, or 1e9 under the sky. */
export function brugPlafond(race: RaceState, afstand: number): number {
  let tabel = plafonds.get(race);
  if (!tabel) plafonds.set(race, (tabel = maakPlafonds(race.path)));
  const n = tabel.length;
  const L = race.path.totalLength;
  const k = Math.round(((((afstand % L) + L) % L) / L) * n) % n;
  return Math.min(tabel[(k + n - 1) % n], tabel[k], tabel[(k + 1) % n]);
}

/** Lifts an eye above the piece of the car's own road that lies under it. */
export function opWegOnderOog(path: TrackPath, afstand: number, eye: Vec3): void {
  const hit = huidigLandschap?.idx(eye[0], eye[2], 24);
  if (!hit || hit.i < 0 || hit.d >= 9) return;
  const n = path.samples.length;
  const eigen = Math.round(afstand / STEP);
  const verschil = (((hit.i - eigen) % n) + n) % n;
  if (Math.min(verschil, n - verschil) > 12) return;
  const a = path.samples[hit.i];
  const b = path.samples[(hit.i + 1) % n];
  const lengte = (b.x - a.x) ** 2 + (b.z - a.z) ** 2 || 1;
  const t = clamp(((eye[0] - a.x) * (b.x - a.x) + (eye[2] - a.z) * (b.z - a.z)) / lengte, -1, 1);
  eye[1] = Math.max(eye[1], gladY(path, (hit.i + t) * STEP) + 1.9);
}

/** Ground under a point seen from a height, or null where only a bridge hangs overhead. */
function grondOnder(path: TrackPath, x: number, z: number, y: number): number | null {
  const land = huidigLandschap;
  if (!land) return null;
  const hit = land.hoogte(x, z);
  if (hit.i >= 0 && hit.d < ROAD_HALF + KERB_W + 2.5) {
    const weg = path.samples[hit.i].y;
    return weg > y + 2.5 ? null : weg;
  }
  return land.meshY ? Math.max(hit.y, land.meshY(x, z)) : hit.y;
}

const lift = new WeakMap<RaceState, number>();

/** Raises the eye clear of the ground and of crests between it and what it looks at. */
export function camVrijVanTerrein(race: RaceState, eye: Vec3, target: Vec3, dt: number): void {
  if (!huidigLandschap) return;
  const { path } = race;
  let nodig = 0;
  const onder = grondOnder(path, eye[0], eye[2], eye[1]);
  if (onder !== null) nodig = Math.max(0, onder + BOVEN_GROND - eye[1]);
  for (let q = 0.2; q < 0.9; q += 0.2) {
    const y = eye[1] + (target[1] - eye[1]) * q;
    const grond = grondOnder(
      path,
      eye[0] + (target[0] - eye[0]) * q,
      eye[2] + (target[2] - eye[2]) * q,
      y,
    );
    if (grond === null) continue;
    const tekort = grond + BOVEN_ZICHTLIJN - y;
    if (tekort > 0) nodig = Math.max(nodig, tekort / (1 - q));
  }
  nodig = Math.min(nodig, MEESTE_LIFT);
  const nu = lift.get(race) ?? 0;
  const tempo = nodig > nu ? 14 : 2.2;
  const nieuw = nu + (nodig - nu) * (1 - Math.exp(-tempo * (dt || 0.016)));
  lift.set(race, nieuw);
  eye[1] += nieuw;
}
