/** Furia: a hypercar wedge with a V10 and Y-shaped lamps. */
import type { Car } from './car';
import { gt } from './gt';

export const furia: Car = {
  id: 'furia',
  drive: { ...gt.drive, naam: 'Furia', kort: '' },
  shop: {
    naam: 'Furia',
    prijs: 12500,
    label: 'HYPERCAR',
    cockpit: 'hyper',
    kort: 'Vlijmscherpe wig met V10-gebrul en Y-lampen. Rijdt precies als de GT.',
  },
  stars: 35,
  power: 740,
  make: 'furia',
  lettering: 'V10',
  axles: { x: 0.97, front: 1.45, rear: -1.42 },
  wheelRoom: 0.045,
  badges: { voor: 0.47, achter: 0.76, frontSize: 0.22, rearSize: 0.17 },
  plate: { y: 0.45, s: 0.9 },
  rim: ['#121316', 'monoblok', 21],
  plainWheel: {
    stripe: [0.95, 0.75, 0.1],
    rim: [0.1, 0.1, 0.12],
    gaps: [0.04, 0.04, 0.05],
    hub: [0.95, 0.75, 0.1],
    spokes: 10,
  },
  engine: [2800, 10800, 10, 'sawtooth', 3000, 3.2, 0.35, 7, 1.25, 3.2],
  engineFamily: 'v10',
  bodykits: true,
};
