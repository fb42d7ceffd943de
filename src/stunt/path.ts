/** A stunt track as the rest of the game reads a road: one sample every 4 m, driven once. */
import { STEP } from '../track/model/circuits';
import type { CircuitDef, PathSample, TrackPath } from '../track/model/types';
import { bouw } from './builder';
import { punt, roadPoint } from './point';
import { s3RefTijd } from './reference';
import { s3Def } from './tracks';
import type { StuntTrack, StuntTrackDef } from './types';

declare module '../track/model/types' {
  interface TrackPath {
    /** the built stunt track, and what it was built from */
    s3?: StuntTrack;
    s3def?: StuntTrackDef;
  }
}

/** Lowest height that counts as a fall (m). */
const FLOOR = 0.6;
/** On steeper road the heading stays what it was: horizontal share of its direction. */
const STEEP = 0.2;
/** For a track that no autopilot gets round (s). */
const NO_TIME = 200;

const TURN = 2 * Math.PI;

/** A sample every 4 m along a built track. */
export function sampleLine(track: StuntTrack): PathSample[] {
  const samples: PathSample[] = [];
  const q = roadPoint();
  let heading = 0;
  for (let d = 0; d < track.lengte; d += STEP) {
    const { p, t } = punt(track, d, q);
    if (Math.hypot(t[0], t[2]) > STEEP) {
      const h = Math.atan2(t[2], t[0]);
      heading = samples.length ? h + Math.round((heading - h) / TURN) * TURN : h;
    }
    samples.push({
      x: p[0],
      y: p[1],
      z: p[2],
      heading,
      turn: 0,
      right: [Math.sin(heading), 0, -Math.cos(heading)],
    });
  }
  for (let i = 1; i < samples.length; i++)
    samples[i - 1].turn = samples[i].heading - samples[i - 1].heading;
  return samples;
}

/** The line of a stunt circuit, or null for a circuit that is raced in another way. */
export function s3Pad(def: CircuitDef): TrackPath | null {
  const s3def = s3Def(def);
  if (!s3def) return null;
  const s3 = bouw(s3def);
  s3.bodem = Math.max(FLOOR, s3def.bodem ?? 0);
  const samples = sampleLine(s3);
  return {
    samples,
    laps: 1,
    parSeconds: s3RefTijd(s3) ?? NO_TIME,
    naam: def.naam,
    theme: def.theme,
    totalLength: samples.length * STEP,
    headingPerLap: 0,
    soort: 'stunt',
    id: def.id,
    relief: 1,
    open: true,
    s3,
    s3def,
  };
}
