/*
 * Builds the bend arrows of each city without a renderer and checks their direction against the
 * road. The arrows are read back from the vertices that cityBendArrows adds to the group, then
 * matched by distance to the corners that cornersOf finds in the same path.
 */
import * as THREE from 'three';
import { beforeAll, expect, it, vi } from 'vitest';
import { STAD2_STEDEN } from '../../src/city/base/cities';
import type { CityWorld } from '../../src/city/base/site';
import { stad2Registreer } from '../../src/city/circuits';
import { cityBendArrows, cornersOf } from '../../src/city/streets/bendarrows';
import { maakLandschap } from '../../src/track/land/landscape';
import { circuitById, STEP } from '../../src/track/model/circuits';
import { buildPath, sampleAt } from '../../src/track/model/path';

// The arrows' texture isn't needed: only positions, uv and colours are read.
vi.mock('../../src/core/shapes/canvas', () => ({ canvasTex: () => null }));

// Has to run before circuitById can look up a city.
beforeAll(stad2Registreer);

it.each(STAD2_STEDEN.map(({ id }) => id))(
  'arrows at every corner of %s point where the road goes on',
  (id) => {
    const path = buildPath(circuitById(id));
    const groep = new THREE.Group();
    const w = { path, groep, L: maakLandschap(path, 'stad'), floor: () => 0 };
    cityBendArrows(w as unknown as CityWorld)();

    // From the blunt to the sharp end of each board's arrows.
    const boards: { x: number; z: number; dx: number; dz: number }[] = [];
    for (const o of groep.children as THREE.Mesh[]) {
      const { position: p, uv, color } = o.geometry.attributes;
      for (let k = 0; k < p.count; k += 4) {
        // Four vertices make one quad; those with a red value below 1 are not counted as arrows.
        if (color.getX(k) < 1) continue;
        const [tail, head] = uv.getX(k) < uv.getX(k + 1) ? [k, k + 1] : [k + 1, k];
        const [x, z] = [p.getX(tail), p.getZ(tail)];
        boards.push({ x, z, dx: p.getX(head) - x, dz: p.getZ(head) - z });
      }
    }
    const corners = cornersOf(path.samples);
    // The lap closes: no corner is missing.
    expect(Math.abs(corners.reduce((sum, { turn }) => sum + turn, 0))).toBeCloseTo(2 * Math.PI, 0);
    for (const { from, count } of corners) {
      const middle = path.samples[from + Math.floor(count / 2)];
      // The heading three samples past the corner, where the road has its new direction.
      const { heading } = sampleAt(path, STEP * (from + count + 3));
      const mine = boards.filter(({ x, z }) => Math.hypot(x - middle.x, z - middle.z) < 40);
      expect(mine.length).toBeGreaterThan(3);
      for (const { dx, dz } of mine)
        expect(dx * Math.cos(heading) + dz * Math.sin(heading)).toBeGreaterThan(0);
    }
  },
);
