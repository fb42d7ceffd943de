/** The opening film's music when its recording can't be had: the same moments, played by voices. */
import type { Mixer } from './mixer';
import { type GlidingTone, glidingTone, type Hiss, hiss } from './voices';

/** The beat under the title: an eighth (s), from when on, and how many. */
const EIGHTH = 60 / 128 / 2;
const BEAT = { from: 7, count: 34 };
const BASS = [55, 55, 43.65, 49];
const ARPEGGIO = [440, 523.3, 659.3, 880, 659.3, 523.3];
/** A car rushes by: when, and how high it sounds (Hz). */
const PASSES = [
  [2.35, 190],
  [2.75, 150],
  [3.1, 120],
  [8.2, 170],
  [8.5, 140],
  [8.8, 120],
] as const;
/** Chords: when, their notes (Hz), how long, how loud, how bright (Hz). */
const CHORDS = [
  [6.1, [220, 261.6, 329.6], 1.4, 0.4, 2600],
  [7, [174.6, 220, 261.6, 349.2], 1.8, 0.5, 3600],
  [10.4, [220, 277.2, 329.6, 440], 2.6, 0.5, 4000],
] as const;
/** Noise that opens or closes: when, from and to where (Hz), how long, how loud. */
const AIR: readonly (readonly [number, BiquadFilterType, number, number, number, number])[] = [
  [0.2, 'highpass', 200, 7000, 4.3, 0.12],
  [4.6, 'lowpass', 9000, 120, 2.2, 0.6],
  [4.62, 'bandpass', 300, 5000, 1.2, 0.3],
  [5.8, 'highpass', 3000, 9000, 0.3, 0.15],
  [6.1, 'lowpass', 6000, 300, 1.4, 0.35],
  [7, 'lowpass', 9000, 300, 1.8, 0.45],
  [10.4, 'lowpass', 9000, 200, 2.4, 0.35],
];
const DRUMS = [4.6, 6.1, 7, 10.4];

/** Thinning noise: what a large hall makes of a click. */
function hall({ ctx }: Mixer, out: AudioNode): AudioNode {
  const long = Math.round(2.6 * ctx.sampleRate);
  const echo = ctx.createBuffer(2, long, ctx.sampleRate);
  for (const c of [0, 1]) {
    const data = echo.getChannelData(c);
    for (let i = 0; i < long; i++) data[i] = (2 * Math.random() - 1) * (1 - i / long) ** 3;
  }
  const room = ctx.createConvolver();
  room.buffer = echo;
  const back = ctx.createGain();
  back.gain.value = 0.35;
  const wet = ctx.createGain();
  wet.connect(out);
  wet.connect(room).connect(back).connect(out);
  return wet;
}

/** Places the whole piece on the audio clock, from a time on. */
export function playOpeningScore(m: Mixer, out: GainNode, begin: number): void {
  const wet = hall(m, out);
  const sing = (t: number, voice: GlidingTone, toward: AudioNode = wet): void =>
    glidingTone(m, toward, begin + t, voice);
  const blow = (t: number, noise: Hiss, toward: AudioNode = wet): void =>
    hiss(m, toward, begin + t, noise);
  const drum = (t: number, level: number, deep = false): void => {
    const low = deep ? { from: 120, to: 28, long: 1.4 } : { from: 150, to: 42, long: 0.38 };
    sing(t, { ...low, rise: 0.004, level }, out);
  };

  sing(0, { from: 55, to: 55, rise: 3, long: 4.65, level: 0.16, wave: 'sawtooth', dull: 600 });
  sing(3.3, { from: 48, to: 140, rise: 1.2, long: 1.4, level: 0.2, wave: 'sawtooth', dull: 700 });
  for (const [t, kind, from, to, long, level] of AIR) blow(t, { kind, from, to, long, level });
  for (const t of DRUMS) {
    drum(t, 1, true);
    drum(t, 0.8);
  }
  for (const [t, hz] of PASSES) {
    const voice = { rise: 0.68, long: 1.5, level: 0.18, wave: 'sawtooth', dull: 1400 } as const;
    sing(t - 0.7, { from: 1.25 * hz, to: 0.62 * hz, ...voice });
    blow(t - 0.15, { kind: 'bandpass', from: 500, to: 3500, long: 0.7, level: 0.22 });
  }
  for (const [t, notes, long, level, dull] of CHORDS)
    for (const note of notes)
      for (const off of [0.996, 1.004]) {
        const hz = note * off;
        const loud = level / notes.length;
        sing(t, { from: hz, to: hz, rise: 0.01, long, level: loud, wave: 'sawtooth', dull });
      }
  for (let b = 0; b < BEAT.count; b++) {
    const t = BEAT.from + b * EIGHTH;
    if (b % 2 === 0) drum(t, 0.65);
    else blow(t, { kind: 'highpass', from: 7000, to: 9000, long: 0.05, level: 0.08 }, out);
    if (b % 8 === 4) blow(t, { kind: 'bandpass', from: 1800, to: 1200, long: 0.15, level: 0.18 });
    const bass = BASS[Math.floor(b / 4) % BASS.length];
    const note = ARPEGGIO[b % ARPEGGIO.length];
    const long = EIGHTH;
    sing(t, { from: bass, to: bass, rise: 0.005, long, level: 0.2, wave: 'sawtooth', dull: 380 });
    sing(t, { from: note, to: note, rise: 0.004, long, level: 0.05, wave: 'square', dull: 2400 });
  }
}
