/** The field inside the stands: a lake, a ferris wheel, hills with woods, rocks and ponds. */
import * as THREE from 'three';
import { smooth01, type Vec3 } from '../../core/base/math';
import { fbm, rng } from '../../core/base/noise';
import { gk199LichtMob } from '../../core/base/quality';
import { LAND_ORDER, WATER_ORDER } from '../../core/picture/backdrop';
import { decorAnim } from '../../core/picture/engine';
import { gloeiKaart } from '../../core/shapes/canvas';
import { landOf } from '../../stunt/world/land/lands';
import { drawTrees, type StuntTree } from '../../stunt/world/land/woods';
import { foto, S3TEX } from '../../stunt/world/surfaces/photos';
import { waterMateriaal } from '../../track/land/water';
import type { Build } from '../../world/base/types';
import { modelExists } from '../../world/models/merged';
import { asModels } from '../../world/models/people';
import { FLOOR_SIZE } from './land';
import { type StadiumWorld, toRoad } from './survey';

/**
 * Themes that aren't listed take the blue that `planLake` falls back on.
 */
const WATER: Readonly<Record<string, string>> = {
  ijs: '#bfe3ff',
  zand: '#1aa6b7',
  nacht: '#0b2a5b',
  avond: '#3a3f7a',
};

function lakeMaterial(color: string, { thema, low, theme }: StadiumWorld): THREE.Material {
  const ice = thema === 'ijs';
  if (ice) return new THREE.MeshStandardMaterial({ color, roughness: 0.12, metalness: 0.5 });
  if (!low) return waterMateriaal(color);
  // Without a sky to mirror, it takes some of the air's colour.
  const water = new THREE.Color(color).lerp(new THREE.Color(...theme.fogCol), 0.16);
  // The water glows with 0.4 of its own colour, so that it doesn't go black where little light
  // falls on it.
  return new THREE.MeshLambertMaterial({ color: water, emissive: water, emissiveIntensity: 0.4 });
}

/** A disc of water with its shore. On the ice it's frozen. */
function pool(w: StadiumWorld, x: number, z: number, r: number, colour: string): void {
  const { groep, thema, ground } = w;
  const water = new THREE.Mesh(
    new THREE.CircleGeometry(r, 48).rotateX(-Math.PI / 2),
    lakeMaterial(colour, w),
  );
  // The shore lies 5 cm above the water and overlaps its rim by 0.2 m, which hides the edge of the
  // disc and keeps the two from flickering in one plane.
  water.position.set(x, ground + 0.2, z);
  water.renderOrder = WATER_ORDER;
  const shore = new THREE.Mesh(
    new THREE.RingGeometry(r - 0.2, r + 3, 48).rotateX(-Math.PI / 2),
    new THREE.MeshLambertMaterial({ color: thema === 'ijs' ? '#ffffff' : '#e8d7a8' }),
  );
  shore.position.set(x, ground + 0.25, z);
  groep.add(water, shore);
}

/** The middle of the field is free: as large a lake as the road leaves room for. */
export function planLake(w: StadiumWorld): Build | undefined {
  const { L, room, thema } = w;
  const free = (r: number): boolean =>
    [...Array(16).keys()].every((k) => {
      const a = (2 * Math.PI * k) / 16;
      return toRoad(w, L.cx + r * Math.cos(a), L.cz + r * Math.sin(a)) >= 12;
    });
  // Sizes go from 140 m down to 40 m, and the first that fits ends the loop, which relies on
  // `w.lake` being 0 at the start. The circle at half the radius is tested as well, because the
  // road could cross the inside without touching the rim: for 140 m, also 70 m.
  for (let r = 140; r >= 40 && !w.lake; r -= 10) if (free(r) && free(r / 2)) w.lake = r;
  if (!w.lake) return undefined;
  room.claim({ x: L.cx, z: L.cz }, w.lake + 8);
  return () => {
    pool(w, L.cx, L.cz, w.lake, WATER[thema] ?? '#1f78c8');
    if (!w.low && thema !== 'ijs') fountain(w);
  };
}

function fountain({ groep, L, ground, night, accent, r }: StadiumWorld): void {
  // A drop keeps its direction, its strength from 0.6 to 1 and its place in the cycle, so that the
  // drops don't rise all at once.
  const drops = Array.from({ length: 90 }, () => ({ a: 6.283 * r(), v: 0.6 + 0.4 * r(), f: r() }));
  const place = new THREE.BufferAttribute(new Float32Array(3 * drops.length), 3);
  const geo = new THREE.BufferGeometry();
  geo.setAttribute('position', place);
  const water = new THREE.Points(
    geo,
    new THREE.PointsMaterial({
      map: gloeiKaart(),
      size: 1.8,
      color: night ? accent : '#e0f2fe',
      opacity: 0.8,
      transparent: true,
      depthWrite: false,
      blending: night ? THREE.AdditiveBlending : THREE.NormalBlending,
    }),
  );
  // The positions are still zero when the points are made and move afterwards, so bounds worked
  // out from them would be wrong and the fountain could vanish while in view.
  water.frustumCulled = false;
  groep.add(water);
  decorAnim.push(function fountainPlays(t) {
    drops.forEach(({ a, v, f }, k) => {
      // `u` runs from 0 to 1 over a flight and starts again. The height 4u(1 - u) peaks halfway,
      // so a drop of strength 1 climbs 22 m and comes down 9 m out, and one of 0.6 climbs 13.2 m
      // and lands at 5.4 m.
      const u = (0.55 * t + f) % 1;
      place.setXYZ(
        k,
        L.cx + 9 * v * u * Math.cos(a),
        ground + 22 * v * 4 * u * (1 - u),
        L.cz + 9 * v * u * Math.sin(a),
      );
    });
    place.needsUpdate = true;
  });
}

/** A free round place on the field, clear of the road and of all that stands. */
export function findPlace(
  w: StadiumWorld,
  r: () => number,
  radius: number,
  fromRoad: number,
  tries = 80,
): { x: number; z: number } | null {
  const { L, ring, room } = w;
  for (let k = 0; k < tries; k++) {
    const a = 6.283 * r();
    // With a ring of 300 m, d falls between 78 and 247 m. For a radius of 38 m what lies beyond
    // 238 m is then refused, so that 24 m stay free before the ring.
    const d = (0.3 + 0.65 * r()) * (ring - 40);
    const spot = { x: L.cx + d * Math.cos(a), z: L.cz + d * Math.sin(a) };
    if (d > ring - 24 - radius || !room.isFree(spot, radius)) continue;
    if (toRoad(w, spot.x, spot.z, fromRoad + 20) >= fromRoad) return spot;
  }
  // Running out of tries is a normal outcome on a full field; callers leave the thing out.
  return null;
}

/** The ferris wheel turns its side to the middle of the field. */
export function planStadiumWheel(w: StadiumWorld): undefined {
  const { L, room, guests, ground } = w;
  const spot = modelExists('w_reuzenrad') && findPlace(w, rng(w.def.id.length * 61 + 7), 24, 48);
  if (!spot) return;
  room.claim(spot, 26);
  const rot = Math.atan2(L.cx - spot.x, L.cz - spot.z);
  guests.models.push(...asModels(['w_reuzenrad'], [{ ...spot, y: ground, rot }], 62));
}

/**
 * Grid step of the hills (m), used for the stored heights, for `w.hill` and for the mesh, which
 * must agree.
 */
const SPACING = 8;
/** A terrace is so high, and rises in the last part of its depth (m). */
const TERRACE = 6;

/** Where the field is a photographed lawn; its picture is dark, so the land's tint lies over it. */
const hasLawn = (thema: string): boolean => thema === 'dag' || thema === 'avond';

const GROUND: Readonly<Record<string, Vec3>> = { zand: [0.9, 0.63, 0.3], ijs: [1.23, 1.32, 1.41] };
const ROCK: Readonly<Record<string, Vec3>> = { zand: [0.68, 0.3, 0.12], ijs: [0.6, 0.7, 0.83] };

/** Hills with terraces, wherever nothing stands and the road is far. */
export function planHills(w: StadiumWorld): Build | undefined {
  const { L, ring, room, def, thema, ground } = w;
  // At night `w.hill` is left as it was.
  if (thema === 'nacht') return undefined;
  const seed = 13 * def.id.length + 5;
  // Height over the ground at a point. It reads the room as claimed so far, so whatever needs
  // level ground must claim it before `planHills` runs; a later claim flattens nothing.
  const height = (x: number, z: number): number => {
    const d = Math.min(96, L.idx(x, z, 96).d);
    const from = Math.hypot(x - L.cx, z - L.cz);
    // The hills swell between 42 and 90 m from the road and die out between 95 and 50 m before the
    // ring. Claimed ground within 10 m makes them flat, within 30 m it leaves 35 percent.
    let m = smooth01(42, 90, d) * (1 - smooth01(ring - 95, ring - 50, from));
    if (m <= 0.001 || !room.isFree({ x, z }, 10)) return 0;
    if (!room.isFree({ x, z }, 30)) m *= 0.35;
    const hill = smooth01(0.44, 0.7, fbm(x / 230 + 3.1, z / 230 - 1.7, seed, 4));
    const raw = (34 * hill + 7 * hill * fbm(x / 70, z / 70, seed + 7, 3)) / TERRACE;
    // A terrace is level for 0.7 of its depth and climbs in the rest. A raw 2.5 stays at 12 m; a
    // raw 2.85 is halfway up the next rise, at 15 m.
    const step = Math.floor(raw);
    const terraced = TERRACE * (step + smooth01(0.7, 1, raw - step));
    // The cap follows the distance to the road, so that no terrace stands up steeply beside it: at
    // most 7.5 m high at 42 m away.
    return Math.min(terraced * m, Math.max(0, 0.75 * (d - 32)));
  };
  const n = Math.ceil((2 * ring) / SPACING) + 1;
  const [x0, z0] = [L.cx - ring, L.cz - ring];
  const H = Float32Array.from({ length: n * n }, (_, k) =>
    height(x0 + SPACING * (k % n), z0 + SPACING * Math.floor(k / n)),
  );
  // Heights between grid points are blended from the four corners around them, so things stand
  // close to the drawn slope. Halfway between corners of 6 and 12 m it gives 9 m; outside the grid
  // it gives 0.
  w.hill = (x, z) => {
    const [fx, fz] = [(x - x0) / SPACING, (z - z0) / SPACING];
    const [i, j] = [Math.floor(fx), Math.floor(fz)];
    if (i < 0 || j < 0 || i >= n - 1 || j >= n - 1) return 0;
    const [u, v] = [fx - i, fz - j];
    const k = j * n + i;
    return (H[k] * (1 - u) + H[k + 1] * u) * (1 - v) + (H[k + n] * (1 - u) + H[k + n + 1] * u) * v;
  };
  return () => layHills(w, H, n, [x0, z0], seed, ground);
}

function layHills(
  { groep, thema }: StadiumWorld,
  H: Float32Array,
  n: number,
  [x0, z0]: readonly [number, number],
  seed: number,
  ground: number,
): void {
  const lawn = hasLawn(thema);
  const map = lawn ? foto('gras') : null;
  const flat = lawn ? landOf(thema).tint : (GROUND[thema] ?? GROUND.zand);
  const mean = new THREE.Color().setRGB(...S3TEX.gras.mean, THREE.SRGBColorSpace).toArray();
  // On a lawn the vertex colour is multiplied by the grass picture. Dividing by the picture's mean
  // colour cancels that on average, so that steep slopes look like rock and not like dark grass.
  const rock = (ROCK[thema] ?? [0.39, 0.345, 0.255]).map((c, q) => (lawn ? c / mean[q] : c));
  // From grid point to vertex number. Neighbouring cells share their vertices through it, and
  // points that no drawn cell uses never become one.
  const number = new Map<number, number>();
  const p: number[] = [];
  const c: number[] = [];
  const uv: number[] = [];
  const nrm: number[] = [];
  const index: number[] = [];
  const at = (i: number, j: number): number =>
    H[Math.max(0, Math.min(n - 1, j)) * n + Math.max(0, Math.min(n - 1, i))];
  const corner = (i: number, j: number): number => {
    const k = j * n + i;
    const known = number.get(k);
    if (known !== undefined) return known;
    const [x, z] = [x0 + SPACING * i, z0 + SPACING * j];
    // The slope comes from the neighbours on both sides, 16 m apart. A rise of 6 m per step gives
    // (-12, 16) before scaling, so an upward part of 0.8; rock starts to show below 0.85 and is
    // full at 0.55.
    const normal = new THREE.Vector3(
      at(i - 1, j) - at(i + 1, j),
      2 * SPACING,
      at(i, j - 1) - at(i, j + 1),
    ).normalize();
    const steep = 1 - smooth01(0.55, 0.85, normal.y);
    const light = 0.85 + 0.3 * fbm(x / 40, z / 40, seed + 3, 2);
    // Sunk by 0.15 m, so that the outer rim, where the height is 0, dips under ground level and
    // shows no edge.
    p.push(x, ground + H[k] - 0.15, z);
    nrm.push(normal.x, normal.y, normal.z);
    uv.push(x / 6, z / 6);
    for (let q = 0; q < 3; q++) c.push((flat[q] + (rock[q] - flat[q]) * steep) * light);
    number.set(k, p.length / 3 - 1);
    return p.length / 3 - 1;
  };
  for (let j = 0; j + 1 < n; j++)
    for (let i = 0; i + 1 < n; i++) {
      // Cells that are level or nearly so are left out, and the floor shows there instead.
      if (Math.max(at(i, j), at(i + 1, j), at(i, j + 1), at(i + 1, j + 1)) < 0.3) continue;
      const [a, b, d, e] = [corner(i, j), corner(i + 1, j), corner(i, j + 1), corner(i + 1, j + 1)];
      // This order of corners makes both triangles face up; turned round, they would be culled
      // from above.
      index.push(a, d, b, b, d, e);
    }
  if (index.length === 0) return;
  const geo = new THREE.BufferGeometry();
  geo.setAttribute('position', new THREE.Float32BufferAttribute(p, 3));
  geo.setAttribute('normal', new THREE.Float32BufferAttribute(nrm, 3));
  geo.setAttribute('color', new THREE.Float32BufferAttribute(c, 3));
  geo.setAttribute('uv', new THREE.Float32BufferAttribute(uv, 2));
  geo.setIndex(index);
  const hills = new THREE.Mesh(geo, new THREE.MeshLambertMaterial({ map, vertexColors: true }));
  hills.receiveShadow = true;
  hills.renderOrder = LAND_ORDER;
  groep.add(hills);
}

/** A photographed lawn in place of striped turf, with large lighter and darker patches. */
export function layLawn({ thema, floor }: StadiumWorld): void {
  if (!floor || !hasLawn(thema)) return;
  const map = foto('gras', FLOOR_SIZE / 5);
  const material = new THREE.MeshLambertMaterial({ map });
  material.color.setRGB(...landOf(thema).tint);
  // One never comes nearer than the road, far above it: two large sizes of the picture, turned and
  // mixed in patches, so that no repeat shows.
  material.onBeforeCompile = (shader) => {
    // `patches` runs from 0 to 1 and steers both the mix of the two sizes, 35 to 65 percent of the
    // wide one, and the brightness, 0.78 to 1.22. The wide sample is about 3.4 times as large and
    // turned by some 37 degrees, so the repeats don't line up.
    shader.fragmentShader = shader.fragmentShader.replace(
      '#include <map_fragment>',
      /* glsl */ `
vec2 m = vMapUv;
vec3 near = texture2D(map, 0.23 * m).rgb;
vec3 wide = texture2D(map, 0.067 * mat2(0.8, 0.6, -0.6, 0.8) * m + vec2(0.31, 0.17)).rgb;
float patches = 0.5 + 0.25 * sin(0.19 * m.x + 2.0 * sin(0.13 * m.y)) + 0.25 * sin(0.23 * m.y + 1.7 * sin(0.17 * m.x));
vec3 lawn = mix(near, wide, 0.35 + 0.3 * patches) * (0.78 + 0.44 * patches);
diffuseColor.rgb *= mix(lawn, lawn * vec3(1.08, 1.0, 0.72), 0.45 * smoothstep(0.55, 0.85, patches));`,
    );
  };
  // Three.js reuses compiled programs by this key. The text put into the shader is fixed, so one
  // fixed key will do; if it came to depend on a setting, the key would have to as well.
  material.customProgramCacheKey = () => 'stadium lawn';
  floor.material = material;
}

/** Tints of the trees by the light that the track lies in. */
const TINTS: Readonly<Record<string, readonly Vec3[]>> = {
  avond: [
    [1.45, 0.72, 0.3],
    [1.3, 0.9, 0.35],
    [1.2, 0.45, 0.25],
    [0.9, 1, 0.5],
  ],
  zand: [[1.1, 1, 0.6]],
  ijs: [[1.3, 1.35, 1.45]],
};
const GREENS: readonly Vec3[] = [
  [0.85, 1.05, 0.7],
  [1, 1.1, 0.6],
  [1.25, 1.05, 0.45],
  [0.8, 1, 0.75],
];

/**
 * The limit is checked between clumps and not within them. A clump tries 3 to 8 trees, so the
 * count can end up to 7 above it.
 */
const TREES = { low: 110, phone: 180, full: 520 };

/** Clumps of trees on the field, more of them on its hills. */
export function planTrees(w: StadiumWorld): Build | undefined {
  const { L, ring, room, thema, low, ground, hill } = w;
  const keys = [...new Set(landOf(thema).woods)].filter(modelExists);
  if (keys.length === 0) return undefined;
  const r = rng(w.def.id.length * 211 + 41);
  const tints = TINTS[thema] ?? GREENS;
  const most = low ? TREES.low : gk199LichtMob() ? TREES.phone : TREES.full;
  const trees: StuntTree[] = [];
  for (let k = 0; k < 8 * most && trees.length < most; k++) {
    const [cx, cz] = [L.cx + (2 * r() - 1) * ring, L.cz + (2 * r() - 1) * ring];
    // Three out of four clumps on low ground are dropped, which gathers the woods on the hills.
    // `planHills` has to come first, or this reads the earlier heights.
    if (hill(cx, cz) < 2.5 && r() > 0.25) continue;
    for (let n = 3 + Math.floor(6 * r()); n > 0; n--) {
      const [x, z] = [cx + 16 * (r() - 0.5), cz + 16 * (r() - 0.5)];
      const [key, height, rot] = [keys[Math.floor(r() * keys.length)], 9 + 6 * r(), 6.28 * r()];
      const tint = tints[Math.floor(r() * tints.length)];
      if (Math.hypot(x - L.cx, z - L.cz) > ring - 22 || toRoad(w, x, z) < 14) continue;
      if (!room.isFree({ x, z }, 2)) continue;
      // Sunk by 0.3 m, so that the foot of a trunk doesn't float on a slope. Trees claim no room,
      // so a thing planned later may land among them.
      trees.push({ key, x, y: ground + hill(x, z) - 0.3, z, rot, height, tint });
    }
  }
  return () => drawTrees(w.engine, w.groep, keys, trees);
}

/** Rocks lie about where little grows. */
export function planStadiumRocks(w: StadiumWorld): undefined {
  const { thema, guests, ground, hill, low } = w;
  if (!['zand', 'ijs', 'avond'].includes(thema)) return;
  const r = rng(w.def.id.length * 17 + 3);
  const keys = landOf(thema).rocks.filter(modelExists);
  for (let k = low ? 25 : 70; k > 0; k--) {
    const spot = findPlace(w, r, 2, 14, 4);
    // Size and turn are drawn before the spot is checked, so a failed search costs the same two
    // draws here as a successful one.
    const [size, rot] = [0.6 + 1.8 * r(), 6.28 * r()];
    if (!spot || keys.length === 0) continue;
    const y = ground + hill(spot.x, spot.z) - 0.3;
    guests.models.push(...asModels(keys, [{ ...spot, y, rot, scale: size, k }], 2.4, false));
  }
}

/** Small ponds on the level parts. */
export function planPonds(w: StadiumWorld): Build | undefined {
  const r = rng(w.def.id.length * 307 + 11);
  const found: { x: number; z: number; r: number }[] = [];
  for (let k = 0; k < 3; k++) {
    const size = 12 + 12 * r();
    // The 3 m extra is the width of the shore that `pool` lays around the water. Claiming the spot
    // at once keeps a following pond, and hills planned afterwards, off it.
    const spot = findPlace(w, r, size + 3, size + 30);
    if (!spot) continue;
    w.room.claim(spot, size + 5);
    found.push({ ...spot, r: size });
  }
  const colour = w.thema === 'ijs' ? '#bfe3ff' : '#2a7fb0';
  return () => {
    for (const { x, z, r: size } of found) pool(w, x, z, size, colour);
  };
}
