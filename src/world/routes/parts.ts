/** What the shapes along the country roads share. */

import { hex2rgb3, type Vec3 } from '../../core/base/math';
import { type MeshData, push3, push4 } from '../../core/shapes/mesh';

/** Bright house paint: lighter than a colour on a screen, since most walls stand in the shade. */
export function paint(hex: string): Vec3 {
  const [r, g, b] = hex2rgb3(hex);
  return [r ** 1.55, g ** 1.55, b ** 1.55];
}

/** A disc or wheel that turns about the x axis. */
export function schijfX(
  m: MeshData,
  cx: number,
  cy: number,
  cz: number,
  radius: number,
  width: number,
  segments: number,
  colour: Vec3,
  hub: Vec3 = colour,
): void {
  const edge = (k: number, x: number, r = radius): Vec3 => {
    const a = (k / segments) * 2 * Math.PI;
    return [cx + x, cy + Math.sin(a) * r, cz + Math.cos(a) * r];
  };
  const half = width / 2;
  for (let k = 0; k < segments; k++) {
    const a = ((k + 0.5) / segments) * 2 * Math.PI;
    const out: Vec3 = [0, Math.sin(a), Math.cos(a)];
    push4(m, edge(k, -half), edge(k + 1, -half), edge(k + 1, half), edge(k, half), out, colour);
    for (const x of [-half, half]) {
      const face: Vec3 = [Math.sign(x), 0, 0];
      push3(m, [cx + x, cy, cz], edge(k, x), edge(k + 1, x), face, hub);
    }
  }
}

const RUBBER: Vec3 = [0.025, 0.025, 0.03];

/** A wheel that stands on the ground: a tyre, and a hub that stands out a little on both sides. */
export function wheel(
  m: MeshData,
  x: number,
  z: number,
  radius: number,
  width: number,
  hub: Vec3,
): void {
  schijfX(m, x, radius, z, radius, width, 12, RUBBER);
  schijfX(m, x, radius, z, 0.55 * radius, width + 0.03, 8, hub);
}
