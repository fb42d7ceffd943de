/** Small rally car: the quickest off the line, and at home on grass. */
import type { Car } from './car';

export const rally: Car = {
  id: 'rally',
  drive: {
    naam: 'Rally',
    kort: 'Trekt het hardst op en heeft het minst last van gras.',
    top: 0.97,
    accel: 1.2,
    grip: 1.03,
    brake: 1.05,
    offroad: 0.55,
    massa: 1,
    lengte: 4,
    breedte: 2,
    bars: { snelheid: 0.7, sprint: 0.95, grip: 0.82, offroad: 0.95 },
  },
  stars: 4,
  power: 190,
  startPower: 50,
  make: 'mervald',
  lettering: 'RALLY',
  axles: { x: 0.9, front: 1.22, rear: -1.25 },
  wheelRoom: 0.09,
  badges: { voor: 0.62, achter: 0.84, frontSize: 0.19, rearSize: 0.17 },
  plate: { y: 0.55, s: 1 },
  rim: ['#f2f2f0', 'meerspaaks', 19],
  plainWheel: {
    rim: [0.95, 0.95, 0.92],
    gaps: [0.55, 0.55, 0.55],
    hub: [0.2, 0.2, 0.22],
    spokes: 8,
  },
  engine: [2600, 8200, 4, 'sawtooth', 1800, 4.5, 0.45, 5, 1.0, 2.6],
  engineFamily: 'i4',
  bodykits: true,
};
