/**
 * The made buildings of the workshop, side by side along the streets of the track in place of the
 * painted ones: offices, canal houses, narrow flats, hillside houses and glass towers.
 */
import * as THREE from 'three';
import type { Vec3 } from '../../core/base/math';
import { kwaliteit } from '../../core/base/quality';
import { ownValue } from '../../core/base/storage';
import { engine } from '../../core/picture/engine';
import { instances } from '../../core/shapes/geometry';
import type { MeshInstance } from '../../core/shapes/mesh';
import { withPieces } from '../../track/land/groundshader';
import type { CircuitDef } from '../../track/model/types';
import { gkKitGeo } from '../../world/models/copies';
import { fetchModels, GK_KIT, gkKitAan } from '../../world/models/library';
import { gkKitMat } from '../../world/models/materials';
import { worldModels } from '../../world/wanted';
import { stad2Rng } from '../base/chance';
import type { CityStyle } from '../base/cities';
import type { Rect, Site } from '../base/site';
import type { Front, House, MadeModel } from './house';

interface Row {
  keys: readonly string[];
  /** how much larger than made they are shown */
  scale: number;
  /** the share of plots that get them, and which painted houses give way, by their height (m) */
  chance: number;
  least?: number;
  most: number;
  /** so far from the middle of the track a front may stand, and at least so far (m) */
  reach: number;
  from?: number;
  /** how much a row may be stretched or squeezed to fill its plot */
  fit: number;
  /** their front looks toward +x, not +z */
  sideways?: true;
}

const OFFICES = ['d_klein', 'd_midden', 'd_groot'];

const GK_STAD_RIJ: Readonly<Record<CityStyle, Row | null>> = {
  monaco: null,
  ny: { keys: OFFICES, scale: 1, chance: 0.8, most: 75, reach: 34, fit: 0.3 },
  la: { keys: OFFICES.slice(0, 2), scale: 1, chance: 0.3, most: 75, reach: 34, fit: 0.3 },
  tokio: {
    keys: ['j_a', 'j_b'],
    scale: 1,
    chance: 0.5,
    most: 70,
    reach: 34,
    fit: 0.2,
    sideways: true,
  },
  ams: {
    keys: ['a_big', 'a_th_b', 'a_th_c', 'a_th_a'],
    scale: 2.25,
    chance: 0.85,
    most: 75,
    reach: 48,
    fit: 0.14,
  },
  rio: {
    keys: ['r_a', 'r_b', 'r_c', 'r_d'],
    scale: 4.7,
    chance: 0.8,
    most: 75,
    reach: 34,
    fit: 0.14,
  },
  // From its foot one sees nothing of a tower: they stand where one looks at them down a street.
  dubai: {
    keys: ['s_a', 's_b', 's_c', 's_d', 's_e'],
    scale: 14,
    chance: 0.75,
    least: 60,
    most: 400,
    reach: 250,
    from: 34,
    fit: 0.25,
  },
};

/** Fetches what is parked in the streets, the made houses, and the tyres inside the bends. */
export const cityModels = ({ id }: CircuitDef): Promise<unknown> =>
  Promise.all([
    worldModels(id, 'stad'),
    fetchModels(['c_taxi', ...(kwaliteit() === 'laag' ? [] : ['d_groot', 'p_banden'])]),
  ]);

/** The models of a style that are here; null where houses are painted, as all are on "laag". */
function rowOf({ stijl, own, table }: Site): (Row & { keys: string[] }) | null {
  const row = GK_STAD_RIJ[stijl];
  if (!own || table || !row || !gkKitAan() || kwaliteit() === 'laag') return null;
  const keys = row.keys.filter((key) => Object.hasOwn(GK_KIT.modellen, key));
  return keys.length > 0 ? { ...row, keys } : null;
}

/** Width along the street, depth and height of a model as it is shown (m). */
function sizeOf({ scale, sideways }: Row, key: string): Vec3 {
  const [x, y, z] = GK_KIT.modellen[key].maat.map((v) => v * scale);
  return sideways ? [2 * z, 2 * x, y] : [2 * x, 2 * z, y];
}

/** Tries to fill a front, of which the one that needs the least stretching is taken. */
const TRIES = 6;

/**
 * A row of made houses along one front of a plot, flush with it and as wide; null when the plot keeps
 * its painted house. Has a random stream of its own: the city is the same without its models.
 */
export function madeRow(site: Site, front: Front, deep: number, high: number): House[] | null {
  const row = rowOf(site);
  if (!row || high > row.most || high < (row.least ?? 0)) return null;
  const away = site.road(front.x, front.z);
  if (away > row.reach || away < (row.from ?? 0)) return null;
  const { x, z, nx, nz, wide } = front;
  const r = stad2Rng(Math.round(7919 * Math.abs(x) + 104729 * Math.abs(z) + 13 * wide));
  for (let k = 0; k < 4; k++) r();
  if (r() > row.chance) return null;
  const fitting = row.keys.filter((key) => sizeOf(row, key)[1] * (1 - row.fit) <= deep);
  if (fitting.length === 0) return null;

  let best: string[] = [];
  let off = row.fit;
  for (let k = 0; k < TRIES; k++) {
    const keys: string[] = [];
    let length = 0;
    while (length < wide) {
      // Two of a kind side by side only where there is no other.
      const others = fitting.filter((key) => key !== keys[keys.length - 1]);
      const from = others.length > 0 ? others : fitting;
      const key = from[Math.floor(r() * from.length)];
      const [w] = sizeOf(row, key);
      if (keys.length > 0 && length + w / 2 > wide) break;
      keys.push(key);
      length += w;
    }
    const need = Math.abs(wide / length - 1);
    if (need >= off) continue;
    off = need;
    best = keys;
  }
  if (best.length === 0) return null;
  const total = best.reduce((sum, key) => sum + sizeOf(row, key)[0], 0);
  // A little narrower than the plot, or the walls of neighbours flicker.
  const stretch = (0.995 * wide) / total;
  if (best.some((key) => sizeOf(row, key)[1] * stretch > deep + 0.5)) return null;

  let along = -wide / 2;
  return best.map((key) => {
    const [w, d, h] = sizeOf(row, key).map((v) => v * stretch);
    const room = (w * wide) / (total * stretch);
    const a = along + room / 2;
    along += room;
    const [mx, mz] = [x + nz * a - (nx * d) / 2, z - nx * a - (nz * d) / 2];
    const [hx, hz] = nx === 0 ? [w / 2, d / 2] : [d / 2, w / 2];
    const at: Rect = [mx - hx, mz - hz, mx + hx, mz + hz];
    const mine: Front = { x: x + nz * a, z: z - nx * a, nx, nz, wide: w };
    return {
      at,
      y: site.ground(mx, mz),
      high: h,
      kind: 'steen',
      tint: [1, 1, 1],
      shop: true,
      shape: 'block',
      fronts: [mine],
      road: site.road(mine.x, mine.z),
      nr: Math.floor(r() * 9973),
      model: {
        key,
        scale: row.scale * stretch,
        rot: row.sideways ? Math.atan2(-nz, nx) : Math.atan2(nx, nz),
        tint: [0.9 + 0.14 * r(), 0.9 + 0.12 * r(), 0.9 + 0.12 * r()],
      },
    };
  });
}

/** A made tower for the skyline, as high as the painted one; null where there are none. */
export function farTower(site: Site, high: number, nr: number): MadeModel | undefined {
  const row = rowOf(site);
  if (site.stijl !== 'dubai' || !row || high < 60) return undefined;
  const key = row.keys[nr % row.keys.length];
  const scale = Math.min(1.3 * row.scale, high / GK_KIT.modellen[key].maat[1]);
  return { key, scale, rot: (nr % 4) * (Math.PI / 2), tint: [1, 1, 1] };
}

/**
 * Windows of the offices: columns on the front and on the sides, the height of a storey and where the
 * first begins (m).
 */
const GRIDS: Readonly<Record<string, readonly [number, number, number, number]>> = {
  d_klein: [5, 5, 3.5, 4.6],
  d_midden: [6, 6, 3.55, 5.4],
  d_groot: [4, 4, 3.7, 6],
};
const OFFICE_WIDE = 16;
const OFFICE_DEEP = 15;
/** Larger panes are whole walls of glass, with windows of this width and height (m). */
const PANE = 5;
const WINDOW = [3.2, 3.5] as const;

const glassShapes = new Map<string, THREE.BufferGeometry>();

/**
 * The glass of a model with the number of the window that each place belongs to: it decides what is
 * lit. `scale`: how much larger than made the model is shown.
 */
function withWindows(key: string, nr: number, scale: number): THREE.BufferGeometry {
  const done = glassShapes.get(key);
  if (done) return done;
  const geo = gkKitGeo(key, nr);
  const { position } = geo.attributes;
  const index = geo.index?.array ?? [];
  // Corners that share a triangle belong to one pane; it goes by its first corner.
  const first = Array.from({ length: position.count }, (_, k) => k);
  const root = (k: number): number => {
    let at = k;
    while (first[at] !== at) at = first[at];
    return at;
  };
  for (let t = 0; t < index.length; t += 3) {
    const corners = [0, 1, 2].map((k) => root(index[t + k]));
    for (const k of corners) first[k] = Math.min(...corners);
  }
  const low = new Map<number, number>();
  const high = new Map<number, number>();
  for (let k = 0; k < position.count; k++) {
    const y = position.getY(k) * scale;
    low.set(root(k), Math.min(y, low.get(root(k)) ?? y));
    high.set(root(k), Math.max(y, high.get(root(k)) ?? y));
  }
  const grid = ownValue(GRIDS, key);
  const spot = new Float32Array(3 * position.count);
  for (let k = 0; k < position.count; k++) {
    const pane = root(k);
    const [x, y, z] = [position.getX(k), position.getY(k), position.getZ(k)].map((v) => v * scale);
    if (grid) {
      spot[3 * k] = (x / OFFICE_WIDE + 0.5) * grid[0];
      spot[3 * k + 1] = (y - grid[3]) / grid[2];
      spot[3 * k + 2] = (z / OFFICE_DEEP + 0.5) * grid[1];
    } else if ((high.get(pane) ?? 0) - (low.get(pane) ?? 0) > PANE) {
      spot[3 * k] = x / WINDOW[0];
      spot[3 * k + 1] = y / WINDOW[1];
      spot[3 * k + 2] = z / WINDOW[0];
    } else spot.fill(pane + 0.5, 3 * k, 3 * k + 3);
  }
  const own = new THREE.BufferGeometry();
  for (const [name, attribute] of Object.entries(geo.attributes)) own.setAttribute(name, attribute);
  own.setAttribute('spot', new THREE.BufferAttribute(spot, 3));
  own.setIndex(geo.index);
  own.boundingSphere = geo.boundingSphere;
  glassShapes.set(key, own);
  return own;
}

/** Dark glass; in the evening and at night about half of the windows are lit, always the same ones. */
function gkStadRaam({ windows }: Site): THREE.Material {
  const mat = new THREE.MeshStandardMaterial({
    color: new THREE.Color(0.13, 0.17, 0.23),
    roughness: 0.08,
    metalness: 0.7,
    envMap: engine?.envRT?.texture ?? null,
    envMapIntensity: 1.5,
    emissive: 0xffffff,
    emissiveIntensity: 0.6 * windows,
  });
  mat.onBeforeCompile = (shader) => {
    shader.vertexShader = withPieces(shader.vertexShader, {
      common: 'attribute vec3 spot;\nvarying vec3 vSpot;\nvarying float vHouse;',
      begin_vertex: `vSpot = spot;
vHouse = dot(instanceMatrix[3].xz, vec2(0.137, 0.291));`,
    });
    shader.fragmentShader = withPieces(shader.fragmentShader, {
      common: 'varying vec3 vSpot;\nvarying float vHouse;',
      emissivemap_fragment: `
float lit = fract(sin(dot(floor(vSpot), vec3(12.9898, 78.233, 37.719)) + floor(vHouse)) * 43758.5453);
vec3 lamp = mix(vec3(1.0, 0.6, 0.25), vec3(0.75, 0.85, 1.0), step(0.8, fract(31.7 * lit)));
// Brighter under the ceiling.
lamp *= 0.55 + 0.45 * fract(vSpot.y);
totalEmissiveRadiance *= step(0.5, lit) * (0.45 + 0.55 * fract(7.31 * lit)) * lamp;`,
    });
  };
  mat.customProgramCacheKey = () => 'city windows';
  return mat;
}

/** The box around a model: what its shadow is thrown by. */
function boxAround(key: string): THREE.BufferGeometry {
  const [x, y, z] = GK_KIT.modellen[key].maat;
  return new THREE.BoxGeometry(1.9 * x, y, 1.9 * z).translate(0, y / 2, 0);
}

/** Draws all made houses, one draw for each part of a model. */
export function placeMade(site: Site, houses: readonly House[], group: THREE.Object3D): void {
  const byKey = new Map<string, MeshInstance[]>();
  for (const { at, y, model } of houses) {
    if (!model) continue;
    const spots = byKey.get(model.key) ?? [];
    byKey.set(model.key, spots);
    spots.push({ ...model, x: (at[0] + at[2]) / 2, y: y - 0.05, z: (at[1] + at[3]) / 2 });
  }
  if (byKey.size === 0) return;
  const glass = gkStadRaam(site);
  for (const [key, spots] of byKey) {
    const model = ownValue(GK_KIT.modellen, key);
    model?.delen.forEach(({ m }, nr) => {
      const geo = gkKitGeo(key, nr);
      const pane = GK_KIT.mats[m].naam === 'glas';
      geo.userData.shadow ??= boxAround(key);
      const shape = pane ? withWindows(key, nr, spots[0].scale ?? 1) : geo;
      const o = instances(shape, pane ? glass : gkKitMat(m), spots);
      o.castShadow = !pane;
      o.userData.brok = true;
      o.computeBoundingSphere();
      group.add(o);
    });
  }
}
