/**
 * The road itself: a thick deck that follows its points through loops and up walls, half-pipes, and
 * the walls along them. Every part is closed all round, since trucks see it from above, from below
 * and from inside.
 */
import type { StuntTrackPoint } from '../../types';
import type { Cloth, Skin, Tone } from '../surfaces/skin';
import type { PieceSkins, TrackLook } from './look';
import type { RoadPlan, RoadRun, WallRun } from './plan';

/** Thickness of the deck (m). */
export const DIK = 2.4;
/** Corners across a half-pipe, less one. */
const NP = 16;
const ROAD_HEIGHT = 0.02;
/** Concrete shows its picture every so many metres. */
export const CONCRETE_TILE = 8;

type Line = readonly number[];

/** Half the width of a boost pad on a road of this width (m). */
export const padHalf = (b: number): number => Math.min(3.2, b / 2 - 0.8);

/** A level line through these places. */
export const levelLine = (h: number, ...places: number[]): number[] =>
  places.flatMap((x) => [x, h]);

/** The same line on the other side of the road, from its other end, so that it still faces outward. */
const mirrored = (line: Line): number[] => {
  const out: number[] = [];
  for (let k = line.length - 2; k >= 0; k -= 2) out.push(-line[k], line[k + 1]);
  return out;
};

/** A strip on each side of the road; `line` is told for the side of r, from the edge outward. */
function bothSides(
  skin: Skin,
  places: readonly StuntTrackPoint[],
  line: (b: number) => Line,
  cloth: Cloth | readonly [right: Cloth, left: Cloth],
  tone: Tone,
): void {
  const [right, left] = 'u' in cloth ? [cloth, cloth] : cloth;
  skin.strip(places, (q) => line(q.b / 2), right, tone);
  skin.strip(places, (q) => mirrored(line(q.b / 2)), left, tone);
}

const concrete = (metres: number): Cloth => ({
  u: [0, metres / CONCRETE_TILE],
  period: CONCRETE_TILE,
});

const deckOutline = (b: number): number[] => {
  const side = [b, ROAD_HEIGHT, b + 0.25, 0.1, b + 0.6, -0.5, b + 0.6, -1.7, b + 0.05, -DIK];
  return [...side, ...mirrored(side)];
};

/** All that one sees of a road from far off: its top, a line of light along each edge, and the concrete. */
function distantRoad(
  { road, paint, concrete: stone }: PieceSkins,
  { sheet, ...look }: TrackLook,
  places: readonly StuntTrackPoint[],
): void {
  const { plain } = sheet.cloth;
  road.strip(places, ({ b }) => levelLine(ROAD_HEIGHT, -b / 2, b / 2), plain, look.road);
  bothSides(paint, places, (b) => [b, ROAD_HEIGHT, b + 0.6, -0.5], plain, look.band);
  bothSides(stone, places, (b) => [b + 0.6, -0.5, b + 0.05, -DIK], plain, look.deck);
  stone.strip(places, ({ b }) => levelLine(-DIK, b / 2, -b / 2), plain, look.deck);
}

function flatRoad(skins: PieceSkins, look: TrackLook, places: readonly StuntTrackPoint[]): void {
  const { cloth } = look.sheet;
  skins.road.strip(
    places,
    // Corners where pads have theirs: on road that twists, pads would sink in between.
    ({ b }) => levelLine(ROAD_HEIGHT, -b / 2, -padHalf(b), padHalf(b), b / 2),
    { u: [0, 1], period: 14 },
    look.road,
  );
  bothSides(skins.paint, places, (b) => [b, ROAD_HEIGHT, b + 0.25, 0.1], cloth.edge, look.plain);
  // Down the side: concrete, a band of light, graffiti, a groove of light, and round underneath.
  const { plain } = cloth;
  const concreteTo = look.simple ? 0.25 : 0.41;
  const drop = look.simple ? 0.1 : -0.18;
  const groove = look.simple ? -1.7 : -1.45;
  const graffiti = [cloth.sideR, cloth.sideL] as const;
  if (!look.simple)
    bothSides(
      skins.concrete,
      places,
      (b) => [b + 0.25, 0.1, b + concreteTo, drop],
      concrete(0.4),
      look.deck,
    );
  bothSides(skins.paint, places, (b) => [b + concreteTo, drop, b + 0.6, -0.5], plain, look.band);
  bothSides(skins.paint, places, (b) => [b + 0.6, -0.5, b + 0.6, groove], graffiti, look.side);
  if (!look.simple)
    bothSides(skins.paint, places, (b) => [b + 0.6, groove, b + 0.6, -1.7], plain, look.band);
  bothSides(
    skins.concrete,
    places,
    (b) => [b + 0.6, -1.7, b + 0.05, -DIK],
    concrete(0.9),
    look.deck,
  );
  skins.concrete.strip(
    places,
    ({ b }) => [b / 2 + 0.05, -DIK, -b / 2 - 0.05, -DIK],
    concrete(16),
    look.deck,
  );
}

/** The hollow of a half-pipe, so much wider and lower than the road in it. */
function pijpProfiel({ b, pijp }: StuntTrackPoint, wider = 0, lower = ROAD_HEIGHT): number[] {
  const line: number[] = [];
  for (let j = 0; j <= NP; j++) {
    const x = (2 * j) / NP - 1;
    line.push(x * (b / 2 + wider), pijp * x * x + lower);
  }
  return line;
}

/** Its underside; it comes from the other end, or it would face up. */
function underPipe(q: StuntTrackPoint): number[] {
  const line = pijpProfiel(q, 0.25, -DIK);
  for (let k = 0; k < line.length; k += 2) line[k] = -line[k];
  return line;
}

function halfPipe(skins: PieceSkins, look: TrackLook, places: readonly StuntTrackPoint[]): void {
  const { cloth } = look.sheet;
  skins.paint.strip(places, (q) => pijpProfiel(q), cloth.pipe, look.pipe, true);
  skins.concrete.strip(places, underPipe, concrete(24), look.deck, true);
  for (const side of [1, -1]) {
    const strip = (skin: Skin, line: (b: number, h: number) => Line, c: Cloth, tone: Tone) =>
      skin.strip(
        places,
        ({ b, pijp }) => (side > 0 ? line(b / 2, pijp) : mirrored(line(b / 2, pijp))),
        c,
        tone,
      );
    strip(skins.paint, (b, h) => [b, h + 0.02, b + 0.6, h + 0.12], cloth.plain, look.band);
    strip(
      skins.concrete,
      (b, h) => [b + 0.6, h + 0.12, b + 0.6, h - 0.5, b + 0.25, h - DIK],
      concrete(2.6),
      look.deck,
    );
  }
}

/** Closes a half-pipe where it begins or ends, between its hollow and its underside. */
function pipeEnd(skins: PieceSkins, look: TrackLook, q: StuntTrackPoint, way: 1 | -1): void {
  const top = pijpProfiel(q);
  const under = pijpProfiel(q, 0.25, -DIK);
  for (let j = 0; j < 2 * NP; j += 2)
    skins.concrete.plate(
      q,
      [...under.slice(j, j + 4), top[j + 2], top[j + 3], top[j], top[j + 1]],
      way,
      0,
      look.deck,
    );
}

/** Draws what lies of a stretch between two rows; its open ends are closed. */
export function buildRoad(
  skins: PieceSkins,
  look: TrackLook,
  { pipe, from, to }: RoadRun,
  places: readonly StuntTrackPoint[],
  [first, last]: readonly [number, number],
): void {
  const flat = look.detail === 'distant' ? distantRoad : flatRoad;
  (pipe ? halfPipe : flat)(skins, look, places);
  const end = (q: StuntTrackPoint, way: 1 | -1): void => {
    if (pipe) pipeEnd(skins, look, q, way);
    else skins.concrete.plate(q, deckOutline(q.b / 2), way, 0, look.deck);
  };
  if (first === from) end(places[0], -1);
  if (last === to) end(places[places.length - 1], 1);
}

/** The faces of a wall on the side of r, of so many metres high. */
const wallFaces = {
  inner: (b: number, h: number): Line => [b + 0.25, 0, b + 0.25, h],
  cap: (b: number, h: number): Line => [
    b + 0.25,
    h,
    b + 0.45,
    h + 0.18,
    b + 1,
    h + 0.18,
    b + 1.2,
    h,
  ],
  flatCap: (b: number, h: number): Line => [b + 0.25, h, b + 1.2, h],
  outer: (b: number, h: number): Line => [b + 1.2, h, b + 1.2, -0.5],
  under: (b: number): Line => [b + 1.2, -0.5, b + 0.6, -0.5],
};

export function buildWall(
  skins: PieceSkins,
  look: TrackLook,
  { wall }: RoadPlan,
  { side, from, to }: WallRun,
  rows: readonly number[],
  pts: readonly StuntTrackPoint[],
): void {
  const places = rows.map((i) => pts[i]);
  const heights = wall[side > 0 ? 1 : 0];
  const { cloth } = look.sheet;
  const strip = (line: (b: number, h: number) => Line, c: Cloth, tone: Tone): void =>
    skins.paint.strip(
      places,
      ({ b }, k) => {
        const l = line(b / 2, heights[rows[k]]);
        return side > 0 ? l : mirrored(l);
      },
      c,
      tone,
    );
  strip(wallFaces.inner, side > 0 ? cloth.adL : cloth.adR, look.ad);
  strip(look.simple ? wallFaces.flatCap : wallFaces.cap, cloth.plain, look.cap);
  strip(wallFaces.outer, side > 0 ? cloth.wallR : cloth.wallL, look.wall);
  if (look.detail === 'distant') return;
  strip(wallFaces.under, cloth.plain, look.dark);
  for (const [i, way] of [
    [from, -1],
    [to, 1],
  ] as const) {
    if (i !== rows[0] && i !== rows[rows.length - 1]) continue;
    const [b, h] = [pts[i].b / 2, heights[i]];
    const outline = [
      b + 0.25,
      0,
      b + 0.25,
      h,
      b + 0.45,
      h + 0.18,
      b + 1,
      h + 0.18,
      b + 1.2,
      h,
      b + 1.2,
      -0.5,
      b + 0.6,
      -0.5,
    ];
    const own = side > 0 ? outline : mirrored(outline);
    skins.paint.plate(pts[i], own, way, look.sheet.plain, look.dark);
  }
}

/** The wall between the lanes of a split road, and the fast lane's arrows. */
export function buildDivider(
  skins: PieceSkins,
  look: TrackLook,
  { side, from, to }: WallRun,
  rows: readonly number[],
  pts: readonly StuntTrackPoint[],
): void {
  const places = rows.map((i) => pts[i]);
  const { cloth } = look.sheet;
  const cap = [-0.45, 1.2, -0.25, 1.4, 0.25, 1.4, 0.45, 1.2];
  skins.paint.strip(places, () => [-0.45, 0, -0.45, 1.2], cloth.adL, look.ad);
  skins.paint.strip(places, () => [0.45, 1.2, 0.45, 0], cloth.adR, look.ad);
  skins.paint.strip(places, () => cap, cloth.plain, look.cap);
  for (const [i, way] of [
    [from, -1],
    [to, 1],
  ] as const)
    if (i === rows[0] || i === rows[rows.length - 1])
      skins.paint.plate(pts[i], [-0.45, 0, ...cap, 0.45, 0], way, look.sheet.plain, look.dark);
  skins.pads.strip(
    places,
    ({ b }) => {
      const [near, far] = [1.6 * side, (b / 2 - 1.2) * side];
      return [Math.min(near, far), 0.045, Math.max(near, far), 0.045];
    },
    { u: [0, 1], period: 8 },
    look.lane,
  );
}
