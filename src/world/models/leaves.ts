/** Trees for far away: a quarter of the leaves, each so much larger that the crown stays as dense. */
import * as THREE from 'three';
import { pack } from '../../core/shapes/simplify';

const KEEP = 4;
const LARGER = 1.8;
/** Corners of a leaf, and of a twig at most. */
const LEAF = 6;
const TWIG = 18;

/** The triangles of a shape by the piece they hang together in, each a list of corners. */
function piecesOf(geo: THREE.BufferGeometry): number[][] {
  const index = geo.index?.array ?? [];
  const leader = Array.from({ length: geo.attributes.position.count }, (_, k) => k);
  const lead = (k: number): number => {
    let at = k;
    while (leader[at] !== at) at = leader[at] = leader[leader[at]];
    return at;
  };
  for (let t = 0; t < index.length; t += 3) {
    leader[lead(index[t])] = lead(index[t + 1]);
    leader[lead(index[t + 1])] = lead(index[t + 2]);
  }
  const pieces = new Map<number, number[]>();
  for (let t = 0; t < index.length; t++) {
    const key = lead(index[t]);
    const piece = pieces.get(key);
    if (piece) piece.push(index[t]);
    else pieces.set(key, [index[t]]);
  }
  return [...pieces.values()];
}

const made = new WeakMap<THREE.BufferGeometry, THREE.BufferGeometry>();

/** A tree whose leaves are pictures on two triangles each; what is larger stays as it is. */
export function fewerLeaves(geo: THREE.BufferGeometry): THREE.BufferGeometry {
  const known = made.get(geo);
  if (known) return known;
  const index: number[] = [];
  const leaves: number[][] = [];
  let nr = 0;
  const pieces = piecesOf(geo);
  // A cactus has none.
  if (!pieces.some((piece) => piece.length <= LEAF)) return geo;
  for (const piece of pieces) {
    if (piece.length <= TWIG && nr++ % KEEP > 0) continue;
    if (piece.length <= LEAF) leaves.push([...new Set(piece)]);
    index.push(...piece);
  }
  const grown = geo.clone();
  const { position } = grown.attributes;
  const middle = new THREE.Vector3();
  const corner = new THREE.Vector3();
  for (const leaf of leaves) {
    middle.set(0, 0, 0);
    for (const k of leaf) middle.add(corner.fromBufferAttribute(position, k));
    middle.divideScalar(leaf.length);
    for (const k of leaf) {
      corner.fromBufferAttribute(position, k).sub(middle).multiplyScalar(LARGER).add(middle);
      position.setXYZ(k, corner.x, corner.y, corner.z);
    }
  }
  const far = pack(grown, Uint32Array.from(index));
  made.set(geo, far);
  return far;
}
