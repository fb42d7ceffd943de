/** Villages, a power line and a row of wind turbines on the horizon. */

import * as THREE from 'three';
import type { Vec3 } from '../../core/base/math';
import { mulc, V3 } from '../../core/base/math';
import { rng } from '../../core/base/noise';
import { kwaliteit } from '../../core/base/quality';
import { decorAnim } from '../../core/picture/engine';
import {
  bol,
  doos,
  leegMesh,
  type MeshData,
  type MeshInstance,
  turnOutward,
  voegToe,
} from '../../core/shapes/mesh';
import { GFX2_OMG_HOOGTE } from '../../data/surroundings';
import { staaf } from '../base/shapes';
import { onLand } from '../base/surface';
import type { Build, World } from '../base/types';
import { fitHeight, modelExists } from '../models/merged';
import { lvHuis, lvKerk, type VillageStyle } from './buildings';

const FULL_TURN = 2 * Math.PI;
/** Pylons stand this far apart (m); the wires sag as much as this in the middle. */
const MAST_APART = 150;
const SAG = 4.5;
/** Wires: offset across the line and height on the pylon (m). */
const WIRES = [
  [-10, 32.3],
  [-6, 37.3],
  [6, 37.3],
  [10, 32.3],
] as const;
const TURBINES_APART = 95;
/** Radius of the ground that a house and the foot of a mast take (m). */
const HOUSE = 8;
const MAST = 6;

/** Models that take the place of the hand-built houses and churches. */
const HOUSES = ['huis', 'k_huis_a', 'k_huis_b', 'k_huis_c', 'k_huis_e', 'k_huis_h', 'k_huis_k'];
const CHURCH = ['kerk'];

/** Turns a shape about the vertical and moves it. */
export function lvDraai(m: MeshData, ry: number, tx: number, ty: number, tz: number): MeshData {
  const c = Math.cos(ry);
  const s = Math.sin(ry);
  for (let k = 0; k < m.p.length; k += 3) {
    const [x, z] = [m.p[k], m.p[k + 2]];
    const [nx, nz] = [m.n[k], m.n[k + 2]];
    m.p[k] = x * c + z * s + tx;
    m.p[k + 1] += ty;
    m.p[k + 2] = -x * s + z * c + tz;
    m.n[k] = nx * c + nz * s;
    m.n[k + 2] = -nx * s + nz * c;
  }
  return m;
}

/** A lattice pylon of 38 m; the cross arms run along x. */
export function lvMast(): MeshData {
  const m = leegMesh();
  const steel: Vec3 = [0.5, 0.52, 0.55];
  const half = (y: number) => 4 - (3 * y) / 38;
  const angle = (k: number, y: number): Vec3 => {
    const a = half(y);
    return [k === 0 || k === 3 ? -a : a, y, k < 2 ? -a : a];
  };
  const heights = [-1.5, 6, 13, 20, 27, 34, 38];
  for (let k = 0; k < 4; k++) {
    staaf(m, angle(k, -1.5), angle(k, 38), 0.2, 0.14, 4, steel);
    for (let h = 0; h < heights.length - 1; h++) {
      const [y0, y1] = [heights[h], heights[h + 1]];
      const l = (k + 1) % 4;
      staaf(m, angle(k, y1), angle(l, y1), 0.08, 0.08, 3, steel);
      staaf(m, angle(k, y0), angle(l, y1), 0.07, 0.07, 3, mulc(steel, 0.9));
      staaf(m, angle(l, y0), angle(k, y1), 0.07, 0.07, 3, mulc(steel, 0.9));
    }
  }
  for (const [y, arm] of [
    [32.3, 11],
    [37.3, 8],
  ]) {
    for (const k of [1, -1]) {
      for (const z of [-0.6, 0.6]) {
        staaf(m, [0, y, z], [k * arm, y, 0], 0.1, 0.07, 4, steel);
        staaf(m, [k, y + 1.6, z], [k * arm, y, 0], 0.07, 0.05, 3, steel);
      }
      staaf(m, [k * (arm - 1), y, 0], [k * (arm - 1), y - 1, 0], 0.1, 0.1, 5, [0.32, 0.2, 0.16]);
    }
  }
  return m;
}

/** The rotor of a wind turbine, turning about z. */
export function lvWiek(): MeshData {
  const m = leegMesh();
  const white: Vec3 = [0.95, 0.96, 0.97];
  bol(m, 0, 0, 0, 1.5, 1.5, 1.9, white, 10, 6);
  m.glad = 60;
  for (let k = 0; k < 3; k++) {
    const a = (k / 3) * FULL_TURN;
    const axis = (out: number, across: number, z: number): Vec3 => [
      Math.cos(a) * out - Math.sin(a) * across,
      Math.sin(a) * out + Math.cos(a) * across,
      z,
    ];
    // A flat, tapering blade with a thick root.
    staaf(m, axis(0.8, 0, -0.5), axis(4, 0.1, -0.5), 0.6, 0.75, 6, white);
    const blade = leegMesh();
    const edge = [
      [3.4, 0.75],
      [7, 1.25],
      [34, 0.28],
    ];
    for (let q = 0; q < 2; q++) {
      const [u0, b0] = edge[q];
      const [u1, b1] = edge[q + 1];
      for (const z of [1, -1]) {
        const four = [
          axis(u0, -b0 / 2, -0.5),
          axis(u0, b0, -0.5),
          axis(u1, b1, -0.5),
          axis(u1, -b1 / 2, -0.5),
        ];
        const s = blade.p.length / 3;
        for (const [x, y, d] of four) {
          blade.p.push(x, y, d + z * 0.1);
          blade.n.push(0, 0, z);
          blade.c.push(...white);
        }
        blade.i.push(s, s + 1, s + 2, s, s + 2, s + 3);
      }
    }
    voegToe(m, turnOutward(blade));
  }
  return m;
}

/** A turbine tower of 72 m with its nacelle; the rotor belongs at (0, 72.7, -2.6). */
export function lvWindmolenMast(): MeshData {
  const m = leegMesh();
  const white: Vec3 = [0.93, 0.94, 0.95];
  staaf(m, [0, -3, 0], [0, 71.5, 0], 2.2, 1.3, 14, white);
  doos(m, -1.6, 71, -2.2, 1.6, 74.4, 6.5, white, mulc(white, 0.95));
  return m;
}

/** The ground at a few points under a house. */
const feet = ({ floor }: World, x: number, z: number): number[] =>
  [-4, 0, 4].flatMap((a) => [floor(x + a, z - 4), floor(x + a, z + 4)]);

/** Far decor; only where there is detail to spare. */
export function farDecor(w: World): Build | undefined {
  const q = kwaliteit();
  if (q !== 'hoog' && q !== 'ultra') return undefined;
  const { path, L, bioom, strooi } = w;
  const builds: (Build | undefined)[] = [];
  const r = rng(7400 + path.samples.length);
  /** Ground height, or null where a road or the sea is too near. */
  const ground = (x: number, z: number, min: number): number | null => {
    const { y, d } = L.hoogte(x, z);
    if (d <= min || !onLand(L, x, z) || (L.zeeNiveau !== null && y < L.zeeNiveau + 2)) return null;
    // The highest of a few points: what stands here reaches down to the lower ones.
    return Math.max(...feet(w, x, z));
  };
  if (bioom !== 'stad') {
    const centres = strooi(bioom === 'boer' ? 4 : 3, 230, 520, null, {
      vast: true,
      schaal: [1, 1],
    });
    builds.push(villages(w, centres, r, ground));
  }
  if (['boer', 'kust', 'bos', 'duin'].includes(bioom)) {
    const [foot] = strooi(1, 300, 560, null, { vast: true, schaal: [1, 1] });
    const row = foot && turbines(w, foot, r, ground);
    // Where the country has turbines of its own, these step back.
    if (row && !w.common.fixed['wind turbines']?.[1]) builds.push(row);
  }
  if (bioom !== 'stad') {
    const [start] = strooi(1, 260, 420, null, { vast: true, schaal: [1, 1] });
    if (start) builds.push(powerLine(w, start, ground));
  }
  return () => {
    for (const build of builds) build?.();
  };
}

type Ground = (x: number, z: number, min: number) => number | null;
type Spot = { x: number; z: number };

/** A model has no cellar: it stands on its lowest corner, where the ground rises no more than this (m). */
const MODEL_SLOPE = 2.4;

function villages(w: World, centres: Spot[], r: () => number, ground: Ground): Build | undefined {
  const { engine, groep, bioom, room, common } = w;
  const style: VillageStyle = bioom === 'mexico' || bioom === 'kust' ? bioom : 'dorp';
  const village = leegMesh();
  const houseKeys = HOUSES.filter(modelExists);
  const add = (m: MeshData, turn: number, x: number, y: number, z: number, key?: string): void => {
    const low = Math.min(...feet(w, x, z));
    if (key && y - low > MODEL_SLOPE) return;
    room.claim({ x, z }, HOUSE, 'slight');
    if (key === undefined) voegToe(village, lvDraai(m, turn, x, y, z));
    else {
      const { scale } = fitHeight(key, GFX2_OMG_HOOGTE[key]);
      common.models.push({ key, x, y: low - 0.1, z, rot: turn, scale, shadow: false });
    }
  };
  centres.forEach((c, nr) => {
    const houses = 9 + Math.floor(r() * 9);
    const standing: Spot[] = [];
    for (let k = 0; k < houses; k++) {
      const a = r() * 6.283;
      const far = 8 + r() * 60;
      const x = c.x + Math.cos(a) * far;
      const z = c.z + Math.sin(a) * far;
      const y = ground(x, z, 120);
      if (y === null) continue;
      const house = lvHuis(r, style);
      const turn = Math.round(r() * 4) * (Math.PI / 2) + (r() - 0.5) * 0.3;
      // Houses don't grow through each other, nor through the church.
      const church = nr === 0 && style !== 'mexico' && far < 22;
      if (church || standing.some((p) => Math.hypot(p.x - x, p.z - z) < 14)) continue;
      standing.push({ x, z });
      add(house, turn, x, y - 0.4, z, houseKeys[k % houseKeys.length]);
    }
    if (nr > 0 || style === 'mexico') return;
    const y = ground(c.x, c.z, 120);
    if (y !== null) add(lvKerk(), r() * 6.28, c.x, y - 0.4, c.z, CHURCH.find(modelExists));
  });
  if (village.i.length === 0) return undefined;
  return () => {
    const o = engine.mesh(village);
    o.castShadow = false;
    groep.add(o);
  };
}

function turbines(
  { engine, groep, room }: World,
  foot: Spot,
  r: () => number,
  ground: Ground,
): Build | undefined {
  const heading = r() * 6.283;
  const spots: (MeshInstance & { phase: number; rot: number })[] = [];
  for (let k = -3; k <= 3; k++) {
    const x = foot.x + Math.cos(heading) * k * TURBINES_APART;
    const z = foot.z + Math.sin(heading) * k * TURBINES_APART;
    const y = ground(x, z, 200);
    if (y !== null) spots.push({ x, y: y - 1, z, rot: heading + Math.PI / 2, phase: r() * 6.28 });
  }
  if (spots.length === 0) return undefined;
  for (const p of spots) room.claim(p, MAST, 'slight');
  return () => {
    const masts = engine.instanced(lvWindmolenMast(), spots);
    masts.castShadow = false;
    masts.computeBoundingSphere();
    groep.add(masts);
    const geo = engine.geometry(lvWiek());
    const rotors = spots.map(({ x, y, z, rot, phase }) => {
      const o = new THREE.Mesh(geo, engine.material);
      o.rotation.set(0, rot, phase, 'YXZ');
      o.position.set(0, 72.7, -2.6).applyAxisAngle(new THREE.Vector3(0, 1, 0), rot);
      o.position.add(new THREE.Vector3(x, y, z));
      groep.add(o);
      return o;
    });
    decorAnim.push(function farTurbines(t) {
      for (let k = 0; k < rotors.length; k++) rotors[k].rotation.z = 0.9 * t + 1.7 * k;
    });
  };
}

/** Pylons around the circuit, with their wires. */
function powerLine(
  { engine, groep, L, room }: World,
  start: Spot,
  ground: Ground,
): Build | undefined {
  const a = Math.atan2(start.z - L.cz, start.x - L.cx) + Math.PI / 2;
  const along: Vec3 = [Math.cos(a), 0, Math.sin(a)];
  const masts: { x: number; y: number; z: number; rot: number }[] = [];
  for (let k = -6; k <= 6; k++) {
    const x = start.x + along[0] * k * MAST_APART;
    const z = start.z + along[2] * k * MAST_APART;
    const y = ground(x, z, 150);
    // Arms across the line: the shape's x axis turned square to it.
    if (y !== null) masts.push({ x, y: y - 0.5, z, rot: Math.PI / 2 - a });
    else if (masts.length > 0) break;
  }
  if (masts.length === 0) return undefined;
  for (const p of masts) room.claim(p, MAST, 'slight');
  return () => {
    const o = engine.instanced(lvMast(), masts);
    o.castShadow = false;
    o.computeBoundingSphere();
    groep.add(o);
    const lines: number[] = [];
    const across = V3.norm([-along[2], 0, along[0]]);
    for (let k = 0; k + 1 < masts.length; k++) {
      const p = masts[k];
      const q = masts[k + 1];
      for (const [off, high] of WIRES) {
        const point = (t: number): void => {
          const sag = 4 * SAG * t * (1 - t);
          lines.push(
            p.x + (q.x - p.x) * t + across[0] * off,
            p.y + (q.y - p.y) * t + high - 1 - sag,
            p.z + (q.z - p.z) * t + across[2] * off,
          );
        };
        for (let s = 0; s < 12; s++) {
          point(s / 12);
          point((s + 1) / 12);
        }
      }
    }
    if (lines.length === 0) return;
    const geo = new THREE.BufferGeometry();
    geo.setAttribute('position', new THREE.Float32BufferAttribute(lines, 3));
    const mat = new THREE.LineBasicMaterial({ color: '#2a2d33', transparent: true, opacity: 0.7 });
    groep.add(new THREE.LineSegments(geo, mat));
  };
}
