/** Retro 66: an endurance racer of the sixties. */
import type { Car } from './car';
import { gt } from './gt';

export const retro: Car = {
  id: 'retro',
  drive: { ...gt.drive, naam: 'Retro 66', kort: '' },
  shop: {
    naam: 'Retro 66',
    prijs: 7500,
    label: 'KLASSIEKER',
    cockpit: 'gt',
    kort: 'Langeafstandsracer uit de jaren zestig. Rijdt precies als de GT.',
  },
  stars: 22,
  power: 340,
  make: 'retro',
  lettering: '66',
  axles: { x: 0.86, front: 1.3, rear: -1.3 },
  wheelRoom: 0.05,
  badges: { voor: 0.6, achter: 0.68, frontSize: 0.2, rearSize: 0.17 },
  plate: { y: 0.52, s: 0.9 },
  rim: ['#d8dbe0', 'mesh', 19],
  plainWheel: {
    stripe: [0.92, 0.92, 0.9],
    rim: [0.88, 0.89, 0.92],
    gaps: [0.5, 0.5, 0.52],
    hub: [0.85, 0.86, 0.9],
    spokes: 12,
  },
  engine: [1700, 7000, 8, 'square', 1400, 4.2, 0.7, 5, 0.75, 2.0],
  engineFamily: 'v8',
  bodykits: true,
};
