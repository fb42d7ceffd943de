import { meldFout } from '../core/guard';
import { clamp } from '../core/math';
import type { EngineFamily } from '../data/cars/car';
import { FAM_RPM, familie, type Karakter, karakter, lusDuur } from './enginedata';
import { filter, type Mixer, mixer, naar, ruisBron, versterker, vervorming } from './mixer';
import { haalGeluid, herhaal, OPNAME_DUUR, opnames } from './recordings';

/** One of the three loops under a voice, recorded at `rpm`. */
interface Laag {
  s: AudioBufferSourceNode;
  g: GainNode;
  rpm: number;
}

/** One running engine. */
export interface EngineVoice {
  k: Karakter;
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
  lagen?: Laag[];
  lagenBus?: GainNode;
  lagenLP?: BiquadFilterNode;
  turbo?: OscillatorNode;
  turboG?: GainNode;
}

/** Families with a turbo that whistles. */
const TURBO = new Set<EngineFamily | null>(['i4', 'i6', 'f1']);

/** What is left of the synthesised part under the loops: enough to feel, too little to hum. */
const KERN_ONDER = 0.3;

const famBuf = new Map<EngineFamily, AudioBuffer[]>();
const famLaden = new Map<EngineFamily, Promise<void>>();

/** Reads the three loops of a family, once for all its voices; a failure may be tried again. */
export function laadFamilie(fam: EngineFamily | null): Promise<void> | null {
  if (!fam) return null;
  let laden = famLaden.get(fam);
  if (!laden) {
    laden = Promise.all([0, 1, 2].map((n) => haalGeluid(`motor/${fam}-${n}.wav`))).then(
      (lussen) => {
        famBuf.set(fam, lussen);
      },
      (fout) => {
        meldFout(`motor laden: ${fam}`, fout);
        famLaden.delete(fam);
      },
    );
    famLaden.set(fam, laden);
  }
  return laden;
}

function oscillator(m: Mixer, golf: OscillatorType, hz: number): OscillatorNode {
  const o = m.ctx.createOscillator();
  o.type = golf;
  o.frequency.value = hz;
  o.start();
  return o;
}

/** Builds and starts the silent voice of a car type. */
export function maakMotor(m: Mixer, type: string, uitgang: AudioNode): EngineVoice {
  const k = karakter(type);
  const f = ((k.stationair / 60) * k.cil) / 2;
  const o1 = oscillator(m, k.golf, f);
  const o2 = oscillator(m, 'sawtooth', f * 1.005);
  const o3 = oscillator(m, 'sine', f / 2);
  const lfo = oscillator(m, 'sine', 18);
  const g1 = versterker(m, 0.5);
  const g2 = versterker(m, 0.28);
  const g3 = versterker(m, k.sub);
  const trilling = versterker(m, 0.75);
  const diepte = versterker(m, type === 'gt' ? 0.35 : 0.12);
  const lp = filter(m, 'lowpass', k.filter, 2.2);
  const kern = versterker(m, 1);
  const uit = versterker(m, 0);
  o1.connect(g1).connect(trilling);
  o2.connect(g2).connect(trilling);
  o3.connect(g3).connect(trilling);
  lfo.connect(diepte).connect(trilling.gain);
  trilling.connect(vervorming(m, k.ruw)).connect(lp).connect(kern).connect(uit).connect(uitgang);

  const inlaat = ruisBron(m);
  const bp = filter(m, 'bandpass', f * 3, 3);
  const ig = versterker(m, 0.05);
  inlaat.connect(bp).connect(ig).connect(uit);

  const v: EngineVoice = {
    k,
    ...{ o1, o2, o3, g1, g2, g3, lfo, lp, kern, bp, ig, uit },
    ruisZacht: 1,
    rpm: k.stationair,
    versn: 1,
    vorigGas: 0,
    nodes: [o1, o2, o3, lfo, inlaat],
    fam: familie(type),
  };
  if (TURBO.has(v.fam)) {
    v.turbo = oscillator(m, 'sine', 3000);
    v.turboG = versterker(m, 0);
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
  const lussen = famBuf.get(v.fam);
  if (!lussen) {
    void laadFamilie(v.fam);
    return;
  }
  const lp = filter(m, 'lowpass', 9000, 0.8);
  const bus = versterker(m, 0);
  bus.connect(lp).connect(v.uit);
  const toeren = FAM_RPM[v.fam];
  v.lagen = lussen.map((buffer, i) => {
    const s = m.ctx.createBufferSource();
    const g = versterker(m, 0);
    s.buffer = buffer;
    herhaal(s, lusDuur(toeren[i]));
    s.connect(g).connect(bus);
    s.start(0, s.loopStart + Math.random() * lusDuur(toeren[i]));
    v.nodes.push(s);
    return { s, g, rpm: toeren[i] };
  });
  v.lagenBus = bus;
  v.lagenLP = lp;
  if (v.sg) naar(v.sg.gain, 0, 0.2);
  // The synthesised part steps back to a foundation.
  naar(v.g1.gain, 0.06, 0.2);
  naar(v.g2.gain, 0.03, 0.2);
  naar(v.g3.gain, v.k.sub * 0.55, 0.2);
  naar(v.kern.gain, KERN_ONDER, 0.2);
  v.ruisZacht = 0.25;
}

/** Until the loops are there, one recording for every car does. */
function voegOpnameToe(m: Mixer, v: EngineVoice): void {
  if (v.smp || v.lagen || v.k.elektrisch || !opnames.motor) return;
  const s = m.ctx.createBufferSource();
  s.buffer = opnames.motor;
  herhaal(s, OPNAME_DUUR.motor);
  const hp = filter(m, 'highpass', 45);
  v.smp = s;
  v.sg = versterker(m, 0.9);
  s.connect(hp).connect(v.sg).connect(v.uit);
  s.start(0, s.loopStart + Math.random() * OPNAME_DUUR.motor);
  v.nodes.push(s);
  v.g1.gain.value *= 0.5;
  v.g2.gain.value *= 0.5;
  v.g3.gain.value *= 0.6;
}

/**
 * The gearbox: within each gear the engine climbs from 40 % to 90 % of its range. Moves the voice's
 * engine speed toward that; `beelden` is the time since the last call in frames of 1/60 s.
 */
export function schakel(
  v: Pick<EngineVoice, 'k' | 'rpm' | 'versn'>,
  deel: number,
  gas: number,
  boost: boolean,
  beelden = 1,
): void {
  const { stationair, max, schakel: gangen } = v.k;
  const bereik = max - stationair;
  const stand = Math.max(0, deel) * gangen;
  const gang = Math.min(gangen, Math.floor(stand) + 1);
  let doel = stationair + bereik * (0.4 + 0.5 * Math.min(1, stand - (gang - 1)));
  if (deel < 0.02) doel = stationair + (doel - stationair) * 0.1;
  if (gas > 0 && deel < 0.05) doel = stationair + bereik * 0.45 * gas;
  if (boost) doel *= 1.03;
  doel = Math.min(doel, stationair + bereik * 0.93);
  v.rpm += (doel - v.rpm) * (1 - (gang === v.versn ? 0.75 : 0.4) ** beelden);
  v.versn = gang;
}

/** How loud each loop is at an engine speed: the two nearest share it at equal power. */
export function lagenMix(rpm: number, toeren: readonly number[], uit: number[]): void {
  const x = Math.log(rpm);
  const l = toeren.length - 1;
  for (let i = 0; i <= l; i++) uit[i] = 0;
  if (rpm <= toeren[0]) uit[0] = 1;
  else if (rpm >= toeren[l]) uit[l] = 1;
  else {
    const i = toeren.findLastIndex((t) => t <= rpm);
    const a = Math.log(toeren[i]);
    const deel = (x - a) / (Math.log(toeren[i + 1]) - a);
    uit[i] = Math.cos((deel * Math.PI) / 2);
    uit[i + 1] = Math.sin((deel * Math.PI) / 2);
  }
}

const mix = [0, 0, 0];

function stuurLagen(
  m: Mixer,
  v: EngineVoice,
  F: number,
  gas: number,
  volume: number,
  toon: number,
) {
  if (!v.lagen || !v.lagenBus || !v.lagenLP || !v.fam) return;
  const L = gas > 0 ? 1 : 0.35;
  lagenMix(v.rpm, FAM_RPM[v.fam], mix);
  for (let i = 0; i < v.lagen.length; i++) {
    const { s, g, rpm } = v.lagen[i];
    naar(s.playbackRate, clamp(v.rpm / rpm, 0.5, 1.5) * toon, 0.04);
    naar(g.gain, mix[i], 0.04);
  }
  naar(v.lagenBus.gain, (1.5 + 0.5 * F) * (0.55 + 0.45 * L), 0.05);
  naar(v.lagenLP.frequency, L > 0.5 ? 5200 + 1600 * F : 1100 + 1500 * F, 0.06);
  if (v.turbo && v.turboG) {
    naar(v.turbo.frequency, 1800 + 5200 * F, 0.1);
    naar(v.turboG.gain, gas > 0 ? 0.006 + 0.016 * F * F : 0, 0.15);
  }
  if (v.vorigGas > 0 && gas <= 0 && F > 0.45 && volume > 0.5) losGas(m, v, volume);
}

/** The throttle closes at high revs: the turbo lets off, and the exhaust pops. */
function losGas(m: Mixer, v: EngineVoice, volume: number): void {
  const nu = m.ctx.currentTime;
  if (v.turbo && v.fam !== 'f1') blowOff(m, nu + 0.02, 0.09);
  const aantal = 2 + Math.floor(Math.random() * 3);
  const zwaar = v.fam === 'zwaar' ? 1.2 : 1;
  for (let k = 0; k < aantal; k++)
    knal(
      m,
      nu + 0.06 + 0.12 * k + Math.random() * 0.1,
      (0.18 + Math.random() * 0.12) * volume * zwaar,
    );
}

/** What a car does at this moment. */
export interface Rit {
  /** share of the top speed */
  deel: number;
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
export function stuurMotor(m: Mixer, v: EngineVoice, rit: Rit): void {
  const { deel, gas, boost, volume, toon = 1 } = rit;
  const { k } = v;
  schakel(v, deel, gas, boost, rit.beelden);
  const f = ((v.rpm / 60) * k.cil * toon) / 2;
  const L = gas > 0 ? 1 : 0.35;
  naar(v.o1.frequency, f, 0.03);
  naar(v.o2.frequency, f * 1.005, 0.03);
  naar(v.o3.frequency, f / 2, 0.03);
  naar(v.lfo.frequency, f / 4, 0.05);
  naar(v.lp.frequency, k.filter * (0.45 + 0.55 * L) * (0.7 + (0.6 * v.rpm) / k.max), 0.05);
  naar(v.bp.frequency, Math.min(f * 3, 18000), 0.05);
  naar(v.ig.gain, (0.03 + 0.06 * L) * v.ruisZacht, 0.08);
  naar(v.uit.gain, volume * (0.11 + 0.09 * L) * 0.62, 0.06);
  if (!v.lagen && v.fam && famBuf.has(v.fam)) voegLagenToe(m, v);
  if (!v.smp) voegOpnameToe(m, v);

  const F = clamp((v.rpm - k.stationair) / (k.max - k.stationair), 0, 1);
  if (v.lagen) stuurLagen(m, v, F, gas, volume, toon);
  else if (v.smp && v.sg) {
    naar(v.smp.playbackRate, (k.r0 + (k.r1 - k.r0) * F) * toon, 0.03);
    naar(v.sg.gain, 0.75 + 0.5 * L, 0.06);
  }
  v.vorigGas = gas;
}

/** Fades a voice out and gives its sources back. */
export function stopMotor(v: EngineVoice): void {
  if (!mixer) return;
  naar(v.uit.gain, 0, 0.05);
  const eind = mixer.ctx.currentTime + 0.3;
  for (const s of v.nodes) s.stop(eind);
  v.nodes[0].onended = () => v.uit.disconnect();
}

/** One pop of the exhaust at an audio time: a thump with a crackle. */
function knal(m: Mixer, t: number, volume: number): void {
  const f0 = 70 + Math.random() * 50;
  const o = m.ctx.createOscillator();
  const g = versterker(m, 0.0001);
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
  const gs = versterker(m, 0.0001);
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
  const g = versterker(m, 0);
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
