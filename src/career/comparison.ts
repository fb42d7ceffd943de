/** Compares a car with what one more stage would make of it, and finds the best buy. */
import { clamp } from '../core/base/math';
import { CAR_TYPES } from '../data/cartypes';
import { TN_DELEN } from '../data/tuning';
import { nextStage, tnSlot } from './stages';
import { autoSpecs, type CarSpecs, tnEffect } from './tuning';

/** The figures of a car with some more stages of one part. */
export const wpSpecsMet = (type: string, part: string, extra: number): CarSpecs =>
  autoSpecs(type, tnEffect(type, part, extra));

/** What one may want to improve. */
export type Goal = 'beste' | 'snel' | 'optrek' | 'grip';

const GAIN: Readonly<Record<Goal, (now: CarSpecs, then: CarSpecs) => number>> = {
  beste: (now, then) => then.pp - now.pp,
  snel: (now, then) => (then.top - now.top) * 4 + (then.pk - now.pk),
  optrek: (now, then) => (now.nul100 - then.nul100) * 60 + (then.pk - now.pk) * 0.3,
  grip: (now, then) => (then.grip - now.grip) * 300 + (now.remweg - then.remweg) * 2,
};

/** The part whose next stage gives the most for its price, affordable or not; absent when none helps. */
export function gk222BesteKeuze(type: string, goal: Goal): string | undefined {
  const now = autoSpecs(type, tnEffect(type));
  let best: string | undefined;
  let most = 0;
  for (const part of TN_DELEN) {
    const step = nextStage(type, part);
    if (!step || tnSlot(step, type) !== null) continue;
    const gain = GAIN[goal](now, wpSpecsMet(type, part.id, 1)) / Math.max(1, step.p);
    if (gain > most) {
      most = gain;
      best = part.id;
    }
  }
  return best;
}

/** Power over the revs of an engine (rpm, hp): 41 points from 1000 rpm up. */
export const gk222Curve = (power: number, maxRpm: number): [rpm: number, pk: number][] =>
  Array.from({ length: 41 }, (_, i) => {
    const t = i / 40;
    const swell = Math.sin(Math.PI * Math.min(1, 0.62 * t + 0.08));
    const breath = 0.35 + 0.65 * Math.min(1, 1.6 * t);
    return [1000 + t * (maxRpm - 1000), power * Math.max(0, swell * breath)];
  });

/** The figures that are shown as bars; in two of them less is better. */
export type BarField = 'top' | 'nul100' | 'grip' | 'remweg';
const LESS_IS_BETTER: ReadonlySet<BarField> = new Set(['nul100', 'remweg']);

let scale: Record<BarField, [low: number, high: number]> | undefined;

/** From the weakest to the strongest car there is, with room for tuning; the same for a whole visit. */
function barScale(): Record<BarField, [low: number, high: number]> {
  if (scale) return scale;
  const all = Object.keys(CAR_TYPES).map((type) => autoSpecs(type));
  const range = (field: BarField): [number, number] => {
    const values = all.map((s) => s[field]).filter(Number.isFinite);
    const low = Math.min(...values);
    const width = Math.max(...values) - low || 1;
    return [low - 0.15 * width, low + 1.3 * width];
  };
  scale = {
    top: range('top'),
    nul100: range('nul100'),
    grip: range('grip'),
    remweg: range('remweg'),
  };
  return scale;
}

/** How full the bar of a figure is, 0.04..1. */
export function barFill(field: BarField, value: number): number {
  const [low, high] = barScale()[field];
  const share = LESS_IS_BETTER.has(field) ? high - value : value - low;
  return clamp(share / (high - low), 0.04, 1);
}
