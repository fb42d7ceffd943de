/** Where along a country road its villages lie, and where something spans it. */
import { wrapDistance } from './along';
import type { CircuitDef, TrackPath } from './types';

/** What belongs to races stays this far from a village (m). */
const APART = 12;

/** Whether a distance along the lap lies in a village, or just before or behind one. */
export function inVillage(
  { wereld }: Pick<CircuitDef, 'wereld'>,
  { totalLength }: Pick<TrackPath, 'totalLength'>,
  d: number,
): boolean {
  return (wereld?.dorpen ?? []).some(([start, length]) => {
    const along = d - start + APART;
    return along - Math.floor(along / totalLength) * totalLength < length + 2 * APART;
  });
}

/** What spans the road keeps this far apart (m). */
export const SPANS_APART = 40;

/** Whether a bridge or a gate may span the road there: not over a village, nor near a drift gate. */
export function spanFits(
  def: Pick<CircuitDef, 'wereld'>,
  path: Pick<TrackPath, 'totalLength'>,
  d: number,
): boolean {
  const lap = path.totalLength;
  const gates = (def.wereld?.drift ?? []).flat();
  const clear = gates.every((gate) => Math.abs(wrapDistance(gate - d, lap)) >= SPANS_APART);
  return clear && !inVillage(def, path, d);
}
