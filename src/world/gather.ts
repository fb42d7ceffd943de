/**
 * Gathers what stands still around a circuit into few draws, once everything stands: many copies of
 * a shape become a flock, shapes of which there are few are joined into ground cells. Both get
 * plainer with the distance, by less than a pixel.
 */

import * as THREE from 'three';
import { sights } from '../core/engine';
import { type Detail, Flock, type FlockView } from '../core/flock';
import { kwaliteit } from '../core/quality';
import { plainer } from '../core/simplify';
import { joinThin } from './base/cells';
import type { World } from './base/types';
import { sweepCopies } from './broom';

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
/** What is hidden from so near is better off as one flock than in cells of its own (m). */
const NEARBY = 200;
/** Side of the ground cells of what is joined; on "laag", where draws are dear, and there in cities (m). */
const CELL = 300;
const CELL_LOW = 900;
const CELL_CITY_LOW = 700;
/** Cells with fewer triangles are joined with others of their surroundings. */
const THIN = 1500;

const trianglesOf = (geo: THREE.BufferGeometry): number =>
  (geo.index?.count ?? geo.attributes.position.count) / 3;

/** The shapes of a set of copies, from near to far. */
function detailsOf(geo: THREE.BufferGeometry, copies: number): Detail[] {
  const low = kwaliteit() === 'laag';
  const details: Detail[] = [{ shape: geo, from: 0 }];
  // A picture on a shape would be torn.
  if (geo.attributes.uv) return details;
  if (low && trianglesOf(geo) > 60) details[0].shape = plainer(geo, NEAR_LOW);
  const share = low ? SHARE_LOW : SHARE;
  for (const [nr, from] of PLAINER_FROM.slice(0, low ? 3 : 2).entries()) {
    const last = details[details.length - 1].shape;
    if ((trianglesOf(last) - 4) * copies < WORTH[nr]) break;
    const own: unknown = from === PLAINER_FROM[1] && geo.userData.far;
    // Windows and other small parts run together where they are a pixel or two.
    const grain = low && from > PLAINER_FROM[0] ? GRAIN * share * from : undefined;
    const shape = own instanceof THREE.BufferGeometry ? own : plainer(geo, share * from, { grain });
    if ((trianglesOf(last) - trianglesOf(shape)) * copies >= WORTH[nr])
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

/** A ground cell of joined things, near and from afar. */
interface Patch {
  meshes: THREE.Mesh[];
  ball: THREE.Sphere;
  sight: number;
}

/** Joins sets of one material; things stay whole, in the cell of their middle. */
function joinSets(sets: readonly CopySet[], group: THREE.Object3D, side: number): Patch[] {
  const [[first]] = sets;
  const cells = new Map<string, Joined[]>();
  const matrix = new THREE.Matrix4();
  const tint = new THREE.Color(1, 1, 1);
  for (const set of sets) {
    const geo = set[0].geometry;
    const copies = set.reduce((sum, o) => sum + o.count, 0);
    const details = detailsOf(geo, copies);
    const plain = details.findLast(({ from }) => from <= PLAINER_FROM[1]) ?? details[0];
    const shapes = [details[0].shape, plain.shape];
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
  joinThin(cells, ([near]) => near.i.length < 3 * THIN, addCell);
  return [...cells.values()].map((cell) => {
    const meshes = cell.map((numbers) => {
      const mesh = new THREE.Mesh(shapeOf(numbers), first.material);
      mesh.receiveShadow = first.receiveShadow;
      mesh.userData.part = first.userData.part;
      // Not to be looked at again by what hides and sweeps single things.
      mesh.userData.joined = true;
      group.add(mesh);
      return mesh;
    });
    const ball = meshes[0].geometry.boundingSphere ?? new THREE.Sphere();
    return { meshes, ball, sight: first.userData.zicht ?? Infinity };
  });
}

const hasPicture = (geo: THREE.BufferGeometry): boolean => !geo.attributes.color || !geo.index;

export function gatherCopies({ engine, groep, near, hides }: World): void {
  const flocks: Flock[] = [];
  const few = new Map<string, CopySet[]>();
  for (const set of setsOf(groep)) {
    const [first] = set;
    const geo = first.geometry;
    const copies = set.reduce((sum, o) => sum + o.count, 0);
    groep.remove(...set);
    const own = copies * trianglesOf(geo) > FEW || first.userData.zicht < NEARBY;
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
  const low = hides ? CELL_CITY_LOW : CELL_LOW;
  const side = kwaliteit() === 'laag' ? low : CELL;
  const patches = [...few.values()].flatMap((sets) => joinSets(sets, groep, side));

  const view: FlockView = {
    eye: new THREE.Vector3(),
    frustum: new THREE.Frustum(),
    limit: Infinity,
    hides,
  };
  const seen = new THREE.Matrix4();
  sights.push((camera) => {
    const { scene } = engine;
    camera.updateMatrixWorld();
    view.eye.setFromMatrixPosition(camera.matrixWorld);
    view.frustum.setFromProjectionMatrix(
      seen.multiplyMatrices(camera.projectionMatrix, camera.matrixWorldInverse),
    );
    view.limit = scene.fog instanceof THREE.Fog ? scene.fog.far * 1.04 : Infinity;
    for (const flock of flocks) flock.look(view);
    for (const { meshes, ball, sight } of patches) {
      const away = ball.center.distanceTo(view.eye) - ball.radius;
      const plain = away >= PLAINER_FROM[1];
      meshes[0].visible = !plain && away < sight;
      meshes[1].visible = plain && away < Math.min(sight, view.limit);
    }
  });
}
