// biome-ignore-all format: tables of points read best in pairs
/** Sporting saloon: two upright grilles, rings of light, a boot with four pipes under it. */
import type { Vec3 } from '../../core/base/math';
import { type BodyDef, wielenVoor } from '../body/bodygen';
import { archTrims, beginCar, CARBON, type CarBuild, DEEP_BLACK, diffuser, GRILLE, handle, klaar, LAMP_GLASS, lip, louvres, mirrors, naad, patch, RED, sills, splitter, trimStrip, uitlaat } from '../body/bodyparts';
import { cutWindows } from '../body/glass';
import { circle } from '../body/skin';

const CHROME: Vec3 = [0.75, 0.76, 0.8];
/**
 * All three parts are above 1, brighter than plain white; it goes with the 'licht' material below.
 */
const RING: Vec3 = [2.2, 2.2, 2.4];

/**
 * The boot shows in dak: nearly level from 0.96 at the tail to 1 at z = -1.7, then up to 1.38 at
 * -0.75. The tables must keep rising in z and reach z0 and z1.
 */
const BAVARO: BodyDef = {
  z0: -2.4, z1: 2.42,
  breed: [[-2.4, 0.86], [-1.9, 0.92], [0, 0.92], [1.8, 0.88], [2.42, 0.8]],
  bodem: [[-2.4, 0.34], [-2, 0.24], [2.1, 0.22], [2.42, 0.3]],
  gordel: [[-2.4, 0.86], [-1.6, 0.88], [0, 0.86], [1.2, 0.84], [2, 0.8], [2.42, 0.72]],
  dak: [[-2.4, 0.96], [-2.2, 0.98], [-1.7, 1], [-1.25, 1.12], [-0.75, 1.38], [0.05, 1.4], [0.55, 1.18], [0.9, 0.98], [1.5, 0.94], [2.2, 0.86], [2.42, 0.78]],
  heup: 0.13, heupH: 0.1, heupLang: 0.62,
  cabine: [-1.4, 0.82], kapBreed: 0.76, dek: 0.03,
  nKap: 4.2, nCab: 3, inval: 0.05, taille: 0.45,
  neusR: 0.26, neusW: 0.76, staartR: 0.16, staartW: 0.86,
  wielen: wielenVoor(0.93, 1.45, -1.38),
};

/**
 * Surface details come first, then the added parts, and klaar closes the car. A point is x and y
 * on 'voor' and 'achter', z and y on 'zij', and x and z on 'boven'.
 */
export function bouwBavaro(b: CarBuild): void {
  const c = beginCar(b, BAVARO);
  const L = c.vorm;
  // The front glass spans z = 0.06 to 0.9, where dak falls from 1.4 to 0.98. The pillar in between
  // shares its -0.38 with the door seam.
  cutWindows(c, {
    voor: [0.06, 0.9], achter: [-0.82, -1.5],
    frontPillar: [[0.86, 0.89], [0.05, 1.29]], rearPillar: [[-1.32, 0.92], [-0.8, 1.28]], stijl: [0.07, 0.12],
    between: [[-0.38, -0.38, 0.06]], boven: 0.72,
  });
  // Stops at x = 0.04, short of the centre line, which keeps the two grilles apart. The lower
  // intake starts at -0.1 and so runs across the middle.
  patch(c, 'voor', [[0.04, 0.5], [0.25, 0.5], [0.28, 0.72], [0.06, 0.72]], { kleur: GRILLE, rond: 0.05, diep: 0.025, rand: CHROME, randDik: 0.014 });
  // The bars stand 0.04 apart and end 0.02 inside the grille's lower and upper edges. They lean
  // outward by 0.005, as the grille's sides do.
  for (const x of [0.09, 0.13, 0.17, 0.21, 0.25]) trimStrip(c, 'voor', [[x, 0.52], [x + 0.005, 0.7]], 0.008, CHROME, ['trim']);
  patch(c, 'voor', [[0.44, 0.57], [0.9, 0.62], [0.94, 0.76], [0.42, 0.7]], { kleur: LAMP_GLASS, rond: 0.04, diep: 0.012 });
  // The second centre is 0.025 higher because the lamp rises toward the outside; both stay near
  // the middle of its height.
  for (const [x, y] of [[0.55, 0.645], [0.74, 0.67]] as const) {
    patch(c, 'voor', circle(x, y, 0.05), { stof: 'licht', kleur: RING, op: ['trim'] });
    // Must follow the ring, since it is laid on the 'licht' that the ring has just made. The
    // smaller circle leaves 0.05 - 0.034 = 0.016 of light around it.
    patch(c, 'voor', circle(x, y, 0.034), { kleur: LAMP_GLASS, op: ['licht'] });
  }
  patch(c, 'voor', [[-0.1, 0.32], [0.5, 0.32], [0.42, 0.43], [-0.1, 0.43]], { kleur: GRILLE, rond: 0.02, diep: 0.04, rand: CARBON });
  patch(c, 'voor', [[0.6, 0.32], [0.84, 0.36], [0.86, 0.5], [0.66, 0.46]], { kleur: GRILLE, rond: 0.03, diep: 0.04, rand: CARBON });
  patch(c, 'zij', [[0.8, 0.56], [0.92, 0.55], [0.9, 0.68], [0.82, 0.69]], { kleur: DEEP_BLACK, diep: 0.02, rand: CHROME, randDik: 0.007 });
  naad(c, 'zij', [[0.68, 0.34], [0.74, 0.88]]);
  naad(c, 'zij', [[0.68, 0.34], [-0.38, 0.34], [-0.38, 0.88]]);
  // Continues from the foot of the middle seam and leans back from z = -0.82 to -1.0 on its way
  // up.
  naad(c, 'zij', [[-0.38, 0.34], [-0.82, 0.34], [-0.98, 0.6], [-1.0, 0.9]]);
  for (const z of [-0.22, -0.84]) handle(c, z, 0.77, c.body);
  naad(c, 'boven', [[0.62, 1.0], [0.5, 2.2]]);
  patch(c, 'achter', [[0.6, 0.72], [0.96, 0.71], [0.96, 0.85], [0.62, 0.85]], { kleur: LAMP_GLASS, rond: 0.02, diep: 0.01 });
  trimStrip(c, 'achter', [[0.63, 0.745], [0.92, 0.735], [0.92, 0.83]], 0.028, RED);
  naad(c, 'achter', [[-0.1, 0.58], [0.6, 0.58], [0.6, 0.92]]);
  patch(c, 'achter', [[-0.1, 0.32], [0.72, 0.32], [0.78, 0.47], [-0.1, 0.44]], { kleur: DEEP_BLACK, rond: 0.03, diep: 0.03 });
  diffuser(c, [-1.95, -2.4], [0.25, 0.4], 0.7, [0.2], CARBON);
  // Two pipes a side, 0.14 apart. Each asks for the tail surface at its own x, so the outer ones
  // follow the rounding of the corners.
  for (const x of [-0.42, -0.56, 0.42, 0.56]) uitlaat(c, x, 0.43, L.achterZ(x, 0.43) - 0.01, 0.05, [0.25, 0.25, 0.27]);
  splitter(c, 0.19, 0.22, 0.05, 0.86, 2, CARBON);
  sills(c, 0.18, 0.27, 0.015, CARBON);
  // These trims take the paint colour, where the sills and splitter are carbon.
  archTrims(c, c.body, 0.01);
  mirrors(c, [0.8, 0.64], 0.17, 0.11, c.body);
  lip(c, [-2.14, -2.38], 0.72, 0.03, CARBON);
  louvres(c, [0.18, 0.42], 1.36, 4);
  klaar(c);
}
