// The drummer: an acoustic kit with several takes of each drum, the hand drums of the General MIDI
// sounds, and electronic ones made of numbers. No two strokes sound quite alike.
import { execFileSync } from 'node:child_process';
import { biquad, rng } from '../../sound-tools.mjs';
import { BEFORE, playMidi } from './soundfont.mjs';
import { lay, lowpass, RATE } from './synth.mjs';

/**
 * Folder from which `record` reads its FLAC files; the environment variable DRUMKIT puts another
 * kit in its place.
 */
const KIT = process.env.DRUMKIT ?? '/usr/share/hydrogen/data/drumkits/ColomboAcousticDrumkit';
const TAU = 2 * Math.PI;

/** Takes from soft to hard. */
const RECORDED = {
  kick: [
    'bassdrum-4mics-br-stereo-soft2',
    'bassdrum-4mics-br-stereo-soft4',
    'bassdrum-4mics-br-stereo-normal3',
  ],
  snare: [
    'snare-opaque-normal-mic-normal_shot2',
    'snare-opaque-normal-mic-normal_shot3',
    'snare-opaque-normal-mic-rimshot7',
    'snare-opaque-normal-mic-rimshot6',
    'snare-opaque-normal-mic-rimshot2',
  ],
  rim: ['stick-rim-9'],
  hat: ['hihat-closed-6', 'hihat-closed-1', 'hihat-closed-4'],
  half: ['hihat-semi-open-2', 'hihat-semi-open-1'],
  open: ['hihat-open-5', 'hihat-open-4'],
  ride: ['crash20i__ride4', 'crash16i__ride2'],
  bell: ['crash20i__ride-cup1'],
  crash: ['crash16i__crash1'],
  tomh: ['tom-hi-1'],
  tomm: ['tom-mid-1'],
  toml: ['tom-low-1'],
};

/** Notes of the General MIDI drum channel, and the kit (preset) they are taken from. */
const HAND = {
  clap: [39],
  tambourine: [54],
  cowbell: [56],
  vibraslap: [58],
  bongoh: [60],
  bongol: [61],
  congam: [62],
  congah: [63],
  congal: [64],
  timbaleh: [65],
  timbalel: [66],
  agogoh: [67],
  agogol: [68],
  cabasa: [69],
  maracas: [70],
  whistle: [71],
  whistlelong: [72],
  guiro: [73],
  guirolong: [74],
  claves: [75],
  blockh: [76],
  blockl: [77],
  cuicam: [78],
  cuica: [79],
  triangle: [81],
  trianglemute: [80],
  shaker: [82],
  castanets: [85],
  surdom: [86],
  surdo: [87],
  bigdrum: [36, 48],
  march: [38, 48],
  cymbals: [59, 48],
  kick808: [36, 25],
  snare808: [38, 25],
  hat808: [42, 25],
  open808: [46, 25],
  cowbell808: [56, 25],
  brush: [38, 40],
  sweep: [40, 40],
};

/**
 * Calls `f` once for each sample, in order of time. The recipes rely on this, because their phase,
 * noise and filters carry state from one sample to the next.
 */
const sound = (seconds, f) =>
  Float32Array.from({ length: Math.round(seconds * RATE) }, (_, i) => f(i / RATE));
/**
 * Gives a source that draws one number from −1 to 1 per call and sends it through the filters in
 * turn. Filters remember, so each take builds its own.
 */
const noise =
  (chance, ...filters) =>
  () =>
    filters.reduce((x, f) => f(x), chance() * 2 - 1);
/**
 * A sine that slides from `from` to `to` Hz. `ekick` starts at 210 Hz and after 0.022 s is at 47 +
 * 163 × 0.37, about 107 Hz. It stops after five decays, when less than 1 % is left.
 */
const thump = (from, to, drop, decay, click = 0) => {
  let phase = 0;
  return sound(decay * 5, (t) => {
    // The phase counts turns and is summed sample by sample, so the wave stays unbroken while its
    // pitch falls.
    phase += (to + (from - to) * Math.exp(-t / drop)) / RATE;
    return (
      Math.tanh(1.6 * Math.sin(TAU * phase) * Math.exp(-t / decay)) + click * Math.exp(-t / 0.0015)
    );
  });
};

const MADE = {
  ekick: () => thump(210, 47, 0.022, 0.13, 0.35),
  boom: () => thump(130, 41, 0.035, 0.42, 0.12),
  // The term with 3.2 bends the pitch: its slope at the start is 3.2 / 0.02 = 160, so the tone
  // begins near 342 Hz and settles at 182.
  esnare(chance) {
    const hiss = noise(chance, biquad('high', 900, 0.7, RATE), biquad('peak', 3200, 0.8, RATE, 5));
    return sound(
      0.4,
      (t) =>
        0.75 * Math.sin(TAU * (182 * t + 3.2 * (1 - Math.exp(-t / 0.02)))) * Math.exp(-t / 0.06) +
        0.6 * hiss() * (Math.exp(-t / 0.075) + 0.25 * Math.exp(-t / 0.2)),
    );
  },
  eclap(chance) {
    const hiss = noise(chance, biquad('band', 1500, 0.9, RATE), biquad('high', 600, 0.7, RATE));
    // `t % 0.01` starts the decay anew at 0, 10 and 20 ms, which gives three short claps; from 30
    // ms on one longer tail follows.
    return sound(
      0.35,
      (t) =>
        2.4 * hiss() * (t < 0.03 ? Math.exp(-(t % 0.01) / 0.004) : Math.exp(-(t - 0.03) / 0.07)),
    );
  },
  ehat(chance) {
    const hiss = noise(chance, biquad('high', 7500, 0.8, RATE), biquad('high', 6500, 0.7, RATE));
    return sound(0.12, (t) => hiss() * Math.exp(-t / 0.018));
  },
  eopen(chance) {
    const hiss = noise(chance, biquad('high', 6800, 0.8, RATE), biquad('high', 6000, 0.7, RATE));
    return sound(0.45, (t) => hiss() * Math.exp(-t / 0.09));
  },
  /** noise that climbs toward the next part, two seconds long */
  rise(chance) {
    const f = lowpass();
    return sound(2, (t) => {
      const x = chance() * 2 - 1;
      // The cutoff climbs from 500 Hz to 8900 Hz over the two seconds.
      const low = f(x, Math.tan((Math.PI * (500 + 4200 * t)) / RATE), 0.9);
      // Grows with the square of time; the last factor closes it within the final sixtieth of a
      // second, so that the end doesn't click.
      return (x * 0.2 + low) * (t / 2) ** 2 * Math.min(1, (2 - t) * 60);
    });
  },
  /** a heavy stroke that falls away: the mark of a turn */
  impact(chance) {
    const f = lowpass();
    const deep = thump(95, 30, 0.09, 0.5, 0.2);
    return sound(2.4, (t) => {
      const low = f(
        chance() * 2 - 1,
        Math.tan((Math.PI * (180 + 6000 * Math.exp(-t / 0.16))) / RATE),
        1.2,
      );
      // `t` is an index divided by RATE, and rounding gets that index back even if the division
      // was not exact.
      return (deep[Math.round(t * RATE)] ?? 0) + 0.7 * low * Math.exp(-t / 0.45);
    });
  },
};

/** Loudness (peak, dB), place from left to right, share of the room. */
const PLACE = {
  kick: [-5, 0, 0.02],
  snare: [-5.5, 0.04, 0.2],
  rim: [-11, 0.1, 0.25],
  hat: [-19, 0.3, 0.05],
  half: [-17, 0.3, 0.06],
  open: [-16.5, 0.3, 0.08],
  ride: [-17, -0.35, 0.1],
  bell: [-17, -0.35, 0.1],
  crash: [-12, -0.25, 0.15],
  tomh: [-8, 0.3, 0.2],
  tomm: [-8, 0, 0.2],
  toml: [-7, -0.3, 0.2],
  ekick: [-4.5, 0, 0],
  boom: [-4.5, 0, 0],
  esnare: [-7, 0, 0.18],
  eclap: [-9.5, 0.05, 0.22],
  ehat: [-18, 0.2, 0],
  eopen: [-17, -0.2, 0.04],
  rise: [-15, 0, 0.3],
  impact: [-5, 0, 0.3],
  clap: [-10, 0.05, 0.25],
  tambourine: [-16, -0.3, 0.15],
  cowbell: [-17, 0.35, 0.1],
  shaker: [-20, -0.4, 0.05],
  maracas: [-20, -0.4, 0.05],
  cabasa: [-18, -0.35, 0.05],
  triangle: [-21, 0.45, 0.2],
  trianglemute: [-21, 0.45, 0.1],
  surdo: [-6, -0.1, 0.1],
  surdom: [-9, -0.1, 0.1],
  bigdrum: [-6, 0, 0.25],
  march: [-9, 0.1, 0.25],
  kick808: [-4.5, 0, 0],
  snare808: [-8, 0, 0.15],
  hat808: [-19, 0.2, 0],
  open808: [-18, 0.2, 0.03],
  cymbals: [-13, -0.2, 0.3],
  guiro: [-17, 0.4, 0.1],
  guirolong: [-17, 0.4, 0.1],
  claves: [-16, 0.4, 0.25],
};

function record(file) {
  // ffmpeg writes bare 32-bit floats to its output, two channels at RATE. The buffer is raised to
  // 256 MiB because Node's default is far too small for sound; a failing ffmpeg throws.
  const raw = execFileSync(
    'ffmpeg',
    [
      '-v',
      'error',
      '-i',
      `${KIT}/${file}.flac`,
      '-f',
      'f32le',
      '-ac',
      '2',
      '-ar',
      String(RATE),
      '-',
    ],
    { maxBuffer: 1 << 28 },
  );
  // Four bytes make a float, and left and right alternate: sample 5 lies at 10 and 11.
  const all = new Float32Array(raw.buffer, raw.byteOffset, raw.length >> 2);
  return [0, 1].map((c) =>
    Float32Array.from({ length: all.length >> 1 }, (_, i) => all[2 * i + c]),
  );
}

/**
 * Plays three strokes of rising strength in one go, three seconds apart, and cuts them into takes
 * from soft to hard, the order `beat` expects.
 */
async function handTakes([note, kit = 0]) {
  const gap = 3;
  // 0xc9 picks the kit on the drum channel and must come before the strokes, which are sent with
  // 0x99.
  const events = [[0, [0xc9, kit], 0]];
  for (const [i, v] of [64, 92, 120].entries()) events.push([BEFORE + i * gap, [0x99, note, v], 1]);
  const [L, R] = await playMidi(events, 3 * gap);
  // The last 400 samples of each stretch are left out, to keep clear of the next stroke.
  return [0, 1, 2].map((i) =>
    [L, R].map((s) => s.slice(i * gap * RATE, (i + 1) * gap * RATE - 400)),
  );
}

/** Cuts silence at both ends and brings the highest peak to 1. */
function tidy([L, R]) {
  // Not zero, so that a silent take doesn't divide by zero. Both sides share one peak, which keeps
  // their balance.
  let top = 1e-9;
  for (let i = 0; i < L.length; i++) top = Math.max(top, Math.abs(L[i]), Math.abs(R[i]));
  const loud = (i) => Math.max(Math.abs(L[i]), Math.abs(R[i])) / top;
  let a = 0;
  // The start is cut at 2 % of the peak but the end only at 0.2 %, so the ring survives. Eight
  // samples before the start stay, to keep the attack whole.
  while (a < L.length && loud(a) < 0.02) a++;
  let b = L.length - 1;
  while (b > a && loud(b) < 0.002) b--;
  return [L, R].map((s) => s.slice(Math.max(0, a - 8), b).map((x) => x / top));
}

/** How much body skins and shells get: their first peak is held back. */
const THICK = {
  kick: 2.4,
  snare: 2.6,
  tomh: 2,
  tomm: 2,
  toml: 2,
  esnare: 1.8,
  eclap: 1.8,
  boom: 1,
  clap: 2,
  bongoh: 2.6,
  bongol: 2.6,
};
/**
 * Expects peaks of 1, as `tidy` leaves them: 1 stays 1 while less is lifted. With 2.4, a sample of
 * 0.5 becomes about 0.85.
 */
const thicken = (sides, by) => sides.map((s) => s.map((x) => Math.tanh(x * by) / Math.tanh(by)));

/**
 * Finished takes by drum name, kept as long as the program runs. Seed and tuning aren't in the
 * key, so they may only act after this point.
 */
const known = new Map();

async function takes(name) {
  if (RECORDED[name]) return RECORDED[name].map((f) => tidy(record(f)));
  if (HAND[name]) return (await handTakes(HAND[name])).map(tidy);
  // A name that ends in `once` uses the recipe without that ending, but is stored under its full
  // name.
  const make = MADE[name.replace(/once$/, '')];
  if (!make) throw new Error(`unknown drum ${name}`);
  // The seed depends on the name alone, so every run makes the same takes. The three share one row
  // of chance, so their noise differs.
  const chance = rng(name.length * 77);
  return [0, 1, 2].map(() => make(chance)).map((s) => tidy([s, s]));
}

/** A take at another speed. */
function faster([L, R], by) {
  // Stops early enough that `s[k + 1]` exists: 1000 samples at double speed give 499, the last
  // read at 996.
  const n = Math.floor((L.length - 2) / by);
  return [L, R].map((s) =>
    Float32Array.from({ length: n }, (_, i) => {
      const x = i * by;
      const k = Math.floor(x);
      return s[k] + (s[k + 1] - s[k]) * (x - k);
    }),
  );
}

/** Plays one drum into a loop; `tune` makes it higher or lower (semitones). */
export async function beat(name, hits, n, { once, seed, tune = 0 }) {
  if (!known.has(name))
    known.set(
      name,
      (await takes(name)).map((take) => thicken(take, THICK[name] ?? 1.6)),
    );
  const all = known.get(name);
  // All choices below draw from this one row, so the same seed and hits give the same strokes. One
  // draw more or less changes all that follow.
  const chance = rng(seed);
  const [L, R] = [new Float32Array(n), new Float32Array(n)];
  // A drum without a place gets one from its seed, between −0.4 and 0.4.
  const [db, pan, room] = PLACE[name] ?? [-13, ((seed * 37) % 9) / 10 - 0.4, 0.15];
  const soft = RECORDED[name] !== undefined;
  let last = -1;
  for (const [t, hard] of hits) {
    // Strength picks the take, with some chance. Of three takes, 0.5 gives 1.18 to 1.88, so the
    // middle one; 0.3 gives 0.63 to 1.33, so the first or the middle one.
    let k = Math.min(
      all.length - 1,
      Math.max(0, Math.floor(hard * all.length * 0.92 + chance() * 0.7 - 0.2)),
    );
    // A take that would sound twice in a row mostly yields to its neighbour: the softer one, or
    // the second if it was the first.
    if (k === last && all.length > 2 && chance() < 0.6) k = k > 0 ? k - 1 : 1;
    last = k;
    // Besides `tune`, each stroke strays up to 0.175 semitone either way.
    const take = faster(all[k], 2 ** ((tune + (chance() - 0.5) * 0.35) / 12));
    const level = hard ** (soft ? 1.3 : 1.15) * (0.92 + 0.16 * chance());
    // Up to 2 ms early or late. In a piece that plays once, nothing may begin before zero.
    const at = Math.round((t + (chance() - 0.5) * 0.004) * RATE);
    lay(L, take[0], once ? Math.max(0, at) : at, level, once);
    lay(R, take[1], once ? Math.max(0, at) : at, level, once);
  }
  // `db`, `pan` and `room` are handed over, not yet applied to the sound; `play` does that.
  return { sound: [L, R], db, pan, room };
}
