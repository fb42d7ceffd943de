/**
 * Draws many trees: models near the camera, pictures of the same models beyond. However many there
 * are, it takes a draw for each kind of tree that is near, and one for all the others.
 */
import * as THREE from 'three';
import type { Vec3 } from '../../../core/base/math';
import { kwaliteit, type QualityLevel } from '../../../core/base/quality';
import { decorAnim, type Engine } from '../../../core/picture/engine';
import { gkKitGeo } from '../../../world/models/copies';
import { GK_KIT } from '../../../world/models/library';
import { gkKitMat } from '../../../world/models/materials';
import { type FarTrees, farTrees, planes } from './fartrees';

export interface StuntTree {
  key: string;
  /** m */
  height: number;
  x: number;
  y: number;
  z: number;
  rot: number;
  tint: Vec3;
}

/** Up to here trees are models (m, to the edge of their ground cell). */
const NEAR: Readonly<Record<QualityLevel, number>> = { laag: 30, middel: 55, hoog: 95, ultra: 140 };
/** Side of the ground cells (m). */
const CELL = 32;
/** Up to here the shadow of what stands behind the camera falls into view (m). */
const CASTS = 30;

interface Cell {
  trees: number[];
  ball: THREE.Sphere;
  near: boolean;
}

function sortTrees(trees: readonly StuntTree[]): Cell[] {
  const cells = new Map<string, Cell>();
  trees.forEach(({ x, z }, nr) => {
    const name = `${Math.floor(x / CELL)},${Math.floor(z / CELL)}`;
    const cell = cells.get(name);
    if (cell) cell.trees.push(nr);
    else cells.set(name, { trees: [nr], ball: new THREE.Sphere(), near: false });
  });
  const box = new THREE.Box3();
  const top = new THREE.Vector3();
  for (const { trees: list, ball } of cells.values()) {
    box.makeEmpty();
    for (const nr of list) {
      const { x, y, z, height } = trees[nr];
      box.expandByPoint(top.set(x, y, z)).expandByPoint(top.set(x, y + height, z));
    }
    box.getBoundingSphere(ball);
    ball.radius += 4;
  }
  return [...cells.values()];
}

/** Room for the models of one kind of tree, of which those that are near are filled in. */
function modelsOf(key: string, most: number): THREE.InstancedMesh[] {
  return GK_KIT.modellen[key].delen.map(({ m }, nr) => {
    const material = gkKitMat(m);
    const o = new THREE.InstancedMesh(gkKitGeo(key, nr), material, most);
    o.setColorAt(0, new THREE.Color());
    o.customDepthMaterial = material.userData.diepte;
    o.castShadow = kwaliteit() !== 'laag';
    o.receiveShadow = true;
    o.frustumCulled = false;
    o.visible = false;
    o.count = 0;
    return o;
  });
}

/** All trees as pictures, in one draw. */
function picturesOf({ keys, wide, material }: FarTrees, trees: readonly StuntTree[]) {
  const o = new THREE.InstancedMesh(planes(), material, trees.length);
  const rows = Float32Array.from(trees, ({ key }) => keys.indexOf(key));
  const row = new THREE.InstancedBufferAttribute(rows.slice(), 1);
  o.geometry.setAttribute('pictureRow', row);
  const pose = new THREE.Object3D();
  const colour = new THREE.Color();
  trees.forEach(({ x, y, z, rot, height, tint: [r, g, b] }, k) => {
    pose.position.set(x, y, z);
    pose.rotation.y = rot;
    pose.scale.set(wide[rows[k]] * height, height, wide[rows[k]] * height);
    pose.updateMatrix();
    o.setMatrixAt(k, pose.matrix);
    o.setColorAt(k, colour.setRGB(r, g, b));
  });
  o.computeBoundingSphere();
  return { mesh: o, rows, row };
}

/** `keys` are the models of this land's trees. */
export function drawTrees(
  { renderer, camera }: Engine,
  group: THREE.Object3D,
  keys: readonly string[],
  trees: readonly StuntTree[],
): void {
  const album = trees.length > 0 ? farTrees(renderer, keys) : undefined;
  if (!album) return;
  const { mesh, rows, row } = picturesOf(album, trees);
  const counts = keys.map((key) => trees.filter((tree) => tree.key === key).length);
  const models = keys.map((key, k) => (counts[k] > 0 ? modelsOf(key, counts[k]) : []));
  for (const o of [mesh, ...models.flat()]) {
    // Nothing here grows near the road.
    o.userData.gk213Laat = true;
    group.add(o);
  }

  const cells = sortTrees(trees);
  const reach = NEAR[kwaliteit()];
  const frustum = new THREE.Frustum();
  const seen = new THREE.Matrix4();
  const pose = new THREE.Object3D();
  const colour = new THREE.Color();
  const place = (nr: number): void => {
    const { key, x, y, z, rot, height, tint } = trees[nr];
    pose.position.set(x, y, z);
    pose.rotation.y = rot;
    pose.scale.setScalar(height / GK_KIT.modellen[key].maat[1]);
    pose.updateMatrix();
    for (const o of models[rows[nr]]) {
      o.setMatrixAt(o.count, pose.matrix);
      o.setColorAt(o.count++, colour.setRGB(tint[0], tint[1], tint[2]));
    }
  };
  decorAnim.push(function woods() {
    album.photograph();
    camera.updateMatrixWorld();
    seen.multiplyMatrices(camera.projectionMatrix, camera.matrixWorldInverse);
    frustum.setFromProjectionMatrix(seen);
    let changed = false;
    for (const cell of cells) {
      const away = cell.ball.center.distanceTo(camera.position) - cell.ball.radius;
      const near = away < reach && (away < CASTS || frustum.intersectsSphere(cell.ball));
      if (near === cell.near) continue;
      cell.near = near;
      changed = true;
      for (const nr of cell.trees) row.array[nr] = near ? -1 : rows[nr];
    }
    if (!changed) return;
    row.needsUpdate = true;
    for (const list of models) for (const o of list) o.count = 0;
    for (const { near, trees: list } of cells) if (near) for (const nr of list) place(nr);
    for (const list of models)
      for (const o of list) {
        o.visible = o.count > 0;
        o.instanceMatrix.needsUpdate = true;
        if (o.instanceColor) o.instanceColor.needsUpdate = true;
      }
  });
}
