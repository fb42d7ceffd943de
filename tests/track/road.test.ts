import { beforeAll, describe, expect, it } from 'vitest';
import type { Vec3 } from '../../src/core/math';
import type { MeshData } from '../../src/core/mesh';
import { keuze } from '../../src/core/settings';
import { BIOOM } from '../../src/track/biomes';
import { CIRCUITS, circuitById } from '../../src/track/circuits';
import { remzones } from '../../src/track/distanceboards';
import { paalPlekken } from '../../src/track/edgelines';
import { bouwTerrein, maakLandschap, zetLandschap } from '../../src/track/landscape';
import { buildPath, sampleAt } from '../../src/track/path';
import { buildTrackMesh } from '../../src/track/road';
import { pitMesh } from '../../src/track/structures';
import { themeFor } from '../../src/track/themes';
import type { PathSample } from '../../src/track/types';

interface Raak {
  y: number;
  kleur: Vec3;
}

/** Everything of a mesh above and below a point of the ground, with its colour there. */
function peiler(m: MeshData): (x: number, z: number) => Raak[] {
  const cellen = new Map<string, number[]>();
  const cel = (v: number) => Math.floor(v / 8);
  for (let t = 0; t < m.i.length; t += 3) {
    const hoeken = [0, 1, 2].map((k) => m.i[t + k] * 3);
    const xs = hoeken.map((o) => cel(m.p[o]));
    const zs = hoeken.map((o) => cel(m.p[o + 2]));
    for (let a = Math.min(...xs); a <= Math.max(...xs); a++) {
      for (let b = Math.min(...zs); b <= Math.max(...zs); b++) {
        const lijst = cellen.get(`${a},${b}`);
        if (lijst) lijst.push(t);
        else cellen.set(`${a},${b}`, [t]);
      }
    }
  }
  return (x, z) => {
    const uit: Raak[] = [];
    for (const t of cellen.get(`${cel(x)},${cel(z)}`) ?? []) {
      const [a, b, c] = [0, 1, 2].map((k) => m.i[t + k] * 3);
      const { p } = m;
      const det = (p[b + 2] - p[c + 2]) * (p[a] - p[c]) + (p[c] - p[b]) * (p[a + 2] - p[c + 2]);
      if (Math.abs(det) < 1e-9) continue;
      const u = ((p[b + 2] - p[c + 2]) * (x - p[c]) + (p[c] - p[b]) * (z - p[c + 2])) / det;
      const v = ((p[c + 2] - p[a + 2]) * (x - p[c]) + (p[a] - p[c]) * (z - p[c + 2])) / det;
      if (Math.min(u, v, 1 - u - v) < -1e-6) continue;
      const op = (lijst: number[], k: number) =>
        lijst[a + k] * u + lijst[b + k] * v + lijst[c + k] * (1 - u - v);
      uit.push({ y: op(p, 1), kleur: [op(m.c, 0), op(m.c, 1), op(m.c, 2)] });
    }
    return uit;
  };
}

function baan(id: string) {
  const path = buildPath(circuitById(id));
  const theme = themeFor(path.theme);
  const L = maakLandschap(path, BIOOM[id]);
  zetLandschap(L);
  bouwTerrein(L, theme);
  const peil = peiler(buildTrackMesh(path, theme));
  /** what lies on the road at a distance and offset, from the road's height */
  const op = (d: number, o: number): Raak[] => {
    const s = sampleAt(path, d);
    return peil(s.x + s.right[0] * o, s.z + s.right[2] * o).map((r) => ({ ...r, y: r.y - s.y }));
  };
  const kleur = (d: number, o: number): Vec3 =>
    op(d, o).reduce((a, b) => (Math.abs(b.y) < Math.abs(a.y) ? b : a)).kleur;
  const opGrond = ({ x, y, z }: { x: number; y: number; z: number }): boolean =>
    [L.meshY?.(x, z) ?? NaN, ...peil(x, z).map((r) => r.y)].some((h) => Math.abs(h - y) < 0.4);
  return { path, opGrond, op, kleur };
}

beforeAll(() => {
  keuze.kwaliteit = 'laag';
});

describe('road', () => {
  it.each(CIRCUITS.map((c) => c.id))(
    '%s has no hole, nothing over the road, and posts that stand',
    (id) => {
      const { path, opGrond, op } = baan(id);
      const fout: string[] = [];
      for (let d = 1.3; d < path.totalLength; d += 4) {
        for (const o of [-10, -6.9, -5.9, -2, 0.05, 2, 5.9, 6.9, 10]) {
          const raak = op(d, o).map((r) => r.y);
          // inside a hairpin the verges of both legs meet, one a little higher than the other
          const speling = Math.abs(o) < 7 ? 0.15 : 1.2;
          if (!raak.some((y) => Math.abs(y) < speling)) fout.push(`hole at ${d}, ${o}`);
          if (Math.abs(o) < 7 && raak.some((y) => y > 0.3 && y < 4.5)) fout.push(`over ${d}, ${o}`);
        }
      }
      for (const p of paalPlekken(path)) {
        if (!opGrond(p)) fout.push(`post in the air at ${p.x}, ${p.z}`);
      }
      expect(fout).toEqual([]);
    },
  );

  it('is chequered for 8 m, and dashed only where it is a street', () => {
    const wit = ([r, , b]: Vec3) => r > 0.6 && b > 0.6;
    for (const id of ['nurburgring', 'gp-monza']) {
      const { kleur } = baan(id);
      const rij = (d: number) =>
        Array.from({ length: 10 }, (_, k) => wit(kleur(d, k * 1.24 - 5.6)));
      expect(new Set(rij(0.6)).size).toBe(2);
      expect(rij(7.4)).toEqual(rij(0.6).map((w) => !w));
      expect(new Set(rij(9)).size).toBe(1);
      const strepen = [42, 46, 50, 54, 58].map((d) => wit(kleur(d, 0)));
      expect(strepen).toEqual([id === 'nurburgring', id === 'nurburgring', false, false, false]);
    }
  });

  it('has kerbs of 2 m in turn in bends, and gravel only outside the sharp ones', () => {
    const { path, kleur } = baan('gp-spa');
    const s = path.samples;
    const haarspeld = s.findIndex((p) => p.turn > 0.15) + 3;
    const rood = Array.from({ length: 6 }, (_, k) => kleur(haarspeld * 4 + 1 + 2 * k, -6.6)).map(
      ([r, g]) => r > 3 * g,
    );
    expect(rood).toEqual([true, false, true, false, true, false]);
    const grind = (i: number, o: number) => {
      const [r, g, b] = kleur(i * 4 + 1, o);
      return r > g && g > b;
    };
    expect([11, -11].map((o) => grind(haarspeld, o))).toEqual([true, false]);
    const recht = s.findIndex(
      (_, i) => i > 400 && s.slice(i - 9, i + 9).every((p) => p.turn < 0.01),
    );
    expect([11, -11].map((o) => grind(recht, o))).toEqual([false, false]);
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
  expect(remzones(s)).toEqual([100, 300]);
});

it('builds the pit building of 43 boxes on the ground', () => {
  const { p } = pitMesh();
  expect(p.length / 3).toBe(1032);
  expect(Math.min(...p.filter((_, k) => k % 3 === 1))).toBe(0);
});
