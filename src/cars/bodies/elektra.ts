// biome-ignore-all format: tables of points read best in pairs
/** Electric drop shape: one sheet of glass from bonnet to tail, lines of light in place of a grille. */
import type { Vec3 } from '../../core/base/math';
import { type BodyDef, wielenVoor } from '../body/bodygen';
import { archTrims, beginCar, bonnet, CARBON, type CarBuild, DEEP_BLACK, diffuser, klaar, LAMP_GLASS, mirrors, naad, patch, SIDES, sills, trimStrip } from '../body/bodyparts';
import { cutWindows } from '../body/glass';
import { buis, prisma } from '../body/primitives';

const LIGHT: Vec3 = [0.4, 2, 2.4];
const RED: Vec3 = [2, 0.15, 0.3];

/**
 * dak is a single arch, highest at 1.16 near z = -0.3 and falling to both ends without a step for
 * bonnet or boot. The long cabine, from -1.85 to 1.2, goes with it.
 */
const ELEKTRA: BodyDef = {
  z0: -2.36, z1: 2.46,
  breed: [[-2.36, 0.74], [-1.9, 0.92], [-0.8, 0.96], [0.6, 0.93], [1.8, 0.88], [2.46, 0.66]],
  bodem: [[-2.36, 0.32], [-1.9, 0.22], [2.1, 0.22], [2.46, 0.28]],
  gordel: [[-2.36, 0.74], [-1.6, 0.8], [-0.4, 0.74], [0.8, 0.68], [1.8, 0.6], [2.46, 0.46]],
  dak: [[-2.36, 0.78], [-1.8, 0.92], [-1, 1.08], [-0.3, 1.16], [0.4, 1.06], [1, 0.86], [1.6, 0.72], [2.2, 0.6], [2.46, 0.5]],
  heup: 0.12, heupH: 0.16, heupLang: 0.75,
  cabine: [-1.85, 1.2], kapBreed: 0.66, dek: 0.02,
  nKap: 2.6, nCab: 2.2, inval: 0.05, taille: 0.45,
  neusR: 0.5, neusW: 0.4, staartR: 0.45, staartW: 0.45,
  wielen: wielenVoor(0.95, 1.45, -1.45),
};

/**
 * Unlike the other bodies here, it has a part that depends on an option: the rear wing. The rest
 * is built either way, and klaar comes after that choice.
 */
export function bouwElektra(b: CarBuild): void {
  const c = beginCar(b, ELEKTRA);
  // There is no between here, so no pillar is asked for in the side glass.
  cutWindows(c, {
    voor: [0.1, 1.12], achter: [-0.9, -1.7],
    frontPillar: [[1.08, 0.72], [0.2, 1.0]], rearPillar: [[-1.6, 0.82], [-0.8, 1.02]],
    glas: [0.03, 0.05, 0.09], dome: true,
  });
  patch(c, 'voor', [[-0.1, 0.4], [0.5, 0.44], [0.5, 0.5], [-0.1, 0.45]], { kleur: LAMP_GLASS });
  // Shares the edge at x = 0.5 with the patch before it, so the two form one band that bends
  // upward there.
  patch(c, 'voor', [[0.5, 0.44], [0.94, 0.62], [0.92, 0.7], [0.5, 0.5]], { kleur: LAMP_GLASS });
  // Has its bend at x = 0.5 too, and stays inside the band: 0.468 lies between 0.44 and 0.5.
  trimStrip(c, 'voor', [[-0.1, 0.422], [0.5, 0.468], [0.92, 0.655]], 0.018, LIGHT);
  patch(c, 'voor', [[-0.1, 0.3], [0.5, 0.3], [0.6, 0.37], [-0.1, 0.37]], { kleur: DEEP_BLACK, rond: 0.03, diep: 0.03 });
  patch(c, 'achter', [[-0.1, 0.7], [0.84, 0.68], [0.84, 0.77], [-0.1, 0.79]], { kleur: LAMP_GLASS });
  trimStrip(c, 'achter', [[-0.1, 0.745], [0.84, 0.725]], 0.024, RED);
  patch(c, 'achter', [[-0.1, 0.34], [0.6, 0.34], [0.7, 0.46], [-0.1, 0.46]], { kleur: DEEP_BLACK, rond: 0.03, diep: 0.03 });
  // Limited to 'lak'. At 0.37 it runs 0.04 below the foot of the door seams.
  trimStrip(c, 'zij', [[0.9, 0.37], [-0.9, 0.37]], 0.014, LIGHT, ['lak']);
  naad(c, 'zij', [[0.72, 0.41], [0.78, 0.7]]);
  naad(c, 'zij', [[0.72, 0.41], [-0.5, 0.41], [-0.66, 0.52], [-0.68, 0.78]]);
  sills(c, 0.17, 0.26, 0.02, DEEP_BLACK);
  archTrims(c, c.body, 0.01);
  mirrors(c, [0.7, 0.66], 0.2, 0.12, DEEP_BLACK);
  // Blade, struts and the red line leave together, so no strut or light is left hanging without
  // the wing.
  if (!c.options.geenVleugel) {
    prisma(c.m, [[-1.95, 1.16], [-2.02, 1.185], [-2.12, 1.195], [-2.36, 1.18], [-2.36, 1.165], [-2.12, 1.16]], -0.88, 0.88, c.body);
    // The struts end at 1.17, inside the blade, whose underside is at 1.16. Each is 0.024 thick.
    for (const s of SIDES) prisma(c.m, [[-1.85, 0.86], [-2.02, 1.17], [-2.12, 1.17], [-2, 0.84]], s * 0.55 - 0.012, s * 0.55 + 0.012, DEEP_BLACK);
    // Lies along the rear edge of the blade, between its 1.165 and 1.18, and stops 0.01 short of
    // each end.
    buis(c.m, [[-0.87, 1.172, -2.36], [0.87, 1.172, -2.36]], 0.01, 6, RED);
  }
  // Starts at 1.12, where the front glass ends; change both together.
  bonnet(c, 1.12, 0.66, 2.05);
  diffuser(c, [-1.9, -2.32], [0.22, 0.3], 0.7, [0.2, 0.5], CARBON);
  klaar(c);
}
