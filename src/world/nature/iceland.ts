/** What a circuit in the ice has of its own: snow poles, ploughed banks, hot springs, a geyser. */

import * as THREE from 'three';
import { smooth01, V3, type Vec3 } from '../../core/base/math';
import { fbm } from '../../core/base/noise';
import { kwaliteit } from '../../core/base/quality';
import { leegMesh, type MeshData, type MeshInstance } from '../../core/shapes/mesh';
import { ROAD_EDGE } from '../../track/model/circuits';
import { collect } from '../base/collect';
import { triangle } from '../base/shapes';
import { maakStoom, stoomTextuur } from '../base/steam';
import type { Build, World } from '../base/types';
import { basaltZuilen, ijsKerkje, sneeuwDen, sneeuwGras, sneeuwPaal } from './iceprops';

/** Every so many samples a snow pole on both sides, this far out (m). */
const POLE_EVERY = 6;
const POLE_OFF = ROAD_EDGE + 4.9;
/** The wall that the snow plough left: offsets from the road (m) and shares of its height. */
const WALL_OFF = [12.4, 13.4, 14.8, 17] as const;
const WALL_HIGH = [0, 0.75, 1, 0] as const;

/** The church keeps so far from the road; the ground that it takes, and how much that rises at most (m). */
const CHURCH = { clear: 60, radius: 5.4, rise: 2.5 };
/** Where its spot is taken, it moves on in steps of so many metres, up to so many. */
const MOVES = { by: 8, most: 50 };
/** It stands no farther from the road (m). */
const SIGHT = 200;

/** Half the width of the clearing before a church that moved, and how far from the road it begins (m). */
const CLEARING = { half: 4, from: 18 };

/** The spot for the church, or the nearest one that nothing has taken, with a clearing toward the road. */
function openNear({ room, floor, L, path }: World, spot: MeshInstance): MeshInstance | null {
  const { clear, radius, rise } = CHURCH;
  const { half, from } = CLEARING;
  const sea = L.zeeNiveau ?? Number.NEGATIVE_INFINITY;
  const ring = Array.from({ length: 12 }, (_, k) => (k * Math.PI) / 6);
  for (let k = 0; k < MOVES.most; k++)
    for (const a of ring) {
      const x = spot.x + MOVES.by * k * Math.cos(a);
      const z = spot.z + MOVES.by * k * Math.sin(a);
      const { i, d } = L.idx(x, z, SIGHT);
      if (i < 0 || d < clear || !room.isOpen({ x, z }, radius)) continue;
      const around = ring.map((b) => floor(x + radius * Math.cos(b), z + radius * Math.sin(b)));
      const low = Math.min(...around);
      if (low < sea + 1 || Math.max(...around) - low > rise) continue;
      if (k === 0) return spot;
      const road = path.samples[i];
      if (low < road.y) continue;
      const view: { x: number; z: number }[] = [];
      for (let off = from; off < d - radius - half; off += half)
        view.push({ x: road.x + ((x - road.x) * off) / d, z: road.z + ((z - road.z) * off) / d });
      if (!view.every((p) => room.isFree(p, half / 2))) continue;
      for (const p of view) room.claim(p, half);
      // Its door looks at the road.
      return { ...spot, x, z, y: floor(x, z), rot: Math.atan2(road.x - x, road.z - z) };
    }
  return null;
}

/** Snow poles, plough walls, basalt, grass, a church, hot springs and the geyser. */
export function iceDetails(w: World): Build {
  const { strooi, r, room } = w;
  const { grow, build, place } = collect(w);
  grow(sneeuwPaal(), snowPoles(w));
  const columns = strooi(
    46,
    22,
    420,
    (x, z) => 0.2 + smooth01(0.5, 0.68, fbm(x / 60, z / 60, 81, 3)),
    { schaal: [0.8, 2.2] },
  );
  grow(
    sneeuwGras(),
    strooi(
      2200,
      15.5,
      160,
      (x, z) => 0.3 + 0.7 * smooth01(0.4, 0.65, fbm(x / 40, z / 40, 411, 3)),
      {
        schaal: [0.7, 1.6],
      },
    ),
  );
  grow(
    sneeuwDen(),
    strooi(380, 16.5, 120, (x, z) => smooth01(0.45, 0.62, fbm(x / 90, z / 90, 101, 3)), {
      schaal: [0.6, 1.3],
    }),
  );
  const church = strooi(1, CHURCH.clear, SIGHT, null, { vast: true, schaal: [1.1, 1.1] }).flatMap(
    (spot) => openNear(w, spot) ?? [],
  );
  w.common.fixed['little church'] = [1, church.length];
  build(ijsKerkje(), church);
  build(basaltZuilen(), columns);

  const springs = strooi(4, 40, 220, null, { vast: true }).map((p) => ({
    ...p,
    radius: 3 + 3 * r(),
  }));
  for (const p of springs) room.claim(p, p.radius + 2.5);
  return () => {
    placeSnowWalls(w);
    place();
    placeSprings(w, springs);
  };
}

/** Pools of hot water with steam over them; the first has the geyser beside it. */
function placeSprings(
  { groep, floor }: World,
  springs: readonly (MeshInstance & { radius: number })[],
): void {
  const texture = stoomTextuur();
  const water = new THREE.MeshStandardMaterial({
    color: '#38c6d4',
    roughness: 0.05,
    metalness: 0.1,
    emissive: '#0a4c58',
    emissiveIntensity: 0.6,
  });
  const crust = new THREE.MeshStandardMaterial({ color: '#d9d2bf', roughness: 0.8 });
  const low = kwaliteit() === 'laag';
  springs.forEach(({ x, y: ground, z, radius }, nr) => {
    // The pool lies level: on a slope its rim is a bank that reaches down to the snow.
    let y = ground;
    for (let k = 0; k < 8; k++) {
      const a = (k / 8) * 2 * Math.PI;
      y = Math.max(y, floor(x + Math.cos(a) * radius, z + Math.sin(a) * radius));
    }
    const pool = new THREE.Mesh(new THREE.CircleGeometry(radius, 28).rotateX(-Math.PI / 2), water);
    pool.position.set(x, y + 0.12, z);
    const rim = new THREE.Mesh(
      new THREE.LatheGeometry(
        [
          new THREE.Vector2(radius + 3.4, -3),
          new THREE.Vector2(radius + 0.9, 0.05),
          new THREE.Vector2(radius + 0.3, 0.24),
          new THREE.Vector2(radius - 0.1, 0.08),
        ],
        28,
      ),
      crust,
    );
    rim.position.set(x, y, z);
    rim.receiveShadow = true;
    groep.add(pool, rim);
    maakStoom(groep, x, y, z, low ? 6 : 12, false, texture);
    if (nr > 0) return;
    const cone = new THREE.Mesh(
      new THREE.LatheGeometry(
        [
          new THREE.Vector2(2.4, -0.6),
          new THREE.Vector2(1.1, 0.9),
          new THREE.Vector2(0.7, 1.3),
          new THREE.Vector2(0.5, 0.9),
        ],
        16,
      ),
      crust,
    );
    cone.position.set(x, y + 0.1, z);
    cone.castShadow = true;
    groep.add(cone);
    maakStoom(groep, x, y + 1.2, z, low ? 10 : 22, true, texture);
  });
}

function snowPoles({ path, L, floor }: World): MeshInstance[] {
  const list: MeshInstance[] = [];
  for (let i = 0; i < path.samples.length; i += POLE_EVERY) {
    const s = path.samples[i];
    for (const side of [-1, 1]) {
      const x = s.x + s.right[0] * side * POLE_OFF;
      const z = s.z + s.right[2] * side * POLE_OFF;
      if (L.idx(x, z, 30).d < ROAD_EDGE + 4) continue;
      list.push({ x, y: floor(x, z), z, rot: -s.heading });
    }
  }
  return list;
}

type Site = Pick<World, 'path' | 'L' | 'floor'>;

const wallHeight = (i: number, side: number): number => 0.6 + 1.3 * fbm(0.05 * i, side, 401, 2);

/** The corners of a bank at sample i, from the road outward; null where another road is near. */
function snowLine({ path: { samples }, L, floor }: Site, i: number, side: number): Vec3[] | null {
  const { x, z, right } = samples[i % samples.length];
  const high = wallHeight(i % samples.length, side);
  const line = WALL_OFF.map((off, k): Vec3 => {
    const px = x + right[0] * side * off;
    const pz = z + right[2] * side * off;
    return [px, floor(px, pz) + WALL_HIGH[k] * high - (WALL_HIGH[k] ? 0 : 0.12), pz];
  });
  return line.some(([px, , pz], k) => L.idx(px, pz, 30).d < WALL_OFF[k] - 0.5) ? null : line;
}

/** Height of the ploughed snow at a place; -Infinity where there is none. */
export function ploughedSnow(w: Site, place: { x: number; z: number }): number {
  const { samples } = w.path;
  const n = samples.length;
  const { i: near } = w.L.idx(place.x, place.z, WALL_OFF[3]);
  if (near < 0) return -Infinity;
  /** how far the place lies past the line across the road at a sample, and to its driver's left (m) */
  const from = (i: number): readonly [past: number, left: number] => {
    const { x, z, right } = samples[(i + n) % n];
    const [dx, dz] = [place.x - x, place.z - z];
    return [dz * right[0] - dx * right[2], dx * right[0] + dz * right[2]];
  };
  const side = Math.sign(from(near)[1]);
  let top = -Infinity;
  // In a bend, ahead of a sample isn't beside the next one, and inside it pieces overlap.
  for (let i = near - 4; i < near + 4; i++) {
    const [[p, a0], [q, b0]] = [from(i), from(i + 1)];
    if (p < 0 || q >= 0) continue;
    const along = p / (p - q);
    const off = side * (a0 + (b0 - a0) * along);
    const k = WALL_OFF.findIndex((next) => next > off);
    if (k < 1) continue;
    const [a, b] = [snowLine(w, i + n, side), snowLine(w, i + 1 + n, side)];
    if (!a || !b) continue;
    const out = (off - WALL_OFF[k - 1]) / (WALL_OFF[k] - WALL_OFF[k - 1]);
    const [low, high] = [a, b].map((line) => line[k - 1][1] + (line[k][1] - line[k - 1][1]) * out);
    top = Math.max(top, low + (high - low) * along);
  }
  return top;
}

/** Banks of ploughed snow behind the guardrail, missing where another road is near. */
function placeSnowWalls(w: World): void {
  const { engine, groep, path } = w;
  const n = path.samples.length;
  const m: MeshData = leegMesh();
  const COLOUR: readonly Vec3[] = [
    [0.8, 0.86, 0.96],
    [0.95, 0.97, 1],
    [0.97, 0.98, 1],
    [0.88, 0.92, 0.99],
  ];
  for (const side of [-1, 1]) {
    const profile = path.samples.map((_, i) => snowLine(w, i, side));
    for (let i = 0; i < n; i++) {
      const a = profile[i];
      const b = profile[(i + 1) % n];
      if (!a || !b) continue;
      for (let k = 0; k < 3; k++) {
        const face = V3.norm(V3.cross(V3.sub(b[k], a[k]), V3.sub(a[k + 1], a[k])));
        const turned = face[1] < 0;
        const nrm: Vec3 = turned ? [-face[0], -face[1], -face[2]] : face;
        const four: readonly Vec3[] = turned
          ? [a[k], a[k + 1], b[k + 1], b[k]]
          : [a[k], b[k], b[k + 1], a[k + 1]];
        const colours = turned
          ? [COLOUR[k], COLOUR[k + 1], COLOUR[k + 1], COLOUR[k]]
          : [COLOUR[k], COLOUR[k], COLOUR[k + 1], COLOUR[k + 1]];
        triangle(
          m,
          [four[0], four[1], four[2]],
          [nrm, nrm, nrm],
          [colours[0], colours[1], colours[2]],
        );
        triangle(
          m,
          [four[0], four[2], four[3]],
          [nrm, nrm, nrm],
          [colours[0], colours[2], colours[3]],
        );
      }
    }
  }
  if (m.i.length === 0) return;
  m.glad = 70;
  const o = engine.mesh(m);
  o.castShadow = false;
  groep.add(o);
}
