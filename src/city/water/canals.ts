/** The canals of Amsterdam: water between brick quays, with bridges, houseboats and trees. */
import type * as THREE from 'three';
import type { Vec3 } from '../../core/base/math';
import { kwaliteit } from '../../core/base/quality';
import type { MeshInstance } from '../../core/shapes/mesh';
import type { Theme } from '../../track/model/types';
import { CityLayer, type Stad2Mesh, WHOLE_PICTURE } from '../base/mesh';
import { drawbridge, gkAmsBrug, gkAmsWoonboot } from '../base/setpieces';
import {
  BUILD_LINE,
  CANAL_HALF,
  type CityWorld,
  QUAY_W,
  type Site,
  STREET_HALF,
  WATER_TO,
} from '../base/site';
import { endBeside, KERB, type Stretch } from '../streets/streets';
import { canalWater, layCanal } from './canalwater';

/** The water lies this far below the quays, which reach down to its bed (m). */
const WATER_BELOW = 0.5;
/** How high a bridge rises over its street, and how long its ramps are (m). */
const RISE = 0.6;
const RAMP = 5;
/** Toward the track a bridge ends on the narrow quay behind the guardrail (m). */
const QUAY_NEAR = 1.2;
const BED_BELOW = 2.6;
/** A canal ends this far from the middle of the track (m). */
const END = BUILD_LINE + 0.5;
/** Boats and trees only up to here from the track (m). */
const BOATS = 130;
/** Ground that the water beside the track takes at once (m along it). */
const CLAIM = 5;
const RAMP_COLOUR: Vec3 = [0.42, 0.36, 0.33];
const QUAY: Vec3 = [0.36, 0.24, 0.2];
const STONE: Vec3 = [0.6, 0.57, 0.52];
const RAILING: Vec3 = [0.08, 0.1, 0.09];

/** A stretch of water, and whether a wall closes its beginning and its end. */
interface Water extends Stretch {
  /** half its width (m) */
  half: number;
  closed: readonly [boolean, boolean];
  /** on which side of it the track lies right behind the quay */
  toTrack?: 1 | -1;
}

export interface Canals {
  water: Water[];
  /** quay walls, on one side or both; they leave other canals in */
  quays: (Water & { sides: readonly (1 | -1)[] })[];
  bridges: { ax: boolean; line: number; street: number; half: number; toTrack?: 1 | -1 }[];
  boats: { along: 'x' | 'z'; line: number; half: number; at: number; side: 1 | -1 }[];
  trees: MeshInstance[];
  lamps: MeshInstance[];
}

/** Stretches of a canal that the track leaves open. */
function openStretches(site: Site, along: 'x' | 'z', line: number, from: number, to: number) {
  const list: Stretch[] = [];
  const near = (v: number): boolean =>
    [-CANAL_HALF, 0, CANAL_HALF].some(
      (w) => (along === 'x' ? site.road(v, line + w) : site.road(line + w, v)) < END,
    );
  for (let v = from; v < to; ) {
    const start = endBeside(site, { along, line }, v, 1, CANAL_HALF, END);
    let end = start;
    while (end < to && !near(end + 1)) end++;
    if (end - start > 8) list.push({ along, line, from: start, to: Math.min(end, to) });
    v = Math.max(end, start) + 2;
  }
  return list;
}

/** Keeps the water beside the track free of whatever would stand there. */
export function claimWater({ site, room }: CityWorld): undefined {
  for (const { along, line, half, from, to } of site.basins)
    for (let v = from + half; v <= to - half + CLAIM; v += CLAIM)
      room.claim(along === 'x' ? { x: v, z: line } : { x: line, z: v }, half + 0.4);
}

export function planCanals(site: Site): Canals {
  const { gx, gz, kx0, kx1, kz0, kz1, r, ground, road } = site;
  const y = ground(site.midX, site.midZ);
  const plan: Canals = { water: [], quays: [], bridges: [], boats: [], trees: [], lamps: [] };
  const both = [1, -1] as const;
  /** The quays of a stretch of water, which other canals of the grid interrupt, and its bridges. */
  const line = (open: Water, sides: readonly (1 | -1)[]): void => {
    const { along, half, toTrack } = open;
    const [g, n0, n1] = along === 'x' ? [gx, kx0, kx1] : [gz, kz0, kz1];
    let { from } = open;
    for (let q = n0; q <= n1; q++) {
      const c = g(q);
      if (c < open.from || c > open.to) continue;
      if (site.isCanal(along === 'x' ? 'z' : 'x', q)) {
        if (c - CANAL_HALF > from) plan.quays.push({ ...open, from, to: c - CANAL_HALF, sides });
        from = c + CANAL_HALF;
      } else plan.bridges.push({ ax: along === 'x', line: open.line, street: c, half, toTrack });
    }
    if (open.to > from) plan.quays.push({ ...open, from, to: open.to, sides });
  };
  const dig = (along: 'x' | 'z', k: number): void => {
    const [middle, g, n0, n1] = along === 'x' ? [gz(k), gx, kx0, kx1] : [gx(k), gz, kz0, kz1];
    for (const open of openStretches(site, along, middle, g(n0), g(n1))) {
      const water: Water = { ...open, half: CANAL_HALF, closed: [true, true] };
      // It runs out into the water beside the track.
      for (const b of site.basins) {
        if (b.along === along || middle < b.from || middle > b.to) continue;
        const far = b.line + b.side * b.half;
        if (b.side > 0 && Math.abs(open.from - far) < WATER_TO)
          Object.assign(water, { from: far, closed: [false, water.closed[1]] });
        if (b.side < 0 && Math.abs(open.to - far) < WATER_TO)
          Object.assign(water, { to: far, closed: [water.closed[0], false] });
      }
      plan.water.push(water);
      line(water, both);
    }
  };
  for (const { side, ...basin } of site.basins) {
    const toTrack = side > 0 ? -1 : 1;
    const water: Water = { ...basin, closed: [true, true], toTrack };
    plan.water.push(water);
    plan.quays.push({ ...water, sides: [toTrack] });
    line(water, [side]);
  }
  for (let i = kx0; i <= kx1; i++) if (site.isCanal('z', i)) dig('z', i);
  for (let j = kz0; j <= kz1; j++) if (site.isCanal('x', j)) dig('x', j);

  for (const { along, line, half, from, to, sides, toTrack } of plan.quays) {
    // Trees stand wide apart where one looks at the houses across the water.
    if (sides.includes(toTrack as 1)) continue;
    const place = (v: number, w: number) => (along === 'x' ? [v, line + w] : [line + w, v]);
    const origin = along === 'x' ? gx(0) : gz(0);
    for (let v = from + 4, k = 0; v < to - 4; v += 9.5, k++) {
      const [mx, mz] = place(v, 0);
      const off = Math.abs(((v - origin) % site.B) + (v < origin ? site.B : 0));
      // Room for the street and its bridge.
      if (road(mx, mz) > BOATS || Math.min(off, site.B - off) < STREET_HALF + 4) continue;
      if (k % 3 === 0 && road(mx, mz) > 12) {
        // Along the far quay, so that the water lies open before the track.
        const [there, here] = both.map((side) => {
          const [x, z] = place(v, side * half);
          return road(x, z);
        });
        const side = Math.abs(there - here) < 2 ? sides[k % sides.length] : there > here ? 1 : -1;
        const fits = v > from + 8 && v < to - 8 && Math.min(off, site.B - off) > 14;
        if (fits && sides.includes(side)) plan.boats.push({ along, line, half, at: v, side });
      }
      for (const side of sides) {
        const [x, z] = place(v, side * (half + 1.5));
        if (toTrack && k % 4 !== 1 && k % 4 !== 3) continue;
        if (k % 4 === 1) {
          const rot =
            along === 'x' ? (side > 0 ? Math.PI : 0) : side > 0 ? -Math.PI / 2 : Math.PI / 2;
          plan.lamps.push({ x, y, z, rot, scale: 0.85 });
        } else plan.trees.push({ x, y, z, scale: 0.9 + 0.35 * r(), rot: 6.28 * r() });
      }
    }
  }
  return plan;
}

/** A wall that looks along n, from the quay down to the bed, with a pale stone along its top. */
function quayWall(
  m: Stad2Mesh,
  [ax, az]: readonly [number, number],
  [bx, bz]: readonly [number, number],
  n: Vec3,
  y: number,
): void {
  m.quad(
    [ax, y - BED_BELOW, az],
    [bx, y - BED_BELOW, bz],
    [bx, y, bz],
    [ax, y, az],
    n,
    WHOLE_PICTURE,
    QUAY,
  );
  const [x0, x1] = [Math.min(ax, bx), Math.max(ax, bx)];
  const [z0, z1] = [Math.min(az, bz), Math.max(az, bz)];
  const t = 0.28;
  m.doos(x0 - t, z0 - t, x1 + t, z1 + t, y - 0.16, y + 0.14, STONE);
}

/** Posts and two rails from a point to another along a grid line. */
function railing(
  m: Stad2Mesh,
  [ax, az]: readonly number[],
  [bx, bz]: readonly number[],
  y: number,
) {
  const [x0, x1] = [Math.min(ax, bx), Math.max(ax, bx)];
  const [z0, z1] = [Math.min(az, bz), Math.max(az, bz)];
  for (const h of [0.55, 1.05])
    m.doos(x0 - 0.03, z0 - 0.03, x1 + 0.03, z1 + 0.03, y + h, y + h + 0.06, RAILING);
  const apart = kwaliteit() === 'laag' ? 5 : 2;
  const posts = Math.max(1, Math.round((x1 - x0 + z1 - z0) / apart));
  for (let k = 0; k <= posts; k++) {
    const x = x0 + ((x1 - x0) * k) / posts;
    const z = z0 + ((z1 - z0) * k) / posts;
    m.doos(x - 0.05, z - 0.05, x + 0.05, z + 0.05, y, y + 1.1, RAILING);
  }
}

export function placeCanals(
  site: Site,
  plan: Canals,
  group: THREE.Object3D,
  solid: CityLayer,
  theme: Theme,
): void {
  const { r } = site;
  const y = site.ground(site.midX, site.midZ);
  // So few triangles that one draw is best.
  const water = new CityLayer(6000);
  const point = ({ along, line }: Pick<Stretch, 'along' | 'line'>, v: number, w: number) =>
    (along === 'x' ? [v, line + w] : [line + w, v]) as [number, number];
  for (const s of plan.water) {
    layCanal(water, s, y - WATER_BELOW, QUAY_W + 0.4);
    for (const [v, dir, closed] of [
      [s.from, 1, s.closed[0]],
      [s.to, -1, s.closed[1]],
    ] as const) {
      if (!closed) continue;
      const [a, b] = [point(s, v, -s.half), point(s, v, s.half)];
      const m = solid.at(...a);
      quayWall(m, a, b, s.along === 'x' ? [dir, 0, 0] : [0, 0, dir], y);
      if (!s.toTrack && site.road(...point(s, v, 0)) < END + 10) railing(m, a, b, y + 0.1);
    }
  }
  for (const s of plan.quays) {
    for (const side of s.sides) {
      for (let v = s.from; v < s.to; v += 150) {
        const a = point(s, v, side * s.half);
        const b = point(s, Math.min(v + 150, s.to), side * s.half);
        quayWall(solid.at(...a), a, b, s.along === 'x' ? [0, 0, -side] : [-side, 0, 0], y);
      }
    }
  }
  for (const { ax, line, street, half, toTrack } of plan.bridges) {
    const m = ax ? solid.at(street, line) : solid.at(line, street);
    if (toTrack) {
      // Slim, for the view along the water.
      const place = (u: number, v: number): Vec3 =>
        ax ? [street + u, 0, line + v] : [line + v, 0, street + u];
      const ends = [-1, 1].map((dir) => dir * (half + (dir === toTrack ? QUAY_NEAR : QUAY_W)));
      drawbridge(m, place, [ends[0], ends[1]], y);
      continue;
    }
    const deck = y - KERB + RISE;
    gkAmsBrug(m, ax, line, street, half, deck - 1, STREET_HALF);
    for (const dir of [-1, 1]) {
      const [b0, b1] = [half + QUAY_W, half + QUAY_W + RAMP].map((v) => line + dir * v);
      const p = (b: number, s: number, h: number): Vec3 => (ax ? [s, h, b] : [b, h, s]);
      const [s0, s1] = [street - STREET_HALF, street + STREET_HALF];
      m.quad(
        p(b0, s0, deck),
        p(b0, s1, deck),
        p(b1, s1, y - KERB),
        p(b1, s0, y - KERB),
        [0, 1, 0],
        WHOLE_PICTURE,
        RAMP_COLOUR,
      );
    }
  }
  for (const { along, line, half, at, side } of plan.boats) {
    const place = (u: number, v: number): Vec3 =>
      along === 'x' ? [at + u, 0, line + v] : [line + v, 0, at + u];
    const [x, , z] = place(0, 0);
    gkAmsWoonboot(solid.at(x, z), place, side, half, y - WATER_BELOW + 0.08, r);
  }
  water.place(group, () => canalWater(theme));
}
