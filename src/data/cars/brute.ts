/** Goliath 6x6: a pick-up on six wheels. */
import type { Car } from './car';
import { gt } from './gt';

export const brute: Car = {
  id: 'brute',
  drive: { ...gt.drive, naam: 'G-Brute 6x6', kort: '' },
  shop: {
    naam: 'Goliath 6x6',
    prijs: 15000,
    label: '6X6 OFFROAD',
    cockpit: 'rally',
    cockpitY: 0.8,
    kort: 'Hoekige terreinwagen op zes wielen met laadbak, lichtbalk en snorkel. Rijdt precies als de GT.',
  },
  stars: 40,
  power: 550,
  roughTerrain: true,
  make: 'mercator',
  lettering: 'G-BRUTE 6x6',
  axles: { x: 1.12, front: 1.75, middle: -1.05, rear: -2.45, scale: 1.35 },
  wheelRoom: 0.105,
  badges: { voor: 1.33, achter: 1.2, frontSize: 0.2, rearSize: 0.24 },
  letteringAt: { x: 0.55 },
  plate: { y: 0.86, s: 1 },
  rim: ['#1a1b1f', 'monoblok', 19],
  engine: [1200, 5800, 8, 'square', 850, 5.8, 1.0, 5, 0.6, 1.7],
  engineFamily: 'zwaar',
  fuelFiller: false,
  truck: true,
};
