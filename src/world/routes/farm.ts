/**
 * What stands between the fields of the polder. Every shape stands on the ground below its middle
 * and looks toward +z.
 */

import { mulc, type Vec3 } from '../../core/base/math';
import { bol, cilinder, doos, kegel, leegMesh, type MeshData, push4 } from '../../core/shapes/mesh';
import { FOUNDATION, gables, muren, raam, rectOnWall, zadeldak } from '../base/houseparts';
import { screenColour, staaf } from '../base/shapes';
import { schijfX, wheel } from './parts';

const WHITE = screenColour('#f3efe7');
const GLASS = screenColour('#2a3a4a');
const BRICK = screenColour('#9a4a33');
const BLACK: Vec3 = [0.025, 0.025, 0.03];

/** A board across a wall that looks toward +z, from one corner to the other. */
function brace(m: MeshData, from: Vec3, to: Vec3, half: number, colour: Vec3): void {
  // The width is measured straight up, not square to the board. A door brace with half 0.17 is
  // 0.34 high, but since it climbs 3.9 over 2.4 it looks only about 0.18 wide. A board that ran
  // straight up would have no width at all.
  const up = ([x, y, z]: Vec3, k: number): Vec3 => [x, y + k * half, z];
  push4(m, up(from, -1), up(to, -1), up(to, 1), up(from, 1), [0, 0, 1], colour);
}

/** A red barn with white beams on its door. */
export function schuur(): MeshData {
  const m = leegMesh();
  const red = screenColour('#a8322d');
  const dark = mulc(red, 0.62);
  const roof = screenColour('#3b3f45');
  muren(m, -6, -9, 6, 9, 5.5, red, mulc(red, 0.9), WHITE, 0.35);
  gables(m, 6, -9, 9, 5.5, 9.8, 'z', red);
  // The roof line must clear the walls: it falls from 10 at the ridge to 5.15 at 6.6 out, which
  // leaves 5.59 at the wall (x = 6), just over the wall top of 5.5.
  zadeldak(
    m,
    { half: 6.6, van: -9.5, tot: 9.5, eaves: 5.15, ridge: 10, as: 'z', rand: WHITE },
    roof,
  );
  // Boards show as thin shadows between them.
  for (let x = -5.4; x < 5.5; x += 1.2) {
    // Height of the gable above this board: 5.5 at the corners, 9.8 in the middle. At x = -5.4 it
    // is 5.93, so the board stops at 5.73 and stays under the slope. A change to the gable must be
    // made here too.
    const high = 5.5 + 4.3 * (1 - Math.abs(x) / 6);
    for (const [wand, z] of [
      ['+z', 9],
      ['-z', -9],
    ] as const)
      rectOnWall(m, wand, z, x - 0.03, x + 0.03, 0.35, high - 0.2, dark, 0.01);
  }
  for (const [wand, x] of [
    ['+x', 6],
    ['-x', -6],
  ] as const) {
    for (let z = -8.4; z < 8.5; z += 1.2)
      rectOnWall(m, wand, x, z - 0.03, z + 0.03, 0.35, 5.2, dark, 0.01);
    for (const z of [-5.5, 0, 5.5]) raam(m, wand, x, z, 1.3, 2.2, 3.4, GLASS, WHITE);
  }
  // What lies on the door wall is stacked outward: frame 0.04, door 0.07, braces at z = 9.1,
  // middle strip 0.11. Keep this order, or a lower layer covers a higher one.
  rectOnWall(m, '+z', 9, -2.8, 2.8, 0.05, 4.65, WHITE, 0.04);
  rectOnWall(m, '+z', 9, -2.6, 2.6, 0.05, 4.4, mulc(red, 0.8), 0.07);
  const z = 9.1;
  // Each half of the door gets two braces that cross. With their half width they reach from 0.13
  // to 4.37, inside the door, which runs from 0.05 to 4.4.
  for (const k of [-1, 1]) {
    brace(m, [k * 2.5, 0.3, z], [k * 0.1, 4.2, z], 0.17, WHITE);
    brace(m, [k * 0.1, 0.3, z], [k * 2.5, 4.2, z], 0.17, WHITE);
  }
  rectOnWall(m, '+z', 9, -0.09, 0.09, 0.05, 4.4, WHITE, 0.11);
  rectOnWall(m, '+z', 9, -0.95, 0.95, 6.1, 7.9, WHITE, 0.04);
  rectOnWall(m, '+z', 9, -0.75, 0.75, 6.3, 7.7, GLASS, 0.07);
  return m;
}

/** A grain silo with a dome. */
export function silo(): MeshData {
  const m = leegMesh();
  const steel = screenColour('#c9d3da');
  // The fifth number is a height, not a top, so subtracting FOUNDATION puts the top of the base at
  // 0.3 whatever FOUNDATION is.
  cilinder(m, 0, FOUNDATION, 0, 2.6, 0.3 - FOUNDATION, 16, screenColour('#8d8d88'));
  cilinder(m, 0, 0, 0, 2.3, 13, 16, steel);
  for (let y = 2; y < 13; y += 2.2) cilinder(m, 0, y, 0, 2.36, 0.14, 16, mulc(steel, 0.6));
  // The dome is a whole flattened ball around the top of the wall at 13; its lower half is hidden
  // inside the silo.
  bol(m, 0, 13, 0, 2.3, 1.6, 2.3, screenColour('#8fa3b3'), 16, 8);
  // The ladder stands at 2.42, so that its rails, 0.04 thick, pass in front of the rings, which
  // reach 2.36.
  for (const x of [-0.25, 0.25])
    staaf(m, [x, 0, 2.42], [x, 13.2, 2.42], 0.04, 0.04, 4, mulc(steel, 0.5));
  for (let y = 0.6; y < 13; y += 0.6)
    doos(m, -0.25, y, 2.4, 0.25, y + 0.05, 2.45, mulc(steel, 0.5));
  m.glad = 35;
  return m;
}

/** A white farmhouse under a red roof. */
export function boerderij(): MeshData {
  const m = leegMesh();
  const roof = screenColour('#b8532f');
  const green = screenColour('#2f5d3a');
  muren(m, -5, -4, 5, 4, 4, WHITE, mulc(WHITE, 0.92), BRICK, 0.7);
  gables(m, 5, -4, 4, 4, 7.8, 'z', WHITE);
  zadeldak(
    m,
    { half: 5.5, van: -4.5, tot: 4.5, eaves: 3.65, ridge: 8, as: 'z', rand: green },
    roof,
  );
  // The chimney starts inside the roof. The slope is at about 5.7 on its outer side and 6.4 on its
  // inner side, so a bottom at 5 leaves no gap, and the top at 8.6 rises over the ridge at 8.
  doos(m, -2.9, 5, -2.6, -2, 8.6, -1.7, mulc(BRICK, 0.7), BRICK);
  rectOnWall(m, '+z', 4, -0.7, 0.7, 0.1, 2.6, mulc(WHITE, 0.75), 0.03);
  rectOnWall(m, '+z', 4, -0.55, 0.55, 0.1, 2.45, green, 0.06);
  // Both halves of the front are mirrored by k, which also picks the side wall. A lower window
  // reaches 0.65 from its middle and a shutter covers 0.69 to 1.21, so they do not overlap.
  for (const k of [-1, 1]) {
    raam(m, '+z', 4, k * 2.9, 1.3, 1.3, 2.8, GLASS, WHITE);
    for (const at of [-0.95, 0.95])
      rectOnWall(m, '+z', 4, k * 2.9 + at - 0.26, k * 2.9 + at + 0.26, 1.25, 2.85, green, 0.07);
    raam(m, '+z', 4, k * 1.3, 0.9, 4.7, 5.9, GLASS, WHITE);
    const wand = k < 0 ? '-x' : '+x';
    for (const z of [-2, 2]) raam(m, wand, k * 5, z, 1.2, 1.3, 2.8, GLASS, WHITE);
  }
  return m;
}

/** A round bale of hay, lying on its side. */
export function hooibaal(): MeshData {
  const m = leegMesh();
  const straw = screenColour('#d9b45a');
  // The middle lies lower than the radius, so the bale sinks about 0.05 into the ground and does
  // not seem to float on a slight slope.
  schijfX(m, 0, 0.68, 0, 0.75, 1.3, 14, straw, mulc(straw, 0.7));
  // The inner disc is 0.02 wider, so its faces lie 0.01 outside those of the bale; at equal width
  // the two would share a plane and flicker.
  schijfX(m, 0, 0.68, 0, 0.45, 1.32, 10, straw, mulc(straw, 0.85));
  return m;
}

/** A black-and-white cow. */
export function koe(): MeshData {
  const m = leegMesh();
  const white: Vec3 = [0.86, 0.85, 0.82];
  for (const x of [-0.28, 0.28]) {
    for (const z of [-0.75, 0.7]) {
      // The hooves overlap the legs from 0.12 to 0.14 and go 0.05 into the ground, which hides the
      // joint above and a small gap below.
      staaf(m, [x, 0.12, z], [x, 0.95, z], 0.08, 0.13, 6, white);
      doos(m, x - 0.09, -0.05, z - 0.09, x + 0.09, 0.14, z + 0.11, BLACK);
    }
  }
  bol(m, 0, 1.15, 0, 0.46, 0.4, 1.1, white, 10, 7);
  // Her patches lie a little proud of the hide.
  bol(m, 0.14, 1.24, 0.42, 0.37, 0.34, 0.42, BLACK, 9, 6);
  bol(m, -0.16, 1.2, -0.45, 0.36, 0.35, 0.45, BLACK, 9, 6);
  staaf(m, [0, 1.2, 0.9], [0, 1.5, 1.25], 0.24, 0.18, 7, BLACK);
  bol(m, 0, 1.52, 1.35, 0.18, 0.2, 0.3, white, 8, 6);
  bol(m, 0, 1.42, 1.62, 0.13, 0.12, 0.12, screenColour('#e8a5a5'), 7, 5);
  for (const x of [-1, 1]) bol(m, 0.26 * x, 1.62, 1.2, 0.14, 0.06, 0.07, BLACK, 6, 4);
  staaf(m, [0, 1.35, -1.08], [0, 0.6, -1.2], 0.035, 0.03, 4, white);
  bol(m, 0, 0.86, -0.4, 0.17, 0.13, 0.2, screenColour('#e8a5a5'), 7, 5);
  m.glad = 50;
  return m;
}

/**
 * A sheep, put together like the cow but with plain boxes for legs. The wool on its head rises
 * 0.06 above the black skull, and the feet go 0.05 into the ground.
 */
export function schaap(): MeshData {
  const m = leegMesh();
  const wool: Vec3 = [0.84, 0.82, 0.76];
  for (const x of [-0.17, 0.17])
    for (const z of [-0.33, 0.33])
      doos(m, x - 0.05, -0.05, z - 0.05, x + 0.05, 0.5, z + 0.05, BLACK);
  bol(m, 0, 0.75, 0, 0.36, 0.34, 0.6, wool, 9, 7);
  bol(m, 0, 0.95, 0.55, 0.15, 0.17, 0.22, BLACK, 7, 5);
  bol(m, 0, 1.07, 0.46, 0.16, 0.11, 0.15, wool, 7, 5);
  for (const x of [-0.2, 0.2]) bol(m, x, 0.98, 0.5, 0.1, 0.04, 0.05, BLACK, 5, 4);
  m.glad = 50;
  return m;
}

/** A green tractor. */
export function trekker(): MeshData {
  const m = leegMesh();
  const green = screenColour('#2f8a3a');
  const yellow = screenColour('#f2c531');
  const glass: Vec3 = [0.07, 0.1, 0.13];
  doos(m, -0.42, 0.75, 0.3, 0.42, 1.55, 2.1, green, mulc(green, 0.9));
  doos(m, -0.36, 0.85, 2.1, 0.36, 1.45, 2.16, BLACK);
  for (const x of [-0.25, 0.25])
    doos(m, x - 0.09, 1.2, 2.14, x + 0.09, 1.36, 2.19, [0.9, 0.88, 0.8]);
  doos(m, -0.43, 1.15, 0.35, 0.43, 1.24, 2, yellow);
  doos(m, -0.7, 0.7, -1.3, 0.7, 1.35, 0.3, mulc(green, 0.85), green);
  // The cab: glass between its posts.
  doos(m, -0.66, 1.35, -1.15, 0.66, 2.7, 0.25, glass);
  // These are the low edges of the posts, not their middles, hence the uneven numbers: the posts
  // fill -0.68 to -0.6 and 0.6 to 0.68, and so stand 0.02 outside the glass.
  for (const x of [-0.68, 0.6])
    for (const z of [-1.18, 0.2]) doos(m, x, 1.3, z, x + 0.08, 2.75, z + 0.08, green);
  doos(m, -0.8, 2.72, -1.3, 0.8, 2.9, 0.4, green, mulc(green, 0.9));
  staaf(m, [0.3, 1.5, 1.2], [0.3, 2.6, 1.2], 0.05, 0.05, 6, [0.2, 0.2, 0.2]);
  // A wheel puts its own middle at its radius, so both sizes touch the ground. The rear ones top
  // out at 1.7, just below the mudguard at 1.72; a larger radius needs a higher mudguard.
  for (const x of [-1, 1]) {
    wheel(m, 0.92 * x, -0.75, 0.85, 0.42, yellow);
    wheel(m, 0.72 * x, 1.55, 0.5, 0.28, yellow);
    doos(m, 0.92 * x - 0.24, 1.72, -1.45, 0.92 * x + 0.24, 1.8, -0.05, green);
  }
  return m;
}

/** An old windmill with its gallery and four sails. */
export function windmolenNL(): MeshData {
  const m = leegMesh();
  const brick = screenColour('#6e4b3a');
  const thatch = screenColour('#4a4138');
  const sail = screenColour('#efe7d3');
  const wood = screenColour('#7a5534');
  // Each stage gives its bottom and top height, its radius at both, and its colour. The tops and
  // bottoms must meet; the step in radius at 6 is where the gallery goes round.
  const stages: [number, number, number, number, Vec3][] = [
    [FOUNDATION, 6, 4.4, 3.9, brick],
    [6, 12, 3.7, 3.2, thatch],
    [12, 17, 3.2, 2.7, mulc(thatch, 1.15)],
  ];
  for (const [y0, y1, r0, r1, c] of stages)
    staaf(m, [0, y0, 0], [0, y1, 0], r0, r1, 8, mulc(c, 0.85), c);
  cilinder(m, 0, 5.8, 0, 4.6, 0.22, 16, WHITE, mulc(wood, 1.2));
  // Every step sets one post and the rail to the next; at k = 15 the angle b is a full turn, which
  // closes the ring. Odd steps add a strut below the floor.
  for (let k = 0; k < 16; k++) {
    const a = (k / 16) * 2 * Math.PI;
    const b = ((k + 1) / 16) * 2 * Math.PI;
    const at = (g: number, y: number): Vec3 => [Math.cos(g) * 4.5, y, Math.sin(g) * 4.5];
    staaf(m, at(a, 6), at(a, 7), 0.05, 0.05, 4, WHITE);
    staaf(m, at(a, 7), at(b, 7), 0.05, 0.05, 4, WHITE);
    if (k % 2) staaf(m, [Math.cos(a) * 4, 4.4, Math.sin(a) * 4], at(a, 5.8), 0.08, 0.08, 4, WHITE);
  }
  doos(m, -0.7, 0.1, 4.05, 0.7, 2.6, 4.3, screenColour('#2f5d3a'));
  // The front moves back with height because the tower narrows: at y = 8 it lies at 3.61 against a
  // radius of 3.53, at 13.4 at 3.23 against 3.06.
  for (const y of [8, 13.4])
    doos(m, -0.45, y, 2.6, 0.45, y + 1.1, 3.75 - 0.07 * (y - 6), WHITE, GLASS);
  kegel(m, 0, 16.8, 0, 3.1, 3.4, screenColour('#33302e'), 10);
  staaf(m, [0, 17.8, 0], [0, 17.8, 4.5], 0.35, 0.3, 8, wood);
  // Four sails of lattice and cloth, standing askew.
  const z = 4.3;
  for (let k = 0; k < 4; k++) {
    // The slant of 0.35 also keeps the lowest sail clear of the gallery: its tip ends near y =
    // 7.3, above the rail at 7, while a sail straight down would reach 6.6.
    const a = 0.35 + (k * Math.PI) / 2;
    // Turns a place on the sail, measured along the arm and across it, into the upright plane
    // around the axle at 17.8.
    const at = (out: number, across: number, front = 0): Vec3 => [
      Math.cos(a) * out - Math.sin(a) * across,
      17.8 + Math.sin(a) * out + Math.cos(a) * across,
      z + front,
    ];
    staaf(m, at(0, 0), at(11.2, 0), 0.17, 0.1, 5, wood);
    // The cloth is two sheets 0.04 apart, one facing each way, so that it has a front and a back.
    for (const side of [1, -1]) {
      const front = 0.02 * side;
      push4(
        m,
        at(1.2, 0.1, front),
        at(11, 0.1, front),
        at(11, 1.5, front),
        at(1.2, 1.5, front),
        [0, 0, side],
        sail,
      );
    }
    staaf(m, at(1.2, 1.5), at(11, 1.5), 0.05, 0.05, 4, wood);
    // The laths run from 1.2 to 11; the limit of 11.1 keeps the last one in spite of rounding.
    for (let out = 1.2; out < 11.1; out += 1.4)
      staaf(m, at(out, 0, 0.06), at(out, 1.5, 0.06), 0.04, 0.04, 3, wood);
  }
  return m;
}

/**
 * A red box on a wooden post, with a dark slot toward +z that stands 0.01 proud of the front. The
 * post goes 0.6 into the ground, so it stays planted on a slope.
 */
export function brievenbus(): MeshData {
  const m = leegMesh();
  const red = screenColour('#c0392b');
  doos(m, -0.05, -0.6, -0.05, 0.05, 1.1, 0.05, screenColour('#7a5534'));
  doos(m, -0.18, 1.1, -0.25, 0.18, 1.42, 0.25, mulc(red, 1.1), red);
  doos(m, -0.13, 1.28, 0.25, 0.13, 1.32, 0.26, BLACK);
  return m;
}
