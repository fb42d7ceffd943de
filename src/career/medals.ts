/** The medals of the stunt tracks. */
import { merkId } from '../core/base/brand';
import { __t, gkT } from '../core/base/text';
import type { CircuitDef } from '../track/model/types';

export interface Medal {
  /** in the page's language */
  naam: string;
  icoon: string;
  /** its time, as a factor on the track's reference */
  f: number;
  /** tokens that it pays */
  tok: number;
}

const medal = (name: string, more: Omit<Medal, 'naam'>): Medal => ({
  ...more,
  get naam() {
    return __t(name);
  },
});

/** What a race for them is called. */
export const stuntRaceName = (): string =>
  gkT('Divez-race', 'Divez race', 'Divez-Rennen', 'Carrera Divez');

/** From bronze to the best. */
export const STUNT_MED: readonly Medal[] = [
  medal('Brons', { icoon: '🥉', f: 1.25, tok: 40 }),
  medal('Zilver', { icoon: '🥈', f: 1.13, tok: 80 }),
  medal('Goud', { icoon: '🥇', f: 1.05, tok: 140 }),
  {
    get naam() {
      return merkId() === 'mervald' ? 'Mervald' : gkT('Duivel', 'Grimmox', 'Teufel', 'Devavi');
    },
    icoon: '😈',
    f: 1,
    tok: 250,
  },
];

/** From this medal on a run counts as won. */
export const GOLD = 3;

/** For a track without a reference (s). */
const NO_REF = 60;

/** The time for each medal (s). */
export const medailleTijden = ({ refRonde }: Pick<CircuitDef, 'refRonde'>): number[] =>
  STUNT_MED.map(({ f }) => Math.round((refRonde || NO_REF) * f * 100) / 100);

/** The best medal that a time earns, from 1; 0 for none. */
export const medailleVoor = (def: Pick<CircuitDef, 'refRonde'>, tijd: number): number =>
  medailleTijden(def).filter((grens) => tijd <= grens).length;
