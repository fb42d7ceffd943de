// biome-ignore-all format: tables of points read best in pairs
/** Gran turismo for the track: wide hips, wing on uprights, diffuser. */
import { type BodyDef, wielenVoor } from '../body/bodygen';
import { archTrims, beginCar, bonnet, CARBON, type CarBuild, canards, DEEP_BLACK, diffuser, GRILLE, klaar, LAMP_GLASS, mirrors, naad, patch, RED, SIDES, sills, splitter, trimStrip, uitlaat, vleugel, WHITE } from '../body/bodyparts';
import { cutWindows } from '../body/glass';
import { prisma } from '../body/primitives';

/**
 * The ends of the four tables must stay on z0 and z1. dak peaks at 1.2 just behind the middle and
 * stays above gordel over the whole length, by as little as 0.02 at the tail.
 */
const GT: BodyDef = {
  z0: -2.32, z1: 2.36,
  breed: [[-2.32, 0.86], [-1.8, 0.95], [-0.4, 0.95], [1, 0.92], [2, 0.88], [2.36, 0.8]],
  bodem: [[-2.32, 0.3], [-1.9, 0.21], [2, 0.2], [2.36, 0.27]],
  gordel: [[-2.32, 0.84], [-1.4, 0.83], [0, 0.77], [1.2, 0.76], [2, 0.66], [2.36, 0.52]],
  dak: [[-2.32, 0.86], [-2, 0.95], [-1.5, 1], [-0.75, 1.19], [-0.1, 1.2], [0.5, 0.99], [0.85, 0.86], [1.6, 0.8], [2.2, 0.66], [2.36, 0.56]],
  heup: 0.16, heupH: 0.17, heupLang: 0.62,
  cabine: [-1.75, 0.75], kapBreed: 0.66, dek: 0.03,
  nKap: 4.2, nCab: 2.6, inval: 0.05, taille: 0.45,
  neusR: 0.38, neusW: 0.5, staartR: 0.14, staartW: 0.86,
  wielen: wielenVoor(0.93, 1.38, -1.38),
};

export function bouwGT(b: CarBuild): void {
  const c = beginCar(b, GT);
  cutWindows(c, {
    voor: [-0.02, 0.78], achter: [-1.1, -1.62],
    frontPillar: [[0.74, 0.8], [0, 1.09]], rearPillar: [[-1.5, 0.82], [-0.95, 1.1]],
    between: [[-0.62, -0.62, 0.05]],
  });

  // Face: swept lamps in the front of the wings, a wide mouth close to the road.
  patch(c, 'voor', [[0.44, 0.575], [0.8, 0.62], [0.87, 0.75], [0.58, 0.68]], { kleur: LAMP_GLASS, rond: 0.03, diep: 0.012 });
  // The strip follows the lower and outer edge of the lamp glass with a margin of about 0.01 to
  // 0.02, so a small change to the lamp outline can push it over the edge.
  trimStrip(c, 'voor', [[0.47, 0.592], [0.8, 0.636], [0.855, 0.73]], 0.016, WHITE);
  patch(c, 'voor', [[-0.1, 0.3], [0.56, 0.3], [0.68, 0.42], [-0.1, 0.42]], { kleur: GRILLE, rond: 0.03, diep: 0.05, rand: CARBON, randDik: 0.015 });
  // Bonnet vents and the outlets behind the front wheels.
  patch(c, 'boven', [[0.2, 1.12], [0.5, 1.0], [0.5, 1.07], [0.2, 1.2]], { kleur: DEEP_BLACK, diep: 0.03 });
  // The slots start at y 0.5, 0.56 and 0.62 and are 0.03 high, so 0.03 of bodywork stays between
  // them. Their upper edge is shifted 0.02 towards the nose, which makes them lean forward.
  for (const k of [0, 1, 2]) {
    const y = 0.5 + 0.06 * k;
    patch(c, 'zij', [[0.62, y], [0.82, y], [0.84, y + 0.03], [0.64, y + 0.03]], { kleur: DEEP_BLACK, diep: 0.02 });
  }
  // This seam and the next both start at (0.5, 0.3), the lower front corner of the door. Move that
  // point in both lists or the outline comes apart.
  naad(c, 'zij', [[0.5, 0.3], [0.56, 0.72], [0.5, 0.8]]);
  naad(c, 'zij', [[0.5, 0.3], [-0.55, 0.3], [-0.72, 0.45], [-0.74, 0.84]]);

  patch(c, 'achter', [[-0.1, 0.68], [0.8, 0.68], [0.82, 0.8], [-0.1, 0.8]], { kleur: DEEP_BLACK, rond: 0.02, diep: 0.02 });
  // Height 0.74 is the middle of the dark panel above, which runs from 0.68 to 0.8.
  trimStrip(c, 'achter', [[0.34, 0.74], [0.78, 0.74]], 0.05, RED);
  diffuser(c, [-1.9, -2.36], [0.24, 0.43], 0.72, [0.25, 0.5], CARBON);
  splitter(c, 0.17, 0.2, 0.06, 0.86, 1.9, CARBON);
  sills(c, 0.16, 0.24, 0.02, CARBON);
  archTrims(c, CARBON, 0.012);
  mirrors(c, [0.72, 0.5], 0.2, 0.1, c.body);
  vleugel(c, -1.86, -2.36, 1.22, 0.92, CARBON, c.body);
  // vleugel can read the option from c, but prisma cannot, so the uprights need their own test.
  if (!c.options.geenVleugel) {
    for (const s of SIDES) {
      // The tops end at 1.21, 0.01 under the height passed to vleugel, and the feet lie below the
      // dak line. For s = 1 the upright fills x 0.43 to 0.47.
      prisma(c.m, [[-1.98, 0.92], [-2.02, 1.21], [-2.14, 1.21], [-2.12, 0.9]], 0.45 * s - 0.02, 0.45 * s + 0.02, CARBON);
    }
  }
  for (const x of [-0.38, 0.38]) uitlaat(c, x, 0.51, -2.32, 0.055);
  // The windscreen ends at this same 0.78 in cutWindows, so the two numbers belong together.
  bonnet(c, 0.78, 0.64, 1.98);
  canards(c, 0.36, 2, CARBON);
  klaar(c);
}
