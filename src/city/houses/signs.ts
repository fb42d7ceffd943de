/** Light advertising: signs, screens and roof boards in Tokyo, billboards and screens in New York. */
import * as THREE from 'three';
import { hex2rgb3, mulc, type Vec3 } from '../../core/base/math';
import { kwaliteit } from '../../core/base/quality';
import { decorAnim } from '../../core/picture/engine';
import { instances } from '../../core/shapes/geometry';
import type { MeshInstance } from '../../core/shapes/mesh';
import { ROAD_EDGE } from '../../track/model/circuits';
import { gkKitBanner } from '../../world/models/materials';
import { gk216Poster, POSTER_COUNT } from '../../world/trackside/posters';
import { CityLayer, type Stad2Mesh } from '../base/mesh';
import { pick, type Site } from '../base/site';
import { newYorkBoards } from './billboards';
import { type Front, type House, type PicturePart, plate, uprightFace } from './house';
import { NEON, stad2Neon } from './shops';

interface Facing {
  x: number;
  z: number;
  nx: number;
  nz: number;
  /** its bottom (m) */
  y: number;
}

export interface Sign extends Facing {
  h: number;
  /** which of the eight signs of the picture */
  i: number;
  /** a wide billboard */
  breed: boolean;
  /** stands out from the wall */
  uit: boolean;
}

export interface Screen extends Facing {
  w: number;
  /** 0 for a roof board, whose height follows from its width */
  h: number;
  i: number;
}

export interface Signs {
  neon: Sign[];
  screens: Screen[];
}

/** How far signs and screens hang before a wall, and roof boards stand behind it (m). */
const BEFORE = 0.9;
const SCREEN_BEFORE = 0.7;
const ROOF_BACK = 3;
/** Faces up to here from the track get advertising, and so many in all (m). */
const SEEN = 140;
/** On "laag" only what hangs right beside the track is kept (m). */
const SEEN_LOW = 30;
const MOST_SCREENS = 360;
/** Boards on roofs only up to here from the track (m). */
const ROOFS_SEEN = 70;
const MOST_SIGNS = 1000;
/** No sign stands out where that would bring it nearer to the track than this (m). */
const CLEAR = ROAD_EDGE + 3;
const SIGN_WIDE = 2.4;
/** A flat sign hangs so much before one that it overlaps (m). */
const OVERLAP = 0.07;
const BOARD_WIDE = 7;

const shifted = ({ x, z, nx, nz }: Front, along: number, out: number): Omit<Facing, 'y'> => ({
  x: x - nz * along + nx * out,
  z: z + nx * along + nz * out,
  nx,
  nz,
});

/** Along this line of the grid the houses of New York are covered in billboards, between two others. */
const SQUARE = { x: 5, from: 2, to: 4 };
const SQUARE_WIDE = 90;

/** Whether a house of New York stands at the square of its billboards. */
const atSquare = ({ stijl, gx, gz }: Site, { at: [x, z] }: House): boolean =>
  stijl === 'ny' &&
  Math.abs(x - gx(SQUARE.x)) < SQUARE_WIDE &&
  z > gz(SQUARE.from) - SQUARE_WIDE &&
  z < gz(SQUARE.to) + SQUARE_WIDE;

/** Every other house there has screens, not billboards. */
const hasScreens = (site: Site, house: House): boolean =>
  atSquare(site, house) && house.nr % 2 === 0;

/** Signs on the outer side of a house: many in Tokyo, a billboard now and then in New York. */
function houseSigns(site: Site, house: House, neon: Sign[]): void {
  const { fronts, high, y } = house;
  const { r, stijl } = site;
  const tokyo = stijl === 'tokio';
  if (fronts.length === 0 || hasScreens(site, house)) return;
  const chance = tokyo ? 0.92 : atSquare(site, house) ? 1 : 0.22;
  for (let k = 0; k < (tokyo ? 6 : chance < 1 ? 1 : 2); k++) {
    if (r() > chance) continue;
    const front = pick(r, fronts);
    const room = Math.max(0, front.wide - (tokyo ? 2 : BOARD_WIDE + 1));
    const spot = shifted(front, (r() - 0.5) * room, BEFORE);
    // One billboard above the other.
    const bottom = y + 6 + 4 * r() + (tokyo ? 0 : 17 * k);
    const h = tokyo ? 8 + r() * Math.min(22, Math.max(0, high - 14)) : 9 + 4 * r();
    const i = Math.floor(8 * r());
    if (!tokyo && front.wide < BOARD_WIDE) continue;
    const fits = Math.min(h, y + high - bottom - 0.5);
    const uit = tokyo && r() < 0.55;
    if (fits > 3) neon.push({ ...spot, y: bottom, h: fits, i, breed: !tokyo, uit });
  }
}

/** Screens, signs and roof boards on every front that looks toward the track, the nearest first. */
function trackFronts(
  site: Site,
  houses: readonly House[],
  { neon, screens }: Signs,
  here: (house: House) => boolean = () => true,
): void {
  const { r, road, stijl } = site;
  const faces: { d: number; f: Front; h: House }[] = [];
  for (const h of houses) {
    if (h.high < 14 || h.road > SEEN || !here(h)) continue;
    const [x0, z0, x1, z1] = h.at;
    const [x, z] = [(x0 + x1) / 2, (z0 + z1) / 2];
    for (const f of [
      { x: x0, z, nx: -1, nz: 0, wide: z1 - z0 },
      { x: x1, z, nx: 1, nz: 0, wide: z1 - z0 },
      { x, z: z0, nx: 0, nz: -1, wide: x1 - x0 },
      { x, z: z1, nx: 0, nz: 1, wide: x1 - x0 },
    ]) {
      const d = road(f.x, f.z);
      if (d > SEEN || f.wide < (h.model ? 5 : 9) || road(f.x + 12 * f.nx, f.z + 12 * f.nz) > d - 6)
        continue;
      faces.push({ d, f, h });
    }
  }
  faces.sort((a, b) => a.d - b.d);
  let screensMade = 0;
  let signsMade = 0;
  for (const { f, h } of faces) {
    if (screensMade < MOST_SCREENS && r() < 0.85 && h.high > 20 && f.wide >= 9) {
      const w = Math.min(f.wide - 3, 10 + 18 * r());
      const high = Math.min(h.high - 9, w * (0.5 + 0.4 * r()));
      const spot = shifted(f, (r() - 0.5) * Math.max(0, f.wide - w - 3), SCREEN_BEFORE);
      const y = h.y + 7 + r() * Math.max(1, Math.min(40, h.high - high - 10));
      screens.push({ ...spot, y, w, h: high, i: Math.floor(9 * r()) });
      screensMade++;
    }
    if (stijl !== 'tokio') continue;
    const stands = road(f.x + 4 * f.nx, f.z + 4 * f.nz) > CLEAR;
    const n = 2 + Math.floor(3 * r());
    for (let j = 0; j < n && signsMade < MOST_SIGNS; j++, signsMade++) {
      const along = (j / Math.max(1, n - 1) - 0.5) * Math.max(0, f.wide - 4);
      const y = h.y + 5 + 3 * r();
      const long = Math.min(7 + r() * Math.max(2, Math.min(24, h.high - 12)), h.y + h.high - y);
      const i = Math.floor(8 * r());
      const uit = stands && r() < 0.7;
      neon.push({ ...shifted(f, along, BEFORE), y, h: long, i, breed: false, uit });
    }
    if (r() < 0.5 && h.high < 80 && !h.model && h.road < ROOFS_SEEN)
      screens.push({
        ...shifted(f, 0, -ROOF_BACK),
        y: h.y + h.high + 1,
        w: Math.min(f.wide - 2, 12 + 10 * r()),
        h: 0,
        i: Math.floor(9 * r()),
      });
  }
}

export function planSigns(site: Site, houses: readonly House[]): Signs {
  const signs: Signs = { neon: [], screens: [] };
  if (site.stijl !== 'tokio' && site.stijl !== 'ny') return signs;
  for (const house of houses) if (house.road < 80) houseSigns(site, house, signs.neon);
  if (site.stijl === 'tokio') trackFronts(site, houses, signs);
  else trackFronts(site, houses, signs, (house) => hasScreens(site, house));
  if (kwaliteit() !== 'laag') return signs;
  const near = ({ x, z }: Facing) => site.road(x, z) < SEEN_LOW;
  return { neon: signs.neon.filter(near), screens: signs.screens.filter(near) };
}

const NEON_COLOURS = NEON.map(hex2rgb3);
const WHITE: Vec3 = [1, 1, 1];

/** An upright picture `w` wide, `out` metres before its place, as one reads it from the street. */
const picture = (
  m: Stad2Mesh,
  at: Omit<Facing, 'y'>,
  w: number,
  y0: number,
  y1: number,
  out: number,
  part?: PicturePart,
): void => uprightFace(m, at, -w / 2, w / 2, out, y0, y1, WHITE, part);

export const signPictures = ({ stijl }: Pick<Site, 'stijl'>): THREE.Texture =>
  stijl === 'tokio' ? stad2Neon() : newYorkBoards();

/** How many others each flat sign hangs before: in one plane with those that it covers it would flicker. */
function ranksOf(neon: readonly Sign[]): number[] {
  const ranks: number[] = [];
  for (const [nr, s] of neon.entries()) {
    let rank = 0;
    for (let k = 0; k < nr && !s.uit; k++) {
      const o = neon[k];
      const covers =
        !o.uit &&
        Math.hypot(s.x - o.x, s.z - o.z) < (s.breed ? BOARD_WIDE : SIGN_WIDE) &&
        s.y < o.y + o.h &&
        o.y < s.y + s.h;
      if (covers) rank = Math.max(rank, ranks[k] + 1);
    }
    ranks.push(rank);
  }
  return ranks;
}

/** In Tokyo two groups, which flicker each at its own pace. */
function placeNeon(site: Site, neon: readonly Sign[], group: THREE.Object3D, moves: boolean) {
  const ranks = ranksOf(neon);
  const bright = site.night ? 1.8 : 1.1;
  const groups = site.stijl === 'tokio' ? 2 : 1;
  for (let k = 0; k < groups; k++) {
    const layer = new CityLayer(WHOLE);
    neon.forEach((s, nr) => {
      if (nr % groups !== k) return;
      const row = s.i > 3 ? 0 : 0.5;
      const u = s.breed
        ? ([(s.i % 4) / 4, ((s.i % 4) + 1) / 4, row, row + 0.5] as const)
        : ([s.i / 8, (s.i + 1) / 8, 0, 1] as const);
      const m = layer.at(s.x, s.z);
      if (!s.uit) {
        const out = OVERLAP * ranks[nr];
        picture(m, s, s.breed ? BOARD_WIDE : SIGN_WIDE, s.y, s.y + s.h, out, u);
        return;
      }
      // Square to the wall, from just before it.
      const w = 1.2 * SIGN_WIDE;
      const middle = { x: s.x + (s.nx * w) / 2, z: s.z + (s.nz * w) / 2 };
      for (const side of [1, -1])
        picture(m, { ...middle, nx: -s.nz * side, nz: s.nx * side }, w, s.y, s.y + s.h, 0.06, u);
    });
    const mat = new THREE.MeshBasicMaterial({
      map: signPictures(site),
      toneMapped: false,
      side: site.stijl === 'tokio' ? THREE.FrontSide : THREE.DoubleSide,
      color: new THREE.Color(bright, bright, bright),
    });
    layer.place(group, () => mat);
    if (!moves || groups === 1) continue;
    const pace = k ? 5.3 : 3.7;
    decorAnim.push(function neonFlicker(t) {
      const on = Math.sin(t * pace + 2 * k) > -0.55 ? 1 : 0.25;
      const flash = Math.floor(9 * t + 3 * k) % 23 === 0 ? 0.2 : 1;
      mat.color.setScalar(bright * on * flash);
    });
  }
}

/** A few triangles each: one draw holds those of the whole city (m). */
const WHOLE = 6000;

/** So many kinds of posters there are on "laag": each is a draw. */
const POSTERS_LOW = 2;

const HOUSING: Vec3 = [0.08, 0.09, 0.11];
const RIMS: readonly Vec3[] = [
  [1, 0.16, 0.54],
  [0.2, 0.9, 1],
  [1, 0.85, 0.2],
  [0.6, 0.3, 1],
  [0.2, 1, 0.5],
];

/** A box along a wall, from `d0` to `d1` before its place. */
const bar = (
  m: Stad2Mesh,
  s: Facing,
  w: number,
  y0: number,
  y1: number,
  d0: number,
  d1: number,
  colour: Vec3,
  middle = 0,
): void => plate(m, s, middle - w / 2, middle + w / 2, d0, d1, y0, y1, colour);

function placeScreens(site: Site, screens: readonly Screen[], group: THREE.Object3D): void {
  const pictures = Array.from({ length: POSTER_COUNT + 1 }, () => new CityLayer(WHOLE));
  const housing = new CityLayer(1200);
  const rims = new CityLayer(WHOLE);
  const bulbs: MeshInstance[] = [];
  // Two in nine show a moving picture.
  const sorts = kwaliteit() === 'laag' ? POSTERS_LOW : POSTER_COUNT + 2;
  for (const s of screens) {
    const box = housing.at(s.x, s.z);
    const poster = (i: number) => pictures[Math.min(i % sorts, POSTER_COUNT)].at(s.x, s.z);
    if (s.h > 0) {
      const top = s.y + s.h;
      bar(box, s, s.w + 0.8, s.y - 0.4, top + 0.4, -0.45, 0.05, HOUSING);
      picture(poster(s.i), s, s.w, s.y, top, 0.12);
      const colour = RIMS[s.i % RIMS.length];
      bar(rims.at(s.x, s.z), s, s.w + 1, s.y - 0.55, s.y - 0.3, 0, 0.3, colour);
      bar(rims.at(s.x, s.z), s, s.w + 1, top + 0.3, top + 0.55, 0, 0.3, colour);
      continue;
    }
    const h = 0.42 * s.w;
    for (const a of [-0.35, 0.35]) bar(box, s, 0.4, s.y, s.y + 4, -0.5, -0.1, HOUSING, a * s.w);
    bar(box, s, s.w + 0.6, s.y + 3.7, s.y + 4.3 + h, -0.3, 0, HOUSING);
    picture(poster(s.i + 3), s, s.w, s.y + 4, s.y + 4 + h, 0.08);
    for (let k = 0; k < 12; k++) {
      const a = (k / 11 - 0.5) * s.w;
      bulbs.push({
        x: s.x + s.nz * a + 0.3 * s.nx,
        y: s.y + 4.5 + h,
        z: s.z - s.nx * a + 0.3 * s.nz,
      });
    }
  }
  const bright = site.night ? 1.15 : 1;
  pictures.forEach((layer, i) => {
    layer.place(
      group,
      () =>
        new THREE.MeshBasicMaterial({
          map: i < POSTER_COUNT ? gk216Poster(i) : gkKitBanner(),
          toneMapped: false,
          color: new THREE.Color(bright, bright, bright),
        }),
    );
  });
  housing.place(group, () => new THREE.MeshLambertMaterial({ vertexColors: true }));
  rims.place(group, () => new THREE.MeshBasicMaterial({ vertexColors: true, toneMapped: false }));
  if (bulbs.length === 0 || kwaliteit() === 'laag') return;
  const mat = new THREE.MeshBasicMaterial({ color: 0xfff1b0, toneMapped: false });
  const o = instances(new THREE.OctahedronGeometry(0.22), mat, bulbs);
  o.castShadow = o.receiveShadow = false;
  o.computeBoundingSphere();
  o.userData.brok = true;
  o.userData.zicht = 300;
  group.add(o);
  const base = mat.color.clone();
  decorAnim.push(function roofBulbs(t) {
    mat.color.copy(base).multiplyScalar(Math.floor(4 * t) % 2 ? 1.6 : 0.6);
  });
}

/** Signs up to here from the track are mirrored in a wet road (m), with this strength. */
const MIRRORED = 32;
const MIRROR = 0.15;

/** The signs along the track, for what a wet road mirrors. */
function mirrorSigns(site: Site, neon: readonly Sign[]): void {
  const lamps = neon
    .filter((s, nr) => nr % 3 === 0 && site.road(s.x, s.z) < MIRRORED)
    .map(({ x, y, z, h, i }) => ({
      plek: [x, y + h / 2, z] as Vec3,
      voet: site.ground(x, z),
      kleur: mulc(NEON_COLOURS[i], MIRROR),
    }));
  site.L.lampen = [...(site.L.lampen ?? []), ...lamps];
}

/** `race`: with what moves, and with the screens; a model has only the neon. */
export function placeSigns(site: Site, signs: Signs, group: THREE.Object3D, race = true): void {
  if (signs.neon.length > 0) placeNeon(site, signs.neon, group, race);
  if (race) mirrorSigns(site, signs.neon);
  if (race && signs.screens.length > 0) placeScreens(site, signs.screens, group);
}
