// biome-ignore-all format: tables of points read best in pairs
import type { Vec3 } from '../../core/math';
import { doos } from '../../core/mesh';
import type { BodyDef } from '../body/bodygen';
import { AMBER, type Bouw, begin, boogranden, greep, klaar, naad, onderstel, ROOSTER, reservewiel, ringBuis, rondeLamp, spiegels, strook, uitlaat, vlek, ZIJDEN, ZWART, zijDozen } from '../body/bodyparts';
import { ruiten } from '../body/glass';
import { buis } from '../body/primitives';

const ZWARTE: Vec3 = [0.035, 0.035, 0.037];
const STAAL: Vec3 = [0.42, 0.43, 0.47];
const LAMP: Vec3 = [1.9, 1.85, 1.6];
const ROOD: Vec3 = [1.7, 0.08, 0.06];
/** The wheels are this much larger than those of a road car. */
const WIEL = 1.18;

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
  neusKap: 0.03, neusKin: 0.03, staartKap: 0.015, staartKin: 0.03,
  bol: 0.04, spatbord: 0.03,
  wielen: [1.35, -1.35].map((z) => ({ z, y: 0.42 * WIEL, x: 0.98, r: 0.42 * WIEL + 0.07 })),
  kreuk: 24, hoekig: true,
};

/** Boxy off-roader: upright glass, a rack on the roof and the spare wheel on the tailgate. */
export function bouwTrail(b: Bouw): void {
  const c = begin(b, TRAIL);
  const L = c.vorm;
  ruiten(c, {
    voor: [0.54, 0.84], achter: [-1.93, -2.1], achterY: 1.42,
    aStijl: [[0.76, 1.33], [0.47, 1.88]], cStijl: [[-2.0, 1.3], [-1.96, 1.9]], stijl: [0.05, 0.08], ruitX: [0.74, 0.66],
    tussen: [[-0.3, -0.3, 0.1], [-1.12, -1.12, 0.1]], boven: 0.84, onder: 0.06, tussenKleur: c.body,
  });
  vlek(c, 'voor', [[-0.1, 0.92], [0.46, 0.92], [0.46, 1.22], [-0.1, 1.22]], { kleur: ROOSTER, rond: 0.03, diep: 0.04, rand: STAAL, randDik: 0.018 });
  for (let k = 0; k < 4; k++) {
    const y = 0.985 + 0.055 * k;
    doos(c.m, -0.44, y, L.voorZ(0, y) - 0.035, 0.44, y + 0.016, L.voorZ(0, y) - 0.005, STAAL);
  }
  rondeLamp(c, 'voor', 0.67, 1.08, 0.125, LAMP, ZWARTE);
  for (const s of ZIJDEN) ringBuis(c, s * 0.67, 1.08, L.voorZ(0.67, 1.08) + 0.004, 0.13, STAAL, 0.012);
  vlek(c, 'voor', [[0.58, 0.87], [0.76, 0.87], [0.76, 0.92], [0.58, 0.92]], { stof: 'licht', kleur: AMBER });

  naad(c, 'zij', [[0.72, 0.7], [0.72, 1.3]]);
  naad(c, 'zij', [[-0.3, 0.7], [-0.3, 1.3]]);
  naad(c, 'zij', [[-0.3, 0.7], [-0.76, 0.7], [-0.92, 1.0], [-1.12, 1.1], [-1.12, 1.3]]);
  for (const z of [-0.16, -0.98]) greep(c, z, 1.16);
  vlek(c, 'boven', [[0.14, 1.15], [0.44, 1.15], [0.44, 1.55], [0.14, 1.55]], { kleur: ZWARTE, rond: 0.02 });
  naad(c, 'boven', [[0.74, 0.98], [0.74, 2.06]]);

  vlek(c, 'achter', [[0.7, 0.94], [0.86, 0.94], [0.86, 1.2], [0.7, 1.2]], { kleur: ZWARTE, diep: 0.01 });
  strook(c, 'achter', [[0.78, 0.96], [0.78, 1.08]], 0.12, ROOD);
  strook(c, 'achter', [[0.78, 1.1], [0.78, 1.18]], 0.12, AMBER);
  naad(c, 'achter', [[0.62, 0.94], [0.62, 1.36]]);
  const Z = L.achterZ(0, 1.2);
  reservewiel(c, [0, 1.2, Z + 0.02], [0, 0, -1], 0.4, 0.24, STAAL);

  doos(c.m, -1.0, 0.64, L.voorZ(0, 0.9) - 0.1, 1.0, 0.84, L.voorZ(0, 0.9) + 0.13, ZWARTE);
  doos(c.m, -1.0, 0.64, L.achterZ(0, 0.9) - 0.12, 1.0, 0.84, L.achterZ(0, 0.9) + 0.1, ZWARTE);
  for (const s of ZIJDEN) buis(c.m, [[s * 0.42, 0.7, L.voorZ(0, 0.9) + 0.15], [s * 0.42, 0.78, L.voorZ(0, 0.9) + 0.17]], 0.03, 8, [0.8, 0.12, 0.08]);
  boogranden(c, ZWARTE, 0.02, 0.07);
  onderstel(c, 0.62);
  zijDozen(c, [0.8, 1.08], [0.56, 0.6], [-0.72, 0.72], STAAL);
  zijDozen(c, [0.7, 0.76], [0.58, 0.68], [-0.5, -0.44], ZWART);
  zijDozen(c, [0.7, 0.76], [0.58, 0.68], [0.44, 0.5], ZWART);
  spiegels(c, [0.88, 0.72], 0.16, 0.14, ZWARTE);

  const dak = L.bovenY(0.6, -0.8);
  for (const s of ZIJDEN) {
    buis(c.m, [[s * 0.7, dak - 0.02, 0.3], [s * 0.7, dak + 0.09, 0.22], [s * 0.7, dak + 0.09, -1.78], [s * 0.7, dak - 0.02, -1.86]], 0.02, 8, ZWARTE);
  }
  for (const z of [0.1, -0.3, -0.7, -1.1, -1.5]) buis(c.m, [[-0.7, dak + 0.09, z], [0.7, dak + 0.09, z]], 0.016, 8, ZWARTE);
  uitlaat(c, 0.6, 0.6, -2.12, 0.045, STAAL);
  klaar(c);
}
