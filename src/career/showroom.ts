/**
 * The player's visit to the showroom: which car is being looked at. The settings lend their car type
 * to it, so that the whole menu shows that car while every save keeps the player's own.
 */
import { borrowSettings, changeSettings, keuze } from '../core/base/settings';
import { ownValue } from '../core/base/storage';
import { CAR_TYPES } from '../data/cartypes';
import { VOERTUIGEN } from '../data/specialcars';
import { AUTO_TERREIN } from '../data/tuning';
import { bewaarCarriere, C } from './career';
import { gkDirectPrijs } from './carprices';
import { gkAutoMag, magType, raceType } from './garagecar';
import { pay } from './purchase';
import { cosBezit } from './wallet';

const srState: { origineel: string | null; giveBack: (() => void) | null } = {
  /** the player's own car while another is being looked at */
  origineel: null,
  giveBack: null,
};

/** The player's own car, whatever is being looked at. */
export const srGekozen = (): string => srState.origineel ?? raceType();

/** The car that the menus show: the one being looked at, or else the player's. */
export const shownCar = (): string => (srState.origineel === null ? raceType() : keuze.type);

/** Shows another car without choosing it. */
export function lookAtCar(type: string): void {
  if (!Object.hasOwn(CAR_TYPES, type)) return;
  const own = srGekozen();
  srState.giveBack?.();
  srState.origineel = own;
  srState.giveBack = borrowSettings({ type });
}

/** Goes back to the player's own car. */
export function stopLooking(): void {
  srState.giveBack?.();
  srState.giveBack = null;
  srState.origineel = null;
}

/** Makes the car that is shown the player's own. False when it may not be raced yet. */
export function takeShownCar(): boolean {
  const type = shownCar();
  if (!magType(type)) return false;
  stopLooking();
  changeSettings({ type });
  return true;
}

/** The groups of the showroom, in their order; a car that isn't named goes by what it is. */
const SR_GROEPEN: readonly { naam: string; ids: readonly string[] }[] = [
  { naam: 'Gratis', ids: ['gt', 'rally', 'formule'] },
  {
    naam: 'Supercars',
    ids: ['devavi', 'hyper', 'furia', 'vulcano', 'elektra', 'imperator'],
  },
  {
    naam: 'Sport en straat',
    ids: [
      ...['pocket', 'audax', 'bavaro', 'skyrunner', 'stallion', 'volks', 'tokai', 'retro'],
      ...['kiwami', 'classico', 'ronin'],
    ],
  },
  { naam: 'Terrein', ids: ['trail', 'brute', 'divez', 'canyon', 'voltwedge'] },
];

function groupOf(type: string): string {
  const named = SR_GROEPEN.find((g) => g.ids.includes(type));
  if (named) return named.naam;
  if (!Object.hasOwn(VOERTUIGEN, type)) return 'Gratis';
  return ownValue(AUTO_TERREIN, type) ? 'Terrein' : 'Sport en straat';
}

/** Every car there is, by group; a group without cars is left out. */
export function showroomGroups(): { naam: string; ids: string[] }[] {
  const types = Object.keys(CAR_TYPES);
  return SR_GROEPEN.map(({ naam, ids }) => ({
    naam,
    ids: [
      ...ids.filter((id) => types.includes(id)),
      ...types.filter((id) => !ids.includes(id) && groupOf(id) === naam),
    ],
  })).filter((g) => g.ids.length > 0);
}

/** Buys a car with the stars that it still misses. True when it may be raced afterwards. */
export async function gkDirectKopen(type: string): Promise<boolean> {
  const open = `vrij:${type}`;
  const car = `auto:${type}`;
  const owned = gkAutoMag(type);
  return pay({
    sleutel: owned ? open : car,
    also: owned ? undefined : [open],
    prijs: gkDirectPrijs(type),
    currency: 'tokens',
    give: () => {
      if (!owned) cosBezit.add(car);
      const c = C();
      c.autoVrij ??= {};
      c.autoVrij[type] = true;
      bewaarCarriere();
    },
  });
}
