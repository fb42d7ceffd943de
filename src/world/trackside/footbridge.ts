/** Footbridges over the straights. */

import * as THREE from 'three';
import { mergeGeometries } from 'three/addons/utils/BufferGeometryUtils.js';
import { merkPaar } from '../../core/base/brand';
import type { Vec3 } from '../../core/base/math';
import { mulc } from '../../core/base/math';
import { kwaliteit } from '../../core/base/quality';
import { canvasTex } from '../../core/shapes/canvas';
import { doos, leegMesh, type MeshData, type MeshInstance } from '../../core/shapes/mesh';
import { ROAD_EDGE, STEP } from '../../track/model/circuits';
import type { PathSample } from '../../track/model/types';
import { maySpan } from '../../track/road/sectorgates';
import { isNight } from '../base/light';
import { placeCopies } from '../base/scatter';
import { staaf } from '../base/shapes';
import type { Build, World } from '../base/types';

/** Feet of a bridge from the middle of the road, and the clearance under its deck (m). */
const HALF = ROAD_EDGE + 5.6;
const CLEARANCE = 7.4;
const DIK = 1.2;
const WIDTH = 2 * HALF + 2.4;
/** Width of a banner (m). */
const CLOTH = 0.72 * WIDTH;
/** Radius of the ground that a foot takes with its stairs (m). */
const STAIRS = 9;
/** Half the width of the stairs, with a little room (m). */
const STEPS = 2.3;
/** No road may lie within this of a foot (m), nor this high or low. */
const FOOT_CLEARANCE = ROAD_EDGE + 6;
const FOOT_HEIGHT = 14;
/** So many samples before and after a bridge the road is straight. */
const STRAIGHT = 10;
/** No other stretch of road may pass this near to the bridge (m). */
const OTHER_TRACK = 30;

const STEEL: Vec3 = [0.3, 0.33, 0.38];
const WHITE: Vec3 = [0.9, 0.92, 0.94];
const CONCRETE: Vec3 = [0.62, 0.62, 0.6];

/** Whether the headings n samples before and after i differ by less than 0.06 rad. */
export function isStraight(samples: readonly PathSample[], i: number, n: number): boolean {
  const N = samples.length;
  const a = samples[(i - n + N) % N].heading;
  const b = samples[(i + n) % N].heading;
  const d = Math.abs(a - b) % (2 * Math.PI);
  return Math.min(d, 2 * Math.PI - d) < 0.06;
}

/**
 * The samples at which a footbridge crosses the road. Where much stands already, `hasRoom` tells where its
 * stairs fit, and the whole lap is looked at.
 */
function bridgeSpots(
  { path, def }: Pick<World, 'path' | 'def'>,
  hasRoom?: (i: number) => boolean,
): number[] {
  const { samples, soort } = path;
  const n = samples.length;
  const apart = (i: number, j: number) => Math.min(Math.abs(i - j), n - Math.abs(i - j));
  const list: number[] = [];
  const fits = (i: number, straight: number): boolean => {
    if (i < n * 0.08 || i > n * 0.95 || !isStraight(samples, i, straight)) return false;
    if (list.some((j) => Math.abs(i - j) < n * 0.15)) return false;
    if (!maySpan(path, def, i * STEP)) return false;
    const s = samples[i];
    for (let j = 0; j < n; j += 2) {
      const q = samples[j];
      const far = apart(i, j);
      if (far > 20 && Math.hypot(q.x - s.x, q.z - s.z) < OTHER_TRACK) return false;
      if (far <= 12 || Math.abs(q.y - s.y) > FOOT_HEIGHT) continue;
      for (const k of [-HALF, HALF]) {
        const x = s.x + s.right[0] * k;
        const z = s.z + s.right[2] * k;
        if (Math.hypot(q.x - x, q.z - z) < FOOT_CLEARANCE) return false;
      }
    }
    return hasRoom?.(i) ?? true;
  };
  const find = (begin: number, part: number, straight: number): number | undefined => {
    for (let k = 0; k < n * part; k++) {
      const i = (Math.floor(n * begin) + k) % n;
      if (fits(i, straight)) return i;
    }
    return undefined;
  };
  for (const begin of soort === 'gp' ? [0.36] : [0.36, 0.7]) {
    let spot = find(begin, 0.25, STRAIGHT);
    if (hasRoom) spot ??= find(begin, 1, STRAIGHT) ?? find(begin, 1, STRAIGHT / 2);
    if (spot !== undefined) list.push(spot);
  }
  return list;
}

/** Where on the lap footbridges cross the road (m). */
export const bridgePlaces = (w: Pick<World, 'path' | 'def'>): number[] =>
  bridgeSpots(w).map((i) => i * STEP);

/** Everything of a bridge but its banners: x runs across the road, y = 0 is the road. */
function footbridgeMesh(): MeshData {
  const m = leegMesh();
  const top = CLEARANCE + DIK;
  for (const k of [-1, 1]) {
    const x = k * HALF;
    doos(m, x - 1.2, -4, -1.4, x + 1.2, 0.4, 1.4, CONCRETE, mulc(CONCRETE, 0.9));
    // A pair of legs, braced, and stairs that wind up outside.
    for (const z of [-0.8, 0.8])
      doos(m, x - 0.32, 0, z - 0.22, x + 0.32, CLEARANCE, z + 0.22, STEEL);
    for (let y = 0.6; y < CLEARANCE - 1.5; y += 2.2) {
      staaf(m, [x, y, -0.8], [x, y + 2.2, 0.8], 0.07, 0.07, 4, STEEL);
      staaf(m, [x, y, 0.8], [x, y + 2.2, -0.8], 0.07, 0.07, 4, STEEL);
    }
    const steps = 18;
    for (let t = 0; t < steps; t++) {
      const y = top - ((t + 1) * top) / steps;
      const z = k * (1.4 + t * 0.42);
      const outer = x + k * 1.3;
      doos(
        m,
        outer - 0.9,
        y - 0.08,
        z,
        outer + 0.9,
        y + 0.04,
        z + 0.42 * k,
        mulc(STEEL, 1.5),
        STEEL,
      );
    }
    const foot = k * (1.4 + steps * 0.42);
    for (const dx of [-0.9, 0.9]) {
      const outer = x + k * 1.3 + dx;
      staaf(m, [outer, top - 0.1, k * 1.4], [outer, -0.2, foot], 0.08, 0.08, 4, STEEL);
      staaf(m, [outer, top + 0.95, k * 1.4], [outer, 0.9, foot], 0.045, 0.045, 4, WHITE);
    }
    doos(m, x + k * 0.4 - 0.2, -3, foot - 0.15, x + k * 2.2 + 0.2, 0.1, foot + 0.15, CONCRETE);
  }
  const half = WIDTH / 2;
  doos(m, -half, CLEARANCE, -1.2, half, top, 1.2, mulc(STEEL, 1.4), STEEL);
  doos(m, -half, top - 0.12, -1.3, half, top + 0.02, 1.3, WHITE);
  for (const z of [-1.1, 1.1]) {
    for (const y of [top + 0.55, top + 1])
      staaf(m, [-half, y, z], [half, y, z], 0.05, 0.05, 4, WHITE);
    for (let x = -half; x <= half + 0.01; x += WIDTH / 14) {
      doos(m, x - 0.04, top, z - 0.04, x + 0.04, top + 1, z + 0.04, WHITE);
    }
  }
  return m;
}

const bannerMaterial = (): THREE.MeshBasicMaterial =>
  new THREE.MeshBasicMaterial({
    map: canvasTex(1024, 128, (ctx, w, h) => {
      ctx.fillStyle = '#0d1220';
      ctx.fillRect(0, 0, w, h);
      ctx.fillStyle = '#ff6600';
      ctx.fillRect(0, 0, w, 10);
      ctx.fillRect(0, h - 10, w, 10);
      ctx.textAlign = 'center';
      ctx.textBaseline = 'middle';
      ctx.font = 'italic 900 78px "Plus Jakarta Sans", Arial, sans-serif';
      merkPaar(ctx, 300, 540, 68, '#ffffff', '#ff6600');
      ctx.font = '800 30px "IBM Plex Mono", monospace';
      ctx.fillStyle = '#ffb347';
      ctx.fillText('RACE · TUNE · WIN', 850, 68);
    }),
  });

/** Footbridges over the straights, with a banner to both sides. */
export function footbridges(w: World): Build | undefined {
  const spots = bridgeSpots(w);
  for (const i of spots) {
    const { x, z, right } = w.path.samples[i];
    for (const k of [-HALF, HALF])
      w.room.claim({ x: x + right[0] * k, z: z + right[2] * k }, STAIRS, 'slight');
  }
  return placeBridges(w, spots);
}

/** Where the legs and the stairs of a bridge stand, a step from one to the next. */
function stairsAt({ path }: Pick<World, 'path'>, i: number): Pick<MeshInstance, 'x' | 'z'>[] {
  const { x, z, right } = path.samples[i];
  return [-1, 1].flatMap((k) =>
    [0, 2.5, 5, 7.5, 9].map((along) => {
      const [across, ahead] = [k * (HALF + 0.9), k * along];
      return {
        x: x + right[0] * across - right[2] * ahead,
        z: z + right[2] * across + right[0] * ahead,
      };
    }),
  );
}

/** The same in a street, where everything else stands already. */
export function streetBridges(w: World): Build | undefined {
  const { room } = w;
  const spots = bridgeSpots(w, (i) => stairsAt(w, i).every((spot) => room.isFree(spot, STEPS)));
  for (const i of spots) for (const spot of stairsAt(w, i)) room.claim(spot, STEPS, 'slight');
  w.common.fixed.footbridges = [2, spots.length];
  return placeBridges(w, spots);
}

function placeBridges(
  { engine, groep, path, theme, common }: World,
  spots: readonly number[],
): Build | undefined {
  if (spots.length === 0) return undefined;
  const bridges = spots.map((i) => {
    const { x, y, z, heading } = path.samples[i];
    return { x, y, z, rot: Math.PI / 2 - heading };
  });
  /** The same piece on every bridge, in one draw. */
  const add = (piece: THREE.BufferGeometry, look: THREE.Material): void => {
    const all = bridges.map(({ x, y, z, rot }) => piece.clone().rotateY(rot).translate(x, y, z));
    const o = new THREE.Mesh(mergeGeometries(all), look);
    o.geometry.computeBoundingSphere();
    o.userData.brok = true;
    groep.add(o);
  };
  return () => {
    placeCopies(engine, groep, footbridgeMesh(), bridges, kwaliteit() !== 'laag');
    const cloth = new THREE.PlaneGeometry(CLOTH, CLOTH / 8).translate(0, CLEARANCE + 0.35, 1.34);
    add(mergeGeometries([cloth, cloth.clone().rotateY(Math.PI)]), bannerMaterial());
    if (isNight(theme)) {
      const strip = new THREE.BoxGeometry(WIDTH * 0.8, 0.1, 0.3).translate(0, CLEARANCE - 0.06, 0);
      add(strip, new THREE.MeshBasicMaterial({ color: new THREE.Color(2.4, 2.2, 1.7) }));
    }
    for (const i of spots) keepStairsFree(common.people, path.samples[i]);
  };
}

/** Nobody stands inside the legs and stairs of a bridge. */
function keepStairsFree(people: World['common']['people'], { x, z, right }: PathSample): void {
  for (const kind of ['cheering', 'standing'] as const)
    people[kind] = people[kind].filter((person) => {
      const [dx, dz] = [person.x - x, person.z - z];
      const across = Math.abs(dx * right[0] + dz * right[2]);
      const along = Math.abs(dz * right[0] - dx * right[2]);
      return Math.abs(across - HALF - 0.7) > 2 || along > 9.5;
    });
}
