/** How every car type drives. */
import type { CarType } from './cars/car';
import { carTable } from './cars/list';

/** How each car type drives. */
export const CAR_TYPES: Record<string, CarType> = carTable((car) => car.drive);
