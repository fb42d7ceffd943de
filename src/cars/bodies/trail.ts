// biome-ignore-all format: tables of points read best in pairs
/** Boxy off-roader: upright glass, a rack on the roof and the spare wheel on the tailgate. */
import type { Vec3 } from '../../core/base/math';
import { doos } from '../../core/shapes/mesh';
import type { BodyDef } from '../body/bodygen';
import { AMBER, archTrims, beginCar, type CarBuild, chassis, DEEP_BLACK, GRILLE, handle, klaar, mirrors, naad, patch, ringBuis, roundLamp, SIDES, sideBoxes, spareWheel, trimStrip, uitlaat } from '../body/bodyparts';
import { cutWindows } from '../body/glass';
import { buis } from '../body/primitives';

const BLACK_TRIM: Vec3 = [0.035, 0.035, 0.037];
const STEEL: Vec3 = [0.42, 0.43, 0.47];
const LAMP: Vec3 = [1.9, 1.85, 1.6];
const RED: Vec3 = [1.7, 0.08, 0.06];
/** The wheels are this much larger than those of a road car. */
const WHEEL_SCALE = 1.18;

/**
 * The wheels are worked out here instead of by wielenVoor. 0.42 * 1.18 gives a centre height of
 * about 0.496, and r adds 0.07 of room to that, about 0.566. cabine begins at -2.6, behind z0, so
 * the cabin runs right through the tail, and dak climbs from 1.3 to 1.9 within 0.04 to make the
 * back upright.
 */
const TRAIL: BodyDef = {
  z0: -2.12, z1: 2.12,
  breed: [[-2.12, 0.9], [-1.9, 0.93], [1.9, 0.93], [2.12, 0.9]],
  bodem: [[-2.12, 0.66], [2.12, 0.66]],
  gordel: [[-2.12, 1.28], [1.6, 1.28], [2.12, 1.24]],
  dak: [[-2.12, 1.3], [-2.08, 1.9], [-1.98, 1.97], [0.42, 1.99], [0.56, 1.95], [0.86, 1.38], [0.94, 1.35], [2, 1.33], [2.12, 1.29]],
  heup: 0.12, heupH: 0, heupLang: 0.45,
  cabine: [-2.6, 0.84], kapBreed: 0.87, dek: 0.02,
  nKap: 8, nCab: 8, nOnder: 8, inval: 0.02, taille: 0.42,
  neusR: 0.1, neusW: 0.93, staartR: 0.06, staartW: 0.95,
  noseHood: 0.03, noseChin: 0.03, tailHood: 0.015, tailChin: 0.03,
  bol: 0.04, fender: 0.03,
  wielen: [1.35, -1.35].map((z) => ({ z, y: 0.42 * WHEEL_SCALE, x: 0.98, r: 0.42 * WHEEL_SCALE + 0.07 })),
  crease: 24, angular: true,
};

export function bouwTrail(b: CarBuild): void {
  const c = beginCar(b, TRAIL);
  const L = c.vorm;
  // The posts at z -0.3 and -1.12 stand above the door seams drawn at the same positions below,
  // and take the body colour. Move post and seam together.
  cutWindows(c, {
    voor: [0.54, 0.84], achter: [-1.93, -2.1], rearY: 1.42,
    frontPillar: [[0.76, 1.33], [0.47, 1.88]], rearPillar: [[-2.0, 1.3], [-1.96, 1.9]], stijl: [0.05, 0.08], windowX: [0.74, 0.66],
    between: [[-0.3, -0.3, 0.1], [-1.12, -1.12, 0.1]], boven: 0.84, onder: 0.06, betweenColour: c.body,
  });
  patch(c, 'voor', [[-0.1, 0.92], [0.46, 0.92], [0.46, 1.22], [-0.1, 1.22]], { kleur: GRILLE, rond: 0.03, diep: 0.04, rand: STEEL, randDik: 0.018 });
  // The bars start at y 0.985, 1.04, 1.095 and 1.15, and the last ends at 1.166, inside the
  // grille's 0.92 to 1.22. Their fronts stay 0.005 behind the skin, so they lie in the 0.04 deep
  // recess.
  for (let k = 0; k < 4; k++) {
    const y = 0.985 + 0.055 * k;
    doos(c.m, -0.44, y, L.voorZ(0, y) - 0.035, 0.44, y + 0.016, L.voorZ(0, y) - 0.005, STEEL);
  }
  roundLamp(c, 'voor', 0.67, 1.08, 0.125, LAMP, BLACK_TRIM);
  // ringBuis gets a signed x, so it is called per side. The depth is asked once at x 0.67 for
  // both, which counts on a symmetrical nose.
  for (const s of SIDES) ringBuis(c, s * 0.67, 1.08, L.voorZ(0.67, 1.08) + 0.004, 0.13, STEEL, 0.012);
  patch(c, 'voor', [[0.58, 0.87], [0.76, 0.87], [0.76, 0.92], [0.58, 0.92]], { stof: 'licht', kleur: AMBER });

  naad(c, 'zij', [[0.72, 0.7], [0.72, 1.3]]);
  naad(c, 'zij', [[-0.3, 0.7], [-0.3, 1.3]]);
  // The rear door steps up round the wheel. Its corner at (-0.76, 0.7) is about 0.62 from the
  // wheel centre, just outside the 0.566 opening; a larger WHEEL_SCALE eats into that margin.
  naad(c, 'zij', [[-0.3, 0.7], [-0.76, 0.7], [-0.92, 1.0], [-1.12, 1.1], [-1.12, 1.3]]);
  for (const z of [-0.16, -0.98]) handle(c, z, 1.16);
  patch(c, 'boven', [[0.14, 1.15], [0.44, 1.15], [0.44, 1.55], [0.14, 1.55]], { kleur: BLACK_TRIM, rond: 0.02 });
  naad(c, 'boven', [[0.74, 0.98], [0.74, 2.06]]);

  patch(c, 'achter', [[0.7, 0.94], [0.86, 0.94], [0.86, 1.2], [0.7, 1.2]], { kleur: BLACK_TRIM, diep: 0.01 });
  trimStrip(c, 'achter', [[0.78, 0.96], [0.78, 1.08]], 0.12, RED);
  trimStrip(c, 'achter', [[0.78, 1.1], [0.78, 1.18]], 0.12, AMBER);
  naad(c, 'achter', [[0.62, 0.94], [0.62, 1.36]]);
  const Z = L.achterZ(0, 1.2);
  // The direction [0, 0, -1] faces backwards, and the position lies 0.02 inside the skin, so the
  // wheel is carried against the tailgate.
  spareWheel(c, [0, 1.2, Z + 0.02], [0, 0, -1], 0.4, 0.24, STEEL);

  // The bumper goes 0.1 into the body and stands 0.13 out of it. One depth from the centre line
  // serves its full width, which keeps the face flat.
  doos(c.m, -1.0, 0.64, L.voorZ(0, 0.9) - 0.1, 1.0, 0.84, L.voorZ(0, 0.9) + 0.13, BLACK_TRIM);
  // Here outward is negative z, so the 0.12 that sticks out is subtracted and the 0.1 inside is
  // added.
  doos(c.m, -1.0, 0.64, L.achterZ(0, 0.9) - 0.12, 1.0, 0.84, L.achterZ(0, 0.9) + 0.1, BLACK_TRIM);
  // The tube starts 0.02 ahead of the bumper face, and its radius of 0.03 bridges that distance,
  // so the hooks touch the bumper.
  for (const s of SIDES) buis(c.m, [[s * 0.42, 0.7, L.voorZ(0, 0.9) + 0.15], [s * 0.42, 0.78, L.voorZ(0, 0.9) + 0.17]], 0.03, 8, [0.8, 0.12, 0.08]);
  archTrims(c, BLACK_TRIM, 0.02, 0.07);
  chassis(c, 0.62);
  // The step ends at z 0.72 on both ends, short of the wheel openings, which begin at about 1.35 -
  // 0.566 = 0.784.
  sideBoxes(c, [0.8, 1.08], [0.56, 0.6], [-0.72, 0.72], STEEL);
  sideBoxes(c, [0.7, 0.76], [0.58, 0.68], [-0.5, -0.44], DEEP_BLACK);
  sideBoxes(c, [0.7, 0.76], [0.58, 0.68], [0.44, 0.5], DEEP_BLACK);
  mirrors(c, [0.88, 0.72], 0.16, 0.14, BLACK_TRIM);

  // Sampled at x 0.6, near the rails, and not on the centre line. This one height serves the whole
  // rack, so it stays level even though the roof slopes a little.
  const roof = L.bovenY(0.6, -0.8);
  for (const s of SIDES) {
    // The rail begins and ends 0.02 under the roof height so its feet sink in, and runs 0.09 above
    // it between z 0.22 and -1.78.
    buis(c.m, [[s * 0.7, roof - 0.02, 0.3], [s * 0.7, roof + 0.09, 0.22], [s * 0.7, roof + 0.09, -1.78], [s * 0.7, roof - 0.02, -1.86]], 0.02, 8, BLACK_TRIM);
  }
  // The ends at x 0.7 lie on the centre lines of the rails, and 0.016 is thinner than their 0.02,
  // so the cut ends are hidden. Every z here must stay within the straight part of the rail.
  for (const z of [0.1, -0.3, -0.7, -1.1, -1.5]) buis(c.m, [[-0.7, roof + 0.09, z], [0.7, roof + 0.09, z]], 0.016, 8, BLACK_TRIM);
  uitlaat(c, 0.6, 0.6, -2.12, 0.045, STEEL);
  klaar(c);
}
