/** Where a car's wheels sit, and a plain wheel for where no detailed one can be built. */
import { chain } from '../../core/base/chain';
import { V3, type Vec3 } from '../../core/base/math';
import { ownValue } from '../../core/base/storage';
import { leegMesh, type MeshData, metGlad, push3, push4, vlakNrm } from '../../core/shapes/mesh';
import type { CarAxles, PlainWheel } from '../../data/cars/car';
import { carTable } from '../../data/cars/list';
import type { WheelMount } from '../base/types';

/** Radius of an unscaled wheel (m). */
export const WHEEL_R = 0.42;

const STANDARD: CarAxles = { x: 1.05, front: 1.15, rear: -1.3 };

/** The body builders cut their wheel arches over these same places. */
const AXLES = carTable((car) => car.axles);

/**
 * The wheel hubs of a car type, a new list each call: in pairs, -x before +x, the rearmost pair
 * first and the steered pair last. The race reads the sides from that order.
 */
export const carWheelMounts = chain((type: string): WheelMount[] => {
  const a = ownValue(AXLES, type) ?? STANDARD;
  const axes = [a.rear, ...(a.middle === undefined ? [] : [a.middle]), a.front];
  const y = a.y ?? WHEEL_R * (a.scale ?? 1);
  const hubs: WheelMount[] = [];
  for (const z of axes) {
    for (const side of [-1, 1]) {
      const hub: WheelMount = { x: side * a.x, y, z, front: z === a.front };
      if (a.scale) hub.schaal = a.scale;
      hubs.push(hub);
    }
  }
  return hubs;
});

const TREAD: Vec3 = [0.06, 0.06, 0.07];
const SIDEWALL: Vec3 = [0.1, 0.1, 0.11];

const STANDARD_WHEEL: PlainWheel = {
  stripe: [0.95, 0.85, 0.2],
  rim: [0.8, 0.81, 0.85],
  gaps: [0.16, 0.16, 0.18],
  hub: [0.95, 0.38, 0.05],
  spokes: 6,
};

const WHEEL_COLOURS = carTable((car) => car.plainWheel);

/** Steps around the tyre and the rim. */
const WHEEL_STEPS = 24;
const HUB_STEPS = 10;
const FULL_TURN = 6.2832;

/** Half of the tyre's outline from the bead to the tread: radius, distance from the middle. */
const TYRE_OUTLINE: readonly (readonly [number, number])[] = [
  [0.27, 0.155],
  [0.33, 0.163],
  [0.35, 0.164],
  [0.395, 0.15],
  [WHEEL_R, 0.11],
];

const point = (r: number, x: number, a: number): Vec3 => [x, r * Math.cos(a), r * Math.sin(a)];

/** The face's normal, turned away from a point behind it. */
function normalAwayFrom(a: Vec3, b: Vec3, c: Vec3, behind: Vec3): Vec3 {
  const n = vlakNrm(a, b, c);
  return V3.dot(n, V3.sub(a, behind)) < 0 ? [-n[0], -n[1], -n[2]] : n;
}

/**
 * A whole wheel around its hub, axle along x, the same on both sides; 0.42 m in radius. It serves
 * where the detailed wheels can't be built.
 */
export const wheelMesh = metGlad((type: string): MeshData => {
  const k = ownValue(WHEEL_COLOURS, type) ?? STANDARD_WHEEL;
  const m = leegMesh();
  const four = (a: Vec3, b: Vec3, c: Vec3, d: Vec3, colour: Vec3, behind: Vec3) =>
    push4(m, a, b, c, d, normalAwayFrom(a, b, c, behind), colour);
  const three = (a: Vec3, b: Vec3, c: Vec3, colour: Vec3, behind: Vec3) =>
    push3(m, a, b, c, normalAwayFrom(a, b, c, behind), colour);
  const centre: Vec3 = [0, 0, 0];
  const sidewalls = [SIDEWALL, k.stripe ?? SIDEWALL, SIDEWALL, TREAD];

  for (let i = 0; i < WHEEL_STEPS; i++) {
    const a0 = (i / WHEEL_STEPS) * FULL_TURN;
    const a1 = ((i + 1) / WHEEL_STEPS) * FULL_TURN;
    const track = (r0: number, x0: number, r1: number, x1: number, colour: Vec3, behind: Vec3) =>
      four(
        point(r0, x0, a0),
        point(r1, x1, a0),
        point(r1, x1, a1),
        point(r0, x0, a1),
        colour,
        behind,
      );
    for (const s of [-1, 1]) {
      for (let b = 0; b < TYRE_OUTLINE.length - 1; b++) {
        const [r0, x0] = TYRE_OUTLINE[b];
        const [r1, x1] = TYRE_OUTLINE[b + 1];
        track(r0, s * x0, r1, s * x1, sidewalls[b], centre);
      }
      track(0.27, s * 0.15, 0.24, s * 0.1, k.rim, [-0.5 * s, 0, 0]);
      const middle: Vec3 = [s * 0.1, 0, 0];
      three(middle, point(0.24, s * 0.1, a0), point(0.24, s * 0.1, a1), k.gaps, [-s, 0, 0]);
    }
    track(WHEEL_R, -0.11, WHEEL_R, 0.11, TREAD, centre);
  }

  for (const s of [-1, 1]) {
    const behind: Vec3 = [-s, 0, 0];
    for (let q = 0; q < k.spokes; q++) {
      const a = (q / k.spokes) * FULL_TURN;
      four(
        point(0.06, s * 0.125, a - 0.12),
        point(0.06, s * 0.125, a + 0.12),
        point(0.245, s * 0.105, a + 0.05),
        point(0.245, s * 0.105, a - 0.05),
        k.rim,
        behind,
      );
    }
    for (let q = 0; q < HUB_STEPS; q++) {
      const a0 = (q / HUB_STEPS) * FULL_TURN;
      const a1 = ((q + 1) / HUB_STEPS) * FULL_TURN;
      const edge0 = point(0.065, s * 0.125, a0);
      three([s * 0.14, 0, 0], edge0, point(0.065, s * 0.125, a1), k.hub, behind);
    }
  }
  return m;
}, 32);
