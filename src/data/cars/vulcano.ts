/** Vulcano: a sharp Italian wedge with its V12 behind the driver. */
import type { Car } from './car';
import { gt } from './gt';

export const vulcano: Car = {
  id: 'vulcano',
  drive: { ...gt.drive, naam: 'Vulcano', kort: '' },
  shop: {
    naam: 'Vulcano',
    prijs: 10000,
    label: 'V12 SUPERCAR',
    cockpit: 'gt',
    kort: 'Italiaanse V12-supercar: een vlijmscherpe wig met de motor achter je rug. Rijdt precies als de GT.',
  },
  stars: 30,
  power: 650,
  make: 'vulcano',
  lettering: 'V12',
  axles: { x: 0.93, front: 1.45, rear: -1.35 },
  wheelRoom: 0.055,
  badges: { voor: 0.63, achter: 0.68, frontSize: 0.2, rearSize: 0.17 },
  plate: { y: 0.5, s: 1 },
  rim: ['#c9ccd2', 'standaard', 21],
  plainWheel: {
    rim: [0.85, 0.86, 0.9],
    gaps: [0.15, 0.15, 0.17],
    hub: [0.95, 0.8, 0.2],
    spokes: 5,
  },
  engine: [2400, 9200, 12, 'sawtooth', 2400, 2.8, 0.5, 7, 1.1, 2.8],
  engineFamily: 'v12',
  bodykits: true,
};
