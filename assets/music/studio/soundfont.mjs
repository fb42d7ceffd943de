// Lets a player of Debian's General MIDI sounds play a voice: notes in, stereo sound out. Each voice
// is played alone and without effects, so that it can be mixed like a recording.
import { execFile } from 'node:child_process';
import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { promisify } from 'node:util';
import { rng } from '../../sound-tools.mjs';
import { RATE } from './synth.mjs';

const run = promisify(execFile);
const SOUNDS = process.env.SOUNDFONT ?? '/usr/share/sounds/sf2/FluidR3_GM.sf2';
/** MIDI time steps in a second. */
const STEPS = 1920;
/** The player starts this long before the first beat (s). */
export const BEFORE = 0.06;
/** How long the last notes may ring (s). */
export const RING = 5;

/** The instruments by name, with their numbers in the General MIDI list. */
const PATCHES = Object.fromEntries(
  `
  piano 0 brightpiano 1 honkytonk 3 rhodes 4 epiano 5 harpsichord 6 clavinet 7 celesta 8
  glockenspiel 9 musicbox 10 vibraphone 11 marimba 12 xylophone 13 bells 14 dulcimer 15 organ 16
  percorgan 17 rockorgan 18 churchorgan 19 reedorgan 20 accordion 21 harmonica 22 bandoneon 23
  nylon 24 steel 25 jazzguitar 26 clean 27 muted 28 overdrive 29 distortion 30 upright 32
  finger 33 pick 34 fretless 35 slap 36 slap2 37 violin 40 viola 41 cello 42 contrabass 43
  tremolo 44 pizzicato 45 harp 46 timpani 47 strings 48 slowstrings 49 choir 52 voice 53
  orchhit 55 trumpet 56 trombone 57 tuba 58 mutetrumpet 59 horn 60 brass 61 sopranosax 64
  altosax 65 tenorsax 66 baritonesax 67 oboe 68 englishhorn 69 bassoon 70 clarinet 71 piccolo 72
  flute 73 recorder 74 panflute 75 shakuhachi 77 whistle 78 ocarina 79 sitar 104 banjo 105
  shamisen 106 koto 107 kalimba 108 bagpipe 109 fiddle 110 shanai 111 steeldrum 114
  `
    .match(/[a-z]+\d? \d+/g)
    .map((pair) => pair.split(' '))
    .map(([name, number]) => [name, Number(number)]),
);

/** Instruments that one blows or bows: their notes swell and tremble while they last. */
const SUNG = new Set(
  `violin viola cello fiddle strings slowstrings choir trumpet trombone horn brass sopranosax altosax
  tenorsax baritonesax oboe englishhorn clarinet piccolo flute recorder panflute shakuhachi whistle ocarina
  shanai bandoneon accordion harmonica`.split(/\s+/),
);

/**
 * Many recordings of bowed and blown notes swell so slowly that a quick tune comes late and blurred:
 * so many samples of their beginning are left out.
 */
const SKIP = {
  violin: 3200,
  fiddle: 3200,
  cello: 5000,
  tremolo: 3000,
  strings: 2400,
  choir: 4000,
  voice: 2000,
  trombone: 1300,
  horn: 1800,
  brass: 900,
  piccolo: 2800,
  flute: 2600,
  recorder: 1400,
  panflute: 2000,
  shakuhachi: 2400,
  whistle: 2600,
  accordion: 1500,
  harmonica: 900,
  clarinet: 1600,
  bassoon: 900,
  tuba: 900,
  altosax: 500,
  tenorsax: 500,
};
/** Low plucked strings sound late by this much (s): they are played earlier. */
const early = (patch, note) => (patch === 'pizzicato' && note < 73 ? 0.055 : 0);

/** Some recordings of the choir are flat: from a note on, how much (semitones). */
const FLAT = {
  choir: { 0: 0.24, 59: 0, 61: 0.36, 65: 0.04, 73: 0.24, 77: 0.05 },
  whistle: { 0: -0.1 },
};
const flatness = (patch, note) =>
  Object.entries(FLAT[patch] ?? {}).reduce((by, [from, x]) => (note >= from ? x : by), 0);

const varLength = (x) => {
  const out = [x & 127];
  for (let v = x >> 7; v > 0; v >>= 7) out.unshift((v & 127) | 128);
  return out;
};

function midiFile(events) {
  const bytes = [];
  let now = 0;
  for (const [t, data] of events.sort((a, b) => a[0] - b[0] || a[2] - b[2])) {
    const at = Math.max(now, Math.round(t * STEPS));
    bytes.push(...varLength(at - now), ...data);
    now = at;
  }
  bytes.push(0, 0xff, 0x2f, 0);
  const head = Buffer.from('MThd\0\0\0\x06\0\0\0\x01\0\0MTrk\0\0\0\0', 'latin1');
  head.writeUInt16BE(STEPS / 2, 12);
  head.writeUInt32BE(bytes.length, 18);
  return Buffer.concat([head, Buffer.from(bytes)]);
}

/** One round of playing as events [time, bytes, order]. Small differences keep it human. */
function perform(notes, { patch, loose = 0.005, bend = 0, sing }, chance) {
  const program = PATCHES[patch];
  if (program === undefined) throw new Error(`unknown instrument ${patch}`);
  const events = [
    [0, [0xc0, program], 1],
    [0, [0xb0, 7, 110], 2],
    [0, [0xb0, 11, 127], 2],
  ];
  // Two settings of the sound itself: where its recording begins, and a short rise so that it doesn't click.
  if (SKIP[patch])
    for (const [setting, by] of [
      [0, SKIP[patch]],
      [34, 1800],
    ])
      for (const [controller, value] of [
        [99, 120],
        [98, setting],
        [38, (8192 + by) & 127],
        [6, (8192 + by) >> 7],
      ])
        events.push([0, [0xb0, controller, value], 1.5]);
  const wheel = (t, semitones) => {
    const v = Math.max(0, Math.min(16383, Math.round(8192 + (semitones + bend) * 4096)));
    events.push([t, [0xe0, v & 127, v >> 7], 2]);
  };
  wheel(0, 0);
  const sounding = new Map();
  if (FLAT[patch])
    for (const t of new Set(notes.map((n) => n.t))) {
      const chord = notes.filter((n) => n.t === t);
      wheel(BEFORE + t - 0.02, chord.reduce((x, n) => x + flatness(patch, n.n), 0) / chord.length);
    }
  for (const note of notes) {
    const sway = (chance() + chance() - 1) * loose;
    const t = Math.max(0.005, BEFORE + note.t + sway - early(patch, note.n));
    const end = BEFORE + note.t + note.d;
    const v = Math.max(8, Math.min(127, Math.round(note.v * 127 * (0.96 + 0.08 * chance()))));
    events.push([t, [0x90, note.n, v], 4]);
    // A string that is struck again must not be damped by the end of its last note.
    const before = sounding.get(note.n);
    if (before && before[0] > t - 0.004) before[0] = t - 0.004;
    const stop = [Math.max(t + 0.03, end), [0x80, note.n, 0], 3];
    sounding.set(note.n, stop);
    events.push(stop);
    if (note.slide) {
      for (let i = 0; i <= 8; i++) wheel(t + i * 0.011, -note.slide * (1 - i / 8) ** 1.5);
    }
    if (sing && note.tune) {
      const long = end - t;
      events.push([t - 0.001, [0xb0, 1, 0], 2]);
      events.push([t - 0.001, [0xb0, 11, long > 0.6 ? 108 : 122], 2]);
      if (long > 0.45)
        for (let i = 1; i <= 8; i++) {
          const x = i / 8;
          events.push([t + long * x * 0.9, [0xb0, 1, Math.round(52 * x)], 2]);
          const swell = 108 + 19 * Math.sin(Math.PI * Math.min(1, x * 0.8));
          if (long > 0.6) events.push([t + long * x * 0.9, [0xb0, 11, Math.round(swell)], 2]);
        }
    }
  }
  return events;
}

/** Plays MIDI events for so many seconds; gives left and right. */
export async function playMidi(events, seconds) {
  const folder = mkdtempSync(join(tmpdir(), 'band-'));
  try {
    const [mid, raw] = [join(folder, 'a.mid'), join(folder, 'a.raw')];
    writeFileSync(mid, midiFile([...events, [seconds + 0.3, [0xb0, 3, 0], 9]]));
    const options = ['-ni', '-q', '-R', '0', '-C', '0', '-g', '0.6', '-r', String(RATE)];
    const format = ['-T', 'raw', '-O', 'float', '-o', 'synth.dynamic-sample-loading=1'];
    const more = ['-o', 'synth.polyphony=512', '-F', raw];
    await run('fluidsynth', [...options, ...format, ...more, SOUNDS, mid]);
    const data = readFileSync(raw);
    const all = new Float32Array(data.buffer, data.byteOffset, data.length >> 2);
    const n = Math.round(seconds * RATE);
    const [L, R] = [new Float32Array(n), new Float32Array(n)];
    const skip = Math.round(BEFORE * RATE);
    for (let i = 0; i < n && 2 * (i + skip) + 1 < all.length; i++) {
      L[i] = all[2 * (i + skip)];
      R[i] = all[2 * (i + skip) + 1];
    }
    return [L, R];
  } finally {
    rmSync(folder, { recursive: true });
  }
}

/** Folds what rings past the end of a loop onto its beginning. */
export function wrap(sound, n) {
  const out = sound.slice(0, n);
  for (let i = n; i < sound.length; i++) out[i % n] += sound[i];
  return out;
}

/**
 * A voice as sound of n samples. `wide` lets two players play it, one on each side.
 */
export async function playVoice(voice, notes, n, { once, seed }) {
  const chance = rng(seed);
  const seconds = n / RATE + (once ? 0 : RING);
  const sing = voice.sing ?? (SUNG.has(voice.patch) || voice.amp > 6);
  const round = async (bend) => {
    const [L, R] = await playMidi(perform(notes, { ...voice, sing, bend }, chance), seconds);
    return once ? [L, R] : [wrap(L, n), wrap(R, n)];
  };
  if (!voice.wide) return round(voice.bend ?? 0);
  const [a, b] = [await round(0.03), await round(-0.03)];
  return [a[0].map((x, i) => (x + a[1][i]) / 2), b[0].map((x, i) => (x + b[1][i]) / 2)];
}
