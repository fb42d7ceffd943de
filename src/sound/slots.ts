/** Which piece of music belongs where. */
import { ownValue } from '../core/base/storage';
import type { WithCities } from '../data/cities';
import MUSIC_LOOPS from '../data/musicloops.json';
import type { RaceState } from '../race/model/types';

/**
 * A slot is the name of a piece of music and of its file. This table holds the length of each
 * loop (s) and its tempo; assets/music.mjs writes it together with the files.
 */
const LOOPS: Readonly<Record<string, { seconds: number; tempo: number }>> = MUSIC_LOOPS;
export const loopOf = (slot: string): number | undefined => ownValue(LOOPS, slot)?.seconds;
/** Beats per minute of a piece; its first beat is the loop's beginning. */
export const tempoOf = (slot: string): number | undefined => ownValue(LOOPS, slot)?.tempo;

/** Music of a circuit's own, where it isn't simply that of its light. */
export const BAAN_MUZIEK: WithCities<string> = {
  nurburgring: 'circuit-dag',
  'gp-nurburgring': 'circuit-dag',
  kust: 'circuit-avond',
  'w-kust': 'circuit-avond',
  duin: 'circuit-zand',
  berg: 'circuit-alpen',
  nacht: 'circuit-nacht',
  ijsland: 'circuit-ijs',
  'gp-zandvoort': 'baan-zandvoort',
  'gp-spa': 'baan-spa',
  'gp-monza': 'baan-monza',
  'gp-silverstone': 'baan-silverstone',
  'gp-suzuka': 'baan-suzuka',
  'gp-monaco': 'baan-monaco',
  'w-boer': 'baan-boer',
  'w-mexico': 'baan-mexico',
  'stad-ny': 'stad-ny',
  'stad-tokio': 'stad-tokio',
  'stad-amsterdam': 'stad-amsterdam',
  'stad-la': 'stad-la',
  'stad-dubai': 'stad-dubai',
  'stad-rio': 'stad-rio',
};

export const isRaceSlot = (slot: string): boolean =>
  slot === 'duivel' || /^(circuit|baan|stunt|stad)-/.test(slot);

const THEME_NAMES = new Set(['alpen', 'avond', 'dag', 'ijs', 'nacht', 'zand']);

/** Which of the six lights a theme is nearest to. */
export function muziekThema({ naam, sterren }: { naam: string; sterren: number }): string {
  if (THEME_NAMES.has(naam)) return naam;
  if (/mexico|duin|woest|zand|desert|canyon/.test(naam)) return 'zand';
  if (/sneeuw|ijs|winter/.test(naam)) return 'ijs';
  if (/berg|alp/.test(naam)) return 'alpen';
  if (sterren >= 0.5) return 'nacht';
  return sterren > 0.1 ? 'avond' : 'dag';
}

/** The music that belongs to a race; `can` tells whether a piece can be had. */
export function raceSlot(
  race: Pick<RaceState, 'theme' | 'circuitDef' | 'duivel'>,
  can: (slot: string) => boolean,
): string {
  const { id } = race.circuitDef;
  const stunt = /^stunt-(\d+)$/.exec(id);
  const ownSlot =
    ownValue(BAAN_MUZIEK, id) ?? (stunt && (Number(stunt[1]) % 2 ? 'stunt-a' : 'stunt-b'));
  if (race.duivel && can('duivel')) return 'duivel';
  if (ownSlot && can(ownSlot)) return ownSlot;
  return `circuit-${muziekThema(race.theme)}`;
}
