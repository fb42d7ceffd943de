/**
 * Draws the models that stand still along a circuit: all that share a picture go into one mesh per
 * ground cell, so that a hundred different things cost a few draws.
 */

import * as THREE from 'three';
import type { Vec3 } from '../../core/base/math';
import { kwaliteit } from '../../core/base/quality';
import { ownValue } from '../../core/base/storage';
import { shadowShape } from '../../core/picture/casters';
import { layFaces } from '../../core/shapes/geometry';
import { plainer } from '../../core/shapes/simplify';
import { castsOnRoad } from '../base/samples';
import type { StandingModel } from '../base/standing';
import type { World } from '../base/types';
import { gkKitGeo } from './copies';
import { fewerLeaves } from './leaves';
import { GFX2_PROPS, GK_KIT, shapeOf } from './library';
import { FAR_OFF, gfx2Mat, gkKitMat, LEAVES } from './materials';

/** Side of the ground cells (m). Trees have the most triangles, and smaller cells where draws allow. */
const CELL = { laag: 800, middel: 480, hoog: 480, ultra: 480 } as const;
const CELL_CUT_OUT = { laag: 480, middel: 240, hoog: 160, ultra: 160 } as const;
/** Their shadows are drawn from smaller ones, since little of them lies around a car. */
const CELL_LEAF_SHADOW = 80;

const sizeOf = (key: string): Readonly<Vec3> | undefined =>
  (ownValue(GK_KIT.modellen, key) ?? ownValue(GFX2_PROPS, key))?.maat;

export const modelExists = (key: string): boolean => sizeOf(key) !== undefined;

/** How much larger a model is drawn to be so high (m), and its half width and depth then. */
export function fitHeight(key: string, height: number): { scale: number; half: [number, number] } {
  const [x, y, z] = sizeOf(key) ?? [1, 1, 1];
  const scale = height / y;
  return { scale, half: [x * scale, z * scale] };
}

interface Piece {
  geo: THREE.BufferGeometry;
  at: StandingModel;
}

type ModelPart = readonly [THREE.BufferGeometry, THREE.MeshStandardMaterial];

/** The parts of a model with their materials. */
function partsOf(key: string): readonly ModelPart[] {
  const model = ownValue(GK_KIT.modellen, key);
  if (model) return model.delen.map(({ m }, nr) => [gkKitGeo(key, nr), gkKitMat(m, true)]);
  return Object.hasOwn(GFX2_PROPS, key) ? [[shapeOf(key), gfx2Mat(key, true)]] : [];
}

interface Corners {
  p: Float32Array;
  n: Float32Array;
  c: Float32Array;
}

/**
 * Turns, scales, moves and tints the corners of one piece, and lays them from a corner on. Short and
 * called often: a browser makes such a function quick long before one that holds all loops.
 */
function layCorners(
  { p, n, c }: Corners,
  first: number,
  from: ArrayLike<number>,
  out: ArrayLike<number>,
  at: StandingModel,
): void {
  const { x: x0, y: y0, z: z0, scale } = at;
  const cos = Math.cos(at.rot ?? 0);
  const sin = Math.sin(at.rot ?? 0);
  const leanX = at.lean?.[0] ?? 0;
  const leanZ = at.lean?.[1] ?? 0;
  const red = at.tint?.[0] ?? 1;
  const green = at.tint?.[1] ?? 1;
  const blue = at.tint?.[2] ?? 1;
  for (let i = 0, k = 3 * first; i < from.length; i += 3, k += 3) {
    const x = scale * (from[i] * cos + from[i + 2] * sin);
    const z = scale * (from[i + 2] * cos - from[i] * sin);
    p[k] = x0 + x;
    p[k + 1] = y0 + scale * from[i + 1] + leanX * x + leanZ * z;
    p[k + 2] = z0 + z;
    n[k] = out[i] * cos + out[i + 2] * sin;
    n[k + 1] = out[i + 1];
    n[k + 2] = out[i + 2] * cos - out[i] * sin;
    c[k] = red;
    c[k + 1] = green;
    c[k + 2] = blue;
  }
}

/** One mesh of all pieces. */
function merge(pieces: readonly Piece[]): THREE.BufferGeometry {
  const corners = pieces.reduce((sum, { geo }) => sum + geo.attributes.position.count, 0);
  const length = pieces.reduce((sum, { geo }) => sum + (geo.index?.count ?? 0), 0);
  const p = new Float32Array(3 * corners);
  const n = new Float32Array(3 * corners);
  const c = new Float32Array(3 * corners);
  const uv = new Float32Array(2 * corners);
  const index = corners > 65535 ? new Uint32Array(length) : new Uint16Array(length);
  let first = 0;
  let next = 0;
  for (const { geo, at } of pieces) {
    const { position, normal, uv: card } = geo.attributes;
    layCorners({ p, n, c }, first, position.array, normal.array, at);
    uv.set(card.array, 2 * first);
    if (geo.index) next = layFaces(index, next, geo.index.array, first);
    first += position.count;
  }
  const together = new THREE.BufferGeometry();
  together.setAttribute('position', new THREE.BufferAttribute(p, 3));
  together.setAttribute('normal', new THREE.BufferAttribute(n, 3));
  together.setAttribute('color', new THREE.BufferAttribute(c, 3));
  together.setAttribute('uv', new THREE.BufferAttribute(uv, 2));
  together.setIndex(new THREE.BufferAttribute(index, 1));
  together.computeBoundingSphere();
  return together;
}

/**
 * The meshes of all models in a list; keys without a model are left out. Each is marked for hiding in
 * the fog, and `userData.models` tells how many stand in it.
 */
export function drawModels(
  list: readonly StandingModel[],
  cell: number = CELL[kwaliteit()],
  parts: (key: string) => readonly ModelPart[] = partsOf,
): THREE.Mesh[] {
  const cells = new Map<string, { material: THREE.MeshStandardMaterial; pieces: Piece[] }>();
  const known = new Map<string, readonly ModelPart[]>();
  for (const at of list) {
    const shadow = at.shadow !== false;
    const model = known.get(at.key) ?? parts(at.key);
    known.set(at.key, model);
    for (const [geo, material] of model) {
      const side = material.alphaTest > 0 ? Math.min(cell, CELL_CUT_OUT[kwaliteit()]) : cell;
      const spot = `${Math.floor(at.x / side)},${Math.floor(at.z / side)}`;
      // Screens and boards are a few triangles each: one draw holds those of a whole circuit.
      const name = `${material.uuid},${material.emissiveMap ? '' : spot},${shadow}`;
      const found = cells.get(name);
      if (found) found.pieces.push({ geo, at });
      else cells.set(name, { material, pieces: [{ geo, at }] });
    }
  }
  return [...cells].map(([name, { material, pieces }]) => {
    const o = new THREE.Mesh(merge(pieces), material);
    o.castShadow = name.endsWith('true');
    o.receiveShadow = true;
    o.customDepthMaterial = material.userData.diepte;
    o.userData.brok = true;
    o.userData.models = pieces.length;
    return o;
  });
}

/** From here on trees have fewer leaves, and masts fewer bars (m). */
const FAR_FROM = { middel: 130, hoog: 220, ultra: 320 } as const;
/**
 * Shapes whose picture looks the same all over, such as masts and cliffs: they get plainer by so
 * much (m).
 */
const EVEN: Readonly<Record<string, number>> = {
  k_lightPostLarge: 0.15,
  k_cactus_short: 0.2,
  k_cactus_tall: 0.2,
  berg: 2.5,
  klif: 0.4,
  kustrots: 0.4,
};
/** A plainer mesh is worth its memory when it saves so many triangles. */
const WORTH = 100;

const isLeafy = (key: string, { alphaTest }: THREE.Material): boolean =>
  LEAVES.has(key) || alphaTest > 0;

const farParts = (key: string): readonly ModelPart[] =>
  partsOf(key).map(([geo, material]) => {
    const error = ownValue(EVEN, key);
    if (error !== undefined) return [plainer(geo, error), material];
    return [isLeafy(key, material) ? fewerLeaves(geo) : geo, material];
  });

/** Draws models with plainer ones in their place far away; on "laag" they are plain all along. */
function drawNearAndFar(list: readonly StandingModel[]): THREE.Mesh[] {
  const far = drawModels(list, undefined, farParts);
  const level = kwaliteit();
  if (level === 'laag') return far;
  return drawModels(list).flatMap((near, nr) => {
    const plain = far[nr];
    const saved = (near.geometry.index?.count ?? 0) - (plain.geometry.index?.count ?? 0);
    if (saved < 3 * WORTH) return [near];
    plain.geometry.boundingSphere = near.geometry.boundingSphere;
    plain.castShadow = false;
    near.userData.zicht = plain.userData.from = FAR_FROM[level];
    return [near, plain];
  });
}

/** The same place as that of a piece in a merged mesh. */
function placeOf({ x, y, z, scale, rot = 0, lean = [0, 0] }: StandingModel): THREE.Matrix4 {
  const cos = scale * Math.cos(rot);
  const sin = scale * Math.sin(rot);
  const [a, b] = lean;
  return new THREE.Matrix4().set(
    ...[cos, 0, sin, x],
    ...[a * cos - b * sin, scale, a * sin + b * cos, y],
    ...[-sin, 0, cos, z],
    ...[0, 0, 0, 1],
  );
}

/** Lets the models near the road throw shadows of plainer shapes, and all others none. */
function castPlainly(meshes: readonly THREE.Mesh[], { near, common, engine }: World): void {
  for (const o of meshes) o.castShadow = false;
  const casting = common.models.filter(
    ({ key, x, z, scale, shadow }) =>
      shadow !== false && castsOnRoad(near, x, z, (sizeOf(key)?.[0] ?? 0) * scale),
  );
  for (const at of casting)
    for (const [geo, m] of partsOf(at.key))
      if (m.alphaTest === 0 && !m.transparent)
        common.shadows.push({ shape: shadowShape(geo), at: placeOf(at) });
  // What is cut out of a picture needs it for its shadow too.
  const crowns = (key: string): readonly ModelPart[] =>
    farParts(key).filter(([, { alphaTest }]) => alphaTest > 0);
  for (const o of drawModels(casting, CELL_LEAF_SHADOW, crowns)) {
    o.geometry.deleteAttribute('normal');
    o.geometry.deleteAttribute('color');
    const caster = engine.casters.add(o.geometry);
    caster.material = o.material;
    caster.customDepthMaterial = o.customDepthMaterial;
  }
}

/** Models lower than this are a few pixels high from afar, and hidden there (m). */
const LOW = 4.5;
const LOW_SIGHT = { laag: 130, middel: 140, hoog: 210, ultra: 260 } as const;
const LOW_CELL = 120;
/** The same for those that are a little higher, where triangles are scarcest; 0: never hidden (m). */
const MIDDLING = 7.5;
const MIDDLING_SIGHT = { laag: 0, middel: 520, hoog: 0, ultra: 0 } as const;
const MIDDLING_CELL = 240;

/** Draws the models of all parts. */
export function placeModels(world: World): void {
  const { groep, common } = world;
  const level = kwaliteit();
  const low: StandingModel[] = [];
  const middling: StandingModel[] = [];
  const high: StandingModel[] = [];
  const mountains = common.models.filter(({ key }) => FAR_OFF.has(key));
  for (const m of common.models) {
    if (FAR_OFF.has(m.key)) continue;
    const top = (sizeOf(m.key)?.[1] ?? 0) * m.scale;
    const spared = MIDDLING_SIGHT[level] > 0 && top < MIDDLING;
    // Bushes are drawn with the trees, whose picture they share.
    const leafy = partsOf(m.key).some(([, { alphaTest }]) => alphaTest > 0);
    (leafy ? high : top < LOW ? low : spared ? middling : high).push(m);
  }
  const seenTo = (
    list: StandingModel[],
    cell: number,
    sight: number,
    parts = partsOf,
  ): THREE.Mesh[] => {
    const meshes = drawModels(list, cell, parts);
    for (const o of meshes) o.userData.zicht = sight;
    return meshes;
  };
  const meshes = [
    ...drawNearAndFar(high),
    ...seenTo(mountains, CELL[level], Infinity, level === 'laag' ? farParts : partsOf),
    ...seenTo(middling, MIDDLING_CELL, MIDDLING_SIGHT[level]),
    ...seenTo(low, LOW_CELL, LOW_SIGHT[level]),
  ];
  castPlainly(meshes, world);
  if (meshes.length === 0) return;
  meshes[0].userData.standing = common.models.length;
  groep.add(...meshes);
}
