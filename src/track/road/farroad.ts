/**
 * The road as one sees it from afar: a few strips in long pieces. It lies a little below the full
 * road, which hides it near the camera.
 */
import { leegMesh, type MeshData } from '../../core/shapes/mesh';
import { type BesideRoad, longPieces, pointsAt } from '../model/longpieces';
import { type CrossLine, lineBetween, roadStrip, type StripEnd } from '../model/roadtables';

/** One strip along the road, by sample; null where there is none. */
export type FarStrip = (i: number) => StripEnd | null;

/** How far it lies below the road (m); a long piece may be off by less. */
const BELOW = 0.3;
const STRAIGHT = { aside: 0.22, high: 0.22, longest: 8 };

const edgesOf = (end: StripEnd | null): BesideRoad[] =>
  end
    ? [
        [end[0], end[1]],
        [end[2], end[3]],
      ]
    : [];

/**
 * Lays the strips over `segments` pieces of road. Where there are stripes, such as kerbs, they take the
 * place of the first strips, in turn, with an own colour for each half of a piece.
 */
export function layFarRoad(
  lines: readonly CrossLine[],
  segments: number,
  strips: readonly FarStrip[],
  stripes: readonly ((i: number) => readonly [StripEnd, StripEnd] | null)[],
): MeshData {
  const n = lines.length;
  const low = lines.map((line) => ({ ...line, y: line.y - BELOW }));
  const ends = lines.map((_, i) => strips.map((strip) => strip(i)));
  const striped = lines.map((_, i) => stripes.map((stripe) => stripe(i)));
  const points = lines.map((line, i) => pointsAt(line, ends[i].flatMap(edgesOf)));
  const isStriped = (i: number): boolean => striped[i].some((halves) => halves !== null);
  const m = leegMesh();
  for (const [i, j] of longPieces(points, [0, segments], STRAIGHT, isStriped)) {
    const [a, b] = [low[i], low[j % n]];
    for (const [k, from] of ends[i].entries()) {
      const to = ends[j % n][k];
      if (from && to && !striped[i][k]) roadStrip(m, a, b, from, to);
    }
    const middle = lineBetween(a, b, 0.5);
    for (const halves of striped[i]) {
      if (!halves) continue;
      roadStrip(m, a, middle, halves[0], halves[0]);
      roadStrip(m, middle, b, halves[1], halves[1]);
    }
  }
  return m;
}
