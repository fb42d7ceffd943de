/** Short sounds made of tones and noise. */
import { filter, gainNode, type Mixer, mixer } from './mixer';
import { opnames } from './recordings';

/** A short tone: start and end frequency (Hz), delay (s), length (s), peak, waveform. */
export type ShortTone = readonly [
  van: number,
  tot: number,
  na: number,
  duur: number,
  sterkte: number,
  golf?: OscillatorType,
];

/** Plays a tone that swells in 6 ms and dies away. */
export function toon(
  m: Mixer,
  [from, end, na, duration, strength, wave = 'sine']: ShortTone,
): void {
  const t = m.ctx.currentTime + na;
  const o = m.ctx.createOscillator();
  const g = gainNode(m, 0.0001);
  o.type = wave;
  o.frequency.setValueAtTime(from, t);
  if (end !== from) o.frequency.exponentialRampToValueAtTime(end, t + duration);
  g.gain.setValueAtTime(0.0001, t);
  g.gain.exponentialRampToValueAtTime(strength, t + 0.006);
  g.gain.exponentialRampToValueAtTime(0.0001, t + duration);
  o.connect(g).connect(m.sfxBus);
  o.start(t);
  o.stop(t + duration + 0.05);
}

/** A burst of noise through a filter that moves. */
export interface NoiseSweep {
  soort: BiquadFilterType;
  /** frequency (Hz) from, to, and in how long (s) */
  hz: readonly [number, number, number];
  q?: number;
  sterkte: number;
  /** the moment of the peak (s); 0 starts with it */
  peak?: number;
  /** silent again (s) */
  duur: number;
}

export function veeg(m: Mixer, { soort, hz, q, sterkte, peak = 0, duur }: NoiseSweep): void {
  const t = m.ctx.currentTime;
  const s = m.ctx.createBufferSource();
  const f = filter(m, soort, hz[0], q);
  const g = gainNode(m, peak ? 0.0001 : sterkte);
  s.buffer = m.ruisBuf;
  f.frequency.setValueAtTime(hz[0], t);
  f.frequency.exponentialRampToValueAtTime(hz[1], t + hz[2]);
  g.gain.setValueAtTime(peak ? 0.0001 : sterkte, t);
  if (peak) g.gain.exponentialRampToValueAtTime(sterkte, t + peak);
  g.gain.exponentialRampToValueAtTime(0.0001, t + duur);
  s.connect(f).connect(g).connect(m.sfxBus);
  s.start(t, Math.random() * 0.9);
  s.stop(t + duur + 0.05);
}

/** A beep with a soft beginning. */
export function piep(
  hz: number,
  duration: number,
  strength: number,
  wave: OscillatorType = 'square',
): void {
  if (!mixer) return;
  const t = mixer.ctx.currentTime;
  const o = mixer.ctx.createOscillator();
  const g = gainNode(mixer, 0);
  o.type = wave;
  o.frequency.value = hz;
  g.gain.setValueAtTime(0, t);
  g.gain.linearRampToValueAtTime(strength, t + 0.01);
  g.gain.exponentialRampToValueAtTime(0.0001, t + duration);
  o.connect(g).connect(mixer.sfxBus);
  o.start(t);
  o.stop(t + duration + 0.05);
}

/** A crash of strength 0..1: a dull thump, debris, and the recorded metal when it is there. */
export function klap(s: number): void {
  if (!mixer) return;
  veeg(mixer, { soort: 'lowpass', hz: [900, 900, 0.1], sterkte: 0.5 * s, duur: 0.35 });
  toon(mixer, [110, 40, 0, 0.3, 0.6 * s]);
  if (!opnames.klap) return;
  const source = mixer.ctx.createBufferSource();
  source.buffer = opnames.klap;
  source.playbackRate.value = 0.85 + Math.random() * 0.3;
  source.connect(gainNode(mixer, 0.9 * s)).connect(mixer.sfxBus);
  source.start();
}

/** The rush of a boost. */
export function woesj(): void {
  if (!mixer) return;
  veeg(mixer, {
    soort: 'bandpass',
    hz: [300, 3500, 0.6],
    q: 1.5,
    sterkte: 0.35,
    peak: 0.15,
    duur: 0.9,
  });
}

/** Notes (Hz) one after another, `between` ms apart. */
export function deuntje(notes: readonly number[], between: number): void {
  notes.forEach((hz, i) => {
    setTimeout(() => piep(hz, 0.22, 0.12, 'triangle'), i * between);
  });
}
