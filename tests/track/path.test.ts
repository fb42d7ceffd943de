/*
 * Builds circuits by id into closed loops of samples and checks their geometry: length, heading,
 * height, spacing, and the room left where a road meets itself. The second half feeds hand-made
 * straight roads to the lookup that turns a point of the ground into a road height, so that its
 * answers can be worked out on paper.
 */
import { describe, expect, it } from 'vitest';
import { CIRCUITS, circuitById } from '../../src/track/model/circuits';
import { buildPath, sampleAt } from '../../src/track/model/path';
import { baanIndex } from '../../src/track/model/trackindex';
import type { PathSample } from '../../src/track/model/types';

const LAP = 2 * Math.PI;

describe('circuits', () => {
  it.each([
    ['nurburgring', 585],
    ['kust', 627],
    ['duin', 442],
    ['berg', 464],
    ['nacht', 438],
    ['ijsland', 522],
  ])('%s closes after one turn in %i samples', (id, count) => {
    const path = buildPath(circuitById(id));
    expect(path.samples.length).toBe(count);
    expect(path.headingPerLap).toBeCloseTo(LAP, 6);
  });

  it.each([
    ['gp-nurburgring', 5148, 1, 45],
    ['gp-zandvoort', 4259, 1, 12],
    ['gp-spa', 7004, 1, 95],
    ['gp-monza', 5793, 1, 8],
    ['gp-silverstone', 5891, 1, 8],
    ['gp-suzuka', 5807, 0, 25],
    ['gp-monaco', 3337, 1, 35],
    ['w-mexico', 3280, 1, 20],
    ['w-boer', 3392, 1, 5],
    ['w-kust', 3300, 1, 25],
  ])('%s is as long and hilly as told, and can be driven', (id, lengte, laps, height) => {
    const path = buildPath(circuitById(id));
    const s = path.samples;
    expect(Math.abs(path.totalLength - lengte)).toBeLessThan(4);
    // Heading is summed with its sign, so a lap that turns as far left as right ends at 0, as
    // gp-suzuka does.
    expect(path.headingPerLap).toBeCloseTo(laps * LAP, 6);
    expect(Math.max(...s.map((p) => p.y)) - Math.min(...s.map((p) => p.y))).toBeGreaterThan(height);
    s.forEach((p, i) => {
      // The index wraps, so the joint between the last sample and the first is held to the same
      // limits.
      const q = s[(i + 1) % s.length];
      expect(Math.hypot(q.x - p.x, q.z - p.z)).toBeCloseTo(4, 1);
      // An arc of 4 m on a radius of 13 m turns by 4 / 13, about 0.31 rad, so this bounds the
      // tightest bend.
      expect(Math.abs(p.turn)).toBeLessThan(4 / 13);
      // no kinks: the wheel is never thrown over from one sample to the next
      expect(Math.abs(q.turn - p.turn)).toBeLessThan(0.1);
    });
  });

  it.each(CIRCUITS.map((c) => c.id))('%s passes over itself with room to drive under', (id) => {
    const s = buildPath(circuitById(id)).samples;
    const n = s.length;
    let lowest = Infinity;
    for (let i = 0; i < n; i++) {
      // Both ways round the loop must be at least 31 samples, or neighbours across the finish line
      // would count as a crossing. With 585 samples and i = 0, j runs from 31 to 554.
      for (let j = i + 31; j < n && n - (j - i) >= 31; j++) {
        if (Math.hypot(s[j].x - s[i].x, s[j].z - s[i].z) < 12) {
          lowest = Math.min(lowest, Math.abs(s[j].y - s[i].y));
        }
      }
    }
    expect(lowest).toBeGreaterThan(7);
  });

  it.each(['w-mexico', 'w-boer', 'w-kust'])('%s never comes near itself', (id) => {
    const s = buildPath(circuitById(id)).samples;
    let nearest = Infinity;
    for (let i = 0; i < s.length; i++) {
      // On a straight, points 21 samples apart already lie 84 m from each other, clear of the 70
      // asked below.
      for (let j = i + 21; j < s.length && s.length - (j - i) >= 21; j++)
        nearest = Math.min(nearest, Math.hypot(s[j].x - s[i].x, s[j].z - s[i].z));
    }
    expect(nearest).toBeGreaterThan(70);
  });

  it('are found by their id, and the first stands in for an unknown one', () => {
    expect(circuitById('gp-spa').naam).toBe('Ardennen GP');
    expect(circuitById('constructor').id).toBe('nurburgring');
  });

  it('are sampled without a jump over the line, from any distance', () => {
    const path = buildPath(circuitById('gp-monza'));
    const [first] = path.samples;
    const last = path.samples[path.samples.length - 1];
    for (const d of [0, path.totalLength, -path.totalLength]) {
      expect(sampleAt(path, d).x).toBeCloseTo(first.x, 9);
    }
    const seam = sampleAt(path, path.totalLength - 2);
    expect(seam.z).toBeCloseTo((last.z + first.z) / 2, 9);
    // The last heading is nearly a full turn ahead of the first, so a turn is added before taking
    // the mean; without it the result would be half a turn off.
    expect(seam.heading).toBeCloseTo((last.heading + first.heading + LAP) / 2, 9);
  });
});

describe('track index', () => {
  /** A road along x at a height, with its first sample at x0. */
  const road = (x0: number, z: number, y: (i: number) => number): PathSample[] =>
    Array.from({ length: 60 }, (_, i) => ({
      x: x0 + 4 * i,
      y: y(i),
      z,
      heading: 0,
      turn: 0,
      right: [0, 0, -1],
    }));

  it('gives the height at the foot of the perpendicular, and nothing far away', () => {
    const search = baanIndex({ samples: road(0, 0, (i) => i / 10) });
    const beside = search(102, 6);
    // x = 102 is halfway between samples 25 and 26, hence 2.55. The distance is taken to the
    // nearest sample, 2 along and 6 aside, not to the line of the road.
    expect(beside.y).toBeCloseTo(2.55, 6);
    expect(beside.d).toBeCloseTo(Math.hypot(2, 6), 6);
    expect(search(100, 130)).toEqual({ d: Infinity, y: 0, i: -1 });
    expect(search(100, 130, 160).i).toBe(25);
  });

  it('follows the lower of two roads, and slopes between two that lie apart', () => {
    const height = road(0, 0, () => 8.5);
    const bridge = baanIndex({ samples: [...height, ...road(0, 20, () => 0)] });
    // The high road is only 2 away here and the low one 18, yet the low one gives the height.
    expect(bridge(100, 2).y).toBe(0);
    const slope = baanIndex({ samples: [...height, ...road(0, 100, () => 0)] });
    const [a, b, c] = [10, 50, 90].map((z) => slope(100, z, 160).y);
    expect(a).toBeGreaterThan(8);
    expect(b).toBeCloseTo(4.25, 1);
    expect(c).toBeLessThan(0.5);
  });
});
