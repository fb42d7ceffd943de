/** The list of cars, and the tables by car type that are made from it. */
import MODELS from '../carmodels.json';
import { audax } from './audax';
import { bavaro } from './bavaro';
import { brute } from './brute';
import { canyon } from './canyon';
import type { Car } from './car';
import { classico } from './classico';
import { devavi } from './devavi';
import { divez } from './divez';
import { elektra } from './elektra';
import { formule } from './formule';
import { furia } from './furia';
import { gt } from './gt';
import { hyper } from './hyper';
import { imperator } from './imperator';
import { kiwami } from './kiwami';
import { pocket } from './pocket';
import { rally } from './rally';
import { retro } from './retro';
import { ronin } from './ronin';
import { skyrunner } from './skyrunner';
import { stallion } from './stallion';
import { tokai } from './tokai';
import { trail } from './trail';
import { volks } from './volks';
import { voltwedge } from './voltwedge';
import { vulcano } from './vulcano';

/**
 * Every car of the game, in the order of the showroom. A new one is a file and its name here; its body is
 * that of its `base`, or a builder in cars/carmesh.ts.
 */
const ALL: readonly Car[] = [
  formule,
  rally,
  gt,
  hyper,
  vulcano,
  furia,
  elektra,
  retro,
  divez,
  audax,
  bavaro,
  brute,
  skyrunner,
  trail,
  stallion,
  volks,
  tokai,
  devavi,
  pocket,
  canyon,
  kiwami,
  classico,
  voltwedge,
  ronin,
  imperator,
];

/** The game's cars: one that exists as a model alone is there when its model is. */
export const CARS: readonly Car[] = ALL.filter((car) => !car.ownMake || MODELS.includes(car.id));

/** The car whose body another has, by the type of the other. */
export const GK_NIEUW_BASIS: Readonly<Record<string, string>> = Object.fromEntries(
  CARS.flatMap((car) => (car.base ? [[car.id, car.base]] : [])),
);

/** One thing of each car as a table by type; cars without it have no row. */
export const carTable = <T>(of: (car: Car) => T | undefined): Record<string, T> => {
  const table: Record<string, T> = {};
  for (const car of CARS) {
    const row = of(car);
    if (row !== undefined) table[car.id] = row;
  }
  return table;
};

/** The types of the cars that something holds for. */
export const carsThat = (holds: (car: Car) => boolean | undefined): ReadonlySet<string> =>
  new Set(CARS.filter(holds).map((car) => car.id));
