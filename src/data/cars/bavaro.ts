/** Corsair Strike: a four-door sports saloon. */
import type { Car } from './car';
import { gt } from './gt';

export const bavaro: Car = {
  id: 'bavaro',
  drive: { ...gt.drive, naam: 'Corsair Strike', kort: '' },
  shop: {
    naam: 'Corsair Strike',
    prijs: 10000,
    label: 'SPORTSEDAN',
    cockpit: 'gt',
    kort: 'Vierdeurs sportsedan met een brede grille, scherpe koplampen en vier uitlaten. Rijdt precies als de GT.',
  },
  stars: 30,
  power: 510,
  make: 'bavaro',
  lettering: 'M-STRIKE',
  axles: { x: 0.93, front: 1.45, rear: -1.38 },
  wheelRoom: 0.055,
  badges: { voor: 0.78, achter: 0.82, frontSize: 0.15, rearSize: 0.18 },
  rim: ['#1d1f24', 'monoblok', 20],
  engine: [2000, 7900, 8, 'sawtooth', 1700, 3.2, 0.55, 8, 0.9, 2.4],
  engineFamily: 'v8',
  bodykits: true,
};
