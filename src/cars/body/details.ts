/**
 * Small things that every closed car has, found by its own shape: wipers, an aerial, a bright line
 * below the windows, a tow hook and a fog light. They are corners of the body and cost no draw.
 */
import type { Vec3 } from '../../core/base/math';
import type { CarMeshData, CarShape } from './bodygen';
import { CARBON, CHROME, DEEP_BLACK, SIDES } from './bodyparts';
import { buis, prisma, type SidePoint } from './primitives';

/** The glass begins where the body rises more steeply than this, seen from the nose. */
const STEEP = 0.45;
const HOOK: Vec3 = [0.55, 0.02, 0.025];
const FOG_LIGHT: Vec3 = [0.4, 0.01, 0.012];

/** The highest point of the roof: its place and height. */
function peak({ z0, z1, bovenY }: CarShape): { z: number; y: number } {
  const best = { z: 0, y: 0 };
  for (let z = z0; z < z1; z += 0.05) {
    const y = bovenY(0, z);
    if (y > best.y) Object.assign(best, { z, y });
  }
  return best;
}

/** Where the windscreen stands on the bonnet; nothing where one runs into the other. */
function screenFoot({ z1, bovenY }: CarShape, roof: number): number | undefined {
  for (let z = z1 - 0.4; z > roof; z -= 0.04) {
    if ((bovenY(0, z - 0.08) - bovenY(0, z)) / 0.08 > STEEP) return z;
  }
  return undefined;
}

/** A rod that lies on the body from place to place (x, z). */
function rodOn(
  m: CarMeshData,
  { bovenY }: CarShape,
  places: readonly (readonly [x: number, z: number])[],
  lift: number,
  r: number,
  colour: Vec3,
): void {
  const line = places.map(([x, z]): Vec3 => [x, bovenY(x, z) + lift, z]);
  if (line.every(([, y]) => y > 0)) buis(m, line, r, 5, colour);
}

const between = (a: number, b: number, n: number): number[] =>
  Array.from({ length: n + 1 }, (_, i) => a + ((b - a) * i) / n);

export function addDetails(m: CarMeshData, shape: CarShape): void {
  const { z0, gordel, zijX, voorZ, achterZ, bovenY } = shape;
  const roof = peak(shape);
  const foot = screenFoot(shape, roof.z);
  if (foot !== undefined) {
    for (const [from, to] of [
      [-0.6, -0.04],
      [-0.1, 0.46],
    ]) {
      const blade = between(from, to, 6).map((x, i) => [x, foot - 0.03 - 0.012 * i] as const);
      rodOn(m, shape, blade, 0.014, 0.007, DEEP_BLACK);
    }
    // Along the foot of the side windows.
    const line = between(Math.max(z0 + 0.9, roof.z - 0.75), foot - 0.3, 12);
    for (const s of SIDES) {
      const points = line.map((z): Vec3 => {
        const y = gordel(z) + 0.012;
        return [s * (zijX(y, z) + 0.002), y, z];
      });
      if (points.every(([x]) => Math.abs(x) > 0.2)) buis(m, points, 0.006, 5, CHROME);
    }
  }

  const aerial = roof.z - 0.35;
  const y = bovenY(0, aerial);
  if (y > roof.y - 0.12) {
    const fin: SidePoint[] = [
      [aerial + 0.09, y - 0.01],
      [aerial - 0.03, y + 0.05],
      [aerial - 0.07, y + 0.065],
      [aerial - 0.08, y - 0.02],
    ];
    prisma(m, fin, -0.014, 0.014, CARBON);
  }

  const nose = voorZ(0.42, 0.36);
  if (nose < shape.z1) {
    const ring = between(0, 2 * Math.PI, 12).map((a): Vec3 => {
      return [0.42 + 0.032 * Math.cos(a), 0.36 + 0.032 * Math.sin(a), nose + 0.022];
    });
    ring[12] = ring[0];
    buis(m, ring, 0.009, 6, HOOK);
  }
  const tail = achterZ(0, 0.4);
  if (tail > z0) {
    const lamp: SidePoint[] = [
      [tail - 0.008, 0.375],
      [tail - 0.008, 0.415],
      [tail + 0.05, 0.415],
      [tail + 0.05, 0.375],
    ];
    prisma(m, lamp, -0.05, 0.05, FOG_LIGHT);
  }
}
