// biome-ignore-all format: tables of points read best in pairs
/** Six-wheeled off-roader: square cab, open bed with a roll bar and a spare wheel, snorkel and winch. */
import type { Vec3 } from '../../core/base/math';
import { bol, doos } from '../../core/shapes/mesh';
import type { BodyDef } from '../body/bodygen';
import { AMBER, archTrims, beginCar, type CarBuild, chassis, GRILLE, handle, klaar, mirrors, naad, patch, ringBuis, roundLamp, SIDES, sideBoxes, spareWheel, trimStrip } from '../body/bodyparts';
import { cutWindows } from '../body/glass';
import { buis } from '../body/primitives';

const BLACK: Vec3 = [0.035, 0.035, 0.037];
const STEEL: Vec3 = [0.45, 0.46, 0.5];
const LAMP: Vec3 = [1.9, 1.85, 1.6];
const RED: Vec3 = [1.6, 0.08, 0.06];
const CARGO_FLOOR: Vec3 = [0.09, 0.09, 0.1];
/** The wheels are this much larger than those of a road car. */
const WHEEL_SCALE = 1.35;

/**
 * A wheel of 0.42 x 1.35 = 0.567 has its hub at that same height, so it just touches the ground.
 * The r of 0.652 adds 0.085 of room around it. The rear axles are 1.4 apart, so their two circles
 * of 0.652 leave about 0.1 between them.
 */
const BRUTE: BodyDef = {
  z0: -3.25, z1: 2.68,
  breed: [[-3.25, 0.98], [-3, 1], [2.4, 1], [2.68, 0.95]],
  bodem: [[-3.25, 0.78], [2.68, 0.78]],
  gordel: [[-3.25, 1.48], [2, 1.48], [2.68, 1.4]],
  dak: [[-3.25, 1.52], [-1.12, 1.52], [-1.04, 1.6], [-0.96, 2.22], [-0.86, 2.27], [0.5, 2.28], [0.66, 2.24], [1.0, 1.68], [1.08, 1.6], [2.3, 1.56], [2.68, 1.46]],
  heup: 0.3, heupH: 0, heupLang: 0.5,
  cabine: [-1.0, 1], kapBreed: 0.93, dek: 0.02,
  nKap: 9, nCab: 8, nOnder: 8, inval: 0.025, taille: 0.4,
  neusR: 0.1, neusW: 0.93, staartR: 0.06, staartW: 0.96,
  noseHood: 0.04, noseChin: 0.03, tailHood: 0.01, tailChin: 0.02,
  bol: 0.04, fender: 0.03,
  wielen: [1.75, -1.05, -2.45].map((z) => ({ z, y: 0.42 * WHEEL_SCALE, x: 1.12, r: 0.42 * WHEEL_SCALE + 0.085 })),
  crease: 24, angular: true,
};

/**
 * The painted surface details come first, then bed, roof, bumpers and underside as loose boxes and
 * tubes. Fixed heights go with the flat parts of the body; c.vorm gives the places where it slopes
 * or curves.
 */
export function bouwBrute(b: CarBuild): void {
  const c = beginCar(b, BRUTE);
  const L = c.vorm;
  cutWindows(c, {
    voor: [0.66, 0.98], achter: [-0.82, -0.99], rearY: 1.74,
    frontPillar: [[0.92, 1.52], [0.6, 2.14]], rearPillar: [[-0.92, 1.5], [-0.86, 2.16]], stijl: [0.05, 0.08], windowX: [0.8, 0.66],
    between: [[-0.08, -0.08, 0.1]], boven: 0.82, onder: 0.07, betweenColour: c.body,
  });
  // Sunk 0.3 below the bed's top of 1.52, so its floor lies near 1.22. It stops at z = -1.14, just
  // before dak begins to climb to the cab at -1.12.
  patch(c, 'boven', [[-0.1, -3.14], [0.86, -3.14], [0.86, -1.14], [-0.1, -1.14]], { kleur: CARGO_FLOOR, diep: 0.3, wand: CARGO_FLOOR });

  patch(c, 'voor', [[-0.1, 1.12], [0.46, 1.12], [0.46, 1.42], [-0.1, 1.42]], { kleur: GRILLE, rond: 0.03, diep: 0.05, rand: STEEL, randDik: 0.02 });
  // The grille is 0.05 deep and the bars fill it from 0.045 to 0.004 behind the skin, so they
  // neither touch its floor nor stick out. One reading at the middle keeps all seven in one plane.
  for (const x of [-0.36, -0.24, -0.12, 0, 0.12, 0.24, 0.36]) doos(c.m, x - 0.02, 1.13, L.voorZ(0, 1.3) - 0.045, x + 0.02, 1.41, L.voorZ(0, 1.3) - 0.004, BLACK);
  roundLamp(c, 'voor', 0.7, 1.27, 0.13, LAMP, BLACK);
  for (const s of SIDES) {
    // The ring is 0.005 wider than the lamp of 0.13 and stands 0.004 in front of the nose surface.
    ringBuis(c, s * 0.7, 1.27, L.voorZ(0.7, 1.27) + 0.004, 0.135, STEEL, 0.012);
    bol(c.m, s * 0.86, L.bovenY(0.86, 2.42) + 0.02, 2.42, 0.05, 0.035, 0.07, AMBER, 12, 6);
  }
  naad(c, 'zij', [[0.9, 0.84], [0.9, 1.5]]);
  naad(c, 'zij', [[-0.08, 0.84], [-0.08, 1.5]]);
  naad(c, 'zij', [[-0.94, 1.2], [-0.94, 1.5]]);
  for (const z of [0.06, -0.78]) handle(c, z, 1.34);
  naad(c, 'boven', [[0.72, 1.16], [0.72, 2.6]]);
  patch(c, 'boven', [[0.14, 1.3], [0.5, 1.3], [0.5, 1.75], [0.14, 1.75]], { kleur: BLACK, rond: 0.03 });
  patch(c, 'achter', [[0.74, 1.02], [0.9, 1.02], [0.9, 1.38], [0.74, 1.38]], { kleur: BLACK, diep: 0.01 });
  trimStrip(c, 'achter', [[0.82, 1.04], [0.82, 1.26]], 0.12, RED);
  // Begins 0.02 above the end of the red strip, which leaves a dark line between the two colours.
  trimStrip(c, 'achter', [[0.82, 1.28], [0.82, 1.36]], 0.12, AMBER);
  naad(c, 'achter', [[-0.1, 0.86], [0.68, 0.86], [0.68, 1.5]]);

  buis(c.m, [[-0.8, 1.45, -1.22], [-0.8, 2.12, -1.24], [0.8, 2.12, -1.24], [0.8, 1.45, -1.22]], 0.04, 10, BLACK);
  for (const s of SIDES) buis(c.m, [[s * 0.8, 2.08, -1.26], [s * 0.8, 1.44, -2.0]], 0.032, 10, BLACK);
  spareWheel(c, [0, 1.24, -2.42], [0, 1, 0], 0.5, 0.26, STEEL);

  // One reading of the roof carries the whole light bar. The lamps sit at roof + 0.11, the middle
  // of the box that runs from 0.05 to 0.17 above it.
  const roof = L.bovenY(0.4, 0);
  doos(c.m, -0.76, roof + 0.02, 0.38, 0.76, roof + 0.06, 0.5, BLACK);
  doos(c.m, -0.74, roof + 0.05, 0.4, 0.74, roof + 0.17, 0.5, BLACK);
  for (const x of [-0.6, -0.36, -0.12, 0.12, 0.36, 0.6]) bol(c.m, x, roof + 0.11, 0.5, 0.09, 0.048, 0.03, LAMP, 16, 8);

  // The bumper, winch and push bar are all placed from this one nose reading. The bumper reaches
  // 0.1 back into the body, and the winch begins at Z + 0.14, where the bumper ends.
  const Z = L.voorZ(0, 1.0);
  doos(c.m, -1.08, 0.72, Z - 0.1, 1.08, 1.0, Z + 0.14, BLACK);
  doos(c.m, -0.24, 0.78, Z + 0.14, 0.24, 0.93, Z + 0.22, STEEL);
  for (const s of SIDES) buis(c.m, [[s * 0.36, 0.98, Z + 0.1], [s * 0.36, 1.14, Z + 0.13], [0, 1.14, Z + 0.14]], 0.03, 10, BLACK);
  doos(c.m, -1.02, 0.74, -3.36, 1.02, 0.92, -3.18, BLACK);
  archTrims(c, BLACK, 0.024, 0.08);
  chassis(c, 0.76);
  // The steps fit between the wheels: the front circle ends at 1.75 - 0.652 = 1.098 and the middle
  // one at -1.05 + 0.652 = -0.398.
  sideBoxes(c, [0.9, 1.2], [0.68, 0.73], [-0.3, 1.0], STEEL);
  // Comes out at z = -1.76, about halfway between the rear axles at -1.05 and -2.45, clear of both
  // wheels.
  for (const s of SIDES) buis(c.m, [[s * 0.9, 0.74, -1.72], [s * 1.2, 0.7, -1.76]], 0.05, 14, STEEL);
  // No loop over the sides here: the snorkel stands on the +x side alone. It starts 0.06 inside
  // the skin, runs 0.05 outside it and ends above the roof, where the ball covers its open end.
  const x = L.zijX(1.3, 1.02);
  buis(c.m, [[x - 0.06, 1.3, 1.16], [x + 0.05, 1.42, 1.12], [x + 0.05, 1.6, 1.04], [x, 2.2, 0.74], [x, 2.34, 0.7]], 0.045, 12, BLACK);
  bol(c.m, x, 2.38, 0.72, 0.07, 0.07, 0.09, BLACK, 14, 8);
  mirrors(c, [0.95, 0.86], 0.18, 0.16, BLACK);
  klaar(c);
}
