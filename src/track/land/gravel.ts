/** Where the gravel traps lie. */
import type { PathSample } from '../model/types';

/** Bends sharper than this have a gravel trap on their outside (rad per sample). */
const SHARP_BEND = 0.09;

/**
 * Whether the verge beside sample i is gravel, on one side of the road: 1 is the side of `right`,
 * -1 the other. The road lays it by this rule and the grass stays away by the same.
 */
export function isGravel(samples: readonly PathSample[], i: number, side: 1 | -1): boolean {
  const n = samples.length;
  return samples[i % n].turn * side > SHARP_BEND || samples[(i + 3) % n].turn * side > SHARP_BEND;
}
