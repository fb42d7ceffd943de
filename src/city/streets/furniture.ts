/** Traffic lights, hydrants, benches and boxes on the pavements beside the track. */
import type { Vec3 } from '../../core/base/math';
import { hash2 } from '../../core/base/noise';
import {
  bol,
  cilinder,
  doos,
  leegMesh,
  type MeshData,
  type MeshInstance,
} from '../../core/shapes/mesh';
import type { Build } from '../../world/base/types';
import { gkKitAan } from '../../world/models/library';
import { modelExists } from '../../world/models/merged';
import type { CityStyle } from '../base/cities';
import type { CityWorld, Site } from '../base/site';

/** From the middle of the track: to what stands behind the guardrail, and before the houses (m). */
const NEAR = 13.2;
const FAR = 18.2;
/** Ground that each takes (m). */
const ROOM = 1.2;

const IRON: Vec3 = [0.07, 0.08, 0.08];
const YELLOW: Vec3 = [0.78, 0.5, 0.04];

/** A mast with an arm toward the road (-z), whose lights look along it. */
function trafficLight(): MeshData {
  const m = leegMesh();
  cilinder(m, 0, -0.2, 0, 0.11, 6.4, 7, IRON);
  doos(m, -0.05, 5.7, -3.6, 0.05, 5.84, 0.05, IRON);
  const lamps: readonly Vec3[] = [
    [0.1, 2.2, 0.5],
    [0.2, 0.14, 0.03],
    [0.2, 0.03, 0.03],
  ];
  for (const [y, z] of [
    [3.2, -0.35],
    [4.75, -3.3],
  ]) {
    doos(m, -0.18, y, z - 0.2, 0.18, y + 1.15, z + 0.2, YELLOW);
    lamps.forEach((c, k) => {
      const low = y + 0.1 + 0.34 * k;
      for (const x of [-0.22, 0.18]) doos(m, x, low, z - 0.12, x + 0.04, low + 0.24, z + 0.12, c);
    });
  }
  return m;
}

function hydrant(): MeshData {
  const m = leegMesh();
  const red: Vec3 = [0.55, 0.05, 0.03];
  cilinder(m, 0, -0.1, 0, 0.2, 0.2, 8, red);
  cilinder(m, 0, 0.1, 0, 0.14, 0.55, 8, red);
  bol(m, 0, 0.66, 0, 0.16, 0.14, 0.16, red, 8, 4);
  doos(m, -0.26, 0.4, -0.07, 0.26, 0.54, 0.07, red);
  return m;
}

function bench(): MeshData {
  const m = leegMesh();
  const wood: Vec3 = [0.32, 0.17, 0.07];
  for (const x of [-0.8, 0.8]) doos(m, x - 0.04, -0.1, -0.25, x + 0.04, 0.85, 0.25, IRON);
  for (const z of [-0.22, -0.04, 0.14]) doos(m, -1, 0.42, z, 1, 0.47, z + 0.13, wood);
  for (const y of [0.58, 0.74]) doos(m, -1, y, 0.24, 1, y + 0.11, 0.28, wood);
  return m;
}

/** A grey box of the power company. */
function cabinet(): MeshData {
  const m = leegMesh();
  const grey: Vec3 = [0.3, 0.36, 0.33];
  doos(m, -0.6, -0.1, -0.22, 0.6, 1.25, 0.22, grey);
  doos(m, -0.64, 1.25, -0.26, 0.64, 1.32, 0.26, [0.22, 0.26, 0.24]);
  return m;
}

/** Each with how many there are, and how far from the middle of the track they stand. */
const PIECES: readonly [() => MeshData, count: number, quiet: number, off: number][] = [
  [trafficLight, 22, 0, NEAR],
  [hydrant, 16, 0, NEAR],
  [bench, 8, 10, FAR],
  [cabinet, 10, 6, FAR],
];

/** Spread over the whole lap; Amsterdam and Rio only have benches and boxes. */
export function furniture({ path, site, room, zet }: CityWorld): Build {
  const { samples } = path;
  const quiet = site.stijl === 'ams' || site.stijl === 'rio';
  const placed = PIECES.map(([shape, count, few, off], kind) => {
    const spots: MeshInstance[] = [];
    const most = quiet ? few : count;
    for (let k = 0; k < most; k++) {
      const at = Math.floor(((k + 0.17 + 0.21 * kind) * samples.length) / most);
      const s = samples[at % samples.length];
      const side = (k + kind) % 2 ? 1 : -1;
      const x = s.x + s.right[0] * side * off;
      const z = s.z + s.right[2] * side * off;
      const rot = -s.heading + (side > 0 ? Math.PI : 0);
      const spot = { x, y: site.ground(x, z), z, rot };
      if (site.road(x, z) < off - 0.3 || !room.isFree(spot, ROOM)) continue;
      room.claim(spot, ROOM, 'slight');
      spots.push(spot);
    }
    return { shape, spots };
  });
  return () => {
    for (const { shape, spots } of placed) zet(shape(), spots);
  };
}

/** What is parked in each city; what stands there twice is seen twice as often. */
const PARKED: Readonly<Record<CityStyle, readonly string[]>> = {
  monaco: [],
  ny: ['c_taxi', 'c_taxi', 'c_taxi', 'c_sedan', 'c_suv', 'c_delivery'],
  tokio: ['c_hatchback_sports', 'c_van', 'c_hatchback_sports', 'c_taxi'],
  ams: ['c_hatchback_sports', 'c_sedan', 'c_hatchback_sports', 'c_van'],
  la: ['c_sedan_sports', 'c_suv', 'c_sedan', 'c_police', 'c_van'],
  dubai: ['c_suv_luxury', 'c_sedan_sports', 'c_suv_luxury', 'c_sedan'],
  rio: ['c_hatchback_sports', 'c_taxi', 'c_van', 'c_sedan'],
};
const PAINTS: readonly Vec3[] = [
  [1, 1, 1],
  [0.75, 0.78, 0.85],
  [0.5, 0.52, 0.56],
  [1, 0.9, 0.78],
];
/** From the middle of the track to a row of parked cars, their distance, and the ground each takes (m). */
const PARK_OFF = 15.4;
const PARK_EVERY = 2;
const PARK_ROOM = 2.3;

/** Whether a place beside the track lies before the mouth of a side street. */
function beforeStreet({ gx, gz, B }: Site, x: number, z: number, heading: number): boolean {
  const along = Math.abs(Math.cos(heading)) > 0.7 ? x - gx(0) : z - gz(0);
  const off = ((along % B) + B) % B;
  return Math.min(off, B - off) < MOUTH;
}
const MOUTH = 11;

/** Cars parked along the pavements, in groups, where the race has models of them. */
export function parkedCars({ path, site, room, common }: CityWorld): undefined {
  const keys = PARKED[site.stijl].filter(modelExists);
  if (keys.length === 0 || !gkKitAan()) return;
  path.samples.forEach((s, i) => {
    if (i % PARK_EVERY) return;
    for (const side of [1, -1]) {
      // Some stretches are full, others empty.
      if (hash2(i >> 4, side, 41) < 0.45 || hash2(i, side, 43) < 0.3) continue;
      const x = s.x + s.right[0] * side * PARK_OFF;
      const z = s.z + s.right[2] * side * PARK_OFF;
      const spot = { x, y: site.ground(x, z), z };
      if (beforeStreet(site, x, z, s.heading)) continue;
      if (site.road(x, z) < PARK_OFF - 0.1 || !room.isFree(spot, PARK_ROOM)) continue;
      room.claim(spot, PARK_ROOM, 'slight');
      const key = keys[Math.floor(keys.length * hash2(i, side, 47))];
      const tint = key === 'c_taxi' ? PAINTS[0] : PAINTS[Math.floor(4 * hash2(i, side, 53))];
      const rot = Math.PI / 2 - s.heading + (side > 0 ? Math.PI : 0);
      common.models.push({ ...spot, key, scale: 1, rot, tint });
    }
  });
}
