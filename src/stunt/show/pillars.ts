/** What carries a thing that hangs at the height of the road: legs, or pillars like the road's own. */
import type { MeshInstance } from '../../core/shapes/mesh';
import type { StuntWorld } from '../world/land/survey';
import { type Tone, tone } from '../world/surfaces/skin';
import { upright } from '../world/surfaces/structures';

/** Something that hangs with its foot at y, over ground of height `low`. */
export interface Hung extends MeshInstance {
  rot: number;
  low: number;
}

/** Legs of steel up to here, then pillars of concrete, and at last a single one (m). */
const STEEL_TO = 9;
const PAIR_TO = 42;
const CONCRETE = tone('#b9bcc2', 0.08);

/** Legs stand so far to both sides, and `back` behind the thing's middle (m). */
export function carry(
  w: StuntWorld,
  { x, y, z, rot, low }: Hung,
  aside: number,
  steel: Tone,
  back = 0,
): void {
  const high = y - low;
  const single = high > PAIR_TO;
  const behind = { x: x - back * Math.sin(rot), z: z - back * Math.cos(rot) };
  for (const side of single ? [0] : [-1, 1]) {
    const spot = {
      x: behind.x + side * aside * Math.cos(rot),
      z: behind.z - side * aside * Math.sin(rot),
    };
    const ground = w.floor(spot.x, spot.z) - 0.6;
    if (high <= STEEL_TO) {
      const half = (y - ground) / 2;
      const leg = upright({ ...spot, y: ground + half, rot });
      w.structures.at(spot).box(leg, [0, 0, 0], [0.35, half, 0.35], steel, 0);
      continue;
    }
    const half = single ? 1.5 : 0.9;
    w.guests.feet.push({ ...spot, turn: rot, half: [half, half], low: ground, top: y - 0.5 });
  }
  if (high <= STEEL_TO) return;
  const beam = upright({ ...behind, y: y - 0.55, rot });
  w.structures.at(behind).box(beam, [0, 0, 0], [aside + 1.2, 0.5, 0.9], CONCRETE, 0);
}
