/** Shapes that are full of air: bulging, with soft corners. */
import type { Vec3 } from '../../core/base/math';
import type { MeshData } from '../../core/shapes/mesh';
import { leegMesh } from '../../core/shapes/mesh';
import { screenColour, staaf } from '../../world/base/shapes';

const bent = (v: number, power: number): number => Math.sign(v) * Math.abs(v) ** power;

/** A ball around a middle; the lower its power under 1, the more it is a cushion. */
export function blob(
  m: MeshData,
  [cx, cy, cz]: Readonly<Vec3>,
  [rx, ry, rz]: Readonly<Vec3>,
  power: number,
  colour: Vec3,
  around: number,
  rings: number,
): void {
  const first = m.p.length / 3;
  for (let i = 0; i <= rings; i++) {
    const th = (i / rings) * Math.PI;
    const flat = Math.abs(Math.sin(th)) ** power;
    for (let j = 0; j <= around; j++) {
      const ph = ((j % around) / around) * 2 * Math.PI;
      const n: Vec3 = [
        flat * bent(Math.cos(ph), power),
        bent(Math.cos(th), power),
        flat * bent(Math.sin(ph), power),
      ];
      m.p.push(cx + rx * n[0], cy + ry * n[1], cz + rz * n[2]);
      // The gradient of the same shape.
      const steep = 2 / power - 1;
      const g = [bent(n[0], steep) / rx, bent(n[1], steep) / ry, bent(n[2], steep) / rz];
      const long = Math.hypot(...g) || 1;
      m.n.push(g[0] / long, g[1] / long, g[2] / long);
      m.c.push(...colour);
      if (i === rings || j === around) continue;
      const a = first + i * (around + 1) + j;
      const c = a + around + 1;
      if (i > 0) m.i.push(a, a + 1, c);
      if (i < rings - 1) m.i.push(a + 1, c + 1, c);
    }
  }
}

const BLACK = screenColour('#15161a');
const RIM = screenColour('#d7dbe2');
const GLASS = screenColour('#1d3550');
const LAMP = screenColour('#fff3c0');
const WHITE: Vec3 = [1, 1, 1];

/** A monster truck of air, some 5 m long, its nose along +z; what is white takes its copy's colour. */
export function inflatedTruck(): MeshData {
  const m = leegMesh();
  for (const x of [-1, 1])
    for (const z of [-1, 1]) {
      const middle: Vec3 = [1.55 * x, 0.95, 1.6 * z];
      blob(m, middle, [0.62, 0.98, 0.98], 0.6, BLACK, 14, 10);
      blob(m, [2.08 * x, 0.95, 1.6 * z], [0.16, 0.5, 0.5], 0.9, RIM, 10, 6);
    }
  blob(m, [0, 2.05, 0], [1.35, 0.72, 2.7], 0.55, WHITE, 18, 10);
  blob(m, [0, 3, -0.35], [1.12, 0.78, 1.25], 0.6, WHITE, 16, 8);
  blob(m, [0, 3.02, 0.5], [0.92, 0.5, 0.5], 0.6, GLASS, 12, 6);
  for (const x of [-1, 1]) {
    blob(m, [0.98 * x, 3.02, -0.35], [0.22, 0.44, 0.82], 0.6, GLASS, 10, 6);
    blob(m, [0.8 * x, 2.15, 2.6], [0.3, 0.26, 0.22], 0.9, LAMP, 8, 6);
    // Devil's horns on the roof.
    staaf(m, [0.6 * x, 3.6, -0.2], [1 * x, 4.5, -0.2], 0.26, 0.02, 8, RIM);
  }
  return m;
}
