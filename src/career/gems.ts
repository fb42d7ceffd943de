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

/** Horsepower that a car type got from gems. */
export const gkEdelPk = (type: string): number => (ownValue(gkEdel().pk, type) ?? 0) * GK_EDEL_PK;

/** Horsepower without tuning parts: what the car's own character is scaled by. */
export const gkPkBasis = (type: string): number =>
  (ownValue(TN_BASIS_PK, type) ?? TN_PK_OTHERS) + gkEdelPk(type);

/** The gem as a small picture for the page. */
export const GK_EDEL_SVG = `<svg class="gk-edel-ic" viewBox="0 0 64 56" aria-hidden="true">
<defs><linearGradient id="gk-edel-g" x1="0" y1="0" x2="1" y2="1">
<stop offset="0" stop-color="#e0fbff"/><stop offset=".45" stop-color="#67e8f9"/><stop offset="1" stop-color="#2563eb"/>
</linearGradient></defs>
<path fill="url(#gk-edel-g)" d="M15 3h34l13 16-30 35L2 19Z"/>
<path fill="#fff" opacity=".45" d="M15 3h11l-6 16H2Z"/>
<path fill="none" stroke="#fff" stroke-opacity=".75" stroke-width="2" stroke-linejoin="round" d="M15 3h34l13 16-30 35L2 19ZM2 19h60M26 3l-6 16 12 35 12-35-6-16"/>
</svg>`;
