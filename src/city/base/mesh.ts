/** Gathers the faces of many buildings that share one material into one textured mesh. */
import * as THREE from 'three';
import { mulc, type Vec3 } from '../../core/base/math';

type Uv = readonly [number, number];
type Corners<T> = readonly [T, T, T, T];

/** How far a wall's picture jumps at every corner of a house, as a share of a repeat. */
const CORNER_JUMP = 0.37;
/** Roofs read a little lighter than walls. */
const ROOF_LIGHT = 1.08;
/** The corners of a face that shows a whole picture. */
export const WHOLE_PICTURE: Corners<Uv> = [
  [0, 0],
  [1, 0],
  [1, 1],
  [0, 1],
];

/** ((b - a) x (c - a)) . n: above 0 when a, b, c run counter-clockwise seen from where n points. */
function stad2Draai(a: Vec3, b: Vec3, c: Vec3, n: Vec3): number {
  const [ux, uy, uz] = [b[0] - a[0], b[1] - a[1], b[2] - a[2]];
  const [vx, vy, vz] = [c[0] - a[0], c[1] - a[1], c[2] - a[2]];
  return (uy * vz - uz * vy) * n[0] + (uz * vx - ux * vz) * n[1] + (ux * vy - uy * vx) * n[2];
}

/** Corners that a mesh has room for at first. */
const FIRST_ROOM = 128;

const larger = (old: Float32Array): Float32Array<ArrayBuffer> => {
  const list = new Float32Array(2 * old.length);
  list.set(old);
  return list;
};

export class Stad2Mesh {
  private corners = 0;
  private points = 0;
  private place = new Float32Array(3 * FIRST_ROOM);
  private normal = new Float32Array(3 * FIRST_ROOM);
  private uv = new Float32Array(2 * FIRST_ROOM);
  private tint = new Float32Array(3 * FIRST_ROOM);
  private index = new Uint32Array(2 * FIRST_ROOM);

  /** positions (m), normals, places in the picture, colours and triangles; valid until more is added */
  get p(): Float32Array {
    return this.place.subarray(0, 3 * this.corners);
  }
  get n(): Float32Array {
    return this.normal.subarray(0, 3 * this.corners);
  }
  get u(): Float32Array {
    return this.uv.subarray(0, 2 * this.corners);
  }
  get c(): Float32Array {
    return this.tint.subarray(0, 3 * this.corners);
  }
  get i(): Uint32Array {
    return this.index.subarray(0, this.points);
  }

  private corner(p: Vec3, n: Vec3, uv: Uv, colour: Vec3): void {
    if (3 * this.corners === this.place.length) {
      this.place = larger(this.place);
      this.normal = larger(this.normal);
      this.uv = larger(this.uv);
      this.tint = larger(this.tint);
    }
    const k = 3 * this.corners;
    for (let axis = 0; axis < 3; axis++) {
      this.place[k + axis] = p[axis];
      this.normal[k + axis] = n[axis];
      this.tint[k + axis] = colour[axis];
    }
    this.uv[2 * this.corners] = uv[0];
    this.uv[2 * this.corners + 1] = uv[1];
    this.corners++;
  }

  private triangle(a: number, b: number, c: number): void {
    if (this.points + 3 > this.index.length) {
      const list = new Uint32Array(2 * this.index.length);
      list.set(this.index);
      this.index = list;
    }
    this.index[this.points] = a;
    this.index[this.points + 1] = b;
    this.index[this.points + 2] = c;
    this.points += 3;
  }

  quad(a: Vec3, b: Vec3, c: Vec3, d: Vec3, n: Vec3, uv: Corners<Uv>, colour: Vec3): void {
    const s = this.corners;
    this.corner(a, n, uv[0], colour);
    this.corner(b, n, uv[1], colour);
    this.corner(c, n, uv[2], colour);
    this.corner(d, n, uv[3], colour);
    const turned = stad2Draai(a, b, c, n) < 0;
    this.triangle(s, turned ? s + 2 : s + 1, turned ? s + 1 : s + 2);
    this.triangle(s, turned ? s + 3 : s + 2, turned ? s + 2 : s + 3);
  }

  tri(a: Vec3, b: Vec3, c: Vec3, n: Vec3, colour: Vec3): void {
    const s = this.corners;
    this.corner(a, n, WHOLE_PICTURE[0], colour);
    this.corner(b, n, WHOLE_PICTURE[1], colour);
    this.corner(c, n, WHOLE_PICTURE[2], colour);
    if (stad2Draai(a, b, c, n) < 0) this.triangle(s, s + 2, s + 1);
    else this.triangle(s, s + 1, s + 2);
  }

  /** A level rectangle that looks up; its picture repeats every `repeat` metres of the world. */
  floor(x0: number, z0: number, x1: number, z1: number, y: number, colour: Vec3, repeat = 1): void {
    const uv = (x: number, z: number): Uv => [x / repeat, z / repeat];
    this.quad(
      [x0, y, z1],
      [x1, y, z1],
      [x1, y, z0],
      [x0, y, z0],
      [0, 1, 0],
      [uv(x0, z1), uv(x1, z1), uv(x1, z0), uv(x0, z0)],
      colour,
    );
  }

  /**
   * The four walls of an upright box. `tegel` is what one repeat of the picture covers (m), `vBasis`
   * the height at which its rows begin.
   */
  muren(
    x0: number,
    z0: number,
    x1: number,
    z1: number,
    y0: number,
    y1: number,
    tegel: Uv,
    vBasis: number,
    uOff: number,
    colour: Vec3,
  ): void {
    const v0 = (y0 - vBasis) / tegel[1];
    const v1 = (y1 - vBasis) / tegel[1];
    let u = uOff;
    const wall = (ax: number, az: number, bx: number, bz: number, n: Vec3): void => {
      const end = u + Math.abs(bx - ax + bz - az) / tegel[0];
      this.quad(
        [ax, y0, az],
        [bx, y0, bz],
        [bx, y1, bz],
        [ax, y1, az],
        n,
        [
          [u, v0],
          [end, v0],
          [end, v1],
          [u, v1],
        ],
        colour,
      );
      u = end + CORNER_JUMP;
    };
    wall(x0, z1, x1, z1, [0, 0, 1]);
    wall(x1, z1, x1, z0, [1, 0, 0]);
    wall(x1, z0, x0, z0, [0, 0, -1]);
    wall(x0, z0, x0, z1, [-1, 0, 0]);
  }

  /** A box without a bottom. */
  doos(x0: number, z0: number, x1: number, z1: number, y0: number, y1: number, colour: Vec3): void {
    this.muren(x0, z0, x1, z1, y0, y1, [1, 1], 0, 0, colour);
    this.quad(
      [x0, y1, z1],
      [x1, y1, z1],
      [x1, y1, z0],
      [x0, y1, z0],
      [0, 1, 0],
      WHOLE_PICTURE,
      mulc(colour, ROOF_LIGHT),
    );
  }

  /** The renderer's geometry; the lists stay. */
  geo(): THREE.BufferGeometry {
    const g = new THREE.BufferGeometry();
    g.setAttribute('position', new THREE.BufferAttribute(this.p.slice(), 3));
    g.setAttribute('normal', new THREE.BufferAttribute(this.n.slice(), 3));
    g.setAttribute('uv', new THREE.BufferAttribute(this.u.slice(), 2));
    g.setAttribute('color', new THREE.BufferAttribute(this.c.slice(), 3));
    const List = this.corners > 65535 ? Uint32Array : Uint16Array;
    g.setIndex(new THREE.BufferAttribute(new List(this.i), 1));
    g.computeBoundingSphere();
    return g;
  }
}

export interface ShownHow {
  castShadow?: boolean;
  receiveShadow?: boolean;
  /** not drawn from this distance on (m) */
  sight?: number;
}

/** The same by ground cells, so that what lies behind the player isn't drawn. */
export class CityLayer {
  private readonly cells = new Map<string, Stad2Mesh>();

  /** `side` is that of a cell (m) */
  constructor(private readonly side = 450) {}

  /** The mesh that gathers what stands at a point. */
  at(x: number, z: number): Stad2Mesh {
    // Rounded: one large cell around the start holds a whole city.
    const key = `${Math.round(x / this.side)},${Math.round(z / this.side)}`;
    let cell = this.cells.get(key);
    if (!cell) {
      cell = new Stad2Mesh();
      this.cells.set(key, cell);
    }
    return cell;
  }

  /** Adds a mesh per cell that holds anything; the material is only made when there is one. */
  place(group: THREE.Object3D, material: () => THREE.Material, how: ShownHow = {}): THREE.Mesh[] {
    const full = [...this.cells.values()].filter((m) => m.i.length > 0);
    if (full.length === 0) return [];
    const mat = material();
    return full.map((m) => {
      const o = new THREE.Mesh(m.geo(), mat);
      o.castShadow = how.castShadow ?? false;
      o.receiveShadow = how.receiveShadow ?? false;
      o.userData.brok = true;
      if (how.sight !== undefined) o.userData.zicht = how.sight;
      group.add(o);
      return o;
    });
  }
}
