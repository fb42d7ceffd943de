/*
 * Pins down how Stad2Mesh turns faces, lays texture along walls and chooses its index size. The
 * tests read its flat arrays directly: three numbers per vertex in p, two in u, and three vertex
 * numbers per triangle in i.
 */
import { describe, expect, it } from 'vitest';
import { Stad2Mesh } from '../../src/city/base/mesh';
import type { Vec3 } from '../../src/core/base/math';

const WHITE: Vec3 = [1, 1, 1];
const UV = [
  [0, 0],
  [1, 0],
  [1, 1],
  [0, 1],
] as const;

/** The upward part of a triangle's own normal. */
const up = (m: Stad2Mesh, t: number): number => {
  // Vertex numbers times 3 are offsets into p. For (0,0,0), (0,0,1), (1,0,1) the result is 1 × 1 -
  // 0 × 1 = 1, so that triangle faces up.
  const [a, b, c] = [0, 1, 2].map((k) => m.i[3 * t + k] * 3);
  const [ux, uz] = [m.p[b] - m.p[a], m.p[b + 2] - m.p[a + 2]];
  const [vx, vz] = [m.p[c] - m.p[a], m.p[c + 2] - m.p[a + 2]];
  return uz * vx - ux * vz;
};

describe('a city mesh', () => {
  it('turns faces to the side that their normal points to, however they are given', () => {
    const corners: Vec3[] = [
      [0, 0, 0],
      [0, 0, 1],
      [1, 0, 1],
      [1, 0, 0],
    ];
    for (const [a, b, c, d] of [corners, [...corners].reverse()]) {
      const m = new Stad2Mesh();
      m.quad(a, b, c, d, [0, 1, 0], UV, WHITE);
      expect([up(m, 0) > 0, up(m, 1) > 0]).toEqual([true, true]);
    }
  });

  it('repeats the picture of a wall by its size in metres, and jumps at corners', () => {
    const m = new Stad2Mesh();
    m.muren(0, 0, 10, 6, 0, 7, [12.8, 14], 0, 0, WHITE);
    const [u, v] = [0, 1].map((k) => [...m.u].filter((_, i) => i % 2 === k));
    const walls = [0, 1, 2, 3].map((w) => [u[4 * w], u[4 * w + 1]].map((n) => +n.toFixed(5)));
    // A wall of 10 m takes 10 / 12.8 = 0.78125 of the picture and one of 6 m takes 0.46875. Each
    // corner adds a jump of 0.37, so the second wall starts at 1.15125. Upward, 7 / 14 gives 0.5.
    expect(walls).toEqual([
      [0, 0.78125],
      [1.15125, 1.62],
      [1.99, 2.77125],
      [3.14125, 3.61],
    ]);
    expect(v.slice(0, 4)).toEqual([0, 0, 0.5, 0.5]);
  });

  it('counts corners in 32 bits once 16 are too few', () => {
    const m = new Stad2Mesh();
    // At four corners each this makes 65536 vertices. The last index, 65535, is the one WebGL 2
    // reserves for primitive restart in 16-bit indices.
    for (let k = 0; k < 16384; k++) m.floor(k, 0, k + 1, 1, 0, WHITE);
    expect(m.geo().getIndex()!.array).toBeInstanceOf(Uint32Array);
  });
});
