/**
 * What the menus show of a stunt track: its facts and the lines of its map. A track is built once for
 * both; only the one built last is kept whole, since ten of them would fill a phone's memory.
 */
import type { CircuitDef } from '../track/types';
import { bouw } from './builder';
import { punt } from './point';
import { s3Def } from './tracks';
import type { StuntTrack } from './types';

type Spot = [x: number, z: number];

export interface StuntMap {
  /** the road from above, a new line after each gap */
  roads: Spot[][];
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

/** Every so many points of the track one on the map. */
const EVERY = 6;

let latest: { id: string; track: StuntTrack } | null = null;
const seen = new Map<string, { facts: StuntFacts; map: StuntMap }>();

/** The built track of a circuit, or null for one that is no stunt track. */
export function s3BouwVoorMenu(def: CircuitDef): StuntTrack | null {
  const s3def = s3Def(def);
  if (!s3def) return null;
  if (latest?.id !== def.id) latest = { id: def.id, track: bouw(s3def) };
  return latest.track;
}

const above = ({ p }: { p: readonly number[] }): Spot => [p[0], p[2]];

function mapOf(track: StuntTrack): StuntMap {
  const { pts, extra } = track;
  const roads: Spot[][] = [];
  const from: Spot = [Number.POSITIVE_INFINITY, Number.POSITIVE_INFINITY];
  const to: Spot = [Number.NEGATIVE_INFINITY, Number.NEGATIVE_INFINITY];
  let road: Spot[] | null = null;
  for (let i = 0; i < pts.length; i++) {
    const q = pts[i];
    const spot = above(q);
    for (const k of [0, 1] as const) {
      from[k] = Math.min(from[k], spot[k]);
      to[k] = Math.max(to[k], spot[k]);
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
    roads,
    loops: middles('looping'),
    corkscrews: middles('kurk'),
    start: above(pts[0]),
    finish: above(pts[pts.length - 1]),
    from,
    to,
  };
}

function look(def: CircuitDef): { facts: StuntFacts; map: StuntMap } | null {
  const known = seen.get(def.id);
  if (known && s3Def(def)) return known;
  const track = s3BouwVoorMenu(def);
  if (!track) return null;
  const heights = track.pts.filter((q) => !q.gat).map((q) => q.p[1]);
  const found = {
    facts: {
      lengte: track.lengte,
      bochten: (track.def.baan ?? []).filter(({ t }) => t === 'bocht').length,
      hoogte: heights.reduce((a, b) => Math.max(a, b)) - heights.reduce((a, b) => Math.min(a, b)),
    },
    map: mapOf(track),
  };
  seen.set(def.id, found);
  return found;
}

export const s3MenuInfo = (def: CircuitDef): StuntFacts | null => look(def)?.facts ?? null;
export const stuntMap = (def: CircuitDef): StuntMap | null => look(def)?.map ?? null;
