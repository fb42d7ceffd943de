/**
 * The marina in the bay of a circuit by the sea: a quay with palms along the road, jetties full of
 * boats, and a breakwater with a lighthouse. It lies in the water that the landscape has.
 */
import * as THREE from 'three';
import { V3, type Vec3 } from '../../core/base/math';
import { rng } from '../../core/base/noise';
import { kwaliteit } from '../../core/base/quality';
import { canvasTex } from '../../core/shapes/canvas';
import { cilinder, leegMesh, type MeshData, type MeshInstance } from '../../core/shapes/mesh';
import { ROAD_EDGE, STEP } from '../../track/model/circuits';
import { plotBody, plotsMeet, type TurnedPlot } from '../base/plots';
import type { Build, World } from '../base/types';
import { gkKitMaat } from '../models/copies';
import { zetPalm } from '../nature/palms';

/** The quay lies to the driver's left from this sample on, and is so long (m). */
const BEGIN = 425;
const LONG = 900;
/** Its edges from the middle of the road (m): 26 m apart, the first behind the nets. */
const INNER = ROAD_EDGE + 6.2;
const OUTER = INNER + 26;
/** The road lies so much higher than the quay (m). */
const BELOW = 1.5;
const THICK = 5;
const PARAPET = 0.7;
/** Palms stand so far apart, the first so far along the quay and all so far from its road side (m). */
const PALMS = 22;
const FIRST_PALM = 15;
const PALM_ACROSS = 20;
/** Jetties: one for so many metres of quay, their width, and their height above the water (m). */
const JETTY = { per: 95, wide: 4, high: 0.9 };
/** Berths lie so far apart, the first and the last so far from the ends (m). */
const BERTH = { from: 14, apart: 11, to: 6 };
/** What lies in the water keeps so far from what belongs to another jetty (m). */
const WATERWAY = 6;
/** The breakwater from end to end: x and z (m). The lighthouse stands on the first. */
const BREAKWATER = [
  [-372, 303],
  [148, 803],
] as const;

const STONE: Vec3 = [0.79, 0.75, 0.66];
const WOOD: Vec3 = [0.6, 0.54, 0.44];
const ROCK: Vec3 = [0.32, 0.31, 0.28];

/** Length, height and width of each kind of boat (m). */
const BOATS = {
  w_boat_speed_j: [22, 6.5, 6],
  w_boat_speed_g: [17, 5.6, 5],
  w_boat_speed_c: [13, 4.6, 4.2],
  w_boat_speed_e: [11, 4.4, 4.2],
  w_boat_sail_a: [12, 15, 3.8],
  w_boat_sail_b: [13, 15, 3.8],
} as const satisfies Record<string, Vec3>;
type Boat = keyof typeof BOATS;
const YACHTS = ['w_boat_speed_j', 'w_boat_speed_g', 'w_boat_speed_c', 'w_boat_speed_e'] as const;
const SAILS = ['w_boat_sail_a', 'w_boat_sail_b'] as const;
/** Beyond this boats aren't drawn (m). */
const SIGHT = { laag: 260, middel: 420, hoog: 700, ultra: 900 } as const;

/** The quay at one sample: its road side, its water side, and the way out to sea. */
interface Post {
  inner: Vec3;
  outer: Vec3;
  out: readonly [number, number];
  /** m along the quay */
  at: number;
}

function quayPosts({ path, L }: World): Post[] {
  const { samples } = path;
  const posts: Post[] = [];
  for (let k = 0; k <= LONG / STEP; k++) {
    const { x, y, z, right } = samples[(BEGIN + k) % samples.length];
    const at = (off: number): Vec3 => [x + off * right[0], y - BELOW, z + off * right[2]];
    let outer = at(OUTER);
    // Inside a bend the edge would run back over itself.
    if (L.idx(outer[0], outer[2], 60).d < OUTER - 0.6 && posts.length > 0)
      outer = posts[posts.length - 1].outer;
    posts.push({ inner: at(INNER), outer, out: [right[0], right[2]], at: k * STEP });
  }
  return posts;
}

interface Moored extends TurnedPlot {
  key: Boat;
  spot: MeshInstance;
}

interface Marina {
  jetties: TurnedPlot[];
  boats: Moored[];
  palms: MeshInstance[];
  posts: Post[];
}

/** Decides where everything of the marina lies. */
export function planMarina(w: World): Marina {
  const { L } = w;
  const r = rng(w.def.id.length * 97 + 31);
  const sea = L.zeeNiveau ?? 0;
  const posts = quayPosts(w);
  const jetties: TurnedPlot[] = [];
  const boats: Moored[] = [];
  const palms: MeshInstance[] = [];
  const deep = (x: number, z: number): boolean => L.hoogte(x, z).y < sea - 2;

  for (let along = FIRST_PALM; along < LONG; along += PALMS) {
    const { inner, outer } = posts[Math.round(along / STEP)];
    const f = PALM_ACROSS / (OUTER - INNER);
    const [x, y, z] = inner.map((v, k) => v + f * (outer[k] - v));
    palms.push({ x, y: y + 0.1, z, scale: 0.9 + 0.3 * r(), rot: 6.28 * r() });
  }

  const count = Math.max(5, Math.floor(LONG / JETTY.per));
  for (let j = 0; j < count; j++) {
    const post = posts[Math.round((60 + (j * (LONG - 120)) / (count - 1)) / STEP)];
    const [x0, , z0] = post.outer;
    const way = post.out;
    const wanted = 120 + 50 * r();
    const jetty = (long: number): TurnedPlot => ({
      x: x0 + (way[0] * long) / 2,
      z: z0 + (way[1] * long) / 2,
      way,
      half: [long / 2, JETTY.wide / 2],
    });
    // Boats lie on both sides, so a jetty needs room for them too. Near a corner it is shorter.
    const fits = (long: number): boolean => {
      const lane = { ...jetty(long), half: [long / 2, 26] as const };
      const tip = [x0 + way[0] * long, z0 + way[1] * long] as const;
      return (
        deep(...tip) &&
        L.idx(tip[0], tip[1], 80).d > OUTER + 8 &&
        !jetties.some((other) => plotsMeet(lane, { ...other, half: [other.half[0], 26] }))
      );
    };
    let long = wanted;
    while (long > 40 && !fits(long)) long -= 10;
    if (long <= 40) continue;
    jetties.push(jetty(long));
    for (let d = BERTH.from; d < long - BERTH.to; d += BERTH.apart) {
      for (const q of [-1, 1]) {
        if (r() < 0.12) continue;
        const sails = r() < 0.25;
        const kinds: readonly Boat[] = sails ? SAILS : YACHTS;
        const key = kinds[Math.floor(r() * kinds.length)];
        const scale = 0.85 + 0.35 * r();
        const [size, , wide] = BOATS[key];
        // Its bow ends before the jetty.
        const off = q * ((sails ? 6 : 7.5) - 4 + JETTY.wide / 2 + (scale * size) / 2);
        const side = [-way[1], way[0]] as const;
        const boat: Moored = {
          key,
          x: x0 + way[0] * d + side[0] * off,
          z: z0 + way[1] * d + side[1] * off,
          way: side,
          half: [(scale * size) / 2, (scale * wide) / 2],
          spot: { x: 0, y: sea + 0.15, z: 0, scale, rot: Math.atan2(-q * side[0], -q * side[1]) },
        };
        Object.assign(boat.spot, { x: boat.x, z: boat.z });
        if (!deep(boat.x, boat.z) || boats.some((b) => plotsMeet(b, boat, 0.3))) continue;
        boats.push(boat);
      }
    }
  }

  // Large yachts at anchor before the breakwater.
  const [[ax, az], [bx, bz]] = BREAKWATER;
  const long = Math.hypot(bx - ax, bz - az);
  const wall = [(bx - ax) / long, (bz - az) / long] as const;
  for (let k = 0; k < 7; k++) {
    const along = long * r();
    const out = 60 + 260 * r();
    const rot = 6.28 * r();
    const scale = 1.4 + 0.5 * r();
    const [x, z] = [ax + wall[0] * along - wall[1] * out, az + wall[1] * along + wall[0] * out];
    const yacht: Moored = {
      key: 'w_boat_speed_j',
      x,
      z,
      way: [Math.sin(rot), Math.cos(rot)],
      half: [11 * scale, 3 * scale],
      spot: { x, y: sea + 0.15, z, rot, scale },
    };
    if (!boats.some((b) => plotsMeet(b, yacht, WATERWAY))) boats.push(yacht);
  }
  return { jetties, boats, palms, posts };
}

/** The promenade repeats after so many metres, twice between two palms. */
const PATTERN = PALMS / 2;
/** The lawn in which they stand, and its flower beds (m). */
const LAWN = { wide: 6.4, flowers: 0.7 };
const TILE = { wide: 0.6, long: 0.5 };

/** One pattern of the promenade, the road at its left. */
function paving(): THREE.CanvasTexture {
  const tex = canvasTex(512, 256, (c, w, h) => {
    c.scale(w / (OUTER - INNER), h / PATTERN);
    const fill = (colour: string, x: number, y: number, wide: number, high: number) => {
      c.fillStyle = colour;
      c.fillRect(x, y, wide, high);
    };
    const r = rng(19);
    for (let x = 0; x < OUTER - INNER; x += TILE.wide)
      for (let y = 0; y < PATTERN; y += TILE.long)
        fill(`hsl(18 34% ${50 + 9 * r()}%)`, x, y, TILE.wide, TILE.long);
    // Bands of pale stone.
    for (const y of [0, PATTERN / 2]) fill('#dccdb0', 0, y, OUTER - INNER, 0.4);
    for (const x of [6, 11]) fill('#dccdb0', x, 0, 0.4, PATTERN);
    const lawn = PALM_ACROSS - LAWN.wide / 2;
    fill('#e4d8c0', lawn - 0.4, 0, LAWN.wide + 0.8, PATTERN);
    fill('#6b9442', lawn, 0, LAWN.wide, PATTERN);
    for (let k = 0; k < 500; k++)
      fill(k % 2 ? '#5f883a' : '#7ba14c', lawn + LAWN.wide * r(), PATTERN * r(), 0.2, 0.2);
    const flowers = ['#e2405f', '#f6c945', '#f4f1ea'];
    for (let y = 0; y < PATTERN; y += 0.1)
      fill(flowers[Math.floor(3 * r())], lawn + LAWN.flowers * r(), y, 0.25, 0.2);
  });
  tex.wrapS = tex.wrapT = THREE.RepeatWrapping;
  tex.anisotropy = 8;
  return tex;
}

/** The top of the quay, in one draw. */
function quayTop(posts: readonly Post[]): THREE.Mesh {
  const p: number[] = [];
  const index: number[] = [];
  for (const { inner, outer } of posts) {
    const k = p.length / 3;
    p.push(inner[0], inner[1] + 0.1, inner[2], outer[0], outer[1] + 0.1, outer[2]);
    if (k > 0) index.push(k - 2, k + 1, k - 1, k - 2, k, k + 1);
  }
  const g = new THREE.BufferGeometry();
  g.setAttribute('position', new THREE.Float32BufferAttribute(p, 3));
  const up = p.map((_, k) => (k % 3 === 1 ? 1 : 0));
  g.setAttribute('normal', new THREE.Float32BufferAttribute(up, 3));
  const uv = posts.flatMap(({ at }) => [0, at / PATTERN, 1, at / PATTERN]);
  g.setAttribute('uv', new THREE.Float32BufferAttribute(uv, 2));
  g.setIndex(index);
  const top = new THREE.Mesh(
    g,
    new THREE.MeshLambertMaterial({ map: paving(), side: THREE.DoubleSide }),
  );
  top.receiveShadow = true;
  return top;
}

/** The wall and the parapet of the quay. */
function quayWall(m: MeshData, posts: readonly Post[]): void {
  for (let k = 1; k < posts.length; k++) {
    const [a, b] = [posts[k - 1].outer, posts[k].outer];
    const long = Math.hypot(b[0] - a[0], b[2] - a[2]);
    if (long < 0.05) continue;
    const way = [(b[0] - a[0]) / long, (b[2] - a[2]) / long] as const;
    const [x, z] = [(a[0] + b[0]) / 2, (a[2] + b[2]) / 2];
    const top = (a[1] + b[1]) / 2;
    plotBody(
      m,
      { x, z, way, half: [long / 2 + 0.1, 0.3] },
      top + 0.1 + PARAPET,
      top - THICK,
      STONE,
    );
  }
  for (const { inner, outer } of [posts[0], posts[posts.length - 1]]) {
    const side = V3.norm(V3.sub(outer, inner));
    const [x, z] = [(inner[0] + outer[0]) / 2, (inner[2] + outer[2]) / 2];
    const end = { x, z, way: [side[0], side[2]] as const, half: [13, 0.3] as const };
    plotBody(m, end, inner[1] + 0.1, inner[1] - THICK, STONE);
  }
}

function breakwater(m: MeshData, sea: number): void {
  const [[ax, az], [bx, bz]] = BREAKWATER;
  const long = Math.hypot(bx - ax, bz - az);
  const way = [(bx - ax) / long, (bz - az) / long] as const;
  const middle = { x: (ax + bx) / 2, z: (az + bz) / 2, way };
  plotBody(m, { ...middle, half: [long / 2, 5] }, sea + 2.6, sea - 8, ROCK);
  const [x, z] = [ax + 4 * way[0], az + 4 * way[1]];
  const white: Vec3 = [0.88, 0.88, 0.88];
  cilinder(m, x, sea + 2, z, 2.5, 14, 12, white);
  cilinder(m, x, sea + 16, z, 2.4, 3, 12, [0.68, 0.02, 0.02]);
}

export function gkMonacoHaven(w: World): Build | undefined {
  const { engine, groep, room, L } = w;
  const sea = L.zeeNiveau;
  if (sea === null) return undefined;
  const plan = planMarina(w);
  for (const { inner, outer } of plan.posts.filter((_, k) => k % 3 === 0)) {
    const at = (f: number) => ({
      x: inner[0] + f * (outer[0] - inner[0]),
      z: inner[2] + f * (outer[2] - inner[2]),
    });
    for (const f of [0.25, 0.75]) room.claim(at(f), 7);
  }
  for (const { x, z, half } of [...plan.boats, ...plan.jetties]) room.claim({ x, z }, half[0] + 6);
  return () => {
    const m = leegMesh();
    quayWall(m, plan.posts);
    for (const jetty of plan.jetties)
      plotBody(m, jetty, sea + JETTY.high + 0.3, sea + JETTY.high - 0.3, WOOD);
    breakwater(m, sea);
    groep.add(quayTop(plan.posts), engine.mesh(m));
    zetPalm(w.zet, plan.palms);
    const afloat = new THREE.Group();
    for (const key of Object.keys(BOATS) as Boat[]) {
      const list = plan.boats.filter((b) => b.key === key).map(({ spot }) => spot);
      gkKitMaat(afloat, key, list, [...BOATS[key]]);
    }
    for (const o of [...afloat.children]) {
      o.castShadow = false;
      o.userData.brok = true;
      o.userData.zicht = SIGHT[kwaliteit()];
      groep.add(o);
    }
  };
}
