/** The six cities: where their tracks run, and how they are told of in the menus. */

import { CITY_IDS, type CityId } from '../../data/cities';

/** How a city is built: its houses, paving and what stands in its streets. */
export type CityStyle = 'ny' | 'tokio' | 'ams' | 'la' | 'dubai' | 'rio' | 'monaco';

/** A street grid around a track. */
export interface CityGrid {
  /** of the circuit */
  id: string;
  stijl: CityStyle;
  /** from one street's middle to the next (m) */
  B: number;
  /** a city of its own: the corners of its route, in blocks */
  route?: readonly (readonly [number, number])[];
  /** where the start line lies in the grid (m); set with the points of the lap */
  oorsprong?: readonly [number, number];
}

export interface CityDef extends CityGrid {
  /** the same in every language */
  naam: string;
  /** key of its own light in THEMES */
  theme: string;
  laps: number;
  /** s */
  parSeconds: number;
  /** colour of its card */
  kleur: string;
  /** its streets are always wet */
  drizzle?: true;
  /** Dutch source texts of the card */
  label: string;
  kort: string;
  route: readonly (readonly [number, number])[];
  /** radius of each corner (m) */
  r: readonly number[];
}

const CITIES: Readonly<Record<CityId, Omit<CityDef, 'id'>>> = {
  'stad-ny': {
    naam: 'New York',
    theme: 'stadnacht',
    stijl: 'ny',
    B: 112,
    laps: 3,
    parSeconds: 100,
    kleur: '#facc15',
    label: 'STAD · NEW YORK · NACHT',
    kort: 'Midden in de nacht door Manhattan: lange avenues tussen wolkenkrabbers, bakstenen blokken met watertorens en overal licht achter de ramen.',
    route: [
      [0, 0],
      [7, 0],
      [7, 2],
      [5, 2],
      [5, 4],
      [8, 4],
      [8, 7],
      [3, 7],
      [3, 5],
      [0, 5],
    ],
    r: [16, 22, 18, 18, 22, 30, 16, 20, 20, 30],
  },
  'stad-tokio': {
    naam: 'Tokio',
    theme: 'neon',
    drizzle: true,
    stijl: 'tokio',
    B: 104,
    laps: 3,
    parSeconds: 106,
    kleur: '#f472b6',
    label: 'STAD · TOKIO · NEON',
    kort: 'Neon, neon en nog eens neon: smalle straten tussen hoge torens met lichtreclames, snelle knikken en een lang recht stuk naar de finish.',
    route: [
      [0, 0],
      [8, 0],
      [8, 3],
      [6, 3],
      [6, 2],
      [4, 2],
      [4, 5],
      [7, 5],
      [7, 7],
      [1, 7],
      [1, 4],
      [0, 4],
    ],
    r: [18, 16, 14, 14, 14, 16, 18, 20, 16, 18, 14, 16],
  },
  'stad-amsterdam': {
    naam: 'Amsterdam',
    theme: 'gracht',
    stijl: 'ams',
    B: 100,
    laps: 3,
    parSeconds: 90,
    kleur: '#fb923c',
    label: 'STAD · AMSTERDAM · GRACHTEN',
    kort: 'Langs de grachten: smalle grachtenpanden met trapgevels, bomen langs het water en krappe haakse bochten door de oude binnenstad.',
    route: [
      [0, 0],
      [6, 0],
      [6, 3],
      [8, 3],
      [8, 6],
      [4, 6],
      [4, 4],
      [2, 4],
      [2, 6],
      [0, 6],
    ],
    r: [16, 16, 14, 18, 16, 14, 14, 14, 16, 18],
  },
  'stad-la': {
    naam: 'Los Angeles',
    theme: 'lasunset',
    stijl: 'la',
    B: 100,
    laps: 3,
    parSeconds: 100,
    kleur: '#fb7185',
    label: 'STAD · LOS ANGELES · ZONSONDERGANG',
    kort: 'Zonsondergang in LA: brede boulevards met torenhoge palmen, lage pastelkleurige huizen en in de verte de torens van downtown.',
    route: [
      [0, 0],
      [8, 0],
      [8, 2],
      [6, 2],
      [6, 5],
      [9, 5],
      [9, 7],
      [2, 7],
      [2, 4],
      [0, 4],
    ],
    r: [24, 20, 16, 16, 24, 28, 18, 22, 20, 26],
  },
  'stad-dubai': {
    naam: 'Dubai',
    theme: 'woestijn',
    stijl: 'dubai',
    B: 130,
    laps: 3,
    parSeconds: 84,
    kleur: '#fbbf24',
    label: 'STAD · DUBAI · WOESTIJN',
    kort: 'Supersnel tussen glazen wolkenkrabbers in de woestijnzon, met de hoogste toren van de wereld recht voor je neus.',
    route: [
      [0, 0],
      [7, 0],
      [7, 3],
      [5, 3],
      [5, 5],
      [1, 5],
      [1, 3],
      [0, 3],
    ],
    r: [34, 30, 22, 22, 34, 24, 22, 30],
  },
  'stad-rio': {
    naam: 'Rio de Janeiro',
    theme: 'tropisch',
    stijl: 'rio',
    B: 96,
    laps: 3,
    parSeconds: 80,
    kleur: '#22c55e',
    label: 'STAD · RIO · STRAND EN BERGEN',
    kort: 'Tussen kleurrijke huizen door, langs het strand en de zee, met de groene suikerbroodbergen en de favela tegen de heuvel.',
    route: [
      [0, 0],
      [6, 0],
      [6, 1],
      [8, 1],
      [8, 4],
      [5, 4],
      [5, 6],
      [2, 6],
      [2, 3],
      [0, 3],
    ],
    r: [18, 16, 16, 18, 18, 16, 16, 18, 16, 18],
  },
};

/** In the order in which they open. */
export const STAD2_STEDEN: readonly CityDef[] = CITY_IDS.map((id) => ({ id, ...CITIES[id] }));

/** Circuits that have had their own road for long and get blocks of houses along it. */
const STAD2_LANGS: readonly CityGrid[] = [
  { id: 'nacht', stijl: 'ny', B: 84 },
  { id: 'gp-monaco', stijl: 'monaco', B: 78 },
];

/** The street grid of a circuit; null where there is none. */
export const stad2Def = (id: string): CityGrid | null =>
  [...STAD2_STEDEN, ...STAD2_LANGS].find((city) => city.id === id) ?? null;
