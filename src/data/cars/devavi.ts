/** Grimmox 868: the devil car, built on the Furia. */
import { gkT } from '../../core/base/text';
import type { Car } from './car';
import { gt } from './gt';

export const devavi: Car = {
  id: 'devavi',
  base: 'furia',
  drive: {
    ...gt.drive,
    naam: 'Grimmox 868',
    kort: '',
    accel: 0.96,
    grip: 1.04,
    brake: 1.07,
    bars: { snelheid: 0.92, sprint: 0.86, grip: 0.84, offroad: 0.55 },
  },
  shop: {
    naam: 'Grimmox 868',
    prijs: 25000,
    get label() {
      return gkT('DUIVELSAUTO', 'GRIMMOX CAR', 'TEUFELSAUTO', 'COCHE DEL DEVAVI');
    },
    cockpit: 'hyper',
    get kort() {
      return gkT(
        'Rechtstreeks uit de hel: 1000 pk en als enige de motorstap Hel.',
        'Straight out of hell: 1000 hp and the only car with the Hell engine stage.',
        'Direkt aus der Hölle: 1000 PS und als einziger die Motorstufe Hölle.',
        'Directo del infierno: 1000 CV y el único con la etapa de motor Infierno.',
      );
    },
  },
  stars: 40,
  power: 1000,
  make: 'devavi',
  lettering: '868',
  axles: { x: 0.97, front: 1.45, rear: -1.42 },
  wheelRoom: 0.045,
  badges: { voor: 0.47, achter: 0.76, frontSize: 0.22, rearSize: 0.17 },
  plate: { y: 0.45, s: 0.9 },
  rim: ['#121316', 'monoblok', 21],
};
