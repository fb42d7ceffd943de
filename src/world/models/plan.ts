/** What the plan of a circuit brings, so that hand-built things of the same kind step back. */

import { ownValue } from '../../core/base/storage';
import { gfx2Aan } from '../../core/picture/photolayer';
import { GFX2_OMG_PLAN, type SurroundingsPlan } from '../../data/surroundings';
import type { World } from '../base/types';
import { modelExists } from './merged';

/** Drawn by code, since its rotor has to turn. */
export const TURBINE = 'windturbine';

/** World routes take the plan of their landscape, as every circuit without one of its own. */
export const planFor = (circuit: string, biome: string): SurroundingsPlan =>
  ownValue(GFX2_OMG_PLAN, circuit) ?? ownValue(GFX2_OMG_PLAN, biome) ?? [];

/** Whether the surroundings of a world hold such a model. */
export const brings = ({ def, bioom }: Pick<World, 'def' | 'bioom'>, key: string): boolean =>
  gfx2Aan() && modelExists(key) && planFor(def.id, bioom).some(([name]) => name === key);
