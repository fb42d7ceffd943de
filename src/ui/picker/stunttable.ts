/** The models of stunt tracks in the picker: the real track on a block of its land. */
import * as THREE from 'three';
import { addressValue } from '../../core/base/address';
import { reportFault } from '../../core/base/guard';
import { clamp, mixc, mulc, type Vec3 } from '../../core/base/math';
import { rng } from '../../core/base/noise';
import { s3BouwVoorMenu } from '../../stunt/menu';
import { sampleLine } from '../../stunt/path';
import { punt, roadPoint } from '../../stunt/point';
import { s3Def } from '../../stunt/tracks';
import type { StuntTrack } from '../../stunt/types';
import { isDarkTheme } from '../../stunt/world/land/lands';
import { boxOf, spread } from '../../stunt/world/land/terrain';
import { nearRoad, roadDistance } from '../../stunt/world/road/near';
import { tableTrack } from '../../stunt/world/road/trackmesh';
import { ACCENT } from '../../stunt/world/surfaces/paint';
import { STEP } from '../../track/model/circuits';
import { themeFor } from '../../track/model/themes';
import type { CircuitDef, TrackPath } from '../../track/model/types';
import { festival, findLake, type TableLake, type TableLand } from './stuntfestival';
import { type Maquette, makeDot } from './tableworld';

/** Land around the track (m), cells along each side, and how deep the block goes (m). */
const LAND_EDGE = 130;
/**
 * Cells, not corners: each side has one corner more, see N.
 */
const CELLS = 110;
/**
 * Measured down from height 0, not from the surface, so the underside of the block is flat.
 */
const DEPTH = 34;
/** Hills begin so far from the road, stand whole so much farther, and are so high (m). */
const HILLS = { from: 30, over: 120, height: 34 };
/** The road glows, so that one sees its way from afar: half its width and its height over the road, above the walls (m). */
const RIBBON = { half: 5, above: 2, step: 4 };

/**
 * Colours as the eye sees them; light turns them into the values that the meshes need. The ground
 * blends between its two colours.
 */
interface Look {
  ground: readonly [Vec3, Vec3];
  side: Vec3;
}

const DAY: Look = {
  ground: [
    [0.31, 0.54, 0.23],
    [0.45, 0.66, 0.3],
  ],
  side: [0.42, 0.29, 0.18],
};

const GK214_MQ_THEMA: Readonly<Record<string, Look>> = {
  dag: DAY,
  avond: {
    ground: [
      [0.33, 0.47, 0.22],
      [0.52, 0.56, 0.27],
    ],
    side: [0.38, 0.25, 0.15],
  },
  ijs: {
    ground: [
      [0.86, 0.9, 0.95],
      [0.74, 0.82, 0.9],
    ],
    side: [0.5, 0.56, 0.64],
  },
  zand: {
    ground: [
      [0.78, 0.6, 0.36],
      [0.86, 0.69, 0.44],
    ],
    side: [0.6, 0.4, 0.2],
  },
  nacht: {
    ground: [
      [0.12, 0.22, 0.15],
      [0.17, 0.3, 0.2],
    ],
    side: [0.22, 0.16, 0.12],
  },
  hel: {
    ground: [
      [0.2, 0.07, 0.05],
      [0.32, 0.1, 0.06],
    ],
    side: [0.16, 0.05, 0.04],
  },
};

/** Floors of the plain model. */
const FLOORS: Readonly<Record<string, string>> = {
  dag: '#3f6f30',
  avond: '#4a6a3a',
  zand: '#c9a46c',
  ijs: '#dfe8f2',
  nacht: '#1a2030',
  hel: '#3a120a',
};

/**
 * Only the table's own keys count, so a name that every object inherits can't be taken for a land.
 * Unknown lands look like the day.
 */
const own = <T>(table: Readonly<Record<string, T>>, key: string): T =>
  Object.hasOwn(table, key) ? table[key] : table.dag;

/**
 * Lies between -1.45 and 1.45. The waves are bent by other waves, so that hills don't stand in
 * straight rows.
 */
const noise = (x: number, z: number): number =>
  Math.sin(0.011 * x + 1.4 * Math.sin(0.008 * z)) *
    Math.cos(0.012 * z - 1.2 * Math.sin(0.006 * x)) +
  0.45 * Math.sin(0.029 * x + 0.023 * z);

/** Colours are told as one sees them. */
const light = (c: Vec3, k: number): Vec3 => c.map((v) => Math.max(0, v) ** 2.2 * k) as Vec3;

interface Block {
  x0: number;
  z0: number;
  dx: number;
  dz: number;
  /** height of each corner (m), row after row along x */
  heights: Float32Array;
}

/**
 * Corners along one side. Corner i, j is found at j * N + i everywhere in this model.
 */
const N = CELLS + 1;

/** Hills that keep clear of the road. */
function* layOut({ pts }: StuntTrack, box: ReturnType<typeof boxOf>): Generator<void, Block> {
  const [x0, z0] = [box.minX - LAND_EDGE, box.minZ - LAND_EDGE];
  // A track 840 m wide gets 840 + 2 × 130 = 1100 m of land, so cells of 10 m. Cells needn't be
  // square.
  const dx = (box.maxX + LAND_EDGE - x0) / CELLS;
  const dz = (box.maxZ + LAND_EDGE - z0) / CELLS;
  // The array first holds distances to the road, with 1e9 for not known yet, and is then
  // overwritten with heights.
  const heights = new Float32Array(N * N).fill(1e9);
  for (let s = 0; s < pts.length; s += 4) {
    const { p, gat } = pts[s];
    // Works because the steps of 4 land on each multiple of 1000; another step must divide 1000
    // too. It stands before the test for gaps, so a gap can't swallow a pause.
    if (s % 1000 === 0) yield;
    if (gat) continue;
    const [i, j] = [Math.round((p[0] - x0) / dx), Math.round((p[2] - z0) / dz)];
    // Measures only the 5 by 5 corners around a point and cuts them off at the block's edge. Each
    // keeps the smallest distance seen.
    for (let b = Math.max(0, j - 2); b <= Math.min(CELLS, j + 2); b++)
      for (let a = Math.max(0, i - 2); a <= Math.min(CELLS, i + 2); a++) {
        const away = Math.hypot(x0 + a * dx - p[0], z0 + b * dz - p[2]);
        heights[b * N + a] = Math.min(heights[b * N + a], away);
      }
  }
  yield;
  // Up to here only corners within about two cells of the road hold a distance; the rest still
  // hold 1e9.
  spread(heights, N, N, (dx + dz) / 2);
  for (let k = 0; k < heights.length; k++) {
    if (k % N === 0) yield;
    // 0 up to 30 m from the road, 1 from 150 m on, so the land beside the road stays flat.
    const f = clamp((heights[k] - HILLS.from) / HILLS.over, 0, 1);
    const n = noise(x0 + (k % N) * dx, z0 + Math.floor(k / N) * dz);
    // The last factors ease the slope in and out. At 90 m, f is 0.5 and the factor is 0.5 too:
    // noise of 0.65 gives 1 × 34 × 0.5 = 17 m. Noise under -0.35 gives flat ground at 0.
    heights[k] = Math.max(0, n + 0.35) * HILLS.height * f * f * (3 - 2 * f);
  }
  return { x0, z0, dx, dz, heights };
}

/** The block as what stands on it reads it. */
function tableLand({ x0, z0, dx, dz, heights }: Block, track: StuntTrack): TableLand {
  // Indices past the edge take the nearest corner, so reading on or just beyond the rim never
  // falls outside the array.
  const at = (i: number, j: number): number => heights[clamp(j, 0, CELLS) * N + clamp(i, 0, CELLS)];
  return {
    x0,
    z0,
    x1: x0 + CELLS * dx,
    z1: z0 + CELLS * dz,
    // Blends the four corners of a cell, first along x on both rows and then along z. The drawn
    // cell is two flat triangles, so the two may differ slightly between corners.
    floor(x, z) {
      const [u, v] = [(x - x0) / dx, (z - z0) / dz];
      const [i, j] = [Math.floor(u), Math.floor(v)];
      const near = at(i, j) + (at(i + 1, j) - at(i, j)) * (u - i);
      const far = at(i, j + 1) + (at(i + 1, j + 1) - at(i, j + 1)) * (u - i);
      return near + (far - near) * (v - j);
    },
    away: roadDistance(nearRoad(track.pts, 8), 150),
    r: rng(track.def.naam.length * 131 + 214),
  };
}

/** How deep a lake's bed lies, and how far its banks reach beyond the water (m). */
const LAKE = { deep: 4, banks: 40 };

function digLake({ x0, z0, dx, dz, heights }: Block, { x, y, z, radius }: TableLake): void {
  for (let k = 0; k < heights.length; k++) {
    // Distance to the shore: negative over the water, positive on the bank.
    const out = Math.hypot(x0 + (k % N) * dx - x, z0 + Math.floor(k / N) * dz - z) - radius;
    if (out > LAKE.banks) continue;
    const old = clamp(out / LAKE.banks, 0, 1);
    // The bed lies 4 m under the water and the shore 1 m above it, so the rim of the water is
    // hidden.
    const dug = out < 0 ? y - LAKE.deep : y + 1;
    // Leads from the shore back to the old land. With water at 5 m and old ground at 14 m, a
    // corner 10 m out becomes 6 + 8 × 0.25 = 8 m; at 40 m nothing changes.
    heights[k] = dug + (heights[k] - dug) * old;
  }
}

function* landOf({ x0, z0, dx, dz, heights }: Block, thema: string): Generator<void, THREE.Mesh> {
  const { ground } = own(GK214_MQ_THEMA, thema);
  const places = new Float32Array(3 * N * N);
  const colours = new Float32Array(3 * N * N);
  const index: number[] = [];
  for (let k = 0; k < N * N; k++) {
    const [i, j] = [k % N, Math.floor(k / N)];
    if (i === 0) yield;
    const [x, y, z] = [x0 + i * dx, heights[k], z0 + j * dz];
    places.set([x, y, z], 3 * k);
    const blend =
      0.5 +
      0.5 *
        Math.sin(0.05 * x + 2 * Math.cos(0.04 * z)) *
        Math.cos(0.045 * z - 1.2 * Math.sin(0.03 * x));
    let colour = mixc(ground[0], ground[1], blend);
    const high = Math.min(1, y / 50);
    if (thema === 'dag' || thema === 'avond')
      colour = [colour[0] + 0.08 * high, colour[1] - 0.06 * high, colour[2]];
    if (thema === 'hel') {
      // Only the peaks of the noise glow: nothing up to 1, full from 1.3 on. Squaring keeps the
      // rims of the glow dim.
      const molten = clamp((noise(2.3 * x + 40, 2.3 * z) - 1) / 0.3, 0, 1);
      colour = mixc(colour, [1.1, 0.5, 0.22], molten ** 2);
    }
    colours.set(light(colour, 1.15), 3 * k);
    // The last row and column have no cell beyond them.
    if (i === CELLS || j === CELLS) continue;
    // Two triangles for each cell, wound so that they face up.
    index.push(k, k + N, k + 1, k + 1, k + N, k + N + 1);
  }
  const g = new THREE.BufferGeometry();
  g.setAttribute('position', new THREE.BufferAttribute(places, 3));
  g.setAttribute('color', new THREE.BufferAttribute(colours, 3));
  g.setIndex(index);
  yield;
  g.computeVertexNormals();
  const land = new THREE.Mesh(
    g,
    new THREE.MeshStandardMaterial({ vertexColors: true, roughness: 0.95 }),
  );
  land.receiveShadow = true;
  return land;
}

/** The four sides of the block, in layers of earth. */
function sidesOf({ x0, z0, dx, dz, heights }: Block, thema: string): THREE.Mesh {
  const { side } = own(GK214_MQ_THEMA, thema);
  const along = Array.from({ length: N }, (_, k) => k);
  const back = [...along].reverse();
  // The four edges go round the block, each starting at the corner where the one before ended.
  const edges = [
    along.map((k) => [k, 0]),
    along.map((k) => [CELLS, k]),
    back.map((k) => [k, CELLS]),
    back.map((k) => [0, k]),
  ];
  const places: number[] = [];
  const colours: number[] = [];
  const index: number[] = [];
  for (const edge of edges)
    edge.forEach(([i, j], k) => {
      const [x, z] = [x0 + i * dx, z0 + j * dz];
      const v = places.length / 3;
      // The upper point takes its height from the same array as the land, so no crack shows along
      // the rim. Digging must therefore be done first.
      places.push(x, heights[j * N + i], z, x, -DEPTH, z);
      colours.push(...light(side, 1.3));
      colours.push(...light(mulc(side, 0.6 * (0.85 + 0.15 * Math.sin(0.7 * k))), 1));
      // The first pair of an edge has nothing to join. Edges don't share vertices, so the corners
      // of the block stay sharp.
      if (k) index.push(v - 2, v, v - 1, v - 1, v, v + 1);
    });
  const g = new THREE.BufferGeometry();
  g.setAttribute('position', new THREE.Float32BufferAttribute(places, 3));
  g.setAttribute('color', new THREE.Float32BufferAttribute(colours, 3));
  g.setIndex(index);
  g.computeVertexNormals();
  return new THREE.Mesh(
    g,
    new THREE.MeshStandardMaterial({ vertexColors: true, roughness: 1, side: THREE.DoubleSide }),
  );
}

/** Runs over the road and breaks off at every jump. */
function ribbon(track: StuntTrack, accent: string): THREE.Mesh {
  const places: number[] = [];
  const index: number[] = [];
  // One point is filled again at every step, so its values must be copied out before the next.
  const q = roadPoint();
  // Makes the first point count as the start of a new piece, as nothing lies before it to join.
  let last = -Infinity;
  for (let s = 0; s <= track.lengte; s += RIBBON.step) {
    punt(track, s, q);
    if (q.gat) continue;
    const v = places.length / 3;
    for (const x of [-RIBBON.half, RIBBON.half])
      for (let k = 0; k < 3; k++) places.push(q.p[k] + RIBBON.above * q.u[k] + x * q.r[k]);
    // Joins only points that are one step apart. After 100 m and a gap at 104 and 108, the point
    // at 112 is 12 m on and starts a new piece. Whole steps keep this comparison exact.
    if (s - last <= RIBBON.step) index.push(v - 2, v, v - 1, v - 1, v, v + 1);
    last = s;
  }
  const g = new THREE.BufferGeometry();
  g.setAttribute('position', new THREE.Float32BufferAttribute(places, 3));
  g.setIndex(index);
  const material = new THREE.MeshBasicMaterial({
    color: new THREE.Color(accent).multiplyScalar(1.4),
    side: THREE.DoubleSide,
    transparent: true,
    opacity: 0.85,
    toneMapped: false,
    // Also over zones, which lie on the road in the same way.
    polygonOffset: true,
    polygonOffsetFactor: -4,
    polygonOffsetUnits: -4,
  });
  const o = new THREE.Mesh(g, material);
  o.frustumCulled = false;
  return o;
}

const drawnTrack = (track: StuntTrack): Generator<void, THREE.Group> =>
  tableTrack(track, track.def.kleur, isDarkTheme(track.def.thema));

/** What both models share: the light, and the place on the table. */
function finish(
  def: CircuitDef,
  track: StuntTrack,
  groep: THREE.Group,
  straal: number,
  [radius, glow]: readonly [number, number],
): Maquette {
  const box = boxOf(track);
  const samples = sampleLine(track);
  const path: TrackPath = {
    samples,
    laps: 1,
    parSeconds: def.parSeconds,
    naam: def.naam,
    theme: def.theme,
    totalLength: samples.length * STEP,
    headingPerLap: 0,
    soort: 'stunt',
    id: def.id,
    relief: 1,
  };
  const shine = track.def.kleur ?? ACCENT;
  const dot = makeDot({ radius, glow, trail: 70, colour: '#ffffff', shine });
  // The dot and its trail go in the same group as the road, so they share its coordinates and
  // shift with it.
  groep.add(dot.stip, dot.spoor);
  // Puts the middle of the track at the origin. The outer group keeps its own position free, so
  // whoever turns or moves the model doesn't undo this.
  groep.position.set(-(box.minX + box.maxX) / 2, 0, -(box.minZ + box.maxZ) / 2);
  const all = new THREE.Group();
  all.add(groep);
  return { groep: all, path, theme: themeFor(def.theme), straal, open: true, ...dot };
}

/** The track on a block of its land. */
function* gk214Maquette(def: CircuitDef, track: StuntTrack): Generator<void, Maquette> {
  const thema = track.def.thema ?? 'dag';
  const groep = new THREE.Group();
  const block = yield* layOut(track, boxOf(track));
  yield;
  const table = tableLand(block, track);
  // The order is fixed: findLake reads the heights, digLake changes them, and land and sides are
  // then made from the result. table reads the same array and so follows the digging.
  const lake = findLake(table, thema);
  if (lake) digLake(block, lake);
  yield;
  const land = yield* landOf(block, thema);
  groep.add(land);
  yield;
  groep.add(sidesOf(block, thema));
  yield;
  groep.add(yield* drawnTrack(track));
  yield;
  groep.add(ribbon(track, track.def.kleur ?? ACCENT));
  yield;
  // The festival is extra: when it fails, the fault is reported and the model goes on with what
  // was already added.
  try {
    yield* festival(groep, land, track, table, lake);
  } catch (fault) {
    reportFault('festival of the stunt model', fault);
  }
  yield;
  // Half the longer side: cells of 10 m give 550 m. The corners of the block reach farther than
  // this.
  const straal = (Math.max(block.dx, block.dz) * CELLS) / 2;
  return finish(def, track, groep, straal, [4.5, 40]);
}

/** The track on a plain disc. */
function* s3Maquette(def: CircuitDef, track: StuntTrack): Generator<void, Maquette> {
  const { minX, maxX, minZ, maxZ } = boxOf(track);
  // A track of 880 m gives 1000: a disc with a radius of 620 m, and 500 m as the size that is
  // passed on.
  const size = Math.max(maxX - minX, maxZ - minZ) + 120;
  const floor = new THREE.Mesh(
    new THREE.CircleGeometry(0.62 * size, 64).rotateX(-Math.PI / 2),
    new THREE.MeshStandardMaterial({
      color: own(FLOORS, track.def.thema ?? 'dag'),
      roughness: 0.95,
    }),
  );
  // A little under height 0, so that the floor doesn't flicker through road lying at that height.
  floor.position.set((minX + maxX) / 2, -0.4, (minZ + maxZ) / 2);
  floor.receiveShadow = true;
  const groep = new THREE.Group();
  groep.add(floor, yield* drawnTrack(track));
  return finish(def, track, groep, size / 2, [3.6, 34]);
}

function* build(def: CircuitDef): Generator<void, Maquette> {
  const track = yield* s3BouwVoorMenu(def);
  // The light that drives over it needs some way to go.
  if (!track || track.lengte < 4 * STEP) throw new Error(`${def.id} has no road`);
  yield;
  if (addressValue('mqoud') !== '1') {
    try {
      // Running the steps inside this try lets a fault in any of them end up in the catch. The
      // plain model is then built from scratch with the same track; a fault there goes to the
      // caller.
      return yield* gk214Maquette(def, track);
    } catch (fault) {
      reportFault('v214 maquette', fault);
    }
  }
  return yield* s3Maquette(def, track);
}

/** The model of a stunt track, or null for other circuits. */
export const bouwStuntMaquette = (def: CircuitDef): Generator<void, Maquette> | null =>
  s3Def(def) ? build(def) : null;
