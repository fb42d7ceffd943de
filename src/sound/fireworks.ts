/** Fountains that hiss, rockets that whistle, and what they end in. */
import { clamp } from '../core/base/math';
import { effectFactor, gainNode, glideTo, type Mixer, mixer } from './mixer';

export interface FireworkSounds {
  /** a burst, big or small, so far to the side (-1..1) */
  knal: (big: boolean, pan: number) => void;
  fluit: (pan: number) => void;
  stop: () => void;
}

const SILENT: FireworkSounds = { knal: () => {}, fluit: () => {}, stop: () => {} };

/** A swell and a fade: from nothing to the level and back (s). */
function shape(g: AudioParam, t: number, rise: number, level: number, long: number): void {
  g.setValueAtTime(0.0001, t);
  g.exponentialRampToValueAtTime(level, t + rise);
  g.exponentialRampToValueAtTime(0.0001, t + long);
}

function bank(m: Mixer): FireworkSounds {
  const { ctx } = m;
  const out = gainNode(m, 0.8 * effectFactor());
  out.connect(m.master);
  const side = (pan: number): AudioNode => {
    const p = ctx.createStereoPanner();
    p.pan.value = clamp(pan, -0.9, 0.9);
    p.connect(out);
    return p;
  };
  const hiss = (
    t: number,
    kind: BiquadFilterType,
    from: number,
    to: number,
    long: number,
    level: number,
    toward: AudioNode,
  ): void => {
    const s = ctx.createBufferSource();
    s.buffer = m.ruisBuf;
    s.loop = true;
    const f = ctx.createBiquadFilter();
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
  };
  const tone = (
    t: number,
    from: number,
    to: number,
    rise: number,
    long: number,
    level: number,
    toward: AudioNode,
  ): void => {
    const o = ctx.createOscillator();
    o.frequency.setValueAtTime(from, t);
    o.frequency.exponentialRampToValueAtTime(to, t + long);
    const g = gainNode(m, 0);
    shape(g.gain, t, rise, level, long);
    o.connect(g).connect(toward);
    o.start(t);
    o.stop(t + long + 0.05);
    o.onended = () => g.disconnect();
  };
  const fountain = ctx.createBufferSource();
  fountain.buffer = m.ruisBuf;
  fountain.loop = true;
  const band = ctx.createBiquadFilter();
  band.type = 'bandpass';
  band.frequency.value = 5200;
  band.Q.value = 0.6;
  const level = gainNode(m, 0);
  level.gain.setValueAtTime(0.0001, ctx.currentTime);
  level.gain.exponentialRampToValueAtTime(0.06, ctx.currentTime + 0.6);
  fountain.connect(band).connect(level).connect(out);
  fountain.start();
  return {
    knal: (big, pan) => {
      const t = ctx.currentTime + 0.08;
      const at = side(pan);
      tone(t, big ? 90 : 120, 30, 0.006, big ? 1.4 : 0.9, big ? 0.7 : 0.45, at);
      hiss(t, 'lowpass', 3500, 160, big ? 1.6 : 1, big ? 0.5 : 0.35, at);
      for (let k = 0; k < (big ? 12 : 6); k++)
        hiss(
          t + 0.35 + 1.4 * Math.random(),
          'highpass',
          3000,
          6500,
          0.03,
          0.02 + 0.05 * Math.random(),
          at,
        );
    },
    fluit: (pan) => {
      const t = ctx.currentTime;
      const at = side(pan);
      tone(t, 900, 2700, 0.1, 1.05, 0.03, at);
      hiss(t, 'bandpass', 2500, 5500, 1, 0.045, at);
    },
    stop: () => {
      glideTo(out.gain, 0, 0.25);
      fountain.stop(ctx.currentTime + 1.5);
      fountain.onended = () => out.disconnect();
    },
  };
}

export const fireworkSounds = (): FireworkSounds =>
  mixer && effectFactor() > 0 ? bank(mixer) : SILENT;
