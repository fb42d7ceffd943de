/** The models of the stadium's tracks in the picker: the real track over its field, between stands. */
import * as THREE from 'three';
import { mulc } from '../../core/base/math';
import { rng } from '../../core/base/noise';
import { canvasTex, gloeiKaart } from '../../core/shapes/canvas';
import { geometry, instances } from '../../core/shapes/geometry';
import type { MeshInstance } from '../../core/shapes/mesh';
import { STUNT_RAND } from '../../stadium/shapes/elements';
import { STUNT_VAK } from '../../stadium/view/pads';
import { placeStadiumRoad } from '../../stadium/world/deck';
import { placeElements } from '../../stadium/world/elements';
import { PLAIN_CLOTH, roadMaterials, WHITE_SPOT } from '../../stadium/world/paint';
import { placeStadiumSigns } from '../../stadium/world/signs';
import { biomeOf, roadPlace, type Stadium, trackOver } from '../../stadium/world/survey';
import { type Along, Skin, type Tone, tone } from '../../stunt/world/surfaces/skin';
import { ROAD_HALF } from '../../track/model/circuits';
import { themeFor } from '../../track/model/themes';
import type { CircuitDef } from '../../track/model/types';
import { pathOf } from './circuitinfo';
import { buildHouses, type Maquette, makeDot, treeShape } from './tableworld';

/** The floor: what it has around the track, and its thickness (m). */
const EDGE = 90;
const THICK = 14;
/** Its picture has eight rows and covers this much (m). */
const TILE = 60;

interface Field {
  rows: readonly [string, string];
  line: string;
}
const DAY: Field = { rows: ['#3f8a3a', '#4a9a43'], line: 'rgba(255,255,255,.4)' };
const FIELDS: Readonly<Record<string, Field>> = {
  avond: { rows: ['#40683a', '#4a7342'], line: 'rgba(255,214,170,.4)' },
  zand: { rows: ['#d9b77c', '#e2c18a'], line: 'rgba(150,100,50,.3)' },
  ijs: { rows: ['#dfe9f4', '#eaf1f9'], line: 'rgba(140,180,220,.5)' },
  nacht: { rows: ['#0d1220', '#111829'], line: '' },
};

/** The floor's middle and its size (m). */
interface Floor {
  x: number;
  z: number;
  wide: number;
  deep: number;
}

function* floorOf({ thema, accent, ground }: Stadium, f: Floor): Generator<THREE.Mesh> {
  const { rows, line } = FIELDS[thema] ?? DAY;
  const map = canvasTex(256, 256, (ctx) => {
    for (let k = 0; k < 8; k++) {
      ctx.fillStyle = rows[k % 2];
      ctx.fillRect(0, 32 * k, 256, 32);
    }
    ctx.lineWidth = 3;
    ctx.strokeStyle = line || `${accent}b3`;
    ctx.strokeRect(1.5, 1.5, 253, 253);
  });
  map.wrapS = map.wrapT = THREE.RepeatWrapping;
  map.repeat.set(f.wide / TILE, f.deep / TILE);
  const top = new THREE.MeshStandardMaterial({ map, roughness: 0.9 });
  if (thema === 'nacht') {
    top.emissive.set('#ffffff');
    top.emissiveMap = map;
    top.emissiveIntensity = 0.35;
  }
  const slate = new THREE.MeshStandardMaterial({
    color: '#1e293b',
    roughness: 0.6,
    metalness: 0.3,
  });
  const slab = new THREE.Mesh(new THREE.BoxGeometry(f.wide, THICK, f.deep), [
    slate,
    slate,
    top,
    slate,
    slate,
    slate,
  ]);
  slab.position.set(f.x, ground - THICK / 2, f.z);
  slab.receiveShadow = true;
  yield slab;
  const band = new THREE.Mesh(
    new THREE.BoxGeometry(f.wide + 2, 1.6, f.deep + 2),
    new THREE.MeshBasicMaterial({ color: accent }),
  );
  band.position.set(f.x, ground - 3, f.z);
  yield band;
}

/** Strips of light along both sides of the road: the larger the field, the wider, so that one sees its way. */
function layNeon(skin: Skin, { road, colour }: Stadium, wide: number): void {
  const light: Tone = { colour: mulc(colour, 1.5), glow: 1.2 };
  const [near, far] = [STUNT_RAND + 0.1, STUNT_RAND + 0.1 + wide];
  for (const places of road) {
    skin.strip(places, () => [near, 0.4, far, 0.4], PLAIN_CLOTH, light);
    skin.strip(places, () => [-far, 0.4, -near, 0.4], PLAIN_CLOTH, light);
  }
}

const POST = tone('#1f2937');

/** The pads on the road, and gantries where something swings over it. */
function layThings(skin: Skin, { def, path }: Stadium): void {
  for (const e of def.stunt ?? []) {
    const q = roadPlace(path, e.d);
    if (e.soort in STUNT_VAK) {
      const [colour] = STUNT_VAK[e.soort as keyof typeof STUNT_VAK].colours;
      skin.box(q, [0, 0.3, 0], [ROAD_HALF, 0.25, 4.5], tone(colour, 1), WHITE_SPOT);
    } else if (e.soort === 'hamer' || e.soort === 'schuifmuur' || e.soort === 'draaibalk') {
      const half = STUNT_RAND + 1.5;
      for (let k = 0; k < 8; k++)
        skin.box(
          q,
          [((2 * k - 7) * half) / 8, 9, 0],
          [half / 8, 1, 1],
          tone(k % 2 ? '#facc15' : '#111827', 0.2),
          WHITE_SPOT,
        );
      for (const side of [-1, 1])
        skin.box(q, [side * (STUNT_RAND + 1), 4, 0], [0.5, 5, 0.5], POST, WHITE_SPOT);
    }
  }
}

function layArch(skin: Skin, { path, colour }: Stadium): void {
  const q = roadPlace(path, 0);
  const look: Tone = { colour, glow: 0.5 };
  for (const side of [-1, 1])
    skin.box(q, [side * (STUNT_RAND + 2), 5, 0], [0.7, 6, 0.7], look, WHITE_SPOT);
  skin.box(q, [0, 11, 0], [STUNT_RAND + 2.75, 1, 0.8], look, WHITE_SPOT);
}

/** A place on the floor's edge that looks at its middle: x along the edge, z inward. */
const side = (
  f: Floor,
  ground: number,
  [x, z]: readonly [number, number],
  inside: number,
): Along => ({
  s: 0,
  p: [f.x + x * (f.wide / 2 - inside), ground, f.z + z * (f.deep / 2 - inside)],
  r: [-z, 0, x],
  u: [0, 1, 0],
  t: [-x, 0, -z],
});

const SIDES = [
  [0, -1],
  [0, 1],
  [-1, 0],
  [1, 0],
] as const;

const TIERS = 5;
/** Trees keep so far from the road's middle (m). */
const CLEAR = 20;

function layStands(skin: Skin, f: Floor, { ground, accent }: Stadium): void {
  const seats = ['#ff6600', '#1d4ed8', '#f8fafc', accent];
  SIDES.forEach((way, nr) => {
    const q = side(f, ground, way, 6 + 5 * TIERS);
    const half = 0.35 * (way[0] ? f.deep : f.wide);
    for (let k = 0; k < TIERS; k++) {
      const high = (3 * k + 3) / 2;
      const seat = tone(seats[(nr + k) % 4], 0.1);
      skin.box(q, [0, high, -5 * k - 2.5], [half, high, 2.5], seat, WHITE_SPOT);
    }
    skin.box(q, [0, 22, -14.5], [half + 3, 0.5, 9], tone('#e2e8f0', 0.1), WHITE_SPOT);
    const back = tone('#94a3b8', 0.05);
    skin.box(q, [0, 11, -5 * TIERS - 0.5], [half, 11, 0.5], back, WHITE_SPOT);
  });
}

/** Trees on the field, and houses beside the stands. */
function settle(groep: THREE.Group, f: Floor, { path, thema, ground, night }: Stadium): void {
  const r = rng(path.samples.length);
  const trees: MeshInstance[] = [];
  for (let k = 0; k < 260; k++) {
    const x = f.x + (r() - 0.5) * (f.wide - 90);
    const z = f.z + (r() - 0.5) * (f.deep - 90);
    const scale = 1.4 + 1.2 * r();
    const near = path.samples.some((s) => Math.hypot(s.x - x, s.z - z) < CLEAR);
    if (!near) trees.push({ x, y: ground, z, scale, rot: x });
  }
  const leaves = new THREE.MeshStandardMaterial({ vertexColors: true, roughness: 0.85 });
  groep.add(instances(geometry(treeShape(biomeOf(thema))), leaves, trees));
  const houses = SIDES.flatMap((way) =>
    [-0.44, -0.39, 0.39, 0.44].map((share) => {
      const q = side(f, ground, way, 22);
      const along = share * (way[0] ? f.deep : f.wide);
      const [x, z] = [q.p[0] + along * q.r[0], q.p[2] + along * q.r[2]];
      return { x, y: ground + 2, z, scale: 1, h: 12 + 18 * r() };
    }),
  );
  groep.add(buildHouses(houses, night, 1.6));
}

/** A mast with lamps in every corner. */
function layMasts(skin: Skin, f: Floor, { ground, night }: Stadium): THREE.Points {
  const at: number[] = [];
  for (const x of [-1, 1])
    for (const z of [-1, 1]) {
      const foot: [number, number, number] = [
        f.x + x * (f.wide / 2 - 4),
        ground,
        f.z + z * (f.deep / 2 - 4),
      ];
      const long = Math.hypot(foot[0] - f.x, foot[2] - f.z);
      const t = [(f.x - foot[0]) / long, 0, (f.z - foot[2]) / long] as const;
      const q: Along = { s: 0, p: foot, r: [t[2], 0, -t[0]], u: [0, 1, 0], t: [...t] };
      skin.box(q, [0, 30, 0], [0.9, 30, 0.9], POST, WHITE_SPOT);
      skin.box(q, [0, 61, 0], [4.5, 2.5, 1], tone('#fffbe6', 2), WHITE_SPOT);
      at.push(foot[0], ground + 61, foot[2]);
    }
  const places = new THREE.BufferGeometry();
  places.setAttribute('position', new THREE.Float32BufferAttribute(at, 3));
  return new THREE.Points(
    places,
    new THREE.PointsMaterial({
      map: gloeiKaart(),
      size: 40,
      color: '#fff1c9',
      opacity: night ? 0.95 : 0.6,
      transparent: true,
      depthWrite: false,
      blending: THREE.AdditiveBlending,
    }),
  );
}

function* build(def: CircuitDef): Generator<void, Maquette> {
  const path = pathOf(def);
  const theme = themeFor(def.theme);
  const groep = new THREE.Group();
  const box = new THREE.Box3().setFromPoints(
    path.samples.map(({ x, y, z }) => new THREE.Vector3(x, y, z)),
  );
  const f: Floor = {
    x: (box.min.x + box.max.x) / 2,
    z: (box.min.z + box.max.z) / 2,
    wide: box.max.x - box.min.x + 2 * EDGE,
    deep: box.max.z - box.min.z + 2 * EDGE,
  };
  const w = trackOver({ groep, path, def, theme }, box.min.y);
  yield;
  groep.add(...floorOf(w, f));
  placeStadiumRoad(w);
  yield;
  placeElements(w);
  yield;
  placeStadiumSigns(w);
  yield;
  const skin = new Skin();
  const straal = Math.max(f.wide, f.deep) / 2;
  layNeon(skin, w, straal / 170);
  layThings(skin, w);
  layArch(skin, w);
  layStands(skin, f, w);
  groep.add(layMasts(skin, f, w));
  const rest = new THREE.Mesh(skin.geometry(), roadMaterials(w.low).paint);
  rest.castShadow = rest.receiveShadow = true;
  groep.add(rest);
  yield;
  settle(groep, f, w);
  yield;
  const dot = makeDot({ radius: 3.6, glow: 34, trail: 70, colour: '#ffffff', shine: w.accent });
  groep.add(dot.stip, dot.spoor);
  groep.position.set(-f.x, -w.ground, -f.z);
  const table = new THREE.Group();
  table.add(groep);
  return { groep: table, path, theme, straal, ...dot };
}

/** The model of a stadium's track, or null for other circuits. */
export const stadiumModel = (def: CircuitDef): Generator<void, Maquette> | null =>
  def.soort === 'stadion' ? build(def) : null;
