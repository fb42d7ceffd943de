/** Moments of a race that others answer: the sound with a jingle, the career with coins. */
import { PartList } from '../../core/base/parts';

/** The items' own begin with "it-". */
export type Signal =
  | 'perfect'
  | 'inhalen'
  | 'laatste'
  | 'winnaar'
  | 'koop'
  | 'tab'
  | 'kies'
  | 'klik'
  | 'nee'
  | 'edel'
  | 'edel-groot'
  | `it-${string}`;

export const SIGNALS = new PartList<Signal>();

export const giveSignal = (signal: Signal): void => SIGNALS.run(signal);
