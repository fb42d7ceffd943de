/** What a car costs: its price in tokens, and what opens it before its stars are there. */
import { chain } from '../core/base/chain';
import { ownValue } from '../core/base/storage';
import { storedCount } from '../core/base/stored';
import { VOERTUIGEN } from '../data/specialcars';
import { gkAutoMag } from './garagecar';
import { autoSter, sterrenTotaal } from './stars';
import { tnGetal } from './texts';

/** Opening a car that still misses stars: what each missing one costs. */
const GEMS_PER_STAR = 3;
const TOKENS_PER_STAR = 150;
const LEAST_GEMS = 5;

/** Prices that may be set from outside without a new version of the game. */
export interface Economy {
  gemPerSter?: unknown;
  tokensPerSter?: unknown;
}
export const economie = chain((): Economy => ({}));

const gkGemPerSter = (): number => Math.round(storedCount(economie().gemPerSter)) || GEMS_PER_STAR;
const gkTokensPerSter = (): number =>
  Math.round(storedCount(economie().tokensPerSter)) || TOKENS_PER_STAR;

const gkMistSterren = (type: string): number => Math.max(0, autoSter(type) - sterrenTotaal());

/** Gems that open a car without its stars. */
export const gkGemPrijsAuto = (type: string): number =>
  Math.max(LEAST_GEMS, gkMistSterren(type) * gkGemPerSter());

/** The car's own price, 0 when there is nothing left to buy. */
export const carPrice = (type: string): number =>
  gkAutoMag(type) ? 0 : (ownValue(VOERTUIGEN, type)?.prijs ?? 0);

/** Tokens for having a car at once, the missing stars included. */
export const gkDirectPrijs = (type: string): number =>
  carPrice(type) + gkMistSterren(type) * gkTokensPerSter();

/** That price as a sum, such as "3.000 + 4 ⭐ × 150". */
export function gkDirectUitleg(type: string): string {
  const price = carPrice(type);
  return `${price ? `${tnGetal(price)} + ` : ''}${gkMistSterren(type)} ⭐ × ${gkTokensPerSter()}`;
}
