/** Which models the world of a circuit is made of. */
import { kwaliteit } from '../core/base/quality';
import { ownValue } from '../core/base/storage';
import { propKeys } from './circuitprops';
import { isLively } from './dressing/animals';
import { fetchModels } from './models/library';
import { planFor } from './models/plan';

/** Who claps at the podium. */
const PEOPLE = ['m_man_staan'];
/** People, event things, cars and race furniture: who watches a race, and what is put up for them. */
const GUESTS = [...PEOPLE, 'p_banden', 'c_sedan', 'k_lightColored'];

/** What only one circuit has. */
const LANDMARKS: Readonly<Record<string, readonly string[]>> = {
  berg: ['p_koe'],
  duin: ['k_tent'],
  kust: ['p_podium2'],
  nacht: ['p_podium2', 'c_taxi', 'p_parasol', 'ph_fire_hydrant'],
  'w-boer': ['hooi', 'p_koe'],
  'gp-monaco': ['w_boat_speed_j'],
  'gp-suzuka': ['w_reuzenrad'],
  'stad-ny': ['c_taxi', 'p_parasol', 'ph_fire_hydrant', 'ph_modular_fire_escape'],
  'stad-amsterdam': ['ph_dutch_ship_large_01', 'ph_modular_wooden_pier'],
  'stad-la': ['c_sedan', 'p_spot', 'palm'],
  'stad-dubai': ['c_sedan', 'p_marktkraam'],
  'stad-rio': ['palm'],
};

const guestsAt = (bioom: string): readonly string[] =>
  kwaliteit() === 'laag' || bioom === 'stad' ? PEOPLE : GUESTS;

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
