import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import * as THREE from 'three';
import { afterEach, beforeAll, expect, test, vi } from 'vitest';
import { merkVan } from '../../src/cars/base/makes';
import { fetchCarModels, gfx2AutoVoor } from '../../src/cars/loaded/library';
import { maakAutoModel } from '../../src/cars/model';
import { carWheelMounts } from '../../src/cars/wheels/mounts';
import type { CosmeticChoice } from '../../src/core/base/settings';
import { keuze } from '../../src/core/base/settings';
import { CARS } from '../../src/data/cars/list';
import { VOERTUIGEN } from '../../src/data/specialcars';
import { clearCanvas } from './canvas';

const FOLDER = join(import.meta.dirname, '../../public');

/** Files as a server gives them: one is cut off, one is something else, one is missing. */
function serve(file: string): Response {
  if (file.includes('classico')) return new Response('gone', { status: 404 });
  const text = readFileSync(join(FOLDER, file), 'utf8');
  if (file.includes('voltwedge')) return new Response(text.slice(0, 9000));
  if (file.includes('imperator')) return new Response('{"body":{"p":"????"}}');
  // A tyre's picture needs a page.
  return new Response(text.replace(/"bandTex":"[^"]*",?/, ''));
}

const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});

beforeAll(async () => {
  clearCanvas();
  vi.stubGlobal('fetch', async (file: string) => serve(file));
  await fetchCarModels(['gt', 'kiwami', 'classico', 'voltwedge', 'imperator', 'audax']);
});
afterEach(() => {
  keuze.kwaliteit = 'auto';
});

const build = (type: string, cos: CosmeticChoice = {}, race = false) =>
  maakAutoModel(type, '#121316', cos, null, race);
const corners = ({ body }: ReturnType<typeof build>): number =>
  body.geometry.attributes.position.count;

test('a broken or missing file is told once, and its car has the body of its base', async () => {
  const told = () => warn.mock.calls.map(([name]) => name).sort();
  const names = ['car models classico, imperator, voltwedge'];
  expect(told()).toEqual(names);
  await fetchCarModels(['classico']);
  expect(told()).toEqual(names);
  expect(gfx2AutoVoor('classico')).toBeNull();
  expect(corners(build('classico'))).toBe(corners(build('vulcano')));
  expect(corners(build('voltwedge'))).toBe(corners(build('trail')));
});

test('only races on the lowest quality leave the models out', () => {
  const model = corners(build('kiwami'));
  expect(model).not.toBe(corners(build('skyrunner')));
  keuze.kwaliteit = 'laag';
  expect(corners(build('kiwami'))).toBe(model);
  expect(corners(build('kiwami', {}, true))).toBe(corners(build('skyrunner', {}, true)));
});

test('a model stands on the axles of its car type and carries a plate at its tail', () => {
  const { body, wielen } = build('kiwami');
  const z = wielen.map(({ pivot }) => pivot.position.z);
  const axles = carWheelMounts('kiwami').map((hub) => hub.z);
  expect(Math.max(...z) - Math.min(...z)).toBeCloseTo(Math.max(...axles) - Math.min(...axles), 3);
  expect(wielen.filter((w) => w.front && w.pivot.position.z > 0)).toHaveLength(2);
  body.updateMatrixWorld(true);
  const plate = body.getObjectByName('kenteken');
  const ray = new THREE.Raycaster();
  for (const x of [-0.2, 0, 0.2]) {
    ray.set(new THREE.Vector3(x, plate?.position.y, -9), new THREE.Vector3(0, 0, 1));
    expect(ray.intersectObject(body, true)[0].object.name).toBe('kenteken');
  }
});

test('a ducktail lies on the boot, also after the car was shown with the wing that it replaces', () => {
  build('gt');
  const { body } = build('gt', { spoiler: 'eend' });
  const kit = body.getObjectByName('bodykit');
  if (!kit) throw new Error('no kit');
  const tail = new THREE.Box3().setFromObject(kit);
  const middle = tail.getCenter(new THREE.Vector3()).setY(9);
  const ray = new THREE.Raycaster(middle, new THREE.Vector3(0, -1, 0));
  const [boot] = ray.intersectObject(body, false);
  expect(Math.abs(tail.min.y - boot.point.y)).toBeLessThan(0.08);
});

test('the game puts its own wheels on a model whose rims were changed, as large as its tyres', () => {
  const own = build('kiwami').wielen[0];
  const others = build('kiwami', { velg: 'mesh' }).wielen[0];
  const radius = ({ pivot }: typeof own) => {
    const { min, max } = new THREE.Box3().setFromObject(pivot, true);
    return (max.y - min.y) / 2;
  };
  expect(others.pivot.position).toEqual(own.pivot.position);
  expect(radius(others)).toBeCloseTo(radius(own), 1);
});

test('every new car is for sale, drives as its base and has a make of its own', () => {
  const fresh = CARS.filter((car) => car.ownMake);
  expect(fresh).toHaveLength(7);
  for (const { id, base, drive, stars } of fresh) {
    const model = CARS.find((car) => car.id === base);
    expect({ ...drive, naam: '', kort: '', bars: 0 }).toEqual({
      ...model?.drive,
      naam: '',
      kort: '',
      bars: 0,
    });
    expect(VOERTUIGEN[id].prijs).toBeGreaterThan(0);
    expect(stars).toBeGreaterThan(0);
    expect(merkVan(id).slogan).toBe(VOERTUIGEN[id].label);
  }
  expect(merkVan('voltwedge').model.voltwedge).toBe('Wedge');
});
