/** From mesh records to the renderer's geometry. */
import * as THREE from 'three';
import type { MeshData, MeshInstance } from './mesh';
import { gladNormalen, repairMesh } from './smooth';

/** GPU geometry of a mesh record. Changes the record: it is smoothed once and repaired. */
export function geometry(m: MeshData): THREE.BufferGeometry {
  if (m.glad) gladNormalen(m);
  repairMesh(m);
  const g = new THREE.BufferGeometry();
  g.setAttribute('position', new THREE.BufferAttribute(new Float32Array(m.p), 3));
  g.setAttribute('normal', new THREE.BufferAttribute(new Float32Array(m.n), 3));
  g.setAttribute('color', new THREE.BufferAttribute(new Float32Array(m.c), 3));
  const ListType = m.p.length / 3 > 65535 ? Uint32Array : Uint16Array;
  g.setIndex(new THREE.BufferAttribute(new ListType(m.i), 1));
  return g;
}

/**
 * Lays a shape's triangles into the list of a larger one, where its corners begin at `first`; returns
 * where the next shape's go. Short and called often: a browser makes such a function quick.
 */
export function layFaces(
  index: Uint16Array | Uint32Array,
  next: number,
  faces: ArrayLike<number>,
  first: number,
): number {
  for (let i = 0; i < faces.length; i++) index[next + i] = first + faces[i];
  return next + faces.length;
}

/** Lists of so few numbers are handed over whole: telling which part is new would cost more. */
const SHORT = 1024;

/** Hands the numbers of the first so many copies or corners to the graphics card, not the whole list. */
export function sendFirst(a: THREE.BufferAttribute, count: number): void {
  a.needsUpdate = true;
  if (a.array.length <= SHORT) return;
  // What no picture has fetched yet goes along.
  let n = count * a.itemSize;
  for (const range of a.updateRanges) n = Math.max(n, range.start + range.count);
  a.clearUpdateRanges();
  a.addUpdateRange(0, n);
}

const UP = new THREE.Vector3(0, 1, 0);

/** One draw of many copies of a geometry. */
export function instances(
  geo: THREE.BufferGeometry,
  material: THREE.Material,
  copies: readonly MeshInstance[],
): THREE.InstancedMesh {
  const im = new THREE.InstancedMesh(geo, material, Math.max(1, copies.length));
  im.count = copies.length;
  const place = new THREE.Vector3();
  const turn = new THREE.Quaternion();
  const scale = new THREE.Vector3();
  const matrix = new THREE.Matrix4();
  const tint = new THREE.Color();
  copies.forEach((k, nr) => {
    place.set(k.x, k.y, k.z);
    turn.setFromAxisAngle(UP, k.rot ?? 0);
    scale.setScalar(k.scale || 1);
    im.setMatrixAt(nr, matrix.compose(place, turn, scale));
    if (k.tint) tint.setRGB(k.tint[0], k.tint[1], k.tint[2]);
    else tint.setRGB(1, 1, 1);
    im.setColorAt(nr, tint);
  });
  im.instanceMatrix.needsUpdate = true;
  if (im.instanceColor) im.instanceColor.needsUpdate = true;
  im.castShadow = true;
  im.receiveShadow = true;
  return im;
}
