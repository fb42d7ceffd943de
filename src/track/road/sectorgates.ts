/** Where the two sector gates of a lap stand: on quiet straights near a third and two thirds of it. */
import { samplePlace, trackHeading, trackHeight, wrapDistance } from '../model/along';
import { STEP } from '../model/circuits';
import { SPANS_APART, spanFits } from '../model/sights';
import type { CircuitDef, TrackPath } from '../model/types';

export interface SectorGate {
  sector: 1 | 2;
  /** m along the lap */
  d: number;
  /** where the lap is timed: so far before the gate that one sees its answer (m along the lap) */
  line: number;
}

/** Candidates stand so far apart (m); first those so near to the target are looked at, then more. */
const EVERY = 4;
const NEAR = 45;
const WIDE = 140;
/** No gate stands so near to the start line (m). */
const START = 90;
/** Another stretch of road, so much farther along the lap, may not pass this near (m). */
const OTHER_ALONG = 70;
const OTHER_NEAR = 26;
/** A road that bends more than this around a gate has it in a corner (rad). */
const CORNER = 0.35;
/** So far before a gate its board tells the time (m): more than a second at 250 km/h. */
const READING = 85;

/** How much the road bends within 25 m of a place, and how it turns there (rad). */
function bendAt(path: TrackPath, d: number): number {
  const turned = trackHeading(path, d + 25) - trackHeading(path, d - 25);
  const { turn } = path.samples[Math.floor(samplePlace(path, d))];
  return Math.abs(wrapDistance(turned, 2 * Math.PI)) + 30 * Math.abs(turn);
}

/** Whether another stretch of road passes under, over or beside a place. */
function meetsOther(path: TrackPath, d: number): boolean {
  const { samples, totalLength: lap } = path;
  const here = samples[Math.floor(samplePlace(path, d))];
  for (let j = 0; j < samples.length; j += 2) {
    const { x, z } = samples[j];
    if (Math.hypot(x - here.x, z - here.z) >= OTHER_NEAR) continue;
    if (Math.abs(wrapDistance(j * STEP - d, lap)) >= OTHER_ALONG) return true;
  }
  return false;
}

type Def = Pick<CircuitDef, 'wereld'>;

/** The straightest, flattest place so near to a target, and how much the road bends there. */
function bestPlace(path: TrackPath, def: Def, target: number, reach: number) {
  const lap = path.totalLength;
  let best: { d: number; bend: number; score: number } | undefined;
  for (let off = -reach; off <= reach; off += EVERY) {
    const d = target + off;
    if (d < START || d > lap - START || !spanFits(def, path, d) || meetsOther(path, d)) continue;
    const bend = bendAt(path, d);
    const slope = Math.abs(trackHeight(path, d + 25) - trackHeight(path, d - 25)) / 50;
    const score = 10 * bend + 5 * slope + Math.abs(off) / 200;
    if (!best || score < best.score) best = { d, bend, score };
  }
  return best;
}

const known = new WeakMap<TrackPath['samples'], readonly SectorGate[]>();

/** The gates of a lap, none on a track that is driven once; a sector without a quiet place has none. */
export function sectorGates(path: TrackPath, def: Def): readonly SectorGate[] {
  const { samples, soort, totalLength: lap } = path;
  let gates = known.get(samples);
  if (gates) return gates;
  gates = ([1, 2] as const).flatMap((sector) => {
    if (soort === 'stunt') return [];
    const target = (sector * lap) / 3;
    let place = bestPlace(path, def, target, NEAR);
    if (!place || place.bend > CORNER) place = bestPlace(path, def, target, WIDE);
    return place ? [{ sector, d: place.d, line: place.d - READING }] : [];
  });
  known.set(samples, gates);
  return gates;
}

/** Whether a bridge or an arch may span the road there: clear of the gates too. */
export const maySpan = (path: TrackPath, def: Def, d: number): boolean =>
  spanFits(def, path, d) &&
  sectorGates(path, def).every(
    (gate) => Math.abs(wrapDistance(gate.d - d, path.totalLength)) >= SPANS_APART,
  );
