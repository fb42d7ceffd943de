// Tools for programs that make sounds out of numbers: loops, filters, files.
import { mkdirSync, writeFileSync } from 'node:fs';
import { dirname } from 'node:path';

export { clampTo, mix, rng } from './tiles.mjs';

/** Every loop's file holds this much of its other end on both sides (s); the game knows it too. */
export const LEAD_IN = 0.05;

/** A two-pole filter (low, high, band or peak) as a function of one sample. */
export function biquad(kind, hz, q, rate, db = 0) {
  const w = (2 * Math.PI * Math.min(hz, rate * 0.49)) / rate;
  const cos = Math.cos(w);
  const a = Math.sin(w) / (2 * q);
  const A = 10 ** (db / 40);
  const [b0, b1, b2, a0, a1, a2] = {
    low: [(1 - cos) / 2, 1 - cos, (1 - cos) / 2, 1 + a, -2 * cos, 1 - a],
    high: [(1 + cos) / 2, -1 - cos, (1 + cos) / 2, 1 + a, -2 * cos, 1 - a],
    band: [a, 0, -a, 1 + a, -2 * cos, 1 - a],
    peak: [1 + a * A, -2 * cos, 1 - a * A, 1 + a / A, -2 * cos, 1 - a / A],
  }[kind];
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
export function closed(loop, work, laps = 3) {
  const out = new Float32Array(loop.length);
  for (let r = 0; r < laps; r++) for (let i = 0; i < loop.length; i++) out[i] = work(loop[i], i);
  return out;
}

export function rms(v) {
  let sum = 0;
  for (const x of v) sum += x * x;
  return Math.sqrt(sum / v.length);
}

export const peak = (v) => v.reduce((m, x) => Math.max(m, Math.abs(x)), 0);

/** Lays the loop's ends around it, so that a decoder's edges are never heard. */
export function withLeadIn(loop, rate) {
  const n = Math.round(LEAD_IN * rate);
  return Float32Array.from({ length: loop.length + 2 * n }, (_, i) => {
    return loop[(((i - n) % loop.length) + loop.length) % loop.length];
  });
}

/** The beginning of a file of 16-bit sound with `lengte` bytes of it. */
export function wavHeader(lengte, kanalen, rate) {
  const out = Buffer.alloc(44);
  out.write('RIFF', 0);
  out.writeUInt32LE(36 + lengte, 4);
  out.write('WAVEfmt ', 8);
  out.writeUInt32LE(16, 16);
  out.writeUInt16LE(1, 20);
  out.writeUInt16LE(kanalen, 22);
  out.writeUInt32LE(rate, 24);
  out.writeUInt32LE(rate * 2 * kanalen, 28);
  out.writeUInt16LE(2 * kanalen, 32);
  out.writeUInt16LE(16, 34);
  out.write('data', 36);
  out.writeUInt32LE(lengte, 40);
  return out;
}

/** Writes 16-bit sound; one Float32Array per channel. */
export function writeWav(pad, kanalen, rate) {
  const n = kanalen[0].length;
  const k = kanalen.length;
  const out = Buffer.alloc(2 * n * k);
  for (let i = 0; i < n; i++)
    for (let c = 0; c < k; c++) {
      const x = Math.max(-1, Math.min(1, kanalen[c][i]));
      out.writeInt16LE(Math.round(x * 32767), 2 * (i * k + c));
    }
  mkdirSync(dirname(pad), { recursive: true });
  writeFileSync(pad, Buffer.concat([wavHeader(out.length, k, rate), out]));
}
