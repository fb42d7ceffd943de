// biome-ignore-all format: tables of points read best in pairs
/** Folded-paper coupé of the eighties: lamps under lids, black lower body, a band of lamps behind. */
import type { Vec3 } from '../../core/base/math';
import { type BodyDef, wielenVoor } from '../body/bodygen';
import { AMBER, archTrims, beginCar, bonnet, type CarBuild, DEEP_BLACK, GRILLE, handle, klaar, lip, mirrors, naad, patch, trimStrip, uitlaat } from '../body/bodyparts';
import { cutWindows } from '../body/glass';
import { repaint } from '../body/skin';

const BLACK_TRIM: Vec3 = [0.05, 0.05, 0.055];
/**
 * Colour of the lower body; kept apart from BLACK_TRIM so that the two blacks can be tuned
 * separately.
 */
const LOWER_TRIM: Vec3 = [0.06, 0.06, 0.065];
const RED: Vec3 = [1.7, 0.1, 0.06];
const ORANGE: Vec3 = [1.2, 0.5, 0.1];

/**
 * breed holds 0.85 from z -1.8 to 1.8, so the flanks run straight. The small neusR and staartR
 * values go with that square plan, and the end pairs must stay on z0 and z1.
 */
const TOKAI: BodyDef = {
  z0: -2.1, z1: 2.1,
  breed: [[-2.1, 0.82], [-1.8, 0.85], [1.8, 0.85], [2.1, 0.8]],
  bodem: [[-2.1, 0.34], [-1.8, 0.26], [1.8, 0.24], [2.1, 0.3]],
  gordel: [[-2.1, 0.84], [-1.4, 0.84], [0.5, 0.8], [1.6, 0.76], [2.1, 0.7]],
  dak: [[-2.1, 0.93], [-1.8, 0.95], [-1.5, 0.98], [-0.95, 1.26], [0.05, 1.28], [0.7, 0.97], [1.4, 0.86], [2, 0.8], [2.1, 0.76]],
  heup: 0.05, heupH: 0.04, heupLang: 0.5,
  cabine: [-1.5, 0.7], kapBreed: 0.72, dek: 0.02,
  nKap: 7, nCab: 4.5, nOnder: 5, inval: 0.04, taille: 0.45,
  neusR: 0.1, neusW: 0.88, staartR: 0.06, staartW: 0.94,
  noseHood: 0.08, noseChin: 0.06, tailHood: 0.02, tailChin: 0.06,
  wielen: wielenVoor(0.88, 1.25, -1.2, 0.46),
  crease: 14, angular: true, fender: 0.03,
};

export function bouwTokai(b: CarBuild): void {
  const c = beginCar(b, TOKAI);
  const L = c.vorm;
  cutWindows(c, {
    voor: [0.04, 0.74], achter: [-0.98, -1.5],
    frontPillar: [[0.7, 0.82], [0.03, 1.19]], rearPillar: [[-1.3, 0.86], [-0.95, 1.19]], stijl: [0.06, 0.16],
    between: [[-0.5, -0.5, 0.06]], boven: 0.78,
  });
  // The first test is 0.5 minus the height: 0.2 at y 0.3, zero at 0.5 and -0.2 at 0.7, so the
  // colour border lies at y 0.5. This comes before the patches because the lower grille asks for
  // 'trim' through op.
  repaint(c.huid, [(q) => 0.5 - q.p[1], (q) => -1 - q.s], 'trim', LOWER_TRIM);
  // The last point repeats the first to close the outline of the lamp lid.
  naad(c, 'boven', [[0.42, 1.62], [0.74, 1.62], [0.74, 1.96], [0.42, 1.96], [0.42, 1.62]], 0.01);
  patch(c, 'voor', [[-0.1, 0.55], [0.5, 0.55], [0.5, 0.64], [-0.1, 0.64]], { kleur: GRILLE, diep: 0.02 });
  patch(c, 'voor', [[0.56, 0.55], [0.9, 0.55], [0.9, 0.64], [0.56, 0.64]], { kleur: BLACK_TRIM, diep: 0.01 });
  trimStrip(c, 'voor', [[0.59, 0.595], [0.88, 0.595]], 0.05, AMBER);
  // Its outline ends at y 0.42, wholly under the 0.5 border, so it has to be cut from 'trim'
  // instead of body paint.
  patch(c, 'voor', [[-0.1, 0.34], [0.6, 0.34], [0.6, 0.42], [-0.1, 0.42]], { kleur: GRILLE, diep: 0.03, op: ['trim'] });
  // Both door seams begin at y 0.5, on the border of the lower trim. Change the height in repaint
  // and these starting points must change with it.
  naad(c, 'zij', [[0.58, 0.5], [0.62, 0.82]]);
  naad(c, 'zij', [[-0.54, 0.5], [-0.56, 0.86]]);
  handle(c, -0.4, 0.74);
  patch(c, 'achter', [[-0.1, 0.62], [0.9, 0.62], [0.9, 0.8], [-0.1, 0.8]], { kleur: BLACK_TRIM, diep: 0.015 });
  trimStrip(c, 'achter', [[0.4, 0.71], [0.86, 0.71]], 0.11, RED);
  // Ends at x 0.38, and the red strip begins at 0.4, so a narrow dark line parts the colours. Both
  // run at y 0.71, the middle of the black panel.
  trimStrip(c, 'achter', [[0.16, 0.71], [0.38, 0.71]], 0.08, ORANGE);
  archTrims(c, BLACK_TRIM, 0.014);
  mirrors(c, [0.76, 0.5], 0.14, 0.1, DEEP_BLACK);
  lip(c, [-1.8, -2.1], 0.72, 0.05, BLACK_TRIM);
  // The pipe hangs at y 0.32, under the 0.34 where bodem ends, so the tail is sampled higher up,
  // at 0.36, where there is skin.
  uitlaat(c, 0.55, 0.32, L.achterZ(0.55, 0.36) - 0.02, 0.045, [0.6, 0.6, 0.6]);
  // Keep 0.74 equal to the front end of voor in cutWindows.
  bonnet(c, 0.74, 0.8, 1.98);
  klaar(c);
}
