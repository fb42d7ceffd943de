import { describe, expect, test } from 'vitest';
import { circuitById } from '../../src/track/circuits';
import { buildPath } from '../../src/track/path';
import { bruggenAlsDak } from '../../src/track/rain';
import { bruggen } from '../../src/track/roadtables';
import { regenThema, themeFor } from '../../src/track/themes';

describe('rain', () => {
  test('stays off the road under a bridge, and falls on the bridge itself', () => {
    const path = buildPath(circuitById('nurburgring'));
    const daken = bruggenAlsDak(path);
    const droog = ({ x, y, z }: { x: number; y: number; z: number }) =>
      daken.some(({ plek, maat }) => {
        const dx = x - plek.x;
        const dz = z - plek.y;
        const langs = Math.abs(dx * plek.z + dz * plek.w);
        const opzij = Math.abs(dz * plek.z - dx * plek.w);
        return langs < maat.x && opzij < maat.y && y + 1 < maat.z;
      });
    const brug = bruggen(path);
    const boven = path.samples.filter((_, i) => brug[i] !== null);
    expect(boven.length).toBeGreaterThan(0);
    expect(boven.filter(droog)).toEqual([]);
    const onder = path.samples.filter(droog);
    expect(onder.length).toBeGreaterThan(2);
    expect(onder.length).toBeLessThan(20);
  });

  test('leaves the night as dark as it was, so that its lamps burn', () => {
    const nacht = themeFor('nacht');
    expect(regenThema(nacht).sterren).toBe(nacht.sterren);
  });
});
