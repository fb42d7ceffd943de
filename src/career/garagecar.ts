/** Which car the player may race, and what happens to one that was only tried on. */
import { chain } from '../core/base/chain';
import { changeSettings, keuze, ownSettings } from '../core/base/settings';
import { VOERTUIGEN } from '../data/specialcars';
import { gkCosNietBezit, gkCosTerug, heeftCos } from './cosmetics';
import { autoSlot, slotenAan } from './stars';
import { credits } from './wallet';

/** The car that everybody owns and that stands in for one that may not be driven. */
const PLAIN_CAR = 'gt';

/** True for a car that needn't be bought, or that was. */
export const gkAutoMag = (type: string): boolean =>
  !Object.hasOwn(VOERTUIGEN, type) || heeftCos('auto', type);

/** Whether the player may race a car: owned, and not waiting for stars. */
export const magType = (type: string): boolean => gkAutoMag(type) && autoSlot(type) === null;

const orPlain = (type: string): string => (magType(type) ? type : PLAIN_CAR);

/**
 * The player's own car, also while a cup or a challenge lends another: locks, goals and what there is
 * to buy ask for it.
 */
export const ownCar = (): string => orPlain(ownSettings().type);

/** The car that the player races. A one-make cup, say, extends it. */
export const raceType = chain((): string => orPlain(keuze.type));

/**
 * At start, after the wallet is known: a look that was only being tried on goes back, and
 * so does a car that may not be raced. A
 * website's wallet may still have to arrive, so there the car stays.
 */
export function putTriedOnBack(): void {
  if ((slotenAan() || credits.demo) && gkCosNietBezit().length) gkCosTerug();
  if (credits.demo && !magType(keuze.type)) changeSettings({ type: PLAIN_CAR });
}
