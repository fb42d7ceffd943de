/** The GT, the all-rounder that everybody starts with. Every bought car drives as it does. */
import type { Car } from './car';

export const gt: Car = {
  id: 'gt',
  drive: {
    naam: 'GT',
    kort: 'Zwaar en stabiel, wint elke duw. De allrounder.',
    top: 1,
    accel: 0.95,
    grip: 1.03,
    brake: 1.06,
    offroad: 1,
    massa: 1.35,
    lengte: 4.7,
    breedte: 2.1,
    bars: { snelheid: 0.82, sprint: 0.7, grip: 0.8, offroad: 0.6 },
  },
  stars: 0,
  power: 210,
  startPower: 50,
  make: 'mervald',
  lettering: 'GT',
  axles: { x: 0.93, front: 1.38, rear: -1.38 },
  wheelRoom: 0.02,
  badges: { voor: 0.52, achter: 0.7, frontSize: 0.2, rearSize: 0.17 },
  plate: { y: 0.5, s: 1 },
  rim: ['#2b2d33', 'standaard', 20],
  plainWheel: {
    stripe: [0.85, 0.15, 0.12],
    rim: [0.22, 0.23, 0.26],
    gaps: [0.08, 0.08, 0.09],
    hub: [0.9, 0.7, 0.2],
    spokes: 5,
  },
  engine: [1900, 7600, 8, 'square', 1300, 3.2, 0.7, 6, 0.8, 2.15],
  engineFamily: 'v8',
  bodykits: true,
};
