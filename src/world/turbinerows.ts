/**
 * Rows of wind turbines for a country whose own row found hardly any ground, as along a coast or on the
 * small land around a stunt track.
 */
import { rng } from '../core/base/noise';
import type { MeshInstance } from '../core/shapes/mesh';
import type { SurroundingsPlan } from '../data/surroundings';
import { sampleAt } from '../track/model/path';
import type { Landscape, TrackPath } from '../track/model/types';
import type { Room } from './base/room';
import { onLand } from './base/surface';
import { TURBINE } from './models/plan';

/** From one to the next in a row, and the least distance to any road (m). */
export const ROW_APART = 55;
export const TURBINE_CLEAR = 140;
/**
 * Rows are tried from so many places around the lap, on both sides, and at so many distances. So many of
 * the longest are built.
 */
const STARTS = 24;
const LANES = 3;
const ROWS = 3;
/** Fewer in a row look lost. */
const LEAST = 2;
/** How far a turbine may stand aside in its row (m). */
const ASIDE = 40;
/** Radius of the ground that one takes, how even that is, and how far the next is at least (m). */
const FOOT = 6;
const EVEN = 8;
const NEXT = 45;
/** Least height over the sea (m). */
const DRY = 1;

interface Ask {
  id: string;
  path: TrackPath;
  L: Landscape;
  plan: SurroundingsPlan;
  room?: Room;
}

/**
 * Adds rows to the turbines that stand, when those are fewer than half of what the plan wants. `fits`
 * says where else one may not stand.
 */
export function fillTurbines(
  ask: Ask,
  standing: readonly MeshInstance[],
  fits: (x: number, z: number) => boolean = () => true,
): MeshInstance[] {
  const { id, path, L, plan, room } = ask;
  const all = [...standing];
  const row = plan.find(([key]) => key === TURBINE);
  if (!row || 2 * all.length >= row[1]) return all;
  const [, wanted, from, to] = row;
  const r = rng(id.length * 577 + 11);
  const ground = L.floor ?? ((x: number, z: number) => L.hoogte(x, z).y);
  const lap = path.totalLength;
  const sea = L.zeeNiveau === null ? -Infinity : L.zeeNiveau + DRY;

  /** The turbine beside a place of the lap, or null where none can stand. */
  const at = (d: number, side: number, off: number, turn: number): MeshInstance | null => {
    const s = sampleAt(path, d % lap);
    const x = s.x + s.right[0] * side * off;
    const z = s.z + s.right[2] * side * off;
    if (L.idx(x, z, TURBINE_CLEAR).d < TURBINE_CLEAR || !onLand(L, x, z) || !fits(x, z))
      return null;
    if (room && !room.isFree({ x, z }, FOOT)) return null;
    const feet = [0, 1, 2, 3].map((k) =>
      ground(x + FOOT * Math.cos(k * 1.57), z + FOOT * Math.sin(k * 1.57)),
    );
    const y = Math.min(...feet);
    if (y < sea || Math.max(...feet) - y > EVEN) return null;
    // The rotor looks at the road.
    return { x, y: y - 1, z, rot: Math.atan2(s.right[0] * side, s.right[2] * side) + turn };
  };
  for (let nr = 0; nr < ROWS && all.length < wanted; nr++) {
    let best: MeshInstance[] = [];
    for (let k = 0; k < 2 * STARTS * LANES; k++) {
      const list: MeshInstance[] = [];
      const begin = (((k >> 1) % STARTS) / STARTS) * lap;
      const out = from + (Math.floor(k / (2 * STARTS)) / LANES) * (to - from);
      for (let q = all.length; q < wanted; q++) {
        const d = begin + (q - all.length) * ROW_APART;
        const spot = at(d, k % 2 ? 1 : -1, out + ASIDE * r(), 0.5 * (r() - 0.5));
        const far = (o: MeshInstance) => spot && Math.hypot(o.x - spot.x, o.z - spot.z) > NEXT;
        if (spot && [...all, ...list].every(far)) list.push(spot);
      }
      if (list.length > best.length) best = list;
    }
    if (best.length < LEAST) break;
    all.push(...best);
    for (const spot of best) room?.claim(spot, FOOT, 'slight');
  }
  return all;
}
