/** The ferris wheel of an amusement park, where a driver looks at it most often. */
import { clamp } from '../../core/base/math';
import type { PathSample } from '../../track/model/types';
import type { Spot } from '../base/beside';
import { onLand } from '../base/surface';
import type { World } from '../base/types';
import { isDry } from '../dressing/spots';
import { modelExists } from '../models/merged';
import { asModels } from '../models/people';

const KEY = 'w_reuzenrad';
const HIGH = 75;
/** Places for it lie on a grid of this width, so far from any road (m). */
const GRID = 30;
const CLEAR = 75;
const FARTHEST = 155;
/** Where the ground is felt around it, and by how much it may differ there (m). */
const PROBES = [
  [20, 0],
  [-20, 0],
  [0, 20],
  [0, -20],
] as const;
const UNEVEN = 7;
/** One looks at what lies so far ahead (m), and so much aside (as a share of that): farther off its spokes are too thin. */
const AHEAD = [100, 380] as const;
const ASIDE = 0.3;
/** Every so many samples a driver looks up. */
const EVERY = 6;
/** Radius of the ground under each piece of its length, and where those lie (m). */
const ROOM = 10;
const PIECES = [-26, -13, 0, 13, 26];

interface View {
  seen: number;
  /** where those are who see it, from there */
  x: number;
  z: number;
}

/** From how many places of the lap a driver has it before him. */
function viewOf(samples: readonly PathSample[], x: number, z: number): View {
  const view = { seen: 0, x: 0, z: 0 };
  for (let i = 0; i < samples.length; i += EVERY) {
    const a = samples[i];
    const b = samples[(i + 1) % samples.length];
    const step = Math.hypot(b.x - a.x, b.z - a.z) || 1;
    const [dx, dz] = [x - a.x, z - a.z];
    const ahead = (dx * (b.x - a.x) + dz * (b.z - a.z)) / step;
    const aside = (dx * (b.z - a.z) - dz * (b.x - a.x)) / step;
    if (ahead !== clamp(ahead, ...AHEAD) || Math.abs(aside) > ASIDE * ahead) continue;
    view.seen++;
    view.x -= dx / ahead;
    view.z -= dz / ahead;
  }
  return view;
}

/** The place that most straights point at, with the lowest ground under it; null without a place. */
function wheelSpot(w: World): Spot | null {
  const { L, floor, room, path } = w;
  let best: Spot | null = null;
  let most = 0;
  for (let x = L.minX - FARTHEST; x < L.maxX + FARTHEST; x += GRID) {
    for (let z = L.minZ - FARTHEST; z < L.maxZ + FARTHEST; z += GRID) {
      const { i, d } = L.idx(x, z, FARTHEST);
      if (i < 0 || d < CLEAR || !onLand(L, x, z) || !room.isFree({ x, z }, 24)) continue;
      const y = floor(x, z);
      const around = PROBES.map(([dx, dz]) => floor(x + dx, z + dz));
      const uneven = Math.max(...around.map((h) => Math.abs(h - y)));
      if (uneven > UNEVEN || ![y, ...around].every((h) => isDry(w, h))) continue;
      const view = viewOf(path.samples, x, z);
      if (view.seen <= most) continue;
      most = view.seen;
      best = { x, y: Math.min(y, ...around) - 0.4, z, rot: Math.atan2(view.x, view.z) };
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
