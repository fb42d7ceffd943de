/** Builds the model of a circuit with its land. */
import * as THREE from 'three';
import { reportFault } from '../../core/base/guard';
import { clamp, hex2rgb3, mixc, mulc, V3, type Vec3 } from '../../core/base/math';
import { rng } from '../../core/base/noise';
import { ownValue } from '../../core/base/storage';
import { canvasTex, gloeiKaart } from '../../core/shapes/canvas';
import { geometry, instances } from '../../core/shapes/geometry';
import {
  bol,
  doos,
  kegel,
  leegMesh,
  type MeshData,
  type MeshInstance,
} from '../../core/shapes/mesh';
import { freeTree } from '../../core/shapes/release';
import { maakLandschap, terreinKleur } from '../../track/land/landscape';
import { regionLight } from '../../track/land/regions';
import { BIOOM } from '../../track/model/biomes';
import { KERB_W, ROAD_HALF } from '../../track/model/circuits';
import type { Biome, CircuitDef, Landscape, Theme, TrackPath } from '../../track/model/types';
import { pathOf } from './circuitinfo';
import type { TableCountry } from './tablecountry';

/** One circuit as a model on a table, in metres, its middle at the origin. */
export interface Maquette {
  groep: THREE.Group;
  path: TrackPath;
  theme: Theme;
  /** half the larger side of the block (m) */
  straal: number;
  /** the light that drives laps, its distance (m) and the trail behind it, newest first */
  stip: THREE.Object3D;
  d: number;
  spoor: THREE.Line;
  spoorPos: Float32Array;
  /** the road ends somewhere else than it begins */
  open?: true;
  /** what needs files and comes when the model turns already */
  country?: {
    /** fetches it, as long as it is wanted, and tells how to build it; null when the model stays as it is */
    fetch: (wanted?: () => boolean) => Promise<Generator<void, TableCountry> | null>;
    place: (country: TableCountry) => void;
  };
}

/** What other features do to a model, in this order. */
export interface ModelLayer {
  name: string;
  /** builds a model of its own instead of the usual one, piece by piece; null for other circuits */
  eigen?: (def: CircuitDef) => Generator<void, Maquette> | null;
  /** something more in the usual one, at once or in pieces; world coordinates, inside `m.groep` */
  extras?: (m: Maquette, def: CircuitDef, L: Landscape) => void | Generator<void>;
  /** whether it builds the houses of a circuit, so that the usual ones step back */
  houses?: (def: CircuitDef) => boolean;
}

/** Land around the circuit (m), cells along each side, and how deep the block goes (m). */
const LAND_EDGE = 80;
const CELLS = 110;
const DEPTH = 30;
/** A block of this size (m, half a side) shows roads and trees at this many times their size. */
const FULL_SIZE = 330;
const DETAIL_SCALE = [1.45, 3.2] as const;
/** The trail's points. */
const TRAIL = 60;

const EARTH: Partial<Record<Biome, Vec3>> = { ijs: [0.18, 0.2, 0.24], duin: [0.55, 0.4, 0.26] };
const KERB: readonly Vec3[] = [
  [0.95, 0.95, 0.95],
  [0.9, 0.1, 0.1],
];
const ASPHALT: Vec3 = [0.2, 0.21, 0.24];
/** By night its kerbs shine. */
const LIT = 3;

interface LandBlock {
  x0: number;
  z0: number;
  dx: number;
  dz: number;
  heights: Float64Array;
  /** how far the ground lies under the sea (m); negative on land */
  depth: Float64Array;
  ground: number;
}

/** The ground's heights, and its colours: row by row, since this is the longest part. */
function* buildLand(L: Landscape, theme: Theme, m: MeshData): Generator<void, LandBlock> {
  const n = CELLS;
  const x0 = L.minX - LAND_EDGE;
  const z0 = L.minZ - LAND_EDGE;
  const dx = (L.maxX + LAND_EDGE - x0) / n;
  const dz = (L.maxZ + LAND_EDGE - z0) / n;
  const seaBed = L.zeeNiveau === null ? -Infinity : L.zeeNiveau - 4;
  const heights = new Float64Array((n + 1) ** 2);
  const depth = new Float64Array(heights.length);
  const h = (i: number, j: number): number =>
    heights[Math.max(0, Math.min(n, i)) * (n + 1) + Math.max(0, Math.min(n, j))];
  for (let i = 0; i <= n; i++) {
    for (let j = 0; j <= n; j++) {
      const { y } = L.hoogte(x0 + i * dx, z0 + j * dz);
      heights[i * (n + 1) + j] = Math.max(seaBed, y);
      depth[i * (n + 1) + j] = (L.zeeNiveau ?? y) - y;
    }
    yield;
  }
  for (let i = 0; i <= n; i++) {
    for (let j = 0; j <= n; j++) {
      const y = h(i, j);
      const hx = h(i + 1, j) - h(i - 1, j);
      const hz = h(i, j + 1) - h(i, j - 1);
      const x = x0 + i * dx;
      const z = z0 + j * dz;
      const steep = Math.min(1.5, Math.hypot(hx, hz) / (2 * dx));
      m.p.push(x, y, z);
      m.n.push(...V3.norm([-hx / (2 * dx), 1, -hz / (2 * dz)]));
      m.c.push(...terreinKleur(L, theme, x, z, y, steep));
      if (i === n || j === n) continue;
      const a = i * (n + 1) + j;
      m.i.push(a, a + n + 2, a + n + 1, a, a + 1, a + n + 2);
    }
    yield;
  }
  return { x0, z0, dx, dz, heights, depth, ground: Math.min(...heights) - DEPTH };
}

/** The cut sides of the block, in layers of earth. */
function buildSides(b: LandBlock, m: MeshData, earth: Vec3): void {
  const n = CELLS;
  const point = (i: number, j: number): Vec3 => [
    b.x0 + i * b.dx,
    b.heights[i * (n + 1) + j],
    b.z0 + j * b.dz,
  ];
  const edge: Vec3[] = [];
  for (let k = 0; k < n; k++) edge.push(point(k, 0));
  for (let k = 0; k < n; k++) edge.push(point(n, k));
  for (let k = n; k > 0; k--) edge.push(point(k, n));
  for (let k = n; k > 0; k--) edge.push(point(0, k));
  const cx = b.x0 + (n * b.dx) / 2;
  const cz = b.z0 + (n * b.dz) / 2;
  const layers = [1.2, 0.72, 0.95, 0.5];
  edge.forEach((p, k) => {
    const q = edge[(k + 1) % edge.length];
    const langsX = Math.abs(q[0] - p[0]) > Math.abs(q[2] - p[2]);
    const nrm: Vec3 = langsX ? [0, 0, Math.sign(p[2] - cz)] : [Math.sign(p[0] - cx), 0, 0];
    for (let low = 0; low < layers.length; low++) {
      // The topsoil follows the ground; deeper layers lie ever flatter.
      const height = (top: number, t: number): number => top + (b.ground - top) * t ** 0.8;
      const t0 = low / layers.length;
      const t1 = (low + 1) / layers.length;
      const basis = m.p.length / 3;
      m.p.push(p[0], height(p[1], t0), p[2], q[0], height(q[1], t0), q[2]);
      m.p.push(q[0], height(q[1], t1), q[2], p[0], height(p[1], t1), p[2]);
      for (let v = 0; v < 4; v++) {
        m.n.push(...nrm);
        m.c.push(...mulc(earth, layers[low]));
      }
      m.i.push(basis, basis + 1, basis + 2, basis, basis + 2, basis + 3);
    }
  });
}

const SHALLOW: Vec3 = [0.24, 0.62, 0.66];
const DEEP_SEA: Vec3 = [0.04, 0.17, 0.36];
const ICE_SEA: Vec3 = [0.62, 0.78, 0.88];

/** The sea: light over the shallows, dark farther out, and a block of water down to the ground. */
function buildModelSea(b: LandBlock, sea: number, biome: Biome): THREE.Mesh {
  const m = leegMesh();
  const n = CELLS;
  const y = sea - 0.8;
  const depth = biome === 'ijs' ? ICE_SEA : DEEP_SEA;
  const shallow = biome === 'ijs' ? SNOW : SHALLOW;
  const colour = (d: number): Vec3 => mixc(shallow, depth, Math.min(1, Math.max(0, d) / 14) ** 0.6);
  // A hair inside the earth's sides, so that the two don't flicker.
  const in_ = (k: number): number => Math.min(n - 0.2, Math.max(0.2, k));
  for (let i = 0; i <= n; i++) {
    for (let j = 0; j <= n; j++) {
      const k = i * (n + 1) + j;
      m.p.push(b.x0 + in_(i) * b.dx, y, b.z0 + in_(j) * b.dz);
      m.n.push(0, 1, 0);
      m.c.push(...colour(b.depth[k]));
      const corners = [k, k + 1, k + n + 1, k + n + 2];
      if (i === n || j === n || corners.every((h) => b.depth[h] < -1)) continue;
      m.i.push(k, k + n + 2, k + n + 1, k, k + 1, k + n + 2);
    }
  }
  return new THREE.Mesh(
    geometry(m),
    new THREE.MeshStandardMaterial({
      vertexColors: true,
      roughness: 0.18,
      metalness: 0.1,
      transparent: true,
      opacity: 0.92,
    }),
  );
}

/** Half the road with its kerbs, as it is drawn (m). */
const roadHalf = (large: number): number => (ROAD_HALF + 1.7 * KERB_W) * large;

/** Three strips: kerb, asphalt, kerb; the first stretch is the chequered start line. */
function buildRoadStrips(path: TrackPath, large: number, night: boolean): MeshData {
  const m = leegMesh();
  const half = ROAD_HALF * large;
  const stripe = Math.round(2.6 * large);
  const kerbs = roadHalf(large);
  const across = [-kerbs, -half, half, kerbs];
  const { samples } = path;
  for (let i = 0; i < samples.length; i++) {
    const kerb = mulc(KERB[Math.floor(i / stripe) % 2], night ? LIT : 1);
    const track = i < 3 ? mulc([1, 1, 1], i === 1 ? 0.95 : 0.05) : ASPHALT;
    for (let strip = 0; strip < 3; strip++) {
      const basis = m.p.length / 3;
      for (const [s, d] of [
        [samples[i], strip + 1],
        [samples[i], strip],
        [samples[(i + 1) % samples.length], strip],
        [samples[(i + 1) % samples.length], strip + 1],
      ] as const) {
        const v = across[d];
        const strength = d === 0 || d === 3 ? 0.75 : 0.6;
        m.p.push(s.x + s.right[0] * v, s.y + strength, s.z + s.right[2] * v);
        m.n.push(0, 1, 0);
        m.c.push(...(strip === 1 ? track : kerb));
      }
      m.i.push(basis, basis + 1, basis + 2, basis, basis + 2, basis + 3);
    }
  }
  return m;
}

const SNOW: Vec3 = [0.87, 0.91, 0.95];

/** A tree as one sees it from a table's height. */
export function treeShape(biome: Biome): MeshData {
  const m = leegMesh();
  const trunk: Vec3 = [0.3, 0.2, 0.13];
  doos(m, -0.45, -1, -0.45, 0.45, 3, 0.45, trunk);
  if (biome === 'kust' || biome === 'boer') {
    bol(m, 0, 6.2, 0, 3.5, 3.7, 3.5, [0.31, 0.48, 0.2], 8, 6);
    bol(m, 1.4, 7.9, 0.5, 2.2, 2.3, 2.2, [0.42, 0.6, 0.25], 7, 5);
  } else if (biome === 'duin' || biome === 'mexico') {
    bol(m, 0, 4.4, 0, 3.4, 1.9, 3.4, [0.5, 0.55, 0.25], 8, 5);
  } else {
    const needle: Vec3 = biome === 'ijs' ? [0.3, 0.42, 0.42] : [0.15, 0.35, 0.2];
    const top = biome === 'ijs' ? SNOW : mixc(needle, [0.45, 0.62, 0.3], 0.45);
    kegel(m, 0, 1.6, 0, 3.4, 5.6, needle, 8);
    kegel(m, 0, 4.4, 0, 2.7, 4.9, mixc(needle, top, 0.45), 8);
    kegel(m, 0, 7, 0, 1.8, 4.4, top, 8);
  }
  m.glad = 50;
  return m;
}

/** Trees, or in a city buildings, where the road leaves room. The order of the draws counts. */
function scatterModels(
  def: CircuitDef,
  L: Landscape,
  night: boolean,
  large: number,
  /** somebody else builds the houses */
  built: boolean,
): { group: THREE.Object3D; trees: readonly MeshInstance[] } {
  const group = new THREE.Group();
  const r = rng(def.id.length * 31 + 5);
  const trees: MeshInstance[] = [];
  const houses: (MeshInstance & { h: number })[] = [];
  for (let k = 0; k < 900; k++) {
    const x = L.minX - LAND_EDGE + r() * (L.maxX - L.minX + 2 * LAND_EDGE);
    const z = L.minZ - LAND_EDGE + r() * (L.maxZ - L.minZ + 2 * LAND_EDGE);
    const { d, y } = L.hoogte(x, z);
    if (d < 18 || (L.zeeNiveau !== null && y < L.zeeNiveau + 1)) continue;
    if (L.bioom === 'stad') {
      if (!built && d > 30 && r() < 0.35) houses.push({ x, y, z, h: 8 + 30 * r() });
    } else if (r() < (L.bioom === 'duin' ? 0.08 : 0.7)) {
      const scale = large * (0.7 + 0.8 * r());
      const light = 0.82 + 0.18 * (((x * 7 + z * 13) % 5) / 5);
      trees.push({ x, y, z, scale, rot: x, tint: [light, light, light] });
    }
  }
  if (trees.length) {
    const mat = new THREE.MeshStandardMaterial({ vertexColors: true, roughness: 0.85 });
    group.add(instances(geometry(treeShape(L.bioom)), mat, trees));
  }
  if (houses.length) group.add(buildHouses(houses, night, large));
  return { group, trees };
}

const FACADES: readonly Vec3[] = ['#e7dccb', '#d6c7b0', '#f2ece2', '#cdbfa8', '#e9d3b5'].map(
  hex2rgb3,
);

let windows: THREE.Texture | undefined;

/** Rows of windows; by night some are lit. */
function windowPicture(): THREE.Texture {
  windows ??= canvasTex(64, 128, (ctx, w, h) => {
    ctx.fillStyle = '#05070f';
    ctx.fillRect(0, 0, w, h);
    const r = rng(868);
    for (let y = 8; y < h - 16; y += 24)
      for (let x = 8; x < w - 8; x += 18) {
        const on = r();
        ctx.fillStyle = on > 0.5 ? `rgba(255,${170 + 60 * on},110,${on})` : '#10162a';
        ctx.fillRect(x, y, 12, 13);
      }
  });
  return windows;
}

export function buildHouses(
  houses: readonly (MeshInstance & { h: number })[],
  night: boolean,
  large: number,
): THREE.Object3D {
  const width = 11 * large;
  const geo = new THREE.BoxGeometry(width, 1, width).translate(0, 0.5, 0);
  const roof = new THREE.MeshStandardMaterial({ roughness: 0.7 });
  const wall = roof.clone();
  if (night) {
    wall.emissive.set('#ffffff');
    wall.emissiveMap = windowPicture();
    wall.emissiveIntensity = 0.8;
  }
  const im = instances(geo, roof, houses);
  im.material = [wall, wall, roof, roof, wall, wall];
  const stand = new THREE.Matrix4();
  const colour = new THREE.Color();
  houses.forEach(({ x, y, z, h }, nr) => {
    im.setMatrixAt(nr, stand.makeScale(1, h * large, 1).setPosition(x, y - 2, z));
    const [r, g, b] = night ? [0.31, 0.33, 0.42] : FACADES[nr % FACADES.length];
    im.setColorAt(nr, colour.setRGB(r, g, b, THREE.SRGBColorSpace));
  });
  return im;
}

function buildStartMark(path: TrackPath): THREE.Mesh {
  const m = leegMesh();
  const orange: Vec3 = [1, 0.36, 0.05];
  const out = ROAD_HALF + 2;
  for (const side of [-out, out]) doos(m, side - 0.8, -4, -0.8, side + 0.8, 9, 0.8, orange);
  doos(m, -out - 1, 8.4, -0.9, out + 1, 11, 0.9, orange);
  const mat = new THREE.MeshStandardMaterial({
    vertexColors: true,
    emissive: '#ff5500',
    emissiveIntensity: 0.4,
  });
  const gantry = new THREE.Mesh(geometry(m), mat);
  const s = path.samples[0];
  gantry.position.set(s.x, s.y, s.z);
  gantry.rotation.y = Math.PI / 2 - s.heading;
  gantry.castShadow = true;
  return gantry;
}

interface DotLook {
  /** m */
  radius: number;
  glow: number;
  /** points of the trail */
  trail: number;
  colour: string;
  shine: string;
}

const ORANGE: DotLook = {
  radius: 3.2,
  glow: 34,
  trail: TRAIL,
  colour: '#ffd9a0',
  shine: '#ff7a1a',
};

/** The light that drives laps, and its trail. */
export function makeDot(look = ORANGE): Pick<Maquette, 'stip' | 'spoor' | 'spoorPos' | 'd'> {
  const stip = new THREE.Mesh(
    new THREE.SphereGeometry(look.radius, 16, 12),
    new THREE.MeshBasicMaterial({ color: look.colour }),
  );
  const glow = new THREE.Sprite(
    new THREE.SpriteMaterial({
      map: gloeiKaart(),
      color: look.shine,
      blending: THREE.AdditiveBlending,
      depthWrite: false,
    }),
  );
  glow.scale.setScalar(look.glow);
  stip.add(glow);
  const spoorPos = new Float32Array(look.trail * 3);
  const colours = new Float32Array(look.trail * 3);
  const shine = hex2rgb3(look.shine);
  for (let i = 0; i < look.trail; i++) colours.set(mulc(shine, 1 - i / look.trail), i * 3);
  const geo = new THREE.BufferGeometry();
  geo.setAttribute('position', new THREE.BufferAttribute(spoorPos, 3));
  geo.setAttribute('color', new THREE.BufferAttribute(colours, 3));
  const spoor = new THREE.Line(
    geo,
    new THREE.LineBasicMaterial({
      vertexColors: true,
      blending: THREE.AdditiveBlending,
      depthWrite: false,
    }),
  );
  spoor.frustumCulled = false;
  return { stip, spoor, spoorPos, d: 0 };
}

function takeAway(part: THREE.Object3D): void {
  part.removeFromParent();
  freeTree(part);
}

/** Builds a circuit's model piece by piece, so that the picker never stands still. */
export function* bouwMaquette(
  def: CircuitDef,
  layers: readonly ModelLayer[],
): Generator<void, Maquette> {
  for (const { eigen } of layers) {
    const own = eigen?.(def);
    if (own) return yield* own;
  }
  const path = pathOf(def);
  yield;
  const theme = regionLight(def);
  const biome = ownValue(BIOOM, def.id) ?? 'bos';
  const L = maakLandschap(path, biome);
  yield;

  const groep = new THREE.Group();
  const land = leegMesh();
  const block = yield* buildLand(L, theme, land);
  buildSides(block, land, EARTH[biome] ?? [0.3, 0.22, 0.16]);
  const ground = new THREE.Mesh(
    geometry(land),
    new THREE.MeshStandardMaterial({
      vertexColors: true,
      roughness: 0.92,
      side: THREE.DoubleSide,
    }),
  );
  ground.receiveShadow = true;
  ground.castShadow = true;
  groep.add(ground);
  yield;

  const width = CELLS * block.dx;
  const long = CELLS * block.dz;
  const straal = Math.max(width, long) / 2;
  const large = clamp(straal / FULL_SIZE, ...DETAIL_SCALE);
  const cx = block.x0 + width / 2;
  const cz = block.z0 + long / 2;
  if (L.zeeNiveau !== null) {
    const sea = buildModelSea(block, L.zeeNiveau, biome);
    sea.receiveShadow = true;
    sea.renderOrder = 1;
    groep.add(sea);
    yield;
  }

  const night = theme.sterren > 0.3;
  const road = new THREE.Mesh(
    geometry(buildRoadStrips(path, large, night)),
    new THREE.MeshStandardMaterial({
      vertexColors: true,
      roughness: 0.6,
      metalness: 0.05,
      side: THREE.DoubleSide,
      polygonOffset: true,
      polygonOffsetFactor: -2,
      polygonOffsetUnits: -2,
    }),
  );
  road.receiveShadow = true;
  const gantry = buildStartMark(path);
  gantry.scale.setScalar(large);
  groep.add(road, gantry);
  yield;
  const built = layers.some(({ houses }) => houses?.(def));
  const scattered = scatterModels(def, L, night, large, built);
  groep.add(scattered.group);
  yield;

  const dot = makeDot();
  dot.stip.scale.setScalar(large / DETAIL_SCALE[0]);
  groep.add(dot.stip, dot.spoor);
  const m: Maquette = { groep, path, theme, straal, ...dot };
  const edge = [block.x0, block.z0, block.x0 + width, block.z0 + long] as const;
  const bare = { def, path, L, edge, large, road: roadHalf(large), trees: scattered.trees };
  // A city's own houses leave no room for others.
  if (!built) {
    let last: TableCountry | undefined;
    m.country = {
      fetch: async (wanted) => (await import('./tablecountry')).fetchCountry(bare, wanted, last),
      place(country) {
        if (last) takeAway(last.group);
        if (country.wooded) takeAway(scattered.group);
        groep.add(country.group);
        last = country;
      },
    };
  }
  for (const { name, extras } of layers) {
    try {
      const work = extras?.(m, def, L);
      if (work) yield* work;
    } catch (fault) {
      reportFault(`${name} of a circuit model`, fault);
    }
    yield;
  }
  groep.position.set(-cx, -(block.ground + DEPTH), -cz);
  // The group turns about the table's middle, so it stands in one that lies there.
  const table = new THREE.Group();
  table.add(groep);
  return { ...m, groep: table };
}
