/*
 * Builds sights beside the road for a few circuits and inspects the result as data. `survey` turns
 * a circuit definition into a surveyed world with an empty group of its own; `villages` and
 * `rockWall` plan on that world and may return a function that does the building, which the tests
 * call at once.
 */
import * as THREE from 'three';
import { expect, it } from 'vitest';
import type { MeshData, MeshInstance } from '../../src/core/shapes/mesh';
import { circuitById } from '../../src/track/model/circuits';
import { buildPath } from '../../src/track/model/path';
import { themeFor } from '../../src/track/model/themes';
import type { CircuitDef, RouteSights } from '../../src/track/model/types';
import { PAPER_FLAGS } from '../../src/world/routes/bunting';
import { kerkMex } from '../../src/world/routes/pueblo';
import { rockWall } from '../../src/world/routes/rockwall';
import { villages } from '../../src/world/routes/village';
import { bakeShadows } from '../../src/world/shadows';
import { surveyCircuit } from '../../src/world/survey';
import { bareEngine } from './fixture';

function survey(def: CircuitDef) {
  const ask = { engine: bareEngine(), groep: new THREE.Group(), path: buildPath(def), def };
  return surveyCircuit({ ...ask, theme: themeFor(def.theme) });
}

/** Where the churches of a desert road stand: metres along the lap, and to the driver's left. */
function churches(wereld: RouteSights): [number, number][] {
  const def = { ...circuitById('w-mexico'), wereld };
  const w = survey(def);
  // A model is taken for a church when its `p` is as long as that of `kerkMex`; another of the
  // same length would count too.
  const corners = kerkMex().p.length;
  const found: MeshInstance[] = [];
  const zet = (m: MeshData, list: readonly MeshInstance[]) => {
    if (m.p.length === corners) found.push(...list);
  };
  // This `zet` takes the place of the world's own, so copies are noted and not placed.
  villages({ ...w, zet })?.();
  return found.map(({ x, z }) => {
    const { i } = w.L.idx(x, z, 60);
    const s = w.path.samples[i];
    return [4 * i, (x - s.x) * s.right[0] + (z - s.z) * s.right[2]];
  });
}

it('every village in the desert has one church, in its middle and on the driver’s left', () => {
  const [[along, left], ...others] = churches({ dorpen: [[30.5, 395.7]] });
  expect(others).toEqual([]);
  // The pair is a start and a length: the middle is 30.5 + 395.7 / 2 = 228.35.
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

it('the shadow of paper flags goes when a film hides them', () => {
  const w = survey(circuitById('w-mexico'));
  villages(w)?.();
  bakeShadows(w);
  const casting = w.groep.children.filter((o) => o.castShadow).map(({ name }) => name);
  expect(new Set(casting)).toEqual(new Set([PAPER_FLAGS]));
});

it('no face of the rock beside a coast road is turned inward, where one would look through it', () => {
  const w = survey(circuitById('w-kust'));
  rockWall(w)?.();
  const ways = new Set<string>();
  let [faces, turned] = [0, 0];
  for (const o of w.groep.children) {
    if (!(o instanceof THREE.Mesh)) continue;
    const at = o.geometry.getAttribute('position');
    // Corners are compared by place, rounded to 0.01, since triangles that touch need not share an
    // index.
    const corner = (k: number) =>
      [at.getX(k), at.getY(k), at.getZ(k)].map((v) => v.toFixed(2)).join();
    const index: ArrayLike<number> = o.geometry.index?.array ?? [];
    for (let t = 0; t < index.length; t += 3, faces++) {
      const [a, b, c] = [0, 1, 2].map((k) => corner(index[t + k]));
      // Two neighbours that look the same way run along their edge in opposite directions.
      for (const way of [a + b, b + c, c + a]) {
        // Triangles abc and cbd run along their shared edge as bc and cb; with the second one
        // turned round, bc comes again and is counted.
        if (ways.has(way)) turned++;
        ways.add(way);
      }
    }
  }
  // Without this, a wall with no faces would pass.
  expect(faces).toBeGreaterThan(1000);
  expect(turned).toBe(0);
});
