// biome-ignore-all format: tables of points read best in pairs
/** Open-wheel single-seater. Its wings belong to it: the workshop doesn't take them off. */
import { mixc, mulc, type Vec3 } from '../../core/base/math';
import { bol, doos } from '../../core/shapes/mesh';
import { CARBON, CARBON2, type CarBuild, DEEP_BLACK, SIDES } from '../body/bodyparts';
import { type BladeSection, buis, type LoftSection, loft, prisma, refineLoft, type SidePoint, wingBlade } from '../body/primitives';

const HELMET: Vec3 = [0.98, 0.84, 0.12];
const VISOR: Vec3 = [0.05, 0.06, 0.09];
const RAIN_LIGHT: Vec3 = [1.6, 0.12, 0.08];
const MIRROR: Vec3 = [0.62, 0.66, 0.74];

/** Whether a face of a loft lies within `width` (rad) of the top. */
const nearTop = (angle: number, width: number): boolean => Math.abs(angle - Math.PI / 2) < width;

/**
 * Sections run from the tail to the tip in rising z. The body is widest at z = -0.4, around the
 * cockpit, and its centre sinks from 0.52 there to 0.282 at the tip.
 */
const NOSE: readonly LoftSection[] = [
  { z: -2, w: 0.14, h: 0.12, cy: 0.42 },
  { z: -1.65, w: 0.3, h: 0.2, cy: 0.46 },
  { z: -1.05, w: 0.5, h: 0.3, cy: 0.52, flat: 0.2 },
  { z: -0.4, w: 0.56, h: 0.32, cy: 0.52, flat: 0.2 },
  { z: 0.35, w: 0.48, h: 0.27, cy: 0.49, flat: 0.2 },
  { z: 1.05, w: 0.33, h: 0.19, cy: 0.44, flat: 0.24 },
  { z: 1.75, w: 0.21, h: 0.12, cy: 0.38 },
  { z: 2.32, w: 0.13, h: 0.075, cy: 0.31 },
  { z: 2.56, w: 0.085, h: 0.05, cy: 0.288, n: 2.6 },
  { z: 2.62, w: 0.045, h: 0.03, cy: 0.282, n: 2.4 },
];

const ENGINE_COVER: readonly LoftSection[] = [
  { z: -1.85, w: 0.05, h: 0.05, cy: 0.6 },
  { z: -1.4, w: 0.12, h: 0.13, cy: 0.7 },
  { z: -1, w: 0.19, h: 0.2, cy: 0.8 },
  { z: -0.5, w: 0.2, h: 0.24, cy: 0.91 },
  { z: -0.28, w: 0.15, h: 0.15, cy: 1.01, n: 2.6 },
];

/**
 * Written for the +x side; buildFormule makes the other one by turning the sign of cx.
 */
const SIDEPOD: readonly LoftSection[] = [
  { z: -1.6, cx: 0.42, w: 0.06, h: 0.06, cy: 0.32 },
  { z: -1.15, cx: 0.56, w: 0.16, h: 0.12, cy: 0.35, flat: 0.18 },
  { z: -0.45, cx: 0.67, w: 0.27, h: 0.2, cy: 0.42, flat: 0.18 },
  { z: 0.3, cx: 0.7, w: 0.28, h: 0.2, cy: 0.46, flat: 0.2 },
  { z: 0.58, cx: 0.71, w: 0.25, h: 0.17, cy: 0.48, flat: 0.22 },
];

/** A plate in the side view, `thickness` to either side of x. */
const endPlate = (b: CarBuild, x: number, thickness: number, points: readonly SidePoint[], colour: Vec3, side = colour): void =>
  prisma(b.m, points, x - thickness, x + thickness, colour, side);

/**
 * Builds straight into the mesh of b, without the beginCar and klaar that the closed bodies use.
 * The helpers share nothing but b, and none reads what another has built, so each part can be
 * changed by itself. Their places do have to agree by number, such as the wing blades with their
 * end plates.
 */
export function buildFormule(b: CarBuild): void {
  const { m, body } = b;
  const stripe = mixc(body, [1, 1, 1], 0.82);
  const bodyDark = mixc(body, [0, 0, 0], 0.35);
  const nose = refineLoft(NOSE, 44);
  // The colour function gets a section number k, which counts in the refined list. It must
  // therefore look up z in nose and not in NOSE, which has just ten sections. Behind z = -1.5 all
  // is carbon; the stripe needs z above 0.6 and an angle within 0.2 rad of the top.
  loft(m, nose, 32, (angle, k) => {
    if (nose[k].z < -1.5) return CARBON2;
    return nose[k].z > 0.6 && nearTop(angle, 0.2) ? stripe : body;
  }, CARBON, body);
  loft(m, refineLoft(ENGINE_COVER, 24), 24, (angle) => (nearTop(angle, 0.2) ? stripe : body), body, DEEP_BLACK);
  endPlate(b, 0, 0.012, [[-0.5, 1.12], [-0.8, 1.16], [-1.72, 1.12], [-1.8, 0.72], [-1.2, 0.82]], body);
  for (const s of SIDES) {
    // The spread makes new sections, so SIDEPOD itself stays as it is for the second side.
    const cabinet = refineLoft(SIDEPOD.map((q) => ({ ...q, cx: s * (q.cx ?? 0) })), 26);
    // Multiplying the cosine by s makes the test mean outward on both sides. At s = -1 and angle
    // pi it gives 1, and with a sine of 0 that face turns dark. Upper and inner faces keep the
    // body colour.
    loft(m, cabinet, 28, (angle, k) =>
      cabinet[k].z > -0.6 && s * Math.cos(angle) > 0.3 && Math.sin(angle) < 0.05 ? bodyDark : body, body, DEEP_BLACK);
  }
  addFloor(b);
  cockpit(b);
  addSuspension(b);
  addFrontWing(b);
  addRearWing(b);
  doos(m, -0.05, 0.4, -2.1, 0.05, 0.5, -2.02, RAIN_LIGHT);
  buis(m, [[0, 0.56, -1.8], [0, 0.57, -2.06]], 0.05, 16, [0.32, 0.3, 0.3]);
  // A near-black disc over the end of the exhaust. It is 0.044 against the pipe's 0.05, so a metal
  // rim stays visible.
  bol(m, 0, 0.57, -2.058, 0.044, 0.044, 0.008, [0.015, 0.015, 0.015], 14, 4);
}

function addFloor(b: CarBuild): void {
  doos(b.m, -0.86, 0.12, -1.5, 0.86, 0.16, 0.62, CARBON, CARBON2);
  // With 0.62 to either side, this plate becomes a floor 1.24 wide that climbs to the tail. It
  // begins at z = -1.45, 0.05 inside the flat floor, so there is no gap.
  endPlate(b, 0, 0.62, [[-1.45, 0.12], [-1.45, 0.16], [-1.9, 0.3], [-2.08, 0.42], [-2.1, 0.38], [-1.9, 0.26]], CARBON, CARBON2);
  for (const x of [-0.6, -0.3, 0.3, 0.6]) endPlate(b, x, 0.01, [[-1.55, 0.13], [-2.1, 0.4], [-2.1, 0.2]], CARBON2);
  for (const s of SIDES) {
    endPlate(b, 0.84 * s, 0.012, [[0.5, 0.14], [0.98, 0.14], [0.94, 0.36], [0.72, 0.46], [0.56, 0.4]], CARBON2);
    endPlate(b, 0.74 * s, 0.01, [[0.6, 0.14], [1.02, 0.14], [0.98, 0.3], [0.7, 0.38]], CARBON2);
  }
}

function cockpit({ m, body }: CarBuild): void {
  // The cockpit opening is a flat dark ball laid over the body; nothing is cut out.
  bol(m, 0, 0.76, 0.14, 0.27, 0.075, 0.46, DEEP_BLACK, 24, 8);
  // Padded head rest around the helmet.
  buis(m, [[0.22, 0.82, 0.2], [0.24, 0.85, -0.08], [0.14, 0.88, -0.26], [-0.14, 0.88, -0.26], [-0.24, 0.85, -0.08], [-0.22, 0.82, 0.2]], 0.06, 10, body);
  bol(m, 0, 0.93, 0, 0.145, 0.155, 0.17, HELMET, 24, 14);
  // The visor is narrower than the helmet, 0.135 against 0.145, but reaches z = 0.185 where the
  // helmet ends at 0.17. It therefore comes through at the front and stays hidden at the sides.
  bol(m, 0, 0.945, 0.045, 0.135, 0.05, 0.14, VISOR, 24, 8);
  // Goes round from -0.8 pi to 0.8 pi and leaves the back open. Point 12 has g = 0 and is the
  // front, at (0, 1.08, 0.46).
  const halo = Array.from({ length: 25 }, (_, i): Vec3 => {
    const g = (-0.8 + (i / 24) * 1.6) * Math.PI;
    // Stays 0 up to 0.62 pi and grows to 1 at the ends. Squared, it bends the last part down
    // smoothly, to a height of 1.08 - 0.064 - 0.16 = 0.856.
    const end = Math.max(0, Math.abs(g) / Math.PI - 0.62) / 0.18;
    return [0.3 * Math.sin(g), 1.08 - 0.1 * (g / Math.PI) ** 2 - 0.16 * end * end, 0.08 + 0.38 * Math.cos(g)];
  });
  buis(m, halo, 0.03, 10, CARBON);
  buis(m, [[0, 0.7, 0.7], [0, 0.9, 0.56], [0, 1.07, 0.45]], 0.026, 10, CARBON);
  for (const s of SIDES) {
    buis(m, [[0.36 * s, 0.7, 0.5], [0.6 * s, 0.8, 0.48]], 0.014, 8, CARBON);
    bol(m, 0.66 * s, 0.83, 0.48, 0.1, 0.045, 0.06, body, 16, 8);
    // The glass lies around z = 0.42, the rear face of the housing (0.48 - 0.06), so it looks back
    // at the driver.
    doos(m, 0.66 * s - 0.08, 0.8, 0.418, 0.66 * s + 0.08, 0.86, 0.424, MIRROR);
  }
}

/** Wishbones and push rods toward the hubs. */
function addSuspension({ m }: CarBuild): void {
  // Listed for the +x side. Outer ends meet at z = 1.15 in front and -1.3 behind; the upper and
  // lower arms reach the wheel at 0.54 and 0.3, 0.12 above and below 0.42.
  const arms: readonly (readonly [Vec3, Vec3])[] = [
    [[0.26, 0.52, 0.9], [0.96, 0.54, 1.15]], [[0.22, 0.5, 1.42], [0.96, 0.54, 1.15]],
    [[0.26, 0.28, 0.92], [0.96, 0.3, 1.15]], [[0.2, 0.3, 1.4], [0.96, 0.3, 1.15]],
    [[0.24, 0.56, 1.12], [0.94, 0.32, 1.15]],
    [[0.36, 0.56, -1.05], [0.96, 0.54, -1.3]], [[0.22, 0.52, -1.66], [0.96, 0.54, -1.3]],
    [[0.36, 0.26, -1.08], [0.96, 0.3, -1.3]], [[0.2, 0.3, -1.66], [0.96, 0.3, -1.3]],
    [[0.2, 0.42, -1.34], [0.96, 0.42, -1.3]],
  ];
  for (const s of SIDES) {
    for (const [from, to] of arms) {
      buis(m, [[s * from[0], from[1], from[2]], [s * to[0], to[1], to[2]]], 0.017, 8, CARBON);
    }
  }
}

function addFrontWing(b: CarBuild): void {
  const { m, body } = b;
  /** One element: swept back toward the ends, its middle raised under the nose. */
  const element = (z: number, y: number, chord: number, angle: number, from: number, colour: Vec3) => {
    // With from at 0 the element is one blade from tip to tip, drawn once. Above 0 it leaves the
    // middle free and is drawn as two halves.
    for (const s of from > 0 ? SIDES : [1]) {
      const end = 1.1;
      const sections = Array.from({ length: 13 }, (_, i): BladeSection => {
        // For from = 0 it runs from -1.1 to 1.1, with i = 6 in the centre; for 0.16 it runs from
        // 0.16 to 1.1.
        const x = (from > 0 ? from : -end) + ((end - (from > 0 ? from : -end)) * i) / 12;
        const u = Math.abs(x) / end;
        // 1 in the centre and 0 from a third of the half span outward, about x = 0.37. The max is
        // needed because squaring a negative value would raise the tips again.
        const middle = Math.max(0, 1 - u * 3) ** 2;
        return { x: s * x, z: z - 0.16 * u * u, y: y + 0.05 * middle, chord, hoek: angle * (1 - 0.5 * middle) };
      });
      wingBlade(m, sections, colour);
    }
  };
  // From here each element lies further back and higher than the one before, with a shorter chord
  // and a steeper angle.
  element(2.66, 0.145, 0.3, 0.1, 0, CARBON);
  element(2.42, 0.19, 0.2, 0.32, 0.16, body);
  element(2.27, 0.255, 0.16, 0.5, 0.16, CARBON);
  element(2.15, 0.33, 0.13, 0.65, 0.16, body);
  for (const s of SIDES) {
    // Covers x from 1.096 to 1.124, so the blade ends at 1.1 disappear into it.
    endPlate(b, 1.11 * s, 0.014, [[2.62, 0.1], [2.6, 0.2], [2.3, 0.36], [2.0, 0.44], [1.92, 0.42], [1.92, 0.1]], body, mulc(body, 0.88));
    endPlate(b, 0.1 * s, 0.01, [[2.3, 0.2], [2.56, 0.19], [2.5, 0.28], [2.28, 0.34]], CARBON);
  }
}

function addRearWing(b: CarBuild): void {
  const { m, body } = b;
  const element = (z: number, y: number, chord: number, hoek: number, half: number, colour: Vec3) =>
    wingBlade(m, Array.from({ length: 9 }, (_, i): BladeSection => {
      const x = -half + (half * i) / 4;
      // The curve adds 0.05 in the centre and nothing at the tips, and the last term takes 0.05
      // off again. So y is the height in the centre, and the tips hang 0.05 lower: 1.03 becomes
      // 0.98.
      return { x, z, y: y + 0.05 * (1 - (x / half) ** 2) - 0.05, chord, hoek };
    }), colour);
  element(-1.8, 1.03, 0.34, 0.14, 0.82, CARBON);
  element(-2.06, 1.11, 0.2, 0.5, 0.82, body);
  element(-1.92, 0.58, 0.22, 0.2, 0.62, CARBON);
  for (const s of SIDES) {
    const x = 0.83 * s;
    endPlate(b, x, 0.016, [[-1.72, 0.7], [-1.74, 1.16], [-1.8, 1.24], [-2.28, 1.26], [-2.3, 1.2], [-2.28, 0.62], [-2.1, 0.46], [-1.86, 0.46]], body, mulc(body, 0.82));
    // Same x as the plate before it but 0.004 thicker on each side, so the accent colour stands in
    // front of the body colour and the two faces don't coincide.
    endPlate(b, x, 0.02, [[-1.8, 0.58], [-2.28, 0.7], [-2.28, 0.62], [-2.1, 0.46], [-1.86, 0.46]], b.acc);
  }
  endPlate(b, 0, 0.014, [[-1.82, 0.55], [-1.9, 1], [-2.04, 1], [-2, 0.55]], CARBON);
}
