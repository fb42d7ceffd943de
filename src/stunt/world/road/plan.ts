/**
 * Cuts a stunt track up for drawing: which stretches are flat road and which half-pipe, how high the
 * walls stand, and at which points the shape needs a row of corners. Draws nothing.
 */
import { clamp } from '../../../core/base/math';
import { DS } from '../../point';
import type { StuntTrack, StuntTrackPoint } from '../../types';

/** A stretch of one make, from one point of the track to another, both included. */
export interface Run {
  from: number;
  to: number;
}

export interface RoadRun extends Run {
  pipe: boolean;
}

/** A wall or a divider; `side` is 1 along r. */
export interface WallRun extends Run {
  side: 1 | -1;
}

export interface RoadPlan {
  roads: RoadRun[];
  walls: WallRun[];
  dividers: WallRun[];
  /** height of the wall on the side of -r and on that of r, at each point (m) */
  wall: readonly [Float32Array, Float32Array];
  /** 1 where a row of corners stands */
  row: Uint8Array;
}

/** Length of road that is drawn as one piece, in points of half a metre. */
export const PIECE = { fine: 500, plain: 1000, model: 1500 };
/** Height of a wall (m), and its least share at its ends, over which it rises (m). */
const WALL = { height: 1.2, least: 0.08, rise: 5 };
/** Walls and dividers of so few points aren't built. */
const SHORT = 3;
/**
 * How far rows may miss the true shape (m): in a race, on plain devices, from afar, from farther still,
 * on a table.
 */
const MISS = { fine: 0.01, plain: 0.05, far: 0.25, distant: 0.8, model: 0.3 };
export type Detail = keyof typeof MISS;
/** Greatest distance between two rows, in points. */
const FARTHEST = 60;

/** The stretches of points for which something holds. */
function stretches(n: number, holds: (i: number) => boolean): Run[] {
  const runs: Run[] = [];
  for (let i = 0; i < n; i++) {
    if (!holds(i)) continue;
    const last = runs.at(-1);
    if (last?.to === i - 1) last.to = i;
    else runs.push({ from: i, to: i });
  }
  return runs;
}

/** Road between two gaps, cut where a half-pipe begins or ends; both pieces own the point there. */
function roadRuns(pts: readonly StuntTrackPoint[]): RoadRun[] {
  const runs: RoadRun[] = [];
  for (const { from, to } of stretches(pts.length, (i) => !pts[i].gat)) {
    for (let i = from; i < to; i++) {
      const pipe = pts[i + 1].pijp > 0;
      const last = runs.at(-1);
      if (last && last.to === i && i > from && last.pipe === pipe) last.to = i + 1;
      else runs.push({ pipe, from: i, to: i + 1 });
    }
  }
  return runs;
}

function wallRuns(pts: readonly StuntTrackPoint[], side: 1 | -1): WallRun[] {
  const holds = (i: number): boolean => {
    const q = pts[i];
    return q.rand && !q.gat && q.pijp <= 0 && q.randUit !== side;
  };
  return stretches(pts.length, holds)
    .filter(({ from, to }) => to - from >= SHORT)
    .map((run) => ({ ...run, side }));
}

function wallHeights(pts: readonly StuntTrackPoint[], runs: readonly WallRun[]): Float32Array {
  const heights = new Float32Array(pts.length);
  for (const { from, to } of runs)
    for (let i = from; i <= to; i++) {
      const share = (Math.min(i - from, to - i) * DS) / WALL.rise;
      heights[i] = (WALL.height + pts[i].koker) * clamp(share, WALL.least, 1);
    }
  return heights;
}

/** Index of the point at a distance. */
export const indexAt = ({ pts }: Pick<StuntTrack, 'pts'>, s: number): number =>
  clamp(Math.round(s / DS), 0, pts.length - 1);

/**
 * Marks a row at each place that `must` names, and between them as few as keep the shape. The shape is
 * felt along four lines: both edges, and the tops of both walls.
 */
function chooseRows(
  pts: readonly StuntTrackPoint[],
  wall: RoadPlan['wall'],
  must: Uint8Array,
  most: number,
): Uint8Array {
  const lines = new Float32Array(pts.length * 12);
  pts.forEach(({ p, r, u, b, pijp }, i) => {
    for (let k = 0; k < 3; k++)
      for (const [nr, x] of [-b / 2 - 1, b / 2 + 1].entries()) {
        const edge = p[k] + x * r[k] + pijp * u[k];
        lines[i * 12 + nr * 6 + k] = edge;
        lines[i * 12 + nr * 6 + 3 + k] = edge + wall[nr][i] * u[k];
      }
  });
  const fits = (a: number, b: number): boolean => {
    for (const share of [0.25, 0.5, 0.75]) {
      const m = Math.round(a + (b - a) * share);
      const f = (m - a) / (b - a);
      for (let line = 0; line < 12; line += 3) {
        let miss = 0;
        for (let k = line; k < line + 3; k++) {
          const straight = lines[a * 12 + k] * (1 - f) + lines[b * 12 + k] * f;
          miss += (lines[m * 12 + k] - straight) ** 2;
        }
        if (miss > most * most) return false;
      }
    }
    return true;
  };
  const row = Uint8Array.from(must);
  let last = 0;
  for (let i = 1; i < pts.length; i++) {
    if (i - last > 1 && (i - last > FARTHEST || !fits(last, i))) row[i - 1] = 1;
    if (row[i - 1]) last = i - 1;
  }
  return row;
}

export function planRoad(track: StuntTrack, detail: Detail = 'fine'): RoadPlan {
  const { pts, extra } = track;
  const roads = roadRuns(pts);
  const sides = [wallRuns(pts, -1), wallRuns(pts, 1)] as const;
  const dividers = stretches(pts.length, (i) => pts[i].deler && !pts[i].gat)
    .filter(({ from, to }) => to - from >= SHORT)
    .map((run): WallRun => ({ ...run, side: pts[run.from].randUit < 0 ? -1 : 1 }));
  const wall = [wallHeights(pts, sides[0]), wallHeights(pts, sides[1])] as const;

  const must = new Uint8Array(pts.length);
  for (let i = 0; i < pts.length; i += PIECE.fine) must[i] = 1;
  must[0] = must[pts.length - 1] = 1;
  for (const { from, to } of [...roads, ...sides[0], ...sides[1], ...dividers])
    must[from] = must[to] = 1;
  const rise = WALL.rise / DS;
  for (const { from, to } of [...sides[0], ...sides[1]])
    if (to - from > 2 * rise) must[from + rise] = must[to - rise] = 1;
  // What lies on the road follows its rows, or it would sink in between.
  for (const { s, l } of [...extra.boost, ...extra.effecten])
    must[indexAt(track, s)] = must[indexAt(track, s + l)] = 1;

  return {
    roads,
    walls: [...sides[0], ...sides[1]],
    dividers,
    wall,
    row: chooseRows(pts, wall, must, MISS[detail]),
  };
}

/** The rows of a stretch, both ends included. */
export function rowsOf({ row }: RoadPlan, from: number, to: number): number[] {
  const rows = [from];
  for (let i = from + 1; i < to; i++) if (row[i]) rows.push(i);
  if (to > from) rows.push(to);
  return rows;
}
