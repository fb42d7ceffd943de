import * as THREE from 'three';
import { expect, it } from 'vitest';
import type { MeshData, MeshInstance } from '../../src/core/shapes/mesh';
import { circuitById } from '../../src/track/model/circuits';
import { buildPath } from '../../src/track/model/path';
import { themeFor } from '../../src/track/model/themes';
import type { RouteSights } from '../../src/track/model/types';
import { kerkMex } from '../../src/world/routes/pueblo';
import { villages } from '../../src/world/routes/village';
import { surveyCircuit } from '../../src/world/survey';
import { bareEngine } from './fixture';

/** Where the churches of a desert road stand: metres along the lap, and to the driver's left. */
function churches(wereld: RouteSights): [number, number][] {
  const def = { ...circuitById('w-mexico'), wereld };
  const path = buildPath(def);
  const ask = { engine: bareEngine(), groep: new THREE.Group(), path, def };
  const w = surveyCircuit({ ...ask, theme: themeFor(def.theme) });
  const corners = kerkMex().p.length;
  const found: MeshInstance[] = [];
  const zet = (m: MeshData, list: readonly MeshInstance[]) => {
    if (m.p.length === corners) found.push(...list);
  };
  villages({ ...w, zet })?.();
  return found.map(({ x, z }) => {
    const { i } = w.L.idx(x, z, 60);
    const s = path.samples[i];
    return [4 * i, (x - s.x) * s.right[0] + (z - s.z) * s.right[2]];
  });
}

it('every village in the desert has one church, in its middle and on the driver’s left', () => {
  const [[along, left], ...others] = churches({ dorpen: [[30.5, 395.7]] });
  expect(others).toEqual([]);
  expect(Math.abs(along - 228)).toBeLessThan(24);
  expect(left).toBeCloseTo(30, 0);
  expect(
    churches({
      dorpen: [
        [40, 150],
        [2400, 150],
      ],
    }),
  ).toHaveLength(2);
  expect(churches({ dorpen: [] })).toEqual([]);
  expect(churches({})).toEqual([]);
});
