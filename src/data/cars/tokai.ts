/** Tokai Hachi: a square coupé of the eighties, made to drift. */
import type { Car } from './car';
import { gt } from './gt';

export const tokai: Car = {
  id: 'tokai',
  drive: { ...gt.drive, naam: 'Tokai Hachi', kort: '' },
  shop: {
    naam: 'Tokai Hachi',
    prijs: 8000,
    label: '80S DRIFT',
    cockpit: 'gt',
    kort: 'Hoekige jaren-tachtig coupé met klapkoplampen en een zwarte onderkant. Gemaakt om te driften. Rijdt precies als de GT.',
  },
  stars: 24,
  power: 230,
  make: 'tokai',
  lettering: 'HACHI',
  axles: { x: 0.88, front: 1.25, rear: -1.2 },
  wheelRoom: 0.045,
  badges: { voor: 0.6, achter: 0.72, frontSize: 0.14, rearSize: 0.15 },
  letteringAt: { x: 0.42, y: 0.89 },
  rim: ['#d8dbe0', 'mesh', 17],
  engine: [2400, 8200, 4, 'sawtooth', 2200, 3.2, 0.3, 5, 1.05, 2.7],
  engineFamily: 'i4',
  bodykits: true,
};
