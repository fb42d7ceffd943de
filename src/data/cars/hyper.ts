/** Hyper: a mid-engined supercar from the game's own make. */
import type { Car } from './car';
import { gt } from './gt';

export const hyper: Car = {
  id: 'hyper',
  drive: {
    ...gt.drive,
    naam: 'Hyper',
    kort: 'Supercar uit de Mervald-garage. Rijdt precies als de GT: in de prijzenklasse telt alleen het uiterlijk.',
    lengte: 4.8,
    breedte: 2.15,
  },
  shop: {
    naam: 'Hyper',
    prijs: 8500,
    label: 'SUPERCAR',
    cockpit: 'hyper',
    kort: 'Middenmotor-supercar uit de Mervald-garage. Rijdt precies als de GT.',
  },
  stars: 25,
  power: 620,
  make: 'mervald',
  lettering: 'HYPER',
  axles: { x: 0.96, front: 1.42, rear: -1.45 },
  wheelRoom: 0.035,
  badges: { voor: 0.48, achter: 0.69, frontSize: 0.2, rearSize: 0.13 },
  plate: { y: 0.44, s: 0.9 },
  rim: ['#16171b', 'turbine', 21],
  plainWheel: {
    stripe: [1, 0.42, 0],
    rim: [0.12, 0.12, 0.14],
    gaps: [0.05, 0.05, 0.06],
    hub: [1, 0.42, 0],
    spokes: 10,
  },
  engine: [2600, 10500, 12, 'sawtooth', 2800, 2.4, 0.4, 7, 1.2, 3.1],
  engineFamily: 'v12',
  bodykits: true,
};
