/** The landscape of each circuit. */
import type { Biome } from './types';

/** The landscape of each circuit; a circuit without an entry stands in the woods. */
export const BIOOM: Record<string, Biome> = {
  nurburgring: 'bos',
  kust: 'kust',
  duin: 'duin',
  berg: 'berg',
  nacht: 'stad',
  ijsland: 'ijs',
  'gp-nurburgring': 'bos',
  'gp-zandvoort': 'duin',
  'gp-spa': 'bos',
  'gp-monza': 'bos',
  'gp-silverstone': 'bos',
  'gp-suzuka': 'bos',
  'gp-monaco': 'stad',
  'w-mexico': 'mexico',
  'w-boer': 'boer',
  'w-kust': 'kust',
};
