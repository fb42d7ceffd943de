/** The records of the stunt tracks: how one is written down, and what the builder makes of it. */
import type { Vec3 } from '../core/base/math';

/**
 * One block of a track. Lengths in metres, angles in degrees; an absent, 0 or empty value takes its
 * default. `r` is the side vector of the road: on level road it points to the driver's left.
 *
 *     shape    recht l · bocht hoek (positive: toward r) r bank · helling l hoek · schans l hoek
 *              gat l val zij · looping r schuif kant bank · kurk l r kant hoek tunnel
 *              wand l hoek kant
 *     setting  breedte b · rand aan · koker aan h · pijp h · deler aan snel
 *     marker   boost l · cp · effect soort l · ring h goud x · munten n l x · poortring
 */
export interface StuntBlock {
  t: string;
  l?: number;
  hoek?: number;
  r?: number;
  bank?: number;
  val?: number;
  zij?: number;
  schuif?: number;
  kant?: number;
  tunnel?: boolean;
  b?: number;
  aan?: boolean;
  h?: number;
  snel?: number;
  soort?: string;
  goud?: boolean;
  x?: number;
  n?: number;
}

/** A one-way route from a start line to a finish line, high above the ground. */
export interface StuntTrackDef {
  naam: string;
  /** look of the world: dag, avond, ijs, zand, nacht or hel */
  thema?: string;
  /** accent colour of the track's structures */
  kleur?: string;
  /** height of the first point above the ground (m) */
  startH?: number;
  /** width at the start (m) */
  breedte?: number;
  /** rails at the start; only an explicit false leaves them out */
  rand?: boolean;
  /** the autopilot's time without a fault (s) */
  ref?: number;
  /** cars below this height have fallen (m) */
  bodem?: number;
  baan?: StuntBlock[];
}

/**
 * The road at one distance, with a frame of its own: it may stand on its side or upside down. The
 * points of a straight share their vectors, so nobody changes those.
 */
export interface StuntTrackPoint {
  /** distance from the start (m) */
  s: number;
  p: Vec3;
  /** forward, up and side; lateral offsets are measured along `r` */
  t: Vec3;
  u: Vec3;
  r: Vec3;
  /** width (m) */
  b: number;
  rand: boolean;
  /** no road here */
  gat: boolean;
  /** inside a loop, corkscrew or wall ride */
  el: boolean;
  lus: boolean;
  /** height of the half-pipe's walls (m), 0 for none */
  pijp: number;
  schans: boolean;
  /** a wall runs down the middle */
  deler: boolean;
  /** side of the fast lane without a rail: 1 along r, -1, or 0 without a divider */
  randUit: number;
  /** height of the tube's walls (m), 0 for none */
  koker: number;
  /** on points between two others: index of the one at or before it */
  i?: number;
}

/** A big piece of a track, from s0 to s1. */
export interface StuntTrackElement {
  soort: string;
  s0: number;
  s1: number;
  r?: number;
  kant?: number;
  tunnel?: boolean;
  snel?: number;
}

export interface StuntZone {
  s: number;
  l: number;
  soort: string;
}

/** What lies along a track, each list in order of distance (m). */
export interface StuntExtras {
  boost: { s: number; l: number }[];
  cp: number[];
  ringen: { s: number; h: number; goud: boolean; x: number }[];
  munten: { s: number; x: number }[];
  elementen: StuntTrackElement[];
  effecten: StuntZone[];
  poortringen: number[];
}

export interface StuntTrack {
  /** a point every half metre */
  pts: StuntTrackPoint[];
  /** m */
  lengte: number;
  extra: StuntExtras;
  /** every second road point by the cell of space it lies in; keys from `cellKey` */
  grid: Map<number, number[]>;
  /** m */
  cel: number;
  def: StuntTrackDef;
  /** cars below this height have fallen (m); set with the race path */
  bodem?: number;
  /** height of the ground; set by the world */
  grond?: (x: number, z: number) => number;
}
