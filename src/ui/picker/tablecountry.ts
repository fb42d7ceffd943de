/**
 * The country of a circuit's model: real trees, fields, and the houses, farms and turbines of the
 * circuit's own surroundings. It needs files, so it comes when the bare model turns already.
 */
import * as THREE from 'three';
import { addressValue } from '../../core/base/address';
import { rng } from '../../core/base/noise';
import { gfx2Aan } from '../../core/picture/photolayer';
import { geometry, instances } from '../../core/shapes/geometry';
import { leegMesh, type MeshData, type MeshInstance } from '../../core/shapes/mesh';
import { GFX2_OMG_HOOGTE, type PlanRow } from '../../data/surroundings';
import type { Biome, CircuitDef, Landscape, TrackPath } from '../../track/model/types';
import { makeRoom, type Room } from '../../world/base/room';
import type { Floor } from '../../world/base/surface';
import { fetchModels, GFX2_BOMEN, shapeOf } from '../../world/models/library';
import { gfx2Mat } from '../../world/models/materials';
import { drawModels, fitHeight, modelExists } from '../../world/models/merged';
import { planFor, TURBINE } from '../../world/models/plan';
import { pictureTrees } from '../../world/models/planetrees';
import {
  type Crop,
  cropsOf,
  type Field,
  fieldMaterial,
  findFields,
  pointOf,
} from '../../world/nature/fields';
import { gfx2Omgeving } from '../../world/surroundings';
import { lvWiek, lvWindmolenMast } from '../../world/town/far';

/** A bare model, as far as its country goes by it. */
export interface BareTable {
  def: CircuitDef;
  path: TrackPath;
  L: Landscape;
  /** the least and greatest x and z of the block (m) */
  edge: readonly [x0: number, z0: number, x1: number, z1: number];
  /** how much larger than life the road and the trees are */
  large: number;
  /** half the road as it is drawn (m) */
  road: number;
  trees: readonly MeshInstance[];
}

export interface TableCountry {
  group: THREE.Group;
  /** its trees take the place of the bare ones */
  wooded: boolean;
  /** how many of the models for it had not come */
  lacks: number;
}

/** Pictures of trees, by landscape. */
const TREES: Readonly<Partial<Record<Biome, readonly string[]>>> = {
  ijs: ['den', 'den2'],
  berg: ['den', 'den2'],
  boer: ['loof', 'den'],
  kust: ['loof', 'den'],
};
const WOODS = ['den', 'den2', 'loof'];
/** Height of a tree of scale 1 (m). */
const TREE = 15;
/** Where it is too dry for woods: quiver trees, with their heights (m). */
const DRY: readonly Biome[] = ['duin', 'mexico'];
const QUIVERS = { quiver1: 14, quiver2: 10 } as const;
const QUIVERS_MOST = 150;

/** Houses are this much larger than life, like those of a model railway. */
const HOUSES = 2.2;
/** They keep so far from the road's edge, as a factor of their size: the lap stays in view. */
const BESIDE = 1.7;
/** Turbines: how far from the road and from each other, and how many there are at most (m). */
const MILL = { clear: 60, apart: 120, most: 5 };
/** A field for so much of a lap, between farms and elsewhere (m). */
const FIELD_EVERY = { boer: 50, other: 120 };
/** Furrows: those of a race are too fine from afar. */
const FURROWS = { across: 9, along: 6, lift: 0.5 };
/** Nothing is wooded but where the bare model has its trees. How far the road is matters only up to here (m). */
const OPEN_LAND = { masker: () => 0, dicht: 1 };
const FAR = 90;
/** Trees keep so far from what stands there (m). */
const TREE_ROOM = 9;

/** What stands along the road or behind the horizon has no place on a table. */
const onTable = ([key, , , , kind]: PlanRow): boolean =>
  kind !== 'weg' && kind !== 'ver' && key !== TURBINE;

/** The ground of the table on which something may stand, clear of the road. */
function tableRoom({ L, edge: [x0, z0, x1, z1], road }: BareTable): Room {
  const room = makeRoom();
  return {
    ...room,
    isFree: (spot, r = 0) =>
      Math.min(spot.x - x0, spot.z - z0, x1 - spot.x, z1 - spot.z) > r &&
      L.idx(spot.x, spot.z, road + BESIDE * r).d > road + BESIDE * r &&
      room.isFree(spot, r),
  };
}

/** Turbines in the widest places, as many as the plan's row allows. */
function turbines(t: BareTable, count: number, room: Room): THREE.Object3D[] {
  const { L, def, edge, large } = t;
  const r = rng(def.id.length * 71 + 3);
  const spots: (MeshInstance & { rot: number })[] = [];
  const wind = 6.28 * r();
  for (let k = 0; k < 400 && spots.length < Math.min(count, MILL.most); k++) {
    const x = edge[0] + r() * (edge[2] - edge[0]);
    const z = edge[1] + r() * (edge[3] - edge[1]);
    const { d, y } = L.hoogte(x, z);
    if (d < MILL.clear || !room.isFree({ x, z }, 10) || y < (L.zeeNiveau ?? -Infinity) + 1)
      continue;
    if (spots.some((o) => Math.hypot(o.x - x, o.z - z) < MILL.apart)) continue;
    spots.push({ x, y: y - 1, z, rot: wind, scale: large });
  }
  if (spots.length === 0) return [];
  for (const spot of spots) room.claim(spot, 8);
  const white = new THREE.MeshStandardMaterial({ vertexColors: true, roughness: 0.7 });
  const rotors = instances(geometry(lvWiek()), white, spots);
  const pose = new THREE.Object3D();
  const turn = (): void => {
    for (const [k, { x, y, z, rot }] of spots.entries()) {
      const out = 2.6 * large;
      pose.position.set(x - Math.sin(rot) * out, y + 72.7 * large, z - Math.cos(rot) * out);
      pose.rotation.set(0, rot, 1.7 * k + 0.0009 * performance.now(), 'YXZ');
      pose.scale.setScalar(large);
      pose.updateMatrix();
      rotors.setMatrixAt(k, pose.matrix);
    }
    rotors.instanceMatrix.needsUpdate = true;
  };
  turn();
  rotors.onBeforeRender = turn;
  rotors.frustumCulled = false;
  return [instances(geometry(lvWindmolenMast()), white, spots), rotors];
}

/** Trees of pictures, or quiver trees, at the places of the bare model's. */
function trees({ L, trees: bare }: BareTable, room: Room): THREE.Object3D[] {
  const free = bare.filter((spot) => room.isFree(spot, TREE_ROOM));
  if (!DRY.includes(L.bioom)) {
    const snow = L.bioom === 'ijs';
    const list = free.map((k): MeshInstance => ({ ...k, ...(snow && { tint: [1.4, 1.5, 1.7] }) }));
    return pictureTrees(TREES[L.bioom] ?? WOODS, list, TREE);
  }
  const few = free.filter((_, nr) => nr % Math.ceil(free.length / QUIVERS_MOST) === 0);
  return Object.entries(QUIVERS).flatMap(([key, high], kind) => {
    if (!modelExists(key)) return [];
    const size = fitHeight(key, high).scale;
    const list = few
      .filter((_, nr) => nr % 2 === kind)
      .map((k): MeshInstance => ({ ...k, scale: size * (k.scale ?? 1) }));
    return [instances(shapeOf(key), gfx2Mat(key), list)];
  });
}

/** A field in broad stripes. */
function paintField(m: MeshData, field: Field, [crop, between]: Crop, floor: Floor): void {
  const { across, along, lift } = FURROWS;
  for (let j = 0; j < across; j++) {
    const colour = j % 2 ? between : crop;
    const first = m.p.length / 3;
    for (let i = 0; i <= along; i++) {
      for (const row of [j, j + 1]) {
        const [x, z] = pointOf(field, (2 * i) / along - 1, (2 * row) / across - 1);
        m.p.push(x, floor(x, z) + lift, z);
        m.n.push(0, 1, 0);
        m.c.push(...colour);
      }
      if (i === along) continue;
      const a = first + 2 * i;
      m.i.push(a, a + 1, a + 2, a + 1, a + 3, a + 2);
    }
  }
}

/** Everything of a country, in pieces. */
function* build(t: BareTable, lacks: number): Generator<void, TableCountry> {
  const { def, path, L, large } = t;
  const group = new THREE.Group();
  const add = (list: readonly THREE.Object3D[]): void => {
    for (const o of list) group.add(o);
  };
  const room = tableRoom(t);
  const plan = planFor(def.id, L.bioom);
  const size = Math.max(HOUSES, 1.3 * large);
  const heights = Object.fromEntries(
    Object.entries(GFX2_OMG_HOOGTE).map(([key, high]) => [key, size * high]),
  );
  const { models } = gfx2Omgeving({
    id: def.id,
    path,
    L,
    plan: plan.filter(onTable),
    heights,
    room,
  });
  yield;
  for (const key of new Set(models.map((m) => m.key))) {
    add(
      drawModels(
        models.filter((m) => m.key === key),
        Infinity,
      ),
    );
    yield;
  }
  const mills = plan.find(([key]) => key === TURBINE)?.[1] ?? 0;
  add(turbines(t, mills, room));
  yield;
  const floor = (x: number, z: number): number => L.hoogte(x, z).y;
  const crops = cropsOf({ def, bioom: L.bioom });
  if (crops) {
    const afst = (x: number, z: number): number => Math.min(FAR, L.idx(x, z, FAR).d);
    const every = L.bioom === 'boer' ? FIELD_EVERY.boer : FIELD_EVERY.other;
    const most = Math.min(80, path.totalLength / every);
    const fields = findFields({ def, L, floor, room }, { ...OPEN_LAND, afst }, Math.round(most));
    yield;
    const m = leegMesh();
    for (const [nr, field] of fields.entries()) {
      paintField(m, field, crops[nr % crops.length], floor);
      yield;
    }
    if (fields.length > 0) {
      const soil = new THREE.Mesh(geometry(m), fieldMaterial());
      soil.receiveShadow = true;
      group.add(soil);
    }
  }
  const grown = trees(t, room);
  add(grown);
  return { group, wooded: grown.length > 0, lacks };
}

/**
 * Fetches what the country is made of. `last` is the one that stands there already; null when nothing
 * more has come since, or when the model stays as bare as it is.
 */
export async function fetchCountry(
  t: BareTable,
  wanted?: () => boolean,
  last?: TableCountry,
): Promise<Generator<void, TableCountry> | null> {
  const { def, L } = t;
  if (!gfx2Aan() || addressValue('mqoud') === '1') return null;
  const grown = DRY.includes(L.bioom) ? Object.keys(QUIVERS) : ['den'];
  const plan = planFor(def.id, L.bioom).filter(onTable);
  const keys = [...grown, ...plan.map(([key]) => key)];
  await fetchModels(keys, wanted);
  const lacks = keys.filter((key) => !modelExists(key) && !Object.hasOwn(GFX2_BOMEN, key)).length;
  return lacks === last?.lacks ? null : build(t, lacks);
}
