/** Tells a body's paint from its other surfaces, so that it can be repainted. */
import * as THREE from 'three';
import { hex2rgb3, V3, type Vec3 } from '../../core/base/math';
import { CHROME } from '../body/bodyparts';

/** The colour every body is built in; what carries it is paint. */
export const KEY_COLOUR = '#ff00ff';

/** What a vertex of a body is made of, apart from paint. */
export const SURFACE = { other: 0, glas: 1, carbon: 2, grille: 3, lamp: 4, chroom: 5 } as const;

/** A vertex belongs to the paint when its colour is this share of the key colour, and close to it. */
const PAINT_SHARE = [0.45, 1.3] as const;
const COLOUR_DISTANCE = 0.05;

function surfaceOf(r: number, g: number, b: number): number {
  const m = Math.max(r, g, b);
  if (m > 1) return SURFACE.lamp;
  if (m < 0.3 && b > 1.55 * r && b > 1.15 * g) return SURFACE.glas;
  if (m > 0.045 && m < 0.16 && b > 1.12 * r && b < 1.45 * r) return SURFACE.carbon;
  const grey = Math.abs(r - g) < 0.0015 && Math.abs(b - r) < 0.0035;
  if (m > 0.016 && m < 0.024 && grey) return SURFACE.grille;
  if (Math.hypot(r - CHROME[0], g - CHROME[1], b - CHROME[2]) < 0.01) return SURFACE.chroom;
  return SURFACE.other;
}

/**
 * Adds the paint mask to a body: per vertex `lak` (1 on paint) and `soort`. Before repainting, or a
 * black car has no paint to be found.
 */
export function voegLakMaskerToe(geo: THREE.BufferGeometry, keyColour: string): void {
  const colour = geo.attributes.color;
  const key = hex2rgb3(keyColour);
  const kk = V3.dot(key, key) + 1e-6;
  const paint = new Float32Array(colour.count);
  const kind = new Float32Array(colour.count);
  for (let i = 0; i < colour.count; i++) {
    const c: Vec3 = [colour.getX(i), colour.getY(i), colour.getZ(i)];
    const k = V3.dot(c, key) / kk;
    const beside = Math.hypot(c[0] - k * key[0], c[1] - k * key[1], c[2] - k * key[2]);
    if (k >= PAINT_SHARE[0] && k <= PAINT_SHARE[1] && beside < COLOUR_DISTANCE) paint[i] = 1;
    else kind[i] = surfaceOf(...c);
  }
  geo.setAttribute('lak', new THREE.BufferAttribute(paint, 1));
  geo.setAttribute('soort', new THREE.BufferAttribute(kind, 1));
}

/** How much of their colour windows keep, by the choice of tint. */
const WINDOW_SHARE: Readonly<Record<string, number>> = { licht: 0.8, donker: 0.45, limo: 0.15 };

/**
 * Gives the paint of a masked body its colour; every shade that was mixed from the key stays. The
 * vertices get the colour as light, so that a car has the colour of the swatch it was chosen by.
 */
export function herkleurLak(
  geo: THREE.BufferGeometry,
  targetColour: string,
  windows: string,
): void {
  const { color: colour, lak, soort } = geo.attributes;
  const K = new THREE.Color(targetColour).toArray();
  const pane = Object.hasOwn(WINDOW_SHARE, windows) ? WINDOW_SHARE[windows] : 1;
  for (let i = 0; i < colour.count; i++) {
    const r = colour.getX(i);
    const g = colour.getY(i);
    const b = colour.getZ(i);
    if (lak.getX(i) > 0) {
      const f = (r + b) / 2;
      colour.setXYZ(i, K[0] * f, K[1] * f, K[2] * f);
    } else if (Math.abs(r - b) < 0.03 && r - g > 0.05) {
      // Mixed with white or black: only the share of the key colour changes.
      const p = r - g;
      colour.setXYZ(i, K[0] * p + g, K[1] * p + g, K[2] * p + g);
    } else if (soort.getX(i) === SURFACE.glas) {
      colour.setXYZ(i, r * pane, g * pane, b * pane);
    }
  }
  colour.needsUpdate = true;
}
