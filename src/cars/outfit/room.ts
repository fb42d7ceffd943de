/** Finds where on a body a picture fits as a whole. */
import * as THREE from 'three';
import { V3, type Vec3 } from '../../core/base/math';
import { SURFACE } from '../paint/paintmask';

/** Side of the cells in which one side of a body is seen (m). */
const CELL = 0.025;
/** A picture is moved in steps of this (m), and made smaller by this factor. */
const STEP = 0.05;
const SMALLER = 0.92;

/** What one sees in a cell: the higher, the better a picture lies there. */
export const ON = { nothing: 0, trim: 1, glass: 2, paint: 3 } as const;

/** A body as one sees it along a direction: in each cell what is there, and how near it is. */
export interface SideView {
  /** right, up and toward the eye */
  axes: readonly [Vec3, Vec3, Vec3];
  left: number;
  low: number;
  columns: number;
  rows: number;
  surface: Uint8Array;
  near: Float32Array;
}

/**
 * Looks at a body along a direction. What turns away more than `facing` allows (0..1) is no place
 * for a picture, nor is what the meshes in `covers` hide; `below` leaves out what is nearer than it.
 */
export function lookAtBody(
  body: THREE.Mesh<THREE.BufferGeometry>,
  direction: Vec3,
  above: Vec3,
  facing: number,
  covers: readonly THREE.Mesh[] = [],
  below = Infinity,
): SideView {
  const z = V3.norm([-direction[0], -direction[1], -direction[2]]);
  const x = V3.norm(V3.cross(above, z));
  const axes = [x, V3.cross(z, x), z] as const;
  const { boundingBox } = body.geometry;
  if (!boundingBox) throw new Error('a body without bounds');
  const corners = [0, 1, 2, 3, 4, 5, 6, 7].map((i): Vec3 => {
    const pick = (bit: number, axis: 'x' | 'y' | 'z') =>
      (i & bit ? boundingBox.max : boundingBox.min)[axis];
    return [pick(1, 'x'), pick(2, 'y'), pick(4, 'z')];
  });
  const reach = (axis: Vec3) => corners.map((p) => V3.dot(p, axis));
  const [us, vs] = [reach(axes[0]), reach(axes[1])];
  const [left, low] = [Math.min(...us), Math.min(...vs)];
  const columns = Math.ceil((Math.max(...us) - left) / CELL) + 1;
  const rows = Math.ceil((Math.max(...vs) - low) / CELL) + 1;
  const view: SideView = {
    axes,
    left,
    low,
    columns,
    rows,
    surface: new Uint8Array(columns * rows),
    near: new Float32Array(columns * rows).fill(-Infinity),
  };
  const { lak, soort } = body.geometry.attributes;
  fillIn(view, body.geometry, null, below, (i, looks) => {
    if (looks < facing) return ON.nothing;
    if (lak?.getX(i) > 0.5) return ON.paint;
    const kind = soort?.getX(i);
    if (kind === SURFACE.glas) return ON.glass;
    return kind === SURFACE.other || kind === SURFACE.carbon ? ON.trim : ON.nothing;
  });
  for (const cover of covers) {
    cover.updateMatrix();
    fillIn(view, cover.geometry, cover.matrix, Infinity, () => ON.nothing);
  }
  return view;
}

/** Whether one sees a point of the body in a view: nothing lies nearer there by more than `under` (m). */
export function isSeenIn(
  { axes: [x, y, z], left, low, columns, near }: SideView,
  p: THREE.Vector3,
  under: number,
): boolean {
  const along = (axis: Vec3): number => axis[0] * p.x + axis[1] * p.y + axis[2] * p.z;
  const column = Math.round((along(x) - left) / CELL);
  const row = Math.round((along(y) - low) / CELL);
  return along(z) > near[row * columns + column] - under;
}

/** Draws a mesh into the cells; `surfaceOf` gets a corner and how much its face looks this way. */
function fillIn(
  { axes: [x, y, z], left, low, columns, rows, surface, near }: SideView,
  { index, attributes }: THREE.BufferGeometry,
  matrix: THREE.Matrix4 | null,
  below: number,
  surfaceOf: (corner: number, looks: number) => number,
): void {
  const { position, normal } = attributes;
  const count = position.count;
  const u = new Float32Array(count);
  const v = new Float32Array(count);
  const d = new Float32Array(count);
  const p = new THREE.Vector3();
  for (let i = 0; i < count; i++) {
    p.fromBufferAttribute(position, i);
    if (matrix) p.applyMatrix4(matrix);
    u[i] = (x[0] * p.x + x[1] * p.y + x[2] * p.z - left) / CELL;
    v[i] = (y[0] * p.x + y[1] * p.y + y[2] * p.z - low) / CELL;
    d[i] = z[0] * p.x + z[1] * p.y + z[2] * p.z;
  }
  const looks = (i: number): number =>
    z[0] * normal.getX(i) + z[1] * normal.getY(i) + z[2] * normal.getZ(i);
  const corners = index ? index.count : count;
  for (let t = 0; t < corners; t += 3) {
    const a = index ? index.getX(t) : t;
    const b = index ? index.getX(t + 1) : t + 1;
    const c = index ? index.getX(t + 2) : t + 2;
    const area = (u[b] - u[a]) * (v[c] - v[a]) - (u[c] - u[a]) * (v[b] - v[a]);
    const faces = (looks(a) + looks(b) + looks(c)) / 3;
    if (Math.abs(area) < 1e-9 || (!matrix && faces <= 0)) continue;
    if (Math.min(d[a], d[b], d[c]) > below) continue;
    const kind = surfaceOf(a, faces);
    const i1 = Math.min(columns - 1, Math.floor(Math.max(u[a], u[b], u[c])));
    const j0 = Math.max(0, Math.ceil(Math.min(v[a], v[b], v[c])));
    const j1 = Math.min(rows - 1, Math.floor(Math.max(v[a], v[b], v[c])));
    for (let i = Math.max(0, Math.ceil(Math.min(u[a], u[b], u[c]))); i <= i1; i++) {
      for (let j = j0; j <= j1; j++) {
        const wb = ((i - u[a]) * (v[c] - v[a]) - (u[c] - u[a]) * (j - v[a])) / area;
        const wc = ((u[b] - u[a]) * (j - v[a]) - (i - u[a]) * (v[b] - v[a])) / area;
        if (wb < 0 || wc < 0 || wb + wc > 1) continue;
        const depth = d[a] + wb * (d[b] - d[a]) + wc * (d[c] - d[a]);
        const cell = j * columns + i;
        if (depth < near[cell]) continue;
        near[cell] = depth;
        surface[cell] = kind;
      }
    }
  }
}

/** A metre farther along or up is as bad as this share of a picture that lies on what it shouldn't. */
const FAR = [0.25, 0.05] as const;

/** What stands out by so much (m) against what lies so many cells above and below it. */
const KNOB = { out: 0.012, rows: 3 };

/** The same view without what letters would bend over, such as the handle of a door. */
export function withoutKnobs(view: SideView): SideView {
  const { columns, near } = view;
  const away = KNOB.rows * columns;
  const surface = view.surface.map((kind, cell) =>
    near[cell] - (near[cell - away] + near[cell + away]) / 2 > KNOB.out ? ON.nothing : kind,
  );
  return { ...view, surface };
}

/** A picture that wants a place. Lengths in metres, places in the axes of the view. */
export interface Wish {
  /** where its middle would be best, and how far it may be moved from there */
  u: number;
  v: number;
  moveU: number;
  moveV: number;
  w: number;
  h: number;
  /** how much smaller it may become */
  smallest: number;
  /** the part of it that has to lie on the body */
  share: number;
  /** where it may lie in more than one place, the view in which most of it should lie on the body too */
  tidy?: SideView;
  /** the least surface that it may lie on */
  on: number;
  /** how far the surface may swell under it */
  relief: number;
}

export interface StickerRoom {
  /** the point of the surface below its middle, in the body's frame */
  middle: Vec3;
  w: number;
  h: number;
  /** the part of it that lies on the body, and in the tidy view */
  share: number;
  tidy: number;
}

/** The part of a picture that lies on the body when its middle is there. */
function shareThere(view: SideView, k: Wish, u: number, v: number, scale: number): number {
  const { left, low, columns, rows, surface, near } = view;
  const column = Math.round((u - left) / CELL);
  const row = Math.round((v - low) / CELL);
  if (column < 0 || row < 0 || column >= columns || row >= rows) return 0;
  const middle = row * columns + column;
  if (surface[middle] < k.on) return 0;
  const halfW = Math.round((k.w * scale) / 2 / CELL);
  const halfH = Math.round((k.h * scale) / 2 / CELL);
  let on = 0;
  for (let j = Math.max(0, row - halfH); j <= Math.min(rows - 1, row + halfH); j++) {
    for (let i = Math.max(0, column - halfW); i <= Math.min(columns - 1, column + halfW); i++) {
      const cell = j * columns + i;
      if (surface[cell] >= k.on && Math.abs(near[cell] - near[middle]) < k.relief) on++;
    }
  }
  return on / ((2 * halfW + 1) * (2 * halfH + 1));
}

/**
 * The nearest place where the whole picture fits, as large as it can be there; where it fits
 * nowhere, the place that shows most of it. Null when there is no such surface at all.
 */
export function findRoom(view: SideView, k: Wish): StickerRoom | null {
  const steps = (most: number): number => Math.floor(most / STEP);
  const moves: [du: number, dv: number][] = [];
  for (let i = -steps(k.moveU); i <= steps(k.moveU); i++)
    for (let j = -steps(k.moveV); j <= steps(k.moveV); j++) moves.push([i * STEP, j * STEP]);
  moves.sort((a, b) => Math.hypot(...a) - Math.hypot(...b));
  let best: { u: number; v: number; scale: number; share: number } | null = null;
  for (let scale = 1; scale >= k.smallest && (best?.share ?? 0) < k.share; scale *= SMALLER) {
    let order = -Infinity;
    for (const [du, dv] of moves) {
      const [u, v] = [k.u + du, k.v + dv];
      const share = shareThere(view, k, u, v, scale);
      if (share < k.share) {
        if (share > (best?.share ?? 0)) best = { u, v, scale, share };
        continue;
      }
      const away = FAR[0] * Math.abs(du) + FAR[1] * Math.abs(dv);
      const tidiness = k.tidy ? shareThere(k.tidy, k, u, v, scale) - away : 0;
      if (tidiness <= order) continue;
      order = tidiness;
      best = { u, v, scale, share };
      if (!k.tidy) break;
    }
  }
  if (!best) return null;
  const { u, v, scale, share } = best;
  const tidy = k.tidy ? shareThere(k.tidy, k, u, v, scale) : share;
  const { axes, left, low, columns, near } = view;
  const cell = Math.round((v - low) / CELL) * columns + Math.round((u - left) / CELL);
  const at = (axis: 0 | 1 | 2): number =>
    axes[0][axis] * u + axes[1][axis] * v + axes[2][axis] * near[cell];
  return { middle: [at(0), at(1), at(2)], w: scale * k.w, h: scale * k.h, share, tidy };
}
