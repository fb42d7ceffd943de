/**
 * Trees that line the road, by which one knows a grand prix: an avenue through a park, a wall of dark
 * firs, blossom in small groups, gorse on the bare uplands.
 */
import { mixc, mulc, type Vec3 } from '../../core/base/math';
import { hash2 } from '../../core/base/noise';
import { kwaliteit } from '../../core/base/quality';
import { leegMesh, type MeshData, type MeshInstance } from '../../core/shapes/mesh';
import { beside, ROAD_SIDES } from '../base/beside';
import { treeBeforeScreen } from '../base/screens';
import { screenColour, staaf } from '../base/shapes';
import { onWall } from '../base/surface';
import type { World } from '../base/types';
import { farPine, loof, loofboom } from './trees';

/** The kinds of trees in the woods: two of firs, then two of broad ones. */
export type TreeKind = 0 | 1 | 2 | 3;

export interface Tree {
  x: number;
  y: number;
  z: number;
  kind: TreeKind;
  height: number;
  rot: number;
  tint: number;
  /** to the road (m) */
  d: number;
}

interface Row {
  kind: TreeKind;
  /** from the middle of the road (m) */
  off: readonly [near: number, far: number];
  /** from tree to tree (m) */
  every: number;
  /** the lowest, and how much higher others are (m) */
  high: readonly [number, number];
  /** so much of the road has trees, then so much hasn't (m) */
  groups?: readonly [trees: number, open: number];
  /** only where no woods are drawn */
  plain?: true;
}

const ROWS: Readonly<Record<string, readonly Row[]>> = {
  'gp-monza': [{ kind: 2, off: [25, 27], every: 19, high: [15, 4], groups: [390, 70] }],
  'gp-spa': [
    { kind: 1, off: [27, 33], every: 9, high: [13, 9], groups: [190, 60], plain: true },
    { kind: 1, off: [36, 52], every: 8, high: [16, 10], groups: [230, 40], plain: true },
  ],
  'gp-suzuka': [{ kind: 3, off: [22, 26], every: 12, high: [7, 2], groups: [64, 56] }],
};

/** Ground that a tree of a row needs for its trunk (m). */
const ROOM = 1.5;
/** How far a crown reaches from its trunk, as a share of a tree's height. */
export const CROWN = 0.35;
/** Above the sea (m). */
const DRY = 1.2;

/** The rows of a circuit, on the ground that is left. */
export function treeRows(w: World): Tree[] {
  const { def, path, L, floor, room, woods } = w;
  const rows = (ROWS[def.id] ?? []).filter(({ plain }) => !plain || !woods);
  const trees: Tree[] = [];
  for (const [nr, { kind, off, every, high, groups }] of rows.entries()) {
    for (const side of ROAD_SIDES) {
      for (let k = 0; (k + 1) * every < path.totalLength; k++) {
        const chance = (what: number): number => hash2(k, side, 10 * nr + what);
        const along = k * every;
        if (
          groups &&
          (along + (side > 0 ? 0 : groups[0] / 2)) % (groups[0] + groups[1]) > groups[0]
        )
          continue;
        const d = off[0] + (off[1] - off[0]) * chance(1);
        const { x, y, z } = beside({ path, floor }, along, side, d, '+z');
        if (L.idx(x, z, 80).d < off[0] - 1 || onWall(floor, x, z)) continue;
        if (L.zeeNiveau !== null && y < L.zeeNiveau + DRY) continue;
        if (!room.isFree({ x, z }, ROOM)) continue;
        const height = high[0] + high[1] * chance(2);
        if (treeBeforeScreen(w, { x, z }, CROWN * height)) continue;
        const rot = Math.PI * chance(3);
        trees.push({ x, y: y - 0.3, z, kind, height, rot, tint: 0.88 + 0.24 * chance(4), d });
      }
    }
  }
  return trees;
}

/** Centre x, y, z and size of the lumps of a cherry's crown (m): low and wide. */
const CHERRY = [
  [0, 3.5, 0, 2],
  [1.7, 3.5, 0.9, 1.4],
  [-1.3, 3.7, -1.3, 1.5],
  [-0.3, 4.5, 0.8, 1.35],
] as const;

/** The same for far away. */
const CHERRY_FAR = [[0, 3.7, 0, 2.4]] as const;

/** A cherry in blossom. */
function cherry(lumps: typeof CHERRY | typeof CHERRY_FAR): MeshData {
  const m = leegMesh();
  const bark = screenColour('#5a4038');
  staaf(m, [0, -0.5, 0], [0.1, 2.6, 0], 0.28, 0.2, 4, bark);
  loof(m, lumps, mulc(screenColour('#ffb4d0'), 1.5), 23, 0);
  return m;
}

interface Shape {
  near: MeshData;
  far?: MeshData;
  /** m */
  tall: number;
}

const fir = (): Shape => ({ near: farPine(screenColour('#34594a')), tall: 7.1 });
const SHAPES: Readonly<Record<TreeKind, () => Shape>> = {
  0: fir,
  1: fir,
  2: () => ({ near: loofboom(), tall: 6.2 }),
  3: () => ({ near: cherry(CHERRY), far: cherry(CHERRY_FAR), tall: 5.8 }),
};

/** The same for a level without woods: copies of shapes. */
export function plainRows(w: World): (Shape & { list: MeshInstance[] })[] {
  const trees = treeRows(w);
  return [...new Set(trees.map(({ kind }) => kind))].map((kind) => {
    const shape = SHAPES[kind]();
    const list = trees
      .filter((tree) => tree.kind === kind)
      .map(({ x, y, z, d, rot, height, tint }) => ({
        ...{ x, y, z, d, rot, scale: height / shape.tall },
        tint: [tint, tint, tint] satisfies Vec3,
      }));
    return { ...shape, list };
  });
}

/** A low bush in bloom, from its lumps. */
function bush(lumps: Parameters<typeof loof>[1], colour: Vec3, seed: number): MeshData {
  const m = leegMesh();
  const plain = ['laag', 'middel'].includes(kwaliteit());
  loof(m, plain ? lumps.slice(0, 1) : lumps, colour, seed, plain ? 0 : 9);
  m._mat = 'blad';
  return m;
}

export const gorse = (): MeshData =>
  bush(
    [
      [0, 0.4, 0, 1.15],
      [1, 0.4, 0.4, 0.8],
    ],
    mixc(screenColour('#5f6b2c'), screenColour('#ffd21f'), 0.8),
    37,
  );

export const heather = (): MeshData =>
  bush(
    [
      [0, 0, 0, 1],
      [0.9, 0.05, 0.5, 0.6],
    ],
    screenColour('#bd80b0'),
    39,
  );
