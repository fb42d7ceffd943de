/*
 * Checks car models that are read from packed JSON, from the unpacking of numbers to the finished
 * car. The first tests feed tiny meshes and single triangles to the unpacker and the repair steps,
 * where each result can be worked out by hand. The last one reads every model listed in KEYS from
 * disk and takes it through readCarModel, modelBody and the paint mask. On the way it checks
 * triangle counts, file size, measures, surfaces and lamps.
 */
import { readFileSync, statSync } from 'node:fs';
import { join } from 'node:path';
import { brotliCompressSync } from 'node:zlib';
import { BufferAttribute, BufferGeometry, Mesh } from 'three';
import { describe, expect, it } from 'vitest';
import { lampSpot } from '../../src/cars/lights/lamps';
import {
  type CarModelData,
  modelBody,
  modelScale,
  readCarModel,
} from '../../src/cars/loaded/model';
import { gfx2DeelGeo, type PackedMesh } from '../../src/cars/loaded/packedmesh';
import { gk174Lakregels, gk174Winding, gk177Glad } from '../../src/cars/loaded/repair';
import { KEY_COLOUR, SURFACE, voegLakMaskerToe } from '../../src/cars/paint/paintmask';
import KEYS from '../../src/data/carmodels.json';

/**
 * Found from the place of this test, so the folder from which the tests are started does not
 * matter.
 */
const FOLDER = join(import.meta.dirname, '../../public/models/cars');
const file = (key: string) => join(FOLDER, `${key}.json`);
const read = (key: string): CarModelData => {
  const data: CarModelData = JSON.parse(readFileSync(file(key), 'utf8'));
  // A tyre's picture needs a page.
  return { ...data, bandTex: undefined };
};
/**
 * Offset and length are passed on, because a view may cover just a part of its buffer.
 */
const b64 = (a: ArrayBufferView) =>
  Buffer.from(a.buffer, a.byteOffset, a.byteLength).toString('base64');

/** One triangle with its middle at 1, 2, 3, of 2 by 4 by 6. */
const small = (): PackedMesh => ({
  mid: [1, 2, 3],
  half: [1, 2, 3],
  p: b64(Int16Array.of(-32767, -32767, -32767, 32767, 0, 0, 0, 32767, 32767)),
  n: b64(Int8Array.of(127, 0, 0, 0, 127, 0, 0, 0, -128)),
  i: b64(Uint16Array.of(0, 1, 2)),
});

describe('packed meshes', () => {
  it('unpacks places, normals and texture coordinates', () => {
    // The full range of 16 bits is spread between the bounds in uv, given as lowest u and v, then
    // highest u and v. So 65535 becomes 3 for u and 0.5 for v, and 0 becomes -1 and 0.
    const t = b64(Uint16Array.of(0, 0, 65535, 0, 0, 65535));
    const geo = gfx2DeelGeo({ ...small(), t, uv: [-1, 0, 3, 0.5] });
    // A place is mid + half × value / 32767: for x, -32767 gives 0, 0 gives 1 and 32767 gives 2.
    expect([...geo.attributes.position.array]).toEqual([0, 0, 0, 2, 2, 3, 1, 4, 6]);
    // Normals are divided by 127 and not clamped, so -128 comes out just beyond -1.
    expect(geo.attributes.normal.getZ(2)).toBeCloseTo(-1.008, 3);
    expect([...geo.attributes.uv.array]).toEqual([-1, 0, 3, 0, -1, 0.5]);
  });

  // Each row spoils one field of a good mesh: three bytes do not fill 16-bit numbers, @ is not in
  // the base64 alphabet, three bytes make one normal for three corners, and corner 3 does not
  // exist beside 0 to 2.
  it.each<[string, Partial<PackedMesh>]>([
    ['half a number', { p: btoa('abc') }],
    ['no base64', { p: '@@@' }],
    ['fewer normals than corners', { n: b64(Int8Array.of(0, 127, 0)) }],
    ['a corner that is not there', { i: b64(Uint16Array.of(0, 1, 3)) }],
  ])('refuses %s', (_, fault) => {
    expect(() => gfx2DeelGeo({ ...small(), ...fault })).toThrow();
  });
});

/** Loose corners with one normal and colour each (0..255). */
function geometryOf(p: number[], n: number[], c: number[] = []): BufferGeometry {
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
  // The slice only supplies the right length; the index simply counts the corners 0, 1, 2 and on.
  geo.setIndex(Array.from(p.slice(0, p.length / 3), (_, i) => i));
  return geo;
}

describe('repair of a model', () => {
  it('turns triangles toward their normals', () => {
    // Anticlockwise seen from +z. With normals to -z the last two corners must change places.
    const place = [0, 0, 0, 1, 0, 0, 0, 1, 0];
    for (const [z, order] of [
      [1, [0, 1, 2]],
      [-1, [0, 2, 1]],
    ] as const) {
      const geo = geometryOf(place, [0, 0, z, 0, 0, z, 0, 0, z]);
      gk174Winding(geo);
      expect([...(geo.index?.array ?? [])]).toEqual(order);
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
  ])('%s: %j facing %j becomes %j', (key, colour, normal, becomes) => {
    // The first two corners set the box from 0 to 10, so the third lies at 5 / 10 of the height
    // and 2.9 / 10 of the length. Only that one is checked.
    const geo = geometryOf(
      [0, 0, 0, 0, 10, 10, 0, 5, 2.9],
      [0, 1, 0, 0, 1, 0, ...normal],
      [0, 0, 0, 0, 0, 0, ...colour],
    );
    // The key selects the rules: the same dark side colour turns into magenta on imperator and
    // stays as it is on coupe and furia.
    gk174Lakregels(key, geo);
    const c = geo.attributes.color;
    expect([c.getX(2), c.getY(2), c.getZ(2)].map((v) => Math.round(v * 255))).toEqual(becomes);
  });

  it('smooths soft edges and leaves sharp ones', () => {
    const slanted = (degrees: number) => {
      const a = (degrees * Math.PI) / 180;
      // Two corners 0.1 mm apart count as one place. Their normals differ by the given angle: at
      // 30 degrees both turn to the middle, 15 degrees or π / 12, and at 50 the first keeps x = 0.
      const geo = geometryOf([1, 1, 1, 1, 1, 1.0001], [0, 1, 0, Math.sin(a), Math.cos(a), 0]);
      gk177Glad(geo);
      return geo.attributes.normal.getX(0);
    };
    expect(slanted(30)).toBeCloseTo(Math.sin(Math.PI / 12), 4);
    expect(slanted(50)).toBe(0);
  });
});

/** Wheelbase, length and width of the new cars (m). */
const SIZES: Readonly<Record<string, readonly [number, number, number]>> = {
  pocket: [2.45, 4.2, 1.9],
  canyon: [2.7, 4.7, 2.1],
  kiwami: [2.7, 4.7, 2],
  classico: [2.8, 4.7, 2],
  voltwedge: [2.7, 4.7, 2.1],
  ronin: [2.7, 4.7, 2.1],
  imperator: [2.8, 4.8, 2.1],
};
/**
 * Highest number of triangles for the parts with a limit of their own; body, vleugel and uitlaat
 * share 12000.
 */
const MOST = { achter: 600, voor: 600, band: 500, velg: 1500 } as const;

describe('car models', () => {
  it('has all new cars', () => {
    // The list may hold more cars than these; the others skip the check of measures below.
    expect(KEYS).toEqual(expect.arrayContaining(Object.keys(SIZES)));
  });

  it.each(KEYS)('%s is a whole car within its budget', (key) => {
    const data = read(key);
    const parts = readCarModel(key, data);
    // A part that a model lacks counts as zero triangles.
    const triangles = (geo?: BufferGeometry) => (geo?.index?.count ?? 0) / 3;
    const hull = [parts.body, parts.vleugel, parts.uitlaat].map(triangles);
    expect(hull.reduce((a, b) => a + b)).toBeLessThanOrEqual(12000);
    for (const name of ['achter', 'voor', 'band', 'velg'] as const) {
      expect(triangles(parts[name]), name).toBeLessThanOrEqual(MOST[name]);
    }
    expect(statSync(file(key)).size).toBeLessThan(500e3);
    expect(brotliCompressSync(readFileSync(file(key))).length).toBeLessThan(170e3);

    const geo = modelBody(parts, 1, {});
    const { min, max } = geo.boundingBox!;
    for (const [x, y] of data.wielen) {
      // The hub must lie one wheel radius above zero, so that the tyre just touches the ground.
      expect(y).toBeCloseTo(data.straal, 2);
      expect(Math.abs(x)).toBeLessThan(max.x + 0.3);
    }
    expect(min.y).toBeGreaterThan(0.05);
    if (Object.hasOwn(SIZES, key)) {
      const [wheelbase, long, width] = SIZES[key];
      // A scale of 1 means that the file is already in metres at the true wheelbase.
      expect(modelScale(data, wheelbase)).toBeCloseTo(1, 3);
      // The tolerance is wide: pocket may be anywhere between 3.9 and 4.5 m long.
      expect(Math.abs(max.z - min.z - long)).toBeLessThan(0.3);
      expect(Math.abs(max.x - min.x - width)).toBeLessThan(0.35);
    }

    // After the paint rules there is still paint, glass and trim, and a light at either end.
    voegLakMaskerToe(geo, KEY_COLOUR);
    // These attributes can be read only after voegLakMaskerToe has put them on the geometry.
    const { lak, soort } = geo.attributes;
    // The share is one of vertices and not of area, so finely divided parts weigh more.
    const part = (f: (i: number) => boolean) => {
      let n = 0;
      for (let i = 0; i < lak.count; i++) if (f(i)) n++;
      return n / lak.count;
    };
    expect(part((i) => lak.getX(i) > 0)).toBeGreaterThan(0.15);
    expect(part((i) => soort.getX(i) === SURFACE.glas)).toBeGreaterThan(0.001);
    const body = new Mesh(geo);
    expect(lampSpot(body, -1)).not.toBeNull();
    // A lamp at this end is asked only of models that have a voor part.
    if (parts.voor) expect(lampSpot(body, 1)).not.toBeNull();
  });
});
