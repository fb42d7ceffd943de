/** The mesh of the road: asphalt, kerbs, verges, slopes and the start. */
import { layerOn } from '../../core/base/address';
import { chain } from '../../core/base/chain';
import { mixc, mulc, smooth01, type Vec3 } from '../../core/base/math';
import { fbm, hash2, vnoise } from '../../core/base/noise';
import { kwaliteit } from '../../core/base/quality';
import { leegMesh, type MeshData } from '../../core/shapes/mesh';
import { isGravel } from '../land/gravel';
import { huidigLandschap } from '../land/landscape';
import { terreinKleur } from '../land/terraincolour';
import { ROAD_EDGE, ROAD_HALF, STEP } from '../model/circuits';
import { clearRoadway } from '../model/clearance';
import {
  brakingAt,
  bruggen,
  type CrossLine,
  crossLines,
  grasKleur,
  idealeLijn,
  isClosed,
  lineBetween,
  RAIL_FOOT,
  roadStrip,
  type StripEnd,
  sideRoom,
  VERGE_END,
} from '../model/roadtables';
import type { Landscape, PathSample, Theme, TrackPath } from '../model/types';
import { BRIDGE_DECK, BRIDGE_DECK_HALF, BRIDGE_HALF, buildBridges } from './bridges';
import { castWall, wallColours } from './castwall';
import { type FarStrip, layFarRoad } from './farroad';

export { bruggen, grasKleur, idealeLijn } from '../model/roadtables';
export { bouwVangrail } from './guardrail';

/** Red and white, where a region has no colours of its own. */
const KERBS: readonly Vec3[] = [
  [0.7, 0.05, 0.05],
  [0.957, 0.957, 0.949],
];
/** A mown verge: samples to a band, and how light each band is. */
const MOWN = { long: 3, light: [0.9, 1.12] } as const;
const GRAVEL: Vec3 = [0.78, 0.7, 0.55];
const START_WHITE: Vec3 = [0.95, 0.95, 0.96];
const START_BLACK: Vec3 = [0.07, 0.07, 0.09];

/** Bends sharper than this have kerbs (rad per sample). */
const KERB_BEND = 0.05;
/** How far the kerb's outer lip hangs over, and where its foot lies (m). */
const LIP = 0.12;
const KERB_HEIGHT = 0.07;
const KERB_FOOT = -0.05;
/** Height of the verge; behind the guardrail, from its shoulder on, it falls away (m). */
const VERGE_HEIGHT = -0.06;
const SHOULDER = 13;
const SHOULDER_FALL = 0.13;
/** Grass between the road and a gravel trap (m). */
const GRAVEL_OFFSET = 1.2;
/** The least depth and reach of the slope below a verge (m). */
const SLOPE_FOOT = -2.6;
const SLOPE_REACH = 5;

/**
 * Columns of asphalt corners; the strips between them leave room for the painted lines. Where the road is
 * twisted, a wide strip bulges: those under the white lines along the edge are narrow.
 */
const LINE_INNER = 5.82;
const LINE_OUTER = 6.02;
const STRIPE = 0.13;
const UNDER_LINE = 5.4;
const LANES: readonly (readonly number[])[] = [
  [-ROAD_HALF, -LINE_OUTER],
  [-LINE_INNER, -UNDER_LINE, -3.6, -2.4, -1.2, -STRIPE],
  [STRIPE, 1.2, 2.4, 3.6, UNDER_LINE, LINE_INNER],
  [LINE_OUTER, ROAD_HALF],
];

/** Starting places: metres before the line and offset. The marks lie in front of the cars' noses. */
const START_PLACES = [6, 13, 20, 27, 34, 41];
const PLACE_OFFSET = 2.3;
const NOSE_AHEAD = 2.7;

/** Of a road with more samples than this much is seen from afar; on the lower levels it is plain there. */
const LONG_ROAD = 700;

/** What the strips of one road share. */
interface RoadBuild {
  s: readonly PathSample[];
  n: number;
  lines: CrossLine[];
  theme: Theme;
  gp: boolean;
  /** per segment: the rumble strips, and whether it is a bridge */
  kerb: boolean[];
  bridge: boolean[];
}

/** Whether a bridge begins, runs or ends at a sample. */
const onBridge = ({ bridge, n }: RoadBuild, i: number): boolean =>
  bridge[i] || bridge[(i + n - 1) % n];

/** Samples of road that were laid at one time, and those of a mended piece of one half. */
const STRETCH = 41;
const MENDED = 9;

/** How light the asphalt is that lies there: stretches of several years, half-wide mended pieces. */
function laid(i: number, o: number): number {
  const age = 0.8 + 0.2 * hash2(Math.floor(i / STRETCH), 0, 9);
  const side = o < 0 ? 1 : 2;
  return hash2(Math.floor(i / MENDED), side, 11) > 0.9 ? age * 0.8 : age;
}

/** Asphalt at a sample and offset: patches, a dark rubber line, darker still where cars brake. */
function asphaltColour(
  { s, theme }: RoadBuild,
  i: number,
  o: number,
  line: number,
  brake: number,
): Vec3 {
  const { x, z } = s[i];
  const patch = 0.9 + 0.2 * fbm(x / 9 + 0.05 * o, z / 9, 5, 3);
  const grain = 0.86 + 0.14 * vnoise(x / 2.2 + o, z / 2.2, 8);
  const rubber = Math.exp(-((o - line) ** 2) / 2.2);
  const worn = 1 - 0.24 * rubber - 0.2 * rubber * brake;
  return mulc(theme.road, laid(i, o) * patch * grain * worn);
}

/** The asphalt, in lanes that share their corners from sample to sample. */
function buildAsphalt(m: MeshData, track: RoadBuild, path: TrackPath, segments: number): void {
  const { s, n, lines, theme } = track;
  const width = LANES.flat().length;
  const begin = m.p.length / 3;
  for (let i = 0; i < n; i++) {
    const { x, y, z, right, steepness: slope } = lines[i];
    const [rx, , rz] = right;
    const line = idealeLijn(path, i);
    const brake = brakingAt(s, i);
    for (const cell of LANES) {
      for (const o of cell) {
        const colour = asphaltColour(track, i, o, line, brake);
        m.p.push(x + rx * o, y, z + rz * o);
        m.n.push(slope * rz, 1, -slope * rx);
        m.c.push(colour[0], colour[1], colour[2]);
      }
    }
  }
  const paint = mulc(theme.lane, 0.92);
  const stripes = path.soort !== 'gp' && path.soort !== 'stunt';
  for (let i = 2; i < segments; i++) {
    const j = (i + 1) % n;
    let a = begin + i * width;
    let b = begin + j * width;
    for (const cell of LANES) {
      for (let k = 1; k < cell.length; k++, a++, b++) m.i.push(a, b, a + 1, a + 1, b, b + 1);
      a++;
      b++;
    }
    const line = (o0: number, o1: number, c: Vec3, d = c) =>
      roadStrip(m, lines[i], lines[j], [o0, 0, o1, 0, c, c], [o0, 0, o1, 0, d, d]);
    line(-LINE_OUTER, -LINE_INNER, paint);
    line(LINE_INNER, LINE_OUTER, paint);
    if (stripes && i % 5 < 2) line(-STRIPE, STRIPE, theme.lane);
    else {
      const middle = (k: number) =>
        asphaltColour(track, k, 0, idealeLijn(path, k), brakingAt(s, k));
      line(-STRIPE, STRIPE, middle(i), middle(j));
    }
  }
}

/** Chequers over the first two segments, and the marks of the starting places. */
function buildStart(m: MeshData, { lines, n, theme }: RoadBuild): void {
  const columns = 10;
  const rows = 6;
  const cell = (2 * ROAD_HALF) / columns;
  const lineAt = (f: number) => {
    const i = Math.floor(f);
    return lineBetween(lines[(i + n) % n], lines[(i + 1 + n) % n], f - i);
  };
  for (let r = 0; r < rows; r++) {
    const a = lineAt((r * 2) / rows);
    const b = lineAt(((r + 1) * 2) / rows);
    for (let k = 0; k < columns; k++) {
      const c = (k + r) % 2 ? START_BLACK : START_WHITE;
      const d: StripEnd = [k * cell - ROAD_HALF, 0, (k + 1) * cell - ROAD_HALF, 0, c, c];
      roadStrip(m, a, b, d, d);
    }
  }
  const paint = theme.lane;
  START_PLACES.forEach((distance, nr) => {
    const middle = nr % 2 ? -PLACE_OFFSET : PLACE_OFFSET;
    const stripe = (from: number, end: number, o0: number, o1: number) => {
      const d: StripEnd = [middle + o0, 0.016, middle + o1, 0.016, paint, paint];
      roadStrip(
        m,
        lineAt((NOSE_AHEAD - distance + from) / STEP),
        lineAt((NOSE_AHEAD - distance + end) / STEP),
        d,
        d,
      );
    };
    stripe(0, 0.2, -1.25, 1.25);
    stripe(-0.9, 0, -1.25, -1.1);
    stripe(-0.9, 0, 1.1, 1.25);
  });
}

/** Height of the verge at an offset, from the road. */
const vergeHeight = (o: number): number => VERGE_HEIGHT - SHOULDER_FALL * Math.max(0, o - SHOULDER);

/** The shape of one side of the road at every sample (m from the centre line, m above the road). */
interface RoadSide {
  side: 1 | -1;
  /** where the verge ends */
  end: Float64Array;
  /** how far the slope reaches beyond it, and the depth of its foot */
  slope: Float64Array;
  foot: Float64Array;
}

/** Lets a row of widths grow by at most `step` from sample to sample. */
function limitGrowth(v: Float64Array, step: number): void {
  const n = v.length;
  for (let i = 0; i < 2 * n; i++) v[(i + 1) % n] = Math.min(v[(i + 1) % n], v[i % n] + step);
  for (let i = 2 * n; i > 0; i--) v[(i - 1) % n] = Math.min(v[(i - 1) % n], v[i % n] + step);
}

function shapeSide(
  track: RoadBuild,
  side: 1 | -1,
  room: Float64Array,
  L: Landscape | null,
): RoadSide {
  const { s, n } = track;
  const end = new Float64Array(n);
  const slope = new Float64Array(n);
  const foot = new Float64Array(n);
  /** ground at an offset, from the road's height */
  const ground = (i: number, o: number): number => {
    if (!L?.meshY) return -1.6;
    const { x, y, z, right } = s[i];
    return L.meshY(x + right[0] * o * side, z + right[2] * o * side) - y;
  };
  for (let i = 0; i < n; i++) {
    // two verges that meet overlap a little, so that no slit stays open
    const free = room[i] + 0.15;
    end[i] = Math.min(VERGE_END, free);
    const depth = -ground(i, Math.min(free, VERGE_END + SLOPE_REACH));
    if (depth > 2.4) {
      // room for a bank down to the lower land or road, before there is nothing left but a wall
      end[i] = Math.min(end[i], Math.max(RAIL_FOOT, free - 0.7 * (depth - 1.4)));
    }
    const { x, z, right } = s[i];
    if (L?.atQuay?.(x + right[0] * side * VERGE_END, z + right[2] * side * VERGE_END))
      end[i] = Math.min(end[i], RAIL_FOOT);
    if (onBridge(track, i)) end[i] = BRIDGE_HALF;
    end[i] = Math.max(end[i], ROAD_EDGE + 0.3);
  }
  limitGrowth(end, 1.6);
  for (let i = 0; i < n; i++) {
    if (onBridge(track, i)) continue;
    let reach = SLOPE_REACH;
    for (let k = 0; k < 2; k++) {
      const f = Math.min(SLOPE_FOOT, ground(i, end[i] + reach) - 0.6);
      reach = Math.max(SLOPE_REACH, Math.min(8, -0.8 * f));
    }
    slope[i] = Math.max(0, Math.min(reach, room[i] + 0.15 - end[i]));
  }
  limitGrowth(slope, 1.5);
  for (let i = 0; i < n; i++) {
    // never above the ground, not even halfway down
    const o = end[i];
    const r = slope[i];
    const half = 2 * (ground(i, o + r / 2) - 0.6) + 0.06;
    foot[i] = Math.min(SLOPE_FOOT, ground(i, o + r) - 0.6, half, ground(i, o) - 0.6);
  }
  return { side, end, slope, foot };
}

/** What one sees of a side from afar. */
interface FarSide {
  edge: FarStrip;
  verge: FarStrip;
  below: FarStrip;
  kerb: (i: number) => [StripEnd, StripEnd] | null;
}

/** Kerb or edge strip, verge, and the slope or wall below it, along one side. */
function buildSide(
  m: MeshData,
  track: RoadBuild,
  sides: RoadSide,
  segments: number,
  L: Landscape | null,
): FarSide {
  const { s, n, lines, theme, kerb, bridge, gp } = track;
  const { side: hand, end, slope, foot } = sides;
  const city = L?.bioom === 'stad' ? L : null;
  const asphaltEdge = mulc(theme.road, 0.82);
  const edge = gp || city ? asphaltEdge : mixc(theme.grass[0], [0.5, 0.48, 0.42], 0.35);
  const place = (i: number, o: number) => ({
    x: s[i].x + s[i].right[0] * o * hand,
    z: s[i].z + s[i].right[2] * o * hand,
  });
  const green = (i: number, o: number): Vec3 => {
    const p = place(i, o);
    // a town has pavement beside its streets
    if (city) return terreinKleur(city, theme, p.x, p.z, s[i].y, 0);
    const band = theme.region?.mown ? MOWN.light[Math.floor(i / MOWN.long) % 2] : 1;
    return mulc(grasKleur(theme, p), band);
  };
  const blocks = theme.region?.kerbs ?? KERBS;
  const block = (i: number, half: 0 | 1): Vec3 => blocks[(2 * i + half) % blocks.length];
  const concrete = (): Vec3 => BRIDGE_DECK;
  const gravel = (i: number, o: number): Vec3 => {
    const { x, z } = place(i, o);
    return mulc(GRAVEL, 1 - 0.15 * vnoise(x / 3, z / 3, 4));
  };
  /** the foot of a slope has the colour of the land it runs into */
  const land = Array.from({ length: n }, (_, i): Vec3 => {
    const { x, z } = place(i, end[i] + slope[i]);
    return L ? terreinKleur(L, theme, x, z, s[i].y + foot[i], 0.1) : mulc(green(i, end[i]), 0.8);
  });
  // Gravel per sample: 0 none, 1 behind the shoulder, 2 the whole trap. So a trap begins narrow.
  const gravelOf = Float64Array.from({ length: n }, (_, i) =>
    isGravel(s, i, hand) && isGravel(s, i + n - 1, hand) ? 2 : 0,
  );
  limitGrowth(gravelOf, 1);
  /** the verge's two inner seams: where a trap begins, and the shoulder or what lies beyond it */
  const seam1 = (k: number) =>
    Math.min(end[k], gravelOf[k] === 2 ? ROAD_EDGE + GRAVEL_OFFSET : SHOULDER);
  const seam2 = (k: number) => (gravelOf[k] === 0 ? end[k] : Math.min(end[k], SHOULDER));
  // How much of a bank the side is: 1 is green, 0 upright concrete. A wall runs out over some metres.
  const bank = Float64Array.from(
    slope,
    (reach, k) =>
      1 - Math.max(smooth01(2, 0.8, reach), smooth01(2, 2.8, -foot[k] / (reach || 0.1))),
  );
  limitGrowth(bank, 0.3);
  const kerbHeight = (i: number) => (kerb[i] && kerb[(i + n - 1) % n] ? 1 : 0);
  const [wallTop, wallFoot] = wallColours(L?.bioom);
  const below = (k: number, behind = 0): StripEnd => {
    const wallAt = 1 - bank[k];
    return [
      hand * (end[k] - behind),
      vergeHeight(end[k]),
      hand * (end[k] + slope[k] - behind),
      foot[k],
      mixc(green(k, end[k]), wallTop, wallAt),
      mixc(land[k], wallFoot, wallAt),
    ];
  };

  for (let i = 0; i < segments; i++) {
    const j = (i + 1) % n;
    const a = lines[i];
    const b = lines[j];
    const ka = kerbHeight(i);
    const kb = kerbHeight(j);
    if (kerb[i]) {
      const middle = lineBetween(a, b, 0.5);
      // the first and the last block of a row rise from the road
      const top = (k: number, c: Vec3): StripEnd => [
        hand * ROAD_HALF,
        0,
        hand * ROAD_EDGE,
        KERB_HEIGHT * k,
        c,
        c,
      ];
      const lip = (k: number, c: Vec3): StripEnd => [
        hand * ROAD_EDGE,
        KERB_HEIGHT * k,
        hand * (ROAD_EDGE + LIP * k),
        KERB_FOOT * k,
        mulc(c, 0.7),
        mulc(c, 0.7),
      ];
      for (const [p, q, kp, kq, c] of [
        [a, middle, ka, 1, block(i, 0)],
        [middle, b, 1, kb, block(i, 1)],
      ] as const) {
        roadStrip(m, p, q, top(kp, c), top(kq, c));
        roadStrip(m, p, q, lip(kp, c), lip(kq, c));
      }
    } else {
      const c = bridge[i] ? asphaltEdge : edge;
      const d: StripEnd = [hand * ROAD_HALF, 0, hand * ROAD_EDGE, 0, c, c];
      roadStrip(m, a, b, d, d);
    }

    const grass = bridge[i] ? concrete : green;
    const strip = (k: number, from: number, end: number, colour: typeof green): StripEnd => [
      hand * from,
      vergeHeight(from),
      hand * end,
      vergeHeight(end),
      colour(k, from),
      colour(k, end),
    ];
    const inner = (k: number, kerbPart: number): StripEnd => {
      const d = strip(
        k,
        ROAD_EDGE + LIP * kerbPart,
        bridge[i] ? BRIDGE_DECK_HALF : seam1(k),
        grass,
      );
      d[1] = KERB_FOOT * kerbPart;
      return d;
    };
    roadStrip(m, a, b, inner(i, ka), inner(j, kb));
    if (bridge[i]) continue;
    const stand = Math.max(gravelOf[i], gravelOf[j]);
    const middle = stand === 2 ? gravel : grass;
    roadStrip(m, a, b, strip(i, seam1(i), seam2(i), middle), strip(j, seam1(j), seam2(j), middle));
    if (stand) {
      roadStrip(m, a, b, strip(i, seam2(i), end[i], gravel), strip(j, seam2(j), end[j], gravel));
    }
    const upright = Math.max(bank[i], bank[j]) < 0.1;
    if (upright && castWall(m, a, b, below(i), below(j), i)) continue;
    roadStrip(m, a, b, below(i), below(j));
    // a bank is rounded, not folded: its shading leans toward that of the land around
    const round = m.n.length - 12;
    const lean = [i, j].map((k) => 1.2 * slope[k] * bank[k]);
    for (let k = 0; k < 4; k++) m.n[round + 3 * k + 1] += lean[k >> 1];
  }

  const flat = (o0: number, o1: number, c0: Vec3, c1 = c0): StripEnd => [
    hand * o0,
    0,
    hand * o1,
    vergeHeight(o1),
    c0,
    c1,
  ];
  return {
    edge: (i) => flat(ROAD_HALF, ROAD_EDGE, bridge[i] ? asphaltEdge : edge),
    verge(i) {
      const colour = bridge[i] ? concrete : gravelOf[i] === 2 ? gravel : green;
      const o = onBridge(track, i) ? BRIDGE_DECK_HALF : end[i];
      return flat(ROAD_EDGE, o, colour(i, ROAD_EDGE + 1), colour(i, o));
    },
    // behind the full wall, whose stones it would cover
    below: (i) => (onBridge(track, i) ? null : below(i, FAR_WALL_BEHIND)),
    kerb: (i) =>
      kerb[i]
        ? [flat(ROAD_HALF, ROAD_EDGE, block(i, 0)), flat(ROAD_HALF, ROAD_EDGE, block(i, 1))]
        : null,
  };
}

/** How far behind a wall its look from afar stands (m). */
const FAR_WALL_BEHIND = 0.3;
/** Where the asphalt's colour is taken for its look from afar (m from the centre line). */
const FAR_COLUMNS = [-5, -3, -1, 1, 3, 5];

function buildFar(
  path: TrackPath,
  track: RoadBuild,
  sides: readonly FarSide[],
  segments: number,
): MeshData {
  const asphalt: FarStrip = (i) => {
    const line = idealeLijn(path, i);
    const brake = brakingAt(track.s, i);
    const c: Vec3 = [0, 0, 0];
    for (const o of FAR_COLUMNS) {
      const colour = asphaltColour(track, i, o, line, brake);
      for (let k = 0; k < 3; k++) c[k] += colour[k] / FAR_COLUMNS.length;
    }
    return [-ROAD_HALF, 0, ROAD_HALF, 0, c, c];
  };
  return layFarRoad(
    track.lines,
    segments,
    [...sides.map(({ edge }) => edge), asphalt, ...sides.flatMap((s) => [s.verge, s.below])],
    sides.map(({ kerb }) => kerb),
  );
}

function buildRoad(path: TrackPath, theme: Theme): MeshData {
  const s = path.samples;
  const n = s.length;
  const segments = isClosed(path) ? n : n - 1;
  const below = bruggen(path);
  const bend = (i: number) => Math.abs(s[(i + n) % n].turn);
  const track: RoadBuild = {
    s,
    n,
    lines: crossLines(s, segments === n),
    theme,
    gp: path.soort === 'gp',
    kerb: s.map((_, i) => Math.max(bend(i - 2), bend(i), bend(i + 2)) > KERB_BEND),
    bridge: s.map((_, i) => below[i] !== null || below[(i + 1) % n] !== null),
  };
  const L = huidigLandschap?.meshY ? huidigLandschap : null;
  const m = leegMesh();
  buildAsphalt(m, track, path, segments);
  buildStart(m, track);
  const [left, right] = sideRoom(path, below);
  const sides = [
    buildSide(m, track, shapeSide(track, -1, right, L), segments, L),
    buildSide(m, track, shapeSide(track, 1, left, L), segments, L),
  ];
  const deck = leegMesh();
  buildBridges(m, path, track.lines, below, track.bridge, deck);
  if (deck.i.length > 0) m._deck = deck;
  const level = kwaliteit();
  if ((level === 'laag' || level === 'middel') && n > LONG_ROAD && path.soort !== 'stad') {
    m._far = buildFar(path, track, sides, segments);
    buildBridges(m._far, path, track.lines, below, track.bridge);
  }
  if (!layerOn('v198')) return m;
  for (const part of [m._far, m._deck]) if (part) clearRoadway(part, path);
  return clearRoadway(m, path);
}

/**
 * Everything of a track that lies on the ground: asphalt, start, kerbs, verges with their slopes,
 * and bridges. Reads the current landscape, whose terrain has been built before.
 */
export const buildTrackMesh = chain(buildRoad);
