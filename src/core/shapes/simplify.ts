/**
 * Coarser copies of a shape, for shadows and for far away. Corners are only ever left out, never
 * moved, so every colour and every edge between two colours stays where it was.
 */
import * as THREE from 'three';

export interface SimplifyOptions {
  /** triangles to stop at */
  triangles: number;
  /** how far the surface may shift (m) */
  error: number;
  /** only the outline counts, as for a shadow */
  outline?: boolean;
  /** parts nearer to each other than this run together (m): a crowd gets plainer no other way */
  grain?: number;
}

/** Colours closer than this are the same paint. */
const SAME_COLOUR = 0.03;
/** Weight of the edges of a sheet and of a colour, beside that of its faces. */
const EDGE_WEIGHT = 4;
/** A triangle may turn by no more than this while a corner goes (cosine). */
const MOST_TURN = 0.3;
const MOST_ROUNDS = 40;

/** The numbers of a plane's squared distance: xx xy xz xw yy yz yw zz zw ww. */
const SIZE = 10;

function addPlane(
  q: Float64Array,
  v: number,
  [a, b, c, d]: readonly [number, number, number, number],
  w: number,
): void {
  const o = v * SIZE;
  q[o] += w * a * a;
  q[o + 1] += w * a * b;
  q[o + 2] += w * a * c;
  q[o + 3] += w * a * d;
  q[o + 4] += w * b * b;
  q[o + 5] += w * b * c;
  q[o + 6] += w * b * d;
  q[o + 7] += w * c * c;
  q[o + 8] += w * c * d;
  q[o + 9] += w * d * d;
}

function shift(q: Float64Array, v: number, x: number, y: number, z: number): number {
  const o = v * SIZE;
  return (
    q[o] * x * x +
    q[o + 4] * y * y +
    q[o + 7] * z * z +
    q[o + 9] +
    2 * (q[o + 1] * x * y + q[o + 2] * x * z + q[o + 5] * y * z) +
    2 * (q[o + 3] * x + q[o + 6] * y + q[o + 8] * z)
  );
}

/** Lists of numbers by key, in one array: those of k are items[begin[k]] .. items[begin[k + 1]]. */
function groupBy(
  keys: ArrayLike<number>,
  count: number,
): { begin: Uint32Array; items: Uint32Array } {
  const begin = new Uint32Array(count + 1);
  for (let i = 0; i < keys.length; i++) begin[keys[i] + 1]++;
  for (let k = 0; k < count; k++) begin[k + 1] += begin[k];
  const next = begin.slice();
  const items = new Uint32Array(keys.length);
  for (let i = 0; i < keys.length; i++) items[next[keys[i]]++] = i;
  return { begin, items };
}

/** What tells corners at one place apart, apart from their normals. */
function paintsOf(geo: THREE.BufferGeometry): THREE.BufferAttribute[] {
  return Object.entries(geo.attributes).flatMap(([name, a]) =>
    a instanceof THREE.BufferAttribute && !['position', 'normal', 'uv'].includes(name) ? [a] : [],
  );
}

/** The triangles of a shape with every corner at one place joined, and what they lean on. */
class Surface {
  readonly place: Float32Array;
  readonly normal: ArrayLike<number> | null;
  readonly paints: THREE.BufferAttribute[];
  /** per corner of the shape, the place it stands on */
  readonly joint: Uint32Array;
  readonly joints: number;
  /** corners by place */
  readonly corners: { begin: Uint32Array; items: Uint32Array };
  /** three corners of the shape for each triangle */
  index: Uint32Array;

  constructor(geo: THREE.BufferGeometry, outline: boolean, grain: number) {
    const { position, normal } = geo.attributes;
    this.place = Float32Array.from(position.array);
    this.normal = !outline && normal ? normal.array : null;
    this.paints = outline ? [] : paintsOf(geo);
    this.joint = new Uint32Array(position.count);
    const byPlace = new Map<string, number>();
    for (let i = 0; i < position.count; i++) {
      const key = [0, 1, 2].map((k) => Math.round(this.place[3 * i + k] / grain)).join();
      let nr = byPlace.get(key);
      if (nr === undefined) byPlace.set(key, (nr = byPlace.size));
      this.joint[i] = nr;
    }
    this.joints = byPlace.size;
    this.corners = groupBy(this.joint, this.joints);
    this.index = geo.index
      ? Uint32Array.from(geo.index.array)
      : Uint32Array.from({ length: position.count }, (_, i) => i);
    this.clean();
  }

  /** Drops the triangles that have shrunk to a line. */
  clean(): void {
    const { index, joint } = this;
    let n = 0;
    for (let t = 0; t < index.length; t += 3) {
      const [a, b, c] = [joint[index[t]], joint[index[t + 1]], joint[index[t + 2]]];
      if (a === b || b === c || c === a) continue;
      for (let k = 0; k < 3; k++) index[n + k] = index[t + k];
      n += 3;
    }
    this.index = index.slice(0, n);
  }

  samePaint(a: number, b: number): boolean {
    for (const paint of this.paints) {
      const n = paint.itemSize;
      for (let k = 0; k < n; k++)
        if (Math.abs(paint.array[n * a + k] - paint.array[n * b + k]) > SAME_COLOUR) return false;
    }
    return true;
  }

  /** The corner at a place that continues corner `c`; -1 when its paint ends before there. */
  continues(c: number, joint: number): number {
    const { begin, items } = this.corners;
    let best = -1;
    let most = -Infinity;
    for (let k = begin[joint]; k < begin[joint + 1]; k++) {
      const other = items[k];
      if (!this.samePaint(c, other)) continue;
      let alike = 0;
      if (this.normal)
        for (let a = 0; a < 3; a++) alike += this.normal[3 * c + a] * this.normal[3 * other + a];
      if (alike > most) {
        most = alike;
        best = other;
      }
    }
    return best;
  }
}

/** Twice the area of a triangle times its normal, into `out`. */
function cross(out: Float64Array, p: Float32Array, a: number, b: number, c: number): void {
  const [ux, uy, uz] = [
    p[3 * b] - p[3 * a],
    p[3 * b + 1] - p[3 * a + 1],
    p[3 * b + 2] - p[3 * a + 2],
  ];
  const [vx, vy, vz] = [
    p[3 * c] - p[3 * a],
    p[3 * c + 1] - p[3 * a + 1],
    p[3 * c + 2] - p[3 * a + 2],
  ];
  out[0] = uy * vz - uz * vy;
  out[1] = uz * vx - ux * vz;
  out[2] = ux * vy - uy * vx;
}

/** What moving each place would cost: its faces, and the edges of sheets and colours. */
function weigh(s: Surface): Float64Array {
  const { index, joint, joints, place } = s;
  const q = new Float64Array(joints * SIZE);
  const n = new Float64Array(3);
  /** the triangle's corner before an edge, by the edge */
  const edges = new Map<number, number>();
  for (let t = 0; t < index.length; t++) {
    const a = joint[index[t]];
    const b = joint[index[t % 3 === 2 ? t - 2 : t + 1]];
    edges.set(a * joints + b, t);
  }
  for (let t = 0; t < index.length; t += 3) {
    const tri = [index[t], index[t + 1], index[t + 2]];
    cross(n, place, tri[0], tri[1], tri[2]);
    const size = Math.hypot(n[0], n[1], n[2]);
    if (size < 1e-12) continue;
    const [x, y, z] = [n[0] / size, n[1] / size, n[2] / size];
    const o = 3 * tri[0];
    const plane = [x, y, z, -(x * place[o] + y * place[o + 1] + z * place[o + 2])] as const;
    for (const c of tri) addPlane(q, joint[c], plane, 1);
    for (let k = 0; k < 3; k++) {
      const [a, b] = [tri[k], tri[(k + 1) % 3]];
      const back = edges.get(joint[b] * joints + joint[a]);
      if (back !== undefined && s.samePaint(a, index[back % 3 === 2 ? back - 2 : back + 1]))
        continue;
      // A wall along the edge, upright on the face.
      const e = [0, 1, 2].map((i) => place[3 * b + i] - place[3 * a + i]);
      const w = [y * e[2] - z * e[1], z * e[0] - x * e[2], x * e[1] - y * e[0]];
      const long = Math.hypot(w[0], w[1], w[2]) || 1;
      const [wx, wy, wz] = w.map((v) => v / long);
      const at = 3 * a;
      const wall = [
        wx,
        wy,
        wz,
        -(wx * place[at] + wy * place[at + 1] + wz * place[at + 2]),
      ] as const;
      addPlane(q, joint[a], wall, EDGE_WEIGHT);
      addPlane(q, joint[b], wall, EDGE_WEIGHT);
    }
  }
  return q;
}

/** Leaves out what costs least, each place at most once; returns how many went. */
function oneRound(s: Surface, q: Float64Array, triangles: number, most: number): number {
  const { index, joint, joints, place, corners } = s;
  const at = (v: number): number => 3 * corners.items[corners.begin[v]];
  const around = groupBy(
    Uint32Array.from(index, (c) => joint[c]),
    joints,
  );
  const moves: { from: number; to: number; cost: number }[] = [];
  for (let t = 0; t < index.length; t++) {
    const a = joint[index[t]];
    const b = joint[index[t % 3 === 2 ? t - 2 : t + 1]];
    for (const [from, to] of [
      [a, b],
      [b, a],
    ]) {
      const o = at(to);
      const cost = shift(q, from, place[o], place[o + 1], place[o + 2]);
      if (cost <= most) moves.push({ from, to, cost });
    }
  }
  moves.sort((m, o) => m.cost - o.cost);
  const busy = new Uint8Array(joints);
  const was = new Float64Array(3);
  const is = new Float64Array(3);
  const fresh: [number, number][] = [];
  let gone = 0;
  const enough = (index.length / 3 - triangles) / 2;
  for (const { from, to } of moves) {
    if (gone >= enough) break;
    if (busy[from] || busy[to]) continue;
    fresh.length = 0;
    let fits = true;
    for (let k = around.begin[from]; fits && k < around.begin[from + 1]; k++) {
      const c = around.items[k];
      const t = c - (c % 3);
      const tri = [index[t], index[t + 1], index[t + 2]];
      if (tri.some((i) => joint[i] === to)) continue;
      const other = s.continues(index[c], to);
      if (other < 0) {
        fits = false;
        break;
      }
      cross(was, place, tri[0], tri[1], tri[2]);
      tri[c - t] = other;
      cross(is, place, tri[0], tri[1], tri[2]);
      const alike = was[0] * is[0] + was[1] * is[1] + was[2] * is[2];
      const sizes = Math.hypot(was[0], was[1], was[2]) * Math.hypot(is[0], is[1], is[2]);
      fits = alike >= MOST_TURN * sizes;
      fresh.push([c, other]);
    }
    if (!fits) continue;
    for (let k = around.begin[from]; k < around.begin[from + 1]; k++) {
      const c = around.items[k];
      const t = c - (c % 3);
      // Its neighbours have other faces now: they wait for the next round.
      for (let i = t; i < t + 3; i++) busy[joint[index[i]]] = 1;
    }
    busy[to] = 1;
    // A triangle between both places shrinks to a line here.
    for (let k = around.begin[from]; k < around.begin[from + 1]; k++) {
      index[around.items[k]] = corners.items[corners.begin[to]];
    }
    for (const [c, other] of fresh) index[c] = other;
    for (let k = 0; k < SIZE; k++) q[to * SIZE + k] += q[from * SIZE + k];
    gone++;
  }
  s.clean();
  return gone;
}

/** A geometry with only the corners that these triangles use. */
export function pack(
  geo: THREE.BufferGeometry,
  index: Uint32Array,
  names = Object.keys(geo.attributes),
): THREE.BufferGeometry {
  const fresh = new Int32Array(geo.attributes.position.count).fill(-1);
  const used: number[] = [];
  const list = Array.from(index, (c) => {
    if (fresh[c] < 0) fresh[c] = used.push(c) - 1;
    return fresh[c];
  });
  const out = new THREE.BufferGeometry();
  for (const name of names) {
    const a = geo.attributes[name];
    const values = new Float32Array(used.length * a.itemSize);
    used.forEach((c, i) => {
      for (let k = 0; k < a.itemSize; k++) values[i * a.itemSize + k] = a.array[c * a.itemSize + k];
    });
    out.setAttribute(name, new THREE.BufferAttribute(values, a.itemSize));
  }
  out.setIndex(list);
  out.computeBoundingBox();
  out.computeBoundingSphere();
  return out;
}

/**
 * The triangles of a coarser copy of a shape without pictures on it, between corners of that shape.
 * Stops at the asked number of them, or where the surface would shift too far.
 */
export function plainIndex(
  geo: THREE.BufferGeometry,
  { triangles, error, outline = false, grain = 1e-4 }: SimplifyOptions,
): Uint32Array {
  const s = new Surface(geo, outline, grain);
  const q = weigh(s);
  for (let k = 0; k < MOST_ROUNDS && s.index.length > 3 * triangles; k++) {
    if (oneRound(s, q, triangles, error * error) === 0) break;
  }
  return s.index;
}

export const simplify = (geo: THREE.BufferGeometry, how: SimplifyOptions): THREE.BufferGeometry =>
  pack(geo, plainIndex(geo, how), how.outline ? ['position'] : Object.keys(geo.attributes));

/** Plainer shapes by the places of the fine ones: the same world is built again and again. */
const known = new Map<string, THREE.BufferGeometry>();

function fingerprint(geo: THREE.BufferGeometry, outline = false): string {
  let sum = 0;
  for (const values of [geo.attributes.position, !outline && geo.attributes.color]) {
    if (!values) continue;
    const { array } = values;
    for (let i = 0; i < array.length; i++) sum = (sum * 31 + Math.round(array[i] * 1000)) | 0;
  }
  return `${geo.attributes.position.count} ${geo.index?.count} ${sum}`;
}

/** A shape whose surface has shifted by no more than `error` (m), made once for the page. */
export function plainer(
  geo: THREE.BufferGeometry,
  error: number,
  how: Pick<SimplifyOptions, 'outline' | 'grain'> = {},
): THREE.BufferGeometry {
  const key = `${fingerprint(geo, how.outline)} ${error} ${how.outline} ${how.grain}`;
  let shape = known.get(key);
  if (!shape) known.set(key, (shape = simplify(geo, { ...how, triangles: 4, error })));
  return shape;
}
