/** What spans the road keeps clear of each other: gates first, then bridges, then arches. */
import { clearOfGates } from '../../track/sectorgates';
import type { World } from './types';

/** Whether a bridge or an arch may span the road there (m along the lap). */
export const clearOfSpans = ({ path, def }: Pick<World, 'path' | 'def'>, d: number): boolean =>
  clearOfGates(path, def, d);
