import { chain } from '../../core/chain';
import { V3, type Vec3 } from '../../core/math';
import { leegMesh, type MeshData, metGlad, push3, push4, vlakNrm } from '../../core/mesh';
import { eigen } from '../../core/storage';
import type { CarAxles, PlainWheel } from '../../data/cars/car';
import { carTable } from '../../data/cars/list';
import type { WheelMount } from '../base/types';

/** Radius of an unscaled wheel (m). */
export const WIEL_R = 0.42;

const STANDAARD: CarAxles = { x: 1.05, front: 1.15, rear: -1.3 };

/** The body builders cut their wheel arches over these same places. */
const ASSEN = carTable((car) => car.axles);

/**
 * The wheel hubs of a car type, a new list each call: in pairs, -x before +x, the rearmost pair
 * first and the steered pair last. The race reads the sides from that order.
 */
export const carWheelMounts = chain((type: string): WheelMount[] => {
  const a = eigen(ASSEN, type) ?? STANDAARD;
  const assen = [a.rear, ...(a.middle === undefined ? [] : [a.middle]), a.front];
  const y = a.y ?? WIEL_R * (a.scale ?? 1);
  const naven: WheelMount[] = [];
  for (const z of assen) {
    for (const kant of [-1, 1]) {
      const naaf: WheelMount = { x: kant * a.x, y, z, front: z === a.front };
      if (a.scale) naaf.schaal = a.scale;
      naven.push(naaf);
    }
  }
  return naven;
});

const LOOPVLAK: Vec3 = [0.06, 0.06, 0.07];
const WANG: Vec3 = [0.1, 0.1, 0.11];

const WIEL_STANDAARD: PlainWheel = {
  stripe: [0.95, 0.85, 0.2],
  rim: [0.8, 0.81, 0.85],
  gaps: [0.16, 0.16, 0.18],
  hub: [0.95, 0.38, 0.05],
  spokes: 6,
};

const WIEL_KLEUREN = carTable((car) => car.plainWheel);

/** Steps around the tyre and the rim. */
const RONDJES = 24;
const NAAF_RONDJES = 10;
const ROND = 6.2832;

/** Half of the tyre's outline from the bead to the tread: radius, distance from the middle. */
const BAND: readonly (readonly [number, number])[] = [
  [0.27, 0.155],
  [0.33, 0.163],
  [0.35, 0.164],
  [0.395, 0.15],
  [WIEL_R, 0.11],
];

const punt = (r: number, x: number, a: number): Vec3 => [x, r * Math.cos(a), r * Math.sin(a)];

/** The face's normal, turned away from a point behind it. */
function naarBuiten(a: Vec3, b: Vec3, c: Vec3, achter: Vec3): Vec3 {
  const n = vlakNrm(a, b, c);
  return V3.dot(n, V3.sub(a, achter)) < 0 ? [-n[0], -n[1], -n[2]] : n;
}

/**
 * A whole wheel around its hub, axle along x, the same on both sides; 0.42 m in radius. It serves
 * where the detailed wheels can't be built.
 */
export const wheelMesh = metGlad((type: string): MeshData => {
  const k = eigen(WIEL_KLEUREN, type) ?? WIEL_STANDAARD;
  const m = leegMesh();
  const vier = (a: Vec3, b: Vec3, c: Vec3, d: Vec3, kleur: Vec3, achter: Vec3) =>
    push4(m, a, b, c, d, naarBuiten(a, b, c, achter), kleur);
  const drie = (a: Vec3, b: Vec3, c: Vec3, kleur: Vec3, achter: Vec3) =>
    push3(m, a, b, c, naarBuiten(a, b, c, achter), kleur);
  const hart: Vec3 = [0, 0, 0];
  const wangen = [WANG, k.stripe ?? WANG, WANG, LOOPVLAK];

  for (let i = 0; i < RONDJES; i++) {
    const a0 = (i / RONDJES) * ROND;
    const a1 = ((i + 1) / RONDJES) * ROND;
    const baan = (r0: number, x0: number, r1: number, x1: number, kleur: Vec3, achter: Vec3) =>
      vier(punt(r0, x0, a0), punt(r1, x1, a0), punt(r1, x1, a1), punt(r0, x0, a1), kleur, achter);
    for (const s of [-1, 1]) {
      for (let b = 0; b < BAND.length - 1; b++) {
        const [r0, x0] = BAND[b];
        const [r1, x1] = BAND[b + 1];
        baan(r0, s * x0, r1, s * x1, wangen[b], hart);
      }
      baan(0.27, s * 0.15, 0.24, s * 0.1, k.rim, [-0.5 * s, 0, 0]);
      const midden: Vec3 = [s * 0.1, 0, 0];
      drie(midden, punt(0.24, s * 0.1, a0), punt(0.24, s * 0.1, a1), k.gaps, [-s, 0, 0]);
    }
    baan(WIEL_R, -0.11, WIEL_R, 0.11, LOOPVLAK, hart);
  }

  for (const s of [-1, 1]) {
    const achter: Vec3 = [-s, 0, 0];
    for (let q = 0; q < k.spokes; q++) {
      const a = (q / k.spokes) * ROND;
      vier(
        punt(0.06, s * 0.125, a - 0.12),
        punt(0.06, s * 0.125, a + 0.12),
        punt(0.245, s * 0.105, a + 0.05),
        punt(0.245, s * 0.105, a - 0.05),
        k.rim,
        achter,
      );
    }
    for (let q = 0; q < NAAF_RONDJES; q++) {
      const a0 = (q / NAAF_RONDJES) * ROND;
      const a1 = ((q + 1) / NAAF_RONDJES) * ROND;
      const rand0 = punt(0.065, s * 0.125, a0);
      drie([s * 0.14, 0, 0], rand0, punt(0.065, s * 0.125, a1), k.hub, achter);
    }
  }
  return m;
}, 32);
