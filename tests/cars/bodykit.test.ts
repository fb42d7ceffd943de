import * as THREE from 'three';
import { beforeAll, expect, test } from 'vitest';
import { decalRaak } from '../../src/cars/badges/decal';
import { withCarOptions } from '../../src/cars/carmesh';
import { maakAutoModel } from '../../src/cars/model';
import { carWheelMounts } from '../../src/cars/wheels/mounts';
import type { CosmeticChoice } from '../../src/core/base/settings';
import { COSMETICA } from '../../src/data/cosmetics';
import { KIT_TYPES } from '../../src/data/garage';
import { clearCanvas } from './canvas';

beforeAll(clearCanvas);

const build = (type: string, cos: CosmeticChoice) =>
  withCarOptions({ coarse: true }, () => maakAutoModel(type, '#121316', cos, null, false).body);

const CATS = ['voorbumper', 'sideskirts', 'spoiler', 'uitlaat'];

/** Corners of one part of the kit, in the body's frame. */
function cornersOf(body: THREE.Mesh, cat: string): THREE.Vector3[] {
  const out: THREE.Vector3[] = [];
  body.getObjectByName('bodykit')?.traverse((o) => {
    if (!(o instanceof THREE.Mesh) || o.userData.kit !== cat) return;
    const { position } = o.geometry.attributes;
    for (let i = 0; i < position.count; i++)
      out.push(new THREE.Vector3().fromBufferAttribute(position, i));
  });
  return out;
}

// Tails and noses of every kind: high, sloping, round, of an estate.
test.each(['gt', 'rally', 'retro', 'elektra', 'audax'])(
  'every part touches the body of %s and stands out of it',
  (type) => {
    const body = build(type, {});
    const skin = body.geometry.attributes.position;
    const at = new THREE.Vector3();
    const box = new THREE.Box3().setFromBufferAttribute(skin as THREE.BufferAttribute);
    for (const cat of CATS) {
      for (const { id } of COSMETICA[cat].items.slice(1)) {
        const part = cornersOf(build(type, { [cat]: id }), cat);
        const bounds = new THREE.Box3().setFromPoints(part);
        const around = bounds.clone().expandByScalar(0.12);
        let touches = false;
        for (let i = 0; i < skin.count && !touches; i++) {
          at.fromBufferAttribute(skin, i);
          touches = around.containsPoint(at) && part.some((p) => at.distanceTo(p) < 0.12);
        }
        expect([cat, id, touches, bounds.min.y > 0.08]).toEqual([cat, id, true, true]);
        expect(bounds.max.y - box.max.y).toBeLessThan(0.55);
      }
    }
  },
);

test('the fins of a bumper stand on the flanks, also of a nose as flat as a wedge', () => {
  const body = build('furia', {});
  const high = cornersOf(build('furia', { voorbumper: 'aero' }), 'voorbumper').filter(
    ({ y }) => y > 0.43,
  );
  expect(high.length).toBeGreaterThan(10);
  for (const { x, y, z } of high) {
    const root = decalRaak(body, [Math.sign(x) * 3, y - 0.04, z], [-Math.sign(x), 0, 0], true);
    expect(Math.abs((root?.x ?? 0) - x)).toBeLessThan(0.2);
  }
});

test.each([...KIT_TYPES])('a bumper of %s ends before the wheel', (type) => {
  const wheel = Math.max(...carWheelMounts(type).map(({ z }) => z)) + 0.5;
  for (const voorbumper of ['splitter', 'aero']) {
    const fins = cornersOf(build(type, { voorbumper }), 'voorbumper');
    expect(Math.min(...fins.map(({ z }) => z))).toBeGreaterThan(wheel);
  }
});

test('a car that takes no kit keeps what it left the factory with', () => {
  const corners = (type: string, cos: CosmeticChoice) =>
    build(type, cos).geometry.attributes.position.count;
  const chosen = { spoiler: 'gt', uitlaat: 'quad', voorbumper: 'lip', sideskirts: 'lak' };
  for (const type of ['ronin', 'imperator', 'devavi', 'brute']) {
    expect(corners(type, chosen)).toBe(corners(type, {}));
    expect(build(type, chosen).getObjectByName('bodykit')).toBeUndefined();
  }
  expect(corners('gt', chosen)).toBeLessThan(corners('gt', {}));
});
