// biome-ignore-all format: tables of points read best in pairs
import type { Vec3 } from '../../core/math';
import { type BodyDef, wielenVoor } from '../body/bodygen';
import { type Bouw, begin, boogranden, CARBON, diffusor, drempels, greep, klaar, LAMPGLAS, lip, naad, ROOD, ROOSTER, rondeLamp, spiegels, splitter, strook, uitlaat, vlek, WIT, ZWART } from '../body/bodyparts';
import { ruiten } from '../body/glass';

const GEEL: Vec3 = [1.6, 1.2, 0.1];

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

/** Hot hatchback: short and upright, a slim grille over a yellow line. */
export function bouwVolks(b: Bouw): void {
  const c = begin(b, VOLKS);
  const L = c.vorm;
  ruiten(c, {
    voor: [0.2, 0.94], achter: [-1.7, -1.95], achterY: 1.06,
    aStijl: [[0.9, 0.92], [0.2, 1.36]], cStijl: [[-1.66, 0.98], [-1.42, 1.36]], stijl: [0.07, 0.2],
    tussen: [[-0.46, -0.46, 0.07]], boven: 0.76,
  });
  vlek(c, 'voor', [[-0.1, 0.66], [0.46, 0.66], [0.46, 0.77], [-0.1, 0.77]], { kleur: ROOSTER, rond: 0.01, diep: 0.02 });
  vlek(c, 'voor', [[0.46, 0.65], [0.92, 0.67], [0.94, 0.82], [0.48, 0.79]], { kleur: LAMPGLAS, rond: 0.03, diep: 0.012 });
  strook(c, 'voor', [[-0.1, 0.665], [0.46, 0.665]], 0.014, GEEL);
  strook(c, 'voor', [[0.5, 0.67], [0.9, 0.69]], 0.016, WIT);
  for (const x of [0.6, 0.77]) rondeLamp(c, 'voor', x, 0.735, 0.036, WIT, CARBON);
  vlek(c, 'voor', [[-0.1, 0.32], [0.56, 0.32], [0.62, 0.53], [-0.1, 0.53]], { kleur: ROOSTER, rond: 0.03, diep: 0.04, rand: CARBON });
  rondeLamp(c, 'voor', 0.75, 0.43, 0.05, WIT, ZWART);
  naad(c, 'zij', [[0.66, 0.36], [0.72, 0.9]]);
  naad(c, 'zij', [[0.66, 0.36], [-0.46, 0.36], [-0.48, 0.94]]);
  greep(c, -0.32, 0.82, c.body);
  vlek(c, 'achter', [[0.5, 0.78], [0.96, 0.78], [0.94, 0.95], [0.54, 0.94]], { kleur: LAMPGLAS, rond: 0.03, diep: 0.01 });
  strook(c, 'achter', [[0.56, 0.815], [0.9, 0.815], [0.9, 0.91]], 0.03, ROOD);
  naad(c, 'achter', [[-0.1, 0.56], [0.64, 0.56], [0.68, 0.78]]);
  vlek(c, 'achter', [[-0.1, 0.34], [0.7, 0.34], [0.74, 0.46], [-0.1, 0.46]], { kleur: ZWART, rond: 0.03, diep: 0.02 });
  diffusor(c, [-1.6, -1.96], [0.26, 0.34], 0.62, [0.2], CARBON);
  for (const x of [0.45, 0.59]) uitlaat(c, x, 0.42, L.achterZ(x, 0.42) - 0.01, 0.048, [0.7, 0.68, 0.66]);
  splitter(c, 0.2, 0.23, 0.04, 0.84, 1.62, CARBON);
  drempels(c, 0.19, 0.28, 0.015, CARBON);
  boogranden(c, CARBON, 0.012, 0.03);
  spiegels(c, [0.82, 0.66], 0.16, 0.11, c.body);
  lip(c, [-1.5, -1.95], 0.64, 0.03, c.body);
  klaar(c);
}
