import * as THREE from 'three';
import type { Vec3 } from '../../core/math';
import { decalRaak, ligtBuiten } from './decal';

/**
 * Badges are pressed metal: one smooth plate that follows the curve of the body below it, and
 * bridges the slats and seams that a projected picture would fall into.
 */

/** Height of the plate above the body (m). */
const LICHT = 0.004;
/** How far the edges of the plate look outward: its face is domed. */
const BOL = 0.16;
/** Samples of the body, and cells of the plate, along each side. */
const RASTER = 9;
const CELLEN = 8;
/** How far from the middle the body still counts, toward the viewer and away (m). */
const BEREIK = 0.14;
/** A point this far below the plate is a gap to be bridged (m). */
const GAT = 0.003;

interface Assen {
  x: THREE.Vector3;
  y: THREE.Vector3;
  z: THREE.Vector3;
}

const assenVan = (z: THREE.Vector3): Assen => {
  const x = new THREE.Vector3(0, 1, 0).cross(z).normalize();
  return { x, y: new THREE.Vector3().crossVectors(z, x), z };
};

/** Nearest body surface at a raster of points over the plate, -Infinity where there is none. */
function peil(body: THREE.Mesh, midden: THREE.Vector3, { x, y, z }: Assen, half: number): number[] {
  const { position } = body.geometry.attributes;
  const index = body.geometry.index;
  const diep = new Array<number>(RASTER * RASTER).fill(Number.NEGATIVE_INFINITY);
  const p = new THREE.Vector3();
  const q = new Float64Array(9);
  const aantal = index ? index.count : position.count;
  const plek = (v: number): number => ((v / half + 1) / 2) * (RASTER - 1);
  const straal = Math.hypot(half, half, BEREIK);
  for (let t = 0; t < aantal; t += 3) {
    if (ligtBuiten(body.geometry, t, midden, straal)) continue;
    for (let k = 0; k < 3; k++) {
      p.fromBufferAttribute(position, index ? index.getX(t + k) : t + k).sub(midden);
      q[3 * k] = plek(p.dot(x));
      q[3 * k + 1] = plek(p.dot(y));
      q[3 * k + 2] = p.dot(z);
    }
    const [ax, ay, az, bx, by, bz, cx, cy, cz] = q;
    if (Math.max(az, bz, cz) < -BEREIK || Math.min(az, bz, cz) > BEREIK) continue;
    const opp = (bx - ax) * (cy - ay) - (by - ay) * (cx - ax);
    if (opp === 0) continue;
    const i1 = Math.min(RASTER - 1, Math.floor(Math.max(ax, bx, cx)));
    const j1 = Math.min(RASTER - 1, Math.floor(Math.max(ay, by, cy)));
    for (let j = Math.max(0, Math.ceil(Math.min(ay, by, cy))); j <= j1; j++) {
      for (let i = Math.max(0, Math.ceil(Math.min(ax, bx, cx))); i <= i1; i++) {
        const v = ((i - ax) * (cy - ay) - (j - ay) * (cx - ax)) / opp;
        const w = ((bx - ax) * (j - ay) - (by - ay) * (i - ax)) / opp;
        if (v < 0 || w < 0 || v + w > 1) continue;
        const d = az + v * (bz - az) + w * (cz - az);
        if (Math.abs(d) <= BEREIK) diep[j * RASTER + i] = Math.max(diep[j * RASTER + i], d);
      }
    }
  }
  return diep;
}

/** Height of the plate as a + b u + c v + d u2 + e v2, with u and v from -1 to 1. */
type Vlak = [a: number, b: number, c: number, d: number, e: number];

const basis = (u: number, v: number): Vlak => [1, u, v, u * u, v * v];
const hoogte = (f: Vlak, u: number, v: number): number =>
  f[0] + f[1] * u + f[2] * v + f[3] * u * u + f[4] * v * v;

/** Solves five equations; each row ends with its right-hand side. */
function losOp(m: number[][]): Vlak {
  const n = 5;
  for (let k = 0; k < n; k++) {
    let top = k;
    for (let r = k + 1; r < n; r++) if (Math.abs(m[r][k]) > Math.abs(m[top][k])) top = r;
    [m[k], m[top]] = [m[top], m[k]];
    for (let r = 0; r < n; r++) {
      if (r === k) continue;
      const f = m[r][k] / m[k][k];
      for (let c = k; c <= n; c++) m[r][c] -= f * m[k][c];
    }
  }
  const x = (k: number): number => m[k][n] / m[k][k];
  return [x(0), x(1), x(2), x(3), x(4)];
}

/** The smooth surface that rests on the highest points. */
function legOp(diep: readonly number[]): Vlak {
  let f: Vlak = [0, 0, 0, 0, 0];
  for (let ronde = 0; ronde < 8; ronde++) {
    // A little stiffness, so that few points don't bend the plate.
    const m = [0, 0, 0, 0.5, 0.5].map((stijf, r) => {
      const rij = new Array<number>(6).fill(0);
      rij[r] = stijf + 1e-6;
      return rij;
    });
    diep.forEach((d, i) => {
      if (!Number.isFinite(d)) return;
      const u = ((i % RASTER) / (RASTER - 1)) * 2 - 1;
      const v = (Math.floor(i / RASTER) / (RASTER - 1)) * 2 - 1;
      const gewicht = ronde > 0 && d < hoogte(f, u, v) - GAT ? 0.004 : 1;
      const b = basis(u, v);
      for (let r = 0; r < 5; r++) {
        for (let c = 0; c < 5; c++) m[r][c] += gewicht * b[r] * b[c];
        m[r][5] += gewicht * b[r] * d;
      }
    });
    f = losOp(m);
  }
  return f;
}

/**
 * The face of a square badge on a body, where a ray from outside lands. It leans with the body, so
 * that it shows whole on a sloping nose. Null when the ray misses.
 */
export function plaatjeGeo(
  body: THREE.Mesh,
  van: Vec3,
  richting: Vec3,
  maat: number,
): THREE.BufferGeometry | null {
  const midden = decalRaak(body, van, richting, true);
  if (!midden) return null;
  midden.x = 0;
  const half = maat / 2;
  let assen = assenVan(new THREE.Vector3(...richting).normalize().negate());
  let vlak = legOp(peil(body, midden, assen, half));
  // Lean back with the body, then feel it again from there.
  const z = assen.z.clone().addScaledVector(assen.y, -vlak[2] / half);
  assen = assenVan(z.normalize());
  vlak = legOp(peil(body, midden, assen, half));

  const { x, y } = assen;
  const plekken: number[] = [];
  const normalen: number[] = [];
  const uvs: number[] = [];
  const index: number[] = [];
  const p = new THREE.Vector3();
  for (let j = 0; j <= CELLEN; j++) {
    for (let i = 0; i <= CELLEN; i++) {
      const u = (i / CELLEN) * 2 - 1;
      const v = (j / CELLEN) * 2 - 1;
      p.copy(midden)
        .addScaledVector(x, u * half)
        .addScaledVector(y, v * half);
      p.addScaledVector(assen.z, hoogte(vlak, u, v) + LICHT);
      plekken.push(p.x, p.y, p.z);
      const hellingU = (vlak[1] + 2 * vlak[3] * u) / half - BOL * u;
      const hellingV = (vlak[2] + 2 * vlak[4] * v) / half - BOL * v;
      p.copy(assen.z).addScaledVector(x, -hellingU).addScaledVector(y, -hellingV).normalize();
      normalen.push(p.x, p.y, p.z);
      uvs.push(i / CELLEN, j / CELLEN);
      if (i === CELLEN || j === CELLEN) continue;
      const a = j * (CELLEN + 1) + i;
      const b = a + CELLEN + 1;
      index.push(a, a + 1, b + 1, a, b + 1, b);
    }
  }
  const geo = new THREE.BufferGeometry();
  geo.setAttribute('position', new THREE.Float32BufferAttribute(plekken, 3));
  geo.setAttribute('normal', new THREE.Float32BufferAttribute(normalen, 3));
  geo.setAttribute('uv', new THREE.Float32BufferAttribute(uvs, 2));
  geo.setIndex(index);
  return geo;
}
