import { chain } from '../../core/chain';
import { V3, type Vec3 } from '../../core/math';
import { leegMesh, type MeshData, metGlad, push3, push4, vlakNrm } from '../../core/mesh';
import type { WheelMount } from '../base/types';

/** Radius of an unscaled wheel (m). */
export const WIEL_R = 0.42;

/** Hubs of a car on four wheels: half track, front and rear axle, and how much larger the wheels are. */
interface Assen {
  x: number;
  voor: number;
  achter: number;
  schaal?: number;
  /** hub height, where it isn't just the wheel's radius */
  y?: number;
}

const STANDAARD: Assen = { x: 1.05, voor: 1.15, achter: -1.3 };

/** The body builders cut their wheel arches over these same places. */
const ASSEN: Readonly<Record<string, Assen>> = {
  rally: { x: 0.9, voor: 1.22, achter: -1.25 },
  gt: { x: 0.93, voor: 1.38, achter: -1.38 },
  hyper: { x: 0.96, voor: 1.42, achter: -1.45 },
  vulcano: { x: 0.93, voor: 1.45, achter: -1.35 },
  furia: { x: 0.97, voor: 1.45, achter: -1.42 },
  retro: { x: 0.86, voor: 1.3, achter: -1.3 },
  elektra: { x: 0.95, voor: 1.45, achter: -1.45 },
  audax: { x: 0.95, voor: 1.5, achter: -1.42 },
  bavaro: { x: 0.93, voor: 1.45, achter: -1.38 },
  skyrunner: { x: 0.93, voor: 1.38, achter: -1.32 },
  stallion: { x: 0.95, voor: 1.5, achter: -1.35 },
  volks: { x: 0.9, voor: 1.25, achter: -1.25 },
  tokai: { x: 0.88, voor: 1.25, achter: -1.2 },
  trail: { x: 0.98, voor: 1.35, achter: -1.35, schaal: 1.18 },
  divez: { x: 1.25, voor: 1.55, achter: -1.55, schaal: 2.3, y: 0.97 },
  brute: { x: 1.12, voor: 1.75, achter: -2.45, schaal: 1.35 },
};

/** The axle that only the six-wheeler has. */
const BRUTE_MIDDEN = -1.05;

/**
 * The wheel hubs of a car type, a new list each call: in pairs, -x before +x, the rearmost pair
 * first and the steered pair last. The race reads the sides from that order.
 */
export const carWheelMounts = chain((type: string): WheelMount[] => {
  const bouwwijze = type === 'devavi' ? 'furia' : type;
  const a = Object.hasOwn(ASSEN, bouwwijze) ? ASSEN[bouwwijze] : STANDAARD;
  const assen = bouwwijze === 'brute' ? [a.achter, BRUTE_MIDDEN, a.voor] : [a.achter, a.voor];
  const y = a.y ?? WIEL_R * (a.schaal ?? 1);
  const naven: WheelMount[] = [];
  for (const z of assen) {
    for (const kant of [-1, 1]) {
      const naaf: WheelMount = { x: kant * a.x, y, z, front: z === a.voor };
      if (a.schaal) naaf.schaal = a.schaal;
      naven.push(naaf);
    }
  }
  return naven;
});

interface WielKleuren {
  /** stripe on the sidewall; none when absent */
  ring?: Vec3;
  velg: Vec3;
  /** behind the spokes */
  bodem: Vec3;
  naaf: Vec3;
  spaken: number;
}

const LOOPVLAK: Vec3 = [0.06, 0.06, 0.07];
const WANG: Vec3 = [0.1, 0.1, 0.11];

const WIEL_STANDAARD: WielKleuren = {
  ring: [0.95, 0.85, 0.2],
  velg: [0.8, 0.81, 0.85],
  bodem: [0.16, 0.16, 0.18],
  naaf: [0.95, 0.38, 0.05],
  spaken: 6,
};

const WIEL_KLEUREN: Readonly<Record<string, WielKleuren>> = {
  rally: {
    velg: [0.95, 0.95, 0.92],
    bodem: [0.55, 0.55, 0.55],
    naaf: [0.2, 0.2, 0.22],
    spaken: 8,
  },
  gt: {
    ring: [0.85, 0.15, 0.12],
    velg: [0.22, 0.23, 0.26],
    bodem: [0.08, 0.08, 0.09],
    naaf: [0.9, 0.7, 0.2],
    spaken: 5,
  },
  hyper: {
    ring: [1, 0.42, 0],
    velg: [0.12, 0.12, 0.14],
    bodem: [0.05, 0.05, 0.06],
    naaf: [1, 0.42, 0],
    spaken: 10,
  },
  divez: {
    ring: [0.9, 0.9, 0.9],
    velg: [0.75, 0.76, 0.8],
    bodem: [0.1, 0.1, 0.11],
    naaf: [1, 0.45, 0.05],
    spaken: 8,
  },
  vulcano: {
    velg: [0.85, 0.86, 0.9],
    bodem: [0.15, 0.15, 0.17],
    naaf: [0.95, 0.8, 0.2],
    spaken: 5,
  },
  furia: {
    ring: [0.95, 0.75, 0.1],
    velg: [0.1, 0.1, 0.12],
    bodem: [0.04, 0.04, 0.05],
    naaf: [0.95, 0.75, 0.1],
    spaken: 10,
  },
  retro: {
    ring: [0.92, 0.92, 0.9],
    velg: [0.88, 0.89, 0.92],
    bodem: [0.5, 0.5, 0.52],
    naaf: [0.85, 0.86, 0.9],
    spaken: 12,
  },
  elektra: {
    ring: [0.3, 0.9, 1],
    velg: [0.9, 0.92, 0.95],
    bodem: [0.08, 0.08, 0.1],
    naaf: [0.3, 0.9, 1],
    spaken: 6,
  },
};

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
  const k = Object.hasOwn(WIEL_KLEUREN, type) ? WIEL_KLEUREN[type] : WIEL_STANDAARD;
  const m = leegMesh();
  const vier = (a: Vec3, b: Vec3, c: Vec3, d: Vec3, kleur: Vec3, achter: Vec3) =>
    push4(m, a, b, c, d, naarBuiten(a, b, c, achter), kleur);
  const drie = (a: Vec3, b: Vec3, c: Vec3, kleur: Vec3, achter: Vec3) =>
    push3(m, a, b, c, naarBuiten(a, b, c, achter), kleur);
  const hart: Vec3 = [0, 0, 0];
  const wangen = [WANG, k.ring ?? WANG, WANG, LOOPVLAK];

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
      baan(0.27, s * 0.15, 0.24, s * 0.1, k.velg, [-0.5 * s, 0, 0]);
      const midden: Vec3 = [s * 0.1, 0, 0];
      drie(midden, punt(0.24, s * 0.1, a0), punt(0.24, s * 0.1, a1), k.bodem, [-s, 0, 0]);
    }
    baan(WIEL_R, -0.11, WIEL_R, 0.11, LOOPVLAK, hart);
  }

  for (const s of [-1, 1]) {
    const achter: Vec3 = [-s, 0, 0];
    for (let q = 0; q < k.spaken; q++) {
      const a = (q / k.spaken) * ROND;
      vier(
        punt(0.06, s * 0.125, a - 0.12),
        punt(0.06, s * 0.125, a + 0.12),
        punt(0.245, s * 0.105, a + 0.05),
        punt(0.245, s * 0.105, a - 0.05),
        k.velg,
        achter,
      );
    }
    for (let q = 0; q < NAAF_RONDJES; q++) {
      const a0 = (q / NAAF_RONDJES) * ROND;
      const a1 = ((q + 1) / NAAF_RONDJES) * ROND;
      const rand0 = punt(0.065, s * 0.125, a0);
      drie([s * 0.14, 0, 0], rand0, punt(0.065, s * 0.125, a1), k.naaf, achter);
    }
  }
  return m;
}, 32);
