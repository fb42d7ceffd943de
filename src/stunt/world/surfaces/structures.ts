/**
 * What the show around a stunt track builds: steel and concrete with lights on it, and the pictures
 * that hang there. Every part adds its own; all of it then takes a few draws.
 */
import * as THREE from 'three';
import type { Vec3 } from '../../../core/base/math';
import { kwaliteit } from '../../../core/base/quality';
import { canvasTex } from '../../../core/shapes/canvas';
import type { MeshInstance } from '../../../core/shapes/mesh';
import { Faces } from '../../../world/base/faces';
import { TvFaces } from '../../../world/screens/tvfaces';
import { gk216Poster, POSTER_COUNT } from '../../../world/trackside/posters';
import { glowing } from './materials';
import { type Frame, Skin, type Tone } from './skin';

/** Side of the ground cells in which structures are drawn (m); on "laag", where draws are dear, all are one. */
const CELL = 640;
const CELL_LOW = 1e5;
/** Size of a poster in the picture that holds all of them (px). */
const POSTER = [512, 192] as const;

/** Upright, with its front turned by `rot` (rad). */
export const upright = ({ x, y, z, rot = 0 }: MeshInstance): Frame => {
  const [c, s] = [Math.cos(rot), Math.sin(rot)];
  return { p: [x, y, z], r: [c, 0, -s], u: [0, 1, 0], t: [s, 0, c] };
};

/**
 * A picture on one side of a frame's middle: it looks along t, or the other way. `part` is what it
 * shows: u and v of its lower left corner and of its upper right one.
 */
export function picturePanel(
  skin: Skin,
  { p, r, u, t }: Frame,
  [x, y, out]: Readonly<Vec3>,
  way: 1 | -1,
  [wide, high]: readonly [number, number],
  [u0, v0, u1, v1]: readonly number[],
  look: Tone,
): void {
  const normal = t.map((v) => way * v) as Vec3;
  const corner = (a: number, b: number): number => {
    const aside = x + way * (a - 0.5) * wide;
    const up = y + (b - 0.5) * high;
    const place = p.map((v, k) => v + aside * r[k] + up * u[k] + way * out * t[k]) as Vec3;
    return skin.corner(place, normal, u0 + a * (u1 - u0), v0 + b * (v1 - v0), look);
  };
  const first = corner(0, 0);
  corner(1, 0);
  corner(1, 1);
  corner(0, 1);
  skin.triangle(first, first + 1, first + 2);
  skin.triangle(first, first + 2, first + 3);
}

/** All posters below each other. */
const posterSheet = (): THREE.Texture =>
  canvasTex(POSTER[0], POSTER[1] * POSTER_COUNT, (c) => {
    for (let k = 0; k < POSTER_COUNT; k++)
      c.drawImage(gk216Poster(k).image as HTMLCanvasElement, 0, k * POSTER[1], ...POSTER);
  });

export class Structures {
  private readonly cells = new Map<string, Skin>();
  private readonly posters = new Faces();
  readonly tv = new TvFaces();

  /** Holds the steel, concrete and lamps that stand at a place. */
  at({ x, z }: Pick<MeshInstance, 'x' | 'z'>): Skin {
    const side = kwaliteit() === 'laag' ? CELL_LOW : CELL;
    const key = `${Math.round(x / side)},${Math.round(z / side)}`;
    let skin = this.cells.get(key);
    if (!skin) this.cells.set(key, (skin = new Skin()));
    return skin;
  }

  /** Poster `nr`, round the seven, on a face that looks along its spot's +z. */
  poster(nr: number, spot: MeshInstance, wide: number, high: number, out = 0): void {
    const row = nr % POSTER_COUNT;
    const part = [0, 1 - (row + 1) / POSTER_COUNT, 1, 1 - row / POSTER_COUNT];
    this.posters.one(spot, wide, high, out, part);
  }

  place(group: THREE.Object3D): void {
    const material = glowing({ roughness: 0.65, metalness: 0.2 });
    for (const skin of this.cells.values()) {
      const o = new THREE.Mesh(skin.geometry(), material);
      o.castShadow = kwaliteit() !== 'laag';
      o.receiveShadow = true;
      this.add(group, o);
    }
    this.tv.place(group);
    if (this.posters.isEmpty()) return;
    const lit = new THREE.MeshBasicMaterial({ map: posterSheet(), toneMapped: false });
    this.add(group, new THREE.Mesh(this.posters.shape(), lit));
  }

  /** Who planned it has tested each of its places. */
  private add(group: THREE.Object3D, o: THREE.Mesh): void {
    o.userData.brok = o.userData.gk213Laat = true;
    group.add(o);
  }
}
