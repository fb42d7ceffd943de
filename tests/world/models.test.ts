/*
 * Checks the model files in public/models against what features ask of them, and then how copies
 * of those models are placed. `addAllModels` runs before the tests, which read the shared tables
 * `GK_KIT`, `GFX2_PROPS` and `GFX2_BOMEN`; the expected scales of copies come from the same
 * tables. The test with bad files imports a second instance of the library, so that its failures
 * stay out of these tables. The tests of trees compare which ones become models and which become
 * pictures.
 */
import { existsSync, readFileSync, statSync } from 'node:fs';
import { join } from 'node:path';
import { brotliCompressSync } from 'node:zlib';
import * as THREE from 'three';
import { beforeAll, describe, expect, test, vi } from 'vitest';
import { keuze } from '../../src/core/base/settings';
import type { MeshInstance } from '../../src/core/shapes/mesh';
import { MODEL_INDEX } from '../../src/data/models';
import { replaceCopies } from '../../src/world/base/scatter';
import { gkKitInstanced, gkKitMaat } from '../../src/world/models/copies';
import type { ModelKit } from '../../src/world/models/kit';
import { addModels, GFX2_BOMEN, GFX2_PROPS, GK_KIT, shapeOf } from '../../src/world/models/library';
import { trees } from '../../src/world/models/swaps';
import { loofboom } from '../../src/world/nature/trees';
import { addAllModels } from './fixture';

const FOLDER = join(import.meta.dirname, '../../public/models');
const read = (name: string) => JSON.parse(readFileSync(join(FOLDER, name), 'utf8'));

// This runs after the `describe` bodies, which collect the tests, so what it loads can be read
// inside a test but not yet in a `describe` body.
beforeAll(addAllModels);

/**
 * What features ask for, by file: the most triangles and parts of a model, the most that the file and
 * its picture may weigh (kB), and the models with their height (m; 0: any).
 */
const ASKED: Readonly<Record<string, [number, number, number, [number, string][]]>> = {
  people: [
    450,
    4,
    200,
    ['man', 'vrouw_casual', 'vrouw_tank', 'vrouw_jurk', 'vrouw2'].map((who) => [
      1.72,
      `m_${who}_staan m_${who}_klap_a m_${who}_klap_b`,
    ]),
  ],
  animals: [
    1200,
    1,
    800,
    [
      ...Object.entries({
        ...{ Fawn: 1.7, Fox: 1.05, Lamb: 1.2, RedPanda: 0.95, Capybara: 1, Raccoon: 0.9 },
        ...{ Wolf: 1.35, Elephant: 3.8, Giraffe: 5.2, Lion: 1.8, PolarBear: 2.2, Axolotl: 0.8 },
      }).map(([k, h]): [number, string] => [h, `d_${k}_staan d_${k}_loop_a d_${k}_loop_b`]),
      [1.4, 'd_Parrot_vlieg_a d_Parrot_vlieg_b'],
      [1.55, 'p_koe p_koe2'],
      [1, 'p_schaap'],
    ],
  ],
  furniture: [
    2500,
    2,
    700,
    [
      [5.6, 'k_pitsGarage'],
      [7, 'k_pitsOffice k_lightColored'],
      [4.2, 'k_tent k_tentLong'],
      [6.5, 'k_flagCheckers k_flagRed k_flagGreen'],
      [9, 'k_bannerTowerRed k_bannerTowerGreen k_billboard k_billboardDouble_exclusive'],
      [9, 'k_billboardLow k_grandStandRound'],
      [13, 'k_lightPostLarge'],
      [10, 'k_grandStandCovered k_grandStandAwning'],
      [12.3, 'k_overheadRoundColored'],
    ],
  ],
  vehicles: [
    2500,
    1,
    500,
    [
      [1.5, 'c_sedan c_sedan_sports c_hatchback_sports c_taxi c_police'],
      [1.9, 'c_suv c_suv_luxury c_van'],
      [3, 'c_truck c_delivery c_firetruck'],
      [1.2, 'k_raceCarRed k_raceCarOrange k_raceCarGreen c_race c_race_future'],
      [0.75, 'c_cone'],
    ],
  ],
  events: [
    1500,
    2,
    500,
    [
      [3.3, 'p_sushitruck'],
      [3.1, 'p_marktkraam'],
      [2.7, 'p_parasol'],
      [11, 'p_podium2'],
      [2.6, 'p_speaker'],
      [3.4, 'p_camper p_bus'],
      [3, 'p_caravan'],
      [3.8, 'p_heli'],
      [2.4, 'p_ballonnen p_spot'],
      [1, 'p_banden p_betonblok'],
      [2, 'p_camstatief'],
      [26, 'p_beker'],
    ],
  ],
  trees: [
    600,
    1,
    500,
    [
      [0, 'q_loof3 q_loof4 q_loof5 q_den2 q_den4 q_den5 q_populier q_struik q_haag'],
      [4.5, 'k_cactus_tall k_cactus_short'],
    ],
  ],
  plants: [
    600,
    1,
    500,
    [
      [0, 's_CommonTree_1 s_CommonTree_3 s_Pine_1 s_Pine_3 s_TwistedTree_1 s_DeadTree_1'],
      [0, 's_DeadTree_3'],
      [1.1, 's_Grass_Common_Tall s_Grass_Wispy_Tall s_Fern_1 s_Flower_3_Group s_Flower_4_Group'],
      [1.8, 's_Bush_Common_Flowers'],
    ],
  ],
  rocks: [
    500,
    1,
    500,
    [
      [2.4, 's_Rock_Medium_1 s_Rock_Medium_2 s_Rock_Medium_3'],
      [14, 'n_rock_tallA n_rock_tallB n_rock_tallC n_stone_tallA'],
      [0, 'n_cliff_large_rock n_cliff_rock n_cliff_block_rock n_cliff_half_rock n_rock_largeA'],
      [0, 'n_rock_largeB n_rock_largeC n_rock_largeD n_rock_tallE n_stone_tallB n_stone_largeA'],
      [0, 'n_stone_largeC'],
    ],
  ],
  town: [
    900,
    2,
    700,
    [
      [0, 'd_klein d_midden d_groot a_big a_large a_th_a a_th_b a_th_c r_a r_b r_c r_d j_a j_b'],
      [0, 's_a s_b s_c s_d s_e'],
    ],
  ],
  boats: [
    6000,
    1,
    400,
    [
      [
        0,
        'w_boat_speed_j w_boat_speed_g w_boat_speed_c w_boat_speed_e w_boat_sail_a w_boat_sail_b',
      ],
      [62, 'w_reuzenrad'],
    ],
  ],
  harbour: [
    8000,
    1,
    800,
    [
      [0, 'ph_concrete_road_barrier ph_concrete_road_barrier_02 ph_barrel_01 ph_barrel_02'],
      [0, 'ph_propane_tank ph_old_tyre ph_street_lamp_01 ph_mountainside ph_rock_face_01'],
      [0, 'ph_namaqualand_cliff_01 ph_namaqualand_cliff_02 ph_fire_hydrant'],
      [0, 'ph_modular_fire_escape ph_dutch_ship_large_01 ph_modular_wooden_pier'],
    ],
  ],
  'props-nature': [2500, 1, 700, [[0, 'mos0 mos1 mos2 kustrots klif berg palm quiver1 quiver2']]],
  'props-houses': [
    900,
    1,
    700,
    [
      [9, 'huis k_huis_b k_huis_e k_huis_k'],
      [8, 'k_huis_c'],
      [7, 'k_huis_a adobe'],
      [6, 'k_huis_h'],
      [12, 'boerderij'],
      [5.5, 'schuur'],
      [1.5, 'hooi'],
      [17, 'kerk'],
      [11, 'markt'],
    ],
  ],
  'props-town': [
    900,
    1,
    700,
    [
      [16, 'k_gebouw_a k_gebouw_h flat'],
      [11, 'k_gebouw_c'],
      [21, 'k_gebouw_f'],
      [22, 'k_gebouw_j'],
      [30, 'k_gebouw_l stadsgebouw'],
      [40, 'k_gebouw_m'],
      [32, 'k_gebouw_n'],
      [24, 'gebouwen'],
      [62, 'k_toren_b'],
      [78, 'k_toren_d'],
    ],
  ],
  'props-street': [
    900,
    1,
    700,
    [
      [0, 'windturbine lamp2 lantaarn verkeerslicht bank bankje hydrant kast fontein tonnen'],
      [0, 'krat barrier koffiekar'],
    ],
  ],
};

describe.each(Object.entries(ASKED))('%s', (group, [triangles, parts, weight, rows]) => {
  const file = join(FOLDER, `${group}.json`);
  // A group without a file is skipped. That is decided while the tests are collected, before
  // `beforeAll` runs.
  test.skipIf(!existsSync(file))('has every model, as high and as light as told', () => {
    for (const [height, keys] of rows) {
      for (const key of keys.split(' ')) {
        // A key is either a kit model of one or more parts or a prop of a single shape.
        const kit = GK_KIT.modellen[key];
        const model = kit ?? GFX2_PROPS[key];
        expect(model, key).toBeDefined();
        // Parts are asked for by number: a kit model with two parts gives key#0 and key#1.
        const shapes = kit ? kit.delen.map((_, nr) => shapeOf(`${key}#${nr}`)) : [shapeOf(key)];
        // Three indices make a triangle, so 1350 indices are 450 triangles, the limit for people.
        // A shape without an index adds 0 here.
        const count = shapes.reduce((sum, geo) => sum + (geo.index?.count ?? 0) / 3, 0);
        expect(count, key).toBeLessThanOrEqual(triangles);
        expect(shapes.length, key).toBeLessThanOrEqual(parts);
        // Two percent either way: for 1.72 m that is from about 1.686 to 1.754. A height of 0
        // skips the check.
        if (height) expect(Math.abs(model.maat[1] / height - 1), key).toBeLessThan(0.02);
      }
    }
    const picture = statSync(file.replace('.json', '.webp')).size;
    // The JSON is weighed as Brotli packs it, the picture as it lies on disk, both in units of
    // 1000 bytes.
    expect((brotliCompressSync(readFileSync(file)).length + picture) / 1000).toBeLessThan(weight);
  });
});

describe('the model files', () => {
  test('hold what the index tells, with their pictures beside them', () => {
    // The keys are the values that `form` takes in the index; another value would find no table
    // and throw below.
    const tables = { kit: GK_KIT.modellen, props: GFX2_PROPS, plants: GFX2_BOMEN };
    for (const [key, { group, form, maat }] of MODEL_INDEX) {
      const model = tables[form as keyof typeof tables][key];
      expect(model?.maat, key).toEqual(maat);
      expect(existsSync(join(FOLDER, `${group}.json`)), group).toBe(true);
    }
    // These paths start from the folder above the models, not from `FOLDER`.
    for (const file of Object.values(GK_KIT.tex))
      expect(existsSync(join(FOLDER, '..', file)), file).toBe(true);
  });

  test('answer to second names', () => {
    // `toBe` asks for the same object: a second name points to the one model and is no copy of it.
    expect(GK_KIT.modellen.c_race).toBe(GK_KIT.modellen.k_raceCarRed);
    expect(GK_KIT.modellen.c_race_future).toBe(GK_KIT.modellen.k_raceCarOrange);
  });

  test('leave no trace when they are broken', () => {
    const kit: ModelKit = read('trees.json');
    const [key] = Object.keys(kit.modellen);
    const [part] = kit.modellen[key].delen;
    const before = GK_KIT.mats.length;
    const broken = { ...part, p: part.p.slice(0, 400) };
    const other = { ...kit.modellen[key], delen: [broken] };
    // `fine` comes before the broken model, so a loader that stored models one by one would have
    // kept it when the second one throws. The number of materials has to stay the same as well.
    expect(() => addModels({ ...kit, modellen: { fine: kit.modellen[key], other } })).toThrow();
    expect(GK_KIT.mats.length).toBe(before);
    expect(Object.hasOwn(GK_KIT.modellen, 'fine')).toBe(false);
  });
});

test('files that are missing, cut off or garbage cost their models, and one warning names them', async () => {
  // The import below then runs the library anew, with tables of its own, apart from those that
  // `beforeAll` filled.
  vi.resetModules();
  const fresh = await import('../../src/world/models/library');
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
  // Three ways to fail: a 404, JSON cut off after 5000 characters, and valid JSON of the wrong
  // shape.
  const answers: Record<string, () => Response> = {
    trees: () => new Response('', { status: 404 }),
    furniture: () => new Response(JSON.stringify(read('furniture.json')).slice(0, 5000)),
    animals: () => new Response('[1, 2]'),
  };
  // Folder and extension are stripped, so a path that ends in /trees.json gets the answer of
  // `trees`.
  vi.stubGlobal('fetch', async (file: string) => answers[file.replace(/.*\/|\.json/g, '')]());
  // Asked twice, yet a single warning is expected: the second visit must not report the same files
  // again. The name that belongs to no model must not add anything to it either.
  for (let visit = 0; visit < 2; visit++)
    await fresh.fetchModels(['q_den2', 'q_loof3', 'k_tent', 'p_koe', 'no such model']);
  expect(warn.mock.calls.map(([name]) => name)).toEqual(['models animals, furniture, trees']);
  expect(fresh.gkKitAan()).toBe(false);
  vi.unstubAllGlobals();
  warn.mockRestore();
});

/**
 * Copies in a line along x, beginning at 1. Unless `apart` is 0, each has an x of its own, by
 * which the tests of trees tell them apart.
 */
const row = (n: number, apart: number): MeshInstance[] =>
  Array.from({ length: n }, (_, k) => ({ x: 1 + k * apart, y: 3, z: 5 }));
/**
 * Collects the instanced meshes at or below `o`; null gives an empty list.
 */
const meshes = (o: THREE.Object3D | null): THREE.InstancedMesh[] => {
  const list: THREE.InstancedMesh[] = [];
  o?.traverse((q) => q instanceof THREE.InstancedMesh && list.push(q));
  return list;
};

describe('copies of models', () => {
  // With 3 m between them, 59 copies end at x = 175 and stay one mesh, while 60 end at x = 178 and
  // are split into two.
  test.each([
    [59, 1],
    [60, 2],
  ])('%i along 180 m take %i ground cells', (n, cells) => {
    const o = gkKitInstanced(['k_flagRed'], row(n, 3), 13, { zak: 0 });
    expect(meshes(o).map((m) => m.count)).toHaveLength(cells);
    const m = new THREE.Matrix4();
    meshes(o)[0].getMatrixAt(0, m);
    expect(new THREE.Vector3().setFromMatrixPosition(m).y).toBe(3);
    // The scale is the height asked for, 13, divided by the model's own height.
    expect(m.getMaxScaleOnAxis()).toBeCloseTo(13 / GK_KIT.modellen.k_flagRed.maat[1], 3);
  });

  test('leave out the share of a model that is missing', () => {
    // `nothing` is no model. Its share of the 20 copies falls away and does not pass to the flag,
    // so fewer than 20 remain.
    const o = gkKitInstanced(['k_flagRed', 'nothing'], row(20, 2.3), 6.5);
    expect(meshes(o).reduce((sum, m) => sum + m.count, 0)).toBeLessThan(20);
  });

  test('take a size of their own', () => {
    const group = new THREE.Group();
    // The three sizes go to z, y and x in that order: 22 along z, 6.5 high and 6 along x. Each
    // axis gets a scale of its own, so the model may be stretched.
    gkKitMaat(group, 'k_flagRed', row(1, 0), [22, 6.5, 6]);
    const m = new THREE.Matrix4();
    meshes(group)[0].getMatrixAt(0, m);
    const [x, y, z] = GK_KIT.modellen.k_flagRed.maat;
    const size = new THREE.Vector3().setFromMatrixScale(m);
    expect(size.x).toBeCloseTo(6 / x, 3);
    expect(size.y).toBeCloseTo(6.5 / y, 3);
    expect(size.z).toBeCloseTo(22 / z, 3);
  });
});

test.each([
  ['hoog', 260],
  ['middel', 150],
] as const)('on %s %i of 300 near trees are models, the nearest ones', (level, most) => {
  keuze.kwaliteit = level;
  // `d` falls from 69 to 39.1 over the first 300 trees, so the nearest stand at the end of these;
  // the last 20 lie at 71. With 150 models, those are trees 150 to 299: tree 0 is out and tree 299
  // is in.
  const list = row(320, 2).map((k, i) => ({ ...k, d: i < 300 ? 69 - i / 10 : 71 }));
  const { models, drawn, others } = trees(replaceCopies.base)(loofboom(), list);
  expect(models).toHaveLength(most);
  expect(models.some(({ x }) => x === list[0].x)).toBe(false);
  expect(models.some(({ x }) => x === list[299].x)).toBe(true);
  // Trees that are no model are drawn as pictures, the 20 far ones too: 320 - 260 = 60 on hoog and
  // 320 - 150 = 170 on middel. None may be left over in `others`.
  const pictures = drawn.flatMap(meshes).reduce((sum, o) => sum + o.count, 0);
  expect([pictures, others.length]).toEqual([320 - most, 0]);
});

test('trees that give way leave all others as they are', () => {
  keuze.kwaliteit = 'middel';
  const list = row(320, 2).map((k, i) => ({ ...k, d: i / 2 }));
  /** Which model or picture stands where. */
  const standing = (gone: (nr: number) => boolean) => {
    const copies = list.map((k, nr) => ({ ...k, gone: gone(nr) }));
    const { models, drawn } = trees(replaceCopies.base)(loofboom(), copies);
    const m = new THREE.Matrix4();
    const pictures = drawn.flatMap(meshes).flatMap((o) =>
      Array.from({ length: o.count }, (_, k) => {
        o.getMatrixAt(k, m);
        // The uuid of the material stands for the picture, so two runs compare equal when they
        // share their material objects. `flat` takes a single material and a list alike.
        return `${m.elements[12]} ${[o.material].flat()[0].uuid}`;
      }),
    );
    // Sorted, so that the order in which models and pictures were made does not count.
    return [...models.map(({ x, key }) => `${x} ${key}`), ...pictures].sort();
  };
  // Seven of the 320 trees go: 3, 53 and so on up to 303.
  const every = (nr: number): boolean => nr % 50 === 3;
  // The space at the end matters: tree 3 has x = 7, and without the space it would also match the
  // tree at 71.
  const lost = list.filter((_, nr) => every(nr)).map(({ x }) => `${x} `);
  const all = standing(() => false);
  // The full wood minus the lost trees: no other tree may turn from picture into model because a
  // place came free.
  expect(standing(every)).toEqual(all.filter((tree) => !lost.some((x) => tree.startsWith(x))));
});
