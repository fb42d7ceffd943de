/** The makes: their names, their models, and where their emblems sit. */
import { ownValue } from '../../core/base/storage';
import { gkT } from '../../core/base/text';
import type { BadgeSpots } from '../../data/cars/car';
import { CARS, carTable } from '../../data/cars/list';

/** A car make. */
export interface Make {
  /** as it stands on the tail; the same in every language */
  naam: string;
  /** Dutch source text */
  slogan: string;
  /** lettering of each model, by car type */
  model: Readonly<Record<string, string>>;
}

/** The make of every car without one. */
export const OWN_MAKE = 'mervald';

/** The models of a make, as they stand on the tail, by car type. */
const modelsOf = (make: string): Readonly<Record<string, string>> =>
  carTable((car) => (car.make === make ? car.lettering : undefined));

/** Its slogan is what its car is called in short. */
const makeOfOneCar = (naam: string, make: string, slogan: () => string): Make => ({
  naam,
  get slogan() {
    return slogan();
  },
  model: modelsOf(make),
});

export const MERKEN: Record<string, Make> = {
  mervald: {
    naam: 'Mervald',
    slogan: 'Gebouwd om te winnen',
    model: modelsOf('mervald'),
  },
  audax: { naam: 'AUDAX', slogan: 'Precisie in elke bocht', model: modelsOf('audax') },
  bavaro: { naam: 'BAVARO', slogan: 'Rijplezier uit de bergen', model: modelsOf('bavaro') },
  mercator: {
    naam: 'MERCATOR',
    slogan: 'Overal thuis, nergens te stoppen',
    model: modelsOf('mercator'),
  },
  nisshin: {
    naam: 'NISSHIN',
    slogan: 'Geboren op de bergpas',
    model: modelsOf('nisshin'),
  },
  vulcano: { naam: 'VULCANO', slogan: 'Vuur onder de motorkap', model: modelsOf('vulcano') },
  furia: { naam: 'FURIA', slogan: 'Woede in carbon', model: modelsOf('furia') },
  elektra: { naam: 'ELEKTRA', slogan: 'Stil. Snel. Stroom.', model: modelsOf('elektra') },
  retro: { naam: 'RETRO', slogan: 'Sinds 1966 op kop', model: modelsOf('retro') },
  divez: { naam: 'DIVEZ', slogan: 'Groter is beter', model: modelsOf('divez') },
  trailmaster: {
    naam: 'TRAILMASTER',
    slogan: 'Waar de weg ophoudt',
    model: modelsOf('trailmaster'),
  },
  stallion: {
    naam: 'STALLION',
    slogan: 'Acht cilinders, nul twijfel',
    model: modelsOf('stallion'),
  },
  volksrenner: {
    naam: 'VOLKSRENNER',
    slogan: 'Klein, fel en altijd vol gas',
    model: modelsOf('volksrenner'),
  },
  tokai: { naam: 'TOKAI', slogan: 'Zijwaarts door de bocht', model: modelsOf('tokai') },
  devavi: {
    naam: 'GRIMMOX',
    get slogan() {
      return gkT(
        'Uit de hel gereden',
        'Driven straight from hell',
        'Direkt aus der Hölle',
        'Directo del infierno',
      );
    },
    model: modelsOf('devavi'),
  },
  ...Object.fromEntries(
    CARS.flatMap(({ make, ownMake, shop }): [string, Make][] =>
      ownMake ? [[make, makeOfOneCar(ownMake.naam, make, () => shop?.label ?? '')]] : [],
    ),
  ),
};

/** The make of each car type. */
export const TYPE_MERK: Record<string, string> = carTable((car) => car.make);

export const makeIdOf = (type: string): string => ownValue(TYPE_MERK, type) ?? OWN_MAKE;

export const merkVan = (type: string): Make => ownValue(MERKEN, makeIdOf(type)) ?? MERKEN[OWN_MAKE];

/** Where the emblems sit on each car type; one without a row is badged as the GT. */
export const BADGE_PLEK: Record<string, BadgeSpots> = carTable((car) => car.badges);
