/**
 * Looking along the road: its place, heading, bend and height at a distance from the start. Physics
 * and cameras ask this many times a step, so nothing here makes a record.
 */
import { STEP } from './circuits';
import type { TrackPath } from './types';

/** Place in the list of samples, with its fraction. No division with remainder: that one is slow. */
export function samplePlace({ samples, totalLength }: TrackPath, distance: number): number {
  const f = (distance - Math.floor(distance / totalLength) * totalLength) / STEP;
  return f < samples.length ? f : 0;
}

/** Heading change per metre of track (rad/m); positive where the track turns right on screen. */
export function kromming(path: TrackPath, distance: number): number {
  const { samples } = path;
  const f = samplePlace(path, distance);
  const i = Math.floor(f);
  const a = samples[i].turn;
  return (a + (samples[i + 1 === samples.length ? 0 : i + 1].turn - a) * (f - i)) / STEP;
}

/** Track heading at a distance (rad), continuous within a lap. */
export function trackHeading(path: TrackPath, distance: number): number {
  const { samples } = path;
  const f = samplePlace(path, distance);
  const i = Math.floor(f);
  const { heading, turn } = samples[i];
  return heading + turn * (f - i);
}

/**
 * Ground metres per metre of distance around a place. On circuits made of sections the samples lie
 * unevenly, and cars that touch must be seen to touch. An open road is measured as it is driven.
 */
export function groundScale(path: TrackPath, distance: number): number {
  const { samples } = path;
  if (path.open) return 1;
  const i = Math.floor(samplePlace(path, distance));
  const a = samples[i];
  const b = samples[i + 1 === samples.length ? 0 : i + 1];
  return Math.hypot(b.x - a.x, b.z - a.z) / STEP;
}

/** A difference of distances the short way round the lap, in [-lap/2, lap/2). */
export const wrapDistance = (d: number, lap: number): number => d - Math.floor(d / lap + 0.5) * lap;

/** Road height at a distance along the path; no record is made, unlike sampleAt. */
export function trackHeight(path: TrackPath, distance: number): number {
  const n = path.samples.length;
  const f = (((distance % path.totalLength) + path.totalLength) % path.totalLength) / STEP;
  const i = Math.floor(f);
  const a = path.samples[i % n].y;
  return a + (path.samples[(i + 1) % n].y - a) * (f - i);
}

/**
 * Road height smoothed with a triangle over +-half metres. It takes the kinks out of the 4 m
 * samples, so that cars and cameras don't jolt where the slope changes.
 */
export function gladYw(path: TrackPath, distance: number, half: number): number {
  let sum = 0;
  let weight = 0;
  for (let k = -half; k <= half; k++) {
    const w = half + 1 - Math.abs(k);
    sum += trackHeight(path, distance + k) * w;
    weight += w;
  }
  return sum / weight;
}

/** The same for cameras, over +-8 m. */
export const gladY = (path: TrackPath, distance: number): number => gladYw(path, distance, 8);
