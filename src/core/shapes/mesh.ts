/** Mesh records: plain lists of corners that builders fill, and the simple shapes. */
import { mulc, V3, type Vec3 } from '../base/math';

/**
 * A shape as plain numbers, filled by the builders and turned into GPU geometry by `geometry` of
 * the Engine. p, n and c always have the same length.
 */
export interface MeshData {
  /** positions x, y, z (m) */
  p: number[];
  /** normals; any length, repaired when the geometry is built */
  n: number[];
  /** colours r, g, b; above 1 glows under the unlit material */
  c: number[];
  /** 3 vertex indices per triangle */
  i: number[];
  /** crease angle (degrees) up to which neighbouring faces are shaded as one surface */
  glad?: number;
  /** with glad: average the colours at one position as well */
  zacht?: boolean;
  /** nature material that draws this shape instead of the plain one */
  _mat?: 'naald' | 'blad' | 'rots';
  /** throws its shadow, where that needs less */
  _shadow?: MeshData;
  /** lies a little below it and is all that one sees from afar */
  _far?: MeshData;
  /** what is solid for who drives on it, and open to the sky for who drives below */
  _deck?: MeshData;
  /** the models (rocks, bushes) or pictures (trees) that take this shape's place where they are loaded */
  _gfx2?: readonly string[];
  _gfx2Boom?: readonly string[];
}

/** One copy of a shape in an instanced draw. */
export interface MeshInstance {
  x: number;
  y: number;
  z: number;
  /** uniform; missing or 0 counts as 1 */
  scale?: number;
  /** about the vertical (rad) */
  rot?: number;
  /** multiplied into the vertex colours; missing is white */
  tint?: Vec3;
  /** distance from the track (m), set by the world scatter */
  d?: number;
  /** not drawn, but still counted: what each copy of a list looks like goes by its number */
  gone?: boolean;
}

/** A full turn in the mesh primitives, a hair short of 2 pi. Seams of neighbouring shapes rely on it. */
const FULL_TURN = 6.283;

export const leegMesh = (): MeshData => ({ p: [], n: [], c: [], i: [] });

/**
 * Turns every triangle so that its corners run counter-clockwise seen from the side its normals
 * point to. The renderer lights the back of a two-sided face from the other side, so a triangle
 * that runs the wrong way round would be dark in the sun.
 */
export function turnOutward<M extends MeshData>(m: M, from = 0): M {
  const { p, n, i } = m;
  for (let t = from; t < i.length; t += 3) {
    const a = i[t] * 3;
    const b = i[t + 1] * 3;
    const c = i[t + 2] * 3;
    const ux = p[b] - p[a];
    const uy = p[b + 1] - p[a + 1];
    const uz = p[b + 2] - p[a + 2];
    const vx = p[c] - p[a];
    const vy = p[c + 1] - p[a + 1];
    const vz = p[c + 2] - p[a + 2];
    const dot =
      (uy * vz - uz * vy) * (n[a] + n[b] + n[c]) +
      (uz * vx - ux * vz) * (n[a + 1] + n[b + 1] + n[c + 1]) +
      (ux * vy - uy * vx) * (n[a + 2] + n[b + 2] + n[c + 2]);
    if (dot < 0) {
      const wissel = i[t + 1];
      i[t + 1] = i[t + 2];
      i[t + 2] = wissel;
    }
  }
  return m;
}

export function push3(m: MeshData, a: Vec3, b: Vec3, c: Vec3, nrm: Vec3, colour: Vec3): void {
  const s = m.p.length / 3;
  m.p.push(a[0], a[1], a[2], b[0], b[1], b[2], c[0], c[1], c[2]);
  for (let k = 0; k < 3; k++) {
    m.n.push(nrm[0], nrm[1], nrm[2]);
    m.c.push(colour[0], colour[1], colour[2]);
  }
  m.i.push(s, s + 1, s + 2);
  turnOutward(m, m.i.length - 3);
}

export function push4(
  m: MeshData,
  a: Vec3,
  b: Vec3,
  c: Vec3,
  d: Vec3,
  nrm: Vec3,
  colour: Vec3,
): void {
  const s = m.p.length / 3;
  m.p.push(a[0], a[1], a[2], b[0], b[1], b[2], c[0], c[1], c[2], d[0], d[1], d[2]);
  for (let k = 0; k < 4; k++) {
    m.n.push(nrm[0], nrm[1], nrm[2]);
    m.c.push(colour[0], colour[1], colour[2]);
  }
  m.i.push(s, s + 1, s + 2, s, s + 2, s + 3);
  turnOutward(m, m.i.length - 6);
}

/** Unit normal of the triangle a, b, c. */
export const vlakNrm = (a: Vec3, b: Vec3, c: Vec3): Vec3 =>
  V3.norm(V3.cross(V3.sub(b, a), V3.sub(c, a)));

/** Appends the second record to the first. */
export function voegToe(m: MeshData, other: MeshData): void {
  const s = m.p.length / 3;
  for (const v of other.p) m.p.push(v);
  for (const v of other.n) m.n.push(v);
  for (const v of other.c) m.c.push(v);
  for (const v of other.i) m.i.push(v + s);
}

/** Splits a record into one piece per ground cell (m), by the middle of each triangle. */
export function splitMesh(m: MeshData, cel: number): MeshData[] {
  const pieces: MeshData[] = [];
  const byCell = new Map<string, { mesh: MeshData; nieuw: Map<number, number> }>();
  for (let t = 0; t < m.i.length; t += 3) {
    const a = m.i[t] * 3;
    const b = m.i[t + 1] * 3;
    const c = m.i[t + 2] * 3;
    const cx = Math.floor((m.p[a] + m.p[b] + m.p[c]) / 3 / cel);
    const cz = Math.floor((m.p[a + 2] + m.p[b + 2] + m.p[c + 2]) / 3 / cel);
    const key = `${cx},${cz}`;
    let piece = byCell.get(key);
    if (!piece) {
      piece = { mesh: leegMesh(), nieuw: new Map() };
      if (m.glad !== undefined) piece.mesh.glad = m.glad;
      if (m.zacht !== undefined) piece.mesh.zacht = m.zacht;
      byCell.set(key, piece);
      pieces.push(piece.mesh);
    }
    const { mesh, nieuw } = piece;
    for (let k = 0; k < 3; k++) {
      const source = m.i[t + k];
      let target = nieuw.get(source);
      if (target === undefined) {
        target = mesh.p.length / 3;
        nieuw.set(source, target);
        const o = source * 3;
        mesh.p.push(m.p[o], m.p[o + 1], m.p[o + 2]);
        mesh.n.push(m.n[o], m.n[o + 1], m.n[o + 2]);
        mesh.c.push(m.c[o], m.c[o + 1], m.c[o + 2]);
      }
      mesh.i.push(target);
    }
  }
  return pieces;
}

/** Axis-aligned box between two corners. */
export function doos(
  m: MeshData,
  x0: number,
  y0: number,
  z0: number,
  x1: number,
  y1: number,
  z1: number,
  top: Vec3,
  side: Vec3 = top,
  side2: Vec3 = side,
): void {
  const A: Vec3 = [x0, y0, z0];
  const B: Vec3 = [x1, y0, z0];
  const C: Vec3 = [x1, y0, z1];
  const D: Vec3 = [x0, y0, z1];
  const E: Vec3 = [x0, y1, z0];
  const F: Vec3 = [x1, y1, z0];
  const G: Vec3 = [x1, y1, z1];
  const H: Vec3 = [x0, y1, z1];
  push4(m, E, F, G, H, [0, 1, 0], top);
  push4(m, D, C, B, A, [0, -1, 0], mulc(side, 0.6));
  push4(m, A, B, F, E, [0, 0, -1], side);
  push4(m, C, D, H, G, [0, 0, 1], side);
  push4(m, D, A, E, H, [-1, 0, 0], side2);
  push4(m, B, C, G, F, [1, 0, 0], side2);
}

/** Upright cylinder from cy to cy + h, with both caps. */
export function cilinder(
  m: MeshData,
  cx: number,
  cy: number,
  cz: number,
  r: number,
  h: number,
  seg: number,
  colour: Vec3,
  topColour: Vec3 = colour,
): void {
  const edge = (a: number, y: number): Vec3 => [cx + Math.cos(a) * r, y, cz + Math.sin(a) * r];
  for (let i = 0; i < seg; i++) {
    const a0 = (i / seg) * FULL_TURN;
    const a1 = ((i + 1) / seg) * FULL_TURN;
    const am = (a0 + a1) / 2;
    push4(
      m,
      edge(a0, cy),
      edge(a1, cy),
      edge(a1, cy + h),
      edge(a0, cy + h),
      V3.norm([Math.cos(am), 0, Math.sin(am)]),
      colour,
    );
  }
  for (let i = 0; i < seg; i++) {
    const a0 = (i / seg) * FULL_TURN;
    const a1 = ((i + 1) / seg) * FULL_TURN;
    push3(m, [cx, cy + h, cz], edge(a0, cy + h), edge(a1, cy + h), [0, 1, 0], topColour);
    push3(m, [cx, cy, cz], edge(a1, cy), edge(a0, cy), [0, -1, 0], colour);
  }
}

/** Cone with its base circle at height y, without a base. */
export function kegel(
  m: MeshData,
  x: number,
  y: number,
  z: number,
  r: number,
  h: number,
  colour: Vec3,
  seg = 8,
): void {
  const top: Vec3 = [x, y + h, z];
  for (let i = 0; i < seg; i++) {
    const a0 = (i / seg) * FULL_TURN;
    const a1 = ((i + 1) / seg) * FULL_TURN;
    const a: Vec3 = [x + Math.cos(a0) * r, y, z + Math.sin(a0) * r];
    const b: Vec3 = [x + Math.cos(a1) * r, y, z + Math.sin(a1) * r];
    push3(m, a, b, top, vlakNrm(a, b, top), colour);
  }
}

/** Ellipsoid of flat-shaded quads. */
export function bol(
  m: MeshData,
  cx: number,
  cy: number,
  cz: number,
  rx: number,
  ry: number,
  rz: number,
  colour: Vec3,
  seg = 10,
  ring = 7,
): void {
  const point = (i: number, j: number): Vec3 => {
    const th = (i / ring) * Math.PI;
    const ph = (j / seg) * FULL_TURN;
    return [
      cx + Math.sin(th) * Math.cos(ph) * rx,
      cy + Math.cos(th) * ry,
      cz + Math.sin(th) * Math.sin(ph) * rz,
    ];
  };
  const middle: Vec3 = [cx, cy, cz];
  for (let i = 0; i < ring; i++) {
    for (let j = 0; j < seg; j++) {
      const a = point(i, j);
      push4(
        m,
        a,
        point(i, j + 1),
        point(i + 1, j + 1),
        point(i + 1, j),
        V3.norm(V3.sub(a, middle)),
        colour,
      );
    }
  }
}

/** The builder with the same arguments, whose result is shaded smoothly up to a crease angle. */
export function metGlad<A extends unknown[]>(
  builder: (...args: A) => MeshData,
  degrees: number,
  soft = false,
): (...args: A) => MeshData {
  return (...args) => {
    const m = builder(...args);
    if (m?.p) {
      m.glad = degrees;
      if (soft) m.zacht = true;
    }
    return m;
  };
}
