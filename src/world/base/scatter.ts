/** Scatters things around a circuit from its seed, and draws copies of a shape in ground cells. */

import * as THREE from 'three';
import { chain } from '../../core/base/chain';
import type { Vec3 } from '../../core/base/math';
import { decorDichtheid } from '../../core/base/quality';
import type { Engine } from '../../core/picture/engine';
import { instances } from '../../core/shapes/geometry';
import type { MeshData, MeshInstance } from '../../core/shapes/mesh';
import type { Landscape, PitSpot, TrackHit, TrackPath } from '../../track/model/types';
import type { NearSamples } from './samples';
import { splitLights } from './shapes';
import type { StandingModel } from './standing';
import { type Floor, onLand } from './surface';

/** The scatter reaches this far beyond the circuit (m). */
const WINDOW = 420;
/** Tries for every spot that is asked for; a landmark of which there is one may not go missing. */
const TRIES = 8;
const TRIES_FIXED = 60;
/** Lap length for which the counts are told, and the most they grow with a longer one (m). */
const LAP = 2200;
const LAP_MOST = 2.6;
/** Half of the space around the pit building that stays empty, along and across (m). */
const PIT_ALONG = 32;
const PIT_ACROSS = 12;
/** Nothing grows lower than this over the sea; beach items go this low and this high (m). */
const SEA_CLEAR = 1.6;
const BEACH_LOW = 0.3;
const BEACH_HIGH = 3.5;
/** The height query knows the road for certain up to here: on grand-prix circuits, elsewhere (m). */
const SIGHT_GP = 160;
const SIGHT = 80;

/** No part of a thing stands nearer to the road's centre than this (m). */
const CLEAR = 11.2;
/** A road this much higher or lower passes over or under (m). */
const OTHER_DECK = 7;
/** Copies share a draw per ground cell; large groups get smaller cells (m). */
const MANY = 600;
const CELL = 480;
const CELL_MANY = 320;
/** Cells of up to so many times the side stay whole while they hold no more triangles than this. */
const CELL_MOST = 4;
const CELL_FULL = 6000;
/** The same for shapes with a simpler one for far away, since a whole cell is near or far. */
const CELL_FULL_FAR = 4000;
/** What is lower than this is hidden from so far: less than a pixel remains of it (m). */
const LOW = 0.8;
const LOW_SIGHT = 450;

export interface Scattered extends MeshInstance {
  scale: number;
  rot: number;
  tint: Vec3;
  /** distance to the road (m) */
  d: number;
}

export interface ScatterOptions {
  /** exactly this many, whatever the quality and the length, and untinted */
  vast?: boolean;
  /** least and greatest scale */
  schaal?: readonly [number, number];
  /** on the beach */
  strand?: boolean;
}

/** Chance in 0..1 that a spot is taken. */
export type Density = (x: number, z: number, h: TrackHit) => number;

export type Scatter = (
  count: number,
  minD: number,
  maxD: number,
  density?: Density | null,
  extra?: ScatterOptions,
) => Scattered[];

/** `far` is a simpler shape that is drawn far away. */
export type Placer = (
  m: MeshData,
  list: readonly MeshInstance[],
  mat?: THREE.Material,
  far?: MeshData,
) => void;

/** How many copies a request of `count` asks for on this quality and lap. */
export const scatterCount = (count: number, lengte: number): number =>
  Math.round(count * decorDichtheid() * Math.min(LAP_MOST, Math.max(1, lengte / LAP)));

/**
 * The seeded scatter of one world. Every request draws from the same generator: the order of the
 * requests and of the draws within one, also of those that come to nothing, makes the world.
 */
export function makeScatter(
  L: Landscape,
  path: Pick<TrackPath, 'soort' | 'totalLength'>,
  pit: PitSpot | null,
  floor: Floor,
  r: () => number,
): Scatter {
  const x0 = L.minX - WINDOW;
  const z0 = L.minZ - WINDOW;
  const width = L.maxX + WINDOW - x0;
  const depth = L.maxZ + WINDOW - z0;
  const sight = path.soort === 'gp' ? SIGHT_GP : SIGHT;
  const nearPit = (x: number, z: number): boolean => {
    if (!pit) return false;
    const dx = x - pit.x;
    const dz = z - pit.z;
    return (
      Math.abs(dx * pit.fw[0] + dz * pit.fw[1]) < PIT_ALONG &&
      Math.abs(dx * pit.right[0] + dz * pit.right[2]) < PIT_ACROSS
    );
  };

  return (count, minD, maxD, density, extra = {}) => {
    const { vast = false, strand = false, schaal = [0.8, 1.4] } = extra;
    const wanted = vast ? count : scatterCount(count, path.totalLength);
    const list: Scattered[] = [];
    const tries = wanted * (vast ? TRIES_FIXED : TRIES);
    for (let attempt = 0; attempt < tries && list.length < wanted; attempt++) {
      const x = x0 + r() * width;
      const z = z0 + r() * depth;
      // Most tries miss a narrow band: the distance alone tells so in a fraction of the time.
      if (maxD < sight) {
        const { d } = L.idx(x, z, maxD);
        if (d < minD || d > maxD) continue;
      }
      const h = L.hoogte(x, z);
      // What stands far out needs the true distance, which the height query doesn't look for.
      if (minD > sight) h.d = onLand(L, x, z) ? L.idx(x, z, maxD).d : Infinity;
      if (h.d < minD || h.d > maxD || nearPit(x, z)) continue;
      if (density && density(x, z, h) < r()) continue;
      if (L.zeeNiveau !== null) {
        const above = h.y - L.zeeNiveau;
        if (above < (strand ? BEACH_LOW : SEA_CLEAR)) continue;
        if (strand && above > BEACH_HIGH) continue;
      }
      list.push({
        d: h.d,
        x,
        y: floor(x, z),
        z,
        scale: schaal[0] + r() * (schaal[1] - schaal[0]),
        rot: r() * 2 * Math.PI,
        tint: vast ? [1, 1, 1] : [0.85 + r() * 0.3, 0.88 + r() * 0.24, 0.85 + r() * 0.25],
      });
    }
    return list;
  };
}
/**
 * Draws copies of one shape. Features that have a better model for a shape lie around it and
 * return that instead.
 */
const drawCopies = chain(
  (
    _engine: Engine,
    _m: MeshData,
    geo: () => THREE.BufferGeometry,
    list: readonly MeshInstance[],
    mat: THREE.Material,
  ): THREE.Object3D => instances(geo(), mat, list),
);

/** What stands in the place of copies of a shape. */
export interface Replaced {
  models: readonly StandingModel[];
  drawn: readonly THREE.Object3D[];
  /** the copies that keep their shape */
  others: readonly MeshInstance[];
}

/** Finds models and pictures for copies of a shape, where there are any. */
export const replaceCopies = chain(
  (_m: MeshData, list: readonly MeshInstance[]): Replaced => ({
    models: [],
    drawn: [],
    others: list,
  }),
);

/** Copies sorted into square ground cells. */
export function byCell(list: readonly MeshInstance[], cel: number): MeshInstance[][] {
  const cells = new Map<string, MeshInstance[]>();
  for (const k of list) {
    const key = `${Math.floor(k.x / cel)},${Math.floor(k.z / cel)}`;
    const cell = cells.get(key);
    if (cell) cell.push(k);
    else cells.set(key, [k]);
  }
  return [...cells.values()];
}

/** Copies by ground cells of at least `cel` (m): larger ones where a cell would hold too little. */
function divideCopies(
  m: MeshData,
  list: readonly MeshInstance[],
  cel: number,
  triangles = CELL_FULL,
): MeshInstance[][] {
  const full = (3 * triangles) / m.i.length;
  const divide = (part: readonly MeshInstance[], side: number): MeshInstance[][] =>
    byCell(part, side).flatMap((cell) =>
      cell.length > full && side > cel ? divide(cell, side / 2) : [cell],
    );
  return divide(list, CELL_MOST * cel);
}

/** Side of the cells for what stands in small groups around the whole lap (m). */
const CELL_GROUPS = 960;

/** Adds copies that have their place already, in one draw per ground cell. */
export function placeCopies(
  engine: Engine,
  group: { add(o: object): unknown },
  m: MeshData,
  list: readonly MeshInstance[],
  shadow = true,
  /** hidden from this distance (m) */
  sight?: number,
): void {
  if (list.length === 0) return;
  const cells = divideCopies(m, list, CELL_GROUPS);
  const geo = engine.geometry(m);
  for (const cell of cells) {
    const o = instances(geo, engine.material, cell);
    o.castShadow = shadow;
    o.computeBoundingSphere();
    o.userData.brok = true;
    if (sight !== undefined) o.userData.zicht = sight;
    group.add(o);
  }
}

/** Places copies beside the road, in one draw per ground cell. */
export function makePlacer(
  engine: Engine,
  group: THREE.Object3D,
  near: NearSamples,
  natuurMat: (kind: MeshData['_mat']) => THREE.Material | null,
  /** lamps and windows shine by themselves */
  dark: boolean,
  /** takes the models that stand in the place of copies */
  models: StandingModel[],
): Placer {
  const onTheRoad = (x: number, z: number, y: number): boolean =>
    near(
      x,
      z,
      CLEAR,
      (s) => Math.abs(s.y - y) < OTHER_DECK && Math.hypot(s.x - x, s.z - z) < CLEAR,
    );
  return (m, list, mat, far) => {
    const corners = footprint(m);
    const free = list.filter((k) => {
      const scale = k.scale || 1;
      const c = Math.cos(k.rot ?? 0) * scale;
      const d = Math.sin(k.rot ?? 0) * scale;
      return !corners.some(([x, z]) => onTheRoad(k.x + x * c + z * d, k.z - x * d + z * c, k.y));
    });
    if (free.length === 0) return;
    const cel = free.length > MANY ? CELL_MANY : CELL;
    const { models: better, drawn, others: plain } = replaceCopies(m, free);
    const others = plain.filter(({ gone }) => !gone);
    models.push(...better);
    if (drawn.length > 0) group.add(...drawn);
    if (others.length === 0) return;
    const cells = divideCopies(m, others, cel, far && CELL_FULL_FAR);
    const top = m.p.reduce((height, v, k) => (k % 3 === 1 ? Math.max(height, v) : height), 0);
    const material = mat ?? natuurMat(m._mat) ?? engine.material;
    const [rest, light] = dark ? splitLights(m) : [m, null];
    let geo: THREE.BufferGeometry | undefined;
    const makeGeo = () => (geo ??= engine.geometry(rest));
    const lightGeo = light && engine.geometry(light);
    const farGeo = far && engine.geometry(far);
    const shadowGeo = m._shadow && engine.geometry(m._shadow);
    for (const cell of cells) {
      const o = drawCopies(engine, m, makeGeo, cell, material);
      if (o instanceof THREE.InstancedMesh) o.computeBoundingSphere();
      group.add(o);
      const own = o instanceof THREE.InstancedMesh && o.geometry === geo;
      if (own && farGeo) o.geometry.userData.far = farGeo;
      if (own && shadowGeo) o.geometry.userData.shadow = shadowGeo;
      o.userData.brok = true;
      if (cell.every((k) => top * (k.scale || 1) < LOW)) o.userData.zicht = LOW_SIGHT;
      if (!own || !lightGeo) continue;
      const shine = instances(lightGeo, engine.zelfLicht, cell);
      shine.castShadow = false;
      shine.computeBoundingSphere();
      shine.userData.brok = true;
      group.add(shine);
    }
  };
}

/** The origin and the corners of a shape's bounding rectangle on the ground. */
export function footprint({ p }: MeshData): readonly (readonly [number, number])[] {
  let x0 = 0;
  let x1 = 0;
  let z0 = 0;
  let z1 = 0;
  for (let k = 0; k < p.length; k += 3) {
    x0 = Math.min(x0, p[k]);
    x1 = Math.max(x1, p[k]);
    z0 = Math.min(z0, p[k + 2]);
    z1 = Math.max(z1, p[k + 2]);
  }
  return [
    [0, 0],
    [x0, z0],
    [x1, z0],
    [x1, z1],
    [x0, z1],
  ];
}
