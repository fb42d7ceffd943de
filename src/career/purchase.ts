import { chain } from '../core/chain';
import { gkEdel, gkEdelBewaar } from './gems';
import { bewaarDemo, credits } from './wallet';

export interface Aankoop {
  /** what is bought, as it is known everywhere: "velg:mesh", "auto:hyper", "tune:gt:motor-1" */
  sleutel: string;
  /** what comes with it */
  ook?: readonly string[];
  prijs: number;
  munt: 'tokens' | 'gems';
  /** hands over the goods; runs only when they are paid for */
  geef(): void;
}

/**
 * The one place where something is paid for. Answers whether it was bought; a refusal changes
 * nothing. A wallet that is kept elsewhere extends this and asks there first.
 */
export const reken = chain(async ({ prijs, munt, geef }: Aankoop): Promise<boolean> => {
  if (munt === 'gems') {
    const edel = gkEdel();
    if (edel.n < prijs) return false;
    edel.n -= prijs;
    geef();
    gkEdelBewaar();
    return true;
  }
  if (!credits.demo || credits.saldo < prijs) return false;
  credits.saldo -= prijs;
  geef();
  bewaarDemo();
  return true;
});
