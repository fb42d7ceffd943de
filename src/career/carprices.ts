import { chain } from '../core/chain';
import { eigen } from '../core/storage';
import { telling } from '../core/stored';
import { VOERTUIGEN } from '../data/specialcars';
import { gkAutoMag } from './garagecar';
import { tnGetal } from './texts';
import { autoSter, sterrenTotaal } from './unlock';

/** Opening a car that still misses stars: what each missing one costs. */
const GEMS_PER_STER = 3;
const TOKENS_PER_STER = 150;
const GEMS_MIN = 5;

/** Prices that may be set from outside without a new version of the game. */
export interface Economie {
  gemPerSter?: unknown;
  tokensPerSter?: unknown;
}
export const economie = chain((): Economie => ({}));

export const gkGemPerSter = (): number =>
  Math.round(telling(economie().gemPerSter)) || GEMS_PER_STER;
export const gkTokensPerSter = (): number =>
  Math.round(telling(economie().tokensPerSter)) || TOKENS_PER_STER;

export const gkMistSterren = (type: string): number =>
  Math.max(0, autoSter(type) - sterrenTotaal());

/** Gems that open a car without its stars. */
export const gkGemPrijsAuto = (type: string): number =>
  Math.max(GEMS_MIN, gkMistSterren(type) * gkGemPerSter());

/** The car's own price, 0 when there is nothing left to buy. */
const autoPrijs = (type: string): number =>
  gkAutoMag(type) ? 0 : (eigen(VOERTUIGEN, type)?.prijs ?? 0);

/** Tokens for having a car at once, the missing stars included. */
export const gkDirectPrijs = (type: string): number =>
  autoPrijs(type) + gkMistSterren(type) * gkTokensPerSter();

/** That price as a sum, such as "3.000 + 4 ⭐ × 150". */
export function gkDirectUitleg(type: string): string {
  const prijs = autoPrijs(type);
  return `${prijs ? `${tnGetal(prijs)} + ` : ''}${gkMistSterren(type)} ⭐ × ${gkTokensPerSter()}`;
}
