// biome-ignore-all format: tables of points read best in pairs
/** Hot hatchback: short and upright, a slim grille over a yellow line. */
import type { Vec3 } from '../../core/base/math';
import { type BodyDef, wielenVoor } from '../body/bodygen';
import { archTrims, beginCar, bonnet, CARBON, type CarBuild, DEEP_BLACK, diffuser, GRILLE, handle, klaar, LAMP_GLASS, lip, louvres, mirrors, naad, patch, RED, roundLamp, sills, splitter, trimStrip, uitlaat, WHITE } from '../body/bodyparts';
import { cutWindows } from '../body/glass';

const YELLOW: Vec3 = [1.6, 1.2, 0.1];

/**
 * The glasshouse ends at -2.2, behind the tail at -1.98, so its rear fade (-2.5 to -2.05) is over
 * before the body begins and no boot deck appears. At the wheels the hub asks for a half width of
 * 0.9 + 0.18 = 1.08, more than breed plus heup gives, so heup has no say here.
 */
const VOLKS: BodyDef = {
  z0: -1.98, z1: 2,
  breed: [[-1.98, 0.86], [-1.6, 0.9], [0.5, 0.9], [1.7, 0.88], [2, 0.82]],
  bodem: [[-1.98, 0.34], [-1.7, 0.26], [1.7, 0.24], [2, 0.3]],
  gordel: [[-1.98, 0.96], [-1.2, 0.94], [0.3, 0.9], [1.4, 0.86], [2, 0.78]],
  dak: [[-1.98, 1], [-1.92, 1.16], [-1.72, 1.42], [-0.6, 1.48], [0.25, 1.44], [0.9, 1.06], [1.6, 0.96], [2, 0.86]],
  heup: 0.1, heupH: 0.08, heupLang: 0.55,
  cabine: [-2.2, 0.86], kapBreed: 0.78, dek: 0.03,
  nKap: 4.4, nCab: 3.6, inval: 0.05, taille: 0.45,
  neusR: 0.22, neusW: 0.78, staartR: 0.1, staartW: 0.92,
  wielen: wielenVoor(0.9, 1.25, -1.25),
};

export function bouwVolks(b: CarBuild): void {
  // Must come first: it also sets m.vorm, without which uitlaat and diffuser skip recording where
  // they end.
  const c = beginCar(b, VOLKS);
  const L = c.vorm;
  cutWindows(c, {
    voor: [0.2, 0.94], achter: [-1.7, -1.95], rearY: 1.06,
    frontPillar: [[0.9, 0.92], [0.2, 1.36]], rearPillar: [[-1.66, 0.98], [-1.42, 1.36]], stijl: [0.07, 0.2],
    between: [[-0.46, -0.46, 0.07]], boven: 0.76,
  });
  // The skin is only the half from x = 0 outward, so an outline that starts at -0.1 runs past the
  // middle and leaves no strip of paint there.
  patch(c, 'voor', [[-0.1, 0.66], [0.46, 0.66], [0.46, 0.77], [-0.1, 0.77]], { kleur: GRILLE, rond: 0.01, diep: 0.02 });
  patch(c, 'voor', [[0.46, 0.65], [0.92, 0.67], [0.94, 0.82], [0.48, 0.79]], { kleur: LAMP_GLASS, rond: 0.03, diep: 0.012 });
  // Strips take only to trim and glass by default, so they follow the patch they lie in.
  trimStrip(c, 'voor', [[-0.1, 0.665], [0.46, 0.665]], 0.014, YELLOW);
  trimStrip(c, 'voor', [[0.5, 0.67], [0.9, 0.69]], 0.016, WHITE);
  for (const x of [0.6, 0.77]) roundLamp(c, 'voor', x, 0.735, 0.036, WHITE, CARBON);
  patch(c, 'voor', [[-0.1, 0.32], [0.56, 0.32], [0.62, 0.53], [-0.1, 0.53]], { kleur: GRILLE, rond: 0.03, diep: 0.04, rand: CARBON });
  roundLamp(c, 'voor', 0.75, 0.43, 0.05, WHITE, DEEP_BLACK);
  naad(c, 'zij', [[0.66, 0.36], [0.72, 0.9]]);
  naad(c, 'zij', [[0.66, 0.36], [-0.46, 0.36], [-0.48, 0.94]]);
  handle(c, -0.32, 0.82, c.body);
  patch(c, 'achter', [[0.5, 0.78], [0.96, 0.78], [0.94, 0.95], [0.54, 0.94]], { kleur: LAMP_GLASS, rond: 0.03, diep: 0.01 });
  trimStrip(c, 'achter', [[0.56, 0.815], [0.9, 0.815], [0.9, 0.91]], 0.03, RED);
  naad(c, 'achter', [[-0.1, 0.56], [0.64, 0.56], [0.68, 0.78]]);
  patch(c, 'achter', [[-0.1, 0.34], [0.7, 0.34], [0.74, 0.46], [-0.1, 0.46]], { kleur: DEEP_BLACK, rond: 0.03, diep: 0.02 });
  diffuser(c, [-1.6, -1.96], [0.26, 0.34], 0.62, [0.2], CARBON);
  // One call makes one pipe, so both tips stand on the +x side. The rim lies 0.03 behind the given
  // z, thus 0.04 behind the skin.
  for (const x of [0.45, 0.59]) uitlaat(c, x, 0.42, L.achterZ(x, 0.42) - 0.01, 0.048, [0.7, 0.68, 0.66]);
  splitter(c, 0.2, 0.23, 0.04, 0.84, 1.62, CARBON);
  sills(c, 0.19, 0.28, 0.015, CARBON);
  archTrims(c, CARBON, 0.012, 0.03);
  mirrors(c, [0.82, 0.66], 0.16, 0.11, c.body);
  // Starts on the roof and reaches back over the rear window; at x = 0.64 the added height has run
  // out to 0.
  lip(c, [-1.5, -1.95], 0.64, 0.03, c.body);
  bonnet(c, 0.94, 0.66, 1.72);
  louvres(c, [0.2, 0.44], 1.24, 3);
  klaar(c);
}
