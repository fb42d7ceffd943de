// biome-ignore-all format: tables of points read best in pairs
import type { Vec3 } from '../../core/math';
import { bol, doos } from '../../core/mesh';
import type { BodyDef } from '../body/bodygen';
import { AMBER, type Bouw, begin, boogranden, greep, klaar, naad, onderstel, ROOSTER, reservewiel, ringBuis, rondeLamp, spiegels, strook, vlek, ZIJDEN, zijDozen } from '../body/bodyparts';
import { ruiten } from '../body/glass';
import { buis } from '../body/primitives';

const ZWARTE: Vec3 = [0.035, 0.035, 0.037];
const STAAL: Vec3 = [0.45, 0.46, 0.5];
const LAMP: Vec3 = [1.9, 1.85, 1.6];
const ROOD: Vec3 = [1.6, 0.08, 0.06];
const LAADVLOER: Vec3 = [0.09, 0.09, 0.1];
/** The wheels are this much larger than those of a road car. */
const WIEL = 1.35;

const BRUTE: BodyDef = {
  z0: -3.25, z1: 2.68,
  breed: [[-3.25, 0.98], [-3, 1], [2.4, 1], [2.68, 0.95]],
  bodem: [[-3.25, 0.78], [2.68, 0.78]],
  gordel: [[-3.25, 1.48], [2, 1.48], [2.68, 1.4]],
  dak: [[-3.25, 1.52], [-1.12, 1.52], [-1.04, 1.6], [-0.96, 2.22], [-0.86, 2.27], [0.5, 2.28], [0.66, 2.24], [1.0, 1.68], [1.08, 1.6], [2.3, 1.56], [2.68, 1.46]],
  heup: 0.3, heupH: 0, heupLang: 0.5,
  cabine: [-1.0, 1], kapBreed: 0.93, dek: 0.02,
  nKap: 9, nCab: 8, nOnder: 8, inval: 0.025, taille: 0.4,
  neusR: 0.1, neusW: 0.93, staartR: 0.06, staartW: 0.96,
  neusKap: 0.04, neusKin: 0.03, staartKap: 0.01, staartKin: 0.02,
  bol: 0.04, spatbord: 0.03,
  wielen: [1.75, -1.05, -2.45].map((z) => ({ z, y: 0.42 * WIEL, x: 1.12, r: 0.42 * WIEL + 0.085 })),
  kreuk: 24, hoekig: true,
};

/** Six-wheeled off-roader: square cab, open bed with a roll bar and a spare wheel, snorkel and winch. */
export function bouwBrute(b: Bouw): void {
  const c = begin(b, BRUTE);
  const L = c.vorm;
  ruiten(c, {
    voor: [0.66, 0.98], achter: [-0.82, -0.99], achterY: 1.74,
    aStijl: [[0.92, 1.52], [0.6, 2.14]], cStijl: [[-0.92, 1.5], [-0.86, 2.16]], stijl: [0.05, 0.08], ruitX: [0.8, 0.66],
    tussen: [[-0.08, -0.08, 0.1]], boven: 0.82, onder: 0.07, tussenKleur: c.body,
  });
  vlek(c, 'boven', [[-0.1, -3.14], [0.86, -3.14], [0.86, -1.14], [-0.1, -1.14]], { kleur: LAADVLOER, diep: 0.3, wand: LAADVLOER });

  vlek(c, 'voor', [[-0.1, 1.12], [0.46, 1.12], [0.46, 1.42], [-0.1, 1.42]], { kleur: ROOSTER, rond: 0.03, diep: 0.05, rand: STAAL, randDik: 0.02 });
  for (const x of [-0.36, -0.24, -0.12, 0, 0.12, 0.24, 0.36]) doos(c.m, x - 0.02, 1.13, L.voorZ(0, 1.3) - 0.045, x + 0.02, 1.41, L.voorZ(0, 1.3) - 0.004, ZWARTE);
  rondeLamp(c, 'voor', 0.7, 1.27, 0.13, LAMP, ZWARTE);
  for (const s of ZIJDEN) {
    ringBuis(c, s * 0.7, 1.27, L.voorZ(0.7, 1.27) + 0.004, 0.135, STAAL, 0.012);
    bol(c.m, s * 0.86, L.bovenY(0.86, 2.42) + 0.02, 2.42, 0.05, 0.035, 0.07, AMBER, 12, 6);
  }
  naad(c, 'zij', [[0.9, 0.84], [0.9, 1.5]]);
  naad(c, 'zij', [[-0.08, 0.84], [-0.08, 1.5]]);
  naad(c, 'zij', [[-0.94, 1.2], [-0.94, 1.5]]);
  for (const z of [0.06, -0.78]) greep(c, z, 1.34);
  naad(c, 'boven', [[0.72, 1.16], [0.72, 2.6]]);
  vlek(c, 'boven', [[0.14, 1.3], [0.5, 1.3], [0.5, 1.75], [0.14, 1.75]], { kleur: ZWARTE, rond: 0.03 });
  vlek(c, 'achter', [[0.74, 1.02], [0.9, 1.02], [0.9, 1.38], [0.74, 1.38]], { kleur: ZWARTE, diep: 0.01 });
  strook(c, 'achter', [[0.82, 1.04], [0.82, 1.26]], 0.12, ROOD);
  strook(c, 'achter', [[0.82, 1.28], [0.82, 1.36]], 0.12, AMBER);
  naad(c, 'achter', [[-0.1, 0.86], [0.68, 0.86], [0.68, 1.5]]);

  buis(c.m, [[-0.8, 1.45, -1.22], [-0.8, 2.12, -1.24], [0.8, 2.12, -1.24], [0.8, 1.45, -1.22]], 0.04, 10, ZWARTE);
  for (const s of ZIJDEN) buis(c.m, [[s * 0.8, 2.08, -1.26], [s * 0.8, 1.44, -2.0]], 0.032, 10, ZWARTE);
  reservewiel(c, [0, 1.24, -2.42], [0, 1, 0], 0.5, 0.26, STAAL);

  const dak = L.bovenY(0.4, 0);
  doos(c.m, -0.76, dak + 0.02, 0.38, 0.76, dak + 0.06, 0.5, ZWARTE);
  doos(c.m, -0.74, dak + 0.05, 0.4, 0.74, dak + 0.17, 0.5, ZWARTE);
  for (const x of [-0.6, -0.36, -0.12, 0.12, 0.36, 0.6]) bol(c.m, x, dak + 0.11, 0.5, 0.09, 0.048, 0.03, LAMP, 16, 8);

  const Z = L.voorZ(0, 1.0);
  doos(c.m, -1.08, 0.72, Z - 0.1, 1.08, 1.0, Z + 0.14, ZWARTE);
  doos(c.m, -0.24, 0.78, Z + 0.14, 0.24, 0.93, Z + 0.22, STAAL);
  for (const s of ZIJDEN) buis(c.m, [[s * 0.36, 0.98, Z + 0.1], [s * 0.36, 1.14, Z + 0.13], [0, 1.14, Z + 0.14]], 0.03, 10, ZWARTE);
  doos(c.m, -1.02, 0.74, -3.36, 1.02, 0.92, -3.18, ZWARTE);
  boogranden(c, ZWARTE, 0.024, 0.08);
  onderstel(c, 0.76);
  zijDozen(c, [0.9, 1.2], [0.68, 0.73], [-0.3, 1.0], STAAL);
  for (const s of ZIJDEN) buis(c.m, [[s * 0.9, 0.74, -1.72], [s * 1.2, 0.7, -1.76]], 0.05, 14, STAAL);
  const x = L.zijX(1.3, 1.02);
  buis(c.m, [[x - 0.06, 1.3, 1.16], [x + 0.05, 1.42, 1.12], [x + 0.05, 1.6, 1.04], [x, 2.2, 0.74], [x, 2.34, 0.7]], 0.045, 12, ZWARTE);
  bol(c.m, x, 2.38, 0.72, 0.07, 0.07, 0.09, ZWARTE, 14, 8);
  spiegels(c, [0.95, 0.86], 0.18, 0.16, ZWARTE);
  klaar(c);
}
