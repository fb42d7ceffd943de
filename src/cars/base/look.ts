/** Reads a car's chosen looks: what differs from the factory, and the item behind a choice. */
import type { CosmeticChoice } from '../../core/base/settings';
import { ownValue } from '../../core/base/storage';
import { COSMETICA, type CosmeticItem, GK_EXCL } from '../../data/cosmetics';

/** The chosen item of a category, or its first one. Rewards count too: who wears one owns it. */
export function gekozen(cos: CosmeticChoice, cat: string): CosmeticItem | undefined {
  const id = ownValue(cos, cat) ?? '';
  const items = ownValue(COSMETICA, cat)?.items ?? [];
  return items.find((i) => i.id === id) ?? ownValue(GK_EXCL, `${cat}:${id}`) ?? items[0];
}

/** What was chosen in a category; nothing when the car keeps what it left the factory with. */
export function chosenInstead(cos: CosmeticChoice, cat: string): string | undefined {
  const id = ownValue(cos, cat);
  return id && id !== 'standaard' ? id : undefined;
}
