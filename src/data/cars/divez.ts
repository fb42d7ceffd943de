/** Divez: the monster truck. */
import type { Car } from './car';
import { gt } from './gt';

export const divez: Car = {
  id: 'divez',
  drive: { ...gt.drive, naam: 'Divez', kort: '' },
  shop: {
    naam: 'Divez',
    prijs: 7000,
    label: 'MONSTERTRUCK',
    cockpit: 'rally',
    cockpitY: 1.05,
    kort: 'Monstertruck op reuzenwielen. Rijdt precies als de GT.',
  },
  stars: 20,
  power: 520,
  roughTerrain: true,
  make: 'divez',
  lettering: 'MONSTER',
  axles: { x: 1.25, front: 1.55, rear: -1.55, scale: 2.3, y: 0.97 },
  wheelRoom: 0.07,
  badges: { voor: 1.66, achter: 1.62, frontSize: 0.28, rearSize: 0.26 },
  letteringAt: { x: 0.55 },
  plate: { y: 1.12, s: 1 },
  rim: ['#c9ccd2', 'monoblok', 19],
  plainWheel: {
    stripe: [0.9, 0.9, 0.9],
    rim: [0.75, 0.76, 0.8],
    gaps: [0.1, 0.1, 0.11],
    hub: [1, 0.45, 0.05],
    spokes: 8,
  },
  engine: [1300, 5600, 8, 'square', 900, 5.5, 0.95, 4, 0.6, 1.6],
  engineFamily: 'zwaar',
  fuelFiller: false,
  truck: true,
};
