/** Scatters things around a circuit from its seed, and draws copies of a shape in ground cells. */

import * as THREE from 'three';
import { chain } from '../../core/chain';
import { decorAnim, type Engine } from '../../core/engine';
import { instanties } from '../../core/geometry';
import type { Vec3 } from '../../core/math';
import type { MeshData, MeshInstance } from '../../core/mesh';
import { decorDichtheid } from '../../core/quality';
import type { Landscape, PitSpot, TrackHit, TrackPath } from '../../track/types';
import type { NearSamples } from './samples';
import { scheidLicht } from './shapes';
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
/** From here on the simpler shape is drawn (m, to the edge of a cell). */
const FAR = 160;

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
  aantal: number,
  minD: number,
  maxD: number,
  dichtheid?: Density | null,
  extra?: ScatterOptions,
) => Scattered[];

/** `ver` is a simpler shape that is drawn far away. */
export type Placer = (
  m: MeshData,
  lijst: readonly MeshInstance[],
  mat?: THREE.Material,
  ver?: MeshData,
) => void;

/** How many copies a request of `aantal` asks for on this quality and lap. */
export const scatterCount = (aantal: number, lengte: number): number =>
  Math.round(aantal * decorDichtheid() * Math.min(LAP_MOST, Math.max(1, lengte / LAP)));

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
  const breed = L.maxX + WINDOW - x0;
  const diep = L.maxZ + WINDOW - z0;
  const zicht = path.soort === 'gp' ? SIGHT_GP : SIGHT;
  const nearPit = (x: number, z: number): boolean => {
    if (!pit) return false;
    const dx = x - pit.x;
    const dz = z - pit.z;
    return (
      Math.abs(dx * pit.fw[0] + dz * pit.fw[1]) < PIT_ALONG &&
      Math.abs(dx * pit.right[0] + dz * pit.right[2]) < PIT_ACROSS
    );
  };

  return (aantal, minD, maxD, dichtheid, extra = {}) => {
    const { vast = false, strand = false, schaal = [0.8, 1.4] } = extra;
    const gewenst = vast ? aantal : scatterCount(aantal, path.totalLength);
    const lijst: Scattered[] = [];
    const pogingen = gewenst * (vast ? TRIES_FIXED : TRIES);
    for (let poging = 0; poging < pogingen && lijst.length < gewenst; poging++) {
      const x = x0 + r() * breed;
      const z = z0 + r() * diep;
      // Most tries miss a narrow band: the distance alone tells so in a fraction of the time.
      if (maxD < zicht) {
        const { d } = L.idx(x, z, maxD);
        if (d < minD || d > maxD) continue;
      }
      const h = L.hoogte(x, z);
      // What stands far out needs the true distance, which the height query doesn't look for.
      if (minD > zicht) h.d = onLand(L, x, z) ? L.idx(x, z, maxD).d : Infinity;
      if (h.d < minD || h.d > maxD || nearPit(x, z)) continue;
      if (dichtheid && dichtheid(x, z, h) < r()) continue;
      if (L.zeeNiveau !== null) {
        const boven = h.y - L.zeeNiveau;
        if (boven < (strand ? BEACH_LOW : SEA_CLEAR)) continue;
        if (strand && boven > BEACH_HIGH) continue;
      }
      lijst.push({
        d: h.d,
        x,
        y: floor(x, z),
        z,
        scale: schaal[0] + r() * (schaal[1] - schaal[0]),
        rot: r() * 2 * Math.PI,
        tint: vast ? [1, 1, 1] : [0.85 + r() * 0.3, 0.88 + r() * 0.24, 0.85 + r() * 0.25],
      });
    }
    return lijst;
  };
}
/**
 * Draws copies of one shape. Features that have a better model for a shape lie around it and
 * return that instead.
 */
export const drawCopies = chain(
  (
    _engine: Engine,
    _m: MeshData,
    geo: () => THREE.BufferGeometry,
    lijst: readonly MeshInstance[],
    mat: THREE.Material,
  ): THREE.Object3D => instanties(geo(), mat, lijst),
);

function byCell(lijst: readonly MeshInstance[], cel: number): MeshInstance[][] {
  const cellen = new Map<string, MeshInstance[]>();
  for (const k of lijst) {
    const sleutel = `${Math.floor(k.x / cel)},${Math.floor(k.z / cel)}`;
    const vak = cellen.get(sleutel);
    if (vak) vak.push(k);
    else cellen.set(sleutel, [k]);
  }
  return [...cellen.values()];
}

/** Copies by ground cells of at least `cel` (m): larger ones where a cell would hold too little. */
function divideCopies(
  m: MeshData,
  lijst: readonly MeshInstance[],
  cel: number,
  driehoeken = CELL_FULL,
): MeshInstance[][] {
  const vol = (3 * driehoeken) / m.i.length;
  const verdeel = (deel: readonly MeshInstance[], zijde: number): MeshInstance[][] =>
    byCell(deel, zijde).flatMap((vak) =>
      vak.length > vol && zijde > cel ? verdeel(vak, zijde / 2) : [vak],
    );
  return verdeel(lijst, CELL_MOST * cel);
}

/** Side of the cells for what stands in small groups around the whole lap (m). */
const CELL_GROUPS = 960;

/** Adds copies that have their place already, in one draw per ground cell. */
export function placeCopies(
  engine: Engine,
  groep: { add(o: object): unknown },
  m: MeshData,
  lijst: readonly MeshInstance[],
  schaduw = true,
  /** hidden from this distance (m) */
  zicht?: number,
): void {
  if (lijst.length === 0) return;
  const cellen = divideCopies(m, lijst, CELL_GROUPS);
  const geo = engine.geometry(m);
  for (const vak of cellen) {
    const o = instanties(geo, engine.material, vak);
    o.castShadow = schaduw;
    o.computeBoundingSphere();
    o.userData.brok = true;
    if (zicht !== undefined) o.userData.zicht = zicht;
    groep.add(o);
  }
}

/** Places copies beside the road, in one draw per ground cell. */
export function makePlacer(
  engine: Engine,
  groep: THREE.Object3D,
  near: NearSamples,
  natuurMat: (soort: MeshData['_mat']) => THREE.Material | null,
  /** lamps and windows shine by themselves */
  donker: boolean,
): Placer {
  const opDeWeg = (x: number, z: number, y: number): boolean =>
    near(
      x,
      z,
      CLEAR,
      (s) => Math.abs(s.y - y) < OTHER_DECK && Math.hypot(s.x - x, s.z - z) < CLEAR,
    );
  const bossen: { dichtbij: THREE.InstancedMesh; ver: THREE.InstancedMesh }[] = [];
  decorAnim.push(function farDetail() {
    const oog = engine.camera.position;
    const mist = engine.scene.fog;
    const zicht = mist instanceof THREE.Fog ? mist.far * 1.04 : Infinity;
    for (const { dichtbij, ver } of bossen) {
      const bol = dichtbij.boundingSphere;
      const af = bol ? bol.center.distanceTo(oog) - bol.radius : 0;
      dichtbij.visible = af < FAR;
      ver.visible = af >= FAR && af < zicht;
    }
  });

  return (m, lijst, mat, ver) => {
    const hoeken = footprint(m);
    const vrij = lijst.filter((k) => {
      const schaal = k.scale || 1;
      const c = Math.cos(k.rot ?? 0) * schaal;
      const d = Math.sin(k.rot ?? 0) * schaal;
      return !hoeken.some(([x, z]) => opDeWeg(k.x + x * c + z * d, k.z - x * d + z * c, k.y));
    });
    if (vrij.length === 0) return;
    const cel = vrij.length > MANY ? CELL_MANY : CELL;
    const cellen = divideCopies(m, vrij, cel, ver && CELL_FULL_FAR);
    const top = m.p.reduce((hoog, v, k) => (k % 3 === 1 ? Math.max(hoog, v) : hoog), 0);
    const materiaal = mat ?? natuurMat(m._mat) ?? engine.material;
    const [rest, licht] = donker ? scheidLicht(m) : [m, null];
    let geo: THREE.BufferGeometry | undefined;
    const maakGeo = () => (geo ??= engine.geometry(rest));
    const lichtGeo = licht && engine.geometry(licht);
    const verGeo = ver && engine.geometry(ver);
    for (const vak of cellen) {
      const o = drawCopies(engine, m, maakGeo, vak, materiaal);
      if (o instanceof THREE.InstancedMesh) o.computeBoundingSphere();
      groep.add(o);
      const eigen = o instanceof THREE.InstancedMesh && o.geometry === geo;
      if (eigen && verGeo) {
        // The same copies, so that one that is taken away is gone from near and far.
        const ander = new THREE.InstancedMesh(verGeo, materiaal, o.count);
        ander.instanceMatrix = o.instanceMatrix;
        ander.instanceColor = o.instanceColor;
        ander.boundingSphere = o.boundingSphere;
        ander.visible = false;
        groep.add(ander);
        bossen.push({ dichtbij: o, ver: ander });
        continue;
      }
      o.userData.brok = true;
      if (vak.every((k) => top * (k.scale || 1) < LOW)) o.userData.zicht = LOW_SIGHT;
      if (!eigen || !lichtGeo) continue;
      const schijn = instanties(lichtGeo, engine.zelfLicht, vak);
      schijn.castShadow = false;
      schijn.computeBoundingSphere();
      schijn.userData.brok = true;
      groep.add(schijn);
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
