/** Single sounds that are placed on the audio clock ahead of time, and clean up after themselves. */
import { gainNode, type Mixer } from './mixer';

/** A swell and a fade: from nothing to the level and back (s). */
function shape(g: AudioParam, t: number, rise: number, level: number, long: number): void {
  g.setValueAtTime(0.0001, t);
  g.exponentialRampToValueAtTime(level, t + rise);
  g.exponentialRampToValueAtTime(0.0001, t + long);
}

export interface Hiss {
  kind: BiquadFilterType;
  /** the filter glides from one frequency to the other (Hz) */
  from: number;
  to: number;
  /** s */
  long: number;
  level: number;
}

/** Noise through a moving filter, at a time of the audio clock. */
export function hiss(
  m: Mixer,
  toward: AudioNode,
  t: number,
  { kind, from, to, long, level }: Hiss,
): void {
  const s = m.ctx.createBufferSource();
  s.buffer = m.ruisBuf;
  s.loop = true;
  const f = m.ctx.createBiquadFilter();
  f.type = kind;
  f.Q.value = 0.9;
  f.frequency.setValueAtTime(from, t);
  f.frequency.exponentialRampToValueAtTime(to, t + long);
  const g = gainNode(m, 0);
  shape(g.gain, t, Math.min(0.03, 0.2 * long), level, long);
  s.connect(f).connect(g).connect(toward);
  s.start(t, Math.random());
  s.stop(t + long + 0.05);
  s.onended = () => g.disconnect();
}

export interface GlidingTone {
  /** Hz */
  from: number;
  to: number;
  /** how long it takes to its full level, and to its end (s) */
  rise: number;
  long: number;
  level: number;
  /** a sine when absent */
  wave?: OscillatorType;
  /** a voice that isn't a sine is dull above this (Hz) */
  dull?: number;
}

/** A tone that glides, at a time of the audio clock. */
export function glidingTone(
  m: Mixer,
  toward: AudioNode,
  t: number,
  { from, to, rise, long, level, wave, dull }: GlidingTone,
): void {
  const o = m.ctx.createOscillator();
  if (wave) o.type = wave;
  o.frequency.setValueAtTime(from, t);
  o.frequency.exponentialRampToValueAtTime(to, t + long);
  const g = gainNode(m, 0);
  shape(g.gain, t, rise, level, long);
  if (dull) {
    const f = m.ctx.createBiquadFilter();
    f.frequency.value = dull;
    o.connect(f).connect(g).connect(toward);
  } else o.connect(g).connect(toward);
  o.start(t);
  o.stop(t + long + 0.05);
  o.onended = () => g.disconnect();
}
