/** The ferris wheel of an amusement park beside the road. */
import { SIDES, type Spot } from '../base/beside';
import type { World } from '../base/types';
import { isDry, onVerge } from '../dressing/spots';
import { modelExists } from '../models/merged';
import { asModels } from '../models/people';

const KEY = 'w_reuzenrad';
const HIGH = 62;
/** From the middle of the road to its axis, and the least distance to any road (m). */
const OFF = 95;
const CLEAR = 75;
/** Where the ground is felt around it (m). */
const PROBES = [
  [20, 0],
  [-20, 0],
  [0, 20],
  [0, -20],
] as const;
/** It had better stand in the first part of the lap: elsewhere counts as so much less level (m). */
const EARLY = 0.15;
const LATE = 3;
/** Radius of the ground under each piece of its length, and where those lie (m). */
const ROOM = 9;
const PIECES = [-20, -10, 0, 10, 20];

/** The most level place for it, with the lowest ground under it; null without a place. */
function wheelSpot(w: World): Spot | null {
  const { samples } = w.path;
  let best: Spot | null = null;
  let least = Infinity;
  for (let i = 0; i < samples.length; i += 8) {
    for (const side of SIDES) {
      const spot = onVerge(w, i, side, OFF);
      const around = PROBES.map(([x, z]) => w.floor(spot.x + x, spot.z + z));
      if (![spot.y, ...around].every((y) => isDry(w, y))) continue;
      if (w.L.idx(spot.x, spot.z, 120).d < CLEAR || !w.room.isFree(spot, 20)) continue;
      const uneven = Math.max(...around.map((y) => Math.abs(y - spot.y)));
      const score = uneven + (i > EARLY * samples.length ? LATE : 0);
      if (score >= least) continue;
      least = score;
      // It looks away from the road.
      best = { ...spot, y: Math.min(spot.y, ...around) - 0.4, rot: spot.rot + Math.PI };
    }
  }
  return best;
}

export function gkSuzukaRad(w: World): undefined {
  const spot = modelExists(KEY) && wheelSpot(w);
  if (!spot) return;
  w.common.models.push(...asModels([KEY], [spot], HIGH));
  const [c, d] = [Math.cos(spot.rot), Math.sin(spot.rot)];
  for (const a of PIECES) w.room.claim({ x: spot.x + a * c, z: spot.z - a * d }, ROOM);
}
