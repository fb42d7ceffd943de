/** All that one hears in the opening film, placed on the audio clock when it begins. */
import { guarded } from '../core/base/guard';
import type { EngineFamily } from '../data/cars/car';
import { FAM_RPM, loopLength } from './enginedata';
import { bang, whistle } from './fireworks';
import {
  effectFactor,
  filmMusicGain,
  gainNode,
  glideTo,
  type Mixer,
  mixer,
  motorFactor,
  muziekFactor,
} from './mixer';
import { playOpeningScore } from './openingscore';
import { fetchSound, repeatSource } from './recordings';
import { geluid } from './sound';
import { glidingTone, hiss } from './voices';

const LEVEL = {
  music: 0.6,
  withoutRecording: 0.9,
  effects: 0.56,
  engines: 0.62,
};
/** A rocket is heard after it is seen (s). */
const LATE = { near: 0.12, far: 0.45 };
/** The output may lag behind the audio clock; more than this is a fault of the clock (s). */
const MOST_LAG = 0.15;

/** The words that slam into the sky, and how hard. */
const IMPACTS = [
  [5.8, 0.4],
  [6.1, 0.6],
  [7, 0.9],
  [10.4, 0.7],
] as const;

interface Pass {
  family: EngineFamily;
  /** when it is beside the camera (film seconds), and on which side it comes out */
  at: number;
  pan: number;
  /** heard so long before and after (s) */
  lead: number;
  tail: number;
  /** its speed before, there and after: it falls after the pass */
  rates: readonly [number, number, number];
  level: number;
}
const rushes = { lead: 1.4, tail: 0.9, rates: [1.25, 1.2, 0.82], level: 0.6 } as const;
const PASSES: readonly Pass[] = [
  { family: 'f1', at: 2.75, pan: -0.7, ...rushes },
  { family: 'v8', at: 2.98, pan: 0.6, ...rushes },
  { family: 'i4', at: 3.21, pan: 0.1, ...rushes },
  // The hero revs up and goes.
  { family: 'v12', at: 4.55, pan: 0, lead: 0.15, tail: 1.6, rates: [0.9, 1.45, 1.3], level: 0.75 },
];

/** What one hears of a rocket (film seconds). */
interface HeardRocket {
  start: number;
  bang: number;
  big: boolean;
  far: boolean;
  pan: number;
}

export interface OpeningSound {
  /** film time as one hears it (s); null when no recording leads */
  time: () => number | null;
  /** everything goes silent, also what is still to come */
  fade: () => void;
}

/** The recorded music, or null; needs no press of the player yet. */
export const fetchScore = (): Promise<AudioBuffer | null> =>
  fetchSound('muziek/intro.mp3', 44100).catch(() => null);

function playEngine(m: Mixer, out: AudioNode, begin: number, pass: Pass, loop: AudioBuffer): void {
  const { ctx } = m;
  const { family, lead, tail, rates, level, pan } = pass;
  const t = begin + pass.at;
  if (t < ctx.currentTime + 0.05) return;
  const [from, to] = [t - lead, t + tail];
  const source = ctx.createBufferSource();
  source.buffer = loop;
  repeatSource(source, loopLength(FAM_RPM[family][2]));
  const glide = (p: AudioParam, [a, b, c]: readonly number[], end = to): void => {
    p.setValueAtTime(a, from);
    p.linearRampToValueAtTime(b, t);
    p.linearRampToValueAtTime(c, end);
  };
  glide(source.playbackRate, rates);
  const g = gainNode(m, 0);
  g.gain.setValueAtTime(0.0001, from);
  g.gain.exponentialRampToValueAtTime(level, t);
  g.gain.exponentialRampToValueAtTime(0.0001, to);
  const f = ctx.createBiquadFilter();
  glide(f.frequency, [2500, 9000, 1800]);
  const side = ctx.createStereoPanner();
  side.pan.setValueAtTime(-pan, from);
  side.pan.linearRampToValueAtTime(pan, t + 0.6 * tail);
  source.connect(f).connect(g).connect(side).connect(out);
  source.start(Math.max(ctx.currentTime, from), Math.random());
  source.stop(to + 0.1);
  source.onended = () => side.disconnect();
}

function planEffects(
  m: Mixer,
  begin: number,
  rockets: readonly HeardRocket[],
): readonly GainNode[] {
  const fx = gainNode(m, LEVEL.effects * effectFactor());
  const engines = gainNode(m, LEVEL.engines * Math.max(0.0001, motorFactor()));
  for (const out of [fx, engines]) out.connect(m.master);
  for (const { start, bang: at, big, far, pan } of rockets) {
    if (!far) whistle(m, fx, begin + start + 0.05, pan);
    bang(m, fx, begin + at + (far ? LATE.far : LATE.near), big, pan, far);
  }
  const boom = (t: number, from: number, long: number, level: number): void =>
    glidingTone(m, fx, begin + t, { from, to: Math.max(25, 0.3 * from), rise: 0.008, long, level });
  const air = (t: number, from: number, to: number, long: number, level: number): void =>
    hiss(m, fx, begin + t, { kind: from > to ? 'lowpass' : 'highpass', from, to, long, level });
  boom(4.6, 70, 1.6, 0.9);
  air(4.6, 6000, 120, 1.8, 0.7);
  air(4.62, 800, 6000, 1.2, 0.25);
  for (const [t, level] of IMPACTS) {
    boom(t, 110, 0.9, level);
    air(t, 5000, 200, 0.7, 0.45 * level);
  }
  for (const pass of PASSES)
    fetchSound(`motor/${pass.family}-2.wav`).then(
      (loop) => playEngine(m, engines, begin, pass, loop),
      () => {
        // One car less is heard.
      },
    );
  return [fx, engines];
}

/** What the ears hear now, on the audio clock (s). */
function heardNow(ctx: AudioContext): number {
  const { contextTime = 0, performanceTime = 0 } = ctx.getOutputTimestamp?.() ?? {};
  if (contextTime <= 0 || performanceTime <= 0) return ctx.currentTime;
  const since = (performance.now() - performanceTime) / 1000;
  return contextTime + Math.min(MOST_LAG, Math.max(0, since));
}

/** Starts music and effects; without a recording of the music others play it. */
export function playOpeningSound(
  score: AudioBuffer | null,
  rockets: readonly HeardRocket[],
): OpeningSound {
  const m = geluid.init() ? mixer : null;
  if (!m) return { time: () => null, fade: () => {} };
  const { ctx } = m;
  const begin = ctx.currentTime + (score ? 0.02 : 0.05);
  // Without the recording it is equally loud at every volume but 0.
  const level = score ? LEVEL.music : LEVEL.withoutRecording / (muziekFactor() || 1);
  const music = filmMusicGain(m, level);
  if (score) {
    const source = ctx.createBufferSource();
    source.buffer = score;
    source.connect(music);
    source.start(begin);
  } else guarded('opening score', () => playOpeningScore(m, music, begin));
  const effects =
    effectFactor() > 0
      ? (guarded('openinggeluid', () => planEffects(m, begin, rockets)) ?? [])
      : [];
  let faded = false;
  return {
    time: () => (score ? heardNow(ctx) - begin : null),
    fade: () => {
      if (faded) return;
      faded = true;
      for (const out of [music, ...effects]) {
        glideTo(out.gain, 0, 0.2);
        setTimeout(() => out.disconnect(), 2000);
      }
    },
  };
}
