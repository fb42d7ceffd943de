/** Tokens outside a race: missions, trophies, the daily reward. */
import { PartList } from '../core/base/parts';
import { B, bewaarCarriere, C } from './career';
import { bewaarDemo, credits } from './wallet';

/** Hears what was paid, and whether it was tokens or experience. */
export const BONUS_PAID = new PartList<number, 'tokens' | 'xp'>();

/** Pays a bonus. Where a website keeps the tokens, it gives experience. */
export function geefBonus(tokens: number): void {
  const n = Math.round(tokens * (B().multi || 1));
  const { demo } = credits;
  if (demo) {
    credits.saldo += n;
    bewaarDemo();
  } else {
    C().xp += n;
  }
  bewaarCarriere();
  BONUS_PAID.run(n, demo ? 'tokens' : 'xp');
}
