import { readFileSync, statSync } from 'node:fs';
import { join } from 'node:path';
import { brotliCompressSync } from 'node:zlib';
import { BufferAttribute, BufferGeometry, Mesh } from 'three';
import { describe, expect, it } from 'vitest';
import { lampSpot } from '../../src/cars/lights/lamps';
import {
  type AutoModelData,
  leesAutoModel,
  modelLijf,
  modelSchaal,
} from '../../src/cars/loaded/model';
import { gfx2DeelGeo, type PackedMesh } from '../../src/cars/loaded/packedmesh';
import { gk174Lakregels, gk174Winding, gk177Glad } from '../../src/cars/loaded/repair';
import { KEY_COLOUR, SURFACE, voegLakMaskerToe } from '../../src/cars/paint/paintmask';
import KEYS from '../../src/data/carmodels.json';

const MAP = join(import.meta.dirname, '../../public/models/cars');
const bestand = (sleutel: string) => join(MAP, `${sleutel}.json`);
const lees = (sleutel: string): AutoModelData => {
  const data: AutoModelData = JSON.parse(readFileSync(bestand(sleutel), 'utf8'));
  // A tyre's picture needs a page.
  return { ...data, bandTex: undefined };
};
const b64 = (a: ArrayBufferView) =>
  Buffer.from(a.buffer, a.byteOffset, a.byteLength).toString('base64');

/** One triangle with its middle at 1, 2, 3, of 2 by 4 by 6. */
const klein = (): PackedMesh => ({
  mid: [1, 2, 3],
  half: [1, 2, 3],
  p: b64(Int16Array.of(-32767, -32767, -32767, 32767, 0, 0, 0, 32767, 32767)),
  n: b64(Int8Array.of(127, 0, 0, 0, 127, 0, 0, 0, -128)),
  i: b64(Uint16Array.of(0, 1, 2)),
});

describe('packed meshes', () => {
  it('unpacks places, normals and texture coordinates', () => {
    const t = b64(Uint16Array.of(0, 0, 65535, 0, 0, 65535));
    const geo = gfx2DeelGeo({ ...klein(), t, uv: [-1, 0, 3, 0.5] });
    expect([...geo.attributes.position.array]).toEqual([0, 0, 0, 2, 2, 3, 1, 4, 6]);
    expect(geo.attributes.normal.getZ(2)).toBeCloseTo(-1.008, 3);
    expect([...geo.attributes.uv.array]).toEqual([-1, 0, 3, 0, -1, 0.5]);
  });

  it.each<[string, Partial<PackedMesh>]>([
    ['half a number', { p: btoa('abc') }],
    ['no base64', { p: '@@@' }],
    ['fewer normals than corners', { n: b64(Int8Array.of(0, 127, 0)) }],
    ['a corner that is not there', { i: b64(Uint16Array.of(0, 1, 3)) }],
  ])('refuses %s', (_, fout) => {
    expect(() => gfx2DeelGeo({ ...klein(), ...fout })).toThrow();
  });
});

/** Loose corners with one normal and colour each (0..255). */
function geometrie(p: number[], n: number[], c: number[] = []): BufferGeometry {
  const geo = new BufferGeometry();
  geo.setAttribute('position', new BufferAttribute(Float32Array.from(p), 3));
  geo.setAttribute('normal', new BufferAttribute(Float32Array.from(n), 3));
  geo.setAttribute(
    'color',
    new BufferAttribute(
      Float32Array.from(c, (v) => v / 255),
      3,
    ),
  );
  geo.setIndex(Array.from(p.slice(0, p.length / 3), (_, i) => i));
  return geo;
}

describe('repair of a model', () => {
  it('turns triangles toward their normals', () => {
    const plek = [0, 0, 0, 1, 0, 0, 0, 1, 0];
    for (const [z, volgorde] of [
      [1, [0, 1, 2]],
      [-1, [0, 2, 1]],
    ] as const) {
      const geo = geometrie(plek, [0, 0, z, 0, 0, z, 0, 0, z]);
      gk174Winding(geo);
      expect([...(geo.index?.array ?? [])]).toEqual(volgorde);
    }
  });

  // The asked corner lies at half height and three tenths of the length, the others span the box.
  it.each<[string, number[], number[], number[]]>([
    ['imperator', [9, 9, 10], [1, 0, 0], [255, 0, 255]],
    ['imperator', [9, 9, 10], [0, 0, -1], [9, 9, 10]],
    ['tokai', [200, 200, 200], [1, 0, 0], [230, 0, 230]],
    ['tokai', [200, 20, 20], [1, 0, 0], [200, 20, 20]],
    ['coupe', [9, 9, 10], [1, 0, 0], [9, 9, 10]],
    ['canyon', [13, 18, 33], [1, 0, 0], [9, 9, 10]],
    ['kiwami', [13, 18, 33], [1, 0, 0], [13, 18, 33]],
    ['furia', [9, 9, 10], [1, 0, 0], [9, 9, 10]],
  ])('%s: %j facing %j becomes %j', (sleutel, kleur, normaal, wordt) => {
    const geo = geometrie(
      [0, 0, 0, 0, 10, 10, 0, 5, 2.9],
      [0, 1, 0, 0, 1, 0, ...normaal],
      [0, 0, 0, 0, 0, 0, ...kleur],
    );
    gk174Lakregels(sleutel, geo);
    const c = geo.attributes.color;
    expect([c.getX(2), c.getY(2), c.getZ(2)].map((v) => Math.round(v * 255))).toEqual(wordt);
  });

  it('smooths soft edges and leaves sharp ones', () => {
    const schuin = (graden: number) => {
      const a = (graden * Math.PI) / 180;
      const geo = geometrie([1, 1, 1, 1, 1, 1.0001], [0, 1, 0, Math.sin(a), Math.cos(a), 0]);
      gk177Glad(geo);
      return geo.attributes.normal.getX(0);
    };
    expect(schuin(30)).toBeCloseTo(Math.sin(Math.PI / 12), 4);
    expect(schuin(50)).toBe(0);
  });
});

/** Wheelbase, length and width of the new cars (m). */
const MATEN: Readonly<Record<string, readonly [number, number, number]>> = {
  pocket: [2.45, 4.2, 1.9],
  canyon: [2.7, 4.7, 2.1],
  kiwami: [2.7, 4.7, 2],
  classico: [2.8, 4.7, 2],
  voltwedge: [2.7, 4.7, 2.1],
  ronin: [2.7, 4.7, 2.1],
  imperator: [2.8, 4.8, 2.1],
};
const MEEST = { achter: 600, voor: 600, band: 500, velg: 1500 } as const;

describe('car models', () => {
  it('has all new cars', () => {
    expect(KEYS).toEqual(expect.arrayContaining(Object.keys(MATEN)));
  });

  it.each(KEYS)('%s is a whole car within its budget', (sleutel) => {
    const data = lees(sleutel);
    const delen = leesAutoModel(sleutel, data);
    const driehoeken = (geo?: BufferGeometry) => (geo?.index?.count ?? 0) / 3;
    const romp = [delen.body, delen.vleugel, delen.uitlaat].map(driehoeken);
    expect(romp.reduce((a, b) => a + b)).toBeLessThanOrEqual(12000);
    for (const naam of ['achter', 'voor', 'band', 'velg'] as const) {
      expect(driehoeken(delen[naam]), naam).toBeLessThanOrEqual(MEEST[naam]);
    }
    expect(statSync(bestand(sleutel)).size).toBeLessThan(500e3);
    expect(brotliCompressSync(readFileSync(bestand(sleutel))).length).toBeLessThan(170e3);

    const geo = modelLijf(delen, 1, {});
    const { min, max } = geo.boundingBox!;
    for (const [x, y] of data.wielen) {
      expect(y).toBeCloseTo(data.straal, 2);
      expect(Math.abs(x)).toBeLessThan(max.x + 0.3);
    }
    expect(min.y).toBeGreaterThan(0.05);
    if (Object.hasOwn(MATEN, sleutel)) {
      const [basis, lang, breed] = MATEN[sleutel];
      expect(modelSchaal(data, basis)).toBeCloseTo(1, 3);
      expect(Math.abs(max.z - min.z - lang)).toBeLessThan(0.3);
      expect(Math.abs(max.x - min.x - breed)).toBeLessThan(0.35);
    }

    // After the paint rules there is still paint, glass and trim, and a light at either end.
    voegLakMaskerToe(geo, KEY_COLOUR);
    const { lak, soort } = geo.attributes;
    const deel = (f: (i: number) => boolean) => {
      let n = 0;
      for (let i = 0; i < lak.count; i++) if (f(i)) n++;
      return n / lak.count;
    };
    expect(deel((i) => lak.getX(i) > 0)).toBeGreaterThan(0.15);
    expect(deel((i) => soort.getX(i) === SURFACE.glas)).toBeGreaterThan(0.001);
    const body = new Mesh(geo);
    expect(lampSpot(body, -1)).not.toBeNull();
    if (delen.voor) expect(lampSpot(body, 1)).not.toBeNull();
  });
});
