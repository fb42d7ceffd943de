/** Pennants along both sides of the start straight. */
import { ROAD_EDGE } from '../../track/model/circuits';
import { beforeScreen } from '../base/screens';
import type { Build, World } from '../base/types';
import { gk189Slingers, type LineEnd } from './bunting';

/** From the middle of the road, and the poles' height (m). */
const OFF = ROAD_EDGE + 6.5;
const HIGH = 7;
/**
 * The lines: where the first begins, beside the grid; samples from one to the next, how many each
 * spans, and where the last may begin.
 */
const FIRST = -16;
const EVERY = 9;
const SPAN = 6;
const LAST = 70;

export function startBunting(w: World): Build {
  const { groep, floor, room } = w;
  const { samples } = w.path;
  const ends: LineEnd[] = [];
  const n = samples.length;
  for (let i = FIRST; i < LAST && i + SPAN < n; i += EVERY) {
    for (const side of [1, -1]) {
      const [from, middle, to] = [i, i + SPAN / 2, i + SPAN].map((k): LineEnd => {
        const { x, y, z, right } = samples[(k + n) % n];
        const [px, pz] = [x + right[0] * side * OFF, z + right[2] * side * OFF];
        return [px, Math.max(floor(px, pz), y - 0.3) + HIGH, pz];
      });
      // Pennants would hang across a board.
      if ([from, middle, to].some(([x, , z]) => beforeScreen(w, { x, z }, HIGH))) continue;
      for (const [x, , z] of [from, to]) room.claim({ x, z }, 0.4, 'slight');
      ends.push(from, to);
    }
  }
  return () => gk189Slingers(groep, ends, '#ff6600');
}
