// Makes the devil's laugh out of breath and pulses: node assets/devil-laugh.mjs
// It writes public/geluid/duivel-lach.mp3. Needs ffmpeg.
import { execFileSync } from 'node:child_process';
import { rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { biquad, peak, rng, writeWav } from './sound-tools.mjs';

const RATE = 32000;
const LENGTH = 4.6;
const random = rng(868);

/** Each burst: when it begins (s), its pitch (Hz) and its strength. They slow down and sink. */
const BURSTS = [];
for (let k = 0, t = 0.05; k < 9; k++) {
  BURSTS.push({
    t,
    hz: 112 * 0.945 ** k + (k === 0 ? 12 : 0),
    level: k === 0 ? 1 : 0.95 - 0.05 * k,
  });
  t += 0.255 + 0.014 * k;
}
/** Resonances of a deep, open "a", in a throat larger than a man's. */
const VOWEL = [
  [590, 7, 1],
  [930, 8, 0.62],
  [2050, 10, 0.2],
  [2900, 10, 0.1],
];

const n = Math.round(LENGTH * RATE);
const voice = new Float32Array(n);
const breath = new Float32Array(n);
for (const { t, hz, level } of BURSTS) {
  const from = Math.round(t * RATE);
  const long = 0.2;
  let phase = 0;
  let low = 0;
  for (let i = 0; i < long * RATE * 1.25; i++) {
    const u = i / (long * RATE);
    const at = from + i;
    if (at >= n) break;
    const h = Math.exp(-((u - 0.1) ** 2) / 0.012) + 0.1 * Math.exp(-3 * u);
    breath[at] += level * 0.55 * h * (2 * random() - 1);
    const on =
      Math.min(1, Math.max(0, (u - 0.16) / 0.1)) * Math.max(0, 1 - Math.max(0, u - 0.4) / 0.8) ** 2;
    const now = hz * (1.1 - 0.24 * u) * (1 + 0.02 * (random() - 0.5));
    phase += now / RATE;
    low += (0.5 * now) / RATE;
    // A pulse of the vocal cords, and one an octave below that rattles.
    const pulse = (p) => {
      const q = p % 1;
      return q < 0.62 ? Math.sin((Math.PI * q) / 0.62) ** 2 : -0.35 * (1 - (q - 0.62) / 0.38);
    };
    voice[at] += level * on * (pulse(phase) + 0.75 * pulse(low) - 0.35);
  }
}
const resonances = VOWEL.map(([hz, q, level]) => ({ f: biquad('band', hz, q, RATE), level }));
const chest = biquad('low', 210, 0.8, RATE);
const dry = new Float32Array(n);
for (let i = 0; i < n; i++) {
  const x = voice[i] + breath[i];
  let y = 0.5 * chest(voice[i]);
  for (const { f, level } of resonances) y += 3.2 * level * f(x);
  dry[i] = Math.tanh(1.5 * y);
}

/** A large hall: combs of different lengths that lose their brightness, then passes that scatter. */
function hall(input, stretch) {
  const out = new Float32Array(n);
  for (const ms of [50.3, 56.7, 61.1, 68.3, 72.9, 78.1]) {
    const delay = Math.round((ms * stretch * RATE) / 1000);
    const line = new Float32Array(delay);
    let dull = 0;
    for (let i = 0; i < n; i++) {
      const old = line[i % delay];
      dull += 0.32 * (old - dull);
      line[i % delay] = input[i] + 0.83 * dull;
      out[i] += old / 6;
    }
  }
  for (const ms of [12.1, 5.3, 2.7]) {
    const delay = Math.round((ms * stretch * RATE) / 1000);
    const line = new Float32Array(delay);
    for (let i = 0; i < n; i++) {
      const old = line[i % delay];
      const x = out[i] + 0.6 * old;
      line[i % delay] = x;
      out[i] = old - 0.6 * x;
    }
  }
  return out;
}
// Deep notes would fill the hall and drown the single bursts.
const thin = biquad('high', 160, 0.7, RATE);
const sent = dry.map((v) => thin(v));
const channels = [1, 1.07].map((stretch) => {
  const wet = hall(sent, stretch);
  return dry.map((v, i) => (v + 2 * wet[i]) * Math.min(1, (n - i) / (0.5 * RATE)));
});
const most = Math.max(...channels.map(peak));
for (const c of channels)
  c.forEach((v, i) => {
    c[i] = (0.89 * v) / most;
  });

const wav = join(tmpdir(), 'devil-laugh.wav');
writeWav(wav, channels, RATE);
const file = join(import.meta.dirname, '../public/geluid/duivel-lach.mp3');
execFileSync('ffmpeg', [
  '-v',
  'error',
  '-y',
  '-i',
  wav,
  '-c:a',
  'libmp3lame',
  '-b:a',
  '80k',
  '-map_metadata',
  '-1',
  file,
]);
rmSync(wav);
console.log(file);
