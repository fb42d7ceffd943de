/**
 * Gathers what stands still around a circuit into few draws, once everything stands: many copies of
 * a shape become a flock, shapes of which there are few are joined into ground cells. Both get
 * plainer with the distance, by less than a pixel.
 */

import * as THREE from 'three';
import { kwaliteit } from '../core/base/quality';
import { Flock, type FlockDetail } from '../core/shapes/flock';
import { layFaces } from '../core/shapes/geometry';
import { plainer } from '../core/shapes/simplify';
import { joinThin } from './base/cells';
import type { World } from './base/types';
import { sweepCopies } from './broom';
import { hasMosaics, lookEach } from './mosaics';

/** From these distances plainer shapes are drawn (m); from the last only on "laag". */
const PLAINER_FROM = [60, 170, 340];
/** How much plainer, as a share of the distance: a pixel is some 0.0017 of it. */
const SHARE = 0.0013;
const SHARE_LOW = 0.0022;
/** On "laag" small parts are coarser still by this. */
const GRAIN = 2;
/** On "laag" even near things are plainer (m). */
const NEAR_LOW = 0.025;
/** How few copies of a shape are joined with others of their material. */
interface Joining {
  /** side of the ground cells (m); those with fewer triangles than `thin` come together */
  side: number;
  thin: number;
  /** distances at which they may change to plainer shapes (m) */
  steps: readonly number[];
  /**
   * a plainer shape is worth having when it saves so many triangles on all copies together; by the
   * distances of `PLAINER_FROM`
   */
  worth: readonly number[];
  /** up to so many triangles a set of copies is joined */
  few: number;
  /** what is hidden from so near is better off as one flock (m) */
  nearby: number;
}

/** Where each cell is a draw, and each step too. */
const APART: Joining = {
  side: 300,
  thin: 1500,
  steps: [0, PLAINER_FROM[1]],
  worth: [1500, 1500, 6000],
  few: 9000,
  nearby: 200,
};
/** Where all cells share a draw. */
const TOGETHER: Joining = {
  side: 64,
  thin: 0,
  steps: [0, ...PLAINER_FROM],
  worth: [300, 300, 300],
  few: 12000,
  nearby: 0,
};

const trianglesOf = (geo: THREE.BufferGeometry): number =>
  (geo.index?.count ?? geo.attributes.position.count) / 3;

/** The shapes of a set of copies, from near to far. */
function detailsOf(
  geo: THREE.BufferGeometry,
  copies: number,
  worth: readonly number[] = APART.worth,
): FlockDetail[] {
  const low = kwaliteit() === 'laag';
  const details: FlockDetail[] = [{ shape: geo, from: 0 }];
  // A picture on a shape would be torn.
  if (geo.attributes.uv) return details;
  if (low && trianglesOf(geo) > 60) details[0].shape = plainer(geo, NEAR_LOW);
  const share = low ? SHARE_LOW : SHARE;
  for (const [nr, from] of PLAINER_FROM.slice(0, low ? 3 : 2).entries()) {
    const last = details[details.length - 1].shape;
    if ((trianglesOf(last) - 4) * copies < worth[nr]) break;
    const own: unknown = from === PLAINER_FROM[1] && geo.userData.far;
    // Windows and other small parts run together where they are a pixel or two.
    const grain = low && from > PLAINER_FROM[0] ? GRAIN * share * from : undefined;
    const shape = own instanceof THREE.BufferGeometry ? own : plainer(geo, share * from, { grain });
    if ((trianglesOf(last) - trianglesOf(shape)) * copies >= worth[nr])
      details.push({ shape, from });
  }
  return details;
}

/** Copies of one shape and one material that are seen alike. */
type CopySet = THREE.InstancedMesh[];

function setsOf(group: THREE.Object3D): CopySet[] {
  const sets = new Map<string, CopySet>();
  for (const o of group.children) {
    if (!(o instanceof THREE.InstancedMesh) || !o.userData.brok || Array.isArray(o.material))
      continue;
    const { geometry: geo, material, castShadow, receiveShadow, renderOrder } = o;
    const key = [geo.id, material.id, castShadow, receiveShadow, renderOrder, o.userData.zicht];
    const set = sets.get(key.join());
    if (set) set.push(o);
    else sets.set(key.join(), [o]);
  }
  return [...sets.values()];
}

/** A thing that is joined with others: its shape at each step of distance, and where it stands. */
interface Copy {
  shapes: readonly THREE.BufferGeometry[];
  matrix: THREE.Matrix4;
  tint: readonly [number, number, number];
}

/** Corners of a mesh in the making. */
interface Corners {
  p: Float32Array;
  n: Float32Array;
  c: Float32Array;
}

const turned = new THREE.Matrix3();

/** Lays a shape at its place, from a corner on. */
function layCorners(
  { p, n, c }: Corners,
  first: number,
  { position, normal, color }: THREE.BufferGeometry['attributes'],
  { matrix, tint: [red, green, blue] }: Copy,
): void {
  const m = matrix.elements;
  const t = turned.getNormalMatrix(matrix).elements;
  const [ps, ns, cs] = [position.array, normal.array, color.array];
  for (let k = 0, o = 3 * first; k < ps.length; k += 3, o += 3) {
    const [x, y, z] = [ps[k], ps[k + 1], ps[k + 2]];
    p[o] = m[0] * x + m[4] * y + m[8] * z + m[12];
    p[o + 1] = m[1] * x + m[5] * y + m[9] * z + m[13];
    p[o + 2] = m[2] * x + m[6] * y + m[10] * z + m[14];
    const [u, v, w] = [ns[k], ns[k + 1], ns[k + 2]];
    const nx = t[0] * u + t[3] * v + t[6] * w;
    const ny = t[1] * u + t[4] * v + t[7] * w;
    const nz = t[2] * u + t[5] * v + t[8] * w;
    const long = Math.sqrt(nx * nx + ny * ny + nz * nz) || 1;
    n[o] = nx / long;
    n[o + 1] = ny / long;
    n[o + 2] = nz / long;
    c[o] = cs[k] * red;
    c[o + 1] = cs[k + 1] * green;
    c[o + 2] = cs[k + 2] * blue;
  }
}

/** One shape of many things, as they look at a step of distance. */
function joinShapes(copies: readonly Copy[], step: number): THREE.BufferGeometry {
  const count = copies.reduce((sum, { shapes }) => sum + shapes[step].attributes.position.count, 0);
  const length = copies.reduce((sum, { shapes }) => sum + (shapes[step].index?.count ?? 0), 0);
  const [p, n, c] = [0, 0, 0].map(() => new Float32Array(3 * count));
  const index = count > 65535 ? new Uint32Array(length) : new Uint16Array(length);
  let first = 0;
  let next = 0;
  for (const copy of copies) {
    const { attributes, index: own } = copy.shapes[step];
    layCorners({ p, n, c }, first, attributes, copy);
    next = layFaces(index, next, own?.array ?? [], first);
    first += attributes.position.count;
  }
  const geo = new THREE.BufferGeometry();
  geo.setAttribute('position', new THREE.BufferAttribute(p, 3));
  geo.setAttribute('normal', new THREE.BufferAttribute(n, 3));
  geo.setAttribute('color', new THREE.BufferAttribute(c, 3));
  geo.setIndex(new THREE.BufferAttribute(index, 1));
  geo.computeBoundingSphere();
  return geo;
}

/** The ground cells of sets of one material: things stay whole, in the cell of their middle. */
function cellsOf(sets: readonly CopySet[], { side, steps, worth, thin }: Joining): Copy[][] {
  const cells = new Map<string, Copy[]>();
  const colour = new THREE.Color();
  for (const set of sets) {
    const copies = set.reduce((sum, o) => sum + o.count, 0);
    const details = detailsOf(set[0].geometry, copies, worth);
    const shapes = steps.map(
      (step) => (details.findLast(({ from }) => from <= step) ?? details[0]).shape,
    );
    for (const o of set) {
      for (let k = 0; k < o.count; k++) {
        const matrix = new THREE.Matrix4();
        o.getMatrixAt(k, matrix);
        if (matrix.determinant() === 0) continue;
        colour.set(1, 1, 1);
        if (o.instanceColor) o.getColorAt(k, colour);
        const [x, z] = [matrix.elements[12], matrix.elements[14]];
        const key = `${Math.floor(x / side)},${Math.floor(z / side)}`;
        const copy: Copy = { shapes, matrix, tint: [colour.r, colour.g, colour.b] };
        const cell = cells.get(key);
        if (cell) cell.push(copy);
        else cells.set(key, [copy]);
      }
    }
  }
  const isThin = (cell: Copy[]): boolean =>
    cell.reduce((sum, { shapes }) => sum + trianglesOf(shapes[0]), 0) < thin;
  joinThin(cells, isThin, (to, cell) => void to.push(...cell));
  return [...cells.values()];
}

/** Joins sets of one material, with a mesh of its own for each step at which something gets plainer. */
function joinSets(sets: readonly CopySet[], group: THREE.Object3D, how: Joining): void {
  const [[first]] = sets;
  const { steps } = how;
  const sight: number = first.userData.zicht ?? NaN;
  const own: unknown = first.userData.part;
  const part = sets.every(([o]) => o.userData.part === own) ? own : 'things beside the road';
  for (const cell of cellsOf(sets, how)) {
    const changes = steps.flatMap((from, nr) =>
      nr === 0 || (!(from >= sight) && cell.some(({ shapes }) => shapes[nr] !== shapes[nr - 1]))
        ? [nr]
        : [],
    );
    let ball: THREE.Sphere | null = null;
    for (const [k, nr] of changes.entries()) {
      const mesh = new THREE.Mesh(joinShapes(cell, nr), first.material);
      mesh.receiveShadow = first.receiveShadow;
      // Not to be looked at again by what sweeps single things.
      mesh.userData = { part, brok: true, joined: true };
      // Each begins where the other ends.
      mesh.geometry.boundingSphere = ball ??= mesh.geometry.boundingSphere;
      if (k > 0) mesh.userData.from = steps[nr];
      const end = k + 1 < changes.length ? steps[changes[k + 1]] : sight;
      if (!Number.isNaN(end)) mesh.userData.zicht = end;
      group.add(mesh);
    }
  }
}

const hasPicture = (geo: THREE.BufferGeometry): boolean => !geo.attributes.color || !geo.index;

export function gatherCopies(w: World): void {
  const { groep, near } = w;
  const how = hasMosaics() ? TOGETHER : APART;
  const flocks: Flock[] = [];
  const few = new Map<string, CopySet[]>();
  for (const set of setsOf(groep)) {
    const [first] = set;
    const geo = first.geometry;
    const copies = set.reduce((sum, o) => sum + o.count, 0);
    groep.remove(...set);
    const own = copies * trianglesOf(geo) > how.few || first.userData.zicht < how.nearby;
    if (first.castShadow || hasPicture(geo) || own) {
      const flock = new Flock(set, detailsOf(geo, copies), first.userData.zicht);
      flock.userData.part = first.userData.part;
      groep.add(flock);
      flocks.push(flock);
      continue;
    }
    // The broom can't take them out any more.
    for (const o of set) sweepCopies(o, near, []);
    const key = `${(first.material as THREE.Material).id} ${first.receiveShadow} ${first.userData.zicht}`;
    few.set(key, [...(few.get(key) ?? []), set]);
  }
  for (const sets of few.values()) joinSets(sets, groep, how);
  lookEach(w, (view) => {
    for (const flock of flocks) flock.look(view);
  });
}
