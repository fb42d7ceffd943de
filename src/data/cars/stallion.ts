/** Stallion Thunder V8: an American muscle saloon. */
import type { Car } from './car';
import { gt } from './gt';

export const stallion: Car = {
  id: 'stallion',
  drive: { ...gt.drive, naam: 'Stallion Thunder', kort: '' },
  shop: {
    naam: 'Stallion Thunder V8',
    prijs: 10000,
    label: 'MUSCLE CAR',
    cockpit: 'gt',
    kort: 'Amerikaanse muscle-sedan met een lange motorkap, een brede, lage neus en een dikke V8. Rijdt precies als de GT.',
  },
  stars: 30,
  power: 480,
  make: 'stallion',
  lettering: 'THUNDER V8',
  axles: { x: 0.95, front: 1.5, rear: -1.35 },
  wheelRoom: 0.06,
  badges: { voor: 0.64, achter: 0.95, frontSize: 0.15, rearSize: 0.17 },
  letteringAt: { x: 0.42, y: 0.935 },
  rim: ['#cfd3da', 'standaard', 20],
  engine: [1500, 7200, 8, 'square', 1100, 4.8, 0.95, 6, 0.7, 2.0],
  engineFamily: 'v8',
  bodykits: true,
};
