/** Elektra: the electric car, full of light. */
import type { Car } from './car';
import { gt } from './gt';

export const elektra: Car = {
  id: 'elektra',
  drive: { ...gt.drive, naam: 'Elektra', kort: '' },
  shop: {
    naam: 'Elektra',
    prijs: 9500,
    label: 'ELEKTRISCH',
    cockpit: 'hyper',
    kort: 'Futuristische stroomracer vol licht. Rijdt precies als de GT.',
  },
  stars: 28,
  power: 680,
  make: 'elektra',
  lettering: 'E-GT',
  axles: { x: 0.95, front: 1.45, rear: -1.45 },
  wheelRoom: 0.05,
  badges: { voor: 0.5, achter: 0.72, frontSize: 0.2, rearSize: 0.17 },
  plate: { y: 0.55, s: 0.9 },
  rim: ['#e9ebef', 'aero', 21],
  plainWheel: {
    stripe: [0.3, 0.9, 1],
    rim: [0.9, 0.92, 0.95],
    gaps: [0.08, 0.08, 0.1],
    hub: [0.3, 0.9, 1],
    spokes: 6,
  },
  engine: [6000, 22000, 2, 'sine', 6000, 0.2, 0.15, 1, 1.0, 1.0],
  electric: true,
  bodykits: true,
  fuelFiller: false,
};
