/*
 * Measures where stickers land on a car, how large they are and which way they read. Each test has
 * stickerOn build a car and pick its sticker mesh out of the body, then works on the raw geometry:
 * uv triangles tell how much of the picture is left, positions tell place and size. No picture is
 * rendered or compared. The car models are fetched only in the test of the tails, so the tests
 * above it run before that fetch.
 */
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import * as THREE from 'three';
import { beforeAll, expect, test, vi } from 'vitest';
import { fetchCarModels } from '../../src/cars/loaded/library';
import { maakAutoModel } from '../../src/cars/model';
import type { CosmeticChoice } from '../../src/core/base/settings';
import { CARS } from '../../src/data/cars/list';
import { COSMETICA } from '../../src/data/cosmetics';
import { clearCanvas } from './canvas';

beforeAll(clearCanvas);

const TYPES =
  'gt hyper vulcano furia elektra retro rally audax bavaro skyrunner stallion volks tokai trail brute divez formule';

function stickerOn(type: string, cos: CosmeticChoice): THREE.Mesh | undefined {
  const { body } = maakAutoModel(type, '#121316', cos, null, true);
  const mesh = body.getObjectByName('sticker');
  // A body without a sticker gives undefined here, which the last test counts on.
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
    // Half the cross product is the triangle's area in uv space, where the whole picture measures
    // 1. Math.abs lets mirrored triangles add up too. Two triangles of 0.5 make one full picture,
    // so a sticker on both doors comes to 2.
    sum += Math.abs((b[0] - a[0]) * (c[1] - a[1]) - (c[0] - a[0]) * (b[1] - a[1])) / 2;
  }
  return sum;
}

test.each(TYPES.split(' '))('the whole of a lettering shows wherever it goes on %s', (type) => {
  for (const { id } of COSMETICA.stickerPlek.items) {
    const mesh = stickerOn(type, { sticker: 'turbo', stickerPlek: id });
    // Places that repeat the picture are divided by their number of copies: a sum of 1.8 on
    // 'deuren' is 0.9 per copy and passes. The id stands in both arrays so that a failure names
    // the place.
    const copies = { deuren: 2, flanken: 2, kapendeuren: 3 }[id] ?? 1;
    expect([id, mesh && shown(mesh) / copies > 0.85]).toEqual([id, true]);
  }
});

/** The box around a sticker; of one on both flanks that on the driver's right. */
function boundsOf(type: string, stickerPlek: string): THREE.Box3 {
  const mesh = stickerOn(type, { sticker: 'turbo', stickerPlek });
  const box = new THREE.Box3();
  const p = new THREE.Vector3();
  const { position } = mesh?.geometry.attributes ?? {};
  for (let i = 0; i < position.count; i++) {
    p.fromBufferAttribute(position, i);
    // Both doors together would give a box as wide as the car; for 'deuren' only the vertices at
    // negative x count. Other places keep all their vertices.
    if (stickerPlek !== 'deuren' || p.x < 0) box.expandByPoint(p);
  }
  return box;
}

test.each([
  ['volks', 'deuren', 0.82, -0.32],
  ['trail', 'deuren', 1.16, -0.16],
  ['trail', 'flanken', 1.16, -0.16],
])('letters on %s, %s, leave the handle free', (type, place, y, z) => {
  const { min, max } = boundsOf(type, place);
  // The letters must run past the handle lengthwise, or the height check below would prove
  // nothing. Their top then stays more than 2 cm under it.
  expect(min.z < z && z < max.z).toBe(true);
  expect(max.y).toBeLessThan(y - 0.02);
});

test.each(['gt', 'volks', 'trail'])(
  'letters along the flank of %s are tall, and no smear',
  (type) => {
    const { y, z } = boundsOf(type, 'flanken').getSize(new THREE.Vector3());
    expect(y).toBeGreaterThan(0.3);
    // Guards against stretching: letters 0.4 m tall must stay shorter than 0.4 × 5.25 = 2.1 m.
    expect(z / y).toBeLessThan(1.5 * 3.5);
  },
);

// Below a wing, in the window of an estate, and over a spare wheel.
test.each([
  ['furia', 0.85, 0.6],
  ['volks', 1, 0.7],
  ['trail', 1.5, 0.7],
])('lettering on the tail of %s is large, and nothing covers it', (type, above, wide) => {
  const { min, max } = boundsOf(type, 'achterklep');
  expect(min.y).toBeGreaterThan(above);
  expect(max.x - min.x).toBeGreaterThan(wide);
});

/** What the race's camera sees of a sticker (cm²), where nothing covers it. */
function sizeFromBehind({ geometry: { index, attributes } }: THREE.Mesh): number {
  const eye = new THREE.Vector3(0, 3, -8.4);
  const [a, b, c] = [0, 1, 2].map(() => new THREE.Vector3());
  let sum = 0;
  for (let i = 0; i < (index?.count ?? 0); i += 3) {
    for (const [k, p] of [a, b, c].entries())
      p.fromBufferAttribute(attributes.position, index?.getX(i + k) ?? 0);
    // One direction, taken from corner a, serves the whole triangle. It has length 1, so the
    // result shrinks with the slant of the face but not with its distance.
    const way = eye.clone().sub(a).normalize();
    // sub and cross overwrite b and c, which is harmless because the next round loads all three
    // corners again. Faces turned away from the eye give a negative product and count as 0.
    sum += Math.max(0, b.sub(a).cross(c.sub(a)).dot(way) / 2);
  }
  return 1e4 * sum;
}

test('the whole of a lettering shows on every tail, and a larger one is no smaller', async () => {
  // Serves the files under public/ from disk in place of a server.
  vi.stubGlobal('fetch', async (file: string) => {
    const text = readFileSync(join(import.meta.dirname, '../../public', file), 'utf8');
    // A tyre's picture needs a page.
    return new Response(text.replace(/"bandTex":"[^"]*",?/, ''));
  });
  await fetchCarModels(CARS.map(({ id }) => id));
  vi.unstubAllGlobals();
  const wrong: string[] = [];
  for (const { id } of CARS) {
    // The smallest size must reach 0.99 × 350 = 346.5 cm². After that each size is held against
    // the one before it, with 1% to spare.
    let least = 350;
    for (const stickerMaat of ['klein', 'middel', 'groot', 'xl']) {
      const mesh = stickerOn(id, { sticker: 'turbo', stickerPlek: 'achterklep', stickerMaat });
      const size = mesh ? sizeFromBehind(mesh) : 0;
      if (!mesh || shown(mesh) < 0.95 || size < 0.99 * least)
        wrong.push(`${id} ${stickerMaat}: ${size.toFixed()} cm²`);
      least = size;
    }
  }
  expect(wrong).toEqual([]);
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
        // Positive when u grows with z. With u = 1 at z = -1 and u = 0 at z = 1 the sum is -0.5 -
        // 0.5 = -1, so the picture runs against z.
        if (position.getX(i) * side > 0) sum += (uv.getX(i) - 0.5) * position.getZ(i);
      }
      return Math.sign(sum);
    };
    // Lettering has to run in opposite directions on the two sides to be readable from both; the
    // other design runs the same way on both, so the same end of it faces the nose.
    expect([runs(1), runs(-1)]).toEqual([-1, mirrored ? -1 : 1]);
  }
});

test('a look that does not exist leaves the car without a sticker', () => {
  // 'constructor' is a key that every plain object inherits, so a lookup that doesn't ask for own
  // keys would find something here.
  const looks: CosmeticChoice[] = [{}, { sticker: 'geen' }, { sticker: 'constructor' }];
  for (const cos of looks) expect(stickerOn('gt', cos)).toBeUndefined();
  expect(stickerOn('gt', { sticker: 'ster', stickerPlek: 'motor' })).toBeUndefined();
});
