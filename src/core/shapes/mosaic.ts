/**
 * Many things that stand still, drawn in one call: the mesh holds all of them in small tiles, and each
 * picture takes only the tiles that it shows, near ones first.
 */
import * as THREE from 'three';
import { layFaces } from './geometry';

/** Side of the tiles on the ground (m). */
const TILE = 64;
/** A mesh with fewer triangles stays one tile. */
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
  /** drawn from and up to these distances (m); at any distance for Infinity */
  from: number;
  sight: number;
  begin: number;
  end: number;
  tiles: Tile[];
}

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

/** Sorts the triangles of a list into tiles, whose ranges begin at `first`. */
function tilesOf(list: List, p: ArrayLike<number>, first: number, side: number): Tile[] {
  const all = boxOf(list, p, 0, list.length);
  const wide = Math.max(all.max.x - all.min.x, all.max.z - all.min.z);
  if (list.length <= 3 * WHOLE || wide < 1.5 * side)
    return [{ begin: first, end: first + list.length, box: all }];
  const groups = new Map<number, number[]>();
  for (let t = 0; t < list.length; t += 3) {
    const [a, b, c] = [3 * list[t], 3 * list[t + 1], 3 * list[t + 2]];
    const x = Math.floor((p[a] + p[b] + p[c]) / 3 / side);
    const z = Math.floor((p[a + 2] + p[b + 2] + p[c + 2]) / 3 / side);
    const key = 4096 * x + z;
    const group = groups.get(key);
    if (group) group.push(t);
    else groups.set(key, [t]);
  }
  const was = list.slice();
  let next = 0;
  return [...groups.values()].map((triangles) => {
    const from = next;
    for (const t of triangles) for (let k = t; k < t + 3; k++) list[next++] = was[k];
    return { begin: first + from, end: first + next, box: boxOf(list, p, from, next) };
  });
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

const near = new THREE.Vector3();

export class Mosaic extends THREE.Mesh {
  /** by its middle the renderer sorts what it draws */
  readonly boundingSphere = new THREE.Sphere();
  private readonly pieces: Piece[];
  /** every triangle, piece by piece and tile by tile */
  private readonly all: THREE.BufferAttribute;
  private readonly shown: THREE.BufferAttribute;
  private readonly picked: { tile: Tile; away: number }[] = [];
  private stamp = 0;

  /** All meshes have one material and the same attributes; they keep their distances. */
  constructor(sources: readonly THREE.Mesh[], side = TILE) {
    const geo = joined(sources.map((o) => o.geometry));
    super(geo, sources[0].material);
    const { index, attributes } = geo;
    if (!index) throw new Error('a mosaic without triangles');
    this.all = index;
    const list = index.array as List;
    let begin = 0;
    this.pieces = sources.map(({ geometry, userData }) => {
      const end = begin + (geometry.index?.count ?? 0);
      if (!geometry.boundingSphere) geometry.computeBoundingSphere();
      const piece = {
        ball: geometry.boundingSphere ?? new THREE.Sphere(),
        from: userData.from ?? -Infinity,
        sight: userData.zicht ?? NaN,
        begin,
        end,
        tiles: tilesOf(list.subarray(begin, end), attributes.position.array, begin, side),
      };
      begin = end;
      return piece;
    });
    this.shown = new THREE.BufferAttribute(list.slice(), 1).setUsage(THREE.DynamicDrawUsage);
    geo.setIndex(this.shown);
    this.frustumCulled = false;
  }

  /** Chooses what the next picture shows. */
  look({ eye, frustum, limit }: MosaicView): void {
    const { picked } = this;
    picked.length = 0;
    let stamp = 7;
    for (const { ball, from, sight, tiles } of this.pieces) {
      const away = ball.center.distanceTo(eye) - ball.radius;
      // Not a number: hidden in the fog alone.
      if (away < from || away >= sight) continue;
      const far = sight === Infinity ? Infinity : limit;
      if (away >= far) continue;
      for (const tile of tiles) {
        if (!frustum.intersectsBox(tile.box)) continue;
        const d = tile.box.clampPoint(eye, near).distanceToSquared(eye);
        if (d >= far * far) continue;
        picked.push({ tile, away: d });
        stamp = (Math.imul(stamp, 31) + tile.begin) | 0;
      }
    }
    this.visible = picked.length > 0;
    if (stamp === this.stamp) return;
    this.stamp = stamp;
    picked.sort((a, b) => a.away - b.away);
    const to = this.shown.array as List;
    const from = this.all.array as List;
    let n = 0;
    for (const { tile } of picked) {
      to.set(from.subarray(tile.begin, tile.end), n);
      n += tile.end - tile.begin;
    }
    this.geometry.setDrawRange(0, n);
    if (n === 0) return;
    picked[0].tile.box.getBoundingSphere(this.boundingSphere);
    this.shown.clearUpdateRanges();
    this.shown.addUpdateRange(0, n);
    this.shown.needsUpdate = true;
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
