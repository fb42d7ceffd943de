// biome-ignore-all format: tables of points read best in pairs
/** Twelve-cylinder coupé: a long bonnet, an oval mouth with a chrome bar, round lamps behind. */
import type { Vec3 } from '../../core/base/math';
import { type BodyDef, wielenVoor } from '../body/bodygen';
import { archTrims, beginCar, bonnet, CARBON, type CarBuild, CHROME, DEEP_BLACK, diffuser, GRILLE, handle, klaar, LAMP_GLASS, mirrors, naad, patch, RED, roundLamp, sills, trimStrip, uitlaat, WHITE } from '../body/bodyparts';
import { cutWindows } from '../body/glass';
import { buis } from '../body/primitives';
import { circle } from '../body/skin';

const DARK: Vec3 = [0.04, 0.04, 0.042];

/**
 * The arch top plus fender, 0.42 + 0.47 + 0.045 = 0.935, lies at least 0.195 above the front
 * shoulder, so that gap and not heupH 0.15 sets the lift of the front wing. At the rear the
 * shoulder is near 0.84 and heupH wins.
 */
const VULCANO: BodyDef = {
  z0: -2.3, z1: 2.44,
  breed: [[-2.3, 0.84], [-1.8, 0.94], [-0.6, 0.92], [0.6, 0.9], [1.8, 0.87], [2.44, 0.68]],
  bodem: [[-2.3, 0.32], [-1.9, 0.22], [2.1, 0.22], [2.44, 0.3]],
  gordel: [[-2.3, 0.86], [-1.4, 0.84], [-0.2, 0.78], [1, 0.74], [1.9, 0.66], [2.44, 0.52]],
  dak: [[-2.3, 1.0], [-2.1, 0.985], [-1.9, 0.98], [-1.4, 1.06], [-0.75, 1.24], [-0.2, 1.24], [0.25, 1.02], [0.55, 0.88], [1.5, 0.84], [2.2, 0.68], [2.44, 0.56]],
  heup: 0.12, heupH: 0.15, heupLang: 0.7,
  cabine: [-1.75, 0.45], kapBreed: 0.68, dek: 0.03,
  nKap: 3.6, nCab: 2.4, inval: 0.05, taille: 0.5,
  neusR: 0.42, neusW: 0.6, staartR: 0.2, staartW: 0.8,
  wielen: wielenVoor(0.93, 1.45, -1.35),
};

export function bouwVulcano(b: CarBuild): void {
  const c = beginCar(b, VULCANO);
  const L = c.vorm;
  cutWindows(c, {
    voor: [-0.22, 0.46], achter: [-1.1, -1.68],
    frontPillar: [[0.5, 0.79], [-0.2, 1.11]], rearPillar: [[-1.55, 0.86], [-0.95, 1.14]],
  });
  patch(c, 'voor', [[0.5, 0.56], [0.76, 0.6], [0.86, 0.78], [0.7, 0.74]], { kleur: LAMP_GLASS, rond: 0.04, diep: 0.012 });
  trimStrip(c, 'voor', [[0.54, 0.575], [0.76, 0.615], [0.84, 0.75]], 0.015, WHITE);
  patch(c, 'voor', circle(0, 0.42, 0.46, 0.1), { kleur: GRILLE, diep: 0.06, rand: CHROME, randDik: 0.014 });
  // The shape was made from the sections before the mouth was sunk 0.06, so the bar hangs 0.006
  // behind the body's front and not on the grille. It goes straight into the mesh, hence the
  // points on both sides of the middle.
  buis(c.m, [-0.44, -0.3, -0.15, 0, 0.15, 0.3, 0.44].map((x): Vec3 => [x, 0.43, L.voorZ(x, 0.43) - 0.006]), 0.011, 8, CHROME);

  patch(c, 'zij', [[0.66, 0.5], [0.9, 0.46], [0.86, 0.72], [0.72, 0.74]], { kleur: DEEP_BLACK, rond: 0.03, diep: 0.03, rand: CHROME, randDik: 0.008 });
  patch(c, 'boven', [[0.16, 1.0], [0.36, 0.94], [0.36, 1.4], [0.2, 1.46]], { kleur: DEEP_BLACK, rond: 0.04, diep: 0.025 });
  naad(c, 'zij', [[0.42, 0.3], [0.46, 0.82]]);
  // The lower rear corner is cut off to stay ahead of the rear arch, which begins at -1.35 + 0.47
  // = -0.88.
  naad(c, 'zij', [[0.42, 0.3], [-0.66, 0.3], [-0.8, 0.46], [-0.82, 0.84]]);
  handle(c, -0.62, 0.7, CHROME);

  for (const x of [0.38, 0.64]) roundLamp(c, 'achter', x, 0.78, 0.08, RED, CHROME);
  patch(c, 'achter', [[-0.1, 0.3], [0.7, 0.3], [0.64, 0.45], [-0.1, 0.45]], { kleur: DEEP_BLACK, rond: 0.03, diep: 0.04 });
  // Pipes aren't mirrored, so all four are listed. Their rims end at -2.29 - 0.03 = -2.32, just
  // behind the tail at -2.3.
  for (const x of [-0.5, -0.37, 0.37, 0.5]) uitlaat(c, x, 0.37, -2.29, 0.048, CHROME);
  sills(c, 0.18, 0.26, 0.015, DARK);
  archTrims(c, c.body, 0.01);
  mirrors(c, [0.74, 0.26], 0.18, 0.12, c.body);
  // The foot 0.46 repeats the front end of the windscreen above; change them together. The seam
  // then crosses the middle at z = 0.6.
  bonnet(c, 0.46, 0.6, 1.95);
  diffuser(c, [-1.9, -2.28], [0.22, 0.3], 0.66, [0.2, 0.46], CARBON);
  // Stays last, as patches, seams and arch bands change the skin and not the mesh.
  klaar(c);
}
