/** Which models a stunt world is made of. */
import { fetchModels } from '../../world/models/library';
import { landOf } from './lands';

/** Fetches everything that may stand around a stunt track; one model brings the others of its kind. */
export function stuntModels(thema?: string): Promise<void> {
  const { woods, grove, rocks, tufts } = landOf(thema);
  const kinds = ['m_man_staan', 'k_grandStandCovered', 'p_heli', 's_Rock_Medium_1'];
  return fetchModels([...kinds, ...woods, ...grove, ...rocks, ...tufts]);
}
