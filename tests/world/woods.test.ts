import * as THREE from 'three';
import { beforeAll, describe, expect, test } from 'vitest';
import { keuze } from '../../src/core/base/settings';
import { denseLevels, fetchTreePicture } from '../../src/world/nature/treeatlas';
import { bareEngine, bouw } from './fixture';

/** The places of all trees of the woods, three numbers each. */
function trees(group: THREE.Object3D): THREE.Vector3[] {
  const places: THREE.Vector3[] = [];
  const m = new THREE.Matrix4();
  group.traverse((o) => {
    if (!(o instanceof THREE.InstancedMesh) || !o.userData.gk190) return;
    for (let k = 0; k < o.count; k++) {
      o.getMatrixAt(k, m);
      places.push(new THREE.Vector3().setFromMatrixPosition(m));
    }
  });
  return places;
}

describe('the woods', () => {
  beforeAll(async () => {
    bareEngine();
    keuze.kwaliteit = 'hoog';
    await fetchTreePicture();
  });

  test.each([
    ['nurburgring', 'hoog', 10000, 42000],
    ['berg', 'middel', 5000, 24000],
    ['gp-silverstone', 'hoog', 100, 2000],
    ['gp-monaco', 'hoog', 0, 0],
    ['kust', 'laag', 0, 0],
  ] as const)('of %s on %s keep off the road and on the ground', (id, level, least, most) => {
    const { groep, L } = bouw(id, level);
    const all = trees(groep);
    expect(all.length).toBeGreaterThanOrEqual(least);
    expect(all.length).toBeLessThanOrEqual(most);
    const near = all.filter(({ x, z }) => L.idx(x, z, 60).d < 29.1);
    expect(near).toEqual([]);
    const off = all.filter(({ x, y, z }) => Math.abs((L.floor?.(x, z) ?? 0) - 0.3 - y) > 0.01);
    expect(off).toEqual([]);
  });

  test('are the same at every visit', () => {
    expect(trees(bouw('kust', 'middel').groep)).toEqual(trees(bouw('kust', 'middel').groep));
  });

  test('leave the sea in sight from kust', () => {
    const { groep, L } = bouw('kust', 'middel');
    const toSea = ({ x, z }: THREE.Vector3) =>
      (x - L.cx) * L.zeeRichting[0] + (z - L.cz) * L.zeeRichting[2];
    const all = trees(groep);
    expect(all.length).toBeGreaterThan(100);
    expect(all.filter((p) => toSea(p) > 0)).toEqual([]);
  });

  test('stay closed where a crown is smaller than its leaves', () => {
    const size = 64;
    const data = new Uint8Array(size * size * 4);
    // Every third column is a leaf: halved, that would soon be air everywhere.
    for (let k = 0; k < size * size; k++) data[4 * k + 3] = (k % size) % 3 === 0 ? 255 : 0;
    const covered = ({ data: d }: { data: Uint8Array }) =>
      d.filter((v, i) => i % 4 === 3 && v > 255 * 0.45).length / (d.length / 4);
    const levels = denseLevels({ data, width: size, height: size });
    expect(levels.map(({ width }) => width)).toEqual([64, 32, 16, 8, 4, 2, 1]);
    for (const level of levels) expect(covered(level)).toBeGreaterThan(0.3);
  });
});
