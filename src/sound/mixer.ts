/** The audio context, its buses and their volumes. */
import { isTouchDevice } from '../core/base/device';
import { keuze } from '../core/base/settings';

declare global {
  interface Window {
    /** the engines are silent, as behind a loading film */
    __gkMotorStil?: boolean;
  }
  interface Navigator {
    /** where a page may tell what kind of sound it makes */
    audioSession?: { type: string };
  }
}

/** Levels of the buses at volume 7. */
const MASTER = 0.72;
const MUZIEK = 0.62;
/** A bus moves to a new volume in about this time (s). */
const FADE = 0.1;

/** The page's one audio context with what everything plays into. It lives as long as the page. */
export interface Mixer {
  ctx: AudioContext;
  master: GainNode;
  muziekBus: GainNode;
  sfxBus: GainNode;
  motorBus: GainNode;
  /** 2 s of white noise, shared by every sound that hisses */
  ruisBuf: AudioBuffer;
}

/** Null until the first touch or key: browsers allow no sound before. */
export let mixer: Mixer | null = null;

type VolumeField = 'volMuziek' | 'volMotor' | 'volEffecten';

/** 0 for silence, 1 at 7, 1.77 at 10. */
export function volFactor(field: VolumeField): number {
  const v = keuze[field] ?? 7;
  return v <= 0 ? 0 : (v / 7) ** 1.6;
}

export const effectFactor = (): number => (keuze.geluid ? volFactor('volEffecten') : 0);
export const motorFactor = (): number => (keuze.geluid ? volFactor('volMotor') : 0);
export const muziekFactor = (): number => (keuze.muziek ? volFactor('volMuziek') : 0);

/** Lets a parameter approach a value; tau is the time constant (s). */
export function glideTo(param: AudioParam, target: number, tau: number): void {
  if (mixer) param.setTargetAtTime(target, mixer.ctx.currentTime, tau);
}

/** Moves the buses to the settings. */
export function zetVolumes(): void {
  if (!mixer) return;
  glideTo(mixer.muziekBus.gain, MUZIEK * muziekFactor(), FADE);
  glideTo(mixer.sfxBus.gain, effectFactor(), FADE);
  glideTo(mixer.motorBus.gain, window.__gkMotorStil ? 0 : motorFactor(), FADE);
}

function makeContext(): AudioContext | null {
  if (typeof AudioContext === 'undefined') return null;
  try {
    if (navigator.audioSession) navigator.audioSession.type = 'playback';
  } catch {
    // Only a wish.
  }
  try {
    // A phone gets a larger buffer, against crackling while the game keeps the processor busy.
    return new AudioContext({ latencyHint: isTouchDevice() ? 'playback' : 'interactive' });
  } catch {
    try {
      return new AudioContext();
    } catch {
      return null;
    }
  }
}

/** Levels in dB, times in s. */
type Compression = Record<'threshold' | 'knee' | 'ratio' | 'attack' | 'release', number>;

const LIMITER: Compression = { threshold: -8, knee: 4, ratio: 20, attack: 0.001, release: 0.12 };
const ENGINE_COMPRESSOR: Compression = {
  threshold: -20,
  knee: 10,
  ratio: 5,
  attack: 0.005,
  release: 0.2,
};

function compressor(ctx: AudioContext, brake: Compression, toward: AudioNode): AudioNode {
  const c = ctx.createDynamicsCompressor();
  for (const field of ['threshold', 'knee', 'ratio', 'attack', 'release'] as const)
    c[field].value = brake[field];
  c.connect(toward);
  return c;
}

/** Makes the context and the mixer once; false on a device without sound. */
export function makeMixer(): boolean {
  if (mixer) return true;
  const ctx = makeContext();
  if (!ctx) return false;
  const bus = (toward: AudioNode, strength = 0): GainNode => {
    const g = ctx.createGain();
    g.gain.value = strength;
    g.connect(toward);
    return g;
  };
  const master = bus(compressor(ctx, LIMITER, ctx.destination), MASTER);
  const engineBrake = compressor(ctx, ENGINE_COMPRESSOR, master);

  const ruisBuf = ctx.createBuffer(1, ctx.sampleRate * 2, ctx.sampleRate);
  const noise = ruisBuf.getChannelData(0);
  for (let i = 0; i < noise.length; i++) noise[i] = Math.random() * 2 - 1;

  mixer = {
    ctx,
    master,
    // At its volume from the start: the first that plays here may be a film, which doesn't swell.
    muziekBus: bus(master, MUZIEK * muziekFactor()),
    sfxBus: bus(master),
    motorBus: bus(engineBrake),
    ruisBuf,
  };
  zetVolumes();
  return true;
}

/** A source that plays the shared noise round and round, from anywhere in it. */
export function ruisBron(m: Mixer): AudioBufferSourceNode {
  const s = m.ctx.createBufferSource();
  s.buffer = m.ruisBuf;
  s.loop = true;
  s.start(0, Math.random() * 2);
  return s;
}

/** A soft clipper; a larger k is rougher. */
export function vervorming(m: Mixer, k: number): WaveShaperNode {
  const w = m.ctx.createWaveShaper();
  w.curve = Float32Array.from({ length: 1024 }, (_, i) => {
    const x = (2 * i) / 1023 - 1;
    return ((1 + k) * x) / (1 + k * Math.abs(x));
  });
  w.oversample = '2x';
  return w;
}

export function filter(m: Mixer, kind: BiquadFilterType, hz: number, q = 1): BiquadFilterNode {
  const f = m.ctx.createBiquadFilter();
  f.type = kind;
  f.frequency.value = hz;
  f.Q.value = q;
  return f;
}

export function gainNode(m: Mixer, strength: number): GainNode {
  const g = m.ctx.createGain();
  g.gain.value = strength;
  return g;
}

/**
 * Where a film's music plays: on the bus of all music, so that its volume and its key hold there too.
 * It is as loud as `strength` on the master at volume 7.
 */
export function filmMusicGain(m: Mixer, strength: number): GainNode {
  const g = gainNode(m, strength / MUZIEK);
  g.connect(m.muziekBus);
  return g;
}

/** A steady sound of a race: its filter, its loudness and its source. */
export interface SoundChannel {
  f: BiquadFilterNode;
  g: GainNode;
  s: AudioBufferSourceNode;
  /** plays a recording, not noise */
  opname: boolean;
}

/** A silent channel of noise on the effects bus. */
export function maakRuisKanaal(m: Mixer, kind: BiquadFilterType, hz: number, q = 1): SoundChannel {
  const channel = { f: filter(m, kind, hz, q), g: gainNode(m, 0), s: ruisBron(m), opname: false };
  channel.s.connect(channel.f).connect(channel.g).connect(m.sfxBus);
  return channel;
}
