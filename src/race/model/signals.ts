/** Moments of a race that others answer: the sound with a jingle, the career with coins. */
import { PartList } from '../../core/parts';

export type Sein = 'perfect' | 'inhalen' | 'laatste' | 'winnaar';

export const SIGNALS = new PartList<Sein>();

export const geefSein = (sein: Sein): void => SIGNALS.run(sein);
