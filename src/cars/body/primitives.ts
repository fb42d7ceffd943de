/**
 * Shapes that every car body is put together from. Car frame: +x to the car's left, y up from the
 * ground under the wheels, +z forward, metres. The order of a face's corners is left as given:
 * only its normal says what is outside, and car materials draw both faces.
 */
import { mulc, V3, type Vec3 } from '../../core/base/math';
import { type MeshData, push3, push4, vlakNrm } from '../../core/shapes/mesh';

/** A point of a side view: z, y. */
export type SidePoint = readonly [z: number, y: number];
/** A value along the car: z, value; in rising z. */
export type CurveKnot = readonly [z: number, waarde: number];

/** Full turn of the car shapes. */
const FULL_TURN = 6.2832;
/** Steps in which the length of a section's outline is measured. */
const OUTLINE_STEPS = 360;

/** A mesh record that may be built with fewer faces, for cars that are only seen from some way off. */
export interface DrawnMesh extends MeshData {
  coarse?: boolean;
}

/** A flat face with 3 or 4 corners, its normal turned away from `ref`. */
export function face(
  m: MeshData,
  a: Vec3,
  b: Vec3,
  c: Vec3,
  d: Vec3 | null,
  colour: Vec3,
  ref: Vec3,
): void {
  // Corners needn't lie in one plane: the diagonals give the mean of the face.
  let n = d ? V3.norm(V3.cross(V3.sub(c, a), V3.sub(d, b))) : vlakNrm(a, b, c);
  const corners = d ? [a, b, c, d] : [a, b, c];
  const middle: Vec3 = [0, 0, 0];
  for (const h of corners) for (let k = 0; k < 3; k++) middle[k] += h[k] / corners.length;
  if (V3.dot(n, V3.sub(middle, ref)) < 0) n = [-n[0], -n[1], -n[2]];
  if (d) push4(m, a, b, c, d, n, colour);
  else push3(m, a, b, c, n, colour);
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
  const dropped: number[] = [];
  for (let q = 0; q <= OUTLINE_STEPS; q++) {
    const a = (q / OUTLINE_STEPS) * FULL_TURN;
    px.push(s.w * sp(Math.cos(a), e));
    py.push(s.h * sp(Math.sin(a), e));
    dropped.push(q === 0 ? 0 : dropped[q - 1] + Math.hypot(px[q] - px[q - 1], py[q] - py[q - 1]));
  }
  const points: Vec3[] = [];
  let q = 0;
  for (let i = 0; i < seg; i++) {
    const target = (i / seg) * dropped[OUTLINE_STEPS];
    while (q < OUTLINE_STEPS - 1 && dropped[q + 1] < target) q++;
    const t = (target - dropped[q]) / (dropped[q + 1] - dropped[q] || 1e-6);
    const y = s.cy + py[q] + (py[q + 1] - py[q]) * t;
    const x = (s.cx ?? 0) + px[q] + (px[q + 1] - px[q]) * t;
    points.push([x, s.flat === undefined ? y : Math.max(s.flat, y), s.z]);
  }
  return points;
}

/** Colour of a face of band k: the angle on the section (0 at +x, a quarter turn on top), its place -1..1. */
export type LoftColour = (angle: number, k: number, xf: number, yf: number) => Vec3;

/** A closed skin through sections in rising z; `around` faces go around it, a multiple of 4. The underside is darker. */
export function loft(
  m: DrawnMesh,
  sections: readonly LoftSection[],
  around: number,
  colour: LoftColour,
  rearHood?: Vec3,
  frontHood?: Vec3,
): void {
  const seg = m.coarse ? 4 * Math.round((0.75 * around) / 4) : around;
  const rings = sections.map((s) => ring(s, seg));
  const centre = (s: LoftSection): Vec3 => [s.cx ?? 0, s.cy, s.z];
  for (let k = 0; k < sections.length - 1; k++) {
    const s = sections[k];
    const [ax, ay, az] = centre(s);
    const [bx, by, bz] = centre(sections[k + 1]);
    const ref: Vec3 = [(ax + bx) / 2, (ay + by) / 2, (az + bz) / 2];
    for (let i = 0; i < seg; i++) {
      const j = (i + 1) % seg;
      const p = rings[k][i];
      const q = rings[k][j];
      const xf = ((p[0] + q[0]) / 2 - ax) / s.w;
      const yf = ((p[1] + q[1]) / 2 - ay) / s.h;
      const angle = (Math.atan2(yf, xf) + FULL_TURN) % FULL_TURN;
      const light = 0.62 + 0.38 * (0.5 + 0.5 * Math.sin(angle));
      face(m, p, q, rings[k + 1][j], rings[k + 1][i], mulc(colour(angle, k, xf, yf), light), ref);
    }
  }
  const hood = (nr: number, inner: number, k?: Vec3) => {
    if (!k) return;
    const [x, y, z] = centre(sections[nr]);
    for (let i = 0; i < seg; i++) {
      face(m, [x, y, z], rings[nr][i], rings[nr][(i + 1) % seg], null, k, [x, y, z + inner]);
    }
  };
  hood(0, 1, rearHood);
  hood(sections.length - 1, -1, frontHood);
}

/** A closed side view drawn out across the car, from x0 to x1. */
export function prisma(
  m: MeshData,
  points: readonly SidePoint[],
  x0: number,
  x1: number,
  colour: Vec3,
  sideColour: Vec3 = colour,
): void {
  let cz = 0;
  let cy = 0;
  for (const [z, y] of points) {
    cz += z / points.length;
    cy += y / points.length;
  }
  // Which way round the outline runs tells what is outside, also where it bends inward.
  const around = points.reduce((sum, [az, ay], i) => {
    const [bz, by] = points[(i + 1) % points.length];
    return sum + az * by - bz * ay;
  }, 0);
  const side = around > 0 ? 1 : -1;
  const dark = mulc(colour, 0.7);
  points.forEach(([az, ay], i) => {
    const [bz, by] = points[(i + 1) % points.length];
    const k = (ay + by) / 2 < cy ? dark : colour;
    const inner: Vec3 = [
      (x0 + x1) / 2,
      (ay + by) / 2 + side * (bz - az),
      (az + bz) / 2 - side * (by - ay),
    ];
    face(m, [x0, ay, az], [x1, ay, az], [x1, by, bz], [x0, by, bz], k, inner);
    face(m, [x0, cy, cz], [x0, ay, az], [x0, by, bz], null, sideColour, [x1, cy, cz]);
    face(m, [x1, cy, cz], [x1, ay, az], [x1, by, bz], null, sideColour, [x0, cy, cz]);
  });
}

/** A closed tube along a line of points; a line that ends where it began is a ring. */
export function buis(
  m: DrawnMesh,
  points: readonly Vec3[],
  r: number,
  around: number,
  colour: Vec3,
): void {
  const sides = m.coarse ? Math.ceil(around / 2) + 1 : around;
  const end = points.length - 1;
  const round = end > 2 && Math.hypot(...V3.sub(points[0], points[end])) < 1e-6;
  let u: Vec3 | null = null;
  const rings = points.map((p, k) => {
    const na = points[k + 1] ?? (round ? points[1] : p);
    const front = points[k - 1] ?? (round ? points[end - 1] : p);
    const t = V3.norm(V3.sub(na, front));
    // Each ring stands as the one before it, so that the tube doesn't twist.
    const up: Vec3 = u ? V3.cross(u, t) : Math.abs(t[1]) > 0.9 ? [1, 0, 0] : [0, 1, 0];
    const across = V3.norm(V3.cross(t, up));
    u = across;
    const v = V3.cross(across, t);
    return Array.from({ length: sides }, (_, i): Vec3 => {
      const a = (i / sides) * FULL_TURN;
      const [c, s] = [r * Math.cos(a), r * Math.sin(a)];
      const point = (x: 0 | 1 | 2): number => p[x] + across[x] * c + v[x] * s;
      return [point(0), point(1), point(2)];
    });
  });
  for (let k = 0; k < end; k++) {
    const [p, q] = [points[k], points[k + 1]];
    const ref: Vec3 = [(p[0] + q[0]) / 2, (p[1] + q[1]) / 2, (p[2] + q[2]) / 2];
    for (let i = 0; i < sides; i++) {
      const j = (i + 1) % sides;
      face(m, rings[k][i], rings[k][j], rings[k + 1][j], rings[k + 1][i], colour, ref);
    }
  }
  if (round) return;
  for (const [ring, ref] of [
    [rings[0], points[1]],
    [rings[end], points[end - 1]],
  ] as const) {
    for (let i = 2; i < sides; i++) face(m, ring[0], ring[i - 1], ring[i], null, colour, ref);
  }
}

/** A place along a wing: across the car, the leading edge, and the blade there. */
export interface BladeSection {
  x: number;
  y: number;
  z: number;
  /** depth from front to rear */
  chord: number;
  /** how far the trailing edge points up (rad) */
  hoek: number;
}

/** Outline of a wing blade of depth 1, from the leading edge over the top and back below. */
const BLADE: readonly SidePoint[] = [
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
const TRAILING_FACE = 5;

/** A wing through sections from one side to the other, closed at its ends. */
export function wingBlade(m: MeshData, sections: readonly BladeSection[], colour: Vec3): void {
  const rings = sections.map(({ x, y, z, chord, hoek }) => {
    const [c, s] = [Math.cos(hoek) * chord, Math.sin(hoek) * chord];
    return BLADE.map(([t, d]): Vec3 => [x, y + t * s + d * c, z - t * c + d * s]);
  });
  const centre = (r: readonly Vec3[]): Vec3 => [r[0][0], (r[3][1] + r[8][1]) / 2, r[3][2]];
  for (let k = 0; k < rings.length - 1; k++) {
    const [p, q] = [rings[k], rings[k + 1]];
    for (let i = 0; i < BLADE.length; i++) {
      const j = (i + 1) % BLADE.length;
      const middle: Vec3 = [0, 0, 0];
      // The blade is thin: its own middle at this depth says which side is out.
      const t = (BLADE[i][0] + BLADE[j][0]) / 2 - (i === TRAILING_FACE ? 0.1 : 0);
      const { y, z, chord, hoek } = sections[k];
      middle[0] = (p[i][0] + q[i][0]) / 2;
      middle[1] = (y + sections[k + 1].y) / 2 + t * chord * Math.sin(hoek) + 0.018 * chord;
      middle[2] = (z + sections[k + 1].z) / 2 - t * chord * Math.cos(hoek);
      face(m, p[i], p[j], q[j], q[i], colour, middle);
    }
  }
  for (const [r, neighbour] of [
    [rings[0], rings[1]],
    [rings[rings.length - 1], rings[rings.length - 2]],
  ]) {
    const h = centre(r);
    for (let i = 0; i < r.length; i++)
      face(m, h, r[i], r[(i + 1) % r.length], null, colour, centre(neighbour));
  }
}

/** The same loft with its sections closer together, so that its sides run smoothly. */
export function refineLoft(sections: readonly LoftSection[], count: number): LoftSection[] {
  const along = (v: (s: LoftSection) => number) =>
    monotoon(sections.map((s): CurveKnot => [s.z, v(s)]));
  const [w, h, cy] = [along((s) => s.w), along((s) => s.h), along((s) => s.cy)];
  const [cx, n] = [along((s) => s.cx ?? 0), along((s) => s.n ?? 3.2)];
  const flat = along((s) => s.flat ?? s.cy - s.h);
  const [z0, z1] = [sections[0].z, sections[sections.length - 1].z];
  return Array.from({ length: count + 1 }, (_, i) => {
    const z = z0 + ((z1 - z0) * i) / count;
    return { z, w: w(z), h: h(z), cy: cy(z), cx: cx(z), n: n(z), flat: flat(z) };
  });
}

/**
 * A smooth curve through the points that never leaves the range of two neighbours, so that a
 * profile bulges nowhere between them (monotone cubic, after Fritsch and Carlson).
 */
export function monotoon(points: readonly CurveKnot[]): (z: number) => number {
  const n = points.length;
  const slope: number[] = [];
  for (let i = 0; i < n - 1; i++) {
    slope.push((points[i + 1][1] - points[i][1]) / (points[i + 1][0] - points[i][0]));
  }
  const touch = points.map((_, i) => {
    const front = slope[i - 1] ?? slope[0] ?? 0;
    const na = slope[i] ?? front;
    if (i === 0 || i === n - 1) return i === 0 ? na : front;
    return front * na <= 0 ? 0 : (front + na) / 2;
  });
  slope.forEach((d, k) => {
    if (d === 0) {
      touch[k] = touch[k + 1] = 0;
      return;
    }
    const stretch = Math.hypot(touch[k] / d, touch[k + 1] / d);
    if (stretch <= 3) return;
    touch[k] *= 3 / stretch;
    touch[k + 1] *= 3 / stretch;
  });
  return (z) => {
    if (z <= points[0][0]) return points[0][1];
    if (z >= points[n - 1][0]) return points[n - 1][1];
    let i = 0;
    while (points[i + 1][0] < z) i++;
    const [z0, v0] = points[i];
    const [z1, v1] = points[i + 1];
    const h = z1 - z0;
    const t = (z - z0) / h;
    const t2 = t * t;
    const t3 = t2 * t;
    return (
      (2 * t3 - 3 * t2 + 1) * v0 +
      (t3 - 2 * t2 + t) * h * touch[i] +
      (3 * t2 - 2 * t3) * v1 +
      (t3 - t2) * h * touch[i + 1]
    );
  };
}
