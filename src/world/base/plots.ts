/** Rectangles on the ground, turned any way: whether they meet, and bodies that stand on them. */
import { mulc, type Vec3 } from '../../core/base/math';
import { type MeshData, push4 } from '../../core/shapes/mesh';

export interface TurnedPlot {
  x: number;
  z: number;
  /** unit vector along it, and half its length and width (m) */
  way: readonly [number, number];
  half: readonly [number, number];
}

/** Whether two plots come within so many metres of each other. */
export function plotsMeet(a: TurnedPlot, b: TurnedPlot, room = 0): boolean {
  const apart = [b.x - a.x, b.z - a.z];
  for (const [ux, uz] of [a.way, [-a.way[1], a.way[0]], b.way, [-b.way[1], b.way[0]]]) {
    const reach = ({ way: [wx, wz], half }: TurnedPlot): number =>
      half[0] * Math.abs(wx * ux + wz * uz) + half[1] * Math.abs(wx * uz - wz * ux);
    if (Math.abs(apart[0] * ux + apart[1] * uz) >= reach(a) + reach(b) + room) return false;
  }
  return true;
}

/** A point of a plot, from -1 to 1 along it and across. */
export const onPlot = ({ x, z, way, half }: TurnedPlot, a: number, b: number): [number, number] => [
  x + a * half[0] * way[0] - b * half[1] * way[1],
  z + a * half[0] * way[1] + b * half[1] * way[0],
];

/** A body over a plot, from a height down to another; nobody sees it from below. */
export function plotBody(
  m: MeshData,
  plot: TurnedPlot,
  top: number,
  low: number,
  colour: Vec3,
  side = mulc(colour, 0.75),
): void {
  const at = (a: number, b: number, y: number): Vec3 => {
    const [x, z] = onPlot(plot, a, b);
    return [x, y, z];
  };
  push4(m, at(-1, -1, top), at(1, -1, top), at(1, 1, top), at(-1, 1, top), [0, 1, 0], colour);
  const [wx, wz] = plot.way;
  for (const k of [-1, 1]) {
    const end: Vec3 = [k * wx, 0, k * wz];
    const flank: Vec3 = [-k * wz, 0, k * wx];
    push4(m, at(k, -1, low), at(k, 1, low), at(k, 1, top), at(k, -1, top), end, side);
    push4(m, at(-1, k, low), at(1, k, low), at(1, k, top), at(-1, k, top), flank, side);
  }
}
