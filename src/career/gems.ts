/** Gems and the horsepower they buy, in a store of their own. */
import { chain } from '../core/base/chain';
import { SharedRecord } from '../core/base/shared';
import { ownValue } from '../core/base/storage';
import { storedCount, storedCounts } from '../core/base/stored';
import { TN_BASIS_PK, TN_PK_OTHERS } from '../data/tuning';

const KEY = 'gk-edel';

export interface GemStore {
  /** balance */
  n: number;
  /** steps of the gem engine per car type */
  pk: Record<string, number>;
  /** ever earned; spending doesn't lower it */
  totaal: number;
}

/** Gems for each next step of the gem engine. */
export const GK_EDEL_PRIJS: readonly number[] = [2, 3, 4, 5, 6, 8, 10, 12, 15, 20];
/** Horsepower per step. */
export const GK_EDEL_PK = 25;

const gems = new SharedRecord<GemStore>({
  key: KEY,
  rules: { n: 'sum', pk: 'sum', totaal: 'sum' },
  restore: (r = {}) => {
    const pk = storedCounts(r.pk);
    for (const type of Object.keys(pk)) {
      pk[type] = Math.min(GK_EDEL_PRIJS.length, Math.floor(pk[type]));
    }
    return { ...r, n: Math.floor(storedCount(r.n)), pk, totaal: Math.floor(storedCount(r.totaal)) };
  },
});

/** The one gem record. Change it in place and call `gkEdelBewaar`. */
export const gkEdel = (): GemStore => gems.value;

export const gkEdelBewaar = chain((): void => gems.save());

/** Balance and engines as a server keeps them, in every window. */
export const setGems = (n: number, pk: Record<string, number>): void =>
  gems.replace({ ...gems.value, n, pk });

/** No gems, and nothing bought with them, also in every other window. */
export const eraseGems = (): void => gems.replace({ n: 0, pk: {}, totaal: 0 });

/** Horsepower that a car type got from gems. */
const gkEdelPk = (type: string): number => (ownValue(gkEdel().pk, type) ?? 0) * GK_EDEL_PK;

/** Horsepower without tuning parts: what the car's own character is scaled by. */
export const gkPkBasis = (type: string): number =>
  (ownValue(TN_BASIS_PK, type) ?? TN_PK_OTHERS) + gkEdelPk(type);
