/** Marshals and photographers, looking along +z. The arm with which a marshal waves is a shape of its own. */
import type { Vec3 } from '../../core/base/math';
import { bol, doos, leegMesh, type MeshData } from '../../core/shapes/mesh';
import { screenColour, staaf } from '../base/shapes';

const ORANGE = screenColour('#ff6a13');
const DARK = screenColour('#23262d');
const WHITE = screenColour('#f2f2f0');
const SKIN = screenColour('#d9a888');
const BLACK = screenColour('#0c0d10');
const SILVER = screenColour('#d8dde2');

/** Where the right arm begins, and how long a marshal's stick is from there (m). */
export const SHOULDER: Vec3 = [0.27, 1.38, 0];
const REACH = 0.62;
export const STICK = 1.55;
const TOP = [0.27, 1.38] as const;

function person(clothes: Vec3, cap: Vec3): MeshData {
  const m = leegMesh();
  for (const x of [-0.11, 0.11]) {
    staaf(m, [x, 0.06, 0], [x, 0.86, 0], 0.07, 0.1, 7, clothes);
    doos(m, x - 0.065, 0, -0.08, x + 0.065, 0.1, 0.18, BLACK);
  }
  staaf(m, [0, 0.82, 0], [0, 1.38, 0], 0.17, 0.21, 9, clothes);
  bol(m, 0, 1.38, 0, 0.21, 0.1, 0.19, clothes, 9, 5);
  staaf(m, [0, 1.42, 0], [0, 1.56, 0], 0.06, 0.05, 6, SKIN);
  bol(m, 0, 1.64, 0, 0.11, 0.13, 0.12, SKIN, 9, 7);
  bol(m, 0, 1.7, 0, 0.125, 0.09, 0.13, cap, 9, 5);
  doos(m, -0.09, 1.69, 0.08, 0.09, 1.71, 0.22, cap);
  staaf(m, [-TOP[0], TOP[1], 0], [-0.34, 0.86, 0.05], 0.06, 0.05, 6, clothes);
  bol(m, -0.34, 0.82, 0.05, 0.05, 0.06, 0.05, SKIN, 6, 4);
  m.glad = 40;
  return m;
}

export function marshal(): MeshData {
  const m = person(ORANGE, WHITE);
  for (const y of [0.98, 1.12]) staaf(m, [0, y, 0], [0, y + 0.06, 0], 0.2, 0.205, 9, SILVER);
  return m;
}

/** Up from the shoulder, with the stick of a flag. */
export function marshalArm(): MeshData {
  const m = leegMesh();
  bol(m, -0.02, 0, 0, 0.1, 0.09, 0.09, ORANGE, 7, 5);
  staaf(m, [0, 0, 0], [0, REACH - 0.1, 0], 0.065, 0.05, 6, ORANGE);
  bol(m, 0, REACH - 0.05, 0, 0.05, 0.07, 0.05, SKIN, 6, 4);
  staaf(m, [0, REACH - 0.15, 0], [0, STICK, 0], 0.015, 0.015, 5, WHITE);
  return m;
}

/** Holds a camera with a long lens before his face. */
export function photographer(): MeshData {
  const m = person(DARK, DARK);
  staaf(m, [TOP[0], TOP[1], 0], [0.3, 1.2, 0.22], 0.065, 0.055, 6, DARK);
  staaf(m, [0.3, 1.2, 0.22], [0.08, 1.58, 0.3], 0.055, 0.045, 6, DARK);
  doos(m, -0.1, 1.56, 0.18, 0.1, 1.7, 0.32, BLACK);
  staaf(m, [0, 1.62, 0.3], [0, 1.62, 0.72], 0.06, 0.08, 8, SILVER, BLACK);
  doos(m, -0.04, 1.7, 0.2, 0.04, 1.8, 0.28, SILVER);
  return m;
}
/** Where his flash goes off. */
export const FLASH: Vec3 = [0, 1.78, 0.35];
