/*
 * Builds whole tracks as meshes and probes them from above, point by point, for holes, obstacles
 * and colours. The track helper sets up path, landscape, terrain and road in that order and
 * returns functions that look up what lies at a distance along the lap and an offset from its
 * centre. Failures are mostly gathered in a list, so that one run names all the bad places. Two
 * closing tests check the braking zones and the pit building without a track.
 */
import { Vector3 } from 'three';
import { beforeAll, describe, expect, it } from 'vitest';
import type { Vec3 } from '../../src/core/base/math';
import { keuze } from '../../src/core/base/settings';
import { leegMesh, type MeshData } from '../../src/core/shapes/mesh';
import { bouwTerrein, maakLandschap, setLandscape } from '../../src/track/land/landscape';
import { BIOOM } from '../../src/track/model/biomes';
import { CIRCUITS, circuitById } from '../../src/track/model/circuits';
import { filmGeometry } from '../../src/track/model/film';
import { buildPath, sampleAt } from '../../src/track/model/path';
import { bruggen } from '../../src/track/model/roadtables';
import { themeFor } from '../../src/track/model/themes';
import type { PathSample } from '../../src/track/model/types';
import { brakingZones } from '../../src/track/road/distanceboards';
import { postPlaces } from '../../src/track/road/edgelines';
import { buildTrackMesh } from '../../src/track/road/road';
import { pitMesh } from '../../src/track/road/structures';

/**
 * The height is that of the mesh when it comes from a prober, but relative to the road's centre
 * when it comes from op in the track helper.
 */
interface NearRoad {
  y: number;
  colour: Vec3;
}

/** Everything of a mesh above and below a point of the ground, with its colour there. */
function prober(m: MeshData): (x: number, z: number) => NearRoad[] {
  // Triangles are filed by squares of 8 by 8 on the ground. Each goes into every square its
  // bounding box touches, so a lookup needs to read just the one square that holds the point.
  const cells = new Map<string, number[]>();
  const cel = (v: number) => Math.floor(v / 8);
  for (let t = 0; t < m.i.length; t += 3) {
    const corners = [0, 1, 2].map((k) => m.i[t + k] * 3);
    const xs = corners.map((o) => cel(m.p[o]));
    const zs = corners.map((o) => cel(m.p[o + 2]));
    for (let a = Math.min(...xs); a <= Math.max(...xs); a++) {
      for (let b = Math.min(...zs); b <= Math.max(...zs); b++) {
        const list = cells.get(`${a},${b}`);
        if (list) list.push(t);
        else cells.set(`${a},${b}`, [t]);
      }
    }
  }
  return (x, z) => {
    const out: NearRoad[] = [];
    for (const t of cells.get(`${cel(x)},${cel(z)}`) ?? []) {
      const [a, b, c] = [0, 1, 2].map((k) => m.i[t + k] * 3);
      const { p } = m;
      const det = (p[b + 2] - p[c + 2]) * (p[a] - p[c]) + (p[c] - p[b]) * (p[a + 2] - p[c + 2]);
      // Seen from above, an upright triangle has no area; dividing by its det would give endless
      // or undefined weights.
      if (Math.abs(det) < 1e-9) continue;
      const u = ((p[b + 2] - p[c + 2]) * (x - p[c]) + (p[c] - p[b]) * (z - p[c + 2])) / det;
      const v = ((p[c + 2] - p[a + 2]) * (x - p[c]) + (p[a] - p[c]) * (z - p[c + 2])) / det;
      // The weights of the three corners add up to 1, and a negative one means the point is
      // outside. The small tolerance keeps a point on a shared edge from falling between both
      // triangles; it may then be found twice.
      if (Math.min(u, v, 1 - u - v) < -1e-6) continue;
      const op = (list: number[], k: number) =>
        list[a + k] * u + list[b + k] * v + list[c + k] * (1 - u - v);
      out.push({ y: op(p, 1), colour: [op(m.c, 0), op(m.c, 1), op(m.c, 2)] });
    }
    return out;
  };
}

function track(id: string) {
  const path = buildPath(circuitById(id));
  const theme = themeFor(path.theme);
  const L = maakLandschap(path, BIOOM[id]);
  setLandscape(L);
  bouwTerrein(L, theme);
  const road = buildTrackMesh(path, theme);
  // The deck is a mesh of its own and may be absent; an empty mesh then takes its place and yields
  // nothing.
  const parts = [road, road._deck ?? leegMesh()].map(prober);
  const probe = (x: number, z: number): NearRoad[] => parts.flatMap((part) => part(x, z));
  /** what lies on the road at a distance and offset, from the road's height */
  const op = (d: number, o: number): NearRoad[] => {
    const s = sampleAt(path, d);
    return probe(s.x + s.right[0] * o, s.z + s.right[2] * o).map((r) => ({ ...r, y: r.y - s.y }));
  };
  // Where a bridge passes over, several surfaces share one spot, so the one nearest to the road's
  // own height gives the colour. With no surface at all, reduce throws.
  const kleur = (d: number, o: number): Vec3 =>
    op(d, o).reduce((a, b) => (Math.abs(b.y) < Math.abs(a.y) ? b : a)).colour;
  // A missing terrain height becomes NaN, which fails the comparison, so the point must then stand
  // on the road mesh.
  const onGround = ({ x, y, z }: { x: number; y: number; z: number }): boolean =>
    [L.meshY?.(x, z) ?? NaN, ...probe(x, z).map((r) => r.y)].some((h) => Math.abs(h - y) < 0.4);
  return { path, road, opGrond: onGround, op, kleur };
}

beforeAll(() => {
  keuze.kwaliteit = 'laag';
});

describe('road', () => {
  it.each(CIRCUITS.map((c) => c.id))(
    '%s has no hole, nothing over the road, and posts that stand',
    (id) => {
      const { path, opGrond: onGround, op } = track(id);
      const error: string[] = [];
      for (let d = 1.3; d < path.totalLength; d += 4) {
        for (const o of [-10, -6.9, -5.9, -2, 0.05, 2, 5.9, 6.9, 10]) {
          const touch = op(d, o).map((r) => r.y);
          // inside a hairpin the verges of both legs meet, one a little higher than the other
          const clearance = Math.abs(o) < 7 ? 0.15 : 1.2;
          if (!touch.some((y) => Math.abs(y) < clearance)) error.push(`hole at ${d}, ${o}`);
          // Anything from 0.3 to 4.5 above the road itself is an obstacle; a bridge higher than
          // that may pass. Beyond 7 from the centre this is not asked.
          if (Math.abs(o) < 7 && touch.some((y) => y > 0.3 && y < 4.5))
            error.push(`over ${d}, ${o}`);
        }
      }
      for (const p of postPlaces(path)) {
        if (!onGround(p)) error.push(`post in the air at ${p.x}, ${p.z}`);
      }
      expect(error).toEqual([]);
    },
  );

  // Where the road is both steep and bent, it is twisted.
  it.each(['berg', 'ijsland', 'gp-monaco'])('%s has its wear on the asphalt, never in it', (id) => {
    const { path, road } = track(id);
    const probe = prober(road);
    const { index, attributes } = filmGeometry(path);
    const { position, nat: strength } = attributes;
    const corners = [0, 1, 2].map(() => new Vector3());
    const sunken = new Set<string>();
    for (let t = 0; t < (index?.count ?? 0); t += 3) {
      const at = [0, 1, 2].map((k) => index?.getX(t + k) ?? 0);
      // Over the kerb it fades.
      if (at.some((i) => strength.getX(i) === 0)) continue;
      for (const [k, corner] of corners.entries()) corner.fromBufferAttribute(position, at[k]);
      for (const [k, corner] of corners.entries()) {
        // The middle of each edge is tested, as flat triangles can cut into a twisted road between
        // corners that lie well. The clone is needed because lerp changes its vector, and the
        // corner serves again for the next edge.
        const { x, y, z } = corner.clone().lerp(corners[(k + 1) % 3], 0.5);
        const above = probe(x, z).map((r) => y - r.y);
        // A film less than 0.005 above the road, or up to 0.5 below it, counts as sunken. A
        // surface 0.5 or more higher is taken to be another piece of road overhead.
        if (above.some((h) => h < 0.005 && h > -0.5)) sunken.add(`${x.toFixed()}, ${z.toFixed()}`);
      }
    }
    expect([...sunken]).toEqual([]);
  });

  it.each(['gp-spa', 'gp-suzuka', 'gp-monaco', 'w-kust'])(
    '%s has a plain road for afar, hidden below the full one',
    (id) => {
      const { path, road } = track(id);
      const { _far: far } = road;
      if (!far) throw new Error('no road for afar');
      expect(far.i.length).toBeLessThan(road.i.length / 4);
      const probe = prober(far);
      const error: string[] = [];
      const below = bruggen(path);
      for (let d = 1.3; d < path.totalLength; d += 4) {
        const i = Math.floor((d * below.length) / path.totalLength);
        // The deck of a bridge is the same from afar.
        if (below[i] !== null || below[(i + 1) % below.length] !== null) continue;
        const { x, y, z, right } = sampleAt(path, d);
        for (const o of [-8, -6.9, -2, 2, 6.9, 8]) {
          const touch = probe(x + right[0] * o, z + right[2] * o).map((r) => r.y - y);
          // The plain road must lie between 0.05 and 0.7 below the full one: any higher it could
          // show through, any lower it counts as a hole.
          if (!touch.some((h) => h > -0.7 && h < -0.05)) error.push(`hole at ${d}, ${o}`);
          if (touch.some((h) => h > -0.05 && h < 4.5)) error.push(`over ${d}, ${o}`);
        }
      }
      expect(error).toEqual([]);
    },
  );

  it('is chequered for 8 m, and dashed only where it is a street', () => {
    const white = ([r, , b]: Vec3) => r > 0.6 && b > 0.6;
    for (const id of ['nurburgring', 'gp-monza']) {
      const { kleur } = track(id);
      // Ten probes across the road, from -5.6 to 5.56. A row with both outcomes is chequered, a
      // row with one is even.
      const row = (d: number) =>
        Array.from({ length: 10 }, (_, k) => white(kleur(d, k * 1.24 - 5.6)));
      expect(new Set(row(0.6)).size).toBe(2);
      // Further along the chequered band each square must have the opposite colour of the one at
      // 0.6.
      expect(row(7.4)).toEqual(row(0.6).map((w) => !w));
      expect(new Set(row(9)).size).toBe(1);
      const stripes = [42, 46, 50, 54, 58].map((d) => white(kleur(d, 0)));
      expect(stripes).toEqual([id === 'nurburgring', id === 'nurburgring', false, false, false]);
    }
  });

  it('has kerbs of 2 m in turn in bends, and gravel only outside the sharp ones', () => {
    const { path, kleur } = track('gp-spa');
    const s = path.samples;
    // Three samples past the first sharp turn, to be well inside the bend. Samples are 4 m apart,
    // so index times 4 gives the distance used below.
    const hairpin = s.findIndex((p) => p.turn > 0.15) + 3;
    const red = Array.from({ length: 6 }, (_, k) => kleur(hairpin * 4 + 1 + 2 * k, -6.6)).map(
      ([r, g]) => r > 3 * g,
    );
    expect(red).toEqual([true, false, true, false, true, false]);
    const gravel = (i: number, o: number) => {
      const [r, g, b] = kleur(i * 4 + 1, o);
      return r > g && g > b;
    };
    // With a positive turn, the positive offset is the outer side of the bend.
    expect([11, -11].map((o) => gravel(hairpin, o))).toEqual([true, false]);
    const straight = s.findIndex(
      (_, i) => i > 400 && s.slice(i - 9, i + 9).every((p) => p.turn < 0.01),
    );
    expect([11, -11].map((o) => gravel(straight, o))).toEqual([false, false]);
  });
});

it('puts distance boards before the first of two close bends, after a real straight', () => {
  const s = Array.from({ length: 400 }, (): PathSample => {
    return { x: 0, y: 0, z: 0, heading: 0, turn: 0, right: [0, 0, -1] };
  });
  for (const [i, turn] of [
    [100, -0.2],
    [130, 0.2],
    [160, 0.2],
    [300, 0.12],
  ]) {
    s[i].turn = turn;
  }
  // The bends at 130 and 160 follow another within 30 samples and get no boards; 300 has 140 free
  // samples before it. The sign of the turn makes no difference.
  expect(brakingZones(s)).toEqual([100, 300]);
});

it('builds the pit building of 43 boxes on the ground', () => {
  const { p } = pitMesh();
  // A box with its own corners for each face has 6 x 4 = 24 vertices, and 43 x 24 = 1032.
  expect(p.length / 3).toBe(1032);
  expect(Math.min(...p.filter((_, k) => k % 3 === 1))).toBe(0);
});
