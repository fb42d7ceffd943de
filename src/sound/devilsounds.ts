/** What one hears of the devil mode: stones, the wheel, thunder and a laugh. */
import { guarded } from '../core/base/guard';
import { effectFactor, gainNode, type Mixer, mixer } from './mixer';
import { sounds } from './recordings';
import { maySound } from './sound';

/** Seconds until it begins, pitch from and to (Hz), length (s), wave and level. */
type Tone = readonly [number, number, number, number, OscillatorType, number];
interface Recipe {
  tones: readonly Tone[];
  /** length (s), level, and the pitch above which it is dull (Hz) */
  noise?: readonly [number, number, number];
}

/**
 * Equal temperament counted in semitones: 69 gives 440 Hz and every 12 steps double or halve it,
 * so 57 gives 220 Hz.
 */
const note = (m: number): number => 440 * 2 ** ((m - 69) / 12);
/**
 * Note k starts `apart * k` seconds in, so the fifth note of `klaar` begins at 0.48 s. `sinks`
 * multiplies the end pitch: 1 holds the note, 0.99 lets it sag by 1 %.
 */
const chord = (
  notes: readonly number[],
  apart: number,
  long: number,
  level: number,
  sinks = 1,
): Tone[] =>
  notes.map((m, k) => [apart * k, note(m), sinks * note(m), long, 'sawtooth', level] as const);

/**
 * `satisfies` checks each recipe but keeps the literal keys, from which `DevilSound` is derived.
 */
const RECIPES = {
  steen: {
    tones: [...chord([52, 55, 59, 64], 0.07, 0.6, 0.05), [0.25, 880, 1320, 0.5, 'sine', 0.06]],
  },
  klaar: { tones: chord([40, 47, 52, 58, 64], 0.12, 1.2, 0.06, 0.99) },
  start: {
    noise: [2.2, 1.1, 900],
    tones: [
      [0, 110, 32, 2.4, 'sawtooth', 0.35],
      [0.1, 55, 28, 3, 'square', 0.18],
      [0.3, 220, 70, 1.6, 'sawtooth', 0.12],
    ],
  },
  donder: { noise: [1.6, 0.7, 500], tones: [[0, 70, 35, 1.2, 'sine', 0.3]] },
  mis: { tones: [[0, 300, 90, 0.6, 'square', 0.1]] },
  boem: { noise: [0.8, 0.6, 1400], tones: [[0, 90, 40, 0.6, 'sine', 0.3]] },
  dreun: { tones: [[0, 95, 38, 0.25, 'sine', 0.5]] },
} satisfies Record<string, Recipe>;

export type DevilSound = keyof typeof RECIPES;

/** The mixer while effects can be heard, with their volume. */
function heard(): { m: Mixer; v: number } | null {
  const v = effectFactor();
  return mixer && v > 0 && maySound() ? { m: mixer, v } : null;
}

function playTone(m: Mixer, v: number, [after, from, to, long, wave, level]: Tone): void {
  const t = m.ctx.currentTime + after;
  const o = m.ctx.createOscillator();
  o.type = wave;
  o.frequency.setValueAtTime(from, t);
  // An exponential ramp cannot reach zero, hence the floor of 20 Hz.
  o.frequency.exponentialRampToValueAtTime(Math.max(20, to), t + long);
  const g = gainNode(m, 0);
  g.gain.setValueAtTime(0, t);
  // The rise is linear because it starts at 0, which an exponential ramp cannot leave. The fall
  // ends at 0.0005 for the same reason, and `long` must exceed these 0.02 s.
  g.gain.linearRampToValueAtTime(level * v, t + 0.02);
  g.gain.exponentialRampToValueAtTime(0.0005, t + long);
  o.connect(g).connect(m.master);
  o.start(t);
  o.stop(t + long + 0.05);
  o.onended = () => g.disconnect();
}

function playBuffer(m: Mixer, buffer: AudioBuffer, level: number, dull: number, after = 0): void {
  const s = m.ctx.createBufferSource();
  s.buffer = buffer;
  const f = m.ctx.createBiquadFilter();
  f.type = 'lowpass';
  f.frequency.value = dull;
  const g = gainNode(m, level);
  s.connect(f).connect(g).connect(m.master);
  s.onended = () => g.disconnect();
  s.start(m.ctx.currentTime + after);
}

function makeBuffer(m: Mixer, long: number, sample: (u: number) => number): AudioBuffer {
  const n = Math.round(long * m.ctx.sampleRate);
  const buffer = m.ctx.createBuffer(1, n, m.ctx.sampleRate);
  const data = buffer.getChannelData(0);
  // `u` runs from 0 to just under 1, strictly in order; `thunder` relies on that, since each of
  // its samples builds on the previous one.
  for (let i = 0; i < n; i++) data[i] = sample(i / n);
  return buffer;
}

/** Made once: they are long, and one strikes every second. */
const buffers = new Map<string, AudioBuffer>();
function kept(m: Mixer, name: string, make: () => AudioBuffer): AudioBuffer {
  // On a hit `make` is not run, so the name must cover everything the sound depends on. The sample
  // rate is included because the sample count was worked out for it.
  const key = `${name} ${m.ctx.sampleRate}`;
  const buffer = buffers.get(key) ?? make();
  buffers.set(key, buffer);
  return buffer;
}

export function gkDuivelGeluid(name: DevilSound): void {
  const on = heard();
  if (!on) return;
  const { m, v } = on;
  const { tones, noise }: Recipe = RECIPES[name];
  guarded('devil sound', () => {
    for (const tone of tones) playTone(m, v, tone);
    if (!noise) return;
    const [long, level, dull] = noise;
    // The fade is squared: halfway through, the noise is down to a quarter. Its randomness is
    // drawn once, so repeats sound identical.
    const hiss = kept(m, name, () => makeBuffer(m, long, (u) => random() * (1 - u) ** 2));
    playBuffer(m, hiss, level * v, dull);
  });
}

const random = (): number => 2 * Math.random() - 1;

/** Claps at the beginning, and the rest rolls away. */
function thunder(m: Mixer, long: number): AudioBuffer {
  let last = 0;
  return makeBuffer(m, long, (u) => {
    // A running average that favours low frequencies; dividing by 1.04 keeps it within -1 and 1.
    last = (last + 0.04 * random()) / 1.04;
    // Windows are shares of the length: in a 3.4 s roll the later claps centre near 0.61 s and
    // 1.26 s. The three raise the level 3.5, 2.75 and 2.25 times.
    const clap =
      (u < 0.04 ? 1 : 0) +
      (Math.abs(u - 0.18) < 0.02 ? 0.7 : 0) +
      (Math.abs(u - 0.37) < 0.03 ? 0.5 : 0);
    return last * 3.2 * (1 - u) ** 1.6 * (1 + 2.5 * clap);
  });
}

/** Thunder, a moment after its flash. */
export function gkDonder(heavy: boolean): void {
  const on = heard();
  if (!on) return;
  const { m, v } = on;
  guarded('thunder', () => {
    const after = 0.08 + 0.25 * Math.random();
    const roll = kept(m, `thunder ${heavy}`, () => thunder(m, heavy ? 3.4 : 2.2));
    playBuffer(m, roll, (heavy ? 1.5 : 0.9) * v, heavy ? 420 : 300, after);
    // Shares `after` with the roll, so both start together.
    if (heavy) playTone(m, v, [after, 55, 24, 1.9, 'sine', 0.4]);
  });
}

const LAUGH = 'duivel-lach.mp3';

/** The laugh; a race that may need it fetches it before. */
export const fetchLaugh = async (): Promise<AudioBuffer | undefined> =>
  mixer ? (await sounds.want([LAUGH])).get(LAUGH) : undefined;

export async function gkDuivelLach(): Promise<void> {
  const buffer = await fetchLaugh();
  // Asked only after the wait, because the volume or permission may have changed while the
  // recording loaded.
  const on = heard();
  if (buffer && on) playBuffer(on.m, buffer, 1.4 * on.v, 9000);
}
