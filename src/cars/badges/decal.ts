import * as THREE from 'three';
import { canvasTex } from '../../core/canvas';
import { bewaak } from '../../core/guard';
import { V3, type Vec3 } from '../../core/math';
import { deelMateriaal } from '../../core/release';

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
const NAAD = 0.001;
const VER = 12;

type Lijst = { getX(i: number): number };

/** The paint mask of a body, where it has one: 1 on painted corners. */
const lakVan = (body: THREE.Mesh): Lijst | undefined => body.geometry.getAttribute('lak');

/** Where a ray lands on a body, or null. Unpainted parts are passed through unless allowed. */
export function decalRaak(
  body: THREE.Mesh,
  van: Vec3,
  richting: Vec3,
  ookNietLak = false,
): THREE.Vector3 | null {
  const [dx, dy, dz] = V3.norm(richting);
  const ox = Math.abs(van[0]) < NAAD ? 1.3 * NAAD : van[0];
  const [, oy, oz] = van;
  const { position } = body.geometry.attributes;
  const p = position.array;
  const index = body.geometry.index;
  const lak = ookNietLak ? undefined : lakVan(body);
  let beste = VER;
  const aantal = index ? index.count : position.count;
  for (let i = 0; i < aantal; i += 3) {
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
    if (t <= 0 || t >= beste) continue;
    if (lak && lak.getX(ia) < 0.5 && lak.getX(ib) < 0.5) continue;
    beste = t;
  }
  if (beste === VER) return null;
  return new THREE.Vector3(ox + dx * beste, oy + dy * beste, oz + dz * beste);
}

/**
 * What bodies of one design share: what was found on one of them fits the others. A part more or
 * less, or another fineness, is another number of corners.
 */
export const ontwerp = (body: THREE.Mesh, type: string): string =>
  `${type} ${body.geometry.attributes.position.count}`;

/** Whether a triangle lies to one side of a box around a point: most of a body does. */
export function ligtBuiten(
  { index, attributes }: THREE.BufferGeometry,
  t: number,
  midden: THREE.Vector3,
  half: number,
): boolean {
  const p = attributes.position.array;
  const a = 3 * (index ? index.array[t] : t);
  const b = 3 * (index ? index.array[t + 1] : t + 1);
  const c = 3 * (index ? index.array[t + 2] : t + 2);
  for (let as = 2; as >= 0; as--) {
    const m = as === 2 ? midden.z : as === 1 ? midden.y : midden.x;
    const [x, y, z] = [p[a + as] - m, p[b + as] - m, p[c + as] - m];
    if ((x > half && y > half && z > half) || (x < -half && y < -half && z < -half)) return true;
  }
  return false;
}

/** A corner in the projector's frame, then its normal in the body's. */
type Hoek = [x: number, y: number, z: number, nx: number, ny: number, nz: number];

/** The part of a polygon with kant * corner[as] at most `grens`. */
function knip(p: readonly Hoek[], as: 0 | 1 | 2, kant: 1 | -1, grens: number): Hoek[] {
  const uit: Hoek[] = [];
  for (let i = 0; i < p.length; i++) {
    const a = p[i];
    const b = p[(i + 1) % p.length];
    const da = grens - kant * a[as];
    const db = grens - kant * b[as];
    if (da >= 0) uit.push(a);
    if (da >= 0 === db >= 0) continue;
    const t = da / (da - db);
    const op = (k: number): number => a[k] + (b[k] - a[k]) * t;
    uit.push([op(0), op(1), op(2), op(3), op(4), op(5)]);
  }
  return uit;
}

/** Twice the area that a polygon covers in the picture; positive when it runs anticlockwise. */
const omloop = (p: readonly Hoek[]): number =>
  p.reduce((som, a, i) => {
    const b = p[(i + 1) % p.length];
    return som + a[0] * b[1] - b[0] * a[1];
  }, 0);

/** The surface of a body inside a box around a point, lifted off it, or null when there is none. */
export function maakDecalGeo(
  body: THREE.Mesh,
  midden: THREE.Vector3,
  richting: Vec3,
  boven: Vec3,
  w: number,
  h: number,
  diep: number,
  { minFacing = 0.12, ookNietLak = false, spiegel = false, offset = 0.0035 }: DecalOptions = {},
): THREE.BufferGeometry | null {
  const { position, normal } = body.geometry.attributes;
  const index = body.geometry.index;
  const lak = ookNietLak ? undefined : lakVan(body);
  const z = new THREE.Vector3(...richting).normalize().negate();
  const x = new THREE.Vector3(...boven).cross(z).normalize();
  const y = new THREE.Vector3().crossVectors(z, x);
  if (spiegel) x.negate();

  const half = [w / 2, h / 2, diep / 2] as const;
  const plekken: number[] = [];
  const normalen: number[] = [];
  const uvs: number[] = [];
  const p = new THREE.Vector3();
  const n = new THREE.Vector3();
  const zet = (q: Hoek): void => {
    n.set(q[3], q[4], q[5]).normalize();
    normalen.push(n.x, n.y, n.z);
    p.copy(midden).addScaledVector(x, q[0]).addScaledVector(y, q[1]).addScaledVector(z, q[2]);
    p.addScaledVector(n, offset);
    plekken.push(p.x, p.y, p.z);
    uvs.push(q[0] / w + 0.5, q[1] / h + 0.5);
  };

  const aantal = index ? index.count : position.count;
  const straal = Math.hypot(...half);
  for (let t = 0; t < aantal; t += 3) {
    if (ligtBuiten(body.geometry, t, midden, straal)) continue;
    const driehoek: Hoek[] = [];
    let gelakt = 0;
    for (let k = 0; k < 3; k++) {
      const i = index ? index.getX(t + k) : t + k;
      gelakt += lak ? lak.getX(i) : 1;
      p.fromBufferAttribute(position, i).sub(midden);
      n.fromBufferAttribute(normal, i);
      driehoek.push([p.dot(x), p.dot(y), p.dot(z), n.x, n.y, n.z]);
    }
    if (gelakt < 1.5) continue;
    if (half.some((g, as) => driehoek.every((q) => q[as] > g) || driehoek.every((q) => q[as] < -g)))
      continue;
    const kijkt = driehoek.reduce((s, q) => s + q[3] * z.x + q[4] * z.y + q[5] * z.z, 0) / 3;
    if (kijkt < minFacing) continue;
    let stuk = driehoek;
    for (const as of [0, 1, 2] as const) {
      stuk = knip(knip(stuk, as, 1, half[as]), as, -1, half[as]);
    }
    // Bodies don't care which way round a face is wound; decals are seen from the projector's side.
    if (omloop(stuk) > 0 === spiegel) stuk.reverse();
    for (let k = 1; k < stuk.length - 1; k++) {
      zet(stuk[0]);
      zet(stuk[k]);
      zet(stuk[k + 1]);
    }
  }
  if (!plekken.length) return null;
  const geo = new THREE.BufferGeometry();
  geo.setAttribute('position', new THREE.Float32BufferAttribute(plekken, 3));
  geo.setAttribute('normal', new THREE.Float32BufferAttribute(normalen, 3));
  geo.setAttribute('uv', new THREE.Float32BufferAttribute(uvs, 2));
  return geo;
}

/**
 * Projects a picture of w by h metres onto a body, from a point outside it. The decal becomes a
 * child of the body; null when nothing fitting is hit.
 */
export function plakDecal(
  body: THREE.Mesh,
  van: Vec3,
  richting: Vec3,
  boven: Vec3,
  w: number,
  h: number,
  materiaal: THREE.Material,
  opties: DecalOptions = {},
): THREE.Mesh | null {
  const midden = decalRaak(body, van, richting, opties.ookNietLak);
  if (!midden) return null;
  const diep = opties.diep ?? 0.9 * Math.max(w, h);
  const geo = maakDecalGeo(body, midden, richting, boven, w, h, diep, opties);
  if (!geo) return null;
  return hangDecal(body, geo, materiaal);
}

/** Hangs a decal's surface on its body. */
export function hangDecal(
  body: THREE.Mesh,
  geo: THREE.BufferGeometry,
  materiaal: THREE.Material,
): THREE.Mesh {
  const decal = new THREE.Mesh(geo, materiaal);
  decal.name = 'decal';
  decal.renderOrder = 3;
  decal.receiveShadow = true;
  body.add(decal);
  return decal;
}

const nummers = new Map<number, THREE.Material>();

/** A start number on its white disc; one material per number. */
export function nummerMateriaal(n: number): THREE.Material {
  let m = nummers.get(n);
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
    m = deelMateriaal(
      new THREE.MeshStandardMaterial({
        map,
        transparent: true,
        alphaTest: 0.5,
        roughness: 0.5,
        polygonOffset: true,
        polygonOffsetFactor: -2,
      }),
    );
    nummers.set(n, m);
  }
  return m;
}

/** Side of a start number, and how deep it reaches down (m). */
const NUMMER = 0.3;
const NUMMER_DIEP = 0.4;

/** Puts a start number on the nose of the formula car; no other car carries one. */
export function voegNummersToe(body: THREE.Mesh, type: string, n: number): void {
  if (type !== 'formule') return;
  bewaak('startnummer', () => {
    const opties = { diep: NUMMER_DIEP };
    const materiaal = nummerMateriaal(n);
    plakDecal(body, [0, 3, 1.55], [0, -1, 0], [0, 0, 1], NUMMER, NUMMER, materiaal, opties);
  });
}
