import * as THREE from 'three';
import { beforeAll, expect, test } from 'vitest';
import { maakAutoModel } from '../../src/cars/model';
import type { CosmeticChoice } from '../../src/core/base/settings';
import { COSMETICA } from '../../src/data/cosmetics';
import { clearCanvas } from './canvas';

beforeAll(clearCanvas);

const TYPES =
  'gt hyper vulcano furia elektra retro rally audax bavaro skyrunner stallion volks tokai trail brute divez formule';

function stickerOn(type: string, cos: CosmeticChoice): THREE.Mesh | undefined {
  const { body } = maakAutoModel(type, '#121316', cos, null, true);
  const mesh = body.getObjectByName('sticker');
  return mesh instanceof THREE.Mesh ? mesh : undefined;
}

/** How much of the picture shows, over all its copies. */
function shown({ geometry: { index, attributes } }: THREE.Mesh): number {
  if (!index) throw new Error('no triangles');
  const { uv } = attributes;
  const at = (i: number) => [uv.getX(index.getX(i)), uv.getY(index.getX(i))];
  let sum = 0;
  for (let i = 0; i < index.count; i += 3) {
    const [a, b, c] = [at(i), at(i + 1), at(i + 2)];
    sum += Math.abs((b[0] - a[0]) * (c[1] - a[1]) - (c[0] - a[0]) * (b[1] - a[1])) / 2;
  }
  return sum;
}

test.each(TYPES.split(' '))('the whole of a lettering shows wherever it goes on %s', (type) => {
  for (const { id } of COSMETICA.stickerPlek.items) {
    const mesh = stickerOn(type, { sticker: 'turbo', stickerPlek: id });
    const copies = { deuren: 2, flanken: 2, kapendeuren: 3 }[id] ?? 1;
    expect([id, mesh && shown(mesh) / copies > 0.85]).toEqual([id, true]);
  }
});

test('letters read right on both sides, other designs point to the nose', () => {
  for (const [sticker, mirrored] of [
    ['turbo', false],
    ['vlammen', true],
  ] as const) {
    const mesh = stickerOn('gt', { sticker, stickerPlek: 'deuren' });
    const { position, uv } = mesh?.geometry.attributes ?? {};
    /** How the picture runs along the car: with z, or against it. */
    const runs = (side: 1 | -1): number => {
      let sum = 0;
      for (let i = 0; i < position.count; i++) {
        if (position.getX(i) * side > 0) sum += (uv.getX(i) - 0.5) * position.getZ(i);
      }
      return Math.sign(sum);
    };
    expect([runs(1), runs(-1)]).toEqual([-1, mirrored ? -1 : 1]);
  }
});

test('a look that does not exist leaves the car without a sticker', () => {
  const looks: CosmeticChoice[] = [{}, { sticker: 'geen' }, { sticker: 'constructor' }];
  for (const cos of looks) expect(stickerOn('gt', cos)).toBeUndefined();
  expect(stickerOn('gt', { sticker: 'ster', stickerPlek: 'motor' })).toBeUndefined();
});
