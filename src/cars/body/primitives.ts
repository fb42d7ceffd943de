import { mulc, V3, type Vec3 } from '../../core/math';
import { type MeshData, push3, push4, vlakNrm } from '../../core/mesh';

/**
 * Shapes that every car body is put together from. Car frame: +x to the car's left, y up from the
 * ground under the wheels, +z forward, metres. The order of a face's corners is left as given:
 * only its normal says what is outside, and car materials draw both faces.
 */

/** A point of a side view: z, y. */
export type ZijPunt = readonly [z: number, y: number];
/** A value along the car: z, value; in rising z. */
export type Knoop = readonly [z: number, waarde: number];

/** Full turn of the car shapes. */
const ROND = 6.2832;
/** Steps in which the length of a section's outline is measured. */
const OMTREK = 360;

/** A mesh record that may be built with fewer faces, for cars that are only seen from some way off. */
export interface Tekening extends MeshData {
  grof?: boolean;
}

/** A flat face with 3 or 4 corners, its normal turned away from `ref`. */
export function face(
  m: MeshData,
  a: Vec3,
  b: Vec3,
  c: Vec3,
  d: Vec3 | null,
  kleur: Vec3,
  ref: Vec3,
): void {
  // Corners needn't lie in one plane: the diagonals give the mean of the face.
  let n = d ? V3.norm(V3.cross(V3.sub(c, a), V3.sub(d, b))) : vlakNrm(a, b, c);
  const hoeken = d ? [a, b, c, d] : [a, b, c];
  const midden: Vec3 = [0, 0, 0];
  for (const h of hoeken) for (let k = 0; k < 3; k++) midden[k] += h[k] / hoeken.length;
  if (V3.dot(n, V3.sub(midden, ref)) < 0) n = [-n[0], -n[1], -n[2]];
  if (d) push4(m, a, b, c, d, n, kleur);
  else push3(m, a, b, c, n, kleur);
}

/** One cross-section of `loft`: a superellipse. */
export interface LoftSection {
  z: number;
  /** half width */
  w: number;
  /** half height */
  h: number;
  /** its centre */
  cy: number;
  cx?: number;
  /** exponent: 2 is an ellipse, larger is squarer */
  n?: number;
  /** no point lies below this height */
  flat?: number;
}

/** |v| to the power e, with the sign of v. */
const sp = (v: number, e: number): number => (v < 0 ? -1 : 1) * Math.abs(v) ** e;

/** `seg` points at equal distance along the section's outline, from +x over the top. */
function ring(s: LoftSection, seg: number): Vec3[] {
  const e = 2 / (s.n ?? 3.2);
  const px: number[] = [];
  const py: number[] = [];
  const weg: number[] = [];
  for (let q = 0; q <= OMTREK; q++) {
    const a = (q / OMTREK) * ROND;
    px.push(s.w * sp(Math.cos(a), e));
    py.push(s.h * sp(Math.sin(a), e));
    weg.push(q === 0 ? 0 : weg[q - 1] + Math.hypot(px[q] - px[q - 1], py[q] - py[q - 1]));
  }
  const punten: Vec3[] = [];
  let q = 0;
  for (let i = 0; i < seg; i++) {
    const doel = (i / seg) * weg[OMTREK];
    while (q < OMTREK - 1 && weg[q + 1] < doel) q++;
    const t = (doel - weg[q]) / (weg[q + 1] - weg[q] || 1e-6);
    const y = s.cy + py[q] + (py[q + 1] - py[q]) * t;
    const x = (s.cx ?? 0) + px[q] + (px[q + 1] - px[q]) * t;
    punten.push([x, s.flat === undefined ? y : Math.max(s.flat, y), s.z]);
  }
  return punten;
}

/** Colour of a face of band k: the angle on the section (0 at +x, a quarter turn on top), its place -1..1. */
export type LoftKleur = (hoek: number, k: number, xf: number, yf: number) => Vec3;

/** A closed skin through sections in rising z; `vol` faces go around it, a multiple of 4. The underside is darker. */
export function loft(
  m: Tekening,
  secties: readonly LoftSection[],
  vol: number,
  kleur: LoftKleur,
  achterKap?: Vec3,
  voorKap?: Vec3,
): void {
  const seg = m.grof ? 4 * Math.round((0.75 * vol) / 4) : vol;
  const ringen = secties.map((s) => ring(s, seg));
  const hart = (s: LoftSection): Vec3 => [s.cx ?? 0, s.cy, s.z];
  for (let k = 0; k < secties.length - 1; k++) {
    const s = secties[k];
    const [ax, ay, az] = hart(s);
    const [bx, by, bz] = hart(secties[k + 1]);
    const ref: Vec3 = [(ax + bx) / 2, (ay + by) / 2, (az + bz) / 2];
    for (let i = 0; i < seg; i++) {
      const j = (i + 1) % seg;
      const p = ringen[k][i];
      const q = ringen[k][j];
      const xf = ((p[0] + q[0]) / 2 - ax) / s.w;
      const yf = ((p[1] + q[1]) / 2 - ay) / s.h;
      const hoek = (Math.atan2(yf, xf) + ROND) % ROND;
      const licht = 0.62 + 0.38 * (0.5 + 0.5 * Math.sin(hoek));
      face(m, p, q, ringen[k + 1][j], ringen[k + 1][i], mulc(kleur(hoek, k, xf, yf), licht), ref);
    }
  }
  const kap = (nr: number, binnen: number, k?: Vec3) => {
    if (!k) return;
    const [x, y, z] = hart(secties[nr]);
    for (let i = 0; i < seg; i++) {
      face(m, [x, y, z], ringen[nr][i], ringen[nr][(i + 1) % seg], null, k, [x, y, z + binnen]);
    }
  };
  kap(0, 1, achterKap);
  kap(secties.length - 1, -1, voorKap);
}

/** A closed side view drawn out across the car, from x0 to x1. */
export function prisma(
  m: MeshData,
  punten: readonly ZijPunt[],
  x0: number,
  x1: number,
  kleur: Vec3,
  kleurZij: Vec3 = kleur,
): void {
  let cz = 0;
  let cy = 0;
  for (const [z, y] of punten) {
    cz += z / punten.length;
    cy += y / punten.length;
  }
  // Which way round the outline runs tells what is outside, also where it bends inward.
  const om = punten.reduce((som, [az, ay], i) => {
    const [bz, by] = punten[(i + 1) % punten.length];
    return som + az * by - bz * ay;
  }, 0);
  const kant = om > 0 ? 1 : -1;
  const donker = mulc(kleur, 0.7);
  punten.forEach(([az, ay], i) => {
    const [bz, by] = punten[(i + 1) % punten.length];
    const k = (ay + by) / 2 < cy ? donker : kleur;
    const binnen: Vec3 = [
      (x0 + x1) / 2,
      (ay + by) / 2 + kant * (bz - az),
      (az + bz) / 2 - kant * (by - ay),
    ];
    face(m, [x0, ay, az], [x1, ay, az], [x1, by, bz], [x0, by, bz], k, binnen);
    face(m, [x0, cy, cz], [x0, ay, az], [x0, by, bz], null, kleurZij, [x1, cy, cz]);
    face(m, [x1, cy, cz], [x1, ay, az], [x1, by, bz], null, kleurZij, [x0, cy, cz]);
  });
}

/** A closed tube along a line of points; a line that ends where it began is a ring. */
export function buis(
  m: Tekening,
  punten: readonly Vec3[],
  r: number,
  vol: number,
  kleur: Vec3,
): void {
  const zijden = m.grof ? Math.ceil(vol / 2) + 1 : vol;
  const eind = punten.length - 1;
  const rond = eind > 2 && Math.hypot(...V3.sub(punten[0], punten[eind])) < 1e-6;
  let u: Vec3 | null = null;
  const ringen = punten.map((p, k) => {
    const na = punten[k + 1] ?? (rond ? punten[1] : p);
    const voor = punten[k - 1] ?? (rond ? punten[eind - 1] : p);
    const t = V3.norm(V3.sub(na, voor));
    // Each ring stands as the one before it, so that the tube doesn't twist.
    const op: Vec3 = u ? V3.cross(u, t) : Math.abs(t[1]) > 0.9 ? [1, 0, 0] : [0, 1, 0];
    const dwars = V3.norm(V3.cross(t, op));
    u = dwars;
    const v = V3.cross(dwars, t);
    return Array.from({ length: zijden }, (_, i): Vec3 => {
      const a = (i / zijden) * ROND;
      const [c, s] = [r * Math.cos(a), r * Math.sin(a)];
      const punt = (x: 0 | 1 | 2): number => p[x] + dwars[x] * c + v[x] * s;
      return [punt(0), punt(1), punt(2)];
    });
  });
  for (let k = 0; k < eind; k++) {
    const [p, q] = [punten[k], punten[k + 1]];
    const ref: Vec3 = [(p[0] + q[0]) / 2, (p[1] + q[1]) / 2, (p[2] + q[2]) / 2];
    for (let i = 0; i < zijden; i++) {
      const j = (i + 1) % zijden;
      face(m, ringen[k][i], ringen[k][j], ringen[k + 1][j], ringen[k + 1][i], kleur, ref);
    }
  }
  if (rond) return;
  for (const [ring, ref] of [
    [ringen[0], punten[1]],
    [ringen[eind], punten[eind - 1]],
  ] as const) {
    for (let i = 2; i < zijden; i++) face(m, ring[0], ring[i - 1], ring[i], null, kleur, ref);
  }
}

/** A place along a wing: across the car, the leading edge, and the blade there. */
export interface BladSectie {
  x: number;
  y: number;
  z: number;
  /** depth from front to rear */
  koorde: number;
  /** how far the trailing edge points up (rad) */
  hoek: number;
}

/** Outline of a wing blade of depth 1, from the leading edge over the top and back below. */
const BLAD: readonly ZijPunt[] = [
  [0, 0],
  [0.04, 0.035],
  [0.14, 0.062],
  [0.34, 0.07],
  [0.66, 0.045],
  [1, 0.008],
  [1, -0.008],
  [0.62, 0.004],
  [0.3, 0.002],
  [0.08, -0.018],
];

/** The face of that outline that looks back. */
const ACHTERRAND = 5;

/** A wing through sections from one side to the other, closed at its ends. */
export function blad(m: MeshData, secties: readonly BladSectie[], kleur: Vec3): void {
  const ringen = secties.map(({ x, y, z, koorde, hoek }) => {
    const [c, s] = [Math.cos(hoek) * koorde, Math.sin(hoek) * koorde];
    return BLAD.map(([t, d]): Vec3 => [x, y + t * s + d * c, z - t * c + d * s]);
  });
  const hart = (r: readonly Vec3[]): Vec3 => [r[0][0], (r[3][1] + r[8][1]) / 2, r[3][2]];
  for (let k = 0; k < ringen.length - 1; k++) {
    const [p, q] = [ringen[k], ringen[k + 1]];
    for (let i = 0; i < BLAD.length; i++) {
      const j = (i + 1) % BLAD.length;
      const midden: Vec3 = [0, 0, 0];
      // The blade is thin: its own middle at this depth says which side is out.
      const t = (BLAD[i][0] + BLAD[j][0]) / 2 - (i === ACHTERRAND ? 0.1 : 0);
      const { y, z, koorde, hoek } = secties[k];
      midden[0] = (p[i][0] + q[i][0]) / 2;
      midden[1] = (y + secties[k + 1].y) / 2 + t * koorde * Math.sin(hoek) + 0.018 * koorde;
      midden[2] = (z + secties[k + 1].z) / 2 - t * koorde * Math.cos(hoek);
      face(m, p[i], p[j], q[j], q[i], kleur, midden);
    }
  }
  for (const [r, buur] of [
    [ringen[0], ringen[1]],
    [ringen[ringen.length - 1], ringen[ringen.length - 2]],
  ]) {
    const h = hart(r);
    for (let i = 0; i < r.length; i++)
      face(m, h, r[i], r[(i + 1) % r.length], null, kleur, hart(buur));
  }
}

/** The same loft with its sections closer together, so that its sides run smoothly. */
export function verfijn(secties: readonly LoftSection[], aantal: number): LoftSection[] {
  const langs = (v: (s: LoftSection) => number) => monotoon(secties.map((s): Knoop => [s.z, v(s)]));
  const [w, h, cy] = [langs((s) => s.w), langs((s) => s.h), langs((s) => s.cy)];
  const [cx, n] = [langs((s) => s.cx ?? 0), langs((s) => s.n ?? 3.2)];
  const flat = langs((s) => s.flat ?? s.cy - s.h);
  const [z0, z1] = [secties[0].z, secties[secties.length - 1].z];
  return Array.from({ length: aantal + 1 }, (_, i) => {
    const z = z0 + ((z1 - z0) * i) / aantal;
    return { z, w: w(z), h: h(z), cy: cy(z), cx: cx(z), n: n(z), flat: flat(z) };
  });
}

/**
 * A smooth curve through the points that never leaves the range of two neighbours, so that a
 * profile bulges nowhere between them (monotone cubic, after Fritsch and Carlson).
 */
export function monotoon(punten: readonly Knoop[]): (z: number) => number {
  const n = punten.length;
  const helling: number[] = [];
  for (let i = 0; i < n - 1; i++) {
    helling.push((punten[i + 1][1] - punten[i][1]) / (punten[i + 1][0] - punten[i][0]));
  }
  const raak = punten.map((_, i) => {
    const voor = helling[i - 1] ?? helling[0] ?? 0;
    const na = helling[i] ?? voor;
    if (i === 0 || i === n - 1) return i === 0 ? na : voor;
    return voor * na <= 0 ? 0 : (voor + na) / 2;
  });
  helling.forEach((d, k) => {
    if (d === 0) {
      raak[k] = raak[k + 1] = 0;
      return;
    }
    const rek = Math.hypot(raak[k] / d, raak[k + 1] / d);
    if (rek <= 3) return;
    raak[k] *= 3 / rek;
    raak[k + 1] *= 3 / rek;
  });
  return (z) => {
    if (z <= punten[0][0]) return punten[0][1];
    if (z >= punten[n - 1][0]) return punten[n - 1][1];
    let i = 0;
    while (punten[i + 1][0] < z) i++;
    const [z0, v0] = punten[i];
    const [z1, v1] = punten[i + 1];
    const h = z1 - z0;
    const t = (z - z0) / h;
    const t2 = t * t;
    const t3 = t2 * t;
    return (
      (2 * t3 - 3 * t2 + 1) * v0 +
      (t3 - 2 * t2 + t) * h * raak[i] +
      (3 * t2 - 2 * t3) * v1 +
      (t3 - t2) * h * raak[i + 1]
    );
  };
}
