// biome-ignore-all format: tables of points read best in pairs
/** Wedge with hard edges: one line from nose to roof, slatted engine cover, three pipes in the middle. */
import type { Vec3 } from '../../core/base/math';
import { type BodyDef, wielenVoor } from '../body/bodygen';
import { archTrims, beginCar, bonnet, type CarBuild, canards, DEEP_BLACK, diffuser, GRILLE, klaar, LAMP_GLASS, mirrors, naad, patch, SIDES, sills, splitter, trimStrip, uitlaat, vleugel } from '../body/bodyparts';
import { cutWindows } from '../body/glass';
import { prisma } from '../body/primitives';

/**
 * Set here although bodyparts exports a CARBON too, so a change to the shared colour does not
 * reach this car.
 */
const CARBON: Vec3 = [0.06, 0.065, 0.08];
const LED: Vec3 = [2.3, 2.2, 2];
const RED: Vec3 = [1.6, 0.08, 0.06];

/**
 * The tables hold [z, value] pairs with z rising from tail to nose. The first pair sits at z0 and
 * the last at z1, so a longer car needs those end pairs moved as well.
 */
const FURIA: BodyDef = {
  z0: -2.32, z1: 2.5,
  breed: [[-2.32, 0.94], [-1.6, 1], [-0.4, 0.95], [0.8, 0.95], [1.8, 0.92], [2.5, 0.82]],
  bodem: [[-2.32, 0.3], [-2, 0.2], [2.2, 0.19], [2.5, 0.22]],
  gordel: [[-2.32, 0.9], [-1.5, 0.88], [-0.4, 0.76], [0.8, 0.62], [1.8, 0.5], [2.5, 0.36]],
  dak: [[-2.32, 0.94], [-1.7, 1], [-1, 1.04], [-0.3, 1.08], [0.3, 0.98], [0.9, 0.8], [1.6, 0.6], [2.5, 0.38]],
  heup: 0.15, heupH: 0.16, heupLang: 0.55,
  cabine: [-1.3, 1], kapBreed: 0.62, dek: 0.03,
  nKap: 7, nCab: 4, nOnder: 5, inval: 0.04, taille: 0.38,
  neusR: 0.2, neusW: 0.75, staartR: 0.08, staartW: 0.95,
  wielen: wielenVoor(0.97, 1.45, -1.42),
  crease: 9, angular: true,
};

export function bouwFuria(b: CarBuild): void {
  const c = beginCar(b, FURIA);
  cutWindows(c, {
    voor: [0.05, 0.98], achter: [-0.75, -1.2],
    frontPillar: [[0.96, 0.68], [0.08, 0.98]], rearPillar: [[-1.1, 0.84], [-0.6, 1]],
    band: DEEP_BLACK,
  });
  patch(c, 'voor', [[0.4, 0.46], [0.84, 0.52], [0.9, 0.68], [0.7, 0.62]], { kleur: LAMP_GLASS, diep: 0.015 });
  // Both strips stay inside the lamp glass outlined above and share the point (0.68, 0.51), where
  // they fork; if the lamp moves, they must follow.
  trimStrip(c, 'voor', [[0.44, 0.475], [0.68, 0.51], [0.86, 0.66]], 0.02, LED);
  trimStrip(c, 'voor', [[0.68, 0.51], [0.83, 0.53]], 0.02, LED);
  patch(c, 'voor', [[0.14, 0.25], [0.84, 0.25], [0.78, 0.4], [0.3, 0.36]], { kleur: GRILLE, diep: 0.07, rand: CARBON });
  patch(c, 'zij', [[0.16, 0.36], [-0.9, 0.34], [-0.88, 0.8], [-0.5, 0.74]], { kleur: DEEP_BLACK, diep: 0.1, rand: CARBON });
  naad(c, 'zij', [[0.7, 0.3], [0.78, 0.7]]);
  // A slat is 0.08 long in z and the next lies 0.15 further back, leaving 0.07 between them. The
  // row narrows towards the tail: the outer x is 0.56 at z -1.3 for k = 0 and 0.44 at z -1.9 for k
  // = 4.
  for (let k = 0; k < 5; k++) {
    const z = -1.3 - 0.15 * k;
    patch(c, 'boven', [[-0.1, z + 0.05], [0.56 - 0.03 * k, z], [0.56 - 0.03 * k, z - 0.08], [-0.1, z - 0.03]], { kleur: DEEP_BLACK, diep: 0.035 });
  }
  patch(c, 'achter', [[-0.1, 0.54], [0.9, 0.54], [0.92, 0.84], [-0.1, 0.84]], { kleur: GRILLE, diep: 0.05, rand: CARBON });
  trimStrip(c, 'achter', [[0.34, 0.78], [0.86, 0.78]], 0.03, RED);
  trimStrip(c, 'achter', [[0.56, 0.78], [0.7, 0.64], [0.86, 0.64]], 0.026, RED);
  for (const x of [-0.13, 0, 0.13]) uitlaat(c, x, 0.575, -2.3, 0.05, [0.5, 0.45, 0.4]);
  diffuser(c, [-1.9, -2.4], [0.24, 0.5], 0.85, [0.22, 0.5], CARBON);
  splitter(c, 0.16, 0.19, 0.08, 0.92, 2, CARBON);
  sills(c, 0.15, 0.24, 0.03, CARBON);
  archTrims(c, CARBON, 0.012, 0.03);
  mirrors(c, [0.66, 0.6], 0.24, 0.16, c.body);
  vleugel(c, -2, -2.36, 1.14, 0.92, CARBON);
  // prisma gets only c.m and numbers and cannot see the option, so the supports are held back
  // here.
  if (!c.options.geenVleugel) {
    // The top of 1.14 repeats the height given to vleugel, and the feet start just under the dak
    // line. For s = 1 a support fills x 0.485 to 0.515.
    for (const s of SIDES) prisma(c.m, [[-1.98, 0.94], [-2.06, 1.14], [-2.18, 1.14], [-2.18, 0.92]], s * 0.5 - 0.015, s * 0.5 + 0.015, CARBON);
  }
  // The 0.98 is also the front end of voor in cutWindows; move both together.
  bonnet(c, 0.98, 0.58, 2.05);
  canards(c, 0.34, 2.1, CARBON);
  klaar(c);
}
