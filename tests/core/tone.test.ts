import * as THREE from 'three';
import { beforeAll, expect, test } from 'vitest';
import { smooth01, type Vec3 } from '../../src/core/base/math';
import { grafiekGrading, onScreen } from '../../src/core/picture/tone';

/** The look itself, written out: film, then more colour and contrast, warm lights, cool shadows. */
function wanted(light: Vec3): Vec3 {
  const dot = (a: readonly number[], b: readonly number[]) =>
    a.reduce((s, v, k) => s + v * b[k], 0);
  const film = [
    [0.59719, 0.35458, 0.04823],
    [0.076, 0.90834, 0.01566],
    [0.0284, 0.13383, 0.83777],
  ].map((row) => {
    const v = dot(row, light) / 0.6;
    return (v * (v + 0.0245786) - 0.000090537) / (v * (0.983729 * v + 0.432951) + 0.238081);
  });
  const c = [
    [1.60475, -0.53108, -0.07367],
    [-0.10208, 1.10813, -0.00605],
    [-0.00327, -0.07276, 1.07602],
  ].map((row) => Math.min(1, Math.max(0, dot(row, film))));
  const l = dot(c, [0.2126, 0.7152, 0.0722]);
  const sat = 1 - Math.min(...c) / Math.max(...c, 1e-4);
  const out = c.map((own, k) => {
    const v = Math.max(0, l + (own - l) * (1.14 - 0.08 * smooth01(0.6, 1, sat)));
    const lights = [0.012, 0.006, -0.008][k] * smooth01(0.35, 1, l);
    const shadows = [-0.004, 0, 0.008][k] * (1 - smooth01(0, 0.25, l));
    return v * (0.79784 + 0.58426 * Math.sqrt(v) - 0.28357 * v) + lights + shadows;
  });
  return out as Vec3;
}

const levels = (c: Vec3): number[] =>
  new THREE.Color(...c)
    .convertLinearToSRGB()
    .toArray()
    .map((v) => 255 * Math.min(1, Math.max(0, v)));

beforeAll(() => {
  grafiekGrading();
});

test.each<[string, Vec3, number]>([
  ['white', [1, 1, 1], 2.5],
  ['a grass verge', [0.62, 0.9, 0.3], 4],
  ['sand', [1, 0.83, 0.6], 3],
  ['sky', [0.45, 0.7, 1], 3],
  ['red paint', [1, 0.12, 0.1], 7],
  ['blue paint', [0.1, 0.25, 1], 7],
])('the short curve shows %s as the look wants it, in shade and sun', (_, colour, most) => {
  for (const light of [0.01, 0.03, 0.1, 0.3, 0.6, 1, 1.3]) {
    const c = colour.map((v) => light * v) as Vec3;
    const target = levels(wanted(c));
    levels(onScreen(c, 1)).forEach((v, k) => {
      expect(Math.abs(v - target[k]), `${light} of it`).toBeLessThan(most);
    });
  }
});
