/** Where a circuit's festival finds room: beside the road, or far out where a stretch of road looks at it. */
import { rng } from '../../core/base/noise';
import { onLand } from '../base/surface';
import type { World } from '../base/types';
import { gk216BaanAf } from '../dressing/straights';

export interface Spot {
  x: number;
  y: number;
  z: number;
  /** turns a thing's +z toward the road (rad) */
  rot: number;
}

export interface FestivalGround {
  w: World;
  /** the festival's own generator */
  r: () => number;
  /** A level spot between two distances from the road (m), with room for a radius; it is claimed. */
  near(from: number, to: number, size?: number): Spot | undefined;
  /** The spot on the land, or at its shore, farther from the road than this, that one sees best; it is claimed. */
  far(from: number, size: number, where?: 'shore'): Spot | undefined;
  /** The same at sea. */
  afloat(from: number, size: number): Spot | undefined;
}

const TRIES = 300;
/** Ground rises less than this from the middle of a spot to its rim (m). */
const LEVEL = 3;
/** So many far spots are compared; each lies at most so far from the road (m). */
const COMPARED = 40;
const FARTHEST = 420;
/** One looks at what lies within this of the way ahead (cosine), and no farther off (m). */
const AHEAD = 0.86;
const SIGHT = 900;
/** What stands at the shore has the sea so near its ground (m). */
const SHORE = 45;
/** The view to a far spot stays open: clear discs of this radius, one every so many metres. */
const VIEW = { size: 13, step: 30 };

export function festivalGround(w: World): FestivalGround {
  const { path, L, floor, room } = w;
  const { samples } = path;
  const r = rng(w.def.id.length * 9173 + 217);
  const sea = L.zeeNiveau ?? -Infinity;
  const off = (x: number, z: number): number => gk216BaanAf(path, x, z);
  const lowest = (x: number, z: number, size: number): number => {
    let low = floor(x, z);
    for (let a = 0; a < 6.2; a += Math.PI / 4)
      low = Math.min(low, floor(x + size * Math.cos(a), z + size * Math.sin(a)));
    return low;
  };

  /** For how much road one has a place ahead, near places most, and from where one sees it best. */
  const inSight = (x: number, z: number) => {
    let sum = 0;
    let best = 0;
    let from = samples[0];
    for (let i = 0; i < samples.length; i += 6) {
      const s = samples[i];
      const far = Math.hypot(x - s.x, z - s.z);
      const ahead = ((x - s.x) * Math.cos(s.heading) + (z - s.z) * Math.sin(s.heading)) / far;
      if (far > SIGHT || ahead < AHEAD) continue;
      const worth = 100 / (far + 100);
      sum += worth;
      if (worth <= best) continue;
      best = worth;
      from = s;
    }
    return { sum, from };
  };

  /** Nothing tall grows between a thing and who looks at it. */
  const clearView = ({ x, z }: Pick<Spot, 'x' | 'z'>, eye: Pick<Spot, 'x' | 'z'>, size: number) => {
    const way = Math.hypot(eye.x - x, eye.z - z);
    for (let d = size; d < way; d += VIEW.step) {
      const f = d / way;
      const disc = { x: x + (eye.x - x) * f, z: z + (eye.z - z) * f };
      room.claim(disc, VIEW.size);
    }
  };

  const distant = (from: number, size: number, where?: 'shore' | 'sea'): Spot | undefined => {
    let found: { x: number; z: number; sum: number; from: (typeof samples)[0] } | undefined;
    for (let tries = 0, good = 0; tries < 8 * TRIES && good < COMPARED; tries++) {
      const s = samples[Math.floor(r() * samples.length)];
      const side = r() < 0.5 ? 1 : -1;
      const d = side * (from + r() * (FARTHEST - Math.min(from, 300)));
      const [x, z] = [s.x + s.right[0] * d, s.z + s.right[2] * d];
      const y = floor(x, z);
      if (!onLand(L, x, z) || L.idx(x, z, from).d < from || !room.isOpen({ x, z }, size)) continue;
      if (where === 'sea' ? y > sea - 1.5 : lowest(x, z, size) < sea + 1) continue;
      if (where === 'shore' && lowest(x, z, size + SHORE) > sea) continue;
      good++;
      const seen = inSight(x, z);
      if (!found || seen.sum > found.sum) found = { x, z, ...seen };
    }
    if (!found) return undefined;
    const { x, z, from: eye } = found;
    room.claim({ x, z }, size);
    clearView({ x, z }, eye, size);
    const y = where === 'sea' ? sea : lowest(x, z, size);
    return { x, y, z, rot: Math.atan2(eye.x - x, eye.z - z) };
  };

  return {
    w,
    r,
    near(from, to, size = 2) {
      for (let k = 0; k < TRIES; k++) {
        const at = Math.floor(r() * samples.length);
        const s = samples[at];
        const side = r() < 0.5 ? 1 : -1;
        const d = side * (from + r() * (to - from));
        const [x, z] = [s.x + s.right[0] * d, s.z + s.right[2] * d];
        const y = floor(x, z);
        if (off(x, z) < from - 2 || y < sea + 0.6 || !room.isFree({ x, z }, size)) continue;
        const low = lowest(x, z, size);
        if (y - low > LEVEL) continue;
        room.claim({ x, z }, size);
        if (size > 8)
          clearView({ x, z }, samples[(at + samples.length - 12) % samples.length], size);
        return { x, y: size > 4 ? low : y, z, rot: Math.atan2(s.x - x, s.z - z) };
      }
      return undefined;
    },
    far: distant,
    afloat: (from, size) => distant(from, size, 'sea'),
  };
}
