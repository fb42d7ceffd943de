/** Fields in colour on the open land between the woods, with ridges of crops. */
import * as THREE from 'three';
import { mixc, mulc, type Vec3 } from '../../core/base/math';
import { rng, vnoise } from '../../core/base/noise';
import { voegBrokkenToe } from '../../core/picture/engine';
import { leegMesh, type MeshData } from '../../core/shapes/mesh';
import { shareMaterial } from '../../core/shapes/release';
import { ROAD_EDGE } from '../../track/model/circuits';
import type { Room } from '../base/room';
import { type Floor, onLand } from '../base/surface';
import type { Build, Woods, World } from '../base/types';

/** The crop and the ground between its rows. */
export type Crop = readonly [Vec3, Vec3];

const TULIP_LEAVES: Vec3 = [0.25, 0.45, 0.12];

/** By landscape, and by circuits that differ from theirs. */
const GK191_AKKER: Readonly<Partial<Record<string, readonly Crop[]>>> = {
  boer: [
    [
      [0.98, 0.82, 0.12],
      [0.62, 0.62, 0.1],
    ],
    [
      [0.86, 0.66, 0.26],
      [0.72, 0.52, 0.2],
    ],
    [
      [0.56, 0.42, 0.82],
      [0.3, 0.42, 0.18],
    ],
    [
      [0.3, 0.56, 0.16],
      [0.42, 0.3, 0.18],
    ],
    [
      [0.98, 0.72, 0.08],
      [0.25, 0.42, 0.1],
    ],
  ],
  bos: [
    [
      [0.98, 0.84, 0.14],
      [0.64, 0.64, 0.12],
    ],
    [
      [0.86, 0.68, 0.28],
      [0.74, 0.55, 0.22],
    ],
    [
      [0.42, 0.62, 0.2],
      [0.34, 0.5, 0.16],
    ],
  ],
  kust: [
    [
      [0.58, 0.44, 0.84],
      [0.3, 0.42, 0.2],
    ],
    [
      [0.98, 0.84, 0.16],
      [0.64, 0.64, 0.12],
    ],
    [
      [0.9, 0.42, 0.5],
      [0.34, 0.5, 0.18],
    ],
  ],
  duin: [
    [[0.95, 0.08, 0.1], TULIP_LEAVES],
    [[1, 0.82, 0.05], TULIP_LEAVES],
    [[1, 0.38, 0.62], TULIP_LEAVES],
    [[0.55, 0.18, 0.75], TULIP_LEAVES],
    [[0.98, 0.96, 0.92], TULIP_LEAVES],
    [[1, 0.45, 0.06], TULIP_LEAVES],
  ],
  mexico: [
    [
      [0.36, 0.58, 0.55],
      [0.55, 0.36, 0.2],
    ],
    [
      [0.36, 0.58, 0.55],
      [0.55, 0.36, 0.2],
    ],
    [
      [1, 0.55, 0.04],
      [0.3, 0.45, 0.12],
    ],
    [
      [0.86, 0.12, 0.08],
      [0.3, 0.45, 0.12],
    ],
  ],
  // Wheat, and poppies.
  'gp-monza': [
    [
      [0.9, 0.7, 0.28],
      [0.76, 0.56, 0.2],
    ],
    [
      [0.88, 0.16, 0.08],
      [0.42, 0.56, 0.18],
    ],
  ],
  // Hay meadows in a clearing.
  'gp-spa': [
    [
      [0.4, 0.6, 0.26],
      [0.3, 0.48, 0.2],
    ],
  ],
  // Tea, and carpets of pink phlox.
  'gp-suzuka': [
    [
      [0.2, 0.5, 0.12],
      [0.44, 0.6, 0.24],
    ],
    [
      [0.98, 0.45, 0.7],
      [0.4, 0.6, 0.22],
    ],
  ],
  // Heather, and broom.
  'gp-nurburgring': [
    [
      [0.58, 0.3, 0.52],
      [0.46, 0.44, 0.24],
    ],
    [
      [0.58, 0.3, 0.52],
      [0.46, 0.44, 0.24],
    ],
    [
      [0.9, 0.76, 0.12],
      [0.46, 0.5, 0.2],
    ],
  ],
  'gp-silverstone': [
    [
      [0.86, 0.76, 0.42],
      [0.74, 0.64, 0.34],
    ],
  ],
};

/** What grows there, by turns; nothing where no fields belong. */
export const cropsOf = ({
  def,
  bioom,
}: Pick<World, 'def' | 'bioom'>): readonly Crop[] | undefined =>
  GK191_AKKER[def.id] ?? GK191_AKKER[bioom];

/** Fields along a short lap; a longer one has more. */
const MOST = 40;
const MOST_FLOWERS = 64;
const LAP = 2200;
/** Places are tried on a grid of this width, up to so far from the circuit and from the road (m). */
const GRID = 50;
const AROUND = 320;
const NEAREST = ROAD_EDGE + 30;
const FARTHEST = 330;
/** No corner comes nearer to the road, lower over the sea, or out of level by more (m). */
const CLEAR = ROAD_EDGE + 18;
const SEA_CLEAR = 1.5;
const SLOPE = 16;
/** No part of a field is steeper (rise over run): it would hang down a hillside. */
const STEEPEST = 0.35;
/** How far a field keeps out of the woods, in mask value. */
const OPEN = 0.06;
const GRASS: Vec3 = [0.3, 0.46, 0.16];
/** Cells along a row of crops, and rows; every second one is a ridge. */
const ALONG = 8;
const ROWS = 26;
/** How high the surface lies over the ground, and a ridge over the surface (m). */
const LIFT = 0.22;
const RIDGE = 0.95;

/** Blossom lighter than this shows only beside its leaves: by turns a ridge is green. */
const PALE = 0.6;

/** A field is as large as the land allows. */
const SIZES = [1.8, 1.35, 1];

const SHARES = [-1, -0.5, 0, 0.5, 1];

export interface Field {
  x: number;
  z: number;
  /** half sizes along and across the rows (m), and their heading */
  lw: number;
  lh: number;
  hk: number;
}

/** A point of a field by its shares along and across. */
export const pointOf = ({ x, z, lw, lh, hk }: Field, u: number, v: number): [number, number] => {
  const c = Math.cos(hk);
  const s = Math.sin(hk);
  return [x + c * u * lw - s * v * lh, z + s * u * lw + c * v * lh];
};

/** A field's ground is taken in circles: how far apart at most, and their radius (m). */
const CIRCLES = { apart: 11, radius: 7.8 } as const;

/** The middles of circles that cover a field. */
function circlesOf(field: Field): { x: number; z: number }[] {
  const [along, across] = [field.lw, field.lh].map((half) => Math.ceil((2 * half) / CIRCLES.apart));
  return Array.from({ length: along * across }, (_, k) => {
    const u = (2 * (k % along) + 1) / along - 1;
    const v = (2 * Math.floor(k / along) + 1) / across - 1;
    const [x, z] = pointOf(field, u, v);
    return { x, z };
  });
}

/** Whether nothing stands anywhere in a field. */
export const isFreeFor = (room: Room, field: Field): boolean =>
  circlesOf(field).every((p) => room.isFree(p, CIRCLES.radius));

export function claimField(room: Room, field: Field): void {
  for (const p of circlesOf(field)) room.claim(p, CIRCLES.radius);
}

/** What fields are laid out in. */
type Country = Pick<World, 'def' | 'L' | 'floor' | 'room'>;

/** Whether a field lies on level, open and empty land. */
function fits({ L, floor, room }: Country, { masker, dicht, afst }: Woods, field: Field): boolean {
  const heights: number[] = [];
  for (const u of SHARES) {
    for (const v of SHARES) {
      const [x, z] = pointOf(field, u, v);
      if (!onLand(L, x, z) || masker(x, z) > dicht - OPEN || afst(x, z) < CLEAR) return false;
      const y = floor(x, z);
      if (L.zeeNiveau !== null && y < L.zeeNiveau + SEA_CLEAR) return false;
      heights.push(y);
    }
  }
  const n = SHARES.length;
  const [along, across] = [field.lw, field.lh].map((half) => (2 * half * STEEPEST) / (n - 1));
  const hangs = heights.some(
    (y, k) =>
      (k + n < n * n && Math.abs(heights[k + n] - y) > along) ||
      ((k + 1) % n > 0 && Math.abs(heights[k + 1] - y) > across),
  );
  return !hangs && Math.max(...heights) - Math.min(...heights) <= SLOPE && isFreeFor(room, field);
}

/** The fields of a circuit, those near the road first. They claim their ground. */
export function findFields(w: Country, woods: Woods, most: number): Field[] {
  const { def, L, room } = w;
  const r = rng(def.id.length * 53 + 7);
  const places: { x: number; z: number; rank: number }[] = [];
  for (let z = L.minZ - AROUND; z <= L.maxZ + AROUND; z += GRID) {
    for (let x = L.minX - AROUND; x <= L.maxX + AROUND; x += GRID) {
      const spot = { x: x + (r() - 0.5) * 20, z: z + (r() - 0.5) * 20 };
      const d = woods.afst(spot.x, spot.z);
      if (d >= NEAREST && d <= FARTHEST) places.push({ ...spot, rank: d + r() * 90 });
    }
  }
  places.sort((a, b) => a.rank - b.rank);
  const fields: Field[] = [];
  for (const { x, z } of places) {
    if (fields.length === most) break;
    const [lw, lh, hk] = [20 + r() * 12, 15 + r() * 9, r() * Math.PI];
    const field = SIZES.map((k) => ({ x, z, lw: k * lw, lh: k * lh, hk })).find((f) =>
      fits(w, woods, f),
    );
    if (!field) continue;
    fields.push(field);
    claimField(room, field);
  }
  return fields;
}

/** Adds one field: its surface, and a ridge on every second row. */
export function sow(m: MeshData, field: Field, [crop, between]: Crop, floor: Floor): void {
  const first = m.p.length / 3;
  const pale = Math.min(...crop) > PALE;
  const [ground, soil] = pale ? [between, between] : [crop, mixc(crop, between, 0.55)];
  const heights: number[] = [];
  for (let j = 0; j <= ROWS; j++) {
    for (let i = 0; i <= ALONG; i++) {
      const [x, z] = pointOf(field, (2 * i) / ALONG - 1, (2 * j) / ROWS - 1);
      const edge = i === 0 || i === ALONG || j === 0 || j === ROWS;
      const colour = edge ? GRASS : j % 2 ? soil : ground;
      const y = floor(x, z);
      heights.push(y);
      // Its border lies in the ground, so that none stands off it.
      m.p.push(x, y + (edge ? -0.1 : LIFT), z);
      m.n.push(0, 1, 0);
      m.c.push(...mulc(colour, 0.86 + 0.28 * vnoise(x / 18, z / 18, 77)));
      if (i === ALONG || j === ROWS) continue;
      const a = first + j * (ALONG + 1) + i;
      m.i.push(a, a + ALONG + 1, a + 1, a + 1, a + ALONG + 1, a + ALONG + 2);
    }
  }
  for (let j = 1; j < ROWS; j += 2) {
    const begin = m.p.length / 3;
    const blossom = pale ? mixc(crop, between, j % 4 === 3 ? 1 : 0.4) : mulc(crop, 1.08);
    for (let i = 0; i <= ALONG; i++) {
      const y = heights[j * (ALONG + 1) + i] + LIFT;
      for (const across of [-1, 0, 1]) {
        const u = 0.94 * ((2 * i) / ALONG - 1);
        const [x, z] = pointOf(field, u, (2 * (j + 0.35 * across)) / ROWS - 1);
        m.p.push(x, across ? y : y + RIDGE, z);
        const tilt = 0.6 * across;
        m.n.push(-Math.sin(field.hk) * tilt, 0.8, Math.cos(field.hk) * tilt);
        // Leaves below, blossom on top.
        m.c.push(...(across ? mixc(crop, between, pale ? 1 : 0.75) : blossom));
      }
      if (i === ALONG) continue;
      const a = begin + 3 * i;
      for (const k of [a, a + 1]) m.i.push(k, k + 1, k + 3, k + 1, k + 4, k + 3);
    }
  }
}

let material: THREE.MeshLambertMaterial | null = null;
export const fieldMaterial = (): THREE.MeshLambertMaterial =>
  (material ??= shareMaterial(
    new THREE.MeshLambertMaterial({
      vertexColors: true,
      side: THREE.DoubleSide,
      polygonOffset: true,
      polygonOffsetFactor: -2,
      polygonOffsetUnits: -2,
    }),
  ));

/** The fields of a world that has woods. */
export function gk191Akkers(w: World): Build | undefined {
  const { woods, bioom, engine, groep, floor } = w;
  const crops = cropsOf(w);
  if (!woods || !crops) return undefined;
  const flowers = bioom === 'duin' || bioom === 'mexico';
  const laps = Math.min(2, Math.max(1, w.path.totalLength / LAP));
  const fields = findFields(w, woods, Math.round((flowers ? MOST_FLOWERS : MOST) * laps));
  if (fields.length === 0) return undefined;
  return () => {
    const m = leegMesh();
    fields.forEach((field, k) => {
      sow(m, field, crops[k % crops.length], floor);
    });
    voegBrokkenToe(engine, groep, m, fieldMaterial(), false, true);
  };
}
