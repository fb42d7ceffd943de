// biome-ignore-all format: tables of points read best in pairs
/** Road racer of the sixties: swelling wings, round lamps, chrome and a number on the door. */
import type { Vec3 } from '../../core/base/math';
import { type BodyDef, wielenVoor } from '../body/bodygen';
import { archTrims, beginCar, bonnet, type CarBuild, CHROME, GRILLE, handle, klaar, louvres, mirrors, naad, patch, RED, roundLamp, SIDES, uitlaat } from '../body/bodyparts';
import { cutWindows } from '../body/glass';
import { buis } from '../body/primitives';
import { circle } from '../body/skin';

/**
 * Used in place of the WHITE from bodyparts; slightly warm, and kept below 1 as it is paint on the
 * door.
 */
const WHITE: Vec3 = [0.95, 0.95, 0.92];
const LAMP: Vec3 = [1.8, 1.7, 1.3];

/**
 * cabine is short, from -1.15 to 0.65 on a body from -2.24 to 2.38. Keep the first and last pairs
 * of the tables on those two ends.
 */
const RETRO: BodyDef = {
  z0: -2.24, z1: 2.38,
  breed: [[-2.24, 0.7], [-1.8, 0.76], [-0.4, 0.74], [0.9, 0.72], [1.9, 0.66], [2.38, 0.5]],
  bodem: [[-2.24, 0.34], [-1.8, 0.26], [1.9, 0.26], [2.38, 0.34]],
  gordel: [[-2.24, 0.8], [-1.3, 0.78], [0, 0.74], [1.3, 0.72], [2, 0.64], [2.38, 0.52]],
  dak: [[-2.24, 0.84], [-1.6, 0.92], [-1, 0.98], [-0.6, 1.08], [-0.1, 1.08], [0.35, 0.92], [0.6, 0.84], [1.6, 0.8], [2.2, 0.66], [2.38, 0.56]],
  heup: 0.24, heupH: 0.2, heupLang: 0.58,
  cabine: [-1.15, 0.65], kapBreed: 0.54, dek: 0.03,
  nKap: 2.6, nCab: 2.4, nOnder: 2.6, inval: 0.06, taille: 0.5,
  neusR: 0.5, neusW: 0.45, staartR: 0.12, staartW: 0.85,
  wielen: wielenVoor(0.86, 1.3, -1.3),
};

export function bouwRetro(b: CarBuild): void {
  const c = beginCar(b, RETRO);
  const L = c.vorm;
  cutWindows(c, {
    voor: [-0.12, 0.58], achter: [-0.75, -1.12],
    frontPillar: [[0.62, 0.75], [-0.1, 0.965]], rearPillar: [[-1.05, 0.82], [-0.62, 1.0]],
  });
  roundLamp(c, 'voor', 0.6, 0.72, 0.1, LAMP, CHROME);
  // An oval: 0.3 to either side and 0.085 up and down, so it spans y 0.365 to 0.535, just above
  // the bumper tube.
  patch(c, 'voor', circle(0, 0.45, 0.3, 0.085), { kleur: GRILLE, diep: 0.05, rand: CHROME, randDik: 0.014 });
  // Centred on z -0.08, midway between the upper ends of the door seams at 0.46 and -0.62.
  if (!c.options.plainDoors) patch(c, 'zij', circle(-0.08, 0.54, 0.165), { kleur: WHITE });
  naad(c, 'zij', [[0.42, 0.32], [0.46, 0.78]]);
  naad(c, 'zij', [[0.42, 0.32], [-0.52, 0.32], [-0.62, 0.78]]);
  handle(c, -0.46, 0.7, CHROME);
  roundLamp(c, 'achter', 0.56, 0.76, 0.06, RED, CHROME);
  // The depth is asked anew at each x, so the tube bends with the nose. It is sampled at y 0.36, a
  // little above the tube, because bodem already ends at 0.34 on the nose. Fewer points would cut
  // the curve.
  buis(c.m, [-0.6, -0.4, -0.2, 0, 0.2, 0.4, 0.6].map((x): Vec3 => [x, 0.34, L.voorZ(x, 0.36) + 0.03]), 0.024, 8, CHROME);
  // The same at the tail, where outward is negative z, hence the minus sign.
  buis(c.m, [-0.66, -0.4, 0, 0.4, 0.66].map((x): Vec3 => [x, 0.4, L.achterZ(x, 0.42) - 0.03]), 0.024, 8, CHROME);
  for (const s of SIDES) {
    // The 0.006 is added before multiplying by s, so it points outward for either sign. With a
    // tube radius of 0.014 the strip lies partly sunk in the door.
    const strip = [0.76, 0.4, 0, -0.4, -0.76].map((z): Vec3 => [s * (L.zijX(0.3, z) + 0.006), 0.3, z]);
    buis(c.m, strip, 0.014, 8, CHROME);
  }
  archTrims(c, c.body, 0.012);
  mirrors(c, [0.6, 0.4], 0.16, 0.12, CHROME);
  // The pipes end at z0; give them the new value if the tail moves.
  for (const x of [-0.24, 0.24]) uitlaat(c, x, 0.32, -2.24, 0.04, CHROME);
  // The 0.58 repeats the front end of the windscreen.
  bonnet(c, 0.58, 0.56, 1.9);
  louvres(c, [0.1, 0.34], 1.0, 6);
  klaar(c);
}
