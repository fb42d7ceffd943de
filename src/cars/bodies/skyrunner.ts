// biome-ignore-all format: tables of points read best in pairs
/** Square-shouldered coupé with four round lamps behind and a wing on uprights. */
import type { Vec3 } from '../../core/base/math';
import { type BodyDef, wielenVoor } from '../body/bodygen';
import { archTrims, beginCar, bonnet, CARBON, type CarBuild, DEEP_BLACK, diffuser, GRILLE, handle, klaar, LAMP_GLASS, mirrors, naad, patch, roundLamp, SIDES, sills, splitter, trimStrip, uitlaat, vleugel, WHITE } from '../body/bodyparts';
import { cutWindows } from '../body/glass';
import { prisma } from '../body/primitives';

const RED: Vec3 = [1.9, 0.08, 0.06];
/**
 * This and RED replace the colours of the same name in bodyparts, so changes there do not show on
 * this car.
 */
const CHROME: Vec3 = [0.75, 0.76, 0.8];

/**
 * gordel drops only from 0.86 to 0.7 over the whole length, which keeps the shoulder almost level.
 * dak is highest at z 0.15 and stays above it throughout.
 */
const SKYRUNNER: BodyDef = {
  z0: -2.28, z1: 2.35,
  breed: [[-2.28, 0.86], [-1.8, 0.92], [0, 0.91], [1.6, 0.9], [2.35, 0.84]],
  bodem: [[-2.28, 0.32], [-1.9, 0.22], [2, 0.2], [2.35, 0.27]],
  gordel: [[-2.28, 0.86], [-1.4, 0.86], [0, 0.84], [1.2, 0.82], [2, 0.78], [2.35, 0.7]],
  dak: [[-2.28, 0.95], [-2, 0.98], [-1.55, 1], [-1.1, 1.18], [-0.55, 1.32], [0.15, 1.33], [0.6, 1.13], [0.95, 0.96], [1.6, 0.92], [2.2, 0.82], [2.35, 0.76]],
  heup: 0.14, heupH: 0.12, heupLang: 0.6,
  cabine: [-1.3, 0.88], kapBreed: 0.73, dek: 0.03,
  nKap: 5, nCab: 3.4, nOnder: 4, inval: 0.04, taille: 0.45,
  neusR: 0.2, neusW: 0.8, staartR: 0.1, staartW: 0.92,
  wielen: wielenVoor(0.93, 1.38, -1.32),
  crease: 22,
};

export function bouwSkyrunner(b: CarBuild): void {
  const c = beginCar(b, SKYRUNNER);
  const L = c.vorm;
  cutWindows(c, {
    voor: [0.12, 0.94], achter: [-0.62, -1.42],
    frontPillar: [[0.9, 0.87], [0.12, 1.23]], rearPillar: [[-1.3, 0.9], [-0.6, 1.22]], stijl: [0.07, 0.12],
    between: [[-0.52, -0.46, 0.06]], boven: 0.74,
  });
  patch(c, 'voor', [[0.42, 0.62], [0.92, 0.64], [0.94, 0.78], [0.46, 0.72]], { kleur: LAMP_GLASS, rond: 0.02, diep: 0.014 });
  // A thin line along the bottom of the lamp glass. The two strips after it are only 0.06 long but
  // 0.045 wide, so they read as blocks of light.
  trimStrip(c, 'voor', [[0.45, 0.635], [0.9, 0.655]], 0.016, WHITE);
  trimStrip(c, 'voor', [[0.56, 0.69], [0.62, 0.695]], 0.045, WHITE);
  trimStrip(c, 'voor', [[0.74, 0.715], [0.8, 0.72]], 0.045, WHITE);
  patch(c, 'voor', [[-0.1, 0.52], [0.38, 0.52], [0.4, 0.64], [-0.1, 0.64]], { kleur: GRILLE, rond: 0.02, diep: 0.03, rand: CARBON });
  // Runs across the middle of the upper grille, halfway between its edges at y 0.52 and 0.64, and
  // stops at the same x of 0.38.
  trimStrip(c, 'voor', [[-0.1, 0.58], [0.38, 0.58]], 0.012, CHROME, ['trim']);
  patch(c, 'voor', [[-0.1, 0.28], [0.56, 0.28], [0.66, 0.46], [-0.1, 0.46]], { kleur: GRILLE, rond: 0.02, diep: 0.06, rand: CARBON });
  patch(c, 'boven', [[0.14, 1.1], [0.34, 1.06], [0.34, 1.16], [0.14, 1.24]], { kleur: DEEP_BLACK, diep: 0.03 });
  // Three slots 0.03 high at a pitch of 0.06, so slot and bodywork alternate evenly from y 0.5 to
  // 0.65.
  for (const y of [0.5, 0.56, 0.62]) patch(c, 'zij', [[0.76, y], [0.87, y], [0.87, y + 0.03], [0.76, y + 0.03]], { kleur: DEEP_BLACK, diep: 0.015 });
  // Starts from the same corner (0.66, 0.32) as the next seam; shift it in both or the door
  // outline opens.
  naad(c, 'zij', [[0.66, 0.32], [0.72, 0.86]]);
  naad(c, 'zij', [[0.66, 0.32], [-0.56, 0.32], [-0.58, 0.88]]);
  handle(c, -0.42, 0.75);
  // The centres are 0.24 apart and the radius is 0.078, which leaves about 0.08 between the
  // neighbouring lamps.
  for (const x of [0.46, 0.7]) roundLamp(c, 'achter', x, 0.655, 0.078, RED, DEEP_BLACK);
  naad(c, 'achter', [[-0.1, 0.54], [0.84, 0.54], [0.84, 0.94]]);
  patch(c, 'achter', [[-0.1, 0.3], [0.7, 0.3], [0.76, 0.42], [-0.1, 0.42]], { kleur: DEEP_BLACK, rond: 0.02, diep: 0.03 });
  splitter(c, 0.17, 0.2, 0.06, 0.87, 1.95, CARBON);
  sills(c, 0.17, 0.25, 0.02, CARBON);
  archTrims(c, CARBON);
  diffuser(c, [-1.9, -2.28], [0.24, 0.31], 0.68, [0, 0.3], CARBON);
  mirrors(c, [0.77, 0.66], 0.17, 0.11, c.body);
  // Height of the body under the wing. Blade and uprights are both measured from it, so they rise
  // and fall with the tail. The dak table gives about 0.98 here, which puts the wing near 1.22.
  const Y = L.bovenY(0, -1.95);
  vleugel(c, -1.92, -2.3, Y + 0.24, 0.86, c.body);
  if (!c.options.geenVleugel) {
    // The feet go 0.02 below Y to sink into the boot lid, and the tops use the same Y + 0.24 as
    // the wing. Change that height in both places. For s = 1 the upright fills x 0.535 to 0.565.
    for (const s of SIDES) prisma(c.m, [[-1.96, Y - 0.02], [-2.0, Y + 0.24], [-2.12, Y + 0.24], [-2.12, Y - 0.02]], s * 0.55 - 0.015, s * 0.55 + 0.015, c.body);
  }
  // Sampling the tail at the pipe's own x and y keeps it 0.02 outside the skin, also where the
  // corner curves away.
  uitlaat(c, 0.52, 0.4, L.achterZ(0.52, 0.4) - 0.02, 0.07, [0.55, 0.45, 0.7]);
  // 0.94 is where the windscreen ends in cutWindows.
  bonnet(c, 0.94, 0.7, 2);
  klaar(c);
}
