// biome-ignore-all format: tables of points read best in pairs
/** Muscle car: a long flat bonnet with a scoop, lamps in one wide grille, the roof falling to the tail. */
import type { Vec3 } from '../../core/base/math';
import { doos } from '../../core/shapes/mesh';
import { type BodyDef, wielenVoor } from '../body/bodygen';
import { archTrims, beginCar, bonnet, CARBON, type CarBuild, DEEP_BLACK, GRILLE, handle, klaar, lip, mirrors, naad, patch, roundLamp, sills, splitter, trimStrip, uitlaat } from '../body/bodyparts';
import { cutWindows } from '../body/glass';
import { prisma } from '../body/primitives';

/**
 * Stronger than 1 in the first component because it colours the tail lamps; it stands in for the
 * RED of bodyparts here.
 */
const RED: Vec3 = [1.8, 0.08, 0.06];
const CHROME: Vec3 = [0.78, 0.79, 0.83];

/**
 * dak falls from 1.3 at z 0.2 to 1.02 at -1.9, runs level to -2.2 and turns up to 1.04 at the end.
 * The lip added further down sits on that last stretch.
 */
const STALLION: BodyDef = {
  z0: -2.4, z1: 2.5,
  breed: [[-2.4, 0.86], [-1.9, 0.96], [-0.6, 0.94], [1.2, 0.92], [2.1, 0.9], [2.5, 0.84]],
  bodem: [[-2.4, 0.32], [-2, 0.24], [2.1, 0.22], [2.5, 0.3]],
  gordel: [[-2.4, 0.96], [-1.6, 0.92], [-0.6, 0.86], [0.8, 0.84], [2, 0.82], [2.5, 0.74]],
  dak: [[-2.4, 1.04], [-2.2, 1.02], [-1.9, 1.02], [-0.4, 1.28], [0.2, 1.3], [0.55, 1.14], [0.95, 0.94], [1.8, 0.92], [2.4, 0.86], [2.5, 0.8]],
  heup: 0.12, heupH: 0.14, heupLang: 0.7,
  cabine: [-1.7, 0.86], kapBreed: 0.72, dek: 0.03,
  nKap: 4.6, nCab: 3.4, inval: 0.05, taille: 0.46,
  neusR: 0.14, neusW: 0.84, staartR: 0.1, staartW: 0.9,
  noseHood: 0.03, noseChin: 0.14,
  wielen: wielenVoor(0.95, 1.5, -1.35),
  crease: 30,
};

export function bouwStallion(b: CarBuild): void {
  const c = beginCar(b, STALLION);
  const L = c.vorm;
  cutWindows(c, {
    voor: [0.14, 0.92], achter: [-0.46, -1.72],
    frontPillar: [[0.88, 0.87], [0.14, 1.2]], rearPillar: [[-1.22, 0.9], [-0.62, 1.2]], stijl: [0.07, 0.2],
    between: [[-0.5, -0.44, 0.05]], boven: 0.74,
  });
  patch(c, 'voor', [[-0.1, 0.5], [0.78, 0.5], [0.86, 0.74], [-0.1, 0.74]], { kleur: GRILLE, rond: 0.02, diep: 0.07, rand: CHROME, randDik: 0.014 });
  // The lamp lies wholly within the grille: 0.62 plus or minus 0.095 gives y 0.525 to 0.715,
  // between the grille edges at 0.5 and 0.74. Make the grille lower and the lamp breaks through
  // its frame.
  roundLamp(c, 'voor', 0.66, 0.62, 0.095, [1.9, 1.9, 1.75], CHROME);
  patch(c, 'voor', [[-0.1, 0.3], [0.7, 0.32], [0.66, 0.42], [-0.1, 0.42]], { kleur: GRILLE, rond: 0.03, diep: 0.04, rand: CARBON });
  // Bonnet height under the scoop, sampled once at z 1.3; the scoop and its mouth are both
  // measured from it.
  const Y = L.bovenY(0, 1.3);
  // The profile rises from 0.02 below the bonnet at the rear to full height at the front, so the
  // tall blunt end at z 1.7 faces the wind.
  prisma(c.m, [[0.9, Y - 0.02], [1.2, Y + 0.055], [1.66, Y + 0.06], [1.7, Y + 0.045], [1.7, Y - 0.03]], -0.24, 0.24, c.body);
  // Reaches z 1.705, which is 0.005 ahead of the scoop's front, so the dark mouth stays visible.
  // It is 0.04 narrower on either side, leaving a rim in body colour.
  doos(c.m, -0.2, Y + 0.0, 1.69, 0.2, Y + 0.045, 1.705, DEEP_BLACK);
  patch(c, 'zij', [[-0.62, 0.62], [-0.88, 0.58], [-0.88, 0.78], [-0.7, 0.78]], { kleur: DEEP_BLACK, rond: 0.02, diep: 0.04 });
  naad(c, 'zij', [[0.72, 0.34], [0.76, 0.88]]);
  naad(c, 'zij', [[0.72, 0.34], [-0.5, 0.34], [-0.54, 0.9]]);
  handle(c, -0.4, 0.76, CHROME);
  patch(c, 'achter', [[0.2, 0.66], [0.9, 0.66], [0.9, 0.86], [0.2, 0.86]], { kleur: DEEP_BLACK, rond: 0.01, diep: 0.02 });
  // Upright bars 0.13 wide at a pitch of 0.22, so 0.09 of the black panel shows between them. The
  // outermost ends at x 0.805, inside the panel's 0.9.
  for (const x of [0.3, 0.52, 0.74]) trimStrip(c, 'achter', [[x, 0.69], [x, 0.83]], 0.13, RED);
  patch(c, 'achter', [[-0.1, 0.32], [0.76, 0.32], [0.78, 0.44], [-0.1, 0.44]], { kleur: DEEP_BLACK, rond: 0.02, diep: 0.03 });
  for (const x of [-0.5, 0.5]) {
    // The depth is taken once per pair, so both pipes end level although the tail curves between
    // them.
    const z = L.achterZ(x, 0.38);
    uitlaat(c, x, 0.38, z, 0.055, CHROME);
    // Math.sign puts the second pipe on the outside: 0.5 becomes 0.63 and -0.5 becomes -0.63.
    uitlaat(c, x + Math.sign(x) * 0.13, 0.38, z, 0.055, CHROME);
  }
  splitter(c, 0.2, 0.235, 0.05, 0.88, 2.05, CARBON);
  sills(c, 0.18, 0.27, 0.015, CARBON);
  archTrims(c, c.body, 0.012);
  mirrors(c, [0.78, 0.68], 0.17, 0.11, c.body);
  lip(c, [-2.14, -2.4], 0.78, 0.05, c.body);
  // Starts at 0.92, the front end of the windscreen above.
  bonnet(c, 0.92, 0.72, 2.3);
  klaar(c);
}
