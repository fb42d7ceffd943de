/**
 * Many things that stand still, drawn in one call: the mesh holds all of them in small tiles, and each
 * picture takes only the tiles that it shows, near ones first.
 */
import * as THREE from 'three';
import { layFaces } from './geometry';

/** Least side of the tiles on the ground (m). */
const TILE = 64;
/** So few triangles aren't cut any more, however far they reach. */
const WHOLE = 40;

/** Some triangles that lie together: a range of the list of corners. */
interface Tile {
  begin: number;
  end: number;
  box: THREE.Box3;
}

/** What one of the joined meshes was, and from where it is seen. */
interface Piece {
  ball: THREE.Sphere;
  begin: number;
  end: number;
}

/** More tiles than any mosaic has. */
const NUMBERS = 2 ** 20;

/** What each picture asks of a piece, as so many numbers: its ball, its distances, its tiles. */
const FACTS = 8;

/** What a mosaic looks at to choose what it draws. */
export interface MosaicView {
  eye: THREE.Vector3;
  frustum: THREE.Frustum;
  /** nothing is drawn beyond, save what is seen at any distance (m) */
  limit: number;
}

type List = Uint16Array | Uint32Array;

/** The box around the corners in a part of a list. */
function boxOf(list: List, p: ArrayLike<number>, from: number, to: number): THREE.Box3 {
  let [x0, y0, z0, x1, y1, z1] = [Infinity, Infinity, Infinity, -Infinity, -Infinity, -Infinity];
  for (let i = from; i < to; i++) {
    const o = 3 * list[i];
    const [x, y, z] = [p[o], p[o + 1], p[o + 2]];
    if (x < x0) x0 = x;
    if (x > x1) x1 = x;
    if (y < y0) y0 = y;
    if (y > y1) y1 = y;
    if (z < z0) z0 = z;
    if (z > z1) z1 = z;
  }
  return new THREE.Box3(new THREE.Vector3(x0, y0, z0), new THREE.Vector3(x1, y1, z1));
}

/** Sorts the triangles of a list into ground cells and cuts full ones again; ranges begin at `first`. */
function cut(list: List, p: ArrayLike<number>, first: number, cell: number, least: number): Tile[] {
  if (list.length <= 3 * WHOLE || cell < least) {
    const box = boxOf(list, p, 0, list.length);
    return [{ begin: first, end: first + list.length, box }];
  }
  const groups = new Map<number, number[]>();
  for (let t = 0; t < list.length; t += 3) {
    const [a, b, c] = [3 * list[t], 3 * list[t + 1], 3 * list[t + 2]];
    const x = Math.floor((p[a] + p[b] + p[c]) / 3 / cell);
    const z = Math.floor((p[a + 2] + p[b + 2] + p[c + 2]) / 3 / cell);
    const key = 4096 * x + z;
    const group = groups.get(key);
    if (group) group.push(t);
    else groups.set(key, [t]);
  }
  const was = list.slice();
  let next = 0;
  return [...groups.values()].flatMap((triangles) => {
    const from = next;
    for (const t of triangles) for (let k = t; k < t + 3; k++) list[next++] = was[k];
    return cut(list.subarray(from, next), p, first + from, cell / 2, least);
  });
}

/** The tiles of a list of triangles: small where there are many. */
function tilesOf(list: List, p: ArrayLike<number>, first: number, side: number): Tile[] {
  const { min, max } = boxOf(list, p, 0, list.length);
  const wide = Math.max(max.x - min.x, max.z - min.z);
  // What is little wider than a tile stays one.
  const cell = wide < 1.5 * side ? 0 : side * 2 ** Math.floor(Math.log2(wide / side));
  return cut(list, p, first, cell, side);
}

/** One geometry of several with the same attributes. */
function joined(geos: readonly THREE.BufferGeometry[]): THREE.BufferGeometry {
  const out = new THREE.BufferGeometry();
  const corners = geos.reduce((sum, g) => sum + g.attributes.position.count, 0);
  for (const [name, first] of Object.entries(geos[0].attributes)) {
    const values = new Float32Array(corners * first.itemSize);
    let at = 0;
    for (const g of geos) {
      values.set(g.attributes[name].array, at);
      at += g.attributes[name].array.length;
    }
    out.setAttribute(name, new THREE.BufferAttribute(values, first.itemSize));
  }
  const length = geos.reduce((sum, g) => sum + (g.index?.count ?? 0), 0);
  const list = corners > 65535 ? new Uint32Array(length) : new Uint16Array(length);
  let from = 0;
  let at = 0;
  for (const g of geos) {
    at = layFaces(list, at, g.index?.array ?? [], from);
    from += g.attributes.position.count;
  }
  out.setIndex(new THREE.BufferAttribute(list, 1));
  out.computeBoundingSphere();
  return out;
}

/** The six planes of what a camera sees, as four numbers each. */
const planes = new Float64Array(24);

function readPlanes({ planes: six }: THREE.Frustum): void {
  for (let k = 0; k < 6; k++) {
    const { normal, constant } = six[k];
    planes[4 * k] = normal.x;
    planes[4 * k + 1] = normal.y;
    planes[4 * k + 2] = normal.z;
    planes[4 * k + 3] = constant;
  }
}

/** Whether a ball, four numbers from a place in a list on, touches what was last read. */
function ballInView(balls: Float64Array, o: number): boolean {
  for (let k = 0; k < 24; k += 4) {
    const away =
      planes[k] * balls[o] +
      planes[k + 1] * balls[o + 1] +
      planes[k + 2] * balls[o + 2] +
      planes[k + 3];
    if (away < -balls[o + 3]) return false;
  }
  return true;
}

/** The same for a box, six numbers from a place in a list on. */
function inView(boxes: Float32Array, o: number): boolean {
  for (let k = 0; k < 24; k += 4) {
    const x = planes[k];
    const y = planes[k + 1];
    const z = planes[k + 2];
    const corner =
      x * boxes[x > 0 ? o + 3 : o] +
      y * boxes[y > 0 ? o + 4 : o + 1] +
      z * boxes[z > 0 ? o + 5 : o + 2];
    if (corner + planes[k + 3] < 0) return false;
  }
  return true;
}

/** Distance of a point to such a box (m, squared). */
function distanceTo(boxes: Float32Array, o: number, { x, y, z }: THREE.Vector3): number {
  const dx = Math.max(boxes[o] - x, 0, x - boxes[o + 3]);
  const dy = Math.max(boxes[o + 1] - y, 0, y - boxes[o + 4]);
  const dz = Math.max(boxes[o + 2] - z, 0, z - boxes[o + 5]);
  return dx * dx + dy * dy + dz * dz;
}

const nearest = new THREE.Box3();

export class Mosaic extends THREE.Mesh {
  /** by its middle the renderer sorts what it draws */
  readonly boundingSphere = new THREE.Sphere();
  private readonly pieces: Piece[];
  private readonly facts: Float64Array;
  /** every triangle, piece by piece and tile by tile */
  private readonly all: THREE.BufferAttribute;
  private readonly shown: THREE.BufferAttribute;
  /** Of each tile its box, and where its triangles begin and end. */
  private readonly boxes: Float32Array;
  private readonly ranges: Uint32Array;
  /** the tiles of the last picture: whole distances (m, squared) before their numbers, for the sorting */
  private readonly picked: Float64Array;
  private stamp = 0;

  /** All meshes have one material and the same attributes; they keep their distances. */
  constructor(sources: readonly THREE.Mesh[], side = TILE) {
    const geo = joined(sources.map((o) => o.geometry));
    super(geo, sources[0].material);
    const { index, attributes } = geo;
    if (!index) throw new Error('a mosaic without triangles');
    this.all = index;
    const list = index.array as List;
    const tiles: Tile[] = [];
    let begin = 0;
    this.facts = new Float64Array(FACTS * sources.length);
    this.pieces = sources.map(({ geometry, userData }, nr) => {
      const end = begin + (geometry.index?.count ?? 0);
      if (!geometry.boundingSphere) geometry.computeBoundingSphere();
      const first = tiles.length;
      tiles.push(...tilesOf(list.subarray(begin, end), attributes.position.array, begin, side));
      const ball = geometry.boundingSphere ?? new THREE.Sphere();
      const { from = -Infinity, zicht = NaN } = userData;
      const { x, y, z } = ball.center;
      this.facts.set([x, y, z, ball.radius, from, zicht, first, tiles.length], FACTS * nr);
      const piece = { ball, begin, end };
      begin = end;
      return piece;
    });
    this.boxes = new Float32Array(6 * tiles.length);
    this.ranges = new Uint32Array(2 * tiles.length);
    for (const [k, { box, begin, end }] of tiles.entries()) {
      box.min.toArray(this.boxes, 6 * k);
      box.max.toArray(this.boxes, 6 * k + 3);
      this.ranges.set([begin, end], 2 * k);
    }
    this.picked = new Float64Array(tiles.length);
    this.shown = new THREE.BufferAttribute(list.slice(), 1).setUsage(THREE.DynamicDrawUsage);
    geo.setIndex(this.shown);
    this.frustumCulled = false;
    this.matrixAutoUpdate = false;
  }

  /** Chooses what the next picture shows. */
  look({ eye, frustum, limit }: MosaicView): void {
    const { facts, boxes, picked } = this;
    readPlanes(frustum);
    let count = 0;
    let stamp = 7;
    for (let o = 0; o < facts.length; o += FACTS) {
      const dx = facts[o] - eye.x;
      const dy = facts[o + 1] - eye.y;
      const dz = facts[o + 2] - eye.z;
      const d = Math.sqrt(dx * dx + dy * dy + dz * dz) - facts[o + 3];
      // Drawn from and up to these distances, at any for Infinity. Not a number: hidden in the fog alone.
      const sight = facts[o + 5];
      if (d < facts[o + 4] || d >= sight) continue;
      const far = sight === Infinity ? Infinity : limit;
      if (d >= far || !ballInView(facts, o)) continue;
      const last = facts[o + 7];
      for (let nr = facts[o + 6]; nr < last; nr++) {
        if (!inView(boxes, 6 * nr)) continue;
        const away = distanceTo(boxes, 6 * nr, eye);
        if (away >= far * far) continue;
        picked[count++] = Math.floor(away) * NUMBERS + nr;
        stamp = (Math.imul(stamp, 31) + nr) | 0;
      }
    }
    this.visible = count > 0;
    if (stamp === this.stamp) return;
    this.stamp = stamp;
    this.lay(picked.subarray(0, count).sort());
  }

  /** Puts the triangles of some tiles into the picture, in this order. */
  private lay(tiles: Float64Array): void {
    const { all, boxes, ranges, shown } = this;
    const to = shown.array as List;
    const from = all.array as List;
    let n = 0;
    for (let k = 0; k < tiles.length; k++) {
      const nr = tiles[k] % NUMBERS;
      const begin = ranges[2 * nr];
      const end = ranges[2 * nr + 1];
      to.set(from.subarray(begin, end), n);
      n += end - begin;
    }
    this.geometry.setDrawRange(0, n);
    if (n === 0) return;
    const first = tiles[0] % NUMBERS;
    nearest.min.fromArray(boxes, 6 * first);
    nearest.max.fromArray(boxes, 6 * first + 3);
    nearest.getBoundingSphere(this.boundingSphere);
    shown.clearUpdateRanges();
    shown.addUpdateRange(0, n);
    shown.needsUpdate = true;
  }

  /** A ray meets everything, whatever the last picture showed. */
  override raycast(ray: THREE.Raycaster, hits: THREE.Intersection[]): void {
    const { geometry, all, shown } = this;
    const { start, count } = geometry.drawRange;
    geometry.setIndex(all);
    for (const { ball, begin, end } of this.pieces) {
      if (!ray.ray.intersectsSphere(ball)) continue;
      geometry.setDrawRange(begin, end - begin);
      super.raycast(ray, hits);
    }
    geometry.setIndex(shown);
    geometry.setDrawRange(start, count);
  }
}

/** What may share a mosaic: the same material, attributes and place among what is drawn. */
function kindOf(o: THREE.Mesh): string | null {
  const { geometry: geo, material, name, children, matrix, renderOrder, receiveShadow } = o;
  if (o instanceof THREE.InstancedMesh || Array.isArray(material) || material.transparent)
    return null;
  if (name || children.length > 0 || !geo.index || geo.groups.length > 0) return null;
  if (o.onBeforeRender !== THREE.Object3D.prototype.onBeforeRender) return null;
  o.updateMatrix();
  if (!matrix.equals(ORIGIN)) return null;
  const attributes = Object.entries(geo.attributes).map(([key, a]) => {
    const plain = a instanceof THREE.BufferAttribute && a.array instanceof Float32Array;
    return plain ? `${key}${a.itemSize}` : null;
  });
  if (attributes.includes(null)) return null;
  return [material.uuid, renderOrder, receiveShadow, o.userData.part, ...attributes.sort()].join();
}

const ORIGIN = new THREE.Matrix4();

/** Puts mosaics in the place of meshes that can be drawn together. */
export function makeMosaics(
  group: THREE.Object3D,
  meshes: readonly THREE.Mesh[],
  side?: number,
): Mosaic[] {
  const kinds = new Map<string, THREE.Mesh[]>();
  for (const o of meshes) {
    const kind = kindOf(o);
    if (kind === null) continue;
    const list = kinds.get(kind);
    if (list) list.push(o);
    else kinds.set(kind, [o]);
  }
  return [...kinds.values()].map((list) => {
    const [{ receiveShadow, castShadow, renderOrder, customDepthMaterial, userData }] = list;
    const o = new Mosaic(list, side);
    Object.assign(o, { receiveShadow, castShadow, renderOrder, customDepthMaterial });
    o.userData = { part: userData.part, joined: true };
    group.remove(...list);
    group.add(o);
    return o;
  });
}
