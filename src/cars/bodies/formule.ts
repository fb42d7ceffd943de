import { mixc, mulc, type Vec3 } from '../../core/math';
import { bol, doos } from '../../core/mesh';
import { type Bouw, CARBON, CARBON2, ZIJDEN } from '../bodyparts';
import { buis, type LoftSection, loft, prisma, type ZijPunt } from '../primitives';

const HELM: Vec3 = [0.98, 0.84, 0.12];
const VIZIER: Vec3 = [0.05, 0.06, 0.09];
const REGENLICHT: Vec3 = [1, 0.12, 0.08];
const SPIEGEL: Vec3 = [0.62, 0.66, 0.74];

/** Whether a face of a loft lies within `breedte` (rad) of the top. */
const nearTop = (hoek: number, breedte: number): boolean => Math.abs(hoek - Math.PI / 2) < breedte;

const NEUS: readonly LoftSection[] = [
  { z: -2, w: 0.14, h: 0.12, cy: 0.42 },
  { z: -1.65, w: 0.3, h: 0.2, cy: 0.46 },
  { z: -1.05, w: 0.5, h: 0.3, cy: 0.52, flat: 0.2 },
  { z: -0.4, w: 0.58, h: 0.32, cy: 0.52, flat: 0.2 },
  { z: 0.35, w: 0.52, h: 0.26, cy: 0.48, flat: 0.2 },
  { z: 1.05, w: 0.36, h: 0.18, cy: 0.43, flat: 0.22 },
  { z: 1.75, w: 0.22, h: 0.12, cy: 0.37 },
  { z: 2.32, w: 0.13, h: 0.075, cy: 0.31 },
  { z: 2.62, w: 0.055, h: 0.04, cy: 0.285, n: 2.4 },
];

const MOTORKAP: readonly LoftSection[] = [
  { z: -1.75, w: 0.06, h: 0.04, cy: 0.66 },
  { z: -1, w: 0.16, h: 0.14, cy: 0.84 },
  { z: -0.5, w: 0.19, h: 0.17, cy: 0.97 },
  { z: -0.26, w: 0.17, h: 0.12, cy: 1 },
];

const ZIJKAST: readonly LoftSection[] = [
  { z: -1.55, cx: 0.55, w: 0.06, h: 0.05, cy: 0.3 },
  { z: -1.15, cx: 0.62, w: 0.16, h: 0.1, cy: 0.32 },
  { z: -0.45, cx: 0.7, w: 0.27, h: 0.17, cy: 0.39, flat: 0.17 },
  { z: 0.3, cx: 0.72, w: 0.28, h: 0.19, cy: 0.42, flat: 0.17 },
  { z: 0.58, cx: 0.73, w: 0.24, h: 0.17, cy: 0.43, flat: 0.17 },
];

/** Open-wheel single-seater. Its wings belong to it: the workshop doesn't take them off. */
export function bouwFormule(b: Bouw): void {
  const { m, body } = b;
  const streep = mixc(body, [1, 1, 1], 0.82);
  const bodyDonker = mixc(body, [0, 0, 0], 0.35);
  /** A plate of a given thickness in the side view. */
  const plaat = (x: number, dik: number, punten: ZijPunt[], kleur: Vec3, zij = kleur) =>
    prisma(m, punten, x - dik, x + dik, kleur, zij);

  loft(
    m,
    NEUS,
    16,
    (hoek, k) => (k >= 3 && nearTop(hoek, 0.21) ? streep : k <= 1 ? CARBON2 : body),
    CARBON,
    body,
  );
  loft(m, MOTORKAP, 12, (hoek) => (nearTop(hoek, 0.27) ? streep : body), body, CARBON);
  plaat(
    0,
    0.02,
    [
      [-0.6, 1.1],
      [-1, 1.1],
      [-1.78, 1.1],
      [-1.78, 0.75],
      [-1, 0.9],
    ],
    body,
  );
  for (const s of ZIJDEN) {
    const kast = ZIJKAST.map((q) => ({ ...q, cx: s * (q.cx ?? 0) }));
    loft(
      m,
      kast,
      16,
      (hoek, k) =>
        k >= 2 && s * Math.cos(hoek) > 0.55 && Math.sin(hoek) < 0.1 ? bodyDonker : body,
      body,
      CARBON,
    );
  }
  vloer(b);
  cockpit(b);
  for (const s of ZIJDEN) {
    buis(
      m,
      [
        [0.46 * s, 0.72, 0.52],
        [0.6 * s, 0.84, 0.48],
      ],
      0.02,
      5,
      CARBON,
    );
    bol(m, 0.66 * s, 0.87, 0.47, 0.1, 0.045, 0.06, body, 8, 5);
    doos(m, 0.66 * s - 0.08, 0.84, 0.405, 0.66 * s + 0.08, 0.9, 0.412, SPIEGEL);
  }
  ophanging(b);
  voorvleugel(b);
  achtervleugel(b);
  doos(m, -0.06, 0.4, -2.06, 0.06, 0.48, -2, REGENLICHT);
  buis(
    m,
    [
      [0, 0.56, -1.9],
      [0, 0.57, -2.08],
    ],
    0.045,
    8,
    [0.32, 0.3, 0.3],
  );
  bol(m, 0, 0.57, -2.085, 0.03, 0.03, 0.006, [0.05, 0.05, 0.05], 8, 3);

  function vloer({ m }: Bouw): void {
    doos(m, -0.9, 0.12, -1.55, 0.9, 0.17, 0.7, CARBON, CARBON2);
    plaat(
      0,
      0.62,
      [
        [-1.55, 0.12],
        [-1.55, 0.17],
        [-2.05, 0.4],
        [-2.1, 0.36],
      ],
      CARBON,
      CARBON2,
    );
    for (const x of [-0.4, 0, 0.4]) {
      plaat(
        x,
        0.015,
        [
          [-1.55, 0.12],
          [-2.08, 0.38],
          [-2.08, 0.18],
        ],
        CARBON2,
      );
    }
    for (const s of ZIJDEN) {
      plaat(
        0.98 * s,
        0.015,
        [
          [0.62, 0.17],
          [0.95, 0.17],
          [0.85, 0.42],
          [0.66, 0.46],
        ],
        CARBON2,
      );
    }
  }

  function cockpit({ m }: Bouw): void {
    bol(m, 0, 0.77, 0.12, 0.3, 0.07, 0.42, CARBON, 12, 5);
    bol(m, 0, 0.92, -0.02, 0.165, 0.16, 0.18, HELM, 12, 8);
    bol(m, 0, 0.94, 0.05, 0.15, 0.06, 0.13, VIZIER, 12, 6);
    const halo = Array.from({ length: 11 }, (_, i): Vec3 => {
      const g = (-0.82 + (i / 10) * 1.64) * Math.PI;
      const y = i === 0 || i === 10 ? 0.84 : 1.06 - 0.16 * (g / Math.PI) ** 2;
      return [0.3 * Math.sin(g), y, 0.06 + 0.36 * Math.cos(g)];
    });
    buis(m, halo, 0.034, 6, CARBON);
    buis(
      m,
      [
        [0, 0.74, 0.62],
        [0, 0.92, 0.5],
        [0, 1.03, 0.42],
      ],
      0.04,
      6,
      CARBON,
    );
  }

  function ophanging({ m }: Bouw): void {
    const arm = (s: number, van: Vec3, naar: Vec3, r: number) =>
      buis(
        m,
        [
          [s * van[0], van[1], van[2]],
          [s * naar[0], naar[1], naar[2]],
        ],
        r,
        5,
        CARBON,
      );
    for (const s of ZIJDEN) {
      arm(s, [0.32, 0.5, 0.92], [0.94, 0.52, 1.15], 0.022);
      arm(s, [0.3, 0.5, 1.4], [0.94, 0.52, 1.15], 0.022);
      arm(s, [0.34, 0.28, 0.95], [0.94, 0.3, 1.15], 0.022);
      arm(s, [0.3, 0.28, 1.38], [0.94, 0.3, 1.15], 0.022);
      arm(s, [0.4, 0.56, -1.05], [0.94, 0.54, -1.3], 0.024);
      arm(s, [0.28, 0.52, -1.62], [0.94, 0.54, -1.3], 0.024);
      arm(s, [0.4, 0.26, -1.1], [0.94, 0.3, -1.3], 0.024);
      arm(s, [0.25, 0.3, -1.62], [0.94, 0.3, -1.3], 0.024);
    }
  }

  function voorvleugel({ m }: Bouw): void {
    const blad: ZijPunt[] = [
      [2.68, 0.16],
      [2.62, 0.2],
      [2.42, 0.21],
      [2.22, 0.25],
      [2.13, 0.28],
      [2.15, 0.245],
      [2.38, 0.16],
      [2.58, 0.13],
    ];
    plaat(0, 1.12, blad, CARBON, CARBON2);
    const flap: ZijPunt[] = [
      [2.3, 0.29],
      [2.18, 0.355],
      [2.08, 0.4],
      [2.1, 0.35],
      [2.22, 0.285],
    ];
    const eind: ZijPunt[] = [
      [2.72, 0.1],
      [2.72, 0.3],
      [2.3, 0.44],
      [2.02, 0.44],
      [2, 0.1],
    ];
    for (const s of ZIJDEN) {
      plaat(0.6 * s, 0.48, flap, body);
      plaat(1.13 * s, 0.02, eind, body, mulc(body, 0.88));
      plaat(
        0.09 * s,
        0.012,
        [
          [2.45, 0.2],
          [2.55, 0.29],
          [2.35, 0.32],
          [2.28, 0.22],
        ],
        CARBON,
      );
    }
  }

  function achtervleugel({ m }: Bouw): void {
    plaat(
      0,
      0.82,
      [
        [-1.82, 0.98],
        [-1.95, 1.02],
        [-2.18, 1],
        [-2.22, 0.97],
        [-2, 0.955],
      ],
      CARBON,
      CARBON2,
    );
    plaat(
      0,
      0.82,
      [
        [-1.86, 1.06],
        [-1.96, 1.13],
        [-2.12, 1.2],
        [-2.16, 1.17],
        [-2, 1.07],
      ],
      body,
      mulc(body, 0.88),
    );
    plaat(
      0,
      0.62,
      [
        [-1.9, 0.56],
        [-2, 0.59],
        [-2.16, 0.57],
        [-2, 0.545],
      ],
      CARBON,
    );
    for (const s of ZIJDEN) {
      const x = 0.84 * s;
      plaat(
        x,
        0.018,
        [
          [-1.72, 0.48],
          [-1.78, 1.24],
          [-2.28, 1.26],
          [-2.28, 0.44],
        ],
        body,
        mulc(body, 0.82),
      );
      plaat(
        x,
        0.022,
        [
          [-1.72, 0.48],
          [-1.74, 0.62],
          [-2.28, 0.6],
          [-2.28, 0.44],
        ],
        b.acc,
      );
    }
    plaat(
      0,
      0.025,
      [
        [-1.82, 0.55],
        [-1.86, 1],
        [-2.04, 0.98],
        [-2, 0.55],
      ],
      CARBON,
    );
  }
}
