/** The small map of a stadium's track in the picker. */
import { shapesOf } from '../../stadium/race/run';
import { STANDARD_COLOUR } from '../../stadium/shapes/elements';
import { roadPlace } from '../../stadium/world/survey';
import type { CircuitDef, TrackPath } from '../../track/model/types';
import { pathOf } from './circuitinfo';
import { drawCard } from './stuntcard';

const ROLLS = { kurk: '#f472b6', wand: '#a78bfa' } as const;
/** A point of the line every so many metres; a ramp's dot lies as far before its gap. */
const EVERY = 4;

const spot = (path: TrackPath, d: number): number[] => {
  const { p } = roadPlace(path, d);
  return [p[0], p[2]];
};

function line(path: TrackPath, from: number, to: number): number[] {
  const points: number[] = [];
  for (let d = from; d < to; d += EVERY) points.push(...spot(path, d));
  if (to > from) points.push(...spot(path, to));
  return points;
}

/** Draws the map on a card of w by h; false for a circuit that lies elsewhere. */
export function drawStadiumMap(
  ctx: CanvasRenderingContext2D,
  w: number,
  h: number,
  def: CircuitDef,
): boolean {
  if (def.soort !== 'stadion') return false;
  const path = pathOf(def);
  const { gaten, loops, rollen } = shapesOf(def, path);
  const gaps = [...gaten].sort((a, b) => a.a - b.a);
  const ends = [0, ...gaps.map(({ b }) => b)];
  const xs = path.samples.map(({ x }) => x);
  const zs = path.samples.map(({ z }) => z);
  drawCard(ctx, w, h, {
    colour: def.kleur ?? STANDARD_COLOUR,
    roads: ends.map((from, k) => line(path, from, gaps[k]?.a ?? path.totalLength)),
    from: [Math.min(...xs), Math.min(...zs)],
    to: [Math.max(...xs), Math.max(...zs)],
    start: spot(path, 0),
    ramps: gaps.map(({ a }) => spot(path, a - EVERY)),
    loops: loops.map(({ d }) => spot(path, d)),
    corkscrews: [],
    turned: rollen.map(({ d, len, soort }) => ({
      road: line(path, d, d + len),
      colour: ROLLS[soort],
    })),
  });
  return true;
}
