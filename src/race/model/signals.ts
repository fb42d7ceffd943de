import { meldFout } from '../../core/guard';

/** Moments of a race that others answer: the sound with a jingle, the career with coins. */
export type Sein = 'perfect' | 'inhalen' | 'laatste' | 'winnaar';

export const OP_SEIN: ((sein: Sein) => void)[] = [];

export function geefSein(sein: Sein): void {
  for (const luister of OP_SEIN) {
    try {
      luister(sein);
    } catch (fout) {
      meldFout(`answering "${sein}"`, fout);
    }
  }
}
