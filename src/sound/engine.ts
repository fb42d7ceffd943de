/** The voice of one engine: recorded loops over a synthesised core. */
import { reportFault } from '../core/base/guard';
import { clamp } from '../core/base/math';
import type { EngineFamily } from '../data/cars/car';
import {
  type EngineCharacter,
  engineCharacter,
  engineFamily,
  FAM_RPM,
  loopLength,
} from './enginedata';
import { filter, gainNode, glideTo, type Mixer, mixer, ruisBron, vervorming } from './mixer';
import { fetchSound, opnames, RECORDING_LENGTH, repeatSource } from './recordings';

/** One of the three loops under a voice, recorded at `rpm`. */
interface LoopLayer {
  s: AudioBufferSourceNode;
  /** the same loop once more, a little higher: two that drift apart sound like a running engine */
  echo: AudioBufferSourceNode;
  g: GainNode;
  rpm: number;
}

/** One running engine. */
export interface EngineVoice {
  k: EngineCharacter;
  /** main, detuned and sub oscillator, their gains, and the one that makes them throb */
  o1: OscillatorNode;
  o2: OscillatorNode;
  o3: OscillatorNode;
  g1: GainNode;
  g2: GainNode;
  g3: GainNode;
  lfo: OscillatorNode;
  lp: BiquadFilterNode;
  /** how loud the synthesised part is as a whole */
  kern: GainNode;
  /** the air intake's hiss */
  bp: BiquadFilterNode;
  ig: GainNode;
  ruisZacht: number;
  uit: GainNode;
  rpm: number;
  versn: number;
  vorigGas: number;
  /** everything that must be stopped */
  nodes: AudioScheduledSourceNode[];
  fam: EngineFamily | null;
  /** the single recording, until the loops are there */
  smp?: AudioBufferSourceNode;
  sg?: GainNode;
  lagen?: LoopLayer[];
  lagenBus?: GainNode;
  lagenLP?: BiquadFilterNode;
  turbo?: OscillatorNode;
  turboG?: GainNode;
}

/** Families with a turbo that whistles. */
const TURBO = new Set<EngineFamily | null>(['i4', 'i6', 'f1']);

/** What is left of the synthesised part under the loops: enough to feel, too little to hum. */
const CORE_BELOW = 0.3;

const famBuf = new Map<EngineFamily, AudioBuffer[]>();
const famLaden = new Map<EngineFamily, Promise<void>>();

/** Reads the three loops of a family, once for all its voices; a failure may be tried again. */
export function laadFamilie(family: EngineFamily | null): Promise<void> | null {
  if (!family) return null;
  let loading = famLaden.get(family);
  if (!loading) {
    loading = Promise.all([0, 1, 2].map((n) => fetchSound(`motor/${family}-${n}.wav`))).then(
      (loops) => {
        famBuf.set(family, loops);
      },
      (error) => {
        reportFault(`motor laden: ${family}`, error);
        famLaden.delete(family);
      },
    );
    famLaden.set(family, loading);
  }
  return loading;
}

function oscillator(m: Mixer, wave: OscillatorType, hz: number): OscillatorNode {
  const o = m.ctx.createOscillator();
  o.type = wave;
  o.frequency.value = hz;
  o.start();
  return o;
}

/** Builds and starts the silent voice of a car type. */
export function maakMotor(m: Mixer, type: string, output: AudioNode): EngineVoice {
  const k = engineCharacter(type);
  const f = ((k.stationair / 60) * k.cil) / 2;
  const o1 = oscillator(m, k.golf, f);
  const o2 = oscillator(m, 'sawtooth', f * 1.005);
  const o3 = oscillator(m, 'sine', f / 2);
  const lfo = oscillator(m, 'sine', 18);
  const g1 = gainNode(m, 0.5);
  const g2 = gainNode(m, 0.28);
  const g3 = gainNode(m, k.sub);
  const vibration = gainNode(m, 0.75);
  const depth = gainNode(m, type === 'gt' ? 0.35 : 0.12);
  const lp = filter(m, 'lowpass', k.filter, 2.2);
  const kern = gainNode(m, 1);
  const uit = gainNode(m, 0);
  o1.connect(g1).connect(vibration);
  o2.connect(g2).connect(vibration);
  o3.connect(g3).connect(vibration);
  lfo.connect(depth).connect(vibration.gain);
  vibration.connect(vervorming(m, k.ruw)).connect(lp).connect(kern).connect(uit).connect(output);

  const intake = ruisBron(m);
  const bp = filter(m, 'bandpass', f * 3, 3);
  const ig = gainNode(m, 0.05);
  intake.connect(bp).connect(ig).connect(uit);

  const v: EngineVoice = {
    k,
    ...{ o1, o2, o3, g1, g2, g3, lfo, lp, kern, bp, ig, uit },
    ruisZacht: 1,
    rpm: k.stationair,
    versn: 1,
    vorigGas: 0,
    nodes: [o1, o2, o3, lfo, intake],
    fam: engineFamily(type),
  };
  if (TURBO.has(v.fam)) {
    v.turbo = oscillator(m, 'sine', 3000);
    v.turboG = gainNode(m, 0);
    v.turbo.connect(v.turboG).connect(uit);
    v.nodes.push(v.turbo);
  }
  voegLagenToe(m, v);
  voegOpnameToe(m, v);
  return v;
}

/** Lays the family's loops under a voice as soon as they are there. */
function voegLagenToe(m: Mixer, v: EngineVoice): void {
  if (!v.fam || v.lagen) return;
  const loops = famBuf.get(v.fam);
  if (!loops) {
    void laadFamilie(v.fam);
    return;
  }
  const lp = filter(m, 'lowpass', 9000, 0.8);
  const bus = gainNode(m, 0);
  bus.connect(lp).connect(v.uit);
  const toeren = FAM_RPM[v.fam];
  v.lagen = loops.map((buffer, i) => {
    const g = gainNode(m, 0);
    g.connect(bus);
    const copy = (level: number): AudioBufferSourceNode => {
      const s = m.ctx.createBufferSource();
      s.buffer = buffer;
      repeatSource(s, loopLength(toeren[i]));
      s.connect(gainNode(m, level)).connect(g);
      s.start(0, s.loopStart + Math.random() * loopLength(toeren[i]));
      v.nodes.push(s);
      return s;
    };
    return { s: copy(0.9), echo: copy(0.9 * ECHO.level), g, rpm: toeren[i] };
  });
  v.lagenBus = bus;
  v.lagenLP = lp;
  if (v.sg) glideTo(v.sg.gain, 0, 0.2);
  // The synthesised part steps back to a foundation.
  glideTo(v.g1.gain, 0.06, 0.2);
  glideTo(v.g2.gain, 0.03, 0.2);
  glideTo(v.g3.gain, v.k.sub * 0.55, 0.2);
  glideTo(v.kern.gain, CORE_BELOW, 0.2);
  v.ruisZacht = 0.25;
}

/** Until the loops are there, one recording for every car does. */
function voegOpnameToe(m: Mixer, v: EngineVoice): void {
  if (v.smp || v.lagen || v.k.elektrisch || !opnames.motor) return;
  const s = m.ctx.createBufferSource();
  s.buffer = opnames.motor;
  repeatSource(s, RECORDING_LENGTH.motor);
  const hp = filter(m, 'highpass', 45);
  v.smp = s;
  v.sg = gainNode(m, 0.9);
  s.connect(hp).connect(v.sg).connect(v.uit);
  s.start(0, s.loopStart + Math.random() * RECORDING_LENGTH.motor);
  v.nodes.push(s);
  v.g1.gain.value *= 0.5;
  v.g2.gain.value *= 0.5;
  v.g3.gain.value *= 0.6;
}

/**
 * The gearbox: within each gear the engine climbs from 40 % to 90 % of its range. Moves the voice's
 * engine speed toward that; `pictures` is the time since the last call in frames of 1/60 s.
 */
export function schakel(
  v: Pick<EngineVoice, 'k' | 'rpm' | 'versn'>,
  part: number,
  gas: number,
  boost: boolean,
  pictures = 1,
): void {
  const { stationair, max, schakel: gears } = v.k;
  const reach = max - stationair;
  const stand = Math.max(0, part) * gears;
  const gear = Math.min(gears, Math.floor(stand) + 1);
  let target = stationair + reach * (0.4 + 0.5 * Math.min(1, stand - (gear - 1)));
  if (part < 0.02) target = stationair + (target - stationair) * 0.1;
  if (gas > 0 && part < 0.05) target = stationair + reach * 0.45 * gas;
  if (boost) target *= 1.03;
  target = Math.min(target, stationair + reach * 0.93);
  v.rpm += (target - v.rpm) * (1 - (gear === v.versn ? 0.75 : 0.4) ** pictures);
  v.versn = gear;
}

/** How loud each loop is at an engine speed: the two nearest share it at equal power. */
export function layerMix(rpm: number, toeren: readonly number[], out: number[]): void {
  const x = Math.log(rpm);
  const l = toeren.length - 1;
  for (let i = 0; i <= l; i++) out[i] = 0;
  if (rpm <= toeren[0]) out[0] = 1;
  else if (rpm >= toeren[l]) out[l] = 1;
  else {
    const i = toeren.findLastIndex((t) => t <= rpm);
    const a = Math.log(toeren[i]);
    const part = (x - a) / (Math.log(toeren[i + 1]) - a);
    out[i] = Math.cos((part * Math.PI) / 2);
    out[i + 1] = Math.sin((part * Math.PI) / 2);
  }
}

const mix = [0, 0, 0];

/** The second copy of a loop: its level, how much higher it runs, and how far and fast that drifts. */
const ECHO = { level: 0.8, higher: 0.005, drift: 0.003, period: 2.7 };
/** The load of an engine wanders by so much (share), in so many seconds. */
const WANDER = { depth: 0.38, periods: [1.9, 0.83] };

const wave = (t: number, period: number): number => Math.sin((2 * Math.PI * t) / period);

function driveLayers(
  m: Mixer,
  v: EngineVoice,
  F: number,
  gas: number,
  volume: number,
  pitch: number,
) {
  if (!v.lagen || !v.lagenBus || !v.lagenLP || !v.fam) return;
  const L = gas > 0 ? 1 : 0.35;
  layerMix(v.rpm, FAM_RPM[v.fam], mix);
  const t = m.ctx.currentTime + v.fam.length;
  const [slow, quick] = WANDER.periods;
  const load = 1 + WANDER.depth * (0.6 * wave(t, slow) + 0.4 * wave(t, quick));
  for (let i = 0; i < v.lagen.length; i++) {
    const { s, echo, g, rpm } = v.lagen[i];
    const rate = clamp(v.rpm / rpm, 0.5, 1.5) * pitch;
    glideTo(s.playbackRate, rate, 0.04);
    glideTo(echo.playbackRate, rate * (1 + ECHO.higher + ECHO.drift * wave(t, ECHO.period)), 0.04);
    glideTo(g.gain, mix[i] * load, 0.04);
  }
  glideTo(v.lagenBus.gain, (1.5 + 0.5 * F) * (0.55 + 0.45 * L), 0.05);
  glideTo(v.lagenLP.frequency, L > 0.5 ? 5200 + 1600 * F : 1100 + 1500 * F, 0.06);
  if (v.turbo && v.turboG) {
    glideTo(v.turbo.frequency, 1800 + 5200 * F, 0.1);
    glideTo(v.turboG.gain, gas > 0 ? 0.006 + 0.016 * F * F : 0, 0.15);
  }
  if (v.vorigGas > 0 && gas <= 0 && F > 0.45 && volume > 0.5) liftOff(m, v, volume);
}

/** The throttle closes at high revs: the turbo lets off, and the exhaust pops. */
function liftOff(m: Mixer, v: EngineVoice, volume: number): void {
  const now = m.ctx.currentTime;
  if (v.turbo && v.fam !== 'f1') blowOff(m, now + 0.02, 0.09);
  const count = 2 + Math.floor(Math.random() * 3);
  const heavy = v.fam === 'zwaar' ? 1.2 : 1;
  for (let k = 0; k < count; k++)
    knal(
      m,
      now + 0.06 + 0.12 * k + Math.random() * 0.1,
      (0.18 + Math.random() * 0.12) * volume * heavy,
    );
}

/** What a car does at this moment. */
export interface CarSound {
  /** share of the top speed */
  throttleShare: number;
  /** 0..1 */
  gas: number;
  boost: boolean;
  /** 1 for the player's own car */
  volume: number;
  /** time since the last frame, in frames of 1/60 s */
  beelden?: number;
  /** pitch of a car that comes nearer or moves off */
  toon?: number;
}

/** Drives a voice, once per drawn frame. */
export function stuurMotor(m: Mixer, v: EngineVoice, ride: CarSound): void {
  const { throttleShare: part, gas, boost, volume, toon: pitch = 1 } = ride;
  const { k } = v;
  schakel(v, part, gas, boost, ride.beelden);
  const f = ((v.rpm / 60) * k.cil * pitch) / 2;
  const L = gas > 0 ? 1 : 0.35;
  glideTo(v.o1.frequency, f, 0.03);
  glideTo(v.o2.frequency, f * 1.005, 0.03);
  glideTo(v.o3.frequency, f / 2, 0.03);
  glideTo(v.lfo.frequency, f / 4, 0.05);
  glideTo(v.lp.frequency, k.filter * (0.45 + 0.55 * L) * (0.7 + (0.6 * v.rpm) / k.max), 0.05);
  glideTo(v.bp.frequency, Math.min(f * 3, 18000), 0.05);
  glideTo(v.ig.gain, (0.03 + 0.06 * L) * v.ruisZacht, 0.08);
  glideTo(v.uit.gain, volume * (0.11 + 0.09 * L) * 0.62, 0.06);
  if (!v.lagen && v.fam && famBuf.has(v.fam)) voegLagenToe(m, v);
  if (!v.smp) voegOpnameToe(m, v);

  const F = clamp((v.rpm - k.stationair) / (k.max - k.stationair), 0, 1);
  if (v.lagen) driveLayers(m, v, F, gas, volume, pitch);
  else if (v.smp && v.sg) {
    glideTo(v.smp.playbackRate, (k.r0 + (k.r1 - k.r0) * F) * pitch, 0.03);
    glideTo(v.sg.gain, 0.75 + 0.5 * L, 0.06);
  }
  v.vorigGas = gas;
}

/** Fades a voice out and gives its sources back. */
export function stopEngine(v: EngineVoice): void {
  if (!mixer) return;
  glideTo(v.uit.gain, 0, 0.05);
  const end = mixer.ctx.currentTime + 0.3;
  for (const s of v.nodes) s.stop(end);
  v.nodes[0].onended = () => v.uit.disconnect();
}

/** One pop of the exhaust at an audio time: a thump with a crackle. */
function knal(m: Mixer, t: number, volume: number): void {
  const f0 = 70 + Math.random() * 50;
  const o = m.ctx.createOscillator();
  const g = gainNode(m, 0.0001);
  o.frequency.setValueAtTime(1.8 * f0, t);
  o.frequency.exponentialRampToValueAtTime(f0, t + 0.05);
  g.gain.setValueAtTime(0.0001, t);
  g.gain.exponentialRampToValueAtTime(volume, t + 0.006);
  g.gain.exponentialRampToValueAtTime(0.0001, t + 0.11);
  o.connect(g).connect(m.motorBus);
  o.start(t);
  o.stop(t + 0.13);

  const s = m.ctx.createBufferSource();
  const lp = filter(m, 'lowpass', 700 + Math.random() * 500, 0.7);
  const gs = gainNode(m, 0.0001);
  s.buffer = m.ruisBuf;
  gs.gain.setValueAtTime(0.0001, t);
  gs.gain.exponentialRampToValueAtTime(0.35 * volume, t + 0.005);
  gs.gain.exponentialRampToValueAtTime(0.0001, t + 0.06);
  s.connect(lp).connect(gs).connect(m.motorBus);
  s.start(t, Math.random() * 1.5);
  s.stop(t + 0.08);
}

/** The hiss of a turbo that lets off its pressure. */
function blowOff(m: Mixer, t: number, volume: number): void {
  const s = m.ctx.createBufferSource();
  const bp = filter(m, 'bandpass', 4200, 2.5);
  const g = gainNode(m, 0);
  s.buffer = m.ruisBuf;
  bp.frequency.setValueAtTime(4200, t);
  bp.frequency.exponentialRampToValueAtTime(1600, t + 0.4);
  g.gain.setValueAtTime(0, t);
  g.gain.linearRampToValueAtTime(volume, t + 0.02);
  g.gain.exponentialRampToValueAtTime(0.0008, t + 0.45);
  s.connect(bp).connect(g).connect(m.motorBus);
  s.start(t, Math.random());
  s.stop(t + 0.5);
}
