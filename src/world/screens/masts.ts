/** Big double-sided screens on two posts beside the road, with bars of light above and below. */
import type * as THREE from 'three';
import type { Vec3 } from '../../core/base/math';
import type { Engine } from '../../core/picture/engine';
import { instances } from '../../core/shapes/geometry';
import { doos, leegMesh, type MeshData, type MeshInstance } from '../../core/shapes/mesh';
import { placeCopies } from '../base/scatter';
import { screenColour, splitLights } from '../base/shapes';
import { TvFaces } from './tvfaces';

/** What a builder of screens needs of a world, whichever kind it is. */
export interface MastSite {
  engine: Engine;
  groep: THREE.Object3D;
}

/** The foot of a mast; `kijk` turns its front. */
export interface MastSpot {
  x: number;
  y: number;
  z: number;
  /** turn of its front (rad) */
  kijk: number;
  /** from the ground to the lower edge of the screen (m); 9 without it */
  hoog?: number;
}

const HIGH = 9;
/** Posts reach so far into uneven ground (m). */
const FOOT = 3;

/** A mast without its screens, which lie at z = 0 and behind it. */
export interface MastKind {
  wide: number;
  high: number;
  /** how far its cabinet stands out around the screen, its thickness, and that of its posts (m) */
  rim: number;
  deep: number;
  post: number;
  steel: string;
  light: Vec3;
}

/** The mast up to so high; what is brighter than white shines. */
function mast({ wide, high, rim, deep, post, steel, light }: MastKind, up: number): MeshData {
  const m = leegMesh();
  const dark = screenColour('#111317');
  const z = -0.05 - deep / 2;
  for (const k of [-1, 1]) {
    const x = 0.35 * k * wide;
    doos(
      m,
      x - post / 2,
      -FOOT,
      z - post / 2,
      x + post / 2,
      up + 1,
      z + post / 2,
      screenColour(steel),
    );
  }
  const w = (wide + rim) / 2;
  doos(m, -w, up - rim / 2, z - deep / 2, w, up + high + rim / 2, z + deep / 2, dark);
  for (const y of [up - 0.65 - rim / 10, up + high + 0.65 + rim / 10])
    doos(m, -w - 0.1, y - 0.15, z - deep / 2 - 0.05, w + 0.1, y + 0.15, z + deep / 2 + 0.05, light);
  return m;
}

/** Draws copies of a shape whose lamps shine by day and by night. */
export function placeShining(
  { engine, groep }: MastSite,
  m: MeshData,
  spots: readonly MeshInstance[],
): void {
  const [rest, light] = splitLights(m);
  placeCopies(engine, groep, rest, spots);
  if (!light || spots.length === 0) return;
  const o = instances(engine.geometry(light), engine.zelfLicht, spots);
  o.castShadow = o.receiveShadow = false;
  o.computeBoundingSphere();
  o.userData.brok = true;
  groep.add(o);
}

/** Draws masts of one kind without their screens; returns where the middle of each screen is. */
export function placeMasts(
  site: MastSite,
  kind: MastKind,
  spots: readonly MastSpot[],
): (MeshInstance & { rot: number })[] {
  const heights = new Set(spots.map(({ hoog = HIGH }) => hoog));
  for (const up of heights) {
    const same = spots.filter(({ hoog = HIGH }) => hoog === up);
    placeShining(
      site,
      mast(kind, up),
      same.map(({ x, y, z, kijk }) => ({ x, y, z, rot: kijk })),
    );
  }
  return spots.map(({ x, y, z, kijk, hoog = HIGH }) => ({
    x,
    y: y + hoog + kind.high / 2,
    z,
    rot: kijk,
  }));
}

const ORANGE: Vec3 = [1.5, 0.3, 0.02];

/** TV masts with screens of `wide` by `high` metres; each side shows another channel. */
export function gk217TvMasten(
  site: MastSite,
  spots: readonly MastSpot[],
  wide: number,
  high: number,
): void {
  const kind: MastKind = {
    wide,
    high,
    rim: 1,
    deep: 0.9,
    post: 0.7,
    steel: '#2c3036',
    light: ORANGE,
  };
  const tv = new TvFaces();
  for (const [i, spot] of placeMasts(site, kind, spots).entries()) {
    tv.add(i, spot, wide, high);
    tv.add(i + 1, { ...spot, rot: spot.rot + Math.PI }, wide, high, kind.deep + 0.1);
  }
  tv.place(site.groep);
}
