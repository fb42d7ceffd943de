/** Buildings that stand alone: chalet, lighthouse, castle, towers, village houses. */

import { mulc, type Vec3 } from '../../core/base/math';
import {
  bol,
  cilinder,
  doos,
  kegel,
  leegMesh,
  type MeshData,
  turnOutward,
} from '../../core/shapes/mesh';
import { FOUNDATION, gables, muren, raam, rectOnWall, zadeldak } from '../base/houseparts';
import { screenColour, staaf, triangleAwayFrom } from '../base/shapes';

/** Window panes by day: dark, with a hint of the sky. */
const WINDOW: Vec3 = [0.16, 0.21, 0.28];
/**
 * Red and green go above 1, brighter than the painted colours of these walls, so a lit window
 * stands out from WINDOW.
 */
const WARM_LIGHT: Vec3 = [1.6, 1.35, 0.8];

/** A timber house of the mountains, with a balcony under the gable. */
export function chalet(): MeshData {
  const m = leegMesh();
  const wood = screenColour('#a9713f');
  const dark = mulc(wood, 0.55);
  const stone: Vec3 = [0.66, 0.63, 0.58];
  muren(m, -4, -3, 4, 3, 3.2, wood, mulc(wood, 0.85), stone, 1.0);
  // The gable stops at 5.35, below the ridge at 5.7, and stays under the slope at the walls too:
  // at x = 4 the roof line is still about 3.37 high against a wall of 3.2. A higher gable would
  // poke through the roof.
  gables(m, 4, -3, 3, 3.2, 5.35, 'z', mulc(wood, 1.08));
  zadeldak(
    m,
    { half: 4.9, van: -3.9, tot: 4.4, eaves: 2.85, ridge: 5.7, as: 'z', dik: 0.24, rand: dark },
    screenColour('#9a4a30'),
  );
  // Boards: thin dark lines around the house.
  for (let y = 1.5; y < 3.1; y += 0.5) {
    // Four lines, at 1.5, 2, 2.5 and 3 m. They stand out only 0.015, so that the shutters (0.06)
    // and the door (0.05) cover them.
    for (const side of ['+z', '-z'] as const)
      rectOnWall(m, side, side === '+z' ? 3 : -3, -4, 4, y, y + 0.05, dark, 0.015);
    for (const side of ['+x', '-x'] as const)
      rectOnWall(m, side, side === '+x' ? 4 : -4, -3, 3, y, y + 0.05, dark, 0.015);
  }
  const shutter = screenColour('#3f6b46');
  for (const x of [-2.4, 2.4]) {
    raam(m, '+z', 3, x, 1.1, 1.5, 2.6, x < 0 ? WARM_LIGHT : WINDOW);
    rectOnWall(m, '+z', 3, x - 1.15, x - 0.7, 1.45, 2.65, shutter, 0.06);
    rectOnWall(m, '+z', 3, x + 0.7, x + 1.15, 1.45, 2.65, shutter, 0.06);
    raam(m, '-z', -3, x, 1.1, 1.5, 2.6, WINDOW);
  }
  for (const z of [-1.5, 1.5]) {
    raam(m, '+x', 4, z, 1, 1.5, 2.5, WINDOW);
    raam(m, '-x', -4, z, 1, 1.5, 2.5, WINDOW);
  }
  rectOnWall(m, '+z', 3, -0.5, 0.5, 0.1, 2.2, dark, 0.05);
  raam(m, '+z', 3, 0, 1.2, 3.75, 4.6, WARM_LIGHT);
  // Balcony with a row of flowers.
  doos(m, -2.6, 3.25, 3, 2.6, 3.4, 4.1, dark);
  doos(m, -2.6, 4.0, 4.0, 2.6, 4.12, 4.1, wood, dark);
  // Eight steps of 0.65 end exactly on 2.6; the extra 0.01 in the limit keeps rounding from
  // dropping the ninth post.
  for (let x = -2.6; x <= 2.61; x += 0.65)
    doos(m, x - 0.05, 3.4, 4.0, x + 0.05, 4.0, 4.08, wood, dark);
  doos(m, -2.5, 3.85, 4.1, 2.5, 4.08, 4.3, dark);
  // Eleven clumps at a pitch of 0.44 run from -2.4 to 2.38, inside the box that ends at 2.5 on
  // either side. They start 3 cm below its rim, and every third one is pink.
  for (let k = 0; k < 11; k++) {
    const x = -2.4 + 0.44 * k;
    const flower: Vec3 = k % 3 ? [0.75, 0.08, 0.1] : [0.9, 0.35, 0.5];
    doos(
      m,
      x,
      4.05,
      4.08,
      x + 0.38,
      4.2 + 0.05 * (k % 2),
      4.34,
      flower,
      k % 2 ? flower : [0.2, 0.3, 0.1],
    );
  }
  // The foot at 4.2 is hidden under the roof, which is about 4.3 high at the outer side of the
  // chimney (x = 2.4). Move it further out and its underside would show.
  doos(m, 1.7, 4.2, -1.6, 2.4, 6.3, -0.9, [0.3, 0.28, 0.27], stone);
  return m;
}

/**
 * A lighthouse around the y axis, with its door on the +z side and a cottage on the +x side. The
 * striped shaft ends at 18 m, where the gallery and the lantern take over.
 */
export function vuurtoren(): MeshData {
  const m = leegMesh();
  const white: Vec3 = [0.95, 0.95, 0.94];
  const red: Vec3 = [0.8, 0.12, 0.1];
  const grey: Vec3 = [0.2, 0.2, 0.22];
  const seg = 16;
  // The height is measured from FOUNDATION, so the top of the base stays at 0.6, level with the
  // foot of the door, however deep the foundation goes.
  cilinder(m, 0, FOUNDATION, 0, 3.4, 0.6 - FOUNDATION, seg, [0.55, 0.53, 0.5], [0.66, 0.64, 0.6]);
  for (let s = 0; s < 6; s++) {
    // Each band starts with the radius at which the one below ends: band 0 runs from 2.3 to 2.12,
    // band 1 from 2.12 to 1.94. Change both radii together, or steps appear in the shaft.
    const c = s % 2 ? red : white;
    staaf(m, [0, 3 * s, 0], [0, 3 * s + 3, 0], 2.3 - 0.18 * s, 2.12 - 0.18 * s, seg, c);
  }
  // Gallery around the lantern room.
  cilinder(m, 0, 17.8, 0, 2.1, 0.25, seg, grey, [0.5, 0.5, 0.52]);
  for (let k = 0; k < seg; k++) {
    const a = (k / seg) * 6.283;
    doos(
      m,
      Math.cos(a) * 2 - 0.04,
      18,
      Math.sin(a) * 2 - 0.04,
      Math.cos(a) * 2 + 0.04,
      19,
      Math.sin(a) * 2 + 0.04,
      grey,
    );
  }
  cilinder(m, 0, 19, 0, 2.04, 0.07, seg, grey);
  cilinder(m, 0, 18, 0, 1.35, 2.2, 12, [2.6, 2.4, 1.6]);
  for (let k = 0; k < 6; k++) {
    const a = (k / 6) * 6.283;
    doos(
      m,
      Math.cos(a) * 1.36 - 0.06,
      18,
      Math.sin(a) * 1.36 - 0.06,
      Math.cos(a) * 1.36 + 0.06,
      20.2,
      Math.sin(a) * 1.36 + 0.06,
      grey,
    );
  }
  kegel(m, 0, 20.2, 0, 1.9, 1.6, red, 12);
  bol(m, 0, 21.9, 0, 0.25, 0.25, 0.25, grey, 8, 6);
  // Door and windows up the stairs.
  doos(m, -0.6, 0.6, 2.0, 0.6, 2.6, 2.4, mulc(red, 0.7));
  for (const y of [5.2, 8.2, 11.2, 14.2]) {
    // This is the taper of the bands, 0.18 per 3 m, written per metre. At y = 5.2 the wall is at
    // 1.99, and the pane sticks out 3 cm from there.
    const r = 2.3 - 0.06 * y;
    doos(m, -0.3, y, r - 0.12, 0.3, y + 0.95, r + 0.03, WINDOW);
    // The windows at the back sit 0.8 m lower than those in front, as a stair winding up inside
    // would have them.
    doos(m, -0.3, y - 0.8, -r - 0.03, 0.3, y + 0.15, -r + 0.12, WINDOW);
  }
  // The keeper's cottage leans against the foot.
  doos(m, 2.4, FOUNDATION, -1.9, 7, 2.7, 1.9, white, white, mulc(white, 0.92));
  gables(m, 1.9, 2.4, 7, 2.7, 4.1, 'x', white);
  zadeldak(m, { half: 2.3, van: 2.2, tot: 7.4, eaves: 2.45, ridge: 4.25, as: 'x' }, mulc(red, 0.8));
  for (const x of [3.9, 5.7]) {
    raam(m, '+z', 1.9, x, 0.8, 1, 2, WINDOW);
    raam(m, '-z', -1.9, x, 0.8, 1, 2, WINDOW);
  }
  m.glad = 30;
  return m;
}

const STONE: Vec3 = [0.62, 0.58, 0.52];

/** Battlements along a wall. */
function battlements(m: MeshData, x0: number, z0: number, x1: number, z1: number, y: number): void {
  const long = Math.hypot(x1 - x0, z1 - z0);
  // Blocks are 1.2 m wide and about 2.4 m apart, so gaps and blocks are nearly equal. A wall of 22
  // m gets 9, spaced 2.44 m; one shorter than 1.2 m gets none. The blocks aren't turned, so the
  // wall should run along x or z.
  const n = Math.round(long / 2.4);
  for (let k = 0; k < n; k++) {
    const f = (k + 0.5) / n;
    const x = x0 + (x1 - x0) * f;
    const z = z0 + (z1 - z0) * f;
    doos(m, x - 0.6, y, z - 0.6, x + 0.6, y + 1.3, z + 0.6, mulc(STONE, 1.1), mulc(STONE, 0.95));
  }
}

/**
 * A round tower with its middle at (x, z). `h` is roughly the height of the parapet and `roof`
 * that of the cone, whose tip comes at h + roof + 0.4; the flagpole starts just below that tip and
 * goes 2 m higher.
 */
function castleTower(m: MeshData, x: number, z: number, r: number, h: number, roof: number): void {
  const slates: Vec3 = [0.36, 0.2, 0.17];
  const seg = r > 4 ? 16 : 12;
  staaf(
    m,
    [x, FOUNDATION - 6, z],
    [x, h, z],
    r * 1.06,
    r,
    seg,
    mulc(STONE, 0.8),
    mulc(STONE, 1.05),
  );
  // The wall flares out to 1.14 times its radius, and the next piece goes straight up from there.
  // The cone starts 0.2 m below the top of that rim and is wider still, which closes the tower
  // from above.
  staaf(m, [x, h - 1.3, z], [x, h - 0.5, z], r, r * 1.14, seg, mulc(STONE, 0.8));
  staaf(m, [x, h - 0.5, z], [x, h + 0.6, z], r * 1.14, r * 1.14, seg, STONE);
  kegel(m, x, h + 0.4, z, r * 1.28, roof, slates, seg);
  cilinder(m, x, h + roof, z, 0.07, 2.4, 5, [0.25, 0.25, 0.27]);
  doos(m, x, h + roof + 1.4, z - 0.02, x + 1.5, h + roof + 2.3, z + 0.02, [0.85, 0.2, 0.16]);
  for (let k = 0; k < 4; k++) {
    // Steps of a quarter turn (1.571), started at 0.4 so that the slits don't face straight along
    // the walls that meet the tower.
    const a = k * 1.571 + 0.4;
    for (const y of [h * 0.45, h * 0.78]) {
      const px = x + Math.cos(a) * (r + 0.02);
      const pz = z + Math.sin(a) * (r + 0.02);
      doos(m, px - 0.16, y, pz - 0.16, px + 0.16, y + 1.3, pz + 0.16, [0.12, 0.12, 0.14]);
    }
  }
}

/** A castle on its hill, 32 m up to the roof of the keep. */
export function kasteel(): MeshData {
  const m = leegMesh();
  doos(m, -14, FOUNDATION - 6, -10, 14, 9, 10, mulc(STONE, 0.9), STONE, mulc(STONE, 0.88));
  // The battlements along x stop at 11 and those along z at 7, because the corner towers at (14,
  // 10) have a radius of 3 and fill the rest.
  battlements(m, -11, -9.5, 11, -9.5, 9);
  battlements(m, -11, 9.5, 11, 9.5, 9);
  battlements(m, -13.5, -7, -13.5, 7, 9);
  battlements(m, 13.5, -7, 13.5, 7, 9);
  // Gatehouse with a dark arch.
  doos(m, -3, FOUNDATION - 6, 9, 3, 11, 12, mulc(STONE, 1.1), mulc(STONE, 1.03));
  battlements(m, -3, 11.4, 3, 11.4, 11);
  doos(m, -1.5, 0, 11.9, 1.5, 4, 12.08, [0.1, 0.08, 0.07]);
  for (const x of [-14, 14]) for (const z of [-10, 10]) castleTower(m, x, z, 3, 13, 5.5);
  castleTower(m, 0, -1, 4.5, 23, 8);
  doos(m, -9, 9, -6, 9, 14, 3, mulc(STONE, 0.8), mulc(STONE, 1.08));
  gables(m, 4.5, -9, 9, 14, 18.5, 'x', STONE, -1.5);
  zadeldak(
    m,
    { half: 5, van: -9.6, tot: 9.6, eaves: 13.7, ridge: 18.8, as: 'x', midden: -1.5 },
    [0.36, 0.2, 0.17],
  );
  for (let x = -7.5; x <= 7.6; x += 2.5)
    if (Math.abs(x) > 4) raam(m, '+z', 3, x, 0.9, 10.4, 12.6, WINDOW, STONE);
  m.glad = 32;
  return m;
}

/**
 * Picks the colours in WALLS and ROOFS, and the shape in lvHuis: 'mexico' gets a flat roof, the
 * other two a pitched one.
 */
export type VillageStyle = 'mexico' | 'kust' | 'dorp';

const WALLS: Record<VillageStyle, readonly Vec3[]> = {
  mexico: [
    [0.93, 0.55, 0.62],
    [0.98, 0.82, 0.38],
    [0.36, 0.75, 0.74],
    [0.95, 0.93, 0.86],
    [0.85, 0.45, 0.3],
  ],
  kust: [
    [0.92, 0.9, 0.84],
    [0.72, 0.42, 0.32],
    [0.86, 0.82, 0.72],
    [0.6, 0.36, 0.28],
    [0.96, 0.95, 0.92],
  ],
  dorp: [
    [0.92, 0.9, 0.84],
    [0.72, 0.42, 0.32],
    [0.86, 0.82, 0.72],
    [0.6, 0.36, 0.28],
    [0.96, 0.95, 0.92],
  ],
};
const ROOFS: Record<VillageStyle, readonly Vec3[]> = {
  mexico: [
    [0.62, 0.24, 0.18],
    [0.3, 0.3, 0.33],
    [0.48, 0.2, 0.16],
  ],
  kust: [
    [0.3, 0.33, 0.38],
    [0.62, 0.3, 0.22],
  ],
  dorp: [
    [0.62, 0.24, 0.18],
    [0.3, 0.3, 0.33],
    [0.48, 0.2, 0.16],
  ],
};

/** One house of a far village; `r` decides its size and colours. */
export function lvHuis(r: () => number, style: VillageStyle): MeshData {
  // The order and number of draws matter, because a village takes its places and its houses from
  // the same `r`: one draw more here shifts everything after it. `r` must stay below 1, or the
  // colour picks run past the end of their lists.
  const m = leegMesh();
  const w = 6 + r() * 4;
  const d = 8 + r() * 5;
  const h = 4.5 + r() * 2.5;
  const wall = WALLS[style][Math.floor(r() * WALLS[style].length)];
  const roof = ROOFS[style][Math.floor(r() * ROOFS[style].length)];
  muren(m, -w / 2, -d / 2, w / 2, d / 2, h, wall, mulc(wall, 0.88));
  for (const [side, x] of [
    ['+x', w / 2],
    ['-x', -w / 2],
  ] as const) {
    for (let q = 0; q < 3; q++) {
      // The middles of three equal parts: a house 9 m deep has its windows at -3, 0 and 3.
      const z = -d / 2 + (d * (q + 0.5)) / 3;
      rectOnWall(m, side, x, z - 0.75, z + 0.75, 0.43 * h, 0.77 * h, [0.93, 0.92, 0.9], 0.03);
      rectOnWall(m, side, x, z - 0.6, z + 0.6, 0.45 * h, 0.75 * h, WINDOW, 0.06);
    }
  }
  rectOnWall(m, '+z', d / 2, -0.55, 0.55, 0.2, 2.3, mulc(roof, 0.7), 0.05);
  rectOnWall(m, '+z', d / 2, w * 0.16, w * 0.16 + 1.3, 0.45 * h, 0.75 * h, WINDOW, 0.05);
  // A flat roof returns before the draw for the chimney, so this style takes five numbers where
  // the others take six.
  if (style === 'mexico') {
    doos(m, -w / 2 - 0.2, h, -d / 2 - 0.2, w / 2 + 0.2, h + 0.5, d / 2 + 0.2, mulc(wall, 0.92));
    return turnOutward(m);
  }
  // The pitch grows with the width: a house 8 m wide and 5 m high has its ridge at 8.36.
  const ridge = h + 0.42 * w;
  gables(m, w / 2, -d / 2, d / 2, h, ridge - 0.2, 'z', wall);
  zadeldak(
    m,
    { half: w / 2 + 0.5, van: -d / 2 - 0.5, tot: d / 2 + 0.5, eaves: h - 0.3, ridge, as: 'z' },
    roof,
    mulc(roof, 0.82),
  );
  if (r() < 0.5) {
    const x = 0.15 * w;
    const z = -0.2 * d;
    doos(m, x, ridge - 1.4, z, x + 0.7, ridge + 0.8, z + 0.7, [0.45, 0.3, 0.25]);
  }
  return turnOutward(m);
}

/**
 * A church of one fixed shape, without draws of its own. The nave lies along z, and the tower
 * stands against its +z end with its middle at z = 12; the spire and the cross are centred on that
 * line.
 */
export function lvKerk(): MeshData {
  const m = leegMesh();
  const wall: Vec3 = [0.9, 0.88, 0.82];
  const roof: Vec3 = [0.3, 0.32, 0.36];
  muren(m, -5, -9, 5, 9, 9, wall, mulc(wall, 0.9));
  gables(m, 5, -9, 9, 9, 13.7, 'z', wall);
  zadeldak(m, { half: 5.6, van: -9.6, tot: 9.6, eaves: 8.7, ridge: 14, as: 'z' }, roof);
  muren(m, -3, 9, 3, 15, 24, wall, mulc(wall, 0.9));
  // This ledge hides the foot of the spire, which starts at 24.1, inside it. The spire's corners
  // lie 4.5 from the middle, so its sides are at 3.18, just within the ledge's 3.25.
  doos(m, -3.25, 23.6, 8.75, 3.25, 24.2, 15.25, mulc(wall, 0.8));
  // Four-sided spire with a cross.
  for (let k = 0; k < 4; k++) {
    // The extra eighth of a turn (0.7854) puts the corners of the spire above those of the square
    // tower.
    const a = k * 1.5708 + 0.7854;
    const edge = (g: number): Vec3 => [Math.cos(g) * 4.5, 24.1, 12 + Math.sin(g) * 4.5];
    triangleAwayFrom(
      m,
      edge(a),
      edge(a + 1.5708),
      [0, 40, 12],
      mulc(roof, k % 2 ? 1 : 0.85),
      [0, 24, 12],
    );
  }
  // The upright starts 0.4 m below the tip at 40, so the cross grows out of the spire instead of
  // floating on a point.
  doos(m, -0.1, 39.6, 11.9, 0.1, 42.4, 12.1, [0.85, 0.7, 0.3]);
  doos(m, -0.7, 41.2, 11.9, 0.7, 41.45, 12.1, [0.85, 0.7, 0.3]);
  for (const [side, x] of [
    ['+x', 5],
    ['-x', -5],
  ] as const) {
    for (const z of [-6.5, -2.5, 1.5, 5.5])
      rectOnWall(m, side, x, z - 0.6, z + 0.6, 3, 7.2, WINDOW, 0.05);
  }
  rectOnWall(m, '+z', 15, -1, 1, 0.2, 3.4, [0.3, 0.2, 0.14], 0.05);
  // The openings start at 17.5, above the ridge of the nave at 14, so the one at the back (z = 9)
  // isn't hidden behind its roof.
  for (const side of ['+z', '-z'] as const)
    rectOnWall(m, side, side === '+z' ? 15 : 9, -0.8, 0.8, 17.5, 21, [0.14, 0.14, 0.17], 0.05);
  for (const [side, x] of [
    ['+x', 3],
    ['-x', -3],
  ] as const) {
    rectOnWall(m, side, x, 11.2, 12.8, 17.5, 21, [0.14, 0.14, 0.17], 0.05);
    rectOnWall(m, side, x, 11, 13, 14, 16, [0.97, 0.95, 0.85], 0.06);
  }
  return turnOutward(m);
}
