import { DoubleSide, Mesh, MeshBasicMaterial, Raycaster, Vector3 } from 'three';
import { afterEach, describe, expect, it } from 'vitest';
import { lijf, wielenVoor } from '../../src/cars/body/bodygen';
import { monotoon } from '../../src/cars/body/primitives';
import { borderEdges, insideCuts, type SkinFace, takeOut } from '../../src/cars/body/skin';
import {
  CAR_OPTIES,
  type CarMeshData,
  type CarOptions,
  carMesh,
  withCarOptions,
} from '../../src/cars/carmesh';
import { carWheelMounts, WHEEL_R, wheelMesh } from '../../src/cars/wheels/mounts';
import { V3 } from '../../src/core/base/math';
import { geometry } from '../../src/core/shapes/geometry';
import { turnOutward } from '../../src/core/shapes/mesh';

const CLOSED = [
  ...['gt', 'hyper', 'vulcano', 'furia', 'elektra', 'retro', 'rally', 'audax', 'bavaro'],
  ...['skyrunner', 'stallion', 'volks', 'tokai', 'trail', 'brute'],
];
const ALL = [...CLOSED, 'divez', 'formule'];
const KEY = '#ff00ff';
const build = (type: string, colour = KEY) => carMesh(colour, '#1f2937', type);
/** Built once for all tests that only look. */
const bodies = new Map<string, CarMeshData>();
const body = (type: string): CarMeshData => {
  const m = bodies.get(type) ?? build(type);
  bodies.set(type, m);
  return m;
};

describe('wheel mounts', () => {
  it.each([...ALL, 'nergens'])('%s: sides alternate, the steered pair comes last', (type) => {
    const hubs = carWheelMounts(type);
    expect(hubs.map((n) => Math.sign(n.x))).toEqual(hubs.map((_, i) => (i % 2 ? 1 : -1)));
    expect(hubs.map((n) => n.front)).toEqual(hubs.map((_, i) => i >= hubs.length - 2));
    // The tyres stand on the road.
    for (const n of hubs) expect(n.y - WHEEL_R * (n.schaal ?? 1)).toBeCloseTo(0, 2);
  });

  it('knows the six-wheeler and the devil car', () => {
    expect(carWheelMounts('brute').map((n) => n.z)).toEqual([
      -2.45, -2.45, -1.05, -1.05, 1.75, 1.75,
    ]);
    expect(carWheelMounts('devavi')).toEqual(carWheelMounts('furia'));
  });

  it('gives one wheel for both sides', () => {
    const m = wheelMesh('gt');
    const points = (s: number) => {
      const list: string[] = [];
      for (let i = 0; i < m.p.length; i += 3) {
        list.push([s * m.p[i], m.p[i + 1], m.p[i + 2]].map((v) => (v + 0).toFixed(4)).join());
      }
      return list.map((p) => p.replace('-0.0000', '0.0000')).sort();
    };
    expect(points(-1)).toEqual(points(1));
  });
});

describe('profiles', () => {
  it('never leave the range of two neighbouring points', () => {
    const points = [
      [0, 1],
      [1, 1],
      [1.2, 3],
      [2, 2.9],
      [5, 0],
    ] as const;
    const f = monotoon(points);
    for (let i = 0; i < points.length - 1; i++) {
      const [[z0, a], [z1, b]] = [points[i], points[i + 1]];
      for (let t = 0; t <= 1; t += 0.05) {
        const v = f(z0 + (z1 - z0) * t);
        expect(v).toBeGreaterThanOrEqual(Math.min(a, b) - 1e-9);
        expect(v).toBeLessThanOrEqual(Math.max(a, b) + 1e-9);
      }
    }
    expect([f(-9), f(1.2), f(9)]).toEqual([1, 3, 0]);
    expect(monotoon([[3, 7]])(0)).toBe(7);
  });
});

describe('the skin', () => {
  const def = {
    ...{ z0: -2, z1: 2, heup: 0.1, heupH: 0.1, heupLang: 0.6, kapBreed: 0.7, dek: 0.03 },
    ...{ nKap: 4, nCab: 3, inval: 0.05, taille: 0.45 },
    ...{ neusR: 0.3, neusW: 0.6, staartR: 0.2, staartW: 0.8 },
    breed: [[0, 0.9]],
    bodem: [[0, 0.2]],
    gordel: [[0, 0.8]],
    dak: [
      [-1, 0.9],
      [0, 1.2],
      [1, 0.9],
    ],
    cabine: [-1, 0.8],
    wielen: wielenVoor(0.9, 1.2, -1.2),
  } as const;
  const surface = (faces: readonly SkinFace[]): number => {
    let sum = 0;
    for (const { corners } of faces) {
      for (let i = 1; i < corners.length - 1; i++) {
        const [a, b, c] = [corners[0].p, corners[i].p, corners[i + 1].p];
        sum += Math.hypot(...V3.cross(V3.sub(b, a), V3.sub(c, a))) / 2;
      }
    }
    return sum;
  };

  it('is closed, and its faces look outward', () => {
    const { huid } = lijf(def, [1, 0, 1]);
    // Where the nose closes to a line, hair-thin faces are left out.
    const open = borderEdges(huid).reduce(
      (sum, [a, b]) => sum + Math.hypot(...V3.sub(a.p, b.p)),
      0,
    );
    expect(open).toBeLessThan(0.02);
    const insideOut = huid.filter(({ corners }) => {
      const [a, b, c] = corners.map((q) => q.p);
      return V3.dot(V3.cross(V3.sub(b, a), V3.sub(c, a)), corners[0].n) < 0;
    });
    expect(surface(insideOut)).toBeLessThan(0.001 * surface(huid));
  });

  it('gives out exactly the region that is cut, and keeps the rest', () => {
    const { huid } = lijf(def, [1, 0, 1]);
    const whole = surface(huid);
    const door = takeOut(
      huid,
      insideCuts('zij', [
        [-0.4, 0.4],
        [0.4, 0.4],
        [0.4, 0.6],
        [-0.4, 0.6],
      ]),
    );
    expect(surface(door)).toBeCloseTo(0.8 * 0.2, 2);
    expect(surface(door) + surface(huid)).toBeCloseTo(whole, 6);
  });
});

describe('bodies', () => {
  it('draws the section that the GT was designed with', () => {
    const L = body('gt').vorm!;
    const z = 0.02;
    expect(L.zijX(0.458, z)).toBeCloseTo(0.948, 2);
    expect(L.zijX(0.77, z)).toBeCloseTo(0.898, 2);
    expect(L.bovenY(0, z)).toBeCloseTo(1.185, 2);
    expect(L.zijX(1.4, z)).toBe(-1);
    expect([L.voorZ(3, 0.5), L.achterZ(3, 0.5)]).toEqual([L.z1, L.z0]);
  });

  it.each(ALL)('%s is painted in shades of the key colour and nothing else changes', (type) => {
    const [a, b] = [body(type), build(type, '#00ff00')];
    expect(b.c.length).toBe(a.c.length);
    let paint = 0;
    let error = 0;
    for (let i = 0; i < a.c.length; i += 3) {
      const [r, g, bl] = [a.c[i], a.c[i + 1], a.c[i + 2]];
      if (r === b.c[i] && g === b.c[i + 1] && bl === b.c[i + 2]) continue;
      paint++;
      if (Math.abs(r - bl) > 1e-6 || g >= r) error++;
    }
    expect(paint).toBeGreaterThan(1000);
    expect(error).toBe(0);
  });

  it.each(ALL)('%s leaves its wheels free', (type) => {
    const m = body(type);
    let touch = 0;
    for (const n of carWheelMounts(type)) {
      const s = n.schaal ?? 1;
      for (let i = 0; i < m.p.length; i += 3) {
        const r = Math.hypot(m.p[i + 1] - n.y, m.p[i + 2] - n.z) / s;
        // Between rim and tread: the hub itself may hold an axle.
        if (Math.abs(m.p[i] - n.x) < 0.15 * s && r > 0.26 && r < 0.41) touch++;
      }
    }
    expect(touch).toBe(0);
  });

  it.each(ALL)('%s shows the outside of its faces from every side', (type) => {
    const m = withCarOptions({ coarse: true }, () => build(type));
    const car = new Mesh(geometry(turnOutward(m)), new MeshBasicMaterial({ side: DoubleSide }));
    const radius = new Raycaster();
    let inside = 0;
    let touch = 0;
    for (let i = 0; i < 90; i++) {
      // From all around and above, toward points in the car.
      const angle = 2.4 * i;
      const target = new Vector3(
        0.7 * Math.sin(5 * i),
        0.9 + 0.3 * Math.sin(3 * i),
        2 * Math.sin(i),
      );
      const out = new Vector3(Math.cos(angle), 0.15 + (i % 5) / 8, Math.sin(angle)).normalize();
      radius.set(target.clone().addScaledVector(out, 9), out.clone().negate());
      const [first] = radius.intersectObject(car);
      if (!first?.face) continue;
      touch++;
      if (first.face.normal.dot(out) < 0) inside++;
    }
    expect(touch).toBeGreaterThan(50);
    expect(inside).toBe(0);
  });

  it('have a shape, except where nothing fits', () => {
    expect(build('devavi').p).toEqual(build('furia').p);
    for (const t of ['divez', 'formule', 'toString']) expect(build(t).vorm).toBeUndefined();
  });
});

describe('parts that the player replaced', () => {
  afterEach(() => expect(CAR_OPTIES.geenVleugel || CAR_OPTIES.geenUitlaat).toBeFalsy());
  const points = (type: string, options: CarOptions) =>
    withCarOptions(options, () => build(type)).p.length;

  it.each(ALL)('%s', (type) => {
    const whole = body(type).p.length;
    const fixed = ['formule', 'divez', 'brute', 'vulcano', 'retro', 'trail'].includes(type);
    const still = ['formule', 'divez', 'brute', 'elektra'].includes(type);
    expect(points(type, { geenVleugel: true }) < whole).toBe(!fixed);
    expect(points(type, { geenUitlaat: true }) < whole).toBe(!still);
  });

  it('come back after an error', () => {
    const piece = () => {
      throw new Error('stuk');
    };
    expect(() => withCarOptions({ geenVleugel: true }, piece)).toThrow('stuk');
  });
});
