/** Vortex Tourer: a wide estate with a twin-turbo V8. */
import type { Car } from './car';
import { gt } from './gt';

export const audax: Car = {
  id: 'audax',
  drive: { ...gt.drive, naam: 'Vortex Tourer', kort: '' },
  shop: {
    naam: 'Vortex Tourer',
    prijs: 11000,
    label: 'SUPERWAGON',
    cockpit: 'gt',
    kort: 'Brede super-stationwagen met enorme wielkasten en een twin-turbo V8. Rijdt precies als de GT.',
  },
  stars: 32,
  power: 600,
  make: 'audax',
  lettering: 'TOURER',
  axles: { x: 0.95, front: 1.5, rear: -1.42 },
  wheelRoom: 0.075,
  badges: { voor: 0.69, achter: 0.84, frontSize: 0.2, rearSize: 0.18 },
  rim: ['#2b2d33', 'standaard', 22],
  engine: [1900, 7800, 8, 'square', 1500, 3.6, 0.65, 8, 0.85, 2.3],
  engineFamily: 'v8',
  bodykits: true,
};
