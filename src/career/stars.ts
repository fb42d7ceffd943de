/** Stars: how many the player has, and the cars that wait for them. */
import { chain } from '../core/base/chain';
import { ownValue } from '../core/base/storage';
import { AUTO_STER, VOERTUIGEN } from '../data/specialcars';
import { B, C, vrijeRit } from './career';
import { heeftCos } from './cosmetics';

/** Whether the career holds anything back now. A daily challenge, say, extends it. */
export const slotenAan = chain((): boolean => B().carriere && vrijeRit() && !C().alles);

export const sterrenTotaal = (): number =>
  Object.values(C().sterren).reduce((sum, n) => sum + n, 0);

export const starsMissing = (needed: number): string | null =>
  sterrenTotaal() >= needed ? null : `${needed} ⭐`;

/** Stars that a car asks for. A special car without a row goes by its price. */
export const autoSter = (type: string): number =>
  ownValue(AUTO_STER, type) ?? Math.round((ownValue(VOERTUIGEN, type)?.prijs ?? 0) / 100);

/** The stars that a car still waits for, or null when it is open. */
export const autoSlot = chain((type: string): string | null => {
  const c = C();
  if (c.vrij?.autos || ownValue(c.autoVrij ?? {}, type) || !slotenAan()) return null;
  if (Object.hasOwn(VOERTUIGEN, type) && heeftCos('auto', type)) return null;
  return starsMissing(autoSter(type));
});
