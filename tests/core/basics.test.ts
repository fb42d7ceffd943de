/*
 * Pins down the small functions that the rest is built on: noise, number and time helpers, mesh
 * building, function chains, storage and the guess at weak graphics. The mesh tests fill a plain
 * record with push4, bol or doos and look either at its arrays or at what geometry() makes of it.
 * Many values are exact on purpose: a change in the noise or in vertex order would change
 * everything built with it.
 */
import { describe, expect, it, vi } from 'vitest';
import { chain } from '../../src/core/base/chain';
import { isWeakGpu } from '../../src/core/base/device';
import { hex2rgb3, smooth01, V3, wrapPi } from '../../src/core/base/math';
import { fbm, hash2, rng, vnoise } from '../../src/core/base/noise';
import { ownValue } from '../../src/core/base/storage';
import { formatTime } from '../../src/core/base/text';
import { geometry } from '../../src/core/shapes/geometry';
import { bol, doos, leegMesh, push4, splitMesh, vlakNrm } from '../../src/core/shapes/mesh';

describe('numbers', () => {
  it('gives the noise that every world is built on', () => {
    expect(hash2(0, 0, 0)).toBe(0);
    expect(hash2(1, 0, 0)).toBeCloseTo(0.508, 3);
    expect(hash2(0, 0, 1)).toBeCloseTo(0.712, 3);
    expect(vnoise(0.5, 0.5, 0)).toBeCloseTo(0.335, 3);
    expect(fbm(0.3, 0.7, 5)).toBeCloseTo(0.596, 3);
    // Both values are a first draw, divided by 2^32 to fall below 1. Seed 1 adds exactly 1664525
    // to what seed 0 gives.
    expect(rng(0)()).toBe(1013904223 / 4294967296);
    expect(rng(1)()).toBe((1664525 + 1013904223) / 4294967296);
  });

  it('keeps the edges of angles, ramps, colours and vectors', () => {
    // The range holds -π but not π, so each angle has a single form.
    expect(wrapPi(Math.PI)).toBe(-Math.PI);
    expect(wrapPi(-Math.PI)).toBe(-Math.PI);
    // The ramp may run downward: from 20 to 10, the value 12 is at t = 0.8, and 0.64 × (3 - 1.6) =
    // 0.896.
    expect(smooth01(20, 10, 12)).toBeCloseTo(0.896, 3);
    expect(hex2rgb3('#fff')).toEqual([1, 1, 1]);
    expect(hex2rgb3('ff0000')).toEqual([1, 0, 0]);
    // A vector without length stays zero instead of becoming NaN.
    expect(V3.norm([0, 0, 0])).toEqual([0, 0, 0]);
  });

  it.each([
    [75.5, '1:15.50'],
    [5, '0:05.00'],
    [3600, '60:00.00'],
    [59.999, '1:00.00'],
    [9.996, '0:10.00'],
  ])('writes %d s as %s', (t, text) => expect(formatTime(t)).toBe(text));
});

describe('meshes', () => {
  it('counts the vertices of the primitives', () => {
    const b = leegMesh();
    bol(b, 0, 0, 0, 1, 1, 1, [1, 1, 1]);
    expect(b.p.length / 3).toBe(280);
    const d = leegMesh();
    doos(d, 0, 0, 0, 0, 0, 0, [1, 1, 1]);
    // Six faces with four corners and two triangles each, even for a box without any size.
    expect([d.p.length / 3, d.i.length / 3]).toEqual([24, 12]);
  });

  it('cuts a mesh at cell borders and copies the vertices that both sides use', () => {
    const m = leegMesh();
    m.glad = 30;
    push4(m, [-5, 0, 0], [5, 0, 0], [5, 0, 9], [-5, 0, 9], [0, 1, 0], [1, 0, 0]);
    const pieces = splitMesh(m, 10);
    // The triangles' middles lie on either side of x = 0.
    expect(pieces.map((s) => s.p.length / 3)).toEqual([3, 3]);
    expect(pieces.every((s) => s.glad === 30)).toBe(true);
  });

  /** Two quads that meet at x = 0 with an angle between their normals. */
  const roof = (degrees: number, smooth: number) => {
    const m = leegMesh();
    const a = (degrees * Math.PI) / 180;
    push4(m, [-1, 0, 0], [0, 0, 0], [0, 0, 1], [-1, 0, 1], [0, 1, 0], [1, 1, 1]);
    const x = Math.cos(a);
    const y = -Math.sin(a);
    // The second quad slopes down by the angle a, which makes this normal (sin a, cos a, 0).
    const n = V3.norm([-y, x, 0]);
    push4(m, [0, 0, 0], [x, y, 0], [x, y, 1], [0, 0, 1], n, [1, 1, 1]);
    m.glad = smooth;
    return m;
  };

  it('smooths a flat edge, keeps a sharp one, and smooths a record once', () => {
    const face = roof(30, 40);
    const seam = geometry(face).attributes.normal;
    // An angle of 30° is under the limit of 40°, so the seam gets the normal halfway, at 15° or π
    // / 12. The roof of 90° keeps its own normals.
    expect(seam.getX(1)).toBeCloseTo(Math.sin(Math.PI / 12), 3);
    // geometry() sets the limit to 0 in the record itself, which keeps a second call from
    // smoothing again.
    expect(face.glad).toBe(0);
    expect(geometry(roof(90, 40)).attributes.normal.getX(1)).toBe(0);
  });

  it('never lets a broken number reach the graphics card', () => {
    const m = leegMesh();
    push4(m, [Number.NaN, 0, 0], [1, 0, 0], [1, 0, 1], [0, 0, 1], [0, 0, 0], [Number.NaN, 2, 0]);
    const g = geometry(m);
    // Broken positions and colours become 0 and a normal without length points up, while a colour
    // value above 1 is left as it is.
    expect(g.attributes.position.getX(0)).toBe(0);
    expect(g.attributes.normal.getY(0)).toBe(1);
    expect([g.attributes.color.getX(0), g.attributes.color.getY(0)]).toEqual([0, 2]);
  });

  it('winds a face so that it is seen from the side of its normal', () => {
    for (const op of [1, -1]) {
      const m = leegMesh();
      push4(m, [0, 0, 0], [1, 0, 0], [1, 1, 0], [0, 1, 0], [0, 0, op], [1, 1, 1]);
      // For the opposite normal the last two corners change places, which turns the triangle
      // round.
      expect(m.i.slice(0, 3)).toEqual(op > 0 ? [0, 1, 2] : [0, 2, 1]);
    }
  });

  it('points a face away from the side on which its corners turn left', () => {
    expect(vlakNrm([0, 0, 0], [1, 0, 0], [0, 1, 0])).toEqual([0, 0, 1]);
  });
});

describe('features meet', () => {
  it('runs the outermost layer, also for callers that took the chain before', () => {
    const f = chain((x: number) => x + 1);
    const earlier = f;
    f.extend('double', (inner) => (x) => inner(x) * 2);
    f.extend('minus', (inner) => (x) => inner(x) - 3);
    // Layers wrap from the inside out: (4 + 1) × 2 - 3 = 7. The base stays reachable without them,
    // and a name can be used only once.
    expect(earlier(4)).toBe(7);
    expect(f.base(4)).toBe(5);
    expect(() => f.extend('double', (inner) => inner)).toThrow(/already/);
  });

  it('finds only own keys', () => {
    expect(ownValue({ a: 1 }, 'a')).toBe(1);
    expect(ownValue({ a: 1 }, 'constructor')).toBeUndefined();
  });

  it('keeps values in memory where the browser refuses storage', async () => {
    vi.stubGlobal('localStorage', {
      getItem: () => null,
      setItem: () => {
        throw new Error('full');
      },
      removeItem: () => {},
      length: 0,
    });
    const { store: shop } = await import('../../src/core/base/storage');
    shop.write('gk-apparaat', 'v');
    // The stub always answers null, so this value can only come from memory; erase has to clear
    // that copy as well.
    expect(shop.read('gk-apparaat')).toBe('v');
    expect(shop.keys()).toEqual(['gk-apparaat']);
    shop.erase('gk-apparaat');
    expect(shop.read('gk-apparaat')).toBeNull();
    vi.unstubAllGlobals();
  });
});

// A telling chip name outweighs the cores: one row is weak with 16, another is not with 4. The
// last two rows share one name, so there the cores decide: 4 is weak, 8 is not.
it.each([
  ['Intel(R) UHD Graphics 620', 8, true],
  ['NVIDIA GeForce RTX 3060', 4, false],
  ['Intel(R) Arc(TM) A770 Graphics', 8, false],
  ['AMD Radeon(TM) Graphics', 16, true],
  ['', 4, true],
  ['', 8, false],
])('graphics chip "%s" with %d cores: weak is %s', (gpu, cores, weak) =>
  expect(isWeakGpu(gpu, cores)).toBe(weak),
);
