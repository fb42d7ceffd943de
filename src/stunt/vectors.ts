import { V3, type Vec3 } from '../core/base/math';

/** Vector functions of the stunt tracks. They make new vectors: for building, not for driving. */
export const hulp = {
  sub: V3.sub,
  dot: V3.dot,
  cross: V3.cross,
  norm: V3.norm,
  add: (a: Vec3, b: Vec3): Vec3 => [a[0] + b[0], a[1] + b[1], a[2] + b[2]],
  mul: (a: Vec3, f: number): Vec3 => [a[0] * f, a[1] * f, a[2] * f],
  /** v turned about the unit axis k; positive is counter-clockwise seen from the tip of k. */
  rot: (v: Vec3, k: Vec3, hoek: number): Vec3 => {
    const c = Math.cos(hoek);
    const s = Math.sin(hoek);
    const kv = V3.cross(k, v);
    const d = V3.dot(k, v) * (1 - c);
    return [
      v[0] * c + kv[0] * s + k[0] * d,
      v[1] * c + kv[1] * s + k[1] * d,
      v[2] * c + kv[2] * s + k[2] * d,
    ];
  },
};
