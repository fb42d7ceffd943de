/*
 * Lays short tracks from blocks and checks the points that come out: their number, place,
 * direction and the marks they carry. Tracks start at height 50 and head along z. The points stand
 * 0.5 m apart, so point i lies i / 2 metres along the track, and the tests use this to pick a spot
 * by index.
 */
import { describe, expect, it } from 'vitest';
import * as S3 from '../../src/stunt/s3';
import type { StuntBlock } from '../../src/stunt/types';

const build = (...baan: StuntBlock[]) => S3.bouw({ naam: 'test', startH: 50, baan });

describe('the track builder', () => {
  // A length l gives 2l + 1 points: 10 m makes 21. A bend of 90 degrees at radius 40 is 62.8 m
  // long, which rounds to 126 steps and 127 points. In the second loop the negative schuif and the
  // negative kant cancel out, so it ends at x = 20 as well. The name constructor exists on every
  // plain object, so looking up a block by name must not find that one; just the starting point
  // remains.
  it.each<[string, StuntBlock, { points: number; p: number[]; t?: number[]; u?: number[] }]>([
    ['a straight', { t: 'recht', l: 10 }, { points: 21, p: [0, 50, 10] }],
    [
      'a bend toward r',
      { t: 'bocht', hoek: 90, r: 40 },
      { points: 127, p: [40, 50, 40], t: [1, 0, 0] },
    ],
    [
      'a loop, which comes out beside its entry',
      { t: 'looping', r: 30, schuif: 20 },
      { points: 378, p: [20, 50, 0] },
    ],
    [
      'a loop to the other side twice over',
      { t: 'looping', r: 30, schuif: -20, kant: -1 },
      { points: 378, p: [20, 50, 0] },
    ],
    [
      'two rolls',
      { t: 'kurk', l: 380, r: 13, hoek: 720, kant: -1 },
      { points: 761, p: [0, 50, 380] },
    ],
    [
      'half a roll, which ends upside down',
      { t: 'kurk', l: 100, r: 10, hoek: 180 },
      { points: 201, p: [0, 70, 100], u: [0, -1, 0] },
    ],
    [
      'a gap that drops and shifts',
      { t: 'gat', l: 20, val: 5, zij: 3 },
      { points: 41, p: [-3, 45, 20] },
    ],
    ['an unknown block', { t: 'constructor', l: 10 }, { points: 1, p: [0, 50, 0] }],
  ])('lays %s', (_name, block, { points, p, t = [0, 0, 1], u = [0, 1, 0] }) => {
    const { pts } = build(block);
    const end = pts[pts.length - 1];
    expect(pts).toHaveLength(points);
    // The place may be up to 0.5 m off, but the directions must agree to two decimals, because the
    // next block continues from them.
    for (let k = 0; k < 3; k++) {
      expect(Math.abs(end.p[k] - p[k])).toBeLessThan(0.5);
      expect(end.t[k]).toBeCloseTo(t[k], 2);
      expect(end.u[k]).toBeCloseTo(u[k], 2);
    }
  });

  it('ends a slope as steep as it began, a ramp in a lip, and levels out over a gap', () => {
    const { pts } = build(
      { t: 'helling', l: 40, hoek: 12 },
      { t: 'schans', l: 16, hoek: 10 },
      { t: 'gat', l: 20 },
    );
    // The slope ends at point 80 (40 m) and the ramp at point 112 (56 m), where it still climbs at
    // its full 10 degrees. The very next point, in the gap, is level again.
    expect(pts[80].t[1]).toBeCloseTo(0);
    expect(pts[112].t[1]).toBeCloseTo(Math.sin(Math.PI / 18));
    expect(pts[113].t[1]).toBeCloseTo(0);
  });

  it('leans bends inward and keeps every frame square, also where a loop moves sideways', () => {
    const { pts } = build(
      { t: 'bocht', hoek: 90, r: 60, bank: 30 },
      { t: 'looping', r: 24, schuif: 20, bank: 28 },
      { t: 'wand', l: 85, hoek: 80 },
      { t: 'kurk', l: 230, r: 13 },
    );
    // Point 94 is 47 m along a bend of 94 m, so halfway, where a bank of 30 degrees should bring
    // this close to -sin 30 = -0.5.
    expect(pts[94].r[1]).toBeLessThan(-0.45);
    const { dot } = S3.hulp;
    for (let i = 1; i < pts.length; i++) {
      const { t, u, r, p } = pts[i];
      const skew = Math.max(Math.abs(dot(t, u)), Math.abs(dot(t, r)), Math.abs(dot(u, r)));
      expect(skew).toBeLessThan(0.02);
      // The step from the previous point must follow the stated direction; 0.99 allows about 8
      // degrees between them.
      const way = S3.hulp.norm(S3.hulp.sub(p, pts[i - 1].p));
      expect(dot(way, t)).toBeGreaterThan(0.99);
    }
  });

  it('closes tubes and dividers, and spreads what lies on the road', () => {
    const { extra, pts } = build(
      { t: 'koker', aan: true },
      { t: 'deler', aan: true, snel: -1 },
      { t: 'munten', n: 8, l: 60 },
      { t: 'recht', l: 50 },
      { t: 'koker' },
      { t: 'recht', l: 50 },
    );
    expect(extra.elementen.map(({ soort, s0, s1 }) => [soort, s0, s1])).toEqual([
      ['koker', 0, 50],
      ['deler', 0, 0],
    ]);
    // Eight coins over 60 m stand 60 / 8 = 7.5 m apart, starting at 0, so the last is at 52.5.
    // They take up no road: the tube around them still ends at 50.
    expect(extra.munten.map(({ s }) => s)).toEqual([0, 7.5, 15, 22.5, 30, 37.5, 45, 52.5]);
    expect([pts[60].koker, pts[200].koker, pts[200].randUit]).toEqual([3, 0, -1]);
  });

  it('finds the road at any distance', () => {
    const track = build({ t: 'recht', l: 10 }, { t: 'gat', l: 5 }, { t: 'recht', l: 10 });
    const gap = (s: number) => S3.punt(track, s).gat;
    // The gap runs from 10 to 15 m, but the road counts as back only from the next point, at 15.5.
    expect([9.9, 10.1, 12, 15.4, 15.6].map(gap)).toEqual([false, true, true, true, false]);
    expect(S3.punt(track, -5).p).toEqual([0, 50, 0]);
    expect(S3.punt(track, 999).p[2]).toBeCloseTo(25);
    expect(S3.punt(track, 3.3).p[2]).toBeCloseTo(3.3);
  });
});
