// biome-ignore-all format: tables of points read best in pairs
/** Mid-engined hypercar: canopy far forward, high wings over the wheels, a fin and a tall wing. */
import type { Vec3 } from '../../core/base/math';
import { type BodyDef, wielenVoor } from '../body/bodygen';
import { archTrims, beginCar, bonnet, type CarBuild, canards, DEEP_BLACK, diffuser, GRILLE, klaar, LAMP_GLASS, mirrors, naad, patch, RED, SIDES, sills, splitter, trimStrip, uitlaat, WHITE } from '../body/bodyparts';
import { cutWindows } from '../body/glass';
import { prisma } from '../body/primitives';

/**
 * A separate copy with the same three numbers as in furia.ts; neither follows the other, nor the
 * CARBON in bodyparts.
 */
const CARBON: Vec3 = [0.06, 0.065, 0.08];

/**
 * breed is widest, at 1, from z -1.9 to -1, draws in to 0.93 at 0.2 and swells again to 0.96 at
 * 1.4, close to the front wheels. The outermost pairs of the tables must stay on z0 and z1.
 */
const HYPER: BodyDef = {
  z0: -2.4, z1: 2.48,
  breed: [[-2.4, 0.9], [-1.9, 1], [-1, 1], [0.2, 0.93], [1.4, 0.96], [2.1, 0.9], [2.48, 0.74]],
  bodem: [[-2.4, 0.3], [-2, 0.2], [2.1, 0.19], [2.48, 0.24]],
  gordel: [[-2.4, 0.84], [-1.6, 0.86], [-0.6, 0.74], [0.6, 0.64], [1.6, 0.6], [2.2, 0.5], [2.48, 0.38]],
  dak: [[-2.4, 0.86], [-1.9, 0.96], [-1.2, 0.98], [-0.45, 1.08], [0.1, 1.08], [0.7, 0.88], [1.05, 0.72], [1.7, 0.6], [2.3, 0.46], [2.48, 0.4]],
  heup: 0.17, heupH: 0.2, heupLang: 0.6,
  cabine: [-1.15, 1.05], kapBreed: 0.6, dek: 0.04,
  nKap: 4.6, nCab: 2.3, inval: 0.06, taille: 0.4,
  neusR: 0.42, neusW: 0.42, staartR: 0.12, staartW: 0.88,
  wielen: wielenVoor(0.96, 1.42, -1.45),
};

export function bouwHyper(b: CarBuild): void {
  const c = beginCar(b, HYPER);
  cutWindows(c, {
    voor: [0.12, 1.0], achter: [-0.5, -0.95],
    frontPillar: [[0.98, 0.68], [0.12, 0.99]], rearPillar: [[-0.85, 0.8], [-0.42, 1]],
    band: DEEP_BLACK,
  });

  // Upright lamps in the fronts of the wings, and a split mouth.
  patch(c, 'voor', [[0.62, 0.5], [0.84, 0.55], [0.9, 0.8], [0.76, 0.76]], { kleur: LAMP_GLASS, rond: 0.03, diep: 0.015 });
  trimStrip(c, 'voor', [[0.65, 0.515], [0.83, 0.565], [0.87, 0.74]], 0.018, WHITE);
  patch(c, 'voor', [[0.1, 0.28], [0.72, 0.28], [0.6, 0.41], [0.16, 0.37]], { kleur: GRILLE, rond: 0.02, diep: 0.06, rand: CARBON });
  // Tunnels beside the bonnet, and the big inlet ahead of the rear wheel.
  patch(c, 'boven', [[0.26, 1.5], [0.52, 1.42], [0.5, 1.95], [0.34, 1.95]], { kleur: DEEP_BLACK, rond: 0.05, diep: 0.05 });
  patch(c, 'zij', [[-0.06, 0.42], [-0.86, 0.4], [-0.86, 0.72], [-0.5, 0.68]], { kleur: DEEP_BLACK, rond: 0.03, diep: 0.09, rand: CARBON });
  // Shares its lowest point (0.62, 0.3) with the next seam, so the two lines meet in one corner.
  naad(c, 'zij', [[0.62, 0.3], [0.7, 0.7]]);
  naad(c, 'zij', [[0.62, 0.3], [0, 0.3], [-0.1, 0.5], [-0.12, 0.76]]);
  // The slots step back by 0.13 from z -1.16 to -1.68 and are 0.06 long, leaving 0.07 between
  // them. They begin at x 0.1, clear of the centre line where the fin stands.
  for (let k = 0; k < 5; k++) {
    const z = -1.16 - 0.13 * k;
    patch(c, 'boven', [[0.1, z], [0.44, z + 0.03], [0.44, z - 0.03], [0.1, z - 0.06]], { kleur: DEEP_BLACK, diep: 0.03 });
  }

  patch(c, 'achter', [[-0.1, 0.52], [0.86, 0.5], [0.9, 0.84], [-0.1, 0.8]], { kleur: GRILLE, rond: 0.03, diep: 0.05, rand: CARBON });
  trimStrip(c, 'achter', [[-0.1, 0.76], [0.5, 0.77], [0.84, 0.8]], 0.024, RED);
  diffuser(c, [-1.95, -2.42], [0.24, 0.47], 0.82, [0.3, 0.6], CARBON);
  splitter(c, 0.16, 0.19, 0.08, 0.9, 2, CARBON);
  sills(c, 0.15, 0.23, 0.03, CARBON);
  archTrims(c, CARBON);
  mirrors(c, [0.62, 0.66], 0.26, 0.16, c.body);
  // The fin is 0.024 thick. Its tip at y 1.06 starts just under the roof, and the top edge climbs
  // to 1.2 while the dak line falls away. It stands outside the geenVleugel test, so it remains on
  // a car without a wing.
  prisma(c.m, [[-0.5, 1.06], [-2.2, 1.2], [-2.3, 0.9], [-1.3, 0.92]], -0.012, 0.012, c.body);
  // Two x values times two heights give four pipes, ending at z -2.38, just inside z0.
  for (const x of [-0.15, 0.15]) for (const y of [0.565, 0.69]) uitlaat(c, x, y, -2.38, 0.048);
  // This wing is built from plain prisms instead of vleugel, so the blade, end plates and uprights
  // all have to sit inside this test.
  if (!c.options.geenVleugel) {
    prisma(c.m, [[-1.95, 1.3], [-2, 1.325], [-2.12, 1.35], [-2.42, 1.33], [-2.44, 1.31], [-2.14, 1.29]], -0.98, 0.98, CARBON);
    for (const s of SIDES) {
      // Centred on x 0.98, where the blade ends: for s = 1 the plate fills 0.965 to 0.995 and
      // takes in the blade's edge. A wider blade needs this offset changed too.
      prisma(c.m, [[-1.9, 1.22], [-1.95, 1.4], [-2.46, 1.42], [-2.46, 1.24], [-2.3, 1.18]], s * 0.98 - 0.015, s * 0.98 + 0.015, c.body);
      // The top at 1.31 lies inside the blade, whose underside is at about 1.29 there, so the
      // upright runs into it without a gap.
      prisma(c.m, [[-1.9, 0.94], [-2.02, 1.31], [-2.16, 1.31], [-2.1, 0.92]], s * 0.38 - 0.018, s * 0.38 + 0.018, CARBON);
    }
  }
  // The 1 matches the front end of voor in cutWindows.
  bonnet(c, 1, 0.6, 2.1);
  canards(c, 0.34, 2.1, CARBON);
  klaar(c);
}
