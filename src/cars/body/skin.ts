/**
 * The skin of a car while windows, lamps, seams and wheel arches are cut out of it. Only the +x half
 * exists; `toMesh` mirrors it. A cut is a function over the skin: a face is kept whole, left, or
 * divided where the function is zero, so that every outline runs as a clean line over the surface.
 */
import { V3, type Vec3 } from '../../core/base/math';
import type { MeshData } from '../../core/shapes/mesh';

/** A point of the skin. */
export interface SkinPoint {
  p: Vec3;
  n: Vec3;
  /** place around the top: 0 at the foot of the glasshouse, 1 in the middle; below it negative */
  s: number;
  /** the station along the car that the point belongs to; the ends bend away from it */
  z: number;
}

/** What a face is made of; decides which later cuts may touch it. */
export type SkinMaterial = 'lak' | 'glas' | 'trim' | 'licht' | 'kast';

export interface SkinFace {
  corners: SkinPoint[];
  stof: SkinMaterial;
  kleur: Vec3;
}

/** Positive inside. */
export type Cut = (q: SkinPoint) => number;

export type CarSkin = SkinFace[];

const mix = (a: number, b: number, t: number): number => a + (b - a) * t;
const mixVec = (a: Vec3, b: Vec3, t: number): Vec3 => [
  mix(a[0], b[0], t),
  mix(a[1], b[1], t),
  mix(a[2], b[2], t),
];

function between(a: SkinPoint, b: SkinPoint, t: number): SkinPoint {
  return {
    p: mixVec(a.p, b.p, t),
    n: V3.norm(mixVec(a.n, b.n, t)),
    s: mix(a.s, b.s, t),
    z: mix(a.z, b.z, t),
  };
}

/** Below this a corner counts as lying on the cut (m). */
const ON_THE_CUT = 1e-5;

/** The parts of a convex face inside and outside one cut. */
function splitFace(v: SkinFace, f: Cut): [SkinFace | null, SkinFace | null] {
  const w = v.corners.map((q) => {
    const g = f(q);
    return Math.abs(g) < ON_THE_CUT ? 0 : g;
  });
  if (w.every((g) => g >= 0)) return [v, null];
  if (w.every((g) => g <= 0)) return [null, v];
  const inner: SkinPoint[] = [];
  const outer: SkinPoint[] = [];
  v.corners.forEach((a, i) => {
    const j = (i + 1) % v.corners.length;
    const b = v.corners[j];
    if (w[i] >= 0) inner.push(a);
    if (w[i] <= 0) outer.push(a);
    if (w[i] * w[j] >= 0) return;
    // From the positive corner, so that both neighbours find the very same point.
    const fresh =
      w[i] > 0 ? between(a, b, w[i] / (w[i] - w[j])) : between(b, a, w[j] / (w[j] - w[i]));
    inner.push(fresh);
    outer.push(fresh);
  });
  return [
    { ...v, corners: inner },
    { ...v, corners: outer },
  ];
}

/** Whether a face lies outside one of the cuts as a whole. The last cuts are the coarse, quick ones. */
function outsideAny({ corners }: SkinFace, cuts: readonly Cut[]): boolean {
  for (let s = cuts.length - 1; s >= 0; s--) {
    let i = 0;
    while (i < corners.length && cuts[s](corners[i]) <= 0) i++;
    if (i === corners.length) return true;
  }
  return false;
}

/**
 * Takes the region inside all cuts out of the skin and returns it; the rest stays. Only faces of
 * the given materials are cut.
 */
export function takeOut(
  skin: CarSkin,
  cuts: readonly Cut[],
  fabrics: readonly SkinMaterial[] = ['lak'],
): CarSkin {
  const out: CarSkin = [];
  const rest: CarSkin = [];
  let stays = 0;
  for (const v of skin) {
    if (!fabrics.includes(v.stof) || outsideAny(v, cuts)) {
      skin[stays++] = v;
      continue;
    }
    let facePart: SkinFace | null = v;
    for (const f of cuts) {
      const [inner, outer]: [SkinFace | null, SkinFace | null] = splitFace(facePart, f);
      if (outer) rest.push(outer);
      facePart = inner;
      if (!facePart) break;
    }
    if (facePart) out.push(facePart);
  }
  skin.length = stays;
  for (const v of rest) skin.push(v);
  return out;
}

/** Gives the region inside all cuts another material and colour. */
export function repaint(
  skin: CarSkin,
  cuts: readonly Cut[],
  material: SkinMaterial,
  kleur: Vec3,
  fabrics?: readonly SkinMaterial[],
): void {
  for (const v of takeOut(skin, cuts, fabrics)) skin.push({ ...v, stof: material, kleur });
}

/** From which side an outline is laid on the skin. Its points are x, y; x, y; z, y; x, z. */
export type ViewSide = 'voor' | 'achter' | 'zij' | 'boven';
export type BodyOutline = readonly (readonly [number, number])[];

const PLANE_AXES: Record<ViewSide, readonly [number, number]> = {
  voor: [0, 1],
  achter: [0, 1],
  zij: [2, 1],
  boven: [0, 2],
};
/** Nose and tail begin this far from the middle of the car (m). */
const CAR_ENDS = 1.2;
/** What can be seen from each side: of the ends only the ends, not what faces that way elsewhere. */
const VISIBLE: Record<ViewSide, readonly Cut[]> = {
  voor: [(q) => q.p[2] - CAR_ENDS, (q) => q.n[2] - 0.1],
  achter: [(q) => -CAR_ENDS - q.p[2], (q) => -q.n[2] - 0.1],
  zij: [(q) => q.n[0] - 0.1],
  boven: [(q) => q.n[1] - 0.1],
};

/** The inside of a convex outline, `growth` metres larger all around. */
export function insideCuts(view: ViewSide, outline: BodyOutline, growth = 0): Cut[] {
  const [u, v] = PLANE_AXES[view];
  let area = 0;
  outline.forEach(([x, y], i) => {
    const [x2, y2] = outline[(i + 1) % outline.length];
    area += x * y2 - x2 * y;
  });
  const side = Math.sign(area);
  const sides = outline.map(([x, y], i): Cut => {
    const [x2, y2] = outline[(i + 1) % outline.length];
    const l = Math.hypot(x2 - x, y2 - y) * side;
    const [dx, dy] = [(x2 - x) / l, (y2 - y) / l];
    return ({ p }) => dx * (p[v] - y) - dy * (p[u] - x) + growth;
  });
  return [...sides, ...VISIBLE[view]];
}

/** The outline with its corners rounded off over a distance r. */
export function roundedOutline(outline: BodyOutline, r: number): BodyOutline {
  return outline.flatMap(([x, y], i) => {
    const to = ([x2, y2]: readonly [number, number]): [number, number] => {
      const l = Math.hypot(x2 - x, y2 - y);
      const t = Math.min(0.48, r / l);
      return [x + (x2 - x) * t, y + (y2 - y) * t];
    };
    const a = to(outline[(i + outline.length - 1) % outline.length]);
    const b = to(outline[(i + 1) % outline.length]);
    return [0, 1 / 3, 2 / 3, 1].map((t): [number, number] => [
      (1 - t) ** 2 * a[0] + 2 * t * (1 - t) * x + t * t * b[0],
      (1 - t) ** 2 * a[1] + 2 * t * (1 - t) * y + t * t * b[1],
    ]);
  });
}

export const circle = (x: number, y: number, r: number, ry = r): BodyOutline =>
  Array.from({ length: 20 }, (_, i) => [
    x + r * Math.cos((i / 20) * 2 * Math.PI),
    y + ry * Math.sin((i / 20) * 2 * Math.PI),
  ]);

/** A narrow band along a line of points. */
export function drawBand(
  skin: CarSkin,
  view: ViewSide,
  points: BodyOutline,
  width: number,
  material: SkinMaterial,
  colour: Vec3,
  fabrics?: readonly SkinMaterial[],
): void {
  for (let i = 0; i < points.length - 1; i++) {
    const [[x0, y0], [x1, y1]] = [points[i], points[i + 1]];
    const l = Math.hypot(x1 - x0, y1 - y0) / (width / 2);
    const [dx, dy] = [(x1 - x0) / l, (y1 - y0) / l];
    const strip: BodyOutline = [
      [x0 - dx - dy, y0 - dy + dx],
      [x1 + dx - dy, y1 + dy + dx],
      [x1 + dx + dy, y1 + dy - dx],
      [x0 - dx + dy, y0 - dy - dx],
    ];
    repaint(skin, insideCuts(view, strip), material, colour, fabrics);
  }
}

const pointKey = (q: SkinPoint): string =>
  `${Math.round(q.p[0] * 2e4)},${Math.round(q.p[1] * 2e4)},${Math.round(q.p[2] * 2e4)}`;

/** The edges around a region, each in the direction in which its face lists them. */
export function borderEdges(region: CarSkin): [SkinPoint, SkinPoint][] {
  const all = new Map<string, [SkinPoint, SkinPoint]>();
  for (const { corners } of region) {
    corners.forEach((a, i) => {
      const b = corners[(i + 1) % corners.length];
      const [ka, kb] = [pointKey(a), pointKey(b)];
      if (ka === kb) return;
      if (!all.delete(`${kb}|${ka}`)) all.set(`${ka}|${kb}`, [a, b]);
    });
  }
  return [...all.values()].filter(([a, b]) => a.p[0] > 1e-4 || b.p[0] > 1e-4);
}

/**
 * Sinks a region into the body: its faces move along `move`, and walls join them to the edge that
 * they left.
 */
export function sinkRegion(
  skin: CarSkin,
  region: CarSkin,
  move: (q: SkinPoint) => Vec3,
  material: SkinMaterial,
  ground: Vec3,
  wall: Vec3,
): void {
  const sunk = (q: SkinPoint): SkinPoint => {
    const [x, y, z] = move(q);
    return { ...q, p: [Math.max(0, q.p[0] + x), q.p[1] + y, q.p[2] + z] };
  };
  for (const [a, b] of borderEdges(region)) {
    const c = sunk(b);
    const d = sunk(a);
    const n = V3.norm(V3.cross(V3.sub(c.p, a.p), V3.sub(d.p, b.p)));
    const corners = [a, b, c, d].map((q) => ({ ...q, n }));
    skin.push({ corners, stof: material, kleur: wall });
  }
  const fresh = new Map<SkinPoint, SkinPoint>();
  const sinkOnce = (q: SkinPoint): SkinPoint => {
    let r = fresh.get(q);
    if (!r) fresh.set(q, (r = sunk(q)));
    return r;
  };
  for (const v of region)
    skin.push({ corners: v.corners.map(sinkOnce), stof: material, kleur: ground });
}

/** Both halves as triangles; faces of one colour share their corners. */
export function toMesh(m: MeshData, skin: CarSkin): void {
  const byColour = new Map<string, SkinFace[]>();
  for (const v of skin) {
    const k = v.kleur.join();
    const list = byColour.get(k);
    if (list) list.push(v);
    else byColour.set(k, [v]);
  }
  const first = m.p.length / 3;
  const begin = m.i.length;
  for (const faces of byColour.values()) {
    const numbers = new Map<SkinPoint, number>();
    for (const { corners, kleur } of faces) {
      const nrs = corners.map((q) => {
        let nr = numbers.get(q);
        if (nr === undefined) {
          numbers.set(q, (nr = m.p.length / 3));
          m.p.push(q.p[0], q.p[1], q.p[2]);
          m.n.push(q.n[0], q.n[1], q.n[2]);
          m.c.push(kleur[0], kleur[1], kleur[2]);
        }
        return nr;
      });
      for (let i = 1; i < nrs.length - 1; i++) m.i.push(nrs[0], nrs[i], nrs[i + 1]);
    }
  }
  const half = m.p.length / 3 - first;
  for (let o = first * 3, end = m.p.length; o < end; o += 3) {
    m.p.push(-m.p[o], m.p[o + 1], m.p[o + 2]);
    m.n.push(-m.n[o], m.n[o + 1], m.n[o + 2]);
    m.c.push(m.c[o], m.c[o + 1], m.c[o + 2]);
  }
  for (let t = begin, end = m.i.length; t < end; t += 3) {
    m.i.push(m.i[t] + half, m.i[t + 2] + half, m.i[t + 1] + half);
  }
}
