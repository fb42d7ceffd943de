/** Decals: pictures that follow a body's surface, as start numbers and stickers do. */
import * as THREE from 'three';
import { guarded } from '../../core/base/guard';
import { V3, type Vec3 } from '../../core/base/math';
import { canvasTex } from '../../core/shapes/canvas';
import { shareMaterial } from '../../core/shapes/release';

/**
 * Decals: pictures projected onto a car's body as by a slide projector. Each is a thin mesh that
 * hugs the surface, in the body's own frame: +x left, y up, +z forward (m).
 */
export interface DecalOptions {
  /** how deep the picture reaches along the projection (m); 0.9 of its larger side when absent */
  diep?: number;
  /** how far a face must look at the projector: 1 straight on, 0 seen edge-on */
  minFacing?: number;
  /** also on glass, grille, lamps and trim */
  ookNietLak?: boolean;
  /** mirrors the picture */
  spiegel?: boolean;
  /** height above the surface (m) */
  offset?: number;
}

/** Half the width of the seam between a body's mirrored halves, which a ray may slip through (m). */
const SEAM = 0.001;
const FAR = 12;

type NumberList = { getX(i: number): number };

/** The paint mask of a body, where it has one: 1 on painted corners. */
const paintMaskOf = (body: THREE.Mesh): NumberList | undefined => body.geometry.getAttribute('lak');

/** Where a ray lands on a body, or null. Unpainted parts are passed through unless allowed. */
export function decalRaak(
  body: THREE.Mesh,
  from: Vec3,
  direction: Vec3,
  ookNietLak = false,
): THREE.Vector3 | null {
  const [dx, dy, dz] = V3.norm(direction);
  const ox = Math.abs(from[0]) < SEAM ? 1.3 * SEAM : from[0];
  const [, oy, oz] = from;
  const { position } = body.geometry.attributes;
  const p = position.array;
  const index = body.geometry.index;
  const paint = ookNietLak ? undefined : paintMaskOf(body);
  let best = FAR;
  const count = index ? index.count : position.count;
  for (let i = 0; i < count; i += 3) {
    const ia = index ? index.array[i] : i;
    const ib = index ? index.array[i + 1] : i + 1;
    const [a, b, c] = [3 * ia, 3 * ib, 3 * (index ? index.array[i + 2] : i + 2)];
    const ux = p[b] - p[a];
    const uy = p[b + 1] - p[a + 1];
    const uz = p[b + 2] - p[a + 2];
    const vx = p[c] - p[a];
    const vy = p[c + 1] - p[a + 1];
    const vz = p[c + 2] - p[a + 2];
    const hx = dy * vz - dz * vy;
    const hy = dz * vx - dx * vz;
    const hz = dx * vy - dy * vx;
    const det = ux * hx + uy * hy + uz * hz;
    if (det === 0) continue;
    const sx = ox - p[a];
    const sy = oy - p[a + 1];
    const sz = oz - p[a + 2];
    const u = (sx * hx + sy * hy + sz * hz) / det;
    if (u < 0 || u > 1) continue;
    const qx = sy * uz - sz * uy;
    const qy = sz * ux - sx * uz;
    const qz = sx * uy - sy * ux;
    const v = (dx * qx + dy * qy + dz * qz) / det;
    if (v < 0 || u + v > 1) continue;
    const t = (vx * qx + vy * qy + vz * qz) / det;
    if (t <= 0 || t >= best) continue;
    if (paint && paint.getX(ia) < 0.5 && paint.getX(ib) < 0.5) continue;
    best = t;
  }
  if (best === FAR) return null;
  return new THREE.Vector3(ox + dx * best, oy + dy * best, oz + dz * best);
}

/**
 * What bodies of one design share: what was found on one of them fits the others. A part more or
 * less, or another fineness, is another number of corners.
 */
export const designKey = (body: THREE.Mesh, type: string): string =>
  `${type} ${body.geometry.attributes.position.count}`;

/** Whether a triangle lies to one side of a box around a point: most of a body does. */
export function liesOutside(
  { index, attributes }: THREE.BufferGeometry,
  t: number,
  middle: THREE.Vector3,
  half: number,
): boolean {
  const p = attributes.position.array;
  const a = 3 * (index ? index.array[t] : t);
  const b = 3 * (index ? index.array[t + 1] : t + 1);
  const c = 3 * (index ? index.array[t + 2] : t + 2);
  for (let axis = 2; axis >= 0; axis--) {
    const m = axis === 2 ? middle.z : axis === 1 ? middle.y : middle.x;
    const [x, y, z] = [p[a + axis] - m, p[b + axis] - m, p[c + axis] - m];
    if ((x > half && y > half && z > half) || (x < -half && y < -half && z < -half)) return true;
  }
  return false;
}

/** A corner in the projector's frame, then its normal in the body's. */
type DecalCorner = [x: number, y: number, z: number, nx: number, ny: number, nz: number];

/** The part of a polygon with kant * corner[as] at most `limit`. */
function clipPolygon(
  p: readonly DecalCorner[],
  axis: 0 | 1 | 2,
  side: 1 | -1,
  limit: number,
): DecalCorner[] {
  const out: DecalCorner[] = [];
  for (let i = 0; i < p.length; i++) {
    const a = p[i];
    const b = p[(i + 1) % p.length];
    const da = limit - side * a[axis];
    const db = limit - side * b[axis];
    if (da >= 0) out.push(a);
    if (da >= 0 === db >= 0) continue;
    const t = da / (da - db);
    const valueAt = (k: number): number => a[k] + (b[k] - a[k]) * t;
    out.push([valueAt(0), valueAt(1), valueAt(2), valueAt(3), valueAt(4), valueAt(5)]);
  }
  return out;
}

/** Twice the area that a polygon covers in the picture; positive when it runs anticlockwise. */
const signedArea = (p: readonly DecalCorner[]): number =>
  p.reduce((sum, a, i) => {
    const b = p[(i + 1) % p.length];
    return sum + a[0] * b[1] - b[0] * a[1];
  }, 0);

/** The surface of a body inside a box around a point, lifted off it, or null when there is none. */
export function maakDecalGeo(
  body: THREE.Mesh,
  middle: THREE.Vector3,
  direction: Vec3,
  above: Vec3,
  w: number,
  h: number,
  depth: number,
  { minFacing = 0.12, ookNietLak = false, spiegel = false, offset = 0.0035 }: DecalOptions = {},
): THREE.BufferGeometry | null {
  const { position, normal } = body.geometry.attributes;
  const index = body.geometry.index;
  const paint = ookNietLak ? undefined : paintMaskOf(body);
  const z = new THREE.Vector3(...direction).normalize().negate();
  const x = new THREE.Vector3(...above).cross(z).normalize();
  const y = new THREE.Vector3().crossVectors(z, x);
  if (spiegel) x.negate();

  const half = [w / 2, h / 2, depth / 2] as const;
  const places: number[] = [];
  const normals: number[] = [];
  const uvs: number[] = [];
  const p = new THREE.Vector3();
  const n = new THREE.Vector3();
  const place = (q: DecalCorner): void => {
    n.set(q[3], q[4], q[5]).normalize();
    normals.push(n.x, n.y, n.z);
    p.copy(middle).addScaledVector(x, q[0]).addScaledVector(y, q[1]).addScaledVector(z, q[2]);
    p.addScaledVector(n, offset);
    places.push(p.x, p.y, p.z);
    uvs.push(q[0] / w + 0.5, q[1] / h + 0.5);
  };

  const count = index ? index.count : position.count;
  const radius = Math.hypot(...half);
  for (let t = 0; t < count; t += 3) {
    if (liesOutside(body.geometry, t, middle, radius)) continue;
    const triangle: DecalCorner[] = [];
    let painted = 0;
    for (let k = 0; k < 3; k++) {
      const i = index ? index.getX(t + k) : t + k;
      painted += paint ? paint.getX(i) : 1;
      p.fromBufferAttribute(position, i).sub(middle);
      n.fromBufferAttribute(normal, i);
      triangle.push([p.dot(x), p.dot(y), p.dot(z), n.x, n.y, n.z]);
    }
    if (painted < 1.5) continue;
    if (
      half.some(
        (g, axis) => triangle.every((q) => q[axis] > g) || triangle.every((q) => q[axis] < -g),
      )
    )
      continue;
    const looks = triangle.reduce((s, q) => s + q[3] * z.x + q[4] * z.y + q[5] * z.z, 0) / 3;
    if (looks < minFacing) continue;
    let piece = triangle;
    for (const axis of [0, 1, 2] as const) {
      piece = clipPolygon(clipPolygon(piece, axis, 1, half[axis]), axis, -1, half[axis]);
    }
    // Bodies don't care which way round a face is wound; decals are seen from the projector's side.
    if (signedArea(piece) > 0 === spiegel) piece.reverse();
    for (let k = 1; k < piece.length - 1; k++) {
      place(piece[0]);
      place(piece[k]);
      place(piece[k + 1]);
    }
  }
  if (!places.length) return null;
  const geo = new THREE.BufferGeometry();
  geo.setAttribute('position', new THREE.Float32BufferAttribute(places, 3));
  geo.setAttribute('normal', new THREE.Float32BufferAttribute(normals, 3));
  geo.setAttribute('uv', new THREE.Float32BufferAttribute(uvs, 2));
  return geo;
}

/**
 * Projects a picture of w by h metres onto a body, from a point outside it. The decal becomes a
 * child of the body; null when nothing fitting is hit.
 */
export function plakDecal(
  body: THREE.Mesh,
  from: Vec3,
  direction: Vec3,
  above: Vec3,
  w: number,
  h: number,
  material: THREE.Material,
  options: DecalOptions = {},
): THREE.Mesh | null {
  const middle = decalRaak(body, from, direction, options.ookNietLak);
  if (!middle) return null;
  const depth = options.diep ?? 0.9 * Math.max(w, h);
  const geo = maakDecalGeo(body, middle, direction, above, w, h, depth, options);
  if (!geo) return null;
  return hangDecal(body, geo, material);
}

/** Hangs a decal's surface on its body. */
export function hangDecal(
  body: THREE.Mesh,
  geo: THREE.BufferGeometry,
  material: THREE.Material,
): THREE.Mesh {
  const decal = new THREE.Mesh(geo, material);
  decal.name = 'decal';
  decal.renderOrder = 3;
  decal.receiveShadow = true;
  body.add(decal);
  return decal;
}

const numberMaterials = new Map<number, THREE.Material>();

/** A start number on its white disc; one material per number. */
function nummerMateriaal(n: number): THREE.Material {
  let m = numberMaterials.get(n);
  if (!m) {
    const map = canvasTex(128, 128, (c) => {
      c.fillStyle = '#f7f7f4';
      c.beginPath();
      c.arc(64, 64, 60, 0, 2 * Math.PI);
      c.fill();
      c.fillStyle = '#111';
      c.font = '800 82px "Plus Jakarta Sans", sans-serif';
      c.textAlign = 'center';
      c.textBaseline = 'middle';
      c.fillText(String(n), 64, 70);
    });
    m = shareMaterial(
      new THREE.MeshStandardMaterial({
        map,
        transparent: true,
        alphaTest: 0.5,
        roughness: 0.5,
        polygonOffset: true,
        polygonOffsetFactor: -2,
      }),
    );
    numberMaterials.set(n, m);
  }
  return m;
}

/** Side of a start number, and how deep it reaches down (m). */
const NUMBER_SIZE = 0.3;
const NUMBER_DEPTH = 0.4;

/** Puts a start number on the nose of the formula car; no other car carries one. */
export function voegNummersToe(body: THREE.Mesh, type: string, n: number): void {
  if (type !== 'formule') return;
  guarded('startnummer', () => {
    const options = { diep: NUMBER_DEPTH };
    const material = nummerMateriaal(n);
    plakDecal(
      body,
      [0, 3, 1.55],
      [0, -1, 0],
      [0, 0, 1],
      NUMBER_SIZE,
      NUMBER_SIZE,
      material,
      options,
    );
  });
}
