/** What flies from the poles of places that have more than flags: cloth carps, and wind socks. */
import { V3, type Vec3 } from '../../core/base/math';
import { kwaliteit } from '../../core/base/quality';
import { leegMesh, type MeshData } from '../../core/shapes/mesh';
import { screenColour, staaf, triangleAwayFrom } from '../base/shapes';

const WHITE: Vec3 = [0.9, 0.9, 0.88];
/** They fly away from the road, so that a driver sees them from the side. */
const WIND = V3.norm([0.45, -0.08, 0.9]);

const downwind = ([x, y, z]: Vec3, far: number): Vec3 => [
  x + WIND[0] * far,
  y + WIND[1] * far,
  z + WIND[2] * far,
];

function pole(m: MeshData, high: number): void {
  staaf(m, [0, -0.6, 0], [0, high, 0], 0.09, 0.06, 4, [0.8, 0.8, 0.82]);
}

/** Where a carp's body is how thick, as shares of its length. */
const BODY = [
  [0, 0.1],
  [0.12, 0.13],
  [0.5, 0.12],
  [0.84, 0.045],
] as const;

function carp(m: MeshData, mouth: Vec3, long: number, colour: Vec3): void {
  const plain = ['laag', 'middel'].includes(kwaliteit());
  const body = plain ? BODY.filter((_, k) => k % 3 !== 2) : BODY;
  for (let k = 0; k + 1 < body.length; k++) {
    const [[d0, r0], [d1, r1]] = [body[k], body[k + 1]];
    const from = downwind(mouth, d0 * long);
    const to = downwind(mouth, d1 * long);
    // A white head.
    staaf(m, from, to, r0 * long, r1 * long, plain ? 4 : 6, k ? colour : WHITE, colour);
  }
  const root = downwind(mouth, 0.8 * long);
  for (const way of [-1, 1]) {
    const tip = downwind([mouth[0], mouth[1] + way * 0.14 * long, mouth[2]], long);
    const notch = downwind(mouth, 0.9 * long);
    for (const side of [-9, 9]) triangleAwayFrom(m, root, notch, tip, colour, [side, mouth[1], 0]);
  }
}

/** A pole with three cloth carps, the largest on top. */
export function carpStreamer(...colours: readonly string[]): MeshData {
  const m = leegMesh();
  pole(m, 9);
  staaf(m, [0, 9, 0], [0, 9.4, 0], 0.18, 0.05, 6, screenColour('#f2b632'));
  colours.forEach((colour, k) => {
    carp(m, [0.1, 8.2 - 1.5 * k, 0.1], 4.4 - 0.8 * k, screenColour(colour));
  });
  return m;
}

/** A wind sock in bands of two colours. */
export function windSock(colour: string): MeshData {
  const m = leegMesh();
  pole(m, 6.5);
  const bands = 5;
  for (let k = 0; k < bands; k++) {
    const thick = (i: number): number => 0.48 - 0.055 * i;
    const [from, to] = [k, k + 1].map((i) => downwind([0.1, 6.1 - 0.03 * i * i, 0.1], 0.8 * i));
    const band = k % 2 ? WHITE : screenColour(colour);
    staaf(m, from, to, thick(k), thick(k + 1), 7, band);
  }
  return m;
}
