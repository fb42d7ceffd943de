/*
 * Checks that lowered cars keep their wheels under the bodywork. All models are first loaded
 * through a fetch that reads from disk. Each car is then built at its lowest, and both wheel and
 * body are turned into height maps seen from above on the same grid. overWheels compares the maps
 * cell by cell and returns the smallest gap, which is negative where a wheel sticks through.
 */
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import * as THREE from 'three';
import { beforeAll, expect, test, vi } from 'vitest';
import { withCarOptions } from '../../src/cars/carmesh';
import { fetchCarModels } from '../../src/cars/loaded/library';
import { maakAutoModel } from '../../src/cars/model';
import { keuze } from '../../src/core/base/settings';
import { CARS } from '../../src/data/cars/list';
import { clearCanvas } from './canvas';

beforeAll(async () => {
  clearCanvas();
  // The stub must be in place before fetchCarModels runs. It cuts the tyre picture out of the text
  // together with the comma after it, which keeps the JSON valid.
  vi.stubGlobal('fetch', async (file: string) => {
    const text = readFileSync(join(import.meta.dirname, '../../public', file), 'utf8');
    // A tyre's picture needs a page.
    return new Response(text.replace(/"bandTex":"[^"]*",?/, ''));
  });
  await fetchCarModels(CARS.map(({ id }) => id));
});

/** Side of the cells in which a car is seen from above (m). */
const CELL = 0.01;

/** The highest point of some meshes in each cell of a box. */
function seenFromAbove(
  meshes: readonly THREE.Mesh[],
  { min, max }: THREE.Box3,
): Map<string, number> {
  // Keys are whole cell numbers counted from the world's origin, so maps of different meshes can
  // be compared key by key.
  const high = new Map<string, number>();
  const [a, b, c] = [0, 1, 2].map(() => new THREE.Vector3());
  for (const { geometry, matrixWorld } of meshes) {
    const { index, attributes } = geometry;
    const count = index?.count ?? attributes.position.count;
    for (let i = 0; i < count; i += 3) {
      for (const [k, p] of [a, b, c].entries())
        p.fromBufferAttribute(attributes.position, index?.getX(i + k) ?? i + k).applyMatrix4(
          matrixWorld,
        );
      // Twice the signed area seen from above. The weights below are divided by it, so either
      // winding works, but an upright triangle has none and must be skipped.
      const area = (b.x - a.x) * (c.z - a.z) - (c.x - a.x) * (b.z - a.z);
      if (Math.abs(area) < 1e-9) continue;
      const from = (axis: 'x' | 'z') =>
        Math.ceil(Math.max(min[axis], Math.min(a[axis], b[axis], c[axis])) / CELL);
      const to = (axis: 'x' | 'z') =>
        Math.min(max[axis], Math.max(a[axis], b[axis], c[axis])) / CELL;
      // From the first whole cell inside to the last: 0.123 to 0.158 m gives the cells 13, 14 and
      // 15.
      for (let u = from('x'); u <= to('x'); u++) {
        for (let v = from('z'); v <= to('z'); v++) {
          const [x, z] = [u * CELL - a.x, v * CELL - a.z];
          // wb and wc are the weights of corners b and c at this cell. One below zero, or a sum
          // above 1, means that the cell lies outside the triangle; otherwise they also give the
          // height.
          const wb = (x * (c.z - a.z) - (c.x - a.x) * z) / area;
          const wc = ((b.x - a.x) * z - x * (b.z - a.z)) / area;
          if (wb < 0 || wc < 0 || wb + wc > 1) continue;
          const y = a.y + wb * (b.y - a.y) + wc * (c.y - a.y);
          const cell = `${u} ${v}`;
          if (y > (high.get(cell) ?? -Infinity)) high.set(cell, y);
        }
      }
    }
  }
  return high;
}

/** The least height of the bodywork over the wheels below it, which the race turns so far (m). */
function overWheels({ body, wielen }: ReturnType<typeof maakAutoModel>): number {
  let least = Infinity;
  for (const { pivot, spin, front } of wielen) {
    // The wheels on one side stand for those on the other.
    if (pivot.position.x < 0) continue;
    for (const turn of front ? [-0.42, 0, 0.42] : [0]) {
      pivot.rotation.y = turn;
      // seenFromAbove reads the world matrices directly, so they must follow each turn of the
      // wheel.
      for (const o of [body, pivot]) o.updateMatrixWorld(true);
      const box = new THREE.Box3().setFromObject(pivot);
      // A wheel also holds hidden meshes for other distances, and those may not count.
      const wheel = spin
        .getObjectsByProperty('visible', true)
        .filter((o) => o instanceof THREE.Mesh);
      const skin = seenFromAbove([body], box);
      for (const [cell, y] of seenFromAbove(wheel, box)) {
        // A cell without bodywork gets height 0 and so falls out in the next line, which wants
        // both surfaces above the axle.
        const over = skin.get(cell) ?? 0;
        // With the body at 0.70 and the wheel at 0.68 the gap is 0.02.
        if (Math.min(over, y) > pivot.position.y) least = Math.min(least, over - y);
      }
    }
  }
  return least;
}

const LOWEST = { stance: 'verlaagd', vering: 'luchtvering' };

/** Their wheels stand beside the body. */
const OPEN = ['formule', 'divez'];

// On the lowest level races leave the loaded models out.
test.each(CARS.map(({ id }) => id).filter((id) => !OPEN.includes(id)))(
  'no wheel comes through the body of %s at its lowest, and it does come down',
  (type) => {
    for (const level of ['hoog', 'laag'] as const) {
      keuze.kwaliteit = level;
      // The second look keeps the air suspension of LOWEST but replaces its stance and rim.
      for (const look of [LOWEST, { ...LOWEST, velg: 'mesh', stance: 'stance' }]) {
        const car = withCarOptions({ coarse: true }, () =>
          maakAutoModel(type, '#121316', look, null, true),
        );
        // Without this a car that ignored the lowering would pass the check of the wheels.
        expect(car.body.position.y).toBeLessThan(-0.015);
        // An overlap of up to 6 mm is accepted.
        expect(overWheels(car), `${level} ${look.stance}`).toBeGreaterThan(-0.006);
      }
    }
  },
);
