/**
 * Copies of models, instanced: for what stands in great numbers or moves. What stands still along a
 * circuit is merged instead (merged.ts).
 */
import * as THREE from 'three';
import type { Vec3 } from '../../core/base/math';
import { ownValue } from '../../core/base/storage';
import { instances } from '../../core/shapes/geometry';
import type { MeshInstance } from '../../core/shapes/mesh';
import { GK_KIT, isBanner, shapeOf } from './library';
import { gkKitMat } from './materials';

/** Long lists are split into ground cells of this side (m). */
const CELL = 140;
const MANY = 60;

/** Which of the keys each copy takes: a fixed pattern by its number and place. */
export function shareOut(
  list: readonly MeshInstance[],
  keys: readonly string[],
  step: number,
  byX: number,
  byZ: number,
): Map<string, MeshInstance[]> {
  const shares = new Map<string, MeshInstance[]>();
  list.forEach((k, i) => {
    if (k.gone) return;
    const key = keys[(i * step + Math.floor(Math.abs(k.x * byX + k.z * byZ))) % keys.length];
    const share = shares.get(key);
    if (share) share.push(k);
    else shares.set(key, [k]);
  });
  return shares;
}

/** The pattern of the kit and of the props, by which lists are shared out. */
export const byKit = (list: readonly MeshInstance[], keys: readonly string[]) =>
  shareOut(list, keys, 7, 13, 7);

const stretched = new WeakSet<THREE.BufferGeometry>();

/** The shape of part `nr` of a kit model. Surfaces with moving pictures show all of them. */
export function gkKitGeo(key: string, nr: number): THREE.BufferGeometry {
  const geo = shapeOf(`${key}#${nr}`);
  const { uv } = geo.attributes;
  if (!isBanner(GK_KIT.mats[GK_KIT.modellen[key].delen[nr].m].tex) || stretched.has(geo))
    return geo;
  stretched.add(geo);
  for (const axis of [0, 1]) {
    const all = Array.from({ length: uv.count }, (_, i) => uv.getComponent(i, axis));
    const low = all.reduce((a, b) => Math.min(a, b));
    const span = Math.max(1e-6, all.reduce((a, b) => Math.max(a, b)) - low);
    for (const [i, v] of all.entries()) uv.setComponent(i, axis, (v - low) / span);
  }
  return geo;
}

type Copies<A extends unknown[]> = (
  keys: readonly string[],
  list: readonly MeshInstance[],
  ...others: A
) => THREE.Object3D | null;

/** Lets a placer work cell by cell where the list is long, so that what is out of sight is skipped. */
export const gkVakken =
  <A extends unknown[]>(place: Copies<A>): Copies<A> =>
  (keys, list, ...others) => {
    if (list.length < MANY) return place(keys, list, ...others);
    const cells = new Map<string, MeshInstance[]>();
    for (const k of list) {
      const name = `${Math.floor(k.x / CELL)},${Math.floor(k.z / CELL)}`;
      const cell = cells.get(name);
      if (cell) cell.push(k);
      else cells.set(name, [k]);
    }
    const all = new THREE.Group();
    for (const cell of cells.values()) {
      const o = place(keys, cell, ...others);
      if (o) all.add(o);
    }
    return all.children.length > 0 ? all : null;
  };

export interface KitOptions {
  /** how far each copy is sunk into the ground (m); 0.05 when absent */
  zak?: number;
  /** false: casts no shadow */
  schaduw?: boolean;
  /** receives shadows */
  ontvang?: boolean;
}

/**
 * Copies of kit models, shared out over the keys. `height`: how high a copy of scale 1 is (m). A
 * missing model leaves its share out.
 */
export const gkKitInstanced = gkVakken(
  (
    keys: readonly string[],
    list: readonly MeshInstance[],
    height: number | ((key: string) => number),
    { zak = 0.05, schaduw = true, ontvang = false }: KitOptions = {},
  ) => {
    const group = new THREE.Group();
    for (const [key, share] of byKit(list, keys)) {
      const model = ownValue(GK_KIT.modellen, key);
      if (!model) continue;
      const size = (typeof height === 'number' ? height : height(key)) / model.maat[1];
      const copies = share.map((k) => ({ ...k, y: k.y - zak, scale: size * (k.scale || 1) }));
      model.delen.forEach(({ m }, nr) => {
        const o = instances(gkKitGeo(key, nr), gkKitMat(m), copies);
        o.castShadow = schaduw;
        o.receiveShadow = ontvang;
        o.customDepthMaterial = gkKitMat(m).userData.diepte;
        o.computeBoundingSphere();
        o.userData.gfx2Omg = 'kit';
        group.add(o);
      });
    }
    return group;
  },
);

/**
 * Copies of a boat or a ship with a length, a height and a width of their own (m, along z, y and x).
 * The `maat` of boats holds their whole length and width, so they come out as told.
 */
export function gkKitMaat(
  group: THREE.Object3D,
  key: string,
  list: readonly MeshInstance[],
  [long, high, wide]: Vec3,
): void {
  const model = ownValue(GK_KIT.modellen, key);
  if (!model || list.length === 0) return;
  const size = new THREE.Vector3(wide, high, long).divide(new THREE.Vector3(...model.maat));
  const stretch = new THREE.Matrix4().makeScale(size.x, size.y, size.z);
  const matrix = new THREE.Matrix4();
  model.delen.forEach(({ m }, nr) => {
    const o = instances(gkKitGeo(key, nr), gkKitMat(m), list);
    for (let k = 0; k < o.count; k++) {
      o.getMatrixAt(k, matrix);
      o.setMatrixAt(k, matrix.multiply(stretch));
    }
    o.computeBoundingSphere();
    group.add(o);
  });
}

/** Tint of a copy, of which a share comes through. */
export const softTint = (tint: Readonly<Vec3> | undefined, share: number): Vec3 =>
  tint
    ? [1 + (tint[0] - 1) * share, 1 + (tint[1] - 1) * share, 1 + (tint[2] - 1) * share]
    : [1, 1, 1];
