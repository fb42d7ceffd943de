/** What a built track shows of itself in the menus: its facts and the lines of its map. */
import { punt } from './point';
import type { StuntTrack } from './types';

/** x and z (m) */
type Spot = readonly number[];

export interface StuntMap {
  /** the road from above, a new line after each gap: x and z by turns */
  roads: number[][];
  loops: Spot[];
  corkscrews: Spot[];
  start: Spot;
  finish: Spot;
  /** smallest and largest x and z, gaps included (m) */
  from: Spot;
  to: Spot;
}

export interface StuntFacts {
  /** m */
  lengte: number;
  bochten: number;
  /** between the lowest and the highest road (m) */
  hoogte: number;
}

export type Outline = StuntFacts & { map: StuntMap };

/** Without the sign that a rounded 0 may keep, and that a file loses. */
const whole = (m: number): number => Math.round(m) + 0;

/** Every so many points of the track one on the map. */
const EVERY = 6;
/** Spots that lie this near to the line between their neighbours are left out (m). */
const STRAIGHT = 1;

const above = ({ p }: { p: readonly number[] }): Spot => [whole(p[0]), whole(p[2])];

/** The same line with fewer spots: only those that it bends at. */
function plainer(line: readonly Spot[]): Spot[] {
  const [a, b] = [line[0], line[line.length - 1]];
  const [dx, dz] = [b[0] - a[0], b[1] - a[1]];
  const long = dx * dx + dz * dz;
  let [far, worst] = [0, STRAIGHT];
  for (let i = 1; i < line.length - 1; i++) {
    const [x, z] = [line[i][0] - a[0], line[i][1] - a[1]];
    const f = long && Math.max(0, Math.min(1, (x * dx + z * dz) / long));
    const away = Math.hypot(x - f * dx, z - f * dz);
    if (away > worst) [far, worst] = [i, away];
  }
  if (!far) return line.length > 1 ? [a, b] : [a];
  return [...plainer(line.slice(0, far + 1)), ...plainer(line.slice(far)).slice(1)];
}

export function outlineOf(track: StuntTrack): Outline {
  const { pts, extra } = track;
  const roads: Spot[][] = [];
  const from = [Number.POSITIVE_INFINITY, Number.POSITIVE_INFINITY];
  const to = [Number.NEGATIVE_INFINITY, Number.NEGATIVE_INFINITY];
  let [low, high] = [Number.POSITIVE_INFINITY, Number.NEGATIVE_INFINITY];
  let road: Spot[] | null = null;
  for (let i = 0; i < pts.length; i++) {
    const q = pts[i];
    const spot = above(q);
    for (const k of [0, 1] as const) {
      from[k] = Math.min(from[k], spot[k]);
      to[k] = Math.max(to[k], spot[k]);
    }
    if (!q.gat) {
      low = Math.min(low, q.p[1]);
      high = Math.max(high, q.p[1]);
    }
    if (i % EVERY) continue;
    if (q.gat) road = null;
    else if (road) road.push(spot);
    else roads.push((road = [spot]));
  }
  const middles = (soort: string): Spot[] =>
    extra.elementen
      .filter((e) => e.soort === soort)
      .map(({ s0, s1 }) => above(punt(track, (s0 + s1) / 2)));
  return {
    lengte: track.lengte,
    bochten: (track.def.baan ?? []).filter(({ t }) => t === 'bocht').length,
    hoogte: Math.round(high - low),
    map: {
      roads: roads.map((line) => plainer(line).flat()),
      loops: middles('looping'),
      corkscrews: middles('kurk'),
      start: above(pts[0]),
      finish: above(pts[pts.length - 1]),
      from,
      to,
    },
  };
}
