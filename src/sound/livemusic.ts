/** Music that is played note by note when a recording can't be had. */
import { filter, gainNode, type Mixer, mixer } from './mixer';

/** Beats per minute, root (MIDI note) and one chord per bar (semitones above the root). */
interface MusicStyle {
  tempo: number;
  ground: number;
  chords: readonly (readonly [number, number, number])[];
}

const MUZIEK: Record<string, MusicStyle> = {
  dag: {
    tempo: 126,
    ground: 57,
    chords: [
      [0, 4, 7],
      [7, 11, 14],
      [9, 12, 16],
      [5, 9, 12],
    ],
  },
  avond: {
    tempo: 112,
    ground: 54,
    chords: [
      [9, 12, 16],
      [5, 9, 12],
      [0, 4, 7],
      [7, 11, 14],
    ],
  },
  zand: {
    tempo: 122,
    ground: 50,
    chords: [
      [0, 3, 7],
      [-2, 2, 5],
      [-4, 0, 3],
      [-5, -1, 2],
    ],
  },
  alpen: {
    tempo: 128,
    ground: 52,
    chords: [
      [0, 3, 7],
      [-4, 0, 3],
      [3, 7, 10],
      [-2, 2, 5],
    ],
  },
  nacht: {
    tempo: 118,
    ground: 57,
    chords: [
      [0, 3, 7],
      [-4, 0, 3],
      [3, 7, 10],
      [-2, 2, 5],
    ],
  },
};

/** Steps are placed this far ahead (s), looked after every so often (ms). */
const LOOK_AHEAD = 0.12;
const EVERY = 25;
const ARPEGGIO = [0, 1, 2, 1, 0, 2, 1, 2];

const nootFreq = (n: number): number => 440 * 2 ** ((n - 69) / 12);

/** The music that plays when a race's own track can't be had. */
interface PlayingMusic {
  style: MusicStyle;
  step: number;
  next: number;
  echo: DelayNode;
  clock: ReturnType<typeof setInterval>;
}
let playing: PlayingMusic | null = null;

function ruisSlag(
  m: Mixer,
  t: number,
  kind: BiquadFilterType,
  hz: number,
  strength: number,
  duration: number,
): void {
  const s = m.ctx.createBufferSource();
  const g = gainNode(m, strength);
  s.buffer = m.ruisBuf;
  g.gain.setValueAtTime(strength, t);
  g.gain.exponentialRampToValueAtTime(0.001, t + duration);
  s.connect(filter(m, kind, hz))
    .connect(g)
    .connect(m.muziekBus);
  s.start(t, Math.random() * 1.5);
  s.stop(t + duration + 0.02);
}

interface Note {
  note: number;
  wave: OscillatorType;
  duration: number;
  strength: number;
  hz: number;
  attackTime?: number;
}

function synth(m: Mixer, t: number, n: Note, target: AudioNode): void {
  const attack = n.attackTime ?? 0.008;
  const o = m.ctx.createOscillator();
  const g = gainNode(m, 0.0001);
  o.type = n.wave;
  o.frequency.value = nootFreq(n.note);
  g.gain.setValueAtTime(0.0001, t);
  g.gain.linearRampToValueAtTime(n.strength, t + attack);
  g.gain.setTargetAtTime(0.0001, t + Math.max(attack, 0.6 * n.duration), 0.25 * n.duration);
  o.connect(filter(m, 'lowpass', n.hz))
    .connect(g)
    .connect(target);
  o.start(t);
  o.stop(t + n.duration + 0.3);
}

function drum(m: Mixer, t: number): void {
  const o = m.ctx.createOscillator();
  const g = gainNode(m, 0.9);
  o.frequency.setValueAtTime(150, t);
  o.frequency.exponentialRampToValueAtTime(42, t + 0.12);
  g.gain.setValueAtTime(0.9, t);
  g.gain.exponentialRampToValueAtTime(0.001, t + 0.3);
  o.connect(g).connect(m.muziekBus);
  o.start(t);
  o.stop(t + 0.32);
}

/** One sixteenth, d seconds long. */
function playStep(m: Mixer, { style, step: n, echo }: PlayingMusic, t: number, d: number): void {
  const size = Math.floor(n / 16);
  const p = n % 16;
  const chord = style.chords[size];
  const r = style.ground;
  if (p % 4 === 0) drum(m, t);
  if (p === 4 || p === 12) ruisSlag(m, t, 'bandpass', 1600, 0.35, 0.16);
  if (p % 4 === 2) ruisSlag(m, t, 'highpass', 8000, 0.16, 0.05);
  if (p % 2 === 1) ruisSlag(m, t, 'highpass', 9000, 0.05, 0.03);
  else {
    const note = r - 24 + chord[0] + (p % 4 === 2 ? 12 : 0);
    synth(
      m,
      t,
      { note, wave: 'sawtooth', duration: 1.8 * d, strength: 0.22, hz: 700 },
      m.muziekBus,
    );
  }
  if (p === 0)
    for (const a of chord) {
      const face: Note = {
        note: r + a,
        wave: 'sawtooth',
        duration: 15.5 * d,
        strength: 0.045,
        hz: 1400,
      };
      synth(m, t, { ...face, attackTime: 0.4 }, m.muziekBus);
    }
  const height = p >= 8 && size % 2 === 1 ? 12 : 0;
  const note = r + 12 + chord[ARPEGGIO[p % 8]] + height;
  const tik: Note = { note, wave: 'square', duration: 0.9 * d, strength: 0.03, hz: 2600 };
  synth(m, t, tik, echo);
  synth(m, t, { ...tik, strength: 0.035 }, m.muziekBus);
}

/** Plays four bars round and round in the style of a light. */
export function startMuziek(theme: string): void {
  stopMuziek();
  const m = mixer;
  if (!m) return;
  const style = MUZIEK[theme] ?? MUZIEK.dag;
  const count = 60 / style.tempo;
  const echo = m.ctx.createDelay(1);
  echo.delayTime.value = 0.75 * count;
  const back = gainNode(m, 0.3);
  echo.connect(back).connect(echo);
  echo.connect(gainNode(m, 0.35)).connect(m.muziekBus);
  const s: PlayingMusic = {
    style,
    step: 0,
    next: m.ctx.currentTime + 0.1,
    echo,
    clock: setInterval(() => {
      // After a long sleep of the page it goes on from now, and doesn't catch up.
      s.next = Math.max(s.next, m.ctx.currentTime);
      while (s.next < m.ctx.currentTime + LOOK_AHEAD) {
        playStep(m, s, s.next, count / 4);
        s.next += count / 4;
        s.step = (s.step + 1) % 64;
      }
    }, EVERY),
  };
  playing = s;
}

export function stopMuziek(): void {
  if (playing) clearInterval(playing.clock);
  playing = null;
}
