/** Where a circuit's festival finds room: beside the road, or far out where a stretch of road looks at it. */
import { rng } from '../../core/base/noise';
import type { PathSample } from '../../track/model/types';
import { onLand } from '../base/surface';
import type { World } from '../base/types';
import { gk216BaanAf } from '../dressing/straights';

export interface FestivalSpot {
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
  near(from: number, to: number, size?: number): FestivalSpot | undefined;
  /** The spot on the land, or at its shore, farther from the road than this, that one sees best; it is claimed. */
  far(from: number, size: number, where?: 'shore'): FestivalSpot | undefined;
  /** A told place beside the road; it is claimed, with the view to it. */
  at(x: number, z: number, size: number): FestivalSpot;
  /** The same as `far`, at sea. */
  afloat(from: number, size: number): FestivalSpot | undefined;
}

const TRIES = 300;
/** So many of them ask for a view between the houses. */
const CHOOSY = 220;
/** Ground rises less than this from the middle of a spot to its rim (m). */
const LEVEL = 3;
/** So many far spots are compared; each lies at most so far from the road (m). */
const COMPARED = 40;
const FARTHEST = 420;
/** One looks at what lies within this of the way ahead (cosine), and no farther off (m). */
const AHEAD = 0.86;
const SIGHT = 900;
/** The same for what stands beside the road (cosine). */
const ASIDE = 0.76;
/** Eyes over the road, and how much of a thing's size one must see over the land (m). */
const EYE = 3;
const SHOWN = 0.6;
const LOOK_STEP = 30;
/** Samples of the road from which one first sees what stands beside it, by its size. */
const BEFORE = { small: 12, large: 30 };
/** What stands at the shore has the sea so near its ground (m). */
const SHORE = 45;
/**
 * The view to a spot stays open: clear discs every so many metres, near the eye of this radius and
 * toward the thing of a share of its size. Beyond the verge no house may stand so near the way (m).
 */
const VIEW = { size: 10, share: 0.75, step: 22, verge: 16, pass: 4 };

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

  /** How nearly a point lies straight ahead of a place on the road (cosine). */
  const ahead = (s: PathSample, x: number, z: number): number =>
    ((x - s.x) * Math.cos(s.heading) + (z - s.z) * Math.sin(s.heading)) /
    Math.hypot(x - s.x, z - s.z);
  /** Whether no hill hides a point from somewhere on the road. */
  const overLand = (eye: PathSample, x: number, y: number, z: number): boolean => {
    const steps = Math.ceil(Math.hypot(x - eye.x, z - eye.z) / LOOK_STEP);
    for (let k = 1; k < steps; k++) {
      const f = k / steps;
      const line = eye.y + EYE + (y - eye.y - EYE) * f;
      if (floor(eye.x + (x - eye.x) * f, eye.z + (z - eye.z) * f) > line) return false;
    }
    return true;
  };

  /** For how much road one has a place ahead, near places most, and from where one sees it best. */
  const inSight = (x: number, top: number, z: number) => {
    let sum = 0;
    let best = 0;
    let from = samples[0];
    for (let i = 0; i < samples.length; i += 6) {
      const s = samples[i];
      const far = Math.hypot(x - s.x, z - s.z);
      if (far > SIGHT || ahead(s, x, z) < AHEAD || !overLand(s, x, top, z)) continue;
      const worth = 100 / (far + 100);
      sum += worth;
      if (worth <= best) continue;
      best = worth;
      from = s;
    }
    return { sum, from };
  };

  type Point = Pick<FestivalSpot, 'x' | 'z'>;
  /** Places between a thing and who looks at it, with their share of the way. */
  const between = ({ x, z }: Point, eye: Point, size: number) => {
    const way = Math.hypot(eye.x - x, eye.z - z);
    const places: (Point & { f: number })[] = [];
    for (let d = size; d < way; d += VIEW.step) {
      const f = d / way;
      places.push({ x: x + (eye.x - x) * f, z: z + (eye.z - z) * f, f });
    }
    return places;
  };
  /** Nothing tall grows between a thing and who looks at it. */
  const clearView = (spot: Point, eye: Point, size: number) => {
    for (const place of between(spot, eye, size))
      room.claim(place, Math.max(VIEW.size, VIEW.share * size * (1 - place.f)));
  };
  /** Whether no house stands there already. */
  const isClear = (spot: Point, eye: Point, size: number): boolean =>
    between(spot, eye, size).every((p) => off(p.x, p.z) < VIEW.verge || room.isOpen(p, VIEW.pass));

  const distant = (
    from: number,
    size: number,
    where?: 'shore' | 'sea',
  ): FestivalSpot | undefined => {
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
      const seen = inSight(x, Math.max(y, sea) + SHOWN * size, z);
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
        const large = size > 8;
        const before = large ? BEFORE.large : BEFORE.small;
        const eye = samples[(at + samples.length - before) % samples.length];
        if (large && ahead(eye, x, z) < ASIDE) continue;
        if (size > 4 && !overLand(eye, x, low + SHOWN * size, z)) continue;
        if (large && k < CHOOSY && !isClear({ x, z }, eye, size)) continue;
        room.claim({ x, z }, size);
        if (large) clearView({ x, z }, eye, size);
        return { x, y: size > 4 ? low : y, z, rot: Math.atan2(s.x - x, s.z - z) };
      }
      return undefined;
    },
    at(x, z, size) {
      const i = L.idx(x, z, 200).i;
      const s = samples[i];
      room.claim({ x, z }, size);
      clearView({ x, z }, samples[(i + samples.length - BEFORE.large) % samples.length], size);
      return { x, y: lowest(x, z, size), z, rot: Math.atan2(s.x - x, s.z - z) };
    },
    far: distant,
    afloat: (from, size) => distant(from, size, 'sea'),
  };
}
