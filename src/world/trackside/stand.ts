/** The covered grandstand with its crowd. */

import { mulc, type Vec3 } from '../../core/base/math';
import { rng } from '../../core/base/noise';
import { kwaliteit } from '../../core/base/quality';
import { cilinder, doos, leegMesh, type MeshData, push4, voegToe } from '../../core/shapes/mesh';
import { rectOnWall } from '../base/houseparts';
import { quadAwayFrom, screenColour, staaf } from '../base/shapes';
import { head, torsoBox } from './people';

/** Half the length of the stand (m). */
const HALF = 15;
const ROWS = 9;
/** Step from row to row, up and back (m). */
const ROW_RISE = 0.45;
const ROW_DEPTH = 0.78;
/** Distance between two seats, and of an aisle's middle within which seats are left out (m). */
const SEAT = 0.62;
const AISLE = 0.55;
const AISLES = [-10, 0, 10];
/**
 * Bottom of the outer walls, far below y = 0, so that no gap opens under the stand where the
 * ground drops.
 */
const FOOT = -4;

const CONCRETE: Vec3 = [0.78, 0.77, 0.75];
const CONCRETE_SIDE: Vec3 = [0.6, 0.6, 0.6];
/**
 * Orange marks the seats with x from -5 up to 5, as well as the trim; the other seats are blue.
 */
const ORANGE = screenColour('#ff6600');
const BLUE = screenColour('#2b4f9a');
const FAN = screenColour('#ff7a1a');
const CLOTHES: readonly Vec3[] = [
  [0.92, 0.92, 0.9],
  [0.16, 0.2, 0.32],
  [0.12, 0.12, 0.14],
  [0.6, 0.62, 0.66],
  [0.75, 0.2, 0.18],
  [0.3, 0.45, 0.7],
  [0.85, 0.7, 0.45],
];
const SKINS: readonly Vec3[] = [
  [0.92, 0.75, 0.62],
  [0.78, 0.58, 0.44],
  [0.55, 0.38, 0.28],
  [0.95, 0.82, 0.7],
];

/** Seats in reach of the crowd's eye: x positions of one row. */
function seatPositions(): number[] {
  // Candidates run from -14.6 to 14.54, 48 in all. Each aisle drops two of them (around 0 these
  // are -0.34 and 0.28), which leaves 42 seats in a row.
  const list: number[] = [];
  for (let j = 0; ; j++) {
    const x = -14.6 + SEAT * j;
    if (x >= 14.7) return list;
    if (!AISLES.some((g) => Math.abs(x - g) < AISLE)) list.push(x);
  }
}

/**
 * Builds one step of the stand with its seats and spectators. The building goes into m and the
 * spectators into people. All rows draw from the same r, so an extra draw anywhere changes
 * everyone who comes after it.
 */
function rowOfSeats(
  m: MeshData,
  people: MeshData,
  nr: number,
  places: readonly number[],
  r: () => number,
) {
  // Row 0 lies at y = 1.3 and z = -3, row 8 at 4.9 and 3.24. Each riser starts at the height of
  // the tread before it.
  const y = 1.3 + ROW_RISE * nr;
  const z0 = -3 + ROW_DEPTH * nr;
  // Tread and riser; the block under them is closed by the back wall.
  push4(
    m,
    [-HALF, y, z0],
    [HALF, y, z0],
    [HALF, y, z0 + ROW_DEPTH],
    [-HALF, y, z0 + ROW_DEPTH],
    [0, 1, 0],
    CONCRETE,
  );
  push4(
    m,
    [-HALF, y - ROW_RISE, z0],
    [HALF, y - ROW_RISE, z0],
    [HALF, y, z0],
    [-HALF, y, z0],
    [0, 0, -1],
    CONCRETE_SIDE,
  );
  // A half step of 0.225 m in front of each riser makes the aisle climb in smaller steps than the
  // rows. That of row 0 disappears inside the front wall.
  for (const g of AISLES) {
    doos(
      m,
      g - 0.5,
      y - ROW_RISE,
      z0 - 0.3,
      g + 0.5,
      y - ROW_RISE / 2,
      z0,
      mulc(CONCRETE, 1.1),
      mulc(CONCRETE_SIDE, 1.1),
    );
    rectOnWall(
      m,
      '-z',
      z0 - 0.3,
      g - 0.5,
      g + 0.5,
      y - ROW_RISE / 2 - 0.06,
      y - ROW_RISE / 2,
      [0.95, 0.8, 0.15],
      0.01,
    );
  }
  const simple = kwaliteit() === 'laag';
  for (const x of places) {
    const middle = x >= -5 && x < 5;
    const seat = middle ? ORANGE : BLUE;
    const seatY = y + 0.4;
    const zs = z0 + 0.4;
    push4(
      m,
      [x - 0.25, seatY, zs + 0.3],
      [x + 0.25, seatY, zs + 0.3],
      [x + 0.25, seatY + 0.38, zs + 0.34],
      [x - 0.25, seatY + 0.38, zs + 0.34],
      [0, 0, -1],
      seat,
    );
    // About 78 of 100 seats are taken. An empty seat costs one draw and stays visible at every
    // quality.
    const taken = r() < 0.78;
    // Whoever sits on it hides the seat well enough.
    if (!simple || !taken) {
      push4(
        m,
        [x - 0.25, seatY, zs],
        [x + 0.25, seatY, zs],
        [x + 0.25, seatY, zs + 0.3],
        [x - 0.25, seatY, zs + 0.3],
        [0, 1, 0],
        seat,
      );
      push4(
        m,
        [x - 0.25, seatY - 0.16, zs],
        [x + 0.25, seatY - 0.16, zs],
        [x + 0.25, seatY, zs],
        [x - 0.25, seatY, zs],
        [0, 0, -1],
        mulc(seat, 0.8),
      );
    }
    if (!taken) continue;
    // Outside the middle block the first test fails before r() is called, so no draw is spent on
    // it. In the middle about half wear the fan colour.
    const sweater = middle && r() < 0.5 ? FAN : CLOTHES[Math.floor(r() * CLOTHES.length)];
    const skin = SKINS[Math.floor(r() * SKINS.length)];
    // Drawn before the simple figure branches off, although that one never cheers. This keeps the
    // number of draws equal, so the same people sit in the same clothes at each quality.
    const cheers = r() < 0.12;
    const zp = zs + 0.14;
    torsoBox(
      people,
      x,
      zp,
      seatY,
      seatY + 0.56,
      [0.17, 0.11],
      [0.21, 0.11],
      sweater,
      mulc(sweater, 1.12),
      true,
    );
    // The simple figure has a box for a head, whose darkened top passes for hair, and goes without
    // lap or arms.
    if (simple) {
      torsoBox(
        people,
        x,
        zp,
        seatY + 0.58,
        seatY + 0.86,
        [0.1, 0.11],
        [0.1, 0.1],
        skin,
        mulc(skin, 0.4),
        true,
      );
      continue;
    }
    // The lap: a low box 0.2 m in front of the torso, reaching just below the seat's surface.
    const sheet: Vec3 = [0.2, 0.23, 0.32];
    torsoBox(
      people,
      x,
      zp - 0.2,
      seatY - 0.05,
      seatY + 0.13,
      [0.16, 0.16],
      [0.15, 0.16],
      sheet,
      sheet,
      true,
    );
    // The last value comes from the place and not from r, so it costs no draw. Adding 199 keeps it
    // positive, since a remainder takes the sign of its left side: x = -14.6 in row 0 gives 92.42,
    // thus 0.42.
    head(people, x, seatY + 0.64, zp, skin, (x * 7.3 + nr * 0.37 + 199) % 1);
    if (cheers) {
      staaf(
        people,
        [x + 0.2, seatY + 0.5, zp],
        [x + 0.27, seatY + 1.1, zp - 0.1],
        0.05,
        0.035,
        4,
        sweater,
        skin,
      );
      staaf(
        people,
        [x - 0.2, seatY + 0.5, zp],
        [x - 0.27, seatY + 1.1, zp - 0.1],
        0.05,
        0.035,
        4,
        sweater,
        skin,
      );
    }
  }
}

/** A covered stand of 30 m, full of people. The seats rise toward +z and look along -z. */
export const tribune = (): MeshData =>
  // A shadow shows neither seats nor people.
  Object.assign(stand(seatPositions()), { _shadow: stand([]) });

/**
 * Runs twice for one grandstand: with all places for the visible mesh and with none for the
 * shadow, which then has steps, walls and roof only. Both must keep the same outline.
 */
function stand(places: readonly number[]): MeshData {
  const m = leegMesh();
  const people = leegMesh();
  // A fresh generator with a fixed seed gives the same crowd at each build.
  const r = rng(31);
  doos(m, -HALF, FOOT, -3.4, HALF, 1.3, -3, CONCRETE, CONCRETE_SIDE);
  doos(m, -HALF, 1.3, -3.42, HALF, 1.5, -2.95, ORANGE);
  // Bays in the front wall, so that it doesn't read as one bare slab.
  for (let k = 0; k < 12; k++) {
    // Twelve panels of 2.1 m, one every 2.5 m, fill the front from -14.7 to 14.9.
    rectOnWall(
      m,
      '-z',
      -3.4,
      -14.7 + 2.5 * k,
      -14.7 + 2.5 * k + 2.1,
      0.25,
      1.1,
      mulc(BLUE, k % 2 ? 0.9 : 1.1),
      0.02,
    );
  }
  for (let nr = 0; nr < ROWS; nr++) rowOfSeats(m, people, nr, places, r);

  // With nine rows this is 5.35, and the last tread ends at z = 4.02, where the back wall begins.
  // More rows move the wall and the roof along.
  const top = 1.3 + ROWS * ROW_RISE;
  const behind = -3 + ROWS * ROW_DEPTH;
  doos(m, -HALF, FOOT, behind, HALF, top + 1.2, behind + 0.4, CONCRETE, CONCRETE_SIDE);
  for (const x of [-HALF, HALF]) {
    const wall = mulc(CONCRETE_SIDE, 0.86);
    const inner: Vec3 = [0, 0, 0];
    // The sloping top edge stays above the treads and hides their ends: about 1.85 against 1.3 at
    // row 0, and 5.8 against 4.9 at row 8.
    quadAwayFrom(
      m,
      [x, FOOT, -3.4],
      [x, FOOT, behind + 0.4],
      [x, top + 1.2, behind + 0.4],
      [x, 1.6, -3.4],
      wall,
      inner,
    );
    // Pulled 7.5 cm inward, so that the rail, 4 cm in radius, stays clear of the side wall.
    const railing = x * 0.995;
    staaf(m, [railing, 2.4, -3.2], [railing, top + 1.7, behind], 0.04, 0.04, 5, [0.7, 0.72, 0.75]);
  }
  // Back: doors and a band of windows for those who arrive.
  for (let k = 0; k < 6; k++) {
    const x = -13.3 + 4.6 * k;
    rectOnWall(m, '+z', behind + 0.4, x, x + 3.4, 3.3, 4.9, [0.2, 0.27, 0.36], 0.03);
    if (k % 2) rectOnWall(m, '+z', behind + 0.4, x + 0.8, x + 2.4, 0, 2.4, [0.25, 0.26, 0.3], 0.03);
  }
  rectOnWall(m, '+z', behind + 0.4, -HALF, HALF, 5.7, 6.3, ORANGE, 0.03);

  const post: Vec3 = [0.4, 0.42, 0.46];
  const roofZ = behind + 0.8;
  for (const x of [-14, -7, 0, 7, 14]) {
    // The post starts 0.2 m inside the top of the back wall and ends at the height of the roof's
    // rear edge, top + 4.2.
    cilinder(m, x, top + 1, behind + 0.2, 0.17, 3.2, 8, post);
    // Truss that carries the roof to the front.
    staaf(m, [x, top + 4.05, roofZ], [x, top + 2.85, -3.7], 0.09, 0.07, 5, post);
    staaf(m, [x, top + 1.9, behind + 0.2], [x, top + 3.2, -0.2], 0.07, 0.06, 5, post);
  }
  const roof: Vec3 = [0.88, 0.89, 0.9];
  // The roof falls 1.2 m from back to front. The trusses follow that slope 0.15 m lower, so change
  // their heights along with these.
  const g0 = top + 4.2;
  const g1 = top + 3;
  const d = HALF + 0.6;
  quadAwayFrom(m, [-d, g0, roofZ], [d, g0, roofZ], [d, g1, -3.8], [-d, g1, -3.8], roof, [0, 0, 0]);
  // The underside is a separate, darker sheet 0.14 m lower. Its reference point high above turns
  // it down toward the seats, and the orange edges cover the gap at the front and back.
  quadAwayFrom(
    m,
    [-d, g0 - 0.14, roofZ],
    [d, g0 - 0.14, roofZ],
    [d, g1 - 0.14, -3.8],
    [-d, g1 - 0.14, -3.8],
    mulc(roof, 0.7),
    [0, 99, 0],
  );
  doos(m, -d, g1 - 0.8, -3.86, d, g1 + 0.02, -3.78, ORANGE);
  doos(m, -d, g0 - 0.3, roofZ - 0.05, d, g0 + 0.02, roofZ + 0.05, ORANGE);
  for (let k = 0; k < 6; k++) {
    const x = -14 + 5 * k;
    rectOnWall(m, '-z', -3.86, x, x + 2.6, top + 2.35, top + 2.85, [0.97, 0.97, 0.95], 0.03);
    // A bar on each white board, 1.05, 1.3 or 1.55 m long in turn. Its offset of 0.05 puts it in
    // front of the board, which has 0.03; with equal offsets the two would flicker.
    rectOnWall(
      m,
      '-z',
      -3.86,
      x + 0.25,
      x + 1.3 + 0.25 * (k % 3),
      top + 2.52,
      top + 2.68,
      k % 2 ? BLUE : [0.1, 0.1, 0.12],
      0.05,
    );
  }
  // The spectators join the building only here, after all rows have filled their mesh.
  voegToe(m, people);
  return m;
}
