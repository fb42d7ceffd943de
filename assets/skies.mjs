// Makes the sky panoramas (public/skies/NAME.webp) and what the game knows of them
// (src/data/skies.json):
//   node assets/skies.mjs [name ...] [--width 1024] [--samples 1] [--grade] [--out FOLDER]
// Needs g++ and ffmpeg. A panorama of full width takes about a minute on four cores. --grade only
// develops the last traced light anew; --width and --out are for proofs.
import { execFileSync } from 'node:child_process';
import { existsSync, mkdirSync, readdirSync, readFileSync, statSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { parseArgs } from 'node:util';
import { SKIES } from './sky/table.mjs';

const ROOT = join(import.meta.dirname, '..');
const INDEX = join(ROOT, 'src/data/skies.json');
/** Where traced light is kept between runs. */
const CACHE = join(tmpdir(), 'sky-tracer');
/** Degrees below the horizon that a panorama reaches. */
const BELOW = 12;
const MAX_BYTES = 345_000;

const { values: v, positionals } = parseArgs({
  allowPositionals: true,
  options: {
    width: { type: 'string', default: '4096' },
    samples: { type: 'string', default: '3' },
    threads: { type: 'string', default: '4' },
    grade: { type: 'boolean', default: false },
    out: { type: 'string', default: join(ROOT, 'public/skies') },
  },
});
const width = Number(v.width);
const height = Math.floor((width * (90 + BELOW)) / 360);
const proof = width !== 4096;

/** The compiled tracer, made anew when its source has changed. */
function tracer() {
  const folder = join(import.meta.dirname, 'sky');
  const program = join(CACHE, 'tracer');
  const changed = Math.max(...readdirSync(folder).map((f) => statSync(join(folder, f)).mtimeMs));
  if (!existsSync(program) || statSync(program).mtimeMs < changed) {
    const how = '-O3 -march=native -ffast-math -pthread -std=c++17'.split(' ');
    execFileSync('g++', [...how, join(folder, 'tracer.cpp'), '-o', program]);
  }
  return program;
}

/** `{ sun: [1, 2, 3], a: { base: 5 } }` becomes `sunr=1 sung=2 sunb=3 a.on=1 a.base=5`. */
function flags(record, before = '') {
  return Object.entries(record).flatMap(([key, value]) => {
    if (Array.isArray(value)) return value.map((x, i) => `${before}${key}${'rgb'[i]}=${x}`);
    if (typeof value === 'object') return [`${key}.on=1`, ...flags(value, `${key}.`)];
    return `${before}${key}=${value}`;
  });
}

function trace(name, sky) {
  const file = join(CACHE, `${name}-${width}.f32`);
  if (!v.grade || !existsSync(file)) {
    const [x, y, z] = sky.toSun;
    const size = [`width=${width}`, `height=${height}`, `below=${BELOW}`];
    const work = [`samples=${v.samples}`, `threads=${v.threads}`];
    const sun = [`sunx=${x}`, `suny=${y}`, `sunz=${z}`];
    execFileSync(tracer(), [file, ...size, ...work, ...sun, ...flags(sky.light)]);
  }
  const bytes = readFileSync(file);
  return new Float32Array(bytes.buffer, bytes.byteOffset, bytes.length / 4);
}

/** Film: light of any strength to 0..1, with a soft shoulder and a little toe. */
const film = (x) => (x * (2.51 * x + 0.03)) / (x * (2.43 * x + 0.59) + 0.14);
const encode = (x) => (x <= 0.0031308 ? 12.92 * x : 1.055 * x ** (1 / 2.4) - 0.055);
const clamp = (x) => Math.min(1, Math.max(0, x));

/** Develops traced light into a picture of bytes. */
function develop(light, { exposure = 1, tone = [1, 1, 1], colour = 1, deepen = 1 }) {
  const out = Buffer.alloc(light.length);
  for (let k = 0; k < light.length; k += 3) {
    const c = [0, 1, 2].map((i) => clamp(film(Math.max(0, light[k + i]) * exposure * tone[i])));
    const grey = 0.25 * c[0] + 0.65 * c[1] + 0.1 * c[2];
    for (let i = 0; i < 3; i++)
      out[k + i] = Math.round(255 * encode(clamp(grey + (c[i] - grey) * colour)) ** deepen);
  }
  return out;
}

/** Lifts fine detail, since the game shows the sky enlarged. Left and right stay one picture. */
function sharpen(pixels, strength = 0.55) {
  const light = new Float32Array(width * height);
  for (let k = 0; k < light.length; k++)
    light[k] = 0.25 * pixels[3 * k] + 0.65 * pixels[3 * k + 1] + 0.1 * pixels[3 * k + 2];
  const out = Buffer.alloc(pixels.length);
  for (let y = 0, k = 0; y < height; y++) {
    const rows = [Math.max(0, y - 1), y, Math.min(height - 1, y + 1)].map((r) => r * width);
    for (let x = 0; x < width; x++, k++) {
      let around = 0;
      for (const row of rows)
        around +=
          light[row + ((x + width - 1) % width)] + light[row + x] + light[row + ((x + 1) % width)];
      const more = strength * (light[k] - around / 9) * 1.5;
      for (let c = 3 * k; c < 3 * k + 3; c++)
        out[c] = Math.min(255, Math.max(0, Math.round(pixels[c] + more)));
    }
  }
  return out;
}

/** As good a picture as fits. */
function pack(pixels, file) {
  const raw = `-f rawvideo -pix_fmt rgb24 -s ${width}x${height} -i -`;
  const webp = '-c:v libwebp -preset photo -compression_level 6';
  for (let quality = 92; ; quality -= 3) {
    const orders = `-v error -y ${raw} ${webp} -quality ${quality}`.split(' ');
    execFileSync('ffmpeg', [...orders, file], { input: pixels });
    const { size } = statSync(file);
    if (size <= MAX_BYTES || quality < 15) return { size, quality };
  }
}

/** The middle colour (0..1) of the rows between two heights above the horizon (degrees). */
function middle(pixels, low, high) {
  const row = (degrees) => Math.round(((90 - degrees) / (90 + BELOW)) * height);
  const part = pixels.subarray(row(high) * width * 3, row(low) * width * 3);
  return [0, 1, 2].map((c) => {
    const count = new Uint32Array(256);
    for (let k = c; k < part.length; k += 3) count[part[k]]++;
    let left = part.length / 6;
    const level = count.findIndex((n) => (left -= n) <= 0);
    return Number((level / 255).toFixed(3));
  });
}

mkdirSync(CACHE, { recursive: true });
mkdirSync(v.out, { recursive: true });
const index = existsSync(INDEX) ? JSON.parse(readFileSync(INDEX, 'utf8')) : {};
for (const [name, sky] of Object.entries(SKIES)) {
  if (positionals.length > 0 && !positionals.includes(name)) continue;
  const start = Date.now();
  const pixels = develop(trace(name, sky), sky.film);
  const { size, quality } = pack(sharpen(pixels), join(v.out, `${name}.webp`));
  const [x, y, z] = sky.toSun;
  const round = (n, digits) => Number(n.toFixed(digits));
  const entry = {
    zonU: round(Math.atan2(z, x) / (2 * Math.PI) + 0.5, 4),
    zonEl: sky.sunless ? 0 : round((Math.atan2(y, Math.hypot(x, z)) * 180) / Math.PI, 1),
    onder: BELOW,
    hor: middle(pixels, -2, 1),
    mid: middle(pixels, 10, 20),
    top: middle(pixels, 50, 90),
    ...(sky.night ? { nacht: 1 } : {}),
  };
  if (!proof) index[name] = entry;
  const took = Math.round((Date.now() - start) / 1000);
  console.log(name, `${Math.round(size / 1000)} kB at ${quality}, ${took} s`, entry.hor.join(' '));
}
if (!proof) {
  const sorted = Object.keys(SKIES).filter((name) => index[name]);
  const text = JSON.stringify(
    Object.fromEntries(sorted.map((name) => [name, index[name]])),
    null,
    2,
  );
  // Colours stay on one line.
  writeFileSync(
    INDEX,
    `${text.replace(/\[[^\]]*\]/g, (list) => JSON.stringify(JSON.parse(list)).replaceAll(',', ', '))}\n`,
  );
}
