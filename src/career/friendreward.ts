/** What friends bring: tokens, gems, and looks that no shop sells. */
import { guarded } from '../core/base/guard';
import { bewaarKeuze } from '../core/base/settings';
import { ownValue } from '../core/base/storage';
import { __t, gkT } from '../core/base/text';
import { COSMETICA, GK_EXCL } from '../data/cosmetics';
import { cosKeuze, gkCosEigenBij } from './cosmetics';
import { gkEdel, gkEdelBewaar } from './gems';
import { tnGetal } from './texts';
import { bewaarDemo, cosBezit, credits } from './wallet';

export interface FriendReward {
  tokens: number;
  gems: number;
  /** keys of GK_EXCL */
  items: readonly string[];
}

/** So many friends bring these. */
const MILESTONES: readonly [friends: number, keys: string[]][] = [
  [1, ['vlam:uitdager']],
  [5, ['velgKleur:vuur']],
  [10, ['kenteken:k868', 'gloed:hel']],
];

/** Pays a reward into this device's wallet. What fails of it keeps nothing else. */
export function gkGeefBeloning({ tokens, gems, items }: FriendReward): void {
  guarded('reward: tokens and looks', () => {
    credits.saldo += tokens;
    for (const key of items) if (Object.hasOwn(GK_EXCL, key)) cosBezit.add(key);
    bewaarDemo();
  });
  guarded('reward: gems', () => {
    const edel = gkEdel();
    edel.n += gems;
    edel.totaal += gems;
    gkEdelBewaar();
  });
}

/** Puts rewards on the player's car. */
export function wearRewards(items: readonly string[]): void {
  const cos = cosKeuze();
  for (const key of items.filter((k) => cosBezit.has(k))) {
    const [cat, id] = key.split(':');
    cos[cat] = id;
  }
  gkCosEigenBij();
  bewaarKeuze();
}

/** Such as "Boostvlam: Uitdager-rood". */
function gkExclNaam(key: string): string {
  const item = ownValue(GK_EXCL, key);
  const category = ownValue(COSMETICA, key.split(':')[0]);
  return item && category ? `${__t(category.naam)}: ${item.naam}` : key;
}

/** The lines that tell what a reward holds. */
export const gkBelRegels = ({ tokens, gems, items }: FriendReward): string[] => [
  ...(tokens ? [`+${tnGetal(tokens)} 🪙`] : []),
  ...(gems ? [`+${gems} 💎`] : []),
  ...items.map((key) => `🎁 ${gkExclNaam(key)}`),
];

/** What the next friends bring. */
export function gkVolgendeMijlpaal(friends: number): string {
  const next = MILESTONES.find(([count]) => count > friends);
  if (!next)
    return gkT(
      'Je hebt alle exclusieve beloningen!',
      'You have all exclusive rewards!',
      'Du hast alle exklusiven Belohnungen!',
      '¡Tienes todos los premios exclusivos!',
    );
  const [count, [key, also]] = next;
  const left = count - friends;
  const name = gkExclNaam(key) + (also ? ` + ${GK_EXCL[also].naam}` : '');
  return gkT(
    `Nog ${left} voor ${name}.`,
    `${left} more for ${name}.`,
    `Noch ${left} für ${name}.`,
    `Faltan ${left} para ${name}.`,
  );
}
