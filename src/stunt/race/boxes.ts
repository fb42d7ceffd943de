/** Items on a stunt track: points in space along the road, and level places for the boxes. */
import type { TrackPlace, TrackSpot } from '../../race/model/types';
import type { TrackPath } from '../../track/model/types';
import { punt, roadPoint } from '../point';
import type { StuntTrack } from '../types';
import { trackOf } from './model';

/** The first row, the last before the finish, and the metres between two. */
const ROWS = { first: 140, end: 120, least: 260, most: 420 };
/** A row needs level road of this width, so far each way, clear of pads and zones (m). */
const PLACE = { width: 7.5, level: 0.97, reach: 16, pads: 25, zones: 20 };
/** A blocked row moves on in these steps, so many times at most (m). */
const SEARCH = { step: 10, most: 24 };
/**
 * Red stones: shares of the track between which they lie, and what of the road they need (m). It is
 * driven only once, and a whole minute has to be left behind the last.
 */
const STONES = { from: 0.1, to: 0.45, step: 10, reach: 18, level: 0.96, width: 7, boxes: 40 };
/** The bend at a place is measured from so far before it to so far after (m). */
const BEND = 15;
/** From the edge of the road (m). */
const EDGE = 1.6;
/** Boxes in a row, and on road of this width (m). */
const COUNT = { most: 4, from: 11, else: 3 };

const q = roadPoint();

/** A point over the road, wherever that leads. */
export function stuntSpot(
  path: TrackPath,
  d: number,
  lat: number,
  up: number,
  out: TrackSpot,
): void {
  const track = trackOf({ path });
  const { p, r, u, t } = punt(track, Math.max(0, Math.min(d, track.lengte - 0.5)), q);
  for (let k = 0; k < 3; k++) {
    out.p[k] = p[k] + r[k] * lat + u[k] * up;
    out.vooruit[k] = t[k];
    out.op[k] = u[k];
  }
}

function isFree(track: StuntTrack, s0: number): boolean {
  const { boost, effecten } = track.extra;
  if (boost.some(({ s }) => Math.abs(s - s0) < PLACE.pads)) return false;
  if (effecten.some(({ s, l }) => s0 > s - PLACE.zones && s0 < s + l + PLACE.zones)) return false;
  for (let s = s0 - PLACE.reach; s <= s0 + PLACE.reach; s += 2) {
    const { gat, el, pijp, u, b } = punt(track, s, q);
    if (gat || el || pijp > 0 || u[1] < PLACE.level || b < PLACE.width) return false;
  }
  return true;
}

/** Rows of boxes where the road is level; a row that finds no place stays away. */
export function stuntBoxes(path: TrackPath): TrackPlace[] {
  const track = trackOf({ path });
  const apart = Math.max(ROWS.least, Math.min(ROWS.most, track.lengte / 10));
  const boxes: TrackPlace[] = [];
  for (let row = ROWS.first; row < track.lengte - ROWS.end; row += apart) {
    let d = row;
    for (let n = 0; n < SEARCH.most && !isFree(track, d); n++) d += SEARCH.step;
    if (!isFree(track, d)) continue;
    const { b } = punt(track, d, q);
    const half = b / 2 - EDGE;
    const count = b >= COUNT.from ? COUNT.most : COUNT.else;
    for (let k = 0; k < count; k++) boxes.push({ d, lat: -half + (2 * half * k) / (count - 1) });
  }
  return boxes;
}

function bendAt(track: StuntTrack, d: number): number {
  const [x, , z] = punt(track, d - BEND, q).t;
  const { t } = punt(track, d + BEND, q);
  return x * t[2] - z * t[0];
}

function stoneFits(track: StuntTrack, d: number): boolean {
  for (let s = d - STONES.reach; s <= d + STONES.reach; s += 3) {
    const { gat, el, pijp, u, b } = punt(track, s, q);
    if (gat || el || pijp > 0 || u[1] < STONES.level || b < STONES.width) return false;
  }
  return true;
}

/** Places for red stones: level road in the hardest bends first. */
export function stuntStones(path: TrackPath, taken: readonly number[]): TrackPlace[] {
  const track = trackOf({ path });
  const places: { d: number; bend: number }[] = [];
  for (let d = STONES.from * track.lengte; d < STONES.to * track.lengte; d += STONES.step)
    if (!taken.some((other) => Math.abs(other - d) < STONES.boxes) && stoneFits(track, d))
      places.push({ d, bend: bendAt(track, d) });
  places.sort((a, b) => Math.abs(b.bend) - Math.abs(a.bend));
  return places.map(({ d, bend }) => ({
    d,
    lat: (bend < 0 ? -1 : 1) * (punt(track, d, q).b / 2 - EDGE),
  }));
}
