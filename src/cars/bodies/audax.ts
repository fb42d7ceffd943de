// biome-ignore-all format: tables of points read best in pairs
import type { Vec3 } from '../../core/math';
import { type BodyDef, wielenVoor } from '../body/bodygen';
import { type Bouw, begin, boogranden, CARBON, diffusor, drempels, greep, klaar, LAMPGLAS, lip, naad, ROOD, ROOSTER, spiegels, splitter, strook, uitlaat, vlek, WIT, ZIJDEN, ZWART } from '../body/bodyparts';
import { ruiten } from '../body/glass';
import { buis } from '../body/primitives';

const LIJST: Vec3 = [0.32, 0.33, 0.37];

const AUDAX: BodyDef = {
  z0: -2.45, z1: 2.45,
  breed: [[-2.45, 0.84], [-2.1, 0.92], [-1, 0.92], [0.5, 0.9], [1.8, 0.88], [2.45, 0.78]],
  bodem: [[-2.45, 0.34], [-2.1, 0.24], [2.1, 0.22], [2.45, 0.3]],
  gordel: [[-2.45, 0.92], [-1.5, 0.92], [0, 0.9], [1.3, 0.88], [2, 0.84], [2.45, 0.76]],
  dak: [[-2.45, 0.95], [-2.38, 1.14], [-2.15, 1.37], [-1.5, 1.42], [-0.3, 1.44], [0.45, 1.3], [0.95, 1.02], [1.6, 0.95], [2.2, 0.9], [2.45, 0.8]],
  heup: 0.2, heupH: 0.1, heupLang: 0.6,
  cabine: [-2.5, 0.9], kapBreed: 0.77, dek: 0.03,
  nKap: 4, nCab: 3.4, inval: 0.05, taille: 0.45,
  neusR: 0.3, neusW: 0.74, staartR: 0.14, staartW: 0.88,
  wielen: wielenVoor(0.95, 1.5, -1.42, 0.49),
};

/** Fast estate: roof to the very tail, rails on it, a wide six-sided grille. */
export function bouwAudax(b: Bouw): void {
  const c = begin(b, AUDAX);
  const L = c.vorm;
  ruiten(c, {
    voor: [0.3, 0.98], achter: [-2.12, -2.4], achterY: 1.04,
    aStijl: [[0.87, 0.92], [0.16, 1.29]], cStijl: [[-2.3, 0.95], [-2.0, 1.34]],
    tussen: [[-0.42, -0.42, 0.08], [-1.3, -1.22, 0.06]], boven: 0.76,
  });
  vlek(c, 'voor', [[-0.1, 0.42], [0.41, 0.42], [0.46, 0.62], [0.32, 0.76], [-0.1, 0.76]], { kleur: ROOSTER, diep: 0.03, rand: LIJST, randDik: 0.016 });
  vlek(c, 'voor', [[0.5, 0.64], [0.92, 0.68], [0.94, 0.82], [0.46, 0.76]], { kleur: LAMPGLAS, rond: 0.02, diep: 0.012 });
  strook(c, 'voor', [[0.5, 0.655], [0.9, 0.695]], 0.018, WIT);
  strook(c, 'voor', [[0.62, 0.74], [0.62, 0.7]], 0.05, WIT);
  vlek(c, 'voor', [[0.54, 0.32], [0.82, 0.34], [0.84, 0.54], [0.56, 0.48]], { kleur: ROOSTER, rond: 0.02, diep: 0.05, rand: CARBON });
  naad(c, 'zij', [[0.74, 0.34], [0.8, 0.92]]);
  naad(c, 'zij', [[0.74, 0.34], [-0.42, 0.34], [-0.42, 0.92]]);
  naad(c, 'zij', [[-0.42, 0.34], [-0.86, 0.34], [-1.02, 0.6], [-1.04, 0.92]]);
  for (const z of [-0.26, -0.88]) greep(c, z, 0.8, c.body);
  vlek(c, 'achter', [[-0.1, 0.84], [0.94, 0.82], [0.94, 0.94], [-0.1, 0.92]], { kleur: LAMPGLAS, diep: 0.01 });
  strook(c, 'achter', [[-0.1, 0.89], [0.92, 0.9]], 0.022, ROOD);
  strook(c, 'achter', [[0.5, 0.855], [0.9, 0.85]], 0.02, ROOD);
  vlek(c, 'achter', [[-0.1, 0.34], [0.8, 0.34], [0.8, 0.54], [-0.1, 0.46]], { kleur: ZWART, rond: 0.03, diep: 0.03 });
  diffusor(c, [-2, -2.46], [0.26, 0.42], 0.75, [0.25], CARBON);
  for (const x of [-0.55, 0.55]) uitlaat(c, x, 0.45, L.achterZ(x, 0.45) - 0.01, 0.065, [0.7, 0.68, 0.66]);
  splitter(c, 0.19, 0.22, 0.05, 0.88, 2, CARBON);
  drempels(c, 0.18, 0.27, 0.015, CARBON);
  boogranden(c, CARBON, 0.014);
  spiegels(c, [0.82, 0.72], 0.17, 0.11, c.body);
  for (const s of ZIJDEN) {
    const reling = [0.2, 0.1, -0.2, -0.5, -0.8, -1.1, -1.4, -1.7, -1.9, -2.0];
    const hoog = (i: number): number => (i === 0 || i === reling.length - 1 ? 0 : 0.045);
    buis(c.m, reling.map((z, i): Vec3 => [s * 0.58, L.bovenY(0.58, z) + hoog(i), z]), 0.014, 8, LIJST);
  }
  lip(c, [-1.9, -2.34], 0.64, 0.02, c.body);
  klaar(c);
}
