/**
 * Badges are pressed metal: one smooth plate that follows the curve of the body below it, and
 * bridges the slats and seams that a projected picture would fall into.
 */
import * as THREE from 'three';
import type { Vec3 } from '../../core/base/math';
import { decalRaak, liesOutside } from './decal';

/** Height of the plate above the body (m). */
const CLEARANCE = 0.004;
/** How far the edges of the plate look outward: its face is domed. */
const DOME = 0.16;
/** Samples of the body, and cells of the plate, along each side. */
const RASTER_POINTS = 9;
const CELLS = 8;
/** How far from the middle the body still counts, toward the viewer and away (m). */
const REACH = 0.14;
/** A point this far below the plate is a gap to be bridged (m). */
const GAP = 0.003;

interface Axes {
  x: THREE.Vector3;
  y: THREE.Vector3;
  z: THREE.Vector3;
}

const axesOf = (z: THREE.Vector3): Axes => {
  const x = new THREE.Vector3(0, 1, 0).cross(z).normalize();
  return { x, y: new THREE.Vector3().crossVectors(z, x), z };
};

/** Nearest body surface at a raster of points over the plate, -Infinity where there is none. */
function probe(body: THREE.Mesh, middle: THREE.Vector3, { x, y, z }: Axes, half: number): number[] {
  const { position } = body.geometry.attributes;
  const index = body.geometry.index;
  const depth = new Array<number>(RASTER_POINTS * RASTER_POINTS).fill(Number.NEGATIVE_INFINITY);
  const p = new THREE.Vector3();
  const q = new Float64Array(9);
  const count = index ? index.count : position.count;
  const place = (v: number): number => ((v / half + 1) / 2) * (RASTER_POINTS - 1);
  const radius = Math.hypot(half, half, REACH);
  for (let t = 0; t < count; t += 3) {
    if (liesOutside(body.geometry, t, middle, radius)) continue;
    for (let k = 0; k < 3; k++) {
      p.fromBufferAttribute(position, index ? index.getX(t + k) : t + k).sub(middle);
      q[3 * k] = place(p.dot(x));
      q[3 * k + 1] = place(p.dot(y));
      q[3 * k + 2] = p.dot(z);
    }
    const [ax, ay, az, bx, by, bz, cx, cy, cz] = q;
    if (Math.max(az, bz, cz) < -REACH || Math.min(az, bz, cz) > REACH) continue;
    const area = (bx - ax) * (cy - ay) - (by - ay) * (cx - ax);
    if (area === 0) continue;
    const i1 = Math.min(RASTER_POINTS - 1, Math.floor(Math.max(ax, bx, cx)));
    const j1 = Math.min(RASTER_POINTS - 1, Math.floor(Math.max(ay, by, cy)));
    for (let j = Math.max(0, Math.ceil(Math.min(ay, by, cy))); j <= j1; j++) {
      for (let i = Math.max(0, Math.ceil(Math.min(ax, bx, cx))); i <= i1; i++) {
        const v = ((i - ax) * (cy - ay) - (j - ay) * (cx - ax)) / area;
        const w = ((bx - ax) * (j - ay) - (by - ay) * (i - ax)) / area;
        if (v < 0 || w < 0 || v + w > 1) continue;
        const d = az + v * (bz - az) + w * (cz - az);
        if (Math.abs(d) <= REACH)
          depth[j * RASTER_POINTS + i] = Math.max(depth[j * RASTER_POINTS + i], d);
      }
    }
  }
  return depth;
}

/** Height of the plate as a + b u + c v + d u2 + e v2, with u and v from -1 to 1. */
type CurvedPlane = [a: number, b: number, c: number, d: number, e: number];

const terms = (u: number, v: number): CurvedPlane => [1, u, v, u * u, v * v];
const heightAt = (f: CurvedPlane, u: number, v: number): number =>
  f[0] + f[1] * u + f[2] * v + f[3] * u * u + f[4] * v * v;

/** Solves five equations; each row ends with its right-hand side. */
function solve(m: number[][]): CurvedPlane {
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
function restOn(depth: readonly number[]): CurvedPlane {
  let f: CurvedPlane = [0, 0, 0, 0, 0];
  for (let ronde = 0; ronde < 8; ronde++) {
    // A little stiffness, so that few points don't bend the plate.
    const m = [0, 0, 0, 0.5, 0.5].map((stiff, r) => {
      const row = new Array<number>(6).fill(0);
      row[r] = stiff + 1e-6;
      return row;
    });
    depth.forEach((d, i) => {
      if (!Number.isFinite(d)) return;
      const u = ((i % RASTER_POINTS) / (RASTER_POINTS - 1)) * 2 - 1;
      const v = (Math.floor(i / RASTER_POINTS) / (RASTER_POINTS - 1)) * 2 - 1;
      const weight = ronde > 0 && d < heightAt(f, u, v) - GAP ? 0.004 : 1;
      const b = terms(u, v);
      for (let r = 0; r < 5; r++) {
        for (let c = 0; c < 5; c++) m[r][c] += weight * b[r] * b[c];
        m[r][5] += weight * b[r] * d;
      }
    });
    f = solve(m);
  }
  return f;
}

/**
 * The face of a square badge on a body, where a ray from outside lands. It leans with the body, so
 * that it shows whole on a sloping nose. Null when the ray misses.
 */
export function badgePlateGeometry(
  body: THREE.Mesh,
  from: Vec3,
  direction: Vec3,
  size: number,
): THREE.BufferGeometry | null {
  const middle = decalRaak(body, from, direction, true);
  if (!middle) return null;
  middle.x = 0;
  const half = size / 2;
  let axes = axesOf(new THREE.Vector3(...direction).normalize().negate());
  let face = restOn(probe(body, middle, axes, half));
  // Lean back with the body, then feel it again from there.
  const z = axes.z.clone().addScaledVector(axes.y, -face[2] / half);
  axes = axesOf(z.normalize());
  face = restOn(probe(body, middle, axes, half));

  const { x, y } = axes;
  const places: number[] = [];
  const normals: number[] = [];
  const uvs: number[] = [];
  const index: number[] = [];
  const p = new THREE.Vector3();
  for (let j = 0; j <= CELLS; j++) {
    for (let i = 0; i <= CELLS; i++) {
      const u = (i / CELLS) * 2 - 1;
      const v = (j / CELLS) * 2 - 1;
      p.copy(middle)
        .addScaledVector(x, u * half)
        .addScaledVector(y, v * half);
      p.addScaledVector(axes.z, heightAt(face, u, v) + CLEARANCE);
      places.push(p.x, p.y, p.z);
      const slopeU = (face[1] + 2 * face[3] * u) / half - DOME * u;
      const slopeV = (face[2] + 2 * face[4] * v) / half - DOME * v;
      p.copy(axes.z).addScaledVector(x, -slopeU).addScaledVector(y, -slopeV).normalize();
      normals.push(p.x, p.y, p.z);
      uvs.push(i / CELLS, j / CELLS);
      if (i === CELLS || j === CELLS) continue;
      const a = j * (CELLS + 1) + i;
      const b = a + CELLS + 1;
      index.push(a, a + 1, b + 1, a, b + 1, b);
    }
  }
  const geo = new THREE.BufferGeometry();
  geo.setAttribute('position', new THREE.Float32BufferAttribute(places, 3));
  geo.setAttribute('normal', new THREE.Float32BufferAttribute(normals, 3));
  geo.setAttribute('uv', new THREE.Float32BufferAttribute(uvs, 2));
  geo.setIndex(index);
  return geo;
}
