/** Fountains that hiss, rockets that whistle, and what they end in. */
import { clamp } from '../core/base/math';
import { effectFactor, gainNode, glideTo, type Mixer, mixer } from './mixer';
import { glidingTone, hiss } from './voices';

export interface FireworkSounds {
  /** a burst, big or small, so far to the side (-1..1) */
  knal: (big: boolean, pan: number) => void;
  fluit: (pan: number) => void;
  stop: () => void;
}

const SILENT: FireworkSounds = { knal: () => {}, fluit: () => {}, stop: () => {} };

/** A place from side to side (-1..1). */
function aside({ ctx }: Mixer, out: AudioNode, pan: number): AudioNode {
  const p = ctx.createStereoPanner();
  p.pan.value = clamp(pan, -0.9, 0.9);
  p.connect(out);
  return p;
}

/** A burst at a time of the audio clock; a far one is soft and dull. */
export function bang(
  m: Mixer,
  out: AudioNode,
  t: number,
  big: boolean,
  pan: number,
  far = false,
): void {
  const at = aside(m, out, pan);
  const near = far ? 0.45 : 1;
  const boom = big
    ? { from: 90, long: 1.4, level: 0.7 * near }
    : { from: 120, long: 0.9, level: 0.45 * near };
  glidingTone(m, at, t, { to: 30, rise: 0.006, ...boom });
  const air = big ? { long: 1.6, level: 0.5 * near } : { long: 1, level: 0.35 * near };
  hiss(m, at, t, { kind: 'lowpass', from: far ? 1500 : 3500, to: 160, ...air });
  for (let k = 0; k < (big ? 12 : 6); k++)
    hiss(m, at, t + 0.35 + 1.4 * Math.random(), {
      kind: 'highpass',
      from: 3000,
      to: 6500,
      long: 0.03,
      level: near * (0.02 + 0.05 * Math.random()),
    });
}

/** A rocket that rises, from a time of the audio clock on. */
export function whistle(m: Mixer, out: AudioNode, t: number, pan: number): void {
  const at = aside(m, out, pan);
  glidingTone(m, at, t, { from: 900, to: 2700, rise: 0.1, long: 1.05, level: 0.03 });
  hiss(m, at, t, { kind: 'bandpass', from: 2500, to: 5500, long: 1, level: 0.045 });
}

function bank(m: Mixer): FireworkSounds {
  const { ctx } = m;
  const out = gainNode(m, 0.8 * effectFactor());
  out.connect(m.master);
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
    knal: (big, pan) => bang(m, out, ctx.currentTime + 0.08, big, pan),
    fluit: (pan) => whistle(m, out, ctx.currentTime, pan),
    stop: () => {
      glideTo(out.gain, 0, 0.25);
      fountain.stop(ctx.currentTime + 1.5);
      fountain.onended = () => out.disconnect();
    },
  };
}

/** A burst somewhere in the open, so many seconds from now. */
export function distantBang(wait: number, pan: number): void {
  if (mixer) bang(mixer, mixer.sfxBus, mixer.ctx.currentTime + wait, false, pan, true);
}

export const fireworkSounds = (): FireworkSounds =>
  mixer && effectFactor() > 0 ? bank(mixer) : SILENT;
