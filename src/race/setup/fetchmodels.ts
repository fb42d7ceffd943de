/** Fetches the models and pictures that a race shows, behind the loading screen. */
import { fetchCarModels } from '../../cars/loaded/library';
import { gfx2Aan } from '../../core/photolayer';
import { keuze } from '../../core/settings';
import { BIOOM } from '../../track/biomes';
import { worldModels } from '../../world/wanted';
import type { RaceState } from '../model/types';

/** A race waits no longer than this (ms); what isn't there by then it does without. */
const LONGEST_WAIT = 10000;

export async function fetchRaceModels({ cars, circuitDef }: RaceState): Promise<void> {
  const work = [
    keuze.kwaliteit === 'laag' ? undefined : fetchCarModels(cars.map(({ type }) => type)),
    gfx2Aan() ? worldModels(circuitDef.id, BIOOM[circuitDef.id] ?? 'bos') : undefined,
  ];
  let timer: ReturnType<typeof setTimeout> | undefined;
  const enough = new Promise<void>((go) => {
    timer = setTimeout(go, LONGEST_WAIT);
  });
  await Promise.race([Promise.all(work), enough]);
  clearTimeout(timer);
}
