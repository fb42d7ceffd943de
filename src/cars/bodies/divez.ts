// biome-ignore-all format: tables of points read best in pairs
import { mixc, type Vec3 } from '../../core/math';
import { bol, doos } from '../../core/mesh';
import type { BodyDef } from '../body/bodygen';
import { AMBER, type Bouw, begin, boogranden, greep, klaar, naad, ROOSTER, strook, vlek, ZIJDEN, zijDozen } from '../body/bodyparts';
import { ruiten } from '../body/glass';
import { buis } from '../body/primitives';
import { verf } from '../body/skin';

const ZWARTE: Vec3 = [0.04, 0.04, 0.042];
const STAAL: Vec3 = [0.55, 0.56, 0.6];
const ORANJE: Vec3 = [1, 0.45, 0.05];
const LED: Vec3 = [2.4, 2.3, 2];
const ROOD: Vec3 = [1.4, 0.1, 0.08];
/** Hub height and axles of the giant wheels. */
const NAAF = 0.97;
const ASSEN = [1.55, -1.55];

const DIVEZ: BodyDef = {
  z0: -2.4, z1: 2.46,
  breed: [[-2.4, 0.92], [-0.7, 0.94], [0.9, 0.94], [2.46, 0.9]],
  bodem: [[-2.4, 1.36], [2, 1.34], [2.46, 1.26]],
  gordel: [[-2.4, 2.06], [0.9, 2.06], [2.46, 1.96]],
  dak: [[-2.4, 2.09], [-0.86, 2.1], [-0.8, 2.16], [-0.72, 2.68], [-0.6, 2.77], [0.3, 2.78], [0.46, 2.72], [0.96, 2.2], [1.06, 2.14], [2.2, 2.1], [2.46, 2.02]],
  heup: 0, heupH: 0, heupLang: 0.9,
  cabine: [-0.76, 0.95], kapBreed: 0.84, dek: 0.02,
  nKap: 7, nCab: 6, nOnder: 6, inval: 0.04, taille: 0.45,
  neusR: 0.14, neusW: 0.88, staartR: 0.08, staartW: 0.94,
  neusKap: 0.05, neusKin: 0.1, staartKap: 0.01, staartKin: 0.04,
  bol: 0.08, spatbord: 0.06, dekking: -0.02,
  wielen: ASSEN.map((z) => ({ z, y: NAAF, x: 1.25, r: 1.03 })),
  kreuk: 24, hoekig: true,
};

/** Monster truck: a pick-up lifted onto a frame with orange shock absorbers and man-high wheels. */
export function bouwDivez(b: Bouw): void {
  const c = begin(b, DIVEZ);
  // Nothing from the workshop fits it: it hands out no shape.
  delete c.m.vorm;
  const L = c.vorm;
  ruiten(c, {
    voor: [0.46, 0.94], achter: [-0.64, -0.78], achterY: 2.26,
    aStijl: [[0.88, 2.08], [0.4, 2.66]], cStijl: [[-0.74, 2.06], [-0.66, 2.68]], stijl: [0.06, 0.09], ruitX: [0.72, 0.6],
    boven: 0.82, onder: 0.05,
  });
  const streep = mixc(b.body, [1, 1, 1], 0.82);
  for (const y of [1.86, 1.79]) verf(c.huid, [(q) => q.p[1] - y + 0.04 - 0.02 * q.p[2], (q) => y + 0.02 * q.p[2] - q.p[1], (q) => -1 - q.s, (q) => q.n[0] - 0.4], 'trim', streep);
  vlek(c, 'boven', [[-0.1, -2.3], [0.78, -2.3], [0.78, -0.92], [-0.1, -0.92]], { kleur: ZWARTE, diep: 0.32, wand: ZWARTE });

  vlek(c, 'voor', [[-0.1, 1.56], [0.46, 1.56], [0.46, 1.92], [-0.1, 1.92]], { kleur: ROOSTER, rond: 0.03, diep: 0.05, rand: STAAL, randDik: 0.02 });
  for (const y of [1.64, 1.74, 1.84]) doos(c.m, -0.45, y - 0.014, L.voorZ(0, y) - 0.045, 0.45, y + 0.014, L.voorZ(0, y) - 0.006, STAAL);
  vlek(c, 'voor', [[0.54, 1.7], [0.86, 1.72], [0.86, 1.92], [0.54, 1.92]], { kleur: ZWARTE, rond: 0.03, diep: 0.02, rand: STAAL });
  strook(c, 'voor', [[0.58, 1.84], [0.82, 1.845]], 0.09, LED);
  strook(c, 'voor', [[0.58, 1.745], [0.82, 1.755]], 0.03, AMBER);
  naad(c, 'zij', [[0.72, 1.4], [0.76, 2.08]]);
  naad(c, 'zij', [[-0.6, 1.4], [-0.62, 2.08]]);
  greep(c, -0.44, 1.96);
  vlek(c, 'achter', [[0.7, 1.66], [0.86, 1.66], [0.86, 1.98], [0.7, 1.98]], { kleur: ZWARTE, diep: 0.01 });
  strook(c, 'achter', [[0.78, 1.69], [0.78, 1.95]], 0.11, ROOD);
  naad(c, 'achter', [[-0.1, 1.46], [0.64, 1.46], [0.64, 2.08]]);
  boogranden(c, ZWARTE, 0.03, 0.07);
  klaar(c);

  // Frame, axles, links and two pairs of shock absorbers for every axle.
  zijDozen(c, [0.35, 0.55], [0.98, 1.16], [-2.3, 2.3], ZWARTE);
  for (const z of [-2.2, -0.7, 0.7, 2.2]) doos(c.m, -0.5, 1.0, z - 0.06, 0.5, 1.12, z + 0.06, ZWARTE);
  zijDozen(c, [0.36, 0.54], [1.1, 1.42], [-0.9, -0.76], ZWARTE);
  zijDozen(c, [0.36, 0.54], [1.1, 1.42], [0.76, 0.9], ZWARTE);
  for (const z of ASSEN) {
    buis(c.m, [[-1.1, NAAF, z], [1.1, NAAF, z]], 0.1, 14, STAAL);
    bol(c.m, 0, NAAF, z, 0.22, 0.2, 0.22, ZWARTE, 20, 12);
    for (const s of ZIJDEN) {
      buis(c.m, [[s * 0.62, NAAF - 0.06, z], [s * 0.46, 1.0, z - Math.sign(z) * 0.95]], 0.035, 10, STAAL);
      for (const dz of [-0.22, 0.22]) {
        const [voet, top]: Vec3[] = [[s * 0.62, NAAF + 0.05, z + dz], [s * 0.66, 1.62, z + 0.4 * dz]];
        buis(c.m, [voet, top], 0.03, 10, STAAL);
        buis(c.m, [mixc(voet, top, 0.22), mixc(voet, top, 0.9)], 0.066, 14, ORANJE);
      }
    }
  }
  doos(c.m, -0.7, 1.0, 2.36, 0.7, 1.24, 2.54, STAAL, ZWARTE);
  doos(c.m, -0.8, 1.0, -2.46, 0.8, 1.24, -2.28, STAAL, ZWARTE);
  for (const s of ZIJDEN) buis(c.m, [[s * 0.5, 1.2, 2.5], [s * 0.5, 1.48, 2.56], [0, 1.48, 2.58]], 0.04, 12, ZWARTE);

  // Roll bar in the bed and lamps on the roof.
  buis(c.m, [[-0.74, 2.0, -1.04], [-0.7, 2.84, -1.0], [-0.55, 2.92, -1.0], [0.55, 2.92, -1.0], [0.7, 2.84, -1.0], [0.74, 2.0, -1.04]], 0.045, 12, ZWARTE);
  for (const s of ZIJDEN) buis(c.m, [[s * 0.68, 2.84, -1.02], [s * 0.72, 1.98, -1.9]], 0.036, 12, ZWARTE);
  for (const x of [-0.5, -0.3, -0.1, 0.1, 0.3, 0.5]) {
    bol(c.m, x, 3.01, -0.99, 0.09, 0.09, 0.05, ZWARTE, 16, 8);
    bol(c.m, x, 3.01, -0.95, 0.074, 0.074, 0.022, LED, 16, 6);
  }
}
