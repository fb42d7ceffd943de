/** The cars of the showroom and what they ask for. */
import type { SpecialCar } from './cars/car';
import { carTable } from './cars/list';

/** The cars that have to be bought. */
export const VOERTUIGEN: Record<string, SpecialCar> = carTable((car) => car.shop);

/** Stars a car asks for while the career holds things back. */
export const AUTO_STER: Record<string, number> = carTable((car) => car.stars);
