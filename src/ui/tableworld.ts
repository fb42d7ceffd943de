import * as THREE from 'three';
import { canvasTex, gloeiKaart } from '../core/canvas';
import { geometry, instanties } from '../core/geometry';
import { clamp, hex2rgb3, mixc, mulc, V3, type Vec3 } from '../core/math';
import { bol, doos, kegel, leegMesh, type MeshData, type MeshInstance } from '../core/mesh';
import { rng } from '../core/noise';
import { eigen } from '../core/storage';
import { BIOOM } from '../track/biomes';
import { KERB_W, ROAD_HALF } from '../track/circuits';
import { maakLandschap, terreinKleur } from '../track/landscape';
import { themeFor } from '../track/themes';
import type { Bioom, CircuitDef, Landscape, Theme, TrackPath } from '../track/types';
import { padVan } from './circuitinfo';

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
}

/** What other features do to a model, in this order; layers/ui.ts fills the list. */
export interface MaquetteLaag {
  naam: string;
  /** a model of its own instead of the usual one */
  eigen?: (def: CircuitDef) => Maquette | null;
  /** something more in the usual one; world coordinates, inside `m.groep` */
  erbij?: (m: Maquette, def: CircuitDef, L: Landscape) => void;
}
export const MAQUETTE_LAGEN: MaquetteLaag[] = [];

/** Land around the circuit (m), cells along each side, and how deep the block goes (m). */
const RAND = 80;
const CELLEN = 110;
const DIEP = 30;
/** A block of this size (m, half a side) shows roads and trees at this many times their size. */
const MAAT = 330;
const GROOT = [1.45, 3.2] as const;
/** The trail's points. */
const SPOOR = 60;

const AARDE: Partial<Record<Bioom, Vec3>> = { ijs: [0.18, 0.2, 0.24], duin: [0.55, 0.4, 0.26] };
const KERB: readonly Vec3[] = [
  [0.95, 0.95, 0.95],
  [0.9, 0.1, 0.1],
];
const ASFALT: Vec3 = [0.2, 0.21, 0.24];

interface Blok {
  x0: number;
  z0: number;
  dx: number;
  dz: number;
  hoogten: Float64Array;
  /** how far the ground lies under the sea (m); negative on land */
  diepte: Float64Array;
  bodem: number;
}

/** The ground's heights, and its colours: row by row, since this is the longest part. */
function* bouwLand(L: Landscape, theme: Theme, m: MeshData): Generator<void, Blok> {
  const n = CELLEN;
  const x0 = L.minX - RAND;
  const z0 = L.minZ - RAND;
  const dx = (L.maxX + RAND - x0) / n;
  const dz = (L.maxZ + RAND - z0) / n;
  const bodemZee = L.zeeNiveau === null ? -Infinity : L.zeeNiveau - 4;
  const hoogten = new Float64Array((n + 1) ** 2);
  const diepte = new Float64Array(hoogten.length);
  const h = (i: number, j: number): number =>
    hoogten[Math.max(0, Math.min(n, i)) * (n + 1) + Math.max(0, Math.min(n, j))];
  for (let i = 0; i <= n; i++) {
    for (let j = 0; j <= n; j++) {
      const { y } = L.hoogte(x0 + i * dx, z0 + j * dz);
      hoogten[i * (n + 1) + j] = Math.max(bodemZee, y);
      diepte[i * (n + 1) + j] = (L.zeeNiveau ?? y) - y;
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
      const steil = Math.min(1.5, Math.hypot(hx, hz) / (2 * dx));
      m.p.push(x, y, z);
      m.n.push(...V3.norm([-hx / (2 * dx), 1, -hz / (2 * dz)]));
      m.c.push(...terreinKleur(L, theme, x, z, y, steil));
      if (i === n || j === n) continue;
      const a = i * (n + 1) + j;
      m.i.push(a, a + n + 2, a + n + 1, a, a + 1, a + n + 2);
    }
    yield;
  }
  return { x0, z0, dx, dz, hoogten, diepte, bodem: Math.min(...hoogten) - DIEP };
}

/** The cut sides of the block, in layers of earth. */
function bouwZijden(b: Blok, m: MeshData, aarde: Vec3): void {
  const n = CELLEN;
  const punt = (i: number, j: number): Vec3 => [
    b.x0 + i * b.dx,
    b.hoogten[i * (n + 1) + j],
    b.z0 + j * b.dz,
  ];
  const rand: Vec3[] = [];
  for (let k = 0; k < n; k++) rand.push(punt(k, 0));
  for (let k = 0; k < n; k++) rand.push(punt(n, k));
  for (let k = n; k > 0; k--) rand.push(punt(k, n));
  for (let k = n; k > 0; k--) rand.push(punt(0, k));
  const cx = b.x0 + (n * b.dx) / 2;
  const cz = b.z0 + (n * b.dz) / 2;
  const lagen = [1.2, 0.72, 0.95, 0.5];
  rand.forEach((p, k) => {
    const q = rand[(k + 1) % rand.length];
    const langsX = Math.abs(q[0] - p[0]) > Math.abs(q[2] - p[2]);
    const nrm: Vec3 = langsX ? [0, 0, Math.sign(p[2] - cz)] : [Math.sign(p[0] - cx), 0, 0];
    for (let laag = 0; laag < lagen.length; laag++) {
      // The topsoil follows the ground; deeper layers lie ever flatter.
      const hoogte = (top: number, t: number): number => top + (b.bodem - top) * t ** 0.8;
      const t0 = laag / lagen.length;
      const t1 = (laag + 1) / lagen.length;
      const basis = m.p.length / 3;
      m.p.push(p[0], hoogte(p[1], t0), p[2], q[0], hoogte(q[1], t0), q[2]);
      m.p.push(q[0], hoogte(q[1], t1), q[2], p[0], hoogte(p[1], t1), p[2]);
      for (let v = 0; v < 4; v++) {
        m.n.push(...nrm);
        m.c.push(...mulc(aarde, lagen[laag]));
      }
      m.i.push(basis, basis + 1, basis + 2, basis, basis + 2, basis + 3);
    }
  });
}

const ONDIEP: Vec3 = [0.24, 0.62, 0.66];
const DIEPZEE: Vec3 = [0.04, 0.17, 0.36];
const IJSZEE: Vec3 = [0.62, 0.78, 0.88];

/** The sea: light over the shallows, dark farther out, and a block of water down to the ground. */
function bouwZee(b: Blok, zee: number, bioom: Bioom): THREE.Mesh {
  const m = leegMesh();
  const n = CELLEN;
  const y = zee - 0.8;
  const diep = bioom === 'ijs' ? IJSZEE : DIEPZEE;
  const ondiep = bioom === 'ijs' ? SNEEUW : ONDIEP;
  const kleur = (d: number): Vec3 => mixc(ondiep, diep, Math.min(1, Math.max(0, d) / 14) ** 0.6);
  // A hair inside the earth's sides, so that the two don't flicker.
  const in_ = (k: number): number => Math.min(n - 0.2, Math.max(0.2, k));
  for (let i = 0; i <= n; i++) {
    for (let j = 0; j <= n; j++) {
      const k = i * (n + 1) + j;
      m.p.push(b.x0 + in_(i) * b.dx, y, b.z0 + in_(j) * b.dz);
      m.n.push(0, 1, 0);
      m.c.push(...kleur(b.diepte[k]));
      const hoeken = [k, k + 1, k + n + 1, k + n + 2];
      if (i === n || j === n || hoeken.every((h) => b.diepte[h] < -1)) continue;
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

/** Three strips: kerb, asphalt, kerb; the first stretch is the chequered start line. */
function bouwWeg(path: TrackPath, groot: number): MeshData {
  const m = leegMesh();
  const half = ROAD_HALF * groot;
  const streep = Math.round(2.6 * groot);
  const kerbs = half + 1.7 * groot * KERB_W;
  const dwars = [-kerbs, -half, half, kerbs];
  const { samples } = path;
  for (let i = 0; i < samples.length; i++) {
    const kerb = KERB[Math.floor(i / streep) % 2];
    const baan = i < 3 ? mulc([1, 1, 1], i === 1 ? 0.95 : 0.05) : ASFALT;
    for (let strook = 0; strook < 3; strook++) {
      const basis = m.p.length / 3;
      for (const [s, d] of [
        [samples[i], strook + 1],
        [samples[i], strook],
        [samples[(i + 1) % samples.length], strook],
        [samples[(i + 1) % samples.length], strook + 1],
      ] as const) {
        const v = dwars[d];
        const op = d === 0 || d === 3 ? 0.75 : 0.6;
        m.p.push(s.x + s.right[0] * v, s.y + op, s.z + s.right[2] * v);
        m.n.push(0, 1, 0);
        m.c.push(...(strook === 1 ? baan : kerb));
      }
      m.i.push(basis, basis + 1, basis + 2, basis, basis + 2, basis + 3);
    }
  }
  return m;
}

const SNEEUW: Vec3 = [0.87, 0.91, 0.95];

/** A tree as one sees it from a table's height. */
function boomVorm(bioom: Bioom): MeshData {
  const m = leegMesh();
  const stam: Vec3 = [0.3, 0.2, 0.13];
  doos(m, -0.45, -1, -0.45, 0.45, 3, 0.45, stam);
  if (bioom === 'kust' || bioom === 'boer') {
    bol(m, 0, 6.2, 0, 3.5, 3.7, 3.5, [0.31, 0.48, 0.2], 8, 6);
    bol(m, 1.4, 7.9, 0.5, 2.2, 2.3, 2.2, [0.42, 0.6, 0.25], 7, 5);
  } else if (bioom === 'duin' || bioom === 'mexico') {
    bol(m, 0, 4.4, 0, 3.4, 1.9, 3.4, [0.5, 0.55, 0.25], 8, 5);
  } else {
    const naald: Vec3 = bioom === 'ijs' ? [0.3, 0.42, 0.42] : [0.15, 0.35, 0.2];
    const top = bioom === 'ijs' ? SNEEUW : mixc(naald, [0.45, 0.62, 0.3], 0.45);
    kegel(m, 0, 1.6, 0, 3.4, 5.6, naald, 8);
    kegel(m, 0, 4.4, 0, 2.7, 4.9, mixc(naald, top, 0.45), 8);
    kegel(m, 0, 7, 0, 1.8, 4.4, top, 8);
  }
  m.glad = 50;
  return m;
}

/** Trees, or in a city buildings, where the road leaves room. The order of the draws counts. */
function strooi(def: CircuitDef, L: Landscape, nacht: boolean, groot: number): THREE.Object3D {
  const groep = new THREE.Group();
  const r = rng(def.id.length * 31 + 5);
  const bomen: MeshInstance[] = [];
  const huizen: (MeshInstance & { h: number })[] = [];
  for (let k = 0; k < 900; k++) {
    const x = L.minX - RAND + r() * (L.maxX - L.minX + 2 * RAND);
    const z = L.minZ - RAND + r() * (L.maxZ - L.minZ + 2 * RAND);
    const { d, y } = L.hoogte(x, z);
    if (d < 18 || (L.zeeNiveau !== null && y < L.zeeNiveau + 1)) continue;
    if (L.bioom === 'stad') {
      if (d > 30 && r() < 0.35) huizen.push({ x, y, z, h: 8 + 30 * r() });
    } else if (r() < (L.bioom === 'duin' ? 0.08 : 0.7)) {
      const scale = groot * (0.7 + 0.8 * r());
      const licht = 0.82 + 0.18 * (((x * 7 + z * 13) % 5) / 5);
      bomen.push({ x, y, z, scale, rot: x, tint: [licht, licht, licht] });
    }
  }
  if (bomen.length) {
    const mat = new THREE.MeshStandardMaterial({ vertexColors: true, roughness: 0.85 });
    groep.add(instanties(geometry(boomVorm(L.bioom)), mat, bomen));
  }
  if (huizen.length) groep.add(bouwHuizen(huizen, nacht, groot));
  return groep;
}

const GEVELS: readonly Vec3[] = ['#e7dccb', '#d6c7b0', '#f2ece2', '#cdbfa8', '#e9d3b5'].map(
  hex2rgb3,
);

let ramen: THREE.Texture | undefined;

/** Rows of windows; by night some are lit. */
function raamBeeld(): THREE.Texture {
  ramen ??= canvasTex(64, 128, (ctx, w, h) => {
    ctx.fillStyle = '#05070f';
    ctx.fillRect(0, 0, w, h);
    const r = rng(868);
    for (let y = 8; y < h - 16; y += 24)
      for (let x = 8; x < w - 8; x += 18) {
        const aan = r();
        ctx.fillStyle = aan > 0.5 ? `rgba(255,${170 + 60 * aan},110,${aan})` : '#10162a';
        ctx.fillRect(x, y, 12, 13);
      }
  });
  return ramen;
}

function bouwHuizen(
  huizen: readonly (MeshInstance & { h: number })[],
  nacht: boolean,
  groot: number,
): THREE.Object3D {
  const breed = 11 * groot;
  const geo = new THREE.BoxGeometry(breed, 1, breed).translate(0, 0.5, 0);
  const dak = new THREE.MeshStandardMaterial({ roughness: 0.7 });
  const wand = dak.clone();
  if (nacht) {
    wand.emissive.set('#ffffff');
    wand.emissiveMap = raamBeeld();
    wand.emissiveIntensity = 0.8;
  }
  const im = instanties(geo, dak, huizen);
  im.material = [wand, wand, dak, dak, wand, wand];
  const stand = new THREE.Matrix4();
  const kleur = new THREE.Color();
  huizen.forEach(({ x, y, z, h }, nr) => {
    im.setMatrixAt(nr, stand.makeScale(1, h * groot, 1).setPosition(x, y - 2, z));
    const [r, g, b] = nacht ? [0.31, 0.33, 0.42] : GEVELS[nr % GEVELS.length];
    im.setColorAt(nr, kleur.setRGB(r, g, b, THREE.SRGBColorSpace));
  });
  return im;
}

function bouwStart(path: TrackPath): THREE.Mesh {
  const m = leegMesh();
  const oranje: Vec3 = [1, 0.36, 0.05];
  const uit = ROAD_HALF + 2;
  for (const kant of [-uit, uit]) doos(m, kant - 0.8, -4, -0.8, kant + 0.8, 9, 0.8, oranje);
  doos(m, -uit - 1, 8.4, -0.9, uit + 1, 11, 0.9, oranje);
  const mat = new THREE.MeshStandardMaterial({
    vertexColors: true,
    emissive: '#ff5500',
    emissiveIntensity: 0.4,
  });
  const poort = new THREE.Mesh(geometry(m), mat);
  const s = path.samples[0];
  poort.position.set(s.x, s.y, s.z);
  poort.rotation.y = Math.PI / 2 - s.heading;
  poort.castShadow = true;
  return poort;
}

/** The light that drives laps, and its trail. */
export function maakStip(): Pick<Maquette, 'stip' | 'spoor' | 'spoorPos' | 'd'> {
  const stip = new THREE.Mesh(
    new THREE.SphereGeometry(3.2, 16, 12),
    new THREE.MeshBasicMaterial({ color: '#ffd9a0' }),
  );
  const gloed = new THREE.Sprite(
    new THREE.SpriteMaterial({
      map: gloeiKaart(),
      color: '#ff7a1a',
      blending: THREE.AdditiveBlending,
      depthWrite: false,
    }),
  );
  gloed.scale.setScalar(34);
  stip.add(gloed);
  const spoorPos = new Float32Array(SPOOR * 3);
  const kleuren = new Float32Array(SPOOR * 3);
  for (let i = 0; i < SPOOR; i++) kleuren.set(mulc([1, 0.45, 0.1], 1 - i / SPOOR), i * 3);
  const geo = new THREE.BufferGeometry();
  geo.setAttribute('position', new THREE.BufferAttribute(spoorPos, 3));
  geo.setAttribute('color', new THREE.BufferAttribute(kleuren, 3));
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

/** Builds a circuit's model piece by piece, so that the picker never stands still. */
export function* bouwMaquette(def: CircuitDef): Generator<void, Maquette> {
  for (const { eigen: bouw } of MAQUETTE_LAGEN) {
    const m = bouw?.(def);
    if (m) return m;
  }
  const path = padVan(def);
  yield;
  const theme = themeFor(def.theme);
  const bioom = eigen(BIOOM, def.id) ?? 'bos';
  const L = maakLandschap(path, bioom);
  yield;

  const groep = new THREE.Group();
  const land = leegMesh();
  const blok = yield* bouwLand(L, theme, land);
  bouwZijden(blok, land, AARDE[bioom] ?? [0.3, 0.22, 0.16]);
  const grond = new THREE.Mesh(
    geometry(land),
    new THREE.MeshStandardMaterial({
      vertexColors: true,
      roughness: 0.92,
      side: THREE.DoubleSide,
    }),
  );
  grond.receiveShadow = true;
  grond.castShadow = true;
  groep.add(grond);
  yield;

  const breed = CELLEN * blok.dx;
  const lang = CELLEN * blok.dz;
  const straal = Math.max(breed, lang) / 2;
  const groot = clamp(straal / MAAT, ...GROOT);
  const cx = blok.x0 + breed / 2;
  const cz = blok.z0 + lang / 2;
  if (L.zeeNiveau !== null) {
    const zee = bouwZee(blok, L.zeeNiveau, bioom);
    zee.receiveShadow = true;
    zee.renderOrder = 1;
    groep.add(zee);
    yield;
  }

  const weg = new THREE.Mesh(
    geometry(bouwWeg(path, groot)),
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
  weg.receiveShadow = true;
  const poort = bouwStart(path);
  poort.scale.setScalar(groot);
  groep.add(weg, poort);
  yield;
  groep.add(strooi(def, L, theme.sterren > 0.3, groot));
  yield;

  const stip = maakStip();
  stip.stip.scale.setScalar(groot / GROOT[0]);
  groep.add(stip.stip, stip.spoor);
  const m: Maquette = { groep, path, theme, straal, ...stip };
  for (const { erbij } of MAQUETTE_LAGEN) {
    erbij?.(m, def, L);
    yield;
  }
  groep.position.set(-cx, -(blok.bodem + DIEP), -cz);
  // The group turns about the table's middle, so it stands in one that lies there.
  const tafel = new THREE.Group();
  tafel.add(groep);
  return { ...m, groep: tafel };
}
