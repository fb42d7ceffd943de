/** What stands along the road of every circuit, in fixed places: no chance is involved. */

import * as THREE from 'three';
import type { Vec3 } from '../../core/base/math';
import { kwaliteit } from '../../core/base/quality';
import { zachteGloed } from '../../core/shapes/canvas';
import type { MeshInstance } from '../../core/shapes/mesh';
import { isGravel } from '../../track/land/gravel';
import { ROAD_EDGE, ROAD_HALF, STEP } from '../../track/model/circuits';
import { bruggen } from '../../track/model/roadtables';
import { inVillage } from '../../track/model/sights';
import { BRIDGE_HALF } from '../../track/road/bridges';
import { beside, type Side, type Spot } from '../base/beside';
import { offBanks } from '../base/foothold';
import { isDusk, isNight } from '../base/light';
import { beforeScreen } from '../base/screens';
import { onWall } from '../base/surface';
import type { Build, World } from '../base/types';
import { boardFits } from './boards';
import { isStraight } from './footbridge';
import {
  bandenstapel,
  bandenstapelVer,
  lantaarn,
  lichtmast,
  lichtVlekMat,
  marshalpost,
} from './props';
import { tribune } from './stand';

/** What stands beside the road keeps this far from the middle of any road (m). */
const CLEAR = ROAD_EDGE + 6;
/** Low things just behind the guardrail may stand a little nearer. */
const CLEAR_RAIL = ROAD_EDGE + 4.7;
/** A stand's reach from its middle, along the road and away from it (m). */
const STAND_ALONG = 15;
const STAND_FRONT = 3.4;
const STAND_BACK = 4.5;
/** Ground that a stand takes: circles of this radius, this far from its middle (m). */
const STAND_ROUND = 8;
const STAND_PIECES = [-10, 0, 10];
/** The same for signs and posts, for tyre walls and for masts (m). */
const SIGN = 4;
const HUT = 1.6;
const TYRES = 2;
const MAST = 1;
/** Every so many samples a street light, by turns left and right. */
const MAST_EVERY = 12;
const MAST_HIGH = 16.7;
/** By night they stand closer. */
const MAST_EVERY_NIGHT = 8;
/** Side of a pool of light (m), how high it hangs, and its corners across the road (m from its middle). */
const POOL = 27;
const ABOVE = 0.08;
const POOL_OFFSETS = [
  ...[-16.2, -BRIDGE_HALF, -9.6, -ROAD_EDGE, -ROAD_HALF / 2, 0],
  ...[ROAD_HALF / 2, ROAD_EDGE, 9.6, BRIDGE_HALF, 16.2],
];
/** A pool's cell that rises more than this lies against a wall (m). */
const STEEP = 2;

/** A spot so many metres from the kerb beside a sample. */
const atKerb = (w: World, i: number, side: Side, off: number): Spot =>
  beside(w, w.path.samples[i % w.path.samples.length], side, ROAD_EDGE + off, '-z');

/** Nothing of a race stands in a village. */
const inStreet = ({ def, path }: World, i: number): boolean => inVillage(def, path, i * STEP);

const clearOfRoad = ({ L }: World, { x, z }: MeshInstance, least = CLEAR): boolean =>
  L.idx(x, z, 40).d > least;

/**
 * Stands along the start, then outside the bends, where nothing else has taken the ground; never where
 * they would hide a `view` beside a sample.
 */
export function grandstands(w: World, view?: (i: number, side: Side) => boolean): Build {
  const { path, L, floor, room, zet } = w;
  const s = path.samples;
  const n = s.length;
  const stands: MeshInstance[] = [];
  const standAt = (i: number, side: 1 | -1): void => {
    const p = atKerb(w, i, side, 12);
    if (!clearOfRoad(w, p) || inStreet(w, i) || view?.(i, side)) return;
    // Its floor lies on the highest ground under it; its walls reach down to the rest.
    const c = Math.cos(p.rot ?? 0);
    const d = Math.sin(p.rot ?? 0);
    for (const x of [-STAND_ALONG, 0, STAND_ALONG]) {
      for (const z of [-STAND_FRONT, STAND_BACK]) {
        const px = p.x + x * c + z * d;
        const pz = p.z - x * d + z * c;
        if (L.idx(px, pz, 40).d < CLEAR || !room.isFree({ x: px, z: pz }, 1)) return;
        p.y = Math.max(p.y, floor(px, pz));
      }
    }
    if (stands.some((q) => Math.hypot(q.x - p.x, q.z - p.z) < 2 * STAND_ALONG + 0.5)) return;
    const pit = L.pitPlek;
    if (pit && Math.hypot(pit.x - p.x, pit.z - p.z) < 44) return;
    stands.push(p);
  };
  for (const i of [4, 12, 20, 28, 36]) if (isStraight(s, i, 4)) standAt(i, 1);
  const [every, most] = path.soort === 'gp' ? [28, 18] : [49, 9];
  for (let i = 8; i < n; i += 7) {
    const { turn } = s[(i + 4) % n];
    if (Math.abs(turn) > 0.1 && i % every === 8 && stands.length < most && isStraight(s, i, 3))
      standAt(i, turn > 0 ? 1 : -1);
  }
  for (const { x, z, rot = 0 } of stands) {
    for (const off of STAND_PIECES)
      room.claim({ x: x + Math.cos(rot) * off, z: z - Math.sin(rot) * off }, STAND_ROUND);
  }
  return () => zet(tribune(), stands);
}

/** Where something stands, a board moves on by so many samples. */
const BOARD_SHIFTS = [0, 4, -4, 8, -8];

/** Brand boards by turns left and right. */
export function planBrandBoards(w: World): undefined {
  const { path, floor, common, room } = w;
  const n = path.samples.length;
  for (let i = 15; i < n; i += 35) {
    const places = BOARD_SHIFTS.map((shift) => {
      const at = (i + shift + n) % n;
      return { at, spot: atKerb(w, at, i % 70 === 15 ? 1 : -1, 6.2) };
    });
    const place = places.find(
      ({ at, spot }) =>
        clearOfRoad(w, spot) &&
        !inStreet(w, at) &&
        !onWall(floor, spot.x, spot.z) &&
        boardFits(w, spot),
    );
    if (!place) continue;
    common.boards[i % 3].push(place.spot);
    room.claim(place.spot, SIGN, 'slight');
  }
}

/** Marshals' posts, where no board stands before them. */
export function marshalPosts(w: World): Build {
  const { path, floor, common, room, zet } = w;
  const posts: MeshInstance[] = [];
  for (let i = 30; i < path.samples.length; i += 60) {
    const p = atKerb(w, i, -1, 6.6);
    if (!room.isFree(p, 1)) continue;
    const hidden = common.boards.flat().some((q) => Math.hypot(q.x - p.x, q.z - p.z) < 9);
    if (!clearOfRoad(w, p) || inStreet(w, i) || hidden || onWall(floor, p.x, p.z)) continue;
    posts.push(p);
    room.claim(p, SIGN, 'slight');
  }
  return () => zet(marshalpost(), offBanks(w, posts, HUT));
}

/** Tyre walls behind the guardrail where a gravel trap ends: outside the sharp bends. */
export function tyreWalls(w: World): Build {
  const s = w.path.samples;
  const tyres: MeshInstance[] = [];
  for (let i = 8; i < s.length - 8; i += 2) {
    for (const side of [1, -1] as const) {
      if (!isGravel(s, i, side)) continue;
      const p = atKerb(w, i, side, 5.1);
      if (clearOfRoad(w, p, CLEAR_RAIL)) tyres.push(p);
    }
  }
  for (const p of tyres) w.room.claim(p, TYRES, 'slight');
  const sides = kwaliteit() === 'laag' ? 6 : 8;
  return () => w.zet(bandenstapel(sides), tyres, undefined, bandenstapelVer());
}

/** Lanterns along a country road from dusk on. */
export function lanterns(w: World): Build {
  const spots: MeshInstance[] = [];
  for (let i = 10; i < w.path.samples.length; i += 10) {
    const p = atKerb(w, i, -1, 5.1);
    if (clearOfRoad(w, p, CLEAR_RAIL)) spots.push(p);
  }
  for (const p of spots) w.room.claim(p, MAST, 'slight');
  return () => w.zet(lantaarn(), spots);
}

/** The tall lights of a town, closer together when they burn. */
export function streetLights(w: World): Build {
  const { path, theme, room } = w;
  const masts: MeshInstance[] = [];
  const lit: number[] = [];
  const every = isDusk(theme) ? MAST_EVERY_NIGHT : MAST_EVERY;
  for (let i = every; i < path.samples.length - 4; i += every) {
    const side = (i / every) % 2 ? 1 : -1;
    const own = atKerb(w, i, side, 6.4);
    if (!clearOfRoad(w, own)) continue;
    // Where it would hide a screen, it stands across the road.
    const other = atKerb(w, i, -side as Side, 6.4);
    const changes = beforeScreen(w, own) && clearOfRoad(w, other) && !beforeScreen(w, other);
    const p = changes ? other : own;
    masts.push(p);
    lit.push(i);
    room.claim(p, MAST, 'slight');
  }
  return () => {
    w.zet(lichtmast(), masts);
    if (masts.length > 0 && isNight(theme)) lightStreet(w, masts, lit);
  };
}

/**
 * The light below each mast, in the cross lines of the road at the samples `lit`: there it lies on the road,
 * also where that is a bridge or twists, and beside it on the ground.
 */
export function poolsOfLight(
  { path, floor }: Pick<World, 'path' | 'floor'>,
  masts: readonly MeshInstance[],
  lit: readonly number[],
): { p: number[]; uv: number[]; i: number[] } {
  const { samples } = path;
  const n = samples.length;
  const bridge = bruggen(path);
  const rows = 2 * Math.ceil(POOL / 2 / STEP) + 1;
  const width = POOL_OFFSETS.length;
  const p: number[] = [];
  const uv: number[] = [];
  const i: number[] = [];
  lit.forEach((middle, nr) => {
    const road = samples[middle];
    // Its middle lies on the road, a little toward the mast.
    const x0 = road.x + 0.2 * (masts[nr].x - road.x);
    const z0 = road.z + 0.2 * (masts[nr].z - road.z);
    for (let row = 0; row < rows; row++) {
      const at = (middle + row - (rows - 1) / 2 + n) % n;
      const { x, y, z, right } = samples[at];
      // A deck reaches one sample beyond the road below.
      const deck = [at + n - 1, at, at + 1].some((k) => bridge[k % n] !== null);
      POOL_OFFSETS.forEach((o, column) => {
        const [px, pz] = [x + right[0] * o, z + right[2] * o];
        const onRoad = Math.abs(o) <= (deck ? BRIDGE_HALF : ROAD_EDGE);
        const k = p.push(px, (onRoad ? y : floor(px, pz)) + ABOVE, pz) / 3 - 1;
        uv.push((px - x0) / POOL + 0.5, (pz - z0) / POOL + 0.5);
        if (row === 0 || column === 0) return;
        const b = k - width;
        i.push(b - 1, k - 1, b, b, k - 1, k);
      });
    }
  });
  return { p, uv, i: i.filter((_, nr) => isLit(p, i.slice(nr - (nr % 3), nr - (nr % 3) + 3))) };
}

/** Light ends at the foot of a wall; and inside a tight bend, where the lines across the road meet. */
function isLit(p: readonly number[], corners: readonly number[]): boolean {
  const [a, b, c] = corners.map((k) => p.slice(3 * k, 3 * k + 3));
  const high = [a[1], b[1], c[1]];
  const turned = (b[2] - a[2]) * (c[0] - a[0]) - (b[0] - a[0]) * (c[2] - a[2]);
  return turned > 0 && Math.max(...high) - Math.min(...high) < STEEP;
}

/** Pools of light under the street lights, and a glow around their lamps. */
function lightStreet(w: World, masts: readonly MeshInstance[], lit: readonly number[]): void {
  const { groep, L } = w;
  const { p, uv, i } = poolsOfLight(w, masts, lit);
  const surface = new THREE.BufferGeometry();
  surface.setAttribute('position', new THREE.Float32BufferAttribute(p, 3));
  surface.setAttribute('uv', new THREE.Float32BufferAttribute(uv, 2));
  surface.setIndex(i);
  const pools = new THREE.Mesh(surface, lichtVlekMat('#ffa45c', 0.6));
  pools.renderOrder = 1;
  groep.add(pools);

  const geo = new THREE.BufferGeometry();
  const lamps = masts.map(({ x, y, z }) => ({ plek: [x, y + MAST_HIGH, z] as Vec3, voet: y }));
  L.lampen = [...(L.lampen ?? []), ...lamps];
  const places = lamps.flatMap(({ plek }) => plek);
  geo.setAttribute('position', new THREE.Float32BufferAttribute(places, 3));
  const mat = new THREE.PointsMaterial({
    map: zachteGloed(),
    color: '#fff2d8',
    size: 9,
    sizeAttenuation: true,
    transparent: true,
    depthWrite: false,
    blending: THREE.AdditiveBlending,
  });
  // Before the dark hoods of the lamps, however one looks at them.
  mat.onBeforeCompile = (shader) => {
    shader.vertexShader = shader.vertexShader.replace(
      '#include <project_vertex>',
      `#include <project_vertex>
gl_Position = projectionMatrix * vec4(mvPosition.xyz * (1.0 - 2.5 / length(mvPosition.xyz)), 1.0);`,
    );
  };
  groep.add(new THREE.Points(geo, mat));
}
