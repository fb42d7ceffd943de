/** Kaze Runner RZ: a Japanese coupé with four round tail lamps. */
import type { Car } from './car';
import { gt } from './gt';

export const skyrunner: Car = {
  id: 'skyrunner',
  drive: { ...gt.drive, naam: 'Skyrunner RZ', kort: '' },
  shop: {
    naam: 'Kaze Runner RZ',
    prijs: 9500,
    label: 'JDM-LEGENDE',
    cockpit: 'gt',
    kort: 'Japanse coupé met vier ronde achterlichten en een hoge vleugel. Rijdt precies als de GT.',
  },
  stars: 28,
  power: 330,
  make: 'nisshin',
  lettering: 'SKYRUNNER RZ',
  axles: { x: 0.93, front: 1.38, rear: -1.32 },
  wheelRoom: 0.06,
  badges: { voor: 0.565, achter: 0.84, frontSize: 0.14, rearSize: 0.17 },
  rim: ['#8a6a3a', 'diepbed', 19],
  engine: [2300, 8800, 6, 'sawtooth', 2300, 2.8, 0.4, 6, 1.05, 2.8],
  engineFamily: 'i6',
  bodykits: true,
};
