/**
 * The woods around a circuit: thousands of trees made of two crossed pictures, in large patches with
 * clearings between them. They stand on whatever ground is left when everything has its place.
 */

import * as THREE from 'three';
import { layerOn } from '../../core/base/address';
import { mulc, smooth01, type Vec3 } from '../../core/base/math';
import { fbm, hash2, rng } from '../../core/base/noise';
import { gk199LichtMob, kwaliteit } from '../../core/base/quality';
import type { MeshInstance } from '../../core/shapes/mesh';
import { shareMaterial } from '../../core/shapes/release';
import { snowAt } from '../../track/land/terraincolour';
import { ROAD_EDGE } from '../../track/model/circuits';
import type { Biome, CircuitDef, Landscape, TrackPath } from '../../track/model/types';
import { treeBeforeScreen } from '../base/screens';
import { onLand } from '../base/surface';
import type { Build, Woods, World } from '../base/types';
import { CUT, TREE_VIEWS, TREE_WIDTHS, treePicture } from './treeatlas';
import { CROWN, type Tree, type TreeKind, treeRows } from './treerows';

interface WoodKind {
  /** from which mask value on a place is wood */
  dicht: number;
  /** the kinds that grow there, by turns */
  soort: readonly TreeKind[];
  /** between two trees, where they stand in the open grass of a park (m) */
  apart?: number;
  /** the lowest, and how much higher others are (m) */
  high?: readonly [number, number];
  /** a tint on the leaves, by kind */
  leaves?: Partial<Record<TreeKind, Vec3>>;
  /** in open country: share of the single trees outside the woods that stay */
  single?: number;
  /** the same where no woods are drawn, but rows of trees */
  loose?: number;
}

/** By landscape, and by circuits that differ from theirs. */
const GK190_BOS: Readonly<Partial<Record<string, WoodKind>>> = {
  bos: { dicht: 0.34, soort: [0, 1, 1, 0, 1, 2] },
  berg: { dicht: 0.4, soort: [0, 1, 1, 0] },
  kust: { dicht: 0.55, soort: [2, 3, 3, 0] },
  boer: { dicht: 0.58, soort: [2, 3, 2, 1] },
  ijs: { dicht: 0.5, soort: [0, 1, 0, 1] },
  duin: { dicht: 0.82, soort: [0, 1, 0, 0], high: [7, 5], single: 0.3 },
  // No wood at all, but fields and cacti go by the mask.
  mexico: { dicht: 9, soort: [0] },
  // The view over the sea stays open.
  'w-kust': { dicht: 0.67, soort: [2, 3, 3, 0] },
  // Old trees of a royal park, with lawns under them.
  'gp-monza': {
    dicht: 0.3,
    soort: [2, 3, 2],
    apart: 14,
    loose: 0.35,
    high: [17, 9],
    leaves: { 2: [1.2, 1.05, 0.7], 3: [1, 0.95, 0.7] },
  },
  // Dark firs up to the road.
  'gp-spa': {
    dicht: 0.3,
    soort: [0, 1, 1, 0, 1],
    high: [17, 11],
    loose: 0.6,
    leaves: { 0: [0.52, 0.66, 0.72], 1: [0.6, 0.72, 0.78] },
  },
  // An airfield.
  'gp-silverstone': { dicht: 0.76, soort: [2, 3], single: 0.03 },
  // Light groves, with cherries in blossom.
  'gp-suzuka': {
    dicht: 0.42,
    soort: [2, 3, 2, 3, 1],
    apart: 9.5,
    loose: 0.1,
    high: [8, 6],
    leaves: { 2: [1.5, 1.4, 1.1], 3: [7, 3.2, 24] },
  },
  // Bare uplands, with a copse of firs here and there.
  'gp-nurburgring': { dicht: 0.7, soort: [0, 1, 0], high: [10, 8], single: 0.05 },
};

/** Woods lie this far from the road's edge, and no farther from its middle (m). */
const CLEAR = 22;
const REACH = 720;
/** So near to the road's edge only the core of a patch grows, with a clean edge (m). */
const CORE_WITHIN = 60;
const CORE = 0.05;
/** A loose tree stays at the edge of a wood, up to here from the road's edge (m). */
const LOOSE_WITHIN = 40;
const LOOSE_CORE = 0.04;
/** On a coast the woods end between these shares of the circuit's radius, toward the sea. */
const INLAND = [-0.9, -0.6] as const;
/** How far the woods reach around the circuit, and the map of distances around it (m). */
const AROUND = 450;
const MAP_AROUND = 900;
const MAP_CELL = 8;
/** Below this the map gives way to the true distance (m). */
const EXACT = 40;
/** Trees grow this high over the sea (m). */
const SEA_CLEAR = 1.2;
/** No tree comes nearer than this to what stands there (m). */
const ROOM = 2.5;
/** Share of the trees that don't grow where all is snow. */
const MOST_BARE = 0.93;
/** Near trees stay when there are too many, up to this share (m). */
const NEAR = 220;
const NEAR_SHARE = 0.6;
/** Side of the ground cells that are drawn at once (m). */
const CELL = 480;
const CELL_ROWS = 1440;

const MOST = { laag: 0, middel: 24000, hoog: 42000, ultra: 60000 } as const;
const MOST_PHONE = 10000;
const GRID = 5.6;
const GRID_PHONE = 9.5;

/** Where it is wooded, 0 to about 1: patches some 260 m across with ragged edges. */
const gk190Masker = (x: number, z: number, seed: number): number =>
  fbm(x / 260 + 5.3, z / 260 - 2.1, seed, 4) + (fbm(x / 60, z / 60, seed + 3, 2) - 0.5) * 0.25;

/** Distance to the road from anywhere around a circuit, by a coarse map and exact beside the road. */
function gk190Afstand(
  { samples }: Pick<TrackPath, 'samples'>,
  L: Pick<Landscape, 'minX' | 'maxX' | 'minZ' | 'maxZ' | 'idx'>,
  margin: number,
): (x: number, z: number) => number {
  const x0 = L.minX - margin;
  const z0 = L.minZ - margin;
  const nx = Math.ceil((L.maxX - L.minX + 2 * margin) / MAP_CELL) + 1;
  const nz = Math.ceil((L.maxZ - L.minZ + 2 * margin) / MAP_CELL) + 1;
  const map = new Float32Array(nx * nz).fill(1e9);
  const at = (x: number, z: number): number => {
    const i = Math.round((x - x0) / MAP_CELL);
    const j = Math.round((z - z0) / MAP_CELL);
    return i < 0 || j < 0 || i >= nx || j >= nz ? -1 : j * nx + i;
  };
  for (const { x, z } of samples) map[at(x, z)] = 0;
  const slant = MAP_CELL * Math.SQRT2;
  const spread = (j: number, i: number, back: 1 | -1): void => {
    const k = j * nx + i;
    let d = map[k];
    const side = i - back;
    const row = j - back;
    if (side >= 0 && side < nx) d = Math.min(d, map[k - back] + MAP_CELL);
    if (row >= 0 && row < nz) {
      const above = k - back * nx;
      d = Math.min(d, map[above] + MAP_CELL);
      if (i > 0) d = Math.min(d, map[above - 1] + slant);
      if (i < nx - 1) d = Math.min(d, map[above + 1] + slant);
    }
    map[k] = d;
  };
  for (let j = 0; j < nz; j++) for (let i = 0; i < nx; i++) spread(j, i, 1);
  for (let j = nz - 1; j >= 0; j--) for (let i = nx - 1; i >= 0; i--) spread(j, i, -1);
  return (x, z) => {
    const k = at(x, z);
    if (k < 0) return 1e9;
    if (map[k] >= EXACT) return map[k];
    const { d } = L.idx(x, z, 60);
    return Number.isFinite(d) ? d : map[k];
  };
}

const kindOf = ({ id }: Pick<CircuitDef, 'id'>, bioom: Biome): WoodKind | undefined =>
  GK190_BOS[id] ?? GK190_BOS[bioom];

/** How many kinds of a circuit's woods are broad trees, as a share. */
export function broadShare({ def, bioom }: Pick<World, 'def' | 'bioom'>): number {
  const soort = kindOf(def, bioom)?.soort ?? [];
  return soort.filter((kind) => kind >= 2).length / soort.length;
}

/** The woods of a circuit; null where there are none, and single trees stand in their place. */
export function woodsOf(
  def: Pick<CircuitDef, 'id'>,
  bioom: Biome,
  path: TrackPath,
  L: Landscape,
): Woods | null {
  const kind = kindOf(def, bioom);
  if (!kind || !treePicture || bioom === 'stad' || kwaliteit() === 'laag') return null;
  const seed = def.id.length * 37 + 11;
  const coast = bioom === 'kust' && path.soort !== 'wereld';
  const [sx, , sz] = L.zeeRichting;
  /** What a coast loses of its woods: only those behind the circuit are left. */
  const bare = (x: number, z: number): number =>
    smooth01(...INLAND, ((x - L.cx) * sx + (z - L.cz) * sz) / L.rMax);
  return {
    dicht: kind.dicht,
    masker: (x, z) => gk190Masker(x, z, seed) - (coast ? bare(x, z) : 0),
    afst: gk190Afstand(path, L, MAP_AROUND),
  };
}

/** Whether a single tree may stand here: only at the edge of a wood, beside the road. */
const staysLoose = ({ masker, afst, dicht }: Woods, { x, z }: MeshInstance): boolean =>
  afst(x, z) < ROAD_EDGE + LOOSE_WITHIN && masker(x, z) >= dicht + LOOSE_CORE;

const fresher = ([r, g, b]: Vec3): Vec3 => [1.12 * r, 1.3 * g, 1.02 * b];

/**
 * The loose trees that remain: where a world has woods those at their edge, in a fresher green, and in
 * open country some single ones.
 */
export function gk191LosseBomen(
  { def, bioom, woods }: Pick<World, 'def' | 'bioom' | 'woods'>,
  list: MeshInstance[],
  kind: TreeKind,
): MeshInstance[] {
  if (!layerOn('v191')) return list;
  const { single, leaves, loose = 1 } = kindOf(def, bioom) ?? {};
  const share = single ?? (woods ? 0 : loose);
  const [r, g, b] = leaves?.[kind] ?? [1, 1, 1];
  return list
    .filter((tree, nr) => {
      const open = (nr * 0.618) % 1 < share;
      return open || (woods !== null && staysLoose(woods, tree));
    })
    .map((tree) => {
      const tint = tree.tint ?? [1, 1, 1];
      const [x, y, z] = woods ? fresher(tint) : tint;
      return { ...tree, tint: [r * x, g * y, b * z] };
    });
}

/** Every tree that finds a place, thinned to what the device can draw. */
function growWoods(w: World, woods: Woods, most: number, grid: number): Tree[] {
  const { def, bioom, L, floor, room } = w;
  const { masker, afst, dicht } = woods;
  const { soort, apart = 0, high }: WoodKind = kindOf(def, bioom) ?? { dicht: 1, soort: [0] };
  const step = Math.max(grid, apart);
  const r = rng(def.id.length * 37 + 11);
  const trees: Tree[] = [];
  for (let z = L.minZ - AROUND; z < L.maxZ + AROUND; z += step) {
    for (let x = L.minX - AROUND; x < L.maxX + AROUND; x += step) {
      const jx = x + (r() - 0.5) * step * 0.9;
      const jz = z + (r() - 0.5) * step * 0.9;
      const d = afst(jx, jz);
      if (d < ROAD_EDGE + CLEAR || d > REACH || !onLand(L, jx, jz)) continue;
      const mask = masker(jx, jz);
      if (mask < (d < ROAD_EDGE + CORE_WITHIN ? dicht + CORE : dicht)) continue;
      const y = floor(jx, jz);
      if (L.zeeNiveau !== null && y < L.zeeNiveau + SEA_CLEAR) continue;
      if (!room.isFree({ x: jx, z: jz }, ROOM)) continue;
      const kind = soort[Math.floor(r() * soort.length)];
      const [low, more] = high ?? [kind < 2 ? 13 : 11, 8];
      const height = low + r() * more;
      const rot = r() * Math.PI;
      const tint = 0.85 + r() * 0.3;
      if (hash2(Math.round(jx), Math.round(jz), 5) < MOST_BARE * snowAt(L, jx, jz, y)) continue;
      trees.push({ x: jx, y: y - 0.3, z: jz, kind, height, rot, tint, d });
    }
  }
  const near = trees.filter(({ d }) => d < NEAR).length;
  const kept = NEAR_SHARE * most;
  const pNear = near > kept ? kept / near : 1;
  const far = trees.length - near;
  const pFar =
    trees.length <= most ? 1 : Math.max(0.05, (most - Math.min(near, kept)) / Math.max(1, far));
  const left = trees.filter((tree) => {
    if (r() >= (tree.d < NEAR ? pNear : pFar)) return false;
    // Fewer trees far away, but larger ones.
    if (tree.d >= NEAR) tree.height *= 1 + (1 - pFar) * 0.35;
    return true;
  });
  // Chance may leave a few too many. Trees before a screen go last: so all others stay what they are.
  return left.slice(0, most).filter((tree) => !treeBeforeScreen(w, tree, CROWN * tree.height));
}

/** Up to this share of its height a tree is trunk, which has no tint of the leaves. */
const TRUNK = 0.3;

/** Two upright pictures through the trunk of a tree one metre high, and the light on each corner. */
function crossShape(): THREE.BufferGeometry {
  const p: number[] = [];
  const n: number[] = [];
  const uv: number[] = [];
  const index: number[] = [];
  for (let view = 0; view < 2; view++) {
    const first = p.length / 3;
    for (const up of [0, TRUNK, 1]) {
      for (const side of [-1, 1]) {
        p.push(view ? 0 : side / 2, up, view ? side / 2 : 0);
        // As on a round crown: it looks outward, and up toward its top.
        const out = 0.75 * (1 - 0.5 * up);
        const length = Math.hypot(out, 0.25 + up);
        n.push(
          view ? 0 : (side * out) / length,
          (0.25 + up) / length,
          view ? (side * out) / length : 0,
        );
        uv.push((view + (side + 1) / 2) / TREE_VIEWS, 1 - up);
      }
    }
    for (const k of [0, 2]) {
      const a = first + k;
      index.push(a, a + 1, a + 3, a, a + 3, a + 2);
    }
  }
  const geo = new THREE.BufferGeometry();
  geo.setAttribute('position', new THREE.Float32BufferAttribute(p, 3));
  geo.setAttribute('normal', new THREE.Float32BufferAttribute(n, 3));
  geo.setAttribute('uv', new THREE.Float32BufferAttribute(uv, 2));
  geo.setIndex(index);
  return geo;
}

const light = {
  uSun: { value: new THREE.Color() },
  uSunWay: { value: new THREE.Vector3() },
  uSky: { value: new THREE.Color() },
  uGround: { value: new THREE.Color() },
  /** 1 where the trees carry snow */
  uSnow: { value: 0 },
};

/** How much light the leaves take in, so that woods and single trees look alike. */
const LEAVES: Vec3 = [1.46, 1.5, 1.38];

/** The theme's light on the woods, worked out at the corners: there are many trees. */
function lightWoods({ theme, bioom }: World): void {
  const set = (c: THREE.Color, colour: Vec3, k: number): void => {
    const [r, g, b] = mulc(colour, k / Math.PI);
    c.setRGB(r * LEAVES[0], g * LEAVES[1], b * LEAVES[2]);
  };
  set(light.uSun.value, theme.sunCol, theme.zonI ?? 2.3);
  set(light.uSky.value, theme.ambTop, theme.luchtI ?? 1.6);
  set(light.uGround.value, theme.ambBot, theme.luchtI ?? 1.6);
  light.uSunWay.value.set(...theme.sunDir);
  light.uSnow.value = bioom === 'ijs' ? 1 : 0;
}

let material: THREE.MeshBasicMaterial | null = null;

function woodMaterial(map: THREE.Texture): THREE.MeshBasicMaterial {
  if (material) {
    // Each level has a picture of its own.
    material.map = map;
    return material;
  }
  const m = new THREE.MeshBasicMaterial({ map, alphaTest: CUT, side: THREE.DoubleSide });
  m.onBeforeCompile = (shader) => {
    Object.assign(shader.uniforms, light);
    shader.vertexShader = shader.vertexShader
      .replace(
        '#include <common>',
        /* glsl */ `#include <common>
attribute float soort;
uniform vec3 uSun, uSunWay, uSky, uGround;`,
      )
      .replace(
        '#include <uv_vertex>',
        /* glsl */ `#include <uv_vertex>
vMapUv.x += soort * ${(2 / TREE_VIEWS).toFixed(4)};`,
      )
      .replace(
        '#include <color_vertex>',
        /* glsl */ `#include <color_vertex>
{
  vec3 n = normalize(mat3(instanceMatrix) * normal);
  vColor.rgb = mix(vec3(min(1.0, vColor.g)), vColor.rgb, min(1.0, position.y / ${TRUNK.toFixed(2)}));
  // Light shines through the leaves, so the far side is never black.
  float zon = 0.25 + 0.75 * clamp(0.35 + 0.65 * dot(n, uSunWay), 0.0, 1.0);
  vColor.rgb *= uSun * zon * (0.45 + 0.55 * position.y) + mix(uGround, uSky, 0.5 + 0.5 * n.y);
}`,
      );
    shader.fragmentShader = shader.fragmentShader
      .replace('#include <common>', '#include <common>\nuniform float uSnow;')
      .replace(
        '#include <map_fragment>',
        /* glsl */ `#include <map_fragment>
// Frost on the needles, snow on what the light reaches.
diffuseColor.rgb = mix(diffuseColor.rgb, mix(vec3(0.1, 0.15, 0.16), vec3(0.62, 0.68, 0.76),
  smoothstep(0.03, 0.17, diffuseColor.g)), uSnow);`,
      )
      .replace(
        '#include <color_fragment>',
        /* glsl */ `// Bark is brown: what colours the leaves only lightens it.
diffuseColor.rgb *= diffuseColor.g > diffuseColor.r ? vColor.rgb : vec3(min(vColor.r, vColor.g));`,
      );
  };
  m.customProgramCacheKey = () => `gk190-bos-${TREE_VIEWS}`;
  material = shareMaterial(m);
  return m;
}

/** Draws trees in ground cells. */
function drawTrees(
  { groep, def, bioom }: World,
  trees: readonly Tree[],
  map: THREE.Texture,
  side = CELL,
): void {
  const cells = new Map<string, Tree[]>();
  for (const tree of trees) {
    const key = `${Math.floor(tree.x / side)},${Math.floor(tree.z / side)}`;
    const cell = cells.get(key);
    if (cell) cell.push(tree);
    else cells.set(key, [tree]);
  }
  const mat = woodMaterial(map);
  const pose = new THREE.Object3D();
  const tint = new THREE.Color();
  const shape = crossShape();
  const leaves = kindOf(def, bioom)?.leaves ?? {};
  for (const cell of cells.values()) {
    const geo = shape.clone();
    const kinds = Float32Array.from(cell, ({ kind }) => kind);
    geo.setAttribute('soort', new THREE.InstancedBufferAttribute(kinds, 1));
    const o = new THREE.InstancedMesh(geo, mat, cell.length);
    cell.forEach(({ x, y, z, kind, height, rot, tint: t }, k) => {
      pose.position.set(x, y, z);
      pose.rotation.y = rot;
      pose.scale.set(height * TREE_WIDTHS[kind], height, height * TREE_WIDTHS[kind]);
      pose.updateMatrix();
      o.setMatrixAt(k, pose.matrix);
      const [r, g, b] = leaves[kind] ?? [1, 1, 1];
      o.setColorAt(k, tint.setRGB(t * r, t * g * (0.94 + 0.06 * ((k * 0.618) % 1)), t * b * 0.96));
    });
    o.computeBoundingSphere();
    o.userData.gk190 = true;
    o.userData.brok = true;
    groep.add(o);
  }
}

/** The woods of a world: nothing is planned, since they take the ground that others leave. */
export function gk190Bos(w: World): Build | undefined {
  const { woods } = w;
  const map = treePicture;
  if (!woods || !map || woods.dicht > 1) return undefined;
  return () => {
    const phone = gk199LichtMob();
    const most = phone ? MOST_PHONE : MOST[kwaliteit()];
    lightWoods(w);
    const wood = growWoods(w, woods, most, phone ? GRID_PHONE : GRID);
    drawTrees(w, wood, map);
    // In cells of their own: a few trees beside the road would bring whole woods into the picture.
    drawTrees(w, treeRows(w), map, CELL_ROWS);
  };
}
