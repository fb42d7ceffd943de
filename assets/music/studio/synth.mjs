// Instruments made of numbers: basses, leads, carpets, bells. Everything works on loops: what rings
// past the end sounds on at the beginning.
import { rng } from '../../sound-tools.mjs';

export const RATE = 32000;
const TAU = 2 * Math.PI;

/** A sawtooth without the harmonics that would fold back; `phase` 0..1, `step` is phase per sample. */
function saw(phase, step) {
  let v = 2 * phase - 1;
  if (phase < step) {
    const t = phase / step;
    v -= 2 * t - t * t - 1;
  } else if (phase > 1 - step) {
    const t = (phase - 1) / step;
    v -= t * t + 2 * t + 1;
  }
  return v;
}
const pulse = (phase, step, width) => (saw(phase, step) - saw((phase + 1 - width) % 1, step)) * 0.8;
const triangle = (phase) => 1 - 4 * Math.abs(phase - 0.5);
const WAVES = { saw, pulse, triangle };

/** A resonant low-pass whose frequency may move freely; g = tan(pi f / rate). */
export function lowpass() {
  let a = 0;
  let b = 0;
  return (x, g, k) => {
    const v = (a + g * (x - b)) / (1 + g * (g + k));
    const out = b + g * v;
    a = 2 * v - a;
    b = 2 * out - b;
    return out;
  };
}

/**
 * A note of waves through a filter. Times in s; `open` is where the filter rests (Hz), `snap` how many
 * octaves it opens at the attack, `fall` how fast that fades, `hold` the level that stays.
 */
function waveNote(k, { hz, from, d, v }, chance) {
  const {
    count = 1,
    cents = 12,
    wave = 'saw',
    width = 0.5,
    sub = 0,
    open = 2000,
    snap = 0,
    fall = 0.2,
    edge = 0.9,
    attack = 0.005,
    decay = 0.3,
    hold = 0.7,
    release = 0.08,
    vibrato = 0,
    dirt = 0,
    glide = 0,
    wobble = 0,
    wobbleHz = 2,
  } = k;
  const n = Math.ceil((d + release * 4) * RATE);
  const out = new Float32Array(n);
  const shape = WAVES[wave];
  const phases = Array.from({ length: count }, () => chance());
  const tuned = phases.map((_, i) =>
    count === 1 ? 1 : 2 ** ((cents * ((2 * i) / (count - 1) - 1) + (chance() - 0.5) * 3) / 1200),
  );
  const filter = lowpass();
  // The one in the middle leads: the others make it wide, not vague.
  const middle = count % 2 && count > 1 ? (count - 1) / 2 : -1;
  const level = v / Math.sqrt(count + (middle < 0 ? 0 : 3));
  let subPhase = 0;
  let g = 0;
  let f = hz;
  for (let i = 0; i < n; i++) {
    const t = i / RATE;
    if (i % 16 === 0) {
      f = hz;
      if (glide && from) f = hz * (from / hz) ** Math.exp(-t / glide);
      if (vibrato)
        f *= 1 + vibrato * Math.min(1, Math.max(0, t - 0.18) * 4) * Math.sin(TAU * 5.3 * t);
      const sway = wobble ? wobble * Math.sin(TAU * wobbleHz * t - 1.2) : 0;
      const colour = open * (0.6 + 0.4 * v) * 2 ** (snap * Math.exp(-t / fall) + sway);
      g = Math.tan((Math.PI * Math.min(colour, RATE * 0.42)) / RATE);
    }
    const step = f / RATE;
    let x = 0;
    for (let s = 0; s < count; s++) {
      const p = step * tuned[s];
      phases[s] = (phases[s] + p) % 1;
      x += shape(phases[s], p, width) * (s === middle ? 2 : 1);
    }
    subPhase = (subPhase + step * (k.subOctave ? 0.5 : 1)) % 1;
    x = filter(x * level, g, 2 - 1.05 * edge) + sub * v * Math.sin(TAU * subPhase);
    if (dirt) x = Math.tanh(x * (1 + dirt));
    const rise = Math.min(1, t / attack);
    const stays = hold + (1 - hold) * Math.exp(-Math.max(0, t - attack) / decay);
    out[i] = x * rise * stays * (t > d ? Math.exp(-(t - d) / release) : 1);
  }
  return out;
}

/** A note of one sine that bends another: bells and electric pianos. */
function bellNote(k, { hz, d, v }, chance) {
  const { times = 3.5, deep = 2, fall = 0.3, decay = 0.9, release = 0.25, warm = 0 } = k;
  const n = Math.ceil((d + release * 4) * RATE);
  const start = chance();
  const off = 1 + (chance() - 0.5) * 0.002;
  return Float32Array.from({ length: n }, (_, i) => {
    const t = i / RATE;
    const bend = deep * v * Math.exp(-t / fall) * Math.sin(TAU * hz * times * t);
    const x =
      Math.sin(TAU * (hz * off * t + start) + bend) +
      warm * Math.sin(TAU * hz * t + 0.4 * Math.sin(TAU * hz * t));
    const gone = t > d ? Math.exp(-(t - d) / release) : 1;
    return x * v * Math.min(1, t / 0.002) * Math.exp(-t / decay) * gone;
  });
}

/** Ready-made sounds; a voice may change any of their numbers. */
const SOUNDS = {
  sub: { wave: 'triangle', sub: 0.9, open: 500, hold: 0.9, release: 0.05 },
  round: { count: 2, cents: 5, sub: 0.8, open: 320, snap: 2, fall: 0.09, release: 0.04 },
  growl: {
    count: 3,
    cents: 18,
    sub: 0.9,
    open: 360,
    snap: 1,
    fall: 0.35,
    hold: 1,
    dirt: 0.9,
    release: 0.05,
  },
  acid: {
    open: 420,
    snap: 2.6,
    fall: 0.12,
    edge: 1.65,
    hold: 0.6,
    dirt: 1,
    glide: 0.03,
    release: 0.03,
  },
  disco: {
    count: 2,
    cents: 7,
    sub: 0.5,
    open: 700,
    snap: 1.8,
    fall: 0.07,
    hold: 0.5,
    decay: 0.12,
    release: 0.03,
  },
  lead: {
    count: 5,
    cents: 14,
    open: 2800,
    snap: 1,
    fall: 0.25,
    hold: 0.8,
    release: 0.12,
    vibrato: 0.004,
  },
  square: {
    wave: 'pulse',
    width: 0.42,
    open: 2600,
    hold: 0.75,
    release: 0.08,
    vibrato: 0.005,
    glide: 0.015,
  },
  soft: {
    wave: 'triangle',
    count: 2,
    cents: 5,
    open: 3000,
    hold: 0.8,
    release: 0.15,
    vibrato: 0.005,
  },
  super: { count: 7, cents: 22, open: 3400, snap: 1, fall: 0.2, hold: 0.8, release: 0.14 },
  pad: { count: 5, cents: 14, open: 1100, attack: 0.3, release: 0.5, hold: 1 },
  stab: {
    count: 5,
    cents: 14,
    open: 1800,
    snap: 1.6,
    fall: 0.14,
    hold: 0.35,
    decay: 0.16,
    release: 0.08,
  },
  pluck: { open: 900, snap: 2.6, fall: 0.07, hold: 0, decay: 0.18, release: 0.1 },
  arp: {
    wave: 'pulse',
    width: 0.3,
    open: 1400,
    snap: 1.6,
    fall: 0.09,
    hold: 0.2,
    decay: 0.12,
    release: 0.06,
  },
  bell: { kind: 'bell' },
  glass: { kind: 'bell', times: 4, deep: 0.9, decay: 0.8 },
  tines: { kind: 'bell', times: 1, deep: 1.1, fall: 0.5, decay: 1.3, warm: 0.5 },
};

/** Lays a sound into a loop from a sample on. */
export function lay(loop, sound, at, level, once) {
  const n = loop.length;
  let p = ((at % n) + n) % n;
  for (let i = 0; i < sound.length; i++) {
    loop[p] += sound[i] * level;
    if (++p === n) {
      if (once) return;
      p = 0;
    }
  }
}

/** Plays a voice in stereo; `mono` keeps both sides alike. */
export function synthesise(voice, notes, n, { once, seed }) {
  const k = { ...SOUNDS[voice.synth], ...voice };
  if (!SOUNDS[voice.synth]) throw new Error(`unknown sound ${voice.synth}`);
  const make = k.kind === 'bell' ? bellNote : waveNote;
  const chance = rng(seed);
  const [L, R] = [new Float32Array(n), new Float32Array(n)];
  const mono = k.mono ?? (k.count ?? 1) < 3;
  let from;
  for (const note of notes) {
    const hz = 440 * 2 ** ((note.n - 69) / 12);
    const tone = { ...note, hz, from: note.slide ? hz * 2 ** (-note.slide / 12) : from };
    from = hz;
    const at = Math.round(note.t * RATE);
    const a = make(note.slide ? { ...k, glide: 0.05 } : k, tone, chance);
    lay(L, a, at, 1, once);
    lay(R, mono ? a : make(k, tone, chance), at, 1, once);
  }
  return [L, R];
}
