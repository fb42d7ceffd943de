/** Which models the world of a circuit is made of. */
import { kwaliteit } from '../core/quality';
import { ownValue } from '../core/storage';
import { propKeys } from './circuitprops';
import { isLively } from './dressing/animals';
import { fetchModels } from './models/library';
import { planFor } from './models/plan';

/** People, event things and cars: who watches a race, and what they came with. */
const GUESTS = ['m_man_staan', 'p_banden', 'c_sedan'];

/** What only one circuit has. */
const LANDMARKS: Readonly<Record<string, readonly string[]>> = {
  'gp-monaco': ['w_boat_speed_j'],
  'gp-suzuka': ['w_reuzenrad'],
};

const guestsAt = (bioom: string): readonly string[] =>
  kwaliteit() === 'laag' || bioom === 'stad' ? [] : GUESTS;

/** Fetches everything that may stand around a circuit. */
export const worldModels = (circuit: string, bioom: string): Promise<void> =>
  fetchModels([
    // a picture, a tree and a boulder: each brings the others of its kind
    'den',
    'q_den2',
    'mos0',
    ...(isLively() ? ['d_Fox_staan'] : []),
    ...guestsAt(bioom),
    ...(ownValue(LANDMARKS, circuit) ?? []),
    ...propKeys(bioom),
    ...planFor(circuit, bioom).map(([key]) => key),
  ]);
