/**
 * The festival on a stunt track's model: a lake, woods, what its land is known for, stands full of
 * people, screens, balloons, searchlights and fireworks. A few draws for all of it, built in pieces.
 */
import * as THREE from 'three';
import type { Vec3 } from '../../core/base/math';
import { gloeiKaart } from '../../core/shapes/canvas';
import { geometry, instances } from '../../core/shapes/geometry';
import {
  bol,
  doos,
  kegel,
  leegMesh,
  type MeshData,
  type MeshInstance,
} from '../../core/shapes/mesh';
import { punt } from '../../stunt/point';
import { gk214Poorten } from '../../stunt/show/arches';
import { inflatedTruck } from '../../stunt/show/inflated';
import { besideDeck, toPoint } from '../../stunt/show/spots';
import type { StuntTrack } from '../../stunt/types';
import { tone } from '../../stunt/world/surfaces/skin';
import { Structures, upright } from '../../stunt/world/surfaces/structures';
import { ballon } from '../../world/landmarks';
import { buildHouses, treeShape } from './tableworld';

/** The block of land that carries the model. */
export interface TableLand {
  /**
   * Corners of the block in metres, in the track's own coordinates. spotOn needs them to lie more
   * than twice its edge apart.
   */
  x0: number;
  z0: number;
  x1: number;
  z1: number;
  /**
   * Height of the ground at x and z (m). It is read from the block's corner heights at each call,
   * so once a lake is dug it gives the dug ground.
   */
  floor: (x: number, z: number) => number;
  /** to the road (m); far away when it's farther than 200 m */
  away: (x: number, z: number) => number;
  /**
   * Seeded random source shared by nearly everything placed here. One call more or less, or two
   * calls swapped, moves whatever is placed after it.
   */
  r: () => number;
}

interface Spot {
  x: number;
  y: number;
  z: number;
}

/** A place so far from the road and from the edge (m); null when none was found. */
function spotOn(land: TableLand, away: number, edge: number, tries = 40): Spot | null {
  // Each try takes two numbers from the shared source, so how many are used depends on the land.
  // With a block 1000 m wide and an edge of 110 m, x falls between 110 and 890 m past x0.
  const { x0, z0, x1, z1, r } = land;
  for (let k = 0; k < tries; k++) {
    const x = x0 + edge + r() * (x1 - x0 - 2 * edge);
    const z = z0 + edge + r() * (z1 - z0 - 2 * edge);
    if (land.away(x, z) >= away) return { x, y: land.floor(x, z), z };
  }
  // Callers leave the thing out on null, so fewer may stand than they ask for.
  return null;
}

/**
 * Here y is the level of the water, not of the ground under it; digLake shapes the ground to suit.
 */
export interface TableLake extends Spot {
  radius: number;
}

/** The lowest of many places; none in the desert. */
export function findLake(land: TableLand, thema: string): TableLake | null {
  if (thema === 'zand') return null;
  let lowest: Spot | null = null;
  // Looks at no more than 80 × 4 = 320 points and keeps the lowest that fits. This has to run
  // before digLake, which needs the result and changes the heights read here.
  for (let k = 0; k < 80; k++) {
    // An edge of 110 m leaves room for the widest disc that lakeOf draws: 1.08 × 90 = 97 m.
    const spot = spotOn(land, 125, 110, 4);
    if (spot && (!lowest || spot.y < lowest.y)) lowest = spot;
  }
  // The water stands 1.2 m over the lowest ground found, with a radius from 60 to 90 m. When no
  // spot fitted, null passes straight through and no random number is drawn.
  return lowest && { ...lowest, y: lowest.y + 1.2, radius: 60 + 30 * land.r() };
}

/**
 * Hell has no entry because lakeOf gives it lava, and the desert has none because findLake returns
 * no lake there. Other unknown lands get the water of the day.
 */
const WATER: Readonly<Record<string, string>> = {
  dag: '#2b86a8',
  avond: '#2a6286',
  ijs: '#cfe9f7',
  nacht: '#16324e',
};
/**
 * Red goes above 1, and lakeOf turns tone mapping off for it, so the lava isn't toned down with
 * the rest of the picture.
 */
const LAVA = new THREE.Color(1.4, 0.35, 0.05);

function lakeOf({ x, y, z, radius }: TableLake, thema: string): THREE.Mesh {
  const water =
    thema === 'hel'
      ? new THREE.MeshBasicMaterial({ color: LAVA, toneMapped: false })
      : new THREE.MeshStandardMaterial({
          color: WATER[thema] ?? WATER.dag,
          roughness: 0.15,
          metalness: 0.3,
        });
  // The disc reaches 8% past the radius, so its rim ends inside the bank, which digLake sets 1 m
  // above the water at the shore. A circle stands upright when made; the turn lays it flat, facing
  // up.
  const disc = new THREE.CircleGeometry(1.08 * radius, 40).rotateX(-Math.PI / 2);
  return new THREE.Mesh(disc.translate(x, y, z), water);
}

const SAILS: readonly Vec3[] = [
  [0.94, 0.1, 0.1],
  [0.98, 0.7, 0.05],
  [0.1, 0.6, 0.95],
];

function boats({ x, y, z, radius }: TableLake, r: () => number): THREE.Mesh {
  const m = leegMesh();
  for (const sail of SAILS) {
    const a = 6.28 * r();
    // Boats keep between 0.2 and 0.7 of the radius from the middle. In the smallest lake that is
    // at most 42 m out of 60, which leaves the 9 m hull clear of the shore.
    const far = (0.2 + 0.5 * r()) * radius;
    const [px, pz] = [x + far * Math.cos(a), z + far * Math.sin(a)];
    doos(m, px - 4.5, y - 0.5, pz - 1.7, px + 4.5, y + 2, pz + 1.7, [0.95, 0.95, 0.95]);
    kegel(m, px, y + 2, pz, 3.6, 15, sail, 3);
  }
  return new THREE.Mesh(geometry(m), painted());
}

/**
 * Takes its colours from the vertices, so the geometry must carry them. Every call makes a new
 * material, so changing one mesh's material leaves the others alone.
 */
const painted = (roughness = 0.8): THREE.MeshStandardMaterial =>
  new THREE.MeshStandardMaterial({ vertexColors: true, roughness });

function roundTree(): MeshData {
  const m = leegMesh();
  // The trunk starts 1 m under the ground, so no gap shows on a slope. It ends at 3.4 m, inside
  // the crown, whose underside is at 6.2 - 3.9 = 2.3 m.
  doos(m, -0.5, -1, -0.5, 0.5, 3.4, 0.5, [0.26, 0.16, 0.1]);
  bol(m, 0, 6.2, 0, 3.7, 3.9, 3.7, [0.2, 0.42, 0.12], 7, 5);
  m.glad = 60;
  return m;
}

function cactus(): MeshData {
  const m = leegMesh();
  const green: Vec3 = [0.16, 0.36, 0.14];
  doos(m, -0.7, -1, -0.7, 0.7, 9, 0.7, green);
  // Each arm is a level piece and an upright one that overlap a little: this one ends at 4.4 m
  // high and the next starts at 4.2 m, so no crack shows at the elbow.
  doos(m, 0.6, 3.4, -0.5, 2.8, 4.4, 0.5, green);
  doos(m, 2, 4.2, -0.5, 2.9, 7, 0.5, green);
  doos(m, -2.4, 4.6, -0.5, -0.6, 5.5, 0.5, green);
  doos(m, -2.5, 5.3, -0.5, -1.7, 7.8, 0.5, green);
  return m;
}

function deadTree(): MeshData {
  const m = leegMesh();
  const black: Vec3 = [0.09, 0.05, 0.045];
  kegel(m, 0, -1, 0, 0.9, 12, black, 5);
  // Each pair is the far end of a branch that starts at the trunk's axis. Min and max put the
  // lower corner first whichever way it points: for -2 and 1.6, x runs from -2 to 0 and z from 0
  // to 1.6.
  for (const [x, z] of [
    [2.4, 0.6],
    [-2, 1.6],
    [0.2, -2.4],
  ])
    doos(m, Math.min(0, x), 5, Math.min(0, z), Math.max(0, x), 5.6, Math.max(0, z), black);
  return m;
}

/** What grows in each land, and how much of it. */
const WOODS: Readonly<Record<string, { trees: () => MeshData[]; count: number }>> = {
  dag: { trees: () => [roundTree(), treeShape('bos')], count: 1300 },
  avond: { trees: () => [treeShape('bos')], count: 1300 },
  ijs: { trees: () => [treeShape('ijs')], count: 1300 },
  nacht: { trees: () => [treeShape('bos')], count: 500 },
  zand: { trees: () => [cactus()], count: 380 },
  hel: { trees: () => [deadTree()], count: 380 },
};

/** Woods stand in clumps, clear of the road and the lake. */
function* woods(
  land: TableLand,
  thema: string,
  lake: TableLake | null,
): Generator<void, THREE.Mesh[]> {
  // The shapes sit behind a function, so only those of the chosen land are built.
  const { trees, count } = WOODS[thema] ?? WOODS.dag;
  const { r, x0, x1, z0, z1 } = land;
  const shapes = trees();
  const copies: MeshInstance[][] = shapes.map(() => []);
  // k counts trees that stand, tried counts attempts. The cap of six tries per tree ends the loop
  // on land with little room, so the woods may hold fewer than count.
  for (let k = 0, tried = 0; k < count && tried < 6 * count; tried++) {
    // Hands control back once in 400 tries. This comes before the tests below, so rejected places
    // can't put off the pause.
    if (tried % 400 === 399) yield;
    const x = x0 + 10 + r() * (x1 - x0 - 20);
    const z = z0 + 10 + r() * (z1 - z0 - 20);
    // Two slow waves multiplied give a value from -1 to 1 that changes gently over the land.
    // Places under -0.1 stay open, which is what makes clumps and clearings.
    const clump = Math.sin(0.017 * x + 2 * Math.sin(0.009 * z)) * Math.cos(0.019 * z);
    if (clump < -0.1 || land.away(x, z) < 26) continue;
    // Trees keep 20% of the radius away from the shore: for a lake of 60 m, none stands within 72
    // m of its middle.
    if (lake && Math.hypot(x - lake.x, z - lake.z) < 1.2 * lake.radius) continue;
    const light = 0.85 + 0.3 * r();
    // Only a tree that is kept moves k on, so the shapes are dealt out by turns and their numbers
    // differ by one at most. Each is sunk 0.3 m to hide its foot on uneven ground.
    copies[k++ % shapes.length].push({
      x,
      y: land.floor(x, z) - 0.3,
      z,
      rot: 6.28 * r(),
      scale: 2.4 + 1.8 * r(),
      tint: [light, light, light],
    });
  }
  // One instanced mesh for each shape keeps the woods at one or two draws, however many trees
  // there are.
  return shapes.map((shape, k) => instances(geometry(shape), painted(0.9), copies[k]));
}

/** Table mountains in the desert, spikes in hell. */
function rocks(land: TableLand, thema: string): THREE.Mesh | null {
  if (thema !== 'zand' && thema !== 'hel') return null;
  const { r } = land;
  const m = leegMesh();
  const desert = thema === 'zand';
  for (let k = 0; k < (desert ? 26 : 34); k++) {
    // A rock is at most 52 m in radius, so a middle 85 m from the road leaves at least 33 m
    // between them.
    const spot = spotOn(land, 85, 50);
    if (!spot) continue;
    const { x, y, z } = spot;
    const wide = 22 + 30 * r();
    const high = 50 + 110 * r();
    if (!desert) {
      kegel(m, x, y - 3, z, 0.6 * wide, 1.2 * high, [0.1, 0.035, 0.03], 6);
      continue;
    }
    // Bands of rock, each a little narrower.
    const bands: readonly Vec3[] = [
      [0.42, 0.1, 0.05],
      [0.6, 0.2, 0.08],
      [0.48, 0.13, 0.06],
      [0.68, 0.3, 0.13],
    ];
    // Gives 7, 8 or 9 sides, the same for all bands of one rock, so that their corners line up.
    const sides = 7 + Math.floor(3 * r());
    for (const [j, colour] of bands.entries()) {
      // A band's upper radius is the lower radius of the next, so the walls meet without a step.
      // For a width of 40 m the radii are 40, 38, 36, 34 and 32.
      const part = (j: number) => wide * (1 - 0.05 * j);
      const low = y - 3 + (j * high) / bands.length;
      // bandOf numbers its vertices from 0 and so needs an empty mesh. The band is then added to
      // the big one and its indices are shifted.
      const band = leegMesh();
      bandOf(band, x, low, z, part(j), part(j + 1), high / bands.length, sides, colour);
      for (const list of ['p', 'n', 'c'] as const) m[list].push(...band[list]);
      // The vertices that were there before this band, worked out after the push. With 7 sides a
      // band has 4 × 7 + 7 = 35 vertices, so the second band of the first rock starts at 35.
      const first = m.p.length / 3 - band.p.length / 3;
      m.i.push(...band.i.map((v) => v + first));
    }
  }
  const o = new THREE.Mesh(geometry(m), painted(0.95));
  o.castShadow = o.receiveShadow = true;
  return o;
}

function bandOf(
  m: MeshData,
  x: number,
  y: number,
  z: number,
  r0: number,
  r1: number,
  high: number,
  sides: number,
  colour: Vec3,
): void {
  // First vertex of the lid: the walls before it take four vertices for each side.
  const top = 2 * sides * 2;
  for (let k = 0; k < sides; k++) {
    // The four corners of a side share the direction of its middle as their normal, so each side
    // is lit as one flat face. Sharing vertices between sides would round the rock off.
    const mid = (2 * Math.PI * (k + 0.5)) / sides;
    for (const [a, far, up] of [
      [k, r0, 0],
      [k + 1, r0, 0],
      [k + 1, r1, high],
      [k, r1, high],
    ]) {
      const angle = (2 * Math.PI * a) / sides;
      m.p.push(x + far * Math.cos(angle), y + up, z + far * Math.sin(angle));
      m.n.push(Math.cos(mid), 0.1, Math.sin(mid));
      m.c.push(...colour);
    }
    // This order runs anticlockwise as seen from outside, which makes the face visible from there.
    // Swapping two indices would turn it inside out.
    m.i.push(4 * k, 4 * k + 2, 4 * k + 1, 4 * k, 4 * k + 3, 4 * k + 2);
  }
  for (let k = 0; k < sides; k++) {
    const angle = (2 * Math.PI * k) / sides;
    m.p.push(x + r1 * Math.cos(angle), y + high, z + r1 * Math.sin(angle));
    m.n.push(0, 1, 0);
    m.c.push(...colour.map((v) => 1.3 * v));
    // A fan from the lid's first corner: triangles start at the third corner, so 7 sides give 5.
    // Only the lid of the top band shows, as the others lie inside the band above.
    if (k > 1) m.i.push(top, top + k, top + k - 1);
  }
}

/** Colour of loose rocks, by the land. */
const STONE: Readonly<Record<string, Vec3>> = {
  zand: [0.5, 0.28, 0.16],
  ijs: [0.72, 0.77, 0.86],
  hel: [0.14, 0.06, 0.045],
};
/**
 * An upper bound: a stone for which no spot is found is left out.
 */
const STONES = 70;

/** Loose rocks all over the land, each turned and sized otherwise. */
function stones(land: TableLand, thema: string): THREE.Mesh {
  const { r } = land;
  const m = leegMesh();
  // One shape serves for all stones; turn and size make them look different. Lands without a
  // colour of their own get grey.
  bol(m, 0, 0, 0, 6.5, 5, 5.4, STONE[thema] ?? [0.36, 0.35, 0.33], 6, 4);
  const copies: MeshInstance[] = [];
  for (let k = 0; k < STONES; k++) {
    const spot = spotOn(land, 30, 10);
    // Sunk 1 m, so that a stone lies in the ground and not on it.
    if (spot) copies.push({ ...spot, y: spot.y - 1, rot: 6.28 * r(), scale: 0.6 + 1.4 * r() });
  }
  return instances(geometry(m), painted(0.95), copies);
}

/** Clusters of lit towers by night. */
function city(land: TableLand): THREE.Object3D {
  const { r } = land;
  const houses: (MeshInstance & { h: number })[] = [];
  for (let k = 0; k < 7; k++) {
    const spot = spotOn(land, 90, 70);
    if (!spot) continue;
    for (let n = 0; n < 16; n++) {
      // Towers lie up to 60 m from the middle along each axis. The edge of 70 m keeps them on the
      // block, but at a corner they come 85 m nearer to the road, so each is tested again.
      const [x, z] = [spot.x + (r() - 0.5) * 120, spot.z + (r() - 0.5) * 120];
      if (land.away(x, z) < 45) continue;
      // Squaring makes low towers more common than high ones: halfway, at 0.5, the height is 14 +
      // 75 × 0.25 = 33 m, while the highest come near 89 m.
      houses.push({ x, y: land.floor(x, z), z, h: 14 + 75 * r() ** 2 });
    }
  }
  return buildHouses(houses, true, 1.5);
}

/**
 * Each function sets its things for a time in seconds, and festival runs them all with the same
 * time.
 */
type Moves = ((t: number) => void)[];

/**
 * The order counts: STRIPES and partyColour pick colours by their place in this list.
 */
const PARTY = ['#ef4444', '#facc15', '#3b82f6', '#22c55e', '#ffffff', '#f97316', '#a855f7'];
/** Rows of a stand, people in each, and its width (m). */
const ROWS = 6;
const SEATS = 26;
/**
 * A little more than the 66 m over which the seats are spread, so people at the ends still stand
 * on the step.
 */
const WIDE = 70;

/** Stands along both sides of start and finish, with their people. */
function stands(track: StuntTrack, land: TableLand, steel: Structures): THREE.Mesh {
  const people: MeshInstance[] = [];
  const grey = tone('#9ca3af', 0.1);
  const accent = tone(track.def.kleur ?? '#ff6a1a', 0.5);
  for (const s of [60, track.lengte - 40]) {
    const q = punt(track, s);
    for (const side of [-1, 1]) {
      const [x, z] = besideDeck(q, side * (q.b / 2 + 16));
      const rot = toPoint([x, z], q);
      const y = Math.max(land.floor(x, z), q.p[1] - 5);
      const skin = steel.at({ x, z });
      const frame = upright({ x, y, z, rot });
      for (let row = 0; row < ROWS; row++) {
        // Each step is a box from its own top down to height 0, so nothing hangs in the air on a
        // slope. For the first row with y at 10 m, half is 6.1: the box runs from 10 m under y to
        // 2.2 m above it.
        const half = (2.2 * (row + 1) + y) / 2;
        const back = -3.2 * row;
        skin.box(frame, [0, 2.2 * (row + 1) - half, back], [WIDE / 2, half, 1.6], grey, 0);
        for (let m = 0; m < SEATS; m++) {
          // Seats are 66 / 25 = 2.64 m apart and shift by up to 0.5 m either way. That leaves 1.64
          // m at the least, just enough for bodies 1.6 m wide.
          const aside = -33 + (m * 66) / (SEATS - 1) + land.r() - 0.5;
          const { r, g, b } = new THREE.Color(PARTY[Math.floor(land.r() * PARTY.length)]);
          people.push({
            x: x + aside * frame.r[0] + back * frame.t[0],
            y: y + 2.2 * (row + 1) + 1.2,
            z: z + aside * frame.r[2] + back * frame.t[2],
            rot,
            tint: [r, g, b],
          });
        }
      }
      // The roof reaches from 3 m before the front step to 19 m behind it, past the last row. The
      // posts go up to 21 m and end inside it.
      skin.box(frame, [0, 21, -8], [37, 0.5, 11], accent, 0);
      for (const k of [-36, 36]) skin.box(frame, [k, 10, -18], [0.6, 11, 0.6], grey, 0);
    }
  }
  // The box is centred on its own middle, so the people are placed 1.2 m, half their height, over
  // the step. All 2 × 2 × 6 × 26 = 624 of them take one draw.
  const body = new THREE.BoxGeometry(1.6, 2.4, 1.6);
  return instances(body, new THREE.MeshStandardMaterial({ roughness: 0.6 }), people);
}

const partyColour = (nr: number): Vec3 => {
  const { r, g, b } = new THREE.Color(PARTY[nr % PARTY.length]);
  return [r, g, b];
};

/** Flags on both sides of the start by turns: how many, from where on, and so far apart (m). */
const FLAGS = { count: 14, from: 20, every: 14, high: 24 };

function flags(track: StuntTrack, land: TableLand, dark: boolean, moves: Moves): THREE.Object3D[] {
  const spots = Array.from({ length: FLAGS.count }, (_, i): MeshInstance & { rot: number } => {
    // The 14 flags stand from 20 to 202 m along the track. As they change sides, those on one side
    // are 28 m apart.
    const q = punt(track, FLAGS.from + FLAGS.every * i);
    const [x, z] = besideDeck(q, (i % 2 ? -1 : 1) * (q.b / 2 + 6));
    return { x, y: land.floor(x, z), z, rot: 6.28 * land.r(), tint: partyColour(i) };
  });
  // A pole reaches as high over the road as over the ground.
  const top = spots.map(
    ({ y }, i) => Math.max(y, punt(track, FLAGS.from + FLAGS.every * i).p[1] - 2) + FLAGS.high,
  );
  const poles = leegMesh();
  for (const [i, { x, y, z }] of spots.entries())
    doos(poles, x - 0.5, y - 1, z - 0.5, x + 0.5, top[i], z + 0.5, [0.78, 0.8, 0.84]);
  const cloth = new THREE.MeshStandardMaterial({
    side: THREE.DoubleSide,
    emissive: '#ffffff',
    emissiveIntensity: dark ? 0.22 : 0.05,
  });
  // Moving the sheet puts its upper corner at the origin, so it hangs from the top of the pole and
  // turns about it. The copies start at ground height; the first move lifts them to the top.
  const cloths = instances(new THREE.PlaneGeometry(12, 8).translate(6, -4, 0), cloth, spots);
  // The bounds don't follow matrices that are set by hand, so culling could hide flags that are in
  // view.
  cloths.frustumCulled = false;
  const pose = new THREE.Object3D();
  moves.push((t) => {
    for (const [i, { x, z, rot }] of spots.entries()) {
      pose.position.set(x, top[i], z);
      // Swings 0.3 radians either way; the flag's number shifts the wave, so they don't all move
      // together.
      pose.rotation.y = rot + 0.3 * Math.sin(2 * t + i);
      pose.updateMatrix();
      cloths.setMatrixAt(i, pose.matrix);
    }
    // Without this the graphics card keeps the old matrices and the flags stand still.
    cloths.instanceMatrix.needsUpdate = true;
  });
  return [new THREE.Mesh(geometry(poles), painted(0.5)), cloths];
}

/** Giant screens with posters, every so many metres (m). */
const SCREEN = { every: 620, wide: 40, high: 15, up: 12 };

function screens(track: StuntTrack, land: TableLand, steel: Structures): void {
  const dark = tone('#14161b', 0.1);
  const light = tone('#ff9540', 1.8);
  // A track of 2000 m gets places at 260, 880 and 1500 m. nr also counts places that are skipped,
  // so the preferred side keeps changing by place.
  for (let s = 260, nr = 0; s < track.lengte - 200; s += SCREEN.every, nr++) {
    const q = punt(track, s);
    if (q.gat || q.el || q.u[1] < 0.9) continue;
    for (const side of nr % 2 ? [1, -1] : [-1, 1]) {
      const [x, z] = besideDeck(q, side * (q.b / 2 + 34));
      // A screen is put farther out than 32 m from its own piece of road, so a smaller distance
      // means that another piece passes close by. Then the other side is tried.
      if (land.away(x, z) < 32) continue;
      const ground = land.floor(x, z);
      const y = Math.max(ground + SCREEN.up, q.p[1] + 4) + SCREEN.high / 2;
      // Turned towards the road 40 m earlier, so that it faces those who come driving up.
      const spot = { x, y, z, rot: toPoint([x, z], punt(track, s - 40)) };
      const frame = upright(spot);
      const skin = steel.at(spot);
      const [w, h] = [SCREEN.wide / 2 + 1, SCREEN.high / 2 + 1];
      skin.box(frame, [0, 0, 0], [w, h, 1], dark, 0);
      // The same -1 and 1 serve three pairs: lower and upper strip of light, left and right leg,
      // and back and front poster.
      for (const k of [-1, 1]) {
        skin.box(frame, [0, k * h, 0], [w + 0.5, 0.5, 1.3], light, 0);
        // Half the length of a leg, which runs from the panel's underside to 2 m under the ground.
        // With ground at 0 and y at 19.5, the underside is at 11 m and leg is 6.5, so the foot
        // ends at -2.
        const leg = (y - h - ground) / 2 + 1;
        skin.box(frame, [0.6 * k * w, -h - leg, 0], [1.1, leg, 1], dark, 0);
        steel.poster(
          nr + k + 1,
          { ...spot, rot: spot.rot + (k > 0 ? 0 : Math.PI) },
          SCREEN.wide,
          SCREEN.high,
          1.1,
        );
      }
      // One screen for each place: the second side is only tried when the first had no room.
      break;
    }
  }
}

/** Copies that float: up and down, and slowly round. */
function floating(
  shape: MeshData,
  spots: readonly (MeshInstance & { scale: number })[],
  moves: Moves,
  [sway, rolls]: readonly [number, number],
): THREE.InstancedMesh {
  const o = instances(geometry(shape), painted(0.5), spots);
  // Copies move after their bounds are worked out, so culling is left off.
  o.frustumCulled = false;
  const pose = new THREE.Object3D();
  moves.push((t) => {
    // Everything is worked out anew from the starting spot and the time. Nothing adds up from
    // frame to frame, so a pause does no harm.
    for (const [k, { x, y, z, scale, rot = 0 }] of spots.entries()) {
      pose.position.set(x, y + sway * Math.sin(0.55 * t + 2 * k), z);
      // A full turn takes about 42 s. Twice the copy's number shifts the waves, so neighbours
      // don't bob in step.
      pose.rotation.set(0, rot + 0.15 * t, rolls * Math.sin(0.4 * t + 2 * k));
      pose.scale.setScalar(scale);
      pose.updateMatrix();
      o.setMatrixAt(k, pose.matrix);
    }
    o.instanceMatrix.needsUpdate = true;
  });
  return o;
}

/** Colours round a balloon, by their places among those of the party. */
const STRIPES = [0, 1, 4, 2, 5, 3, 6, 4];

function balloons(land: TableLand, moves: Moves): THREE.Object3D[] {
  const { r } = land;
  const float = (count: number, high: number, scale: number, tint?: (k: number) => Vec3) =>
    Array.from({ length: count }, (_, k) => {
      const spot = spotOn(land, 70, 40);
      // The height counts from 0 and replaces that of the ground, so a hill doesn't lift a
      // balloon. A null spot passes through and is filtered out below.
      return spot && { ...spot, y: high + 90 * r(), rot: 6.28 * r(), scale, tint: tint?.(k) };
    }).filter((spot) => spot !== null);
  return [
    floating(ballon([1, 1, 1], STRIPES.map(partyColour)), float(7, 120, 2.1), moves, [6, 0]),
    floating(inflatedTruck(), float(2, 150, 13, partyColour), moves, [5, 0.06]),
  ];
}

/** Four beams at the start, in dark lands. */
function searchlights(track: StuntTrack, dark: boolean, moves: Moves): THREE.Object3D[] {
  const q = punt(track, 30);
  // An open cone, 1.5 m wide in radius at the foot and 16 m at the top. Raising it by half its
  // length puts the foot at the origin, so a beam swings from its lamp.
  const cone = new THREE.CylinderGeometry(16, 1.5, 260, 16, 1, true).translate(0, 130, 0);
  // All beams share this material. They add their light to what is behind and write no depth, so
  // they don't cut each other off where they cross.
  const beam = new THREE.MeshBasicMaterial({
    color: '#fff1c4',
    transparent: true,
    opacity: dark ? 0.13 : 0.08,
    blending: THREE.AdditiveBlending,
    depthWrite: false,
    side: THREE.DoubleSide,
  });
  return [0, 1, 2, 3].map((i) => {
    const [x, z] = besideDeck(q, (i < 2 ? -1 : 1) * (q.b / 2 + 34), i % 2 ? 40 : -10);
    const o = new THREE.Mesh(cone, beam);
    o.position.set(x, 0, z);
    moves.push((t) => {
      // The two tilts run at different speeds, so a beam wanders instead of tracing one simple
      // curve. The number of the beam sets where it starts.
      o.rotation.set(0.3 * Math.cos(0.5 * t + 1.7 * i), 0, 0.45 * Math.sin(0.7 * t + 1.7 * i));
    });
    return o;
  });
}

/** Bursts over the start, points in each, and how often each comes again (s). */
const BURSTS = 5;
const POINTS = 70;
/**
 * Bursts start 0.9 s apart, and 5 × 0.9 fills these 4.5 s evenly. A change to one of the three
 * leaves a hole or an overlap in the rhythm.
 */
const AGAIN = 4.5;
/**
 * Seconds until a burst has faded out. It then stays dark until its next round.
 */
const LIVES = 2;

function fireworks(track: StuntTrack, moves: Moves): THREE.Points {
  // A direction of length 1 for each point, made once and used again in every round.
  const ways = new Float32Array(3 * BURSTS * POINTS);
  for (let k = 0; k < ways.length; k += 3) {
    // An even choice of height, with the ring's radius derived from it, spreads points evenly over
    // a sphere. Math.random leaves the land's seeded source alone, so placing isn't affected.
    const u = 2 * Math.random() - 1;
    const a = 6.283 * Math.random();
    const flat = Math.sqrt(1 - u * u);
    ways.set([flat * Math.cos(a), u, flat * Math.sin(a)], k);
  }
  const shape = new THREE.BufferGeometry();
  const places = new THREE.BufferAttribute(new Float32Array(ways.length), 3);
  const colours = new THREE.BufferAttribute(new Float32Array(ways.length), 3);
  shape.setAttribute('position', places);
  shape.setAttribute('color', colours);
  const o = new THREE.Points(
    shape,
    new THREE.PointsMaterial({
      size: 11,
      map: gloeiKaart(),
      vertexColors: true,
      transparent: true,
      depthWrite: false,
      blending: THREE.AdditiveBlending,
    }),
  );
  // Points fly far from where they were when made, so bounds taken once would be wrong.
  o.frustumCulled = false;
  const bursts = Array.from({ length: BURSTS }, () => ({
    round: -1,
    at: new THREE.Vector3(),
    colour: new THREE.Color(),
  }));
  moves.push((t) => {
    for (const [i, burst] of bursts.entries()) {
      // At 10 s the third burst (i = 2) has time 11.8: round 2, with an age of 2.8 s, so it is
      // already dark.
      const time = t + 0.9 * i;
      const age = time % AGAIN;
      const round = Math.floor(time / AGAIN);
      // A new round picks a new place and colour, once. Starting at -1 makes the very first frame
      // do so too.
      if (round !== burst.round) {
        burst.round = round;
        const { p } = punt(track, 20 + 200 * Math.random());
        const off = () => 120 * (Math.random() - 0.5);
        burst.at.set(p[0] + off(), 90 + 70 * Math.random(), p[2] + off());
        burst.colour.set(PARTY[Math.floor(Math.random() * PARTY.length)]);
      }
      const light = Math.max(0, 1 - age / LIVES);
      // Points shoot out and then slow down: about 43 of the 45 m are covered after 1 s. The fall
      // grows with the square of the age, to 40 m after 2 s.
      const far = 45 * (1 - Math.exp(-3 * age));
      // Each burst owns its own run of 70 points in the shared arrays.
      for (let k = i * POINTS; k < (i + 1) * POINTS; k++) {
        places.setXYZ(
          k,
          burst.at.x + far * ways[3 * k],
          burst.at.y + far * ways[3 * k + 1] - 10 * age * age,
          burst.at.z + far * ways[3 * k + 2],
        );
        // Blending adds colours, so a point that has faded to black can't be seen and needs no
        // removing.
        colours.setXYZ(k, burst.colour.r * light, burst.colour.g * light, burst.colour.b * light);
      }
    }
    places.needsUpdate = colours.needsUpdate = true;
  });
  return o;
}

/** Adds the festival to a model. It moves whenever `ground`, the model's land, is drawn. */
export function* festival(
  groep: THREE.Group,
  ground: THREE.Mesh,
  track: StuntTrack,
  land: TableLand,
  lake: TableLake | null,
): Generator<void, void> {
  const thema = track.def.thema ?? 'dag';
  const moves: Moves = [];
  if (lake) {
    groep.add(lakeOf(lake, thema));
    if (thema === 'dag' || thema === 'avond') groep.add(boats(lake, land.r));
  }
  yield;
  // Passes on the pauses of woods and then takes its finished meshes.
  groep.add(...(yield* woods(land, thema, lake)));
  yield;
  const known = thema === 'nacht' ? city(land) : rocks(land, thema);
  if (known) groep.add(known);
  groep.add(stones(land, thema));
  yield;
  gk214Poorten(groep, track, true);
  yield;
  // Gathers the boxes and posters of both stands and screens. It is placed once, after screens, or
  // their parts would be left out.
  const steel = new Structures();
  groep.add(stands(track, land, steel));
  yield;
  groep.add(...flags(track, land, thema === 'nacht' || thema === 'hel', moves));
  screens(track, land, steel);
  steel.place(groep);
  yield;
  groep.add(...balloons(land, moves));
  yield;
  if (['avond', 'nacht', 'hel'].includes(thema))
    groep.add(...searchlights(track, thema !== 'avond', moves));
  groep.add(fireworks(track, moves));
  // Set last, so if a step above throws, the parts already added stay but don't move.
  ground.onBeforeRender = () => {
    // Seconds since the page opened; every move gets the same moment within a frame.
    const t = performance.now() / 1000;
    for (const move of moves) move(t);
  };
}
