import * as THREE from 'three';
import { hex2rgb3, V3, type Vec3 } from '../../core/math';
import { CHROOM } from '../body/bodyparts';

/** The colour every body is built in; what carries it is paint. */
export const SLEUTELKLEUR = '#ff00ff';

/** What a vertex of a body is made of, apart from paint. */
export const SOORT = { anders: 0, glas: 1, carbon: 2, grille: 3, lamp: 4, chroom: 5 } as const;

/** A vertex belongs to the paint when its colour is this share of the key colour, and close to it. */
const DEEL = [0.45, 1.3] as const;
const AFSTAND = 0.05;

function soortVan(r: number, g: number, b: number): number {
  const m = Math.max(r, g, b);
  if (m > 1) return SOORT.lamp;
  if (m < 0.3 && b > 1.55 * r && b > 1.15 * g) return SOORT.glas;
  if (m > 0.045 && m < 0.16 && b > 1.12 * r && b < 1.45 * r) return SOORT.carbon;
  const grijs = Math.abs(r - g) < 0.0015 && Math.abs(b - r) < 0.0035;
  if (m > 0.016 && m < 0.024 && grijs) return SOORT.grille;
  if (Math.hypot(r - CHROOM[0], g - CHROOM[1], b - CHROOM[2]) < 0.01) return SOORT.chroom;
  return SOORT.anders;
}

/**
 * Adds the paint mask to a body: per vertex `lak` (1 on paint) and `soort`. Before repainting, or a
 * black car has no paint to be found.
 */
export function voegLakMaskerToe(geo: THREE.BufferGeometry, sleutelKleur: string): void {
  const kleur = geo.attributes.color;
  const key = hex2rgb3(sleutelKleur);
  const kk = V3.dot(key, key) + 1e-6;
  const lak = new Float32Array(kleur.count);
  const soort = new Float32Array(kleur.count);
  for (let i = 0; i < kleur.count; i++) {
    const c: Vec3 = [kleur.getX(i), kleur.getY(i), kleur.getZ(i)];
    const k = V3.dot(c, key) / kk;
    const naast = Math.hypot(c[0] - k * key[0], c[1] - k * key[1], c[2] - k * key[2]);
    if (k >= DEEL[0] && k <= DEEL[1] && naast < AFSTAND) lak[i] = 1;
    else soort[i] = soortVan(...c);
  }
  geo.setAttribute('lak', new THREE.BufferAttribute(lak, 1));
  geo.setAttribute('soort', new THREE.BufferAttribute(soort, 1));
}

/** How much of their colour windows keep, by the choice of tint. */
const RUIT: Readonly<Record<string, number>> = { licht: 0.8, donker: 0.45, limo: 0.15 };

/**
 * Gives the paint of a masked body its colour; every shade that was mixed from the key stays. The
 * vertices get the colour as light, so that a car has the colour of the swatch it was chosen by.
 */
export function herkleurLak(geo: THREE.BufferGeometry, doelKleur: string, ramen: string): void {
  const { color: kleur, lak, soort } = geo.attributes;
  const K = new THREE.Color(doelKleur).toArray();
  const ruit = Object.hasOwn(RUIT, ramen) ? RUIT[ramen] : 1;
  for (let i = 0; i < kleur.count; i++) {
    const r = kleur.getX(i);
    const g = kleur.getY(i);
    const b = kleur.getZ(i);
    if (lak.getX(i) > 0) {
      const f = (r + b) / 2;
      kleur.setXYZ(i, K[0] * f, K[1] * f, K[2] * f);
    } else if (Math.abs(r - b) < 0.03 && r - g > 0.05) {
      // Mixed with white or black: only the share of the key colour changes.
      const p = r - g;
      kleur.setXYZ(i, K[0] * p + g, K[1] * p + g, K[2] * p + g);
    } else if (soort.getX(i) === SOORT.glas) {
      kleur.setXYZ(i, r * ruit, g * ruit, b * ruit);
    }
  }
  kleur.needsUpdate = true;
}
