/** Everything of one material in one piece of the road, as it grows, and the geometry it becomes. */
import * as THREE from 'three';
import type { Vec3 } from '../../../core/base/math';
import type { StuntTrackPoint } from '../../types';
import { giveBack, type Scratch, takeScratch } from './scratch';

/** Where something stands: a place with its own side, up and forward vectors. */
export type Frame = Pick<StuntTrackPoint, 'p' | 'r' | 'u' | 't'>;

/** The same along a road: so many metres from its start. */
export type Along = Frame & Pick<StuntTrackPoint, 's'>;

/** The brightest glow that a corner can hold. */
export const MOST_GLOW = 2;

/** A colour in linear light, and the share of it that shines by itself. */
export interface Tone {
  colour: Vec3;
  glow: number;
}

export const tone = (colour: THREE.ColorRepresentation, glow = 0): Tone => {
  const { r, g, b } = new THREE.Color(colour);
  return { colour: [r, g, b], glow };
};

/** The part of a picture across a strip: from u0 to u1, and the length of road that it covers (m). */
export interface Cloth {
  u: readonly [number, number];
  period: number;
}

/** Everything in one colour, for what is seen from afar: no picture, and a little above the road. */
export interface Coat {
  /** a spot of plain white in the picture */
  u: number;
  /** multiplies the colours; what it shines by itself in place of its own glow */
  tint: Vec3;
  glow?: number;
  /** m */
  raise?: number;
}

/** Numbers of a corner: place, normal, spot in the picture, colour and glow. */
const CORNER = 12;

/** Faces of a box, by its axes r, u and t. */
export const FACES = { r: 1, '-r': 2, u: 4, '-u': 8, t: 16, '-t': 32 } as const;
const ALL = 63;

export class Skin {
  private lists?: Scratch;
  /** corners and triangles so far */
  corners = 0;
  triangles = 0;

  constructor(private readonly coat?: Coat) {}

  /** Taken with the first corner, since many skins stay empty. */
  private get scratch(): Scratch {
    return (this.lists ??= takeScratch());
  }

  private coated(look: Tone): Tone {
    if (!this.coat) return look;
    const { tint, glow = look.glow } = this.coat;
    return { colour: [0, 1, 2].map((k) => look.colour[k] * tint[k]) as Vec3, glow };
  }

  private put(
    x: number,
    y: number,
    z: number,
    nx: number,
    ny: number,
    nz: number,
    u: number,
    v: number,
    { colour, glow }: Tone,
  ): number {
    let k = this.corners * CORNER;
    const { scratch } = this;
    if (k + CORNER > scratch.data.length) scratch.grow(k + CORNER, 0);
    const d = scratch.data;
    d[k++] = x;
    d[k++] = y;
    d[k++] = z;
    d[k++] = nx;
    d[k++] = ny;
    d[k++] = nz;
    d[k++] = u;
    d[k++] = v;
    d[k++] = colour[0];
    d[k++] = colour[1];
    d[k++] = colour[2];
    d[k] = glow / MOST_GLOW;
    return this.corners++;
  }

  corner(p: Vec3, n: Vec3, u: number, v: number, look: Tone): number {
    return this.put(p[0], p[1], p[2], n[0], n[1], n[2], u, v, look);
  }

  /** Counter-clockwise seen from the front. */
  triangle(a: number, b: number, c: number): void {
    const k = 3 * this.triangles++;
    const { scratch } = this;
    if (k + 3 > scratch.index.length) scratch.grow(0, k + 3);
    scratch.index[k] = a;
    scratch.index[k + 1] = b;
    scratch.index[k + 2] = c;
  }

  /**
   * A surface along the road. `across` gives its corners at the k-th place: x (m along r) and h (m
   * above the road), each pair after the last. A line that runs toward r faces up.
   */
  strip<Q extends Along>(
    places: readonly Q[],
    across: (q: Q, k: number) => readonly number[],
    cloth: Cloth,
    tone: Tone,
    smooth = false,
  ): void {
    const look = this.coated(tone);
    const { coat } = this;
    const u = coat ? [coat.u, coat.u] : cloth.u;
    const period = coat ? 1e6 : cloth.period;
    const raise = coat?.raise ?? 0;
    const step = smooth ? 1 : 2;
    let before = -1;
    for (let k = 0; k < places.length; k++) {
      const { p, r, u: up, s } = places[k];
      const line = across(places[k], k);
      const faces = line.length / 2 - 1;
      const first = this.corners;
      let long = 0;
      for (let j = 2; j < line.length; j += 2)
        long += Math.hypot(line[j] - line[j - 2], line[j + 1] - line[j - 1]);
      let far = 0;
      for (let j = 0; j < faces; j++) {
        for (let at = j; at <= j + 1; at++) {
          const x = line[2 * at];
          const h = line[2 * at + 1] + raise;
          if (at > j) far += Math.hypot(x - line[2 * j], h - raise - line[2 * j + 1]);
          // Smooth faces share their corners.
          if (smooth && at > j && j < faces - 1) continue;
          const from = smooth ? Math.max(0, at - 1) : j;
          const to = smooth ? Math.min(faces, at + 1) : j + 1;
          let dx = line[2 * to] - line[2 * from];
          let dh = line[2 * to + 1] - line[2 * from + 1];
          const l = Math.hypot(dx, dh) || 1;
          dx /= l;
          dh /= l;
          this.put(
            p[0] + x * r[0] + h * up[0],
            p[1] + x * r[1] + h * up[1],
            p[2] + x * r[2] + h * up[2],
            up[0] * dx - r[0] * dh,
            up[1] * dx - r[1] * dh,
            up[2] * dx - r[2] * dh,
            u[0] + ((u[1] - u[0]) * far) / (long || 1),
            s / period,
            look,
          );
        }
      }
      if (before >= 0)
        for (let a = before, b = first; a < before + faces * step; a += step, b += step) {
          this.triangle(a, b, a + 1);
          this.triangle(a + 1, b, b + 1);
        }
      before = first;
    }
  }

  /** Closes the end of what a strip encloses; `way` 1 faces forward. The outline may lie either way round. */
  plate(q: Frame, outline: readonly number[], way: 1 | -1, spot: number, tone: Tone): void {
    const look = this.coated(tone);
    const u = this.coat?.u ?? spot;
    const n = outline.length / 2;
    let area = 0;
    const middle = [0, 0];
    for (let j = 0; j < n; j++) {
      const k = (j + 1) % n;
      area += outline[2 * j] * outline[2 * k + 1] - outline[2 * k] * outline[2 * j + 1];
      middle[0] += outline[2 * j] / n;
      middle[1] += outline[2 * j + 1] / n;
    }
    const normal = q.t.map((a) => a * way) as Vec3;
    const heart = this.corner(at3(q, middle[0], middle[1]), normal, u, 0, look);
    for (let j = 0; j < n; j++) {
      const h = outline[2 * j + 1];
      this.corner(at3(q, outline[2 * j], h), normal, u, h / 8, look);
    }
    const turned = area > 0 !== way > 0;
    for (let j = 0; j < n; j++) {
      const a = heart + 1 + j;
      const b = heart + 1 + ((j + 1) % n);
      this.triangle(heart, turned ? b : a, turned ? a : b);
    }
  }

  /**
   * A box around a place in its frame: middle and half size along r, u and t (m). Its picture covers so
   * many metres; without, the whole box takes the one spot `u`. `faces` names those that are seen.
   */
  box(
    { p, r, u: up, t }: Frame,
    middle: Vec3,
    half: Vec3,
    tone: Tone,
    spot: number,
    metres = 0,
    faces = ALL,
  ): void {
    const look = this.coated(tone);
    const u = this.coat?.u ?? spot;
    const tiles = this.coat ? 0 : metres;
    const axes = [r, up, t];
    const k: Vec3 = [0, 0, 0];
    for (let face = 0; face < 6; face++) {
      if (!(faces & (1 << face))) continue;
      const axis = face >> 1;
      const way = face & 1 ? -1 : 1;
      const a = (axis + 1) % 3;
      const b = (axis + 2) % 3;
      // Pictures stand upright where the face does.
      const su = a === 1 ? b : a;
      const sv = a === 1 ? a : b;
      const n = axes[axis];
      const first = this.corners;
      for (let c = 0; c < 4; c++) {
        k[axis] = middle[axis] + way * half[axis];
        k[a] = middle[a] + (c === 1 || c === 2 ? half[a] : -half[a]);
        k[b] = middle[b] + (c > 1 ? half[b] : -half[b]);
        this.put(
          p[0] + k[0] * r[0] + k[1] * up[0] + k[2] * t[0],
          p[1] + k[0] * r[1] + k[1] * up[1] + k[2] * t[1],
          p[2] + k[0] * r[2] + k[1] * up[2] + k[2] * t[2],
          way * n[0],
          way * n[1],
          way * n[2],
          tiles ? k[su] / tiles : u,
          tiles ? k[sv] / tiles : 0,
          look,
        );
      }
      const [second, fourth] = way > 0 ? [1, 3] : [3, 1];
      this.triangle(first, first + second, first + 2);
      this.triangle(first, first + 2, first + fourth);
    }
  }

  /** A ring around a place, in the plane of its side and up vectors, or the part of it from r on. */
  ring(
    q: Frame,
    h: number,
    radius: number,
    tube: number,
    [parts, around]: readonly [number, number],
    look: Tone,
    u: number,
    part = 2 * Math.PI,
  ): void {
    const first = this.corners;
    for (let i = 0; i <= around; i++) {
      const a = (part * i) / around;
      const out = [0, 1, 2].map((k) => Math.cos(a) * q.r[k] + Math.sin(a) * q.u[k]);
      for (let j = 0; j <= parts; j++) {
        const b = (2 * Math.PI * j) / parts;
        const n = out.map((v, k) => Math.cos(b) * v + Math.sin(b) * q.t[k]) as Vec3;
        const p = out.map((v, k) => q.p[k] + h * q.u[k] + radius * v + tube * n[k]) as Vec3;
        this.corner(p, n, u, 0, look);
        if (i === 0 || j === 0) continue;
        const d = first + i * (parts + 1) + j;
        const c = d - parts - 1;
        this.triangle(c - 1, d - 1, c);
        this.triangle(c, d - 1, d);
      }
    }
  }

  /** One shape of this skin and others; nothing can be added to them any more. */
  geometry(...others: readonly Skin[]): THREE.BufferGeometry {
    const skins = [this, ...others];
    const corners = skins.reduce((sum, skin) => sum + skin.corners, 0);
    const triangles = skins.reduce((sum, skin) => sum + skin.triangles, 0);
    const data = new Float32Array(corners * CORNER);
    const index = new (corners > 65535 ? Uint32Array : Uint16Array)(3 * triangles);
    let first = 0;
    let next = 0;
    for (const skin of skins) {
      const { scratch } = skin;
      data.set(scratch.data.subarray(0, skin.corners * CORNER), first * CORNER);
      for (let k = 0; k < 3 * skin.triangles; k++) index[next++] = first + scratch.index[k];
      first += skin.corners;
      giveBack(scratch);
    }
    const g = new THREE.BufferGeometry();
    const all = new THREE.InterleavedBuffer(data, CORNER);
    const numbers = (name: string, size: number, from: number) =>
      g.setAttribute(name, new THREE.InterleavedBufferAttribute(all, size, from));
    numbers('position', 3, 0);
    numbers('normal', 3, 3);
    numbers('uv', 2, 6);
    numbers('color', 4, 8);
    g.setIndex(new THREE.BufferAttribute(index, 1));
    g.computeBoundingSphere();
    return g;
  }
}

/** x metres along a place's side vector and h metres above it. */
export const at3 = (q: Pick<Frame, 'p' | 'r' | 'u'>, x: number, h: number): Vec3 => [
  q.p[0] + x * q.r[0] + h * q.u[0],
  q.p[1] + x * q.r[1] + h * q.u[1],
  q.p[2] + x * q.r[2] + h * q.u[2],
];

/** The same place as a matrix: x is its side, y up and z forward. */
export const matrixAt = (q: Frame, x = 0, h = 0): THREE.Matrix4 =>
  new THREE.Matrix4()
    .makeBasis(new THREE.Vector3(...q.r), new THREE.Vector3(...q.u), new THREE.Vector3(...q.t))
    .setPosition(...at3(q, x, h));
