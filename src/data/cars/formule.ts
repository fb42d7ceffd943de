/** Open-wheel single-seater: the highest top speed, and lost on grass. */
import type { Car } from './car';

export const formule: Car = {
  id: 'formule',
  drive: {
    naam: 'Formule',
    kort: 'Hoogste topsnelheid en scherp door de bocht. Gras is funest.',
    top: 1.02,
    accel: 0.96,
    grip: 1.02,
    brake: 1.12,
    offroad: 1.35,
    massa: 0.9,
    lengte: 4.6,
    breedte: 2.2,
    bars: { snelheid: 0.9, sprint: 0.62, grip: 0.82, offroad: 0.3 },
  },
  stars: 8,
  power: 250,
  startPower: 60,
  make: 'mervald',
  lettering: 'F-1',
  wheelRoom: Infinity,
  badges: { voor: 0.42, frontSize: 0.16, rearSize: 0 },
  plate: { y: 0.3, s: 0.8 },
  rim: ['#1d1f24', 'centerlock', 19],
  engine: [4200, 12500, 6, 'sawtooth', 3200, 2.2, 0.25, 7, 1.45, 3.5],
  engineFamily: 'f1',
  fuelFiller: false,
};
