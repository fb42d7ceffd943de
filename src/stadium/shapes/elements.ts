/** What stands along a stadium track: the records of its elements and the measures they share. */
import { ROAD_EDGE } from '../../track/model/circuits';
import type { CircuitDef, TrackPath } from '../../track/model/types';
import type { LoopElement } from './loop';
import type { RollElement } from './roll';

/** A pad across the road; it works once a lap. */
export type PadKind =
  'turbo' | 'super' | 'slowmo' | 'geenstuur' | 'motoruit' | 'reset' | 'springplank';

/** One thing on the track, `d` metres along the lap. Offsets are to the driver's left (m). */
export type StuntElement = { d: number } & (
  | { soort: 'schans'; gat: number }
  | { soort: 'looping'; r: number }
  | { soort: 'kurk' | 'wand'; len?: number; kant?: number }
  | { soort: PadKind | 'hamer' | 'schuifmuur' | 'draaibalk' }
  | { soort: 'ijs'; eind: number }
  | { soort: 'blok' | 'kegel'; lat: number }
  | { soort: 'munt'; lat: number; h?: number }
);

declare module '../../track/model/types' {
  interface CircuitDef {
    /** the elements of a track of the stadium */
    stunt?: readonly StuntElement[];
  }
}

/** A ramp's gap is this many times as long as the element tells. */
const STUNT_SCHANS_SCHAAL = 1.25;
/** Height of a ramp's lip above the road, and the length of its run-up (m). */
export const STUNT_LIP = 3;
export const STUNT_AANLOOP = 12;
export const RAMP_ANGLE = Math.atan(STUNT_LIP / STUNT_AANLOOP);
/** Gravity of jumps, and of everything that goes through loops and rolls (m/s2). */
export const STUNT_G = 12;
export const STUNT_LOOP_G = 12;
/** Half the width of the road with its kerbs (m). */
export const STUNT_RAND = ROAD_EDGE;
/** The white lines beside the asphalt (m from the middle). */
export const EDGE_LINE = { from: 5.62, to: 5.88 };
/** Half the width of the deck that carries it (m). */
export const DECK_HALF = STUNT_RAND + 0.25;

/** A stretch without road; it may run on over the start line (m along the lap). */
export interface StuntGap {
  a: number;
  b: number;
}

/** The gaps of a track, one behind each ramp. */
export const stuntGaten = ({ stunt = [] }: Pick<CircuitDef, 'stunt'>): StuntGap[] =>
  stunt.flatMap((e) =>
    e.soort === 'schans' ? [{ a: e.d, b: e.d + e.gat * STUNT_SCHANS_SCHAAL }] : [],
  );

/** The loops of a track. */
export const stuntLoops = ({ stunt = [] }: Pick<CircuitDef, 'stunt'>): LoopElement[] =>
  stunt.filter((e) => e.soort === 'looping');

/** Everything of a track that replaces the plain road or closes the way to its sides. */
export interface TrackShapes {
  gaten: readonly StuntGap[];
  loops: readonly LoopElement[];
  rollen: readonly RollElement[];
}

/** True when `d` lies strictly between two places of a lap, which may lie on both sides of the line. */
export function between(path: Pick<TrackPath, 'totalLength'>, d: number, a: number, b: number) {
  const lap = path.totalLength;
  const into = d - a - Math.floor((d - a) / lap) * lap;
  return into > 0 && into < b - a;
}

/** Colour of a track, by which everything on it is lit. */
export const STANDARD_COLOUR = '#22d3ee';
