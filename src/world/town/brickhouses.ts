/** Brick houses of a big town: iron stairs down their fronts, stone lintels, and water towers. */

import { mulc, type Vec3 } from '../../core/base/math';
import { rng } from '../../core/base/noise';
import { cilinder, doos, kegel, leegMesh, type MeshData } from '../../core/shapes/mesh';
import { rectOnWall } from '../base/houseparts';
import { quadAwayFrom, screenColour } from '../base/shapes';
import {
  GROUND_FLOOR,
  HOUSE_DEEP,
  HOUSE_WIDE,
  houseBody,
  panes,
  type StreetLook,
  shopFront,
  sideWindows,
} from './townhouses';

/**
 * The house is centred on x = 0 and its front wall faces -z, so whatever hangs on the street side
 * has a z smaller than FRONT.
 */
const X = HOUSE_WIDE / 2;
const FRONT = -HOUSE_DEEP / 2;
const FLOOR_HIGH = 3.3;
/** Middles of the windows of a floor (m). */
const COLUMNS = [-4.9, -2.45, 0, 2.45, 4.9];
const IRON: Vec3 = [0.05, 0.05, 0.06];
const CEDAR: Vec3 = [0.26, 0.15, 0.08];

/** A landing before each floor, and stairs that lead down from it by turns to either side. */
function fireEscape(m: MeshData, x0: number, x1: number, floors: number, fine: boolean): void {
  const deep = 1.15;
  const edge = FRONT - deep;
  for (let k = 0; k < floors; k++) {
    // A landing lies half a metre below the sills, which brickHouse puts 0.75 above the same floor
    // line; keep the two offsets in step.
    const y = GROUND_FLOOR + k * FLOOR_HIGH + 0.25;
    doos(m, x0, y - 0.1, edge, x1, y, FRONT, IRON);
    for (const up of fine ? [0.5, 1] : [1])
      rectOnWall(m, '-z', edge, x0, x1, y + up - 0.07, y + up, IRON, 0);
    // The step leaves room for a bar's own width: with 4.7 m between x0 and x1 it is about 0.77 m,
    // and the seventh bar ends flush with x1.
    for (let x = x0; fine && x < x1; x += (x1 - x0 - 0.07) / 6)
      rectOnWall(m, '-z', edge, x, x + 0.07, y, y + 1, IRON, 0);
    // The lowest landing gets no flight, so the stairs end above the street.
    if (k === 0) continue;
    // The flight from landing 2 comes down near x1 on landing 1, just where the next flight starts
    // down towards x0. That keeps the zigzag walkable.
    const [top, foot] = k % 2 ? [x1 - 0.5, x0 + 0.7] : [x0 + 0.5, x1 - 0.7];
    const low = y - FLOOR_HIGH;
    for (const z of fine ? [edge + 0.15, edge + 0.75] : [edge + 0.15])
      quadAwayFrom(
        m,
        [top, y - 0.22, z],
        [top, y, z],
        [foot, low + 0.22, z],
        [foot, low, z],
        IRON,
        [0, y, 0],
      );
    for (let step = 1; fine && step < 8; step++) {
      const x = top + ((foot - top) * step) / 8;
      const at = y - (FLOOR_HIGH * step) / 8;
      doos(m, x - 0.14, at - 0.05, edge + 0.15, x + 0.14, at, edge + 0.75, IRON);
    }
  }
}

/** A barrel on legs, under a pointed hat. */
function waterTower(m: MeshData, x: number, y: number, z: number): void {
  // The legs reach 2.6 m and the barrel starts at 2.5, so they run 10 cm into it and leave no gap.
  for (const u of [-1, 1])
    for (const v of [-1, 1])
      doos(m, x + u - 0.09, y, z + v - 0.09, x + u + 0.09, y + 2.6, z + v + 0.09, IRON);
  cilinder(m, x, y + 2.5, z, 1.7, 3, 10, CEDAR);
  for (const up of [3, 4.6]) cilinder(m, x, y + up, z, 1.74, 0.12, 10, IRON);
  kegel(m, x, y + 5.5, z, 1.9, 1.3, mulc(CEDAR, 0.6), 10);
}

interface Brick {
  seed: number;
  floors: number;
  brick: string;
  stone: string;
  awning: string;
  /** from where to where the iron stairs reach along the front (m) */
  stairs: readonly [number, number];
  tower?: boolean;
}

/**
 * The design is fixed first and the look comes later, so one entry can be built by day or night,
 * coarse or fine. Each build starts a new rng from the same seed, and `fine` never changes the
 * number of pane() calls, so both levels of detail draw the same numbers for the same windows.
 */
const brickHouse =
  ({ seed, floors, brick, stone, awning, stairs, tower }: Brick) =>
  ({ night, fine }: StreetLook): MeshData => {
    const m = leegMesh();
    const pane = panes(night, rng(seed), 0.42);
    const top = GROUND_FLOOR + floors * FLOOR_HIGH + 0.9;
    const wall = screenColour(brick);
    const trim = screenColour(stone);
    houseBody(m, top, wall);
    shopFront(m, screenColour(awning), night);
    rectOnWall(m, '-z', FRONT, -X, X, 3.65, GROUND_FLOOR, trim, 0.14);
    for (let k = 0; k < floors; k++) {
      const y = GROUND_FLOOR + k * FLOOR_HIGH + 0.75;
      for (const x of COLUMNS) {
        rectOnWall(m, '-z', FRONT, x - 0.72, x + 0.72, y + 1.85, y + 2.15, trim, 0.07);
        rectOnWall(m, '-z', FRONT, x - 0.68, x + 0.68, y - 0.16, y, trim, 0.09);
        rectOnWall(m, '-z', FRONT, x - 0.54, x + 0.54, y, y + 1.85, pane(), 0.04);
        // The glazing bar stands out 0.07 against 0.04 for the pane; with equal depths the two
        // would lie in one plane and flicker.
        if (fine) rectOnWall(m, '-z', FRONT, x - 0.54, x + 0.54, y + 0.88, y + 0.97, trim, 0.07);
      }
    }
    fireEscape(m, ...stairs, floors, fine);
    // A heavy cornice on brackets.
    doos(m, -X, top - 0.35, FRONT - 0.8, X, top, FRONT, trim, mulc(trim, 0.85));
    doos(m, -X, top - 0.8, FRONT - 0.35, X, top - 0.35, FRONT, mulc(trim, 0.7));
    // Brackets reach 0.65 forward: past the 0.35 course behind them, yet still under the 0.8
    // overhang of the cornice.
    for (let x = -X + 0.5; fine && x < X; x += 1.5)
      doos(m, x - 0.12, top - 1, FRONT - 0.65, x + 0.12, top - 0.35, FRONT, mulc(trim, 0.8));
    if (tower) waterTower(m, 2.6, top, 0.6);
    sideWindows(m, { floors, high: FLOOR_HIGH, top, wall }, pane);
    return m;
  };

export const BRICK_HOUSES = {
  tenement: brickHouse({
    seed: 107,
    floors: 5,
    brick: '#cf7257',
    stone: '#e0cfae',
    awning: '#1f6b4a',
    stairs: [-1.1, 3.6],
    tower: true,
  }),
  brownstone: brickHouse({
    seed: 131,
    floors: 4,
    brick: '#bf9377',
    stone: '#c9a683',
    awning: '#a32638',
    stairs: [-3.6, 1.1],
  }),
};
