/** Buying: whatever costs tokens or gems is paid for here. */
import { chain } from '../core/base/chain';
import { gkEdel, gkEdelBewaar } from './gems';
import { bewaarDemo, credits } from './wallet';

export interface Purchase {
  /** what is bought, as it is known everywhere: "velg:mesh", "auto:hyper", "tune:gt:motor-1" */
  sleutel: string;
  /** what comes with it */
  also?: readonly string[];
  prijs: number;
  currency: 'tokens' | 'gems';
  /** hands over the goods; runs only when they are paid for */
  give(): void;
}

/**
 * The one place where something is paid for. Answers whether it was bought; a refusal changes
 * nothing. A wallet that is kept elsewhere extends this and asks there first.
 */
export const pay = chain(async ({ prijs, currency: coin, give }: Purchase): Promise<boolean> => {
  if (coin === 'gems') {
    const edel = gkEdel();
    if (edel.n < prijs) return false;
    edel.n -= prijs;
    give();
    gkEdelBewaar();
    return true;
  }
  if (!credits.demo || credits.saldo < prijs) return false;
  credits.saldo -= prijs;
  give();
  bewaarDemo();
  return true;
});
