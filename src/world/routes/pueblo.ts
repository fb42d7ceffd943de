/**
 * What stands in the Mexican village and in the desert around it. Every shape stands on the ground
 * below its middle and looks toward +z.
 */

import { mulc, V3, type Vec3 } from '../../core/base/math';
import { rng } from '../../core/base/noise';
import {
  bol,
  cilinder,
  doos,
  kegel,
  leegMesh,
  type MeshData,
  push3,
  push4,
} from '../../core/shapes/mesh';
import { FOUNDATION, gables, muren, raam, rectOnWall, zadeldak } from '../base/houseparts';
import { screenColour, staaf } from '../base/shapes';
import { paint, wheel } from './parts';

const WHITE = paint('#f4efe6');
const GLASS = screenColour('#1d3557');
const DOOR = screenColour('#6b4226');
const BEAM = screenColour('#5a3b22');

/** A flat-roofed adobe house; the large one has a porch. */
export function adobeHuis(colour: string, large = false): MeshData {
  const m = leegMesh();
  const wall = paint(colour);
  const side = mulc(wall, 0.92);
  const [x, z, high] = large ? [5, 4.5, 5] : [4, 3.6, 4];
  muren(m, -x, -z, x, z, high, wall, side, mulc(wall, 0.7), 0.35);
  // The roof lies behind a white parapet.
  doos(m, -x, high - 0.2, -z, x, high, z, mulc(wall, 0.75));
  const top = high + 0.6;
  // Each turn makes one strip along z and one along x: left and back for -1, right and front for
  // 1. They jut out 0.05 past the walls, so that the faces do not share a plane. On the small
  // house the left strip runs from -4.05 to -3.65.
  for (const k of [-1, 1]) {
    const [x0, x1] = k < 0 ? [-x - 0.05, -x + 0.35] : [x - 0.35, x + 0.05];
    doos(m, x0, high, -z - 0.05, x1, top, z + 0.05, WHITE, mulc(WHITE, 0.95));
    const [z0, z1] = k < 0 ? [-z - 0.05, -z + 0.35] : [z - 0.35, z + 0.05];
    doos(m, -x, high, z0, x, top, z1, WHITE, mulc(WHITE, 0.95));
  }
  // Beam ends start 0.1 inside the front wall and stick out 0.7. The small house gets five, from
  // -3.2 to 3.2; the large one gets six, from -4.2 to 3.8.
  for (let b = -x + 0.8; b < x - 0.4; b += 1.6)
    doos(m, b - 0.11, high - 0.62, z - 0.1, b + 0.11, high - 0.4, z + 0.7, BEAM);
  // White surround first, then the smaller door at 0.06 against 0.03, which keeps the two from
  // lying in one plane.
  rectOnWall(m, '+z', z, -0.85, 0.85, 0.1, 2.45, WHITE, 0.03);
  rectOnWall(m, '+z', z, -0.7, 0.7, 0.1, 2.3, DOOR, 0.06);
  for (const k of [-1, 1]) {
    raam(m, '+z', z, k * (x - 1.5), 1.1, 1.15, 2.35, GLASS, WHITE);
    // Drivers see the sides first.
    const wand = k < 0 ? '-x' : '+x';
    for (const at of [-0.45 * z, 0.45 * z]) raam(m, wand, k * x, at, 1.1, 1.25, 2.45, GLASS, WHITE);
  }
  if (large) {
    // The porch roof starts at 2.7, clear of the door surround that ends at 2.45. Its posts go
    // down to -0.6, because a village sets a house level on the highest ground under it and the
    // ground in front may lie lower.
    doos(m, -1.6, 2.7, z, 1.6, 2.85, z + 1.4, mulc(BEAM, 1.3), BEAM);
    for (const k of [-1.45, 1.45]) doos(m, k - 0.09, -0.6, z + 1.2, k + 0.09, 2.7, z + 1.38, BEAM);
  }
  return m;
}

/** The white village church with two towers. */
export function kerkMex(): MeshData {
  const m = leegMesh();
  const white = paint('#f7f2e8');
  const shade = mulc(white, 0.9);
  const yellow = paint('#f2c14e');
  const turquoise = paint('#5fc6c0');
  const dark = screenColour('#3b2a1e');
  muren(m, -6, -10.5, 6, 10.5, 9, white, shade, mulc(white, 0.6));
  gables(m, 6, -10.5, 10.5, 9, 12.2, 'z', white);
  // The roof reaches 0.5 past the side walls. Halfway out it has to meet them: from the ridge at
  // 12.5 it drops 3.8 over 6.5, which gives 8.99 above the wall at 6, whose top is 9. Change one
  // of these numbers and the others must follow.
  zadeldak(
    m,
    { half: 6.5, van: -11, tot: 10.4, eaves: 8.7, ridge: 12.5, as: 'z' },
    screenColour('#c4643a'),
  );
  for (const k of [-1, 1]) {
    const wand = k < 0 ? '-x' : '+x';
    // Windows stand 4 apart and each buttress is centred 2 beyond its window, so it falls midway
    // to the next. The last one ends at 6.8, short of the tower that begins at 8.2.
    for (const z of [-7.5, -3.5, 0.5, 4.5]) {
      rectOnWall(m, wand, k * 6, z - 0.75, z + 0.75, 3, 6.9, yellow, 0.03);
      rectOnWall(m, wand, k * 6, z - 0.5, z + 0.5, 3.2, 6.7, GLASS, 0.06);
      doos(m, k * 6 - 0.5, FOUNDATION, z + 1.7, k * 6 + 0.5, 6.4, z + 2.3, white, shade);
    }
    // The towers span 2.9 to 6.3 on either side, which leaves the middle free for the door
    // surround of 2.4 each way. Everything stacked on a tower shares its centre at z 9.9.
    const x = k * 4.6;
    muren(m, x - 1.7, 8.2, x + 1.7, 11.6, 14, white, shade, mulc(white, 0.6));
    doos(m, x - 1.95, 13.8, 7.95, x + 1.95, 14.25, 11.85, yellow);
    // The belfry stands open between its corners.
    for (const [bx, bz] of [
      [-1.2, -1.2],
      [1.2, -1.2],
      [1.2, 1.2],
      [-1.2, 1.2],
    ])
      doos(m, x + bx - 0.35, 14.2, 9.9 + bz - 0.35, x + bx + 0.35, 16.9, 9.9 + bz + 0.35, yellow);
    bol(m, x, 15.7, 9.9, 0.55, 0.65, 0.55, screenColour('#8a6a2f'), 8, 5);
    doos(m, x - 1.75, 16.9, 8.15, x + 1.75, 17.5, 11.65, yellow);
    bol(m, x, 17.5, 9.9, 1.5, 1.6, 1.5, turquoise, 12, 8);
    // The cross starts at 19, just inside the dome, whose top is at 17.5 + 1.6 = 19.1, so no gap
    // shows.
    doos(m, x - 0.08, 19, 9.82, x + 0.08, 20.6, 9.98, dark);
    doos(m, x - 0.5, 19.9, 9.82, x + 0.5, 20.06, 9.98, dark);
  }
  rectOnWall(m, '+z', 10.5, -2.4, 2.4, 0.1, 4.9, yellow, 0.05);
  rectOnWall(m, '+z', 10.5, -2, 2, 0.1, 4.5, dark, 0.08);
  // A thin dark strip over the door parts it into two leaves.
  rectOnWall(m, '+z', 10.5, -0.05, 0.05, 0.1, 4.5, mulc(dark, 0.4), 0.1);
  raam(m, '+z', 10.5, 0, 1.6, 6.2, 7.8, screenColour('#4a90c2'), yellow);
  doos(m, -3.4, FOUNDATION, 10.5, 3.4, 0.18, 13, mulc(white, 0.75), mulc(white, 0.6));
  return m;
}

const PRODUCE = ['#e85d3c', '#f2c14e', '#7cc576', '#c86b98'].map(paint);

/** A market stall under a striped awning. */
export function marktkraam(a: string, b: string): MeshData {
  const m = leegMesh();
  const wood = screenColour('#7a5534');
  const stripes = [paint(b), paint(a)];
  for (const x of [-1.7, 1.7])
    for (const z of [-1.1, 1.1]) doos(m, x - 0.06, -0.5, z - 0.06, x + 0.06, 2.5, z + 0.06, wood);
  doos(m, -1.75, 0.9, -0.2, 1.75, 1.1, 1.15, mulc(wood, 1.25), wood);
  doos(m, -1.65, 0, 1.0, 1.65, 0.9, 1.06, stripes[1]);
  // One crate per colour, 0.83 apart, from -1.25 to 1.24. The counter ends at 1.75, so a fifth
  // colour would land at 2.07, beyond it.
  PRODUCE.forEach((colour, k) => {
    const x = -1.25 + 0.83 * k;
    doos(m, x - 0.38, 1.1, 0, x + 0.38, 1.24, 0.95, mulc(wood, 0.8));
    bol(m, x, 1.22, 0.47, 0.34, 0.24, 0.42, colour, 7, 5);
  });
  // Height of the awning at depth z: 2.5 at the back edge and 2.9 at the front, hence the normal
  // that leans a little backward.
  const high = (z: number): number => 2.7 + (0.2 * z) / 1.2;
  for (let k = 0; k < 6; k++) {
    const x0 = -1.8 + 0.6 * k;
    const x1 = x0 + 0.6;
    const c = stripes[k % 2];
    // The back edge runs left to right and the front edge right to left, so that the four corners
    // go round the strip instead of crossing.
    const back: [Vec3, Vec3] = [
      [x0, high(-1.2), -1.2],
      [x1, high(-1.2), -1.2],
    ];
    const front: [Vec3, Vec3] = [
      [x1, high(1.2), 1.2],
      [x0, high(1.2), 1.2],
    ];
    push4(m, ...back, ...front, [0, 1, -0.08], c);
    // The underside is a second, darker face 0.03 lower, with its normal pointing down.
    const low = ([x, y, z]: Vec3): Vec3 => [x, y - 0.03, z];
    push4(m, low(back[0]), low(back[1]), low(front[0]), low(front[1]), [0, -1, 0], mulc(c, 0.6));
    doos(m, x0, high(1.2) - 0.35, 1.2, x1, high(1.2) + 0.01, 1.23, c);
  }
  return m;
}

/** A column cactus with two arms. */
export function saguaro(): MeshData {
  const m = leegMesh();
  const green = screenColour('#4f7f3a');
  const light = screenColour('#5f9446');
  // The shaft stops one radius short of y1 and the ball on it fills the rest, so a column ends at
  // y1: the trunk's shaft reaches 6.08 and its ball 6.5.
  const column = (x: number, y0: number, y1: number, r: number): void => {
    staaf(m, [x, y0, 0], [x, y1 - r, 0], r, 0.95 * r, 9, mulc(green, 0.8), green);
    bol(m, x, y1 - r, 0, 0.95 * r, r, 0.95 * r, light, 9, 6);
  };
  column(0, -0.5, 6.5, 0.42);
  for (const [x, y, top] of [
    [1.25, 2.4, 4.9],
    [-1.15, 3.1, 5.3],
  ]) {
    // The rod leaves from the trunk's axis and ends 0.25 higher. The upright part starts 0.2 below
    // that end and is slightly thicker, which hides the joint.
    staaf(m, [0, y, 0], [x, y + 0.25, 0], 0.25, 0.27, 7, green);
    column(x, y + 0.05, top, 0.28);
  }
  m.glad = 50;
  return m;
}

/** A rosette of stiff, pointed leaves. */
export function agave(): MeshData {
  const m = leegMesh();
  const colour = screenColour('#7fa58f');
  for (let k = 0; k < 12; k++) {
    const a = (k / 12) * 2 * Math.PI;
    // Length goes by threes and height by twos, so the pattern repeats after six leaves and
    // opposite leaves are alike.
    const far = 1 + 0.25 * (k % 3);
    const high = k % 2 ? 1.4 : 1;
    const c = mulc(colour, 0.8 + 0.18 * (k % 3));
    const out: Vec3 = [Math.cos(a), 0, Math.sin(a)];
    const across: Vec3 = [-out[2], 0, out[0]];
    // A point on the leaf: f is the share of its length outward, y the height, w the distance
    // sideways.
    const at = (f: number, y: number, w: number): Vec3 => [
      out[0] * far * f + across[0] * w,
      y,
      out[2] * far * f + across[2] * w,
    ];
    const tip = at(1, high, 0);
    // The groove lies lower than the edges at the same distance, which folds the leaf into a V:
    // for a high leaf 0.59 against 0.7.
    const groove = at(0.45, 0.42 * high, 0);
    const up: Vec3 = [-0.6 * out[0], 0.8, -0.6 * out[2]];
    for (const w of [-0.16, 0.16]) {
      const edge = at(0.45, 0.5 * high, w);
      push4(m, at(0.04, -0.1, 0), at(0.08, -0.05, 0.7 * w), edge, groove, up, mulc(c, 0.85));
      push3(m, groove, edge, tip, up, c);
      // Its back, seen from below.
      push3(m, at(0.04, -0.1, 0), edge, tip, [out[0], -0.3, out[2]], mulc(c, 0.6));
    }
  }
  return m;
}

/** A pickup truck, its front toward +z. */
export function pickup(colour: string): MeshData {
  const m = leegMesh();
  const body = screenColour(colour);
  const side = mulc(body, 0.9);
  const glass: Vec3 = [0.05, 0.08, 0.11];
  doos(m, -0.95, 0.45, -2.5, 0.95, 0.75, 2.5, side, side);
  doos(m, -0.95, 0.75, 0.75, 0.95, 1.15, 2.4, body, side);
  doos(m, -0.9, 0.75, -0.75, 0.9, 1.2, 0.85, body, side);
  // The cab tapers toward its roof.
  const ring = (y: number, x: number, z0: number, z1: number): Vec3[] => [
    [-x, y, z0],
    [x, y, z0],
    [x, y, z1],
    [-x, y, z1],
  ];
  const low = ring(1.2, 0.88, -0.7, 0.85);
  const top = ring(1.95, 0.74, -0.6, 0.3);
  // One normal per side of the cab, in the order in which `ring` lists its corners: back, right
  // (+x), front, left. Reorder one and the other must change with it.
  const out: Vec3[] = [
    [0, 0.2, -1],
    [1, 0.2, 0],
    [0, 0.5, 1],
    [-1, 0.2, 0],
  ];
  for (let k = 0; k < 4; k++) {
    const l = (k + 1) % 4;
    push4(m, low[k], low[l], top[l], top[k], out[k], glass);
    staaf(m, low[k], top[k], 0.06, 0.05, 4, body);
  }
  // The roof plate begins at 1.93, below the top of the glass at 1.95, and so closes the cab.
  doos(m, -0.78, 1.93, -0.64, 0.78, 2, 0.34, body, side);
  // The open bed.
  for (const x of [-0.95, 0.87]) doos(m, x, 0.75, -2.5, x + 0.08, 1.2, -0.75, body, side);
  doos(m, -0.95, 0.75, -2.5, 0.95, 1.2, -2.42, body, side);
  doos(m, -0.7, 0.75, -2.1, 0.1, 1.3, -1.2, screenColour('#a9793f'));
  doos(m, -0.98, 0.5, 2.45, 0.98, 0.72, 2.58, [0.5, 0.5, 0.52]);
  for (const x of [-0.72, 0.72]) {
    doos(m, x - 0.17, 0.82, 2.38, x + 0.17, 1.05, 2.44, [0.9, 0.88, 0.8]);
    doos(m, x - 0.12, 0.82, -2.54, x + 0.12, 1.02, -2.49, [0.5, 0.03, 0.02]);
    for (const z of [-1.6, 1.6]) wheel(m, x * 1.18, z, 0.42, 0.24, [0.35, 0.35, 0.37]);
  }
  return m;
}

/** A water tower on four legs. */
export function watertoren(): MeshData {
  const m = leegMesh();
  const steel = screenColour('#9aa3a8');
  const tank = screenColour('#cfd6da');
  // The feet go round the square, so the next one in the list is a neighbour and the braces run
  // along the sides, not through the middle.
  const foot = [
    [-2, -2],
    [2, -2],
    [2, 2],
    [-2, 2],
  ];
  foot.forEach(([x, z], k) => {
    const [nx, nz] = foot[(k + 1) % 4];
    staaf(m, [1.15 * x, FOUNDATION, 1.15 * z], [x, 12, z], 0.2, 0.16, 6, steel);
    // Each level has two crossing braces and a bar on top, 3.7 high. The highest ends at 11.7,
    // just under the platform at 11.8.
    for (const y of [0.5, 4.2, 8]) {
      staaf(m, [x, y, z], [nx, y + 3.7, nz], 0.05, 0.05, 3, steel);
      staaf(m, [nx, y, nz], [x, y + 3.7, z], 0.05, 0.05, 3, steel);
      staaf(m, [x, y + 3.7, z], [nx, y + 3.7, nz], 0.08, 0.08, 3, steel);
    }
  });
  cilinder(m, 0, 11.8, 0, 3.3, 0.25, 18, mulc(steel, 0.8));
  cilinder(m, 0, 12, 0, 3, 4.5, 18, tank, mulc(tank, 0.7));
  for (const y of [12.6, 15.6]) cilinder(m, 0, y, 0, 3.06, 0.18, 18, mulc(tank, 0.7));
  kegel(m, 0, 16.4, 0, 3.25, 1.6, screenColour('#a8503a'), 18);
  staaf(m, [0, 0, 0], [0, 12, 0], 0.22, 0.22, 6, mulc(steel, 0.8));
  m.glad = 35;
  return m;
}

/** A table mountain of four layers; the same one every time. */
export function mesaRots(): MeshData {
  const m = leegMesh();
  // The fixed seed gives the same rock, but only while the draws keep their order: nine for a
  // layer's rim, then one for each of its faces. An extra draw changes all that follow.
  const r = rng(77);
  const layers = ['#c97b4a', '#b5653b'].map(screenColour);
  const top = screenColour('#d89a6a');
  const corners = 9;
  let y = -8;
  [
    [14, 9],
    [12.5, 6],
    [11.5, 5],
    [10.8, 3],
  ].forEach(([radius, high], layer) => {
    // The first layer starts at -8, to stay rooted on sloping ground, and its 9 counts from the
    // ground. The others stack on the layer before, so the tops lie at 9, 15, 20 and 23.
    const end = layer === 0 ? high : y + high;
    const rim = Array.from({ length: corners }, () => radius * (0.9 + 0.2 * r()));
    // Corner k at height h, its rim distance times f. The index wraps, so corner 9 is corner 0
    // again and the ring closes.
    const at = (k: number, h: number, f: number): Vec3 => {
      const a = ((k % corners) / corners) * 2 * Math.PI;
      const far = rim[k % corners] * f;
      return [Math.cos(a) * far, h, Math.sin(a) * far];
    };
    for (let k = 0; k < corners; k++) {
      const a = ((k + 0.5) / corners) * 2 * Math.PI;
      const c = mulc(layers[layer % 2], 0.85 + 0.3 * r());
      // Each layer leans in a little, and a rim of scree lies at the foot.
      const foot = layer === 0 ? 1.5 : 1.06;
      const out: Vec3 = V3.norm([Math.cos(a), 0.25, Math.sin(a)]);
      push4(m, at(k, y, foot), at(k + 1, y, foot), at(k + 1, end, 1), at(k, end, 1), out, c);
      // Each layer gets its own lid, a fan around the middle; where the next layer is narrower, it
      // shows as a ledge.
      push3(m, [0, end, 0], at(k, end, 1), at(k + 1, end, 1), [0, 1, 0], top);
    }
    y = end;
  });
  return m;
}
