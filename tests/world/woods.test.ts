/*
 * Plants woods on planned tracks and checks where the trees stand, how many there are and whether
 * they block the screens. The screen test plants the same track twice, without and with its
 * screens, and compares the two sets of trees. The last test feeds a striped picture to
 * denseLevels and measures how much of each smaller level stays covered.
 */
import * as THREE from 'three';
import { beforeAll, describe, expect, test } from 'vitest';
import { keuze } from '../../src/core/base/settings';
import { denseLevels, fetchTreePicture } from '../../src/world/nature/treeatlas';
import { gk190Bos } from '../../src/world/nature/woods';
import { checkWoods } from './built/nature';
import { bareEngine, copies, planned } from './fixture';

describe('the woods', () => {
  beforeAll(async () => {
    bareEngine();
    keuze.kwaliteit = 'hoog';
    await fetchTreePicture();
  });

  test.each([
    ['berg', 'middel', 5000, 24000],
    ['kust', 'laag', 0, 0],
  ] as const)('of %s on %s keep off the road and on the ground', (id, level, least, most) => {
    const w = planned(id, level);
    gk190Bos(w)?.();
    checkWoods(w, least, most);
  });

  test('leave the view of the screens free, and else stand as they did', () => {
    const w = planned('gp-monza', 'middel');
    const { screens } = w.common;
    const standing = (before: typeof screens): Map<string, THREE.Vector3> => {
      // Both runs plant into the same group, so the trees of the first must go before the second
      // is read.
      w.groep.clear();
      gk190Bos({ ...w, common: { ...w.common, screens: before } })?.();
      const matrix = new THREE.Matrix4();
      const trees = new Map<string, THREE.Vector3>();
      for (const o of copies(w.groep))
        for (let k = 0; k < o.count; k++) {
          o.getMatrixAt(k, matrix);
          // The whole matrix is the key: a tree that moved, turned or changed size by the smallest
          // amount counts as another one.
          trees.set(matrix.elements.join(), new THREE.Vector3().setFromMatrixPosition(matrix));
        }
      return trees;
    };
    const [all, left] = [standing([]), standing(screens)];
    // Screens may only take trees away, never add or shift one, and the next line caps the loss at
    // under 2%.
    expect([...left.keys()].filter((tree) => !all.has(tree))).toEqual([]);
    expect(left.size).toBeGreaterThan(0.98 * all.size);

    /** Screens whose middle has a trunk or a crown before it, seen from the road that they look at. */
    const hidden = (trees: Map<string, THREE.Vector3>) =>
      screens.filter(({ x, z, rot }) => {
        const [nx, nz] = [Math.sin(rot), Math.cos(rot)];
        // Distance to the nearest road sample straight ahead, less than 5 to either side. With
        // none there it is Infinity, and then a tree at any distance ahead counts.
        const road = Math.min(
          ...w.path.samples.flatMap((s) => {
            const [ahead, aside] = [
              (s.x - x) * nx + (s.z - z) * nz,
              (s.x - x) * nz - (s.z - z) * nx,
            ];
            return ahead > 0 && Math.abs(aside) < 5 ? [ahead] : [];
          }),
        );
        return [...trees.values()].some((tree) => {
          const [dx, dz] = [tree.x - x, tree.z - z];
          const ahead = dx * nx + dz * nz;
          // For a screen at the origin with rot 0 and the road 30 ahead, a tree at x 1, z 10 hides
          // it; one at x 4 or at z 40 does not.
          return ahead > 0 && ahead < road && Math.abs(dx * nz - dz * nx) < 3;
        });
      }).length;
    // Without this the zero below would prove little: at least ten screens must be hidden when the
    // woods ignore them.
    expect(hidden(all)).toBeGreaterThan(9);
    expect(hidden(left)).toBe(0);
  });

  test('stay closed where a crown is smaller than its leaves', () => {
    const size = 64;
    const data = new Uint8Array(size * size * 4);
    // Every third column is a leaf: halved, that would soon be air everywhere.
    for (let k = 0; k < size * size; k++) data[4 * k + 3] = (k % size) % 3 === 0 ? 255 : 0;
    // Share of pixels with an alpha above 114.75. The full picture has 22 leaf columns of 64, so
    // 0.34, while its mean alpha of about 88 would fall below the limit.
    const covered = ({ data: d }: { data: Uint8Array }) =>
      d.filter((v, i) => i % 4 === 3 && v > 255 * 0.45).length / (d.length / 4);
    const levels = denseLevels({ data, width: size, height: size });
    expect(levels.map(({ width }) => width)).toEqual([64, 32, 16, 8, 4, 2, 1]);
    // The last level is a single pixel, so its share is 0 or 1 and it has to be covered.
    for (const level of levels) expect(covered(level)).toBeGreaterThan(0.3);
  });
});
