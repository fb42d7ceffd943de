import { DoubleSide, Mesh, MeshBasicMaterial, Raycaster, Vector3 } from 'three';
import { afterEach, describe, expect, it } from 'vitest';
import { lijf, wielenVoor } from '../../src/cars/body/bodygen';
import { monotoon } from '../../src/cars/body/primitives';
import { binnen, neemUit, randen, type Vlak } from '../../src/cars/body/skin';
import {
  CAR_OPTIES,
  type CarMeshData,
  type CarOpties,
  carMesh,
  laatsteVorm,
  metCarOpties,
} from '../../src/cars/carmesh';
import { carWheelMounts, WIEL_R, wheelMesh } from '../../src/cars/wheels/mounts';
import { geometry } from '../../src/core/geometry';
import { V3 } from '../../src/core/math';
import { naarBuiten } from '../../src/core/mesh';

const GESLOTEN = [
  ...['gt', 'hyper', 'vulcano', 'furia', 'elektra', 'retro', 'rally', 'audax', 'bavaro'],
  ...['skyrunner', 'stallion', 'volks', 'tokai', 'trail', 'brute'],
];
const ALLE = [...GESLOTEN, 'divez', 'formule'];
const SLEUTEL = '#ff00ff';
const bouw = (type: string, kleur = SLEUTEL) => carMesh(kleur, '#1f2937', type);
/** Built once for all tests that only look. */
const bodies = new Map<string, CarMeshData>();
const body = (type: string): CarMeshData => {
  const m = bodies.get(type) ?? bouw(type);
  bodies.set(type, m);
  return m;
};

describe('wheel mounts', () => {
  it.each([...ALLE, 'nergens'])('%s: sides alternate, the steered pair comes last', (type) => {
    const naven = carWheelMounts(type);
    expect(naven.map((n) => Math.sign(n.x))).toEqual(naven.map((_, i) => (i % 2 ? 1 : -1)));
    expect(naven.map((n) => n.front)).toEqual(naven.map((_, i) => i >= naven.length - 2));
    // The tyres stand on the road.
    for (const n of naven) expect(n.y - WIEL_R * (n.schaal ?? 1)).toBeCloseTo(0, 2);
  });

  it('knows the six-wheeler and the devil car', () => {
    expect(carWheelMounts('brute').map((n) => n.z)).toEqual([
      -2.45, -2.45, -1.05, -1.05, 1.75, 1.75,
    ]);
    expect(carWheelMounts('devavi')).toEqual(carWheelMounts('furia'));
  });

  it('gives one wheel for both sides', () => {
    const m = wheelMesh('gt');
    const punten = (s: number) => {
      const lijst: string[] = [];
      for (let i = 0; i < m.p.length; i += 3) {
        lijst.push([s * m.p[i], m.p[i + 1], m.p[i + 2]].map((v) => (v + 0).toFixed(4)).join());
      }
      return lijst.map((p) => p.replace('-0.0000', '0.0000')).sort();
    };
    expect(punten(-1)).toEqual(punten(1));
  });
});

describe('profiles', () => {
  it('never leave the range of two neighbouring points', () => {
    const punten = [
      [0, 1],
      [1, 1],
      [1.2, 3],
      [2, 2.9],
      [5, 0],
    ] as const;
    const f = monotoon(punten);
    for (let i = 0; i < punten.length - 1; i++) {
      const [[z0, a], [z1, b]] = [punten[i], punten[i + 1]];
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
  const oppervlak = (vlakken: readonly Vlak[]): number => {
    let som = 0;
    for (const { hoeken } of vlakken) {
      for (let i = 1; i < hoeken.length - 1; i++) {
        const [a, b, c] = [hoeken[0].p, hoeken[i].p, hoeken[i + 1].p];
        som += Math.hypot(...V3.cross(V3.sub(b, a), V3.sub(c, a))) / 2;
      }
    }
    return som;
  };

  it('is closed, and its faces look outward', () => {
    const { huid } = lijf(def, [1, 0, 1]);
    // Where the nose closes to a line, hair-thin faces are left out.
    const open = randen(huid).reduce((som, [a, b]) => som + Math.hypot(...V3.sub(a.p, b.p)), 0);
    expect(open).toBeLessThan(0.02);
    const binnenstebuiten = huid.filter(({ hoeken }) => {
      const [a, b, c] = hoeken.map((q) => q.p);
      return V3.dot(V3.cross(V3.sub(b, a), V3.sub(c, a)), hoeken[0].n) < 0;
    });
    expect(oppervlak(binnenstebuiten)).toBeLessThan(0.001 * oppervlak(huid));
  });

  it('gives out exactly the region that is cut, and keeps the rest', () => {
    const { huid } = lijf(def, [1, 0, 1]);
    const geheel = oppervlak(huid);
    const deur = neemUit(
      huid,
      binnen('zij', [
        [-0.4, 0.4],
        [0.4, 0.4],
        [0.4, 0.6],
        [-0.4, 0.6],
      ]),
    );
    expect(oppervlak(deur)).toBeCloseTo(0.8 * 0.2, 2);
    expect(oppervlak(deur) + oppervlak(huid)).toBeCloseTo(geheel, 6);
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

  it.each(ALLE)('%s is painted in shades of the key colour and nothing else changes', (type) => {
    const [a, b] = [body(type), bouw(type, '#00ff00')];
    expect(b.c.length).toBe(a.c.length);
    let lak = 0;
    let fout = 0;
    for (let i = 0; i < a.c.length; i += 3) {
      const [r, g, bl] = [a.c[i], a.c[i + 1], a.c[i + 2]];
      if (r === b.c[i] && g === b.c[i + 1] && bl === b.c[i + 2]) continue;
      lak++;
      if (Math.abs(r - bl) > 1e-6 || g >= r) fout++;
    }
    expect(lak).toBeGreaterThan(1000);
    expect(fout).toBe(0);
  });

  it.each(ALLE)('%s leaves its wheels free', (type) => {
    const m = body(type);
    let raak = 0;
    for (const n of carWheelMounts(type)) {
      const s = n.schaal ?? 1;
      for (let i = 0; i < m.p.length; i += 3) {
        const r = Math.hypot(m.p[i + 1] - n.y, m.p[i + 2] - n.z) / s;
        // Between rim and tread: the hub itself may hold an axle.
        if (Math.abs(m.p[i] - n.x) < 0.15 * s && r > 0.26 && r < 0.41) raak++;
      }
    }
    expect(raak).toBe(0);
  });

  it.each(ALLE)('%s shows the outside of its faces from every side', (type) => {
    const m = metCarOpties({ grof: true }, () => bouw(type));
    const wagen = new Mesh(geometry(naarBuiten(m)), new MeshBasicMaterial({ side: DoubleSide }));
    const straal = new Raycaster();
    let binnenkant = 0;
    let raak = 0;
    for (let i = 0; i < 90; i++) {
      // From all around and above, toward points in the car.
      const hoek = 2.4 * i;
      const doel = new Vector3(0.7 * Math.sin(5 * i), 0.9 + 0.3 * Math.sin(3 * i), 2 * Math.sin(i));
      const uit = new Vector3(Math.cos(hoek), 0.15 + (i % 5) / 8, Math.sin(hoek)).normalize();
      straal.set(doel.clone().addScaledVector(uit, 9), uit.clone().negate());
      const [eerste] = straal.intersectObject(wagen);
      if (!eerste?.face) continue;
      raak++;
      if (eerste.face.normal.dot(uit) < 0) binnenkant++;
    }
    expect(raak).toBeGreaterThan(50);
    expect(binnenkant).toBe(0);
  });

  it('keeps the last shape of each type, except where nothing fits', () => {
    laatsteVorm.clear();
    const devil = bouw('devavi');
    expect(devil.p).toEqual(bouw('furia').p);
    for (const t of ['divez', 'formule', 'toString']) expect(bouw(t).vorm).toBeUndefined();
    expect([...laatsteVorm.keys()]).toEqual(['furia']);
  });
});

describe('parts that the player replaced', () => {
  afterEach(() => expect(CAR_OPTIES.geenVleugel || CAR_OPTIES.geenUitlaat).toBeFalsy());
  const punten = (type: string, opties: CarOpties) =>
    metCarOpties(opties, () => bouw(type)).p.length;

  it.each(ALLE)('%s', (type) => {
    const geheel = body(type).p.length;
    const vast = ['formule', 'divez', 'brute', 'vulcano', 'retro', 'trail'].includes(type);
    const stil = ['formule', 'divez', 'brute', 'elektra'].includes(type);
    expect(punten(type, { geenVleugel: true }) < geheel).toBe(!vast);
    expect(punten(type, { geenUitlaat: true }) < geheel).toBe(!stil);
  });

  it('come back after an error', () => {
    const stuk = () => {
      throw new Error('stuk');
    };
    expect(() => metCarOpties({ geenVleugel: true }, stuk)).toThrow('stuk');
  });
});
