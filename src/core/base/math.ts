/** Small vector, colour and number functions that every builder shares. */

/** A point, a vector (metres, y up) or an rgb colour (0..1 nominally; above 1 glows). */
export type Vec3 = [number, number, number];

export const V3 = {
  sub: (a: Vec3, b: Vec3): Vec3 => [a[0] - b[0], a[1] - b[1], a[2] - b[2]],
  /** Right-handed cross product. */
  cross: (a: Vec3, b: Vec3): Vec3 => [
    a[1] * b[2] - a[2] * b[1],
    a[2] * b[0] - a[0] * b[2],
    a[0] * b[1] - a[1] * b[0],
  ],
  dot: (a: Vec3, b: Vec3): number => a[0] * b[0] + a[1] * b[1] + a[2] * b[2],
  /** Unit vector; a zero vector stays zero. */
  norm: (a: Vec3): Vec3 => {
    const l = Math.sqrt(a[0] * a[0] + a[1] * a[1] + a[2] * a[2]) || 1;
    return [a[0] / l, a[1] / l, a[2] / l];
  },
};

/** "#rrggbb" or "#rgb", with or without the hash sign, to rgb 0..1. Plain values, no colour space. */
export function hex2rgb3(text: string): Vec3 {
  let h = text.replace('#', '');
  if (h.length === 3) h = h[0] + h[0] + h[1] + h[1] + h[2] + h[2];
  return [
    Number.parseInt(h.slice(0, 2), 16) / 255,
    Number.parseInt(h.slice(2, 4), 16) / 255,
    Number.parseInt(h.slice(4, 6), 16) / 255,
  ];
}

/** Colour or point between a (t = 0) and b (t = 1); t is not limited. */
export const mixc = (a: Readonly<Vec3>, b: Readonly<Vec3>, t: number): Vec3 => [
  a[0] + (b[0] - a[0]) * t,
  a[1] + (b[1] - a[1]) * t,
  a[2] + (b[2] - a[2]) * t,
];

/** Colour times a factor, without clamping. */
export const mulc = (c: Vec3, f: number): Vec3 => [c[0] * f, c[1] * f, c[2] * f];

export const clamp = (v: number, lo: number, hi: number): number => Math.max(lo, Math.min(hi, v));

/** Angle in [-pi, pi). For differences of angles that wind independently. */
export function wrapPi(a: number): number {
  const full = 2 * Math.PI;
  return ((((a + Math.PI) % full) + full) % full) - Math.PI;
}

/** Smooth ramp: 0 at e0, 1 at e1; e1 may be the smaller one. */
export function smooth01(e0: number, e1: number, x: number): number {
  const t = clamp((x - e0) / (e1 - e0), 0, 1);
  return t * t * (3 - 2 * t);
}
