// biome-ignore-all format: tables of points read best in pairs
/** Fast estate: roof to the very tail, rails on it, a wide six-sided grille. */
import type { Vec3 } from '../../core/base/math';
import { type BodyDef, wielenVoor } from '../body/bodygen';
import { archTrims, beginCar, bonnet, CARBON, type CarBuild, DEEP_BLACK, diffuser, GRILLE, handle, klaar, LAMP_GLASS, lip, mirrors, naad, patch, RED, SIDES, sills, splitter, trimStrip, uitlaat, WHITE } from '../body/bodyparts';
import { cutWindows } from '../body/glass';
import { buis } from '../body/primitives';

const TRIM: Vec3 = [0.32, 0.33, 0.37];

/**
 * The first number of a pair in the four tables is z, rising from z0 to z1, and each table names
 * both ends. The estate shape comes from dak: it is still 1.37 high at z = -2.15 and drops to 0.95
 * only in the last 0.3 m.
 */
const AUDAX: BodyDef = {
  z0: -2.45, z1: 2.45,
  breed: [[-2.45, 0.84], [-2.1, 0.92], [-1, 0.92], [0.5, 0.9], [1.8, 0.88], [2.45, 0.78]],
  bodem: [[-2.45, 0.34], [-2.1, 0.24], [2.1, 0.22], [2.45, 0.3]],
  gordel: [[-2.45, 0.92], [-1.5, 0.92], [0, 0.9], [1.3, 0.88], [2, 0.84], [2.45, 0.76]],
  dak: [[-2.45, 0.95], [-2.38, 1.14], [-2.15, 1.37], [-1.5, 1.42], [-0.3, 1.44], [0.45, 1.3], [0.95, 1.02], [1.6, 0.95], [2.2, 0.9], [2.45, 0.8]],
  heup: 0.2, heupH: 0.1, heupLang: 0.6,
  cabine: [-2.5, 0.9], kapBreed: 0.77, dek: 0.03,
  nKap: 4, nCab: 3.4, inval: 0.05, taille: 0.45,
  neusR: 0.3, neusW: 0.74, staartR: 0.14, staartW: 0.88,
  wielen: wielenVoor(0.95, 1.5, -1.42, 0.49),
};

/**
 * The context from beginCar goes through every helper, and klaar takes it last, when all details
 * are in. Parts that must sit on the curved body ask c.vorm for the surface instead of using fixed
 * heights.
 */
export function bouwAudax(b: CarBuild): void {
  const c = beginCar(b, AUDAX);
  const L = c.vorm;
  // The -0.42 in between is also the z of the seam between the doors below, so glass and seam have
  // to move together.
  cutWindows(c, {
    voor: [0.3, 0.98], achter: [-2.12, -2.4], rearY: 1.04,
    frontPillar: [[0.87, 0.92], [0.16, 1.29]], rearPillar: [[-2.3, 0.95], [-2.0, 1.34]],
    between: [[-0.42, -0.42, 0.08], [-1.3, -1.22, 0.06]], boven: 0.76,
  });
  patch(c, 'voor', [[-0.1, 0.42], [0.41, 0.42], [0.46, 0.62], [0.32, 0.76], [-0.1, 0.76]], { kleur: GRILLE, diep: 0.03, rand: TRIM, randDik: 0.016 });
  patch(c, 'voor', [[0.5, 0.64], [0.92, 0.68], [0.94, 0.82], [0.46, 0.76]], { kleur: LAMP_GLASS, rond: 0.02, diep: 0.012 });
  // Runs about 0.015 above the lower edge of the lamp glass: 0.655 over 0.64 at x = 0.5.
  trimStrip(c, 'voor', [[0.5, 0.655], [0.9, 0.695]], 0.018, WHITE);
  trimStrip(c, 'voor', [[0.62, 0.74], [0.62, 0.7]], 0.05, WHITE);
  patch(c, 'voor', [[0.54, 0.32], [0.82, 0.34], [0.84, 0.54], [0.56, 0.48]], { kleur: GRILLE, rond: 0.02, diep: 0.05, rand: CARBON });
  naad(c, 'zij', [[0.74, 0.34], [0.8, 0.92]]);
  // Starts at the foot of the seam before it, and the next one starts at its corner (-0.42, 0.34).
  // These shared points close the door outlines.
  naad(c, 'zij', [[0.74, 0.34], [-0.42, 0.34], [-0.42, 0.92]]);
  naad(c, 'zij', [[-0.42, 0.34], [-0.86, 0.34], [-1.02, 0.6], [-1.04, 0.92]]);
  // Both handles lie 0.16 ahead of the top of their door's rear seam: -0.42 gives -0.26, -1.04
  // gives -0.88.
  for (const z of [-0.26, -0.88]) handle(c, z, 0.8, c.body);
  patch(c, 'achter', [[-0.1, 0.84], [0.94, 0.82], [0.94, 0.94], [-0.1, 0.92]], { kleur: LAMP_GLASS, diep: 0.01 });
  trimStrip(c, 'achter', [[-0.1, 0.89], [0.92, 0.9]], 0.022, RED);
  trimStrip(c, 'achter', [[0.5, 0.855], [0.9, 0.85]], 0.02, RED);
  patch(c, 'achter', [[-0.1, 0.34], [0.8, 0.34], [0.8, 0.54], [-0.1, 0.46]], { kleur: DEEP_BLACK, rond: 0.03, diep: 0.03 });
  diffuser(c, [-2, -2.46], [0.26, 0.42], 0.75, [0.25], CARBON);
  // Backward is -z, so taking off 0.01 puts the pipe just outside the tail surface at that x and
  // height.
  for (const x of [-0.55, 0.55]) uitlaat(c, x, 0.45, L.achterZ(x, 0.45) - 0.01, 0.065, [0.7, 0.68, 0.66]);
  splitter(c, 0.19, 0.22, 0.05, 0.88, 2, CARBON);
  sills(c, 0.18, 0.27, 0.015, CARBON);
  archTrims(c, CARBON, 0.014);
  mirrors(c, [0.82, 0.72], 0.17, 0.11, c.body);
  for (const s of SIDES) {
    const railing = [0.2, 0.1, -0.2, -0.5, -0.8, -1.1, -1.4, -1.7, -1.9, -2.0];
    // The first and last points of the rail lie on the roof and the others 0.045 above it, so it
    // rises between z = 0.2 and 0.1 and comes down between -1.9 and -2.0.
    const height = (i: number): number => (i === 0 || i === railing.length - 1 ? 0 : 0.045);
    buis(c.m, railing.map((z, i): Vec3 => [s * 0.58, L.bovenY(0.58, z) + height(i), z]), 0.014, 8, TRIM);
  }
  lip(c, [-1.9, -2.34], 0.64, 0.02, c.body);
  // 0.98 is also where the front glass ends in cutWindows.
  bonnet(c, 0.98, 0.68, 2.1);
  klaar(c);
}
