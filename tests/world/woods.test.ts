import { beforeAll, describe, expect, test } from 'vitest';
import { keuze } from '../../src/core/base/settings';
import { denseLevels, fetchTreePicture } from '../../src/world/nature/treeatlas';
import { gk190Bos } from '../../src/world/nature/woods';
import { checkWoods } from './built/nature';
import { bareEngine, planned } from './fixture';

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
