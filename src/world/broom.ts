/**
 * The last line of defence against decor on the road: what still stands in the driving space after
 * a world is built is taken out of sight.
 */

import * as THREE from 'three';
import { addressValue } from '../core/base/address';
import { guarded } from '../core/base/guard';
import { state } from '../race/model/state';
import { ROAD_HALF } from '../track/model/circuits';
import type { PathSample, TrackPath } from '../track/model/types';
import { findSamples, type NearSamples } from './base/samples';

/** The driving space around each sample: across, along, and between these heights (m). */
const ACROSS = ROAD_HALF + 0.3;
const ALONG = 2.2;
const LOW = 0.35;
const HIGH = 5;
/** Copies of a shape: smaller ones belong on the road (coins, boxes), larger ones are no prop (m). */
const COPY_MIN = 1.4;
const COPY_MAX = 40;
/** The same for single meshes, by their largest extent and their width (m). */
const MESH_MIN = 2.8;
const MESH_MAX = 60;
/** So many corners in the driving space make a mesh an obstacle; at most so many are looked at. */
const HITS = 3;
const CORNERS_MAX = 4000;
/** Points on the surface of a repeated shape at which it is felt. */
const FEELERS = 1500;

/** When the two runs are due after the build, and how soon one that couldn't run tries again (ms). */
const RUNS = [2500, 7000];
const RETRY = 500;

export interface Swept {
  naam: string;
  p: readonly [number, number, number];
}

/** Raised by every world that is swept; a run belongs to the world it was planned for. */
let generation = 0;

const hits = (
  near: NearSamples,
  x: number,
  z: number,
  y0: number,
  y1: number,
  radius: number,
): boolean =>
  near(x, z, radius + ACROSS + 4, (s: PathSample) => {
    if (y1 <= s.y + LOW || y0 >= s.y + HIGH) return false;
    const dx = x - s.x;
    const dz = z - s.z;
    const across = Math.abs(dx * s.right[0] + dz * s.right[2]);
    if (across >= ACROSS + radius) return false;
    return Math.abs(dx * -s.right[2] + dz * s.right[0]) < ALONG + radius;
  });

const GONE = new THREE.Matrix4().makeScale(0, 0, 0);

function label(o: THREE.Mesh, count?: number): string {
  const mat = Array.isArray(o.material) ? o.material[0] : o.material;
  const colour = mat && 'color' in mat && mat.color instanceof THREE.Color ? mat.color : null;
  return [
    o.name || o.geometry.type,
    Object.keys(o.userData).join('/'),
    colour?.getHexString() ?? '',
    count === undefined ? o.parent?.name || o.parent?.type : `n${count}`,
  ].join('|');
}

/**
 * Points spread over the triangles of a shape. Its corners alone wouldn't do: a photographed tree
 * has four, all of them beside the road or above it.
 */
function feelers(geo: THREE.BufferGeometry): THREE.Vector3[] {
  const corners = geo.getAttribute('position');
  const index = geo.getIndex();
  const angle = (k: number, out: THREE.Vector3) =>
    out.fromBufferAttribute(corners, index ? index.getX(k) : k);
  const count = (index ? index.count : corners.count) / 3;
  const step = Math.max(1, count / FEELERS);
  const per = Math.min(400, Math.max(1, Math.floor(FEELERS / count)));
  const [a, b, c] = [new THREE.Vector3(), new THREE.Vector3(), new THREE.Vector3()];
  const points: THREE.Vector3[] = [];
  for (let t = 0; t < count; t += step) {
    const k = Math.floor(t) * 3;
    angle(k, a);
    angle(k + 1, b).sub(a);
    angle(k + 2, c).sub(a);
    for (let q = 0; q < per; q++) {
      let u = ((q + 1) * 0.7549) % 1;
      let v = ((q + 1) * 0.5698) % 1;
      if (u + v > 1) [u, v] = [1 - u, 1 - v];
      points.push(a.clone().addScaledVector(b, u).addScaledVector(c, v));
    }
  }
  return points;
}

/** Takes single copies out of an instanced draw, which itself always stays. */
export function sweepCopies(o: THREE.InstancedMesh, near: NearSamples, swept: Swept[]): void {
  if (!o.geometry.boundingSphere) o.geometry.computeBoundingSphere();
  const ball = o.geometry.boundingSphere;
  if (!ball) return;
  const m = new THREE.Matrix4();
  const p = new THREE.Vector3();
  let points: THREE.Vector3[] | null = null;
  for (let k = 0; k < o.count; k++) {
    o.getMatrixAt(k, m);
    m.premultiply(o.matrixWorld);
    const radius = ball.radius * m.getMaxScaleOnAxis();
    if (radius < COPY_MIN || radius > COPY_MAX) continue;
    const { x, y, z } = p.copy(ball.center).applyMatrix4(m);
    if (!hits(near, x, z, y - 0.8 * radius, y + 0.8 * radius, 0.75 * radius)) continue;
    // Near the road: now the shape itself, since a mast or a stand doesn't fill its ball.
    points ??= feelers(o.geometry);
    let count = 0;
    for (const point of points) {
      p.copy(point).applyMatrix4(m);
      if (hits(near, p.x, p.z, p.y, p.y, 0) && ++count === HITS) break;
    }
    if (count < HITS) continue;
    o.setMatrixAt(k, GONE);
    o.instanceMatrix.needsUpdate = true;
    swept.push({ naam: label(o, o.count), p: [Math.round(x), Math.round(y), Math.round(z)] });
  }
}

function sweepMesh(o: THREE.Mesh, near: NearSamples, swept: Swept[]): void {
  const box = new THREE.Box3().setFromObject(o, true);
  if (box.isEmpty()) return;
  const size = box.getSize(new THREE.Vector3());
  if (size.x > MESH_MAX || size.z > MESH_MAX) return;
  if (Math.max(size.x, size.y, size.z) < MESH_MIN) return;
  const { x, z } = box.getCenter(new THREE.Vector3());
  const radius = 0.4 * Math.hypot(size.x, size.z);
  if (!hits(near, x, z, box.min.y, box.max.y, radius)) return;
  const corners = o.geometry.getAttribute('position');
  if (!corners) return;
  const step = Math.max(1, Math.floor(corners.count / CORNERS_MAX));
  const p = new THREE.Vector3();
  let count = 0;
  for (let k = 0; k < corners.count && count < HITS; k += step) {
    p.fromBufferAttribute(corners, k).applyMatrix4(o.matrixWorld);
    if (hits(near, p.x, p.z, p.y, p.y, 0)) count++;
  }
  if (count < HITS) return;
  o.visible = false;
  swept.push({ naam: label(o), p: [Math.round(x), Math.round(box.min.y), Math.round(z)] });
}

/**
 * Sweeps a world: hides meshes that stand in the driving space and takes out single copies. What is
 * hidden already and what belongs to `spare` is left alone.
 */
export function gk220Bezem(
  group: THREE.Object3D,
  path: Pick<TrackPath, 'samples'>,
  spare: ReadonlySet<THREE.Object3D> = new Set(),
): Swept[] {
  const near = findSamples(path.samples);
  const swept: Swept[] = [];
  group.updateMatrixWorld(true);
  const sweep = (o: THREE.Object3D): void => {
    // The woods keep clear of the road by themselves, and are many.
    const { drawnFor, joined, gk190 } = o.userData;
    if (!o.visible || spare.has(o) || drawnFor || joined || gk190) return;
    if (o instanceof THREE.InstancedMesh) sweepCopies(o, near, swept);
    // Single meshes in ground cells are the road itself, its rails and its lines.
    else if (o instanceof THREE.Mesh && !o.userData.brok) sweepMesh(o, near, swept);
    for (const child of o.children) sweep(child);
  };
  for (const child of group.children) sweep(child);
  if (addressValue('debug') === '1') console.log('safety broom', swept.length, swept);
  return swept;
}

/**
 * Plans the two runs for a finished world. A run waits until the race of this world stands; a newer world
 * ends it. What has come since is the race's own and belongs on the road: cars, the ghost, the devil's boxes.
 */
export function planSweep({ groep, path }: { groep: THREE.Object3D; path: TrackPath }): void {
  const mine = ++generation;
  const world = new Set(groep.children);
  const run = (): void => {
    if (mine !== generation || !groep.parent) return;
    if (state?.path !== path) {
      setTimeout(run, RETRY);
      return;
    }
    const others = new Set(groep.children.filter((o) => !world.has(o)));
    guarded('safety broom', () => gk220Bezem(groep, path, others));
  };
  for (const ms of RUNS) setTimeout(run, ms);
}
