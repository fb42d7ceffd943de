/**
 * Gathers what stands still around a circuit into few draws, once everything stands: many copies of
 * a shape become a flock, shapes of which there are few are joined into ground cells. Both get
 * plainer with the distance, by less than a pixel.
 */

import * as THREE from 'three';
import { type Detail, Flock } from '../core/flock';
import { kwaliteit } from '../core/quality';
import { plainer } from '../core/simplify';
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
/**
 * A plainer shape is worth its draw when it saves so many triangles on all copies together; the last
 * of them more.
 */
const WORTH = [1500, 1500, 6000];
/** Up to so many triangles a set of copies is joined with others of its material. */
const FEW = 9000;
/** The same where a plainer shape needs no draw of its own, and a joined set is drawn in part. */
const WORTH_MOSAIC = [300, 300, 300];
const FEW_MOSAIC = 50000;
/** What is hidden from so near is better off as one flock than in cells of its own (m). */
const NEARBY = 200;
/** Side of the ground cells of what is joined; where each is a draw on "laag", and where it isn't (m). */
const CELL = 300;
const CELL_LOW = 700;
const CELL_MOSAIC = 64;
/** Cells with fewer triangles are joined with others of their surroundings. */
const THIN = 1500;

const trianglesOf = (geo: THREE.BufferGeometry): number =>
  (geo.index?.count ?? geo.attributes.position.count) / 3;

/** The shapes of a set of copies, from near to far. */
function detailsOf(geo: THREE.BufferGeometry, copies: number, worth = WORTH): Detail[] {
  const low = kwaliteit() === 'laag';
  const details: Detail[] = [{ shape: geo, from: 0 }];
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

/** Numbers of a mesh in the making. */
interface Joined {
  p: number[];
  n: number[];
  c: number[];
  i: number[];
}

function join(
  to: Joined,
  geo: THREE.BufferGeometry,
  matrix: THREE.Matrix4,
  tint: THREE.Color,
): void {
  const { position, normal, color } = geo.attributes;
  const turned = new THREE.Matrix3().getNormalMatrix(matrix);
  const v = new THREE.Vector3();
  const from = to.p.length / 3;
  for (let k = 0; k < position.count; k++) {
    v.fromBufferAttribute(position, k).applyMatrix4(matrix);
    to.p.push(v.x, v.y, v.z);
    v.fromBufferAttribute(normal, k).applyMatrix3(turned).normalize();
    to.n.push(v.x, v.y, v.z);
    to.c.push(color.getX(k) * tint.r, color.getY(k) * tint.g, color.getZ(k) * tint.b);
  }
  for (const k of geo.index?.array ?? []) to.i.push(from + k);
}

function addCell(to: Joined[], cell: Joined[]): void {
  for (const [nr, wide] of to.entries()) {
    const from = wide.p.length / 3;
    for (const k of cell[nr].i) wide.i.push(from + k);
    for (const list of ['p', 'n', 'c'] as const) for (const v of cell[nr][list]) wide[list].push(v);
  }
}

function shapeOf({ p, n, c, i }: Joined): THREE.BufferGeometry {
  const geo = new THREE.BufferGeometry();
  geo.setAttribute('position', new THREE.BufferAttribute(new Float32Array(p), 3));
  geo.setAttribute('normal', new THREE.BufferAttribute(new Float32Array(n), 3));
  geo.setAttribute('color', new THREE.BufferAttribute(new Float32Array(c), 3));
  geo.setIndex(i);
  geo.computeBoundingSphere();
  return geo;
}

/** Joins sets of one material; things stay whole, in the cell of their middle. */
function joinSets(sets: readonly CopySet[], group: THREE.Object3D, side: number): void {
  const [[first]] = sets;
  const whole = side === CELL_MOSAIC;
  const steps = whole ? [0, ...PLAINER_FROM] : [0, PLAINER_FROM[1]];
  const cells = new Map<string, Joined[]>();
  const matrix = new THREE.Matrix4();
  const tint = new THREE.Color(1, 1, 1);
  for (const set of sets) {
    const geo = set[0].geometry;
    const copies = set.reduce((sum, o) => sum + o.count, 0);
    const details = detailsOf(geo, copies, whole ? WORTH_MOSAIC : WORTH);
    const shapes = steps.map(
      (step) => (details.findLast(({ from }) => from <= step) ?? details[0]).shape,
    );
    for (const o of set) {
      for (let k = 0; k < o.count; k++) {
        o.getMatrixAt(k, matrix);
        if (matrix.determinant() === 0) continue;
        if (o.instanceColor) o.getColorAt(k, tint);
        const key = [12, 14].map((e) => Math.floor(matrix.elements[e] / side)).join();
        let cell = cells.get(key);
        if (!cell) cells.set(key, (cell = shapes.map(() => ({ p: [], n: [], c: [], i: [] }))));
        for (const [nr, shape] of shapes.entries()) join(cell[nr], shape, matrix, tint);
      }
    }
  }
  if (!whole) joinThin(cells, ([near]) => near.i.length < 3 * THIN, addCell);
  const sight: number = first.userData.zicht ?? NaN;
  for (const cell of cells.values()) {
    let ball: THREE.Sphere | null = null;
    for (const [nr, numbers] of cell.entries()) {
      const from = steps[nr];
      if (from >= sight) break;
      const mesh = new THREE.Mesh(shapeOf(numbers), first.material);
      mesh.receiveShadow = first.receiveShadow;
      // Not to be looked at again by what sweeps single things.
      mesh.userData = { part: first.userData.part, brok: true, joined: true };
      // Each begins where the other ends.
      mesh.geometry.boundingSphere = ball ??= mesh.geometry.boundingSphere;
      if (nr > 0) mesh.userData.from = from;
      if (nr + 1 < steps.length && !(sight <= steps[nr + 1])) mesh.userData.zicht = steps[nr + 1];
      else if (!Number.isNaN(sight)) mesh.userData.zicht = sight;
      group.add(mesh);
    }
  }
}

const hasPicture = (geo: THREE.BufferGeometry): boolean => !geo.attributes.color || !geo.index;

export function gatherCopies(w: World): void {
  const { groep, near } = w;
  const mosaics = hasMosaics(w);
  const flocks: Flock[] = [];
  const few = new Map<string, CopySet[]>();
  for (const set of setsOf(groep)) {
    const [first] = set;
    const geo = first.geometry;
    const copies = set.reduce((sum, o) => sum + o.count, 0);
    groep.remove(...set);
    const own = mosaics
      ? copies * trianglesOf(geo) > FEW_MOSAIC
      : copies * trianglesOf(geo) > FEW || first.userData.zicht < NEARBY;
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
  const apart = kwaliteit() === 'laag' ? CELL_LOW : CELL;
  const side = mosaics ? CELL_MOSAIC : apart;
  for (const sets of few.values()) joinSets(sets, groep, side);
  lookEach(w, (view) => {
    for (const flock of flocks) flock.look(view);
  });
}
