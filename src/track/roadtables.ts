import { clamp, mixc, mulc, smooth01, type Vec3 } from '../core/math';
import type { MeshData } from '../core/mesh';
import { fbm, vnoise } from '../core/noise';
import { GRASS_W, KERB_W, ROAD_HALF } from './circuits';
import type { PathSample, Theme, TrackPath } from './types';

/** Edge of the driving space (m). */
export const RAND = ROAD_HALF + KERB_W;
/** Where the verge of a free road ends (m). */
export const BERM = RAND + GRASS_W;

/** The guardrail, 1 m outside the farthest that a car's middle may go, and ground to stand on (m). */
export const RAIL = RAND + 4.4;
export const RAIL_VOET = RAIL + 0.7;

/** A road more than this lower is passed over on a bridge (m). */
const ONDERDOOR = 3.5;
/** A lower road within this distance of the centre line needs a bridge; farther off a wall does (m). */
const BRUG_BEREIK = 20;
/** How far other stretches of road are looked for (m). */
const ZICHT = 34;

export const kring = (i: number, n: number): number => ((i % n) + n) % n;
const apart = (i: number, j: number, n: number): number =>
  Math.min(Math.abs(i - j), n - Math.abs(i - j));

/** Whether the last sample joins the first; a stunt track may be open. */
export function isRond({ samples }: Pick<TrackPath, 'samples'>): boolean {
  const a = samples[samples.length - 1];
  return Math.hypot(a.x - samples[0].x, a.z - samples[0].z) < 12;
}

/** Lateral offset of the racing line at sample i: outside before a bend, inside at its apex (m). */
export function idealeLijn({ samples }: Pick<TrackPath, 'samples'>, i: number): number {
  const n = samples.length;
  return clamp(16 * samples[(i + 8) % n].turn - 30 * samples[(i + 2) % n].turn, -4, 4);
}

/** How much the road at sample i is braked on: 1 just before a sharp bend. */
export function remzone(samples: readonly PathSample[], i: number): number {
  const n = samples.length;
  let top = 0;
  for (let k = 3; k <= 15; k++) top = Math.max(top, Math.abs(samples[(i + k) % n].turn));
  return smooth01(0.08, 0.16, top) * (Math.abs(samples[i].turn) < 0.05 ? 1 : 0.4);
}

/** Colour of the grass verge at a sample. */
export function grasKleur(theme: Theme, { x, z }: { x: number; z: number }): Vec3 {
  const vlek = fbm(x / 45, z / 45, 31, 3);
  return mulc(mixc(theme.grass[0], theme.grass[1], vlek), 0.94 + 0.08 * vnoise(x / 7, z / 7, 77));
}

/** Calls `bezoek` for every sample within `ZICHT` of sample i, itself included. */
function burenVan(s: readonly PathSample[]): (i: number, bezoek: (j: number) => void) => void {
  const cellen = new Map<number, number[]>();
  const sleutel = (x: number, z: number) =>
    (Math.floor(x / ZICHT) + 32768) * 65536 + Math.floor(z / ZICHT) + 32768;
  s.forEach((p, i) => {
    const k = sleutel(p.x, p.z);
    const cel = cellen.get(k);
    if (cel) cel.push(i);
    else cellen.set(k, [i]);
  });
  return (i, bezoek) => {
    const p = s[i];
    const hier = sleutel(p.x, p.z);
    for (let a = -1; a <= 1; a++) {
      for (let b = -1; b <= 1; b++) {
        for (const j of cellen.get(hier + a * 65536 + b) ?? []) {
          if ((s[j].x - p.x) ** 2 + (s[j].z - p.z) ** 2 < ZICHT * ZICHT) bezoek(j);
        }
      }
    }
  };
}

/** Per sample the height of a road that passes beneath, or null. There the road is a bridge. */
export function bruggen({ samples: s }: Pick<TrackPath, 'samples'>): (number | null)[] {
  const buren = burenVan(s);
  return s.map((p, i) => {
    let onder = -1;
    buren(i, (j) => {
      if (s[j].y >= p.y - ONDERDOOR || apart(i, j, s.length) < 15) return;
      if (Math.hypot(s[j].x - p.x, s[j].z - p.z) >= BRUG_BEREIK) return;
      if (onder < 0 || j < onder) onder = j;
    });
    return onder < 0 ? null : s[onder].y;
  });
}

/**
 * Room beside every sample before another stretch of road is nearer, on the side of `right` and on
 * the other (m from the centre line). Inside a tight bend that is the middle of the bend.
 */
export function zijruimte(
  { samples: s }: Pick<TrackPath, 'samples'>,
  brug: readonly (number | null)[],
): [Float64Array, Float64Array] {
  const n = s.length;
  const links = new Float64Array(n).fill(99);
  const rechts = new Float64Array(n).fill(99);
  const buren = burenVan(s);
  for (let i = 0; i < n; i++) {
    const p = s[i];
    buren(i, (j) => {
      if (apart(i, j, n) < 2) return;
      const q = s[j];
      // what passes over or under leaves the sides alone
      if (q.y > p.y + ONDERDOOR || (brug[i] !== null && q.y < p.y - ONDERDOOR)) return;
      const dx = q.x - p.x;
      const dz = q.z - p.z;
      const lat = dx * p.right[0] + dz * p.right[2];
      const d2 = dx * dx + dz * dz;
      // halfway between the two, but never less than the guardrail needs while that keeps clear of
      // the other road; around its own bend a verge may fold over a little
      const rail =
        apart(i, j, n) < 15 ? RAIL_VOET : Math.min(RAIL_VOET, Math.sqrt(d2) - RAND - 0.8);
      const ruimte = Math.max(rail, d2 / (2 * Math.abs(lat) + 1e-9));
      const kant = lat > 0 ? links : rechts;
      if (ruimte < kant[i]) kant[i] = ruimte;
    });
  }
  return [links, rechts];
}

/** A line across the road, on which the corners of strips lie. */
export interface Dwars {
  x: number;
  y: number;
  z: number;
  right: Vec3;
  /** height gained per metre driven */
  helling: number;
}

export function dwarslijnen(s: readonly PathSample[], rond: boolean): Dwars[] {
  const n = s.length;
  return s.map(({ x, y, z, right }, i) => {
    const a = s[rond ? kring(i - 1, n) : Math.max(0, i - 1)];
    const b = s[rond ? (i + 1) % n : Math.min(n - 1, i + 1)];
    return { x, y, z, right, helling: (b.y - a.y) / (Math.hypot(b.x - a.x, b.z - a.z) || 1) };
  });
}

/** Between two lines. `right` gets a little shorter in a bend: edges stay straight from a to b. */
export function tussenlijn(a: Dwars, b: Dwars, t: number): Dwars {
  const op = (p: number, q: number) => p + (q - p) * t;
  return {
    x: op(a.x, b.x),
    y: op(a.y, b.y),
    z: op(a.z, b.z),
    right: [op(a.right[0], b.right[0]), 0, op(a.right[2], b.right[2])],
    helling: op(a.helling, b.helling),
  };
}

/** One end of a strip: offset and height above the road of both its edges (m), and their colours. */
export type Snede = [o0: number, h0: number, o1: number, h1: number, c0: Vec3, c1: Vec3];

/**
 * A strip along the road. Its normals follow the slope of the road at either end, so that strips in
 * a row are shaded as one surface. They point up, and on an upright strip away from the road; with
 * `buiten` given (the sign of its offsets) a strip that rises faces the road.
 */
export function strook(
  m: MeshData,
  p: Dwars,
  q: Dwars,
  a: Snede,
  b: Snede,
  buiten = Math.sign(a[2] - a[0] + b[2] - b[0]) || Math.sign(a[0]),
): void {
  const v = m.p.length / 3;
  hoeken(m, p, a, buiten);
  hoeken(m, q, b, buiten);
  if (buiten > 0) m.i.push(v, v + 3, v + 1, v, v + 2, v + 3);
  else m.i.push(v, v + 1, v + 3, v, v + 3, v + 2);
}

function hoeken(m: MeshData, p: Dwars, [o0, h0, o1, h1, c0, c1]: Snede, buiten: number): void {
  const [rx, , rz] = p.right;
  m.p.push(p.x + rx * o0, p.y + h0, p.z + rz * o0, p.x + rx * o1, p.y + h1, p.z + rz * o1);
  m.c.push(c0[0], c0[1], c0[2], c1[0], c1[1], c1[2]);
  // the driving direction (-rz, helling, rx) times the way across the strip (rx l, d, rz l)
  const l = (o1 - o0) * buiten;
  const d = (h1 - h0) * buiten;
  const nx = p.helling * rz * l - rx * d;
  const nz = -rz * d - p.helling * rx * l;
  m.n.push(nx, l, nz, nx, l, nz);
}
