// biome-ignore-all format: tables of points read best in pairs
import type { Vec3 } from '../../core/math';
import { type BodyDef, wielenVoor } from '../body/bodygen';
import { AMBER, type Bouw, begin, boogranden, greep, klaar, lip, naad, ROOSTER, spiegels, strook, uitlaat, vlek, ZWART } from '../body/bodyparts';
import { ruiten } from '../body/glass';
import { verf } from '../body/skin';

const ZWARTE: Vec3 = [0.05, 0.05, 0.055];
const ONDER: Vec3 = [0.06, 0.06, 0.065];
const ROOD: Vec3 = [1.7, 0.1, 0.06];
const ORANJE: Vec3 = [1.2, 0.5, 0.1];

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
  neusKap: 0.08, neusKin: 0.06, staartKap: 0.02, staartKin: 0.06,
  wielen: wielenVoor(0.88, 1.25, -1.2, 0.46),
  kreuk: 14, hoekig: true, spatbord: 0.03,
};

/** Folded-paper coupé of the eighties: lamps under lids, black lower body, a band of lamps behind. */
export function bouwTokai(b: Bouw): void {
  const c = begin(b, TOKAI);
  const L = c.vorm;
  ruiten(c, {
    voor: [0.04, 0.74], achter: [-0.98, -1.5],
    aStijl: [[0.7, 0.82], [0.03, 1.19]], cStijl: [[-1.3, 0.86], [-0.95, 1.19]], stijl: [0.06, 0.16],
    tussen: [[-0.5, -0.5, 0.06]], boven: 0.78,
  });
  verf(c.huid, [(q) => 0.5 - q.p[1], (q) => -1 - q.s], 'trim', ONDER);
  naad(c, 'boven', [[0.42, 1.62], [0.74, 1.62], [0.74, 1.96], [0.42, 1.96], [0.42, 1.62]], 0.01);
  vlek(c, 'voor', [[-0.1, 0.55], [0.5, 0.55], [0.5, 0.64], [-0.1, 0.64]], { kleur: ROOSTER, diep: 0.02 });
  vlek(c, 'voor', [[0.56, 0.55], [0.9, 0.55], [0.9, 0.64], [0.56, 0.64]], { kleur: ZWARTE, diep: 0.01 });
  strook(c, 'voor', [[0.59, 0.595], [0.88, 0.595]], 0.05, AMBER);
  vlek(c, 'voor', [[-0.1, 0.34], [0.6, 0.34], [0.6, 0.42], [-0.1, 0.42]], { kleur: ROOSTER, diep: 0.03, op: ['trim'] });
  naad(c, 'zij', [[0.58, 0.5], [0.62, 0.82]]);
  naad(c, 'zij', [[-0.54, 0.5], [-0.56, 0.86]]);
  greep(c, -0.4, 0.74);
  vlek(c, 'achter', [[-0.1, 0.62], [0.9, 0.62], [0.9, 0.8], [-0.1, 0.8]], { kleur: ZWARTE, diep: 0.015 });
  strook(c, 'achter', [[0.4, 0.71], [0.86, 0.71]], 0.11, ROOD);
  strook(c, 'achter', [[0.16, 0.71], [0.38, 0.71]], 0.08, ORANJE);
  boogranden(c, ZWARTE, 0.014);
  spiegels(c, [0.76, 0.5], 0.14, 0.1, ZWART);
  lip(c, [-1.8, -2.1], 0.72, 0.05, ZWARTE);
  uitlaat(c, 0.55, 0.32, L.achterZ(0.55, 0.36) - 0.02, 0.045, [0.6, 0.6, 0.6]);
  klaar(c);
}
