import type { CosmeticChoice } from '../../core/settings';
import { eigen } from '../../core/storage';
import { COSMETICA, type CosmeticItem, GK_EXCL } from '../../data/cosmetics';

/** The chosen item of a category, or its first one. Rewards count too: who wears one owns it. */
export function gekozen(cos: CosmeticChoice, cat: string): CosmeticItem | undefined {
  const id = eigen(cos, cat) ?? '';
  const items = eigen(COSMETICA, cat)?.items ?? [];
  return items.find((i) => i.id === id) ?? eigen(GK_EXCL, `${cat}:${id}`) ?? items[0];
}

/** What was chosen in a category; nothing when the car keeps what it left the factory with. */
export function afwijkend(cos: CosmeticChoice, cat: string): string | undefined {
  const id = eigen(cos, cat);
  return id && id !== 'standaard' ? id : undefined;
}
