/*
 * Checks that the boxes which keep rain off are derived from the bridges of a real path, by
 * sorting its samples into those on a deck and those beneath one, and that the rain theme keeps
 * the stars of the night.
 */
import { describe, expect, test } from 'vitest';
import { circuitById } from '../../src/track/model/circuits';
import { buildPath } from '../../src/track/model/path';
import { bruggen } from '../../src/track/model/roadtables';
import { regenThema, themeFor } from '../../src/track/model/themes';
import { bridgesAsRoofs } from '../../src/track/sky/rain';

describe('rain', () => {
  test('stays off the road under a bridge, and falls on the bridge itself', () => {
    const path = buildPath(circuitById('nurburgring'));
    const roofs = bridgesAsRoofs(path);
    // A roof is a turned box: place holds its centre in x and y and its direction in z and w, size
    // its half length, half width and height. The 1 added to y keeps a deck from sheltering
    // itself.
    const dry = ({ x, y, z }: { x: number; y: number; z: number }) =>
      roofs.some(({ place, size }) => {
        const dx = x - place.x;
        const dz = z - place.y;
        const along = Math.abs(dx * place.z + dz * place.w);
        const aside = Math.abs(dz * place.z - dx * place.w);
        return along < size.x && aside < size.y && y + 1 < size.z;
      });
    const bridge = bruggen(path);
    const above = path.samples.filter((_, i) => bridge[i] !== null);
    expect(above.length).toBeGreaterThan(0);
    expect(above.filter(dry)).toEqual([]);
    const below = path.samples.filter(dry);
    expect(below.length).toBeGreaterThan(2);
    expect(below.length).toBeLessThan(20);
  });

  test('leaves the night as dark as it was, so that its lamps burn', () => {
    const night = themeFor('nacht');
    expect(regenThema(night).sterren).toBe(night.sterren);
  });
});
