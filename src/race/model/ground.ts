/** What a car has under its wheels. */
import { GRASS_LAT } from './cartypes';
import type { CarState, RoadSurface } from './types';

/** A car in flight is over the road, and touches nothing on it. */
export const flies = ({ lucht }: CarState): boolean => (lucht ?? 0) > 0;

/** What it drives on; null for asphalt. Where the track doesn't tell, grass lies beside the kerbs. */
export function surfaceUnder({ surface, lateral }: CarState): RoadSurface | null {
  if (surface !== undefined) return surface;
  return Math.abs(lateral) > GRASS_LAT ? 'gras' : null;
}
