/** Fetches the models that a race shows, behind the loading screen. */
import { fetchCarModels } from '../../cars/loaded/library';
import { keuze } from '../../core/base/settings';
import { gfx2Aan } from '../../core/picture/photolayer';
import { BIOOM } from '../../track/model/biomes';
import type { CircuitDef } from '../../track/model/types';
import { worldModels } from '../../world/wanted';
import type { RaceState } from '../model/types';
import { kindOf } from './kinds';

export async function fetchRaceCars({ cars }: RaceState): Promise<void> {
  if (keuze.kwaliteit !== 'laag') await fetchCarModels(cars.map(({ type }) => type));
}

/** What stands around a track. */
export async function fetchSurroundings(def: CircuitDef): Promise<void> {
  if (gfx2Aan()) await (kindOf(def).models?.(def) ?? worldModels(def.id, BIOOM[def.id] ?? 'bos'));
}
