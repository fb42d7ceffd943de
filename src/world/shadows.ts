/**
 * The shadows of everything that stands still around a circuit: coarse shapes in small ground cells,
 * drawn together, and only where the player comes near. What they stand for casts none itself.
 */

import * as THREE from 'three';
import { shadowShape } from '../core/picture/casters';
import { castsOnRoad, type NearSamples } from './base/samples';
import type { World } from './base/types';

/** Side of the ground cells (m). */
const CELL = 40;
/** Corners and triangles of one ground cell. */
interface Cell {
  p: number[];
  i: number[];
  /** corners of the merged mesh that is being cut, by their number there */
  moved: Map<number, number>;
}

/** Leaves cut out of a picture would throw the shadow of the whole picture. */
const cutOut = (m: THREE.Material | THREE.Material[]): boolean =>
  Array.isArray(m) || m.alphaTest > 0 || m.transparent;

class Baker {
  readonly cells = new Map<string, Cell>();
  private readonly place = new THREE.Vector3();

  constructor(private readonly near: NearSamples) {}

  private cellAt(x: number, z: number): Cell {
    const key = `${Math.floor(x / CELL)},${Math.floor(z / CELL)}`;
    let cell = this.cells.get(key);
    if (!cell) this.cells.set(key, (cell = { p: [], i: [], moved: new Map() }));
    return cell;
  }

  reaches(x: number, z: number, radius: number): boolean {
    return castsOnRoad(this.near, x, z, radius);
  }

  /** One thing, whole in the cell of its middle. */
  thing(geo: THREE.BufferGeometry, matrix: THREE.Matrix4): void {
    if (!geo.boundingSphere) geo.computeBoundingSphere();
    const ball = geo.boundingSphere;
    if (!ball || matrix.determinant() === 0) return;
    const { place } = this;
    const { x, z } = place.copy(ball.center).applyMatrix4(matrix);
    if (!this.reaches(x, z, ball.radius * matrix.getMaxScaleOnAxis())) return;
    const { p, i } = this.cellAt(x, z);
    const from = p.length / 3;
    const { position } = geo.attributes;
    for (let k = 0; k < position.count; k++) {
      place.fromBufferAttribute(position, k).applyMatrix4(matrix);
      p.push(place.x, place.y, place.z);
    }
    if (geo.index) for (const k of geo.index.array) i.push(from + k);
    else for (let k = 0; k < position.count; k++) i.push(from + k);
  }

  /** What runs along the road, cut into its triangles. */
  strip(geo: THREE.BufferGeometry): void {
    const { position } = geo.attributes;
    const index = geo.index?.array ?? Array.from({ length: position.count }, (_, k) => k);
    for (const cell of this.cells.values()) cell.moved.clear();
    for (let t = 0; t < index.length; t += 3) {
      const x = position.getX(index[t]);
      const z = position.getZ(index[t]);
      const { p, i, moved } = this.cellAt(x, z);
      for (let k = t; k < t + 3; k++) {
        let nr = moved.get(index[k]);
        if (nr === undefined) {
          nr = p.length / 3;
          moved.set(index[k], nr);
          p.push(position.getX(index[k]), position.getY(index[k]), position.getZ(index[k]));
        }
        i.push(nr);
      }
    }
  }
}

/** Large shapes that run along the road; the rest of what stands still is a thing of its own. */
const LONG = 40;

/** Hands the shadows of everything that stands still to the engine's casters. */
export function bakeShadows({ engine, groep, near, common }: World): void {
  const baker = new Baker(near);
  const matrix = new THREE.Matrix4();
  for (const o of groep.children) {
    if (!(o instanceof THREE.Mesh) || !o.castShadow || cutOut(o.material)) continue;
    if (o.userData.ownShadow) continue;
    const geo: THREE.BufferGeometry = o.geometry;
    if (o instanceof THREE.InstancedMesh) {
      const shape = shadowShape(geo);
      for (let k = 0; k < o.count; k++) {
        o.getMatrixAt(k, matrix);
        baker.thing(shape, matrix);
      }
    } else if (o.userData.brok) {
      baker.strip(geo);
    } else {
      if (!geo.boundingSphere) geo.computeBoundingSphere();
      if ((geo.boundingSphere?.radius ?? 0) > LONG) baker.strip(geo);
      else {
        o.updateMatrixWorld();
        baker.thing(shadowShape(geo), o.matrixWorld);
      }
    }
    o.castShadow = false;
  }
  for (const { shape, at } of common.shadows) baker.thing(shape, at);
  for (const [key, { p }] of [...baker.cells])
    if (!baker.reaches(p[0], p[2], CELL)) baker.cells.delete(key);
  for (const { p, i } of baker.cells.values()) {
    const shape = new THREE.BufferGeometry();
    shape.setAttribute('position', new THREE.BufferAttribute(new Float32Array(p), 3));
    shape.setIndex(i);
    shape.computeBoundingSphere();
    engine.casters.add(shape);
  }
  engine.casters.join();
}
