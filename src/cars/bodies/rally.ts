// biome-ignore-all format: tables of points read best in pairs
/** Short hatchback for gravel: wide arches, lamps on the bonnet, a scoop on the roof, red mud flaps. */
import type { Vec3 } from '../../core/base/math';
import { bol, doos } from '../../core/shapes/mesh';
import { type BodyDef, wielenVoor } from '../body/bodygen';
import { archTrims, beginCar, bonnet, type CarBuild, GRILLE, handle, klaar, LAMP_GLASS, lip, louvres, mirrors, naad, patch, RED, ringBuis, SIDES, sideBoxes, sills, splitter, trimStrip, uitlaat, WHITE } from '../body/bodyparts';
import { cutWindows } from '../body/glass';
import { prisma } from '../body/primitives';
import { circle } from '../body/skin';

const DARK: Vec3 = [0.04, 0.04, 0.042];
/**
 * The components go above 1 to make the lamp brighter than plain white paint such as DISC.
 */
const LAMP: Vec3 = [1.8, 1.7, 1.35];
const DISC: Vec3 = [0.94, 0.94, 0.92];
const MUDFLAP: Vec3 = [0.3, 0.012, 0.014];

/**
 * bodem stays at 0.3 or higher, which gives the car its ground clearance. sills, splitter and the
 * mud flaps use fixed heights of their own, so they do not follow when this table changes.
 */
const RALLY: BodyDef = {
  z0: -2.06, z1: 2.1,
  breed: [[-2.06, 0.84], [-1.6, 0.88], [0, 0.87], [1.5, 0.86], [2.1, 0.8]],
  bodem: [[-2.06, 0.36], [-1.7, 0.3], [1.7, 0.3], [2.1, 0.36]],
  gordel: [[-2.06, 0.92], [-1.2, 0.92], [0, 0.9], [1.2, 0.88], [1.9, 0.8], [2.1, 0.68]],
  dak: [[-2.06, 1], [-1.95, 1.18], [-1.7, 1.38], [-1.2, 1.44], [0.1, 1.45], [0.75, 1.12], [1.05, 0.98], [1.7, 0.92], [2.1, 0.74]],
  heup: 0.17, heupH: 0.12, heupLang: 0.58,
  cabine: [-1.92, 0.9], kapBreed: 0.76, dek: 0.03,
  nKap: 5, nCab: 4.2, nOnder: 4, inval: 0.04, taille: 0.45,
  neusR: 0.22, neusW: 0.8, staartR: 0.1, staartW: 0.92,
  wielen: wielenVoor(0.9, 1.22, -1.25, 0.5),
};

export function bouwRally(b: CarBuild): void {
  const c = beginCar(b, RALLY);
  // The shape can be asked where the skin lies: bovenY(x, z) gives a height, voorZ(x, y) and
  // achterZ(x, y) a position along the car. Loose parts below are placed from those answers.
  const L = c.vorm;
  cutWindows(c, {
    voor: [0.16, 0.96], achter: [-1.66, -1.94], rearY: 1.06,
    frontPillar: [[0.92, 0.93], [0.14, 1.36]], rearPillar: [[-1.86, 0.94], [-1.58, 1.36]],
    between: [[-0.42, -0.42, 0.07]],
  });
  patch(c, 'voor', [[0.5, 0.68], [0.84, 0.7], [0.86, 0.84], [0.54, 0.82]], { kleur: LAMP_GLASS, rond: 0.03, diep: 0.015 });
  trimStrip(c, 'voor', [[0.53, 0.695], [0.82, 0.715], [0.835, 0.81]], 0.016, WHITE);
  patch(c, 'voor', [[-0.1, 0.36], [0.62, 0.36], [0.7, 0.54], [-0.1, 0.54]], { kleur: GRILLE, rond: 0.03, diep: 0.05, rand: DARK });
  patch(c, 'voor', [[-0.1, 0.7], [0.44, 0.7], [0.44, 0.78], [-0.1, 0.78]], { kleur: GRILLE, rond: 0.02, diep: 0.02 });
  // The disc is centred on z 0.1, halfway between the door seams at 0.62 and -0.42. plainDoors
  // leaves it out.
  if (!c.options.plainDoors) patch(c, 'zij', circle(0.1, 0.66, 0.2), { kleur: DISC });
  naad(c, 'zij', [[0.62, 0.38], [0.68, 0.92]]);
  naad(c, 'zij', [[0.62, 0.38], [-0.42, 0.38], [-0.44, 0.92]]);
  handle(c, -0.3, 0.82);
  patch(c, 'achter', [[0.56, 0.78], [0.84, 0.78], [0.84, 1.0], [0.66, 1.0]], { kleur: LAMP_GLASS, rond: 0.02 });
  trimStrip(c, 'achter', [[0.6, 0.82], [0.8, 0.82], [0.8, 0.97]], 0.03, RED);
  archTrims(c, DARK, 0.016, 0.05);
  sills(c, 0.24, 0.36, 0.03, DARK);
  splitter(c, 0.28, 0.31, 0.05, 0.84, 1.72, DARK);
  patch(c, 'achter', [[-0.1, 0.36], [0.84, 0.36], [0.84, 0.52], [-0.1, 0.52]], { kleur: DARK });

  // Roof height on the centre line; the scoop and its opening are measured from it, so they follow
  // a change in dak.
  const top = L.bovenY(0, -0.2);
  // Both ends of the profile dip 0.02 below the roof height, which sinks the scoop into the roof.
  prisma(c.m, [[-0.02, top - 0.02], [-0.05, top + 0.085], [-0.3, top + 0.08], [-0.72, top - 0.02]], -0.18, 0.18, c.body);
  // The dark block reaches z -0.025, slightly ahead of the sloping front of the scoop, so it shows
  // as an opening. Further back it would vanish inside the scoop.
  doos(c.m, -0.15, top + 0.005, -0.06, 0.15, top + 0.065, -0.025, DARK);
  lip(c, [-1.4, -2.0], 0.62, 0.03, c.body);
  // One depth for all the bonnet lamps and their bar, taken on the centre line, so they stand in a
  // straight row although the nose is rounded.
  const lat = L.voorZ(0, 0.72) - 0.02;
  for (const x of [0.2, 0.55]) {
    for (const s of SIDES) {
      bol(c.m, s * x, 0.92, lat, 0.13, 0.13, 0.07, DARK, 18, 10);
      // The housing reaches lat + 0.07 and this flatter ball lat + 0.05 + 0.03 = lat + 0.08, so
      // the glass comes 0.01 out of the front. The ring of 0.115 covers the step between radius
      // 0.108 and 0.13.
      bol(c.m, s * x, 0.92, lat + 0.05, 0.108, 0.108, 0.03, LAMP, 18, 8);
      ringBuis(c, s * x, 0.92, lat + 0.045, 0.115, DARK, 0.014);
    }
  }
  // The bar's top at 0.81 overlaps the lamps, whose undersides are at 0.92 - 0.13 = 0.79, and its
  // ends at 0.62 stop behind the outer pair.
  doos(c.m, -0.62, 0.77, lat - 0.03, 0.62, 0.81, lat + 0.02, DARK);
  sideBoxes(c, [0.78, 1.0], [0.13, 0.46], [-1.83, -1.81], MUDFLAP);
  mirrors(c, [0.78, 0.62], 0.17, 0.12, c.body);
  // The tail faces negative z, so subtracting 0.02 brings the pipe out of the skin.
  uitlaat(c, 0.5, 0.38, L.achterZ(0.5, 0.4) - 0.02, 0.055);
  bonnet(c, 0.96, 0.62, 1.72);
  louvres(c, [0.16, 0.46], 1.28, 4);
  klaar(c);
}
