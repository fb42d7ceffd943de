// biome-ignore-all format: tables of points read best in pairs
/** Monster truck: a pick-up lifted onto a frame with orange shock absorbers and man-high wheels. */
import { mixc, type Vec3 } from '../../core/base/math';
import { bol, doos } from '../../core/shapes/mesh';
import type { BodyDef } from '../body/bodygen';
import { AMBER, archTrims, beginCar, type CarBuild, GRILLE, handle, klaar, naad, patch, SIDES, sideBoxes, trimStrip } from '../body/bodyparts';
import { cutWindows } from '../body/glass';
import { buis } from '../body/primitives';
import { repaint } from '../body/skin';

const BLACK: Vec3 = [0.04, 0.04, 0.042];
const STEEL: Vec3 = [0.55, 0.56, 0.6];
const ORANGE: Vec3 = [1, 0.45, 0.05];
const LED: Vec3 = [2.4, 2.3, 2];
const RED: Vec3 = [1.4, 0.1, 0.08];
/** Hub height and axles of the giant wheels. */
const HUB_HEIGHT = 0.97;
/**
 * Feeds both the wheel places in DIVEZ and the axles, links and shock absorbers, so changing a
 * number here moves them together.
 */
const AXLES = [1.55, -1.55];

/**
 * The underside lies near 1.35, well above the hubs at 0.97, and that opens the space in which the
 * frame is built. The r of 1.03 reaches up to 2.0, just below the gordel of 2.06.
 */
const DIVEZ: BodyDef = {
  z0: -2.4, z1: 2.46,
  breed: [[-2.4, 0.92], [-0.7, 0.94], [0.9, 0.94], [2.46, 0.9]],
  bodem: [[-2.4, 1.36], [2, 1.34], [2.46, 1.26]],
  gordel: [[-2.4, 2.06], [0.9, 2.06], [2.46, 1.96]],
  dak: [[-2.4, 2.09], [-0.86, 2.1], [-0.8, 2.16], [-0.72, 2.68], [-0.6, 2.77], [0.3, 2.78], [0.46, 2.72], [0.96, 2.2], [1.06, 2.14], [2.2, 2.1], [2.46, 2.02]],
  heup: 0, heupH: 0, heupLang: 0.9,
  cabine: [-0.76, 0.95], kapBreed: 0.84, dek: 0.02,
  nKap: 7, nCab: 6, nOnder: 6, inval: 0.04, taille: 0.45,
  neusR: 0.14, neusW: 0.88, staartR: 0.08, staartW: 0.94,
  noseHood: 0.05, noseChin: 0.1, tailHood: 0.01, tailChin: 0.04,
  bol: 0.08, fender: 0.06, coverage: -0.02,
  wielen: AXLES.map((z) => ({ z, y: HUB_HEIGHT, x: 1.25, r: 1.03 })),
  crease: 24, angular: true,
};

/**
 * Works in two stages: the pick-up body up to klaar, then frame, axles, bumpers and roll bar,
 * added as plain boxes, tubes and balls.
 */
export function bouwDivez(b: CarBuild): void {
  const c = beginCar(b, DIVEZ);
  // Nothing from the workshop fits it: it hands out no shape.
  delete c.m.vorm;
  // The delete takes away a property of c.m and not the shape itself; c.vorm still answers for the
  // grille bars.
  const L = c.vorm;
  cutWindows(c, {
    voor: [0.46, 0.94], achter: [-0.64, -0.78], rearY: 2.26,
    frontPillar: [[0.88, 2.08], [0.4, 2.66]], rearPillar: [[-0.74, 2.06], [-0.66, 2.68]], stijl: [0.06, 0.09], windowX: [0.72, 0.6],
    boven: 0.82, onder: 0.05,
  });
  const stripe = mixc(b.body, [1, 1, 1], 0.82);
  // The first two tests can both be positive only between y - 0.04 and y, plus 0.02 q.p[2]. That
  // makes bands 0.04 high that climb slightly toward the nose: at q.p[2] = 0 they cover 1.82 to
  // 1.86 and 1.75 to 1.79, with 0.03 of paint between them.
  for (const y of [1.86, 1.79]) repaint(c.huid, [(q) => q.p[1] - y + 0.04 - 0.02 * q.p[2], (q) => y + 0.02 * q.p[2] - q.p[1], (q) => -1 - q.s, (q) => q.n[0] - 0.4], 'trim', stripe);
  patch(c, 'boven', [[-0.1, -2.3], [0.78, -2.3], [0.78, -0.92], [-0.1, -0.92]], { kleur: BLACK, diep: 0.32, wand: BLACK });

  patch(c, 'voor', [[-0.1, 1.56], [0.46, 1.56], [0.46, 1.92], [-0.1, 1.92]], { kleur: GRILLE, rond: 0.03, diep: 0.05, rand: STEEL, randDik: 0.02 });
  // Each bar reads the nose at its own height, so the three follow its slope and stay inside the
  // 0.05 deep grille.
  for (const y of [1.64, 1.74, 1.84]) doos(c.m, -0.45, y - 0.014, L.voorZ(0, y) - 0.045, 0.45, y + 0.014, L.voorZ(0, y) - 0.006, STEEL);
  patch(c, 'voor', [[0.54, 1.7], [0.86, 1.72], [0.86, 1.92], [0.54, 1.92]], { kleur: BLACK, rond: 0.03, diep: 0.02, rand: STEEL });
  trimStrip(c, 'voor', [[0.58, 1.84], [0.82, 1.845]], 0.09, LED);
  trimStrip(c, 'voor', [[0.58, 1.745], [0.82, 1.755]], 0.03, AMBER);
  naad(c, 'zij', [[0.72, 1.4], [0.76, 2.08]]);
  naad(c, 'zij', [[-0.6, 1.4], [-0.62, 2.08]]);
  handle(c, -0.44, 1.96);
  patch(c, 'achter', [[0.7, 1.66], [0.86, 1.66], [0.86, 1.98], [0.7, 1.98]], { kleur: BLACK, diep: 0.01 });
  trimStrip(c, 'achter', [[0.78, 1.69], [0.78, 1.95]], 0.11, RED);
  naad(c, 'achter', [[-0.1, 1.46], [0.64, 1.46], [0.64, 2.08]]);
  archTrims(c, BLACK, 0.03, 0.07);
  // All patches, seams and strips come before this call. What follows adds separate solids and no
  // longer cuts or paints the skin.
  klaar(c);

  // Frame, axles, links and two pairs of shock absorbers for every axle.
  sideBoxes(c, [0.35, 0.55], [0.98, 1.16], [-2.3, 2.3], BLACK);
  for (const z of [-2.2, -0.7, 0.7, 2.2]) doos(c.m, -0.5, 1.0, z - 0.06, 0.5, 1.12, z + 0.06, BLACK);
  // These posts join body and frame: they start at 1.1, inside the rails that end at 1.16, and
  // rise to 1.42, past the underside of the body.
  sideBoxes(c, [0.36, 0.54], [1.1, 1.42], [-0.9, -0.76], BLACK);
  sideBoxes(c, [0.36, 0.54], [1.1, 1.42], [0.76, 0.9], BLACK);
  for (const z of AXLES) {
    buis(c.m, [[-1.1, HUB_HEIGHT, z], [1.1, HUB_HEIGHT, z]], 0.1, 14, STEEL);
    bol(c.m, 0, HUB_HEIGHT, z, 0.22, 0.2, 0.22, BLACK, 20, 12);
    for (const s of SIDES) {
      // Taking off the sign of z times 0.95 points the link to the middle of the car on both
      // axles: 1.55 gives 0.6 and -1.55 gives -0.6. Its end lies within the frame rail.
      buis(c.m, [[s * 0.62, HUB_HEIGHT - 0.06, z], [s * 0.46, 1.0, z - Math.sign(z) * 0.95]], 0.035, 10, STEEL);
      for (const dz of [-0.22, 0.22]) {
        // The top keeps 0.4 of the offset, so a pair leans together: on the front axle the feet
        // stand at z = 1.33 and 1.77, the tops at 1.462 and 1.638.
        const [foot, top]: Vec3[] = [[s * 0.62, HUB_HEIGHT + 0.05, z + dz], [s * 0.66, 1.62, z + 0.4 * dz]];
        buis(c.m, [foot, top], 0.03, 10, STEEL);
        // The thick orange part covers the stretch from 0.22 to 0.9 of the rod and leaves steel
        // showing at both ends.
        buis(c.m, [mixc(foot, top, 0.22), mixc(foot, top, 0.9)], 0.066, 14, ORANGE);
      }
    }
  }
  doos(c.m, -0.7, 1.0, 2.36, 0.7, 1.24, 2.54, STEEL, BLACK);
  doos(c.m, -0.8, 1.0, -2.46, 0.8, 1.24, -2.28, STEEL, BLACK);
  // Each side draws half of the bar, and the halves meet at x = 0.
  for (const s of SIDES) buis(c.m, [[s * 0.5, 1.2, 2.5], [s * 0.5, 1.48, 2.56], [0, 1.48, 2.58]], 0.04, 12, BLACK);

  // Roll bar in the bed and lamps on the roof.
  buis(c.m, [[-0.74, 2.0, -1.04], [-0.7, 2.84, -1.0], [-0.55, 2.92, -1.0], [0.55, 2.92, -1.0], [0.7, 2.84, -1.0], [0.74, 2.0, -1.04]], 0.045, 12, BLACK);
  for (const s of SIDES) buis(c.m, [[s * 0.68, 2.84, -1.02], [s * 0.72, 1.98, -1.9]], 0.036, 12, BLACK);
  for (const x of [-0.5, -0.3, -0.1, 0.1, 0.3, 0.5]) {
    bol(c.m, x, 3.01, -0.99, 0.09, 0.09, 0.05, BLACK, 16, 8);
    // Smaller than its black housing and set 0.04 further forward, so the light shows in front
    // with a dark rim around it.
    bol(c.m, x, 3.01, -0.95, 0.074, 0.074, 0.022, LED, 16, 6);
  }
}
