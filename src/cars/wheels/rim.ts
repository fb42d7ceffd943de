/** The shape of a rim: its barrel and its spokes. */
import * as THREE from 'three';
import { type LathePoint, lathe } from '../base/lathe';
import type { RimStyle, WheelOptions } from './rimstyles';

/** A point of the wheel's face as seen from outside: to the right and up (m). */
export type FacePoint = readonly [u: number, v: number];

/** Barrel and lip; `vlakX` is where the front of the spokes lies on the axle. */
export function maakVelgRand(
  o: WheelOptions,
  style: RimStyle,
  lipMat: THREE.Material,
  innerMat: THREE.Material,
): { groep: THREE.Group; vlakX: number } {
  const r0 = o.rimR;
  const lipX = o.hw - 0.004;
  const vlakX = lipX - style.diep;
  const step: LathePoint = [r0 - 0.024, vlakX - 0.01];
  const tonnes: LathePoint[] = [
    [r0 - 0.012, -o.hw + 0.02],
    [r0 + 0.006, -o.hw + 0.012],
    [r0 + 0.006, -o.hw + 0.026],
    [r0 - 0.018, -o.hw + 0.032],
    [r0 - 0.026, -0.2 * o.hw],
    [r0 - 0.04, 0.25 * o.hw],
    step,
  ];
  const edge: LathePoint[] = [
    step,
    [r0 - 0.02 - style.lip, vlakX],
    [r0 - 0.012 - 0.2 * style.lip, lipX - 0.006],
    [r0 - 0.004, lipX],
    [r0 + 0.008, lipX - 0.002],
    [r0 + 0.012, lipX - 0.016],
    [r0 - 0.004, lipX - 0.026],
  ];
  const groep = new THREE.Group();
  const round = (line: LathePoint[], m: THREE.Material, ...how: [number, number[]?]) =>
    groep.add(new THREE.Mesh(lathe(line, ...how), m));
  if (o.plain) {
    round(tonnes, innerMat, 14, [0, 4, 6]);
    round(edge, lipMat, 24, [1, 3, 5]);
  } else if (o.coarse) {
    round(tonnes, innerMat, 24, [0, 4, 6]);
    round(edge, lipMat, 36, [0, 1, 2, 3, 5]);
  } else {
    round(tonnes, innerMat, 64);
    round(inThirds(edge), lipMat, 128);
  }
  return { groep, vlakX };
}

/** Extra points on every span, so that the highlight keeps close to the edges of the lip. */
function inThirds(line: readonly LathePoint[]): LathePoint[] {
  const out: LathePoint[] = [];
  for (let i = 0; i < line.length - 1; i++) {
    const [r, x] = line[i];
    const [r1, x1] = line[i + 1];
    for (const t of [0, 1 / 3, 2 / 3]) out.push([r + (r1 - r) * t, x + (x1 - x) * t]);
  }
  out.push(line[line.length - 1]);
  return out;
}

/** Rounds a closed outline by cutting its corners. */
function chaikin(line: readonly FacePoint[], times: number): FacePoint[] {
  let out = [...line];
  for (let k = 0; k < times; k++) {
    const rounder: FacePoint[] = [];
    out.forEach(([au, av], i) => {
      const [bu, bv] = out[(i + 1) % out.length];
      rounder.push([0.75 * au + 0.25 * bu, 0.75 * av + 0.25 * bv]);
      rounder.push([0.25 * au + 0.75 * bu, 0.25 * av + 0.75 * bv]);
    });
    out = rounder;
  }
  return out;
}

const FULL_TURN = 2 * Math.PI;
const onArc = (r: number, a: number): FacePoint => [r * Math.cos(a), r * Math.sin(a)];

const circle = (r: number, n: number): FacePoint[] =>
  Array.from({ length: n }, (_, i) => onArc(r, (i / n) * FULL_TURN));

/** Rounded edge of the spokes: how deep it reaches and how far it stands out (m). */
const EDGE_DEPTH = 0.006;
const EDGE_WIDTH = 0.0035;

/** How far the face of a rim lies behind its rim at a distance from the axle (m). */
const dishDepth = (hollow: number, discR: number, r: number): number =>
  hollow * Math.max(0, 1 - r / discR) ** 1.4;

/** The disc that the spokes are cut from ends a little inside the rim. */
const discRadius = (o: WheelOptions): number => o.rimR - 0.018;

/** Where the front of the spokes lies on the axle at a distance from it, given that of the rim. */
export const spokeFrontX = (o: WheelOptions, style: RimStyle, faceX: number, r: number): number =>
  faceX - dishDepth(style.dish, discRadius(o), r);

/** The spokes, cut out of a disc. The front's rounded edge reaches 6 mm beyond `dikte`. */
export function maakSpaakvlak(
  o: WheelOptions,
  style: RimStyle,
  faceMat: THREE.Material,
  sideMat: THREE.Material,
): { groep: THREE.Group; dikte: number } {
  const dikte = style.aero ? 0.012 : 0.026;
  const discR = discRadius(o);
  const groep = new THREE.Group();
  const times = o.coarse ? (o.plain || style.spaken > 8 ? 0 : 1) : 2;
  const n = o.plain ? 24 : o.coarse ? 36 : 96;
  const plate = (edge: readonly FacePoint[], holes: readonly (readonly FacePoint[])[]) => {
    const geo = cutPlate(edge, holes, {
      thickness: dikte,
      steps: o.coarse ? 0 : 3,
      hollow: style.dish,
      discR,
    });
    groep.add(new THREE.Mesh(geo, [faceMat, sideMat]));
  };
  if (style.mesh) {
    plate(circle(discR, n), [circle(discR - 0.022, n)]);
    plate(circle(0.1, n / 2), []);
    crossBars(groep, style, discR, dikte, faceMat, sideMat);
  } else {
    const fine = o.plain ? 0.25 : o.coarse ? 0.4 : 1;
    const holes = style.aero ? coolingSlots(style, discR, fine) : openings(style, discR, fine);
    plate(
      circle(discR, n),
      holes.map((g) => chaikin(g, times)),
    );
  }
  return { groep, dikte };
}

/** Slot along a spoke; its half width grows from the first to the second value. */
function slot(
  a: number,
  r0: number,
  r1: number,
  w0: number,
  w1: number,
  twist: (r: number) => number,
  fine: number,
): FacePoint[] {
  const n = Math.round(10 * fine);
  const line: FacePoint[] = [];
  const side = (i: number, s: number) => {
    const t = i / n;
    const r = r0 + (r1 - r0) * t;
    line.push(onArc(r, a + s * Math.asin((w0 + (w1 - w0) * t) / r) + twist(r)));
  };
  for (let i = 0; i <= n; i++) side(i, 1);
  for (let i = n; i >= 0; i--) side(i, -1);
  return line;
}

const coolingSlots = (style: RimStyle, discR: number, fine: number): FacePoint[][] =>
  Array.from({ length: style.spaken }, (_, k) =>
    slot((FULL_TURN * (k + 0.5)) / style.spaken, 0.16, discR - 0.03, 0.008, 0.016, () => 0, fine),
  );

/** The openings between the spokes, and the slots in them. */
function openings(style: RimStyle, discR: number, fine: number): FacePoint[][] {
  const [w0, w1] = style.breed ?? [0.03, 0.03];
  const n = style.spaken;
  // At least 28 % of every pitch stays open.
  const most = Math.sin((0.72 * Math.PI) / n);
  const ro = discR - 0.014;
  const ri = Math.max(0.085, w0 / most);
  const along = (r: number) => (r - ri) / (ro - ri);
  const half = (r: number) => Math.min(w0 + (w1 - w0) * along(r), r * most);
  const edge = (r: number) => Math.asin(Math.min(0.9, half(r) / r));
  const twist = (r: number) => (style.twist ?? 0) * along(r) ** 2;
  const holes: FacePoint[][] = [];
  const steps = Math.round(12 * fine);
  for (let k = 0; k < n; k++) {
    const a0 = (FULL_TURN * k) / n;
    const a1 = (FULL_TURN * (k + 1)) / n;
    const opening: FacePoint[] = [];
    const alongSpoke = (i: number, a: number, s: number) => {
      const r = ri + ((ro - ri) * i) / steps;
      opening.push(onArc(r, a + s * edge(r) + twist(r)));
    };
    const arc = (r: number, pieces: number, back: boolean) => {
      const from = a0 + edge(r);
      const end = a1 - edge(r);
      for (let i = 1; i < pieces; i++) {
        const t = back ? 1 - i / pieces : i / pieces;
        opening.push(onArc(r, from + (end - from) * t + twist(r)));
      }
    };
    for (let i = 0; i <= steps; i++) alongSpoke(i, a0, 1);
    arc(ro, Math.round(8 * fine), false);
    for (let i = steps; i >= 0; i--) alongSpoke(i, a1, -1);
    arc(ri, Math.round(6 * fine), true);
    holes.push(opening);
    if (style.split) holes.push(slot(a0, 0.12, ro - 0.03, 0.002, 0.007, twist, fine));
    if (style.y) {
      holes.push(slot(a0, ri + 0.42 * (ro - ri), ro - 0.02, 0.002, 0.62 * half(ro), twist, fine));
    }
  }
  return holes;
}

/** Bars that cross on their way from the hub to the rim. */
function crossBars(
  group: THREE.Group,
  style: RimStyle,
  discR: number,
  thickness: number,
  faceMat: THREE.Material,
  sideMat: THREE.Material,
): void {
  const x = 0.6 * thickness - 0.4 * style.dish;
  for (let m = 0; m < style.spaken; m++) {
    const a0 = (FULL_TURN * m) / style.spaken;
    for (const s of [-1, 1]) {
      const [au, av] = onArc(0.09, a0);
      const [bu, bv] = onArc(discR - 0.02, a0 + (s * 1.6 * Math.PI) / style.spaken);
      const lengte = Math.hypot(bu - au, bv - av);
      const bar = new THREE.Mesh(new THREE.BoxGeometry(0.016, 0.018, lengte), [
        faceMat,
        ...Array<THREE.Material>(5).fill(sideMat),
      ]);
      // The face's u axis runs toward -z.
      bar.position.set(x + (s > 0 ? 0.004 : 0), (av + bv) / 2, -(au + bu) / 2);
      bar.rotation.x = Math.atan2(bv - av, bu - au);
      group.add(bar);
    }
  }
}

interface PlateOptions {
  thickness: number;
  /** steps of the rounded edge; 0 leaves it sharp, and the plate without a back */
  steps: number;
  /** how far the middle is pressed in, and the radius at which that begins */
  hollow: number;
  discR: number;
}

/**
 * A plate cut from an outline with holes, its front toward +x with rounded edges. Material 0 is the
 * front and the back, material 1 the edges.
 */
function cutPlate(
  edge: readonly FacePoint[],
  holes: readonly (readonly FacePoint[])[],
  p: PlateOptions,
): THREE.BufferGeometry {
  const vec = (line: readonly FacePoint[]) => line.map(([u, v]) => new THREE.Vector2(u, v));
  // The solid lies to the left of every outline.
  const lines = [edge, ...holes].map(vec);
  lines.forEach((line, i) => {
    if (THREE.ShapeUtils.isClockWise(line) === (i === 0)) line.reverse();
  });
  const count = lines.reduce((sum, l) => sum + l.length, 0);
  const rings = p.steps + 2;
  const place = new Float32Array(3 * count * (2 + rings));
  const normal = new Float32Array(place.length);
  const triangles: number[] = [];
  let nr = 0;
  const point = (u: number, v: number, x: number, now: number, nv: number, nx: number) => {
    const r = Math.hypot(u, v) || 1e-6;
    const beyond = Math.max(0, 1 - r / p.discR);
    // A pressed-in surface leans toward the middle.
    const slope = beyond > 0 ? ((-1.4 * p.hollow) / p.discR) * beyond ** 0.4 * nx : 0;
    const mu = now + (slope * u) / r;
    const mv = nv + (slope * v) / r;
    const l = Math.hypot(mu, mv, nx) || 1;
    place.set([x - dishDepth(p.hollow, p.discR, r), v, -u], 3 * nr);
    normal.set([nx / l, mv / l, -mu / l], 3 * nr);
    return nr++;
  };

  // Outward directions at the corners, long enough to keep the edge's width around them.
  const out = lines.map((line) =>
    line.map((b, i) => {
      const a = line[(i + line.length - 1) % line.length];
      const c = line[(i + 1) % line.length];
      const n1 = new THREE.Vector2(b.y - a.y, a.x - b.x).normalize();
      const n2 = new THREE.Vector2(c.y - b.y, b.x - c.x).normalize();
      return n1.add(n2).normalize();
    }),
  );

  const hoods = THREE.ShapeUtils.triangulateShape(lines[0], lines.slice(1));
  const front = nr;
  for (const line of lines)
    for (const q of line) point(q.x, q.y, p.thickness + EDGE_DEPTH, 0, 0, 1);
  const behind = nr;
  lines.forEach((line, k) => {
    line.forEach((q, i) => {
      const n = out[k][i];
      point(q.x + EDGE_WIDTH * n.x, q.y + EDGE_WIDTH * n.y, 0, 0, 0, -1);
    });
  });
  for (const [a, b, c] of hoods) {
    triangles.push(front + a, front + b, front + c);
    if (p.steps) triangles.push(behind + a, behind + c, behind + b);
  }
  const hoodLength = triangles.length;

  lines.forEach((line, k) => {
    const begin = nr;
    for (let ring = 0; ring < rings; ring++) {
      const angle = p.steps ? (Math.min(1, ring / p.steps) * Math.PI) / 2 : Math.PI / 2;
      const frontX = p.thickness + EDGE_DEPTH * (p.steps ? Math.cos(angle) : 1);
      const x = ring > p.steps ? 0 : frontX;
      const outer = Math.sin(angle);
      line.forEach((q, i) => {
        const n = out[k][i];
        const d = p.steps ? EDGE_WIDTH * outer : 0;
        point(q.x + d * n.x, q.y + d * n.y, x, n.x * outer, n.y * outer, Math.cos(angle));
      });
    }
    const m = line.length;
    for (let ring = 0; ring < rings - 1; ring++) {
      for (let i = 0; i < m; i++) {
        const a = begin + ring * m + i;
        const b = begin + ring * m + ((i + 1) % m);
        triangles.push(a, a + m, b, b, a + m, b + m);
      }
    }
  });

  const geo = new THREE.BufferGeometry();
  geo.setAttribute('position', new THREE.BufferAttribute(place, 3));
  geo.setAttribute('normal', new THREE.BufferAttribute(normal, 3));
  geo.setIndex(triangles);
  geo.addGroup(0, hoodLength, 0);
  geo.addGroup(hoodLength, triangles.length - hoodLength, 1);
  return geo;
}
