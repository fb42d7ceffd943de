// Seamless fields of numbers: the tools that the ground pictures are drawn with.

/** The same generator as the game's: a seed always gives the same picture. */
export function rng(seed) {
  let s = seed >>> 0;
  return () => {
    s = (Math.imul(s, 1664525) + 1013904223) >>> 0;
    return s / 4294967296;
  };
}

export const clampTo = (v, lo = 0, hi = 1) => Math.max(lo, Math.min(hi, v));
export const mix = (a, b, t) => a + (b - a) * t;
export const smooth = (e0, e1, x) => {
  const t = clampTo((x - e0) / (e1 - e0));
  return t * t * (3 - 2 * t);
};
export const mixColour = (a, b, t) => [0, 1, 2].map((k) => mix(a[k], b[k], t));

/** A field of n x n numbers from a function of the pixel. */
export function field(n, f) {
  const v = new Float32Array(n * n);
  for (let y = 0, k = 0; y < n; y++) for (let x = 0; x < n; x++, k++) v[k] = f(x, y, k);
  return v;
}

/**
 * Gradient noise around 0 that repeats: `cx` by `cy` cells over the picture. Read at fractions of
 * the picture, which may lie outside 0..1.
 */
export function wave(cx, cy, seed) {
  const r = rng(seed * 7919 + cx * 31 + cy);
  const angle = Float32Array.from({ length: cx * cy }, () => r() * 2 * Math.PI);
  const hx = angle.map(Math.cos);
  const hy = angle.map(Math.sin);
  const rest = (i, n) => ((i % n) + n) % n;
  const soft = (t) => t * t * t * (t * (t * 6 - 15) + 10);
  return (u, v) => {
    const x = u * cx;
    const y = v * cy;
    const x0 = Math.floor(x);
    const y0 = Math.floor(y);
    const fx = x - x0;
    const fy = y - y0;
    const point = (i, j) => {
      const k = rest(y0 + j, cy) * cx + rest(x0 + i, cx);
      return hx[k] * (fx - i) + hy[k] * (fy - j);
    };
    const sx = soft(fx);
    return (
      mix(mix(point(0, 0), point(1, 0), sx), mix(point(0, 1), point(1, 1), sx), soft(fy)) * 1.5
    );
  };
}

/** Octaves of `wave`, each twice as fine and `val` times as strong; about -1..1. */
export function waves(cx, cy, seed, octaves, val = 0.5) {
  const layers = Array.from({ length: octaves }, (_, i) => wave(cx << i, cy << i, seed + i));
  return (u, v) => {
    let sum = 0;
    let a = 1;
    for (const low of layers) {
      sum += low(u, v) * a;
      a *= val;
    }
    return sum;
  };
}

/**
 * Stones packed against each other, `c` by `c` of them. Gives for a place the stone's number, how
 * far the place lies from its edge (0 on the edge, about 0.5 in the middle) and the way to the
 * stone's middle, in stones.
 */
export function stones(c, seed, onrust = 0.85) {
  const r = rng(seed);
  const px = Float32Array.from({ length: c * c }, () => 0.5 + onrust * (r() - 0.5));
  const py = Float32Array.from({ length: c * c }, () => 0.5 + onrust * (r() - 0.5));
  const out = { nr: 0, rand: 0, dx: 0, dy: 0 };
  const rest = (i) => ((i % c) + c) % c;
  return (u, v) => {
    const x = u * c;
    const y = v * c;
    const x0 = Math.floor(x);
    const y0 = Math.floor(y);
    let d1 = 9;
    let d2 = 9;
    for (let j = -1; j <= 1; j++) {
      for (let i = -1; i <= 1; i++) {
        const k = rest(y0 + j) * c + rest(x0 + i);
        const d = Math.hypot(x0 + i + px[k] - x, y0 + j + py[k] - y);
        if (d < d1) {
          d2 = d1;
          d1 = d;
          out.nr = k;
          out.dx = x0 + i + px[k] - x;
          out.dy = y0 + j + py[k] - y;
        } else if (d < d2) d2 = d;
      }
    }
    out.rand = (d2 - d1) / 2;
    return out;
  };
}

/** A number in 0..1 that belongs to a stone. */
export const chance = (nr, seed) => {
  let h = Math.imul(nr + 1, 374761393) ^ Math.imul(seed, 668265263);
  h = Math.imul(h ^ (h >>> 13), 1274126177);
  return ((h ^ (h >>> 16)) >>> 0) / 4294967295;
};

/** The field softened over a radius of pixels; the picture's edges meet. */
export function blur(source, n, radius) {
  const r = Math.round(radius);
  let v = source;
  for (let keer = 0; keer < 3; keer++) {
    for (const [step, row] of [
      [1, n],
      [n, 1],
    ]) {
      const out = new Float32Array(n * n);
      for (let b = 0; b < n; b++) {
        let sum = 0;
        const read = (i) => v[b * row + (((i % n) + n) % n) * step];
        for (let i = -r; i <= r; i++) sum += read(i);
        for (let i = 0; i < n; i++) {
          out[b * row + i * step] = sum / (2 * r + 1);
          sum += read(i + r + 1) - read(i - r);
        }
      }
      v = out;
    }
  }
  return v;
}

/** Stretches a field to 0..1, leaving out the outermost share at both ends. */
export function stretch(v, rest = 0.002) {
  const s = Float32Array.from(v).sort();
  const lo = s[Math.floor(s.length * rest)];
  const hi = s[Math.floor(s.length * (1 - rest)) - 1];
  return v.map((x) => clampTo((x - lo) / (hi - lo)));
}

/**
 * Takes out of a picture what is lighter or darker over more than `r` pixels, so that it doesn't
 * show as a pattern when the picture is repeated. `part` is how much of it goes.
 */
export function flatten(colour, n, r, part) {
  for (let c = 0; c < 3; c++) {
    const low = colour.filter((_, k) => k % 3 === c);
    const around = blur(low, n, r);
    const gem = low.reduce((a, b) => a + b, 0) / low.length;
    for (let k = 0; k < low.length; k++) colour[k * 3 + c] *= mix(1, gem / around[k], part);
  }
  return colour;
}

/** How much light reaches each place of a height field: darker where its surroundings are higher. */
export function crevices(height, n, r, force) {
  const around = blur(height, n, r);
  return height.map((h, k) => clampTo(1 - Math.max(0, around[k] - h) * force));
}
