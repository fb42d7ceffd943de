/** The times that a stunt track is measured by. */
import { autopiloot } from './autopilot';
import { nieuweAuto, type StuntCarState } from './car';
import { stap } from './step';
import type { StuntTrack, StuntTrackDef } from './types';

const DT = 1 / 60;
/** A drive that takes longer is given up (s). */
const LONGEST = 600;
/** Seconds of boost that a pad gives, once less than the second are left. */
export const BOOST_PAD = { gives: 1.2, below: 0.9 };

/** The par time lies this far above the autopilot's time. */
const PAR = 1.3;
/** For a track without one (s). */
const NO_REF = 70;

const tenths = (t: number): number => Math.round(t * 10) / 10;

/** Notes the checkpoints that a car on the road has reached; returns how many there are now. */
export function passCheckpoints({ extra }: StuntTrack, car: StuntCarState, passed: number): number {
  let n = passed;
  while (n < extra.cp.length && extra.cp[n] <= car.s) {
    car.cpS = extra.cp[n++];
    car.cpV = car.v;
  }
  return n;
}

/** Whether a car stands on a boost pad. */
export const onPad = ({ extra }: StuntTrack, s: number): boolean => {
  for (const pad of extra.boost) if (pad.s < s && s < pad.s + pad.l) return true;
  return false;
};

/** Drives a track with the autopilot; null when it doesn't arrive. */
export function driveReference(track: StuntTrack): { time: number; falls: number } | null {
  const car = nieuweAuto(track);
  let passed = 0;
  for (let step = 0; step < LONGEST / DT; step++) {
    if (car.s >= track.lengte - 1) return { time: tenths(step * DT), falls: car.gevallen };
    const input = autopiloot(track, car, { slim: true });
    if (car.opWeg) {
      if (onPad(track, car.s)) car.boostT = BOOST_PAD.gives;
      passed = passCheckpoints(track, car, passed);
    }
    stap(track, car, input, DT);
  }
  return null;
}

/** Driven times by track name. */
const _s3Ref = new Map<string, number | null>();

/** A track's reference time (s): its own, or else the autopilot's; null for one that can't be driven. */
export function s3RefTijd(track: StuntTrack): number | null {
  const { ref, naam } = track.def;
  if (ref) return ref;
  let time = _s3Ref.get(naam);
  if (time === undefined) {
    time = driveReference(track)?.time ?? null;
    _s3Ref.set(naam, time);
  }
  return time;
}

/** The time that the medals are measured by (s). The race's truck is faster than the autopilot's car. */
export const s3MedRef = ({ ref }: StuntTrackDef): number =>
  tenths(tenths((ref || NO_REF) * 1.08) / 1.1);

/** The par time of the picker (whole s). */
export const s3Par = ({ ref }: StuntTrackDef): number => Math.round((ref || NO_REF) * PAR);
