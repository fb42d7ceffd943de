// What happens to sound between the instruments and the file: amplifier, room, echo, and the last
// touches to the whole. `round` works let a loop's end run into its beginning.
import { biquad, rng, closed as round } from '../../sound-tools.mjs';
import { RATE } from './synth.mjs';

/** Fast Fourier transform in place; the length is a power of two. */
export function fft(re, im, back = false) {
  const n = re.length;
  for (let i = 1, j = 0; i < n; i++) {
    let bit = n >> 1;
    for (; j & bit; bit >>= 1) j ^= bit;
    j ^= bit;
    if (i < j) {
      let t = re[i];
      re[i] = re[j];
      re[j] = t;
      t = im[i];
      im[i] = im[j];
      im[j] = t;
    }
  }
  for (let size = 2; size <= n; size <<= 1) {
    const half = size >> 1;
    const turn = ((back ? 2 : -2) * Math.PI) / size;
    const cos = new Float64Array(half);
    const sin = new Float64Array(half);
    for (let k = 0; k < half; k++) {
      cos[k] = Math.cos(turn * k);
      sin[k] = Math.sin(turn * k);
    }
    for (let i = 0; i < n; i += size)
      for (let k = 0; k < half; k++) {
        const a = i + k;
        const b = a + half;
        const x = re[b] * cos[k] - im[b] * sin[k];
        const y = re[b] * sin[k] + im[b] * cos[k];
        re[b] = re[a] - x;
        im[b] = im[a] - y;
        re[a] += x;
        im[a] += y;
      }
  }
}

/** Plays a sound in a room whose answer is `ir`; what rings past the end returns at the beginning. */
function convolve(sound, ir, once) {
  const size = 1 << 18;
  const step = size - ir.length;
  const kr = new Float64Array(size);
  const ki = new Float64Array(size);
  kr.set(ir);
  fft(kr, ki);
  const n = sound.length;
  const out = new Float32Array(n);
  // Two stretches go through at a time, one as the real and one as the imaginary part.
  for (let from = 0; from < n; from += 2 * step) {
    const re = new Float64Array(size);
    const im = new Float64Array(size);
    re.set(sound.subarray(from, Math.min(n, from + step)));
    if (from + step < n) im.set(sound.subarray(from + step, Math.min(n, from + 2 * step)));
    fft(re, im);
    for (let i = 0; i < size; i++) {
      const x = re[i] * kr[i] - im[i] * ki[i];
      im[i] = re[i] * ki[i] + im[i] * kr[i];
      re[i] = x;
    }
    fft(re, im, true);
    for (let i = 0; i < size; i++) {
      const a = from + i;
      const b = a + step;
      if (a < n || !once) out[a % n] += re[i] / size;
      if (b < n || !once) out[b % n] += im[i] / size;
    }
  }
  return out;
}

/** A room: `time` until it has died away (s), `bright` how high it answers at first (Hz). */
export function reverb([L, R], { time = 1.6, bright = 6500, before = 0.018 } = {}, once) {
  const answer = (seed) => {
    const chance = rng(seed);
    const n = Math.round((time * 1.15 + before) * RATE);
    const ir = new Float32Array(n);
    const start = Math.round(before * RATE);
    let low = 0;
    for (let i = start; i < n; i++) {
      const t = (i - start) / RATE;
      const cut =
        1 - Math.exp((-2 * Math.PI * (900 + bright * Math.exp((-3.2 * t) / time))) / RATE);
      low += (chance() * 2 - 1 - low) * cut;
      ir[i] = low * Math.exp((-6.9 * t) / time) * Math.min(1, t / 0.012 + 0.2);
    }
    // the first walls
    for (let k = 0; k < 7; k++)
      ir[Math.round((0.006 + 0.05 * chance()) * RATE)] += 1.6 * (chance() - 0.5);
    const thin = biquad('high', 220, 0.6, RATE);
    for (let i = 0; i < n; i++) ir[i] = thin(ir[i]);
    const power = Math.sqrt(ir.reduce((s, x) => s + x * x, 0));
    return ir.map((x) => x / power);
  };
  return [convolve(L, answer(5), once), convolve(R, answer(11), once)];
}

/** Echoes that jump from side to side. */
export function echo([inL, inR], time, once, back = 0.4) {
  const n = inL.length;
  const d = Math.round(time * RATE);
  const L = new Float32Array(n);
  const R = new Float32Array(n);
  const fl = biquad('low', 3400, 0.6, RATE);
  const fr = biquad('low', 3400, 0.6, RATE);
  for (let turn = 0; turn < (once ? 1 : 2); turn++)
    for (let i = 0; i < n; i++) {
      if (once && i < d) continue;
      const j = (i - d + n) % n;
      L[i] = fl(inL[j] + inR[j] * 0.5 + R[j] * back);
      R[i] = fr(L[j] * back + inR[j] * 0.3);
    }
  return [L, R];
}

/** How far the rest makes room for the bass drum, 0..1 for each sample. */
export function room(hits, n, long) {
  const out = new Float32Array(n);
  const m = Math.round(long * RATE);
  for (const [t] of hits) {
    const start = Math.round(t * RATE);
    for (let i = 0; i < m; i++) {
      const x = i / m;
      const k = (((start + i) % n) + n) % n;
      out[k] = Math.max(out[k], Math.min(1, i / 60) * (1 - x * x * (3 - 2 * x)));
    }
  }
  return out;
}

const lnCosh = (x) => {
  const a = Math.abs(x);
  return a + Math.log1p(Math.exp(-2 * a)) - Math.LN2;
};

/** Soft clipping that makes no tones of its own between the harmonics. */
function bend(v, drive) {
  let last = 0;
  let was = 0;
  return v.map((x0) => {
    const x = x0 * drive;
    const sum = lnCosh(x);
    const y = Math.abs(x - last) < 1e-4 ? Math.tanh((x + last) / 2) : (sum - was) / (x - last);
    last = x;
    was = sum;
    return y;
  });
}

/** A guitar amplifier and its box; `drive` 1 is clean, 4 crunches, 15 sings. */
export function amplifier(sides, drive) {
  return sides.map((v) => {
    const before = [biquad('high', 110, 0.7, RATE), biquad('peak', 750, 0.7, RATE, 4)];
    const box = [
      biquad('high', 85, 0.8, RATE),
      biquad('peak', 420, 0.9, RATE, -3),
      biquad('peak', 2300, 1, RATE, 4),
      biquad('low', 4600, 0.9, RATE),
      biquad('low', 5600, 0.7, RATE),
    ];
    let power = 0;
    let count = 1;
    for (const x of v)
      if (Math.abs(x) > 1e-3) {
        power += x * x;
        count++;
      }
    const level = 0.35 / Math.sqrt(power / count + 1e-12);
    const hot = round(v, (x) => before.reduce((y, f) => f(y), x * level), 1);
    return round(bend(hot, drive), (x) => box.reduce((y, f) => f(y), x), 1);
  });
}

/** A copy that wavers in pitch beside the sound makes it wide. */
export function chorus([L, R], amount, n = L.length) {
  const side = (v, turn) =>
    Float32Array.from({ length: n }, (_, i) => {
      const late =
        (0.011 + 0.0028 * Math.sin((2 * Math.PI * Math.round((0.6 * n) / RATE) * i) / n + turn)) *
        RATE;
      const at = i - late + n;
      const k = Math.floor(at);
      const x = v[k % n] + (v[(k + 1) % n] - v[k % n]) * (at - k);
      return v[i] * (1 - 0.3 * amount) + x * amount;
    });
  return [side(L, 0), side(R, 2.1)];
}

/** A filter of two poles from its five numbers. */
const twoPoles = (b0, b1, b2, a1, a2) => {
  let x1 = 0;
  let x2 = 0;
  let y1 = 0;
  let y2 = 0;
  return (x) => {
    const y = b0 * x + b1 * x1 + b2 * x2 - a1 * y1 - a2 * y2;
    x2 = x1;
    x1 = x;
    y2 = y1;
    y1 = y;
    return y;
  };
};

/** Weighs a sound as an ear does: the two filters of the broadcasters' loudness norm. */
function weigh(v) {
  let k = Math.tan((Math.PI * 1681.974) / RATE);
  let q = 0.70717524;
  const high = 10 ** (3.99984 / 20);
  const band = high ** 0.4996667741;
  let a = 1 + k / q + k * k;
  const shelf = twoPoles(
    (high + (band * k) / q + k * k) / a,
    (2 * (k * k - high)) / a,
    (high - (band * k) / q + k * k) / a,
    (2 * (k * k - 1)) / a,
    (1 - k / q + k * k) / a,
  );
  k = Math.tan((Math.PI * 38.135) / RATE);
  q = 0.50032704;
  a = 1 + k / q + k * k;
  const floor = twoPoles(1, -2, 1, (2 * (k * k - 1)) / a, (1 - k / q + k * k) / a);
  const out = new Float32Array(v.length);
  for (let i = 0; i < v.length; i++) out[i] = floor(shelf(v[i]));
  return out;
}

/** Power of each stretch of 0.4 s, four a stretch when they overlap. */
function powers([L, R], overlap = 1) {
  const [a, b] = [weigh(L), weigh(R)];
  const size = Math.round(0.4 * RATE);
  const out = [];
  for (let i = 0; i + size <= a.length; i += size / overlap) {
    let s = 0;
    for (let j = i; j < i + size; j++) s += a[j] * a[j] + b[j] * b[j];
    out.push(s / size);
  }
  return out;
}

const mean = (list) => list.reduce((x, y) => x + y, 1e-12) / Math.max(1, list.length);
const lufsOf = (power) => -0.691 + 10 * Math.log10(power);

/** Loudness of a whole piece by the norm (LUFS): silence and what is far below the rest don't count. */
export function lufs(sides) {
  const heard = powers(sides, 4).filter((x) => lufsOf(x) > -70);
  const gate = lufsOf(mean(heard)) - 10;
  return lufsOf(mean(heard.filter((x) => lufsOf(x) > gate)));
}

/** Loudness of a voice while it plays (LUFS); its rests don't count. */
export function loudness(sides) {
  const all = powers(sides);
  const top = all.reduce((x, y) => Math.max(x, y), 1e-12);
  return lufsOf(mean(all.filter((x) => x > top / 25)));
}

/** Lifts the quiet parts half way, slowly: a break must still be heard over an engine. */
export function even(L, R, once) {
  const n = L.length;
  const slow = 1 - Math.exp(-1 / (1.3 * RATE));
  let e = 0;
  // Once forward and once back, so that the lift comes neither early nor late.
  const follow = (v) => round(v, (x) => (e += (x - e) * slow), once ? 1 : 2);
  const there = follow(L.map((x, i) => x * x + R[i] * R[i]));
  const power = follow(there.reverse()).reverse();
  const top = power.reduce((m, x) => Math.max(m, x), 0) * 0.7;
  for (let i = 0; i < n; i++) {
    const lift = Math.min(2, Math.max(1, (top / (power[i] + 1e-9)) ** 0.22));
    L[i] *= lift;
    R[i] *= lift;
  }
}

export const OCTAVES = [63, 125, 250, 500, 1000, 2000, 4000, 8000];

/** Energy per octave (dB): even for pink noise; the middle of 500 to 2000 Hz is 0. */
export function spectrum(sides) {
  const size = 1 << 14;
  const power = new Float64Array(size / 2);
  const hann = Float64Array.from(
    { length: size },
    (_, i) => 0.5 - 0.5 * Math.cos((2 * Math.PI * i) / size),
  );
  for (let from = 0; from + size <= sides[0].length; from += size * 3) {
    const re = new Float64Array(size);
    const im = new Float64Array(size);
    for (let i = 0; i < size; i++) {
      re[i] = sides[0][from + i] * hann[i];
      im[i] = sides[1][from + i] * hann[i];
    }
    fft(re, im);
    for (let k = 1; k < size / 2; k++)
      power[k] += re[k] ** 2 + im[k] ** 2 + re[size - k] ** 2 + im[size - k] ** 2;
  }
  const bands = OCTAVES.map((hz) => {
    let s = 1e-12;
    const bin = size / RATE;
    for (
      let k = Math.round((hz / Math.SQRT2) * bin);
      k < Math.min(size / 2, hz * Math.SQRT2 * bin);
      k++
    )
      s += power[k];
    return 10 * Math.log10(s);
  });
  const middle = (bands[3] + bands[4] + bands[5]) / 3;
  return bands.map((b) => b - middle);
}

/** Where most records lie: more bass and less treble than pink noise. */
const BALANCE = [4, 5, 2.5, 1, 0, -1.5, -5, -9];

/** Moves the balance of bass and treble some way toward that of most records. */
export function balance(sides, most = 5) {
  let out = sides;
  for (let turn = 0; turn < 2; turn++) {
    const now = spectrum(out);
    const by = now.map((x, i) => Math.max(-most, Math.min(most, 0.6 * (BALANCE[i] - x))));
    out = out.map((v) => {
      const filters = by.map((db, i) => biquad('peak', OCTAVES[i], 1.1, RATE, db));
      return round(v, (x) => filters.reduce((y, f) => f(y), x), 1);
    });
  }
  return out;
}

/** Below 120 Hz both sides play the same. */
export function monoBass([L, R]) {
  const f = [biquad('high', 130, 0.54, RATE), biquad('high', 130, 1.3, RATE)];
  const side = round(
    L.map((x, i) => (x - R[i]) / 2),
    (x) => f[1](f[0](x)),
    2,
  );
  const mid = L.map((x, i) => (x + R[i]) / 2);
  return [mid.map((x, i) => x + side[i]), mid.map((x, i) => x - side[i])];
}

/** Holds the peaks under `top` with a short look ahead; gives how far it had to reach (dB). */
export function limit([L, R], top) {
  const n = L.length;
  const w = Math.round(0.004 * RATE);
  const need = Float32Array.from({ length: n }, (_, i) =>
    Math.min(1, top / Math.max(1e-6, Math.abs(L[i]), Math.abs(R[i]))),
  );
  const least = need.slice();
  for (let i = 0; i < n; i++)
    if (need[i] < 1)
      for (let j = 1; j <= w; j++)
        least[(i - j + n) % n] = Math.min(least[(i - j + n) % n], need[i]);
  let g = 1;
  const release = 1 - Math.exp(-1 / (0.09 * RATE));
  const grip = 1 - Math.exp(-1 / (0.0009 * RATE));
  const gain = round(least, (m) => (g += (m - g) * (m < g ? grip : release)), 2);
  for (const v of [L, R])
    for (let i = 0; i < n; i++) v[i] = Math.max(-top, Math.min(top, v[i] * gain[i]));
  return 20 * Math.log10(gain.reduce((m, x) => Math.min(m, x), 1));
}

/** Keeps single strokes from standing out of a drum kit like nails. */
export const tame = (sides, from = 0.45) =>
  sides.map((v) =>
    v.map((x) => {
      const a = Math.abs(x);
      return a < from
        ? x
        : Math.sign(x) * (from + (1 - from) * Math.tanh((a - from) / (1 - from)) * 0.8);
    }),
  );
