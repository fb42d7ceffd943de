/*
 * Checks the finished car model and what a race does with it. The tests build real cars and look
 * at their object trees: wheels, plates, stance, merged meshes, shadows, brake lights and
 * headlight beams. The Engine is replaced by a bare camera whose distance a test can set, which is
 * enough to drive the levels of detail. Quality is a setting shared by all tests, so it is put
 * back after each one.
 */
import * as THREE from 'three';
import { afterEach, beforeAll, expect, test, vi } from 'vitest';
import { voegSamenPerMateriaal } from '../../src/cars/base/merge';
import { CAR_OPTIES } from '../../src/cars/carmesh';
import { koplampBundels } from '../../src/cars/lights/beams';
import {
  type BrakingCar,
  updateRemlichten,
  voegRemlichtenToe,
} from '../../src/cars/lights/brakelights';
import { maakAutoModel } from '../../src/cars/model';
import { aiCosmetica, maakRaceAuto, raceModel } from '../../src/cars/racecar';
import { type LodCar, wielLod } from '../../src/cars/wheels/wheellod';
import { brandPlate } from '../../src/core/base/brand';
import { keuze } from '../../src/core/base/settings';
import { engine } from '../../src/core/picture/engine';
import { clearCanvas, written } from './canvas';

// A camera is all that these need of the Engine.
vi.mock('../../src/core/picture/engine', () => ({
  engine: { camera: { fov: 60, aspect: 1.78, position: { distanceTo: vi.fn() } } },
}));

beforeAll(clearCanvas);
// One test replaces a method on the prototype of BufferGeometry; left in place, it would break
// every later build.
afterEach(() => {
  keuze.kwaliteit = 'auto';
  vi.restoreAllMocks();
});

const build = (type: string, cos = {}, race = false) =>
  maakAutoModel(type, '#121316', cos, null, race);
/**
 * Hidden meshes are listed too, since traverse does not look at visibility.
 */
const meshes = (o: THREE.Object3D): THREE.Mesh[] => {
  const list: THREE.Mesh[] = [];
  o.traverse((m) => {
    if (m instanceof THREE.Mesh) list.push(m);
  });
  return list;
};

test.each([
  { type: 'gt', wielen: 4, plaat: true },
  { type: 'brute', wielen: 6, plaat: true },
  { type: 'formule', wielen: 4, plaat: false },
  { type: 'divez', wielen: 4, plaat: true },
])('an undressed $type is complete', ({ type, wielen, plaat }) => {
  const auto = build(type);
  expect(auto.wielen).toHaveLength(wielen);
  // Also with six wheels just two of them are front wheels.
  expect(auto.wielen.filter((w) => w.front)).toHaveLength(2);
  expect(written).toContain(brandPlate());
  // Every type has the plate object, on formule merely hidden; a missing one would give undefined
  // and fail.
  expect(auto.body.getObjectByName('kenteken')?.visible).toBe(plaat);
  expect(auto.body.position.y).toBeCloseTo(0);
  // Set once on the car, the glow must show on the schijf of every wheel, which is how braking can
  // light them all together.
  auto.schijfMat.emissiveIntensity = 0.7;
  for (const { schijf } of auto.wielen) expect(schijf).toHaveProperty('emissiveIntensity', 0.7);
});

test('a plate hangs behind every point of the tail that it covers', () => {
  for (const type of ['gt', 'retro', 'audax', 'trail', 'volks']) {
    const { body } = build(type);
    const plate = body.getObjectByName('kenteken');
    if (!plate) throw new Error('no plate');
    body.updateMatrixWorld(true);
    const radius = new THREE.Raycaster();
    for (const x of [-0.2, 0, 0.2]) {
      // The ray starts far behind the car and runs forward at the height of the plate. If any
      // bodywork stood out further than the plate, it would be hit first.
      radius.set(new THREE.Vector3(x, plate.position.y, -9), new THREE.Vector3(0, 0, 1));
      const [first] = radius.intersectObject(body, true);
      expect(first.object.name, `${type} at ${x}`).toBe('kenteken');
    }
  }
});

test('stance and suspension together lower the body and lean the wheels outward', () => {
  const { body, wielen } = build('trail', { stance: 'stance', vering: 'sport' });
  expect(body.position.y).toBeCloseTo(-0.11);
  for (const { pivot } of wielen) {
    // A point 0.42 straight below the hub, turned along with the wheel. It must move away from the
    // middle of the car, so on a wheel with positive x its x is positive too.
    const below = new THREE.Vector3(0, -0.42, 0).applyEuler(pivot.rotation);
    expect(Math.sign(below.x)).toBe(Math.sign(pivot.position.x));
  }
});

test('wheels of both sides show their face to the outside', () => {
  for (const { pivot, spin } of build('gt').wielen) {
    // The emblem on the hub is the only texture that looks along the axle.
    const side = Math.sign(pivot.position.x);
    // The box needs the matrices of all parents, and nothing has been rendered that would have
    // updated them.
    pivot.updateMatrixWorld(true);
    const box = new THREE.Box3();
    for (const m of meshes(spin)) {
      if (m.material instanceof THREE.MeshPhysicalMaterial && m.material.map) box.expandByObject(m);
    }
    // Multiplying by side lets one comparison serve left and right: the emblem lies more than 5 cm
    // further out than the pivot. Without an emblem the empty box has its centre at 0 and the
    // check fails.
    expect(side * box.getCenter(new THREE.Vector3()).x).toBeGreaterThan(
      side * pivot.position.x + 0.05,
    );
  }
});

test('a failing build puts back what it borrowed', () => {
  keuze.kwaliteit = 'laag';
  // Makes the build break off halfway, at the first geometry that gets an index.
  vi.spyOn(THREE.BufferGeometry.prototype, 'setIndex').mockImplementation(() => {
    throw new Error('broken');
  });
  expect(() => build('gt', { spoiler: 'gt' })).toThrow('broken');
  expect(keuze.kwaliteit).toBe('laag');
  // The options are shared by all builds, so one left on would change the next car.
  expect(Object.values(CAR_OPTIES).some(Boolean)).toBe(false);
});

test('the computer cars dress the same in every race', () => {
  const cats = ['finish', 'livery', 'liveryKleur', 'velg', 'velgKleur', 'velgAfwerking'];
  const rest = ['remklauw', 'stance', 'ramen', 'kentekenTekst'];
  // The number alone decides the look, and the plate shows it plus 10: 2 gives AI-12. A change in
  // the choices or in their order shows up in these strings.
  const sets = [2, 3, 4, 5, 6].map((n) => {
    const cos = aiCosmetica(n);
    return [...cats, ...rest].map((c) => cos[c]).join(' ');
  });
  expect(sets).toEqual([
    'metallic geen wit mesh standaard glans grijs verlaagd licht AI-12',
    'glans carbonkap zwart mesh zilver mat grijs verlaagd licht AI-13',
    'glans tweekleur wit diepbed zilver glans geel standaard licht AI-14',
    'mat sponsor zwart diepbed zilver glans rood standaard licht AI-15',
    'parelmoer zijstreep wit monoblok zwart glans rood standaard licht AI-16',
  ]);
});

test('in a race only the body casts a shadow, and no material takes two draws of a wheel', () => {
  const { body, wielen } = maakRaceAuto(
    { isPlayer: false, number: 3, color: '#2563eb', type: 'gt' },
    null,
  );
  const everything = [...meshes(body), ...wielen.flatMap((w) => meshes(w.pivot))];
  // The body is itself a mesh, so it is in the list and must be the one that casts.
  expect(everything.filter((m) => m.castShadow)).toEqual([body]);
  for (const { pivot } of wielen) {
    const materials = meshes(pivot).map((m) => m.material);
    // Equal counts mean that no material occurs twice in a wheel, the hidden meshes included.
    expect(new Set(materials).size).toBe(materials.length);
  }
});

test('merging keeps places and outsides, also of mirrored parts, and drops what is hidden', () => {
  const red = new THREE.MeshBasicMaterial();
  const blue = new THREE.MeshBasicMaterial();
  const group = new THREE.Group();
  // A box has six sides of two triangles each, with a material per side. Five red sides give 30
  // indices and the blue one 6.
  const box = new THREE.Mesh(new THREE.BoxGeometry(1, 1, 1), [red, red, red, red, red, blue]);
  box.position.x = 3;
  // A negative scale turns the winding round, so the merge has to turn it back or the box would be
  // inside out.
  box.scale.x = -1;
  const farOff = new THREE.Mesh(new THREE.BoxGeometry(9, 9, 9), red);
  farOff.visible = false;
  group.add(box, farOff);
  voegSamenPerMateriaal(group);
  expect(meshes(group).map((m) => m.material)).toEqual([red, blue]);
  expect(meshes(group).map((m) => m.geometry.index?.count)).toEqual([30, 6]);
  // A front face is only hit from outside.
  const touch = new THREE.Raycaster(new THREE.Vector3(9, 0, 0), new THREE.Vector3(-1, 0, 0));
  // The box reaches from 2.5 to 3.5. Inside out, its near side would let the ray through and the
  // hit would be at 2.5; the hidden box of 9 would be hit at 4.5.
  expect(touch.intersectObject(group)[0]?.point.x).toBeCloseTo(3.5);
});

test('wheels turn simple beyond 30 m and detailed again within 26 m', () => {
  const model = raceModel(build('gt', {}, true));
  const { wielen } = model;
  const auto: LodCar = { group: new THREE.Group(), model };
  // The child that is hidden on a new car is the simple wheel.
  const far = wielen[0].spin.children.find((c) => !c.visible);
  const through = (fov: number, distance: number, aspect = 1.78) => {
    Object.assign(engine!.camera, { fov, aspect });
    vi.mocked(engine!.camera.position.distanceTo).mockReturnValue(distance);
    wielLod(auto);
  };
  // The distance 28 comes twice and gives two answers: between 26 and 30 m a wheel keeps the state
  // it had, so it does not flicker at a limit. The order of the distances therefore matters.
  const stand = [10, 28, 31, 28, 25].map((distance) => {
    through(60, distance);
    // At every distance some child is in the opposite state, so the wheel is neither doubled nor
    // gone.
    expect(wielen[0].spin.children.some((c) => c.visible !== far?.visible)).toBe(true);
    return far?.visible;
  });
  expect(stand).toEqual([false, false, true, true, false]);
  // A long lens brings it as near as it looks; that of a race changes nothing, on a wide screen too.
  const seen = [
    [9, 120],
    [9, 240],
    [90, 25],
    [49, 31, 2.17],
  ].map(([fov, distance, aspect]) => {
    through(fov, distance, aspect);
    return far?.visible;
  });
  // By the tangent of half the angle, a lens of 9 degrees makes 120 m look like 16 and 240 m like
  // 33, on either side of the limits. The other two rows are judged by their true distance, 25 and
  // 31 m.
  expect(seen).toEqual([false, true, false, true]);
});

test('a rival gets plainer in steps as it drives off, and is whole at each of them', () => {
  keuze.kwaliteit = 'middel';
  const model = maakRaceAuto({ isPlayer: false, color: '#c00000', type: 'gt' }, null);
  const group = new THREE.Group().add(model.body, ...model.wielen.map((w) => w.pivot));
  // New layers have just layer 0 switched on, like a new camera, so meshes on other layers count
  // as not drawn.
  const eye = new THREE.Layers();
  const auto: LodCar = { group, model };
  const seen = [10, 30, 60].map((distance) => {
    vi.mocked(engine!.camera.position.distanceTo).mockReturnValue(distance);
    wielLod(auto);
    group.updateMatrixWorld(true);
    const box = new THREE.Box3();
    let triangles = 0;
    group.traverseVisible((o) => {
      if (!(o instanceof THREE.Mesh) || !o.layers.test(eye)) return;
      const { index, drawRange, attributes } = o.geometry;
      // The range is endless unless set, so the number of indices limits it.
      const end = Math.min(index.count, drawRange.start + drawRange.count);
      triangles += (end - drawRange.start) / 3;
      // Only corners that are really drawn enter the box; the geometry's own box would also cover
      // those outside the range.
      for (let k = drawRange.start; k < end; k++) {
        const at = new THREE.Vector3().fromBufferAttribute(attributes.position, index.getX(k));
        box.expandByPoint(at.applyMatrix4(o.matrixWorld));
      }
    });
    return { triangles, size: box.getSize(new THREE.Vector3()) };
  });
  const [near, far, tiny] = seen;
  expect(far.triangles).toBeLessThan(0.5 * near.triangles);
  // Together with the line above this leaves less than 0.3 of the triangles from nearby.
  expect(tiny.triangles).toBeLessThan(0.6 * far.triangles);
  // A nearly equal size shows that no outer part is lost along with the detail.
  for (const { size } of [far, tiny]) expect(size.distanceTo(near.size)).toBeLessThan(0.25);
});

test('brake lights flare for a held pedal at a standstill and for a rival that slows hard', () => {
  const glowAt = (nr: number, rem: number, speeds: number[], naam = 'dag') => {
    const model = raceModel(build('gt', {}, true));
    const auto: BrakingCar = { model, speed: 0 };
    voegRemlichtenToe(model);
    expect(model.remlichten).toHaveLength(2);
    // Slowing down is measured from one update to the next, 0.1 s apart, so the first speed only
    // sets the start.
    for (const speed of speeds) {
      auto.speed = speed;
      updateRemlichten({ input: { rem, forward: -rem }, theme: { naam } }, auto, nr, 0.1);
    }
    return model.remlichten[0].material.opacity;
  };
  expect(glowAt(0, 1, [0])).toBe(1);
  expect(glowAt(0, 0, [30, 20])).toBe(0.12);
  // From 30 to 29 in 0.1 s is 10 m/s², which lights a rival. The 1 m/s² in the next case does not,
  // even with the pedal down: the input belongs to car 0.
  expect(glowAt(3, 0, [30, 29])).toBe(1);
  expect(glowAt(3, 1, [30, 29.9])).toBe(0.12);
  // At night the lamps glow at 0.45 without braking, against 0.12 by day.
  expect(glowAt(3, 0, [30, 30], 'nacht')).toBe(0.45);
});

test.each([
  { naam: 'dag', niveau: 'hoog', met: [0, 0] },
  { naam: 'nacht', niveau: 'laag', met: [0, 0] },
  { naam: 'nacht', niveau: 'middel', met: [3, 0] },
  { naam: 'avond', niveau: 'hoog', met: [3, 3] },
] as const)('headlight beams: $naam, $niveau', ({ naam, niveau, met: including }) => {
  keuze.kwaliteit = niveau;
  const cars = [{ group: new THREE.Group() }, { group: new THREE.Group() }];
  koplampBundels({ cars, theme: { naam, sterren: 0 } });
  // By night the middle level gives beams to the first car alone, the high level also to the
  // second, each of three objects.
  expect(cars.map((c) => c.group.children.length)).toEqual(including);
});
