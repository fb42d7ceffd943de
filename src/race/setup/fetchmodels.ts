/** Fetches the models and pictures that a race shows, behind the loading screen. */
import { fetchCarModels } from '../../cars/loaded/library';
import { keuze } from '../../core/base/settings';
import { within } from '../../core/base/within';
import { gfx2Aan } from '../../core/picture/photolayer';
import { BIOOM } from '../../track/model/biomes';
import { worldModels } from '../../world/wanted';
import type { RaceState } from '../model/types';

/** A race waits no longer than this (ms); what isn't there by then it does without. */
const LONGEST_WAIT = 10000;

export const fetchRaceModels = ({
  cars,
  kind,
  path,
  circuitDef: { id },
}: RaceState): Promise<void> =>
  within(
    LONGEST_WAIT,
    Promise.all([
      keuze.kwaliteit === 'laag' ? undefined : fetchCarModels(cars.map(({ type }) => type)),
      gfx2Aan() ? (kind.models?.(path) ?? worldModels(id, BIOOM[id] ?? 'bos')) : undefined,
    ]),
  );
