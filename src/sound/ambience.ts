/**
 * The background of a place while a race runs: a crowd everywhere, and by place birds, a city, a
 * samba band or clapping in orange. Nothing is read from files.
 */
import { guarded } from '../core/base/guard';
import { effectFactor, filter, gainNode, glideTo, type Mixer, mixer, ruisBron } from './mixer';
import { player } from './music';
import { tempoOf } from './slots';

/** The place that the running race is in. */
export interface AmbiencePlace {
  /** circuit id */
  id: string;
  /** sort of track, such as "stunt" */
  soort: string;
}

/** Levels beside an engine: the crowd is plain on the grid, a cheer as loud as the engine. */
const CROWD = 0.17;
const CHEER = 0.85;
const CITY = 0.16;
const HORN = 0.07;
const BIRD = 0.12;
const CLAP = 0.9;
const FANFARE = 0.1;
const BAND = 1.1;

/** The bus follows the effects volume at this level. */
const BUS = 0.55;

type Work = (m: Mixer, bus: GainNode) => void;

/** What sounds now: beds to fade out, and timers that plan strokes ahead. */
interface Ambience {
  beds: GainNode[];
  sources: AudioScheduledSourceNode[];
  timers: ReturnType<typeof setInterval>[];
}
let running: Ambience | null = null;
let busNode: GainNode | undefined;

/** The ambience's own bus, at the effects volume of this moment. */
function gk218Bus(m: Mixer): GainNode {
  if (busNode?.context !== m.ctx) {
    busNode = gainNode(m, 0);
    busNode.connect(m.master);
  }
  glideTo(busNode.gain, effectFactor() * BUS, 0.2);
  return busNode;
}

/** One short sound: a source through a filter, its level drawn over time as [seconds, level]. */
function stroke(
  m: Mixer,
  out: AudioNode,
  source: AudioScheduledSourceNode,
  through: BiquadFilterNode | null,
  t: number,
  shape: readonly (readonly [number, number])[],
): void {
  const g = gainNode(m, 0);
  g.gain.setValueAtTime(Math.max(0.0001, shape[0][1]), t + shape[0][0]);
  for (const [at, level] of shape.slice(1)) {
    if (level <= 0.001) g.gain.exponentialRampToValueAtTime(0.0001, t + at);
    else g.gain.linearRampToValueAtTime(level, t + at);
  }
  if (through) source.connect(through).connect(g).connect(out);
  else source.connect(g).connect(out);
  source.stop(t + shape[shape.length - 1][0] + 0.03);
  source.onended = () => g.disconnect();
}

function hiss(m: Mixer, t: number): AudioBufferSourceNode {
  const s = m.ctx.createBufferSource();
  s.buffer = m.ruisBuf;
  s.loop = true;
  s.start(t, Math.random());
  return s;
}

function tone(m: Mixer, wave: OscillatorType, t: number, hz: number, to = hz, over = 0.1) {
  const o = m.ctx.createOscillator();
  o.type = wave;
  o.frequency.setValueAtTime(hz, t);
  if (to !== hz) o.frequency.exponentialRampToValueAtTime(to, t + over);
  o.start(t);
  return o;
}

/** A bed of noise that sounds until the ambience ends. */
function bed(m: Mixer, bus: GainNode, a: Ambience, through: BiquadFilterNode, level: number) {
  const s = ruisBron(m);
  const g = gainNode(m, level);
  s.connect(through).connect(g).connect(bus);
  a.beds.push(g);
  a.sources.push(s);
  return g;
}

/** Many voices that swell and fade. */
function crowd(m: Mixer, bus: GainNode, a: Ambience, strength: number): void {
  const g = bed(m, bus, a, filter(m, 'bandpass', 900, 0.6), CROWD * strength);
  const swell = tone(m, 'sine', m.ctx.currentTime, 0.13);
  const depth = gainNode(m, 0.5 * CROWD * strength);
  swell.connect(depth).connect(g.gain);
  a.beds.push(depth);
  a.sources.push(swell);
}

/** Plans work ahead on the audio clock; `every` is the timer's beat (ms). */
function repeat(a: Ambience, every: number, work: () => void): void {
  a.timers.push(
    setInterval(() => {
      if (running === a && mixer?.ctx.state === 'running') guarded('v218 geluid', work);
    }, every),
  );
}

/**
 * The rhythm that the music gives: the audio time of its beginning and the length of a step. Without
 * music it's the rhythm's own. A tempo far from it is halved or doubled.
 */
function rhythm(own: number, from: number): { from: number; step: number } {
  const tempo = player.bron && player.slot ? tempoOf(player.slot) : undefined;
  if (!tempo) return { from, step: own };
  let step = 60 / tempo;
  while (step > own * 1.42) step /= 2;
  while (step < own / 1.42) step *= 2;
  return { from: player.start, step };
}

/** Calls `play` for every step that falls into the next moments, with its number in the music. */
function inRhythm(
  m: Mixer,
  a: Ambience,
  own: number,
  every: number,
  ahead: number,
  play: (t: number, nr: number) => void,
): void {
  const from = m.ctx.currentTime + 0.1;
  let last = from - own / 2;
  repeat(a, every, () => {
    const now = m.ctx.currentTime;
    const beat = rhythm(own, from);
    // What was missed stays missed.
    const begin = Math.max(last + beat.step / 2, now);
    for (let nr = Math.ceil((begin - beat.from) / beat.step); ; nr++) {
      const t = beat.from + nr * beat.step;
      if (t > now + ahead) break;
      last = t;
      play(t, nr);
    }
  });
}

const place = (nr: number, of: number): number => ((nr % of) + of) % of;

/** Strokes of the band by sixteenth: drum, wave, pitch (Hz), length (s), level. */
const BAND_STROKES: readonly [number[], OscillatorType, number, number, number][] = [
  [[4, 12], 'sine', 72, 0.5, 0.32],
  [[0, 8], 'sine', 95, 0.25, 0.14],
  [[0, 3, 6, 8, 10, 13], 'square', 1050, 0.06, 0.05],
  [[2, 7], 'triangle', 820, 0.12, 0.05],
  [[10, 15], 'triangle', 640, 0.12, 0.05],
];

function samba(m: Mixer, bus: GainNode, a: Ambience): void {
  inRhythm(m, a, 60 / 104 / 4, 80, 0.25, (t, nr) => {
    const p = place(nr, 16);
    for (const [steps, wave, hz, long, level] of BAND_STROKES) {
      if (!steps.includes(p)) continue;
      const drum = tone(m, wave, t, hz, hz < 200 ? 0.6 * hz : hz, long);
      stroke(m, bus, drum, null, t, [
        [0, level * BAND],
        [long, 0],
      ]);
    }
    stroke(m, bus, hiss(m, t), filter(m, 'highpass', 6000), t, [
      [0, (p % 2 ? 0.025 : 0.05) * BAND],
      [0.05, 0],
    ]);
  });
}

function city(m: Mixer, bus: GainNode, a: Ambience): void {
  bed(m, bus, a, filter(m, 'lowpass', 260), CITY);
  repeat(a, 2600, () => {
    if (Math.random() >= 0.35) return;
    const t = m.ctx.currentTime + Math.random();
    const f = 380 + 120 * Math.random();
    for (const hz of [f, 1.26 * f])
      stroke(m, bus, tone(m, 'square', t, hz), filter(m, 'lowpass', 1800), t, [
        [0, 0],
        [0.02, HORN],
        [0.28, HORN],
        [0.36, 0],
      ]);
  });
}

/** Beats of eight on which people clap. */
const CLAPS = [0, 1, 2, 4, 5];

function orange(m: Mixer, bus: GainNode, a: Ambience): void {
  inRhythm(m, a, 0.42, 90, 0.3, (t, nr) => {
    const p = place(nr, 8);
    if (CLAPS.includes(p))
      stroke(m, bus, hiss(m, t), filter(m, 'bandpass', 1500, 1.2), t, [
        [0, CLAP],
        [0.12, 0],
      ]);
    else if (p === 6)
      stroke(m, bus, tone(m, 'sawtooth', t, 233), filter(m, 'lowpass', 900), t, [
        [0, 0],
        [0.05, FANFARE],
        [0.6, 0],
      ]);
  });
}

function birds(m: Mixer, bus: GainNode, a: Ambience): void {
  repeat(a, 1700, () => {
    if (Math.random() >= 0.5) return;
    const begin = m.ctx.currentTime + 0.5 * Math.random();
    const f = 2400 + 1800 * Math.random();
    for (let k = 0; k < 3; k++) {
      const t = begin + 0.12 * k;
      stroke(m, bus, tone(m, 'sine', t, f, 1.35 * f, 0.07), null, t, [
        [0, 0],
        [0.02, BIRD],
        [0.1, 0],
      ]);
    }
  });
}

/** What a place has besides its crowd; several may fit. */
const PLACES: readonly [RegExp, (m: Mixer, bus: GainNode, a: Ambience) => void][] = [
  [/^stad-rio$|^w-mexico$/, samba],
  [/^stad-(?!rio$)/, city],
  [/^gp-zandvoort$|^stad-amsterdam$/, orange],
  [/berg|nurburgring|spa|boer|ijsland|kust/, birds],
];

const isStunt = (kind: AmbiencePlace['soort']): boolean => kind === 'stunt' || kind === 'stadion';

/** Which of them sound at a place, by name. */
export const soundsOf = ({ id, soort }: AmbiencePlace): string[] =>
  isStunt(soort) ? [] : PLACES.filter(([fits]) => fits.test(id)).map(([, work]) => work.name);

/** Starts the ambience of a place; an earlier one ends. */
export function gk218StartGeluid(where: AmbiencePlace): void {
  gk218Stop();
  const m = mixer;
  if (!m) return;
  const bus = gk218Bus(m);
  const a: Ambience = { beds: [], sources: [], timers: [] };
  running = a;
  crowd(m, bus, a, isStunt(where.soort) ? 1.3 : 1);
  if (isStunt(where.soort)) return;
  for (const [fits, work] of PLACES)
    if (fits.test(where.id)) guarded('v218 geluid', () => work(m, bus, a));
}

/** The pause silences the ambience too. */
export function hushAmbience(hush: boolean): void {
  if (!busNode) return;
  const now = busNode.context.currentTime;
  busNode.gain.cancelScheduledValues(now);
  busNode.gain.setValueAtTime(hush ? 0 : effectFactor() * BUS, now);
}

/** Fades the beds within a second; strokes that are on their way play out. */
export function gk218Stop(): void {
  const a = running;
  running = null;
  if (!a || !mixer) return;
  for (const timer of a.timers) clearInterval(timer);
  for (const g of a.beds) glideTo(g.gain, 0, 0.3);
  const end = mixer.ctx.currentTime + 0.9;
  for (const s of a.sources) s.stop(end);
  a.sources[0].onended = () => {
    for (const g of a.beds) g.disconnect();
  };
}

const now: (work: Work) => void = (work) => {
  const m = mixer;
  if (m) guarded('v218 geluid', () => work(m, gk218Bus(m)));
};

/** The crowd cheers, while there is one. */
export function gk218Juich(force = 1): void {
  if (!running) return;
  now((m, bus) => {
    const t = m.ctx.currentTime;
    const level = CHEER * force;
    const band = filter(m, 'bandpass', 1100 + 500 * Math.random(), 0.8);
    stroke(m, bus, hiss(m, t), band, t, [
      [0, 0],
      [0.35, level],
      [1.4, 0.68 * level],
      [3.2, 0],
    ]);
    for (let k = 0; k < 4; k++) {
      const at = t + 0.2 + 1.6 * Math.random();
      const f = 1200 + 900 * Math.random();
      stroke(m, bus, tone(m, 'sine', at, f, 1.3 * f, 0.25), null, at, [
        [0, 0],
        [0.05, 0.14 * level],
        [0.4, 0],
      ]);
    }
  });
}

/** The player's car knocks a loose thing away. */
export const gk218Bonk = (): void =>
  now((m, bus) => {
    const t = m.ctx.currentTime;
    stroke(m, bus, tone(m, 'triangle', t, 180, 60, 0.18), null, t, [
      [0, 0.5],
      [0.22, 0],
    ]);
  });
