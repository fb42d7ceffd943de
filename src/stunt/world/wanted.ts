/** Which models a stunt world is made of. */
import { kwaliteit } from '../../core/base/quality';
import { ownValue } from '../../core/base/storage';
import type { CircuitDef } from '../../track/model/types';
import { fetchModels } from '../../world/models/library';
import { GK213_PLAN } from '../show/villages';
import { landOf } from './land/lands';

/** What one track or land alone has. */
const OWN: Readonly<Record<string, readonly string[]>> = {
  'stunt-4': ['w_reuzenrad'],
  'stunt-9': ['k_cactus_tall'],
  dag: ['w_boat_sail_a'],
  avond: ['w_boat_sail_a'],
};

/** Fetches everything that may stand around a stunt track; one model brings the others of its kind. */
export function stuntModels({ id }: CircuitDef, thema = 'dag'): Promise<void> {
  const { woods, grove, rocks, tufts } = landOf(thema);
  const kinds = ['m_man_staan', 'k_grandStandCovered', 'p_heli', 's_Rock_Medium_1'];
  const village = (ownValue(GK213_PLAN, id) ?? []).map(([key]) => key);
  const own = [...(ownValue(OWN, id) ?? []), ...(ownValue(OWN, thema) ?? []), ...village];
  // Concrete blocks, barrels and cliffs; giant animals.
  if (kwaliteit() !== 'laag') own.push('ph_barrel_01', 'd_Fox_staan');
  return fetchModels([...kinds, ...woods, ...grove, ...rocks, ...tufts, ...own]);
}
