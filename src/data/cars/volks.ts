/** Rapido Turbo: a small, hot hatchback. */
import type { Car } from './car';
import { gt } from './gt';

export const volks: Car = {
  id: 'volks',
  drive: { ...gt.drive, naam: 'Rapido Turbo', kort: '' },
  shop: {
    naam: 'Rapido Turbo',
    prijs: 7500,
    label: 'HOT HATCH',
    cockpit: 'gt',
    kort: 'Compacte, felle hatchback met honingraatgrille en dakspoiler. Rijdt precies als de GT.',
  },
  stars: 22,
  power: 260,
  make: 'volksrenner',
  lettering: 'TURBO',
  axles: { x: 0.9, front: 1.25, rear: -1.25 },
  wheelRoom: 0.06,
  badges: { voor: 0.72, achter: 0.9, frontSize: 0.15, rearSize: 0.15 },
  letteringAt: { x: 0.36, y: 0.76 },
  rim: ['#2b2d33', 'meerspaaks', 18],
  engine: [2600, 7600, 4, 'sawtooth', 2000, 3.8, 0.35, 6, 1.0, 2.6],
  engineFamily: 'i4',
  bodykits: true,
};
