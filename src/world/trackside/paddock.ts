/** Team lorries and tents of the paddock. */

import { mulc, type Vec3 } from '../../core/base/math';
import { doos, leegMesh, type MeshData } from '../../core/shapes/mesh';
import { rectOnWall } from '../base/houseparts';
import { staaf, triangleAwayFrom } from '../base/shapes';

/**
 * Builds the lorry and the tent of the paddock as mesh data, out of boxes, thin panels and single
 * triangles with colours of their own. Both builders start from an empty mesh, have the helpers
 * append to it and return it, so calls share nothing but the fixed colours. Sizes are in metres
 * around the model's own origin; the lorry's wheels touch y = 0.
 */
const BLACK: Vec3 = [0.06, 0.06, 0.07];
const PANE: Vec3 = [0.14, 0.2, 0.28];

/** A wheel of a lorry: tyre and rim, axle along z. */
function addWheel(m: MeshData, x: number, z: number): void {
  // The sign of z tells the outer side, so z must not be 0: only that side gets a rim and a
  // sidewall.
  const outer = Math.sign(z);
  staaf(m, [x, 0.5, z - 0.18], [x, 0.5, z + 0.18], 0.5, 0.5, 12, BLACK);
  const edge = (k: number, r: number): Vec3 => [
    x + Math.cos((k / 12) * 6.2832) * r,
    0.5 + Math.sin((k / 12) * 6.2832) * r,
    z + outer * 0.18,
  ];
  const centre: Vec3 = [x, 0.5, z + outer * 0.12];
  for (let k = 0; k < 12; k++) {
    const rim: Vec3 = k % 2 ? [0.5, 0.5, 0.52] : [0.3, 0.3, 0.32];
    triangleAwayFrom(m, edge(k, 0.3), edge(k + 1, 0.3), centre, rim, [x, 0.5, 0]);
    triangleAwayFrom(m, edge(k, 0.5), edge(k + 1, 0.5), edge(k, 0.3), BLACK, [x, 0.5, 0]);
    triangleAwayFrom(m, edge(k + 1, 0.5), edge(k + 1, 0.3), edge(k, 0.3), BLACK, [x, 0.5, 0]);
  }
}

/** A team's race transporter, 12.5 m long along x with the cab at +x. Its white takes the tint. */
export function teamTruck(): MeshData {
  const m = leegMesh();
  const white: Vec3 = [0.95, 0.95, 0.96];
  const side: Vec3 = [0.9, 0.9, 0.92];
  const tyre: Vec3 = [0.2, 0.2, 0.22];
  doos(m, -6.5, 0.62, -1.05, 5.9, 1.0, 1.05, BLACK);
  doos(m, -6.5, 1, -1.25, 3.2, 4.1, 1.25, white, side);
  for (const hand of ['+z', '-z'] as const) {
    const z = hand === '+z' ? 1.25 : -1.25;
    rectOnWall(m, hand, z, -6.5, 3.2, 1.4, 1.9, tyre, 0.015);
    rectOnWall(m, hand, z, -6.5, 3.2, 3.75, 3.95, tyre, 0.015);
    // Slanting stripes give the trailer speed.
    for (let k = 0; k < 4; k++) {
      // Stripes start at -5.6, -4.7, -3.8 and -2.9; the last one's top ends at -2.9 + 1.45 =
      // -1.45, short of the panel that begins at -0.4.
      const x = -5.6 + 0.9 * k;
      const outer = z + Math.sign(z) * 0.02;
      const angle = (dx: number, y: number): Vec3 => [x + dx, y, outer];
      const c = k % 2 ? tyre : mulc(tyre, 2.2);
      triangleAwayFrom(m, angle(0, 1.95), angle(0.45, 1.95), angle(1.45, 3.7), c, [0, 2, 0]);
      triangleAwayFrom(m, angle(0, 1.95), angle(1.45, 3.7), angle(1, 3.7), c, [0, 2, 0]);
    }
    rectOnWall(m, hand, z, -0.4, 0.5, 1.05, 3.1, mulc(side, 0.82), 0.02);
  }
  rectOnWall(m, '-x', -6.5, -1.1, 1.1, 1.2, 3.95, mulc(side, 0.8), 0.02);
  for (const z of [-1.05, 0.95])
    rectOnWall(m, '-x', -6.5, z, z + 0.14, 0.7, 0.95, [0.8, 0.1, 0.08], 0.03);
  // Cab with a raked front.
  doos(m, 3.5, 0.7, -1.2, 5.9, 2.1, 1.2, white, [0.88, 0.88, 0.9]);
  doos(m, 3.5, 2.1, -1.2, 5.3, 3.5, 1.2, white, [0.88, 0.88, 0.9]);
  // The windscreen bridges the step between the two cab boxes, from the upper one's front at 5.3
  // down to the lower one's at 5.9. The triangles after it close the wedge at both sides.
  triangleAwayFrom(m, [5.3, 3.5, -1.2], [5.9, 2.1, -1.2], [5.9, 2.1, 1.2], PANE, [4, 2, 0]);
  triangleAwayFrom(m, [5.3, 3.5, -1.2], [5.9, 2.1, 1.2], [5.3, 3.5, 1.2], PANE, [4, 2, 0]);
  for (const z of [-1.2, 1.2])
    triangleAwayFrom(m, [5.3, 3.5, z], [5.9, 2.1, z], [5.3, 2.1, z], side, [5, 2, 0]);
  rectOnWall(m, '+z', 1.2, 4.3, 5.2, 2.2, 3.1, PANE, 0.02);
  rectOnWall(m, '-z', -1.2, 4.3, 5.2, 2.2, 3.1, PANE, 0.02);
  rectOnWall(m, '+x', 5.9, -1.0, 1.0, 1.1, 1.7, BLACK, 0.02);
  for (const z of [-1.05, 0.75])
    rectOnWall(m, '+x', 5.9, z, z + 0.3, 0.8, 1.0, [1.3, 1.28, 1.1], 0.03);
  // A wheel's outer face lies at 1.05 + 0.18 = 1.23: within the trailer's side at 1.25 but just
  // outside the cab's at 1.2, so the front wheels show although the cab box reaches down to 0.7.
  for (const x of [-5.4, -4.2, 0.6, 4.8]) for (const z of [-1.05, 1.05]) addWheel(m, x, z);
  return m;
}

/** A square tent of the paddock, open to all sides, with a table under it. */
export function paddockTent(): MeshData {
  const m = leegMesh();
  const canvas: Vec3 = [0.96, 0.96, 0.96];
  const post: Vec3 = [0.7, 0.7, 0.72];
  const top: Vec3 = [0, 3.6, 0];
  // Posts start 0.8 below y = 0, so that they still meet ground that falls away a little under the
  // tent.
  for (const x of [-2.4, 2.4]) {
    for (const z of [-2.4, 2.4]) doos(m, x - 0.05, -0.8, z - 0.05, x + 0.05, 2.4, z + 0.05, post);
  }
  for (let k = 0; k < 4; k++) {
    const a = k * 1.5708 + 0.7854;
    // A corner at radius 3.68 comes to 3.68 x 0.707 = 2.6 along x and z, so the canvas hangs 0.2
    // beyond the posts at 2.4.
    const angle = (g: number, y: number): Vec3 => [Math.cos(g) * 3.68, y, Math.sin(g) * 3.68];
    const c = mulc(canvas, k % 2 ? 0.9 : 1);
    const l = angle(a, 2.4);
    const r = angle(a + 1.5708, 2.4);
    // Each slope sags a little toward its middle.
    const low: Vec3 = [(l[0] + r[0]) * 0.25, 2.78, (l[2] + r[2]) * 0.25];
    // The low point is halfway from the eaves to the middle. A flat slope would be at (2.4 + 3.6)
    // / 2 = 3.0 there, so 2.78 sags by 0.22; the ridges stay straight and meet the neighbouring
    // slopes.
    triangleAwayFrom(m, l, r, low, c, [0, 1, 0]);
    triangleAwayFrom(m, l, low, top, mulc(c, 0.96), [0, 1, 0]);
    triangleAwayFrom(m, r, low, top, mulc(c, 1.02), [0, 1, 0]);
    const l0 = angle(a, 2.08);
    const r0 = angle(a + 1.5708, 2.08);
    triangleAwayFrom(m, l, r, r0, mulc(c, 0.85), [0, 2.2, 0]);
    triangleAwayFrom(m, l, r0, l0, mulc(c, 0.85), [0, 2.2, 0]);
  }
  doos(m, -1.2, 0.7, -0.5, 1.2, 0.76, 0.5, [0.85, 0.85, 0.86]);
  for (const x of [-1.1, 1.1]) doos(m, x - 0.04, -0.4, -0.4, x + 0.04, 0.7, 0.4, post);
  doos(m, -0.9, 0.76, -0.25, -0.3, 1.1, 0.2, [0.3, 0.32, 0.36]);
  doos(m, 0.2, 0.76, -0.2, 0.9, 0.98, 0.25, [0.7, 0.2, 0.15]);
  return m;
}
