/** The list of cars, and the tables by car type that are made from it. */
import { audax } from './audax';
import { bavaro } from './bavaro';
import { brute } from './brute';
import type { Car } from './car';
import { devavi } from './devavi';
import { divez } from './divez';
import { elektra } from './elektra';
import { formule } from './formule';
import { furia } from './furia';
import { gt } from './gt';
import { hyper } from './hyper';
import { rally } from './rally';
import { retro } from './retro';
import { skyrunner } from './skyrunner';
import { stallion } from './stallion';
import { tokai } from './tokai';
import { trail } from './trail';
import { volks } from './volks';
import { vulcano } from './vulcano';

/** Every car of the game, in the order of the showroom. A new one is a file and its name here. */
export const CARS: readonly Car[] = [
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
];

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
