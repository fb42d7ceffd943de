/** The lines of the list that a finished race pays out, and those for the coins that it brought. */
import { ownValue } from '../core/base/storage';
import { __t, gkT } from '../core/base/text';
import type { SpectacleTally } from '../race/model/types';

/** One line of what a race earned. */
export interface RewardLine {
  tekst: string;
  sub?: string;
  /** tokens */
  n: number;
  /** comes out of the treasure chest */
  kist?: true;
  /** earned as the devil */
  duivel?: true;
}

/** What coins are earned with during any kind of race, in the order of the list. */
const COIN_LINES = {
  drift: () => __t('Drifts'),
  inhalen: () => __t('Inhalen'),
  ronde: () => __t('Snelle rondes'),
  start: () => __t('Perfecte start'),
  sprong: () => __t('Sprongen'),
  looping: () => 'Loopings',
  kurk: () => gkT('Kurkentrekkers', 'Corkscrews', 'Korkenzieher', 'Sacacorchos'),
  wand: () => 'Wallrides',
  ring: () => __t('Gouden ringen'),
  landing: () =>
    gkT('Perfecte landingen', 'Perfect landings', 'Perfekte Landungen', 'Aterrizajes perfectos'),
  combo: () => gkT('Stuntcombo', 'Stunt combo', 'Stunt-Kombo', 'Combo de stunts'),
  schoon: () =>
    gkT('Rondes zonder vallen', 'Laps without a fall', 'Runden ohne Sturz', 'Vueltas sin caídas'),
  munt: () => __t('Munten van de baan'),
  munten: () => __t('Munten van de baan'),
  pads: () => __t('Boostpads'),
  box: () => __t('Mysteryboxen'),
  flitser: () => __t('Flitsers'),
  driftzone: () => __t('Driftzone'),
};

/** What the race display adds up is paid, so nothing earns coins without a line here. */
export type CoinReason = keyof typeof COIN_LINES;

export const coinLines = ({
  muntLijst,
  mMunt,
}: Pick<SpectacleTally, 'muntLijst' | 'mMunt'>): RewardLine[] =>
  Object.entries(COIN_LINES)
    .map(([reason, text]) => ({
      tekst: text(),
      sub: reason === 'munten' && mMunt > 0 ? `${mMunt} 🪙` : undefined,
      n: ownValue(muntLijst, reason) ?? 0,
    }))
    .filter(({ n }) => n > 0);
