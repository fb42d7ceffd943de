/** The ground of a city: streets between the blocks, and pavement on everything that is left. */
import * as THREE from 'three';
import { mulc, type Vec3 } from '../../core/base/math';
import { kwaliteit } from '../../core/base/quality';
import { ROAD_EDGE } from '../../track/model/circuits';
import type { TrackPath } from '../../track/model/types';
import { CityLayer, type Stad2Mesh } from '../base/mesh';
import {
  CANAL_HALF,
  inBasin,
  type Rect,
  type Site,
  STREET_HALF,
  WATER_FROM,
  WATER_TO,
} from '../base/site';
import { gkKlinker, gkPlaveisel, PAVING_REPEAT, SLABS_REPEAT } from './paving';

/** How far a street lies below its pavement (m). */
export const KERB = 0.14;
/** The pavement beside the track: where it begins and ends, and its kerbstone (m from the middle). */
const BESIDE = ROAD_EDGE + 0.16;
const BESIDE_END = 19.8;
const PARTS = 8;
const STONE = 0.32;
/** Paving near the track comes in pieces of this size, none of them nearer than this (m). */
const PIECE = 5;
const CLEAR = 12.6;
/** Gates stand up to here from the track, and so far apart (m). */
const GATE_SEEN = 59;
const GATES_APART = 120;
/** Markings are only drawn up to here from the track (m). */
const MARKED = 150;

/** A stretch of street or canal between two crossings. */
export interface Stretch {
  along: 'x' | 'z';
  /** the middle across it, and where it begins and ends (m) */
  line: number;
  from: number;
  to: number;
}

export interface Streets {
  streets: Stretch[];
  /** the middles of open crossings */
  crossings: [number, number][];
  paved: Rect[];
}

export const rectOf = ({ along, line, from, to }: Stretch, half: number): Rect =>
  along === 'x' ? [from, line - half, to, line + half] : [line - half, from, line + half, to];

/** Moves the end of a stretch away from the track until its whole width is clear of it. */
export function endBeside(
  { road }: Site,
  { along, line }: Pick<Stretch, 'along' | 'line'>,
  at: number,
  dir: 1 | -1,
  half: number,
  clear: number,
): number {
  const near = (v: number): boolean =>
    [-half, 0, half].some((w) => (along === 'x' ? road(v, line + w) : road(line + w, v)) < clear);
  let v = at;
  for (let k = 0; k < 40 && near(v); k++) v += dir;
  return v;
}

/** Which stretches are streets. Where the track runs there is none, and canals have their own part. */
export function planStreets(site: Site): Streets {
  const { gx, gz, kx0, kx1, kz0, kz1, road } = site;
  const plan: Streets = { streets: [], crossings: [], paved: [] };
  const onTrack = (x: number, z: number): boolean => road(x, z) < BESIDE_END + 1;
  const lay = (along: 'x' | 'z', k: number, n0: number, n1: number): void => {
    if (site.isCanal(along, k)) return;
    const line = along === 'x' ? gz(k) : gx(k);
    const place = (v: number): [number, number] => (along === 'x' ? [v, line] : [line, v]);
    const g = along === 'x' ? gx : gz;
    const cross = along === 'x' ? 'z' : 'x';
    for (let q = n0; q < n1; q++) {
      const [a, b] = [g(q), g(q + 1)];
      if (road(...place((a + b) / 2)) < BESIDE_END) continue;
      const half = (n: number) => (site.isCanal(cross, n) ? CANAL_HALF : STREET_HALF);
      const stretch: Stretch = { along, line, from: a + half(q), to: b - half(q + 1) };
      const { from, to } = stretch;
      if (onTrack(...place(a)))
        stretch.from = endBeside(site, stretch, from, 1, STREET_HALF, BESIDE_END);
      if (onTrack(...place(b)))
        stretch.to = endBeside(site, stretch, to, -1, STREET_HALF, BESIDE_END);
      // Across water beside the track a bridge leads to the street.
      const overWater = [a + WATER_TO - 1, b - WATER_TO + 1].map((v) => inBasin(site, ...place(v)));
      if (stretch.from > from && !overWater[0])
        plan.paved.push(rectOf({ ...stretch, from, to: stretch.from }, STREET_HALF));
      if (stretch.to < to && !overWater[1])
        plan.paved.push(rectOf({ ...stretch, from: stretch.to, to }, STREET_HALF));
      if (overWater[0]) stretch.from = a + WATER_TO;
      if (overWater[1]) stretch.to = b - WATER_TO;
      if (stretch.to - stretch.from > 4) plan.streets.push(stretch);
    }
  };
  for (let i = kx0; i <= kx1; i++) lay('z', i, kz0, kz1);
  for (let j = kz0; j <= kz1; j++) lay('x', j, kx0, kx1);
  for (let i = kx0; i <= kx1; i++) {
    for (let j = kz0; j <= kz1; j++) {
      if (site.isCanal('z', i) || site.isCanal('x', j)) continue;
      const [x, z] = [gx(i), gz(j)];
      if (onTrack(x, z))
        plan.paved.push([x - STREET_HALF, z - STREET_HALF, x + STREET_HALF, z + STREET_HALF]);
      else plan.crossings.push([x, z]);
    }
  }
  // Between the ends of the water beside the track and the next streets, and its quay past a corner.
  for (const { along, line, half, from, to, side } of site.basins) {
    const g = along === 'x' ? gx : gz;
    const next = (v: number, dir: 1 | -1): number => {
      const n = Math.round((v - g(0)) / site.B + 0.2 * dir);
      return g(n) - dir * (site.isCanal(along === 'x' ? 'z' : 'x', n) ? CANAL_HALF : STREET_HALF);
    };
    const [start, end] = [next(from, -1), next(to, 1)];
    if (from > start) plan.paved.push(rectOf({ along, line, from: start, to: from }, half));
    if (to < end) plan.paved.push(rectOf({ along, line, from: to, to: end }, half));
    const own = line - side * (half + WATER_FROM);
    const beyond = (v: number): boolean =>
      (along === 'x' ? site.road(v, own) : site.road(own, v)) > STREET_HALF;
    let [a, b] = [from, to];
    while (a < to && beyond(a)) a++;
    while (b > a && beyond(b)) b--;
    const quay = { along, line: own + (side * (STREET_HALF + WATER_FROM)) / 2 };
    for (const [v0, v1] of [
      [start, a],
      [b, end],
    ])
      if (v1 - v0 > STREET_HALF)
        plan.paved.push(rectOf({ ...quay, from: v0, to: v1 }, (WATER_FROM - STREET_HALF) / 2));
  }
  for (let i = kx0; i < kx1; i++) {
    for (let j = kz0; j < kz1; j++) {
      const half = (along: 'x' | 'z', k: number, side: 1 | -1, from: number) =>
        site.hasWater(along, k, side, from)
          ? WATER_TO
          : site.isCanal(along, k)
            ? CANAL_HALF
            : STREET_HALF;
      plan.paved.push([
        gx(i) + half('z', i, 1, j),
        gz(j) + half('x', j, 1, i),
        gx(i + 1) - half('z', i + 1, -1, j),
        gz(j + 1) - half('x', j + 1, -1, i),
      ]);
    }
  }
  return plan;
}

/** Lays a rectangle of paving, less what the track takes of it. */
function pave(site: Site, layer: CityLayer, at: Rect, y: number, colour: Vec3, repeat: number) {
  const [x0, z0, x1, z1] = at;
  const reach = Math.hypot(x1 - x0, z1 - z0) / 2;
  const whole = site.road((x0 + x1) / 2, (z0 + z1) / 2) > CLEAR + reach;
  const nx = whole ? 1 : Math.ceil((x1 - x0) / PIECE);
  const nz = whole ? 1 : Math.ceil((z1 - z0) / PIECE);
  const x = (k: number) => x0 + ((x1 - x0) * k) / nx;
  const z = (k: number) => z0 + ((z1 - z0) * k) / nz;
  const clear = (a: number, b: number) => site.road(x(a), z(b)) > CLEAR;
  for (let a = 0; a < nx; a++) {
    // Pieces in a row are laid as one.
    let first = -1;
    for (let b = 0; b <= nz; b++) {
      const good =
        b < nz &&
        (whole || (clear(a, b) && clear(a + 1, b) && clear(a, b + 1) && clear(a + 1, b + 1)));
      if (good && first < 0) first = b;
      if (good || first < 0) continue;
      layer.at(x(a), z(first)).floor(x(a), z(first), x(a + 1), z(b), y, colour, repeat);
      first = -1;
    }
  }
}

/** The pavement along both sides of the track, with a kerbstone; it ends at the water. */
function paveBeside(
  site: Site,
  { samples }: TrackPath,
  layer: CityLayer,
  y: number,
  colour: Vec3,
  repeat: number,
): void {
  const n = samples.length;
  const point = (at: number, off: number): Vec3 => {
    const i = Math.floor(at);
    const [a, b, t] = [samples[i % n], samples[(i + 1) % n], at - i];
    const mix = (p: number, q: number): number => p + (q - p) * t;
    return [
      mix(a.x + a.right[0] * off, b.x + b.right[0] * off),
      y,
      mix(a.z + a.right[2] * off, b.z + b.right[2] * off),
    ];
  };
  /** How far out the pavement goes: to the quay, where there is one. */
  const edge = (at: number, side: number): number => {
    const wet = (off: number): boolean => {
      const [x, , z] = point(at, side * off);
      return inBasin(site, x, z);
    };
    if (!wet(BESIDE_END)) return BESIDE_END;
    let [dry, end] = [BESIDE + STONE, BESIDE_END];
    while (end - dry > 0.02) {
      const middle = (dry + end) / 2;
      if (wet(middle)) end = middle;
      else dry = middle;
    }
    return dry;
  };
  for (let i = 0; i < n; i++) {
    const m = layer.at(samples[i].x, samples[i].z);
    const strip = (from: number, to: number, near: number, far: readonly number[], c: Vec3) => {
      const corners = [
        point(from, near),
        point(to, near),
        point(to, far[1]),
        point(from, far[0]),
      ] as const;
      const uv = corners.map(([x, , z]) => [x / repeat, z / repeat] as const);
      m.quad(...corners, [0, 1, 0], [uv[0], uv[1], uv[2], uv[3]], c);
    };
    for (const side of [1, -1]) {
      const near = side * (BESIDE + STONE);
      strip(i, i + 1, side * BESIDE, [near, near], mulc(colour, 1.35));
      const edges = Array.from({ length: PARTS + 1 }, (_, k) => side * edge(i + k / PARTS, side));
      // Where water begins or ends beside it, and in a bend, it takes several pieces.
      if (edges.every((off) => Math.abs(off - edges[0]) < 0.05))
        strip(i, i + 1, near, [edges[0], edges[0]], colour);
      else
        for (let k = 0; k < PARTS; k++)
          strip(i + k / PARTS, i + (k + 1) / PARTS, near, edges.slice(k, k + 2), colour);
    }
  }
}

/** A street with its kerbs, and dashes along its middle. */
function layStreet(
  site: Site,
  s: Stretch,
  asphalt: Stad2Mesh,
  lines: Stad2Mesh,
  y: number,
  colour: Vec3,
): void {
  const at = rectOf(s, STREET_HALF);
  asphalt.floor(...at, y - KERB, colour, 4);
  const stone = mulc(colour, 1.7);
  const uv = [
    [0, 0],
    [1, 0],
    [1, 0.1],
    [0, 0.1],
  ] as const;
  const face = (ax: number, az: number, bx: number, bz: number, n: Vec3): void =>
    asphalt.quad([ax, y - KERB, az], [bx, y - KERB, bz], [bx, y, bz], [ax, y, az], n, uv, stone);
  const [x0, z0, x1, z1] = at;
  if (s.along === 'x') {
    face(x0, z0, x1, z0, [0, 0, 1]);
    face(x0, z1, x1, z1, [0, 0, -1]);
  } else {
    face(x0, z0, x0, z1, [1, 0, 0]);
    face(x1, z0, x1, z1, [-1, 0, 0]);
  }
  // Against the track a street ends at a kerb.
  const middle = (s.from + s.to) / 2;
  for (const [v, dir] of [
    [s.from, 1],
    [s.to, -1],
  ]) {
    const [x, z] = s.along === 'x' ? [v, s.line] : [s.line, v];
    if (site.road(x, z) > BESIDE_END + 2) continue;
    if (s.along === 'x') face(v, z0, v, z1, [dir, 0, 0]);
    else face(x0, v, x1, v, [0, 0, dir]);
  }
  const [mx, mz] = s.along === 'x' ? [middle, s.line] : [s.line, middle];
  if (site.stijl === 'ams' || site.road(mx, mz) > MARKED) return;
  const paint: Vec3 = site.night ? [0.5, 0.47, 0.32] : [0.85, 0.8, 0.55];
  for (let v = s.from + 6; v < s.to - 8; v += 10) {
    const dash: Stretch = { ...s, from: v, to: v + 4 };
    lines.floor(...rectOf(dash, 0.12), y - KERB + 0.01, paint);
  }
  // Zebras before the crossings.
  const white: Vec3 = site.night ? [0.6, 0.6, 0.6] : [0.92, 0.92, 0.9];
  for (const v of [s.from + 1.2, s.to - 4.4]) {
    for (let w = -6.1; w < 6.4; w += 1.3)
      lines.floor(
        ...rectOf({ along: s.along, line: s.line + w, from: v, to: v + 3.2 }, 0.32),
        y - KERB + 0.01,
        white,
      );
  }
}

export function placeStreets(
  site: Site,
  plan: Streets,
  group: THREE.Object3D,
  path: TrackPath | null,
): void {
  const { stijl, night } = site;
  const y = site.ground(site.midX, site.midZ);
  const side = kwaliteit() === 'laag' ? 1800 : 750;
  const asphalt = new CityLayer(side);
  const lines = new CityLayer(side);
  const paving = new CityLayer(side);
  const ams = stijl === 'ams';
  const colour: Vec3 = ams
    ? night
      ? [0.45, 0.43, 0.42]
      : [0.8, 0.77, 0.75]
    : night
      ? [0.05, 0.05, 0.06]
      : [0.1, 0.1, 0.11];
  for (const s of plan.streets) {
    const [x, z] = s.along === 'x' ? [(s.from + s.to) / 2, s.line] : [s.line, (s.from + s.to) / 2];
    layStreet(site, s, asphalt.at(x, z), lines.at(x, z), y, colour);
  }
  for (const [x, z] of plan.crossings)
    asphalt
      .at(x, z)
      .floor(
        x - STREET_HALF,
        z - STREET_HALF,
        x + STREET_HALF,
        z + STREET_HALF,
        y - KERB,
        colour,
        4,
      );
  // Clinkers are dull with dust, whatever their colour when new.
  const tone: Vec3 = ams ? [1.5, 1.75, 1.9] : night ? [0.55, 0.55, 0.6] : [1, 1, 1];
  if (ams && night) for (let k = 0; k < 3; k++) tone[k] *= 0.5;
  const repeat = PAVING_REPEAT[stijl] ?? SLABS_REPEAT;
  for (const at of plan.paved) pave(site, paving, at, y, tone, repeat);
  if (path) paveBeside(site, path, paving, y, tone, repeat);

  const shadow = { receiveShadow: kwaliteit() !== 'laag' };
  const soft = { vertexColors: true };
  asphalt.place(
    group,
    () => new THREE.MeshLambertMaterial({ ...soft, map: ams ? gkKlinker(2, 2) : null }),
    shadow,
  );
  lines.place(
    group,
    () =>
      new THREE.MeshLambertMaterial({
        ...soft,
        polygonOffset: true,
        polygonOffsetFactor: -2,
        polygonOffsetUnits: -2,
      }),
    { sight: 320 },
  );
  paving.place(
    group,
    () =>
      new THREE.MeshLambertMaterial({
        ...soft,
        map: ams ? gkKlinker(1, 1) : gkPlaveisel(stijl),
        polygonOffset: true,
        polygonOffsetFactor: -1,
        polygonOffsetUnits: -1,
      }),
    shadow,
  );
}

/** Red gates over the side streets of Tokyo: x, z, and whether their beams run along x. */
export function planGates(site: Site, { streets }: Streets): [number, number, boolean][] {
  const gates: [number, number, boolean][] = [];
  for (const { along, line, from, to } of streets) {
    for (const v of [from + 17, to - 17]) {
      const [x, z] = along === 'x' ? [v, line] : [line, v];
      if (gates.length === 6 || site.road(x, z) > GATE_SEEN) continue;
      if (gates.every(([gx, gz]) => Math.hypot(gx - x, gz - z) > GATES_APART))
        gates.push([x, z, along === 'z']);
    }
  }
  return gates;
}
