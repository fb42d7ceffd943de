/** What stands in the beach village. */

import { mulc } from '../../core/base/math';
import { doos, leegMesh, type MeshData } from '../../core/shapes/mesh';
import { gables, raam, rectOnWall, zadeldak } from '../base/houseparts';
import { screenColour } from '../base/shapes';
import { paint } from './parts';

/** A beach hut on stilts, which looks toward +z. */
export function strandhuis(colour: string): MeshData {
  const m = leegMesh();
  const body = paint(colour);
  const white = paint('#f6f3ec');
  const wood = screenColour('#8a6a48');
  // The stilts go down to -2.5, so that they still reach the ground where it falls away; their
  // tops end inside the porch floor, which fills 0.35 to 0.47.
  for (const x of [-1.4, 1.4])
    for (const z of [-1.2, 1.2]) doos(m, x - 0.11, -2.5, z - 0.11, x + 0.11, 0.45, z + 0.11, wood);
  // A porch with its steps.
  doos(m, -1.7, 0.35, -1.45, 1.7, 0.47, 2.3, mulc(wood, 1.2), wood);
  for (const x of [-1.55, 1.55]) doos(m, x - 0.06, -2.5, 2.1, x + 0.06, 1.3, 2.22, white);
  // The two rails run from 0.65 to 1.55 on either side and leave the middle open for the steps,
  // which are 1.2 wide.
  for (const k of [-1, 1])
    doos(m, k < 0 ? -1.55 : 0.65, 1.22, 2.12, k < 0 ? -0.65 : 1.55, 1.3, 2.2, white);
  for (let t = 0; t < 2; t++)
    doos(m, -0.6, -1, 2.3 + 0.3 * t, 0.6, 0.3 - 0.17 * t, 2.6 + 0.3 * t, wood);
  doos(m, -1.6, 0.45, -1.4, 1.6, 2.6, 1.4, white, body, mulc(body, 0.94));
  gables(m, 1.6, -1.4, 1.4, 2.6, 3.65, 'z', white);
  zadeldak(
    m,
    { half: 1.9, van: -1.65, tot: 1.95, eaves: 2.42, ridge: 3.8, as: 'z', rand: white, dik: 0.1 },
    mulc(body, 0.9),
  );
  // The loop passes -1.35, -0.9, -0.45, 0 and so on; the test drops the three within 0.5 of the
  // middle, where the door goes.
  for (let x = -1.35; x < 1.5; x += 0.45)
    if (Math.abs(x) > 0.5) rectOnWall(m, '+z', 1.4, x - 0.09, x + 0.09, 0.47, 2.55, white, 0.03);
  for (const [wand, x] of [
    ['+x', 1.6],
    ['-x', -1.6],
  ] as const) {
    for (let z = -1.1; z < 1.3; z += 0.45)
      rectOnWall(m, wand, x, z - 0.04, z + 0.04, 0.47, 2.5, mulc(body, 0.8), 0.01);
    raam(m, wand, x, 0, 0.8, 1.3, 2.1, screenColour('#24405c'), white);
  }
  // Frame and door both start on the porch floor at 0.47, and the door is 0.09 smaller at the
  // sides and top, so a white rim shows.
  rectOnWall(m, '+z', 1.4, -0.5, 0.5, 0.47, 2.4, white, 0.04);
  rectOnWall(m, '+z', 1.4, -0.41, 0.41, 0.47, 2.31, screenColour('#2b3f57'), 0.07);
  return m;
}
