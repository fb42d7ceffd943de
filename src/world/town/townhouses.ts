/** The houses of a street, and the yachts before them. */

import { mulc, type Vec3 } from '../../core/base/math';
import { rng } from '../../core/base/noise';
import { doos, leegMesh, type MeshData } from '../../core/shapes/mesh';
import { rectOnWall, zadeldak } from '../base/houseparts';
import { quadAwayFrom, screenColour } from '../base/shapes';

/** Houses that stand in rows along a street. All are as wide and deep as this; -z faces the road (m). */
export const HOUSE_WIDE = 13;
export const HOUSE_DEEP = 11;
/** The pavement in front of each (m). */
const PAVEMENT = 2.6;

const X = HOUSE_WIDE / 2;
const FRONT_Z = HOUSE_DEEP / 2;
/** On a steep street the foundation shows (m). */
const FOOT = -7;
export const GROUND_FLOOR = 4;

const STONE: Vec3 = [0.6, 0.57, 0.52];
const WHITE: Vec3 = [1, 0.98, 0.94];
const WINDOW: Vec3 = [0.13, 0.2, 0.28];
/** Lamplight of different rooms, and of shops. */
const LIGHT: readonly Vec3[] = [
  [1.45, 0.72, 0.2],
  [1.3, 0.5, 0.13],
  [1.35, 0.9, 0.42],
  [0.45, 0.8, 1.3],
];
const SHOP_LIGHTS: readonly Vec3[] = [
  [1.5, 0.72, 0.2],
  [1.4, 0.92, 0.42],
  [1.3, 0.38, 0.26],
];

export interface StreetLook {
  night: boolean;
  /** with balconies' bars, shutters and flowers */
  fine: boolean;
}

type PaneColour = () => Vec3;

/** Panes by day; by night some rooms are lit. */
export const panes =
  (night: boolean, r: () => number, on = 0.5): PaneColour =>
  () => {
    const lit = r() < on;
    const colour = LIGHT[Math.floor(r() * LIGHT.length)];
    return night && lit ? colour : WINDOW;
  };

export function houseBody(m: MeshData, height: number, wall: Vec3): void {
  doos(m, -X, FOOT, -FRONT_Z, X, height, FRONT_Z, mulc(STONE, 0.8), wall, mulc(wall, 0.93));
  // Pavement with a kerb, and a plinth.
  doos(m, -X, FOOT, -FRONT_Z - PAVEMENT, X, 0.14, -FRONT_Z, STONE, mulc(STONE, 0.8));
  rectOnWall(m, '-z', -FRONT_Z, -X, X, 0.14, 0.8, mulc(STONE, 0.75), 0.04);
}

/** What the plain walls of a house take from its front; heights in metres. */
interface Walls {
  floors: number;
  high: number;
  top: number;
  wall: Vec3;
}

/** Sides and back, which one sees at every gap of a row: windows on each floor, and a cornice. */
export function sideWindows(
  m: MeshData,
  { floors, high, top, wall }: Walls,
  pane: PaneColour,
): void {
  const ledge = mulc(wall, 0.72);
  const cornice = mulc(wall, 1.12);
  for (const [side, face, half, columns] of [
    ['+x', X, FRONT_Z, 4],
    ['-x', -X, FRONT_Z, 4],
    ['+z', FRONT_Z, X, 5],
  ] as const) {
    rectOnWall(m, side, face, -half, half, top - 0.5, top, cornice, 0.14);
    rectOnWall(m, side, face, -half, half, top - 0.7, top - 0.5, ledge, 0.07);
    for (let k = -1; k < floors; k++) {
      const y = k < 0 ? 1.3 : GROUND_FLOOR + k * high + 0.9;
      rectOnWall(m, side, face, -half, half, y - 0.16, y, ledge, 0.05);
      for (let q = 0; q < columns; q++) {
        const a = half * ((2 * q + 1) / columns - 1);
        rectOnWall(m, side, face, a - 0.45, a + 0.45, y, y + 1.5, pane(), 0.03);
      }
    }
  }
}

/** A wide pane with its bars; by night goods and guests stand dark against the light. */
function shopWindow(
  m: MeshData,
  from: number,
  end: number,
  y0: number,
  y1: number,
  night: boolean,
) {
  const n = Math.max(1, Math.round((end - from) / 1.25));
  const b = (end - from) / n;
  for (let k = 0; k < n; k++) {
    const x = from + k * b;
    const c = SHOP_LIGHTS[Math.floor(Math.abs(from) + k / 2) % SHOP_LIGHTS.length];
    rectOnWall(m, '-z', -FRONT_Z, x + 0.05, x + b - 0.05, y0, y1, night ? c : WINDOW, 0.08);
    if (!night) continue;
    const height = 0.5 + 0.35 * ((k * 3 + Math.round(from + 9)) % 4);
    rectOnWall(
      m,
      '-z',
      -FRONT_Z,
      x + 0.2,
      x + 0.2 + 0.45 * b,
      y0,
      y0 + height,
      [0.08, 0.05, 0.04],
      0.1,
    );
  }
}

/** A shop front or café under a striped awning. */
export function shopFront(m: MeshData, canvas: Vec3, night: boolean): void {
  for (const [a, b] of [
    [-5.7, -2],
    [2, 5.7],
  ]) {
    rectOnWall(m, '-z', -FRONT_Z, a - 0.15, b + 0.15, 0.7, 3.05, mulc(canvas, 0.45), 0.05);
    shopWindow(m, a, b, 0.85, 2.9, night);
  }
  rectOnWall(m, '-z', -FRONT_Z, -0.75, 0.75, 0.14, 2.8, mulc(canvas, 0.3), 0.05);
  shopWindow(m, -0.5, 0.5, 1, 2.5, night);
  const lanes = 9;
  for (let k = 0; k < lanes; k++) {
    const x0 = -6 + (12 * k) / lanes;
    const x1 = x0 + 12 / lanes;
    const c = k % 2 ? WHITE : canvas;
    const [y, z] = [2.75, -FRONT_Z - 1.7];
    quadAwayFrom(m, [x0, 3.5, -FRONT_Z], [x1, 3.5, -FRONT_Z], [x1, y, z], [x0, y, z], c, [0, 0, 0]);
    quadAwayFrom(
      m,
      [x0, y, z],
      [x1, y, z],
      [x1, y - 0.3, z],
      [x0, y - 0.3, z],
      mulc(c, 0.9),
      [0, 2, 0],
    );
  }
}

/** A balcony: slab, rail and bars. */
function balcony(m: MeshData, x0: number, x1: number, y: number, fine: boolean): void {
  const iron: Vec3 = [0.07, 0.08, 0.09];
  const front = -FRONT_Z - 0.95;
  doos(m, x0, y - 0.18, front, x1, y, -FRONT_Z, WHITE, mulc(WHITE, 0.85));
  rectOnWall(m, '-z', front, x0, x1, y + 0.95, y + 1.03, iron, 0);
  if (!fine) return;
  const n = Math.round((x1 - x0) / 0.42);
  for (let k = 0; k <= n; k++) {
    const x = x0 + ((x1 - x0 - 0.05) * k) / n;
    rectOnWall(m, '-z', front, x, x + 0.05, y, y + 0.95, iron, 0);
  }
}

/** An old apartment house: shutters, iron balconies, a cornice and a slate roof with dormers. */
function apartmentHouse({ night, fine }: StreetLook): MeshData {
  const m = leegMesh();
  const r = rng(41);
  const pane = panes(night, r);
  const layers = 4;
  const H = 3.35;
  const top = GROUND_FLOOR + layers * H;
  const shutter = screenColour('#6f8f8c');
  houseBody(m, top, WHITE);
  shopFront(m, screenColour('#b5402f'), night);
  rectOnWall(m, '-z', -FRONT_Z, -X, X, 3.7, GROUND_FLOOR, mulc(WHITE, 1.06), 0.16);
  for (let k = 0; k < layers; k++) {
    const y = GROUND_FLOOR + k * H;
    for (const x of [-4.7, -1.6, 1.6, 4.7]) {
      rectOnWall(m, '-z', -FRONT_Z, x - 0.68, x + 0.68, y + 0.1, y + 2.6, mulc(WHITE, 1.07), 0.03);
      rectOnWall(m, '-z', -FRONT_Z, x - 0.52, x + 0.52, y + 0.1, y + 2.45, pane(), 0.06);
      if (!fine) continue;
      rectOnWall(m, '-z', -FRONT_Z, x - 1.22, x - 0.7, y + 0.1, y + 2.5, shutter, 0.09);
      rectOnWall(m, '-z', -FRONT_Z, x + 0.7, x + 1.22, y + 0.1, y + 2.5, shutter, 0.09);
    }
    if (k === 0 || k === 3) balcony(m, -6, 6, y + 0.08, fine);
    else balcony(m, -2.9, 2.9, y + 0.08, fine);
  }
  doos(
    m,
    -X,
    top - 0.35,
    -FRONT_Z - 0.5,
    X,
    top,
    FRONT_Z + 0.1,
    mulc(WHITE, 1.05),
    mulc(WHITE, 0.95),
  );
  // The roof leans back, steeply at first.
  const slate: Vec3 = [0.2, 0.23, 0.28];
  const centre: Vec3 = [0, top, 0];
  const [a, b] = [top, top + 3];
  for (const k of [1, -1]) {
    const z0 = k * FRONT_Z;
    const z1 = k * (FRONT_Z - 1.5);
    quadAwayFrom(m, [-X, a, z0], [X, a, z0], [X, b, z1], [-X, b, z1], slate, centre);
    const x = k * X;
    quadAwayFrom(
      m,
      [x, a, -FRONT_Z],
      [x, a, FRONT_Z],
      [x, b, FRONT_Z - 1.5],
      [x, b, -FRONT_Z + 1.5],
      mulc(WHITE, 0.8),
      centre,
    );
  }
  quadAwayFrom(m, [-X, b, 4], [X, b, 4], [X, b, -4], [-X, b, -4], mulc(slate, 1.3), centre);
  for (const x of [-4, 0, 4]) {
    doos(
      m,
      x - 0.8,
      top + 0.3,
      -FRONT_Z + 0.1,
      x + 0.8,
      top + 2.3,
      -FRONT_Z + 2,
      slate,
      mulc(WHITE, 0.95),
    );
    rectOnWall(m, '-z', -FRONT_Z + 0.1, x - 0.5, x + 0.5, top + 0.6, top + 2, pane(), 0.04);
  }
  sideWindows(m, { floors: layers, high: H, top, wall: WHITE }, pane);
  return m;
}

/** A lower house under tiles, with a café below. */
function tiledHouse({ night, fine }: StreetLook): MeshData {
  const m = leegMesh();
  const r = rng(57);
  const pane = panes(night, r);
  const layers = 2;
  const H = 3.2;
  const top = GROUND_FLOOR + layers * H;
  const shutter = screenColour('#3f7a5c');
  houseBody(m, top, WHITE);
  shopFront(m, screenColour('#2f6f9a'), night);
  for (let k = 0; k < layers; k++) {
    const y = GROUND_FLOOR + k * H + 0.75;
    for (const x of [-4.4, 0, 4.4]) {
      rectOnWall(
        m,
        '-z',
        -FRONT_Z,
        x - 0.66,
        x + 0.66,
        y - 0.14,
        y + 1.74,
        mulc(WHITE, 1.07),
        0.03,
      );
      rectOnWall(m, '-z', -FRONT_Z, x - 0.52, x + 0.52, y, y + 1.6, pane(), 0.06);
      rectOnWall(m, '-z', -FRONT_Z, x - 1.25, x - 0.68, y - 0.05, y + 1.65, shutter, 0.09);
      rectOnWall(m, '-z', -FRONT_Z, x + 0.68, x + 1.25, y - 0.05, y + 1.65, shutter, 0.09);
      if (k > 0 || !fine) continue;
      // Geraniums.
      doos(m, x - 0.6, y - 0.35, -FRONT_Z - 0.35, x + 0.6, y - 0.12, -FRONT_Z, mulc(shutter, 0.6));
      doos(
        m,
        x - 0.6,
        y - 0.12,
        -FRONT_Z - 0.38,
        x + 0.6,
        y + 0.14,
        -FRONT_Z,
        [0.78, 0.08, 0.1],
        [0.5, 0.1, 0.1],
      );
    }
  }
  const pan = screenColour('#c07a55');
  const roof = {
    half: FRONT_Z + 0.7,
    van: -X,
    tot: X,
    eaves: top - 0.1,
    ridge: top + 2.6,
    as: 'x',
  } as const;
  for (const k of [1, -1]) {
    const x = k * (X - 0.02);
    quadAwayFrom(
      m,
      [x, top, -FRONT_Z],
      [x, top, FRONT_Z],
      [x, top + 2.4, 0],
      [x, top, -FRONT_Z],
      WHITE,
      [0, top, 0],
    );
  }
  zadeldak(m, roof, pan);
  doos(m, 3.4, top + 0.6, 0.9, 4.3, top + 3.6, 1.8, pan, mulc(WHITE, 0.8));
  sideWindows(m, { floors: layers, high: H, top, wall: WHITE }, pane);
  return m;
}

/** A block of flats of the riviera: a white terrace with a glass rail on every floor. */
function terraceFlats({ night, fine }: StreetLook): MeshData {
  const m = leegMesh();
  const r = rng(73);
  const pane = panes(night, r, 0.45);
  const layers = 8;
  const H = 3.05;
  const top = GROUND_FLOOR + layers * H;
  const rail: Vec3 = [0.42, 0.56, 0.62];
  const canvases = ['#e0a03a', '#d8d2c4', '#3f86a8'].map(screenColour);
  houseBody(m, top, WHITE);
  shopWindow(m, -5.9, 5.9, 0.8, 3.3, night);
  for (const x of [-3.1, 0, 3.1])
    rectOnWall(m, '-z', -FRONT_Z, x - 0.12, x + 0.12, 0.14, 3.3, WHITE, 0.1);
  for (let k = 0; k < layers; k++) {
    const y = GROUND_FLOOR + k * H;
    const front = -FRONT_Z - 1.35;
    doos(m, -X + 0.2, y - 0.22, front, X - 0.2, y, -FRONT_Z, mulc(WHITE, 1.05), mulc(WHITE, 1.05));
    rectOnWall(m, '-z', front, -X + 0.25, X - 0.25, y, y + 0.85, rail, -0.04);
    rectOnWall(m, '-z', front, -X + 0.2, X - 0.2, y + 0.85, y + 0.95, WHITE, 0);
    for (const x of [-4.6, -1.55, 1.55, 4.6])
      rectOnWall(m, '-z', -FRONT_Z, x - 1.2, x + 1.2, y + 0.1, y + 2.35, pane(), 0.04);
    // Walls between the flats, and here and there a sunshade.
    for (const x of fine ? [-X + 0.2, -0.08, X - 0.36] : [])
      doos(m, x, y, front + 0.1, x + 0.16, y + H - 0.22, -FRONT_Z, WHITE);
    const side = r() < 0.5 ? -6 : 0.3;
    const canvas = canvases[Math.floor(r() * canvases.length)];
    if (r() < 0.55 && fine) {
      const [a, b] = [side, side + 5.7];
      const [height, low] = [y + H - 0.3, y + H - 0.95];
      const z = front - 0.35;
      quadAwayFrom(
        m,
        [a, height, -FRONT_Z],
        [b, height, -FRONT_Z],
        [b, low, z],
        [a, low, z],
        canvas,
        [0, y, 0],
      );
    }
  }
  doos(m, -X, top, -FRONT_Z, X, top + 0.7, -FRONT_Z + 0.2, WHITE);
  doos(m, -2.5, top, -1.5, 2.5, top + 2.6, 3, mulc(WHITE, 0.8), mulc(WHITE, 0.9));
  sideWindows(m, { floors: layers, high: H, top, wall: WHITE }, pane);
  return m;
}

/** An office of glass between stone piers. */
function office({ night }: StreetLook): MeshData {
  const m = leegMesh();
  const r = rng(91);
  const pane = panes(night, r, 0.4);
  const layers = 6;
  const H = 3.6;
  const top = GROUND_FLOOR + 0.4 + layers * H;
  const stone: Vec3 = [0.62, 0.6, 0.58];
  const mirror: Vec3 = [0.2, 0.31, 0.4];
  houseBody(m, top, stone);
  shopWindow(m, -6, 6, 0.4, 3.4, night);
  doos(m, -3, 3.4, -FRONT_Z - 1.9, 3, 3.65, -FRONT_Z, [0.16, 0.17, 0.2]);
  for (let k = 0; k < layers; k++) {
    const y = GROUND_FLOOR + 0.5 + k * H;
    for (let q = 0; q < 5; q++) {
      const x = -4.8 + 2.4 * q;
      const c = pane();
      const out = c === WINDOW ? mulc(mirror, 0.8 + 0.4 * r()) : c;
      rectOnWall(m, '-z', -FRONT_Z, x - 1.05, x + 1.05, y + 0.35, y + 2.9, out, 0.04);
    }
  }
  for (let q = 0; q < 6; q++) {
    const x = -6.05 + 2.42 * q;
    doos(
      m,
      x - 0.14,
      GROUND_FLOOR,
      -FRONT_Z - 0.4,
      x + 0.14,
      top + 0.5,
      -FRONT_Z,
      mulc(stone, 1.15),
    );
  }
  doos(m, -X, top, -FRONT_Z - 0.4, X, top + 0.6, FRONT_Z, mulc(stone, 0.8), mulc(stone, 1.1));
  doos(m, -3.5, top + 0.6, -1, 1.5, top + 2.6, 3.5, mulc(stone, 0.7), mulc(stone, 0.85));
  sideWindows(m, { floors: layers, high: H, top, wall: stone }, pane);
  return m;
}

export const HOUSES = {
  herenhuis: apartmentHouse,
  pannenhuis: tiledHouse,
  terrasflat: terraceFlats,
  kantoor: office,
};

/** A motor yacht of 17 m, its bow to -z, floating at 0. */
export function yacht(): MeshData {
  const m = leegMesh();
  const white: Vec3 = [0.95, 0.95, 0.95];
  const blue: Vec3 = [0.05, 0.09, 0.18];
  // From stern to bow: [z, half width at the water, at the deck, height of the deck].
  const ribs = [
    [8, 1.9, 2.2, 1.5],
    [2, 2.1, 2.5, 1.7],
    [-4, 1.5, 2.2, 2.1],
    [-9, 0.05, 0.1, 2.7],
  ] as const;
  for (let s = 0; s < 3; s++) {
    const [z0, w0, d0, y0] = ribs[s];
    const [z1, w1, d1, y1] = ribs[s + 1];
    const centre: Vec3 = [0, 0.5, (z0 + z1) / 2];
    for (const k of [1, -1]) {
      const [a, b]: Vec3[] = [
        [k * w0, -0.6, z0],
        [k * w1, -0.6, z1],
      ];
      const stripe = (x: number, z: number): Vec3 => [k * x, 0.35, z];
      quadAwayFrom(m, a, b, stripe(w1 * 1.05, z1), stripe(w0 * 1.05, z0), blue, centre);
      const deck: Vec3[] = [
        [k * d1, y1, z1],
        [k * d0, y0, z0],
      ];
      quadAwayFrom(
        m,
        stripe(w0 * 1.05, z0),
        stripe(w1 * 1.05, z1),
        deck[0],
        deck[1],
        white,
        centre,
      );
    }
    quadAwayFrom(
      m,
      [-d0, y0, z0],
      [d0, y0, z0],
      [d1, y1, z1],
      [-d1, y1, z1],
      [0.6, 0.42, 0.26],
      centre,
    );
  }
  quadAwayFrom(m, [-1.9, -0.6, 8], [1.9, -0.6, 8], [2.2, 1.5, 8], [-2.2, 1.5, 8], white, [0, 0, 0]);
  doos(m, -1.8, 1.6, -3.4, 1.8, 3.7, 5.5, white);
  doos(m, -1.85, 2.5, -3.45, 1.85, 3.2, 4.8, blue);
  doos(m, -2, 3.7, -3, 2, 3.85, 6.8, white);
  doos(m, -1.4, 3.85, -1.6, 1.4, 5.2, 2.6, white);
  doos(m, -1.45, 4.3, -1.65, 1.45, 4.9, 2, blue);
  doos(m, -1.6, 5.2, -1.4, 1.6, 5.32, 3.4, white);
  doos(m, -0.06, 5.3, 1, 0.06, 7.6, 1.12, white);
  return m;
}
