// Tools for programs that make sounds out of numbers: loops, filters, files.
import { mkdirSync, writeFileSync } from 'node:fs';
import { dirname } from 'node:path';

export { klem, meng, rng } from './tiles.mjs';

/** Every loop's file holds this much of its other end on both sides (s); the game knows it too. */
export const AANLOOP = 0.05;

/** A two-pole filter (low, high, band or peak) as a function of one sample. */
export function biquad(soort, hz, q, rate, db = 0) {
  const w = (2 * Math.PI * Math.min(hz, rate * 0.49)) / rate;
  const cos = Math.cos(w);
  const a = Math.sin(w) / (2 * q);
  const A = 10 ** (db / 40);
  const [b0, b1, b2, a0, a1, a2] = {
    low: [(1 - cos) / 2, 1 - cos, (1 - cos) / 2, 1 + a, -2 * cos, 1 - a],
    high: [(1 + cos) / 2, -1 - cos, (1 + cos) / 2, 1 + a, -2 * cos, 1 - a],
    band: [a, 0, -a, 1 + a, -2 * cos, 1 - a],
    peak: [1 + a * A, -2 * cos, 1 - a * A, 1 + a / A, -2 * cos, 1 - a / A],
  }[soort];
  let x1 = 0;
  let x2 = 0;
  let y1 = 0;
  let y2 = 0;
  return (x) => {
    const y = (b0 * x + b1 * x1 + b2 * x2 - a1 * y1 - a2 * y2) / a0;
    x2 = x1;
    x1 = x;
    y2 = y1;
    y1 = y;
    return y;
  };
}

/** Sends a loop through something with a memory: the rounds before the last settle it. */
export function rond(lus, werk, ronden = 3) {
  const uit = new Float32Array(lus.length);
  for (let r = 0; r < ronden; r++) for (let i = 0; i < lus.length; i++) uit[i] = werk(lus[i], i);
  return uit;
}

export function rms(v) {
  let som = 0;
  for (const x of v) som += x * x;
  return Math.sqrt(som / v.length);
}

export const piek = (v) => v.reduce((m, x) => Math.max(m, Math.abs(x)), 0);

/** Lays the loop's ends around it, so that a decoder's edges are never heard. */
export function metAanloop(lus, rate) {
  const n = Math.round(AANLOOP * rate);
  return Float32Array.from({ length: lus.length + 2 * n }, (_, i) => {
    return lus[(((i - n) % lus.length) + lus.length) % lus.length];
  });
}

/** The beginning of a file of 16-bit sound with `lengte` bytes of it. */
export function wavKop(lengte, kanalen, rate) {
  const uit = Buffer.alloc(44);
  uit.write('RIFF', 0);
  uit.writeUInt32LE(36 + lengte, 4);
  uit.write('WAVEfmt ', 8);
  uit.writeUInt32LE(16, 16);
  uit.writeUInt16LE(1, 20);
  uit.writeUInt16LE(kanalen, 22);
  uit.writeUInt32LE(rate, 24);
  uit.writeUInt32LE(rate * 2 * kanalen, 28);
  uit.writeUInt16LE(2 * kanalen, 32);
  uit.writeUInt16LE(16, 34);
  uit.write('data', 36);
  uit.writeUInt32LE(lengte, 40);
  return uit;
}

/** Writes 16-bit sound; one Float32Array per channel. */
export function schrijfWav(pad, kanalen, rate) {
  const n = kanalen[0].length;
  const k = kanalen.length;
  const uit = Buffer.alloc(2 * n * k);
  for (let i = 0; i < n; i++)
    for (let c = 0; c < k; c++) {
      const x = Math.max(-1, Math.min(1, kanalen[c][i]));
      uit.writeInt16LE(Math.round(x * 32767), 2 * (i * k + c));
    }
  mkdirSync(dirname(pad), { recursive: true });
  writeFileSync(pad, Buffer.concat([wavKop(uit.length, k, rate), uit]));
}
