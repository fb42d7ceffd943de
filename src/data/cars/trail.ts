/** Trailmaster TX-4: a square two-door off-roader. */
import type { Car } from './car';
import { gt } from './gt';

export const trail: Car = {
  id: 'trail',
  drive: { ...gt.drive, naam: 'Trailmaster TX-4', kort: '' },
  shop: {
    naam: 'Trailmaster TX-4',
    prijs: 9000,
    label: '4X4 TERREIN',
    cockpit: 'rally',
    cockpitY: 0.55,
    kort: 'Hoekige tweedeurs terreinwagen met ronde koplampen en een reservewiel achterop. Rijdt precies als de GT.',
  },
  stars: 26,
  power: 280,
  roughTerrain: true,
  make: 'trailmaster',
  lettering: 'TX-4',
  axles: { x: 0.98, front: 1.35, rear: -1.35, scale: 1.18 },
  wheelRoom: 0.11,
  badges: { voor: 1.08, achter: 1.2, frontSize: 0.2, rearSize: 0.18 },
  letteringAt: { x: 0.71, y: 0.88 },
  plate: { y: 0.715, s: 1 },
  rim: ['#1a1b1f', 'monoblok', 18],
  engine: [1300, 6000, 6, 'square', 950, 5.2, 0.9, 5, 0.65, 1.8],
  engineFamily: 'zwaar',
  fuelFiller: false,
  truck: true,
};
