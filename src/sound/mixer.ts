import { isAanraak } from '../core/device';
import { keuze } from '../core/settings';

declare global {
  interface Window {
    /** a film plays music of its own: the tracks are silent */
    __filmMuziek?: boolean;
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
const SCHUIF = 0.1;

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

type Volume = 'volMuziek' | 'volMotor' | 'volEffecten';

/** 0 for silence, 1 at 7, 1.77 at 10. */
export function volFactor(veld: Volume): number {
  const v = keuze[veld] ?? 7;
  return v <= 0 ? 0 : (v / 7) ** 1.6;
}

export const effectFactor = (): number => (keuze.geluid ? volFactor('volEffecten') : 0);
export const motorFactor = (): number => (keuze.geluid ? volFactor('volMotor') : 0);
export const muziekFactor = (): number => (keuze.muziek ? volFactor('volMuziek') : 0);

/** Lets a parameter approach a value; tau is the time constant (s). */
export function naar(param: AudioParam, doel: number, tau: number): void {
  if (mixer) param.setTargetAtTime(doel, mixer.ctx.currentTime, tau);
}

/** Moves the buses to the settings. */
export function zetVolumes(): void {
  if (!mixer) return;
  naar(mixer.muziekBus.gain, MUZIEK * muziekFactor(), SCHUIF);
  naar(mixer.sfxBus.gain, effectFactor(), SCHUIF);
  naar(mixer.motorBus.gain, window.__gkMotorStil ? 0 : motorFactor(), SCHUIF);
}

function maakContext(): AudioContext | null {
  if (typeof AudioContext === 'undefined') return null;
  try {
    if (navigator.audioSession) navigator.audioSession.type = 'playback';
  } catch {
    // Only a wish.
  }
  try {
    // A phone gets a larger buffer, against crackling while the game keeps the processor busy.
    return new AudioContext({ latencyHint: isAanraak() ? 'playback' : 'interactive' });
  } catch {
    try {
      return new AudioContext();
    } catch {
      return null;
    }
  }
}

/** Levels in dB, times in s. */
type Rem = Record<'threshold' | 'knee' | 'ratio' | 'attack' | 'release', number>;

const BEGRENZER: Rem = { threshold: -8, knee: 4, ratio: 20, attack: 0.001, release: 0.12 };
const MOTOR_REM: Rem = { threshold: -20, knee: 10, ratio: 5, attack: 0.005, release: 0.2 };

function compressor(ctx: AudioContext, rem: Rem, naarToe: AudioNode): AudioNode {
  const c = ctx.createDynamicsCompressor();
  for (const veld of ['threshold', 'knee', 'ratio', 'attack', 'release'] as const)
    c[veld].value = rem[veld];
  c.connect(naarToe);
  return c;
}

/** Makes the context and the mixer once; false on a device without sound. */
export function maakMixer(): boolean {
  if (mixer) return true;
  const ctx = maakContext();
  if (!ctx) return false;
  const bus = (naarToe: AudioNode, sterkte = 0): GainNode => {
    const g = ctx.createGain();
    g.gain.value = sterkte;
    g.connect(naarToe);
    return g;
  };
  const master = bus(compressor(ctx, BEGRENZER, ctx.destination), MASTER);
  const motorRem = compressor(ctx, MOTOR_REM, master);

  const ruisBuf = ctx.createBuffer(1, ctx.sampleRate * 2, ctx.sampleRate);
  const ruis = ruisBuf.getChannelData(0);
  for (let i = 0; i < ruis.length; i++) ruis[i] = Math.random() * 2 - 1;

  mixer = {
    ctx,
    master,
    muziekBus: bus(master),
    sfxBus: bus(master),
    motorBus: bus(motorRem),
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

export function filter(m: Mixer, soort: BiquadFilterType, hz: number, q = 1): BiquadFilterNode {
  const f = m.ctx.createBiquadFilter();
  f.type = soort;
  f.frequency.value = hz;
  f.Q.value = q;
  return f;
}

export function versterker(m: Mixer, sterkte: number): GainNode {
  const g = m.ctx.createGain();
  g.gain.value = sterkte;
  return g;
}

/** A steady sound of a race: its filter, its loudness and its source. */
export interface Kanaal {
  f: BiquadFilterNode;
  g: GainNode;
  s: AudioBufferSourceNode;
  /** plays a recording, not noise */
  opname: boolean;
}

/** A silent channel of noise on the effects bus. */
export function maakRuisKanaal(m: Mixer, soort: BiquadFilterType, hz: number, q = 1): Kanaal {
  const kanaal = { f: filter(m, soort, hz, q), g: versterker(m, 0), s: ruisBron(m), opname: false };
  kanaal.s.connect(kanaal.f).connect(kanaal.g).connect(m.sfxBus);
  return kanaal;
}
