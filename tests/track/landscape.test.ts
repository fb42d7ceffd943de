/*
 * Checks the ground around the circuits: its height against the road, the triangles drawn for it,
 * the mountains far off, and where grass and snow lie. `land` builds path, landscape and theme for
 * one circuit, and `bouwTerrein` then makes the mesh; tests that ask for `meshY` call it first.
 * Several tests take points by a seeded generator or a fixed stride, so each run looks at the same
 * places.
 */
import { beforeAll, describe, expect, it } from 'vitest';
import { rng } from '../../src/core/base/noise';
import { keuze } from '../../src/core/base/settings';
import { grassGrows } from '../../src/track/land/grass';
import { bouwHorizon } from '../../src/track/land/horizon';
import { fallSnow } from '../../src/track/land/ice';
import { bouwTerrein, maakLandschap } from '../../src/track/land/landscape';
import { snowAt } from '../../src/track/land/terraincolour';
import { BIOOM } from '../../src/track/model/biomes';
import { CIRCUITS, circuitById } from '../../src/track/model/circuits';
import { buildPath, sampleAt } from '../../src/track/model/path';
import { themeFor } from '../../src/track/model/themes';
import { baanIndex } from '../../src/track/model/trackindex';

const land = (id: string) => {
  const path = buildPath(circuitById(id));
  return { path, L: maakLandschap(path, BIOOM[id]), theme: themeFor(path.theme) };
};

beforeAll(() => {
  keuze.kwaliteit = 'middel';
});

describe('landscape', () => {
  it('lies just under the road and is wild far from it', () => {
    // The number is the distance from the road beyond which the land must be wild; nearer points
    // are skipped below.
    for (const [id, free] of [
      ['nurburgring', 76],
      ['gp-spa', 151],
    ] as const) {
      const { path, L } = land(id);
      const { x, y, z } = path.samples[0];
      expect(L.hoogte(x, z).y).toBeCloseTo(y - 1.6, 5);
      const r = rng(1);
      for (let k = 0; k < 300; k++) {
        const px = L.minX + (L.maxX - L.minX) * r();
        const pz = L.minZ + (L.maxZ - L.minZ) * r();
        const h = L.hoogte(px, pz);
        if (h.d < free) continue;
        // Far off, the relief scales only what rises above minY: with a relief of 0.5, natural
        // ground 30 above it lies 15 above it.
        expect(h.y).toBeCloseTo(L.minY + (L.natuur(px, pz) - L.minY) * path.relief, 6);
      }
    }
  });

  it('is a plain where the relief is 0, and has water only at the coast, in the ice and in a harbour', () => {
    // A copy of the path with the relief at 0, so the natural height drops out and exactly minY is
    // left.
    const path = { ...buildPath(circuitById('nacht')), relief: 0 };
    const L = maakLandschap(path, 'stad');
    expect(L.hoogte(L.minX - 300, L.minZ - 300).y).toBe(L.minY);
    const sea = CIRCUITS.filter((c) => land(c.id).L.zeeNiveau !== null).map((c) => c.id);
    expect(sea).toEqual(['kust', 'ijsland', 'gp-monaco', 'w-kust']);
  });

  it.each(CIRCUITS.map((c) => c.id))('never covers the road of %s', (id) => {
    const { path, L, theme } = land(id);
    bouwTerrein(L, theme);
    let highest = -Infinity;
    for (let d = 0; d < path.totalLength; d += 2) {
      const s = sampleAt(path, d);
      for (const o of [-7, 0, 7]) {
        // Ground that can't be found counts as infinitely high, so it fails the test instead of
        // passing unseen.
        const ground = L.meshY?.(s.x + s.right[0] * o, s.z + s.right[2] * o) ?? Infinity;
        highest = Math.max(highest, ground - s.y);
      }
    }
    expect(highest).toBeLessThan(-0.1);
  });

  it('tells the height of the very triangles that are drawn, all of them facing up', () => {
    const { L, theme } = land('berg');
    const m = bouwTerrein(L, theme);
    const axis = (t: number, k: number) => m.p[m.i[t + k] * 3 + 1];
    const middle = (t: number, o: number) =>
      (m.p[m.i[t] * 3 + o] + m.p[m.i[t + 1] * 3 + o] + m.p[m.i[t + 2] * 3 + o]) / 3;
    // The last triangles are the plain around the grid: 150 cells on each of four sides, with 6
    // indices a cell. The height check stops before them.
    const plain = 4 * 150 * 6;
    // Takes one triangle in 97, while the check on facing below takes them all.
    for (let t = 0; t < m.i.length - plain; t += 3 * 97) {
      // On a flat triangle the mean of the corner heights is the height at its middle, which is
      // where `meshY` is asked.
      const y = (axis(t, 0) + axis(t, 1) + axis(t, 2)) / 3;
      expect(L.meshY?.(middle(t, 0), middle(t, 2))).toBeCloseTo(y, 6);
    }
    for (let t = 0; t < m.i.length; t += 3) {
      const [a, b, c] = [0, 1, 2].map((k) => m.i[t + k] * 3);
      // The upward part of the cross product of two sides; it is positive when the corners run so
      // that the triangle faces up.
      const op =
        (m.p[b + 2] - m.p[a + 2]) * (m.p[c] - m.p[a]) -
        (m.p[b] - m.p[a]) * (m.p[c + 2] - m.p[a + 2]);
      expect(op).toBeGreaterThan(0);
    }
  });

  it('has no cracks where its cells grow larger', () => {
    const { L, theme } = land('kust');
    const { i } = bouwTerrein(L, theme);
    // A full grid of 150 by 150 cells needs 135000 indices. Staying below 94500 shows that larger
    // cells were used.
    expect(i.length).toBeLessThan(0.7 * 150 * 150 * 6);
    const edges = new Set<string>();
    // Notes each side of a triangle with its direction; the third corner leads back to the first.
    for (let t = 0; t < i.length; t++) edges.add(`${i[t]} ${i[t % 3 === 2 ? t - 2 : t + 1]}`);
    // A neighbour runs along a shared side the other way, so a side without its reverse is open. A
    // crack would add more of these.
    const open = [...edges].filter((e) => !edges.has(e.split(' ').reverse().join(' ')));
    // Only the far edge of the plain has nothing beyond it; at its corners two sides meet.
    expect(open).toHaveLength(4 * (150 + 2));
  });
});

describe('far mountains', () => {
  it('stand clear of the road, and low on the side of the sea', () => {
    for (const id of ['kust', 'gp-spa']) {
      const { L, theme } = land(id);
      const m = bouwHorizon(L, theme);
      let sea = -Infinity;
      let landSide = -Infinity;
      for (let o = 0; o < m.p.length; o += 3) {
        const dx = m.p[o] - L.cx;
        const dz = m.p[o + 2] - L.cz;
        const r = Math.hypot(dx, dz);
        expect(r).toBeGreaterThan(L.rMax + 699);
        expect(r).toBeLessThan((L.horizonMax ?? 0) + 1);
        // The cosine of the angle with the direction of the sea: over 0.5 is within 60 degrees of
        // it, and under -0.2 is more than about 101 degrees away.
        const t = (dx * L.zeeRichting[0] + dz * L.zeeRichting[2]) / r;
        if (t > 0.5) sea = Math.max(sea, m.p[o + 1] - L.minY);
        if (t < -0.2) landSide = Math.max(landSide, m.p[o + 1] - L.minY);
      }
      if (id === 'kust') expect(sea).toBeLessThan(0.2 * landSide);
    }
  });
});

it('lets grass grow on the verge, but not on gravel, kerb or road', () => {
  // A wide circle to the right: gravel lies on its outside, the side of `right`.
  const samples = Array.from({ length: 63 }, (_, i) => {
    // 63 steps of 0.1 radians make almost a full circle, with samples 4 apart on a radius of 40.
    const heading = i * 0.1;
    return {
      x: 40 * Math.sin(heading),
      y: 0,
      z: -40 * Math.cos(heading),
      heading,
      turn: 0.1,
      right: [Math.sin(heading), 0, -Math.cos(heading)] as [number, number, number],
    };
  });
  const idx = baanIndex({ samples });
  const grows = (d: number) => {
    const s = samples[20];
    const [x, z] = [s.x + s.right[0] * d, s.z + s.right[2] * d];
    return grassGrows(samples, idx, { x, y: 0, z, d: Math.abs(d) });
  };
  // At 8 no grass grows on either side. At 10 there is gravel on the outside but grass on the
  // inside, and at 17 the gravel has ended.
  expect([10, -10, 8, -8, 17].map(grows)).toEqual([false, true, false, false, true]);
});

it('covers the slopes of the mountains with snow, but nothing near their road', () => {
  const { L } = land('berg');
  const near: number[] = [];
  const slopes: number[] = [];
  for (let x = L.minX - 300; x < L.maxX + 300; x += 20)
    for (let z = L.minZ - 300; z < L.maxZ + 300; z += 20) {
      const { y } = L.hoogte(x, z);
      const { d } = L.idx(x, z, 400);
      // Points between 80 and 200 from the road count for neither list, as the snow may begin
      // there.
      if (d < 80) near.push(snowAt(L, x, z, y));
      else if (d > 200) slopes.push(snowAt(L, x, z, y));
    }
  expect(Math.max(...near)).toBe(0);
  expect(slopes.filter((snow) => snow > 0.5).length).toBeGreaterThan(0.3 * slopes.length);
});

it('keeps the snow around the camera, also after a jump', () => {
  const r = rng(5);
  const place = Float32Array.from({ length: 300 }, () => 100 * r());
  // The flakes start between 0 and 100, thousands away from this camera, so they must be brought
  // over in one call.
  fallSnow(place, 5000, 80, -3000, 0.05, 1234);
  for (let o = 0; o < place.length; o += 3) {
    expect(Math.abs(place[o] - 5000)).toBeLessThanOrEqual(60);
    // The box of snow has its middle 15 above the camera at 80, so flakes lie between 65 and 125.
    expect(Math.abs(place[o + 1] - 95)).toBeLessThanOrEqual(30);
    expect(Math.abs(place[o + 2] + 3000)).toBeLessThanOrEqual(60);
  }
});
